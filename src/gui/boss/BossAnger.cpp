// How angry the role has made the master of this map: he remarks on it, and in the end counts the seconds until it must leave.
#include "boss.pb.h"
#include "core/config/BossConfig.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"

class BossAnger final : public UIer {
public:
    explicit BossAnger(const Args& args) : UIer("DaBaoXiTong.DiFuDiTu"), bubble_(getControl("Image_qipao")) {
        setLayerType(LT_DIALOG);
        bind({.right = 120, .bottom = 380});
        text_ = bubble_.make<RichText>("", 22);
        // Leaves room for the margin that say adds again around the text: with kEdge at 40, a text
        // 200 wide gets a bubble 240 wide.
        text_->setWidth(bubble_.size().width - kEdge);
        text_->bind({});
        if (isOn(BossConfig::getRelic())) getControl<Image>("Image_yanwang").setPicture("UIImages/dabao_boss_jinchi.png", true);
        on(EVENT_WORLD_BOSS_ANGER_UPDATE, &BossAnger::show);
        show(args.get<msg::s10905>());
    }

private:
    static constexpr float kEdge = 40;
    static constexpr double kPop = 0.1, kShown = 3;
    static bool isOn(const Value& map) { return SceneController::getInstance().sceneBid == map["mapBid"].toInt(); }

    void show(const msg::s10905& d) {
        getControl<ProgressBar>("LoadingBar_nuqi")
            .setPercent(100.f * static_cast<float>(d.anger_point()) / static_cast<float>(BossConfig::getMisc()["hellAngerMax"].toInt()));
        setText("Text_Num", std::to_string(d.anger_point()));
        const std::string& words = GetConfig("msg")[d.msg_id()]["text"].text();
        // A positive time starts the countdown, even without words. Otherwise the remark pops up,
        // stays for kShown seconds and shrinks away, and an empty one shows no bubble.
        if (d.time() > 0) countDown(words, d.time());
        else if (!words.empty()) {
            say(words);
            pop(Act::sequence(Act::scaleTo(kPop, 1), Act::delay(kShown), Act::scaleTo(kPop, 0), Act::hide()));
        }
    }

    void countDown(const std::string& words, int64_t since) {
        // A start that lies ahead of the clock counts as now, so the count never begins above
        // hellAngerSec. With 30 seconds and now at 1000, a start of 990 ends at 1020 and leaves
        // 20, while 1005 ends at 1030 and leaves 30.
        const int64_t now = GM::getCurServerTime(), seconds = BossConfig::getMisc()["hellAngerSec"].toInt(),
                      end = std::min(since, now) + seconds;
        say(fill(words, std::max<int64_t>(0, end - now)));
        if (!words.empty()) pop(Act::scaleTo(kPop, 1));
        // A running timer keeps the words and the end it was started with; a further message only
        // changes the bubble until the next tick.
        if (leaving_) return;
        leaving_ = every(1, [this, words, end](double) {
            const int64_t left = end - GM::getCurServerTime();
            // Zero is still shown; the end comes with the first tick below it.
            if (left >= 0) return say(fill(words, left));
            bubble_.stopActions();
            bubble_.setVisible(false);
            // Only these two maps have a closing prompt; elsewhere the bubble just disappears.
            const char* prompt = isOn(BossConfig::getHell()) ? "roledead.RoleDeadBossHell"
                : isOn(BossConfig::getRelic())               ? "roledead.RoleDeadBossThree"
                                                             : nullptr;
            if (prompt) UIManager::addTipLayer(create(prompt, Args(2)));
            TimerTool::remove(leaving_);
        });
    }

    void say(const std::string& words) {
        text_->setText(words);
        bubble_.setSize({text_->size().width + kEdge, text_->size().height + kEdge});
    }
    // Stops the earlier actions first, or the delayed hide of the last remark would take the new
    // one away too. The scale starts at 0 so that the bubble grows.
    void pop(ActionRef action) {
        bubble_.stopActions();
        bubble_.setScale(0);
        bubble_.setVisible(true);
        bubble_.run(std::move(action));
    }

    Node& bubble_;
    RichText* text_;
    Timer leaving_;
};

WINDOW("boss.BossAnger", BossAnger)
