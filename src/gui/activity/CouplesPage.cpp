/*
 * Shows a title with its power, a button to the marriage window and the couples, numbered in the
 * order in which they are passed. The constructor fills the fixed parts; showCouples can run again
 * with each new list, for which row_ is kept.
 */
#include "gui/activity/CouplesPage.h"

#include "controls/RankList.h"
#include "core/config/Hooks.h"
#include "core/figure/TitleItem.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"

void leadToMarriage(UIer& page) {
    // The feature is checked at the tap, so one that opens while the page is shown works at once.
    page.setControlTouch("Button_QianWang", [] {
        constexpr int kFeature = 14, kMarriage = 243;
        if (Hooks::isFunctionOpenById(kFeature)) UIManager::loadUILayer(kMarriage);
        else Message::showMsg(Language::get("common", 4));
    });
}

CouplesPage::CouplesPage(std::string_view layout, int activity, int title) : ActivityPage(layout, activity), row_(takeRow("Image_24")) {
    TitleItem::in(getControl("PanelChenHao"), title);
    setText("ZhanLiNum", std::to_string(GetConfig("open")["misc"]["marryOpenTitlePower"].toInt64()));
    leadToMarriage(*this);
}

void CouplesPage::showCouples(const google::protobuf::RepeatedPtrField<msg::Couple>& couples) {
    getControl("Text_KongBaiZhanShi").setVisible(couples.empty());
    // The counter starts at 0 with each call and is raised before use, so the first row gets place
    // 1. This relies on fill visiting the rows in order.
    getControl<ListView>("lsv_content").fill(*row_, couples, [this, place = 0](Node& row, const msg::Couple& couple) mutable {
        showRankPlace(row, ++place);
        setText(row, "Text_1", couple.boy().name());
        setText(row, "Text_2", couple.girl().name());
    });
}
