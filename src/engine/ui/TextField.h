// A line (or box) that the player types into, also through a Chinese input method.
#pragma once

#include <functional>
#include <optional>

#include "engine/node/Node.h"
#include "engine/ui/Label.h"

class TextField : public Node {
public:
    explicit TextField(std::string_view placeholder = "", int fontSize = 22);
    ~TextField() override;

    void setText(std::string_view text);  // without a call; cut to the greatest length
    const std::string& text() const { return text_; }
    void setPlaceholder(std::string_view text);
    void setMaxLength(int characters);  // 0: any length
    void setPassword(bool password);  // shows dots
    void setMultiLine(bool multiLine);  // return starts a new line
    void setStyle(const TextStyle& style);
    void onChange(std::function<void()> handler);
    void onReturn(std::function<void()> handler);  // without one, return ends the typing

    void focus();  // opens the keyboard
    void blur();
    bool isFocused() const { return focused() == this; }
    static TextField* focused();

    // What the host types, pastes and presses. `composing`: what the input method still works on.
    void type(std::string_view text);
    void compose(std::string_view composing);
    enum class Key { Left, Right, Home, End, Backspace, Delete, Return };
    void press(Key key);
    static bool handle(const union SDL_Event& event);  // true when it was for the focused field

protected:
    void build(Mesh& mesh) override;
    void prepare() override;
    std::unique_ptr<Node> cloneSelf() const override;
    void touched(const Touch& touch) override;
    void tapped() override;
    void left() override;
    void step(double elapsed) override;
    void sizeChanged() override;

private:
    struct Line {
        size_t from, count;
    };
    void lay();
    bool insert(std::string_view text);  // at the caret, as much as there is room for
    void edited();  // by the player
    void moveCaret(size_t to);
    size_t characterAt(Vec2 point) const;  // the place between two characters nearest to it
    float lineTop(size_t line) const;
    void placeKeyboard() const;
    std::u32string characters_, composing_;
    std::string text_;
    std::u32string placeholder_;
    TextStyle style_;
    int maxLength_ = 0, version_ = 0;
    size_t caret_ = 0;
    bool password_ = false, multiLine_ = false, watching_ = false;
    double blink_ = 0;
    std::function<void()> change_, return_;

    // What is shown, and how far it is scrolled.
    std::u32string shown_;
    std::vector<Line> lines_;
    Vec2 scroll_, caretPlace_;
    std::optional<Vec2> touch_;
};
