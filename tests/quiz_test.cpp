// The guessing quiz, against the people of the practice server.
#include <gmock/gmock.h>

#include "core/pop/MainEvents.h"
#include "ctrl/events/DailyController.h"
#include "ctrl/events/QuestionController.h"
#include "ctrl/social/ChatController.h"
#include "practice/RoleRecord.h"
#include "question.pb.h"
#include "tests/Game.h"

namespace {

// Question n, counted from 1, starts at kBegin + (n - 1) * 30, so a round of 15 is over after 450
// seconds.
constexpr int64_t kBegin = 1'530'000'060, kQuestion = 30;  // a minute after the start of the server
enum { Voting = 1, Revising = 16, Revealed = 26 };  // seconds of a question

// A test starts early in the first question with the quiz window open. The helpers read what the
// scene shows, not the controller's data.
struct Quiz : testing::Test, Game {
    Quiz() {
        enter(120);
        run(static_cast<double>(kBegin - practice.time()) + 1);
        tap("BtnXiYouCaiCai");  // while the activity runs
        run(0.5);
    }
    Button& option(int number) { return shown<Button>(fmt::format("Button_daan{}", number)); }
    bool isShownOn(int number, const char* part) { return option(number).find(part)->isShown(); }
    int selected() {
        return optionWhere([](const Button& button) { return button.isSelected(); });
    }
    int winner() {
        return optionWhere([](const Button& button) { return button.find("Image_answer")->isShown(); });
    }
    // Looks from option 4 down and stops at the first that fits, so the highest number wins if
    // several do. It uses find, as an option may be hidden, but the four buttons must exist.
    static int optionWhere(bool (*fits)(const Button&)) {  // 0: none
        int number = 4;
        while (number && !fits(*Stage::scene()->find<Button>(fmt::format("Button_daan{}", number)))) --number;
        return number;
    }
    // The map sorts by rate, so its first entry is the lowest. A later option overwrites an equal
    // rate: with 4 and 2 both at 10, the result is 2. At least one option must be shown.
    int rarest() {  // by the support that shows
        std::map<int, int> byRate;
        for (int number = 4; number; --number)
            if (const auto* button = Stage::scene()->find(fmt::format("Button_daan{}", number)); button->isShown())
                byRate[std::stoi(button->find<Label>("Text_gailv")->text())] = number;
        return byRate.begin()->second;
    }
    // Goes to half a second past the given second, in the next question if this one is beyond it.
    // At second 20, runTo(16) runs (16 + 30 - 20) % 30 = 26 seconds and a half.
    void runTo(int second) { run(static_cast<double>((second + kQuestion - (practice.time() - kBegin) % kQuestion) % kQuestion) + 0.5); }
    // Puts a question on without waiting for the server's timetable. Stage 0 is the vote, 1 the
    // time for changing it.
    void ask(int bid, int seq, int stage = 0) {
        push(fmt::format("s12565 {{ bid: {} seq: {} type: {} next_stage_ts: {} }}", bid, seq, stage, practice.time() + 10));
    }
    size_t notices() { return shown<ListView>("ListView_notice").items().size(); }
};

}  // namespace

TEST_F(Quiz, LetsThePlayerThinkAgainOnce) {
    runTo(Voting);
    tap("Button_daan1");
    run();
    EXPECT_EQ(toast(), "选择成功，反应速度：惊人");
    EXPECT_EQ(selected(), 1);
    EXPECT_FALSE(isShownOn(1, "Image_zhichi"));
    run(5);
    EXPECT_GT(notices(), 3u);  // the others speak
    EXPECT_FALSE(isShown("Text_5"));

    runTo(Revising);
    EXPECT_EQ(selected(), 1);
    EXPECT_TRUE(isShownOn(1, "Image_zhichi"));
    // Reading the requests also empties their record, so the check below sees just what the next
    // tap sends.
    requests<msg::c12568>();
    tap("Button_daan1");
    run();
    EXPECT_TRUE(requests<msg::c12568>().empty());  // it is chosen already
    tap("Button_daan2");
    run();
    EXPECT_EQ(selected(), 2);
    tap("Button_daan3");
    run();
    EXPECT_EQ(toast(), "每题只能修改一次答案");
    EXPECT_EQ(selected(), 2);

    runTo(Revealed);
    EXPECT_FALSE(option(3).isTouchable());
    EXPECT_TRUE(winner());
}

