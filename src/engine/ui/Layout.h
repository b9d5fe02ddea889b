// Builds the controls that a layout file describes: "DengLuXiTong.DengLu" is ui/DengLuXiTong/DengLu.json.
// docs/layouts.md tells how to write one.
#pragma once

#include <memory>
#include <string_view>

#include "engine/base/Value.h"
#include "engine/node/Node.h"

class Layout {
public:
    // Never nothing: a layout that is missing or unreadable gives an empty node and one log line. Controls keep
    // their places at the edges by themselves when the root changes its size.
    static std::unique_ptr<Node> build(std::string_view key);
    static std::unique_ptr<Node> build(const Value& description, Size parent);
    static void reload();  // forgets the files read so far: after a patch
};
