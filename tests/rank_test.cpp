// The rankings.
#include "core/config/GameConfig.h"
#include "ctrl/role/RankController.h"
#include "pet.pb.h"
#include "practice/People.h"
#include "practice/RoleRecord.h"
#include "practice/role/Ranks.h"
#include "rank.pb.h"
#include "tests/LostAnswer.h"

using namespace GameConfig;

namespace {

using Pages = std::vector<std::pair<int, int>>;  // boards with their pages

// The window under test shows the first three places apart from the list, so list item 0 is rank
// 4. A test looks at both the rows and the requests, since a page that is known must not be asked
// for again.
struct Ranks : testing::Test, Game {
    Ranks() { enter(60); }
    // The window starts on the Fight board, so that one needs no tap. Calling asked() at the end
    // drops the requests of the opening, and a test then counts just its own.
    void open(int board = RankType::Fight) {
        UIManager::loadUILayer(373);
        run(1);
        if (board != RankType::Fight) choose(board);
        asked();
    }
    // Boards are numbered from 1 and the list's items from 0, so board 2 is item 1.
    void choose(int board) {
        shown<ListView>("ListView_Zuo").item(static_cast<size_t>(board) - 1)->tap();
        run(1);
    }
    ListView& list() { return shown<ListView>("ListView_PaiHang"); }
    void scrollToEnd() {
        list().jumpToPercent(100);
        run(1);
    }
    std::string first(std::string_view label) { return shown("Image_num1").find<Label>(label)->text(); }
    // A missing row gives a text that matches no expectation, so the test fails with a message
    // instead of a crash.
    static std::string in(const Node* row, std::string_view label) { return row ? row->find<Label>(label)->text() : "no row"; }
    Pages asked() {  // since the last time
        Pages pages;
        for (const auto& request : requests<msg::c11800>()) pages.emplace_back(request.type(), request.page());
        return pages;
    }
};

}  // namespace

TEST_F(Ranks, ComePageByPageAndOnlyOnce) {
    open();
    EXPECT_EQ(list().items().size(), 7);  // the first three stand above
    EXPECT_EQ(in(list().item(0), "Text_xuhao"), "4");
    scrollToEnd();
    EXPECT_EQ(asked(), (Pages{{1, 2}}));
    // A page holds ten entries: two pages make 20, less the three above.
    EXPECT_EQ(list().items().size(), 17);

    // A page that comes again replaces the stored one but adds no rows to the list, which shows
    // its old rows until the board is chosen anew.
    push("s11800 { type: 1 page: 2 total_page: 7 rank_lists { rank_num: 11 name: '又来' } }");
    run(1);
    EXPECT_EQ(list().items().size(), 17);
    push("s11800 { type: 2 page: 1 total_page: 1 my_rank: 5 rank_lists { rank_num: 1 name: '别榜' } }");  // somebody else asked for it
    run(1);
    EXPECT_NE(first("Text_name"), "别榜");

    // Without an answer the end of the list stays where it is, and the second scroll must not ask
    // for page 3 again.
    practice.silent = true;
    scrollToEnd();
    scrollToEnd();
    EXPECT_EQ(asked(), (Pages{{1, 3}}));  // and waits for it
    practice.silent = false;
    choose(RankType::Level);  // known by now
    EXPECT_EQ(first("Text_name"), "别榜");
    scrollToEnd();  // it has no more
    // A board that is chosen again starts with its first page. Scrolling then brings the second
    // from memory, so item 7, after the seven of page 1, is rank 11.
    choose(RankType::Fight);
    EXPECT_EQ(list().items().size(), 7);
    scrollToEnd();
    EXPECT_EQ(in(list().item(7), "Text_juese"), "又来");  // the newer one of the two
    EXPECT_EQ(asked(), Pages{});
}

