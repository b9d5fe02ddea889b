/*
 * Lays out the visible, unbound children of a panel in a row, a column or a grid. Each setter
 * here, and each reported change of a child, leads to arrange(), which measures the children in a
 * first pass, sizes the box, and places them in a second. The flag busy_ keeps the changes it
 * makes itself from starting it again, and holds a clone still until cloned() is called.
 */
#include "engine/ui/Box.h"

#include <algorithm>
#include <cmath>

Box::Box(Flow flow) : flow_(flow) {}

void Box::setColumns(int columns) {
    columns_ = std::max(columns, 1);
    arrange();
}

void Box::setGap(Vec2 gap) {
    gap_ = gap;
    arrange();
}

void Box::setPadding(Insets padding) {
    padding_ = padding;
    arrange();
}

void Box::setAlign(Vec2 align) {
    align_ = align;
    arrange();
}

void Box::setSize(Size size) {
    given_ = size;
    arrange();
}

void Box::arrange() {
    if (busy_) return;
    busy_ = true;  // what follows moves and sizes, and so reports back
    Size largest, total;
    int count = 0;
    const auto each = [this](const auto& use) {
        for (const auto& child : children())
            if (child->isVisible() && !child->binding())
                use(*child, Size{child->size().width * child->scale().x, child->size().height * child->scale().y});
    };
    each([&](Node&, Size size) {
        largest = {std::max(largest.width, size.width), std::max(largest.height, size.height)};
        total = {total.width + size.width, total.height + size.height};
        ++count;
    });
    const int columns = flow_ == Flow::Row ? count : flow_ == Flow::Column ? 1 : std::min(columns_, count);
    // Rounds up: 5 children in 3 columns give (5 + 2) / 3 = 2 rows. An empty row or grid has 0
    // columns, which must not divide.
    const int rows = columns ? (count + columns - 1) / columns : 0;
    Size need = largest;
    if (flow_ == Flow::Row) need.width = total.width;
    if (flow_ == Flow::Column) need.height = total.height;
    if (flow_ == Flow::Grid) need = {largest.width * static_cast<float>(columns), largest.height * static_cast<float>(rows)};
    need.width += gap_.x * static_cast<float>(std::max(columns - 1, 0));
    need.height += gap_.y * static_cast<float>(std::max(rows - 1, 0));

    // Goes to the panel directly: the box's own setSize() would record the measured size in
    // given_, and the box would no longer follow its children.
    Panel::setSize({given_.width > 0 ? given_.width : need.width + padding_.left + padding_.right,
        given_.height > 0 ? given_.height : need.height + padding_.bottom + padding_.top});
    const Size room{size().width - padding_.left - padding_.right, size().height - padding_.bottom - padding_.top};
    // Room that is left over is shared out by align_: with 300 of room, 200 needed and .5, the
    // children start 50 in. y points up, so `top` is the far edge.
    const float left = padding_.left + (room.width - need.width) * align_.x;
    const float top = padding_.bottom + (room.height - need.height) * align_.y + need.height;

    Vec2 at{left, top};  // the top left corner of the next child's cell
    int column = 0;
    each([&](Node& child, Size size) {
        const Size cell{flow_ == Flow::Row ? size.width : largest.width, flow_ == Flow::Column ? size.height : largest.height};
        const Vec2 corner{at.x + (cell.width - size.width) * align_.x, at.y - cell.height + (cell.height - size.height) * align_.y};
        // Only the corner is rounded and the anchor's share added after, so the child's edge, not
        // its anchor, lands on a whole design pixel.
        child.setPosition(std::round(corner.x) + child.anchor().x * size.width, std::round(corner.y) + child.anchor().y * size.height);
        if (++column < columns) {
            at.x += cell.width + gap_.x;
        } else {
            column = 0;
            at = {left, at.y - cell.height - gap_.y};
        }
    });
    busy_ = false;
}

std::unique_ptr<Node> Box::cloneSelf() const {
    auto copy = std::make_unique<Box>(flow_);
    copy->copyLook(*this);
    copy->columns_ = columns_;
    copy->gap_ = gap_;
    copy->align_ = align_;
    copy->padding_ = padding_;
    copy->given_ = given_;
    copy->busy_ = true;  // its children come as they were placed
    return copy;
}

void Box::cloned() {
    Panel::cloned();
    busy_ = false;
}
