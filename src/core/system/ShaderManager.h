// Other ways to draw a node with all below it: shining, grey; and the screen, blurred.
#pragma once

#include <memory>

class Image;
class Node;

class ShaderManager {
public:
    static void glowSprite(Node* node, float strength = 0.6f);  // 0 to 1
    static void greySprite(Node* node);
    static void normalSprite(Node* node);  // neither
    static std::unique_ptr<Image> blurSprite();  // what the screen shows now, as large as the screen
};
