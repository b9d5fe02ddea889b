/*
 * Lays out marked-up text in lines and draws it, with pictures, moving nodes and links to tap.
 * Everything leads to lay(): the setters, a size given from outside and a new font version. It
 * reads the markup, measures, breaks the lines, sets the node's size and leaves a list of runs,
 * which build() and linkAt() only read. Places are in the node's own coordinates, with y running
 * upwards from the bottom.
 */
#include "engine/ui/RichText.h"

#include "engine/base/Format.h"
#include "engine/ui/LineBreak.h"
#include "engine/ui/Markup.h"

struct RichText::Content {
    struct Run {  // a piece of one line in one look
        size_t from, count;
        // Points into markup.looks, so the runs must be cleared before the markup is replaced, and
        // no look may be added once they exist.
        const Markup::Look* look;
        float x, base, width;  // `base`: the base line, from the bottom
        float up, down;  // of the line, from there
    };
    Markup markup;
    std::vector<Run> runs;
    // Has the same indexes as markup.pictures; the place of an animation stays empty.
    std::vector<PictureRef> pictures;  // as far as they are loaded
};

namespace {

// One for all texts, and asked only in lay(): a text laid out before the maker is set gets its
// nodes with its next layout.
std::function<std::unique_ptr<Node>(const std::string&, Size)> animationMaker;
constexpr const char* kAnimation = "#inline";  // the name of the nodes that the text itself has added

// Pictures stand in the middle of the characters' height.
float middle(const TextStyle& style) { return static_cast<float>(style.size) * 0.375f; }

}  // namespace

RichText::RichText(std::string_view markup, int fontSize, Color color) : markup_(markup), content_(std::make_unique<Content>()) {
    defaults_.size = fontSize;
    defaults_.color = color;
    setAnchor(.5f, .5f);
    setCrisp(true);
    lay();
}

RichText::~RichText() = default;

void RichText::setAnimationMaker(std::function<std::unique_ptr<Node>(const std::string&, Size)> maker) {
    animationMaker = std::move(maker);
}

void RichText::setText(std::string_view markup) {
    // The same markup again costs nothing: no layout, and no inline nodes made anew. The other
    // setters work alike.
    if (markup != markup_) markup_ = markup, lay();
}

void RichText::setDefaults(const TextStyle& style) {
    if (!(style == defaults_)) defaults_ = style, lay();
}

void RichText::setWidth(float width) {
    if (width != width_) width_ = width, lay();
}

void RichText::setWholeWords(bool whole) {
    if (whole != wholeWords_) wholeWords_ = whole, lay();
}

void RichText::setAlign(Align across) {
    if (across != across_) across_ = across, lay();
}

void RichText::setLineSpace(float extra) {
    if (extra != lineSpace_) lineSpace_ = extra, lay();
}

std::string RichText::plainText() const {
    std::u32string text = content_->markup.text;
    std::erase(text, Markup::kPicture);
    return toUtf8(text);
}

std::unique_ptr<Node> RichText::cloneSelf() const {
    auto copy = std::make_unique<RichText>();
    // The fields are set directly, without a layout for each; cloned() does it once. The link
    // handler stays behind, so a copy needs an onLink() of its own.
    copy->markup_ = markup_;
    copy->defaults_ = defaults_;
    copy->width_ = width_;
    copy->lineSpace_ = lineSpace_;
    copy->across_ = across_;
    copy->wholeWords_ = wholeWords_;
    return copy;
}

// lay() first removes any inline nodes that the copy already holds, so that none stands there
// twice.
void RichText::cloned() { lay(); }

