#pragma once

#include "docking/docking_types.h"
#include "platform/drawing/image_source.h"
#include "platform/elements/content_control.h"

#include <optional>
#include <string>

namespace veltramond::docking {

/// Whatever has a place among windows that keep together.
class IBoundsProvider {
    INTERFACE(IBoundsProvider)
public:
    virtual ~IBoundsProvider() = default;
    virtual Rect Bounds() const = 0;
};

/// A window inside the window: it has a frame, and can be moved, resized, minimized and maximized.
class WindowControl : public platform::ContentControl, public IBoundsProvider {
    CLASS(WindowControl, platform::ContentControl)
public:
    PROPERTY(double, Left)
    PROPERTY(double, Top)
    PROPERTY(docking::WindowState, WindowState)
    PROPERTY(bool, IsActive)
    PROPERTY(std::u16string, Title)
    PROPERTY(Ref<platform::ImageSource>, Icon)
    PROPERTY(bool, HasTitleBar)
    PROPERTY(bool, HasMinimizeButton)
    PROPERTY(bool, HasRestoreButton)
    PROPERTY(bool, HasMaximizeButton)
    PROPERTY(bool, HasCloseButton)
    Rect Bounds() const override;
    void SetBounds(const Rect& value);

    Event<WindowControl&, std::nullptr_t>& LocationChanged() { return locationChanged; }
    Event<WindowControl&, std::nullptr_t>& StateChanged() { return stateChanged; }

private:
    void OnLocationChanged();
    void OnStateChanged();

    Event<WindowControl&, std::nullptr_t> locationChanged;
    Event<WindowControl&, std::nullptr_t> stateChanged;
};

}  // namespace veltramond::docking
