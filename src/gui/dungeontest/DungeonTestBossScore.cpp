// How well the fight goes: the grade that can still be had, what it takes, and until when. A new judgement flies in large and then
// stands small at the right side of the main screen.
#include "controls/Countdown.h"
#include "core/config/DungConfig.h"
#include "core/config/GameConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/SceneExit.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "ctrl/world/DungController.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/node/Action.h"
#include "engine/node/Stage.h"

using namespace GameConfig;

namespace {

constexpr int kPraise = 9120;  // an effect
constexpr float kSmall = 0.6f;
constexpr std::string_view kBesideTime = "          ";  // where the text begins after the time
enum Text { kEndsWithGrade = 14, kEnds = 15 };  // of the section "dungeontestboss"

// What the table says of a wave. Nothing for an unknown one.
const Value& wordsOf(const msg::s11155& judged) {
    const Value &dungeon = DungConfig::getBox("evaluate")[judged.dung_bid()], &floor = dungeon[judged.floor()];
    if (!dungeon) Logger::error(::fill("没有对应的dungBox.evaluate配置,bid:%d", judged.dung_bid()));
    else if (!floor) Logger::error(::fill("没有对应的dungBox.evaluate配置,bid:%d,floor:%d", judged.dung_bid(), judged.floor()));
    return floor[judged.wave()];
}

}  // namespace

class DungeonTestBossScore final : public UIer {
public:
    explicit DungeonTestBossScore(const Args& args)
        : UIer("FuBenXiTong.ShiLianPingJia"), sample_(takeRow("Panel_dingwei1")), place_(getControl("Panel_dingwei2")) {
        const auto first = args.get<msg::s11155>();
        hasGrades_ = DungConfig::getDataByBid(first.dung_bid())["type"].toInt() != DungeonType::thunderTemple;
        sample_->setAnchor(.5f, .5f);
        place_.setVisible(false);
        setSize(Stage::size());  // already now: the first card needs its place
        judge(first);
        on(EVENT_DUNG_DEMONS_JUDGE, &DungeonTestBossScore::judge);
        on(EVENT_DUNG_CLEAR, [this](const DungeonClear& run) { conclude(run.config["bid"].toInt()); });
        on(EVENT_SCENE_MODE_CHANGE, [this](const SceneModeChange& change) {
            if (change.mode != SceneMode::dungeon) removeUI(false);
        });
    }

    void removeUI(bool sound) override {
        if (flying_) EventManager::dispatch(EVENT_MAINUI_DUNGTIMER_STATE, true);
        UIer::removeUI(sound);
    }

private:
    void judge(const msg::s11155& judged) {
        const Value& words = wordsOf(judged);
        if (!words) return;
        last_ = judged, words_ = words;
        if (docked_) describe(*docked_, false);
        if (judged.type()) fly();
        else if (!docked_) dock(addCard(false));
    }

    Node& addCard(bool isFlying) {
        Node& card = *add(sample_->clone(), level_--);  // below those that stand
        Node& area = getControl(card, "Text_miaoshu");
        auto* text = card.make<RichText>("", 32);
        text->setName("Text_Markup");
        text->setWidth(area.size().width);
        text->setAnchor(0, 1);
        text->setPosition(area.box().x, area.box().y + area.box().height);
        area.setVisible(false);
        write(card, "");
        describe(card, isFlying);
        return card;
    }

    // What the last judgement says, and how long it holds. It stays as it was where the table has no word for it.
    void describe(Node& card, bool isFlying) {
        auto& picture = getControl<Image>(card, "Image_pingjia");
        picture.setPicture(DungConfig::getGradePicture(last_.score()));
        picture.setVisible(hasGrades_);
        const auto word = [this](const char* kind) -> const std::string& {
            return words_[kind].at(static_cast<size_t>(last_.score()) - 1).text();
        };
        const auto left = static_cast<int>(last_.sec() - GM::getCurServerTime());
        if (const std::string& announced = word("flyDesc"); isFlying && !announced.empty()) write(card, announced);
        else if (left > 0) write(card, std::string(kBesideTime) + word("startDesc"), left);
        else if (const std::string& over = word("endDesc"); !over.empty()) write(card, over);
    }
    void write(Node& card, std::string_view markup, int seconds = 0) {
        getControl<RichText>(card, "Text_Markup").setText(markup);
        auto& time = getControl<Label>(card, "Text_time");
        Countdown::hide(time);
        if (seconds <= 0) return;
        time.setVisible(true);
        const auto show = [&time](int left) { time.setText(TimeUtils::sec2MinSec(left)); };
        time.setData(countDown(time, seconds, show, [show] { show(0); }));
    }

    // In from the right edge to the middle, and after a while to its place.
    void fly() {
        Node& card = addCard(true);
        const Vec2 place = dockedAt();
        card.setPosition(size().width - card.size().width / 2, place.y);
        ++flying_;
        EventManager::dispatch(EVENT_MAINUI_DUNGTIMER_STATE, false);
        card.run(Act::sequence(Act::moveTo(0.7, {size().width / 2, place.y}), Act::delay(2),
            Act::together(Act::moveTo(0.7, place), Act::scaleTo(0.7, kSmall)), Act::call([this, &card] { land(card); })));
    }
    void land(Node& card) {
        if (docked_) card.removeFromParent();  // that one shows it already
        else {
            dock(card);
            if (DungController::getInstance()._isInDung) describe(card, false);
            else conclude(last_.dung_bid());
        }
        Node& grade = getControl(*docked_, "Image_pingjia");
        auto* praise = grade.add(FrameAnimator::create(kPraise), -1);
        praise->setScale(1.7f);
        praise->bind({});
        praise->play({.loop = 0, .removeSelf = true, .speed = 180});
        if (!--flying_) EventManager::dispatch(EVENT_MAINUI_DUNGTIMER_STATE, true);
    }
    void dock(Node& card) {
        card.setScale(kSmall);
        card.setPosition(dockedAt());
        docked_ = &card;
    }
    Vec2 dockedAt() const { return place_.convert({place_.size().width / 2, place_.size().height / 2}, *this); }

    // The fight is over.
    void conclude(int dungBid) {
        if (docked_)
            write(*docked_,
                DungConfig::isTempleDungon(dungBid)
                    ? Language::get("dungeontestboss", kEnds)
                    : ::fill(Language::get("dungeontestboss", kEndsWithGrade), DungConfig::getGrade(last_.score())));
    }

    const std::unique_ptr<Node> sample_;
    Node& place_;
    bool hasGrades_ = true;
    msg::s11155 last_;
    Value words_;
    Weak<Node> docked_;
    int level_ = 999, flying_ = 0;
};

WINDOW("dungeontest.DungeonTestBossScore", DungeonTestBossScore)
