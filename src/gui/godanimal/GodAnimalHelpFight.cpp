// Which god animals help in fight, what each wears and gives, and how many may help.
#include "controls/AttrLines.h"
#include "core/config/GameConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/config/GodAnimalConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/SkillConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/AskOnce.h"
#include "core/pop/MainUI.h"
#include "core/pop/Refresh.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/skill/SkillTip.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/items/RoleBagController.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "godanimal.pb.h"
#include "gui/godanimal/AnimalFigure.h"

namespace {

constexpr int kBuyPlace = 44501, kUnload = 44502;  // questions
constexpr int kHelps = 9114, kBurst = 9113;

}  // namespace

// bid_ is the selected animal, and nearly all that is drawn depends on it. select() changes it and
// redraws the window with the skills; updates from the controller go through show(), which leaves
// the skills alone. Requests go to the controller, and its events or the server's messages bring
// the new state back.
class GodAnimalHelpFight final : public UIer {
public:
    GodAnimalHelpFight() : UIer("ShenShouXiTong.ShenShouJieMian"), cell_(takeRow("Panel_cell")), skill_(takeRow("Button_jineng")) {
        for (int part = 1; part <= GodAnimalController::kParts; ++part) {
            setControlTouch(figure_.place(part), &GodAnimalHelpFight::openBag);
            // The plus button lies in the place and gets the same handler, so a tap on either
            // opens the bag.
            setControlTouch(getControl(figure_.place(part), "Button_Jia"), &GodAnimalHelpFight::openBag);
        }
        setControlTouch("Button_BeiBao", &GodAnimalHelpFight::openBag);
        // One button sends two requests, 13920 for an animal that helps and 13912 for one that
        // doesn't. Both messages are handled below and report to ask_; if one didn't, the answer
        // to its request would go unreported.
        setControlTouch(
            "Button_ZhuZhan", [this] { ask_([this] { animals_.isHelping(bid_) ? animals_.c13920(bid_) : animals_.c13912(bid_); }); });
        setControlTouch("Button_XieXia", [this] {
            // The bid is copied because the dialog may be confirmed later, when another animal
            // could be selected. The controller is fetched anew, so the callback needs nothing of
            // this window.
            const auto unload = [bid = bid_] { GodAnimalController::getInstance().c13917(bid); };
            // Only a helping animal needs the question first; for others the request goes out at
            // once.
            if (animals_.isHelping(bid_)) SysDialogNewBox::show({.msgId = kUnload, .callback = unload});
            else unload();
        });
        setControlTouch("Button_JiaHao", &GodAnimalHelpFight::askForPlace);

        const Refresh refresh(*this, [this] { show(); });
        on(EVENT_GODANIMAL_EQUIP_UPDATE, refresh);
        on(EVENT_GODANIMAL_ADD_HELP_NUM, refresh);
        on(EVENT_GODANIMAL_STRENGTHEN_UPDATE, refresh);
        // This event also carries the red points of other features, hence the check of the id.
        on(EVENT_MAINUI_RED_TIPS, [refresh](const MainUIRedTips& tips) {
            if (tips.id == GodAnimalController::kRed) refresh();
        });
        on([refresh](const msg::s13926&) { refresh(); });
        on([this](const msg::s13912& d) {
            ask_.answered();
            // The answer is reported whatever the code, but only code 1 plays the effect.
            if (d.code() == 1) celebrate();
        });
        on([this](const msg::s13920&) { ask_.answered(); });
        const size_t first = firstAnimal();
        // at() throws on an empty list, so the config must hold at least one animal. The first
        // select() also does the first drawing.
        select(list_.at(first)["bid"].toInt());
        constexpr size_t kSeen = 4;
        // The first four rows need no scrolling. With 10 animals and index 6 the list jumps to 70
        // percent; the one added to the index makes the last animal give 100.
        if (first >= kSeen)
            getControl<ListView>("ListView_LieBiao").jumpToPercent(100 * static_cast<float>(first + 1) / static_cast<float>(list_.size()));
    }

private:
    // One that could help now, then one that is ready, then one that helps; of these the last.
    size_t firstAnimal() const {
        // Stays 0 if no animal gets a rank, so the first row is selected then.
        size_t best = 0;
        int rank = 0;
        for (size_t at = 0; at < list_.size(); ++at) {
            const int bid = list_[at]["bid"].toInt();
            // The higher number wins. Helping is tested before being awake, so an animal that
            // already helps gets 1 and can't be taken for one that is ready.
            const int its = animals_.animalCanHelps.contains(bid) ? 3
                : animals_.isHelping(bid)                         ? 1
                : animals_.isAwake(bid) && animals_.canMoreHelp() ? 2
                                                                  : 0;
            // With >= a later animal of equal rank replaces the earlier one. Ranks 2, 0, 3, 1 give
            // index 2; ranks 1, 1, 0 give index 1.
            if (its && its >= rank) best = at, rank = its;
        }
        return best;
    }

