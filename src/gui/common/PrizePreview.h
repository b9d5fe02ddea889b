// How a prize is put on show: what it looks like, and a light on the best of its items. The rows of tables say for which career
// (0: every), which frame set, and which part of a player's figure that is (a GameConfig::Look; 0: it shows by itself):
//
//     showPrizePreview(getControl("Panel_Show"), prize["res"], prize["img"].text());          // the picture wins, where there is one
//     highlightPrizes(RewardIcons::in(...), prize["showItem"], prize["showRes"].toInt());
#pragma once

#include <string>
#include <vector>

#include "engine/base/Value.h"

class ItemIcon;
class Node;

void showPrizePreview(Node& panel, const Value& rows, const std::string& picture);
void highlightPrizes(const std::vector<ItemIcon*>& icons, const Value& bids, int effect);
