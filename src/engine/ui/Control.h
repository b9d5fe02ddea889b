// A control that a layout must have. When it is missing, the log says so once, and one that nobody sees answers for it.
//
//     control<Label>(row, "Text_Name").setText(name);
//
// Windows call their getControl, which also names the layout. For one that may be missing: row.find<Label>("Text_Name").
#pragma once

#include <string>
#include <string_view>

#include "engine/base/Logger.h"
#include "engine/node/Node.h"

template <class T = Node> T& control(Node& below, std::string_view name, std::string_view layout = "") {
    if (T* found = below.find<T>(name)) return *found;
    constexpr const char* kLost = "LostControls";
    Node* lost = below.child(kLost);
    if (!lost) {
        lost = below.make<Node>();
        lost->setName(kLost);
        lost->setVisible(false);
    }
    if (T* former = lost->child<T>(name)) return *former;
    Logger::error("no control", name, "of the wanted type in", layout.empty() ? below.name() : layout);
    T* made = lost->make<T>();
    made->setName(std::string(name));
    return *made;
}
