/*
 * Follows the role's progress through chapters and the potentials of its skills. Chapters reported
 * as done may queue a show, and openChapterShow plays the queue one by one whenever the screen is
 * free; the flag playChapterSkilling holds the others back until showEnded clears it. Potentials
 * are kept as levels by skill and stage. From these, the assets and the bag, checkPotentialRed
 * works out what can be raised and passes it on as red dots and hints, so it has to run after each
 * change to them.
 */
#include "ctrl/role/ChapterController.h"

#include "chapter.pb.h"
#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/ChapterConfig.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/GuideManager.h"
#include "core/pop/MainUI.h"
#include "core/scene/Services.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/TransferController.h"
#include "ctrl/start/ForceUpController.h"
#include "ctrl/start/NewFunctionManager.h"
#include "ctrl/start/NewTipsManager.h"
#include "ctrl/world/SceneController.h"

using namespace GameConfig;

namespace {

constexpr int kWaysUp = 4;  // its row among the hints of what makes the role stronger
constexpr int kSkillButton = 102;  // the red dot of the main screen
constexpr int kSilent = 2;  // a chapter's showType: none where its tasks were done one by one

ChapterController::Chapter read(const msg::Chapter& d) { return {d.index(), d.status(), d.proc(), d.lev()}; }

}  // namespace

ChapterController::ChapterController() {
    on(&ChapterController::s10654);
    on(&ChapterController::s10655);
    on(&ChapterController::s10657);
    on(&ChapterController::s10658);
    const auto check = [this] { checkPotentialRed(); };
    on(EVENT_ROLE_ASSETS_CHANGE, check);
    on(EVENT_ROLE_BAG_CHANGE, check);
    on(EVENT_ROLE_LEVEL_UP, check);
    // Shows held back by a guide or a dungeon stay in the queue, so the end of either one has to
    // try again.
    on(EVENT_GUIDE_END, &ChapterController::openChapterShow);
    on(EVENT_SCENE_MODE_CHANGE, [this](const SceneModeChange& change) {
        if (change.lastMode == SceneMode::dungeon && change.mode != SceneMode::dungeon) openChapterShow();
    });
}

// --- Chapters

void ChapterController::c10654() { Neter::send<msg::c10654>(); }

void ChapterController::c10656(int type, int index) {
    Neter::send<msg::c10656>([&](auto& r) { r.set_type(type), r.set_index(index); });
}

void ChapterController::s10654(const msg::s10654& d) {
    chapterDict.clear();
    for (const msg::ChapterPage& page : d.page())
        for (const msg::Chapter& chapter : page.list()) chapterDict[page.page_type()][chapter.index()] = read(chapter);
    chapterInit = true;
    EventManager::dispatch(EVENT_CHAPTER_INFO_INIT);
}

void ChapterController::s10655(const msg::s10655& d) {
    for (const msg::Chapter& changed : d.list()) {
        // The reference is to the stored chapter, not to a temporary. Shows are only queued in
        // this loop and start after it, when all changes of the message are in place.
        const Chapter& chapter = chapterDict[d.page_type()][changed.index()] = read(changed);
        if (chapter.status == ChapterStatus::Done) chapterDone(d.page_type(), chapter);
        else if (auto* guides = GuideService::get(); guides && chapter.status == ChapterStatus::Boss)
            guides->checkGuideTrigger(GuideTriggerType::ChapterDone, d.page_type(), chapter.index);
    }
    openChapterShow();
    EventManager::dispatch(EVENT_CHAPTER_INFO_UPDATE, d);
}

// The pointer leads into chapterDict, so it must not be kept beyond the next s10654, which clears
// the map.
const ChapterController::Chapter* ChapterController::getChapterByIndex(int type, int index) const {
    const auto page = chapterDict.find(type);
    if (page == chapterDict.end()) return nullptr;
    const auto chapter = page->second.find(index);
    return chapter == page->second.end() ? nullptr : &chapter->second;
}