void RichText::lay() {
    // Taken before measuring: should the version move on during the layout, prepare() sees the
    // difference and lays out again.
    version_ = Font::version();
    while (Node* old = child(kAnimation)) old->removeFromParent();
    Content& content = *content_;
    content.runs.clear();
    content.pictures.clear();
    content.markup = Markup(markup_, defaults_);
    Markup& markup = content.markup;

    for (size_t i = 0; i < markup.pictures.size(); ++i) {
        Markup::Picture& picture = markup.pictures[i];
        // The empty place comes before the loading, so that an answer that arrives at once finds
        // its index.
        content.pictures.emplace_back();
        if (picture.animation) continue;
        // With both sides given the room is known, and the picture may come later. With one
        // missing, the lines can't be measured without the picture's own size, so it is fetched at
        // once below.
        if (picture.size.width > 0 && picture.size.height > 0) {
            Pictures::load(*this, picture.source, false, [this, i, source = picture.source](PictureRef loaded) {
                // The text may have changed since.
                if (i >= content_->pictures.size() || content_->markup.pictures[i].source != source) return;
                content_->pictures[i] = std::move(loaded);
                redraw();
            });
            continue;
        }
        content.pictures[i] = Pictures::get(picture.source);
        const Size own = content.pictures[i]->size;
        // Keeps the proportions: a picture of 60 by 40 with a width of 30 becomes 20 high.
        if (picture.size.width > 0) picture.size.height = own.height * picture.size.width / own.width;
        else if (picture.size.height > 0) picture.size.width = own.width * picture.size.height / own.height;
        else picture.size = own;
    }

    // Shared by all texts, so it holds only until another layout starts. Its last use is before
    // animationMaker is called, which may itself make texts.
    static std::vector<float> widths;  // kept for its memory
    widths.clear();
    for (size_t i = 0; i < markup.text.size(); ++i) {
        const Markup::Look& look = markup.looks[markup.lookOf[i]];
        widths.push_back(look.picture >= 0 ? markup.pictures[look.picture].size.width : Font::of(look.style).advance(markup.text[i]));
    }

    struct Line {
        size_t firstRun, endRun;
        float width, up, down;
    };
    std::vector<Line> lines;
    float widest = 0;
    for (size_t from = 0; from < markup.text.size();) {
        // next must lie beyond from, or the loop would never end. A width of 0 becomes 1e9, so
        // that in practice only line ends break.
        const size_t next = LineBreak::end(markup.text, widths, from, width_ > 0 ? width_ : 1e9f, wholeWords_);
        // Spaces at a break are left out, as they would push the line off in Align::Middle and at
        // the far side. At least one character stays, and spaces before a '\n' or at the end of
        // the text are kept.
        size_t end = next;
        if (markup.text[end - 1] != '\n' && end < markup.text.size())
            while (end > from + 1 && markup.text[end - 1] == ' ') --end;
        Line line{content.runs.size(), 0, 0, 0, 0};
        for (size_t i = from; i < end;) {
            const int lookIndex = markup.lookOf[i];
            const Markup::Look& look = markup.looks[lookIndex];
            Content::Run run{i, 0, &look, line.width, 0, 0, 0, 0};
            for (; i < end && markup.lookOf[i] == lookIndex; ++i) run.width += widths[i];
            // The '\n' is not drawn. A run of nothing else has a count of 0 and is dropped below,
            // but its font has by then given the line its height, so empty lines keep their room.
            run.count = i - run.from - (markup.text[i - 1] == '\n');
            const Font& font = Font::of(look.style);
            line.up = std::max(line.up, font.ascent());
            line.down = std::max(line.down, font.lineHeight() - font.ascent());
            if (look.picture >= 0) {
                const float half = markup.pictures[look.picture].size.height / 2;
                // With a font size of 20 the middle is 7.5 above the base line. A picture 40 high
                // then needs 27.5 above it and 12.5 below, rounded up to 28 and 13.
                line.up = std::max(line.up, std::ceil(half + middle(look.style)));
                line.down = std::max(line.down, std::ceil(half - middle(look.style)));
            }
            line.width += run.width;
            if (run.count) content.runs.push_back(run);
        }
        line.endRun = content.runs.size();
        widest = std::max(widest, line.width);
        lines.push_back(line);
        from = next;
    }

    lineCount_ = static_cast<int>(lines.size());
    float height = lines.empty() ? 0 : static_cast<float>(lines.size() - 1) * lineSpace_;
    for (const Line& line : lines) height += line.up + line.down;
    // A negative line space can outweigh the lines themselves; the height stops at 0.
    height = std::max(0.0f, height);
    // setSize() leads to sizeChanged(), which would take the widest line for a width given from
    // outside and lay out again. The flag makes it ignore this call.
    sizing_ = true;
    setSize(width_ > 0 ? width_ : widest, height);
    sizing_ = false;
    // Places are final only in this second pass: alignment needs the node's width, which may come
    // from the widest line, and the base lines are counted down from the full height.
    float top = height;
    for (const Line& line : lines) {
        const float rest = size().width - line.width;
        const float x = across_ == Align::Start ? 0 : Font::snap(across_ == Align::Middle ? rest / 2 : rest);
        for (size_t i = line.firstRun; i < line.endRun; ++i) {
            Content::Run& run = content.runs[i];
            run.x += x;
            run.base = Font::snap(top - line.up);
            run.up = line.up;
            run.down = line.down;
            if (run.look->picture < 0 || !animationMaker) continue;
            const Markup::Picture& picture = markup.pictures[run.look->picture];
            auto node = picture.animation ? animationMaker(picture.source, picture.size) : nullptr;
            if (!node) continue;
            node->setName(kAnimation);
            node->setAnchor(.5f, .5f);
            // The anchor is the node's middle, so this puts it where build() would centre a
            // picture of that size.
            node->setPosition(run.x + picture.size.width / 2, run.base + middle(run.look->style));
            add(std::move(node));
        }
        top -= line.up + line.down + lineSpace_;
    }
    redraw();
}

