#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/editor/view/timer.h"
#include "veltramond/platform/elements/ui_element.h"
#include "veltramond/platform/input/virtual_key.h"

#include <vector>

namespace veltramond::editor {

/// Lets the user see the text below panes and popups: they fade while the Control key alone is held for a moment. Part of
/// its control.
class ElementTransparencyManager {
public:
    ElementTransparencyManager() = default;
    ElementTransparencyManager(const ElementTransparencyManager&) = delete;

    void RegisterElement(const Ref<platform::UIElement>& element, double controlKeyDownOpacity);
    void UnregisterElement(const platform::UIElement& element);
    /// A key has gone down or up.
    void NotifyKeyEvent(platform::VirtualKey key);

private:
    enum class Mode { Opaque, Pending, SemiTransparent };
    struct Item {
        WeakRef<platform::UIElement> element;
        double controlKeyDownOpacity;
    };

    void OnPendingTimerTick();
    void SetMode(Mode newMode);

    std::vector<Item> items;
    Timer pendingTimer{[this] { OnPendingTimerTick(); }};
    Mode mode = Mode::Opaque;
};

}  // namespace veltramond::editor
