// A text with markup. Tags: <font color='#FFA650' size='20'>, <outline color= size=>, <shadow color=>, <b>,
// <a href='...'> (answers a tap), <img src='...' width='30' height='30'/>, <br/>. Entities: &lt; &gt; &amp; &quot; &apos;.
// Broken markup shows as the text that it is. Texts from outside go through escapeMarkup first.
#pragma once

#include <functional>

#include "engine/node/Node.h"
#include "engine/ui/Label.h"

class RichText : public Node {
public:
    explicit RichText(std::string_view markup = "", int fontSize = 22, Color color = {240, 250, 255, 255});

    void setText(std::string_view markup);        // laid out at once: size() is right after it
    const std::string& text() const { return markup_; }
    std::string plainText() const;
    void setDefaults(const TextStyle& style);
    const TextStyle& defaults() const { return defaults_; }
    // Lines break at this width, between any two characters; the height grows. 0: no breaks but <br/>.
    void setWidth(float width);
    float width() const { return width_; }
    void setAlign(Align across);                  // of the lines, within the width
    void setLineSpace(float extra);
    void setLinkUnderline(bool underline);
    void onLink(std::function<void(const std::string& href)> handler);
    int lineCount() const { return lineCount_; }

    // Inline pictures that are more than a file (animated faces in the chat) come from here: gives a node for a
    // src, or nothing for an ordinary picture.
    static void setInlineMaker(std::function<std::unique_ptr<Node>(const std::string& src, Size size)> maker);

protected:
    void build(Mesh& mesh) override;
    std::unique_ptr<Node> cloneSelf() const override;
    void touched(const Touch& touch) override;
    bool contains(Vec2 screenPoint) const override;      // with a link handler: only where a link is

private:
    struct Run;                                   // a piece of one line in one style
    void lay();
    std::string markup_;
    TextStyle defaults_;
    float width_ = 0, lineSpace_ = 0;
    Align across_ = Align::Start;
    bool linkUnderline_ = true;
    int lineCount_ = 0;
    std::shared_ptr<std::vector<Run>> runs_;
    std::function<void(const std::string&)> link_;
};
