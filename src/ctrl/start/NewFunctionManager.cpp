/*
 * Decides which features are open and shows the answer on the buttons of the main screen and of
 * windows. Events about level, career, chapter, rune tower and tasks pick the rows that may have
 * changed, and check hands these to checkFunctionOpenNow, which has them evaluated afresh. The
 * answers are kept in open_ by openId, so that repeated questions mostly need no new evaluation.
 * isFunctionOpen refuses everything until checkMainUI has found tasks, role, transfer and chapters
 * loaded and has set isInit_.
 */
#include "ctrl/start/NewFunctionManager.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/SoundController.h"
#include "ctrl/role/ChapterController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/TransferController.h"
#include "ctrl/start/GameGuideController.h"
#include "ctrl/story/TaskController.h"
#include "engine/base/Logger.h"

using namespace GameConfig;

namespace {

constexpr int kFeedback = 16;  // there is another way for closed tests
constexpr int kRuneTower = 184;  // opens with a floor of the rune tower
constexpr const char* kLock = "FeatureLock";

const RoleBaseVo& role() { return RoleController::getInstance().roleBaseVo; }

}  // namespace

NewFunctionManager::NewFunctionManager() {
    UnlockService::provide();
    FeatureShow::provide();
    Hooks::isFunctionOpenById.provide(*this, [this](int openId) { return isFunctionOpenById(openId); });
    Hooks::opensFeatures.provide(*this, [](int type, int index) { return GetConfig("openFeatures")["taskPage"][type][index].toBool(); });
    Hooks::isFuncOpen.provide(*this, [this](std::string_view module, std::string_view control) { return checkFuncOpen(module, control); });
}

void NewFunctionManager::initManager() {
    // Each arrival tries again until checkMainUI finds everything it needs and sets isInit_. From
    // then on these events change nothing here.
    for (const auto event : {EVENT_ROLE_INIT, EVENT_CAREER_INIT, EVENT_CHAPTER_INFO_INIT})
        on(event, [this] {
            if (!isInit_) checkMainUI();
        });
    on(EVENT_ROLE_LEVEL_UP, [this](int before) {
        // A gain of several levels at once must not skip the rows between: from 10 to 13 the rows
        // of 11, 12 and 13 are checked.
        for (int lev = before + 1; lev <= role().lev; ++lev) check(OpenFeaturesConfig::getFeaturesListByLev(lev));
    });
    // Rows for a transfer are filed under a negative level: at career_sub 1 the list for -2 is
    // fetched.
    on(EVENT_ROLE_TRANSFER, [this] { check(OpenFeaturesConfig::getFeaturesListByLev(-(role().career_sub + 1))); });
    on(EVENT_CHAPTER_NEW_OPEN,
        [this](const ChapterController::Show& chapter) { check(OpenFeaturesConfig::getFeaturesByChapter(chapter.type, chapter.index)); });
    on(EVENT_RUNE_TOWERNUM_UPDATE, [this] {
        const Feature* row = OpenFeaturesConfig::getFeaturesByOpenId(kRuneTower);
        // The floor must be exactly the one the row asks for, so later floors do not announce the
        // feature again.
        if (row && !row->condEx.empty() && row->condEx[0].value == Hooks::runeTowerFloor()) checkFunctionOpenNow(*row);
    });
    on(EVENT_NETWORK_TASK, &NewFunctionManager::taskChanged);
    on(EVENT_GUIDE_END, [this] {
        if (checkOpenCondition()) checkNewFunction();
    });
    on(EVENT_SCENE_MODE_CHANGE, [this](const SceneModeChange& change) {
        // Openings wait while the player is in a dungeon, so leaving one takes the queue up again.
        // The condition is asked when the short delay of about 0.033 seconds is over, not at the
        // change itself. Going from one dungeon mode to the same one does not count.
        if (change.lastMode == SceneMode::dungeon && change.mode != SceneMode::dungeon)
            after(2 / 60.0, [this] {
                if (checkOpenCondition()) checkNewFunction();
            });
    });
    // The records may be here already, and then no event has to come first.
    checkMainUI();
}

void NewFunctionManager::taskChanged(const TaskNews& news) {
    const TaskRow* row = TaskConfig::getTaskByBid(news.bid);
    // A list that has come needs no row; the other branches test it before use. In the last
    // condition isFirstTask_ is exchanged at the very end, so only a main quest at level 1 uses it
    // up, and only once.
    if (news.kind == TaskNews::Accepted || news.kind == TaskNews::NotAccepted) checkMainUI();
    else if (news.kind == TaskNews::Committed && row) check(OpenFeaturesConfig::getFeaturesListByTask(row->taskBianhao));
    // The first main quest of a new role comes after all the rest.
    else if ((news.kind == TaskNews::Updated || news.kind == TaskNews::StatusChanged) && role().lev == 1 && row &&
        row->type == TaskType::Main && !std::exchange(isFirstTask_, true))
        checkMainUI();
}

