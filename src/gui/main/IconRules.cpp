#include "gui/main/IconRules.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/config/MainUIConfig.h"
#include "core/pop/IconMenu.h"
#include "core/pop/UIManager.h"
#include "core/role/PayHooks.h"
#include "ctrl/DeleteTestController.h"
#include "ctrl/NewFunctionManager.h"

using namespace GameConfig;

namespace {

// Icons that are there as long as an activity.
const struct { std::string_view icon; const Hook<double(int)>& timeLeft; int id; } kWhile[] = {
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
    if (icon == "BtnWeiXinLiBao" && Hooks::isClosedTest()) return false;
    const auto* rule = std::ranges::find(kWhile, icon, [](const auto& one) { return one.icon; });
    return rule == std::end(kWhile) || rule->timeLeft(rule->id) > 0;
}

}  // namespace

bool IconRules::leadsAnywhere(const Value& row) {
    if (const std::string& page = row["window"].text(); !page.empty() && !UIer::isDefined(page)) return false;
    if (const int uiId = row["index"].toInt()) return UIer::isDefined(UIManager::moduleOf(uiId));
    const int group = row["list"].toInt();
    return !group || std::ranges::any_of(MainUIConfig::getGroupById(group).items(), leadsAnywhere);
}

bool IconRules::isLive(const Value& entry) { return MainUIConfig::isRunning(entry) && leadsAnywhere(entry); }

IconRules::IconLook IconRules::lookOf(const Value& icon, const Feature* unlock) {
    const std::string& name = icon["button"].text();
    if (name == kWedding) return {WeddingService::get() && WeddingService::get()->isOpenMarryEnter(), true};
    const bool isOpen = !unlock || NewFunctionManager::getInstance().isFunctionOpen(unlock);
    if (!leadsAnywhere(icon) || (!isOpen && unlock->showType == Feature::Hide)) return {};
    const int lev = Hooks::roleLevel(), activity = icon["activityId"].toInt(), group = icon["list"].toInt();
    if (const Value& hidden = icon["hideLev"]; hidden.size() == 2 && hidden.at(0).toInt() <= lev && lev <= hidden.at(1).toInt()) return {false, isOpen};
    if (activity) {
        const bool isOn = Hooks::isActOpen(activity) && Hooks::activityState(activity) >= Announced;
        return {isOn, isOn};
    }
    const Value& entries = MainUIConfig::getGroupById(group);
    return {entries.empty() ? isDue(name) : std::ranges::any_of(entries.items(), isLive), isOpen};
}

std::vector<Value> IconRules::openEntries(int group) {
    auto entries = MainUIConfig::getGroupOpenList(group);
    std::erase_if(entries, [](const Value& entry) { return !leadsAnywhere(entry); });
    return entries;
}
