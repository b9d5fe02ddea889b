// The dragon vein: eight points a stage, each of which adds to one attribute.
#include "controls/AttrLines.h"
#include "core/config/DragonVeinConfig.h"
#include "core/config/GameConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/Language.h"
#include "ctrl/growth/DragonVeinController.h"
#include "engine/base/Format.h"

namespace {

// Draws the dragon vein from the info in DragonVeinController and requests the next rise. The
// update event leads to updateInfo(), which fills the points and the two blocks of stage bonuses;
// the constructor calls it as well, for info that has already come. Until there is info, only the
// button's text is set and touches on points do nothing. The bubble of a point lies outside this
// path and is worked out at the touch.
constexpr int kPoints = 8, kRules = 30801, kGlow = 9166;
constexpr float kBesidePoint = 20, kBubbleEdges = 35;

// One sign below the other, in the font's numerals, where "0" is ten.
std::string numeral(int stage) {
    // 7 gives "7", 10 gives "0", 13 gives "0" over "3", and 25 gives "2" over "0" over "5". A
    // single ten gets no "1" before it.
    const int tens = stage / 10, ones = stage % 10;
    if (!tens) return std::to_string(ones);
    return (tens > 1 ? std::to_string(tens) + "\n" : "") + "0" + (ones ? "\n" + std::to_string(ones) : "");
}

// Works on its own copy, so the lines of the caller stay without the sign.
std::vector<AttrLines::Line> plus(std::vector<AttrLines::Line> lines) {
    for (auto& line : lines) line.value = "+" + line.value;
    return lines;
}

}  // namespace

class DragonVein final : public UIer {
public:
    DragonVein() : UIer("LongMaiXiTong.LongMaiXiTong") {
        for (int i = 1; i <= kPoints; ++i) setControlTouch(point(i), [this, i] { checkCurrLevAdd(i); });
        setControlTouch("Button_tisheng", [this] { vein_.c12617(); });
        setControlTouch("Button_BangZhu", [] { UIManager::addTipLayer(create("DungRuleTips", Args(kRules))); });
        setControlTouch("Button_ShuXingJiaCheng", [this] { getControl("Panel_DiBan").setVisible(true); });
        setControlTouch("Panel_ZheDang", [this] { getControl("Panel_DiBan").setVisible(false); });
        on(EVENT_DRAGON_INFO_UPDATE, &DragonVein::updateInfo);
        updateInfo();
    }

private:
    Button& point(int i) { return getControl<Button>(fmt::format("Button_{}", i)); }

    void updateInfo() {
        const auto& info = vein_.dragonVeinInfo;
        // The first text is for a vein at stage 0 and level 0; missing info gets the second, like
        // any later level.
        setText("Text_tisheng", Language::get("dragonEvin", info && !info->stage && !info->lev ? 1 : 2));
        if (!info) return;
        setContent(*info);
        setTotalAttr(*info);
    }

    void setContent(const DragonVeinController::DragonVeinInfo& info) {
        const Value &now = DragonVeinConfig::getUpLvCnf(info.dragon_vein, info.stage, info.lev),
                    &next = DragonVeinConfig::getNextConf(info.dragon_vein, info.stage, info.lev);
        const int64_t cost = next["soulConsume"].toInt64();
        // Stage 0, before the first rise, is shown as the first stage.
        setText("BitmapFontLabel_1", numeral(std::max(info.stage, 1)));
        setText("zhanlizhi", std::to_string(info.power));
        setText("Text_need", std::to_string(cost));
        setText("Text_now", std::to_string(info.dragon_soul));
        // Red only if the souls do not suffice; an amount equal to the cost stays white.
        getControl<Label>("Text_now").setTextColor(cost > info.dragon_soul ? GameConfig::RED : GameConfig::WHITE);
        getControl<Image>("Image_Long_1").setPicture(fmt::format("UIImages/longmai_bg_{}.jpg", info.dragon_vein));
        getControl<Image>("Image_LongMing_1").setPicture(fmt::format("UIImages/word_longming_{}.png", info.dragon_vein));
        for (int i = 1; i <= kPoints; ++i) light(point(i), i <= info.lev);
        // Eight points have seven bars between them, and a bar is lit when the points at both its
        // ends are. At level 3 these are points 1 to 3 and bars 1 and 2.
        for (int i = 1; i < kPoints; ++i)
            getControl<Image>(fmt::format("Image_bar_{}", i))
                .setPicture(fmt::format("UIImages/longmai_xian_{}jihuo.png", i < info.lev ? "" : "wei"));
        // If the present level has no row, the one for 0, 0, 0 takes its place as the side to
        // compare with.
        AttrLines::show(getControl("ListView_1"), (now ? now : DragonVeinConfig::getUpLvCnf(0, 0, 0))["allAddAttr"], next["addAttr"]);
    }

