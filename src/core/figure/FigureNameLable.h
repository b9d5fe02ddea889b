// The name plate of a player: segments side by side, each in its own colour. Badges are its children.
#pragma once

#include <string>
#include <vector>

#include "engine/node/Node.h"
#include "engine/ui/Font.h"

class FigureNameLable final : public Node {
public:
    FigureNameLable(int segments, int fontSize, Color color);

    void setNameText(int segment, std::string_view text);  // from 1
    void setNameColor(int segment, Color color);
    const std::string& nameText(int segment) const { return segments_[segment - 1].text; }
    Color nameColor(int segment) const { return segments_[segment - 1].color; }

protected:
    void build(Mesh& mesh) override;
    void prepare() override;

private:
    void lay();
    struct Segment {
        std::string text;
        std::u32string characters;
        Color color;
    };
    std::vector<Segment> segments_;
    TextStyle style_;
    int version_ = 0;
};
