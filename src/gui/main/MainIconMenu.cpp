// The icons that lead to the features: their places, locks and red dots, and the two modes of the main screen. In the mode
// `Skill` it shows the skill bar and only the fixed icons, in the mode `Icon` all icons.
#include <algorithm>
#include <cmath>
#include <map>

#include "core/config/GameConfig.h"
#include "core/config/MainUIConfig.h"
#include "core/message/Message.h"
#include "core/patch/Backdoor.h"
#include "core/pop/EventIcon.h"
#include "core/pop/GuideManager.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainEvents.h"
#include "core/pop/MainUI.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/ChatController.h"
#include "ctrl/start/NewFunctionManager.h"
#include "ctrl/world/MapController.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"
#include "gui/main/IconRules.h"

using namespace GameConfig;
using namespace IconRules;

namespace {

// Turns the icon table into buttons in an upper and a lower area and keeps them up to date. The
// rows stand in one list, by area and line. Features and events lead to update(), which makes,
// locks or removes a button; such changes ask for a new placing, and place() then goes through the
// whole list with the slots that walk() works out. The mode decides whether the lower area is in
// sight and, together with scene and boss fight, whether the dungeon panel stands in for the upper
// icons.
enum Area { Top = 1, Bottom = 2 };
constexpr int kActivityLine = 3;  // of the upper area; its first icon stands in a place of its own
constexpr const char* kDaily = "BtnRiChangHuoDong";
constexpr const char *kHides = "hide", *kShows = "show";  // what an icon does when its line is full: `ifFull` of its row
// Ids for UIManager::loadUILayer(), save that kMap goes to MapController. kJoinGuild stands in for
// kGuild while the role has no guild.
constexpr int kGuild = 346, kJoinGuild = 490, kRiddle = 513, kDailyWindow = 482, kIconList = 403, kActive = 322, kChapters = 312, kMap = 317;
constexpr int kMainLine = 1;  // of the chapters
// How long a movement takes, and how long the icon mode lasts without use before the skill bar
// comes back.
constexpr double kSlide = 0.5, kIdle = 10;
constexpr int kSliding = 0x51de;  // tags the movement, so that others on the same node go on
constexpr float kNotch = 60;

// In these modes the dungeon panel, and with it the exit, is put on the screen. A new mode that
// the player has to leave by that button needs an entry here.
constexpr int kLikeDungeons[] = {SceneMode::dungeon, SceneMode::faction, SceneMode::factionbattle, SceneMode::topduel, SceneMode::icefire,
    SceneMode::marry, SceneMode::factionprotect, SceneMode::herotest, SceneMode::worldboss, SceneMode::factionboss, SceneMode::normalboss,
    SceneMode::festivalboss, SceneMode::peakedness, SceneMode::kingWorship, SceneMode::threepk, SceneMode::bossisland,
    SceneMode::factionbattlesrv};

// Whose red dots pulse, and how often.
const struct {
    // listen() starts one timer for each row and keeps a reference to the row, so the table has to
    // outlive the menu, as a static one does.
    double period;
    std::vector<const char*> names;
} kPulses[] = {
    {4, {"BtnShangCheng", "ButtonActive", "BtnShouChong", kDaily}},
    {6,
        {"ButtonChangeDown", "BtnDaBao", "BtnFuWenTa", "BtnJiaoYi", "BtnKaiFuHuoDong", "BtnFuLi", "BtnXunBao", "BtnWangZhe", "BtnPaiHang",
            "BtnZhuanZhi", "BtnJueSe", "BtnBeiBao", "BtnJiNeng", "BtnQiangHua", "BtnBangPai", "BtnLianLu", "BtnChongWu", "BtnFuWen",
            "BtnZuoQi", "BtnChengJiu", "BtnSheZhi", "ButtonChangeUp", "BtnQuJingZhiLv", "BtnQiYuan"}},
};

// Null for an icon that no feature unlocks. The constructor updates such icons itself; the others
// wait for setIconMenuLock() or an event.
const Feature* unlockOf(std::string_view icon) { return OpenFeaturesConfig::getFeaturesByLayerName("", icon); }
bool isUnlockingReady() { return NewFunctionManager::getInstance().isFunctionOpen(nullptr); }

// A page is a pair or a single number: [2, 3] gives Tag{2, 3}, a plain 5 gives Tag{5}.
Tag tabOf(const Value& page) { return page.size() == 2 ? Tag{page.at(0).toInt(), page.at(1).toInt()} : Tag{page.toInt()}; }

// The picture of the daily activities changes with the season.
std::string pictureOf(const Value& row) {
    std::string picture = row["icon"].text();
    // Both ends of a season belong to it, and where two overlap the later row wins, as the loop
    // goes on. The picture is chosen when the button is made.
    if (row["button"].text() == kDaily)
        for (const Value& season : GetConfig("daily")["date"].at(1).items())
            if (const int64_t now = GM::getCurServerTime(); season["startTime"].toInt64() <= now && now <= season["endTime"].toInt64())
                picture = season["pic"].text();
    return "UIImages/" + picture;
}

// Moves a panel to a new binding, at once or sliding. A panel that is to vanish stays visible
// until it has arrived, or its way out could not be seen.
void slide(Node& panel, const Binding& to, bool animated, bool staysVisible) {
    panel.stopActions(kSliding);
    if (staysVisible) panel.setVisible(true);
    const Vec2 from = panel.position();
    // Binding sets the position, which is how the end of the way is found out; the panel is then
    // put back to where it was. A slide that is interrupted halfway thus turns round from there,
    // without a jump.
    panel.bind(to);
    if (!animated) return panel.setVisible(staysVisible);
    const Vec2 end = panel.position();
    panel.setPosition(from);
    // Binds once more on arrival, so that the panel ends by the rule of its binding and not just
    // at the point worked out at the start.
    panel.run(
        Act::sequence(Act::moveTo(kSlide, end), Act::call([&panel, to, staysVisible] { panel.bind(to), panel.setVisible(staysVisible); })),
        kSliding);
}

}  // namespace

