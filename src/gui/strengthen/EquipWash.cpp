// Washing: it gives a worn piece up to four more attributes, and rolls them anew each time. Locked ones stay. What it takes besides the
// stones decides how good the new ones are at least.
#include "controls/ItemPrice.h"
#include "controls/Price.h"
#include "core/config/EquipConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/config/ItemConfig.h"
#include "core/item/ItemTips.h"
#include "core/message/Message.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/items/ShopController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"
#include "equip.pb.h"
#include "gui/strengthen/ForgePage.h"

namespace {

// Three locks at most leave at least one of the four lines to be rolled.
constexpr int kGold = 2, kLines = 4, kMostLocks = 3;
constexpr int kPurple = 2, kOrange = 3;  // qualities
constexpr int kAskLine = 30501, kAskGood = 30502, kAskOther = 30503;  // dialogs
constexpr int kStones = 3004;  // the goods
constexpr Color kGrey{172, 172, 172}, kGreen{90, 226, 166}, kRed{255, 84, 84}, kWhite{240, 250, 255};

EquipController& forge() { return EquipController::getInstance(); }
int qualityOf(const ItemAttr& attr) { return EquipConfig::getEquipWashAttrQuality(attr.attr_code, attr.attr_value); }

// What goes into the second place, for better attributes.
struct Boost {
    // One of EquipController's washing types. setType() takes it over when the player picks this
    // boost.
    int type;
    Reward cost;
};
using ChooseBoost = std::function<void(const Boost& boost)>;

std::string textOf(const Reward& cost) {
    const ItemInfoVo& info = ItemConfig::infoOf(cost.bid);
    const std::string color = GameConfig::ColorMap::itemEx(info.quality);
    return fill(Language::get("equip", 17), cost.num, color, info.name, color, GameConfig::ColorMap::name(info.quality));
}

}  // namespace

// A dialog with one row for each Boost it is given. It changes nothing itself: a touch hands the
// picked Boost to the callback from the second argument.
class SelectWashGem final : public UIer {
public:
    explicit SelectWashGem(const Args& args) : UIer("QiangHuaXiTong.XuanZeXiLian") {
        setDialog();
        const auto row = takeRow("ButtonCaiLiao");
        getControl<ListView>("ListViewCaiLiao")
            .fill(*row, args.get<std::vector<Boost>>(), [this, choose = args.get<ChooseBoost>(1)](Node& line, const Boost& boost) {
                ItemPrice::in(getControl(line, "Slot"), boost.cost, ForgePage::kUi);
                getControl<RichText>(line, "Text").setText(textOf(boost.cost));
                // choose and boost are captured as copies, because the touch comes after the
                // constructor's arguments are gone.
                setControlTouch(line, [this, choose, boost] {
                    close();
                    choose(boost);
                });
            });
    }
};

// Washes the piece in the chosen place. ForgePage keeps the list of places and asks this class
// which belong there, in what order, and how each looks; show() then draws the chosen one. What
// the player sets lives in two spots: type_, the extra that goes with the stones, and the
// controller's tempLockList, the locked lines of each place. Changing either calls refresh(),
// since the costs depend on both. wash() and openLine() send requests, some after a question.
class EquipWash final : public ForgePage {
public:
    EquipWash() : ForgePage("QiangHuaXiTong.XiLian", {.piece = "ImageZhuangBeiYou", .materials = {"ImageXiaoHao", "ImageZhuFu"}}) {
        forge().cancelFirstOpenWashUI();
        for (int line = 1; line <= kLines; ++line) {
            getControl<CheckBox>(lineAt(line), "CheckBoxSuo").onChange([this, line](bool isOn) { lock(line, isOn); });
            setControlTouch(getControl(lineAt(line), "ButtonKaiQi"), &EquipWash::openLine);
        }
        getControl<CheckBox>("CheckBoxYuanBao").onChange([this](bool isOn) {
            // Clearing the box goes back to Plain. Gold and a boost share type_, so they can't be
            // used together.
            setType(isOn ? EquipController::WithGold : EquipController::Plain);
        });
        setControlTouch("ButtonAdd", &EquipWash::chooseBoost);
        setControlTouch("ButtonClear", [this] { setType(EquipController::Plain); });
        setControlTouch("ButtonXiLian", &EquipWash::wash);
        on([this](const msg::s11307& d) {
            // The wait ends even if the place could not be opened; opened() runs just on success.
            answered();
            if (d.code()) opened(d.pos());
        });
        on([this](const msg::s11309&) { ask.answered(); });
    }

private:
    // --- The places
    enum State { TooLow, Locked, Empty, Ready };
    static State stateOf(const Place& at) {
        // The level comes first, so a place below its level is TooLow whether or not it is in
        // washUnLockPos.
        if (RoleController::getInstance().roleBaseVo.lev < EquipConfig::getEquipPosWashOpenLev(at.pos).toInt()) return TooLow;
        return !forge().washUnLockPos.contains(at.pos) ? Locked : at.piece ? Ready : Empty;
    }

