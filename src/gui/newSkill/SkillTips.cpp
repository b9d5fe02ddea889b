// Small panels that tell about one skill. A touch closes them.
#include "core/config/ChapterConfig.h"
#include "core/config/GameConfig.h"
#include "core/pop/UIer.h"
#include "core/skill/SkillTip.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "ctrl/role/ChapterController.h"
#include "engine/base/Format.h"
#include "gui/common/SkillInfo.h"

// Shows the description of a skill in a panel that closes when its background or its list is
// touched. The base class looks the skill up and lets SkillInfo write it, and the subclasses then
// append their own lines to the shared list_ from their constructors. One adds the unlock
// condition in green or red, the other the potentials that the role has raised. The height is
// fitted afterwards in ready().
class SkillTipsPanel : public UIer {
public:
    SkillTipsPanel(int bid, bool showLev) : UIer("DaoJuTiShiKuang.JiNengWenZi"), list_(getControl<ListView>("ListView_Xia")) {
        setDialog(0);
        setControlTouch(layout(), &SkillTipsPanel::close);
        setControlTouch(list_, &SkillTipsPanel::close);
        // An unknown bid gives a null pointer; an empty row is shown in its place.
        const SkillRow* skill = SkillConfig::getSkillByBid(bid);
        SkillInfo::show(*this, skill ? *skill : SkillRow(), showLev);
    }
    // Grows with long texts.
    void ready() override { setHeight(size().height + list_.innerSize().height - list_.size().height); }

protected:
    ListView& list_;
};

// A skill of a growth feature, and when it unlocks.
class CommonSkillTips final : public SkillTipsPanel {
public:
    explicit CommonSkillTips(const Args& args) : SkillTipsPanel(args.get<SkillTip>().skillBid, args.get<SkillTip>().showLev) {
        const Unlock unlock = unlockOf(args.get<SkillTip>());
        SkillInfo::addText(list_, unlock.text, unlock.isDone ? GameConfig::GREEN : GameConfig::RED);
    }

private:
    struct Unlock {
        std::string text;
        bool isDone = false;
    };
    // Gives the condition as text and whether it is met. A type without a case here yields an
    // empty text that counts as not met.
    static Unlock unlockOf(const SkillTip& tip) {
        switch (tip.skillType) {
            case SkillTip::Mount: {
                const SkillUnlock skill = Hooks::mountSkill(tip.skillBid);
                return {fill(Language::get("ride", 11), skill.stage), skill.isDone};
            }
            case SkillTip::Wing: {
                const SkillUnlock skill = Hooks::wingSkill(tip.skillBid);
                return {fill(Language::get("wing", 7), skill.lev), skill.isDone};
            }
            case SkillTip::Pet: {
                // Without a row for the pet the text stays empty, but whether the skill is owned
                // is still asked.
                const Value& pet = GetConfig("petData")["baseData"][tip.petBid];
                return {pet ? ::fill(Language::get("pet", 23), pet["name"].text(), tip.lockStage) : "",
                    Hooks::hasPetSkill(tip.petBid, tip.skillBid)};
            }
            // This case needs no lookup, as the tip carries both stages. Stage 3 of 3 counts as
            // unlocked, 2 of 3 does not.
            case SkillTip::Stage: return {fill(Language::get("ride", 11), numToChar(tip.unLockStage)), tip.curStage >= tip.unLockStage};
            case SkillTip::DanSoul: {
                const SkillUnlock skill = Hooks::danSoulSkill(tip.skillBid);
                return {fill(Language::get("danSoul", 6), skill.stage, skill.lev), skill.isDone};
            }
            default: return {};
        }
    }
};

// A skill of the role, with what its potentials add.
class NewSkillTips final : public SkillTipsPanel {
public:
    explicit NewSkillTips(const Args& args) : SkillTipsPanel(args.get<int>(), false) {
        const int bid = args.get<int>();
        for (const PotentialStage& stage : ChapterConfig::getPotentialBySkill(bid))
            if (const int lev = ChapterController::getInstance().getPotentialLev(bid, stage.index))
                SkillInfo::addText(list_,
                    fmt::format("{}：{}", fill(Language::get("taskchapter", 49), stage.name, lev, stage.topLev()), stage.desc(lev)),
                    GameConfig::GREEN);
    }
};

WINDOW("newSkill.CommonSkillTips", CommonSkillTips)
WINDOW("newSkill.NewSkillTips", NewSkillTips)