class MainIconMenu final : public UIer, public IconMenu {
public:
    MainIconMenu() : UIer("BaseSystem.NewMainUIActivity1"), placing_(*this, [this] { place(); }) {
        provide();
        // All rows are gathered before the first button is made: buttons keep references into
        // icons_, and their depth depends on its full size.
        for (const Value& area : MainUIConfig::getAllIcons().items()) addArea(area);
        for (Icon& icon : icons_)
            if (!unlockOf(icon.name())) update(icon, nullptr);
        place();
        // The menu starts in the mode `Skill`, so the lower area goes below the screen without a
        // movement.
        slide(area(Bottom), hidden(), false, false);
        showScenePanels(false);
        setButtons();
        listen();
    }

    // --- What features do with their icons

    Node* getIconByName(std::string_view name) const override {
        // A known icon whose button is not there gives null; the layout is searched just for names
        // that the table doesn't have.
        const Icon* icon = iconOf(name);
        return icon ? icon->button.get() : find(name);
    }
    bool isConfigIcon(std::string_view name) const override { return iconOf(name) || !MainUIConfig::getIconNameByListName(name).empty(); }

    // How a feature opens or closes its icon. Closed ones stay with a lock if the row says
    // ShowLock and go otherwise; an existing button merely changes its lock, and a missing one is
    // made if its look allows that.
    void setIconMenuLock(std::string_view name, bool isOpen, const Feature& row) override {
        Icon* icon = iconOf(name);
        if (!icon) {  // one of the layout's own buttons, or none
            if (Node* button = find(name); button && !isOpen && row.showType != Feature::ShowLock) button->removeFromParent();
            return;
        }
        // The new word replaces one that still waits in early_, even if it is to close the icon.
        early_.erase(icon->name());
        if (!isOpen && row.showType != Feature::ShowLock) return remove(*icon);
        if (icon->button) return lock(*icon, !isOpen, row);
        // Kept to be said again at EVENT_FUNCTION_OPEN_INIT, when the unlocking is ready.
        if (isOpen && !isUnlockingReady()) early_.emplace(icon->name(), row);
        update(*icon, &row);
    }

    void setRedTips(std::string_view name, bool state, std::string_view text) override {
        // Stored even when there is no such icon: an entry of a group has none here, and an icon
        // made later asks for its tip then.
        tips_.insert_or_assign(std::string(name), RedTip{state, std::string(text)});
        // The tip may belong to an icon, to an entry of a group, or to both, so the group's icon
        // is looked at too.
        for (const std::string_view shown : {name, std::string_view(MainUIConfig::getIconNameByListName(name))})
            if (const Icon* icon = iconOf(shown)) showDot(*icon);
    }
    bool hasRedTips(std::string_view name) const override {
        const Icon* icon = iconOf(name);
        // A group has a dot if one of its open entries has one; a tip under the group's own name
        // doesn't count. The question is asked anew for each entry, so an entry that is itself a
        // group answers for its own entries.
        if (const int group = icon ? icon->row["list"].toInt() : 0)
            return std::ranges::any_of(
                MainUIConfig::getGroupOpenList(group), [this](const Value& entry) { return hasRedTips(entry["button"].text()); });
        const auto tip = tips_.find(name);
        return tip != tips_.end() && tip->second.state;
    }

    // Looks again at the upper activity icons, whose look and countdown depend on the state of
    // their activity.
    void checkDailyTime() override {
        updateIf([](const Icon& icon) { return icon.area == Top && icon.line == kActivityLine && icon.row["activityId"].toInt(); });
    }

    std::optional<Vec2> getNewIconWPosition(const std::string& name) const override {
        // What the lower area still has to move. If it belongs at 0 and now stands at -120, 120 is
        // added, and the answer is where the icon will be after the slide.
        const Vec2 below{0, bottomPlace_.bottom.value_or(0) - bottom_->position().y};  // the lower area may still be on its way
        std::optional<Vec2> found;
        // walk() gives a slot to icons without a button as well, so a feature can learn where its
        // icon will appear before it exists. An unknown name leaves the result empty.
        walk(icons_, [&](const Icon& icon, Vec2 slot, bool) {
            if (icon.name() == name) found = area(icon.area).toScreen(icon.area == Bottom ? slot + below : slot);
        });
        return found;
    }

