// The equipment that one god animal could wear.
#include "controls/CellList.h"
#include "controls/DropMenu.h"
#include "core/config/GameConfig.h"
#include "core/config/GodAnimalConfig.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "engine/base/Format.h"
#include "godanimal.pb.h"
#include "gui/godanimal/AnimalFigure.h"

namespace {

constexpr size_t kCells = 24, kMostCells = 200, kMoreLines = 4;
constexpr int kBosses = 316, kRidge = 5, kWearable = 1;

}  // namespace

// The animal's bid is fixed for the life of the window. showAnimal() redraws the figure and the
// help button, showItems() the list; the events choose which of the two must run.
class GodAnimalBag final : public UIer {
public:
    explicit GodAnimalBag(const Args& args) : UIer("ShenShouXiTong.ZhuangBeiJieMian"), bid_(args.get<int>()) {
        addAlertBackground();
        for (int part = 1; part <= GodAnimalController::kParts; ++part) {
            auto& label = getControl<Label>(figure_.place(part), "TextDesc");
            label.setText(partRow(part).at(1).text());
            label.setTextColor(GameConfig::ColorMap::item(partRow(part).at(0).toInt()));
            // A tap on a place lists the bag for that part. The menus and the events call
            // showItems() without a part, which brings the filters back.
            setControlTouch(figure_.place(part), [this, part] { showItems(part); });
        }
        std::vector<DropMenu::Choice> qualities{{0, Language::get("animal", 3)}}, stars{{0, Language::get("animal", 5)}};
        for (const int quality : {2, 3, 4})
            qualities.push_back({quality, fill(Language::get("animal", 4), GameConfig::ColorMap::name(quality))});
        for (const int star : {1, 2, 3}) stars.push_back({star, fill(Language::get("animal", 6), star)});
        qualities_.show(std::move(qualities));
        stars_.show(std::move(stars));
        setControlTouch("Button_HuoQu", [] { UIManager::loadUILayer(kBosses, Tag{kRidge}); });
        setControlTouch("Button_ZhuZhan", [this] {
            ask_([this] {
                // Withdrawing the animal leaves the window open, so the s13920 handler below must
                // report the answer to ask_. Sending it to help closes the window.
                if (animals_.isHelping(bid_)) return animals_.c13920(bid_);
                animals_.c13912(bid_);
                close();
            });
        });
        on([this](const msg::s13920&) { ask_.answered(); });
        on(EVENT_GODANIMAL_EQUIP_UPDATE, [this] { showAnimal(), showItems(); });
        // A change in the bag alone doesn't touch the figure, so only the list is filled again.
        on(EVENT_GODANIMAL_BAG_UPDATE, [this] { showItems(); });
        on([this](const msg::s13913&) { showAnimal(), showItems(); });
        showAnimal();
        showItems();
    }

private:
    // Parts count from 1, the config list from 0. Part 0 would wrap round to a huge index, so it
    // must not get here.
    const Value& partRow(int part) const { return GodAnimalConfig::getAnimalData(bid_)["parts"].at(static_cast<size_t>(part) - 1); }
    bool canWear(const BagItem& item) const {
        const Value& row = GodAnimalConfig::getAnimalEquipData(item.bid);
        // The first value of a part's row is the lowest quality that it takes: with 3 there, a
        // piece of quality 4 fits and one of 2 doesn't. is_part is tested first, so the part of
        // other items is never looked up.
        return item.is_part == kWearable && row["qua"].toInt() >= partRow(row["part"].toInt()).at(0).toInt();
    }

    void showAnimal() {
        const bool isHelping = animals_.isHelping(bid_), isAwake = animals_.isAwake(bid_);
        figure_.show(bid_);
        auto& help = getControl<Button>("Button_ZhuZhan");
        setText("Text_ZhuZhan", Language::get("animal", isHelping ? 1 : 2));
        // A helping animal can be withdrawn and an awake one sent, so the button is dead only if
        // neither holds. The red point needs a free helping place too.
        help.setEnabled(isHelping || isAwake);
        GM::updateRedPoint(&help, isAwake && !isHelping && animals_.canMoreHelp());
    }

    // With a part: all that the bag has, those for the part first and marked.
    void showItems(int part = 0) {
        // A given part overrides the two filters with 0 for this call only; quality_ and star_
        // keep their values for the next plain call.
        std::vector<BagItem> items = animals_.getBagEquips(bid_, part ? 0 : quality_, part ? 0 : star_, part);
        // Without a part this is false for each item, so nothing gets marked.
        const auto fits = [this, part](const BagItem& item) {
            return part && GodAnimalConfig::getAnimalEquipPartByBid(item.bid) == part && canWear(item);
        };
        // The message doesn't end the method: the list is filled even if nothing in it fits.
        if (part && std::ranges::none_of(items, fits)) Message::showMsg(Language::get("animal", 12));
        // Short lists are padded with default items and long ones cut: 10 items give 24 cells, 14
        // of them empty, and 230 items give 200. The fill below takes an id of 0 as an empty cell.
        items.resize(std::clamp(items.size(), kCells, kMostCells));
        cells_.fill(std::move(items), [this, fits](Node& cell, const BagItem& item) {
            ItemIcon* icon = AnimalFigure::showPiece(cell, item.id ? &item : nullptr);
            if (!icon) return;
            const bool isEquip = item.is_part == kWearable;
            // The value is 1 only for equipment that this animal may wear and whose score
            // comparison is above 0. Materials and pieces of too low quality get 0.
            icon->setBadEquip(isEquip && canWear(item) && animals_.isHeightScore(bid_, item) > 0 ? 1 : 0);
            icon->setHL(fits(item));
            if (isEquip) icon->setItemTipEx(AnimalFigure::kUi, item, {.compare = true}, {.animalBid = bid_, .isGodAnimalBag = true});
            else icon->setItemTipEx(AnimalFigure::kUi, item);
        });
    }

    GodAnimalController& animals_ = GodAnimalController::getInstance();
    const int bid_;
    const AskOnce ask_{*this};
    int quality_ = 0, star_ = 0;  // 0: all
    AnimalFigure figure_{*this, "TextDesc", true};
    // Must stay above the two menus: members are built in the order of their declaration, and both
    // menus are given *choice_.
    const std::unique_ptr<Node> choice_ = takeRow("ButtonCall");
    DropMenu qualities_{*this, layout(), {"Image_DiBan1", "Text_PinZhi", "Button_PinZhi", "Image_PinZhi", "ListView_PinZhi", ""}, *choice_,
        [this](int quality) { quality_ = quality, showItems(); }};
    DropMenu stars_{*this, layout(), {"Image_DiBan2", "Text_XingJi", "Button_XingJi", "Image_XingJi", "ListView_XingJi", ""}, *choice_,
        [this](int star) { star_ = star, showItems(); }};
    CellList cells_{getControl<ListView>("ListView_BeiBao"), takeRow("Panel_BeiBao"), kMoreLines};
};

WINDOW("godanimal.GodAnimalBag", GodAnimalBag)
