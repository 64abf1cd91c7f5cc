/*
 * Gives a panel its background and a list-like view of its children. UIElementCollection keeps no
 * items itself: reads go to the panel's visual children, and changes end in its insert, remove and
 * move methods after the index check. Copies of the view on one panel therefore show the same
 * children.
 */
#include "veltramond/platform/elements/panel.h"

#include "veltramond/platform/drawing/drawing_session.h"

#include <algorithm>

namespace veltramond::platform {

DEFINE_PROPERTY(Panel, Background, nullptr, Affects::Render)

void Panel::OnRender(DrawingSession& session) {
    if (auto background = Background()) session.FillRectangle(Rect({}, RenderSize()), background);
}

// Without a background only the children can be hit, since the hit test asks this after it has
// searched them.
bool Panel::HitsOwnContent(Point) const {
    return Background() != nullptr;
}

const std::vector<Ref<UIElement>>& UIElementCollection::Items() const {
    return panel.VisualChildren();
}

int UIElementCollection::Count() const {
    return static_cast<int>(Items().size());
}

const Ref<UIElement>& UIElementCollection::operator[](int index) const {
    if (index < 0 || index >= Count()) throw base::ArgumentOutOfRangeException(u"index");
    return Items()[index];
}

// Compares addresses, so only the very same object is found; -1 means that it is not here.
int UIElementCollection::IndexOf(const UIElement& element) const {
    auto place = std::ranges::find(Items(), &element, [](const Ref<UIElement>& item) { return item.get(); });
    return place == Items().end() ? -1 : static_cast<int>(place - Items().begin());
}

void UIElementCollection::Add(Ref<UIElement> element) {
    Insert(Count(), std::move(element));
}

void UIElementCollection::Insert(int index, Ref<UIElement> element) {
    // Unlike elsewhere, an index equal to the count is valid and appends.
    if (index < 0 || index > Count()) throw base::ArgumentOutOfRangeException(u"index");
    panel.InsertVisualChild(index, std::move(element));
}

bool UIElementCollection::Remove(const UIElement& element) {
    int index = IndexOf(element);
    if (index >= 0) RemoveAt(index);
    return index >= 0;
}

void UIElementCollection::RemoveAt(int index) {
    if (index < 0 || index >= Count()) throw base::ArgumentOutOfRangeException(u"index");
    panel.RemoveVisualChild(index);
}

void UIElementCollection::Move(int oldIndex, int newIndex) {
    // The new index must be below the count too, as the number of children stays the same: with
    // three, 2 is the last place.
    if (std::min(oldIndex, newIndex) < 0 || std::max(oldIndex, newIndex) >= Count()) {
        throw base::ArgumentOutOfRangeException(u"index");
    }
    panel.MoveVisualChild(oldIndex, newIndex);
}

// From the end, so that the remaining children keep their indices.
void UIElementCollection::Clear() {
    while (Count() > 0) RemoveAt(Count() - 1);
}

}  // namespace veltramond::platform
