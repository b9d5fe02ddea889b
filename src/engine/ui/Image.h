// A picture. Without a size of its own it is as large as the picture; given a size, it stretches: by its
// borders where it has some, else as a whole. It stands with its middle at its position.
#pragma once

#include "engine/node/Node.h"

class Image : public Node {
public:
    explicit Image(std::string_view path = "");
    Image(std::string_view path, Size size);

    // The picture loads in the background and appears when it is there; `atOnce` waits for it.
    void setPicture(std::string_view path, bool atOnce = false);
    void setPicture(PictureRef picture);
    using Node::setSize;
    void setSize(Size size) override;
    void setWidth(float width) override;  // a side that was never given stays that of the picture
    void setHeight(float height) override;
    const std::string& path() const { return path_; }
    const PictureRef& picture() const { return picture_; }
    void setOwnSize();  // back to the size of the picture
    void setInsets(Insets insets);
    void setGrey(bool grey);
    bool isGrey() const { return grey_; }
    void setRound(bool round);  // only the circle within: heads
    // A part of the picture: `fraction` 0 to 1, grown from a side or around the middle.
    enum class Fill { Whole, Right, Left, Up, Down, Clockwise };
    void setFill(Fill from, float fraction);

protected:
    void build(Mesh& mesh) override;
    void prepare() override;
    std::unique_ptr<Node> cloneSelf() const override;
    void cloned() override;
    void copyLook(const Image& from);

private:
    void load(bool atOnce);
    void show(PictureRef picture);
    void fitSize();
    void write(Mesh& mesh, std::string_view said);  // what a picture of words says that is missing
    std::string path_;
    PictureRef picture_;
    Insets insets_;
    std::optional<float> width_, height_;  // as given
    bool hasInsets_ = false, grey_ = false, round_ = false, loading_ = false;
    Fill fill_ = Fill::Whole;
    float fraction_ = 1;
    int request_ = 0;  // only the newest load counts
    int fontVersion_ = 0;  // of the words written on it, 0: none
};
