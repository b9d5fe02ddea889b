// The rune tower, a tab of the dungeon hall: the part of it that holds the next floor. The floor in the middle of the view is the
// chosen one, and beside the tower stands what it gives. A new part rises from the ruins of the last one.
#include <array>
#include <cmath>

#include "controls/ItemIcon.h"
#include "controls/RuneIcon.h"
#include "core/config/RuneConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/AskOnce.h"
#include "core/pop/GuideManager.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "core/system/ResPathManager.h"
#include "ctrl/items/RuneController.h"
#include "ctrl/start/GameGuideController.h"
#include "dungeon.pb.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"

namespace {

constexpr int kTips = 343, kRunes = 131, kResolveTab = 2, kAskResolve = 38102;
constexpr int kRandomRune = 22001, kEssence = 22000;
constexpr int kLeastPlaces = 7;  // that the bag of runes must have left
constexpr int kChosen = 9180, kNext = 9182, kLocked = 9183, kCollapse = 9184;  // effects
constexpr size_t kFloors = 8;
// 172 + 8 * 115 + 172 = 1264, the whole tower from the ground to the tip of the roof.
constexpr float kBase = 172, kFloor = 115, kRoof = 172, kHeight = kBase + kFloors * kFloor + kRoof;
constexpr float kClose = 1;  // to the middle: a floor seldom stands there exactly
constexpr double kGlide = .8;

}  // namespace

// Builds the tower as a scroll view and keeps the chosen floor and the panel beside it in step.
// build() stacks the pieces first, as all the rest hangs on them. Then either showFloors() fills
// them at once or, for a guide not yet completed, collapse() and rise() play before the words
// appear. When a scroll ends, choose() finds the middle floor and show() describes it; enter()
// sends c12324. next_ and floors_ are fixed at construction, so progress made later needs a new
// window.
class RuneTowerUI final : public UIer {
public:
    RuneTowerUI() : UIer("FuWenBaoTa.Bg") {
        setControlOpen("Button_TiaoZhan_0", kRunes);
        setControlTouch("Button_TiaoZhan", &RuneTowerUI::enter);
        on([this](const msg::s11100&) { ask_.answered(); });
        ItemIcon::in(getControl("JiangL1"), kRandomRune).setItemTipEx(kTips);
        ItemIcon::in(getControl("JiangL2"), kEssence).setItemTipEx(kTips);
        // Takes the first floor without a check: floors_ must not be empty.
        setText("Text_TaMing", strVertical(floors_.front().conf["name"].text()));
        build();
        const int guide = RuneConfig::getTowerData(next_)["guideId"].toInt();
        if (guide && !GuideManager::checkGuildComplete(guide)) {
            // Sent as the fall begins, not at its end.
            GameGuideController::getInstance().c10902(guide);
            collapse();
        } else {
            showFloors();
            showChosenMarks();
        }
    }

private:
    using Floor = RuneConfig::Floor;

    // --- The tower, from the ground up

    void build() {
        tower_.setScrollBar(false);
        tower_.setContentSize({tower_.size().width, kHeight});
        tower_.onScrollEnd([this] { choose(); });
        // The height reached so far; add() puts a piece there and raises it by the height of the
        // piece.
        float bottom = 0;
        const auto add = [&](const char* picture, Size size, float middle) -> Node& {
            auto* piece = tower_.content().make<Node>(size);
            piece->setPosition((tower_.size().width - size.width) / 2, bottom);
            auto* image = piece->make<Image>(fmt::format("UIImages/fuwenbaota_bg_{}.png", picture));
            image->setAnchor(.5f, .5f);
            image->setPosition(size.width / 2, middle);
            // The middle is worked out before bottom grows, and kept by value. For floor 1 it is
            // 172 + 57.5 = 229.5, the same as middleOf(1), so a tap and choose() aim at the same
            // spot.
            setControlTouch(*piece, [this, middle = bottom + size.height / 2] { goTo(middle); });
            bottom += size.height;
            return *piece;
        };
        add("dibu", {508, kBase}, 98);
        // pieces_[0] is floor 1, and the last piece has the boss picture.
        for (size_t i = 0; i < kFloors; ++i) pieces_[i] = &add(i + 1 == kFloors ? "boss" : "zhongbu", {338, kFloor}, kFloor / 2);
        roof_ = &add("dingbu", {346, kRoof}, 96);
        roof_->setZ(1);
    }
    // Counts from 1, within this part of the tower: floor 3 has its middle at 172 + 115 * 2.5 =
    // 459.5.
    static float middleOf(int number) { return kBase + kFloor * (static_cast<float>(number) - .5f); }
    void goTo(float middle) { tower_.centerOn({tower_.size().width / 2, middle}, kGlide); }

