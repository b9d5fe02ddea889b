// The icon menu of the main screen, as features use it: they bring and take away their icons, hang things on them, and fly to them.
// Its icons are rows of the table `ui`. One that comes and goes with its feature takes a line, whenever that changes:
//
//     IconMenu::show("BtnLeiChongHaoLi", hasTimeLeft);
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/config/Hooks.h"
#include "core/config/OpenFeaturesConfig.h"
#include "core/system/Service.h"
#include "engine/base/Geometry.h"

class Node;
class UIer;

class IconMenu : public Service<IconMenu> {  // by MainIconMenu
public:
    static void show(std::string_view icon, bool isShown) {
        if (auto* icons = get())
            icons->setIconMenuLock(icon, isShown, {.id = 9999, .openId = 9901});  // an id that no other feature opens or closes
    }
    virtual Node* getIconByName(std::string_view icon) const = 0;  // nothing while it is not there
    virtual bool isConfigIcon(std::string_view icon) const = 0;  // there is such an icon, or entry of a group
    virtual void setIconMenuLock(std::string_view icon, bool isOpen, const Feature& row) = 0;
    virtual void setRedTips(std::string_view icon, bool state, std::string_view text = "") = 0;
    virtual bool hasRedTips(std::string_view icon) const = 0;  // of an icon or an entry; a group has those of its entries
    virtual void checkDailyTime() = 0;  // the activities of the day have changed
    virtual void updateNewFuncPreview() = 0;
    virtual void updateUIMode(int mode, bool animated) = 0;  // leaves that GameConfig::MainUIMode for the other one
    virtual std::optional<Vec2> getNewIconWPosition(const std::string& icon) const = 0;  // on the screen
    virtual UIer* dungeonPanel() const = 0;  // in scenes that are like dungeons
};

// What the menu asks of the features behind its icons.
namespace Hooks {
inline Hook<int(int id)> activityState{0};  // by ActivityController: 2 announced, 3 running
inline Hook<bool(int id)> isActOpen{true};  // by DailyController: the role may take part
inline Hook<double(int id)> roleActivityTimeLeft{0};  // by OpenServerController: counted from the role's first day
inline Hook<bool()> isGetAllLook{false};  // by WelfareController: all scriptures are claimed
}

class WeddingService : public Service<WeddingService> {  // by MarryController
public:
    virtual bool isOpenMarryEnter() const = 0;
    virtual double marryOpenTime() const = 0;  // seconds until the wedding begins
    virtual void c13032() = 0;  // asks to come in
    virtual void c13058() = 0;  // what the small icons 5 and 6 ask for
    virtual void c13062() = 0;
};

// EVNET_ACTIVITY_ICON brings a std::vector of those that have changed.
struct ActivityIcon {
    int id = 0, status = 0;
};
