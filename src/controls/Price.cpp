#include "controls/Price.h"

#include "core/config/GameConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/config/Hooks.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

void showPrice(Node& part, int currency, int64_t price) {
    if (auto* icon = part.find<Image>("Image_JiaGe")) icon->setPicture(GameDataConfig::getAssetsIcon(currency));
    if (auto* text = part.find<Label>("Text_JiaGe")) {
        text->setText(std::to_string(price));
        text->setTextColor(Hooks::roleAsset(currency) < price ? Color::hex("FF6E55") : Color{255, 255, 255});
    }
}

void showPrice(Node& part, std::string_view currency, int64_t price) { showPrice(part, GameConfig::MoneyCodeMap(currency), price); }