TEST_F(Quiz, RemembersTheVoteAfterALostConnection) {
    runTo(Voting);
    tap("Button_daan2");
    run();
    practice.cut();
    run(8);
    EXPECT_FALSE(isShownOn(2, "Image_zhichi")) << "still the vote";
    EXPECT_EQ(selected(), 2);
    practice.cut();
    // From about second 10 of the first question, 36 seconds lead to about second 16 of the
    // second, and runTo goes on to second 18. A few seconds more would land in the third.
    practice.step(kQuestion + 6);
    runTo(Revising + 2);
    EXPECT_EQ(text("Text_TiHao"), "第2/15题");
    EXPECT_EQ(selected(), 0) << "that was the last question";
}

TEST_F(Quiz, IsWonByTheFewest) {
    const int64_t exp = record().all.assets().exp();
    QuestionController::getInstance().openGuessGm = true;  // it votes by itself
    int won = 0;
    run(kQuestion);
    for (int i = 0; i < 6; ++i) {
        runTo(Revising);
        EXPECT_TRUE(selected());
        // The support that shows now may still shift before the end, so the test asks for one win
        // at least, not for six.
        option(rarest()).tap();
        runTo(Revealed);
        won += selected() == winner();
    }
    EXPECT_EQ(text("Text_zhunquelv"), fmt::format("{}/15", won));
    EXPECT_GT(won, 0);
    EXPECT_EQ(DailyController::getInstance()._actList[1001], 1);  // it has taken part today
    EXPECT_GT(record().all.assets().exp(), exp);
    run(static_cast<double>(kBegin + 15 * kQuestion - practice.time()) + 1);
    EXPECT_TRUE(isShown("Text_jieshao"));  // it is over
    EXPECT_THAT(text("Text_shua"), testing::MatchesRegex("距离下一题还有.*分.*"));
    EXPECT_FALSE(isShown("Panel_DaTiQuYu"));
}

TEST_F(Quiz, TakesNoAnswersToAQuestionThatItLacks) {
    ask(1001, 3);
    EXPECT_EQ(text("Text_TiHao"), "第3/15题");
    EXPECT_TRUE(option(1).isTouchable());
    // A bid without a question locks the options until a known one comes.
    ask(99, 4);
    EXPECT_EQ(text("Text_TiHao"), "第3/15题");  // it stands, but
    EXPECT_FALSE(option(1).isTouchable());
    ask(1002, 5);
    EXPECT_TRUE(option(1).isTouchable());
}

TEST_F(Quiz, IsAnnouncedAMinuteBefore) {
    tap("ButtonClose");
    // Declared before the owner of the handler that writes into it, so it is destroyed after that
    // owner.
    std::vector<std::string> lines;
    Owner chat;
    EventManager::on(chat, EVENT_CHAT_SYSTEM, [&lines](const SystemLine& line) { lines.push_back(line.msg); });
    ChatController::getInstance().setChannelShielding(GameConfig::ChatChannel::system, true);
    run(600);
    EXPECT_THAT(lines, testing::Not(testing::Contains(testing::HasSubstr("后开启")))) << "nobody wants to know";
    ChatController::getInstance().setChannelShielding(GameConfig::ChatChannel::system, false);
    run(static_cast<double>(kBegin + 900 - practice.time()));
    EXPECT_THAT(lines, testing::Contains("西游猜猜猜将在1分钟后开启，请各位道友做好准备！"));
}

TEST_F(Quiz, KeepsTheNewestNotices) {
    ask(1001, 1);
    // One more than the list keeps, with markup in the name that has to appear as plain text.
    for (int i = 0; i < 21; ++i) push("s12567 { type: 1 bid: 1001 seq: 1 role_name: '<b>悟空' answer: 1 }");
    EXPECT_EQ(notices(), 20u);
    EXPECT_THAT(dynamic_cast<RichText&>(*shown<ListView>("ListView_notice").item(0)).plainText(), testing::StartsWith("<b>悟空：我选"));
    // The new stage empties the list, and the same message then appears without name or answer.
    ask(1001, 1, 1);
    EXPECT_EQ(notices(), 0u);
    push("s12567 { type: 1 bid: 1001 seq: 1 role_name: '悟空' answer: 1 }");
    EXPECT_EQ(dynamic_cast<RichText&>(*shown<ListView>("ListView_notice").item(0)).plainText(), "有人悄悄改了主意……");
}
