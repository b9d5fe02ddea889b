#include "engine/ui/Particles.h"

#include <cmath>
#include <numbers>

#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/base/Value.h"
#include "engine/host/Files.h"

namespace {

constexpr float kRadians = std::numbers::pi_v<float> / 180;

// What stands in for missing files, in their own form.
struct Kind {
    std::string_view word, settings;
};
// The order counts: of() takes the first word that occurs in the id, and picks by position when
// none does. A new or moved row changes what such ids show.
constexpr Kind kKinds[] = {
    // weather falls from a line as wide as the screen, over all that is written there
    {"snow",
        R"({"picture": "flake", "area": [1700, 60], "most": 60, "rate": 7, "life": [7, 9], "size": [6, 16], "speed": [80, 130], "angle": [262, 278], "spin": [-40, 40], "sway": 24, "colors": ["ffffff90", "dff2ff80"]})"},
    {"petal",
        R"({"picture": "petal", "area": [1900, 60], "most": 45, "rate": 5, "life": [7, 10], "size": [10, 20], "speed": [70, 120], "angle": [245, 275], "spin": [-80, 80], "sway": 40, "flutter": 1, "colors": ["ffc4d888", "ff9dc070", "ffe4ee80"]})"},
    {"flowers",
        R"({"picture": "petal", "area": [1900, 60], "most": 170, "rate": 18, "life": [7, 10], "size": [10, 20], "speed": [70, 120], "angle": [245, 275], "spin": [-80, 80], "sway": 40, "flutter": 1, "colors": ["ffc4d8", "ff9dc0", "ffe4ee"]})"},
    {"leaf",
        R"({"picture": "leaf", "area": [1900, 60], "most": 35, "rate": 4, "life": [7, 10], "size": [12, 22], "speed": [70, 120], "angle": [235, 275], "spin": [-90, 90], "sway": 46, "flutter": 1, "colors": ["f0b04c80", "d8743c70", "c8a83c80"]})"},
    {"mist",
        R"({"picture": "smoke", "area": [1500, 500], "most": 26, "rate": 3, "life": [7, 10], "size": [180, 320], "speed": [12, 30], "angle": [-10, 10], "spin": [-4, 4], "grow": 1.3, "colors": ["ffffff50", "e4eefc48"]})"},
    {"spark",
        R"({"picture": "spark", "shines": true, "most": 90, "rate": 40, "life": [0.5, 1.1], "size": [8, 24], "speed": [10, 70], "spin": [-90, 90], "grow": 0.2, "colors": ["ffe9a0", "ffc860", "fff8e0"]})"},
    {"ember",
        R"({"picture": "soft", "shines": true, "most": 120, "rate": 24, "life": [3, 5], "size": [4, 10], "speed": [30, 70], "angle": [70, 110], "sway": 18, "grow": 0.3, "colors": ["ff9040", "ffc050", "ff6030"]})"},
    {"firefly",
        R"({"picture": "soft", "shines": true, "most": 40, "rate": 6, "life": [4, 7], "size": [8, 16], "speed": [8, 24], "sway": 30, "colors": ["d8ff80", "a0ffb0"]})"},
    {"bubble",
        R"({"picture": "bubble", "most": 60, "rate": 9, "life": [4, 7], "size": [8, 26], "speed": [40, 80], "angle": [84, 96], "sway": 14, "colors": ["d0f4ff", "ffffff"]})"},
};
// Names that say no kind: the numbers of the game's own files, and all others by turns.
constexpr std::pair<std::string_view, std::string_view> kNumbers[] = {
    {"9903", "spark"}, {"9904", "spark"}, {"9911", "flowers"}, {"9914", "flowers"}, {"9922", "snow"}};

Color colorOf(const Value& text) {
    const std::string& hex = text.text();
    Color color = Color::hex(hex);
    // The last two digits are read as the blue of a second colour to get the alpha: "ffffff90"
    // gives "000090", whose blue is 0x90, or 144.
    if (hex.size() == 8) color.a = Color::hex("0000" + hex.substr(6)).b;
    return color;
}

}  // namespace

