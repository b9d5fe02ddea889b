// UI id 329: the runes that could stand in a slot, the best for it first. Arguments: its number, and the type of the one that it holds.
#include <algorithm>
#include <set>
#include <tuple>

#include "controls/AttrLines.h"
#include "controls/CellList.h"
#include "controls/RuneIcon.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIManager.h"
#include "ctrl/items/RuneController.h"
#include "rune.pb.h"

// Offers the wearable runes of the bag for the slot pos_ and sends the tapped one to it. show()
// runs at opening and again on EVENT_RUNE_ATTR_UPDATE: it first gathers the worn score and the
// attributes of the other slots, then judges the bag against both, sorts and fills the list. A tap
// goes out as c12303 through ask_, and s12303 closes the window when its code is not zero.
class RuneBag final : public UIer {
public:
    explicit RuneBag(const Args& args) : UIer("FuWenXiTong.FuWenBeiBao"), pos_(args.get<int>()) {
        setDialog();
        setControlTouch("Button_HuoDeFuWen", [] { UIManager::loadUILayer(kDungeons, Tag{1, 1}); });
        on([this](const msg::s12303& d) {
            ask_.answered();
            if (d.code()) close();
        });
        on(EVENT_RUNE_ATTR_UPDATE, [this, type = args.get<int>(1)] { show(type); });  // after a lost connection
        show(args.get<int>(1));
    }

private:
    static constexpr int kDungeons = 516;
    struct Candidate {
        Rune rune;
        bool isTaken, isBetter;
    };

    void show(int type) {
        const std::vector<Rune>& bag = runes_.sortRuneBagList();
        setText("Text_RongLiang", fmt::format("{}/{}", bag.size(), runes_.runeBagLimit));
        std::set<int> taken;  // attributes that other slots have
        // Below a score of 0, so for an empty slot, or one that runeList lacks, a rune that scores
        // 0 still counts as better.
        int64_t score = -1;
        for (const auto& [pos, rune] : runes_.runeList)
            if (pos == pos_) score = rune ? rune.conf()["score"].toInt64() : -1;
            else
                for (const Value& attr : rune.conf()["attr"].items()) taken.insert(AttrLines::codeOf(attr));

        std::vector<Candidate> candidates;
        for (const Rune& rune : bag)
            if (RuneConfig::isWearable(rune.type)) {
                const Value& row = rune.conf();
                const bool isTaken = std::ranges::any_of(
                    row["attr"].items(), [&](const Value& attr) { return taken.contains(AttrLines::codeOf(attr)); });
                candidates.push_back({rune, isTaken, row["score"].toInt64() > score});
            }
        // Ascending, with false before true, hence the negations: a stronger rune with a taken
        // attribute stands below a weaker one without. Type 0 switches the type key off. Scores
        // 500 and 300 become -500 and -300, so 500 comes first. Ties keep the order of the bag.
        std::ranges::stable_sort(candidates, {}, [type](const Candidate& one) {
            return std::tuple(one.isTaken, !one.isBetter, type && one.rune.type != type, -one.rune.conf()["score"].toInt64(), -one.rune.lev);
        });
        // Must stay before fill(), which is given the list by move.
        getControl("Text_Wu").setVisible(candidates.empty());
        cells_.fill(std::move(candidates), [this](Node& card, const Candidate& one) {
            RuneIcon::in(getControl(card, "Image_Bg"), one.rune.runeId(), RuneIcon::Nameless);
            showRuneName(getControl<Label>(card, "Text_Name"), one.rune.conf());
            AttrLines::show(getControl(card, "Column_ShuXing"), one.rune.conf()["attr"]);
            getControl(card, "Image_JianTou").setVisible(one.isBetter && !one.isTaken);
            getControl(card, "Image_YiYou").setVisible(one.isTaken);
            setControlTouch(card, [this, id = one.rune.id] { ask_([this, id] { runes_.c12303(pos_, id); }); });
        });
    }

    RuneController& runes_ = RuneController::getInstance();
    const int pos_;
    CellList cells_{getControl<ListView>("ListView_BeiBao"), takeRow("Panel_Position")};
    const AskOnce ask_{*this};
};

WINDOW("rune.RuneBag", RuneBag)
