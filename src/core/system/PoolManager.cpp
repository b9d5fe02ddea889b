/*
 * Keeps nodes by their dynamic type, which the cast in take() relies on; the last one given back
 * goes out first, and nullptr makes take() build a new one.
 */
#include "core/system/PoolManager.h"

namespace {
std::unordered_map<std::type_index, std::vector<std::unique_ptr<Node>>> pools;
}

void PoolManager::giveBack(Node& node) {
    node.stopActions();
    if (auto self = node.detach()) pools[typeid(node)].push_back(std::move(self));
}

std::unique_ptr<Node> PoolManager::takeNode(std::type_index type) {
    auto& waiting = pools[type];
    if (waiting.empty()) return nullptr;
    auto node = std::move(waiting.back());
    waiting.pop_back();
    return node;
}

void PoolManager::removeAll() { pools.clear(); }
