/*
 * Shows the cursor that belongs to the place below the mouse or pen. Setting the Cursor property
 * on an element gives it a processor, which is stored in a second property of the same element and
 * listens to its pointer events. When the pointer comes or goes, the processor searches the tree
 * anew for the cursor that counts, so that leaving an inner element brings back the outer one's.
 * Taking the cursor away removes the processor again.
 */
#include "veltramond/ui/input/cursor_behavior.h"

#include "veltramond/platform/elements/framework_element.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"
#include "veltramond/ui/input/cursors.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace veltramond::ui {

using platform::PointerRoutedEventArgs;
using platform::UIElement;

namespace {

/// Watches the pointer over one element that has a cursor. Belongs to the element.
class CursorProcessor : public Object {
    CLASS(CursorProcessor, Object)
public:
    // A plain reference is enough, because the element owns the processor through
    // ProcessorProperty.
    explicit CursorProcessor(platform::FrameworkElement& element) : element(element) {}

    // Without the check, a new cursor on one element would trigger a search while the pointer is
    // elsewhere.
    void UpdateCursor() const {
        if (isPointerOver) ShowCursor();
    }

protected:
    void OnConstructed() override {
        Listen(element.PointerEntered(), [this](const auto&) { SetIsPointerOver(true); });
        // The pointer may have been here before there was a cursor.
        Listen(element.PointerMoved(), [this](const auto&) { SetIsPointerOver(true); });
        // While the element holds this pointer, leaving it does not count.
        Listen(element.PointerExited(), [this](const PointerRoutedEventArgs& arguments) {
            if (std::ranges::count(element.PointerCaptures(), arguments.Pointer()) == 0) SetIsPointerOver(false);
        });
        // Makes up for an exit that was passed over during the capture: if the pointer is outside
        // by now, it counts as gone.
        Listen(element.PointerCaptureLost(), [this](const PointerRoutedEventArgs& arguments) {
            if (!VisualTreeHelperExtended::IsPointerOver(element, arguments)) SetIsPointerOver(false);
        });
        // One that is removed below the pointer may be gone before the pointer leaves it.
        subscriptions.push_back(
            element.Unloaded().Subscribe([this](UIElement&, std::nullptr_t) { SetIsPointerOver(false); }));
    }

private:
    template <class Handler>
    void Listen(platform::RoutedEvent<PointerRoutedEventArgs>& event, Handler handler) {
        subscriptions.push_back(event.Subscribe([handler](UIElement&, PointerRoutedEventArgs& arguments) {
            // A finger has no cursor.
            if (arguments.Pointer().pointerDeviceType != platform::PointerDeviceType::Touch) handler(arguments);
        }));
    }

    void SetIsPointerOver(bool value) {
        // Moves arrive all the time, so only a real change leads to the search and its hit test.
        if (std::exchange(isPointerOver, value) != value) ShowCursor();
    }

    void ShowCursor() const {
        auto* view = element.View() ? element.View() : platform::ViewContext::Current();
        if (!view) return;
        auto& window = view->CoreWindow();
        // First choice is the nearest element, from this one upwards, that has captured a pointer.
        // Only when there is none does the hit test decide, and if that finds nothing either, the
        // arrow is shown.
        const UIElement* asking = &element;
        while (asking && asking->PointerCaptures().empty()) asking = asking->VisualParent();
        auto below = asking ? nullptr : view->HitTest(window.PointerPosition());
        if (below) asking = below.get();
        while (asking && !CursorBehavior::GetCursor(*asking)) asking = asking->VisualParent();
        // The climb before this stops at the nearest element with a cursor. A text without one
        // inside a splitter with SizeWE thus shows SizeWE.
        window.SetPointerCursor(asking ? CursorBehavior::GetCursor(*asking) : Cursors::Arrow());
    }

    platform::FrameworkElement& element;
    // The handlers keep the processor's address, so their subscriptions are held here and end with
    // it.
    std::vector<Subscription> subscriptions;
    // Stays true during a capture, even with the pointer outside.
    bool isPointerOver = false;
};

/// Where an element keeps its processor.
const platform::DependencyProperty& ProcessorProperty() {
    static const auto& property = platform::DependencyProperty::Register(u"CursorProcessor", CursorProcessor::StaticType(),
                                                                         CursorBehavior::StaticType());
    return property;
}

}  // namespace

DEFINE_ATTACHED_PROPERTY(CursorBehavior, Cursor, nullptr, platform::Affects::Nothing, &CursorBehavior::OnCursorChanged)

void CursorBehavior::OnCursorChanged(platform::DependencyObject& object) {
    auto* element = base::As<platform::FrameworkElement>(&object);
    if (!element) throw base::InvalidCastException(u"Only elements have cursors.");
    auto processor = element->Get<Ref<CursorProcessor>>(ProcessorProperty());
    // The first cursor only sets up the processor; the next pointer event over the element shows
    // it.
    if (!processor) return element->SetValue(ProcessorProperty(), Make<CursorProcessor>(*element));
    // This has to run before the processor is dropped: when the cursor was taken away, it puts an
    // outer element's cursor or the arrow in its place at once.
    processor->UpdateCursor();
    if (!GetCursor(*element)) element->ClearValue(ProcessorProperty());
}

}  // namespace veltramond::ui