const ChapterController::Chapter* ChapterController::getCurChapterByType(int type) const {
    const auto page = chapterDict.find(type);
    // The map is ordered by index, so the last entry is the furthest chapter the server has sent.
    return page == chapterDict.end() || page->second.empty() ? nullptr : &page->second.rbegin()->second;
}

bool ChapterController::isObtainChapter(int type, int index) const {
    const Chapter* chapter = getChapterByIndex(type, index);
    return chapter && chapter->status == ChapterStatus::Done;
}

// --- The show

void ChapterController::chapterDone(int type, const Chapter& chapter) {
    const Value& row = ChapterConfig::getChapterInfoByIndex(type, chapter.index);
    if (!row || (row["showType"].toInt() == kSilent && chapter.proc > 0)) return;
    // A chapter that opens features is announced by an event and not queued here. Others are
    // queued only up to lev 1, so higher ones pass without a show.
    if (Hooks::opensFeatures(type, chapter.index)) EventManager::dispatch(EVENT_CHAPTER_NEW_OPEN, Show{type, chapter.index});
    else if (chapter.lev <= 1) chapterShowList.push_back({type, chapter.index});
}

void ChapterController::addShow(Show show) {
    chapterShowList.push_back(std::move(show));
    openChapterShow();
}

void ChapterController::openChapterShow() {
    // Each of these conditions leaves the queue untouched, so a call at a bad moment loses
    // nothing.
    if (playChapterSkilling || chapterShowList.empty() || !GetMainUI() || SceneController::getInstance().sceneMode == SceneMode::dungeon ||
        GuideManager::isGuideStart() || NewFunctionManager::getInstance().isShowing())
        return;
    const Show show = std::move(chapterShowList.front());
    chapterShowList.pop_front();
    playChapterSkilling = true;
    if (auto* tips = NewTipsManager::existing()) tips->showNext();
    // If the window can't be created, the show counts as ended at once; otherwise the flag would
    // stay set and block the queue for good.
    if (auto shown = UIer::create("chapter.ChapterSkillShow", Args(show))) GetMainUI()->addNode(std::move(shown), UILevel::UI_POP);
    else showEnded(show);
}

void ChapterController::showEnded(const Show& show) {
    // Cleared before the callback, so that a show added from there can start.
    playChapterSkilling = false;
    if (auto* tips = NewTipsManager::existing()) tips->showNext();
    if (show.ended) show.ended();
    if (auto* quests = ChapterQuests::get()) quests->resumeTask(show.type, show.index);
    // The next show starts from a timer and not from inside this call, so a row of shows without a
    // window doesn't nest ever deeper. With an empty queue only the check for new functions is
    // left to do.
    after(0, [this] {
        openChapterShow();
        if (auto* unlocks = UnlockService::get()) unlocks->checkNewFunction();
    });
}

// --- Potentials

void ChapterController::c10657() { Neter::send<msg::c10657>(); }

void ChapterController::c10658(int skillBid, int index, int itemBid, int num) {
    Neter::send<msg::c10658>([&](auto& r) { r.set_skill_bid(skillBid), r.set_index(index), r.set_bid(itemBid), r.set_num(num); });
}

void ChapterController::s10657(const msg::s10657& d) {
    for (const msg::SkillPotential& skill : d.list()) {
        // A skill that is named gets its stages and talents replaced as a whole; the others keep
        // theirs.
        auto& stages = chapterSkillDict[skill.skill_bid()] = {};
        for (const msg::PotentialStage& stage : skill.list()) stages[stage.index()] = stage.lev();
        auto& talents = skillTalent[skill.skill_bid()] = {};
        for (const msg::TalentLev& talent : skill.talent_list()) talents[talent.id()] = talent.lev();
    }
    checkPotentialRed();
    EventManager::dispatch(EVENT_CHAPTER_POTENTIAL_INIT);
}

