/*
 * Keeps the single screen of the program, a window or a plain surface with its renderer, and the
 * tree of nodes under one root that is shown on it. Time comes in through step, which moves the
 * active nodes and fires long presses; input comes in through handle, which turns SDL events into
 * touches in design pixels for the nodes hit; draw visits the tree and sends the canvas to the
 * renderer. They all share one Screen object, made by open and dropped by close, and most
 * functions use it unchecked, so open has to succeed first. Nodes that have ended are kept until
 * endFrame, so handlers may remove nodes during the steps before it.
 */
#include "engine/node/Stage.h"

#include <algorithm>
#include <map>
#include <vector>

#include <SDL.h>
#include <SDL_image.h>

#include "engine/base/Logger.h"
#include "engine/draw/Canvas.h"
#include "engine/ui/Font.h"

namespace {

constexpr double kDoubleTap = 0.3;  // seconds between two taps that are one double tap
// In design pixels, measured from the last tap; a distance of exactly 40 still counts as the same
// place.
constexpr float kSamePlace = 40;

// One node that a finger works on. The reference is weak because a handler may end the node while
// the finger is still down.
struct Target {
    Weak<Node> node;
    bool pressing = true;  // a tap or long press may still come of it
    bool taken = false;  // it has taken the touch over
    // Seconds under the finger, added up by step while pressing holds and the node has a long
    // press handler.
    double held = 0;
};

struct Finger {
    Vec2 start, last;
    std::vector<Target> targets;
};

// Someone who hears of touches before the nodes do. Once the owner's life is over the handler is
// skipped, and the next watchTouches drops the entry.
struct Watcher {
    Life life;
    std::function<void(const Touch&)> handler;
};

struct Screen {
    SDL_Window* window = nullptr;
    SDL_Surface* surface = nullptr;  // without a window
    SDL_Renderer* renderer = nullptr;
    int width = 0, height = 0;  // in pixels
    float scale = 1;
    Canvas canvas;
    std::unique_ptr<Node> root;
    // A child of the root, which owns it; hence weak here.
    Weak<Node> scene;
    std::vector<std::unique_ptr<Node>> buried;
    std::vector<Weak<Node>> active;
    // By finger number: 0 is the mouse, those of a touch screen start at 1.
    std::map<int, Finger> fingers;
    Weak<Node> tapped;  // by the last tap,
    Vec2 tappedAt;  // where,
    // Starts at the limit, so the very first touch can't pass for the second of a double tap.
    double tappedFor = kDoubleTap;  // how long ago,
    bool tappedOn = false;  // and whether that only went on
    std::vector<Watcher> watchers;
    bool changed = true, drawing = false;
    bool background = false;
    Stage::Counts counts{};
};
std::unique_ptr<Screen> screen;

// The smaller ratio makes the whole design fit, and the root gets the surplus of the other axis.
// With a design of 1000 by 500 on 2000 by 1500 pixels the scale is min(2, 3) = 2 and the root
// measures 1000 by 750. Needs the root to exist already.
void measure() {
    screen->scale = std::min(screen->width / Stage::kDesign.width, screen->height / Stage::kDesign.height);
    screen->canvas.screen = {0, 0, static_cast<float>(screen->width), static_cast<float>(screen->height)};
    Font::refresh();
    screen->root->setSize(screen->width / screen->scale, screen->height / screen->scale);
    if (Node* scene = screen->scene.get()) scene->setSize(screen->root->size());
    screen->changed = true;
}

// The touchable nodes under a point, the front one first, down to the first that swallows.
bool collect(Node& node, Vec2 point, std::vector<Node*>& out, bool all) {
    if (!node.isVisible()) return false;
    const bool inside = node.contains(point);
    // What a clipping node cuts off can't be touched either, so its children aren't even asked.
    if (node.isClipping() && !inside) return false;
    const auto& children = node.children();
    // Walks from the back of the list, the front of the picture, down to the first child with a
    // negative z. The node itself comes next, then the remaining children behind it. This relies
    // on the list being in order of z.
    size_t i = children.size();
    for (; i > 0 && children[i - 1]->z() >= 0; --i)
        if (collect(*children[i - 1], point, out, all)) return true;
    if (node.isTouchable() && inside) {
        out.push_back(&node);
        // True travels up through all the callers and ends the search, so nothing behind a
        // swallowing node is found. With `all` the search goes on regardless.
        if (node.swallowsTouches() && !all) return true;
    }
    for (; i > 0; --i)
        if (collect(*children[i - 1], point, out, all)) return true;
    return false;
}

}  // namespace

