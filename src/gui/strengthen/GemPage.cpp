/*
 * Fills the rows with small gem frames and sets the holes around the chosen piece. Both ask
 * isOpen, which goes by the type and stage of the item, and separately whether a gem is set, so a
 * gem in a closed hole still shows.
 */
#include "gui/strengthen/GemPage.h"

#include <algorithm>
#include <cmath>

#include "controls/ItemIcon.h"
#include "core/config/EquipConfig.h"
#include "core/config/ItemConfig.h"
#include "ctrl/items/EquipController.h"

bool GemPage::isOpen(const BagItem& piece, int hole) {
    const ItemInfoVo& info = ItemConfig::infoOf(piece.bid);
    return EquipConfig::isGemPosAct(info.type, info.itemStage, hole);
}

// Whole numbers, as fractions of the table's 0.09 would lose one here and there.
int64_t GemPage::percentAt(int pos, int refineLev) {
    // 0.29 * 100 is a hair under 29 as a double: cut off it would give 28.
    return std::llround(EquipConfig::getJewelRefineData(pos, refineLev)["attr"].toDouble() * 100);
}

// Small frames for all holes that are open or filled, the gems from the right.
void GemPage::showRow(Node& row, const Place& at) {
    ForgePage::showRow(row, at);
    std::vector<ItemJewel> gems = at.piece->jewels;
    std::ranges::sort(gems, {}, &ItemJewel::pos);
    int frames = 0;
    for (int hole = 1; hole <= kHoles; ++hole) frames += isOpen(*at.piece, hole) || EquipController::gemIn(*at.piece, hole);
    for (int i = 0; i < kHoles; ++i) {
        // Frames fill up without gaps, whatever the hole numbers. With holes 1 to 3 open and gems
        // in 1 and 5 there are four frames, ImageKong6 down to ImageKong3, and the gems take 6 and
        // 5.
        Node& frame = getControl(row, fmt::format("ImageKong{}", kHoles - i));
        frame.setVisible(i < frames);
        auto& gem = getControl<Image>(frame, "ImageBaoShi");
        gem.setVisible(i < std::ssize(gems));
        if (!gem.isVisible()) continue;
        const ItemJewel& set = gems[static_cast<size_t>(i)];
        gem.setPicture("UIImages/" + EquipConfig::getGemMiniIconById(set.bid) + ".png");
        // Asks for the gem's own hole, as `i` is merely its rank.
        gem.setGrey(!isOpen(*at.piece, set.pos));
    }
}

void GemPage::showHoles(const BagItem& piece) {
    for (int hole = 1; hole <= kHoles; ++hole) {
        Node& slot = getControl(holeAt(hole), "Slot");
        getControl(holeAt(hole), "ImageSuo").setVisible(!isOpen(piece, hole));
        if (const int gem = EquipController::gemIn(piece, hole)) ItemIcon::in(slot, gem);
        else slot.removeChildren();
    }
}
