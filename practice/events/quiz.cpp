// The guessing quiz: the server's own people vote, speak and change their minds, together with the players.
#include <algorithm>
#include <numeric>

#include "core/config/QuestionConfig.h"
#include "core/system/GetConfig.h"
#include "engine/base/Format.h"
#include "practice/People.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/events/Daily.h"
#include "practice/role/Achieves.h"
#include "question.pb.h"

using Player = Practice::Player;

namespace {

// The order matters: the values index kSeconds and go out to the player as the type of the
// question. A choice is free during Vote, can be altered once during Revise and is closed in
// Reveal.
enum Stage { Vote, Revise, Reveal };
// The stages have to fill kQuestion exactly; if they were shorter together, the loop in momentOf
// would read past the last of them.
constexpr int kSeconds[] = {15, 10, 5}, kQuestion = 30;  // of the stages; together
constexpr int kPeople = 24, kFirst = 7000, kCoinBind = 5;

struct Moment {
    int64_t begin = 0, since = 0, end = 0;  // of the quiz; of the stage
    int seq = 0, bid = 0, stage = Vote;  // seq 0: no question, and the next one comes at `end`
    int answers = 0;
    std::mt19937_64 chance() const { return std::mt19937_64(static_cast<uint64_t>(begin + seq)); }  // the same one during a question
};

// Nothing about the progress of a quiz is stored: question and stage follow from the clock alone.
// 47 seconds after the beginning it is question 2, which began at 30; its vote ended at 45, so the
// stage is Revise, from 45 to 55.
Moment momentOf(Practice& practice) {
    const int count = QuestionConfig::getMisc()["publicQuesNum"].toInt();
    Moment now{.begin = beginOf(practice, kQuizActivity)};
    const int64_t passed = practice.time() - now.begin;
    if (!isRunning(practice, kQuizActivity)) now.end = now.begin;
    else if (passed < count * kQuestion) {
        now.seq = static_cast<int>(passed / kQuestion) + 1;
        const auto& bank = GetConfig("ques")["data"].entries();
        std::vector<size_t> order(bank.size());  // another one in each quiz
        std::iota(order.begin(), order.end(), 0);
        // Seeded with the beginning of the quiz, so each call during it finds the same order;
        // otherwise the question would change from call to call.
        std::ranges::shuffle(order, std::mt19937_64(static_cast<uint64_t>(now.begin)));
        // at() throws if the quiz is configured to have more questions than the bank holds.
        const auto& [bid, row] = bank[order.at(static_cast<size_t>(now.seq) - 1)];
        now.bid = static_cast<int>(parseWhole(bid, 0));
        now.answers = static_cast<int>(row["answer"].size());
        now.since = now.begin + (now.seq - 1) * kQuestion;
        for (now.end = now.since + kSeconds[Vote]; now.end <= practice.time(); now.end += kSeconds[now.stage])
            now.since = now.end, ++now.stage;
    } else now.end = nextBeginOf(practice, kQuizActivity);
    return now;
}

// For its answer to the present question.
void reward(Player& player, msg::KeptQuiz& quiz, bool hasWon) {
    auto& result = *quiz.mutable_result();
    // A question is paid once at most, and only if it was answered. Before the first question both
    // numbers are 0, which also ends here.
    if (quiz.rewarded() == quiz.seq() || !result.my_answer()) return;
    // Still 0 only until the first paid question of a quiz, so the daily task is counted once for
    // each quiz.
    if (!quiz.rewarded()) Daily::done(player, Daily::Quiz);
    quiz.set_rewarded(quiz.seq());
    RoleRecord& role = RoleRecord::of(player);
    // The division comes first and drops the remainder: with an exp_max of 1999 and a rate of 3 a
    // winner gets 9 * 3 = 27.
    const int64_t times = hasWon ? QuestionConfig::getMisc()["cardRate"].toInt() : 1, exp = role.base().exp_max() / 200 * times,
                  coin = 1000 * times;
    result.set_correct_num(result.correct_num() + hasWon);
    countForAchieve(player, AchieveConfig::Guesses, hasWon);
    result.set_exp(result.exp() + exp);
    result.set_coin(result.coin() + coin);
    role.addExp(exp);
    role.addAsset(kCoinBind, coin);
    player.send(result);
}

// What the role has done in this quiz, and with the present question. Who was away when the last one was revealed has not won it.
msg::KeptQuiz& quizOf(Player& player, const Moment& now) {
    auto& quiz = player.state<msg::KeptQuiz>();
    if (quiz.begin() == now.begin && quiz.seq() == now.seq) return quiz;
    // Has to come before the fields are reset, since it reads the old question's number and
    // answer. It does nothing if that question was already paid.
    reward(player, quiz, false);
    // Only a new quiz clears the totals; between questions of the same quiz they go on growing.
    if (quiz.begin() != now.begin) quiz.Clear();
    quiz.set_begin(now.begin);
    quiz.set_seq(now.seq);
    quiz.set_vote(0);
    quiz.set_has_changed(false);
    quiz.mutable_result()->set_my_answer(0);
    return quiz;
}

// By the server's own people: their votes, and what they chose in the end. Every answer pleases somebody, and one of them most.
struct Choice {
    int vote, last;
};
// Needs a present question, as it divides by the number of answers. The draws repeat exactly
// during a question, so notices and percentages agree without the choices being stored.
std::vector<Choice> choices(const Moment& now) {
    auto chance = now.chance();
    const auto any = [&] { return static_cast<int>(chance() % static_cast<uint64_t>(now.answers)); };
    const int favourite = any();
    std::vector<Choice> all;
    for (int i = 0; i < kPeople; ++i) {
        // The first people take one answer each. For the others the smaller of two draws leans
        // towards 0 and so towards the favourite: with four answers the offsets 0 to 3 come up
        // about 7, 5, 3 and 1 times in 16.
        const int vote = i < now.answers ? i : (favourite + std::min(any(), any())) % now.answers;
        // Those first people never change, so no answer loses its last supporter. Of the others
        // about one in four draws again, perhaps the same answer.
        all.push_back({vote + 1, (i < now.answers || chance() % 4 ? vote : any()) + 1});
    }
    return all;
}

msg::s12565 questionOf(Practice& practice, const Moment& now) {
    msg::s12565 question;
    question.set_bid(now.bid);
    question.set_seq(now.seq);
    question.set_type(now.stage);
    question.set_next_stage_ts(now.end);
    // Also the way out when there is no question, since the stage is then Vote.
    if (now.stage == Vote) return question;
    // Answers count from 1, so place 0 stays unused.
    std::vector<int> support(static_cast<size_t>(now.answers) + 1);
    int total = kPeople;
    for (const Choice& choice : choices(now)) ++support[static_cast<size_t>(now.stage == Revise ? choice.vote : choice.last)];
    for (Player* player : practice.players()) {
        const auto& quiz = quizOf(*player, now);
        // Who first answers during Revise has no vote, and is counted only in Reveal.
        const int answer = now.stage == Revise ? quiz.vote() : quiz.result().my_answer();
        if (answer) ++support[static_cast<size_t>(answer)], ++total;
    }
    for (int answer = 1; answer <= now.answers; ++answer) {
        auto* rate = question.add_answer_per_list();
        rate->set_answer(answer);
        // Rounded down, so the sum may stay below 100: 5 of 24 gives 20.
        rate->set_percent(support[static_cast<size_t>(answer)] * 100 / total);
    }
    // The answer with the least support wins, and of equals the one with the lowest number:
    // support of 9, 4, 7 and 4 makes it answer 2.
    if (now.stage == Reveal) question.set_answer(static_cast<int>(std::min_element(support.begin() + 1, support.end()) - support.begin()));
    return question;
}

msg::s12567 noticeOf(const Moment& now, const std::string& name, int answer) {
    msg::s12567 notice;
    notice.set_type(answer > 0);  // without one, somebody keeps his choice for himself
    notice.set_seq(now.seq);
    notice.set_bid(now.bid);
    notice.set_role_name(name);
    notice.set_answer(answer);
    return notice;
}

// In each second of the vote somebody speaks, later those who think again.
void speak(Player& player, const Moment& now) {
    constexpr int kSilent = 4;  // every so many
    const auto second = static_cast<int>(player.practice().time() - now.since);
    if (!now.seq || now.stage == Reveal || second < 1) return;
    // 7 and 24 share no divisor, so nobody comes up twice within a stage. The seconds start again
    // with Revise, which therefore goes through the same people in the same order as the vote did.
    const int who = (second * 7 + now.seq) % kPeople;
    const Choice choice = choices(now)[static_cast<size_t>(who)];
    if (now.stage == Vote) player.send(noticeOf(now, somebody(kFirst + who).name(), second % kSilent ? choice.vote : 0));
    else if (choice.vote != choice.last) player.send(noticeOf(now, somebody(kFirst + who).name(), choice.last));
}

// Both ends of a band belong to it, and the first that fits is taken.
std::string appraisal(int64_t seconds) {
    for (const Value& band : QuestionConfig::getMisc()["timeRateMsg"].items())
        if (band.at(0).toInt() <= seconds && seconds <= band.at(1).toInt()) return band.at(2).text();
    return "";
}

}  // namespace

