// What a run has brought, as the lines of the dungeon's clear configuration say: one after another, then the way out or on.
#include "controls/Countdown.h"
#include "controls/ItemIcon.h"
#include "controls/OneByOne.h"
#include "controls/RuneIcon.h"
#include "core/config/ChapterConfig.h"
#include "core/config/DungConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/RuneConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "core/system/ResPathManager.h"
#include "core/system/SoundController.h"
#include "core/system/TimeUtils.h"
#include "ctrl/events/DoubleDungeons.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/world/DungController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"
#include "engine/ui/Box.h"

using namespace GameConfig;

namespace {

// Builds the settlement screen from the message about a finished run. The constructor walks the
// configured lines in order, and show turns each into a row, a strip of icons, a stamp, a text or
// buttons. They share delay_, a running sum of seconds: moving rows and icons start at its value
// and push it on, while stamps only read it, so the order of the lines is the order of appearance.
// The ways out and on end in requests to DungController. RuneTowerClear lets the base lay its
// lines first and then adds its own pictures.
constexpr int kUi = 321, kTooWeak = 352, kHall = 516;  // windows
constexpr int kBurst = 4007, kGlow = 4008;  // effects
constexpr int kExp = 1, kGradeS = 1;
constexpr int kLeaveSeconds = 30, kContinueSeconds = 5;
constexpr size_t kIcons = 7;
// How a line appears. The number is the first argument of the line in the configuration, so these
// values must match the data.
enum Show { AtOnce = 0, FliesIn = 1, CountsUp = 2 };
// The first number of each configured button, bound to the data in the same way.
enum ButtonKind { Leave = 1, Continue, ToRuneTower };

// Lines that tell how much of a currency came.
struct Currency {
    int kind, asset;
    const char* icon;
};
// The show method searches this table before its switch, so a kind listed here does not reach a
// case there, and a further currency needs just one more entry. The asset is the code looked up
// among the run's assets.
constexpr Currency kCurrencies[] = {
    {DungeonClearShowType::exp, kExp, "zudui_word_exp"},
    {DungeonClearShowType::coin, 5, "common_tongbi"},
    {DungeonClearShowType::sp, 22, "common_icon_qianlizhi"},
    {DungeonClearShowType::runeEssence, 23, "fuwen_jinghua"},
    {DungeonClearShowType::soul, 31, "common_icon_jinghun"},
    {DungeonClearShowType::getRuneStone, 35, "fuwen_rongheshi"},
};

std::string picture(std::string_view name, int height = 30) {
    return ::fill("<img src='UIImages/%s.png' width='30' height='%d'/>", name, height);
}
std::string word(int number) { return Language::get("dungeonclear", number); }

}  // namespace