    // --- Modes and scenes

    void updateUIMode(int left, bool animated) override {
        // `left` is the mode to go out of, not the one to go to: Icon leads to Skill, anything
        // else to Icon. Passing mode_ therefore switches, and passing Icon makes sure of the skill
        // bar.
        mode_ = left == MainUIMode::Icon ? MainUIMode::Skill : MainUIMode::Icon;
        const bool showsIcons = mode_ == MainUIMode::Icon;
        // A change of mode sets the upper lines as well; afterwards ButtonChangeUp can turn them
        // by itself.
        isExpanded_ = showsIcons;
        slide(area(Bottom), showsIcons ? bottomPlace_ : hidden(), animated, showsIcons);
        showScenePanels(animated);
        constexpr const char *kUp = "UIImages/main_xiacaidan_btn_close.png", *kDown = "UIImages/main_xiacaidan_btn_show.png";
        getControl<Button>("ButtonChangeDown").setPictures(showsIcons ? kDown : kUp, showsIcons ? kUp : kDown);
        place(animated);
        lastUse_ = Clock::now();
        // The list hangs below an icon that may now go out of sight.
        if (!showsIcons) UIManager::closeRunningUILayer(kIconList);
        // Comes last, so that listeners find the new mode and places already set.
        EventManager::dispatch(EVENT_MAINUI_CHANGE_MODE, mode_);
    }

    UIer* dungeonPanel() const override { return dungeonPanel_.get(); }

    // --- The next feature to come

    void updateNewFuncPreview() override {
        const Feature* next = NewFunctionManager::getInstance().getNewFuncPreview();
        // Compared before preview_ is overwritten, or no feature would ever count as new.
        const bool isNew = next && next->id != preview_.id;
        // Without a next feature an empty one is stored, and showPreview() hides the button by its
        // id.
        preview_ = next ? *next : Feature{};
        showPreview();
        if (!isNew) return;
        setText("TextMingZi", next->name);
        setText("Text", next->funcDesc);
        setText("Lv", next->condDesc);
        getControl<Image>("Icon").setPicture("UIImages/" + next->icon);
        Node& button = getControl("ButtonHerald");
        // Ends an earlier bounce before the new one, which shrinks the button to 0.8 and brings it
        // back within a second.
        button.stopActions();
        button.run(Act::sequence(Act::scaleTo(0.5, 0.8f), Act::scaleTo(0.5, 1)));
    }

private:
    // One row of the table, kept whether its button exists or not. The area owns the button, and
    // `button` is empty while the icon is not there. `place` and `isInView` hold what place() last
    // gave it, which may differ from where a sliding button is just now.
    struct Icon {
        Value row;
        int area, line;
        Weak<Button> button = {};
        Vec2 place = {};
        bool isInView = false;  // not hidden by the mode
        int timeLeft = 0;
        Timer clock = {};
        const std::string& name() const { return row["button"].text(); }
        bool isFixed() const { return row["isFixed"].toInt() == 1; }
    };
    struct RedTip {
        bool state = false;
        std::string text = {};
    };

    // --- The start

    void addArea(const Value& lines) {
        // The first call finds the list empty and takes the upper area, the next takes the lower
        // one. So the table must name the upper area first and have an icon in it.
        const int area = icons_.empty() ? Top : Bottom;
        int line = 0;
        for (const Value& row : lines.items()) {
            // Lines count from 1 and empty ones count too, so kActivityLine means the third row of
            // the table.
            ++line;
            const auto first = static_cast<std::ptrdiff_t>(icons_.size());
            for (const Value& icon : row.items()) icons_.push_back({.row = icon, .area = area, .line = line});
            // Sorts just the line that was added, so lines stay together, as walk() needs. Fixed
            // icons come first: a fixed one with sort 9 stands before a loose one with sort 1.
            // Equal ones keep the order of the table.
            std::ranges::stable_sort(icons_.begin() + first, icons_.end(), {},
                [](const Icon& icon) { return std::pair(!icon.isFixed(), icon.row["sort"].toInt()); });
        }
    }

