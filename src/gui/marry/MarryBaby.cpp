// The couple's babies in their groups: activates and raises them, and chooses the one that walks beside the role.
#include "controls/GroupList.h"
#include "controls/ItemPrice.h"
#include "core/config/GameConfig.h"
#include "core/config/MarryConfig.h"
#include "core/config/SkillConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIer.h"
#include "core/skill/SkillTip.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "core/system/ResPathManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/MarryController.h"
#include "engine/base/Format.h"
#include "gui/marry/AttrRow.h"
#include "gui/pet/PetFigure.h"

namespace {

// Lets a couple activate and raise babies and choose which one walks beside the role. The list on
// the left sets baby_, and from it show derives everything on the right: attributes, figure,
// skills, and either the cost of the next step or the conditions for activation. Stages and the
// shown baby are kept in the controller, so the page redraws when answers or events arrive instead
// of changing them itself. The red dots are refreshed separately, since a change in the bag
// touches nothing else.
constexpr int kUi = 243;

std::string stageName(int stage) { return fill(Language::get("marry", 29), numToChar(stage)); }

}  // namespace

class MarryBaby final : public UIer {
public:
    // With the item that activates a baby, the page opens on that one.
    explicit MarryBaby(const Args& args)
        : UIer("JieHunXiTong.XianWa"),
          attr_(takeRow("Panel_ShuXing")),
          skill_(takeRow<Button>("Button_jineng")),
          groups_(*getControl("PanelGroupList").make<GroupList<Group>>(getControl("PanelGroupList"))) {
        setControlTouch("Btn_JiHuo", [this] { ask_([&] { marriage_.c13071(bid()); }); });
        setControlTouch("Btn_ZiDong_0", [this] { ask_([&] { marriage_.c13072(bid()); }); });
        // 2 takes back the baby that is shown now, 1 shows the selected one; the choice is made at
        // the touch.
        setControlTouch("Button_qiehuan", [this] { ask_([&] { marriage_.c13073(bid(), isShown() ? 2 : 1); }); });
        on([this](const msg::s13071& d) { raised(d.code()); });
        on([this](const msg::s13072& d) { raised(d.code()); });
        on([this](const msg::s13073& d) { raised(d.code()); });
        on([this](const msg::s13074&) { show(); });
        on(EVENT_MARRY_HEARTLOCK_UPDATE, &MarryBaby::show);
        on(EVENT_ROLE_BAG_CHANGE, &MarryBaby::showDots);

        groups_.fillGroup = [this](Node& row, const Group& group) { setText(row, "Text", group.name); };
        groups_.fillChild = [this](Node& row, const Value& baby) { showCell(row, baby); };
        groups_.groupOpened = [this](Node& row, const Group& group) {
            getControl(row, "Image_jiantou").setRotation(90);
            // wanted_ serves one opening only: with 3 the third baby is chosen and wanted_ returns
            // to 0, so later openings go to furthest again.
            groups_.chooseChild(wanted_ ? std::exchange(wanted_, 0) : furthest(group));
            showDots();
        };
        groups_.groupClosed = [this](Node& row, const Group&) {
            getControl(row, "Image_jiantou").setRotation(0);
            showDots();
        };
        // baby_ is set before show, which takes all its data from there. The row is copied and so
        // stays valid for later redraws.
        groups_.childSelected = [this](Node&, const Value& baby) {
            baby_ = baby;
            show();
        };
        std::vector<Group> groups;
        for (const Value& group : MarryConfig::getMarryBabyGroupList().items())
            groups.push_back({group["name"].text(), group["group"].items()});
        // The callbacks are in place before this, since filling and choosing call them for the
        // first time.
        groups_.init(groups);
        chooseFor(args.get<int>(1));
    }

private:
    struct Group {
        std::string name;
        std::vector<Value> group;
    };

    int bid() const { return baby_["bid"].toInt(); }
    bool isActive() const { return marriage_.isActBaby(bid()); }
    // Here it is about the baby beside the role, not about the page. The test on bid() keeps an
    // empty selection from matching a showBabyBid of 0.
    bool isShown() const { return bid() && marriage_.showBabyBid == bid(); }
    // A baby that isn't owned has stage 0. find is used so that asking doesn't add an entry to the
    // map.
    int stageOf(int baby) const {
        const auto own = marriage_.marryBabys.find(baby);
        return own == marriage_.marryBabys.end() ? 0 : own->second.stage();
    }

    // --- The list