// Serves as the plain screen and as the base for the rune tower; the protected members are what
// the derived constructor builds on.
class ClearScreen : public UIer {
public:
    explicit ClearScreen(const Args& args)
        : UIer("FuBenXiTong.ChengGongQingSuan"),
          run_(args.get<msg::s11103>()),
          row_(takeRow("Panel_Cell")),
          list_(getControl<ListView>("ListView_Show")),
          stamp_(getControl("Panel_Effect")),
          leave_(getControl("ButtonClose")),
          continue_(getControl("ButtonContinue")) {
        run_.is_pass() ? SoundController::getInstance().playSuccessSound() : SoundController::getInstance().playFailSound();
        if (!run_.is_pass()) {
            getControl<Image>("Image_qizi").setPicture("UIImages/jiesuan_qizhi_shibai.png");
            getControl<Image>("Image_jieguo").setPicture("UIImages/word_jiesuan_shibai.png");
        }
        setControlTouch(leave_, &ClearScreen::leave);
        // Both start hidden, so that the configured lines decide which way is offered.
        leave_.setVisible(false), continue_.setVisible(false);
        on(EVENT_DUNG_QUIT, &ClearScreen::close);  // the server has taken the role out
        on([this](const msg::s11100& d) {  // the next floor comes, or it does not
            // The count must stop here, or it would run out during the change of floor and take
            // the role out of the dungeon.
            if (d.code() == 1) TimerTool::remove(leaving_);
            isAsking_ = false;
        });

        const Value& dungeon = DungConfig::getDataByBid(run_.dung_bid());
        for (const Value& line : DungConfig::getClearConf(dungeon["endCalcType"].toInt()).items())
            show(line["showType"].toInt(), line["arge"]);
        // When no line has offered a button, the exit appears with its count of 30 seconds, so the
        // player is not stuck.
        if (!leave_.isVisible() && !continue_.isVisible()) showLeave(kLeaveSeconds);
        const auto& doubled = DoubleDungeons::getInstance().dailyDungDouble;
        // The mark needs both an activity that still runs and this dungeon's type among the
        // doubled ones.
        getControl("Image_ShuangBei")
            .setVisible(Hooks::activityTimeLeft(ActivityIconId::dailyDungDouble) > 0 &&
                std::ranges::find(doubled, dungeon["type"].toInt()) != doubled.end());
    }

private:
    void show(int kind, const Value& arge) {
        namespace Line = DungeonClearShowType;
        // For the tip and button lines the first argument is itself a list, and the mode goes
        // unused.
        const int mode = arge.at(0).toInt();
        if (const auto gain = std::ranges::find(kCurrencies, kind, &Currency::kind); gain != std::end(kCurrencies))
            return showGain(*gain, mode);
        switch (kind) {
            case Line::time: return showValue(kind, TimeUtils::sec2ChinaMinSec(run_.pass_time()), mode);
            case Line::monster: return showMonsters(mode);
            case Line::runeHole: return showRuneHole(mode);
            case Line::chapter: return showChapter(mode, arge.at(1).toInt());
            case Line::expUp: return showExpUp();
            case Line::item: return showItems();
            case Line::rune: return showRunes();
            case Line::score: return showGrade();
            case Line::newRecord: return showNewRecord();
            // The two floor lines take opposite cases. A run that starts and ends on floor 5 gives
            // 1-5 here and 5 with floorShow2; one from 3 to 5 gives 5 here and 1-5 there.
            case Line::floorShow: return showFloor(run_.floor() == run_.floor_start());
            case Line::floorShow2: return showFloor(run_.floor() != run_.floor_start());
            // The comparison serves as an index: the second text is for a pass value of 1, the
            // first for anything else.
            case Line::continueTips: return showTip("Text_Tishi", arge.at(0).at(run_.is_pass() == 1));
            case Line::selectReward: return showTip("Text_Xuanze", arge.at(0).at(run_.is_same_choose() != 1));
            case Line::mysteryShow: return showMystery();
            case Line::btnShow:
            case Line::scoreBtnShow:
                // Clears what earlier lines have shown, so that only buttons whose conditions hold
                // below remain visible.
                leave_.setVisible(false), continue_.setVisible(false);
                for (const Value& button : arge.items())
                    showButton(button.at(0).toInt(), button.at(1).text(), button.at(2).toInt(), kind == Line::scoreBtnShow);
        }
    }

    // --- Lines with a title and a value. What moves begins when the line before has come.

