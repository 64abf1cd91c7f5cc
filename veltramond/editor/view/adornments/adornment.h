#pragma once

#include "veltramond/editor/view/lines/view_line.h"
#include "veltramond/platform/elements/ui_element.h"
#include "veltramond/text/model/text_snapshot_range.h"

#include <functional>
#include <optional>

namespace veltramond::editor {

class TextViewDrawContext;

/// Why a layer gets or loses an adornment. For what happens in a layout, no new frame has to be asked for.
enum class AdornmentChangeReason {
    Other = 0,
    TagsChanged = 1,
    ViewLineAddedOrUpdated = 2,
    ViewLineRemoved = 3,
    DocumentChanged = 4,
    ManagerClosed = 5,
};

/// What an adornment belongs to. All of it is optional.
struct AdornmentAnchor {
    /// By which its manager finds it again.
    Value tag;
    Ref<ITextViewLine> viewLine;
    /// The adornment goes when this text leaves the view.
    std::optional<text::TextSnapshotRange> snapshotRange;
    text::TextRangeTrackingModes trackingModes = text::TextRangeTrackingModes::ExpandBothEdges;
};

/// Something that is shown in the text area besides the text: drawn on the view's canvas, or an element above it. Belongs to
/// its layer. Its place is in text-area coordinates.
class Adornment {
public:
    using DrawCallback = std::function<void(TextViewDrawContext&, const Adornment&)>;
    using RemovedCallback = std::function<void(const Adornment&)>;

    Adornment(DrawCallback drawCallback, const Rect& bounds, AdornmentAnchor anchor, RemovedCallback removedCallback);
    Adornment(Ref<platform::UIElement> visualElement, Point location, AdornmentAnchor anchor,
              RemovedCallback removedCallback);

    const AdornmentAnchor& Anchor() const { return anchor; }
    const DrawCallback& Callback() const { return drawCallback; }
    /// Null for one that is drawn.
    const Ref<platform::UIElement>& VisualElement() const { return visualElement; }

    Point Location() const;
    /// A coordinate that is no number stays as it is.
    void SetLocation(Point value);
    platform::Size Size() const;
    void Translate(double horizontalOffset, double verticalOffset);
    /// It belongs to this line from now on.
    void AnchorTo(Ref<ITextViewLine> viewLine) { anchor.viewLine = std::move(viewLine); }

private:
    friend class AdornmentLayer;

    AdornmentAnchor anchor;
    DrawCallback drawCallback;
    Ref<platform::UIElement> visualElement;
    Rect bounds;  // of one that is drawn
    RemovedCallback removedCallback;
};

}  // namespace veltramond::editor
