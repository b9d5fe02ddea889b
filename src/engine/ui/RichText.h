// A text with markup. Tags: <font color='#FFA650' size='20' face='font/a.ttf'>, <outline color= size=>, <b>,
// <shadow color= offsetWidth= offsetHeight= blurRadius=>, <a href='...'> (answers a tap), <br/>,
// <img src='...' width='30' height='30'/>, <anim name='...' width= height=/>. Entities: &lt; &gt; &amp; &quot; &apos;.
// Broken markup shows as the text that it is. Texts from outside go through escapeMarkup first.
#pragma once

#include <functional>

#include "engine/node/Node.h"
#include "engine/ui/Label.h"

class RichText : public Node {
public:
    explicit RichText(std::string_view markup = "", int fontSize = 22, Color color = {240, 250, 255, 255});
    ~RichText() override;

    void setText(std::string_view markup);  // laid out at once: size() is right after it
    const std::string& text() const { return markup_; }
    std::string plainText() const;
    void setDefaults(const TextStyle& style);
    const TextStyle& defaults() const { return defaults_; }
    // Lines break at this width; the height grows, from 0 for an empty text. 0: no breaks but <br/>. A size given
    // from outside (setSize) sets the width too.
    void setWidth(float width) override;
    float width() const { return width_; }
    void setWholeWords(bool whole);  // false: lines also break within Latin words and numbers (chat)
    void setAlign(Align across);  // of the lines, within the width
    void setLineSpace(float extra);
    void onLink(std::function<void(const std::string& href)> handler);
    // As if the first link of this href were tapped; false when there is none. Also for guides and tests.
    bool tapLink(std::string_view href);
    int lineCount() const { return lineCount_; }

    // Gives the node for an <anim>, such as the chat's moving faces, at the size given; or nothing: room stays free.
    static void setAnimationMaker(std::function<std::unique_ptr<Node>(const std::string& name, Size size)> maker);

protected:
    void build(Mesh& mesh) override;
    void prepare() override;
    void sizeChanged() override;
    std::unique_ptr<Node> cloneSelf() const override;
    void cloned() override;
    void touched(const Touch& touch) override;
    bool contains(Vec2 screenPoint) const override;  // with a link handler and no tap handler: only where a link is

private:
    struct Content;  // what the markup says, and where it stands
    void lay();
    int linkAt(Vec2 screenPoint) const;  // -1: none
    void follow(int link);
    std::string markup_;
    TextStyle defaults_;
    float width_ = 0, lineSpace_ = 0;
    Align across_ = Align::Start;
    bool wholeWords_ = true, sizing_ = false;
    int lineCount_ = 0, version_ = 0, pressedLink_ = -1;
    std::unique_ptr<Content> content_;
    std::function<void(const std::string&)> link_;
};