ParticleStyle::ParticleStyle(const Value& s) {
    const auto range = [&](const char* name, Range absent) {
        const Value& value = s[name];
        // A lone number serves as both ends, so 5 acts as [5, 5]. What is neither a number nor of
        // size two counts as absent.
        if (value.isNumber()) return Range{static_cast<float>(value.toDouble()), static_cast<float>(value.toDouble())};
        return value.size() == 2 ? Range{static_cast<float>(value.at(0).toDouble()), static_cast<float>(value.at(1).toDouble())} : absent;
    };
    const auto number = [&](const char* name, float absent) { return static_cast<float>(s[name].toDouble(absent)); };
    // The members already hold their defaults when this body runs, so below they are passed as the
    // values for missing settings.
    picture = lightNamed(s["picture"].text());
    shines = s["shines"].toBool();
    most = std::clamp(s["most"].toInt(most), 1, 1000);
    // The upper bound also limits how many births move() loops through for a stretch of time.
    rate = std::clamp(number("rate", rate), 0.0f, 10000.0f);
    seconds = number("seconds", seconds);
    life = range("life", life);
    // build() divides the age by the life, so no life may be 0.
    for (float& end : life) end = std::max(end, 0.05f);
    size = range("size", size);
    speed = range("speed", speed);
    angle = range("angle", angle);
    spin = range("spin", spin);
    grow = number("grow", grow);
    sway = number("sway", sway);
    flutter = number("flutter", flutter);
    if (const Range to = range("pull", {0, 0}); s.has("pull")) pull = {to[0], to[1]};
    // hasArea tells an area of [0, 0], a single point in the middle, from none given, which means
    // the whole node.
    if (const Range box = range("area", {0, 0}); s.has("area")) area = {box[0], box[1]}, hasArea = true;
    // An empty list leaves the one default colour in place. emit() needs at least one, or its last
    // index would wrap below 0.
    if (s["colors"].size()) {
        colors.clear();
        for (const Value& color : s["colors"].items()) colors.push_back(colorOf(color));
    }
}

bool ParticleStyle::exists(std::string_view id) { return Files::exists("particles/" + std::string(id) + ".json"); }

ParticleStyle ParticleStyle::of(std::string_view id) {
    const std::string file = "particles/" + std::string(id) + ".json";
    if (const auto text = Files::read(file)) {
        std::string error;
        const Value settings = Value::parseJson(*text, &error);
        if (settings.isMap()) return ParticleStyle(settings);
        Logger::error(file, error);
    }
    // Numbers must equal the whole id, while a kind's word need only occur in it: snow_soft shows
    // snow.
    std::string_view word = id;
    for (const auto& [number, kind] : kNumbers)
        if (id == number) word = kind;
    for (const Kind& kind : kKinds)
        if (word.find(kind.word) != word.npos) return ParticleStyle(Value::parseJson(kind.settings));
    return ParticleStyle(Value::parseJson(kKinds[parseWhole(id, static_cast<long long>(id.size())) % std::size(kKinds)].settings));
}

void Particles::setStyle(const ParticleStyle& style) {
    // Particles in flight keep the life, size and colour they drew, but follow the new pull, grow,
    // sway and flutter at once.
    style_ = style;
    particles_.reserve(style_.most);  // none is allocated while they fly
}

float Particles::chance() {
    // Unsigned numbers wrap at 32 bits, which this kind of generator relies on. Its lowest bits
    // repeat soonest and are dropped; the 24 that remain fit a float exactly, so the result can be
    // 0 but never 1.
    seed_ = seed_ * 1664525u + 1013904223u;
    return static_cast<float>(seed_ >> 8) / static_cast<float>(1 << 24);
}

void Particles::play(bool loop, float pace) {
    particles_.clear();
    loop_ = loop;
    // A pace of 0 or less would halt time or turn it back, so it counts as 1.
    pace_ = pace > 0 ? pace : 1;
    played_ = due_ = 0;
    emitting_ = true;
    static uint32_t plays = 0;
    seed_ = ++plays * 2654435761u;  // no two alike
    setStepping(true);
    redraw();
}

