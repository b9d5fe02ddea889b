// The page on which looks are activated, raised by stars and worn: those of mounts and of wings. It shows the looks of one of two
// types, and of the chosen one all that it gives. The feature tells what there is and sends the requests; after an answer, or when
// its record comes, it calls `refresh`.
//
//     class RideStarUp final : public StarUpPage {
//     public:
//         explicit RideStarUp(const Args& args) : StarUpPage({.layout = "ZuoQiXiTong.zuoqihuaxing", .looks = "zuoqi", .uiId = 58}, {1, 2}) {
//             chooseFirst(2, args.get<int>(1));
//             on(EVENT_..., [this] { refresh(); });
//         }
//
// Its layout is a `CommonUI.HuaXing`.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "controls/Tabber.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIer.h"
#include "engine/base/Value.h"

class StarUpPage : public UIer {
public:
    void ready() override;

protected:
    struct Names {
        std::string layout, looks;  // "zuoqi": its ListView_zuoqi with the row Button_zuoqi
        std::string power = "BitmapFontLabel_2", gain = "BitmapFontLabel3", gainBox = "Image_zhanli2";
        int uiId = 0;
    };
    struct Look {
        int bid = 0, itemBid = 0;
        std::string name, lock = {};  // lock: what the role lacks to raise it
        bool isActive = false;
        int star = 0;
        int64_t progress = 0, missing = -1;  // a red dot shows with so many of its item; -1: it is at the top
    };
    struct Star {
        int itemBid = 0;
        int64_t need = 0;  // progress that leads from it to the next
        Value attrs = {};  // all that the look gives there
        int64_t power = 0;
    };
    StarUpPage(Names names, std::array<int, 2> types)
        : UIer(names.layout), names_(std::move(names)), types_(types), row_(takeRow<Button>("Button_" + names_.looks)) {}

    // Which type it opens on, and which look is chosen where its type has it.
    void chooseFirst(int type, int bid) { type_ = type, wanted_ = bid; }
    void refresh();

protected:
    // Activations are asked for through it: a second tap would raise what the first has just activated.
    const AskOnce activation{*this};

private:
    virtual std::vector<Look> looks(int type) const = 0;  // in the order shown
    virtual std::optional<Star> star(int bid, int star) const = 0;  // from 0; nothing above the highest, or for a look without stars
    virtual int wornBid() const = 0;
    virtual void showModel(Node& panel, int bid) = 0;
    virtual void wear(int bid) = 0;
    virtual void raise(const Look& look) = 0;  // or activates it

    static bool isDue(const Look& look);
    const Look* chosen() const;
    void showType(int type);
    void fillRows();
    void showDots();
    void choose(Node& row);
    void show();
    void showCost(const Look& look, const Star& now, bool isTop);
    static void showStars(Node& row, int count);

    const Names names_;
    const std::array<int, 2> types_;
    int type_ = 0, wanted_ = 0, bid_ = 0;
    std::vector<Look> looks_;
    std::unique_ptr<Node> row_;
    Tabber kinds_{[this](Node&, int index) { showType(types_[static_cast<size_t>(index)]); }, true};
    Tabber rows_{this, &StarUpPage::choose};
};