    Node& addRow(int title) {
        Node& row = *list_.push(row_->clone());
        setText(row, "Text_Title", word(title));
        return row;
    }
    // Each call adds another text to the row's panel, so it belongs to a new row and is called
    // once for it.
    RichText& valueOf(Node& row) {
        auto* value = getControl(row, "Panel_Show").make<RichText>();
        value->bind({.left = 0});
        return *value;
    }
    void showValue(int title, const std::string& markup, int mode) {
        Node& row = addRow(title);
        valueOf(row).setText(markup);
        if (mode == FliesIn) flyIn(row);
    }
    // Moves the inner panel, not the row, whose place belongs to the list. It waits unseen 130 to
    // the left, turns visible at once when its turn comes and glides back to 0. With delay_ at 0.6
    // it starts at 0.6, and the next line at 0.9.
    void flyIn(Node& row) {
        Node& inner = getControl(row, "Panel_Nei");
        inner.setPosition(-130, 0);
        inner.setOpacity(0);
        inner.run(Act::sequence(Act::delay(delay_), Act::fadeIn(0), Act::ease(Act::moveBy(0.3, {130, 0}), Ease::Out)));
        delay_ += 0.3;
    }
    // From 0 up to the number, as `text` writes it.
    void showCount(int title, int64_t end, int mode, std::function<std::string(int64_t)> text) {
        // Without counting, the final text goes through showValue, which also handles the flight.
        if (mode != CountsUp) return showValue(title, text(end), mode);
        RichText& value = valueOf(addRow(title));
        // Keeping a reference to the text is sound because the action runs on that very text and
        // ends with it. For an end of 250, a progress of 0.5 writes 125; the cast drops fractions.
        const auto count = [&value, end, text = std::move(text)](
                               Node&, float progress) { value.setText(text(static_cast<int64_t>(static_cast<double>(end) * progress))); };
        value.run(Act::sequence(Act::delay(delay_), Act::custom(1, count)));
        delay_ += 1;
    }

    void showGain(const Currency& gain, int mode) {
        const bool isExp = gain.asset == kExp;
        showCount(gain.kind, assetOf(gain.asset), mode, [icon = picture(gain.icon), isExp, record = run_.evil_exp()](int64_t number) {
            // Judged for each number on the way up, so with a record of 400 the arrow joins the
            // text as the count passes 400. A record of 0 means there is nothing to beat.
            const bool isRecord = isExp && record > 0 && number > record;
            return icon + " " + (isExp ? getShortNum(number, true) : std::to_string(number)) +
                (isRecord ? picture("common_tubiao_jiantou_shenlv") : "");
        });
    }
    void showMonsters(int mode) {
        int64_t killed = 0;
        for (const msg::KilledMon& mon : run_.mon()) killed += mon.num();
        showCount(DungeonClearShowType::monster, killed, mode, [](int64_t number) { return std::to_string(number); });
    }
    void showRuneHole(int mode) {
        // The tower data names the newest slot. For 3 the line reads 2, an arrow, 3; for 0 no slot
        // was opened and no line appears.
        const int opened = RuneConfig::getTowerData(run_.tower_id())["runePos"].toInt(), before = opened - 1;
        if (opened > 0)
            showValue(DungeonClearShowType::runeHole,
                ::fill("%s%d%s%d", picture("common_icon_fuwenkong", 33), before, picture("common_tubiao_jiantou_lan"), opened), mode);
    }
    void showExpUp() {
        const int64_t record = run_.evil_exp(), more = assetOf(kExp) - record;
        // Also keeps the division below from a record of 0. With a record of 400 and 500 gained,
        // more is 100 and the line says 25. The line fades in at delay_ without adding to it, so
        // the next one starts along with it.
        if (record <= 0 || more <= 0) return;
        auto line = std::make_unique<Node>(Size{320, 50});
        auto* text = line->make<Label>(::fill(word(DungeonClearShowType::expUp), more * 100 / record));
        text->bind({.left = 28});
        text->setOpacity(0);
        text->run(Act::sequence(Act::delay(delay_), Act::fadeIn(0.5)));
        list_.push(std::move(line));
    }

    // --- Things, one after another

