// To ask for somebody's hand, and to be asked. Couples ask again for what the other grades bring.
#include <algorithm>

#include "controls/Price.h"
#include "controls/RewardIcons.h"
#include "core/config/MarryConfig.h"
#include "core/config/TitleConfig.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/Refresh.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/system/ResPathManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/FriendsController.h"
#include "ctrl/social/MarryController.h"
#include "engine/base/Format.h"
#include "gui/chat/ChatCellManager.h"

namespace {

// Holds both sides of a proposal, with the reward filter and the price shared through the helpers
// below. MarryPropose keeps a chosen friend and a chosen grade; every tap on either changes that
// state and calls show(), which rebuilds the list and the marks. Confirming the dialog sends
// 13001, and the page closes on success. MarryAnswer works through the controller's list of
// proposals from the front, sending 13003 for the one on display and moving on when the reply
// arrives.
constexpr int kUi = 244, kFlowers = 200, kSure = 46011;
constexpr int kForBoth = 2;  // of what a grade brings: for a sex, or this

MarryController& marriage() { return MarryController::getInstance(); }

std::vector<Reward> rewardsOf(int grade) {
    std::vector<Reward> rewards;
    // Column 3 says whom the row is for. The role's own sex decides here, so the proposer and the
    // one who answers may see different rewards for the same grade.
    for (const Value& row : MarryConfig::getBridePrice(grade)["award"].items())
        if (const int sex = row.at(3).toInt(); sex == kForBoth || sex == RoleController::getInstance().roleBaseVo.sex)
            rewards.push_back(Reward::of(row));
    return rewards;
}

Price priceOf(int grade) {
    const Value& row = MarryConfig::getBridePrice(grade);
    return Price(row["is_bind"].toInt() ? "gold_bind" : "gold", row["price"].toInt64());
}

}  // namespace

class MarryPropose final : public UIer {
public:
    MarryPropose() : UIer("JieHunXiTong.TiQin"), row_(takeRow("ButtonHaoYou")) {
        setDialog();
        // Grades are counted from 1 until the config has no entry, so they must follow one another
        // without a gap, and each needs its own card in the layout.
        for (int grade = 1; MarryConfig::getBridePrice(grade); ++grade) {
            setControlTouch(cardOf(grade), [this, grade] { grade_ = grade, show(); });
            showGrade(getControl(cardOf(grade)), grade);
        }
        // Preselects the grade after the one already reached, capped at the last: with three
        // grades, 1 leads to 2, and 3 stays 3 instead of becoming 4.
        grade_ = std::min<int>(marriage().marriage.grade() + 1, static_cast<int>(MarryConfig::getBridePrices().size()));
        setControlTouch("Button_SongHua", [this] {
            if (const FriendInfo* who = chosen())
                UIManager::loadUILayer(kFlowers, OtherPlayer{.rid = who->rid, .srv_id = who->srv_id, .name = who->name});
        });
        setControlTouch("Button_TiQin", &MarryPropose::propose);
        for (const auto event : {EVENT_FRIEND_LIST_UPDATE, EVENT_FRIEND_INFO_UPDATE}) on(event, refresh_);
        on([this](const msg::s13001& d) {
            ask_.answered();
            if (d.code() == 1) close();  // couples may ask again: a second tap would pay again
        });
        on(EVENT_NETWORK_CLOSE, [this] { close(); });  // for the same reason: the answer may be lost
        on([refresh = refresh_](const msg::s13000&) { refresh(); });
        show();
    }

private:
    static std::string cardOf(int grade) { return fmt::format("Button_Dang{}", grade); }

    static void showGrade(Node& card, int grade) {
        const Value& row = MarryConfig::getBridePrice(grade);
        control<Label>(card, "Text_Ming").setText(row["type"].text());
        showPrice(control(card, "Price"), priceOf(grade));
        RewardIcons::in(control(card, "ListView_JiangLi"), rewardsOf(grade), kUi);
        control<Label>(card, "Text_ChengHao").setText("称号：" + TitleConfig::getTitleInfoByBid(row["title"].toInt())["name"].text());
        control<Label>(card, "Text_HunLi").setText(row["times"].toInt() ? fmt::format("可举办婚礼{}次", row["times"].toInt()) : "不可举办婚礼");
    }

    // Only the partner, once there is one.
    static std::vector<FriendInfo> matches() {
        std::vector<FriendInfo> all = FriendsController::getInstance().getFriendList();
        // The predicate names those to drop. A married role keeps nobody but the partner; a single
        // one loses the friends of its own career.
        std::erase_if(all, [](const FriendInfo& one) {
            return marriage().isMarry() ? !marriage().isMarryObj(one.rid, one.srv_id)
                                        : one.career == RoleController::getInstance().roleBaseVo.career;
        });
        return all;
    }
    // The pointer leads into matches_ and is good only until show() assigns that list again, so it
    // must not be stored. It is null when nobody matches rid_, as with an empty list.
    const FriendInfo* chosen() const {
        const auto found = std::ranges::find(matches_, rid_, &FriendInfo::rid);
        return found == matches_.end() ? nullptr : &*found;
    }

