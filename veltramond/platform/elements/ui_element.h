#pragma once

#include "veltramond/base/task.h"
#include "veltramond/platform/drawing/matrix.h"
#include "veltramond/platform/drawing/rect.h"
#include "veltramond/platform/input/element_events.h"
#include "veltramond/platform/properties/drawn_resource.h"

#include <atomic>
#include <memory>
#include <vector>

namespace veltramond::platform {

class DrawingSession;
class Geometry;
class Transform;
class ViewContext;

enum class DataPackageOperation : uint32_t;
enum class Visibility { Visible = 0, Collapsed = 1 };
enum class FocusState { Unfocused = 0, Pointer = 1, Keyboard = 2, Programmatic = 3 };

/// One node of the element tree: it has a place, is painted, and takes input.
///
/// A parent owns its children; the link back up is plain and cleared on removal. Layout asks each element for the size that
/// it wants (measure) and gives it a place (arrange). It happens by itself before the next paint, or at once on demand.
class UIElement : public DependencyObject {
    CLASS(UIElement, DependencyObject)
public:
    ~UIElement() override;

    // Looks
    PROPERTY(platform::Visibility, Visibility)
    PROPERTY(double, Opacity)
    /// Cuts drawing and hits, in the element's own coordinates.
    PROPERTY(Ref<Geometry>, Clip)
    PROPERTY(Ref<Transform>, RenderTransform)
    /// The point that RenderTransform is about, as fractions of the size.
    PROPERTY(Point, RenderTransformOrigin)
    /// Places the painted element on whole pixels. Never changes the layout.
    PROPERTY(bool, UseLayoutRounding)
    PROPERTY(bool, IsHitTestVisible)
    PROPERTY(bool, AllowDrop)

    // Layout
    void Measure(Size available);
    void Arrange(const Rect& slot);
    /// Lays out the element's whole tree now, as far as anything in it is dirty.
    void UpdateLayout();
    void InvalidateMeasure();
    void InvalidateArrange();
    /// Paints the element again, without layout.
    void InvalidateRender();
    /// What the last Measure answered: with the margin, and never more than it was offered.
    Size DesiredSize() const { return desiredSize; }
    Size RenderSize() const { return renderSize; }
    /// Raised after every layout pass of any window.
    static Event<ViewContext&, std::nullptr_t>& LayoutUpdated();

    // Tree
    UIElement* VisualParent() const { return isPopupRoot ? nullptr : parent; }
    const std::vector<Ref<UIElement>>& VisualChildren() const { return children; }
    /// The view that shows the element; null when it stands in no window.
    ViewContext* View() const { return view.load(std::memory_order_relaxed); }
    Ref<CoreDispatcher> Dispatcher() const override;
    /// From this element's coordinates to another's, or to the window's for null. An InvalidOperationException when the two
    /// are not connected.
    Matrix3x2 TransformToVisual(const UIElement* other) const;

    // Input
    /// Answers whether this element, or the first tab stop inside it, has the focus now.
    bool Focus(platform::FocusState state);
    platform::FocusState FocusState() const;
    bool HoldsFocus() const override;
    /// From now on every event of the pointer comes here, wherever the pointer is.
    bool CapturePointer(const Pointer& pointer);
    void ReleasePointerCapture(const Pointer& pointer);
    void ReleasePointerCaptures();
    std::vector<Pointer> PointerCaptures() const;
    /// Lets the user drag what DragStarting puts into the package. The answer comes after the drop, and after DropCompleted.
    base::Task<DataPackageOperation> StartDragAsync();

