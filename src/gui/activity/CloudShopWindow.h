// The windows of a CloudShop: the prize of the period, what each share gives, and who buys; and the last period's winners.
//
//     struct MergeServerCloudShop final : CloudShopWindow {
//         MergeServerCloudShop() : CloudShopWindow("HeFuHuoDong.XianShiYunGou", merge().cloudShop, {.uiId = 579, .winners = 580, .rule = 57901, .dot = 197}) {}
//     };
//     struct MergeServerCloudShopResult final : CloudShopWinners {
//         explicit MergeServerCloudShopResult(const Args& args) : CloudShopWinners(args, 580) {}
//     };
//
// The layout is an Include of XianShiHuoDong.XianShiYunGou.
#pragma once

#include "core/pop/AskOnce.h"
#include "core/pop/UIer.h"
#include "ctrl/events/CloudShop.h"

class CloudShopWindow : public UIer {
protected:
    // The window's own id, that of the winners, a row of the table `rule`, the icon's red dot.
    struct Use {
        int uiId, winners, rule, dot;
    };
    CloudShopWindow(std::string_view layout, CloudShop& shop, const Use& use);

private:
    void show();
    void showTime();
    void showLimit();

    CloudShop& shop_;
    const int uiId_;
    const std::unique_ptr<Node> buyer_;
    const AskOnce ask_{*this};
    Timer limit_;
};

class CloudShopWinners : public UIer {
protected:
    CloudShopWinners(const Args& args, int uiId);
};
