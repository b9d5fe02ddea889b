// Small white pictures that effects and particles are made of: tinted, turned and added up they become fire, magic and
// weather. Drawn once for a screen.
#pragma once

#include <string_view>

#include "engine/draw/Mesh.h"

enum class Light { Soft, Spark, Ring, Runes, Ray, Beam, Slash, Smoke, Petal, Leaf, Flake, Feather, Star, Bolt, Bubble, COUNT };

Light lightNamed(std::string_view name);  // "petal"; Soft for an unknown name
const Picture& lightPicture(Light light);

// How a light lies in a mesh: around `at`, turned against the clock.
struct LightPlace {
    Vec2 at;
    Size size;
    float turn = 0;  // degrees
    Color color;
    Blend blend = Blend::Add;
};
void addLight(Mesh& mesh, Light light, const LightPlace& place);