    void setButtons() {
        // Handing over the present mode as the one to leave makes this a switch.
        setControlTouch("ButtonChangeDown", [this] { updateUIMode(mode_, true); });
        setControlTouch("ButtonChangeUp", [this] {
            isExpanded_ = !isExpanded_;
            place(true);
        });
        setControlTouch("ButtonHerald", [this] {
            // A second tap closes the preview instead of opening another.
            if (popup_) return popup_->close();
            auto popup = UIer::create("main.NewFuncPreview", Args(preview_));
            // Noted before the popup is moved away, since `popup` is empty afterwards.
            popup_ = popup.get();
            GetMainUI()->addNode(std::move(popup), UILevel::UI_POP);
        });
        setWindow("ButtonActive", kActive);
        setWindow("ButtonClass", kChapters, kMainLine);
        setWindow("ButtonMap", kMap);
    }
    void setWindow(const char* button, int uiId, int tab = 1) {
        // Keeps `button` as a bare pointer, so callers must pass a literal or other text that
        // lives as long as the handler.
        setControlTouch(button, [this, button, uiId, tab] {
            if (Node* sparkle = getControl(button).child("openEffect")) sparkle->removeFromParent();
            if (uiId == kMap) MapController::openMap();
            else UIManager::loadUILayer(uiId, Tag{tab});
        });
    }

    void listen() {
        on(EVENT_FUNCTION_OPEN_INIT, [this] {
            // Takes the map out before going through it: setIconMenuLock() erases from early_,
            // which would break a loop over early_ itself.
            for (const auto& [name, row] : std::exchange(early_, {})) setIconMenuLock(name, true, row);
        });
        on(EVENT_ROLE_LEVEL_UP, &MainIconMenu::updateNewFuncPreview);
        on(EVENT_ROLE_LEVEL_UP, &MainIconMenu::updateLiving);
        on(EVENT_ROLE_LEVEL_UP, &MainIconMenu::checkDailyTime);
        on(EVENT_ROLE_INIT, &MainIconMenu::updateLiving);
        on(EVENT_NEWFUNCTION_UNLOCK, [this](const FeatureUnlock& unlock) {
            constexpr int kScriptures = 316;
            updateNewFuncPreview();
            // This feature also touches the icons of the groups with opening activities, so they
            // are looked at again.
            if (unlock.openId == kScriptures) updateOpenServer();
            for (const Icon& icon : icons_) showDot(icon);  // of groups that have a new entry
        });
        on(EVNET_ACTIVITY_ICON, &MainIconMenu::activitiesChanged);
        for (const auto event : {EVENT_OPEN_SERVER_TIME, EVENT_IN_THE_SMALL_HOURS_24, EVENT_SEVEN_LOGIN_INFO})
            on(event, &MainIconMenu::updateOpenServer);
        on(EVENT_SEVEN_LOGIN_INFO, [this] { updateIf([](const Icon& icon) { return icon.name() == "BtnQiRiHaoLi"; }); });
        on(EVENT_MARRY_ICON_UPDATE, [this] { updateIf([](const Icon& icon) { return icon.name() == kWedding; }); });
        on(EVENT_SCENE_MODE_CHANGE, [this](const SceneModeChange& change) {
            // Set before the two calls below, which both read it. Whatever the mode was, the menu
            // then ends up with the skill bar.
            isInDungeon_ = std::ranges::find(kLikeDungeons, change.mode) != std::end(kLikeDungeons);
            setDungeonPanel();
            updateUIMode(MainUIMode::Icon, true);
        });
        on(EVENT_DUNG_BOSS_HP_UPDATE, [this](const BossHpBar& bar) {
            // True just when the state has turned. At the first bar, false was stored and isHide
            // is false, so they are equal and the mode is set; at the next update true is stored,
            // they differ, and icons that the player has opened meanwhile stay.
            if (std::exchange(isAttackingBoss_, !bar.isHide) == bar.isHide) updateUIMode(MainUIMode::Icon, true);
        });
        every(1, [this](double) {
            // A running guide keeps the icons open, however long nobody taps.
            if (mode_ == MainUIMode::Icon && Clock::now() - lastUse_ >= kIdle && !GuideManager::isGuideStart())
                updateUIMode(MainUIMode::Icon, true);
        });
        for (const auto& pulse : kPulses)
            every(pulse.period, [this, &pulse](double) {
                for (const char* name : pulse.names) {
                    // Looked up at each beat, since icons and dots come and go between beats; one
                    // that is missing is passed over.
                    Node* button = RedTipsAction ? getIconByName(name) : nullptr;
                    Node* dot = button ? button->child("imgRed") : nullptr;
                    if (dot) dot->run(Act::repeat(Act::sequence(Act::scaleTo(0.3, 0.8f), Act::scaleTo(0.3, 1)), 2));
                }
            });
    }

    // --- Icons come and go

    const Icon* iconOf(std::string_view name) const {
        const auto found = std::ranges::find(icons_, name, &Icon::name);
        return found == icons_.end() ? nullptr : &*found;
    }
    // Shares the search of the const version. The const may be cast off because this overload is
    // called on a menu that is not const itself.
    Icon* iconOf(std::string_view name) { return const_cast<Icon*>(std::as_const(*this).iconOf(name)); }

    template <class Which> void updateIf(Which which) {
        for (Icon& icon : icons_)
            if (which(icon)) update(icon, unlockOf(icon.name()));
    }

    // Not the others: that would bring back what features took away.
    void updateLiving() {
        updateIf([](const Icon& icon) { return icon.button; });
    }

