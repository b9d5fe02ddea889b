// What the first recharge gives to the role's career: two pieces of equipment, a look, and more.
#include "controls/RewardIcons.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/EventIcon.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/role/RoleController.h"
#include "gui/common/RoleFigure.h"

namespace {

constexpr int kWindow = 424, kRecharge = 303;

// The table `shopExt` has a row for each career: its number, what is on show, and the rewards.
const Value& rowOfRole() {
    // Careers count from 1 and rows from 0, so career 3 reads row 2. The max() comes before the
    // conversion to size_t: career 0 then reads row 0, where 0 - 1 would wrap round to a huge
    // index.
    return GetConfig("shopExt")["firstReward"].at(static_cast<size_t>(std::max(RoleController::getInstance().roleBaseVo.career, 1)) - 1);
}

// By place: item, count, effect, stars, legendary attributes.
ItemIcon& showReward(Node& place, const Value& row) {
    // Column 2, the effect, is left out here; showRewards() applies it to the icon that is
    // returned, and other callers add what they want in its place.
    Reward reward{.bid = row.at(0).toInt(), .bind = 1, .num = row.at(1).toInt64(), .star = row.at(3).toInt()};
    for (const Value& id : row.at(4).items()) reward.chuanqi_ids.push_back(id.toInt());
    return RewardIcons::in(place, reward, kWindow);
}

// The first two rewards have places of their own, so the list gets the others. Five rewards leave
// three; with one or none the min() keeps the start within the range and the result is empty.
std::vector<Value> restOf(const Value& rewards) {
    constexpr size_t kFeatured = 2;
    const auto& all = rewards.items();
    return {all.begin() + static_cast<std::ptrdiff_t>(std::min(kFeatured, all.size())), all.end()};
}

}  // namespace

// Rewards and looks depend on the career and are drawn once, on opening. The button depends on the
// state of the first recharge, so showState() runs at the start and again at each state event.
class FirstRecharge final : public UIer {
public:
    FirstRecharge() : UIer("ChongZhiXiTong.ShouChong") {
        setControlTouch("ButtonGO", &FirstRecharge::go);
        showRewards(rowOfRole().at(2));
        showLooks(rowOfRole().at(1));
        on(EVENT_RECHARGE_FIRST_STATE, &FirstRecharge::showState);
        showState();
        EventIcon::calm("BtnShouChong", {"Effect", "Tips"});
    }

private:
    void showRewards(const Value& rewards) {
        // The places are named from 1, so reward 0 goes to ImageItem1. A missing reward fails the
        // test and its place is left as it is.
        for (size_t i = 0; i < 2; ++i)
            if (const Value& row = rewards.at(i))
                showReward(getControl(fmt::format("ImageItem{}", i + 1)), row).setQualityEffect(row.at(2).toInt());
        auto& list = getControl<ListView>("ListView_1");
        const auto cell = takeRow("ImageItem");
        const auto rest = restOf(rewards);
        list.fill(*cell, rest, [](Node& place, const Value& row) { showReward(place, row).addFlashEffect(); });
        const auto count = static_cast<float>(rest.size());
        // The list is made just as wide as its cells and the gaps between them. Three cells of 80
        // with a margin of 10 need 240 + 20 = 260. Without the max() an empty list would get a
        // width of minus one margin.
        list.setWidth(count * cell->size().width + std::max(count - 1, 0.f) * list.margin());
    }

    // The looks come by position: the animated piece first, then the cloth and the offhand weapon,
    // which are both put on one player figure.
    void showLooks(const Value& shown) {
        auto* piece = getControl("ImageGuang1").make<FrameAnimator>(shown.at(0).toInt());
        piece->bind({.shift = {0, 130}});
        piece->play();
        auto* figure = getControl("ImageGuang2").add(DrawObject::create(GameConfig::ObjectType::PLAYER));
        figure->set(DrawObjectType::CLOTH, shown.at(1).toInt());
        figure->set(DrawObjectType::OFFHAND_WEAPON, shown.at(2).toInt());
        figure->setScale(1.2f);
        figure->bind({.shift = {0, 30}});
    }

    // The state picks the button's text, at index state + 1, and what adorns it: the effect while
    // nothing is recharged, the red point while the reward waits. Once claimed the button is
    // disabled. Both helpers are called in every state with a condition, so a change of state also
    // takes the old mark away.
    void showState() {
        const int state = acts_._firstState;
        auto& button = getControl<Button>("ButtonGO");
        setText("Text_17", Language::get("rechargeAct", state + 1));
        button.setEnabled(state != RechargeActController::Claimed);
        GM::updateRedPoint(&button, state == RechargeActController::Recharged, {.pos = Vec2{215, 65}});
        GM::setbtnGetEffect(&button, state == RechargeActController::NotRecharged, 9146);
        // The glow is looked up after the call above and may be absent, so it is adjusted only if
        // found.
        if (Node* glow = button.child("btnEffect")) glow->setScale(0.9f), glow->bind({.shift = {0, -6}});
    }

    // The same button leads to the recharge window or claims, according to the state at the moment
    // of the tap. Claimed would also fall into the second branch, but showState() has disabled the
    // button by then.
    void go() {
        if (acts_._firstState == RechargeActController::NotRecharged) UIManager::loadUILayer(kRecharge, Tag{1});
        else acts_.c12509(1);
    }

    RechargeActController& acts_ = RechargeActController::getInstance();
};

// The rewards have come; more can be had.
class FirstRechargeGet final : public UIer {
public:
    FirstRechargeGet() : UIer("ChongZhiXiTong.ShouChongLingQu") {
        setLayerType(LT_DIALOG);
        setControlOpen("Button_ChongZhi", kRecharge, Args(Tag{1}));
        const auto place = takeRow("Slot_JiangLi");
        // Here all rewards stand in one list with their names; the first two are not set apart as
        // they are in the other window.
        getControl<ListView>("List_JiangLi").fill(*place, rowOfRole().at(2).items(), [](Node& slot, const Value& row) {
            showReward(slot, row).showName();
        });
    }
};

WINDOW("rechargereward.FirstRecharge", FirstRecharge)
WINDOW("rechargereward.FirstRechargeGet", FirstRechargeGet)
