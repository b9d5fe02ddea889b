// Whatever stands on the map and is known to the registry.
#pragma once

#include <memory>
#include <string>

#include "core/scene/SceneVo.h"
#include "core/system/Listening.h"
#include "engine/node/Node.h"
#include "engine/ui/Image.h"

class SceneObject : public Listening<Node> {
public:
    struct SizeInfo {
        float pixW = 80, pixH = 100, nameH = 150, offsetHeight = 0;
    };

    virtual int getType() const = 0;  // GameConfig::ObjectType
    virtual const SceneVo* getInfo() const = 0;  // its record; nothing before init
    virtual SizeInfo getSizeInfo() const { return {}; }
    static SizeInfo sizeOfSet(int resId, float usualNameH = 150);  // of a figure that shows that frame set
    virtual Rect getRect() const;  // where taps hit it, in map pixels
    Cell getGridPos() const { return MapPoint::getGridPoint(position()); }
    bool is(int64_t otherId, const std::string& otherServer) const { return id == otherId && sameServer(srv_id, otherServer); }

    virtual void update(double) {}  // once a step, from the registry
    virtual void dispose() { removeFromParent(); }  // says goodbye (an effect, a fade) and goes
    virtual bool isDisposed() const { return !isAlive(); }
    virtual bool isDeath() const { return false; }

    int64_t id = 0;
    std::string srv_id;
    bool isManualSelected = false;  // the player picked it: automatic choice leaves it
    bool _isSelected = false;
    Image* shadow = nullptr;  // on the ground; a selection ring needs one
};
