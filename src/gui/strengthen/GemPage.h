// Base of the pages about the gems of worn equipment: each row shows those that are set (QiangHuaXiTong.BaoShiHang), and around the
// chosen piece stand its holes (QiangHuaXiTong.BaoShiZhen).
#pragma once

#include "gui/strengthen/ForgePage.h"

class GemPage : public ForgePage {
public:
    void shownAgain() override { refresh(); }  // the lights have run already

protected:
    static constexpr int kHoles = 6;
    explicit GemPage(std::string_view layout, int wanted = -1)
        : ForgePage(layout, {.piece = "ImageZhuangBeiYou", .list = "ListViewZhuangBei"}, wanted) {}
    void showRow(Node& row, const Place& at) override;
    void showHoles(const BagItem& piece);
    Node& holeAt(int hole) { return getControl(fmt::format("ImageBaoShiKong{}", hole)); }
    static bool isOpen(const BagItem& piece, int hole);
    static int64_t percentAt(int pos, int refineLev);  // how much more the gems there give
};
