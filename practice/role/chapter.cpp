// Skill chapters and the potentials of skills.
#include "practice/role/Chapters.h"

#include "chapter.pb.h"
#include "core/config/ChapterConfig.h"
#include "core/config/GameConfig.h"
#include "practice/RoleRecord.h"
#include "practice/role/Boons.h"
#include "practice/story/Tasks.h"
#include "practice/world/Dungeons.h"
#include "task.pb.h"

using namespace GameConfig;

namespace {

constexpr double kLooks = 2;  // seconds
constexpr int kShape = 2;  // the type of chapters that teach transformations
constexpr int kLevels[] = {1, 0, 0, 0, 0, 0, 130, 180, 240, 300, 350, 400, 450},
              kShapeLevel = 50;  // at which those without quests are finished
constexpr int kPoints = 8, kGift = 60, kBook = 22617;  // skill points and a book come with a new chapter

// Places count from 0: place 6 asks for level 130, and place 13, beyond the table, for one above
// RoleMaxLev. Chapters of the type kShape ask for 50 at any place.
int levelOf(int type, size_t place) { return type == kShape ? kShapeLevel : place < std::size(kLevels) ? kLevels[place] : RoleMaxLev + 1; }

// Some end with a boss in a dungeon. Who begins at a higher level, or has left it behind, need not fight it.
bool waitsForBoss(Practice::Player& player, int type, size_t place, const Value& row) {
    // A boss of 0 means that the chapter ends without a fight.
    const int boss = row["dungBid"].toInt();
    // The fight is waived once the role has the level of the next place. At place 5 of the main
    // line that is 130: at 129 the role must fight, at 130 no longer. At places 0 to 4 the next
    // level is 0, so no fight is waited for there.
    return boss && !Dungeons::gradeOf(player, boss) && RoleRecord::of(player).base().lev() < levelOf(type, place + 1);
}

// Those that the role has finished since the last time, and the one that it works on now.
std::vector<msg::s10655> advance(Practice::Player& player) {
    // The message that c10654 sends is also the kept state, so what is changed here is what the
    // client gets when it asks.
    auto& kept = player.state<msg::s10654>();
    std::vector<msg::s10655> changes;
    // No page yet means a first call. All that the role has already passed is then finished at
    // once, without its bosses.
    const bool isNew = !kept.page_size();
    const int quest = Tasks::mainQuest(player);
    for (const int type : {ChapterType::MainLine, kShape}) {
        auto page = std::ranges::find(*kept.mutable_page(), type, &msg::ChapterPage::page_type);
        if (page == kept.mutable_page()->end()) {
            // Adding can move the pages in memory, so the iterator is taken anew afterwards.
            kept.add_page()->set_page_type(type);
            page = std::prev(kept.mutable_page()->end());
        }
        msg::s10655 change;
        change.set_page_type(type);
        const auto& rows = ChapterConfig::getChapterInfoByType(type)["list"].items();
        for (size_t i = 0; i < rows.size(); ++i) {
            // Chapters are added one at a time as the loop gets to them, so a page holds the
            // finished ones and at most one that is still open.
            if (static_cast<int>(i) == page->list_size()) page->add_list()->set_index(rows[i]["index"].toInt());
            msg::Chapter& chapter = *page->mutable_list(static_cast<int>(i));
            const auto& quests = rows[i]["task"].items();
            // Quests count as done when their id is below that of the present main quest, which
            // relies on ids that rise along the main line. With quests 101, 102 and 103, being at
            // 103 gives 2 done, and the chapter is complete at 104.
            const int done = static_cast<int>(std::ranges::count_if(quests, [quest](const Value& bid) { return bid.toInt() < quest; }));
            // Without quests the level decides, and the count of done ones stays 0.
            const bool isReached = quests.empty() ? RoleRecord::of(player).base().lev() >= levelOf(type, i)
                                                  : done == static_cast<int>(quests.size());
            const int status = !isReached                          ? ChapterStatus::Doing
                : !isNew && waitsForBoss(player, type, i, rows[i]) ? ChapterStatus::Boss
                                                                   : ChapterStatus::Done;
            // A finished chapter stays finished and is not reported again, whatever the tables or
            // the quest say later. The gifts in tellChanges rely on this.
            if (chapter.status() == ChapterStatus::Done) continue;
            if (chapter.status() != status || chapter.proc() != done) {
                chapter.set_status(status);
                chapter.set_proc(done);
                chapter.set_lev(1);
                *change.add_list() = chapter;
            }
            // Nothing beyond an open chapter is looked at, so chapters finish strictly in their
            // order, even when a later one would already meet its terms.
            if (status != ChapterStatus::Done) break;
        }
        if (change.list_size()) changes.push_back(change);
    }
    return changes;
}

// Unlike its namesake in Boons.cpp, which returns a copy with talents, this one returns the kept
// entry itself and adds it if it is missing, so changes to it last.
msg::SkillPotential& potentialOf(Practice::Player& player, int skill) {
    auto& kept = *player.state<msg::KeptPotentials>().mutable_list();
    const auto found = std::ranges::find(kept, skill, &msg::SkillPotential::skill_bid);
    if (found != kept.end()) return *found;
    kept.Add()->set_skill_bid(skill);
    return *kept.rbegin();
}

// A stage not yet worked on is added with level 0, so callers can compare and raise it without a
// special case.
msg::PotentialStage& stageOf(msg::SkillPotential& skill, int index) {
    const auto found = std::ranges::find(*skill.mutable_list(), index, &msg::PotentialStage::index);
    if (found != skill.mutable_list()->end()) return *found;
    skill.add_list()->set_index(index);
    return *skill.mutable_list()->rbegin();
}

// advance reports a chapter as finished just once, so its gifts come once. Whoever calls advance
// elsewhere and drops the result also drops the gifts of the chapters it finished.
void tellChanges(Practice::Player& player) {
    RoleRecord& role = RoleRecord::of(player);
    for (const msg::s10655& change : advance(player)) {
        player.send(change);
        for (const msg::Chapter& chapter : change.list())
            if (chapter.status() == ChapterStatus::Done) role.addAsset(kPoints, kGift), role.addItem(kBook, 1), role.update();
    }
}

}  // namespace

