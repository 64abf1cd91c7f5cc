#include "veltramond/platform/elements/visual_tree_helper.h"

#include "veltramond/platform/elements/hit_tester.h"

namespace veltramond::platform {

const Ref<UIElement>& VisualTreeHelper::GetChild(const UIElement& element, int index) {
    if (index < 0 || index >= GetChildrenCount(element)) throw base::ArgumentOutOfRangeException(u"index");
    return element.VisualChildren()[index];
}

UIElement& VisualTreeHelper::GetRoot(UIElement& element) {
    UIElement* root = &element;
    while (root->VisualParent()) root = root->VisualParent();
    return *root;
}

bool VisualTreeHelper::IsAncestorOf(const UIElement& element, const UIElement& possibleDescendant) {
    const UIElement* place = &possibleDescendant;
    while (place && place != &element) place = place->VisualParent();
    return place != nullptr;
}

bool VisualTreeHelper::IsVisible(const UIElement& element) {
    const UIElement* place = &element;
    while (place && place->Visibility() == Visibility::Visible) place = place->VisualParent();
    return !place && element.View();
}

std::vector<Ref<UIElement>> VisualTreeHelper::FindElementsInHostCoordinates(Point windowPosition, UIElement& subtree) {
    auto* around = subtree.VisualParent();
    Point point = around ? around->TransformToVisual(nullptr).Inverse().Transform(windowPosition) : windowPosition;
    return HitTester::FindAll(subtree, point);
}

}  // namespace veltramond::platform