    // Makes the icon, takes it away, or shows what has changed of it.
    void update(Icon& icon, const Feature* unlock) {
        const IconLook look = lookOf(icon.row, unlock);
        if (!look.isShown) return remove(icon);
        if (!icon.button) make(icon);
        // Needs the button, so it comes after make().
        lock(icon, !look.isOpen, unlock ? *unlock : Feature{});
        countDownActivity(icon);
    }

    void make(Icon& icon) {
        const float width = cell(icon.area).width;
        auto button = std::make_unique<Button>();
        button->setNormalPicture(pictureOf(icon.row));
        if (GM::isCheckingVersion()) button->setColor(Backdoor::getMainIconColor().value_or(Color{}));
        button->setSize(width, width);
        button->setScale(0.95f);
        button->setName(icon.name());
        button->setTag(icon.row["list"].toInt());
        button->setVisible(false);  // until it is placed
        auto* caption = button->make<Label>(icon.row["name"].text(), 15, Color::hex("F0FAFF"));
        caption->setOutline(2, Color::hex("0D1523"));
        caption->bind({.bottom = -4});
        caption->setZ(EventIcon::kWords);
        // Holds a reference into icons_, so the list must not grow or be sorted once a button
        // exists.
        setControlTouch(*button, [this, &icon] { open(icon); });
        // Forgets the places of an earlier button. If the old values still matched, place() would
        // find nothing to do, and the new button would stay invisible.
        icon.place = {};
        icon.isInView = false;
        // Earlier ones lie above later ones, and over all the time that an activity has.
        const size_t at = static_cast<size_t>(&icon - icons_.data());
        // With 40 icons, the one at index 3 gets depth 37. On the activity line the size counts
        // twice: even index 39 gets 80 - 39 = 41, which is above the 40 of index 0.
        icon.button = area(icon.area).add(std::move(button), static_cast<int>(icons_.size() * (icon.line == kActivityLine ? 2 : 1) - at));
        if (icon.name() == kWedding) decorateWedding(icon);
        placing_();
    }

    void remove(Icon& icon) {
        // Just the button goes; the row stays in the list, so the icon can be made again and still
        // has a slot to ask for.
        if (!icon.button) return;
        icon.button->removeFromParent();
        placing_();
    }

    void lock(const Icon& icon, bool isLocked, const Feature& row) {
        // The icon must have its button here. The lock is set before the dot, because showDot()
        // gives no dot to a locked icon.
        NewFunctionManager::setLockStatus(*icon.button, isLocked, row);
        showDot(icon);
    }

    void updateOpenServer() {
        // Takes each group that has at least one activity of this kind, whichever it is.
        updateGroups(MainUIConfig::ActType::Open, [](int) { return true; });
    }
    // Updates the icons of groups for which `has` accepts one of their activities of the given
    // kind.
    template <class Has> void updateGroups(int kind, Has has) {
        for (const auto& [group, activities] : MainUIConfig::getGroupActivity(kind))
            if (std::ranges::any_of(activities, has))
                updateIf([group = group](const Icon& icon) { return icon.row["list"].toInt() == group; });
    }
    void activitiesChanged(const std::vector<ActivityIcon>& changed) {
        const auto has = [&changed](int id) { return std::ranges::find(changed, id, &ActivityIcon::id) != changed.end(); };
        for (const int kind : {MainUIConfig::ActType::Normal, MainUIConfig::ActType::Merge}) updateGroups(kind, has);
        checkDailyTime();

        // Looked up after the updates above, which may have made or removed the button. It
        // sparkles if one of the changed activities is an entry of its group and now runs.
        const Icon* daily = iconOf(kDaily);
        if (!daily || !daily->button) return;
        const Value& entries = MainUIConfig::getGroupById(daily->row["list"].toInt());
        const bool isRunning = std::ranges::any_of(entries.items(), [&changed](const Value& entry) {
            return std::ranges::any_of(
                changed, [&entry](const ActivityIcon& one) { return one.id == entry["aId"].toInt() && one.status == Running; });
        });
        if (isRunning) EventIcon::sparkle(*daily->button, "Effect");
    }

    // --- Places

    Node& area(int number) const { return *(number == Top ? top_ : bottom_); }
    Size cell(int area) const { return (area == Top ? topCell_ : bottomCell_)->size(); }

    // The upper area fills from its top right corner, the lower one from its bottom left. With an
    // upper area 900 wide and cells of 80, columns 0 and 1 have their middles at 860 and 782, so
    // the step is 78; in the lower area they are at 40 and 125, a step of 85.
    Vec2 slotAt(int number, int row, int column) const {
        const auto [width, height] = cell(number);
        const auto x = static_cast<float>(column) + 0.5f, y = static_cast<float>(row) + 0.5f;
        if (number == Top)
            return {top_->size().width - x * width + 2 * static_cast<float>(column), top_->size().height - y * (height + 2) + 5};
        return {x * width + 5 * static_cast<float>(column), y * height};
    }
    // Below the fourth row, the lower icons and the fight controls have the first places.
    static int firstColumn(int number, int row) { return number == Top && row >= 4 ? 6 : 0; }
    // The -2 and 5 are the gaps from slotAt() and must change together with them. In the example
    // there, 900 / 78 gives 11 whole columns.
    int columns(int number) const { return static_cast<int>(area(number).size().width / (cell(number).width + (number == Top ? -2 : 5))); }

