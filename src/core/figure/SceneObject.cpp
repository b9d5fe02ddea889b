/*
 * Works out a scene object's rectangle and looks up the measures of a frame set.
 */
#include "core/figure/SceneObject.h"

#include "core/config/FrameConfig.h"

Rect SceneObject::getRect() const { return {position().x - size().width * anchor().x, position().y - 10, size().width, size().height}; }

SceneObject::SizeInfo SceneObject::sizeOfSet(int resId, float usualNameH) {
    const FrameSet* set = resId ? FrameConfig::getWithID(resId) : nullptr;
    // Id 0 means no set; then only nameH is given.
    if (!set || !set->size) return {.nameH = usualNameH};
    return {set->size->pixW, set->size->pixH, set->size->nameH, set->size->offsetHeight};
}
