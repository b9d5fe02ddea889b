// The mystery floors: a path that climbs through the group of the next floor, what each brings, and what the next ones unlock.
#include "controls/RewardIcons.h"
#include "core/config/DungConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/world/DungController.h"
#include "engine/base/Format.h"
#include "gui/dungeon/DungeonTab.h"

// Shows a path of floors, the rewards of the floor whose page is open and the unlocks ahead, and
// enters or sweeps. All of it hangs on passed_ and next_, which are read once when the window is
// made: floors up to passed_ are done, next_ is the one to try, and those above it are marked as
// locked. Turning a page leads through onPage() to showRewards(). The runs may arrive later and
// are drawn again on EVENT_DUNG_COUNT.
class DungeonMystery final : public DungeonTab {
public:
    DungeonMystery()
        : DungeonTab("FuBenXiTong.XiangYaoMiJing", GameConfig::DungeonType::mystery), path_(getControl<PageView>("PageView_1")) {
        static constexpr int kRules = 48101;
        askRuns();
        on(EVENT_DUNG_COUNT, &DungeonMystery::showRuns);
        setControlTouch("Image_jieshao", [] { UIManager::addTipLayer(UIer::create("DungRuleTips", Args(kRules))); });
        setControlTouch("Button_xia", [this] { path_.showPage(path_.page() - 1); });
        setControlTouch("Button_shang", [this] { path_.showPage(path_.page() + 1); });
        setControlTouch("Btn_SaoDang", &DungeonMystery::sweepFloor);
        setControlTouch("Btn_TiaoZhan", [this] { enter(); });
        // This stays the dungeon of the next floor whatever page is open; sweepFloor() passes it
        // to askSweep().
        dungeon = floorOf(next_)["dungBid"].toInt();
        showRuns();
        showPath();
        showUnlocked();
    }

private:
    static constexpr int kIcons = 481;
    static const Value& floors() { return DungConfig::getBox("demon"); }
    static const Value& floorOf(int number) { return floors()[number]; }

    void showRuns() {
        // Nothing is written until the count is known, and a count below zero shows as 0.
        if (const auto today = runs.today()) setText("Text_cishu", fmt::format("{}/{}", std::max(today->left, 0), today->most));
    }

    void showPath() {
        constexpr int kNext = 9116, kLocked = 9115;  // effects
        const Value& group = DungConfig::getMysteryClass(next_);
        const auto& numbers = group["floor"].items();
        const auto row = takeRow("Panel_1");
        if (numbers.empty()) return;
        setText(getControl("Image_XinXi"), "Text", group["name"].text());
        path_.fill(*row, numbers, [&](Node& page, const Value& its) {
            const int number = its.toInt();
            Node& tile = getControl(page, "Image_luzi");
            setText(tile, "Text_cengshu", floorOf(number)["name"].text());
            getControl(tile, "Image_tiaozhan").setVisible(floorOf(number)["flag"].toInt() == 1);
            // The first floor of the group goes without Image_1 and the last without Image_2; a
            // group of one floor has neither.
            getControl(page, "Image_1").setVisible(its != numbers.front());
            getControl(page, "Image_2").setVisible(its != numbers.back());
            // Passed floors get no effect. Once the top floor is passed, next_ equals passed_ and
            // no page gets one.
            if (number <= passed_) return;
            auto* effect = tile.add(FrameAnimator::create(number == next_ ? kNext : kLocked));
            effect->bind({.shift = {0, number == next_ ? 60.0f : 40.0f}});
            effect->play();
        });
        // numbers is captured by value, as the callback runs after this method has returned.
        path_.onPage([this, numbers](int page) { showRewards(numbers[static_cast<size_t>(page)].toInt()); });
        showRewards(next_);
        // The page is turned in a later step, so showRewards() is called above without waiting for
        // it. The index is the place of next_ in its group: in a group of 11 to 15 with 13 next,
        // it is 2.
        after(0, [this, at = static_cast<int>(std::ranges::find(numbers, Value(next_)) - numbers.begin())] { path_.showPage(at); });
    }

    void showRewards(int number) {
        const Value& floor = floorOf(number);
        setText("Text_jiangli", fill(Language::get("dungeon", 7), floor["name"].text()));
        getControl("Image_8").setVisible(number <= passed_);
        std::vector<Reward> rewards;
        // Each asset is a pair: the code of a currency, turned into an item id for its icon, and
        // the amount.
        for (const Value& asset : floor["assets"].items())
            rewards.push_back({.bid = GameConfig::MoneyCodeMap(asset.at(0).toInt()).itemBid, .num = asset.at(1).toInt64()});
        RewardIcons::in(*this, "Image_jiangli{}", rewards, kIcons);
    }

    // The nearest floor that unlocks something.
    void showUnlocked() {
        // The first value of an unlock says its kind: 1 names a position, 2 a position and, in the
        // third value, its stage. Another kind leaves the text empty.
        enum { Position = 1, Stage };
        // Climbs from the next floor to the first that unlocks something: with 12 next and nothing
        // before 15, it shows 15. Asking for number + 1 makes it stop at the top floor, even if
        // that one unlocks nothing.
        int number = next_;
        while (floorOf(number)["unlock"].empty() && floorOf(number + 1)) ++number;
        setText("Text_jiesuoceng", fill(Language::get("dungeon", 8), floorOf(number)["name"].text()));
        getControl<ListView>("ListView_2").fill(*takeRow("Panel_2"), floorOf(number)["unlock"].items(), [this](Node& row, const Value& one) {
            const int kind = one.at(0).toInt();
            const std::string position = GameConfig::EquipPosName(one.at(1).toInt());
            std::string text;
            if (kind == Position) text = ::fill(Language::get("dungeon", 9), position);
            if (kind == Stage) text = ::fill(Language::get("dungeon", 10), position, one.at(2).toInt());
            getControl<RichText>(row, "Text").setText(text);
        });
    }

    // Does nothing while the count of runs is unknown. Before the first floor is passed next_ is
    // 1, so there is nothing to sweep yet.
    void sweepFloor() {
        const auto today = runs.today();
        if (!today) return;
        if (today->left <= 0) return Message::showMsg(Language::get("dungeon", 12));
        if (next_ <= 1) return Message::showMsg(Language::get("dungeon", 11));
        askSweep(dungeon, kIcons, 0);
    }

    PageView& path_;
    const int passed_ = DungController::getInstance().mysteryFloor;
    // There is no floor after the last, so next_ then stays on passed_. It reads passed_, which
    // must therefore be declared before it.
    const int next_ = floorOf(passed_ + 1) ? passed_ + 1 : passed_;
};

WINDOW("dungeon.DungeonMystery", DungeonMystery)
