/*
 * Mirrors the server's chapters and skill potentials and answers questions from that copy. The c
 * methods only send; the stored data changes when an answer reaches one of the s handlers bound in
 * the constructor. Handlers store first and dispatch their event afterwards, so listeners that ask
 * back already see the new state.
 */
#include "ctrl/ChapterController.h"

#include "chapter.pb.h"
#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/system/GetConfig.h"

namespace {

ChapterController::Chapter read(const msg::Chapter& d) { return {d.index(), d.status(), d.proc(), d.lev()}; }

}  // namespace

ChapterController::ChapterController() {
    on(&ChapterController::s10654);
    on(&ChapterController::s10655);
    on(&ChapterController::s10657);
    on(&ChapterController::s10658);
}

// --- Chapters

void ChapterController::c10654() { Neter::send<msg::c10654>(); }

void ChapterController::c10656(int type, int index) {
    Neter::send<msg::c10656>([&](auto& r) { r.set_type(type), r.set_index(index); });
}

// The full list: clearing first drops chapters that it no longer names. The flag is set before the
// event, so listeners find it true.
void ChapterController::s10654(const msg::s10654& d) {
    chapterDict.clear();
    for (const msg::ChapterPage& page : d.page())
        for (const msg::Chapter& chapter : page.list()) chapterDict[page.page_type()][chapter.index()] = read(chapter);
    chapterInit = true;
    EventManager::dispatch(EVENT_CHAPTER_INFO_INIT);
}

// Overwrites only the chapters named here; the others of the page stay. The event carries the
// message, which tells listeners what changed.
void ChapterController::s10655(const msg::s10655& d) {
    for (const msg::Chapter& chapter : d.list()) chapterDict[d.page_type()][chapter.index()] = read(chapter);
    EventManager::dispatch(EVENT_CHAPTER_INFO_UPDATE, d);
}

// Searches with find, because [] would create an empty page for an unknown type. Don't keep the
// pointer: the next full list clears the dictionary under it.
const ChapterController::Chapter* ChapterController::getChapterByIndex(int type, int index) const {
    const auto page = chapterDict.find(type);
    if (page == chapterDict.end()) return nullptr;
    const auto chapter = page->second.find(index);
    return chapter == page->second.end() ? nullptr : &chapter->second;
}

// The current chapter is the last in key order: with 1, 2 and 5 stored it is 5. The check for an
// empty page must stay, as rbegin has nothing to point to there.
const ChapterController::Chapter* ChapterController::getCurChapterByType(int type) const {
    const auto page = chapterDict.find(type);
    return page == chapterDict.end() || page->second.empty() ? nullptr : &page->second.rbegin()->second;
}

// A chapter the server has not named counts as not obtained.
bool ChapterController::isObtainChapter(int type, int index) const {
    const Chapter* chapter = getChapterByIndex(type, index);
    return chapter && chapter->status == GameConfig::ChapterStatus::Done;
}

// --- Potentials

void ChapterController::c10657() { Neter::send<msg::c10657>(); }

void ChapterController::c10658(int skillBid, int index, int itemBid, int num) {
    Neter::send<msg::c10658>([&](auto& r) { r.set_skill_bid(skillBid), r.set_index(index), r.set_bid(itemBid), r.set_num(num); });
}

void ChapterController::s10657(const msg::s10657& d) {
    for (const msg::SkillPotential& skill : d.list()) {
        // Assigning {} empties the skill's old stages, so one that is gone from the message
        // doesn't linger; the talents below are treated alike. Skills the message doesn't name
        // keep their data.
        auto& stages = chapterSkillDict[skill.skill_bid()] = {};
        for (const msg::PotentialStage& stage : skill.list()) stages[stage.index()] = stage.lev();
        auto& talents = skillTalent[skill.skill_bid()] = {};
        for (const msg::TalentLev& talent : skill.talent_list()) talents[talent.id()] = talent.lev();
    }
    EventManager::dispatch(EVENT_CHAPTER_POTENTIAL_INIT);
}

void ChapterController::s10658(const msg::s10658& d) {
    if (!d.msg().empty()) Message::showMsg(d.msg());
    // The text is shown either way, but a code of 0 stores nothing and sends no event.
    if (!d.code()) return;
    chapterSkillDict[d.skill_bid()][d.index()] = d.lev();
    EventManager::dispatch(EVENT_CHAPTER_POTENTIAL_UPGRADE, d);
}

// Adds up the "cd" of the level reached in each stage and talent. A row holds the whole cut for
// its level: level 3 adds the third row alone, not the first three. Level 0 adds nothing, and an
// unknown skill gives 0.
int ChapterController::getSkillCDCut(int skillBid) const {
    int cut = 0;
    // Tables list the levels from 1 on.
    const auto add = [&cut](const Value& levels, int lev) { if (lev > 0) cut += levels.at(static_cast<size_t>(lev) - 1)["cd"].toInt(); };
    // Stages count from 1 and rows from 0. Stage 0 is skipped, since -1 as a size_t would be a
    // huge index.
    if (const auto stages = chapterSkillDict.find(skillBid); stages != chapterSkillDict.end())
        for (const auto& [stage, lev] : stages->second)
            if (stage > 0) add(GetConfig("taskPage")["skillPotential"][skillBid].at(static_cast<size_t>(stage) - 1), lev);
    if (const auto talents = skillTalent.find(skillBid); talents != skillTalent.end())
        for (const auto& [talent, lev] : talents->second) add(GetConfig("talent")["skillTalent"][skillBid][talent], lev);
    return cut;
}

CONTROLLER(ChapterController)
OPENING(ChapterController, c10654)
OPENING(ChapterController, c10657)
