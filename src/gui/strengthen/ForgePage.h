// Base of the pages that forge: on the left the places of what is worn, with red dots where something can be done now; on the right
// the chosen piece, and lights that run from the materials to it. A page tells what is different:
//
//     class EquipStageUp final : public ForgePage {
//     public:
//         EquipStageUp() : ForgePage("QiangHuaXiTong.ShengJie", {.piece = "ImageDangQianZhuangBei", .materials = {"ImageXiaoHao"}}) {
//             setControlTouch("buttonJinJie", [this] { EquipController::getInstance().c11386(chosen().pos); });
//             on([this](const msg::s11386& d) { if (d.code() == 1) succeed(); });
//         }
//
//     private:
//         bool lists(const Place& at) const override { return at.piece && at.pos >= GameConfig::EquipPos::Ring1; }
//         bool isDue(const Place& at) const override { return EquipController::checkRingStageUp(*at.piece); }
//         void show(const Place& at) override { ... }
//     };
//
// It keeps the chosen place alone. Pieces are read anew after every change of the bag, the currencies and the red dots, and when the page
// shows again: what is shown, what a button acts on and what the server has are one.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/pop/AskOnce.h"
#include "gui/strengthen/ForgeLights.h"

struct BagItem;

class ForgePage : public UIer {
public:
    struct Place {
        int pos = -1;  // GameConfig::EquipPos; -1: none is chosen
        const BagItem* piece = nullptr;  // what is worn there, or nothing
    };
    void ready() override;
    void shownAgain() override;

    static constexpr int kUi = 305;  // of the window, for the tips of items

protected:
    // Controls of the layout.
    struct Parts {
        std::string piece;  // the chosen one's slot
        std::vector<std::string> materials = {};  // slots from which light runs to it
        std::string target = {};  // where else the light runs to
        std::string list = "ListViewQiangHuaLieBiao", none = "TextKong";  // none: shows for an empty list
        std::string row = "ButtonZhuangBei", icon = "ImageZhuangBei", name = "TextZhuangBeiMing";  // as in QiangHuaXiTong.ZhuangBeiHang
    };
    ForgePage(std::string_view layout, const Parts& parts, int wanted = -1);  // wanted: the place that is chosen first
    static int placeOf(const Args& args);  // that of the worn piece with which the window was opened, or -1

    // --- What a page says
    virtual const BagItem* pieceAt(int pos) const;  // as it stands: the role's worn equipment
    virtual bool lists(const Place& at) const { return at.piece; }
    virtual void order(std::vector<Place>&) const {}  // as it stands: by their places
    virtual Place first(const std::vector<Place>& places) const { return places.front(); }
    Place firstDue(const std::vector<Place>& places) const;
    virtual bool isDue(const Place& at) const = 0;  // its red dot
    virtual void showRow(Node& row, const Place& at);  // as it stands: icon and name
    // For pages that list places, worn or not, with rows of QiangHuaXiTong.BuWeiHang: the piece with a note, or the place and what it waits for.
    void showPiece(Node& row, const Place& at, std::string_view note);
    void showWaiting(Node& row, std::string_view place, std::string_view condition, Color color);
    virtual bool choosable(const Place&) { return true; }  // false: a tap doesn't choose it, but may do something else
    virtual void show(const Place& at) = 0;  // the right side, but for the icon of the piece

    Place chosen() const { return placeOf(pos_); }  // the one shown
    void choose(int pos);  // without asking whether it may be
    void pick(int pos);  // as a tap on its row does
    void asked();  // the server, to open the picked row: it takes no tap until the answer
    void answered();  // also with a refusal
    void opened(int pos);  // its row shines, and is chosen unless another was picked since
    void refresh();  // for changes that the page alone knows of
    const AskOnce ask{*this};  // for what can't be taken back
    void succeed(int effect = 9165) { lights_.succeed(effect); }

private:
    void showWaits(Node& row, bool waits);
    Place placeOf(int pos) const { return {pos, pos < 0 ? nullptr : pieceAt(pos)}; }
    std::unique_ptr<Node> row_;
    const Parts parts_;
    ForgeLights lights_;
    int pos_, picked_ = -1;
    Timer tapped_;
};
