// The ancient ridge: crystals to collect, monsters, and bosses that cost strength.
#include "controls/Countdown.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/world/BossController.h"
#include "ctrl/world/SceneController.h"
#include "gui/boss/BossPage.h"

// Mixes two sources in one list: crystals and monsters as the controller last had them, then the
// bosses of the configuration. The entry's kind decides everything after that: where its count and
// timer come from, which strength is shown and how the button leads there. News from the server
// refreshes the rows it names and then the counters of the chosen one.
class BossRidge final : public BossPage {
public:
    explicit BossRidge(const Args& args) : BossPage("DaBaoXiTong.ShangGuLingMai", args) {
        on(EVENT_BOSS_BIDGE_INFO, [this](const msg::s10919& d) {
            for (const msg::RidgeEntry& entry : d.list()) refresh(entry.type(), entry.bid());
            // Strength may have changed along with the rows; with an empty list nothing is chosen.
            if (chosen()) showChosen(*chosen());
        });
        std::vector<Entry> entries;
        for (const auto& [key, there] : ridge()._ridgeList)
            entries.push_back({.bid = there.bid(),
                .conf = BossConfig::getRidge()["list"].at(static_cast<size_t>(there.type()) - 1),
                .kind = there.type(),
                .objectType = there.type() == Crystal ? GameConfig::ObjectType::ELEM : GameConfig::ObjectType::MONSTER,
                .drops = false});
        std::ranges::copy(bosses(BossConfig::getRidge()["boss"]), std::back_inserter(entries));
        showEntries(std::move(entries));
    }

private:
    // Boss has to stay 0, the kind that bosses() leaves in its entries; the others must equal the
    // types the server sends.
    enum Kind { Boss, Crystal, Monster };
    static BossController& ridge() { return BossController::getInstance(); }
    static const msg::RidgeEntry& thereOf(const Entry& entry) { return ridge()._ridgeList[{entry.kind, entry.bid}]; }

    void showState(Button& row, const Entry& entry) override {
        if (const int64_t next = thereOf(entry).next_flush(); next > GM::getCurServerTime())
            Countdown::show(getControl<Label>(row, "TextBMF_daojishi"), next);
    }
    int leftOf(const Entry& entry) const override { return thereOf(entry).num(); }

    void showChosen(const Entry& entry) override {
        const int elemType = entry.conf["elemType"].toInt();
        // Each crystal type has a limit and a used amount of its own, both looked up by elemType.
        // Monsters cost neither, so the text of the entry chosen before is cleared.
        if (entry.kind == Boss) showLeft(9, BossConfig::getMisc()["ancientMaxTired"].toInt(), ridge()._ridgeTired);
        else if (entry.kind == Crystal)
            showLeft(10, GetConfig("kfWorld")["misc"]["kf_island_elem_tired_max"][elemType].toInt(), ridge().elemTired[elemType]);
        else setCounters("");
    }

    void go(const Entry& entry) override {
        if (entry.kind == Boss) ridge().goToBoss(entry.bid);
        else if (const int mapBid = thereOf(entry).map_bid(); mapBid != SceneController::getInstance().sceneBid)
            ridge().c10904(BossController::Enter, mapBid);
        UIManager::closeAllRunningUILayer();
    }
};

WINDOW("boss.BossRidge", BossRidge)
