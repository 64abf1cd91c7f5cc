#pragma once

#include "veltramond/platform/elements/content_control.h"
#include "veltramond/ui/names.h"

namespace veltramond::ui {

/// Content that can be edited in its place, such as the name of a file in a tree. While IsEditing holds, the template shows
/// an editor for EditableContent, a copy. Enter or leaving writes it back, Escape gives it up.
class EditableContentControl : public platform::ContentControl {
    CLASS(EditableContentControl, platform::ContentControl)
public:
    PROPERTY(Value, EditableContent)
    /// Setting it to false from outside gives the edited value up.
    PROPERTY(bool, IsEditing)
    READ_ONLY_PROPERTY(bool, IsKeyboardFocusWithin)

protected:
    void OnConstructed() override;
    void OnGotFocus(platform::RoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;

private:
    void OnIsEditingChanged();
    void OnFocusWithinChanged();
    void FocusEditor();
    void StopEditing(bool isCanceled);
    void FocusAround();

    Subscription layoutUpdated;  // until the editor has the focus
    Subscription unloaded;
};

}  // namespace veltramond::ui
