// A line (or box) that the player types into, also through a Chinese input method.
#pragma once

#include <functional>

#include "engine/node/Node.h"
#include "engine/ui/Label.h"

class TextField : public Node {
public:
    explicit TextField(std::string_view placeholder = "", int fontSize = 22);

    void setText(std::string_view text);
    const std::string& text() const { return text_; }
    void setPlaceholder(std::string_view text);
    void setMaxLength(int characters);            // 0: any length
    void setPassword(bool password);              // shows dots
    void setMultiLine(bool multiLine);
    void setStyle(const TextStyle& style);
    void onChange(std::function<void()> handler);
    void onReturn(std::function<void()> handler);

    void focus();                                 // opens the keyboard
    void blur();
    bool isFocused() const;
    static TextField* focused();

    // What the host types, pastes and presses. `composing`: what the input method still works on.
    void type(std::string_view text);
    void compose(std::string_view composing);
    enum class Key { Left, Right, Home, End, Backspace, Delete, Return };
    void press(Key key);
    static bool handle(const union SDL_Event& event);     // true when it was for the focused field

protected:
    void build(Mesh& mesh) override;
    std::unique_ptr<Node> cloneSelf() const override;
    void touched(const Touch& touch) override;
    void tapped() override;
    void left() override;
    void step(double elapsed) override;
    void sizeChanged() override;

private:
    std::u32string characters_, composing_;
    std::string text_, placeholder_;
    TextStyle style_;
    int maxLength_ = 0;
    size_t caret_ = 0;
    bool password_ = false, multiLine_ = false;
    double blink_ = 0;
    std::function<void()> change_, return_;
};
