/*
 * Fades the registered elements while Control is held without Alt, and brings them back
 * afterwards. A key event moves the mode from Opaque to Pending and starts the timer. The tick
 * asks the keyboard again, lets SetMode start the fades, and then repeats as long as the keys stay
 * so. Elements are held weakly, and SetMode sweeps out those that are gone before it touches the
 * rest.
 */
#include "veltramond/editor/popups/element_transparency_manager.h"

#include "veltramond/platform/animation/storyboard.h"
#include "veltramond/ui/input/keyboard.h"

#include <algorithm>
#include <chrono>

namespace veltramond::editor {

static constexpr int Delay = 500;  // milliseconds

void ElementTransparencyManager::RegisterElement(const Ref<platform::UIElement>& element, double controlKeyDownOpacity) {
    if (!element || controlKeyDownOpacity == 1) return;
    // A second registration of the same element changes nothing: the first opacity stays.
    bool isKnown = std::ranges::any_of(items, [&](const Item& item) { return item.element.lock() == element; });
    if (!isKnown) items.push_back({element, controlKeyDownOpacity});
    pendingTimer.Stop();
}

void ElementTransparencyManager::UnregisterElement(const platform::UIElement& element) {
    std::erase_if(items, [&](const Item& item) {
        auto known = item.element.lock();
        return !known || known.get() == &element;
    });
}

static bool IsControlHeldAlone() {
    auto modifiers = ui::Keyboard::ModifierKeys();
    // Menu is the Alt key. AltGr reaches Windows programs as Control with Alt, so typing with it
    // fades nothing.
    return Has(modifiers, platform::VirtualKeyModifiers::Control) && !Has(modifiers, platform::VirtualKeyModifiers::Menu);
}

void ElementTransparencyManager::NotifyKeyEvent(platform::VirtualKey key) {
    if (key != platform::VirtualKey::Control && key != platform::VirtualKey::Menu) return;
    if (!IsControlHeldAlone()) return SetMode(Mode::Opaque);
    if (mode != Mode::Opaque) return;
    // Set directly, since SetMode would take Pending for a mode that is not opaque and start
    // fading at once.
    mode = Mode::Pending;
    if (!pendingTimer.IsEnabled()) pendingTimer.Start(Delay);
}

void ElementTransparencyManager::OnPendingTimerTick() {
    SetMode(IsControlHeldAlone() ? Mode::SemiTransparent : Mode::Opaque);
    // Another window may have the focus when the key is released.
    if (mode == Mode::SemiTransparent) pendingTimer.Start(Delay);
}

static void Fade(const Ref<platform::UIElement>& element, double opacity, std::chrono::milliseconds duration) {
    // After a short press, Pending turns back to Opaque with the elements still at 1, and no
    // animation is needed.
    if (element->Opacity() == opacity) return;
    auto animation = Make<platform::DoubleAnimation>();
    animation->SetTo(opacity);
    animation->SetDuration(duration);
    platform::Storyboard::SetTarget(*animation, element);
    platform::Storyboard::SetTargetProperty(*animation, u"Opacity");
    auto storyboard = Make<platform::Storyboard>();
    storyboard->Children().Add(animation);
    storyboard->Begin();
}

void ElementTransparencyManager::SetMode(Mode newMode) {
    if (mode == newMode) return;
    mode = newMode;
    std::erase_if(items, [](const Item& item) { return item.element.expired(); });
    bool isOpaque = mode == Mode::Opaque;
    for (const Item& item : std::vector(items)) {
        auto element = item.element.lock();
        Fade(element, isOpaque ? 1 : item.controlKeyDownOpacity, std::chrono::milliseconds(isOpaque ? 100 : 200));
    }
}

}  // namespace veltramond::editor