int finishedChapters(Practice::Player& player) {
    // Features may ask before the role has entered, when there are no pages to count yet.
    if (!player.state<msg::s10654>().page_size()) advance(player);
    int finished = 0;
    // Chapters of the type kShape are left out here, although skillsOfChapters does include what
    // they teach.
    for (const msg::ChapterPage& page : player.state<msg::s10654>().page())
        if (page.page_type() == ChapterType::MainLine)
            finished += static_cast<int>(std::ranges::count(page.list(), +ChapterStatus::Done, &msg::Chapter::status));
    return finished;
}

// Takes the finished chapters of both types. Those for which the table gives 0 with this career
// add nothing.
std::vector<int> skillsOfChapters(Practice::Player& player) {
    if (!player.state<msg::s10654>().page_size()) advance(player);
    std::vector<int> skills;
    for (const msg::ChapterPage& page : player.state<msg::s10654>().page())
        for (const msg::Chapter& chapter : page.list())
            if (chapter.status() == ChapterStatus::Done)
                if (const int bid = ChapterConfig::getSkill(
                        ChapterConfig::getChapterInfoByIndex(page.page_type(), chapter.index()), RoleRecord::of(player).base().career()))
                    skills.push_back(bid);
    return skills;
}

PRACTICE(c10654) { player.send(player.state<msg::s10654>()); }

PRACTICE_AFTER(c10200) {
    // The result is dropped on purpose of the setup: chapters finished in this first call bring
    // neither points nor books.
    if (!player.state<msg::s10654>().page_size()) advance(player);
    // Chapters that depend on the level or on a boss can finish without a c10611, so they are
    // looked for at intervals as well.
    player.every(kLooks, [&player] { tellChanges(player); });
}

PRACTICE_AFTER(c10611) { tellChanges(player); }  // before the role sets out for the next quest

PRACTICE(c10657) {
    msg::s10657 answer;
    const auto all = Boons::potentialsOf(player);
    answer.mutable_list()->Assign(all.begin(), all.end());
    player.send(answer);
}

// All checks come before any payment, so a refusal up to there costs nothing. After that the price
// is gone, whether the attempt succeeds or not.
PRACTICE(c10658) {
    RoleRecord& role = RoleRecord::of(player);
    msg::s10658 answer;
    answer.set_skill_bid(request.skill_bid());
    answer.set_index(request.index());
    const auto refuse = [&](const char* why) { player.refuse(why, answer); };

    const PotentialStage* row = ChapterConfig::getPotentialStage(request.skill_bid(), request.index());
    const auto known = skillsOfChapters(player);
    if (!row || std::ranges::find(known, request.skill_bid()) == known.end()) return refuse("尚未学会该技能");
    msg::SkillPotential& skill = potentialOf(player, request.skill_bid());
    // Each condition asks either for a level of the role or for one of another stage of the same
    // skill; a stage never raised counts as 0.
    for (const auto& cond : row->cond)
        if ((cond.kind == ChapterCondType::RLevel ? role.base().lev() : stageOf(skill, cond.stage).lev()) < cond.lev)
            return refuse("该潜能尚未开启");
    msg::PotentialStage& stage = stageOf(skill, request.index());
    if (stage.lev() >= row->topLev()) return refuse("潜能已达最高等级");

    // The present level is the index of the next step: at level 0 the first entry tells the price
    // of level 1. The check against topLev above has to come first, as there is no next entry at
    // the top.
    const PotentialLevel& next = row->list[static_cast<size_t>(stage.lev())];
    // The book is optional. With a bid of 0 none is used, and each later use of the iterator is
    // guarded by the bid, since it may then point to the end.
    const auto book = std::ranges::find(next.item, request.bid(), &PotentialLevel::Book::itemBid);
    if (request.bid() && (book == next.item.end() || role.itemNum(book->itemBid) < book->num)) return refuse("技能书不足");
    // All costs are checked before the first is paid, so that a role short of the second does not
    // lose the first.
    if (!std::ranges::all_of(next.assets, [&](const auto& cost) { return role.asset(cost.code) >= cost.num; })) return refuse("技能点不足");
    for (const auto& cost : next.assets) role.pay(cost.code, cost.num);
    if (request.bid()) role.takeItem(book->itemBid, book->num);
    // The roll is from 1 to 100: a rate of 40 with a book of 20 succeeds up to 60. Without a book,
    // 40 is the limit.
    if (player.practice().random(1, 100) > next.rate + (request.bid() ? book->rate : 0)) return refuse("潜能提升失败");
    stage.set_lev(stage.lev() + 1);
    answer.set_lev(stage.lev());
    player.grant("潜能提升成功", answer);
}
