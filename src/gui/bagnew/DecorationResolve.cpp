// Resolves many ornaments at once. Those that were never strengthened or raised are offered; two filters choose among them, and the
// player may choose otherwise.
#include <set>

#include "controls/BagBox.h"
#include "controls/DropMenu.h"
#include "controls/Price.h"
#include "core/config/DecorationConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/SysDialogNewBox.h"
#include "ctrl/items/DecorationController.h"
#include "ctrl/role/RoleController.h"
#include "decoration.pb.h"

namespace {

constexpr int kAskGood = 31152, kAskDouble = 31153, kOrange = 3;
constexpr int kMany = 1, kManyDoubled = 2;  // kinds of c13954
constexpr int kPerLine = 8, kCells = 40;

}  // namespace

// The two limits decide what is offered, and selected_ holds the ids of what will be resolved. A
// filter or s13959 selects everything offered anew, a tap changes one id, and a change in the bag
// only removes ids. Each of these ends in showGain, so the sums shown match the selection.
class DecorationResolve final : public UIer {
public:
    DecorationResolve() : UIer("PeiShi.FenJieJieMian") {
        const Value& limits = DecorationConfig::getResolveConditions();
        // The menus return the values they start with. Both limits and grid_ must be set before
        // select() at the end of the constructor, which reads the offered list and refreshes the
        // grid.
        quality_ = qualities_.show(limits.at(0), DropMenu::LastOf);
        stage_ = stages_.show(limits.at(1), DropMenu::FirstOf);
        grid_ = getControl("FileNode_GeZi")
                    .make<BaseBagBox>(BagBoxKind{.getAllBagData = [this] { return offered(); },
                        .onSelectGrid =
                            [this](const BagItem& item) {
                                // A tap toggles: erase returns 0 if the id was not selected, and
                                // then it is inserted.
                                if (!selected_.erase(item.id)) selected_.insert(item.id);
                                showGain();
                            },
                        .isMarked = [this](const BagItem& item) { return selected_.contains(item.id); },
                        .perLine = kPerLine,
                        .cells = kCells});
        getControl<CheckBox>("CheckBox_ShuangBei").onChange([this](bool) { showGain(); });
        setControlTouch("Button_FenJie", &DecorationResolve::resolve);
        on([this](const msg::s13959&) { select(); });
        on([this](const msg::s13958&) { keepHeld(); });
        on([this](const msg::s13950&) { keepHeld(); });  // after a lost connection
        // A refusal leaves the window open and releases ask_, so the player can send again.
        on([this](const msg::s13954& d) { d.code() == 1 ? close() : ask_.answered(); });
        on(EVENT_ROLE_ASSETS_CHANGE, [this] { showGain(); });
        select();
    }

private:
    // The pointers are used at once and not kept. The selection stores ids, which can be looked up
    // again after the bag has changed.
    std::vector<const BagItem*> offered() const { return ornaments_.getResolveList(quality_, stage_); }
    void select() {  // all that pass the filters
        selected_.clear();
        for (const BagItem* item : offered()) selected_.insert(item->id);
        show();
    }
    // Unlike select(), this keeps what the player chose by hand and drops only ids that no longer
    // lead to an ornament.
    void keepHeld() {  // some have left the bag
        std::erase_if(selected_, [this](int64_t id) { return !ornaments_.conversionItemData(id); });
        show();
    }
    void show() {
        getControl("Text_Wu").setVisible(offered().empty());
        grid_->refresh();
        showGain();
    }

    // limit is quality_ or stage_ itself, so the new value must be written before select() reads
    // the list. The scroll goes back to the start because the list is another one, and choices
    // made by hand are replaced.
    void filter(int& limit, int value) {
        limit = value;
        grid_->getControl<ListView>("ListView_YouBian").jumpToPercent(0);
        select();
    }

    struct Gain {
        int64_t exp = 0, gold = 0;
    };
    // Doubling gives twice the exp and costs gold for each ornament. Two with 100 and 50 exp and
    // doubled costs of 10 and 5 bring 150 for nothing, or 300 for 15 gold.
    Gain gain() {
        const bool isDouble = getControl<CheckBox>("CheckBox_ShuangBei").isChecked();
        Gain sum;
        for (const int64_t id : selected_) {
            const Value& row = rowOf(id);
            sum.exp += row["resolve_exp"].toInt64() * (isDouble ? 2 : 1);
            sum.gold += isDouble ? row["resolve_double_cost"].toInt64() : 0;
        }
        return sum;
    }
    // An id that is no longer held is looked up as bid 0 instead of through a null pointer.
    const Value& rowOf(int64_t id) const {
        const BagItem* item = ornaments_.conversionItemData(id);
        return DecorationConfig::getDataByBid(item ? item->bid : 0);
    }
    void showGain() {
        const Gain sum = gain();
        setText("Text_YiYou", std::to_string(RoleController::getInstance().roleAssetsVo.void_origin));
        setText("Text_XinZeng", fmt::format("+{}", sum.exp));
        showPrice(getControl("JiaGe"), "gold", sum.gold);
    }

    // What was selected at the tap, whatever arrives during the questions.
    void resolve() {
        if (selected_.empty()) return;
        const bool isDouble = getControl<CheckBox>("CheckBox_ShuangBei").isChecked();
        const std::vector<int64_t> ids(selected_.begin(), selected_.end());
        // The ids, the doubling and ask_ itself are captured by value, so the answer to a question
        // doesn't need this window's members any more.
        const auto send = [ask = ask_, ids, isDouble] {
            ask([&] { DecorationController::getInstance().c13954(isDouble ? kManyDoubled : kMany, ids); });
        };
        // The sums are taken now as well, so the question names the price of the ids that will be
        // sent.
        const auto askDouble = [send, isDouble, sum = gain()] {
            if (!isDouble) return send();
            SysDialogNewBox::show({.msgId = kAskDouble, .params = {std::to_string(sum.gold), std::to_string(sum.exp)}, .callback = send});
        };
        // Up to two questions follow each other, each one the callback of the one before. An
        // ornament of quality 3 or more with doubling on asks kAskGood, then kAskDouble, and then
        // sends; a plain one without doubling is sent at once.
        if (std::ranges::none_of(ids, [this](int64_t id) { return rowOf(id)["qly"].toInt() >= kOrange; })) return askDouble();
        SysDialogNewBox::show({.msgId = kAskGood, .callback = askDouble});
    }

    DecorationController& ornaments_ = DecorationController::getInstance();
    int quality_ = 0, stage_ = 0;  // the highest that pass
    std::set<int64_t> selected_;
    const AskOnce ask_{*this};
    // Must stand before the two menus, which are built with this row.
    const std::unique_ptr<Node> choice_ = takeRow("ButtonCell");
    DropMenu qualities_{*this, layout(), {"Image_DiBan1", "Text_PinZhi", "Button_PinZhi", "Image_bg1", "ListView_PinZhi", ""}, *choice_,
        [this](int quality) { filter(quality_, quality); }};
    DropMenu stages_{*this, layout(), {"Image_DiBan2", "Text_JieShu", "Button_JieShu", "Image_bg2", "ListView_JieShu", ""}, *choice_,
        [this](int stage) { filter(stage_, stage); }};
    BaseBagBox* grid_;
};

WINDOW("bagnew.DecorationResolve", DecorationResolve)