    // A button that place() wanted in view but that is invisible was hidden by its feature and
    // takes no slot. One that is invisible because the mode hides it still counts, and so does a
    // new one that waits for its place.
    bool isThere(const Icon& icon) const { return icon.button && (icon.button->isVisible() || !icon.isInView); }  // its feature may hide it

    // Where a line has more icons than places, some give way: a group leads to their windows, too.
    bool givesWay(const Icon& icon) const {
        const std::string& rule = icon.row["ifFull"].text();
        if (rule.empty()) return false;
        // Counts the line as it would be without the icons that step in when it is full. Icons
        // that already gave way are counted as well; otherwise the line would seem to fit again,
        // and they would return and leave by turns.
        const auto count = std::ranges::count_if(icons_, [&](const Icon& other) {
            return other.area == icon.area && other.line == icon.line && other.row["ifFull"].text() != kShows && isThere(other);
        });
        // With 11 columns and 12 icons, those with `hide` give way and those with `show` stay;
        // with 11 icons it is the other way round.
        return (count > columns(icon.area)) == (rule == kHides);
    }

    // Tells of every icon, also of those that are not there, the place that it has or would have, and whether the mode shows
    // it there. A line that is too long goes on in a row of its own.
    template <class Icons, class Each> void walk(Icons& icons, Each each) const {
        int row = 0, column = 0;
        Vec2 lastFixed;
        const Icon *before = nullptr, *recommended = nullptr;
        for (auto& icon : icons) {
            if (!before || before->area != icon.area || before->line != icon.line) {
                // A new line begins below the last row that the former one used; a new area begins
                // at row 0. A line whose icons are all absent still keeps its row.
                row = before && before->area == icon.area ? row + 1 : 0;
                column = firstColumn(icon.area, row);
                lastFixed = slotAt(icon.area, row, column);
            }
            before = &icon;
            // With 11 columns, the twelfth icon in view finds column 11 and goes to the next row,
            // at that row's first column.
            const bool isFull = column == columns(icon.area);
            const int itsRow = row + isFull, itsColumn = isFull ? firstColumn(icon.area, itsRow) : column;
            const Vec2 slot = slotAt(icon.area, itsRow, itsColumn);
            const bool isHere = isThere(icon);
            // The first icon of the activity line that is there gets the place outside the rows,
            // given in the coordinates of the upper area. It takes no column and is shown even
            // while the lines are folded.
            if (isHere && !recommended && icon.area == Top && icon.line == kActivityLine) {
                recommended = &icon;
                const Node& place = *recommendedPlace_;
                each(icon, place.convert({place.size().width / 2, place.size().height / 2}, area(Top)), true);
                continue;
            }
            // Lower icons count as in view in both modes, since their whole area slides away
            // instead.
            const bool isInView = (icon.area == Bottom || icon.isFixed() || isExpanded_) && !givesWay(icon);
            // Icons that fold away go to the last fixed icon before them, or to the start of the
            // line, and so seem to slip behind it. Absent ones are told the slot that they would
            // get.
            each(icon, isInView || !isHere ? slot : lastFixed, isInView);
            // Just the icons that are seen use up a slot, so the others leave no gaps.
            if (!isHere || !isInView) continue;
            if (icon.isFixed()) lastFixed = slot;
            row = itsRow, column = itsColumn + 1;
        }
    }

    void place(bool animated = false) {
        walk(icons_, [this, animated](Icon& icon, Vec2 to, bool isInView) {
            // An icon with nothing new is left alone. Each changed dot leads here, and a slide
            // that is under way would otherwise start over.
            if (!icon.button || (icon.place == to && icon.isInView == isInView)) return;
            // Icons slide when they appear or vanish; those that merely move up to close a gap
            // jump.
            const bool slides = animated && icon.isInView != isInView;
            icon.place = to;
            icon.isInView = isInView;
            Button& button = *icon.button;
            button.stopActions(kSliding);
            if (!slides) {
                button.setPosition(to);
                // A fade that was stopped halfway may have left the button pale.
                button.setOpacity(opacity_);
                button.setVisible(isInView);
            } else if (isInView) {
                // Set at once, and not at the end of the fade: an icon in view with an invisible
                // button counts as hidden by its feature, also for the rest of this walk.
                button.setVisible(true);
                button.setOpacity(0);
                button.run(Act::together(Act::moveTo(kSlide, to), Act::fadeTo(kSlide, opacity_)), kSliding);
            } else {
                button.run(Act::sequence(Act::together(Act::moveTo(kSlide, to), Act::fadeOut(kSlide)), Act::hide()), kSliding);
            }
        });
        getControl("ButtonChangeUp").setFlipped(isExpanded_);
        showPreview();
        // Reads the isInView values just set, so it has to follow the walk.
        showArrowDots();
    }

