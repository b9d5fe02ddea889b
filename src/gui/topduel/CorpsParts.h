// What the windows of the peak duel show of a corps.
#pragma once

#include "core/pop/UIer.h"
#include "topduel.pb.h"

// Its flag, an Image with the emblem "Image_tubiao" on it; an unknown one changes nothing.
void showCorpsFlag(Image& flag, int icon);

// A member on its pedestal: figure, name and power.
void showCorpsMember(Node& place, const msg::CorpsMember& member);
