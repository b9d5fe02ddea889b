// A fight of the peak duel: UI id 467 introduces both sides, a panel beside the map follows them, and 468 tells how it ended.
#include "core/config/CareerConfig.h"
#include "core/pop/UIManager.h"
#include "core/system/PublicFunction.h"
#include "core/system/ResPathManager.h"
#include "core/system/TimeUtils.h"
#include "ctrl/contests/TopDuelController.h"
#include "ctrl/role/RoleController.h"
#include "gui/arena/VersusTable.h"
#include "gui/dungeon/FightEnd.h"

namespace {

// Sorts the fighters into own side and foes by comparing each faction with what ownSide() finds,
// and lets that choice decide sides, colours, lists and totals. The intro and the result window
// are filled once from the message in their Args, while the panel beside the map reads the
// controller's _roleList again whenever an event calls for it. Without the own role in the list
// the side is 0, so a fighter of any other faction counts as a foe.
constexpr Color kGood{90, 226, 166}, kBad{255, 84, 84};
TopDuelController& duel() { return TopDuelController::getInstance(); }

// The own role's side; 0 when it is not among them.
int ownSide(const auto& fighters) {
    // The parameter is generic because the callers pass different containers: vectors of
    // TopDuelRole and the repeated TopDuelResult field of s12223. The first match on both rid and
    // server id decides.
    for (const auto& one : fighters)
        if (RoleController::getInstance().isRole(one.rid(), one.srv_id())) return one.faction();
    return 0;
}

}  // namespace

class TopDuelIntro final : public VersusTable {
public:
    explicit TopDuelIntro(const Args& args) : VersusTable(fighters(args.get<std::vector<msg::TopDuelRole>>())) {}

private:
    // Static because it runs to build the argument of the base constructor, before there is an
    // object to call it on. The first field is true for a foe.
    static std::vector<Fighter> fighters(const std::vector<msg::TopDuelRole>& all) {
        std::vector<Fighter> shown;
        for (const msg::TopDuelRole& one : all)
            shown.push_back({one.faction() != ownSide(all), one.career(), one.lev(), one.name(),
                duel().kContest.danByScore(one.scores())["danName"].text(), one.power()});
        return shown;
    }
};

class TopDuelInfo final : public UIer {
public:
    TopDuelInfo() : UIer("DianFengDuiJue.DuiJue_zuocelan") {
        setControlTouch("Image_wenhao", [] { UIManager::addTipLayer(create("topduel.TopDuelPlayTips")); });
        on(EVENT_TOPDUEL_ENTER, &TopDuelInfo::show);  // it comes after the scene
        on(EVENT_TOPDUEL_UPDATE, &TopDuelInfo::show);
        // Draws what the controller already holds, so the panel does not have to wait for the next
        // event. The row template is ready by then, since members are initialised before the
        // constructor's body.
        show();
    }

private:
    void show() {
        const auto& all = duel()._roleList;
        // Worked out anew on each refresh, as the list may have been replaced since the last one.
        const int own = ownSide(all);
        getControl<ListView>("ListView_1").fill(*row_, all, [&](Node& row, const msg::TopDuelRole& one) {
            setText(row, "Text_mingzi", one.name());
            getControl<Label>(row, "Text_mingzi").setTextColor(one.faction() == own ? kGood : kBad);
            setText(row, "Text_shengming", getEngNum(one.life()));
            setText(row, "Text_shanghai", getEngNum(one.hurt_cnt()));
        });
    }

    const std::unique_ptr<Node> row_ = takeRow("Panel_1");
};

class TopDuelClear final : public FightEnd {
public:
    explicit TopDuelClear(const Args& args) : TopDuelClear(args.get<msg::s12223>()) {}

private:
    // Delegated to from the public constructor, so that the message is taken out of Args once and
    // the base can already be given the outcome; a result of 1 is a win.
    explicit TopDuelClear(const msg::s12223& d) : FightEnd(d.result() == 1, kSeconds, "DianFengDuiJue.DuiJue_jiesuan") {
        getControl("Text_anwei").setVisible(false);
        setText("Text_shijain", TimeUtils::sec2MinSec(d.sec()));
        setText("Text_jingyan", getShortNum2(d.exp()));
        setText("Text_rank", std::to_string(d.new_scores()));
        setText("Text_shengwang", std::to_string(d.new_exploit()));
        tellChange("Text_rank_1", d.scores_change());
        tellChange("Text_shengwang_1", d.exploit_change());

        const auto row = takeRow("Panel_1");
        const int own = ownSide(d.result_3v3());
        // Index 0 sums the own side and index 1 the foes, because isFoe serves as the index. Own
        // fighters with 2 and 1 kills and a foe with 4 give 3 and 4.
        int kills[2] = {};
        for (const msg::TopDuelResult& one : d.result_3v3()) {
            const bool isFoe = one.faction() != own;
            kills[isFoe] += one.kill_cnt();
            // The template stays with row and each fighter gets a clone, since both lists are
            // filled from the same one.
            showFighter(*getControl<ListView>(isFoe ? "ListView_2" : "ListView_1").push(row->clone()), one, isFoe);
        }
        setText("Text_jifangjisha", std::to_string(kills[0]));
        setText("Text_difangjisha", std::to_string(kills[1]));
    }

    void tellChange(std::string_view label, int change) {
        // Only a gain needs its sign added, as a negative number brings its own: 15 becomes （+15）
        // and -8 becomes （-8）.
        setText(label, fmt::format("（{}{}）", change > 0 ? "+" : "", change));
        getControl<Label>(label).setTextColor(change > 0 ? kGood : kBad);
    }
    void showFighter(Node& row, const msg::TopDuelResult& one, bool isFoe) {
        const bool isOwn = RoleController::getInstance().isRole(one.rid(), one.srv_id());
        // The foe test comes first, then the own role is told apart from its team mates. The cast
        // relies on Panel_1 being an Image in the layout.
        static_cast<Image&>(row).setPicture(fmt::format("UIImages/dianfeng_jiesuan{}_bg.png", isFoe ? "hong" : isOwn ? "ziji" : "lan"));
        ResPathManager::getRoleHead({.career = one.career(),
            .face_id = one.face_id(),
            .rid = one.rid(),
            .srv_id = one.srv_id(),
            .imageHead = &getControl<Image>(row, "Image_touxiang")});
        setText(row, "TextLv", std::to_string(one.lev()));
        setText(row, "TextName", one.name());
        setText(row, "Text_zhiye", CareerConfig::getCareerName(one.career(), one.career_sub()));
        setText(row, "Text_zhanli", getEngNum(one.power()));
        setText(row, "Text_jisha", std::to_string(one.kill_cnt()));
        setText(row, "Text_siwang", std::to_string(one.dead_cnt()));
        setText(row, "Text_shanghai", getEngNum(one.hurt_hp_cnt()));
    }
    void leave() override { duel().c12224(); }
};

WINDOW("topduel.TopDuelIntro", TopDuelIntro)
WINDOW("topduel.TopDuelInfo", TopDuelInfo)
WINDOW("topduel.TopDuelClear", TopDuelClear)
