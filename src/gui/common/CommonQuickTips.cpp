// A quick tip: what there is to do, and the button that does it. It tells its caller whether the button was taken.
#include "controls/ItemIcon.h"
#include "controls/ItemName.h"
#include "core/config/ItemConfig.h"
#include "core/config/MainUIConfig.h"
#include "core/pop/UIer.h"
#include "ctrl/start/NewTipsManager.h"
#include "engine/node/Action.h"

class CommonQuickTips final : public UIer {
public:
    // The arguments by place: 0 is the number of the tip, 1 the function that takes the answer, 2
    // the texts and item that replace the usual ones.
    explicit CommonQuickTips(const Args& args) : UIer("CommonUI.KuaiJieTiShi"), answer_(args.get<std::function<void(int)>>(1)) {
        bind({.right = 360, .bottom = 132});  // beside the skills and the icons
        const Value& row = MainUIConfig::getQuickTips(args.get<int>());
        getControl<Button>("Button_Yes").setTitle(row["btnText"].text());
        setTipsCustom(args.get<QuickTipCustom>(2), row);
        setControlTouch("Button_Yes", [this] { end(1); });
        setControlTouch("ButtonClose", [this] { end(0); });
        setOpacity(0);
        run(Act::fadeIn(0.2));
    }

private:
    // Each text or picture that the caller left empty comes from the config row. An item, if
    // given, has the last word: its name is written over the description set just before.
    void setTipsCustom(const QuickTipCustom& custom, const Value& row) {
        const auto either = [](const std::string& own, const Value& usual) { return own.empty() ? usual.text() : own; };
        setText("Text_Title", either(custom.title, row["title"]));
        setText("Text_Desc", either(custom.desc, row["desc"]));
        getControl<Image>("Image_Icon").setPicture(either(custom.icon, row["icon"]));
        if (!custom.itemData.bid) return;
        ItemIcon::in(getControl("Slot_Item"), custom.itemData);
        showItemName(getControl<Label>("Text_Desc"), custom.itemData.bid);
    }
    // The answer is copied and the tip closed before the call: closing may end this object and
    // answer_ with it. The code is 1 for the button that acts and 0 for closing.
    void end(int code) {
        const auto answer = answer_;
        close();
        answer(code);
    }

    std::function<void(int)> answer_;
};

WINDOW("common.CommonQuickTips", CommonQuickTips)
