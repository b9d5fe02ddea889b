// The console for testers: ready-made commands, a free line, and quick operations. It exists in GM mode only.
#include <map>

#include "controls/Tabber.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/figure/Npc.h"
#include "core/pop/GuideManager.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/pop/WindowServices.h"
#include "core/scene/EntityManager.h"
#include "core/system/GetConfig.h"
#include "core/system/autoconfig.h"
#include "ctrl/world/SkillController.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/node/Stage.h"
#include "gui/gm/GmCommands.h"
#include "guide.pb.h"
#include "topduel.pb.h"

namespace {

constexpr int kFields = 5, kRowsAFrame = 2, kShop = 70;
constexpr size_t kPage = 10;
constexpr const char* kAddItem = "加道具";  // its first field looks items up

// A quick operation: the command word, and the fields that follow it.
struct Quick {
    const char *button, *command;
    // Their order is the order of the arguments in the line.
    std::vector<const char*> fields;
};
// The button handlers keep references to these entries, so the table has to outlive the window, as
// it does at namespace level.
const Quick kQuick[] = {
    {"ButtonGm1", "-加道具", {"ID1", "Num1", "ItemLock"}},
    {"ButtonGm2", "-设等级", {"RoleLv"}},
    {"ButtonGm3", "-设职业", {"Profession"}},
    {"ButtonGm4", "-加元宝", {"Num2"}},
    {"ButtonGm5", "-加水晶", {"Num3"}},
    {"ButtonGm6", "-加铜钱", {"Num4"}},
    {"ButtonGm7", "-召唤怪物", {"ID2"}},
    {"ButtonGm8", "-满血", {}},
    {"ButtonGm9", "-学技能", {}},
    {"ButtonGm10", "-清怪", {}},
    {"ButtonGm11", "-清空任务", {}},
    {"ButtonGm12", "-进副本", {"ID3"}},
    {"ButtonExitFuben", "-退出副本", {}},
};

struct Choice {
    std::string value, name;
};

}  // namespace

// Turns fields and buttons into lines for c11016, or delivers a made-up server message. gmData
// fills groups_, a tab copies one group to shown_, and makeRow builds rows whose buttons call
// onGMSend. Beside this runs the list of choices: watchFocus notices the field in use, showChoices
// collects into found_, updateItemList shows a page of it, and a tapped entry writes its value
// into target_.
class GmLayer final : public UIer {
public:
    // The constructor is private, which rules out make_unique. Outside GM mode the result is null.
    static std::unique_ptr<UIer> make(const Args&) { return autoconfig::GMMODE ? std::unique_ptr<UIer>(new GmLayer) : nullptr; }

private:
    GmLayer() : UIer("GM.NodeGM") {
        setLayerType(LT_DIALOG);
        startUIEffect(GameConfig::UIType::half);
        setTouchable(true);
        setControlTouch("ButtonClose", &GmLayer::closeEvent);
        setControlTouch("ButtonSend", &GmLayer::sendBtn);
        setQuickOperations();

        choices_.onScroll([this] {
            if (choices_.isAtEnd()) updateItemList();
        });
        Stage::watchTouches(*this, [this](const Touch& touch) {
            if (touch.phase != Touch::Begin) return;
            // Remembers where the touch began. A tap on the list can take the focus from the
            // field, and watchFocus would then hide the list before the entry gets its tap;
            // isChoosing_ holds it open.
            isChoosing_ = list_.isVisible() && list_.contains(touch.point);
            if (!isChoosing_ && !(target_ && target_->contains(touch.point))) list_.setVisible(false);
        });
        every(0, [this](double) { watchFocus(); });

        // The nested maps sort tabs by type and commands by id. A second row with the same type
        // and id replaces the first.
        for (const auto& [id, row] : GetConfig("gmData").entries()) groups_[row["type"].toInt()][row["id"].toInt()] = row;
        for (const auto& [type, rows] : groups_) {
            Node* tab = getControl<ListView>("ListViewMenu").push(tab_->clone());
            // A group is only created by putting a row into it, so there is a first one to name
            // the tab.
            setText(*tab, "Text", rows.begin()->second["typeDesc"].text());
            menu_.addBtn(*tab);
        }
        // Comes last, because showing a tab needs groups_ filled and the buttons added.
        menu_.focusOn(0);
    }

