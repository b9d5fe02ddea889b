// A group of buttons (or cells of a list) of which one is selected. A member of the window that owns them:
//
//     Tabber kinds_{this, &ShopPage::showKind};         // void showKind(int index), from 0; or void showKind(Node& button)
//     ...
//     kinds_.addBtn(button);
//     kinds_.focusOn(0);                                // selects it as a tap does
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/node/Node.h"

class Tabber final : public Owner {
public:
    using Handler = std::function<void(Node& button, int index)>;
    // `repeats`: a tap on the selected button calls the handler again.
    explicit Tabber(Handler handler = nullptr, bool repeats = false) : handler_(std::move(handler)), repeats_(repeats) {}
    template <class Self> Tabber(Self* self, void (Self::*handler)(int index), bool repeats = false)
        : Tabber([self, handler](Node&, int index) { (self->*handler)(index); }, repeats) {}
    template <class Self> Tabber(Self* self, void (Self::*handler)(Node& button), bool repeats = false)
        : Tabber([self, handler](Node& button, int) { (self->*handler)(button); }, repeats) {}

    void addBtn(Node& button);  // in order; a second time changes nothing
    void clear();  // forgets all buttons: before the group is filled anew

    // Shows the button as selected and the former one as normal, and calls the handler before it returns.
    void focusOn(Node& button);  // joins the group if need be
    void focusOn(int index);  // nothing when there is none
    void clearFocus();  // no call
    Node* curBtn() const { return selected_.get(); }
    int curIndex() const;  // -1: none

    // Played at every selection, in place of the buttons' own click. Set before the buttons are added.
    std::string playSoundId;

private:
    void select(Node& button);
    std::vector<Weak<Node>> buttons_;
    Weak<Node> selected_;
    Handler handler_;
    bool repeats_;
};
