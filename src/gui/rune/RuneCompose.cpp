// Two runes and some stones become a new one, which keeps what they have learned. The best of the needed kinds are taken, worn ones too.
#include "controls/AttrLines.h"
#include "controls/GroupList.h"
#include "controls/RuneIcon.h"
#include "core/figure/FrameAnimator.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIer.h"
#include "core/system/Language.h"
#include "ctrl/items/RuneController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "rune.pb.h"

// Shows the recipes in groups, previews the chosen one and sends it off. choose() stores a recipe,
// or an empty one, and show() derives the rest from it: the two runes to use up, the exp they
// bring, the product and the stones. show() also leaves the ids in materials_, which compose()
// checks and sends as c12327, so it has to run after a change of runes or recipe. The messages and
// events in the constructor see to that through one Refresh.
class RuneCompose final : public UIer {
public:
    RuneCompose()
        : UIer("FuWenXiTong.FuWenHeCheng"),
          groups_(*getControl("PanelGroupList").make<GroupList<RuneConfig::ComposeGroup>>(getControl("PanelGroupList"))) {
        setControlTouch("Button_HeCheng", &RuneCompose::compose);
        const Refresh refresh(*this, [this] { show(); });
        on([refresh](const msg::s12304&) { refresh(); });
        on([refresh](const msg::s12305&) { refresh(); });
        on([refresh](const msg::s12307&) { refresh(); });
        on([refresh](const msg::s12316&) { refresh(); });
        on(EVENT_RUNE_ATTR_UPDATE, refresh);
        on(EVENT_ROLE_ASSETS_CHANGE, refresh);
        on([this](const msg::s12327& d) {
            // For a failure too the answer is noted and its text shown; code 1 alone lets the
            // light play over the product.
            ask_.answered();
            Message::showMsg(d.msg());
            if (d.code() != 1) return;
            auto* light = getControl("Panel_yulan").make<FrameAnimator>(kDone);
            light->bind({.shift = {0, 16}});
            light->play({.loop = 0, .removeSelf = true});
        });
        groups_.fillGroup = [this](Node& row, const RuneConfig::ComposeGroup& group) { setText(row, "Text_dai", group.name); };
        groups_.fillChild = [this](Node& row, const Value& recipe) {
            setText(row, "Text_erjicaidan", recipe["minor_name"].text());
            const int floor = recipe["rune_tower_id"].toInt();
            // A recipe for floor 12 is open once curRuneTowerId is 12. At 11 its row gets the
            // lock, and a tap tells which floor is missing.
            if (floor <= runes_.curRuneTowerId) return;
            const std::string why = fill(Language::get("rune", 35), RuneConfig::getRuneTowerName(floor));
            getControl(row, "Image_Suo").setVisible(true);
            getControl(row, "Text_Suo").setVisible(true);
            setText(row, "Text_Suo", why);
            setControlTouch(row, [why] { Message::showMsg(why); });
        };
        // Another group drops the recipe, so the preview and the button of the former one do not
        // stay behind.
        groups_.groupSelected = [this](Node&, const RuneConfig::ComposeGroup&) { choose({}); };
        groups_.childSelected = [this](Node&, const Value& recipe) { choose(recipe); };
        groups_.init(RuneConfig::getRuneComposeGroup());
        // Comes last, so the window opens with nothing chosen, whatever init() has done with the
        // rows.
        choose({});
    }

private:
    static constexpr int kUi = 131, kStone = 34216, kDone = 9127;

    void choose(const Value& recipe) {
        recipe_ = recipe;
        show();
    }

    // Runs without a recipe as well: isWhole then starts as false, and the empty recipe_ itself
    // serves as the product.
    void show() {
        const bool isChosen = static_cast<bool>(recipe_);
        int64_t exp = 0;
        bool isWhole = isChosen;
        materials_.clear();
        for (size_t i = 0; i < 2; ++i) {
            const Value& kind = recipe_["cost_runes"].at(i);
            const int type = kind.at(0).toInt(), quality = kind.at(1).toInt();
            const Rune rune = runes_.getHeightLevRune(type, quality);
            // When no such rune is held, the row of level 1 stands in, so the slot still shows
            // what is needed, with 0 of 1 as its count.
            const Value& row = RuneConfig::getRuneById(type, quality, std::max(rune.lev, 1));
            Node& slot = getControl(i ? "Image_XiaoHao2" : "Image_XiaoHao1");
            if (RuneIcon* icon = showRune(slot, row)) {
                icon->setItemTips();
                icon->setLimit({rune ? 1 : 0, 1});
                // Counts the row that is shown, so for a missing rune the preview reckons with one
                // of level 1.
                exp += RuneConfig::getCanAddExp(row);
                isWhole &= static_cast<bool>(rune);
                materials_.push_back(rune.id);
            }
        }
        // The exp of both materials is put into the new rune at once, so the preview shows the row
        // of the level that it reaches, not that of rune_id itself.
        const Value& product = isChosen ? RuneConfig::getExpCanUpLevData(recipe_["rune_id"].toInt(), exp) : recipe_;
        showRune(getControl("Panel_yulan"), product);
        AttrLines::show(getControl("Column_ShuXing"), product["attr"]);
        getControl<Image>("Image_ChengGongLv").setPicture(fmt::format("UIImages/fuwen_word_chenggonglv{}.png", isWhole ? 1 : 2));
        getControl("Button_HeCheng").setVisible(isChosen);

        Node& stone = getControl(getControl("Image_RongHeShi"), "Panel_FuWen");
        stone.setVisible(isChosen);
        if (isChosen) ItemIcon::in(stone, kStone, {.Limit = {{stones(), recipe_["compose_stone"].toInt64()}}}).setItemTipEx(kUi);
    }

    // Nothing without a row: the slot is empty then.
    RuneIcon* showRune(Node& slot, const Value& row) {
        // The returned icon lets show() add tips and count. Null tells it to leave the slot out of
        // the exp and of materials_.
        Node& place = getControl(slot, "Panel_FuWen");
        place.setVisible(static_cast<bool>(row));
        getControl(slot, "Text_Ming").setVisible(static_cast<bool>(row));
        if (!row) return nullptr;
        showRuneName(getControl<Label>(slot, "Text_Ming"), row);
        return &RuneIcon::in(place, RuneConfig::getRuneId(row["type"].toInt(), row["qly"].toInt(), row["lev"].toInt()), RuneIcon::Nameless);
    }

    static int64_t stones() { return RoleController::getInstance().roleAssetsVo.rune_compose_st; }

    void compose() {
        // The first check that fails gives the message: no recipe, then a missing rune, which
        // show() has entered as id 0, then too few stones.
        if (!recipe_) return Message::showMsg(Language::get("wing", 4));
        if (std::ranges::count(materials_, 0)) return Message::showMsg(Language::get("rune", 36));
        if (stones() < recipe_["compose_stone"].toInt64()) return Message::showMsg(Language::get("rune", 37));
        // Reads recipe_ and materials_ when it runs; it holds no copy of them.
        ask_([this] { runes_.c12327(recipe_["rune_id"].toInt(), materials_); });
    }

    RuneController& runes_ = RuneController::getInstance();
    // The list is made as a child of PanelGroupList, and this is a mere reference to it.
    GroupList<RuneConfig::ComposeGroup>& groups_;
    Value recipe_;
    std::vector<int64_t> materials_;  // ids, 0 for one that is missing
    const AskOnce ask_{*this};
};

WINDOW("rune.RuneCompose", RuneCompose)