void ChapterController::s10658(const msg::s10658& d) {
    if (!d.msg().empty()) Message::showMsg(d.msg());
    if (!d.code()) return;
    chapterSkillDict[d.skill_bid()][d.index()] = d.lev();
    // At this event the level is new but the red dots are still the old ones;
    // EVENT_CHAPTER_POTENTIAL_RED follows when they are worked out.
    EventManager::dispatch(EVENT_CHAPTER_POTENTIAL_UPGRADE, d);
    checkPotentialRed(d.skill_bid());
}

int ChapterController::getPotentialLev(int skillBid, int stage) const {
    const auto skill = chapterSkillDict.find(skillBid);
    if (skill == chapterSkillDict.end()) return 0;
    const auto lev = skill->second.find(stage);
    return lev == skill->second.end() ? 0 : lev->second;
}

bool ChapterController::isPotentialDue(int skillBid, int stage) const {
    const auto skill = chapterPotentRed.find(skillBid);
    return skill != chapterPotentRed.end() &&
        std::ranges::any_of(skill->second, [stage](const auto& due) { return due.second && (!stage || due.first == stage); });
}

// The role's level doesn't count here.
bool ChapterController::canRaise(int skillBid, int index) const {
    const PotentialStage* stage = ChapterConfig::getPotentialStage(skillBid, index);
    const int lev = getPotentialLev(skillBid, index);
    // A stage without conditions can't be raised. The test for a negative level also protects the
    // cast below, which would turn -1 into a huge index.
    if (!stage || stage->cond.empty() || lev < 0 || lev >= stage->topLev()) return false;
    for (const auto& cond : stage->cond)
        if (cond.kind == ChapterCondType::PLevel && getPotentialLev(skillBid, cond.stage) < cond.lev) return false;
    // The list counts from 0, so the present level is the index of the next step: at level 0 the
    // costs are in list[0].
    const PotentialLevel& next = stage->list[static_cast<size_t>(lev)];
    return std::ranges::all_of(next.assets,
               [](const auto& cost) {
                   const std::string& atom = MoneyCodeMap(cost.code).atom;
                   // A currency without a name among the assets can't be paid. A step without
                   // costs passes both tests.
                   return !atom.empty() && RoleController::getInstance().roleAssetsVo[atom] >= cost.num;
               }) &&
        std::ranges::all_of(
            next.itemCost, [](const auto& cost) { return RoleBagController::getInstance().getBagItemNumByBid(cost.code) >= cost.num; });
}

void ChapterController::checkPotentialRed(int skillBid) {
    for (const auto& skill : ChapterConfig::getAllSkillWithPotential(RoleController::getInstance().roleBaseVo.career)) {
        // A skillBid of 0 means all skills. Those whose chapter isn't done are passed over, and
        // their entries are left as they are.
        if ((skillBid && skill.skillBid != skillBid) || !isObtainChapter(skill.chapType, skill.sessionIndex)) continue;
        for (const PotentialStage& stage : ChapterConfig::getPotentialBySkill(skill.skillBid))
            chapterPotentRed[skill.skillBid][stage.index] = canRaise(skill.skillBid, stage.index);
    }
    // Looks at all skills, even after a check of a single one, since another may still be due.
    canUpgradeRed = std::ranges::any_of(chapterPotentRed, [this](const auto& skill) { return isPotentialDue(skill.first); });
    ForceUpController::getInstance().setIdList(kWaysUp, canUpgradeRed);
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kSkillButton, canUpgradeRed || TransferController::getInstance().leftTalentPoint > 0});
    EventManager::dispatch(EVENT_CHAPTER_POTENTIAL_RED);
}

int ChapterController::getSkillCDCut(int skillBid) const {
    // Stands in for a skill without levels, so that the lookup adds no entry and both branches
    // give a reference of the same type.
    static const std::map<int, int> none;
    const auto stages = chapterSkillDict.find(skillBid), talents = skillTalent.find(skillBid);
    return ChapterConfig::getSkillCDCut(
        skillBid, stages == chapterSkillDict.end() ? none : stages->second, talents == skillTalent.end() ? none : talents->second);
}

CONTROLLER(ChapterController)
OPENING(ChapterController, c10654)
OPENING(ChapterController, c10657)