// Closes a former screen first. On failure it logs, cleans up what was made so far and returns
// false.
bool Stage::open(const Options& options) {
    close();
    screen = std::make_unique<Screen>();
    screen->width = std::max(options.width, 1);
    screen->height = std::max(options.height, 1);
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "1");
    if (options.window) {
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return Logger::error("no screen:", SDL_GetError()), close(), false;
        screen->window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, screen->width,
            screen->height, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
        if (screen->window) screen->renderer = SDL_CreateRenderer(screen->window, -1, SDL_RENDERER_PRESENTVSYNC);
        // On dense displays the renderer has more pixels than the window was asked for, so the
        // real number replaces the requested one.
        if (screen->renderer) SDL_GetRendererOutputSize(screen->renderer, &screen->width, &screen->height);
        screen->background = true;
    } else {
        screen->surface = SDL_CreateRGBSurfaceWithFormat(0, screen->width, screen->height, 32, SDL_PIXELFORMAT_RGBA32);
        if (screen->surface) screen->renderer = SDL_CreateSoftwareRenderer(screen->surface);
    }
    // One check for both ways: a missing window or surface leaves the renderer null too.
    if (!screen->renderer) return Logger::error("no renderer:", SDL_GetError()), close(), false;
    Pictures::white();  // the first on its page
    screen->root = std::make_unique<Node>();
    measure();
    // The root has no parent to put it on the stage, so that is done by hand, after it has its
    // size.
    screen->root->setRunning(true);
    return true;
}

// The order matters. The nodes end while the screen still exists, since they may call back into
// the stage; fonts and pictures go before the renderer, whose destruction frees its textures; the
// surface goes after the software renderer that draws into it.
void Stage::close() {
    if (!screen) return;
    if (screen->root) screen->root->endAll();
    screen->buried.clear();
    screen->root.reset();
    Font::close();
    Pictures::close();
    if (screen->renderer) SDL_DestroyRenderer(screen->renderer);
    if (screen->surface) SDL_FreeSurface(screen->surface);
    if (screen->window) SDL_DestroyWindow(screen->window);
    screen.reset();
}

bool Stage::isOpen() { return screen && screen->renderer; }
Size Stage::size() { return isOpen() ? screen->root->size() : kDesign; }
float Stage::pixelScale() { return isOpen() ? screen->scale : 1; }
SDL_Renderer* Stage::renderer() { return screen ? screen->renderer : nullptr; }
void Stage::setTitle(const std::string& title) {
    if (isOpen() && screen->window) SDL_SetWindowTitle(screen->window, title.c_str());
}
bool Stage::loadsInBackground() { return screen && screen->background; }
void Stage::setLoadsInBackground(bool background) { screen->background = background; }

Node* Stage::scene() { return screen ? screen->scene.get() : nullptr; }

// The former scene ends before the new one comes. Forgetting the fingers keeps a touch begun on
// the old scene from going on in the new one. The size is set before the scene is added, so it
// enters the stage at full size. Null leaves the stage empty.
void Stage::setScene(std::unique_ptr<Node> scene) {
    if (Node* former = Stage::scene()) former->removeFromParent();
    screen->fingers.clear();
    screen->scene = scene.get();
    if (!scene) return;
    scene->setSize(size());
    screen->root->add(std::move(scene));
}

void Stage::changed() {
    if (screen) screen->changed = true;
}

