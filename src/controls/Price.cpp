/*
 * Fills whichever of the icon and the text the part has. A currency decides both; without one, the
 * price is read as an item's.
 */
#include "controls/Price.h"

#include "core/config/GameDataConfig.h"
#include "core/system/ResPathManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

void showPrice(Node& part, const Price& price) {
    if (auto* icon = part.find<Image>("Image_JiaGe"))
        icon->setPicture(price.currency ? GameDataConfig::getAssetsIcon(price.currency) : ResPathManager::getItemImageByBid(price.bid));
    if (auto* text = part.find<Label>("Text_JiaGe")) {
        text->setText(price.currency ? std::to_string(price.num) : fmt::format("{}/{}", price.held(), price.num));
        // White is set as well, so a part used again loses its former red.
        text->setTextColor(price.isHeld() ? Color{255, 255, 255} : Color::hex("FF6E55"));
    }
}
