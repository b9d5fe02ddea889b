// The pets in two groups: unlocks them, raises their stages from the common pool, and chooses the one that walks beside the role.
#include "controls/CellList.h"
#include "controls/ItemIcon.h"
#include "controls/Tabber.h"
#include "core/config/GameConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/config/PetConfig.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/MainUI.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/skill/SkillTip.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "ctrl/growth/PetController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/social/MarryController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"
#include "gui/common/SkillCell.h"
#include "gui/pet/PetFigure.h"
#include "pet.pb.h"

namespace {

// Two rows of tabs drive the page. Choosing a group runs showGroup, which lists its pets and
// focuses the one with most to do; that runs select, which sets _curPetBid and draws the pet and
// its skills. Later changes go through showChanges, which redraws the rows and the pet but keeps
// the choice. Stages, pool and flags are read from PetController each time. The order of listed_
// must match the row buttons, for only an index links them.
constexpr int kUi = 366, kItemTips = 372;
constexpr Color kEnough{68, 216, 138};

const std::string& word(int number) { return Language::get("pet", number); }
std::string stageName(int stage) { return ::fill(word(12), stage); }
// This leans on the order of the kinds in PetConfig: those up to ByPet form group 1, the later
// ones, unlocking by item among them, group 2.
int groupOf(const Value& pet) { return PetConfig::getUnlockCondition(pet).kind <= PetConfig::ByPet ? 1 : 2; }

}  // namespace

class PetGrow final : public UIer {
public:
    PetGrow() : UIer("ChongWuXiTong.JinHuaPeiYang") {
        // 25 and 26 are numbers of texts, in the order of the groups, so tab index 0 stands for
        // group 1.
        getControl<ListView>("ListView_5").fill(*groupRow_, std::vector{25, 26}, [this](Node& tab, int caption) {
            setText(tab, "Text", word(caption));
            groups_.addBtn(tab);
        });
        setControlTouch("Button_jinjie", &PetGrow::raise);
        setControlTouch("Button_waiguan", [this] {
            // While a baby walks beside the role, the pet already chosen may be asked for again.
            const bool isBesideRole = pets_._petShow == _curPetBid && !MarryController::getInstance().showBabyBid;  // a baby takes its place
            if (isBesideRole) Message::showMsg(word(24));
            else pets_.c10707(_curPetBid);
        });
        setControlTouch("Button_weiyang", [this] { UIManager::addPanel(*this, create("pet.PetFeed")); });
        Node& frame = getControl("Image_GaoLiang");
        // The pulse runs without end, also while the frame is hidden; showPet only switches its
        // visibility.
        frame.run(Act::forever(Act::sequence(Act::scaleTo(.55, 1.15f), Act::scaleTo(.55, 1))));
        // This first focus fills the page by way of showGroup and select, so the group tabs must
        // have been added before.
        groups_.focusOn(bestPet(0).second - 1);

        const Refresh refresh(*this, [this] { showChanges(); });
        for (const auto& event : {EVENT_PET_UNLOCKED_LIST, EVENT_PET_STAGE_EXP, EVENT_PET_SHOW_CHANGE}) on(event, refresh);
        on(EVENT_ROLE_BAG_CHANGE, refresh);
        on([this, refresh](const msg::s10701&) { refresh(), showSkills(); });
        on(EVENT_PET_SKILL_UNLOCK, [this] { showSkills(); });
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
            if (tips.id == PetController::kRed) showGroupDots();
        });
        // These two messages answer the requests that raise() sends, and let its button work
        // again.
        on([this](const msg::s10703&) { ask_.answered(), showSkills(); });
        on([this](const msg::s10704&) { ask_.answered(); });
        showGroupDots();
    }

