// The scrolling of a map: after the own role, by script, shaken, and close up.
#include "core/config/GameConfig.h"
#include "core/scene/map/MapState.h"
#include "engine/base/Logger.h"
#include "engine/node/Action.h"
#include "engine/node/Stage.h"

namespace {

// Half of 720 divided by the tangent of 30 degrees: 360 / 0.5774 = 623.5.
constexpr float kEye = 623.5f;  // pixels from the screen: it sees 720 of them under 60 degrees
constexpr float kSettles = 5;  // pixels between the view and a standing role that stay
constexpr double kQuakeStep = 0.05;
constexpr float kZoom = 1.2f;
constexpr double kZoomTime = 0.2, kZoomHold = 0.4;

// Where the scrolling keeps its focus on the screen.
Vec2 reference() { return {Stage::size().width / 2, Stage::size().height / 2 + static_cast<float>(GameConfig::MAP_OFFSET_WIN_HEIGHT)}; }

Vec2 whole(Vec2 p) { return {std::floor(p.x), std::floor(p.y)}; }

}  // namespace

// A height of 100, say, would give 623.5 / 523.5, about 1.19. The height must stay below kEye.
float GameMap::cameraScale() { return kEye / (kEye - static_cast<float>(GameConfig::MAP_CAMERA_HEIGHT)); }

// Never shows what lies beyond the map; a map that is smaller than the screen lies at its lower left.
Vec2 GameMap::inEdges(Vec2 p) const {
    const Size screen = Stage::size();
    // The position runs from screen minus map up to 0: on a screen of 1280 a map of 3000 gets
    // -1720 to 0. For a map of 1000 the lower bound is 280, and the outer min brings it to 0; with
    // min and max swapped it would stay at 280.
    return {std::min(std::max(p.x, screen.width - bgSize_.width), 0.0f), std::min(std::max(p.y, screen.height - bgSize_.height), 0.0f)};
}

Vec2 GameMap::getMapMovePos(Vec2 point) const { return inEdges(reference() - point); }

// A shake ends with it: it would end where the map was before.
void GameMap::place(Vec2 position) {
    // The exchange also clears quakeOrigin. It outlives a shake that ran to its end, when the map
    // stands on it again.
    if (std::exchange(state_->quakeOrigin, {})) stopActions();
    setPosition(position);
}

void GameMap::updateBornPos(Cell cell) { place(getMapMovePos(MapPoint::getPixelPoint(cell))); }

void GameMap::addRole(std::unique_ptr<Node> node, Cell cell) {
    auto* role = dynamic_cast<Role*>(node.get());
    if (!role) return Logger::error("GameMap:addRole player is null.");
    // Set before addElement, which orders the node by its height.
    role->setPosition(MapPoint::getPixelPoint(cell));
    state_->role = role;
    addElement(std::move(node));
    // Lets updateMapPosition go on although the role stands still.
    isResetToCenter = true;
    updateMapPosition();
    refreshDecorate();
}

// Follows the role with a focus that trails behind it; the view is worked out from the focus. The
// first call sets the focus onto the role, and a negative deadZone does so again.
void GameMap::updateMapPosition(float deadZone) {
    State& s = *state_;
    Role* role = s.role.get();
    if (!role || !role->isBelow(*this) || s.zooming || (!isResetToCenter && !role->isMoving())) return;
    const auto stopFollowing = [&] {
        startUpdateMap = false;
        role->stopUpdateMap();
    };
    const Vec2 there = role->position();
    if (!s.focus || deadZone < 0) s.focus = there;
    if (deadZone < 0) return place(getMapMovePos(*s.focus));
    if (s.moving) return stopFollowing();

    const Vec2 way = there - *s.focus;
    const float distance = way.length();
    // Standing and near enough: following ends on whole pixels, and later calls do nothing until
    // the role moves.
    if (distance < kSettles && !role->isMoving()) {
        stopFollowing();
        isResetToCenter = false;
        return place(whole(getMapMovePos(*s.focus)));
    }
    // One pixel a call towards a standing role. The distance is at least kSettles here, so it
    // cannot be 0.
    if (!role->isMoving()) *s.focus += way * (1 / distance);
    else if (distance > deadZone) {
        // The focus is drawn along until the role is just deadZone away: with a distance of 50 and
        // a zone of 30 it goes 0.4 of the way, 20 pixels.
        isResetToCenter = true;
        *s.focus += way * (1 - deadZone / distance);
    } else return;
    place(getMapMovePos(*s.focus));
}

void GameMap::mapMoveTo(Vec2 point, int milliseconds) {
    State& s = *state_;
    if (s.zooming) return;
    stopActions();
    // Were it kept, the next place would take the scripted move for a shake and stop it.
    s.quakeOrigin.reset();
    s.moving = milliseconds > 0;
    if (s.moving)
        run(Act::sequence(Act::moveTo(milliseconds / 1000.0, getMapMovePos(point)), Act::call([this, point] {
            // Only a move that arrives sets the focus, so that following goes on from there.
            if (std::exchange(state_->moving, false)) state_->focus = point;
        })));
    else place(getMapMovePos(point));
    refresh();
}

void GameMap::stopMapMove() {
    State& s = *state_;
    stopActions();
    // A shake is taken back to its origin; a scripted move halts where it is.
    if (s.quakeOrigin) place(*s.quakeOrigin);
    if (s.zooming) endZoom();
    s.moving = false;
    refresh();
}

void GameMap::mapQuake(float offset) {
    State& s = *state_;
    if (s.moving) return;
    // Shakes that follow each other closely start from the same place.
    if (s.quakeOrigin) setPosition(*s.quakeOrigin);
    // Read after the return to the old origin, so shakes do not add up. The five moves take 0.25
    // seconds and end here.
    const Vec2 origin = position(), shift{offset, offset};
    s.quakeOrigin = origin;
    stopActions();
    std::vector<ActionRef> moves;
    for (Vec2 to : {origin + shift, origin - shift, origin + shift, origin - shift, origin}) moves.push_back(Act::moveTo(kQuakeStep, to));
    run(Act::sequence(std::move(moves)));
}

void GameMap::mapScale() {
    State& s = *state_;
    if (s.zooming) return;
    stopActions();
    s.quakeOrigin.reset();
    // Zooming holds off updateMapPosition, moving holds off mapQuake.
    s.moving = s.zooming = true;
    const auto zoom = [this](float from, float to) {
        return [this, from, to](Node&, float progress) {
            const float scale = from + (to - from) * progress;
            setScale(scale);
            // Position and scale change together to keep the role's point at reference(). The
            // edges are not heeded until endZoom.
            if (const Role* role = state_->role.get()) setPosition(reference() - whole(role->getHurtPoint(2, true) * scale));
        };
    };
    run(Act::sequence(Act::custom(kZoomTime, zoom(1, kZoom)), Act::custom(kZoomHold, zoom(kZoom, kZoom)),
        Act::custom(kZoomTime, zoom(kZoom, 1)), Act::call([this] { endZoom(); })));
}

void GameMap::endZoom() {
    State& s = *state_;
    setScale(1);
    isResetToCenter = true;
    // The focus becomes the point the zoom looked at, so that the view does not jump;
    // isResetToCenter then lets it drift to the role's position.
    if (const Role* role = s.role.get()) s.focus = role->getHurtPoint(2, true);
    place(whole(s.focus ? getMapMovePos(*s.focus) : inEdges(position())));
    s.moving = s.zooming = false;
}
