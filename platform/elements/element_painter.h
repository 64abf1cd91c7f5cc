#pragma once

#include "platform/elements/paint_areas.h"
#include "platform/elements/ui_element.h"

#include <span>
#include <vector>

namespace veltramond::platform {

class DrawingSession;

/// Paints element trees, and knows which parts of the window have to be painted again.
class ElementPainter {
public:
    /// Tells the elements that draw with a resource that has changed since.
    static void TellOfChangedResources(UIElement& root, DrawnResource::ChangeNumber since);
    /// Whether anything in the tree looks different from what was painted.
    static bool IsNeeded(const UIElement& root) {
        return root.IsDirty(UIElement::LookDirt) || root.IsDirty(UIElement::PlaceDirt);
    }
    /// The old and the new places of all that looks different.
    static void CollectAreas(UIElement& root, PaintAreas& areas);

    ElementPainter(DrawingSession& session, std::span<const Rect> areas);
    /// Paints what lies within the areas.
    void Paint(UIElement& root);

private:
    struct Surroundings;

    static bool IsShown(const UIElement& element);
    static void Collect(UIElement& element, const Surroundings& around, PaintAreas& areas);
    void Paint(UIElement& element, const Surroundings& around);
    void PaintContent(UIElement& element, const Surroundings& inside);
    bool IsTouched(const Rect& area) const;

    DrawingSession& session;
    std::vector<Rect> areas;
};

}  // namespace veltramond::platform