// Takes the node over until endFrame. Without a screen it is destroyed on return.
void Stage::bury(std::unique_ptr<Node> node) {
    if (screen) screen->buried.push_back(std::move(node));
}

// Adds without looking for duplicates: a node listed twice would advance twice in a step.
void Stage::activate(Node& node) {
    if (screen) screen->active.push_back(&node);
}

void Stage::countBuilt() { ++screen->counts.builtMeshes; }

void Stage::step(double elapsed) {
    screen->tappedFor += elapsed;
    // Nodes that start to move now wait for the next step.
    const size_t count = screen->active.size();
    // Goes by index because advance may add nodes, which can move the vector's memory. Finished
    // entries are set to null and erased after the loop, so the indexes hold.
    for (size_t i = 0; i < count; ++i) {
        Node* node = screen->active[i].get();
        if (!node || !node->advance(elapsed)) screen->active[i] = nullptr;
    }
    std::erase_if(screen->active, [](const Weak<Node>& node) { return !node; });

    std::vector<Weak<Node>> pressed;
    for (auto& [id, finger] : screen->fingers)
        for (Target& target : finger.targets) {
            Node* node = target.node.get();
            if (!node || !target.pressing || !node->handlers_ || !node->handlers_->longPress) continue;
            target.held += elapsed;
            if (target.held < node->handlers_->longPressTime) continue;
            // A press that has become a long press fires once and no longer counts as a tap on
            // release. With steps of 0.25 s and a time of 0.6 s it fires on the third step, at
            // 0.75 s.
            target.pressing = false;
            pressed.push_back(target.node);
        }
    for (Weak<Node>& node : pressed)  // a handler may change the scene, and with it the fingers
        if (node) {
            // Runs a copy, because the handler may replace or remove itself while it runs.
            const auto handler = node->handlers_->longPress;
            handler();
        }
}

bool Stage::draw() {
    if (!screen->changed) return false;
    // Cleared before the tree is visited, so a call of changed() during the visit asks for another
    // frame.
    screen->changed = false;
    screen->counts = {};
    Font::refresh();
    screen->canvas.begin();
    // Design pixels, with y upwards, onto those of the device.
    const Transform device{screen->scale, 0, 0, -screen->scale, 0, static_cast<float>(screen->height)};
    screen->drawing = true;
    screen->root->visit(screen->canvas, device, {}, false);
    screen->drawing = false;
    screen->counts.triangles = static_cast<int>(screen->canvas.indices().size() / 3);
    screen->counts.batches = static_cast<int>(screen->canvas.batches().size());
    SDL_SetRenderDrawColor(screen->renderer, 8, 12, 18, 255);
    SDL_RenderClear(screen->renderer);
    screen->canvas.flush(screen->renderer);
    SDL_RenderPresent(screen->renderer);
    return true;
}

void Stage::layOut() {
    Font::refresh();
    screen->root->layOut();
}

bool Stage::isDrawing() { return screen && screen->drawing; }

void Stage::endFrame() {
    // A node that ends may remove others while it does so.
    while (!screen->buried.empty()) {
        // Swapped out first: nodes buried by the destructors go into the fresh list, not the one
        // being cleared, and the loop takes them in its next round.
        auto buried = std::exchange(screen->buried, {});
        buried.clear();
    }
}

// Draws the canvas again even after draw(), because the contents of the back buffer are undefined
// once presented. When nothing has changed, the canvas still holds the last frame.
Bitmap Stage::snapshot() {
    draw();
    SDL_SetRenderDrawColor(screen->renderer, 8, 12, 18, 255);
    SDL_RenderClear(screen->renderer);
    screen->canvas.flush(screen->renderer);
    Bitmap out(screen->width, screen->height);
    if (SDL_RenderReadPixels(screen->renderer, nullptr, SDL_PIXELFORMAT_RGBA32, out.pixels.data(), out.width * 4) != 0)
        Logger::error("no snapshot:", SDL_GetError());
    // Makes the picture opaque, whatever alpha the blending has left in the target.
    for (Color& c : out.pixels) c.a = 255;
    return out;
}

