// The potentials of the role's skills: three stages each, raised with skill points and, for better chances, with books.
#include "controls/ItemIcon.h"
#include "controls/Tabber.h"
#include "core/config/GameConfig.h"
#include "core/config/SkillConfig.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "core/system/ResPathManager.h"
#include "ctrl/role/ChapterController.h"
#include "ctrl/world/SkillController.h"
#include "engine/base/Format.h"
#include "gui/common/SkillPotential.h"

using namespace GameConfig;

namespace {

constexpr size_t kInView = 4;  // skills that are seen without scrolling
constexpr Color kGrey{172, 172, 172};
// Entries of the language table taskchapter.
enum Text { kNeedsLev = 50, kNoSkill = 55 };

}  // namespace

// Three choices narrow down what is shown: a skill, one of its stages, and perhaps a book.
// potential_ holds them all and works out prices and chances, while this class only draws.
// Choosing a skill leads on to its first stage; choosing a stage redraws the effects, red points
// and costs.
class NewSkillUpLevel final : public UIer {
public:
    NewSkillUpLevel() : UIer("NewSkillSystem.JiNengShengJi") {
        setControlTouch("Image_JiNeng", [this] { UIManager::addTipLayer(create("newSkill.NewSkillTips", Args(potential_.skill()))); });
        setControlTouch("Image_JingShuDIKuang", &NewSkillUpLevel::openBookList);
        setControlTouch("ButtonClear", [this] { potential_.clearBook(), showCosts(); });
        setControlTouch("Button_ShengJi", [this] { potential_.upgrade(); });
        getControl<CheckBox>("CheckBox_TuiJian").onChange([this](bool on) { potential_.setRecommends(on), showCosts(); });
        // Registered in order, so the tab index is one less than the number of the stage;
        // stageChosen() adds it back.
        for (int i = 1; i <= SkillPotential::kStages; ++i) stages_.addBtn(stagePanel(i));
        // Comes after the stages, because choosing the first skill focuses a stage, which must be
        // registered by then.
        initMySkill();
        // The stage is chosen again under its own number, so the player stays where he was while
        // all texts and levels are drawn anew.
        for (const auto event : {EVENT_CHAPTER_POTENTIAL_UPGRADE, EVENT_CHAPTER_POTENTIAL_INIT})
            on(event, [this] { potential_.chooseStage(potential_.stage()), setSkillContent(); });
        // A change of assets touches only what is held against the price, so the rest is not
        // redrawn.
        on(EVENT_ROLE_ASSETS_CHANGE, &NewSkillUpLevel::showCosts);
        on(EVENT_CHAPTER_POTENTIAL_RED, &NewSkillUpLevel::updateRedPoint);
    }

private:
    Node& stagePanel(int index) { return getControl(fmt::format("Panel_JieDuan{}", index)); }

    // --- The skills

    void initMySkill() {
        const auto sample = takeRow("Panel_JiNeng");
        const std::vector<int> skills = SkillPotential::skills();
        auto& list = getControl<ListView>("ListView_JiNengLeiBiao");
        list.fill(*sample, skills, [this](Node& cell, int bid) {
            const SkillRow* skill = SkillConfig::getSkillByBid(bid);
            // The tips hang on the group of the skill, so without a skill row there are none.
            // Either gap leaves an empty text instead of reading through null.
            const SkillTips* tips = skill ? SkillConfig::getSkillTipsByBid(skill->group) : nullptr;
            cell.setData(bid);
            setText(cell, "Text_JiNengMing", skill ? skill->name : "");
            setText(cell, "Text_JiNengMing_0", tips ? tips->jingshu : "");
            getControl<Image>(cell, "Image_7").setPicture(ResPathManager::getSkillIcon(skill ? skill->resId : 0, true));
            getControl(cell, "Image_YiZhuangBei").setVisible(SkillController::getInstance().isEquipSkill(bid));
            // Cells are added in the order of skills, so a position in that vector is also the
            // index for focusOn() below.
            cells_.addBtn(cell);
        });
        updateRedPoint();
        for (const char* panel : {"Panel_Zuo", "Panel_Zhong", "Panel_You"}) getControl(panel).setVisible(!skills.empty());
        // With no skills the three panels are hidden and a text stands in their place. Leaving
        // here matters, for nothing could be focused or priced.
        if (skills.empty()) {
            auto* text = make<Label>(Language::get("taskchapter", kNoSkill), 24, kGrey);
            text->setName("Text_Wu");
            return text->bind({});
        }
        // The page opens on the first skill that can be raised, or on the first of all if none is
        // due.
        const auto due = std::ranges::find_if(skills, [](int bid) { return ChapterController::getInstance().isPotentialDue(bid); });
        const size_t first = due == skills.end() ? 0 : static_cast<size_t>(due - skills.begin());
        cells_.focusOn(static_cast<int>(first));
        // Index 3 is the fourth skill and still in view, so scrolling starts with index 4.
        if (first >= kInView) list.scrollToItem(first, .1);
        // Recommendation is switched on after the choice of the skill, hence the costs are drawn
        // once more.
        potential_.setRecommends(true);
        showCosts();
    }