    void light(Button& point, bool isLit) {
        point.setNormalPicture(fmt::format("UIImages/longmai_yuan_{}jihuo.png", isLit ? "" : "wei"));
        auto* effect = point.child<FrameAnimator>("effect");
        // The glow is made when a point is first lit and found by its name afterwards, so redraws
        // do not pile up effects. A point that goes dark only hides it.
        if (!effect && isLit) {
            effect = point.make<FrameAnimator>(kGlow);
            effect->setName("effect");
            effect->bind({});
            effect->play({.loop = 1});
        }
        if (effect) effect->setVisible(isLit);
    }

    void setTotalAttr(const DragonVeinController::DragonVeinInfo& info) {
        // Serves the present and the next stage alike. An empty bonus swaps the block for the text
        // that stands in its place; the texts are then filled all the same, with the stage raised
        // to 1.
        const auto show = [this](const Value& bonus, const char* block, const char* none, const char* target, const char* list) {
            getControl(block).setVisible(static_cast<bool>(bonus));
            getControl(none).setVisible(!bonus);
            setText(target, fill(Language::get("dragonEvin", 3), std::max(bonus["stage"].toInt(), 1), 1));
            auto lines = plus(AttrLines::of(bonus["stageAddAttr"]));
            // The 14 digits drop trailing zeros and the rounding of doubles: 0.07 * 100 is
            // slightly more than 7, yet is written as "+7%".
            lines.push_back({Language::get("dragonEvin", 4), fmt::format("+{:.14g}%", bonus["addPer"].toDouble() * 100), ""});
            AttrLines::show(getControl(list), lines);
        };
        show(DragonVeinConfig::getStageAdd(info.dragon_vein, info.stage), "Panel_dangqian", "Text_WeiJiHuo", "Text_Target", "ListView_2");
        show(DragonVeinConfig::getNextStageAdd(info.dragon_vein, info.stage), "Panel_xiaji", "Text_max", "Text_Target2", "ListView_3");
    }

    // What a point adds; a second tap on it hides that again.
    void checkCurrLevAdd(int i) {
        const auto& info = vein_.dragonVeinInfo;
        auto& bubble = getControl<Image>("Panel_GaiJiJiaCheng");
        if (!info) return;
        // exchange() stores the new point and returns the former one. Visibility has to be asked
        // too: after a second tap hides the bubble, told_ still names the point, and a third tap
        // must show it again.
        if (std::exchange(told_, i) == i && bubble.isVisible()) return bubble.setVisible(false);
        const auto lines = plus(
            AttrLines::of(DragonVeinConfig::getUpLvCnf(std::max(info->dragon_vein, 1), std::max(info->stage, 1), i)["addAttr"]));
        // A point without attributes must not leave the bubble of another one standing.
        if (lines.empty()) return bubble.setVisible(false);
        setText("Text_GaiJiShuXing", lines[0].name);
        setText("Text_GaiJiZhi", lines[0].value);
        // After the texts, which decide the row's width, and before the test of the space below,
        // which uses the bubble's width.
        bubble.setWidth(getControl("Row_GaiJi").size().width + kBubbleEdges);
        const Vec2 at = point(i).position();
        // In a panel 720 wide with a bubble of 180, a point at 500 ends at 700 and has it on the
        // right. At 540 it would reach 720, so it is anchored by its right edge at 520 and extends
        // to the left.
        const bool fits = at.x + kBesidePoint + bubble.size().width < getControl("Panel_1").size().width;
        bubble.setAnchor(fits ? 0 : 1, .5f);
        bubble.setPosition(at + Vec2{fits ? kBesidePoint : -kBesidePoint, 0});
        bubble.setVisible(true);
    }

    DragonVeinController& vein_ = DragonVeinController::getInstance();
    int told_ = 0;  // the point that was touched last
};

WINDOW("rolenew.DragonVein", DragonVein)