bool Stage::savePicture(const std::string& file) {
    Bitmap picture = snapshot();
    // The surface borrows the pixels of `picture`, which therefore has to live until the file is
    // written.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(
        picture.pixels.data(), picture.width, picture.height, 32, picture.width * 4, SDL_PIXELFORMAT_RGBA32);
    const bool saved = surface && IMG_SavePNG(surface, file.c_str()) == 0;
    SDL_FreeSurface(surface);
    return saved;
}

// --- Touches

Node* Stage::hit(Vec2 point) {
    std::vector<Node*> found;
    collect(*screen->root, point, found, false);
    return found.empty() ? nullptr : found[0];
}

void Stage::watchTouches(Owner& owner, std::function<void(const Touch&)> handler) {
    std::erase_if(screen->watchers, [](const Watcher& w) { return w.life.over(); });
    screen->watchers.push_back({owner.life(), std::move(handler)});
}

// Watchers hear of the touch first, then nodes may take it over, then the remaining targets are
// told, and on End tapped. The targets are chosen at Begin; later ones join only by taking over.
void Stage::touch(Touch::Phase phase, Vec2 point, int id) {
    if (phase == Touch::Begin) {
        Finger finger{point, point, {}};
        std::vector<Node*> found;
        collect(*screen->root, point, found, false);
        // The second of two quick taps is meant for what the first one has hit, not for what that has opened or uncovered.
        const bool isDouble = screen->tappedFor < kDoubleTap && (point - screen->tappedAt).length() <= kSamePlace;
        const Node* tapped = screen->tapped.get();
        // Drops the touch when another node is now in front, both here and where the last tap
        // fell: a button opens a dialog, and a tap 0.2 s later would hit the dialog. If the tapped
        // node is still in front at its place, a quick tap on its neighbour passes. Two nodes that
        // go on pass as well.
        if (isDouble && !found.empty() && found[0] != tapped && hit(screen->tappedAt) != tapped && !(screen->tappedOn && found[0]->goesOn_))
            return;  // a guide, too, hears nothing of it
        for (Node* node : found) finger.targets.push_back({node});
        screen->fingers[id] = std::move(finger);
    }
    auto at = screen->fingers.find(id);
    // Also ends the Move and End of a finger whose Begin was dropped or whose scene has been
    // replaced.
    if (at == screen->fingers.end()) return;
    Finger finger = std::move(at->second);  // handlers may change the scene, and with it the fingers
    Touch touch{phase, point, finger.start, finger.last, id};
    finger.last = point;

    const size_t watchers = screen->watchers.size();
    for (size_t i = 0; i < watchers; ++i)
        if (!screen->watchers[i].life.over()) {
            const auto handler = screen->watchers[i].handler;
            handler(touch);
        }

    // The widget's own reaction comes first and may end the node, so its life is checked before
    // the handler runs.
    const auto tell = [](Node& node, const Touch& t) {
        node.touched(t);
        if (node.isAlive() && node.handlers_ && node.handlers_->touch) {
            const auto handler = node.handlers_->touch;
            handler(t);
        }
    };
    if (phase == Touch::Begin || phase == Touch::Move)
        for (size_t i = 0; i < finger.targets.size(); ++i) {
            if (finger.targets[i].taken) continue;
            Node* taker = finger.targets[i].node.get();
            while (taker && !taker->takesOver(touch)) taker = taker->parent();
            if (!taker) continue;
            bool known = false;
            for (Target& other : finger.targets) {
                Node* node = other.node.get();
                if (node == taker) {
                    known = true;
                    other = {taker, false, true};
                } else if (node && node->isBelow(*taker)) {
                    // Nodes inside the taker lose the touch. At Begin they haven't been told
                    // anything yet, so a Cancel is due only on Move.
                    other.node = nullptr;
                    Touch cancel = touch;
                    cancel.phase = Touch::Cancel;
                    if (phase == Touch::Move) tell(*node, cancel);
                }
            }
            if (known) continue;
            finger.targets.push_back({taker, false, true});
            // A taker that wasn't a target gets the Begin it has missed, at the place where the
            // finger went down, and then the current Move from the loop below. A list thus sees
            // the whole drag, though it began on a button in it.
            Touch begin = touch;
            begin.phase = Touch::Begin;
            begin.point = begin.last = finger.start;
            if (phase == Touch::Move) tell(*taker, begin);
        }
    for (Target& target : finger.targets) {
        Node* node = target.node.get();
        if (!node || !node->isRunning()) continue;
        touch.inside = node->contains(point);
        // Lost for good: a finger that slides off the node and back no longer taps it.
        if (!touch.inside || !node->isTouchable() || !node->isShown()) target.pressing = false;
        const Weak<Node> still = node;
        tell(*node, touch);
        if (phase != Touch::End || !touch.inside || !target.pressing || !still) continue;
        // Only the front target is remembered for the double tap check. This is noted before
        // tap(), whose handler may end the node or open something over it.
        if (&target == &finger.targets.front())
            screen->tapped = still, screen->tappedAt = point, screen->tappedFor = 0, screen->tappedOn = node->goesOn_;
        still->tap();
    }
    // Goes back only if its entry is still there; a handler that set a new scene has cleared it,
    // and the touch is over.
    if (phase == Touch::End || phase == Touch::Cancel) screen->fingers.erase(id);
    else if (auto again = screen->fingers.find(id); again != screen->fingers.end()) again->second = std::move(finger);
}

