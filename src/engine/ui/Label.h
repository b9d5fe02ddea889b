// A text of one style. Its size is known at once.
#pragma once

#include "engine/node/Node.h"
#include "engine/ui/Font.h"

enum class Align { Start, Middle, End };  // left, centre, right; or top, middle, bottom

class Label : public Node {
public:
    explicit Label(std::string_view text = "", int fontSize = 22, Color color = {240, 250, 255, 255});

    void setText(std::string_view text);
    const std::string& text() const { return text_; }
    const TextStyle& style() const { return style_; }
    void setStyle(const TextStyle& style);
    void setFontSize(int size);
    void setTextColor(Color color);
    Color textColor() const { return style_.color; }
    void setOutline(int width, Color color = {0, 0, 0, 255});
    void setShadow(bool shadow);
    void setBold(bool bold);
    // A small picture before the first character: it belongs to the text, in size and place. "" takes it away.
    void setMark(std::string_view picture);

    // Without a box the label is as large as its text. With one it keeps the box's size, wraps at its width, and
    // places the text in it; a width or height of 0 grows with the text. A text too large for a full box is drawn
    // smaller, down to 60 %: captions always fit. A size given from outside (setSize) is a box too.
    void setBox(Size box);
    Size boxSize() const { return box_; }
    void setWidth(float width) override { setBox({width, box_.height}); }
    void setHeight(float height) override { setBox({box_.width, height}); }
    void setAlign(Align across, Align down = Align::Middle);
    void setWrap(bool wraps);  // false: one line, made smaller to fit the box
    void setLineSpace(float extra);
    void setVertical(bool vertical);  // one character a line
    Size textSize() const { return textSize_; }  // of the text itself
    Rect textArea() const;  // where in the node the text stands
    int lineCount() const { return static_cast<int>(lines_.size()); }
    int shownFontSize() const { return shownSize_; }  // what a box has made of the font size

protected:
    void build(Mesh& mesh) override;
    void prepare() override;
    void sizeChanged() override;
    std::unique_ptr<Node> cloneSelf() const override;

private:
    struct Line {
        size_t from, count;
        float width;
    };
    void lay();
    bool arrange(int size, const std::vector<float>& widths, float limit, bool wholeWords);  // false when it is too large for the box
    float lineHeight(int size) const;
    float markWidth(int size) const;  // with the gap after it
    std::string text_;
    std::u32string characters_;
    TextStyle style_;
    PictureRef mark_;
    Size box_, textSize_;
    Align across_ = Align::Start, down_ = Align::Middle;
    bool wraps_ = true, vertical_ = false, sizing_ = false;
    float lineSpace_ = 0;
    int shownSize_ = 0, version_ = 0;
    std::vector<Line> lines_;
};