TEST_F(Ranks, APageThatGotLostComesWithTheNextConnection) {
    loseAnswer(*this, [&] { open(); });
    EXPECT_EQ(list().items().size(), 7);
    loseAnswer(*this, [&] { scrollToEnd(); });
    EXPECT_EQ(list().items().size(), 17);
    // Seven pages hold 61 entries, six full ones and a single entry on the last, and 61 less three
    // leaves 58.
    for (int page = 3; page <= 7; ++page) scrollToEnd();
    EXPECT_EQ(list().items().size(), 58) << "and three above";
}

TEST_F(Ranks, TellWhatEachBoardIsAbout) {
    // The name that the tower's board puts before the floor. Its key has to be the value used in
    // the case below.
    table("rune", R"({"tower": {"34": {"name": "镇妖塔"}}})");
    // Each case gives the sort key and its extra, then the two texts of a row. A level of 372
    // shows as 2, an efficiency of 100 as 100 * 60 = 6000 an hour, and a pet shows its extra as
    // the stage, with its name in the second column.
    const struct {
        int board;
        int64_t value, extra;
        const char *shown, *second;
    } kCases[] = {
        {RankType::Fight, 5000, 0, "5000", "无帮派"},
        {RankType::Level, 372, 0, "2", "游侠"},
        {RankType::Mount, 2, 7, "2阶7级", "青牛"},
        {RankType::Pet, 10001, 3, "3阶", "鲲鹏"},
        {RankType::RuneTower, 34, 0, "镇妖塔4层", "777"},
        {RankType::Achieve, 12, 0, "12", "游侠"},
        {RankType::Effciency, 100, 0, "6000/时", "777"},
        {RankType::GetFlowers, 99, 3, "99", "3"},
    };
    for (const auto& c : kCases) {
        SCOPED_TRACE(c.board);
        const std::string entry = fmt::format("career: 1 power: 777 sort_key: {} sort_key_extra: {}", c.value, c.extra);
        // The answer must be ready before the board is asked for. Rank 1 fills the place above and
        // rank 4 the first row of the list, both with the same entry. No my_rank is sent, so the
        // player counts as unranked.
        practice.answerOnce("c11800",
            fmt::format("s11800 {{ type: {} page: 1 total_page: 1 my_value: {} my_value_extra: {} rank_lists {{ rank_num: 1 {} }} "
                        "rank_lists {{ rank_num: 4 {} }} }}",
                c.board, c.value, c.extra, entry, entry));
        // Fight has to be the first case, as it opens the window in which the others are chosen.
        if (c.board == RankType::Fight) open();
        else choose(c.board);
        EXPECT_EQ(in(list().item(0), "Text_zhanli"), c.shown);
        EXPECT_EQ(in(list().item(0), "Text_zhiye"), c.second);
        EXPECT_EQ(first("Text_shuzi"), c.shown);
        EXPECT_EQ(text("Text_zhanli1"), c.shown);
        EXPECT_EQ(text("Text_xuhao1"), "未上榜");
        EXPECT_EQ(isShown("Button_ShuoMing"), c.board == RankType::GetFlowers);
        // The comparison turns the bool into a number: one child for the flowers, none for the
        // other boards.
        EXPECT_EQ(shown("PanelChengHao").children().size(), c.board == RankType::GetFlowers);
    }
}

TEST_F(Ranks, ATouchShowsThePlayer) {
    const msg::SceneRole other = somebody(7);
    // Three kinds of place in one answer: another player at 1, the role itself at 2, and nobody at
    // 3. Just the first may lead to a request for a player's data.
    practice.answerOnce("c11800",
        fmt::format("s11800 {{ type: 1 page: 1 total_page: 1 rank_lists {{ rank_num: 1 rid: {} srv_id: '1' name: '{}' }} rank_lists {{ "
                    "rank_num: 2 rid: {} srv_id: '{}' }} }}",
            other.rid(), other.name(), player().role().rid(), record().base().srv_id()));
    open();
    EXPECT_EQ(shown("Image_num3").find<Label>("Text_name")->text(), "虚位以待");
    tap("Image_num3");
    tap("Image_num2");  // the role itself
    run();
    EXPECT_TRUE(requests<msg::c10209>().empty());
    tap("Image_num1");
    run(.5);
    EXPECT_EQ(text("Text_Name"), other.name());
}

