// Petals, snow, sparks, mist: many small pictures from one source. How they look and move is read from
// "particles/<id>.json"; a missing file shows a stand-in of the kind that the id asks for.
#pragma once

#include <array>
#include <functional>
#include <string_view>
#include <vector>

#include "engine/draw/Lights.h"
#include "engine/node/Node.h"

class Value;

// Ranges are {least, most}; a particle takes a value between them.
struct ParticleStyle {
    ParticleStyle() = default;
    explicit ParticleStyle(const Value& settings);
    // Of a file's settings, or a stand-in's.
    static ParticleStyle of(std::string_view id);
    static bool exists(std::string_view id);  // as a file

    using Range = std::array<float, 2>;
    Light picture = Light::Soft;  // its name in the file: "petal"
    bool shines = false;  // adds its light to what lies behind
    int most = 60;  // at one time
    float rate = 20;  // new ones a second
    float seconds = 0;  // of one play; 0: it has no end of its own
    Range life{2, 3}, size{10, 16}, speed{20, 40}, angle{0, 360}, spin{0, 0};  // angle and spin in degrees, against the clock
    float grow = 1;  // size at the end, as a part of that at the start
    float sway = 0, flutter = 0;  // pixels from side to side; how much it turns in depth
    Vec2 pull;  // pixels a second, each second
    Size area;  // where they start, around the node's middle; absent: all of the node
    bool hasArea = false;
    std::vector<Color> colors{{}};  // each takes one
};

class Particles : public Node {
public:
    Particles() = default;
    explicit Particles(std::string_view id) { setStyle(ParticleStyle::of(id)); }
    void setStyle(const ParticleStyle& style);

    // Begins anew. `loop`: until it is removed; otherwise for the style's seconds (1 where it has none), and the node
    // removes itself when the last particle has gone. `pace`: 2 is twice as fast.
    void play(bool loop, float pace = 1);
    void stop() { emitting_ = false; }  // the ones that fly fly on
    void fill();  // as if it had run for a while already: weather
    int count() const { return static_cast<int>(particles_.size()); }

protected:
    void build(Mesh& mesh) override;
    void step(double elapsed) override;

private:
    struct Particle {
        Vec2 at, velocity;
        float age, life, size, turn, spin, phase;
        Color color;
    };
    void move(float elapsed);
    void emit();
    float between(const ParticleStyle::Range& range) { return range[0] + (range[1] - range[0]) * chance(); }
    float chance();  // 0 to 1; its own, so that a look never changes what the game draws from

    ParticleStyle style_;
    std::vector<Particle> particles_;
    float pace_ = 1, due_ = 0, played_ = 0;
    uint32_t seed_ = 1;
    bool emitting_ = false, loop_ = true;
};