    template <class Make> void showIcons(size_t count, Size cell, float size, double seconds, Make make) {
        auto strip = std::make_unique<Box>(Box::Flow::Grid);
        strip->setColumns(8);
        strip->setGap({5, 5});
        for (size_t i = 0; i < count; ++i) {
            Node* place = strip->add(std::make_unique<Node>(cell));
            // Icons start a quarter of a second apart; make is called at once, and just the
            // landing is put off.
            OneByOne::land(*make(*place, i), delay_ + static_cast<double>(i) * 0.25, size, seconds);
        }
        // Adds the time until the last icon has landed, given the 0.15 seconds that the callers
        // pass. Three icons start at 0, 0.25 and 0.5 and end at 0.65, which is 3 * 0.15 + 2 * 0.1.
        // The check matters because count is unsigned, and 0 - 1 would wrap to a huge delay.
        if (count) delay_ += static_cast<double>(count) * 0.15 + static_cast<double>(count - 1) * 0.1;
        list_.push(std::move(strip));
    }
    void showItems() {
        addRow(DungeonClearShowType::item);
        std::vector<msg::DungeonItem> items(run_.drop().begin(), run_.drop().end());
        // Pairs compare by their first part, so with greater equipment leads by score and other
        // things follow by bid. Scores 80 and 120 with bids 5 and 9 come out as 120, 80, 9, 5.
        const auto worth = [](const msg::DungeonItem& item) {
            const int bid = item.item_bid();
            const bool isEquip = ItemConfig::getItemByBid(bid) && ItemConfig::isEquipItem(bid);
            return std::pair(isEquip, isEquip ? EquipController::getEquipScore(bid) : bid);
        };
        std::ranges::stable_sort(items, std::greater(), worth);
        // Sorting comes first, so the cut at seven drops the lowest. The list may be captured by
        // reference because showIcons is done with it before it returns.
        showIcons(std::min(items.size(), kIcons), {ItemWidth, ItemHeight}, 1.5f, 0.15, [&items](Node& place, size_t i) {
            ItemIcon& icon = ItemIcon::in(place, items[i].item_bid(), {.Num = items[i].num()});
            icon.setItemTipEx(kUi);
            return &icon;
        });
    }
    void showRunes() {
        addRow(DungeonClearShowType::rune);
        std::vector<int> runes(run_.rune_id().begin(), run_.rune_id().end());
        // Ids without configuration go before the sort, which reads the quality from there.
        std::erase_if(runes, [](int id) { return !RuneConfig::getRuneInfoById(id); });
        std::ranges::stable_sort(runes, std::greater(), [](int id) { return RuneConfig::getRuneInfoById(id)["qly"].toInt(); });
        showIcons(runes.size(), RuneIconSize, 1.5f, 0.15, [&runes](Node& place, size_t i) {
            RuneIcon& icon = RuneIcon::in(place, runes[i]);
            icon.setScale(0.8f);
            icon.playQlyEffect();
            return &icon;
        });
    }

    // --- Stamps, beside the lines. A later one takes the place of the one before.

