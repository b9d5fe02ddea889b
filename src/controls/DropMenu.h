// A field that opens a menu of choices below it: the layout part ShiChangXiTong.XuanDan. A choice closes the menu.
//
//     DropMenu stars_{*this, layout(), {"Image_DiBan", "Text_XingJi", "Button_XingJi", "Image_XingJi", "ListView_XingJi", "全部星级"}, *row_, [this](int star) { show(star); }};
//     ...
//     stars_.show({{0, "全部星级"}, {1, "1星"}});
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/pop/UIer.h"
#include "engine/base/Value.h"

class DropMenu final : public Owner {
public:
    struct Names {
        const char *field, *text, *button, *back, *list, *title;
    };
    struct Choice {
        int value;
        std::string text;
        std::optional<Color> color = {};
    };
    DropMenu(UIer& window, Node& part, const Names& names, const Node& cell, std::function<void(int value)> chosen);

    void show(std::vector<Choice> choices);
    enum First { FirstOf, LastOf };
    int show(const Value& entries, First chosen);  // of a table: `index` and `val`; gives the value that is chosen first
    void setText(std::string_view text) { window_.setText(part_, names_.text, text); }
    void setText(const Choice& choice) { write(part_, names_.text, choice); }
    void open(bool isOpen);
    void reset() { setText(names_.title); }
    std::function<void()> opens;  // before it opens

private:
    void write(Node& below, const char* label, const Choice& choice);
    UIer& window_;
    Node& part_;
    const Names names_;
    const Node& cell_;
    const std::function<void(int)> chosen_;
};
