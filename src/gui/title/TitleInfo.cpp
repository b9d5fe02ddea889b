/*
 * Shows one title, with a button that puts it on or takes it off. show() keeps the id in bid_ and
 * reads the rest anew from controller and config, so a change of titles only has to call it again.
 * wear() goes through ask_, which the reply to either request releases.
 */
#include "gui/title/TitleInfo.h"

#include "controls/AttrLines.h"
#include "core/config/TitleConfig.h"
#include "core/figure/TitleItem.h"
#include "core/system/GlobalManager.h"
#include "core/system/TimeUtils.h"
#include "ctrl/role/TitleController.h"
#include "role.pb.h"

TitleInfo::TitleInfo(const Args& args) : UIer("JueSeXiTong.ChengHaoXiangQing") {
    setControlTouch("Button_PeiDai", &TitleInfo::wear);
    on(EVENT_NETWORK_TITLE, [this] { show(bid_); });
    on([this](const msg::s12802&) { ask_.answered(); });
    on([this](const msg::s12803&) { ask_.answered(); });
    show(args.get<int>());
}

void TitleInfo::show(int bid) {
    bid_ = bid;
    const TitleController& titles = TitleController::getInstance();
    const Value& row = TitleConfig::getTitleInfoByBid(bid);
    const auto owned = titles.titleTagTable.find(bid);
    const bool isOwned = owned != titles.titleTagTable.end();
    // An end of 0 stands for a title without a limit. Otherwise the server's time is subtracted:
    // an end of 1000 at 400 leaves 600 seconds. A title that is not owned also gets 0, but its
    // label is hidden.
    const int64_t end = isOwned ? owned->second : 0;

    TitleItem::in(getControl("Panel_Title"), bid);
    setText("Text_Desc", row["describe"].text());
    setText("Text_Time", end ? "剩余时间：" + TimeUtils::sec2DayHourMin(end - GM::getCurServerTime()) : "永久有效");
    getControl("Text_Time").setVisible(isOwned);
    AttrLines::show(getControl("Column_Attr"), row["attr"]);

    auto& button = getControl<Button>("Button_PeiDai");
    button.setTitle(!isOwned ? "未获得" : bid == titles.chooseTitleBid ? "卸  下" : "佩  戴");
    button.setEnabled(isOwned);
}

void TitleInfo::wear() {
    ask_([this] {
        TitleController& titles = TitleController::getInstance();
        if (bid_ == titles.chooseTitleBid) titles.c12803(bid_);
        else titles.c12802(bid_);
    });
}

WINDOW("title.TitleInfo", TitleInfo)
