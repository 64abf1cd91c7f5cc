#pragma once

#include "veltramond/platform/drawing/rect.h"
#include "veltramond/platform/properties/property_metadata.h"

namespace veltramond::platform {

/// What kind of text somebody is about to type: a hint for input methods and for keyboards on the screen.
enum class InputScopeNameValue { Default = 0, Url = 1, Digits = 28, Number = 29, TelephoneNumber = 32, Text = 49 };

/// A keyboard on the screen, as far as it covers one window.
class InputPane {
public:
    /// Of the view whose code is running; null on a worker.
    static InputPane* GetForCurrentView();

    /// In the window's coordinates; empty while it is hidden.
    const Rect& OccludedRect() const { return occludedRect; }
    /// For the native window.
    void SetOccludedRect(const Rect& value);

    /// Also when it covers something else than before.
    Event<InputPane&, const Rect&>& Showing() { return showing; }
    Event<InputPane&, std::nullptr_t>& Hiding() { return hiding; }

private:
    Rect occludedRect = Rect::Empty;
    Event<InputPane&, const Rect&> showing;
    Event<InputPane&, std::nullptr_t> hiding;
};

}  // namespace veltramond::platform

ENUMERATION(veltramond::platform::InputScopeNameValue, u"InputScopeNameValue", {u"Default", 0}, {u"Url", 1}, {u"Digits", 28},
            {u"Number", 29}, {u"TelephoneNumber", 32}, {u"Text", 49})
