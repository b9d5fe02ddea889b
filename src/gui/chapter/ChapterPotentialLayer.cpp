// The potentials of the chapters' skills, beside the chapters.
#include "controls/ItemIcon.h"
#include "controls/Tabber.h"
#include "core/config/GameConfig.h"
#include "core/config/SkillConfig.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/PublicFunction.h"
#include "core/system/ResPathManager.h"
#include "ctrl/role/ChapterController.h"
#include "ctrl/role/RoleController.h"
#include "gui/common/SkillPotential.h"

// Lists the skills as cells and the stages of the chosen one as buttons, and lets the player raise
// a stage, with a book for a better chance if wanted. The chosen skill, stage and book live in
// potential_, and the page reads them back from there when it draws. A tap on a cell runs
// skillChosen(), which focuses the first stage; stageChosen() then sets that stage, and show()
// redraws texts, conditions, dots and costs. A change in the role's assets redraws the costs
// alone.
class ChapterPotentialLayer final : public UIer {
public:
    ChapterPotentialLayer() : UIer("JingShuXiTong.QianLi") {
        setControlTouch("Image_add_rate", &ChapterPotentialLayer::openBookList);
        // Clearing the book changes the rate and the slot, so the costs are drawn again at once.
        setControlTouch("ButtonClear", [this] { potential_.clearBook(), showCosts(); });
        setControlTouch("ButtonUpgrade", [this] { potential_.upgrade(); });
        for (int i = 1; i <= SkillPotential::kStages; ++i) stages_.addBtn(getControl(fmt::format("Button_qianli{}", i)));
        // A local is enough here, since the list is filled just once, in this constructor.
        const auto sample = takeRow("Btn_JiNeng");
        const auto skills = SkillPotential::skills();
        getControl("NodePotential").setVisible(!skills.empty());
        getControl<ListView>("ListView_JiNeng").fill(*sample, skills, [this](Node& cell, int bid) {
            const SkillRow* skill = SkillConfig::getSkillByBid(bid);
            getControl<Image>(cell, "Icon").setPicture(ResPathManager::getSkillIcon(skill ? skill->resId : 0, true));
            setText(cell, "Text_Ming", skill ? skill->name : "");
            // The cell carries its skill's number, which skillChosen() and showRed() read without
            // a null check; a cell without it would break both.
            cell.setData(bid);
            cells_.addBtn(cell);
        });
        // Comes after the cells and the stage buttons are registered, because choosing the first
        // cell goes on to choose the first stage and draws the page.
        cells_.focusOn(0);
        showRed();
        // The stage that was chosen is set again before drawing, so the page stays on it after an
        // upgrade.
        for (const auto event : {EVENT_CHAPTER_POTENTIAL_UPGRADE, EVENT_CHAPTER_POTENTIAL_INIT})
            on(event, [this] { potential_.chooseStage(potential_.stage()), show(); });
        on(EVENT_CHAPTER_POTENTIAL_RED, &ChapterPotentialLayer::showRed);
        on(EVENT_ROLE_ASSETS_CHANGE, &ChapterPotentialLayer::showCosts);
    }

private:
    void skillChosen(Node& cell) {
        potential_.chooseSkill(*cell.data<int>());
        const SkillRow* skill = SkillConfig::getSkillByBid(potential_.skill());
        getControl<Image>("ImageSkill").setPicture(ResPathManager::getSkillIcon(skill ? skill->resId : 0, true));
        setText("TextSkillName", skill ? skill->name : "");
        // The focus is dropped first so that stage 1 counts as newly chosen even if it was in
        // focus for the skill before; otherwise the page could go on showing that one.
        stages_.clearFocus();
        stages_.focusOn(0);
    }

    void stageChosen(int index) {
        // The buttons count from 0 and the stages from 1.
        potential_.chooseStage(index + 1);
        show();
    }

