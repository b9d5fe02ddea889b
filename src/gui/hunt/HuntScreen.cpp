// The windows of the treasure hunts: the prizes pass by, three buttons draw, and what others win drifts over the screen.
#include <cmath>

#include "controls/RewardIcons.h"
#include "core/config/EquipConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/BarrageManager.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "gui/hunt/Hunt.h"

namespace {

// HuntWindow is the frame that names a page, and HuntScreen is that page, written once for both
// hunts and given its layout, buttons and prizes by the small classes at the end. On opening it
// builds the prizes, then listens for changes in the bag and the assets, for answers to a draw and
// for records. A draw starts at a button, passes through Hunt::draw and comes back as a message
// that frees ask_. The records feed the barrage, whose state is shared through BarrageManager, so
// the frame clears it on leaving.
constexpr int kItemTips = 335, kLog = 527, kPrizeTips = 404;

ItemIcon& showPrize(Node& place, const Value& prize) { return RewardIcons::in(place, Reward::of(prize), kPrizeTips); }
// The second field stands in for prizes that lack the first.
int effectOf(const Value& prize) { return prize["effectId"].toInt(prize["sfxId"].toInt()); }

// Prizes that rise without end, and wait while the player reads about one.
class RisingPrizes final : public Node {
public:
    RisingPrizes(Size size, const std::vector<Value>& prizes) : Node(size) {
        for (const Value& prize : prizes) {
            Node* cell = make<Node>(Size{GameConfig::ItemWidth, GameConfig::ItemHeight});
            showPrize(*cell, prize).setQualityEffect(effectOf(prize));
        }
        setStepping(true);
        // A step of no time, to give the cells their places before they begin to move.
        step(0);
    }

protected:
    void step(double elapsed) override {
        constexpr double kSpeed = 50, kApart = 100, kFirst = 80;  // pixels a second; between two; how far below the top the first one begins
        constexpr size_t kLeast = 4;  // as many as the strip has room for
        // Returns before way_ grows, so the prizes go on from where they stopped, without a jump.
        if (UIManager::getRunningUILayer(kItemTips)) return;
        way_ += elapsed * kSpeed;
        // The way after which everything repeats. Five prizes give 500 pixels; two still give 400,
        // so that a prize does not come back while it should be out of sight.
        const double round = kApart * static_cast<double>(std::max(children().size(), kLeast));
        double below = kFirst - std::fmod(way_, round);
        for (const auto& cell : children()) {
            // A cell that has reached the top starts again one round lower. With five prizes the
            // first begins 80 below the top; after two seconds it would be at 80 - 100 = -20 and
            // is put at 480, behind the fifth, which is then at 380.
            const double depth = below > 0 ? below : below + round;
            cell->setPosition((size().width - cell->size().width) / 2, size().height - static_cast<float>(depth));
            below += kApart;
        }
    }

private:
    double way_ = 0;
};

}  // namespace

template <class Hunt> class HuntWindow : public BaseWindow {
public:
    HuntWindow(const Args& args, const char* page) : BaseWindow(Hunt::kWindow, args) {
        navList = {{1, page}};
        topBtnClose();
    }

protected:
    // However it closes; with the main screen, the barrage goes by itself.
    void left() override {
        if (!parent()) BarrageManager::clearCurrBarrage();
    }
};

