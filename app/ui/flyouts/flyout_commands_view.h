#pragma once

#include "app/ui/controls/auto_complete_mode.h"
#include "app/ui/controls/key_binding_watcher.h"
#include "app/ui/controls/view_user_control.h"

#include <optional>

namespace veltramond::app {

class CommandAutoCompleteBox;
class EditorPageViewModel;

/// The command box as a flyout. Template part: "PART_AutoCompleteBox".
class FlyoutCommandsView : public ViewUserControl {
    CLASS(FlyoutCommandsView, ViewUserControl)
public:
    explicit FlyoutCommandsView(AutoCompleteMode mode = AutoCompleteMode::GoToFile) : mode(mode) {}

    /// Above an element that shows the page, with the keys.
    static void Show(platform::FrameworkElement& anchor, EditorPageViewModel& page, AutoCompleteMode mode);

protected:
    void OnApplyTemplate() override;
    void OnPointerPressed(platform::PointerRoutedEventArgs& arguments) override;

private:
    AutoCompleteMode mode;
    base::Ref<CommandAutoCompleteBox> box;
    base::Subscription closed;
    /// Those of the page that lead elsewhere from here.
    std::optional<KeyBindingWatcher> keyBindings;
};

}  // namespace veltramond::app
