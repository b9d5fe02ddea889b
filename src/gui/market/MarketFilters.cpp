/*
 * Builds a drop-down menu for each filter that the kind of goods lists in screen_view, and keeps
 * the value chosen in it. A choice is stored before changed is called, so the owner already reads
 * the new value there. Kinds count from 1 but the arrays from 0, hence kind - 1.
 */
#include "gui/market/MarketFilters.h"

#include "core/config/GameConfig.h"
#include "core/config/MarketConfig.h"
#include "core/system/Language.h"
#include "engine/base/Format.h"

namespace {

struct Kind {
    const char *panel, *values;
    DropMenu::Names names;
};
constexpr Kind kKinds[] = {
    // by MarketConfig::Filter
    {"Panel_1", "quality_screen", {"Image_DiBan1", "Text_PinZhi", "Button_PinZhi", "Image_bg1", "ListView_bg1", "筛选品质"}},
    {"Panel_2", "stage_screen", {"Image_DiBan2", "Text_JieShu", "Button_JieShu", "Image_bg2", "ListView_bg2", "筛选阶数"}},
    {"Panel_3", "star_screen", {"Image_DiBan3", "Text_XingJi", "Button_Xingji", "Image_bg3", "ListView_bg3", "筛选星级"}},
};

std::string textOf(int kind, int value) {
    return kind == MarketConfig::Quality ? GameConfig::ColorMap::nameTxt(value)
        : kind == MarketConfig::Stage    ? fill(Language::get("market", 16), value)
                                         : GameConfig::StarNum(value);
}

}  // namespace

MarketFilters::MarketFilters(UIer& window, const Value& smallType, std::function<void()> changed) : cell_(window.takeRow("ButtonCell")) {
    values_.fill(MarketConfig::All);
    for (const Value& has : smallType["screen_view"].items()) {
        const int kind = has.toInt();
        // Kinds outside the table, or without a panel in this layout, are passed over; their value
        // stays at All.
        if (kind < 1 || kind > static_cast<int>(std::size(kKinds)) || !window.find(kKinds[kind - 1].panel)) continue;
        const Kind& filter = kKinds[kind - 1];
        Node& part = window.getControl(filter.panel);
        part.setVisible(true);
        DropMenu& menu = *menus_.emplace_back(
            std::make_unique<DropMenu>(window, part, filter.names, *cell_, [this, kind, changed](int value) {
                values_[static_cast<size_t>(kind - 1)] = value;
                changed();
            }));
        // Reads menus_ when a menu opens, so it also closes those that were created after this
        // one.
        menu.opens = [this] {
            for (const auto& other : menus_) other->open(false);
        };
        std::vector<DropMenu::Choice> choices{{MarketConfig::All, Language::get("market", 17)}};
        for (const Value& value : MarketConfig::getMarketValueCnf()[filter.values]["value"].items())
            choices.push_back({value.toInt(), textOf(kind, value.toInt())});
        menu.show(std::move(choices));
    }
    // Must not lead to changed: the owner is still being constructed, and its callback would use
    // members that do not exist yet.
    reset();
}

void MarketFilters::reset() {
    values_.fill(MarketConfig::All);
    for (const auto& menu : menus_) menu->reset();
}