    Node& stamp(std::string_view picture, float from, float to, bool isAlone = true) {
        // Starts hidden at one scale and, once delay_ has passed, shrinks to the other. It leaves
        // delay_ as it is, so the next line does not wait for it.
        auto* mark = stamp_.make<Image>(picture);
        mark->bind({});
        mark->setScale(from);
        mark->setVisible(false);
        const auto appear = [this, mark, isAlone] {
            stamp_.setVisible(true);
            // Must come before appearing, which shows this mark again after all the children were
            // hidden.
            if (isAlone)
                for (const auto& child : stamp_.children()) child->setVisible(false);
            appearing(*mark);
        };
        mark->run(Act::sequence(Act::delay(delay_), Act::call(appear), Act::scaleTo(0.25, to)));
        return *mark;
    }
    void appearing(Node& mark) {
        mark.setVisible(true);
        // Placed behind the marks by the order of -1. The burst removes itself, and its end starts
        // the glow, which then loops.
        auto* burst = stamp_.add(FrameAnimator::create(kBurst), -1);
        burst->bind({});
        burst->play({.loop = 0, .removeSelf = true, .onComplete = [this] {
                         auto* glow = stamp_.add(FrameAnimator::create(kGlow), -1);
                         glow->bind({});
                         glow->play({.loop = 1});
                     }});
    }
    void showGrade() {
        if (const int grade = run_.evaluate(); !DungConfig::getGrade(grade).empty())
            stamp(DungConfig::getGradePicture(grade), 1.2f, 0.9f).setSize(130, 130);
    }
    void showNewRecord() {
        // A first pass counts as a record by itself; otherwise the experience must exceed the old
        // value, and an equal one is not enough.
        if (!run_.is_first_pass() && assetOf(kExp) <= run_.evil_exp()) return;
        Node& token = stamp("UIImages/common_tubiao_lingpai_hong.png", 1.5f, 1);
        token.setSize(90, 130);
        token.make<Label>(strVertical(word(51)), 20, Color{255, 255, 0})->bind({});
    }
    void showChapter(int type, int index) {
        const Value& chapter = ChapterConfig::getChapterInfoByIndex(type, index);
        const std::string& title = chapter["titleTask"].text();
        showValue(DungeonClearShowType::chapter, title, FliesIn);
        setText("Text_Ring", ::fill(word(13), title));
        // Passing false leaves the stamps that are already there in view.
        stamp(ResPathManager::getChapterIcon(chapter["icon"].text()), 1, 0.6f, false).setSize(160, 160);
    }

    // --- Words

    void showFloor(bool isRange) {
        // Floor 1 is written alone even when a range is asked for.
        setText("Text_title",
            ::fill(Language::get("dungeontips", 15), (run_.floor() > 1 && isRange ? "1-" : "") + std::to_string(run_.floor())));
    }
    void showTip(std::string_view label, const Value& text) {
        setText(label, text.text());
        getControl(label).setVisible(true);
    }
    void showMystery() {
        // A run that continues without the player gets a notice and no exit. Any other gets the
        // exit without a count, and since it is then visible, the constructor does not start one
        // either.
        if (goesOnByItself()) {
            Node& row = addRow(90);
            getControl(row, "Image_xian").setVisible(false);
            auto line = std::make_unique<Node>(Size{320, 40});
            line->make<Label>(word(91))->bind({.left = 28});
            list_.push(std::move(line));
            return;
        }
        leave_.setVisible(true);
        for (const Currency& gain : kCurrencies)
            if (gain.kind == DungeonClearShowType::exp || gain.kind == DungeonClearShowType::soul) showGain(gain, AtOnce);
    }

    // --- The way out, or on

    bool goesOnByItself() const { return run_.is_pass() == 2 && run_.evaluate() == kGradeS; }

    void showButton(int kind, const std::string& label, int seconds, bool isByGrade) {
        // A line by grade offers the exit for a pass value of 1 or a grade number above 1. With
        // pass 2 and grade 1 it stays away, and the button to go on counts down instead. Zero
        // seconds stand for the default of 30.
        if (kind == Leave && (!isByGrade || run_.is_pass() == 1 || run_.evaluate() > kGradeS)) showLeave(seconds ? seconds : kLeaveSeconds);
        if (kind == Continue && isByGrade && goesOnByItself()) {
            continue_.setVisible(true);
            countDown(
                *this, seconds ? seconds : kContinueSeconds,
                [this, label](int left) { setText(continue_, "Text_tuichu", ::fill("%s（%d）", label, left)); },
                [this] {
                    enterNext();
                    close();
                });
        }
        if (kind == Continue && !isByGrade) {
            continue_.setVisible(true);
            setControlTouch(continue_, &ClearScreen::goOn);
        }
        // The same button is reused as the way to the hall. The request to leave is handed to that
        // window as a callback instead of being sent here.
        if (kind == ToRuneTower && !RuneConfig::getBtnConNoShow(run_.tower_id())) {
            continue_.setVisible(true);
            setControlTouch(continue_, [this] {
                UIManager::loadUILayer(kHall, Tag{1, 1}, std::function<void()>([] { DungController::getInstance().c11101(true); }));
                close();
            });
        }
    }