    // The next floor is the highest that can come into the middle.
    void showFloors() {
        for (const Floor& floor : floors_) {
            // showFloor has to lie between 1 and kFloors, as it picks the piece directly.
            Node& piece = *pieces_[static_cast<size_t>(floor.showFloor) - 1];
            // Floors already passed get no light; the next one and those above it have different
            // ones.
            if (floor.floor >= next_) {
                auto* light = piece.make<FrameAnimator>(floor.floor == next_ ? kNext : kLocked);
                light->bind({});
                light->play();
            }
            const bool isTop = &floor == &floors_.front();  // the roof hangs over it: its name stands on that
            auto* name = (isTop ? *roof_ : piece).make<Label>(::fill(Language::get("rune", 7), floor.showFloor), 24);
            name->setOutline(2, Color{24, 46, 62});
            name->setAnchor(.5f, .5f);
            // Measured from the foot of the roof, at 1092: 57.5 below it is 1034.5, the middle of
            // floor 8.
            name->setPosition((isTop ? *roof_ : piece).size().width / 2, isTop ? -kFloor / 2 : kFloor / 2);
            if (floor.floor == next_) show(floor);
        }
        // The content ends half a view above the next floor. With next_ 23 and a view 600 high,
        // floor 3 lies at 459.5 and the content is 759.5 high; scrolled to its upper end, the view
        // has its middle at 759.5 - 300 = 459.5.
        tower_.setContentSize({tower_.size().width, middleOf(next_ % 10) + tower_.size().height / 2});
        tower_.jumpToPercent(0);
    }
    void showChosenMarks() {
        // One mark on either side, 200 from the middle. The right one is mirrored by its negative
        // scale.
        for (const float side : {-1.f, 1.f}) {
            auto* mark = getControl("Panel_Zuo").make<FrameAnimator>(kChosen);
            mark->bind({});
            mark->setPosition(getControl("Panel_Zuo").size().width / 2 + side * 200, getControl("Panel_Zuo").size().height / 2);
            mark->setScale({-side, 1});
            mark->play();
        }
    }

    // The floor in the middle, the lower one where two meet. It is brought there exactly.
    void choose() {
        // The middle of the view in the measure of the content. With a view 600 high and the
        // content moved by -200 it is 500, and (500 - 172) / 115 = 2.85 rounds up to floor 3. On a
        // border, as at 402, it is exactly 2, the lower floor. The clamp turns the ground into
        // floor 1 and the roof into floor 8.
        const float middle = tower_.size().height / 2 - tower_.innerPosition().y;
        const int number = std::clamp(static_cast<int>(std::ceil((middle - kBase) / kFloor)), 1, static_cast<int>(kFloors));
        // A floor that is already chosen is not drawn again, so small moves leave the panel alone.
        for (const Floor& floor : floors_)
            if (floor.showFloor == number && &floor != chosen_) show(floor);
        // Without the tolerance, a glide that stops a fraction off could start the next one again
        // and again.
        if (std::abs(middleOf(number) - middle) > kClose) goTo(middleOf(number));
    }

    // --- The chosen floor

