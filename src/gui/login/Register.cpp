// The account, where no platform SDK signs in.
#include "core/message/Message.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "engine/base/Format.h"

// Asks for an account name, starting with the stored one, and keeps what is confirmed through
// GM::setAccount. Confirming and closing both go through end, which removes the window and calls
// done_, so the opener cannot tell from the call whether the account has changed.
class Register final : public UIer {
public:
    explicit Register(const Args& args)
        : UIer("DengLuXiTong.ZhuCe"), done_(args.get<std::function<void()>>()), account_(getControl<TextField>("InputAccount")) {
        addAlertBackground();
        account_.setText(GM::getAccount());
        account_.onReturn([this] { confirm(); });
        setControlTouch("ButtonYes", &Register::confirm);
        setControlTouch("ButtonClose", &Register::end);
        getControl("ButtonClose").setVisible(!GM::getAccount().empty());  // without an account there is no way on
    }

private:
    void confirm() {
        // Blanks alone count as no account: the message appears and the window stays open.
        const std::string account = trimText(account_.text());
        if (account.empty()) return Message::showMsg("请输入账号");
        GM::setAccount(account);
        end();
    }
    void end() {
        removeUI();
        if (done_) done_();
    }

    std::function<void()> done_;
    TextField& account_;
};

WINDOW("login.Register", Register)
