// The slain bosses of this map: a refresh card brings one of them back.
#include "controls/Countdown.h"
#include "core/item/BagItem.h"
#include "core/pop/UIer.h"
#include "core/system/Language.h"
#include "ctrl/world/BossController.h"
#include "ctrl/world/SceneController.h"

// Lists the bosses of the current map whose return still lies ahead, each with a countdown and a
// button that spends the card on it. The list is gathered once, in the constructor, so a boss
// slain later is not added. Using the card closes the window, and so does a change of scene mode.
class BossRevive final : public UIer {
public:
    // The card's id, or the card after the tab.
    static std::unique_ptr<UIer> make(const Args& args) {
        // The card's item, if passed as second argument, takes precedence over an id passed as
        // first. When the controller does not allow reviving with that card, null is returned and
        // there is no window.
        const auto* card = args.find<BagItem>(1);
        const int bid = card ? card->bid : args.get<int>();
        return BossController::getInstance().isOpenBossRevive(bid) ? std::make_unique<BossRevive>(bid) : nullptr;
    }
    explicit BossRevive(int cardBid) : UIer("DaBaoXiTong.BossFuHuo") {
        setLayerType(LT_DIALOG);
        addAlertBackground();
        on(EVENT_SCENE_MODE_CHANGE, &BossRevive::close);  // the card is for this map
        const int mapBid = SceneController::getInstance().sceneBid;
        const BossStates& states = BossController::getInstance().statesOn(mapBid);
        std::vector<int> dead;
        for (const Value& boss : BossConfig::getMapBosses(mapBid)["boss"].items())
            if (states.get(boss.toInt()).secondsLeft() > 0) dead.push_back(boss.toInt());
        const auto row = takeRow("Panel_jishaxinxi");
        getControl<ListView>("ListView_jishabiao").fill(*row, dead, [&](Node& entry, int monBid) {
            setText(entry, "Text_name", BossConfig::getName(monBid));
            auto& refresh = getControl<Button>(entry, "Button_qianwang");
            // The card and the boss are copied, because the tap comes after the constructor's
            // locals are gone.
            setControlTouch(refresh, [this, cardBid, monBid] {
                BossController::getInstance().c10921(cardBid, monBid);
                close();
            });
            // At zero the boss is back by itself, so the button is greyed and locked lest a card
            // be spent on it.
            Countdown::show(getControl<Label>(entry, "Text_shijian"), states.get(monBid).cd, [this, &entry, &refresh] {
                setText(entry, "Text_7", Language::get("boss", 11));
                refresh.setTouchable(false);
                refresh.setGrey(true);
            });
        });
    }
};

WINDOW("boss.BossRevive", BossRevive)