void NewFunctionManager::checkMainUI() {
    const auto& tasks = TaskController::getInstance();
    // A missing record just ends this attempt; its arrival makes the next one.
    if (!tasks.isAcceptInit || !tasks.isNotAcceptInit) return Logger::debug("任务信息未返回");
    if (!RoleController::getInstance().roleInit) return Logger::debug("角色信息未返回");
    if (!TransferController::getInstance().transferInit) return Logger::debug("转职信息未返回");
    if (!ChapterController::getInstance().chapterInit) return Logger::debug("章节信息未返回");
    // Has to be set before the loop, because isFunctionOpen answers false without it.
    isInit_ = true;
    for (const Feature& row : OpenFeaturesConfig::getOpenList()) {
        if (!row.isOnMainScreen()) continue;
        // Forced, so that setMainIcon does not get an older answer out of open_.
        isFunctionOpen(&row, true);
        setMainIcon(row);
    }
    if (auto* icons = IconMenu::get()) icons->updateNewFuncPreview();
    EventManager::dispatch(EVENT_FUNCTION_OPEN_INIT);
}

void NewFunctionManager::check(const std::vector<const Feature*>& rows) {
    for (const Feature* row : rows) checkFunctionOpenNow(*row);
}

// --- What is open

bool NewFunctionManager::evaluate(const Feature& row) const {
    // Kinds without a case here count as fulfilled and keep nothing closed. For Career the
    // absolute value of openLv is the career_sub needed: -2 asks for 2, unless isTransfer is set.
    const auto holds = [&row](const Feature::Cond& cond) {
        switch (cond.kind) {
            case Feature::Guild: return role().gid != 0;
            case Feature::Career: return role().career_sub >= std::abs(row.openLv) || TransferController::getInstance().isTransfer;
            case Feature::Career_Sub: return role().career_sub >= cond.value;
            case Feature::runeTower: return Hooks::runeTowerFloor() >= cond.value;
            default: return true;
        }
    };
    // All parts must hold. closeLv is exclusive, and 0 or less means no upper end: openLv 10 and
    // closeLv 20 give levels 10 to 19. A negative openLv passes the level test by itself and
    // leaves the decision to the other parts.
    return role().lev >= row.openLv && (row.closeLv <= 0 || role().lev < row.closeLv) &&
        row.taskBianhao <= TaskController::getInstance().getMainTaskID() &&
        (!row.chapterType || ChapterController::getInstance().isObtainChapter(row.chapterType, row.sessionIndex)) &&
        std::ranges::all_of(row.condEx, holds);
}

// Rows that share an openId open together, as the first of them says.
bool NewFunctionManager::isFunctionOpen(const Feature* row, bool force) {
    // Without a row the answer is isInit_ itself. So an openId that the table does not know counts
    // as open once the records are there, and a caller can pass nullptr just to learn whether they
    // are.
    if (!isInit_ || !row) return isInit_;
    if (row->openId == kFeedback && Hooks::isClosedTest()) return false;
    const Feature* first = OpenFeaturesConfig::getFeaturesByOpenId(row->openId);
    const Feature& rule = first ? *first : *row;
    const auto known = open_.find(rule.openId);
    // A kept answer serves only rows without condEx. Level, task and chapter changes come with
    // events that force a fresh one, but a condition such as the guild can change without any
    // event handled here, so those rows are evaluated each time.
    if (!force && first && rule.condEx.empty() && known != open_.end()) return known->second;
    return open_[rule.openId] = evaluate(rule);
}

bool NewFunctionManager::isFunctionOpenById(int openId) { return isFunctionOpen(OpenFeaturesConfig::getFeaturesByOpenId(openId)); }

bool NewFunctionManager::checkFuncOpen(std::string_view module, std::string_view control) {
    if (const Feature* row = OpenFeaturesConfig::getFeaturesByLayerName(module, control)) return isFunctionOpen(row);
    return role().lev >= OpenFeaturesConfig::getNpcOpen(module);
}

int NewFunctionManager::getFuncOpenLev(std::string_view module, std::string_view control) {
    const Feature* row = OpenFeaturesConfig::getFeaturesByLayerName(module, control);
    return row ? row->openLv : std::max(OpenFeaturesConfig::getNpcOpen(module), 1);
}

