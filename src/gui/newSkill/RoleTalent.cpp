// The talents: three trees, of which one shows. A tab of the skill window.
#include "controls/Tabber.h"
#include "core/config/CareerConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIer.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/TransferController.h"
#include "engine/base/Format.h"
#include "transfer.pb.h"

using namespace GameConfig;

namespace {

// Types count from 1, as in the names Button_type1 to Button_type3 and Panel_type1 to Panel_type3.
// Tab indexes count from 0.
constexpr int kTypes = 3, kChosenEffect = 9013;
constexpr int kResetForGold = 3906, kResetForItem = 3907;

// The names of the trees are texts 11 to 13 of the section, so type 2 reads text 12.
std::string nameOf(int type) { return Language::get("transfer", 10 + type); }
std::string icon(const TalentRow& talent) { return fill("icon/skill/%s.png", talent.row["icon"].text()); }
std::string part(int has, int of) { return fmt::format("{}/{}", has, of); }

}  // namespace

// Shows one tree at a time and the details of one chosen talent in it. A change of tab goes
// through updateTalentTree(), which fills the cells and chooses the first talent; selectTalent()
// then stores it in current_, and the detail panel, the up button and the full refresh all read it
// from there. Levels and points are read from the controller at each redraw. The buttons only send
// requests, and the display follows when the answers s10665, s10666 and s10667 come in.
class RoleTalent final : public UIer {
public:
    RoleTalent() : UIer("TianFuXiTong.TianFuXiTong") {
        setControlTouch("Button_JiaDian", &RoleTalent::onUp);
        setControlTouch("Button_QIeHuan", &RoleTalent::onReset);
        // The buttons are added in the order of their types, because onChangeTalentType() takes a
        // tab's index plus one as its type.
        for (int type = 1; type <= kTypes; ++type) {
            types_.addBtn(getControl(fmt::format("Button_type{}", type)));
            updateTypeSetNum(type);
        }
        types_.focusOn(0);
        updateLeftPoint();
        on(&RoleTalent::s10666);
        on(&RoleTalent::s10667);
        on([this](const msg::s10665& d) {  // another level brings a point, which leaves the chosen talent alone
            // Type 0 redraws the counters and the tree. With other types only the number of free
            // points is written again, so the choice of the player stays.
            d.type() == 0 ? updateTree() : updateLeftPoint();
        });
    }

private:
    Node& buttonOf(int type) { return getControl(fmt::format("Button_type{}", type)); }
    Node& treeOf(int type) { return getControl(fmt::format("Panel_type{}", type)); }
    void updateTypeSetNum(int type) { setText(buttonOf(type), "Text_Num", std::to_string(transfer_.getSetPointNumByType(type))); }
    void updateLeftPoint() { setText("Text_ShengYuDianShu", std::to_string(transfer_.leftTalentPoint)); }

    void onChangeTalentType(int index) {
        const int type = index + 1;
        setText("Text_TianFuMingCheng", fill(Language::get("transfer", 14), nameOf(type)));
        for (int other = 1; other <= kTypes; ++other) treeOf(other).setVisible(other == type);
        updateTalentTree(type);
    }

    // Cells are matched by position: the first talent of the type goes to Button_1, the second to
    // Button_2. The layout of a tree therefore needs a button for each talent in its
    // configuration. Each call also moves the choice back to the first talent.
    void updateTalentTree(int type) {
        cells_.clear();
        int place = 0;
        for (const TalentRow& talent : CareerConfig::getTalentDataByType(type)) {
            Node& cell = getControl(treeOf(type), fmt::format("Button_{}", ++place));
            getControl<Image>(cell, "Image").setPicture(icon(talent));
            // This has to come before updateCell(), which looks the cell up by the talent's id and
            // uses the pointer at once.
            cells_[talent.id] = &cell;
            updateCell(talent);
            // The talent is captured as a copy, since the handler runs long after this loop and
            // its row reference are gone.
            setControlTouch(cell, [this, &cell, talent] { selectTalent(cell, talent); });
            if (place == 1) selectTalent(cell, talent);
        }
    }
    void updateCell(const TalentRow& talent) {
        const int lev = transfer_.getTalentLev(talent.id);
        // A talent at level 0 is grey; from level 1 on it has its colours.
        getControl<Image>(*cells_[talent.id], "Image").setGrey(!lev);
        setText(*cells_[talent.id], "Text", part(lev, talent.row["levMax"].toInt()));
    }