    bool lists(const Place& at) const override { return std::ranges::count(order_, at.pos, &EquipConfig::WashPos::pos) > 0; }
    void order(std::vector<Place>& places) const override {
        std::ranges::sort(
            places, {}, [this](const Place& at) { return std::ranges::find(order_, at.pos, &EquipConfig::WashPos::pos) - order_.begin(); });
    }
    Place first(const std::vector<Place>& places) const override {
        // The weapon's place must be among the places, as the result of the search is used
        // untested. An empty Place stands for no first choice while the weapon's place is still
        // closed.
        const Place weapon = *std::ranges::find(places, GameConfig::EquipPos::Weapon, &Place::pos);
        return stateOf(weapon) >= Empty ? weapon : Place();
    }
    bool choosable(const Place& at) override {
        // Touching a locked place asks the server to open it, and the touch itself chooses
        // nothing. The choice follows with the s11307 answer, through opened().
        if (stateOf(at) == Locked) asked(), forge().c11307(at.pos);
        return stateOf(at) >= Empty;
    }
    bool isDue(const Place& at) const override {
        // Of the places not ready, a locked one is due because the player can open it now; one
        // that is too low or empty is not.
        if (stateOf(at) != Ready) return stateOf(at) == Locked;
        const auto& attrs = at.piece->wash_attrs;
        // all_of is true for an empty list, so a piece never washed needs the separate test to
        // count as not good.
        const bool isGood = !attrs.empty() && std::ranges::all_of(attrs, [](const ItemAttr& attr) { return qualityOf(attr) >= kPurple; });
        // Without a free wash, the stones must cover the price with three locks, so the point does
        // not depend on the locks set at the moment.
        return !isGood &&
            (forge().washFreeLeftTime > 0 || Price(Reward::of(EquipConfig::getEquipWashCost(kMostLocks)["baseItem"])).isHeld());
    }

    void showRow(Node& row, const Place& at) override {
        const auto text = [](int number) { return Language::get("equip", number); };
        const std::string place = fill(text(8), GameConfig::EquipPosName(at.pos));
        switch (stateOf(at)) {
            case TooLow:
                return showWaiting(
                    row, place, fill(text(9), RoleController::getTextLev(EquipConfig::getEquipPosWashOpenLev(at.pos).toInt())), kGrey);
            case Locked: return showWaiting(row, place, text(10), kGreen);
            case Empty: return showWaiting(row, place, text(11), kRed);
            case Ready: return showPiece(row, at, fill(text(12), openLines(*at.piece)));
        }
    }

    // --- The piece
    static int openLines(const BagItem& piece) { return std::max(1, piece.wash_hole); }
    Node& lineAt(int line) { return getControl(fmt::format("PanelXiLian{}", line)); }
    // The locks belong to the place, so another piece there may have fewer lines.
    static std::set<int> lockedOf(const BagItem& piece) {
        // This is a copy, so the stored set stays as it is until lock() writes the reduced one
        // back. With locks on 2 and 4 and a piece of three attributes, just 2 counts.
        std::set<int> locked = forge().tempLockList[piece.pos];
        std::erase_if(locked, [&piece](int line) { return line > static_cast<int>(piece.wash_attrs.size()); });
        return locked;
    }
    // The number of locks picks the price row, so each lock set or cleared can change the stones,
    // the boosts and the gold.
    static const Value& costOf(const BagItem& piece) { return EquipConfig::getEquipWashCost(static_cast<int>(lockedOf(piece).size())); }
    static std::vector<Boost> boostsOf(const BagItem& piece) {
        // The order must match the types, because showCosts() uses type_ - WithOrange as the
        // index: 0 for orange, 1 for red.
        return {{EquipController::WithOrange, Reward::of(costOf(piece)["orangeItem"])},
            {EquipController::WithRed, Reward::of(costOf(piece)["redItem"])}};
    }

