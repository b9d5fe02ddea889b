// Who of several servers got the most flowers, men and women apart, and what that wins.
#include <algorithm>

#include "controls/Goals.h"
#include "controls/Tabber.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/message/Message.h"
#include "core/pop/PlayerActions.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/events/CrossServerController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "gui/activity/ActivityPage.h"

namespace {

constexpr int kGiveFlower = 200, kReward = 555;  // windows
// The values serve three ends: the choice of list, the career passed on for heads and flowers, and
// the number of the title text in the reward window. Renumbering would break all of them.
enum Board { Male = 1, Female };  // as the careers

CrossServerController& cross() { return CrossServerController::getInstance(); }

}  // namespace

// Shows one board at a time from the controller's _flowerRank: the ten best on fixed panels, the
// others in a list below. c11820 asks for the ranks, and its answer redraws the board in view.
class FlowerRank final : public ActivityPage {
public:
    FlowerRank() : ActivityPage("KuaFuHuoDong.KuaFuXianHuaBang", 0), row_(takeRow("Panel_MingCi")) {
        setControlTouch("Button_15", [this] {
            // The rewards are asked for just before their window opens; that window listens for
            // s11821 and draws them when they arrive.
            cross().c11821();
            UIManager::loadUILayer(kReward, board());
        });
        on([this](const msg::s11820&) { show(); });
        cross().c11820();
        // The hook gives the time left, while countDown is given an end, hence the sum with the
        // server's time.
        countDown(
            GM::getCurServerTime() + static_cast<int64_t>(Hooks::activityTimeLeft(GameConfig::ActivityIconId::flowerRank)), "Text_Time");
        for (const char* name : {"Button_NanShenBang", "Button_NvShenBang"}) boards_.addBtn(getControl(name));
        boards_.focusOn(0);
    }

private:
    int board() const { return boards_.curIndex() == 1 ? Female : Male; }

    void showBoard(int) {
        show();
        getControl<ListView>("ListView_PaiMing").jumpToPercent(0);
    }

    void show() {
        constexpr size_t kPanels = 10;
        // Without an answer yet both lists are empty, and all ten panels are drawn as vacant.
        const msg::s11820 ranks = cross()._flowerRank.value_or(msg::s11820());
        const auto& list = board() == Female ? ranks.girl_list() : ranks.boy_list();
        std::vector<msg::CharmPlace> places(list.begin(), list.end());
        // The panels and the list rely on ascending ranks; places of equal rank keep the order in
        // which they came.
        std::ranges::stable_sort(places, {}, &msg::CharmPlace::rank);
        const auto isBest = [](const msg::CharmPlace& place) { return place.rank() <= static_cast<int>(kPanels); };
        // After sorting, ranks up to 10 stand in front. Ranks 1, 2, 3 and 12 give 3: three panels
        // are filled, seven stay vacant and 12 goes to the list. The cap keeps equal ranks from
        // running past the panels.
        const size_t best = std::min(kPanels, static_cast<size_t>(std::ranges::count_if(places, isBest)));
        for (size_t i = 0; i < kPanels; ++i) showPanel(getControl(fmt::format("Panel_{}", i + 1)), i < best ? &places[i] : nullptr);
        // This must follow the loop above, which hands out pointers into the vector.
        places.erase(places.begin(), places.begin() + static_cast<std::ptrdiff_t>(best));
        getControl<ListView>("ListView_PaiMing").fill(*row_, places, [this](Node& row, const msg::CharmPlace& place) {
            setText(row, "Text_MingCi", std::to_string(place.rank()));
            showPlace(row, place, "Text_SongHua");
        });
    }

    // A null place means a vacant panel. It is still run through showPlace with an empty place,
    // which clears the name and charm left by the other board.
    void showPanel(Node& panel, const msg::CharmPlace* place) {
        auto& head = getControl<Image>(panel, "Image_20");
        head.setVisible(place);
        getControl(panel, "Button_SongHua").setVisible(place);
        setText(panel, "Text_6", place ? fill(Language::get("corssServer", 3), place->rank()) : Language::get("corssServer", 9));
        showPlace(panel, place ? *place : msg::CharmPlace(), "Button_SongHua");
        if (place)
            ResPathManager::getRoleHead(
                {.career = board(), .face_id = place->face_id(), .rid = place->rid(), .srv_id = place->srv(), .imageHead = &head});
    }

    void showPlace(Node& part, const msg::CharmPlace& place, std::string_view button) {
        setText(part, "Text_Name", place.name());
        setText(part, "Text_FuWuQi", GM::getSrvName(place.srv()));
        setText(part, "Text_MeiLiZhi", std::to_string(place.charm()));
        // The place is captured as a copy because the vector it comes from ends with show(). A tap
        // on the role's own place gives a message instead of the flower window.
        setControlTouch(getControl(part, button), [this, place] {
            if (RoleController::getInstance().isRole(place.rid(), place.srv())) return Message::showMsg(Language::get("corssServer", 8));
            UIManager::loadUILayer(kGiveFlower,
                OtherPlayer{.rid = place.rid(), .srv_id = place.srv(), .name = place.name(), .career = board(), .face_id = place.face_id()});
        });
    }

    const std::unique_ptr<Node> row_;
    Tabber boards_{this, &FlowerRank::showBoard};
};

// Keeps the board it was opened with and draws from two answers: s11820 brings the own rank and
// charm, s11821 the rewards by rank. Either may come first, so both redraw the whole.
class FlowerRankReward final : public UIer {
public:
    explicit FlowerRankReward(const Args& args) : UIer("KuaFuHuoDong.JiangLiYuLan"), board_(args.get<int>() == Female ? Female : Male) {
        setText("Text_Title", Language::get("corssServer", board_));
        setControlTouch("Button_Close", &FlowerRankReward::close);
        setControlTouch("Button_Want", [] { cross().c11822(); });
        on([this](const msg::s11820&) { show(); });
        on([this](const msg::s11821&) { show(); });
        show();
    }

private:
    void show() {
        const msg::s11820 ranks = cross()._flowerRank.value_or(msg::s11820());
        // Rank 0 means that the role has no place, and a text stands in for the number.
        setText("Text_PaiMing", ranks.my_rank() ? std::to_string(ranks.my_rank()) : Language::get("corssServer", 7));
        setText("Text_MeiLiZhi", std::to_string(ranks.charm()));
        std::vector<Goal> bands;
        // Each band is numbered by its position, 0, 1, 2 and so on, and its text names the first
        // and last rank it covers.
        for (const msg::CharmBand& band : board_ == Female ? cross()._flowerReward.girlinfo() : cross()._flowerReward.boyinfo())
            bands.push_back({.num = static_cast<int>(bands.size()),
                .rewards = Reward::list(band.items()),
                .text = fill(Language::get("corssServer", 6), band.rank_min(), band.rank_max())});
        bands_.show(bands);
    }

    const int board_;
    GoalRows bands_{*this, {.uiId = kReward}};  // they come by mail
};

WINDOW("crossserver.FlowerRank", FlowerRank)
WINDOW("crossserver.FlowerRankReward", FlowerRankReward)
