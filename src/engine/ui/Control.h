// A control that a layout must have. When it is missing, the log says so, and one that nobody sees answers for it.
//
//     control<Label>(row, "Text_Name").setText(name);
//
// Windows call their getControl, which also names the layout. For one that may be missing: row.find<Label>("Text_Name").
#pragma once

#include <string>
#include <string_view>

#include "engine/base/Logger.h"
#include "engine/node/Node.h"

template <class T = Node>
T& control(Node& below, std::string_view name) {
    if (T* found = below.find<T>(name)) return *found;
    constexpr const char* kMissing = "missingControls";
    Node* missing = below.child(kMissing);
    if (!missing) {
        missing = below.make<Node>();
        missing->setName(kMissing);
        missing->setVisible(false);
    }
    if (T* former = missing->child<T>(name)) return *former;
    Logger::error("no control", name, "of the wanted type below", below.name());
    T* made = missing->make<T>();
    made->setName(std::string(name));
    return *made;
}
