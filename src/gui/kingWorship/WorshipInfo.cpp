// The selected leader, and what visitors say of him. He himself writes his manifesto here.
#include <cmath>

#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/guild/KingWorshipController.h"
#include "engine/base/Format.h"
#include "gui/common/RoleFigure.h"

namespace {

// The window copies the selected leader when it opens and keeps to that copy. Earlier comments are
// requested at the end of the constructor and arrive as an event. A typed text or a quick phrase
// goes through post to the server, and the success event leads to commented. If the player is the
// leader himself, other texts, another length limit and other phrases apply, and what he sends is
// his manifesto.
constexpr int kRules = 52902, kShown = 20;  // a rule; comments
constexpr float kBadge = 40;  // of VIPs, before their words

const std::string& word(int number) { return Language::get("kingWorship", number); }

}  // namespace

class WorshipInfo final : public UIer {
public:
    // Without a selection the leader is an empty role, so the members can still be set up; post
    // then refuses to send.
    WorshipInfo()
        : UIer("WangZheMoBai.MoBaiXinXi"),
          leader_(worship_._currSelect.value_or(msg::WorshipRole())),
          isMe_(worship_.isMe()),
          line_(takeRow("Panel_PingLun")) {
        // The message can concern another leader, so it is compared with the selection before the
        // text changes.
        on(WORSHIP_MANIFESTO_UPDATE, [this](const msg::s14005& d) {
            if (worship_.isSelected(d.rid(), d.srv_id())) setText("Text_XuanYan", d.manifesto());
        });
        // Each comment is put at the top, which turns a batch round: a, b, c reads c, b, a from
        // above. The player's own new comment goes to the bottom instead, in commented.
        on(WORSHIP_COMMENTS_UPDATE, [this](const msg::s14006& d) {
            for (const msg::WorshipComment& one : d.comments()) list_.insert(0, lineOf(one));
        });
        on(WORSHIP_COMMENT_SUCCESS, &WorshipInfo::commented);
        on(WORSHIP_ACT_ENDED, &WorshipInfo::close);
        setControlTouch("Button_Guan", &WorshipInfo::close);
        setControlTouch("Button_WanFaJieShao", [this] { UIManager::addPanel(*this, create("DungRuleTips", Args(kRules))); });
        setControlTouch("Button_KuaiJieDianPing", [this] { quick_.setVisible(!quick_.isVisible()); });
        // Only an empty field is caught here. The selection and the waiting time are checked in
        // post, which the quick phrases use too.
        setControlTouch("Button_DianPing", [this] {
            if (field_.text().empty()) Message::showMsg(word(10));
            else post(field_.text());
        });
        field_.setPlaceholder(word(isMe_ ? 8 : 9));
        field_.setMaxLength(KingWorshipController::conf(isMe_ ? "manifesto_max_size" : "comment_max_size").toInt());
        showQuick();
        showLeader();
        // Counts the wait down on the button once a second; the direct call below fills in the
        // text without waiting for the timer.
        every(1, [this](double) { showCoolDown(); });
        showCoolDown();
        // Sent last, when the handler for the answer is in place and the list can take the lines.
        worship_.c14006(leader_.head_rid(), leader_.head_srv_id(), 1, kShown);
    }

private:
    void showLeader() {
        setText("BNT_PaiMing", std::to_string(leader_.seq()));
        setText("Text_Name_Bang", fill(word(17), leader_.guild_name()));
        setText("Text_NiCheng", leader_.head_name());
        setText("Text_XuanYan", leader_.manifesto());
        showPlayerFigure(getControl("Panel_XingXiang"), leader_.career(), KingWorshipController::looksOf(leader_));
    }

    // Fills the panel of ready phrases and leaves it hidden until its button is touched. A touched
    // phrase is posted directly and never passes through the text field.
    void showQuick() {
        quick_.setVisible(false);
        getControl<ListView>("ListView_KuaiJie")
            .fill(*takeRow("Panel_Cell"), GetConfig("worship")[isMe_ ? "manifestoData" : "commentData"].items(),
                [this](Node& row, const Value& one) {
                    setText(row, "Text_KuaiJieYu", one["comment"].text());
                    // The text is copied into the handler, which thus does not depend on the table
                    // row when the touch comes.
                    setControlTouch(row, [this, text = one["comment"].text()] {
                        quick_.setVisible(false);
                        post(text);
                    });
                });
    }

    void showCoolDown() {
        const double seconds = worship_._worshipInfo.comment_cd();
        // Rounded up, so that a rest of 0.3 seconds still reads 1 and no 0 appears while sending
        // is barred.
        setText("Text_DianPing", seconds > 0 ? fill(word(isMe_ ? 12 : 11), static_cast<int>(std::ceil(seconds))) : word(isMe_ ? 7 : 6));
        getControl<Button>("Button_DianPing").setGrey(seconds > 0);
    }

    // The common gate for typed texts and quick phrases. The greyed button does not cover the
    // phrases, so the wait is checked again here. The target is the leader for whom the window was
    // opened.
    void post(const std::string& text) {
        if (!worship_._currSelect) return Message::showMsg(word(5));
        if (worship_._worshipInfo.comment_cd() > 0) return Message::showMsg(word(isMe_ ? 13 : 14));
        worship_.c14003(leader_.head_rid(), leader_.head_srv_id(), text);
    }

    // Runs once the server has accepted the text. The field is emptied only here, so a comment
    // that was not accepted stays there to be sent again.
    void commented(const msg::WorshipComment& own) {
        showCoolDown();
        // It is no line of the list; its text is shown by the handler of WORSHIP_MANIFESTO_UPDATE.
        if (isMe_) return;  // a manifesto
        list_.push(lineOf(own));
        list_.scrollToPercent(100);
        field_.setText("");
    }

    std::unique_ptr<Node> lineOf(const msg::WorshipComment& one) {
        auto line = line_->clone();
        const bool isVip = one.vip_lv() > 0;
        auto* text = line->make<RichText>("", 20);
        // The width must be set before the height is read below, since it decides where the text
        // wraps.
        text->setWidth(line->size().width - (isVip ? kBadge : 0));
        // Names and comments are written by players and go into a rich text, so they are escaped
        // lest they act as markup. On a local worship the place of the server name stays empty.
        text->setText(worship_.isLocal() ? fill(word(15), escapeMarkup(one.name()), "", escapeMarkup(one.comment()))
                                         : fill(word(21), escapeMarkup(one.name()),
                                               escapeMarkup(KingWorshipController::serverName(one.srv_id())), escapeMarkup(one.comment())));
        // Long comments make the line grow, while short ones keep the height of the template.
        line->setHeight(std::max(line->size().height, text->size().height));
        text->bind({.left = isVip ? kBadge : 0, .bottom = 0});
        if (isVip) {
            auto* badge = line->make<Image>(ResPathManager::getVipIcon(one.vip_lv()));
            badge->setSize(kBadge - 6, kBadge - 6);
            badge->bind({.left = 0, .top = 0});
        }
        return line;
    }

    // Must stay above leader_ and isMe_: members are initialised in the order of declaration, and
    // both read it.
    KingWorshipController& worship_ = KingWorshipController::getInstance();
    const msg::WorshipRole leader_;
    const bool isMe_;
    const std::unique_ptr<Node> line_;
    ListView& list_ = getControl<ListView>("ListView_PingLun");
    Node& quick_ = getControl("Panel_KuaiJieShuRu");
    TextField& field_ = getControl<TextField>("TextField_ShuRu");
};

WINDOW("kingWorship.WorshipInfo", WorshipInfo)
