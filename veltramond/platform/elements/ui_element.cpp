/*
 * Keeps the visual tree, what in it is out of date, and where its elements lie. A change marks an
 * element with a kind of dirt and its ancestors with the same kind below them, and the view at the
 * top is told; Measure and Arrange then skip whatever is clean. An element owns its children,
 * while a child has only a bare pointer to its parent, so both sides must change together. Focus,
 * pointers and dragging are handed to the view. Taking the focus away can run handlers that change
 * the tree, so the tree methods look again afterwards.
 */
#include "veltramond/platform/elements/ui_element.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/element_painter.h"
#include "veltramond/platform/elements/layout_pass.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/windows/application.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>
#include <utility>

namespace veltramond::platform {

DEFINE_PROPERTY(UIElement, Visibility, platform::Visibility::Visible, Affects::Nothing, &UIElement::OnVisibilityChanged)
DEFINE_PROPERTY(UIElement, Opacity, 1.0, Affects::Nothing, &UIElement::OnPlacementChanged)
DEFINE_PROPERTY(UIElement, Clip, nullptr, Affects::Nothing, &ElementPainter::OnPlacingResourceChanged)
DEFINE_PROPERTY(UIElement, RenderTransform, nullptr, Affects::Nothing, &ElementPainter::OnPlacingResourceChanged)
DEFINE_PROPERTY(UIElement, RenderTransformOrigin, {}, Affects::Nothing, &UIElement::OnPlacementChanged)
DEFINE_PROPERTY(UIElement, UseLayoutRounding, false, Affects::Nothing, &UIElement::OnPlacementChanged)
DEFINE_PROPERTY(UIElement, IsHitTestVisible, true)
DEFINE_PROPERTY(UIElement, AllowDrop, false)

UIElement::UIElement() = default;

UIElement::~UIElement() {
    // Somebody else may still hold a child, and its pointer to this element would dangle.
    for (auto& child : children) {
        child->parent = nullptr;
    }
}

Ref<CoreDispatcher> UIElement::Dispatcher() const {
    return CoreDispatcher::Find(View());
}

ElementEvents& UIElement::Events() {
    if (!events) events = std::make_unique<ElementEvents>();
    return *events;
}

Ref<AutomationPeer> UIElement::GetOrCreateAutomationPeer() {
    auto& peer = Events().automationPeer;
    // The peer is made once and then kept; if none was made, the next call asks again.
    if (!peer) peer = OnCreateAutomationPeer();
    return peer;
}

// --- Tree

void UIElement::InsertVisualChild(int index, Ref<UIElement> child) {
    if (!child) throw base::ArgumentNullException(u"child");
    // Starts with this element itself. A circle would make every walk up the tree endless.
    for (const UIElement* ancestor = this; ancestor; ancestor = ancestor->parent) {
        if (ancestor == child.get()) throw base::ArgumentException(u"child", u"An element cannot contain itself.");
    }
    // Finds the present parent and makes sure that it lets the child go. A child with a view but
    // no parent is the content of a window and cannot be taken.
    auto findHolder = [&] {
        UIElement* holder = child->parent;
        if (holder && (holder == this || child->isPopupRoot || !holder->GivesUp(*child))) {
            throw base::InvalidOperationException(u"The element already has a parent.");
        }
        if (!holder && child->View()) throw base::InvalidOperationException(u"The element is the content of a window.");
        return holder;
    };
    UIElement* holder = findHolder();
    if (holder && child->View()) {
        child->View()->Focus().Leave(*child);
        holder = findHolder();  // whoever has lost the focus may have moved the child
        // Such a handler may also have removed children here, and the index must not point behind
        // the end.
        index = std::min(index, static_cast<int>(children.size()));
    }
    if (holder) {
        // The parameter still holds the child, so leaving its former parent does not destroy it.
        std::erase(holder->children, child);
        // An element that changes its children within its own Measure is at work on them already,
        // and must not mark itself dirty again.
        if (!holder->isMeasuring) holder->InvalidateMeasure();
    }
    children.insert(children.begin() + index, child);
    // RemoveVisualChild leaves the flag set. At worst OrderedChildren then sorts for nothing,
    // which changes no order.
    hasOrderedChildren |= child->hasZIndex;
    child->SetParent(this);
    if (!isMeasuring) InvalidateMeasure();
}

Ref<UIElement> UIElement::RemoveVisualChild(int index) {
    auto child = children[index];
    // A handler that throws must not leave the child half removed. The exception waits until the
    // tree is in order again.
    std::exception_ptr failure;
    try {
        if (auto* shownIn = View()) shownIn->Focus().Leave(*child);
    } catch (...) {
        failure = std::current_exception();
    }
    // Whoever has lost the focus may have removed the child already, or taken the focus back.
    if (auto place = std::ranges::find(children, child); place != children.end()) {
        children.erase(place);
        child->SetParent(nullptr);
        if (!isMeasuring) InvalidateMeasure();
        base::ReleaseLater(child);
        if (auto* shownIn = View()) shownIn->Focus().Leave(*child);
    }
    if (failure) std::rethrow_exception(failure);
    return child;
}

void UIElement::MoveVisualChild(int oldIndex, int newIndex) {
    auto place = [&](int index) { return children.begin() + index; };
    // Moving from 1 to 3 turns A B C D into A C D B. The child never leaves the tree, so it keeps
    // its focus and its view.
    if (oldIndex < newIndex) std::rotate(place(oldIndex), place(oldIndex + 1), place(newIndex + 1));
    if (oldIndex > newIndex) std::rotate(place(newIndex), place(oldIndex), place(oldIndex + 1));
    children[newIndex]->Mark(PlaceDirt);  // it lies above others now, or below
    if (!isMeasuring) InvalidateMeasure();
}

void UIElement::SetParent(UIElement* newParent) {
    // What the ancestors say is taken over on joining them, and given back on leaving. A move between parents that say the
    // same changes nothing.
    struct Inherited {
        const DependencyProperty& property;
        Value before, after;
    };
    std::vector<Inherited> inherited;
    // Has to be found before the parent changes, as it may depend on it.
    const auto* former = static_cast<const UIElement*>(InheritanceParent());
    parent = newParent;
    const auto* next = static_cast<const UIElement*>(InheritanceParent());
    for (const auto* property : DependencyProperty::Inherited()) {
        const Value& before = former ? former->Effective(*property) : property->DefaultValue();
        const Value& after = next ? next->Effective(*property) : property->DefaultValue();
        if (before != after) inherited.push_back({*property, before, after});
    }

    // The new parent has not arranged it yet, and until then it does not count for the parent's
    // Reach.
    isPlaced = false;
    auto* newView = newParent && !isPopupRoot ? newParent->View() : nullptr;
    // Within one window SetView would do nothing, so the old area is given up for painting here,
    // and the elements below leave and enter again. OnViewChanged is not called for such a move.
    if (newView && newView == View()) {
        newView->OnRenderDirty(std::exchange(paintedArea, Rect::Empty));
        EnterAgain();
    } else {
        SetView(newView);
    }
    // The element may have been dirty before, but its new ancestors do not know of it yet.
    for (Dirt kind : {MeasureDirt, ArrangeDirt, PlaceDirt}) Mark(kind);

    // Comes last, so that whoever is told finds the new parent and view in place.
    for (const auto& [property, before, after] : inherited) OnInheritedChange({property, before, after});
}

void UIElement::EnterAgain() {
    // An element leaves and enters before its children do.
    View()->OnLeft(RefTo(this));
    View()->OnEntered(RefTo(this));
    for (const auto& child : children) child->EnterAgain();
}

void UIElement::SetView(ViewContext* newView) {
    auto* oldView = View();
    if (oldView == newView) return;
    if (oldView) {
        oldView->OnRenderDirty(std::exchange(paintedArea, Rect::Empty));
        oldView->OnLeft(RefTo(this));
    }
    // Only the pointer itself is atomic. With this order, a thread that reads it may conclude
    // nothing about other fields.
    view.store(newView, std::memory_order_relaxed);
    if (newView) newView->OnEntered(RefTo(this));
    // The content of a popup that opens again lies where it lay before, and yet is nowhere on the screen.
    if (newView && !VisualParent()) Mark(PlaceDirt);
    // Whoever fails on it, the others must not go on with a window that may be ending.
    Application::Current().Guard(u"Window", [this] { OnViewChanged(); });
    // Counted by index and with the size read each time, because OnViewChanged may add or remove
    // children, which would invalidate an iterator.
    for (size_t i = 0; i < children.size(); ++i) children[i]->SetView(newView);
}

void UIElement::PassOn(const PropertyChange& change) {
    // A child that is told may change the collection, so there is no iterator here, and the copied
    // reference keeps the child alive during the call.
    for (size_t i = 0; i < children.size(); ++i) {
        auto child = children[i];
        // Some inherit from somebody else, who tells them.
        if (child->InheritanceParent() == this) child->OnInheritedChange(change);
    }
}

// --- Dirt

void UIElement::Mark(Dirt kind) {
    dirt |= kind;
    MarkAbove(kind);
}

void UIElement::MarkAbove(Dirt kind) {
    UIElement* top = this;
    for (UIElement* ancestor = VisualParent(); ancestor; ancestor = ancestor->VisualParent()) {
        // An ancestor that has the flag has passed it on already, so the walk ends here and
        // repeated changes cost little.
        if (ancestor->dirtBelow & kind) return;
        ancestor->dirtBelow |= kind;
        top = ancestor;
    }
    // Reached only if the walk got to the top, so one kind of dirt does not tell the view again
    // for each element.
    if (auto* shownIn = top->View()) shownIn->OnDirty();
}

void UIElement::InvalidateMeasure() {
    Mark(MeasureDirt);
}

void UIElement::InvalidateArrange() {
    Mark(ArrangeDirt);
}

void UIElement::InvalidateRender() {
    Mark(LookDirt);
}

void UIElement::OnPropertyChanged(const PropertyChange& change) {
    DependencyObject::OnPropertyChanged(change);
    const auto& property = change.property;
    if (property.Affects(Affects::Measure)) InvalidateMeasure();
    if (property.Affects(Affects::Arrange)) InvalidateArrange();
    if (property.Affects(Affects::Render)) InvalidateRender();
    if (auto* around = VisualParent()) {
        if (property.Affects(Affects::ParentMeasure)) around->InvalidateMeasure();
        if (property.Affects(Affects::ParentArrange)) around->InvalidateArrange();
    }
}

void UIElement::OnVisibilityChanged() {
    if (Visibility() == Visibility::Collapsed) {
        // A collapsed element must not keep the focus, neither itself nor for something inside it.
        if (auto* shownIn = View()) shownIn->Focus().Leave(*this);
    }
    InvalidateMeasure();
    // Measure returns early for a collapsed element without telling anybody of the new size, so
    // the parent is marked here.
    if (auto* around = VisualParent()) around->InvalidateMeasure();
    OnPlacementChanged();
}

void UIElement::OnPlacementChanged() {
    ForgetReach();
    Mark(PlaceDirt);
}

void UIElement::FollowDrawnResources(DrawnResource::ChangeNumber since) {
    for (const auto* property : DependencyProperty::DrawnBy(GetType())) {
        // Asked of every element on the screen whenever a brush changes: not even a reference is counted.
        const auto* resource = static_cast<const DrawnResource*>(Effective(*property).Object().get());
        // What places the element, the painter has told it already.
        bool isPlacing = *property == RenderTransformProperty() || *property == ClipProperty();
        if (resource && resource->LastChange() > since && !isPlacing) InvalidateRender();
    }
}

void UIElement::OnAttempted(Dirt kind, bool hasWorked) {
    // What it has invalidated meanwhile would make it fail for ever. It waits until something else changes.
    if (!hasWorked && kind != LookDirt) dirt &= ~(MeasureDirt | ArrangeDirt);
    // The same outcome as last time is no news. A layout that fails again and again is reported
    // once, until it has worked in between.
    if (!(failed & kind) == hasWorked) return;
    failed ^= kind;
    // A failed or recovered layout changes what is to be seen, so the element is painted again.
    if (kind != LookDirt) InvalidateRender();
    if (hasWorked) return;
    std::u16string where = (kind == LookDirt ? u"Painting a " : u"Layout of a ") + std::u16string(GetType().Name());
    // Throws the current exception again, so a failure must be reported from within the catch
    // block that caught it.
    Application::Current().Guard(where, [] { throw; });
}

// --- Layout

void UIElement::Measure(Size available) {
    // The dirt stays, so the element is measured properly once it is visible again.
    if (Visibility() == Visibility::Collapsed) {
        desiredSize = {};
        return;
    }
    bool isSameOffer = isMeasured && available == lastAvailable;
    if (isSameOffer && !(dirt & MeasureDirt)) return;

    // Asked by hand for another size: the parent's own question has to be asked again.
    if (!LayoutPass::IsRunning() && isMeasured && !isSameOffer && VisualParent()) VisualParent()->InvalidateMeasure();

    lastAvailable = available;
    isMeasured = true;
    // Cleared before the work, so that an invalidation during MeasureCore is kept for another
    // round.
    dirt &= ~MeasureDirt;
    Size wanted;
    {
        // While this is set, a child whose size changes does not mark this element, which is about
        // to read that size anyway.
        base::Temporarily measuring(isMeasuring, true);
        LayoutPass::Scope running;
        wanted = MeasureCore(available);
    }
    // Even in the same slot, the children may now need other places.
    Mark(ArrangeDirt);
    // Something below is still dirty, and the ancestors have to know of it to get there.
    if (dirtBelow & MeasureDirt) MarkAbove(MeasureDirt);

    if (std::exchange(desiredSize, wanted) == wanted) return;
    UIElement* around = VisualParent();
    // A parent that is just measuring or arranging reads the new size itself. Any other has to ask
    // again.
    if (around && !around->isMeasuring && !around->isArranging) around->InvalidateMeasure();
}

Size UIElement::MeasureOverride(Size) {
    return {};
}

void UIElement::Arrange(const Rect& slot) {
    bool wasPlaced = std::exchange(isPlaced, true);
    // Tells the parent's Arrange that this child has been given a slot.
    isArrangedAgain = true;
    isPlacedAlone = false;
    if (Visibility() == Visibility::Collapsed) {
        lastSlot = slot;
        return;
    }
    // The last offer is repeated, not the slot, so that the desired size still answers the
    // parent's question. The slot only serves an element that was never measured.
    if (!isMeasured || (dirt & MeasureDirt)) Measure(isMeasured ? lastAvailable : slot.Size());
    if (!wasPlaced) OnPlacementChanged();
    if (!(dirt & ArrangeDirt) && slot == lastSlot) return;

    lastSlot = slot;
    dirt &= ~ArrangeDirt;
    // Each child that gets a slot in ArrangeCore sets this again. Those where it stays false have
    // been left out.
    for (auto& child : children) child->isArrangedAgain = false;
    {
        base::Temporarily arranging(isArranging, true);
        LayoutPass::Scope running;
        ArrangeCore(slot);
    }
    for (auto& child : children) {
        if (!child->isPlaced || child->isArrangedAgain) continue;
        child->isPlaced = false;  // its panel has given it no place this time
        child->OnPlacementChanged();
    }
    if (dirtBelow & ArrangeDirt) MarkAbove(ArrangeDirt);
}

Size UIElement::ArrangeOverride(Size finalSize) {
    return finalSize;
}

void UIElement::ArrangeCore(const Rect& slot) {
    SetPlace(slot.Position(), ArrangeOverride(slot.Size()));
}

void UIElement::SetPlace(Point newOffset, Size newRenderSize) {
    if (offset == newOffset && renderSize == newRenderSize) return;
    // An element that only moves keeps its look, and just its place is marked.
    if (renderSize != newRenderSize) {
        // Told before renderSize changes, since the former size goes along.
        if (auto* shownIn = View()) shownIn->OnSizeChanged(*this, renderSize);
        Mark(LookDirt);
    }
    offset = newOffset;
    renderSize = newRenderSize;
    OnPlacementChanged();
}

void UIElement::UpdateLayout() {
    // Layout must not start again from within itself, so a call from MeasureOverride or
    // ArrangeOverride does nothing.
    if (LayoutPass::IsRunning()) return;
    UIElement* root = this;
    while (root->VisualParent()) root = root->VisualParent();
    if (auto* shownIn = root->View()) {
        shownIn->LayOut(*root);
    } else {
        LayoutPass::SettleAlone(*root);
    }
    // The pass from the root gives no place to an element that its panel leaves out, so it is
    // settled by itself.
    if (!isPlaced || isPlacedAlone) LayoutPass::SettleAlone(*this);
}

Event<ViewContext&, std::nullptr_t>& UIElement::LayoutUpdated() {
    // One event for all views; the handler learns from its argument which one was laid out.
    static Event<ViewContext&, std::nullptr_t> layoutUpdated;
    return layoutUpdated;
}

// --- Places

void UIElement::ForgetReach() {
    // Those around know theirs without asking what is collapsed.
    isReachKnown = false;
    for (UIElement* element = VisualParent(); element && element->isReachKnown; element = element->VisualParent()) {
        element->isReachKnown = false;
    }
}

const Rect& UIElement::Reach() const {
    if (isReachKnown) return reach;
    // An endless child, such as a text in endless letters, must not hide its neighbours.
    constexpr Rect Everywhere(-1e12, -1e12, 2e12, 2e12);
    reach = RenderBounds();
    for (const auto& child : children) {
        if (!child->isPlaced || child->Visibility() == Visibility::Collapsed) continue;
        // Rounding moves what is painted by up to half a pixel.
        double rounding = child->UseLayoutRounding() ? 0.5 : 0;
        // The child's area is brought into this element's coordinates before it is joined, with
        // its render transform included.
        Rect area = child->ToParent().TransformBounds(child->Reach()).Inflate(rounding, rounding);
        reach = reach.Union(area.Intersect(Everywhere));
    }
    // Comes last, because the clip cuts the children as well as the element's own painting.
    if (const auto& clip = Clip()) reach = reach.Intersect(clip->Bounds());
    isReachKnown = true;
    return reach;
}

Matrix3x2 UIElement::ToParent() const {
    auto place = Matrix3x2::Translation(offset.x, offset.y);
    auto transform = RenderTransform();
    if (!transform) return place;
    Point origin = RenderTransformOrigin();
    // The origin is a share of the size: (0.5, 0.5) in an element of 100 by 40 is the point (50,
    // 20).
    origin = {origin.x * renderSize.width, origin.y * renderSize.height};
    // The origin goes to zero, is transformed there and goes back. The offset follows last, so a
    // scale or rotation does not affect it.
    return Matrix3x2::Translation(-origin.x, -origin.y) * transform->Matrix() * Matrix3x2::Translation(origin.x, origin.y) *
           place;
}

std::vector<UIElement*> UIElement::OrderedChildren() const {
    std::vector<UIElement*> ordered;
    ordered.reserve(children.size());
    for (const auto& child : children) ordered.push_back(child.get());
    if (hasOrderedChildren) {
        // The sort is stable, so children with the same index keep their order in the collection.
        std::ranges::stable_sort(ordered, {}, [](const UIElement* child) { return Canvas::GetZIndex(*child); });
    }
    return ordered;
}

Matrix3x2 UIElement::TransformToVisual(const UIElement* other) const {
    struct Way {
        explicit Way(const UIElement& element) : top(&element), matrix(element.ToParent()) {
            // Climbs to the root and collects each step, so the matrix leads from the element to
            // whatever its root is placed in.
            while (top->VisualParent()) {
                top = top->VisualParent();
                matrix = matrix * top->ToParent();
            }
        }
        const UIElement* top;
        Matrix3x2 matrix;
    };
    Way here(*this);
    if (!other) {
        if (!View()) throw base::InvalidOperationException(u"The element stands in no window.");
        return here.matrix;
    }
    Way there(*other);
    // Two roots in one view are allowed, such as the content and a popup, because both ways end in
    // the coordinates of that view.
    if (here.top != there.top && (!View() || View() != other->View())) {
        throw base::InvalidOperationException(u"The elements are not connected.");
    }
    // Goes up from here and down to the other. With offsets of 30 and 10 in the same parent, 5
    // becomes 35 and then 25.
    return here.matrix * there.matrix.Inverse();
}

// --- Input

bool UIElement::Focus(platform::FocusState state) {
    auto* shownIn = View();
    return shownIn && shownIn->Focus().Focus(*this, state);
}

platform::FocusState UIElement::FocusState() const {
    auto* shownIn = View();
    // The view knows one focused element, so an element that merely has it inside counts as
    // unfocused here. HoldsFocus includes that case.
    bool isFocused = shownIn && shownIn->Focus().FocusedElement().get() == this;
    return isFocused ? shownIn->Focus().FocusState() : FocusState::Unfocused;
}

bool UIElement::HoldsFocus() const {
    auto focused = View() ? View()->Focus().FocusedElement() : nullptr;
    const UIElement* element = focused.get();
    while (element && element != this) element = element->parent;
    return element != nullptr;
}

bool UIElement::CapturePointer(const Pointer& pointer) {
    auto* shownIn = View();
    return shownIn && shownIn->Pointers().Capture(pointer, *this);
}

void UIElement::ReleasePointerCapture(const Pointer& pointer) {
    if (auto* shownIn = View()) shownIn->Pointers().Release(pointer, *this);
}

void UIElement::ReleasePointerCaptures() {
    if (auto* shownIn = View()) shownIn->Pointers().ReleaseAll(*this);
}

std::vector<Pointer> UIElement::PointerCaptures() const {
    auto* shownIn = View();
    return shownIn ? shownIn->Pointers().CapturesOf(*this) : std::vector<Pointer>();
}

base::Task<DataPackageOperation> UIElement::StartDragAsync() {
    auto* shownIn = View();
    // Focus and CapturePointer answer false without a view, but a drag throws.
    if (!shownIn) throw base::InvalidOperationException(u"The element stands in no window.");
    return shownIn->Drags().Start(RefTo(this));
}

}  // namespace veltramond::platform
