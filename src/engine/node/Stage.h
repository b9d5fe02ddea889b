// The screen, the tree that stands on it, and the touches it takes. All measures are design pixels: the
// screen is 1280 × 720 of them, and wider or higher where the device's shape asks for it.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Geometry.h"
#include "engine/draw/Bitmap.h"
#include "engine/node/Node.h"

struct SDL_Renderer;
union SDL_Event;

class Stage {
public:
    static constexpr Size kDesign{1280, 720};

    struct Options {
        int width = 1280, height = 720;  // in pixels
        bool window = false;  // false: draws into memory (tests, pictures)
        std::string title;
    };
    static bool open(const Options& options);
    static void close();
    static bool isOpen();

    static Size size();  // in design pixels
    static Vec2 center() { return {size().width / 2, size().height / 2}; }
    static float pixelScale();  // pixels of the device for one design pixel
    static SDL_Renderer* renderer();
    static void setTitle(const std::string& title);
    static bool loadsInBackground();  // pictures: with a window yes, in tests no
    static void setLoadsInBackground(bool background);

    // The scene that runs; the former one ends at the end of the frame. It always has the size of the screen.
    static Node* scene();
    static void setScene(std::unique_ptr<Node> scene);

    static void step(double elapsed);  // actions, long presses, steps of nodes
    static bool draw();  // false when nothing has changed since the last frame
    static void layOut();  // puts all that is visible into its place, as drawing does, and paints nothing
    static bool isDrawing();
    static void endFrame();  // frees what was removed
    static Bitmap snapshot();
    static bool savePicture(const std::string& file);  // as PNG

    static bool handle(const SDL_Event& event);  // false for what does not concern the screen
    static void touch(Touch::Phase phase, Vec2 point, int finger = 0);
    // Sees every touch and takes none.
    static void watchTouches(Owner& owner, std::function<void(const Touch&)> handler);
    // The top node that would get a touch at this point.
    static Node* hit(Vec2 point);

    struct Counts {
        int triangles, batches, builtMeshes;
    };
    static Counts counts();  // of the last frame
    static const Canvas& canvas();  // what it drew

private:
    friend class Node;
    static void changed();
    static void bury(std::unique_ptr<Node> node);
    static void activate(Node& node);
    static void countBuilt();
};