template <class Hunt> class HuntScreen : public UIer {
public:
    // What sets the two screens apart. The order of the buttons is the type of the draw, counted
    // from 1, so it must agree with the price table. prizesAt is called with 1 for the left strip,
    // 2 for the right one and 3 for the best prizes.
    struct Looks {
        const char* layout;
        std::vector<const char*> buttons, frames;  // one for each type of draw; of the best prizes
        float share;  // of its frame that such a prize fills
        std::vector<Value> (*prizesAt)(int place);
    };
    explicit HuntScreen(const Looks& looks) : UIer(looks.layout), buttons_(looks.buttons) {
        for (int type = 1; const char* name : buttons_) {
            setText(getControl(name), "Text_ShuLiang", std::to_string(Hunt::tokensFor(type)));
            // The type is captured by value: it goes on counting after this, and each button must
            // keep its own.
            setControlTouch(name, [this, type] { Hunt::draw(ask_, type, true); });
            ++type;
        }
        setControlOpen("Button_CangKu", Hunt::kStorage);
        setControlOpen("Button_ShangDian", Hunt::kShop);
        setControlOpen("Button_ChaKanRiZhi", kLog, Args(Hunt::kLog));
        setControlTouch("Button_DanMu", &HuntScreen::switchBarrage);

        for (int place = 1; const char* name : {"Panel_ZhanShi_Zuo", "Panel_ZhanShi_You"}) {
            Node& strip = getControl(name);
            strip.make<RisingPrizes>(strip.size(), looks.prizesAt(place++));
        }
        const std::vector<Value> best = looks.prizesAt(3);
        // The shorter of the two lists decides: with two frames and five prizes, only the first
        // two prizes are seen.
        for (size_t i = 0; i < std::min(best.size(), looks.frames.size()); ++i) showBest(getControl(looks.frames[i]), best[i], looks.share);

        // Points and gold are assets, while tokens and the storage belong to the bag, so changes
        // in either must lead to showHeld.
        const Refresh held(*this, [this] { showHeld(); });
        on(EVENT_ROLE_BAG_CHANGE, held);
        on(EVENT_ROLE_ASSETS_CHANGE, held);
        on(EVENT_BAG_NETWORK_UPDATE, held);
        showHeld();

        on([this](const typename Hunt::Drawn&) { ask_.answered(); });
        on([this](const typename Hunt::Records& d) { showRecords(d); });
        // Asked once the handlers above are in place, so that the answer finds them.
        Hunt::askRecords();
        SetController::getInstance().c10920(1, Hunt::kDailyRed);
        Hunt::checkRed();
    }

private:
    void showBest(Node& frame, const Value& prize, float share) {
        if (const int effect = effectOf(prize)) {
            auto* light = frame.make<FrameAnimator>(effect);
            light->bind({});
            light->play();
        }
        ItemIcon& icon = showPrize(frame, prize);
        // Multiplied, not set, because the icon may already be scaled to its frame: at 0.5 and a
        // share of .81 it ends at 0.405.
        icon.setScale(icon.scale().x * share);
    }

    void showHeld() {
        setText("Text_JiFen", std::to_string(Hooks::roleAsset(GameConfig::MoneyCodeMap(Hunt::kPoints))));
        setText("Text_ShuLiang_Ling", std::to_string(Hunt::held()));
        setText("Text_ShuLiang_YuanBao", std::to_string(Hooks::roleAsset(GameConfig::MoneyCodeMap("gold"))));
        GM::updateRedPoint(&getControl("Button_CangKu"), !RoleBagController::getInstance().listOf(Hunt::kStore)->empty());
        for (int type = 1; const char* name : buttons_) GM::updateRedPoint(&getControl(name), Hunt::canDraw(type++));
    }

    // The first answer starts the barrage, news go on with it.
    void showRecords(const typename Hunt::Records& d) {
        enum { All = 0, News = 1 };
        std::vector<BarrageManager::Line> lines;
        for (const msg::DrawRecord& won : d.list()) lines.push_back({.str = wonText(51, won.item_bid(), won.name())});
        // News are added one by one, whether or not the barrage has begun. A whole list counts
        // only the first time, when std::exchange still returns false; the log asks for the same
        // records, and a second answer must not start the barrage anew or switch it on again after
        // the player has turned it off.
        if (d.code() == News)
            for (BarrageManager::Line& line : lines) BarrageManager::addBarrage(std::move(line));
        else if (d.code() == All && !std::exchange(barrageInit_, true)) {
            BarrageManager::setBarrageState(isBarrage_ = true);
            BarrageManager::pushNewBarrage(std::move(lines));
        }
    }

    // The button and its text are set from the state before the switch, and the last line turns it
    // round. So a running barrage leaves the button selected with text 53 and is then stopped; the
    // next tap deselects it with text 52 and starts the barrage.
    void switchBarrage() {
        getControl<Button>("Button_DanMu").setSelected(isBarrage_);
        setText("Text_DanMuKaiGuan", Language::get("equip", isBarrage_ ? 53 : 52));
        BarrageManager::setBarrageState(isBarrage_ = !isBarrage_);
    }

    const std::vector<const char*> buttons_;
    const AskOnce ask_{*this};
    bool isBarrage_ = false, barrageInit_ = false;
};

struct EquipDrawBaseUI final : HuntWindow<EquipHunt> {
    explicit EquipDrawBaseUI(const Args& args) : HuntWindow(args, "equip.EquipDrawUI") {}
};
struct ItemDrawBaseUI final : HuntWindow<PeakHunt> {
    explicit ItemDrawBaseUI(const Args& args) : HuntWindow(args, "item.ItemDrawUI") {}
};

struct EquipDrawUI final : HuntScreen<EquipHunt> {
    EquipDrawUI()
        : HuntScreen({"XunBaoXiTong.ZhuangBeiXunBao2", {"Button_YiCi", "Button_ShiCi", "Button_WuShi"},
              {"Image_ZhanShi31", "Image_ZhanShi32"}, .93f, EquipConfig::getEquipDrawPreviewByPos}) {
        // Runs besides the handler of HuntScreen, which frees the buttons. While the results are
        // open they show a new draw themselves, so nothing is loaded a second time.
        on([](const msg::s10542& d) {
            if (!d.code())
                for (const int ui : {EquipHunt::kResults, EquipHunt::kStorage}) UIManager::closeRunningUILayer(ui);
            else if (!UIManager::getRunningUILayer(EquipHunt::kResults)) {
                // The storage is loaded before the results, so that these are the last to open.
                UIManager::loadUILayer(EquipHunt::kStorage);
                UIManager::loadUILayer(EquipHunt::kResults, d);
            }
        });
    }
};
// Here ItemController opens the results.
struct ItemDrawUI final : HuntScreen<PeakHunt> {
    ItemDrawUI()
        : HuntScreen({"XunBaoXiTong.DianFengXunBao2", {"Button1", "Button2", "Button3"}, {"Image_11", "Image_12", "Image_13"}, .81f,
              EquipConfig::getPeakDrawPreviewByPos}) {}
};

WINDOW("equip.EquipDrawBaseUI", EquipDrawBaseUI)
WINDOW("equip.EquipDrawUI", EquipDrawUI)
WINDOW("item.ItemDrawBaseUI", ItemDrawBaseUI)
WINDOW("item.ItemDrawUI", ItemDrawUI)