    void show(const Place& at) override {
        const BagItem none, &piece = at.piece ? *at.piece : none;
        // A different piece starts again with Plain and shows no change, since its score has
        // nothing to do with the last one's. The same piece with a new score, 120 after 100, shows
        // a rise of 20. score_ is replaced after this comparison.
        if (std::exchange(shown_, piece.id) != piece.id) {
            type_ = EquipController::Plain;
            getControl("TextBianHua").setVisible(false);
        } else if (piece.wash_score != score_) showChange(piece.wash_score - score_);
        score_ = piece.wash_score;

        setText("TextPingFen", fill(Language::get("equip", 13), piece.wash_score));
        for (const char* control : {"TextPingFen", "Panel_Effect", "ColumnXiLian"}) getControl(control).setVisible(at.piece);
        getControl("TextMeiYou").setVisible(!at.piece);
        getControl<Button>("ButtonXiLian").setEnabled(at.piece);
        for (int line = 1; line <= kLines; ++line) showLine(line, piece);

        const int free = forge().washFreeLeftTime;
        setText("TextCiShu", std::to_string(free));
        getControl<Label>("TextCiShu").setTextColor(free > 0 ? kWhite : kRed);
        setText("TextZongShu", fmt::format("/{}", GetConfig("forgeValue")["daily_wash_free"].toInt()));
        showCosts(at.piece);
    }

    void showCosts(const BagItem* piece) {
        // The test for a piece must come first, as boostsOf() needs one. Plain and WithGold lie
        // below WithOrange and leave the second place empty.
        const bool isBoosted = piece && type_ >= EquipController::WithOrange;
        const Reward boost = isBoosted ? boostsOf(*piece)[static_cast<size_t>(type_ - EquipController::WithOrange)].cost : Reward();
        ItemPrice::in(getControl("ImageXiaoHao"), piece ? Reward::of(costOf(*piece)["baseItem"]) : Reward(), kUi);
        ItemPrice::in(getControl("ImageZhuFu"), boost, kUi);
        getControl(getControl("ImageZhuFu"), "ImageSuo").setVisible(!piece);
        getControl("ButtonAdd").setVisible(piece && !isBoosted);
        for (const char* control : {"ButtonClear", "TextZhuFu"}) getControl(control).setVisible(isBoosted);
        if (isBoosted) getControl<RichText>("TextZhuFu").setText(textOf(boost));
        getControl("RowYuanBao").setVisible(piece && !isBoosted);
        // The box is set from type_, so it also clears when another piece or a boost has changed
        // the type.
        getControl<CheckBox>("CheckBoxYuanBao").setChecked(type_ == EquipController::WithGold);
        if (piece) getControl<RichText>("TextYuanBao").setText(fill(Language::get("equip", 16), costOf(*piece)["purpleGold"].toInt()));
    }

    void showLine(int line, const BagItem& piece) {
        Node& row = lineAt(line);
        // Three cases come from this: a line not yet open, an open one without an attribute, and a
        // washed one. The row is first set up for the first two, and the last part overwrites it
        // for the third.
        const bool isOpen = line <= openLines(piece), isWashed = isOpen && line <= static_cast<int>(piece.wash_attrs.size());
        const std::set<int> locked = lockedOf(piece);
        auto& text = getControl<Label>(row, "TextShuXing");
        text.setText(isOpen ? "可洗炼" : fill(Language::get("equip", 14), line));
        text.setTextColor(isOpen ? kWhite : kGrey);
        getControl(row, "TextFanWei").setVisible(isWashed);
        // A locked line keeps its box so that it can be unlocked. The others lose theirs once one
        // open line is left to roll: with a wash_hole of 3, two locks hide the box of the third
        // line, and with 1 there is none.
        getControl(row, "RowSuo").setVisible(isWashed && (locked.contains(line) || static_cast<int>(locked.size()) < piece.wash_hole - 1));
        getControl<CheckBox>(row, "CheckBoxSuo").setChecked(locked.contains(line));
        getControl(row, "RowKaiQi").setVisible(!isOpen);
        showPrice(getControl(row, "JiaGe"), kGold, GetConfig("forgeValue")["wash_hole_gold"].toInt64());
        if (!isWashed) return;

        const ItemAttr& attr = piece.wash_attrs[static_cast<size_t>(line) - 1];
        const Value& info = GameDataConfig::getGameInfo("role_attr", attr.attr_code);
        const auto number = [&info](int64_t value) { return GameDataConfig::formatAttrNum(info, static_cast<double>(value)); };
        const int base = EquipConfig::getEquipWashAttrBaseVal(attr.attr_code);
        text.setText(fmt::format("{}+{}", info["elemDesc"].text(), number(attr.attr_value)));
        text.setTextColor(GameConfig::ColorMap::item(qualityOf(attr)));
        // The range runs from the base to ten times it, so a base of 12 shows as [12-120], in the
        // attribute's own format.
        setText(row, "TextFanWei", fmt::format("[{}-{}]", number(base), number(int64_t{10} * base)));
    }

