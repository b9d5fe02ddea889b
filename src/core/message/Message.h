// Short-lived lines over everything else: toasts.
#pragma once

#include <string>
#include <string_view>

class Node;

class Message {
public:
    // Type 1 is the plain toast; the server's own messages may ask for others.
    static void showMsg(std::string_view text, int type = 1);
    static void showMoneyMsg(int assetCode, int64_t value, int64_t difference);
    static void showExpMsg(int64_t gained, int rate = 0);
    static void addToScene(Node& parent, int z);  // the layer that shows them; without one they appear over the scene
    static void resetList();  // drops what waits
    static void dispose();
    static std::string last();  // the newest one
};
