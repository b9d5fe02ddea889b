// Finds what a player would see at once in a badly made window: texts that are squeezed or cut off, and texts and
// controls that stand on each other or out of their panel.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include <fmt/format.h>

#include "engine/node/Stage.h"
#include "engine/ui/Box.h"
#include "engine/ui/ListView.h"
#include "engine/ui/RichText.h"
#include "engine/ui/TextField.h"

// The constructor does the whole work in one walk through the tree, parents before children. Texts
// and controls go to seen_, and each newcomer is compared with those before it, so a pair is
// reported once.
class LayoutCheck {
public:
    explicit LayoutCheck(const Node& root) : root_(root) { visit(root, {0, 0, Stage::size().width, Stage::size().height}, &root); }
    std::vector<std::string> faults;

private:
    // room is the part of the screen left by the clipping parents, ground the last picture
    // beneath, or null inside a list. Both are passed by value, so a node changes them for its
    // children but not for its siblings.
    void visit(const Node& node, Rect room, const Node* ground) {
        if (!node.isVisible()) return;
        const Rect area = onScreen(node, {0, 0, node.size().width, node.size().height});
        const auto* label = dynamic_cast<const Label*>(&node);
        if (label && !label->text().empty()) checkText(*label, room, ground);
        else if (isControl(node))
            add(node, area, room, dynamic_cast<const RichText*>(&node) || !ground ? ground : &root_);  // buttons may sit on an edge
        if (dynamic_cast<const Box*>(&node)) checkInside(node, area, ground);
        if (node.isClipping()) room = meet(room, area);
        const auto* image = dynamic_cast<const Image*>(&node);
        if (image && image->picture() && area.width > 0) ground = &node;
        // Null turns checkInside off for the rows, until a picture within a row becomes the ground
        // of its children.
        if (dynamic_cast<const ListView*>(&node)) ground = nullptr;  // it scrolls
        for (const auto& child : node.children()) visit(*child, room, ground);
    }

    static constexpr float slack = 4;
    struct Seen {
        const Node* node;
        Rect area;
    };

    static bool isControl(const Node& node) {
        const auto* rich = dynamic_cast<const RichText*>(&node);
        return (rich && !rich->text().empty()) || dynamic_cast<const Button*>(&node) || dynamic_cast<const CheckBox*>(&node) ||
            dynamic_cast<const Slider*>(&node) || dynamic_cast<const TextField*>(&node);
    }
    // Converts two opposite corners; min and abs put them in order again when the node is
    // mirrored.
    static Rect onScreen(const Node& node, Rect r) {
        const Vec2 a = node.toScreen({r.x, r.y}), b = node.toScreen({r.x + r.width, r.y + r.height});
        return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
    }
    // Parts that do not touch give 0, never a negative size: 0 to 10 and 20 to 30 give max(0, 10 -
    // 20) = 0. checkInside multiplies width by height, and two negatives would look like an area.
    static Rect meet(const Rect& a, const Rect& b) {
        const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
        return {
            x, y, std::max(0.0f, std::min(a.x + a.width, b.x + b.width) - x), std::max(0.0f, std::min(a.y + a.height, b.y + b.height) - y)};
    }
    std::string nameOf(const Node& node) const {
        if (&node == &root_) return "the screen";
        std::string name = node.name();
        if (const auto* label = dynamic_cast<const Label*>(&node)) name += "“" + label->text() + "”";
        for (const Node* above = node.parent(); above; above = above->parent())
            if (!above->name().empty()) return above->name() + "/" + name;
        return name;
    }

    void checkText(const Label& label, Rect room, const Node* ground) {
        const int wanted = label.style().size;
        // A text wanted at 20 is reported when it is shown at 15, but not at 17.
        if (label.shownFontSize() < wanted * 0.8f)
            faults.push_back(fmt::format("{} is squeezed from size {} to {}", nameOf(label), wanted, label.shownFontSize()));
        if (label.boxSize().width > 0 && label.textSize().width > label.boxSize().width + 1)
            faults.push_back(fmt::format("{} is too long for its box", nameOf(label)));
        Rect text = label.textArea();
        const float air = std::min(
            text.height / 2, static_cast<float>(label.shownFontSize()) * 0.15f);  // of the line, above and below the characters
        text.y += air;
        text.height -= 2 * air;
        add(label, onScreen(label, text), room, ground);
    }

    void checkInside(const Node& node, const Rect& area, const Node* ground) {
        if (!ground) return;
        const Rect inside = meet(area, onScreen(*ground, {0, 0, ground->size().width, ground->size().height}));
        // A box of 100 by 40 with only 30 of its width on the ground covers 1200 of 4000, less
        // than half, and is not reported.
        if (inside.width * inside.height < area.width * area.height / 2) return;  // meant to stand beside it
        if (inside.width < area.width - slack || inside.height < area.height - slack)
            faults.push_back(fmt::format("{} sticks out of {}", nameOf(node), nameOf(*ground)));
    }

    void add(const Node& node, const Rect& area, const Rect& room, const Node* ground) {
        const Rect seen = meet(area, room);
        // Such a node is not remembered either, so nothing can stand on it. Further on, the ground
        // is compared with the whole area, but other nodes only with what is visible.
        if (seen.width <= slack || seen.height <= slack) return;  // scrolled out of view
        checkInside(node, area, ground);
        for (const Seen& other : seen_) {
            const Rect both = meet(seen, other.area);
            if (both.width > slack && both.height > slack && !node.isBelow(*other.node))
                faults.push_back(fmt::format("{} stands on {}", nameOf(node), nameOf(*other.node)));
        }
        seen_.push_back({&node, seen});
    }

    const Node& root_;
    std::vector<Seen> seen_;
};

// `root` has the size of the screen.
inline std::vector<std::string> checkLayout(const Node& root) { return LayoutCheck(root).faults; }