    // The score rises or falls for a moment.
    void showChange(int64_t change) {
        auto& label = getControl<Label>("TextBianHua");
        // An earlier run must stop first, or its hide() would take away the new text.
        label.stopActions();
        label.setText(fmt::format("{}{}", change > 0 ? "↑" : "↓", std::abs(change)));
        label.setTextColor(change > 0 ? kGreen : kRed);
        // The label is put back to its starting height, as the last run left it 20 higher or
        // lower.
        label.bind({.top = 66});
        label.setVisible(true);
        label.run(Act::sequence(Act::moveBy(0.5, {0, change > 0 ? 20.f : -20.f}), Act::hide()));
    }

    // --- What the player does
    void lock(int line, bool isOn) {
        const BagItem* piece = chosen().piece;
        if (!piece) return;
        std::set<int> locked = lockedOf(*piece);
        if (isOn) locked.insert(line);
        else locked.erase(line);
        // The set was already cut to the lines this piece has, so locks left from a piece with
        // more lines are dropped here.
        forge().tempLockList[piece->pos] = locked;
        refresh();
    }

    void setType(int type) {
        type_ = type;
        refresh();
    }

    void chooseBoost() {
        // With gold chosen the player gets a message instead of the dialog, and must clear the box
        // first.
        if (type_ == EquipController::WithGold) return Message::showMsg(Language::get("equip", 15));
        if (const BagItem* piece = chosen().piece)
            UIManager::addPanel(*this,
                create("strengthen.SelectWashGem", Args(boostsOf(*piece), ChooseBoost([this](const Boost& boost) { setType(boost.type); }))));
    }

    // A piece in the bag has been washed already, and this one has not: is it the right one?
    static bool isOtherWashed(const BagItem& piece) {
        return piece.wash_attrs.empty() &&
            std::ranges::any_of(RoleBagController::getInstance().getBagByType(ItemConfig::infoOf(piece.bid).type),
                [](const BagItem* held) { return !held->wash_attrs.empty(); });
    }

    void wash() {
        const BagItem* piece = chosen().piece;
        if (!piece) return;
        // The stones are checked just when no free wash is left. If they are short, the shop's
        // offer comes first, and the item's tip follows where there is no offer.
        if (const Reward stones = Reward::of(costOf(*piece)["baseItem"]); forge().washFreeLeftTime <= 0 && !Price(stones).isHeld()) {
            if (!ShopController::getInstance().offerWeekItem(kStones)) ItemTips{.bid = stones.bid, .uiId = kUi}.show();
            return;
        }
        const std::set<int> locked = lockedOf(*piece);
        bool isGood = false;  // something that is worth a question would go
        for (int line = 1; const ItemAttr& attr : piece->wash_attrs)
            isGood = isGood || (!locked.contains(line++) && qualityOf(attr) >= kOrange);
        // The id, type and locks are copied because the dialog may be answered later, when the
        // page shows another piece. What is sent is what the player was asked about.
        const auto send = [ask = ask, id = piece->id, type = type_, locked] { ask([&] { forge().c11309(id, type, locked); }); };
        // At most one question is asked, and the one about the other piece goes before the one
        // about good attributes.
        if (isOtherWashed(*piece)) SysDialogNewBox::show({.msgId = kAskOther, .callback = send});
        else if (isGood) SysDialogNewBox::show({.msgId = kAskGood, .callback = send});
        else send();
    }

    void openLine() {
        const BagItem* piece = chosen().piece;
        if (!piece) return;
        // The id is taken now, so the answer to the dialog still concerns the piece that was
        // chosen when it opened.
        const auto send = [id = piece->id] { forge().c11308(id); };
        if (isOtherWashed(*piece)) SysDialogNewBox::show({.msgId = kAskOther, .callback = send});
        else
            SysDialogNewBox::show(
                {.msgId = kAskLine, .params = {std::to_string(GetConfig("forgeValue")["wash_hole_gold"].toInt())}, .callback = send});
    }

    const std::vector<EquipConfig::WashPos> order_ = EquipConfig::getEquipWashPosList();  // as it was when the page opened
    int type_ = EquipController::Plain;
    // score_ has a meaning just for the piece in shown_, so show() must replace both together.
    int64_t shown_ = 0, score_ = 0;  // the piece, and its score
};

WINDOW("strengthen.SelectWashGem", SelectWashGem)
WINDOW("strengthen.EquipWash", EquipWash)