PRACTICE(c12565) { player.send(questionOf(player.practice(), momentOf(player.practice()))); }
PRACTICE(c12566) { player.send(quizOf(player, momentOf(player.practice())).result()); }

PRACTICE(c12568) {
    const Moment now = momentOf(player.practice());
    msg::KeptQuiz& quiz = quizOf(player, now);
    const int openLev = QuestionConfig::getMisc()["openLev"].toInt();
    msg::s12568 answer;
    answer.set_seq(request.seq());
    answer.set_answer(request.answer());
    if (RoleRecord::of(player).base().lev() < openLev) return player.refuse(fmt::format("达到{}级后方可参与竞猜", openLev), answer);
    // Without a question now.seq is 0, which a request with seq 0 would match; hence the separate
    // test.
    if (!now.seq || request.seq() != now.seq || now.stage == Reveal) return player.refuse("本题已经截止", answer);
    // The answer later serves as an index into the support in questionOf, so it must not leave
    // this range.
    if (request.answer() < 1 || request.answer() > now.answers) return player.refuse("没有这个选项", answer);
    if (now.stage == Revise && quiz.has_changed()) return player.refuse("每题只能修改一次答案", answer);
    if (now.stage == Vote) quiz.set_vote(request.answer());
    // Stays false during Vote, where a choice may be replaced freely; the first one made in Revise
    // uses up the change.
    quiz.set_has_changed(now.stage == Revise);
    quiz.mutable_result()->set_my_answer(request.answer());
    RoleRecord::of(player).tellAll(noticeOf(now, player.role().name(), request.answer()));
    player.grant(
        now.stage == Vote ? fmt::format("选择成功，反应速度：{}", appraisal(player.practice().time() - now.since)) : "答案已修改", answer);
}

// Each stage is told as it begins.
PRACTICE_AFTER(c10102) {
    if (!player.isPlaying()) return;
    player.every(1, [&player, told = int64_t()]() mutable {
        const Moment now = momentOf(player.practice());
        // The end of the stage tells one stage from the next. As told starts at 0, a player who
        // comes in midway gets the present question at the first tick.
        if (std::exchange(told, now.end) == now.end) return speak(player, now);
        const msg::s12565 question = questionOf(player.practice(), now);
        player.send(question);
        if (msg::KeptQuiz& quiz = quizOf(player, now); now.stage == Reveal)
            reward(player, quiz, quiz.result().my_answer() == question.answer());
        else if (now.seq) player.send(quiz.result());  // the connection may have been lost since the choice, or since another question
    });
}