    // --- Red dots

    void showDot(const Icon& icon) {
        if (!icon.button) return;
        const auto tip = tips_.find(icon.name());
        const bool isGroup = icon.row["list"].toInt() != 0;
        // A locked icon shows no dot, though its tip is kept and appears once the lock is gone.
        // The dot of a group carries no text, as it speaks for several entries.
        GM::updateRedPoint(icon.button.get(), hasRedTips(icon.name()) && !NewFunctionManager::isLocked(*icon.button),
            {.text = isGroup || tip == tips_.end() ? "" : tip->second.text});
        // The arrows' dots depend on those of the icons and are worked out in place().
        placing_();
    }

    // An arrow has a dot while an icon has one that the mode hides.
    void showArrowDots() {
        const auto isDue = [this](int area) {
            return std::ranges::any_of(icons_, [=, this](const Icon& icon) {
                // The lower icons go by the mode, because their isInView stays true while their
                // area is off the screen. Icons that give way are left out: the player reaches
                // their windows through a group.
                return icon.area == area && icon.button && !(area == Bottom ? mode_ == MainUIMode::Icon : icon.isInView) &&
                    GM::hasRedPoint(icon.button.get()) && !givesWay(icon);
            });
        };
        GM::updateRedPoint(&getControl("ButtonChangeUp"), isDue(Top));
        GM::updateRedPoint(
            &getControl("ButtonChangeDown"), isDue(Bottom), {.text = Hooks::freeBagCells() ? "" : Language::get("rolebag", 15)});
    }

    // --- Countdowns

    // Counts down under the icon, each second; `tick` hears of it first.
    Label& countDown(Icon& icon, double seconds, Vec2 place, const std::string& atEnd = "", std::function<void(int)> tick = {}) {
        // The label is found by its name, so calling this again changes the one under the icon
        // instead of adding a second.
        auto* text = icon.button->child<Label>("textTime");
        if (!text) {
            text = icon.button->make<Label>("", 20);
            text->setName("textTime");
            text->setPosition(place);
            text->setZ(EventIcon::kWords);
        }
        // It doesn't step back a second, or what is said at a minute would be said twice.
        if (const int left = static_cast<int>(seconds); !icon.clock || std::abs(left - icon.timeLeft) > 1) icon.timeLeft = left;
        // A running clock goes on with the text and the `tick` of the call that started it; a new
        // call can just correct the seconds.
        if (icon.clock) return *text;
        const auto step = [&icon, text, atEnd, tick] {
            if (tick) tick(icon.timeLeft);
            text->setText(icon.timeLeft > 0 ? TimeUtils::sec2MinSec(icon.timeLeft) : atEnd);
            // Starting with 2, the label shows 2, 1 and then `atEnd`; at that third step the clock
            // is removed.
            if (icon.timeLeft-- <= 0) TimerTool::remove(icon.clock);
        };
        // The clock is stored before the first step, because with no time left that very step has
        // to remove it. Stepping at once also fills the label without waiting a second.
        icon.clock = TimerTool::add(*icon.button, 1, [step](double) { step(); });
        step();
        return *text;
    }

    void countDownActivity(Icon& icon) {
        const int activity = icon.row["activityId"].toInt(), state = activity ? Hooks::activityState(activity) : 0;
        if (state != Announced && state != Running) return;
        Label& text = countDown(icon, Hooks::activityTimeLeft(activity), {icon.button->size().width / 2, -10}, "", [activity](int left) {
            const Value& notice = GetConfig("activityHelp")["activityPre"][activity];
            // Asked at each tick, since the same clock goes on when the activity passes from
            // announced to running, and notices belong to the time before.
            if (Hooks::activityState(activity) != Announced) return;
            for (const Value& minutes : notice["interval"].items())
                if (minutes.toInt() * 60 == left)
                    ChatController::getInstance().s11011(
                        1, fill(GetConfig("msg")[notice["openMsg"].toInt()]["text"].text(), minutes.toInt()));
        });
        // Set at each update, also when the clock was running already, so the colour follows from
        // announced to running.
        text.setTextColor(state == Announced ? Color{255, 84, 84, 255} : Color{90, 226, 166, 255});
        text.setOutline(2, {86, 52, 10, 255});
    }

    void decorateWedding(Icon& icon) {
        EventIcon::sparkle(*icon.button, "openEffect", 10);
        countDown(icon, WeddingService::get()->marryOpenTime(), {45, -10}, Language::get("marry", 24)).setOutline(2, {76, 48, 30, 255});
    }

    // --- Taps