const Feature* NewFunctionManager::getNewFuncPreview() {
    const Feature* next = nullptr;
    // Of the rows whose range holds the player's level, the one with the lowest preLvMin wins: at
    // level 25 a range of 15 to 40 goes before 20 to 30. On a tie the earlier row stays, since the
    // comparison is strict. isFunctionOpen stands last and is asked only for rows that could win.
    for (const Feature& row : OpenFeaturesConfig::getOpenList())
        if (row.preLvMin <= role().lev && role().lev <= row.preLvMax && (!next || row.preLvMin < next->preLvMin) && !isFunctionOpen(&row))
            next = &row;
    return next;
}

int NewFunctionManager::isExitInShowList(ShowCond kind, int id) const {
    // found is overwritten, so the last match wins: matches at places 3 and 7 give 7. A showCareer
    // of 0 suits every career.
    int found = 0, position = 0;
    for (const Value& show : OpenFeaturesConfig::getShow().items()) {
        ++position;
        const int career = show["showCareer"].toInt();
        if (show["showCond"].at(0).toInt() == kind && show["showCond"].at(1).toInt() == id && (!career || career == role().career))
            found = position;
    }
    return GameGuideController::getInstance().isFeatureShown(found) ? 0 : found;
}

// --- The looks of buttons

void NewFunctionManager::checkNewFuncByName(std::string_view module) {
    constexpr int kNever = 144;
    UIer* window = UIManager::getRunningUILayer(module);
    if (!window) return;
    for (const Feature& row : OpenFeaturesConfig::getOpenList()) {
        // The last entry of ex names the control in a window, the first one that of the main
        // screen. Open features are skipped, so this locks or hides controls but never gives them
        // back.
        if (row.ex.empty() || row.ex.back().uiId == 0 || row.ex.back().uiId == kNever || UiMap(row.ex.back().uiId) != module ||
            isFunctionOpen(&row))
            continue;
        Node* control = window->find(row.ex.back().control);
        if (!control) continue;
        if (row.showType == Feature::Hide) control->setVisible(false);
        else setLockStatus(*control, true, row);
    }
}

void NewFunctionManager::setMainIcon(const Feature& row, bool withSound) {
    if (row.ex.empty()) return;
    const std::string& name = row.ex.front().control;
    const bool isOpen = isFunctionOpen(&row);
    // The icon menu looks after its own buttons; only the others are searched on the main screen.
    if (auto* icons = IconMenu::get(); icons && icons->isConfigIcon(name)) return icons->setIconMenuLock(name, isOpen, row);
    Node* control = GetMainUI() ? GetMainUI()->screen().find(name) : nullptr;
    if (!control) return;
    if (row.showType == Feature::ShowLock) setLockStatus(*control, !isOpen, row, withSound);
    else control->setVisible(isOpen);
}

bool NewFunctionManager::isLocked(const Node& button) { return button.child(kLock); }

void NewFunctionManager::setLockStatus(Node& button, bool locked, const Feature& row, bool withSound) {
    constexpr int kInFront = 999;
    if (auto* own = dynamic_cast<Button*>(&button)) own->setBright(!locked);
    if (Node* dot = button.child("MsgRed")) dot->setVisible(!locked);
    // The child named kLock is the whole state. A second lock must not be laid over the first,
    // because unlocking removes just one.
    if (locked == isLocked(button)) return;
    if (!locked) {
        button.child(kLock)->removeFromParent();
        if (withSound) SoundController::getInstance().playEffect("ui_unlock");
        return;
    }
    // The panel covers the whole button, so that a tap meets the lock and tells the reason instead
    // of pressing the button.
    auto* lock = button.add(std::make_unique<Panel>(), kInFront);
    lock->setName(kLock);
    lock->bind({.left = 0, .right = 0, .top = 0, .bottom = 0});
    lock->onTap([tips = row.lockTips.empty() ? Language::get("newfunc", 1) : row.lockTips] { Message::showMsg(tips); });
    const bool isSmall = row.showType == Feature::SmallLock;
    auto* image = lock->make<Image>();
    image->setPicture(isSmall ? "UIImages/common_tubiao_xiaosuo2.png" : "UIImages/common_tubiao_xiaosuo.png", true);
    // Puts the middle of the small picture at 10, 10 from the corner: with 24 by 24, left and top
    // become -2.
    if (isSmall) image->bind({.left = 10 - image->size().width / 2, .top = 10 - image->size().height / 2});
    else image->bind({});
}

CONTROLLER(NewFunctionManager)
OPENING(NewFunctionManager, initManager)