    void selectTalent(Node& cell, const TalentRow& talent) {
        auto* effect = cell.add(FrameAnimator::create(kChosenEffect), 1);
        effect->setScale(.85f);
        effect->center();
        effect->play({.removeSelf = true});
        Node& frame = getControl("ImageSelect");
        const Node& image = getControl(cell, "Image");
        // The frame and the cell can have different parents, so the middle of the image is
        // converted into the coordinates of the frame's parent.
        frame.setPosition(image.convert({image.size().width / 2, image.size().height / 2}, *frame.parent()));
        // Must be set before updateTalentData(), which reads nothing but current_ to know what to
        // show.
        current_ = talent;
        updateTalentData();
    }

    void updateTalentData() {
        const Value& row = current_.row;
        const int lev = transfer_.getTalentLev(current_.id);
        getControl<Image>("talentIcon").setPicture(icon(current_));
        setText("Text_JiNengMingCheng", row["name"].text());
        setText("Text_JiNengDengJi", part(lev, row["levMax"].toInt()));

        // Two optional conditions: preType holds a tree and the points needed in it, preLev a
        // talent and the level needed. With preType 2 and 10 and 7 points set in tree 2, the label
        // reads 7/10 in red. An empty condition hides its labels.
        const Value &points = row["preType"], &before = row["preLev"];
        for (const char* name : {"Text_TianFuTouRu", "Text_TianFuTouRu_num"}) getControl(name).setVisible(!points.empty());
        for (const char* name : {"Text_11", "Text_QianZhiTouRu"}) getControl(name).setVisible(!before.empty());
        if (!points.empty()) {
            setText("Text_TianFuTouRu", fill(Language::get("transfer", 15), nameOf(points.at(0).toInt())));
            showNeed("Text_TianFuTouRu_num", "", transfer_.getSetPointNumByType(points.at(0).toInt()), points.at(1).toInt());
        }
        if (!before.empty()) {
            const int id = before.at(0).toInt();
            showNeed("Text_QianZhiTouRu", CareerConfig::getTalentDataById(id).row["name"].text() + " ", transfer_.getTalentLev(id),
                before.at(1).toInt());
        }

        const char* desc = RoleController::getInstance().roleBaseVo.career == 1 ? "desc" : "desc2";
        // The list starts with the effect of level 1, so level 3 reads entry 2. Level 0 has no
        // entry and gives an empty text.
        const auto effectAt = [&](int level) { return level ? row["list"].at(static_cast<size_t>(level) - 1)[desc].text() : ""; };
        setText("Text_DangQianXiaoGuo", effectAt(lev));
        setText("Text_XiaJiXiaoGuo", effectAt(lev + 1));
    }
    void showNeed(const char* label, const std::string& name, int has, int needed) {
        setText(label, name + part(has, needed));
        // Reaching the number exactly is enough: 5/5 is green, 4/5 is red.
        getControl<Label>(label).setTextColor(has < needed ? RED : GREEN);
    }

    void onUp() { transfer_.c10666(current_.id); }
    void onReset() {
        // The item only decides which question the dialog asks. Either way the same request is
        // sent once the dialog calls back.
        const bool hasItem = Hooks::bagItemNum(CareerConfig::getCareerMisc()["talentResetItem"].toInt()) > 0;
        SysDialogNewBox::show(
            {.msgId = hasItem ? kResetForItem : kResetForGold, .callback = [] { TransferController::getInstance().c10667(); }});
    }

    // The controller has heard them before.
    void s10666(const msg::s10666& d) {
        const TalentRow talent = CareerConfig::getTalentDataById(d.id());
        if (!talent.row) return;
        updateTypeSetNum(talent.row["type"].toInt());
        updateTalentData();  // also where another one is only asked for
        // The answer may be about a talent of a tree that is hidden now. It has no entry in
        // cells_, and updateCell() would then follow a null pointer.
        if (cells_.contains(d.id())) updateCell(talent);
        updateLeftPoint();
    }
    void s10667(const msg::s10667&) { updateTree(); }
    void updateTree() {
        for (int type = 1; type <= kTypes; ++type) updateTypeSetNum(type);
        // The tree is taken from the chosen talent, so the player stays on the same tab.
        updateTalentTree(current_.row["type"].toInt());
        updateLeftPoint();
    }

    TransferController& transfer_ = TransferController::getInstance();
    std::map<int, Node*> cells_;  // of the tree that shows, by talent
    TalentRow current_{};
    // Declared after cells_ and current_, so both exist before the tabber can call back into the
    // window.
    Tabber types_{this, &RoleTalent::onChangeTalentType};
};

WINDOW("newSkill.RoleTalent", RoleTalent)
