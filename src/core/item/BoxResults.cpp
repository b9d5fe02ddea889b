/*
 * Offers the results to the hook first; what came out of no box opens its window even if they were
 * taken.
 */
#include "core/item/BoxResults.h"

#include "core/pop/UIManager.h"

namespace {

constexpr int kBoxResults = 349, kPlainResults = 463;

}  // namespace

void BoxResults::show() const {
    if (const bool isTaken = taken(*this); !boxBid || !isTaken) UIManager::loadUILayer(boxBid ? kBoxResults : kPlainResults, *this);
}
