// Celebrates a new rank title, until the player taps.
#include "controls/AttrLines.h"
#include "core/config/TitleConfig.h"
#include "core/pop/UIer.h"
#include "core/system/ResPathManager.h"
#include "engine/node/Action.h"

// Sets the attributes of the title before beside those of the new one, while a glow turns without
// end and the new icon drops into place.
class RoleTouXianShow final : public UIer {
public:
    explicit RoleTouXianShow(const Args& args) : UIer("JueSeXiTong.TouXianJinSheng") {
        const int touxian = args.get<int>();
        setDialog(.85f);
        AttrLines::show(getControl("Column_Attr"), TitleConfig::getTouxian(touxian - 1)["attr"], TitleConfig::getTouxian(touxian)["attr"]);
        getControl("Image_Guang").run(Act::forever(Act::rotateBy(12, 360)));
        auto& rank = getControl<Image>("Image_TouXian");
        rank.setPicture(ResPathManager::getTouXianIcon(touxian));
        // The start values of the animation: the icon begins invisible at 2.2 times its size, then
        // shrinks to 1 and fades in together.
        rank.setScale(2.2f);
        rank.setOpacity(0);
        rank.run(Act::together(Act::ease(Act::scaleTo(.35, {1, 1}), Ease::BackOut), Act::fadeIn(.2)));
    }
};

WINDOW("rolenew.RoleTouXianShow", RoleTouXianShow)
