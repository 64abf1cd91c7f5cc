/*
 * Walks the tree depth first against the painting order, carrying the point into each element's
 * own coordinates. Both public searches share this walk and differ in the visitor's answer: true
 * ends it at the first hit, false collects them all.
 */
#include "veltramond/platform/elements/hit_tester.h"

#include "veltramond/platform/drawing/geometry.h"

#include <ranges>

namespace veltramond::platform {

/// Visits what is hit, from the top down, until the visitor has seen enough.
template <class Visit>
bool HitTester::Search(UIElement& element, Point pointInParent, const Visit& visit) {
    if (!element.isPlaced || element.Visibility() == Visibility::Collapsed || !element.IsHitTestVisible()) return false;
    auto toParent = element.ToParent();
    // A transform without an inverse, such as a scale of zero, leaves no point to test.
    if (!toParent.HasInverse()) return false;
    Point point = toParent.Inverse().Transform(pointInParent);
    if (!element.Reach().Contains(point)) return false;
    if (auto clip = element.Clip(); clip && !clip->Outline().FillContains(point)) return false;

    for (auto* child : element.OrderedChildren() | std::views::reverse) {
        if (Search(*child, point, visit)) return true;
    }
    // Tested after the children, so that a child sticking out of these bounds can still be hit.
    return element.RenderBounds().Contains(point) && element.HitsOwnContent(point) && visit(element);
}

Ref<UIElement> HitTester::FindTopmost(UIElement& root, Point point) {
    Ref<UIElement> found;
    Search(root, point, [&](UIElement& element) {
        found = RefOf(element);
        return true;
    });
    return found;
}

std::vector<Ref<UIElement>> HitTester::FindAll(UIElement& root, Point point) {
    std::vector<Ref<UIElement>> found;
    Search(root, point, [&](UIElement& element) {
        found.push_back(RefOf(element));
        return false;
    });
    return found;
}

}  // namespace veltramond::platform