    void open(const Icon& icon) {
        const int uiId = icon.row["index"].toInt(), group = icon.row["list"].toInt(), activity = icon.row["activityId"].toInt();
        if (activity && Hooks::activityState(activity) == Announced) return Message::showMsg(Language::get("newfunc", 3));
        lastUse_ = Clock::now();
        // Opening a window may take this icon away, so the button is watched and checked again
        // before its effect is calmed.
        const Weak<Button> button = icon.button;
        // A window of its own goes before the group, so an icon that has both opens the window.
        if (uiId) openWindow(uiId, group != 0, icon.row["page"]);
        else if (group) openGroup(icon, group);
        else if (icon.name() == kWedding) WeddingService::get()->c13032();
        else Message::showMsg(Language::get("mainui", 2));
        if (button) EventIcon::calm(*button);
    }

    // Sorts out the windows that need more than their id: the daily window of a group opens
    // without a tab, the riddle gives a message until it runs, and a role without a guild is led
    // to the window for joining one.
    static void openWindow(int uiId, bool isGroup, const Value& page) {
        if (isGroup && uiId == kDailyWindow) UIManager::loadUILayer(uiId);
        else if (uiId == kRiddle && Hooks::activityState(ActivityIconId::dailyLanternRiddle) == Announced)
            Message::showMsg(Language::get("rechargeAct", 40));
        else UIManager::loadUILayer(uiId == kGuild && !RoleController::getInstance().roleBaseVo.gid ? kJoinGuild : uiId, tabOf(page));
    }

    static void openGroup(const Icon& icon, int group) {
        const auto entries = MainUIConfig::getGroupOpenList(group);
        // A list of one would just cost a tap, so its entry opens directly. Otherwise the list
        // gets the middle of the icon's lower edge, in screen coordinates; an empty group goes
        // this way too.
        if (entries.size() == 1) UIManager::loadUILayer(entries[0]["index"].toInt(), tabOf(entries[0]["page"]));
        else UIManager::loadUILayer(kIconList, group, icon.button->toScreen({icon.button->size().width / 2, 0}));
    }

    // --- Scenes

    Binding hidden() const {
        Binding below = bottomPlace_;
        // Lower by its own height: an area 120 high goes to -120 and is just out of sight.
        below.bottom = -bottom_->size().height;
        return below;
    }

    // In dungeons and boss fights their panel takes the place of the upper icons, until the player asks for the icons.
    void showScenePanels(bool animated) {
        const bool isFighting = (isInDungeon_ || isAttackingBoss_) && mode_ == MainUIMode::Skill;
        Node &icons = getControl("Panel_YouShang"), &dungeon = getControl("Panel_FuBen");
        const float right = GM::isIPhoneX() ? kNotch : 0;
        // The two panels share the upper edge and change places: one goes up by its own height
        // while the other comes down. The dungeon panel stays visible even above the screen, the
        // icons don't.
        slide(icons, {.right = right, .top = isFighting ? -icons.size().height : 0}, animated, !isFighting);
        slide(dungeon, {.right = right, .top = isFighting ? 0 : -dungeon.size().height}, animated, true);
    }

    void setDungeonPanel() {
        constexpr const char* kModule = "main.MainDungeonPanel";
        // Can be called at each change of scene: going from one such mode to another keeps the
        // panel, and outside them a missing one is nothing to remove.
        if (!isInDungeon_ && dungeonPanel_) return dungeonPanel_->removeUI(false);
        if (!isInDungeon_ || dungeonPanel_) return;
        auto panel = UIer::create(kModule);
        dungeonPanel_ = panel.get();
        getControl("Panel_FuBen").add(std::move(panel))->bind({.right = 0, .top = 0});
    }

    // The preview makes room for the icons.
    void showPreview() { getControl("ButtonHerald").setVisible(preview_.id && !isExpanded_); }

    Node *top_ = &getControl("PanelActivity1"), *bottom_ = &getControl("PanelActivity2"), *topCell_ = &getControl("ButtonTopCell"),
         *bottomCell_ = &getControl("ButtonBottomCell"), *recommendedPlace_ = &getControl("Panel_TuiJian");
    // Read before the constructor slides the area away, which binds it anew; declared after
    // bottom_, which it needs. Both directions of the slide start from this copy.
    const Binding bottomPlace_ = bottom_->binding() ? *bottom_->binding() : Binding{};
    // Kept as a member because fading in has to end at this value, not at full opacity.
    const int opacity_ = GM::isCheckingVersion() ? Backdoor::getMainIconOpacity().value_or(255) : 255;  // of the icons
    const Refresh placing_;  // once for all icons that come and go in a step
    // Must keep its size after the constructor: touch handlers and countdowns hold references to
    // its elements, and make() works out an index from an address.
    std::vector<Icon> icons_;  // by areas and lines, in their order
    std::map<std::string, Feature, std::less<>> early_;  // asked for before the unlocking was ready
    std::map<std::string, RedTip, std::less<>> tips_;  // also of icons that are not there
    int mode_ = MainUIMode::Skill;
    bool isExpanded_ = false, isInDungeon_ = false, isAttackingBoss_ = false;
    // Set by changes of mode and by taps on icons; the idle check in listen() measures from here.
    double lastUse_ = 0;
    Weak<UIer> dungeonPanel_, popup_;
    Feature preview_;
};

WINDOW("main.MainIconMenu", MainIconMenu)
