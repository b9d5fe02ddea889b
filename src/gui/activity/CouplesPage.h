// The page of a title that couples win by marrying: the title with its power, and who has won it so far.
//
//     struct OpenServerMarry final : CouplesPage {
//         OpenServerMarry() : CouplesPage("KaiFuKuangHuan.WanMeiQingRen", 0, GetConfig("open")["misc"]["marryOpenTitle"].toInt()) {
//             on([this](const msg::s13070& d) { showCouples(d.list()); });
//             OpenServerController::getInstance().c13070();
//         }
//     };
//
// Its layout is an Include of XianShiHuoDong.JieHunChengHao.
#pragma once

#include "gui/activity/ActivityPage.h"
#include "rechargeact.pb.h"

// The button "前往结婚", also of other pages about weddings.
void leadToMarriage(UIer& page);

class CouplesPage : public ActivityPage {
protected:
    CouplesPage(std::string_view layout, int activity, int title);
    void showCouples(const google::protobuf::RepeatedPtrField<msg::Couple>& couples);

private:
    const std::unique_ptr<Node> row_;
};
