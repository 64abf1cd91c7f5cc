/*
 * Lists the nodes below a root depth first, each parent before its children and siblings in their
 * order, using a stack of its own instead of recursion.
 */
#include "docking/layout/hierarchy.h"

namespace veltramond::docking {

std::vector<HierarchySearchResult<IHierarchyNode>> HierarchyHelper::Walk(const IHierarchyNode& root) {
    std::vector<HierarchySearchResult<IHierarchyNode>> found;
    // What is still to be visited, the next one last.
    std::vector<HierarchySearchResult<IHierarchyNode>> waiting;
    auto wait = [&](const Ref<IHierarchyNode>& parent, const IHierarchyNode& node, int depth) {
        auto children = node.ChildNodes();
        // Pushed in reverse because the last one is taken first: children A and B go in as B, A,
        // so A comes out next, and all that is below A comes before B.
        for (auto child = children.rbegin(); child != children.rend(); ++child) {
            if (*child) waiting.push_back({depth, parent, *child});
        }
    };
    // The root itself is not listed; its children get depth 1 and a null parent.
    wait(nullptr, root, 1);
    while (!waiting.empty()) {
        auto next = std::move(waiting.back());
        waiting.pop_back();
        // Has to come before the move below, which empties next.
        wait(next.node, *next.node, next.depth + 1);
        found.push_back(std::move(next));
    }
    return found;
}

}  // namespace veltramond::docking