    void show() {
        matches_ = matches();
        // Falls back to the first match on opening, when rid_ is still 0, and whenever the chosen
        // friend has dropped out of the list. A choice that is still there survives a refresh.
        if (!chosen() && !matches_.empty()) rid_ = matches_.front().rid;
        getControl<ListView>("ListView_HaoYou")
            .fill(
                *row_, matches_,
                [this](Node& row, const FriendInfo& who) {
                    ChatCellManager::getInstance().fillFriendCell(row, who, ChatCellManager::Friends);
                    getControl(row, "ButtonMenu").setVisible(false);
                    getControl(row, "Image_XuanZhong").setVisible(who.rid == rid_);
                    // Takes the id by value, because the show() it calls replaces matches_, the
                    // list that who comes from.
                    setControlTouch(row, [this, rid = who.rid] { rid_ = rid, show(); });
                },
                &FriendInfo::rid);
        getControl("Text_Wu").setVisible(matches_.empty());
        for (int grade = 1; MarryConfig::getBridePrice(grade); ++grade)
            getControl(getControl(cardOf(grade)), "Image_XuanZhong").setVisible(grade == grade_);
        const FriendInfo* who = chosen();
        const int needed = MarryConfig::getMiscCnfByKey("marry_intimacy").toInt();
        // Intimacy matters only before the marriage: with 500 needed, a single role's friend at
        // 499 is not close enough, while the partner always is.
        const bool isClose = who && (marriage().isMarry() || who->intimacy >= needed);
        setText("Text_TiShi",
            marriage().isMarry() ? "可再次提亲，各档次的称号、奖励与婚礼皆可获得"
                : who            ? fmt::format("双方亲密度：{}/{}", who->intimacy, needed)
                                 : "");
        getControl<Button>("Button_TiQin").setGrey(!isClose);
    }

    void propose() {
        const FriendInfo* who = chosen();
        if (!who) return Message::showMsg("请先选择心仪的仙友");
        // Copies the ids and the grade now. The list may be refreshed or another card tapped while
        // the dialog is open, and the request must still match the name and price that were
        // confirmed.
        const auto send = [ask = ask_, rid = who->rid, srvId = who->srv_id, grade = grade_] {
            ask([&] { marriage().c13001(rid, srvId, grade); });
        };
        SysDialogNewBox::show(
            {.msgId = kSure, .params = {MarryConfig::getBridePrice(grade_)["price"].toText(), who->name}, .callback = send});
    }

    const std::unique_ptr<Node> row_;
    const AskOnce ask_{*this};
    std::vector<FriendInfo> matches_;
    int64_t rid_ = 0;
    int grade_ = 1;
    const Refresh refresh_{*this, [this] { show(); }};
};

// The oldest proposal that waits; after the answer the next one.
class MarryAnswer final : public UIer {
public:
    // Gives no window when nobody has proposed. The constructor goes straight to show(), which
    // takes the front of the list and needs at least one entry there.
    static std::unique_ptr<UIer> make(const Args&) { return marriage().proposals.empty() ? nullptr : std::make_unique<MarryAnswer>(); }

    MarryAnswer() : UIer("JieHunXiTong.QiuHun") {
        setDialog();
        setControlTouch("Button_WanJu", [this] { answer(false); });
        setControlTouch("Button_DaYing", [this] { answer(true); });
        // The pending request is released before the next proposal appears, since that one is
        // answered through the same ask_.
        on([this](const msg::s13003&) {
            ask_.answered();
            next();
        });
        on([this](const msg::s13000&) { next(); });  // a marriage ends the other proposals
        show();
    }

private:
    void show() {
        // A copy, so that the answer goes to the proposer on display even if the controller's list
        // changes in the meantime.
        proposal_ = marriage().proposals.front();
        const msg::MarryRole& who = proposal_.from();
        ResPathManager::getRoleHead({.career = who.career(),
            .face_id = who.face_id(),
            .rid = who.rid(),
            .srv_id = who.srv_id(),
            .imageHead = &getControl<Image>("Image_Tou")});
        setText("Text_Name", fmt::format("{}  Lv.{}", who.name(), who.lev()));
        setText("Text_Shuo", fmt::format("以“{}”为聘，愿与您共度此生。", MarryConfig::getBridePrice(proposal_.grade())["type"].text()));
        RewardIcons::in(getControl("ListView_JiangLi"), rewardsOf(proposal_.grade()), kUi);
    }
    // Reads the list afresh: it must have lost the answered proposal by now, or the same one would
    // be shown again.
    void next() { marriage().proposals.empty() ? close() : show(); }
    void answer(bool agrees) {
        ask_([&] { marriage().c13003(proposal_.from(), agrees); });
    }

    msg::s13002 proposal_;
    const AskOnce ask_{*this};
};

WINDOW("marry.MarryPropose", MarryPropose)
WINDOW("marry.MarryAnswer", MarryAnswer)
