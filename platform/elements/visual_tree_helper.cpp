/*
 * Reaches children by index and finds the elements under a point of the window.
 */
#include "platform/elements/visual_tree_helper.h"

#include "platform/elements/hit_tester.h"

namespace veltramond::platform {

// The reference points into the element's own list, so copy it before changing the children.
const Ref<UIElement>& VisualTreeHelper::GetChild(const UIElement& element, int index) {
    if (index < 0 || index >= GetChildrenCount(element)) throw base::ArgumentOutOfRangeException(u"index");
    return element.VisualChildren()[index];
}

std::vector<Ref<UIElement>> VisualTreeHelper::FindElementsInHostCoordinates(Point windowPosition, UIElement& subtree) {
    auto* around = subtree.VisualParent();
    // The hit test starts in the coordinates of the subtree's parent; a root has none and takes
    // the window's position unchanged.
    Point point = around ? around->TransformToVisual(nullptr).Inverse().Transform(windowPosition) : windowPosition;
    return HitTester::FindAll(subtree, point);
}

}  // namespace veltramond::platform
