/*
 * Takes the label's text and its colour from a single config record, looked up once by id.
 */
#include "controls/ItemName.h"

#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "engine/ui/Label.h"

void showItemName(Label& label, int bid) {
    const ItemInfoVo& info = ItemConfig::infoOf(bid);
    label.setText(info.name);
    label.setTextColor(GameConfig::ColorMap::item(info.quality));
}
