#pragma once

#include "veltramond/platform/elements/framework_element.h"

namespace veltramond::platform {

class Brush;
class Panel;

/// The children of a panel, in order. An element that another panel still holds is refused.
class UIElementCollection {
public:
    explicit UIElementCollection(Panel& panel) : panel(panel) {}

    int Count() const;
    const Ref<UIElement>& operator[](int index) const;
    auto begin() const { return Items().begin(); }
    auto end() const { return Items().end(); }
    int IndexOf(const UIElement& element) const;
    bool Contains(const UIElement& element) const { return IndexOf(element) >= 0; }

    void Add(Ref<UIElement> element);
    void Insert(int index, Ref<UIElement> element);
    bool Remove(const UIElement& element);
    void RemoveAt(int index);
    /// Within the panel. The element never leaves the tree.
    void Move(int oldIndex, int newIndex);
    void Clear();

private:
    const std::vector<Ref<UIElement>>& Items() const;

    Panel& panel;
};

/// Shows any number of elements; subclasses decide where. Later children lie above earlier ones, unless Canvas::ZIndex says
/// otherwise.
class Panel : public FrameworkElement {
    CLASS(Panel, FrameworkElement)
public:
    /// Without one a pointer passes through wherever there is no child; a transparent one stops it.
    PROPERTY(Ref<Brush>, Background)

    UIElementCollection Children() { return UIElementCollection(*this); }
    const std::vector<Ref<UIElement>>& Children() const { return VisualChildren(); }

protected:
    bool IsParentOfChildren() const override { return true; }
    void OnRender(DrawingSession& session) override;
    bool HitsOwnContent(Point) const override;

private:
    friend class UIElementCollection;
};

}  // namespace veltramond::platform
