// One meridian: what it gives, and the pills that can open it. A tap beside it closes it.
#include "controls/AttrLines.h"
#include "controls/ItemIcon.h"
#include "core/config/CareerConfig.h"
#include "core/config/Hooks.h"
#include "core/pop/AskOnce.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIer.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/TransferController.h"
#include "gui/career/CareerLook.h"
#include "transfer.pb.h"

// Looks up one meridian by the id in the first argument, or 1 when none is given, and fills its
// name and attributes once. The rest is filled by show(), which runs again on career and bag
// events, so the state, the costs and the buttons follow what the role has. A tap on a cost's
// button sends the request through ask_, and the two server messages tell ask_ that the answer is
// there.
class MeridianTips final : public UIer {
public:
    explicit MeridianTips(const Args& args) : UIer("ZhuanZhiXiTong.JingMaiTips"), id_(args.get<int>(0, 1)) {
        setDialog(.5f);
        setText("Text_Name", row_["name"].text());
        AttrLines::show(getControl("Column_Attr"), row_["attr"]);
        const Refresh refresh(*this, [this] { show(); });
        on(EVENT_NETWORK_CAREER, refresh);
        on(EVENT_ROLE_BAG_CHANGE, refresh);
        on([this](const msg::s10660&) { ask_.answered(); });  // a refusal
        on([this](const msg::s10663&) { ask_.answered(); });
        show();
    }

private:
    void show() {
        TransferController& transfer = TransferController::getInstance();
        // Opening takes a turn that has begun and a role exactly one turn short: for turn 4
        // career_sub must be 3.
        const bool isActive = transfer.meridianIds.contains(id_),
                   isOpen = transfer.isTransfer &&
            RoleController::getInstance().roleBaseVo.career_sub == TransferController::kMeridianTurn - 1;
        const bool isNext = !isActive && isOpen && id_ == transfer.getCurActMeridianId();
        setText("Text_ZhuangTai", isActive ? "已打通" : isNext ? "可打通" : isOpen ? "需先打通前一处经脉" : "四转期间可打通");
        layout().setHeight(isActive ? 200 : isNext ? 400 : 350);
        getControl("Text_XiaoHao").setVisible(!isActive);
        getControl("Row_XiaoHao").setVisible(!isActive);
        // The layout sets how many costs are walked, up to its first missing panel. Panel 1 takes
        // entry 0 of costItems, and item 0 hides the panel.
        for (size_t i = 0; Node* cost = find(fmt::format("Panel_XiaoHao{}", i + 1)); ++i) {
            const int item = row_["costItems"].at(i).at(0).toInt();
            const int64_t held = Hooks::bagItemNum(item), needed = row_["costItems"].at(i).at(1).toInt64();
            cost->setVisible(item);
            ItemIcon::in(getControl(*cost, "Slot_XiaoHao"), item, {.Limit = {{held, needed}}}).setItemTipEx(kCareerWindow);
            auto& button = getControl<Button>(*cost, "Button_DaTong");
            button.setVisible(isNext);
            // Holding exactly the needed number is enough: 5 of 5 stays coloured, 4 of 5 turns
            // grey.
            button.setGrey(held < needed);
            setControlTouch(button, [this, &transfer, item] {
                ask_([&] { transfer.c10663(TransferController::Activate, item); });  // a second one would open the next meridian
            });
        }
    }

    const int id_;
    // Must stay below id_, since members are initialised in this order and the lookup uses the id.
    const Value& row_ = CareerConfig::getMeridianById(id_);
    const AskOnce ask_{*this};
};

WINDOW("career.MeridianTips", MeridianTips)