void Particles::fill() {
    // Works only after play(), since move() adds nothing while emission is off. It runs for the
    // longest life, about 90 moves for 9 seconds, and leaves played_ alone, so a timed play isn't
    // shortened.
    for (float t = 0; t < style_.life[1]; t += 0.1f) move(0.1f);
    redraw();
}

void Particles::emit() {
    const Size room = style_.hasArea ? style_.area : size();
    // Angle 0 points right and 90 up. The snow's 262 to 278 lies around 270, where the cosine is
    // near 0 and the sine near -1, so it falls.
    const float angle = between(style_.angle) * kRadians, speed = between(style_.speed);
    // chance() - 0.5 spreads the start evenly to both sides of the node's middle. For the colour,
    // a chance of 0.5 among three gives 1.5, cut to index 1; the min holds the index within the
    // list.
    particles_.push_back({{size().width / 2 + (chance() - 0.5f) * room.width, size().height / 2 + (chance() - 0.5f) * room.height},
        {std::cos(angle) * speed, std::sin(angle) * speed}, 0, between(style_.life), between(style_.size), chance() * 360,
        between(style_.spin), chance() * 6.28f,
        style_.colors[std::min(static_cast<size_t>(chance() * static_cast<float>(style_.colors.size())), style_.colors.size() - 1)]});
}

void Particles::move(float elapsed) {
    for (Particle& p : particles_) {
        p.age += elapsed;
        p.velocity += style_.pull * elapsed;
        p.at += p.velocity * elapsed;
        p.turn += p.spin * elapsed;
    }
    // Done before the births, so that the dead free their places within the same move. It also
    // keeps age below life, on which the fade in build() rests.
    std::erase_if(particles_, [](const Particle& p) { return p.age >= p.life; });
    if (!emitting_) return;
    // The fraction is carried over: at a rate of 7 and moves of 0.1 seconds, due_ goes to 0.7,
    // then to 1.4, which adds one and leaves 0.4. Births that find no room are dropped, so no
    // burst follows when places come free.
    due_ += style_.rate * elapsed;
    for (; due_ >= 1; --due_)
        if (static_cast<int>(particles_.size()) < style_.most) emit();
}

void Particles::step(double elapsed) {
    const float moved = static_cast<float>(elapsed) * pace_;
    played_ += moved;
    // played_ counts time after the pace: at pace 2, a style of 3 seconds emits for 1.5.
    if (!loop_ && played_ >= (style_.seconds > 0 ? style_.seconds : 1)) emitting_ = false;
    move(moved);
    redraw();
    if (emitting_ || !particles_.empty()) return;
    // A loop gets here after stop(); its node stays, at rest until the next play(). The removal of
    // the other kind comes last, as nothing may touch a node that has left its owner.
    if (loop_) setStepping(false);
    else removeFromParent();
}

void Particles::build(Mesh& mesh) {
    for (const Particle& p : particles_) {
        // t runs from 0 to below 1 over the life. The fade takes the first and the last fifth: at
        // t = 0.1 half the alpha shows. With a grow of 1.3, the side at t = 0.5 is 1.15 times the
        // size.
        const float t = p.age / p.life, shown = std::min(1.0f, std::min(t, 1 - t) * 5), side = p.size * (1 + (style_.grow - 1) * t);
        Color color = p.color;
        color.a = static_cast<uint8_t>(static_cast<float>(color.a) * shown);
        // The phase drawn at birth keeps particles out of step with one another. The swing shifts
        // only the drawn place, never p.at, so it doesn't add up. At a flutter of 1 the depth runs
        // between 1 and 0.2, so the picture never thins to nothing.
        const float swing = std::sin(p.phase + p.age * 1.7f),
                    depth = 1 - style_.flutter * (0.5f + 0.5f * std::sin(p.phase * 3 + p.age * 3.1f)) * 0.8f;
        addLight(mesh, style_.picture,
            {{p.at.x + swing * style_.sway, p.at.y}, {side, side * depth}, p.turn, color, style_.shines ? Blend::Add : Blend::Normal});
    }
}