    // --- The catalogue
    void onMenuType(int index) {
        // The keys are addresses of fields in the former tab's rows. They go before new rows are
        // made, or a field at a reused address could inherit a list that is not its own.
        lists_.clear();
        shown_.clear();
        // Relies on the tabs having been added in the order of groups_: index 2 is the third type
        // in the map, whatever its number.
        for (const auto& [id, row] : std::next(groups_.begin(), index)->second) shown_.push_back(row);
        rows_.fill(
            static_cast<int>(shown_.size()), [this](int at) { return makeRow(shown_[static_cast<size_t>(at)]); }, nullptr, kRowsAFrame,
            kRowsAFrame);
    }

    std::unique_ptr<Node> makeRow(const Value& command) {
        auto row = row_->clone();
        setText(getControl(*row, "Button"), "Text", command["name"].text());
        // The handler sits on a button inside the row, so the raw pointer to the row holds as long
        // as the handler does. The command is copied.
        setControlTouch(getControl(*row, "Button"), [this, row = row.get(), command] { onGMSend(*row, command["cmd"].text()); });
        for (int i = 1; i <= kFields; ++i) {
            Node& box = getControl(*row, fmt::format("Write{}", i));
            const std::string& hint = command[fmt::format("arg{}", i)].text();
            if (hint.empty()) {
                // onGMSend looks the boxes up by name and skips those that are gone, so an unused
                // argument adds nothing to the line.
                box.removeFromParent();
                continue;
            }
            auto& field = getControl<TextField>(box, "Num");
            field.setPlaceholder(hint);
            // Kept as data too, since onGMSend reads it back when the field is empty.
            field.setData(hint);
            // A list of the command's own goes to all its fields and wins over the item search,
            // which only the first field of kAddItem gets.
            if (!command["list"].empty()) lists_[&field] = command["list"];
            else if (i == 1 && command["name"].text() == kAddItem) lists_[&field] = {};
        }
        return row;
    }

    // A field that was left empty sends what it asks for.
    void onGMSend(Node& row, std::string line) {
        // Switched on here in addition; the line still goes out below.
        if (line == "-技能无cd") SkillController::getInstance().noSkillCdMode = true;
        for (int i = 1; i <= kFields; ++i)
            if (Node* box = row.find(fmt::format("Write{}", i))) {
                auto& field = getControl<TextField>(*box, "Num");
                const std::string text = trimText(field.text());
                // With "-设等级" and the hint "50", an empty field gives "-设等级 50", and a typed 80
                // gives "-设等级 80".
                line += " " + (text.empty() ? trimText(*field.data<std::string>()) : text);
            }
        c11016(line);
    }

    // --- What a field offers: its own list, or the items that its text is found in
    void watchFocus() {
        TextField* now = TextField::focused();
        // Nothing to do while the same field has the focus and its text is the one last searched
        // for. Typing changes the text and so starts a new search.
        if (now == focused_.get() && (!now || now->text() == searched_)) return;
        const bool isList = now && now->isBelow(*this) && lists_.contains(now);
        focused_ = now;
        // Not cleared when the focus goes, so that a tapped entry still knows which field to fill.
        if (now) target_ = now;
        if (isList) showChoices(*now);
        else if (now || !isChoosing_) list_.setVisible(false);
    }

    void showChoices(const TextField& field) {
        // Noted first, so that watchFocus does not build the list again until the text changes.
        searched_ = field.text();
        found_.clear();
        choices_.clear();
        next_ = 0;
        // at needs the field to be in lists_, which watchFocus has checked. In a preset pair, a
        // first part without text is taken as a number and turned into digits.
        const Value& preset = lists_.at(&field);
        if (preset.empty()) seacrhItem(trimText(searched_));
        else
            for (const Value& pair : preset.items())
                found_.push_back({pair.at(0).text().empty() ? std::to_string(pair.at(0).toInt()) : pair.at(0).text(), pair.at(1).text()});
        updateItemList();
        choices_.jumpToPercent(0);
        list_.setVisible(true);
    }

    void seacrhItem(const std::string& text) {
        // Sorts the hits by number and merges rows with the same bid. "12" finds 12, 312 and 1200
        // as well as names that contain it; an empty text finds all items.
        std::map<int, std::string> found;
        for (const auto& [id, row] : ItemConfig::getCnfItem().entries())
            if (std::to_string(row["bid"].toInt()).find(text) != std::string::npos || row["name"].text().find(text) != std::string::npos)
                found[row["bid"].toInt()] = row["name"].text();
        for (const auto& [bid, name] : found) found_.push_back({std::to_string(bid), name});
    }