    void chooseFor(int item) {
        for (int at = 1; const Group& group : groups_.data()) {
            // The test on item stands first, so an item of 0 can't match a baby whose cost is 0.
            // Only babies with first_active at 1 are activated by an item.
            const auto found = std::ranges::find_if(group.group,
                [item](const Value& baby) { return item && baby["first_active"].toInt() == 1 && baby["cost"].toInt() == item; });
            if (found != group.group.end()) {
                // Children count from 1, so the one at offset 2 becomes 3. It is stored before the
                // choice, because opening the group runs groupOpened, which would otherwise go to
                // furthest.
                wanted_ = static_cast<int>(found - group.group.begin()) + 1;
                return groups_.chooseGroupAndChild(at, wanted_);
            }
            ++at;
        }
        // Without a match the first group opens. wanted_ is still 0 then, and groupOpened arrives
        // at the same child by itself.
        if (!groups_.data().empty()) groups_.chooseGroupAndChild(1, furthest(groups_.data()[0]), true);
    }
    // The first one whose next is still to come.
    int furthest(const Group& group) const {
        // child counts from 1 but is used as an index from 0, so each test looks at the next baby.
        // With the first two of four active, index 1 is active and child becomes 2, index 2 isn't
        // and the result is 2. If all four are active it stops at 4; with none, or in an empty
        // group, it is 1.
        int child = 1;
        while (child < static_cast<int>(group.group.size()) && marriage_.isActBaby(group.group[static_cast<size_t>(child)]["bid"].toInt()))
            ++child;
        return child;
    }

    // Also runs on rows that are already filled, from showDots, so it sets each control in both
    // directions and doesn't rely on how the row looked before.
    void showCell(Node& row, const Value& baby) {
        const int own = baby["bid"].toInt();
        const bool isOwn = marriage_.isActBaby(own);
        setText(row, "Text_Name", baby["name"].text());
        getControl<Image>(row, "ImageIcon").setPicture(fmt::format("icon/pet/{}.png", baby["icon"].text()));
        setText(row, "TextStage", stageName(stageOf(own)));
        getControl(row, "TextStage").setVisible(isOwn);
        getControl(row, "Text_JieShu").setVisible(!isOwn);
        getControl(row, "Image_ShangZhen").setVisible(marriage_.showBabyBid == own);
        GM::updateRedPoint(&row, marriage_.checkBabyRedByBid(own));
    }

    // An open group's babies have dots of their own.
    void showDots() {
        for (int at = 1; const Group& group : groups_.data()) {
            // Compared before at moves on; the increment sits in the condition below, so it
            // happens even for a group without a row.
            const bool isOpen = at == groups_.curGroupIndex();
            for (int child = 1; const Value& baby : group.group) {
                if (Node* cell = isOpen ? groups_.childRow(child) : nullptr) showCell(*cell, baby);
                ++child;
            }
            // A closed group carries one dot for all its babies. An open one has none, as the
            // cells just drawn show which baby it is.
            if (Node* row = groups_.groupRow(at++))
                GM::updateRedPoint(row, !isOpen && std::ranges::any_of(group.group, [this](const Value& baby) {
                    return marriage_.checkBabyRedByBid(baby["bid"].toInt());
                }));
        }
        // Both buttons get the same dot because show makes only one of their panels visible.
        const bool isDue = bid() && marriage_.checkBabyRedByBid(bid());
        for (const char* button : {"Btn_JiHuo", "Btn_ZiDong_0"}) GM::updateRedPoint(&getControl(button), isDue);
    }

    // --- The selected baby

    void raised(int code) {
        // Ends the wait on failure as well, or a refused request would keep the buttons from
        // asking again.
        ask_.answered();
        if (code) show();
    }

    void show() {
        // Events can arrive before a baby has been selected, and then there is nothing to draw.
        if (!baby_) return;
        const int stage = stageOf(bid());
        // The rows get the values of this stage and of the next: 100 now and 130 next shows 100
        // and a gain of 30. If the next stage has no data, showAttrRow hides the gain.
        showAttrRows(getControl<ListView>("ListView_ShuXing"), *attr_, MarryConfig::getBabyStageData(bid(), stage)["attr"],
            MarryConfig::getBabyStageData(bid(), stage + 1)["attr"]);
        Node& title = getControl("Row_Ming");
        setText(title, "Text_JieShu", "【" + stageName(stage) + "】");
        setText(title, "Text_Name", baby_["name"].text());
        showPetFigure(getControl("Panel_ZhanShi"), baby_);
        // Comes after showPetFigure, which provides the child it looks for. The empty effect has
        // to be set too, so that a baby turns back from grey when it is activated.
        if (auto* figure = getControl("Panel_ZhanShi").child<FrameAnimator>("Figure")) figure->setEffect(isActive() ? "" : "grey");
        getControl("Button_qiehuan").setVisible(isActive());
        setText("Text_4", Language::get("marry", isShown() ? 46 : 47));
        showSkills(stage);
        getControl("Panel_WeiJiHuo").setVisible(!isActive());
        getControl("Panel_YiJiHuo").setVisible(isActive());
        isActive() ? showCost(stage) : showCondition();
        showDots();
    }

