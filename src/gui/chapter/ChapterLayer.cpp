// The skill chapters: all of a type as cards, and one of them by itself, with the skill that it teaches. Opened with the
// GameConfig::ChapterType, the latter also with the chapter's index.
#include "core/config/ChapterConfig.h"
#include "core/config/GameConfig.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/UIManager.h"
#include "core/scene/Services.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/role/ChapterController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/story/TaskController.h"
#include "engine/base/Format.h"
#include "gui/common/SkillInfo.h"

using namespace GameConfig;

namespace {

// Shows the skill chapters at three levels: a tabbed window, a page that lists the chapters of one
// type, and a window for a single chapter. A tap on a card opens window kStage with the type and
// the index, the two arguments that ChapterStageLayer::make() reads. The list and the single
// chapter share showChapter() for icon, texts and state, and both redraw on
// EVENT_CHAPTER_INFO_UPDATE. The status is asked of ChapterController each time and is not stored
// in the windows.
constexpr int kStage = 313, kSkills = 39;  // windows
constexpr int kPotentials = 3;  // the tab after those of the types
// These are numbers in the language table, counted up from 65 to kLook at 72. A name put in
// between would shift those after it to other texts.
enum Text { kObtained = 65, kBoss, kDoing, kProgress, kNotYet, kFight, kGoOn, kLook };

std::string text(Text number) { return Language::get("taskchapter", number); }

// A chapter that the controller does not have counts as not yet reached, so callers need no null
// check of their own.
int statusOf(int type, int index) {
    const auto* chapter = ChapterController::getInstance().getChapterByIndex(type, index);
    return chapter ? chapter->status : ChapterStatus::Before;
}

// What both show of a chapter.
void showChapter(UIer& window, Node& below, int type, const Value& row) {
    // The number of quests is the total in the progress text; with none, a chapter in progress
    // gets a plain text instead.
    const int index = row["index"].toInt(), status = statusOf(type, index), quests = static_cast<int>(row["task"].size());
    const bool isKnown = status != ChapterStatus::Before;
    auto& icon = window.getControl<Image>(below, "Image_TuBiao");
    icon.setPicture(ResPathManager::getChapterIcon(row["icon"].text()));
    icon.setGrey(!isKnown);
    window.setText(below, "Text_JingShu", row["titleTask"].text());
    window.setText(below, "Text_MiaoShu", row["desc"].text());
    auto& state = window.getControl<Label>(below, "Text_ZhuangTai");
    // The chapter can be used here without a check, since statusOf() gives Doing only for one that
    // exists. With proc 2 and 5 quests, the text is filled with 2 and 5.
    if (status == ChapterStatus::Doing && quests)
        state.setText(fill(text(kProgress), ChapterController::getInstance().getChapterByIndex(type, index)->proc, quests));
    else
        state.setText(text(status == ChapterStatus::Done ? kObtained : status == ChapterStatus::Boss ? kBoss : isKnown ? kDoing : kNotYet));
    state.setTextColor(status == ChapterStatus::Done ? GREEN : isKnown ? ORANGE : GREY);
}

}  // namespace

class ChapterLayer final : public BaseWindow {
public:
    // The type doubles as the tab's number. It is taken from the first argument, or from the tag
    // if that is missing, and handed to the base class as a tag, so type 2 opens tab 2.
    explicit ChapterLayer(const Args& args) : BaseWindow(312, Args(Tag{args.get<int>(0, args.tag().first())})) {
        // The first two tabs share one page class, and pageArgs() tells their pages which type to
        // list.
        navList = {{1, "chapter.ChapterInfoLayer"}, {2, "chapter.ChapterInfoLayer"}, {kPotentials, "chapter.ChapterPotentialLayer"}};
        updateRed();
        on(EVENT_CHAPTER_POTENTIAL_RED, &ChapterLayer::updateRed);
    }

private:
    // The page receives the tab's number as its type, so the numbers of the types and of their
    // tabs must agree.
    Args pageArgs(int tab) override { return Args(tab); }
    void updateRed() { setRedPointVisible(kPotentials, ChapterController::getInstance().canUpgradeRed); }
};

