/*
 * Answers small questions of controls about threads, keys, pointers, the element tree and the
 * clipboard by passing them on to the platform layer. The functions are static and keep no state,
 * so they can be called in any order. Several build on one another: immediate dispatch falls back
 * to queued dispatch, and the test for Alt relies on the masked modifier keys. Where a window,
 * viewer or connection is lacking, the functions that look for one mostly answer with a neutral
 * value.
 */
#include "ui/elements/compatibility_helper.h"

#include "base/rounding.h"
#include "platform/controls/scroll_viewer.h"
#include "platform/drawing/brush.h"
#include "platform/input/tap_counter.h"
#include "platform/native/clipboard.h"
#include "platform/windows/core_dispatcher.h"
#include "platform/windows/view_context.h"
#include "ui/elements/visual_tree_helper_extended.h"

#include <cmath>

namespace veltramond::ui {

using platform::UIElement;
using platform::VirtualKeyModifiers;

// --- Dispatcher

void CompatibilityHelper::BeginInvoke(const Ref<platform::DependencyObject>& object, std::function<void()> codeToInvoke) {
    // Forget drops the task, so the caller learns neither when the work ends nor how.
    object->Dispatcher()->RunAsync(platform::CoreDispatcherPriority::Normal, std::move(codeToInvoke), object).Forget();
}

void CompatibilityHelper::CheckAccessAndBeginInvoke(const Ref<platform::DependencyObject>& object,
                                                    std::function<void()> codeToInvoke) {
    if (object->Dispatcher()->HasThreadAccess()) {
        codeToInvoke();
    } else {
        BeginInvoke(object, std::move(codeToInvoke));
    }
}

// --- Keyboard

VirtualKeyModifiers CompatibilityHelper::ModifierKeys() {
    auto* window = platform::CoreWindow::GetForCurrentThread();
    if (!window) return VirtualKeyModifiers::None;
    // Modifiers outside these three are masked out, so that IsAltModifierKeyDown can compare for
    // equality. With Shift and Menu held the result is both flags, which is not equal to Menu.
    return window->KeyModifiers() & (VirtualKeyModifiers::Shift | VirtualKeyModifiers::Control | VirtualKeyModifiers::Menu);
}

bool CompatibilityHelper::IsKeyDown(platform::VirtualKey key) {
    auto* window = platform::CoreWindow::GetForCurrentThread();
    return window && window->GetKeyState(key) == platform::CoreVirtualKeyStates::Down;
}

bool CompatibilityHelper::IsAltModifierKeyDown(const platform::KeyRoutedEventArgs& arguments, platform::VirtualKey key) {
    return arguments.Key() == key && ModifierKeys() == VirtualKeyModifiers::Menu;
}

// --- Pointers

bool CompatibilityHelper::IsDoubleTap(Point previousPosition, Time previousTime, Point position, Time time, bool isTouch) {
    using platform::PointerDeviceType;
    // No limit of time or distance is applied here: TapCounter has its own for the device type,
    // and touch is more tolerant than the mouse.
    return platform::TapCounter::IsDouble({previousPosition, previousTime}, {position, time},
                                          isTouch ? PointerDeviceType::Touch : PointerDeviceType::Mouse);
}

bool CompatibilityHelper::IsDragMove(Point pressPosition, Point position, bool isTouch) {
    // The axes are tested separately, not the length of the way. A mouse moved by 5.9 on both axes
    // does not drag yet, while 6 on one axis is enough.
    double distance = isTouch ? 24 : 6;
    return std::abs(position.x - pressPosition.x) >= distance || std::abs(position.y - pressPosition.y) >= distance;
}

// --- Focus and tree

bool CompatibilityHelper::IsKeyboardFocusWithin(const UIElement& element) {
    return VisualTreeHelperExtended::IsFocusWithin(element);
}

bool CompatibilityHelper::IsAncestorOf(const UIElement& source, const UIElement& possibleDescendant) {
    return platform::VisualTreeHelper::IsAncestorOf(source, possibleDescendant);
}

platform::Matrix3x2 CompatibilityHelper::TransformTo(const UIElement& element, const UIElement& other) {
    try {
        return element.TransformToVisual(&other);
    } catch (const base::InvalidOperationException&) {
        // A caller cannot tell this answer from that for two connected elements at the same place.
        return {};
    }
}

Rect CompatibilityHelper::GetElementScreenRect(const UIElement& element) {
    // The origin is transformed but the size is taken as it is, so a scale on the way to the root
    // does not show in the width and height.
    return {element.TransformToVisual(nullptr).Transform({}), element.RenderSize()};
}

bool CompatibilityHelper::BringIntoView(platform::FrameworkElement& element) {
    // Layout still pending could move the element, so it is settled before the scroll position is
    // worked out.
    element.UpdateLayout();
    auto* viewer = VisualTreeHelperExtended::GetAncestor<platform::ScrollViewer>(element);
    return viewer && viewer->ScrollToEdge(element);
}

// --- Values

Rect CompatibilityHelper::GetIntegralRect(const Rect& rect) {
    auto round = base::RoundHalfAwayFromZero;
    auto roundLength = [&](double start, double length) {
        // The loss is what rounding took from the start and the length together, which is at most
        // about one pixel. For a start of 10.4 and a length of 20.4 it is 0.4 + 0.4 = 0.8, which
        // rounds to 1, so the length becomes 21 instead of 20. For 10.5 and 20.5 both round up,
        // the loss is -1, and nothing is added.
        double loss = (start - round(start)) + (length - round(length));
        return round(length) + (round(loss) == 1 ? 1 : 0);
    };
    return {round(rect.x), round(rect.y), roundLength(rect.x, rect.width), roundLength(rect.y, rect.height)};
}

Ref<platform::SolidColorBrush> CompatibilityHelper::CreateSolidColorBrush(std::optional<Color> color) {
    return color ? Make<platform::SolidColorBrush>(*color) : nullptr;
}

// --- Clipboard

base::Task<std::optional<std::u16string>> CompatibilityHelper::GetClipboardTextAsync() {
    auto content = platform::Clipboard::GetContent();
    if (!content || !content->Contains(platform::StandardDataFormats::Text)) co_return std::nullopt;
    co_return co_await content->GetTextAsync();
}

void CompatibilityHelper::CopyToClipboard(std::u16string text) {
    if (text.empty()) return;
    auto package = Make<platform::DataPackage>();
    package->SetText(std::move(text));
    platform::Clipboard::SetContent(package);
    platform::Clipboard::Flush();
}

}  // namespace veltramond::ui