private:
    const Value& pet() const { return PetConfig::getDataByBid(_curPetBid); }

    // Where there is most to do, in a group or in both (0): the pet, or none, and its group.
    std::pair<int, int> bestPet(int group) const {
        // An unlockable pet wins at once. Otherwise the rarest owned pet below its top stage is
        // sought, a later one winning a tie, but the search stops at the first candidate that can
        // be raised now. Owned pets of rarity 3, 5, 5 give the last if none can be raised, and the
        // first 5 if that one can. When nothing is left, the pet is empty and the group is 2.
        Value best;
        for (const Value& one : PetConfig::getPetList()) {
            const int bid = one["bid"].toInt();
            if (group && groupOf(one) != group) continue;
            if (pets_.isUnlockable(one)) return {bid, groupOf(one)};
            if (!pets_.getPet(bid) || pets_.isTopStage(bid) || (best && one["rare"].toInt() < best["rare"].toInt())) continue;
            best = one;
            if (pets_.canStageUp(bid)) break;
        }
        return {best["bid"].toInt(), best ? groupOf(best) : 2};
    }

    // --- The list

    void showGroup(int index) {
        const int group = index + 1;
        listed_.clear();
        for (const Value& one : PetConfig::getPetList()) {
            const auto [kind, arg, count] = PetConfig::getUnlockCondition(one);
            // Group 1 is listed in full. In group 2 a pet stays out of the list until its row says
            // to show it, it is owned, or the item that unlocks it is in the bag.
            const bool isKnown = group == 1 || one["show"].toInt() == 1 || pets_.getPet(one["bid"].toInt()) ||
                RoleBagController::getInstance().getBagItemByBid(arg);
            if (groupOf(one) == group && isKnown) listed_.push_back(one);
        }
        auto& list = getControl<ListView>("ListView_4");
        // The tabs let go of the old rows before the list drops them. The new rows are then added
        // in the order of listed_, which gives select its index.
        rows_.clear();
        list.clear();
        showRows();
        for (Node* row : list.items()) rows_.addBtn(*row);
        // If the group has nothing to do, the search finds no match and the first row is taken.
        const auto best = std::ranges::find(listed_, bestPet(group).first, [](const Value& one) { return one["bid"].toInt(); });
        const size_t at = best == listed_.end() ? 0 : static_cast<size_t>(best - listed_.begin());
        rows_.focusOn(static_cast<int>(at));
        // The scrolling waits two frames of a sixtieth of a second after the rows were built. It
        // jumps to the row before the chosen one and glides on from there: for row 4, a jump to 3
        // and a scroll to 4. Row 0 has none before it, so both aim at 0.
        scroll_ = after(2 / 60.0, [&list, at] { list.jumpToItem(at ? at - 1 : 0), list.scrollToItem(at); });
    }

    // showChanges calls this without refilling rows_, so rows that are already there, known by the
    // pet's bid, have to stay the same nodes.
    void showRows() {
        getControl<ListView>("ListView_4")
            .fill(
                *petRow_, listed_,
                [this](Node& row, const Value& one) {
                    const int bid = one["bid"].toInt(), rare = one["rare"].toInt();
                    const auto* image = pets_.getPet(bid);
                    const bool isTop = pets_.isTopStage(bid);
                    setText(row, "Text_Name", ::fill(word(27), GameConfig::PetQualityStr(rare), one["name"].text()));
                    getControl<Label>(row, "Text_Name").setTextColor(GameConfig::ColorMap::item(rare));
                    auto& state = getControl<Label>(row, "Text_JieShu");
                    state.setText(!image ? word(10) : isTop ? word(11) : ::fill(word(12), numToChar(image->stage)));
                    state.setTextColor(!image ? GameConfig::RED : isTop ? GameConfig::GREEN : GameConfig::DEFAULT);
                    getControl(row, "Image_ShangZhen").setVisible(pets_._petShow == bid);
                    GM::updateRedPoint(&row, pets_.isDue(one));
                },
                [](const Value& one) { return one["bid"].toInt(); });
    }

    void showGroupDots() {
        std::array<bool, 2> isDue{};
        // All pets count here, not just the listed ones, so the tab of the group out of sight gets
        // its dot as well.
        for (const Value& one : PetConfig::getPetList()) isDue[static_cast<size_t>(groupOf(one)) - 1] |= pets_.isDue(one);
        const auto& tabs = getControl<ListView>("ListView_5").items();
        for (size_t i = 0; i < tabs.size(); ++i) GM::updateRedPoint(tabs[i], isDue[i]);
    }

    // --- The selected pet

    void select(int index) {
        _curPetBid = listed_.at(static_cast<size_t>(index))["bid"].toInt();
        showPet();
        showSkills();
    }

    // Skills are left out, as they have their own events and messages.
    void showChanges() {
        showRows();
        showPet();
    }

    // Exactly one of the three panels is visible: not owned, at the top stage, or on the way
    // there. image is null for a pet not owned, so only the latter two cases may read its stage.
    void showPet() {
        const auto* image = pets_.getPet(_curPetBid);
        const bool isTop = pets_.isTopStage(_curPetBid);
        getControl("Panel_weijiesuo").setVisible(!image);
        getControl("Panel_manjie").setVisible(image && isTop);
        getControl("Panel_jinjie").setVisible(image && !isTop);
        getControl("Button_waiguan").setVisible(image != nullptr);
        const Value& now = PetConfig::getStageDataByBidAndStage(_curPetBid, image ? image->stage : 0);
        if (!image) showLocked();
        else if (isTop) showTop(now["attr"].at(0), image->stage);
        else showNext(now, image->stage);

        setText("Text_mingzi", pet()["name"].text());
        showPetFigure(getControl("Panel_ZhanShi"), pet());
        // A pet not owned advertises the score of its full growth, an owned one shows its present
        // score; the picture beside it changes to match.
        setText("Text_PingFen", (image ? now["score"] : pet()["fullScore"]).toText());
        getControl<Image>("Image_2").setPicture(
            image ? "UIImages/word_chongwu_dangqianpingfen.png" : "UIImages/word_chongwu_manjiepingfen.png");
        setText("Text_jinjie", word(image ? 17 : 16));
        getControl("Image_GaoLiang").setVisible(pets_.isUnlockable(pet()));
        GM::updateRedPoint(&getControl("Button_jinjie"), pets_.canStageUp(_curPetBid));
    }

    void showLocked() {
        // The meaning of arg and count depends on the kind. By pet, they are another pet's bid and
        // the stage it must reach; by item, an item's bid and the number needed. For other kinds
        // both panels stay hidden.
        const auto [kind, arg, count] = PetConfig::getUnlockCondition(pet());
        const Color color = pets_.isUnlockable(pet()) ? GameConfig::GREEN : GameConfig::RED;
        getControl("Panel_jiesuo1").setVisible(kind == PetConfig::ByPet);
        getControl("Panel_jiesuo2").setVisible(kind == PetConfig::ByItem);
        if (kind == PetConfig::ByPet) {
            setText("Text_qianchongwu", PetConfig::getDataByBid(arg)["name"].text() + word(14) + stageName(count));
            getControl<Label>("Text_qianchongwu").setTextColor(color);
        } else if (kind == PetConfig::ByItem) {
            const ItemCounts counts{RoleBagController::getInstance().getBagItemNumByBid(arg), count};
            ItemIcon::in(getControl("Image_1"), arg, {.Limit = counts}).setItemTipEx(kItemTips);
            getControl<Label>("Text_tiaojian").setTextColor(color);
        }
    }

    void showTop(const Value& attr, int stage) {
        Node& panel = getControl("Panel_manjie");
        setText(panel, "Text_manjieshu", ::fill("%s （%s）", stageName(stage), word(11)));
        setText(panel, "Text_gongji", nameOf(attr));
        setText(panel, "Text_gongjiman", attr["value"].toText());
    }

    // Reading stage + 1 needs a pet below its top stage, which showPet makes sure of before it
    // calls this.
    void showNext(const Value& now, int stage) {
        Node& panel = getControl("Panel_jinjie");
        const Value& attr = now["attr"].at(0);
        const int64_t need = now["expMax"].toInt64();
        setText(panel, "Text_jieshuqian", stageName(stage));
        setText(panel, "Text_jieshuhou", stageName(stage + 1));
        setText(panel, "Text_gongji", nameOf(attr));
        setText(panel, "Text_gongjiqian", attr["value"].toText());
        setText(panel, "Text_gongjihou", PetConfig::getStageDataByBidAndStage(_curPetBid, stage + 1)["attr"].at(0)["value"].toText());
        setText(panel, "Text_yiyou", std::to_string(pets_._stageExp));
        // The pool is one number for all pets. With 80 in it and 100 needed, a red 80 stands
        // before "/100"; from 100 on it is green.
        getControl<Label>(panel, "Text_yiyou").setTextColor(pets_._stageExp >= need ? kEnough : GameConfig::RED);
        setText(panel, "Text_xiegang", fmt::format("/{}", need));
        getControl<ListView>(panel, "ListView_2").fill(*lineRow_, pet()["describe"].items(), [this](Node& row, const Value& line) {
            getControl<RichText>(row, "Text_2").setText(line.text());
        });
    }
    static std::string nameOf(const Value& attr) { return ::fill(word(18), GameDataConfig::getGameDat("role_attr", attr["code"].toInt())); }

    void showSkills() {
        skills_.fill(pet()["allSkills"].items(), [this](Node& cell, const Value& row) {
            // Each row of allSkills holds the skill's bid and then the pet's stage that opens it.
            const int bid = row.at(0).toInt(), stage = row.at(1).toInt();
            showSkillCell(cell, bid, pets_.hasSkill(_curPetBid, bid), stage);
            // The pet's bid is copied, so the tip speaks of the pet this cell was filled for.
            setControlTouch(cell, [bid, stage, petBid = _curPetBid] {
                SkillTip{.skillBid = bid, .skillType = SkillTip::Pet, .petBid = petBid, .lockStage = stage}.show();
            });
        });
    }

    // One button serves both steps. A pet not owned is asked for without testing its condition
    // here; an owned one must be below the top stage and have enough in the pool. The top stage is
    // tested first so that it gets its own message, not the one for a pet that can't be raised
    // yet.
    void raise() {
        if (ask_.isWaiting()) return;
        const auto* image = pets_.getPet(_curPetBid);
        if (!image) ask_([this] { pets_.c10703(_curPetBid); });
        else if (pets_.isTopStage(_curPetBid)) Message::showMsg(word(19));
        else if (!pets_.canStageUp(_curPetBid)) Message::showMsg(word(20));
        else ask_([this] { pets_.c10704(_curPetBid); });
    }

    PetController& pets_ = PetController::getInstance();
    int _curPetBid = 0;
    std::vector<Value> listed_;
    // The pattern rows are taken out of the layout while the members are built, before the
    // constructor's body fills any list.
    const std::unique_ptr<Node> groupRow_ = takeRow<Button>("Button_huodong"), petRow_ = takeRow<Button>("ButtonPet"),
                                lineRow_ = takeRow("Panel_8");
    CellList skills_{getControl<ListView>("ListView_jineng"), takeRow("Panel_heng2")};
    Timer scroll_;
    const AskOnce ask_{*this};
    Tabber rows_{this, &PetGrow::select}, groups_{this, &PetGrow::showGroup};
};

WINDOW("pet.PetGrow", PetGrow)