void RichText::sizeChanged() {
    if (sizing_) return;
    // Only the width is taken over; lay() replaces the height with that of the lines.
    width_ = size().width;
    lay();
}

void RichText::prepare() {
    if (version_ != Font::version()) lay();
}

void RichText::build(Mesh& mesh) {
    const Markup& markup = content_->markup;
    for (const Content::Run& run : content_->runs) {
        if (run.look->picture >= 0) {
            const Size size = markup.pictures[run.look->picture].size;
            // A picture that has yet to load leaves its room free. Its callback needs no layout,
            // only a redraw, because both sides were known.
            if (const PictureRef& picture = content_->pictures[run.look->picture])
                mesh.quad(*picture, {run.x, Font::snap(run.base + middle(run.look->style) - size.height / 2), size.width, size.height});
            continue;
        }
        const std::u32string_view text = std::u32string_view(markup.text).substr(run.from, run.count);
        if (run.look->link < 0) {
            Font::draw(mesh, text, run.look->style, {run.x, run.base});
            continue;
        }
        // A copy, as the look is shared with other runs and must stay as the markup gave it.
        TextStyle style = run.look->style;
        style.underline = true;
        Font::draw(mesh, text, style, {run.x, run.base});
    }
}

// --- Links

void RichText::onLink(std::function<void(const std::string&)> handler) {
    link_ = std::move(handler);
    // Taking the handler away leaves the node touchable; contains() then falls back to Node's
    // answer.
    if (link_) setTouchable(true);
}

int RichText::linkAt(Vec2 screenPoint) const {
    constexpr float kAround = 4;  // fingers are broad
    const Vec2 p = fromScreen(screenPoint);
    // A link broken over two lines has a run in each, and both answer with the same index. The
    // full height of the line counts, and so do pictures inside a link, which carry its index too.
    for (const Content::Run& run : content_->runs)
        if (run.look->link >= 0 && Rect{run.x - kAround, run.base - run.down, run.width + 2 * kAround, run.up + run.down}.contains(p))
            return run.look->link;
    return -1;
}

bool RichText::contains(Vec2 screenPoint) const { return link_ && !hasTap() ? linkAt(screenPoint) >= 0 : Node::contains(screenPoint); }

void RichText::touched(const Touch& touch) {
    if (!link_) return;
    // The link is followed only if the touch ends on the one it began on, so sliding off calls it
    // off. Comparing with linkAt() also keeps the index within the present links if the text
    // changed in between.
    if (touch.phase == Touch::Begin) pressedLink_ = linkAt(touch.point);
    if (touch.phase == Touch::End && pressedLink_ >= 0 && linkAt(touch.point) == pressedLink_) follow(pressedLink_);
}

void RichText::follow(int link) {
    // Callers see to it that a handler is set and the index exists; an empty handler would throw
    // when called.
    const std::string href = content_->markup.links[link];
    const auto handler = link_;  // both copied: the handler may change or end the text
    handler(href);
}

bool RichText::tapLink(std::string_view href) {
    const auto& links = content_->markup.links;
    // Compared with the href after its entities were replaced: one written as a&amp;b is found as
    // a&b.
    const auto at = std::find(links.begin(), links.end(), href);
    if (at == links.end() || !link_) return false;
    follow(static_cast<int>(at - links.begin()));
    return true;
}