    void select(int bid) {
        // Set before show(), whose cells compare their own bid with it to mark the selected row.
        bid_ = bid;
        show();
        // The skills come from the config of the animal and not from its state, so it is enough to
        // fill them on selection.
        getControl<ListView>("Panel_JiNeng")
            .fill(*skill_, GodAnimalConfig::getAnimalData(bid)["skill_id"].items(), [this](Node& cell, const Value& id) {
                const SkillRow* skill = SkillConfig::getSkillByBid(id.toInt());
                if (!skill) Logger::error(fmt::format("找不到技能配置：{}", id.toInt()));
                // Set in both cases, so a cell that was hidden for a missing skill comes back when
                // it is filled with a known one. An unknown id is logged and its cell hidden, and
                // the rest of the list goes on.
                cell.setVisible(skill);
                if (!skill) return;
                setText(cell, "TextDengJi", fmt::format("Lv.{}", skill->lev));
                getControl<Image>(cell, "Image_jineng").setPicture(ResPathManager::getSkillIcon(skill->resId, true));
                setControlTouch(cell, [bid = skill->bid] { SkillTip{.skillBid = bid, .showLev = true}.show(); });
            });
    }

    void show() {
        const bool isHelping = animals_.isHelping(bid_), isAwake = animals_.isAwake(bid_);
        // The whole list is filled again because one change can alter several rows: with a new
        // selection one row loses its mark and another gets it.
        getControl<ListView>("ListView_LieBiao").fill(*cell_, list_, [this](Node& cell, const Value& animal) { showCell(cell, animal); });
        figure_.show(bid_);
        showAttributes();
        setText("Text_ShuLiang", fmt::format("{}/{}", animals_.helpFightBids.size(), animals_.maxHelpFightNum));
        setText("BitmapFontLabel_1", std::to_string(animals_.animalPower));

        auto& help = getControl<Button>("Button_ZhuZhan");
        setText("Text_ZhuZhan", Language::get("animal", isHelping ? 1 : 2));
        help.setEnabled(isHelping || isAwake);
        GM::updateRedPoint(&help, isAwake && !isHelping && animals_.canMoreHelp());
        // Red for a sleeping animal that is listed in animalCanHelps, or for one with better
        // equipment waiting. Once it is awake, the first reason no longer counts here, and the red
        // point of the help button takes over.
        GM::updateRedPoint(&getControl("Button_BeiBao"),
            (!isAwake && animals_.animalCanHelps.contains(bid_)) || animals_.animalBetterEquips.contains(bid_));
        // With nothing worn there is nothing to take off, so the button disappears.
        getControl("Button_XieXia").setVisible(animals_.wornCount(bid_) > 0);
    }

    // Sets each property for both states, awake or not, so the result doesn't depend on what the
    // cell showed before.
    void showCell(Node& cell, const Value& animal) {
        const int bid = animal["bid"].toInt();
        const bool isAwake = animals_.isAwake(bid);
        auto &name = getControl<Label>(cell, "Text_MingZi"), &score = getControl<Label>(cell, "Text_PinFen");
        name.setText(animal["name"].text());
        name.setTextColor(isAwake ? GameConfig::PURPLE : GameConfig::GREY);
        score.setText(fill(Language::get("animal", 13), animals_.getAnimalScore(bid)));
        score.setTextColor(isAwake ? GameConfig::GREEN : GameConfig::GREY);
        auto& picture = getControl<Image>(cell, "Image_ShenShou");
        picture.setPicture(fmt::format("icon/shenshou/{}.png", animal["icon_res"].text()));
        picture.setGrey(!isAwake);
        getControl(cell, "Image_ZhuZhanZhong").setVisible(animals_.isHelping(bid));
        getControl(cell, "Image_XuanZhong").setVisible(bid == bid_);
        GM::updateRedPoint(&cell, animals_.animalCanHelps.contains(bid) || animals_.animalBetterEquips.contains(bid));
        setControlTouch(getControl(cell, "Button_cell"), [this, bid] {
            // A tap on the selected animal changes nothing, which spares filling both lists again.
            if (bid != bid_) select(bid);
        });
    }

