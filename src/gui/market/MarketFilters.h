// What narrows the market's lists down: fields that open a menu of choices below them.
#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "core/pop/UIer.h"
#include "engine/base/Value.h"

// One such field, in the layout part ShiChangXiTong.XuanDan. A choice closes the menu.
class DropMenu final : public Owner {
public:
    struct Names { const char *field, *text, *button, *back, *list, *title; };
    struct Choice { int value; std::string text; };
    DropMenu(UIer& window, Node& part, const Names& names, const Node& cell, std::function<void(int value)> chosen);

    void show(std::vector<Choice> choices);
    void setText(std::string_view text) { window_.setText(part_, names_.text, text); }
    void open(bool isOpen);
    void reset() { setText(names_.title); }
    std::function<void()> opens;                             // before it opens

private:
    UIer& window_;
    Node& part_;
    const Names names_;
    const Node& cell_;
    const std::function<void(int)> chosen_;
};

// Quality, stage and stars, as far as the kind of goods has them: the layout part ShiChangXiTong.ShaiXuan.
class MarketFilters final {
public:
    MarketFilters(UIer& window, const Value& smallType, std::function<void()> changed);
    int quality() const { return values_[0]; }
    int stage() const { return values_[1]; }
    int star() const { return values_[2]; }
    void reset();                                            // to all; without a call

private:
    std::array<int, 3> values_;
    const std::unique_ptr<Node> cell_;
    std::vector<std::unique_ptr<DropMenu>> menus_;
};