    void show(const Floor& floor) {
        // Points into floors_, which is const, so the pointer holds as long as the window.
        chosen_ = &floor;
        // Other floors can be looked at, but the button works for the next one alone, and for none
        // once the tower is climbed.
        const bool isNext = floor.floor == next_ && !isClimbed();
        getControl<Button>("Button_TiaoZhan").setEnabled(isNext);
        GM::updateRedPoint(&getControl("Button_TiaoZhan"), isNext && runes_.checkRuneTowerChallenge());

        setText("FNT_CengShu", std::to_string(floor.showFloor));
        ItemIcon::in(getControl("JiangL2"), kEssence).setNumStr(floor.conf["assets"].at(0).at(1).toInt64());
        setText("Text_Title", floor.rewardTitle);
        // A floor without a text of its own shows the tip for the next rune slot, found by the
        // size of runeList. The panel goes away when there is neither text nor reward.
        const std::string opens = floor.rewardText.empty() ? RuneConfig::getNextRunePosTip(static_cast<int>(runes_.runeList.size()))
                                                           : floor.rewardText;
        setText("Text_JieSuoShuoMing", opens);
        getControl("Panel_JieDuanMuBiao").setVisible(!opens.empty() || !floor.reward.empty());
        Node& row = getControl("Panel_Rune");
        // The row is used again for each chosen floor, so the cells of the former one must go
        // first.
        row.removeChildren();
        for (const Floor::Opened& opened : floor.reward) showOpened(*row.add(cell_->clone()), opened);
        getControl("imagePass").setVisible(floor.floor < next_ || isClimbed());
    }
    void showOpened(Node& cell, const Floor::Opened& opened) {
        cell.setVisible(true);
        auto& picture = getControl<Image>(cell, "Image_FuWen");
        picture.setPicture(ResPathManager::getRuneTypeIcon(opened.isType ? opened.id : 0));
        getControl(cell, "Image_Pos").setVisible(!opened.isType);
        // A reward is either a rune type or a slot. A type can be tapped for the tips of its rune
        // of quality 4, and returns here; a slot shows its own picture.
        if (opened.isType)
            return setControlTouch(
                cell, [rune = RuneConfig::getRuneId(opened.id, 4)] { UIManager::addTipLayer(create("common.RuneTipsGain", Args(rune))); });
        getControl<Image>(cell, "Image_Pos").setPicture(ResPathManager::getRunePosIcon(opened.id));
        // The seal lies on a slot as long as runeList has no entry for it.
        picture.setVisible(!runes_.runeList.contains(opened.id));  // the seal
    }

    void enter() {
        if (!chosen_) return;
        // With 7 free places the request goes out. With 6, a dialog offers the way to the tab for
        // taking runes apart.
        if (runes_.freePlaces() >= kLeastPlaces) return ask_([this] { runes_.c12324(); });
        SysDialogNewBox::show({.msgId = kAskResolve, .callback = [] { UIManager::loadUILayer(kRunes, Tag{kResolveTab}); }});
    }

    // --- A new part: the old tower falls, the new one rises, and then the words come.

    void collapse() {
        tower_.jumpToPercent(0);
        for (const char* name : kWords) getControl(name).setVisible(false);
        // Off until rise() calls showFloors(), which sets it again through show().
        getControl<Button>("Button_TiaoZhan").setEnabled(false);
        auto* dust = getControl("Panel_Zuo").make<FrameAnimator>(kCollapse);
        dust->bind({});
        // Hidden halfway through the effect; rise() starts when the effect is over.
        after(dust->playTime() / 2, [this] { tower_.setVisible(false); });
        dust->play({.loop = 0, .removeSelf = true, .onComplete = [this] { rise(); }});
    }
    void rise() {
        // Done while the tower is hidden, so the lights and names are in place when it comes into
        // view.
        showFloors();
        // Read before the tower is moved down by its full height, as the way back ends here.
        const Vec2 home = tower_.position();
        tower_.setPosition(home - Vec2{0, kHeight});
        tower_.setVisible(true);
        tower_.run(Act::sequence(Act::ease(Act::moveTo(2, home), Ease::Out, 1.5f), Act::call([this] {
            for (const char* name : kWords) {
                Node& words = getControl(name);
                // The words start half a window to the right and slide back to this place, so it
                // is taken before the shift.
                const Vec2 place = words.position();
                words.setPosition(place + Vec2{size().width / 2, 0});
                words.setVisible(true);
                words.run(Act::ease(Act::moveTo(.6, place), Ease::In, 3));
            }
            // Comes after the rise, so the marks don't point at an empty place.
            showChosenMarks();
        })));
    }

    static constexpr const char* kWords[] = {"Image_Title_Bg", "FileNode_Reward"};
    // When the floor to climb next is the current one itself, there is nothing above it.
    bool isClimbed() const { return next_ == runes_.curRuneTowerId; }

    RuneController& runes_ = RuneController::getInstance();
    // Set from runes_, as is floors_, so runes_ must stay declared before both.
    const int next_ = RuneConfig::getNextRuneTower(runes_.curRuneTowerId);
    const std::vector<Floor> floors_ = RuneConfig::getCurRuneTowerData(runes_.curRuneTowerId);  // the top first
    const std::unique_ptr<Node> cell_ = takeRow("Panel_RuneCell");
    ListView& tower_ = getControl<ListView>("ScrollViewTower");
    // The pieces belong to the content of tower_; these pointers don't own them.
    std::array<Node*, kFloors> pieces_{};
    Node* roof_ = nullptr;
    const Floor* chosen_ = nullptr;
    const AskOnce ask_{*this};
};

WINDOW("rune.RuneTowerUI", RuneTowerUI)