    // Events. Routed ones travel from the element where they happen up to the root.
    RoutedEvent<RoutedEventArgs>& GotFocus() { return Events().gotFocus; }
    RoutedEvent<RoutedEventArgs>& LostFocus() { return Events().lostFocus; }
    RoutedEvent<KeyRoutedEventArgs>& PreviewKeyDown() { return Events().previewKeyDown; }
    RoutedEvent<KeyRoutedEventArgs>& KeyDown() { return Events().keyDown; }
    RoutedEvent<KeyRoutedEventArgs>& KeyUp() { return Events().keyUp; }
    RoutedEvent<PointerRoutedEventArgs>& PointerEntered() { return Events().pointerEntered; }
    RoutedEvent<PointerRoutedEventArgs>& PointerExited() { return Events().pointerExited; }
    RoutedEvent<PointerRoutedEventArgs>& PointerMoved() { return Events().pointerMoved; }
    RoutedEvent<PointerRoutedEventArgs>& PointerPressed() { return Events().pointerPressed; }
    RoutedEvent<PointerRoutedEventArgs>& PointerReleased() { return Events().pointerReleased; }
    RoutedEvent<PointerRoutedEventArgs>& PointerWheelChanged() { return Events().pointerWheelChanged; }
    RoutedEvent<PointerRoutedEventArgs>& PointerCaptureLost() { return Events().pointerCaptureLost; }
    RoutedEvent<TappedRoutedEventArgs>& Tapped() { return Events().tapped; }
    RoutedEvent<TappedRoutedEventArgs>& DoubleTapped() { return Events().doubleTapped; }
    RoutedEvent<TappedRoutedEventArgs>& RightTapped() { return Events().rightTapped; }
    RoutedEvent<HoldingRoutedEventArgs>& Holding() { return Events().holding; }
    RoutedEvent<ManipulationRoutedEventArgs>& ManipulationStarting() { return Events().manipulationStarting; }
    RoutedEvent<ManipulationDeltaRoutedEventArgs>& ManipulationDelta() { return Events().manipulationDelta; }
    RoutedEvent<ManipulationInertiaStartingRoutedEventArgs>& ManipulationInertiaStarting() {
        return Events().manipulationInertiaStarting;
    }
    RoutedEvent<ManipulationRoutedEventArgs>& ManipulationCompleted() { return Events().manipulationCompleted; }
    RoutedEvent<DragStartingEventArgs>& DragStarting() { return Events().dragStarting; }
    RoutedEvent<DropCompletedEventArgs>& DropCompleted() { return Events().dropCompleted; }
    RoutedEvent<DragEventArgs>& DragEnter() { return Events().dragEnter; }
    RoutedEvent<DragEventArgs>& DragOver() { return Events().dragOver; }
    RoutedEvent<DragEventArgs>& DragLeave() { return Events().dragLeave; }
    RoutedEvent<DragEventArgs>& Drop() { return Events().drop; }

    /// The element's face to assistive programs: the existing one, or a new one.
    Ref<AutomationPeer> GetOrCreateAutomationPeer();
    Ref<AutomationPeer> ExistingAutomationPeer() const { return events ? events->automationPeer : nullptr; }

protected:
    UIElement();

    // What a kind of element decides for itself.
    virtual Size MeasureOverride(Size available);
    virtual Size ArrangeOverride(Size finalSize);
    virtual void OnRender(DrawingSession&) {}
    /// Whether a pointer at this place hits what the element itself draws.
    virtual bool HitsOwnContent(Point) const { return false; }
    /// What the element itself may paint on, in its own coordinates.
    virtual Rect RenderBounds() const { return Rect({}, renderSize); }
    /// Paints the element again if a brush, transform or geometry that it draws with has changed inside since then.
    virtual void FollowDrawnResources(DrawnResource::ChangeNumber since);
    virtual Ref<AutomationPeer> OnCreateAutomationPeer() { return nullptr; }

    // Run on each element of an event's way, before its listeners.
    virtual void OnGotFocus(RoutedEventArgs&) {}
    virtual void OnLostFocus(RoutedEventArgs&) {}
    virtual void OnPreviewKeyDown(KeyRoutedEventArgs&) {}
    virtual void OnKeyDown(KeyRoutedEventArgs&) {}
    virtual void OnKeyUp(KeyRoutedEventArgs&) {}
    virtual void OnPointerEntered(PointerRoutedEventArgs&) {}
    virtual void OnPointerExited(PointerRoutedEventArgs&) {}
    virtual void OnPointerMoved(PointerRoutedEventArgs&) {}
    virtual void OnPointerPressed(PointerRoutedEventArgs&) {}
    virtual void OnPointerReleased(PointerRoutedEventArgs&) {}
    virtual void OnPointerWheelChanged(PointerRoutedEventArgs&) {}
    virtual void OnPointerCaptureLost(PointerRoutedEventArgs&) {}
    virtual void OnTapped(TappedRoutedEventArgs&) {}
    virtual void OnDoubleTapped(TappedRoutedEventArgs&) {}
    virtual void OnRightTapped(TappedRoutedEventArgs&) {}
    virtual void OnHolding(HoldingRoutedEventArgs&) {}
    virtual void OnDragEnter(DragEventArgs&) {}
    virtual void OnDragOver(DragEventArgs&) {}
    virtual void OnDragLeave(DragEventArgs&) {}
    virtual void OnDrop(DragEventArgs&) {}

    /// What listeners of this element have subscribed to.
    ElementEvents& Events();

    /// The view that shows the element has changed.
    virtual void OnViewChanged() {}

