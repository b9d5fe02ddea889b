// An item's name, in the colour of its quality:
//
//     showItemName(getControl<Label>("Text_Name"), item.bid);
#pragma once

class Label;

void showItemName(Label& label, int bid);  // nothing for an unknown item