class ChapterInfoLayer final : public UIer {
public:
    explicit ChapterInfoLayer(const Args& args)
        : UIer("JingShuXiTong.JingShu"), type_(args.get<int>(0, ChapterType::MainLine)), sample_(takeRow("Btn_ZhangJie")) {
        show();
        // Scrolls to the current chapter just once, on opening; show() leaves the position alone,
        // so an update does not ask for a jump. Without a current chapter no row matches and
        // nothing is scrolled.
        const auto* current = ChapterController::getInstance().getCurChapterByType(type_);
        const auto& rows = ChapterConfig::getChapterInfoByType(type_)["list"].items();
        const auto place = std::ranges::find_if(
            rows, [current](const Value& row) { return current && row["index"].toInt() == current->index; });
        if (place != rows.end()) getControl<ListView>("ListView_ZhangJie").scrollToItem(static_cast<size_t>(place - rows.begin()), 0);
        on(EVENT_CHAPTER_INFO_UPDATE, &ChapterInfoLayer::show);
    }

private:
    void show() {
        getControl<ListView>("ListView_ZhangJie")
            .fill(*sample_, ChapterConfig::getChapterInfoByType(type_)["list"].items(), [this](Node& card, const Value& row) {
                setText(card, "Text_Hui", row["indexName"].text());
                setText(card, "Text_Ming", row["title"].text());
                showChapter(*this, card, type_, row);
                // Type and index are copied, so the handler needs neither the row nor this page
                // when it is tapped.
                setControlTouch(card, [type = type_, index = row["index"].toInt()] { UIManager::loadUILayer(kStage, type, index); });
            });
    }

    const int type_;
    // Kept for the life of the page, because show() fills the list from it again after each
    // update.
    const std::unique_ptr<Node> sample_;
};

class ChapterStageLayer final : public UIer {
public:
    // Gives no window when the table has no such chapter, so the constructor can rely on a real
    // row.
    static std::unique_ptr<UIer> make(const Args& args) {
        const Value& row = ChapterConfig::getChapterInfoByIndex(args.get<int>(0), args.get<int>(1));
        return row ? std::make_unique<ChapterStageLayer>(args.get<int>(0), row) : nullptr;
    }

    ChapterStageLayer(int type, const Value& row) : UIer("JingShuXiTong.ZhangJie"), type_(type), row_(row) {
        setControlTouch("Button_QianWang", &ChapterStageLayer::goOn);
        getControl<Label>(getControl("Image_title_bg"), "Text_Title")
            .setText(fmt::format("{} {}", row["indexName"].text(), row["title"].text()));
        // Which skill a chapter teaches depends on the role's career. If none is found, a text
        // takes the place of the panel.
        const SkillRow* skill = SkillConfig::getSkillByBid(ChapterConfig::getSkill(row, RoleController::getInstance().roleBaseVo.career));
        getControl("Panel_You").setVisible(skill != nullptr);
        getControl("Text_WuJiNeng").setVisible(!skill);
        if (skill) SkillInfo::show(getControl("Panel_You"), *skill);
        setText("Text_HuoDe", row["from"].text());
        show();
        on(EVENT_CHAPTER_INFO_UPDATE, &ChapterStageLayer::show);
    }

private:
    int status() const { return statusOf(type_, row_["index"].toInt()); }

    void show() {
        showChapter(*this, getControl("Panel_Zuo"), type_, row_);
        // The captions match the ways that goOn() takes: to the fight, to the skills, or on with
        // the quest.
        getControl<Button>("Button_QianWang")
            .setTitle(text(status() == ChapterStatus::Boss ? kFight
                    : status() == ChapterStatus::Done      ? kLook
                                                           : kGoOn));
    }

    // To its boss, to the main quest that leads there, or to the skills that the role has now.
    void goOn() {
        // Status, dungeon and quest are fetched before the windows close, as this one may close
        // with them and its members must not be read after that.
        const int now = status(), dungeon = row_["dungBid"].toInt();
        const TaskRecord* quest = TaskController::getInstance().getCurMainTaskData();
        UIManager::closeAllRunningUILayer();
        // A boss goes to its dungeon only while the dungeon service exists; without it the choice
        // falls through to the main quest. With no quest either, the windows are closed and
        // nothing more happens.
        if (now == ChapterStatus::Done) UIManager::loadUILayer(kSkills);
        else if (auto* dungeons = DungeonService::get(); dungeons && now == ChapterStatus::Boss) dungeons->c11100(dungeon, 0);
        else if (quest) TaskController::getInstance().autoGuide(quest->bid, 0);
    }

    const int type_;
    const Value row_;
};

WINDOW("chapter.ChapterLayer", ChapterLayer)
WINDOW("chapter.ChapterInfoLayer", ChapterInfoLayer)
WINDOW("chapter.ChapterStageLayer", ChapterStageLayer)
