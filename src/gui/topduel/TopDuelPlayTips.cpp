// The rules of the peak duel, and its dans, a page for each tier.
#include <map>

#include "controls/Tabber.h"
#include "core/pop/UIer.h"
#include "core/system/Language.h"
#include "ctrl/contests/TopDuelController.h"
#include "ctrl/world/SceneController.h"
#include "engine/ui/RichText.h"

// Builds a menu whose first button opens the rules and whose others open one tier of dans each.
// The constructor groups the dans of the contest's config by tier and adds the buttons in that
// order, so the index that the Tabber passes to onClickUp() is the tier itself.
class TopDuelPlayTips final : public UIer {
public:
    TopDuelPlayTips() : UIer("DianFengDuiJue.WanFaShuoMing") {
        addAlertBackground();
        // Opened in a normal scene, the tips stay through scene changes.
        if (!SceneController::getInstance().isInNormalScene()) on(EVENT_SCENE_MODE_CHANGE, &TopDuelPlayTips::close);  // the fight is over
        auto& list = getControl<ListView>(rules_, "ListView");
        auto text = std::make_unique<RichText>();
        text->setWidth(list.size().width);
        text->setLineSpace(8);
        text->setText(TopDuelController::kContest.rows("confData")["tips_kuafu"].text());
        list.push(std::move(text));

        constexpr int kRules = 20, kFirstTier = 17;  // texts
        for (const Value& dan : TopDuelController::kContest.rows("danData").items()) tiers_[dan["group"].toInt()].push_back(dan);
        addButton(Language::get("arena", kRules));
        // Tiers must be numbered from 1 without a gap: groups 1, 2 and 4 would give buttons for 1
        // and 2 only. Tier 3 takes text 19.
        for (int tier = 1; tiers_.contains(tier); ++tier) addButton(Language::get("topduel", kFirstTier + tier - 1));
        menu_.focusOn(0);
    }

private:
    void addButton(const std::string& caption) {
        Node* button = getControl<ListView>("ListView_4").push(button_->clone());
        setText(*button, "Text", caption);
        menu_.addBtn(*button);
    }
    // Relies on the rules having been added first, at index 0; a button put before them would
    // shift the tiers.
    void onClickUp(int tier) {  // 0: the rules
        rules_.setVisible(!tier);
        getControl("Panel_duanwei").setVisible(tier);
        if (tier)
            getControl<ListView>("ListView_10").fill(*dan_, tiers_[tier], [this](Node& row, const Value& dan) {
                setText(row, "Text_paiming_0", dan["danName"].text());
                setText(row, "Text_juese_0", dan["scoreMin"].toText());
            });
    }

    Node& rules_ = getControl("Panel_wanfashuoming");
    const std::unique_ptr<Node> button_ = takeRow<Button>("Button_caidan"), dan_ = takeRow("Image_Item");
    std::map<int, std::vector<Value>> tiers_;
    Tabber menu_{this, &TopDuelPlayTips::onClickUp};
};

WINDOW("topduel.TopDuelPlayTips", TopDuelPlayTips)