    void show() {
        for (int i = 1; i <= SkillPotential::kStages; ++i) {
            // A stage with a non-empty lock is locked, and its picture turns grey.
            const SkillPotential::Stage stage = potential_.stageOf(i);
            setText(fmt::format("TextSkillP{}", i), stage.name);
            setText(fmt::format("TextSkillPLv{}", i), levelOf(stage));
            getControl<Image>(fmt::format("ImagePotent{}", i)).setGrey(!stage.lock.empty());
        }
        const SkillPotential::Stage stage = potential_.stageOf(potential_.stage());
        setText("TextCurSkillPotent", stage.name + levelOf(stage));
        setText("TextCurDesc", potential_.desc());
        setText("TextNextDesc", potential_.nextDesc());
        // At the top level, such as 10 of 10, there is nothing to describe or to raise, so the
        // next level and its arrow go. The button is bright only if there is a next level and no
        // lock.
        const bool hasNext = stage.lev < stage.topLev;
        getControl("PanelNextLevel").setVisible(hasNext);
        getControl("ImageArrowRight1").setVisible(hasNext);
        getControl<Button>("ButtonUpgrade").setBright(hasNext && stage.lock.empty());
        showConditions();
        showRed();
        showCosts();
    }
    static std::string levelOf(const SkillPotential::Stage& stage) { return fmt::format("（{}/{}）", stage.lev, stage.topLev); }

    // The role's level, and where it needs one that of the stage before.
    void showConditions() {
        // The layout has two rows for conditions. A row beyond those of the stage is hidden, and
        // both are if the table has no entry.
        const PotentialStage* row = ChapterConfig::getPotentialStage(potential_.skill(), potential_.stage());
        for (size_t i = 0; i < 2; ++i) {
            const bool isAsked = row && i < row->cond.size();
            getControl(fmt::format("Row_TiaoJian{}", i + 1)).setVisible(isAsked);
            if (!isAsked) continue;
            const auto& cond = row->cond[i];
            // One kind of condition looks at the role's level, any other at the level of the stage
            // it names. Reaching the number is enough: if 30 is asked, 29 is red and 30 is green.
            const int lev = cond.kind == GameConfig::ChapterCondType::RLevel ? RoleController::getInstance().roleBaseVo.lev
                                                                             : potential_.stageOf(cond.stage).lev;
            auto& number = getControl<Label>(fmt::format("TextCondNum{}", i + 1));
            number.setText(std::to_string(cond.lev));
            number.setTextColor(lev < cond.lev ? GameConfig::RED : GameConfig::GREEN);
        }
    }

    // Marks both the stages of the chosen skill and the cells of the whole list, since a skill
    // that is not chosen can be due as well.
    void showRed() {
        for (int i = 1; i <= SkillPotential::kStages; ++i)
            GM::updateRedPoint(&getControl(fmt::format("Button_qianli{}", i)), potential_.stageOf(i).isDue);
        for (Node* cell : getControl<ListView>("ListView_JiNeng").items())
            GM::updateRedPoint(cell, ChapterController::getInstance().isPotentialDue(*cell->data<int>()));
    }

    void showCosts() {
        const SkillPotential::Price price = potential_.price();
        setText("Text16", getShortNum(price.held));
        setText("Text15", "/" + getShortNum(price.num));
        // Red only if less is held than the price asks; an equal number is green.
        getControl<Label>("Text16").setTextColor(price.held < price.num ? GameConfig::RED : GameConfig::GREEN);
        // The rate is capped for display: 90 with 20 added would read 100%.
        setText("TextSuccessRate", fmt::format("{}%", std::min(potential_.successRate(), 100)));
        const auto& book = potential_.book();
        getControl("ButtonClear").setVisible(book.has_value());
        Node& slot = getControl("Image_cost");
        // Emptied before each drawing, or icons would pile up with every refresh. Without a book
        // the slot stays empty.
        slot.removeChildren();
        if (book) ItemIcon::in(slot, book->itemBid, {.Limit = {{book->held, book->num}}}).setCallBack([this] { openBookList(); });
        // Offered only while there are books to choose from.
        getControl("Image_add_rate").setVisible(!potential_.books().empty());
    }

    void openBookList() {
        // The choice goes back to potential_, and the callback then draws the new rate and the
        // book's icon.
        potential_.openBookList(*this, [this] { showCosts(); });
    }

    SkillPotential potential_;
    Tabber cells_{this, &ChapterPotentialLayer::skillChosen}, stages_{this, &ChapterPotentialLayer::stageChosen};
};

WINDOW("chapter.ChapterPotentialLayer", ChapterPotentialLayer)