    // The tree. Only classes that show others call these.
    void InsertVisualChild(int index, Ref<UIElement> child);
    Ref<UIElement> RemoveVisualChild(int index);
    void MoveVisualChild(int oldIndex, int newIndex);
    /// Another parent wants the child: presenters let it go, panels refuse.
    virtual bool GivesUp(UIElement&) { return false; }
    /// Whether this is what FrameworkElement::Parent answers for the children: panels and borders are, templates are not.
    virtual bool IsParentOfChildren() const { return false; }

    /// Measure and Arrange as FrameworkElement sees them: with margin and alignment.
    virtual Size MeasureCore(Size available) { return MeasureOverride(available); }
    virtual void ArrangeCore(const Rect& slot);
    /// Where the top left corner lies in the parent, and the size from there.
    void SetPlace(Point newOffset, Size newRenderSize);

    void OnPropertyChanged(const PropertyChange& change) override;
    const DependencyObject* InheritanceParent() const override { return parent; }
    void PassOn(const PropertyChange& change) override;

private:
    friend class Canvas;
    friend class Control;
    friend class ElementPainter;
    friend class EventRoute;
    friend class FrameworkElement;
    friend class HitTester;
    friend class LayoutPass;
    friend class Popup;
    friend class ViewContext;
    friend struct RoutedEvents;

    // What has to be done anew before the next frame. An element also knows what its descendants need, so that a pass
    // follows dirty branches only.
    enum Dirt : uint8_t {
        MeasureDirt = 1,
        ArrangeDirt = 2,
        LookDirt = 4,   // what the element itself paints
        PlaceDirt = 8,  // where the whole subtree is painted
    };
    void Mark(Dirt kind);
    void MarkAbove(Dirt kind);
    bool IsDirty(Dirt kind) const { return ((dirt | dirtBelow) & kind) != 0; }

    /// Runs what the element does by itself for its layout or its look. A failure ends here: nothing around the element
    /// feels it. It is reported once, until the same works again.
    template <class Work>
    bool Attempt(Dirt kind, const Work& work) {
        try {
            work();
            OnAttempted(kind, true);
            return true;
        } catch (...) {
            OnAttempted(kind, false);
            return false;
        }
    }
    void OnAttempted(Dirt kind, bool hasWorked);
    /// Shows nothing, since its layout has failed.
    bool HasNoLayout() const { return (failed & (MeasureDirt | ArrangeDirt)) != 0; }

    void SetParent(UIElement* newParent);
    void SetView(ViewContext* newView);
    /// The subtree stands elsewhere in its view.
    void EnterAgain();
    void OnVisibilityChanged();
    void OnPlacementChanged();
    void ForgetReach();
    /// What the whole subtree covers, in own coordinates: no child's place or size ends at its parent's.
    const Rect& Reach() const;
    Matrix3x2 ToParent() const;
    /// The children as they lie above each other, the lowest first.
    std::vector<UIElement*> OrderedChildren() const;

    std::vector<Ref<UIElement>> children;
    UIElement* parent = nullptr;               // of a popup's content, the popup
    std::atomic<ViewContext*> view = nullptr;  // read by workers that post to the dispatcher
    std::unique_ptr<ElementEvents> events;

    Size lastAvailable;
    Size desiredSize;
    Size renderSize;
    Rect lastSlot;
    Point offset;
    mutable Rect reach;
    Rect paintedArea = Rect::Empty;  // of the whole subtree, in the window

    uint8_t dirt = MeasureDirt | ArrangeDirt | LookDirt | PlaceDirt;
    uint8_t dirtBelow = 0;
    uint8_t failed = 0;
    mutable bool isReachKnown = false;
    bool isMeasured = false;
    bool isMeasuring = false;
    bool isArranging = false;
    bool isPlaced = false;
    bool isArrangedAgain = false;
    bool isPlacedAlone = false;  // by UpdateLayout, since no parent does it
    bool hasZIndex = false;
    bool hasOrderedChildren = false;
    bool isPopupRoot = false;
    bool isLoaded = false;
    bool hasLeft = false;
};

/// A reference to an element that is at hand.
inline Ref<UIElement> RefOf(UIElement& element) {
    return std::static_pointer_cast<UIElement>(element.shared_from_this());
}

}  // namespace veltramond::platform

ENUMERATION(veltramond::platform::Visibility, u"Visibility", {u"Visible", 0}, {u"Collapsed", 1})
ENUMERATION(veltramond::platform::FocusState, u"FocusState", {u"Unfocused", 0}, {u"Pointer", 1}, {u"Keyboard", 2},
            {u"Programmatic", 3})
