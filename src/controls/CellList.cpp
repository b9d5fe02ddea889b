/*
 * Lays cells out in lines, few at first. fillCells keeps the count and the filler, and showLines
 * builds as many lines as `lines_` allows; scrolling and showCell raise that number and build
 * again. It is not lowered by a new fill, so a refreshed list keeps the length it had grown to.
 */
#include "controls/CellList.h"

#include <algorithm>

// `perLine_` reads `line_`, so `line_` has to stay declared before it in the class.
CellList::CellList(ListView& list, std::unique_ptr<Node> line, size_t more)
    : list_(list), line_(std::move(line)), perLine_(std::max<size_t>(line_->children().size(), 1)), lines_(kLines) {
    if (line_->children().empty()) line_->make<Node>();  // a damaged layout
    list_.onScroll([this, more] {
        if (!list_.isAtEnd() || lines_ * perLine_ >= count_) return;
        lines_ += more;
        showLines();
    });
}

void CellList::fillCells(size_t count, std::function<void(Node& cell, size_t at)> show) {
    count_ = count;
    show_ = std::move(show);
    showLines();
}

void CellList::showLines() {
    std::vector<size_t> lines;  // by their first cells
    // 14 cells at 4 a line give the firsts 0, 4, 8 and 12; the last line then hides its third and
    // fourth cell.
    for (size_t first = 0; first < count_ && lines.size() < lines_; first += perLine_) lines.push_back(first);
    list_.fill(*line_, lines, [this](Node& line, size_t first) {
        for (size_t i = 0; i < perLine_; ++i) {
            Node& cell = *line.children()[i];
            cell.setVisible(first + i < count_);
            if (first + i < count_) show_(cell, first + i);
        }
    });
}

void CellList::showCell(size_t at) {
    const size_t line = at / perLine_;
    // A line that is not built yet can't be scrolled to, so the list grows up to it first.
    if (line >= lines_) lines_ = line + 1, showLines();
    list_.showItem(line);
}