bool Stage::handle(const SDL_Event& event) {
    // From pixels with y downwards to design pixels with y upwards: at scale 2 and a height of
    // 1000, pixel (100, 200) becomes (50, 400).
    const auto fromPixels = [](float x, float y) {
        return Vec2{x / screen->scale, (static_cast<float>(screen->height) - y) / screen->scale};
    };
    // The window's own measure differs from its pixels on dense screens.
    const auto fromWindow = [&](float x, float y) {
        int w = screen->width, h = screen->height;
        if (screen->window) SDL_GetWindowSize(screen->window, &w, &h);
        return fromPixels(
            x * static_cast<float>(screen->width) / static_cast<float>(w), y * static_cast<float>(screen->height) / static_cast<float>(h));
    };
    switch (event.type) {
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            // SDL also makes mouse events out of touches; taking them too would count each finger
            // twice.
            if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) return true;
            touch(event.type == SDL_MOUSEBUTTONDOWN ? Touch::Begin : Touch::End,
                fromWindow(static_cast<float>(event.button.x), static_cast<float>(event.button.y)));
            return true;
        case SDL_MOUSEMOTION:
            // A mouse that moves without its button down has no finger 0 and is ignored.
            if (event.motion.which != SDL_TOUCH_MOUSEID && screen->fingers.count(0))
                touch(Touch::Move, fromWindow(static_cast<float>(event.motion.x), static_cast<float>(event.motion.y)));
            return true;
        case SDL_FINGERDOWN:
        case SDL_FINGERUP:
        case SDL_FINGERMOTION: {
            const auto phase = event.type == SDL_FINGERDOWN ? Touch::Begin : event.type == SDL_FINGERUP ? Touch::End : Touch::Move;
            // SDL gives finger positions as fractions of the window, hence the multiplication. The
            // number is shifted by one to leave 0 to the mouse: finger 2 becomes 3.
            touch(phase,
                fromPixels(event.tfinger.x * static_cast<float>(screen->width), event.tfinger.y * static_cast<float>(screen->height)),
                1 + static_cast<int>(event.tfinger.fingerId & 0xffff));
            return true;
        }
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
                SDL_GetRendererOutputSize(screen->renderer, &screen->width, &screen->height);
                measure();
            } else if (event.window.event == SDL_WINDOWEVENT_EXPOSED) {
                // The window's contents may be lost though no node has changed, so the next draw
                // has to run.
                changed();
            }
            return true;
        default: return false;
    }
}

const Canvas& Stage::canvas() { return screen->canvas; }
Stage::Counts Stage::counts() { return screen->counts; }
