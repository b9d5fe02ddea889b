/*
 * Decides for one menu icon whether it shows and whether it is open. lookOf tests in a fixed
 * order: the wedding icon, the unlock, the hidden levels, the activity, and last the group of
 * entries or isDue. An earlier answer ends the search.
 */
#include "gui/main/IconRules.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/config/MainUIConfig.h"
#include "core/pop/IconMenu.h"
#include "core/pop/UIManager.h"
#include "core/role/PayHooks.h"
#include "ctrl/events/DeleteTestController.h"
#include "ctrl/start/NewFunctionManager.h"

using namespace GameConfig;

namespace {

// Icons that are there as long as an activity.
const struct {
    std::string_view icon;
    // A reference, so that the table sees the hook as it is at the time of the call and not as it
    // was when the table was built.
    const Hook<double(int)>& timeLeft;
    int id;
} kWhile[] = {
    {"BtnWeiXinLiBao", Hooks::openActivityTimeLeft, openServerID::weChatGift},
    {"BtnLeiChongHaoLi", Hooks::roleActivityTimeLeft, openServerID::dailyTotalRecharge},
    {"BtnCaiYuanGuangJin", Hooks::openActivityTimeLeft, openServerID::bindGoldDail},
    {"BtnKaiFuYunGou", Hooks::openActivityTimeLeft, openServerID::openCloudShop},
    {"BtnZhaoCaiJinBao", Hooks::openActivityTimeLeft, openServerID::goldDail},
    {"BtnFuBenShuangBei", Hooks::activityTimeLeft, ActivityIconId::dailDoubleDungeon},
    {"BtnShuangBeiJingYan", Hooks::activityTimeLeft, ActivityIconId::dailyDoubleEXP},
    {"BtnKFYunGou", Hooks::activityTimeLeft, ActivityIconId::crossCloudShop},
    {"BtnKFXianHuaBang", Hooks::activityTimeLeft, ActivityIconId::flowerRank},
};

bool isDue(std::string_view icon) {
    if (icon == "BtnJingShu") return !Hooks::isGetAllLook();
    if (icon == "BtnXianGouTeHui") return Hooks::hasTimeItems();
    if (icon.starts_with("BtnShanCe")) return DeleteTestController::getInstance()._isDelTest;
    // In a closed test this icon stays away, even if its activity has time left.
    if (icon == "BtnWeiXinLiBao" && Hooks::isClosedTest()) return false;
    const auto* rule = std::ranges::find(kWhile, icon, [](const auto& one) { return one.icon; });
    // An icon that the table does not name counts as due.
    return rule == std::end(kWhile) || rule->timeLeft(rule->id) > 0;
}

}  // namespace

IconRules::IconLook IconRules::lookOf(const Value& icon, const Feature* unlock) {
    const std::string& name = icon["button"].text();
    if (name == kWedding) return {WeddingService::get() && WeddingService::get()->isOpenMarryEnter(), true};
    const bool isOpen = !unlock || NewFunctionManager::getInstance().isFunctionOpen(unlock);
    // A locked feature vanishes only with showType Hide; otherwise its icon may still show, with
    // isOpen false.
    if (!isOpen && unlock->showType == Feature::Hide) return {};
    const int lev = Hooks::roleLevel(), activity = icon["activityId"].toInt(), group = icon["list"].toInt();
    // Both ends belong to the range: with 30 and 40 the icon is hidden at the levels 30 and 40 and
    // can show again at 41. Without exactly two numbers there is no range.
    if (const Value& hidden = icon["hideLev"]; hidden.size() == 2 && hidden.at(0).toInt() <= lev && lev <= hidden.at(1).toInt())
        return {false, isOpen};
    // With an activity, shown and open go together, from the state Announced on.
    if (activity) {
        const bool isOn = Hooks::isActOpen(activity) && Hooks::activityState(activity) >= Announced;
        return {isOn, isOn};
    }
    const Value& entries = MainUIConfig::getGroupById(group);
    // A group with entries shows as soon as one of them is running; only without entries does the
    // icon's own rule count.
    return {entries.empty() ? isDue(name) : std::ranges::any_of(entries.items(), MainUIConfig::isRunning), isOpen};
}
