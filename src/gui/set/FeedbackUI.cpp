// Where the player can tell the makers something.
#include "core/message/Message.h"
#include "core/pop/UIer.h"
#include "core/system/Language.h"
#include "core/system/SystemUtils.h"
#include "ctrl/start/GmContact.h"

class FeedbackUI final : public UIer {
public:
    FeedbackUI() : UIer("SheZhiXiTong.YiJianFanKui") {
        // A touch before the contact arrives asks again. The binding stands before ask() runs, so
        // that an answer coming at once is not overwritten by it.
        setControlTouch("Button_FuZhi", &FeedbackUI::ask);
        ask();
    }

private:
    void ask() {
        askGmContact(*this, [this](const std::string& contact) {
            setText("Text_LianXi", contact);
            getControl<Button>("Button_FuZhi").setTitle("复  制");
            // From here the same button copies. It holds its own copy of the text, as the
            // callback's parameter is a reference.
            setControlTouch("Button_FuZhi", [contact] {
                if (SystemUtils::copyContent(contact)) Message::showMsg(Language::get("set", 1));
            });
        });
    }
};

WINDOW("set.FeedbackUI", FeedbackUI)