    void showAttributes() {
        const std::map<int, double> more = animals_.getAnimalEquipAddAttr(bid_);
        std::vector<AttrLines::Line> lines = AttrLines::of(GodAnimalConfig::getAnimalData(bid_)["attr"]);
        // Index into lines, moved in step with the attributes. This needs AttrLines::of to give
        // one line per attribute in the same order, so ++at must also run for attributes without
        // an addition. If only the second one has an entry in `more`, lines[1] alone gets a "+"
        // value. Codes that only the equipment has are not shown.
        size_t at = 0;
        for (const Value& attr : GodAnimalConfig::getAnimalData(bid_)["attr"].items()) {
            const int code = AttrLines::codeOf(attr);
            if (const auto added = more.find(code); added != more.end())
                lines[at].next = "+" + GameDataConfig::formatAttrNum(GameDataConfig::getGameInfo("role_attr", code), added->second);
            ++at;
        }
        Node& list = getControl("ListViewShuXing");
        AttrLines::show(list, lines);
        // An animal that doesn't help has its attributes at about half opacity.
        list.setOpacity(animals_.isHelping(bid_) ? 255 : 127);
    }

    // The bag gets the bid as it is now and keeps it, whatever is selected here later.
    void openBag() { UIManager::addPanel(*this, create("godanimal.GodAnimalBag", Args(bid_))); }

    void askForPlace() {
        const GodAnimalConfig::Cost cost = GodAnimalConfig::getAddHelpNumCost();
        auto* dialog = SysDialogNewBox::show({.msgId = kBuyPlace,
            .params = {fmt::format("{}×{}", ItemConfig::infoOf(cost.item_id).name, cost.item_num)},
            .callback = [] { GodAnimalController::getInstance().c13915(); }});
        // show() can give no dialog; there is nothing to put the icon into then.
        if (!dialog) return;
        // The icon carries the owned and the needed number of the item, so the dialog tells
        // whether the price can be paid. The callback sends the request without checking this
        // here.
        auto icon = std::make_unique<ItemIcon>(
            cost.item_id, ItemMarks{.Limit = {{RoleBagController::getInstance().getBagItemNumByBid(cost.item_id), cost.item_num}}});
        icon->setItemTipEx(0);
        dialog->addItemIcon(std::move(icon));
    }

    void celebrate() {
        Node& over = getControl("Node_TeXiao");
        // The second effect starts when the first is complete. Both are children of `over`, so the
        // reference that the callback holds is to the first one's own parent.
        over.make<FrameAnimator>(kHelps)->play(
            {.removeSelf = true, .onComplete = [&over] { over.make<FrameAnimator>(kBurst)->play({.removeSelf = true}); }});
    }

    static std::vector<Value> allAnimals() {
        std::vector<Value> all;
        // The key is dropped because each row has its own bid. The order of the entries becomes
        // the order of the list, on which firstAnimal() relies for "the last".
        for (const auto& [key, animal] : GodAnimalConfig::getAnimalList().entries()) all.push_back(animal);
        return all;
    }

    GodAnimalController& animals_ = GodAnimalController::getInstance();
    // Read once and const, so an index from firstAnimal() stays right for the rows on show.
    const std::vector<Value> list_ = allAnimals();
    const std::unique_ptr<Node> cell_, skill_;
    AnimalFigure figure_{*this, "Button_Jia", false};
    const AskOnce ask_{*this};
    int bid_ = 0;
};

WINDOW("godanimal.GodAnimalHelpFight", GodAnimalHelpFight)