    void updateItemList() {  // the next page
        // next_ keeps its place between calls: 23 hits come as 10, 10 and 3, and a further call
        // adds nothing.
        for (const size_t end = std::min(found_.size(), next_ + kPage); next_ < end; ++next_) {
            Node* entry = choices_.push(entry_->clone());
            setText(*entry, "ItemBid", found_[next_].value);
            setText(*entry, "ItemName", found_[next_].name);
            // Holds a copy of the value, because found_ is refilled by the next search.
            setControlTouch(*entry, [this, value = found_[next_].value] {
                // The field may be gone by now, for instance with its tab; the weak pointer is
                // then empty.
                if (target_) target_->setText(value);
                list_.setVisible(false);
            });
        }
    }

    // --- The free line, and the quick operations
    std::string textOf(std::string_view field) { return trimText(getControl<TextField>(field).text()); }

    void sendBtn() {
        const std::string line = textOf("TextGM");
        // An empty line does not reach c11016 but sets off the test message below.
        line.empty() ? customTest() : c11016(line);
    }
    // Somebody wants to join the corps of the peak duel.
    static void customTest() {
        msg::s12219 applications;
        msg::CorpsPlayer& who = *applications.add_info_list();
        who.set_rid(1);
        who.set_srv_id("1");
        who.set_name("2233");
        who.set_lev(400);
        who.set_career(1);
        who.set_career_sub(4);
        who.set_power(99'999'999);
        EventManager::deliver(applications);
    }

    void setQuickOperations() {
        for (const Quick& quick : kQuick)
            setControlTouch(quick.button, [this, &quick] {
                std::string line = quick.command;
                // An empty field still adds its blank, so the arguments after it keep their
                // places. No hint is filled in here, unlike in onGMSend.
                for (const char* field : quick.fields) line += " " + textOf(field);
                c11016(line);
            });
        setControlTouch("ButtonGuide", [this] {
            msg::s10901 guide;
            guide.set_id(static_cast<int>(parseWhole(textOf("GuideId"), 0)));
            // An id of 0 is not delivered.
            if (guide.id()) EventManager::deliver(guide);
        });
        setControlTouch("ButtonXY", [] { GuideManager::OpenPrint = !GuideManager::OpenPrint; });
        setControlOpen("ButtonExchange", kShop, Args(Tag{3, 1}));
        setControlTouch("ButtonFactionBattle", [] {
            for (const Npc& npc : EntityManager::getInstance().getNpcs())
                Logger::debug(
                    fmt::format("NPC {}: {} ({}, {})", npc.getInfo()->id, npc.getInfo()->bid, npc.getGridPos().x, npc.getGridPos().y));
        });
        setControlTouch("ButtonJumpSet", jumpSet);
        setControlTouch("ButtonClearInfo", [this] {
            // Repeats the fields of kQuick by hand, plus the free line; a field added there has to
            // be added here to be cleared.
            for (const char* field : {"TextGM", "ID1", "Num1", "ItemLock", "RoleLv", "Profession", "Num2", "Num3", "Num4", "ID2", "ID3"})
                getControl<TextField>(field).setText("");
        });
    }

    void closeEvent() {
        close();
        // Asked for only after close, and without touching a member of this window. The service
        // may be absent.
        if (auto* unlocks = UnlockService::get()) unlocks->checkNewFunction();
    }

    std::map<int, std::map<int, Value>> groups_;  // the commands of each tab, by their ids
    // Patterns that are cloned for each tab, row and entry; the window owns them for as long as it
    // may need new ones.
    const std::unique_ptr<Node> tab_ = takeRow("ButtonMenu"), row_ = takeRow("Item"), entry_ = takeRow("PanelItem");
    ListView &rows_ = getControl<ListView>("ListViewGM"), &choices_ = getControl<ListView>("ListViewItem");
    Node& list_ = getControl("List");
    Tabber menu_{this, &GmLayer::onMenuType};
    std::vector<Value> shown_;
    std::map<const TextField*, Value> lists_;  // what the fields offer; an empty one: items
    Weak<TextField> target_, focused_;  // the field that was last typed into, and the one that is now
    std::string searched_;
    std::vector<Choice> found_;
    size_t next_ = 0;  // of them to be shown
    bool isChoosing_ = false;  // the finger is on the list
};

WINDOW("GmLayer", GmLayer)
