// Points, sizes, rectangles and colours. x runs to the right and y upwards.
#pragma once

#include <cmath>
#include <cstdint>
#include <string_view>

struct Vec2 {
    float x = 0, y = 0;
    Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    Vec2 operator*(float k) const { return {x * k, y * k}; }
    Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    bool operator==(const Vec2&) const = default;
    float length() const { return std::hypot(x, y); }
};

struct Size {
    float width = 0, height = 0;
    bool operator==(const Size&) const = default;
};

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;
    bool contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
    bool meets(const Rect& o) const { return x < o.x + o.width && o.x < x + width && y < o.y + o.height && o.y < y + height; }
    bool operator==(const Rect&) const = default;
};

// The stretchable middle of a nine-slice picture is what these borders leave.
struct Insets {
    float left = 0, bottom = 0, right = 0, top = 0;
    bool operator==(const Insets&) const = default;
};

struct Color {
    uint8_t r = 255, g = 255, b = 255, a = 255;
    bool operator==(const Color&) const = default;

    // Six hexadecimal digits, with or without "#"; white for anything else.
    static constexpr Color hex(std::string_view text) {
        if (!text.empty() && text[0] == '#') text.remove_prefix(1);
        if (text.size() < 6) return {};
        int part[3] = {};
        for (int i = 0; i < 6; ++i) {
            char c = text[i];
            int digit = c >= '0' && c <= '9' ? c - '0' : c >= 'a' && c <= 'f' ? c - 'a' + 10 : c >= 'A' && c <= 'F' ? c - 'A' + 10 : -1;
            if (digit < 0) return {};
            part[i / 2] = part[i / 2] * 16 + digit;
        }
        return {uint8_t(part[0]), uint8_t(part[1]), uint8_t(part[2]), 255};
    }
};
