// Nodes that come and go all the time (hit numbers, moving lines): they wait here to be used again.
//
//     auto label = PoolManager::take<Label>();
//     ...
//     PoolManager::giveBack(*label);               // out of its parent; from its own actions too
#pragma once

#include <memory>
#include <typeindex>
#include <typeinfo>

#include "engine/node/Node.h"

class PoolManager {
public:
    // One that was given back, as its last user left it, or a new one.
    template <class T> static std::unique_ptr<T> take() {
        if (auto waiting = takeNode(typeid(T))) return std::unique_ptr<T>(static_cast<T*>(waiting.release()));
        return std::make_unique<T>();
    }
    static void giveBack(Node& node);
    static void removeAll();

private:
    static std::unique_ptr<Node> takeNode(std::type_index type);
};