    void showSkills(int stage) {
        getControl<ListView>("ListView_jineng").fill(*skill_, baby_["skills"].items(), [&](Node& cell, const Value& skill) {
            // A skill that opens at stage 5 is grey with its note at stage 4 and plain from 5 on.
            // An inactive baby counts as stage 0 here.
            const int skillBid = skill.toInt(), opensAt = MarryConfig::getSkillUnLockStage(bid(), skillBid);
            const SkillRow* row = SkillConfig::getSkillByBid(skillBid);
            auto& icon = getControl<Image>(cell, "Image_jineng");
            // A skill without a row still gets a picture, the one for id 0, instead of a null
            // access.
            icon.setPicture(ResPathManager::getSkillIcon(row ? row->resId : 0, true));
            icon.setGrey(stage < opensAt);
            getControl(cell, "Image_2").setVisible(stage < opensAt);
            setText(cell, "Text_jiesuo", ::fill(Language::get("ride", 15), numToChar(opensAt)));
            // The inner lambda copies its values, since those of the outer one refer to locals
            // that are gone when the cell is touched.
            setControlTouch(cell,
                [=] { SkillTip{.skillBid = skillBid, .skillType = SkillTip::Stage, .curStage = stage, .unLockStage = opensAt}.show(); });
        });
    }

    // The item is the same for every baby and comes from the common settings, while the amount
    // comes from the row of the current stage, not of the next.
    void showCost(int stage) {
        setText("Text_ShuoMIng", Language::get("marry", 52));
        ItemPrice::in(getControl("Image_Box_Bg"),
            {.bid = MarryConfig::getMiscCnfByKey("marry_love_crystallzation").toInt(),
                .num = MarryConfig::getBabyStageData(bid(), stage)["cost_num"].toInt64()},
            kUi);
    }

    void showCondition() {
        // There are two ways to activate: the first kind needs heart lock levels of both partners
        // and an item, the others a certain stage of an earlier baby. The latter return before the
        // levels and the item are filled in.
        const bool isFirst = baby_["first_active"].toInt() == 1;
        getControl("Panel_1").setVisible(isFirst);
        getControl("TiaoJian2").setVisible(!isFirst);
        if (!isFirst) {
            const std::string &before = MarryConfig::getBabyDataByBid(baby_["unlock_bid"].toInt())["name"].text(),
                              stage = numToChar(baby_["unlock_stage"].toInt());
            setText("TiaoJian2", ::fill(Language::get("marry", 50), before, stage));
            return setText("Text_ShuoMIng", ::fill(Language::get("marry", 51), before, stage));
        }
        const int needed = baby_["heart_locket_lev"].toInt();
        setText("TiaoJian1", ::fill(Language::get("marry", 48), needed));
        setText("Text_ShuoMIng", ::fill(Language::get("marry", 49), needed, baby_["shop_buy_lev"].toInt()));
        // Decides whose level goes under which label. For a man with level 5, a partner with 3 and
        // a need of 4, NumBoy1 shows 5 in green and NumGirl1 shows 3 in red, each with "/4" beside
        // it. A level equal to the need is green.
        const bool isMan = RoleController::getInstance().roleBaseVo.career == 1;
        for (const auto& [who, lev] :
            {std::pair(isMan ? "Boy" : "Girl", marriage_.heartLockLev()), {isMan ? "Girl" : "Boy", marriage_.objHeartLockLev}}) {
            auto& label = getControl<Label>(fmt::format("Num{}1", who));
            label.setText(std::to_string(lev));
            label.setTextColor(lev < needed ? GameConfig::RED : GameConfig::GREEN);
            setText(fmt::format("Num{}2", who), fmt::format("/{}", needed));
        }
        ItemPrice::in(getControl("ImageItemBg"), {.bid = baby_["cost"].toInt(), .num = 1}, kUi);
    }

    MarryController& marriage_ = MarryController::getInstance();
    const std::unique_ptr<Node> attr_, skill_;
    GroupList<Group>& groups_;
    Value baby_;  // the selected one's row
    int wanted_ = 0;  // in the group that opens next
    const AskOnce ask_{*this};
};

WINDOW("marry.MarryBaby", MarryBaby)
