// The mails, and what comes with them.
#include <algorithm>

#include "controls/RewardIcons.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/TimeUtils.h"
#include "ctrl/social/EmailController.h"
#include "engine/base/Format.h"

namespace {
constexpr int kUi = 507;
}

// The mails stay in the controller; the window itself keeps only chosen_, the id of the open one.
// Replies and taps on rows both end in show(), which draws everything again from the controller's
// list.
class EmailLayer final : public UIer {
public:
    EmailLayer() : UIer("HaoYouXiTong.YouJian"), row_(takeRow("Button_YouJian")) {
        on([this](const msg::s10800&) { show(); });
        on([this](const msg::s10801&) { show(); });
        on([this](const msg::s10804&) { show(); });
        on([this](const msg::s10803&) { ask_.answered(); });
        on([this](const msg::s10804&) { ask_.answered(); });
        // Only mails that are read and have nothing left to collect count, so deleting in bulk
        // passes over unread mails and uncollected items.
        const auto isOver = [](const msg::Mail& mail) { return mail.is_read() && !EmailController::hasItems(mail); };
        setControlTouch("Button_LingQu", [this] { ask_([this] { emails_.c10803({chosen_}); }); });
        setControlTouch("Button_ShanChu", [this] { ask_([this] { emails_.c10804({chosen_}); }); });
        setControlTouch("Button_QuanBuLingQu", [this] { ask_([this] { emails_.c10803(idsOf(EmailController::hasItems)); }); });
        setControlTouch("Button_ShanChuYiDu", [this, isOver] { ask_([&] { emails_.c10804(idsOf(isOver)); }); });
        show();
    }

private:
    // Collects the ids in list order, and gives an empty vector if no mail meets the condition.
    std::vector<int64_t> idsOf(const std::function<bool(const msg::Mail&)>& isMeant) const {
        std::vector<int64_t> ids;
        for (const msg::Mail& mail : emails_.getEmailList())
            if (isMeant(mail)) ids.push_back(mail.id());
        return ids;
    }

    void show() {
        const auto& mails = emails_.getEmailList();
        const auto known = std::ranges::find(mails, chosen_, &msg::Mail::id);
        // The choice survives a redraw as long as its mail is there. If mail 12 is deleted and 15
        // is now first, 15 is opened; an empty list gives 0.
        if (known == mails.end()) chosen_ = mails.empty() ? 0 : mails.front().id();
        getControl<ListView>("ListView_YouJian")
            .fill(
                *row_, mails, [this](Node& row, const msg::Mail& mail) { showRow(row, mail); }, &msg::Mail::id);
        getControl("Text_Kong").setVisible(mails.empty());
        getControl("Panel_NeiRong").setVisible(!mails.empty());
        getControl<Button>("Button_QuanBuLingQu").setEnabled(std::ranges::any_of(mails, EmailController::hasItems));
        getControl<Button>("Button_ShanChuYiDu").setEnabled(!mails.empty());
        // The search can't miss, because chosen_ was just set to a mail of this list; only the
        // empty list has to be kept out.
        if (!mails.empty()) read(*std::ranges::find(mails, chosen_, &msg::Mail::id));
    }

    void showRow(Node& row, const msg::Mail& mail) {
        setText(row, "Text_BiaoTi", mail.title());
        setText(row, "Text_ShiJian", TimeUtils::convertTimeStampToDateStr2(mail.time()));
        getControl(row, "Image_FuJian").setVisible(EmailController::hasItems(mail));
        GM::updateRedPoint(&getControl(row, "Image_TuBiao"), !mail.is_read());
        if (auto* button = dynamic_cast<Button*>(&row)) button->setSelected(mail.id() == chosen_);
        // Captures the id and not the mail, which may have left the list before the tap. Calling
        // show() moves the selection and opens the page.
        setControlTouch(row, [this, id = mail.id()] {
            chosen_ = id;
            show();
        });
    }

    void read(const msg::Mail& mail) {
        Node& page = getControl("Panel_NeiRong");
        setText(page, "Text_BiaoTi", mail.title());
        setText(page, "Text_FaJianRen", "发件人：" + mail.from_name());
        setText(page, "Text_NeiRong", mail.text());
        const bool hasItems = EmailController::hasItems(mail);  // then it stays
        // Seconds left until the mail ends: an end at 5000 and a server time of 1400 give 3600.
        setText(page, "Text_ShengYu", hasItems ? "" : TimeUtils::sec2DayOrHourMinSec(mail.end_time() - GM::getCurServerTime()) + "后删除");
        // Items no longer to be collected stay visible but dimmed, at 110 of 255.
        for (ItemIcon* icon : RewardIcons::in(getControl("List_FuJian"), Reward::list(mail.items()), kUi))
            icon->setOpacity(hasItems ? 255 : 110);
        getControl("Button_LingQu").setVisible(hasItems);
        getControl("Button_ShanChu").setVisible(!hasItems);
        // Asked only while the mail is unread, since show() comes here on each redraw and would
        // otherwise report a read mail again.
        if (!mail.is_read()) emails_.c10802(mail.id());
    }

    EmailController& emails_ = EmailController::getInstance();
    const std::unique_ptr<Node> row_;
    const AskOnce ask_{*this};
    int64_t chosen_ = 0;
};

WINDOW("friends.EmailLayer", EmailLayer)