    void skillChosen(Node& cell) {
        potential_.chooseSkill(*cell.data<int>());
        // The focus is dropped first so that the first stage is chosen afresh for each skill, even
        // if it was the one in focus before.
        stages_.clearFocus();
        stages_.focusOn(0);
        setSkillContent();
    }

    // Two kinds of marks: the text in each cell follows the skill whose bid it carries, while
    // those on the stages follow the chosen skill alone.
    void updateRedPoint() {
        for (Node* cell : getControl<ListView>("ListView_JiNengLeiBiao").items())
            getControl(*cell, "Text_KeShengJi").setVisible(ChapterController::getInstance().isPotentialDue(*cell->data<int>()));
        for (int i = 1; i <= SkillPotential::kStages; ++i) GM::updateRedPoint(&stagePanel(i), potential_.stageOf(i).isDue);
    }

    // --- The chosen skill

    void setSkillContent() {
        const SkillRow* skill = SkillConfig::getSkillByBid(potential_.skill());
        if (!skill) return;
        getControl<Image>("Image_JiNeng").setPicture(ResPathManager::getSkillIcon(skill->resId, true));
        setText(getControl("Panel_Zuo"), "Text_JiNengMing", skill->name);
        for (int i = 1; i <= SkillPotential::kStages; ++i) {
            // An open stage has an empty lock. Otherwise lock is the text that tells what is
            // wanting, and it also greys the name and shows the locked panel.
            const SkillPotential::Stage stage = potential_.stageOf(i);
            Node& panel = stagePanel(i);
            setText(panel, "Text_JieDuanMing", stage.name);
            setText(panel, "Text_JieDuanDengJi", fmt::format("（{}/{}）", stage.lev, stage.topLev));
            // Green starts at the first level: 0 is grey, 1 and above green.
            getControl<Label>(panel, "Text_JieDuanDengJi").setTextColor(stage.lev > 0 ? GREEN : kGrey);
            getControl<Label>(panel, "Text_JieDuanMing").setTextColor(stage.lock.empty() ? WHITE : kGrey);
            getControl<Image>(panel, "Image_XuHaoDi").setGrey(!stage.lock.empty());
            getControl(panel, "Panel_ShuoDing").setVisible(!stage.lock.empty());
            setText(panel, "Text_JiHuoDengJi", stage.lock);
        }
        // Goes on to the parts that depend on the chosen stage, red points and costs included.
        setSkillUpLvContent();
    }

    void stageChosen(int index) {
        potential_.chooseStage(index + 1);
        setSkillUpLvContent();
    }

    // Draws what belongs to one stage. It is reached both from a tap on a stage and at the end of
    // setSkillContent(), so it reads the stage from potential_ and takes no argument.
    void setSkillUpLvContent() {
        const SkillPotential::Stage stage = potential_.stageOf(potential_.stage());
        setText("Text_JingJie", potential_.title());
        setText(getControl("Panel_DangQianXiaoGuo"), "Text_MiaoShu", potential_.desc());
        setText(getControl("Panel_XiaJiXiaoGuo"), "Text_MiaoShu", potential_.nextDesc());
        setText("Text_DengJiXuQIu", fill(Language::get("taskchapter", kNeedsLev), potential_.roleLev()));
        getControl<Button>("Button_ShengJi").setBright(stage.lock.empty());
        updateRedPoint();
        showCosts();
    }

    // Draws price, chance and book from potential_ alone. Whatever changes one of these, such as
    // clearing a book or ticking the box, has to call it afterwards.
    void showCosts() {
        const SkillPotential::Price price = potential_.price();
        getControl("Row_XiaoHao").setVisible(price.num > 0);
        getControl<Image>("Image_HuoBi").setPicture(ResPathManager::getShopResIcon(price.code));
        setText("Text_XiaoHaoNum", "/" + getShortNum(price.num));
        setText("Text_YongYouNum", getShortNum(price.held));
        // Holding just the price is enough: 5 of 5 is green, 4 of 5 red.
        getControl<Label>("Text_YongYouNum").setTextColor(price.held < price.num ? RED : GREEN);
        // The rate can add up to more than 100; 120 is shown as 100%.
        setText("Text_ChengGongLv", fmt::format("{}%", std::min(potential_.successRate(), 100)));
        // The box is set from potential_, which keeps the setting, and not the other way round.
        getControl<CheckBox>("CheckBox_TuiJian").setChecked(potential_.recommends());

        getControl("Image_Jia").setVisible(!potential_.books().empty());
        const auto& book = potential_.book();
        Node& holder = getControl("Image_DaoJu");
        holder.setVisible(book.has_value());
        getControl("ButtonClear").setVisible(book.has_value());
        // The icon lies over the holder, so it gets its own way to the list of books. Without a
        // chosen book there is nothing to read and the holder stays hidden.
        if (book) ItemIcon::in(holder, book->itemBid, {.Limit = {{book->held, book->num}}}).setCallBack([this] { openBookList(); });
    }

    void openBookList() {
        // The list works on potential_, and the callback redraws the costs.
        potential_.openBookList(*this, [this] { showCosts(); });
    }

    SkillPotential potential_;
    Tabber cells_{this, &NewSkillUpLevel::skillChosen}, stages_{this, &NewSkillUpLevel::stageChosen};
};

WINDOW("newSkill.NewSkillUpLevel", NewSkillUpLevel)
