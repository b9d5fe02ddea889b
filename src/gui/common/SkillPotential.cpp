/*
 * Holds the choice of skill, stage and book, and works out levels, prices and chances from the
 * tables and controllers each time it is asked. Only the chosen book is stored with its numbers,
 * so it is dropped whenever a stage is chosen. An upgrade passes the price check, then perhaps a
 * question to the player, and ends in the request.
 */
#include "gui/common/SkillPotential.h"

#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/items/ShopController.h"
#include "ctrl/role/ChapterController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SkillController.h"
#include "engine/base/Format.h"

using namespace GameConfig;

namespace {

constexpr int kGoodRate = 80, kGoodBook = 70;  // per cent
constexpr int kPoints = 3005;  // the goods that bring more of the currency
enum Notice { kLowRate = 31301, kDearBook = 3905 };
enum Text { kTitle = 49, kRoleLev = 51, kEarlier = 53, kNoBook = 54 };

int64_t held(int itemBid) { return RoleBagController::getInstance().getBagItemNumByBid(itemBid); }
int levelOf(int skill, int stage) { return ChapterController::getInstance().getPotentialLev(skill, stage); }

}  // namespace

std::vector<int> SkillPotential::skills() {
    std::vector<int> bids = ChapterConfig::getCanUplvSkillsByCareer(RoleController::getInstance().roleBaseVo.career);
    std::erase_if(bids, [](int bid) { return !SkillController::getInstance().isLearnedSkill(bid); });
    return bids;
}

void SkillPotential::chooseStage(int index) {
    stage_ = index;
    book_.reset();
    // With recommending on, the book just dropped is replaced by one that suits the new stage or
    // level.
    if (recommends_) setRecommends(true);
}

SkillPotential::Stage SkillPotential::stageOf(int index) const {
    const PotentialStage* row = ChapterConfig::getPotentialStage(skill_, index);
    // A stage without a row comes back with empty fields and a top level of 0.
    if (!row) return {};
    Stage stage{row->name, levelOf(skill_, index), row->topLev(), ChapterController::getInstance().isPotentialDue(skill_, index), {}};
    if (index == 1) return stage;  // always open
    bool isLocked = false;
    int earlier = 0, ownLev = 0;
    // All conditions must hold: one that falls short locks the stage. Each compares its level with
    // the role's own or with this skill's level at the stage it names.
    for (const auto& cond : row->cond) {
        const bool isLevel = cond.kind == ChapterCondType::RLevel;
        isLocked |= (isLevel ? RoleController::getInstance().roleBaseVo.lev : levelOf(skill_, cond.stage)) < cond.lev;
        (isLevel ? ownLev : earlier) = cond.lev;
    }
    const PotentialStage* before = ChapterConfig::getPotentialStage(skill_, index - 1);
    if (isLocked)
        stage.lock = earlier && before ? ::fill(Language::get("taskchapter", kEarlier), before->name, earlier)
                                       : ::fill(Language::get("taskchapter", kRoleLev), ownLev);
    return stage;
}

// --- The chosen stage

const PotentialLevel& SkillPotential::level() const {
    // A static empty level, because a reference is returned. Entry n of the list holds what the
    // step from level n takes: with 10 entries, levels 0 to 9 find theirs, and level 10 gets the
    // empty one, without price or books.
    static const PotentialLevel none{Value()};
    const PotentialStage* stage = row();
    const auto lev = static_cast<size_t>(levelOf(skill_, stage_));
    return stage && lev < stage->list.size() ? stage->list[lev] : none;
}

std::string SkillPotential::title() const {
    const Stage stage = stageOf(stage_);
    return fill(Language::get("taskchapter", kTitle), stage.name, stage.lev, stage.topLev);
}
std::string SkillPotential::desc() const { return row() ? row()->desc(levelOf(skill_, stage_)) : ""; }
// Capped at the top level, where the next description equals the present one.
std::string SkillPotential::nextDesc() const { return row() ? row()->desc(std::min(levelOf(skill_, stage_) + 1, row()->topLev())) : ""; }
int SkillPotential::roleLev() const { return row() && !row()->cond.empty() ? row()->cond[0].lev : 0; }

SkillPotential::Price SkillPotential::price() const {
    // Only the first asset counts as the price. Without assets price, number and holding are all
    // 0, which the check in upgrade lets pass.
    if (level().assets.empty()) return {};
    const auto& cost = level().assets[0];
    return {cost.code, cost.num, Hooks::roleAsset(cost.code)};
}

const std::vector<PotentialLevel::Book>& SkillPotential::books() const { return level().item; }
// The book adds its points to the base rate: 50 with a book of 20 makes 70.
int SkillPotential::successRate() const { return level().rate + (book_ ? book_->rate : 0); }

// --- Books

void SkillPotential::useBook(size_t index) {
    // The old book goes first, so an index out of range or too few copies leave no book chosen.
    book_.reset();
    if (index >= books().size()) return;
    const auto& book = books()[index];
    if (held(book.itemBid) >= book.num) book_ = Chosen{book.itemBid, book.num, book.rate, held(book.itemBid)};
}

void SkillPotential::openBookList(UIer& window, std::function<void()> chosen) {
    if (books().empty()) return;
    // The list may answer after the window is gone, and the weak handle then stops the callback.
    // It also uses this object, which therefore has to live as long as the window.
    UIManager::addPanel(window,
        UIer::create(
            "chapter.ChapterRateBookList", Args(books(), std::function<void(size_t)>([this, window = Weak(&window), chosen](size_t index) {
                if (window) useBook(index), chosen();
            }))));
}

std::optional<size_t> SkillPotential::bestBook() const {
    // The first match in the order of the table wins, even if a later book has a higher rate. The
    // rate must exceed 70, so a book of exactly 70 is passed over.
    const auto best = std::ranges::find_if(books(), [](const auto& book) { return book.rate > kGoodBook && held(book.itemBid) > book.num; });
    return best == books().end() ? std::nullopt : std::optional(static_cast<size_t>(best - books().begin()));
}

void SkillPotential::setRecommends(bool on) {
    recommends_ = on;
    if (!on) return;
    if (const auto best = bestBook()) return useBook(*best);
    // Clearing the book also turns recommending off again, so the setting does not stay on when no
    // book qualifies. The message follows only if the base rate alone is below 80.
    clearBook();
    if (successRate() < kGoodRate) Message::showMsg(Language::get("taskchapter", kNoBook));
}

// --- The request

void SkillPotential::upgrade() {
    if (const Price cost = price(); cost.held < cost.num) return ShopController::getInstance().quickBuy({{kPoints}});
    if (!skill_) return;
    const auto best = bestBook();
    // The low chance is asked about first and hides the other question. The second comes up when
    // the chosen book has a higher item bid than the recommended one.
    const int notice = successRate() < kGoodRate ? kLowRate : best && book_ && books()[*best].itemBid < book_->itemBid ? kDearBook : 0;
    if (!notice) return send();
    // The callback holds a copy of the whole choice, so the request carries what the player was
    // asked about, even if stage or book change while the dialog is open.
    SysDialogNewBox::show({.msgId = notice, .callback = [choice = *this] { choice.send(); }});
}

void SkillPotential::send() const {
    ChapterController::getInstance().c10658(skill_, stage_, book_ ? book_->itemBid : 0, book_ ? book_->num : 0);
}
