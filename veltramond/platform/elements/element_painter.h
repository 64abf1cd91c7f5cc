#pragma once

#include "veltramond/platform/drawing/color.h"
#include "veltramond/platform/elements/paint_areas.h"
#include "veltramond/platform/elements/ui_element.h"

#include <span>
#include <vector>

namespace veltramond::platform {

class CanvasBitmap;
class DrawingSession;

/// Paints element trees, and knows which parts of the window have to be painted again.
class ElementPainter {
public:
    /// Tells the elements that draw with a resource that has changed since. Those out of sight need not know: they are
    /// painted when they come into view.
    static void TellOfChangedResources(UIElement& root, DrawnResource::ChangeNumber since);
    /// A resource says where the element is painted, or how much of it. It is told of changes wherever it is.
    static void OnPlacingResourceChanged(UIElement& element);
    /// Whether anything in the tree looks different from what was painted.
    static bool IsNeeded(const UIElement& root) {
        return root.IsDirty(UIElement::LookDirt) || root.IsDirty(UIElement::PlaceDirt);
    }
    /// The old and the new places of all that looks different.
    static void CollectAreas(UIElement& root, PaintAreas& areas);

    /// The element as it looks now, sharp on its own screen and without its transform; null when it has no size.
    static Ref<CanvasBitmap> TakePicture(UIElement& element);
    /// Draws the element as it looks now from the session's origin on, wherever it stands in its window: for paper.
    static void Draw(UIElement& element, DrawingSession& session);

    ElementPainter(DrawingSession& session, std::span<const Rect> areas);
    /// Comes before all else. What an opaque canvas hides is not painted at all.
    void Clear(Color color, std::span<const Ref<UIElement>> roots);
    /// Paints what lies within the areas of the window.
    void Paint(UIElement& root);

private:
    struct Surroundings;

    static bool IsShown(const UIElement& element);
    static void Tell(UIElement& element, const Surroundings& around, DrawnResource::ChangeNumber since);
    static void Collect(UIElement& element, const Surroundings& around, PaintAreas& areas);
    void Paint(UIElement& element, const Surroundings& around);
    void PaintContent(UIElement& element, const Surroundings& inside);
    void FindCovers(UIElement& element, const Surroundings& around);
    /// Where an area is hidden, what lies below is painted for the others only.
    void LeaveOutHidden();
    bool IsTouched(const Rect& area) const;

    struct Area {
        Rect bounds;
        const UIElement* cover = nullptr;  // hides all that is painted before it
    };
    DrawingSession& session;
    std::vector<Area> areas;
    bool isPicture = false;  // what the window shows stays known
};

}  // namespace veltramond::platform
