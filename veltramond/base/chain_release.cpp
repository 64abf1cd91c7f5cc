/*
 * The outermost call on a thread keeps a list to which nested calls add their links, and empties
 * it in a loop.
 */
#include "veltramond/base/chain_release.h"

#include <utility>
#include <vector>

namespace veltramond::base {

void ReleaseChainLink(std::shared_ptr<const void> link) {
    // The links that destructors below the outermost call hand over.
    static thread_local std::vector<std::shared_ptr<const void>>* waiting = nullptr;
    if (!link) return;
    if (waiting) {
        waiting->push_back(std::move(link));
        return;
    }
    std::vector<std::shared_ptr<const void>> links;
    waiting = &links;
    link.reset();
    while (!links.empty()) {
        // Taken out of the list first, since its release at the end of this turn may push onto the
        // same list.
        auto next = std::move(links.back());
        links.pop_back();
    }
    waiting = nullptr;
}

}  // namespace veltramond::base
