// The love box that the partner has bought for the role, and the one that the role can buy for the partner.
#include "controls/RewardIcons.h"
#include "core/config/MarryConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "ctrl/social/MarryController.h"
#include "engine/base/Format.h"

// Draws both love boxes from the controller's shared state and sends the claims, the plea to the
// partner and the purchase. show() runs once the controls are wired and again on messages 13000
// and 13055, and it rereads the marriage and the box each time. Requests pass through ask_, which
// the replies 13056 to 13058 mark as answered; those replies do not redraw the page themselves.
class MarryBox final : public UIer {
public:
    MarryBox() : UIer("JieHunXiTong.XianXia") {
        // The award type is both the suffix of the control names and the argument of the request,
        // so the values 1 and 2 must fit both.
        for (const int type : {First, Daily})
            setControlTouch(fmt::format("Button_LingQu{}", type), [this, type] { ask_([&] { marriage_.c13056(type); }); });
        setControlTouch("Image_yuanbao",
            [] { ItemTips{.bid = MarryConfig::getMiscCnfByKey("marry_love_box_first_award").at(0).toInt(), .uiId = kUi}.show(); });
        setControlTouch("Text_QingQiu", [this] { ask_([&] { marriage_.c13057(); }); });
        setControlTouch("Btn_ChengHao", &MarryBox::buy);
        on([this](const msg::s13000&) { show(); });
        on([this](const msg::s13055&) { show(); });
        on([this](const msg::s13056&) { ask_.answered(); });
        on([this](const msg::s13057&) { ask_.answered(); });
        on([this](const msg::s13058&) { ask_.answered(); });
        RewardIcons::in(getControl("ListView_6"), Reward::list(MarryConfig::getMiscCnfByKey("marry_love_box_daily_award")), kUi);
        setText("Num1", fmt::format("绑元{}", kPrice.toInt()));
        show();
    }

private:
    enum Award { First = 1, Daily };
    static constexpr int kUi = 243, kAsks = 46009;

    void show() {
        const msg::s13055& box = marriage_.loveBox;
        const bool hasOwn = marriage_.hasLoveBox(box.own().end_time()), hasObj = marriage_.hasLoveBox(box.obj_end());
        showAward(First, hasOwn, box.own().is_first_taken());
        showAward(Daily, hasOwn, box.own().is_daily_taken());
        showDays("Text_MyDay", box.own().end_time());
        showDays("Text_ObjDay", box.obj_end());
        getControl("Row_1").setVisible(!hasOwn && marriage_.isMarry());

        const msg::MarryRole& obj = marriage_.marriage.obj();
        const bool isMan = obj.career() == 1;
        setText("Text_Name1", marriage_.isMarry() ? obj.name() : "没有仙侣");
        getControl<Image>("Image_NvJian").setPicture(isMan ? "UIImages/jiehun_jianying_nan.png" : "UIImages/jiehun_jianying_nv.png");
        getControl<Image>("Image_Nv").setPicture(isMan ? "UIImages/jiehun_tubiao_nan.png" : "UIImages/jiehun_tubiao_nv.png");
        getControl<Button>("Btn_ChengHao").setEnabled(marriage_.isMarry() && !hasObj);
    }

    // Without a box the button stays visible but disabled, as a preview. With one it is enabled
    // and carries a red point until the award is taken; then the button gives way to the mark.
    void showAward(int type, bool hasBox, bool isTaken) {
        auto& claim = getControl<Button>(fmt::format("Button_LingQu{}", type));
        claim.setVisible(!hasBox || !isTaken);
        claim.setEnabled(hasBox);
        GM::updateRedPoint(&claim, hasBox && !isTaken);
        getControl(fmt::format("Image_YiLingQu{}", type)).setVisible(hasBox && isTaken);
    }

    // Rounds up, so a started day counts as a whole one: 1 second left gives 1, 86401 seconds give
    // 2. An end that has passed is raised to 0 first and gives 0.
    void showDays(const char* label, int64_t end) {
        constexpr int64_t kDay = 86400;
        setText(label, fmt::format("剩余{}天", (std::max<int64_t>(end - GM::getCurServerTime(), 0) + kDay - 1) / kDay));
    }

    void buy() {
        // The callback holds a copy of ask_ and fetches the controller anew instead of capturing
        // this, as the dialog may be confirmed after the page has gone.
        SysDialogNewBox::show({.msgId = kAsks, .params = {kPrice.toText(), marriage_.marriage.obj().name()}, .callback = [ask = ask_] {
                                   ask([] { MarryController::getInstance().c13058(); });
                               }});
    }

    const Value& kPrice = MarryConfig::getMiscCnfByKey("marry_love_box_gold");
    MarryController& marriage_ = MarryController::getInstance();
    const AskOnce ask_{*this};
};

WINDOW("marry.MarryBox", MarryBox)