TEST_F(Ranks, CountWhatThePlayersDo) {
    std::map<int, msg::s11805> own;
    EventManager::on(*this, EVENT_OPEN_SERVER_RANK, [&](const msg::s11805& d) { own[d.type()] = d; });
    // Asks and hands back the latest answer for this board. If none has come, the map makes an
    // empty message, whose numbers read 0.
    const auto ask = [&](int board) {
        RankController::getInstance().c11805(board);
        run();
        return own[board];
    };
    EXPECT_EQ(ask(RankType::dailyConsume).my_rank(), 0);
    RoleRecord& role = record();
    role.addAsset(2, 10'000'000);
    role.pay(2, 9'000'000);
    EXPECT_EQ(ask(RankType::dailyConsume).my_rank(), 1);
    // What counts is the 9,000,000 spent, not the 10,000,000 received.
    EXPECT_EQ(ask(RankType::dailyConsume).my_value(), 9'000'000);
    countForRank(player(), RankType::SendFlowers, 70);
    EXPECT_GT(ask(RankType::SendFlowers).my_rank(), 50);
    EXPECT_EQ(ask(RankType::openLevel).my_value(), 60);

    auto& pets = player().state<msg::s10701>();
    pets.clear_pets();
    for (const auto& [bid, stage] : {std::pair(10000, 1), {10007, 9}, {10003, 2}}) {
        msg::PetImage& pet = *pets.add_pets();
        pet.set_bid(bid);
        pet.set_stage(stage);
    }
    // The pet beside the role is the weakest of the three, so a ranking that took this one would
    // report 10000 with stage 1 instead of 10007 with 9.
    role.all.set_pet_bid(10000);
    EXPECT_EQ(ask(RankType::Pet).my_value(), 10007) << "the best one, whoever is beside the role";
    EXPECT_EQ(ask(RankType::Pet).my_value_extra(), 9);
}

TEST_F(Ranks, TheDaysLeaderStaysASecret) {
    // Just this one activity has rewards, for the places 3 and 1, and any other gets an empty
    // list.
    placeRewards.provide(*this, [](int activityId) {
        return activityId == ActivityIconId::dailyConsumeRank
            ? PlaceRewards{{3, {{.bid = 23200, .num = 1}}}, {1, {{.bid = 23200, .num = 3}}}}
            : PlaceRewards{};
    });
    UIManager::addTipLayer(UIer::create("rechargereward.DailyConsumeRank"));
    run();
    const auto name = [this](size_t row) { return in(shown<ListView>("ListView_LieBiao").item(row), "Text_JueSe"); };
    const std::string own = fmt::format("rid: {} srv_id: '{}'", player().role().rid(), record().base().srv_id());
    // The argument first holds the identity of the leader, as that decides whether the name 甲 may
    // show. The second place is named openly, and the third comes without a name.
    const auto tell = [&](int board, const std::string& first) {
        push(
            fmt::format("s11800 {{ type: {} page: 1 rank_lists {{ rank_num: 1 name: '甲' {} }} rank_lists {{ rank_num: 2 name: '乙' }} "
                        "rank_lists {{ rank_num: 3 }} }}",
                board, first));
        run();
    };
    tell(RankType::dailyConsume, "rid: 5");
    EXPECT_EQ(name(0), "神秘仙友");
    EXPECT_EQ(name(1), "乙");
    // The role leads here, but on a board that this window is not about, so the secret must stand.
    tell(RankType::dailyRecharge, own);  // another board
    EXPECT_EQ(name(0), "神秘仙友");
    tell(RankType::dailyConsume, own);
    EXPECT_EQ(name(0), "甲");
}
