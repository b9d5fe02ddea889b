// What was gained: items pop up beside the role and fly to the bag, currencies are told in lines at the right edge, and so are
// items that come without a flight or are lost.
#include "controls/ItemIcon.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/pop/MainUI.h"
#include "core/role/Services.h"
#include "core/system/ResPathManager.h"
#include "engine/node/Action.h"

namespace {

constexpr int kMostItems = 12, kMostLines = 5;  // at once
constexpr int kItemsInRow = 4;
constexpr double kBetween = 0.15, kItemStay = 0.7, kFly = 0.45;
constexpr double kLineStay = 2, kFade = 0.3;

}  // namespace

// Shows gains in two ways that share nothing but the layout: itemShow builds icons in items_,
// itemGetMsgShow clones line_ into lines_. Neither keeps a list of its own; the children of the
// two panels are the count, and each child removes itself when its actions end.
class QuickTips final : public UIer, public GainDisplay {
public:
    QuickTips()
        : UIer("BaseSystem.HuoDeTiShi"), items_(getControl("Panel_Items")), lines_(getControl("Panel_Lines")), line_(takeRow("Panel_Line")) {
        provide();
    }

    void itemShow(const std::vector<Gain>& gains, int) override {
        // This switch stops only the flying icons; the lines don't ask for it.
        if (!GameConfig::GetItemAction) return;
        const Vec2 bag = placeOfBag();
        for (const Gain& gain : gains) {
            // Icons still on their way count too, and the number gives both column and delay: with
            // 5 present, the next goes to column 1 and waits 0.75 seconds.
            const int before = static_cast<int>(items_.children().size());
            // Gains beyond twelve icons are passed over, not queued. An unknown item takes no
            // place, as the count is read anew for each gain.
            if (before == kMostItems || !ItemConfig::getItemByBid(gain.bid)) continue;
            auto* icon = items_.make<ItemIcon>(gain.bid, ItemMarks{.Num = gain.quantity});
            icon->setPosition(icon->size().width * (0.5f + static_cast<float>(before % kItemsInRow)), items_.size().height / 2);
            icon->setScale(0);
            // The wait comes first, so icons made in one call appear one by one. The flight,
            // shrinking and fading run together, and the removal at the end frees the place.
            icon->run(Act::sequence(Act::delay(kBetween * before), Act::ease(Act::scaleTo(0.2, 0.9f), Ease::BackOut), Act::delay(kItemStay),
                Act::together(Act::ease(Act::moveTo(kFly, bag), Ease::In), Act::scaleTo(kFly, 0.3f), Act::fadeTo(kFly, 60)), Act::remove()));
        }
    }

    void itemGetMsgShow(const std::vector<Gain>& gains) override {
        for (const Gain& gain : gains) {
            // New lines go to the back, so the front is the oldest. It leaves before the new one
            // is added, which keeps the panel at five.
            if (lines_.children().size() == kMostLines) lines_.children().front()->removeFromParent();
            auto line = line_->clone();
            getControl<Image>(*line, "Image_Icon").setPicture(ResPathManager::getItemImageByBid(gain.bid));
            // The format writes the sign in both cases, so 50 reads +50 and a loss of 3 reads -3.
            // A key other than zero names a currency, otherwise bid names an item.
            setText(*line, "Text_Gain",
                fmt::format(
                    "{} {:+}", gain.key ? GameConfig::MoneyCodeMap(gain.key).name : ItemConfig::infoOf(gain.bid).name, gain.quantity));
            // Done before the new line is added, or it would be moved along with the older ones.
            for (const auto& older : lines_.children()) older->run(Act::moveBy(0.15, {0, line->size().height + 4}));
            line->setAnchor(0, 0);
            line->setPosition(40, 0);
            line->setOpacity(0);
            // The line starts 40 to the right and slides back to 0. It lives for 2.5 seconds: 0.2
            // to come in, 2 to stay, 0.3 to fade.
            line->run(Act::sequence(Act::together(Act::fadeIn(0.15), Act::ease(Act::moveBy(0.2, {-40, 0}), Ease::Out)),
                Act::delay(kLineStay), Act::fadeOut(kFade), Act::remove()));
            lines_.add(std::move(line));
        }
    }

private:
    // Where items fly to: the bag's icon, or the button that brings it.
    Vec2 placeOfBag() {
        const Node* button = GetMainUI() ? GetMainUI()->screen().find("BtnBeiBao") : nullptr;
        if (button && !button->isShown()) button = GetMainUI()->screen().find("ButtonChangeDown");
        // Icons are children of items_, so the middle of the button has to be given in that
        // panel's coordinates.
        if (button) return button->convert(Vec2{button->size().width / 2, button->size().height / 2}, items_);
        // With neither button found, the goal is 50 short of the layout's width and at height 50,
        // less the panel's own position.
        return {layout().size().width - items_.position().x - 50, 50 - items_.position().y};
    }

    // Both panels belong to the layout; line_ is owned here and serves as the pattern for clones.
    Node &items_, &lines_;
    std::unique_ptr<Node> line_;
};

WINDOW("main.QuickTips", QuickTips)
