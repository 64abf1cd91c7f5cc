/*
 * Lets content be edited through a copy. When IsEditing turns true, Content goes into
 * EditableContent, and the editor is focused at the next layout, once the template could show it.
 * Enter, Escape, loss of focus and unloading lead to StopEditing, which does nothing when no edit
 * is on, so one ending may set off another.
 */
#include "veltramond/ui/controls/editable_content_control.h"

#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/input/focus_manager.h"
#include "veltramond/ui/elements/framework_element_extensions.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

namespace veltramond::ui {

using platform::Affects;
using platform::Control;

DEFINE_PROPERTY(EditableContentControl, EditableContent, nullptr)
DEFINE_PROPERTY(EditableContentControl, IsEditing, false, Affects::Nothing, &EditableContentControl::OnIsEditingChanged)
DEFINE_READ_ONLY_PROPERTY(EditableContentControl, IsKeyboardFocusWithin, false, Affects::Nothing,
                          &EditableContentControl::OnFocusWithinChanged)

void EditableContentControl::OnConstructed() {
    ContentControl::OnConstructed();
    unloaded = Unloaded().Subscribe([this](auto&, auto) { StopEditing(false); });
}

void EditableContentControl::OnIsEditingChanged() {
    if (IsEditing()) {
        ChangeValue(EditableContentProperty(), Content());
        layoutUpdated = LayoutUpdated().Subscribe([this](auto&, auto) { FocusEditor(); });
    } else {
        layoutUpdated = {};
        ChangeValue(EditableContentProperty(), nullptr);
    }
}

void EditableContentControl::FocusEditor() {
    // One layout is enough; without this, later ones would take the focus and select the text
    // again.
    layoutUpdated = {};
    auto editor = VisualTreeHelperExtended::GetDescendant<Control>(*this, [](auto& control) { return control.IsTabStop(); });
    if (!editor) return;
    if (auto* textBox = base::As<platform::TextBox>(editor.get())) textBox->SelectAll();
    FrameworkElementExtensions::Focus(*editor);
}

void EditableContentControl::StopEditing(bool isCanceled) {
    if (!IsEditing()) return;
    // Asked before IsEditing changes, since hiding the editor can take the focus away.
    bool hadFocus = VisualTreeHelperExtended::IsFocusWithin(*this);
    Value content = Content();
    if (!isCanceled) {
        // A string that was emptied may come back as null; it becomes an empty string, so that
        // Content stays a string.
        bool isEmptied = EditableContent().IsNull() && content.Is<std::u16string>();
        content = isEmptied ? Value(std::u16string()) : EditableContent();
    }
    // The new content must have been read by now, because this change sets EditableContent to
    // null.
    ChangeValue(IsEditingProperty(), false);
    ChangeValue(ContentProperty(), content);
    // The new content may have started another edit, whose editor keeps the focus then.
    if (hadFocus && !IsEditing()) FocusAround();
}

void EditableContentControl::FocusAround() {
    for (auto* control = VisualTreeHelperExtended::GetAncestor<Control>(*this); control;
         control = VisualTreeHelperExtended::GetAncestor<Control>(*control)) {
        if (!control->IsTabStop()) continue;
        FrameworkElementExtensions::Focus(*control);
        return;
    }
}

void EditableContentControl::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    ContentControl::OnKeyDown(arguments);
    bool isEnter = arguments.Key() == platform::VirtualKey::Enter;
    if (!IsEditing() || (!isEnter && arguments.Key() != platform::VirtualKey::Escape)) return;
    StopEditing(!isEnter);
    arguments.SetHandled(true);
}

void EditableContentControl::OnGotFocus(platform::RoutedEventArgs& arguments) {
    ContentControl::OnGotFocus(arguments);
    SetValue(IsKeyboardFocusWithinProperty(), true);
}

void EditableContentControl::OnLostFocus(platform::RoutedEventArgs& arguments) {
    ContentControl::OnLostFocus(arguments);
    // Focus that moves between two elements inside is lost by one of them as well, but does not
    // end the edit.
    if (!VisualTreeHelperExtended::IsFocusWithin(*this)) SetValue(IsKeyboardFocusWithinProperty(), false);
}

void EditableContentControl::OnFocusWithinChanged() {
    if (!IsKeyboardFocusWithin()) StopEditing(false);
}

}  // namespace veltramond::ui
