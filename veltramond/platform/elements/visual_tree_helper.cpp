/*
 * Answers questions about the shown tree by following parent links upward or child lists downward.
 * Upward walks end at a popup's content, whose visual parent reads as null. Where a control has no
 * template yet, the downward search takes its elements from the property that markup fills.
 */
#include "veltramond/platform/elements/visual_tree_helper.h"

#include "veltramond/base/observable_collection.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/elements/hit_tester.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/properties/property_path.h"

namespace veltramond::platform {

const Ref<UIElement>& VisualTreeHelper::GetChild(const UIElement& element, int index) {
    if (index < 0 || index >= GetChildrenCount(element)) throw base::ArgumentOutOfRangeException(u"index");
    // The reference points into the element's own child list, so copy it before changing the
    // children.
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
    // A null place means that the walk passed the root without meeting a collapsed element; a
    // detached tree still fails for want of a view.
    return !place && element.View();
}

std::vector<Ref<UIElement>> VisualTreeHelper::FindAwaitedContent(const UIElement& element) {
    const auto* control = dynamic_cast<const Control*>(&element);
    if (!control || control->TemplateScope()) return {};
    std::u16string name(Markup::ContentProperty(element.GetType()));
    if (name.empty()) return {};
    Value content = PropertyReference(RefOf(const_cast<UIElement&>(element)), {.name = name}).Read();
    std::vector<Ref<UIElement>> elements;
    auto add = [&](const Value& value) {
        if (auto found = As<UIElement>(value.Object())) elements.push_back(std::move(found));
    };
    // The content may be one element or a list of them; values that are not elements, such as
    // text, are skipped.
    add(content);
    if (const auto* list = As<base::IReadOnlyList>(content.Object().get())) {
        for (int i = 0; i < list->Count(); ++i) add(list->ItemAt(i));
    }
    return elements;
}

std::vector<Ref<UIElement>> VisualTreeHelper::FindElementsInHostCoordinates(Point windowPosition, UIElement& subtree) {
    auto* around = subtree.VisualParent();
    // The hit test takes its point in the coordinates of the subtree's parent, so the parent's way
    // to the window is inverted. A root has no parent and takes the window position as it is.
    Point point = around ? around->TransformToVisual(nullptr).Inverse().Transform(windowPosition) : windowPosition;
    return HitTester::FindAll(subtree, point);
}

}  // namespace veltramond::platform