    // Time stands still while the player asks for the next floor, and begins anew when nothing comes of it.
    void showLeave(int seconds) {
        leave_.setVisible(true);
        // A second call replaces the first count; two timers would each count and leave.
        TimerTool::remove(leaving_);
        const auto tell = [this](int left) { setText(leave_, "Text_time", ::fill("（%d）", left)); };
        // The first tick comes a second later, so the label is filled here.
        tell(seconds);
        leaving_ = every(1, [this, tell, seconds, left = seconds](double) mutable {
            const bool waits = isAsking_ || UIManager::getRunningUILayer(kTooWeak);
            // If the player asks with 12 of 30 seconds left, the next tick puts the count back to
            // 30.
            left = waits ? seconds : left - 1;
            tell(left);
            if (left <= 0) leave();
        });
    }
    void leave() {
        DungController::getInstance().c11101();
        close();
    }
    void goOn() {
        // One request at a time: further taps are ignored until the answer clears the flag.
        if (isAsking_) return;
        if (!DungController::getInstance().isInDungeon()) return close();
        enterNext();
        // With that window open, the flag stays clear so that the button works again afterwards;
        // the count is held by its own check for the window.
        isAsking_ = !UIManager::getRunningUILayer(kTooWeak);
    }
    void enterNext() {
        // Checked here too, because the automatic way on does not pass through goOn.
        if (auto& dungeons = DungController::getInstance(); dungeons.isInDungeon()) dungeons.c11100(run_.dung_bid(), 0, run_.floor() + 1);
    }

    int64_t assetOf(int code) const {
        // A currency that the run did not bring counts as 0.
        const auto asset = std::ranges::find(run_.asset(), code, &msg::DungeonAsset::type);
        return asset == run_.asset().end() ? 0 : asset->num();
    }

protected:
    // A copy of its own, since timers and touches read it long after the constructor has ended.
    const msg::s11103 run_;

private:
    // The pattern that addRow clones for each line.
    const std::unique_ptr<Node> row_;
    ListView& list_;

protected:
    Node& stamp_;
    double delay_ = 0;  // until what comes next may begin

private:
    Node &leave_, &continue_;
    Timer leaving_;
    bool isAsking_ = false;
};

// A floor of the rune tower that has opened a slot, types of runes or both: they appear beside the lines.
class RuneTowerClear final : public ClearScreen {
public:
    explicit RuneTowerClear(const Args& args) : ClearScreen(args) {
        enum Text { Slot = 11, Types, Both };
        const Value& floor = RuneConfig::getTowerData(run_.tower_id());
        const int slot = floor["runePos"].toInt();
        // The enumeration runs 11, 12, 13. Without types the slot text is used; with types, a slot
        // of 2 selects Both and a slot of 0 selects Types.
        setText("Text_Ring", Language::get("rune", floor["runeType"].empty() ? Slot : slot ? Both : Types));
        std::vector<std::string> opened;
        if (slot) opened.push_back(ResPathManager::getRunePosIcon(slot));
        for (const Value& type : floor["runeType"].items()) opened.push_back(ResPathManager::getRuneTypeIcon(type.toInt()));
        auto* row = stamp_.make<Box>(Box::Flow::Row);
        row->bind({});
        // The sum is raised before it is used, so the first picture lands 0.25 seconds after the
        // base lines are done, and each further one another 0.25 later.
        for (const std::string& picture : opened) OneByOne::land(*row->make<Image>(picture, Size{68, 80}), delay_ += 0.25);
        // Without this the panel would be shown only when a stamp appears, and such a floor need
        // not have one.
        stamp_.setVisible(true);
    }
};

WINDOW("dungeon.DungeonClear", ClearScreen)
WINDOW("rune.RuneTowerClear", RuneTowerClear)
