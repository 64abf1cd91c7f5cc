#include "app/ui/file_type_picker.h"

#include "platform/input/key_events.h"
#include "platform/input/pointer_events.h"

namespace veltramond::app {

using platform::VirtualKey;

void FileTypePicker::FocusSelectedItem() {
    UpdateLayout();
    if (auto tile = base::As<platform::Control>(ContainerFromIndex(SelectedIndex()))) {
        tile->Focus(platform::FocusState::Keyboard);
    }
}

void FileTypePicker::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    int distance = 0;
    switch (arguments.Key()) {
        case VirtualKey::Left:
            distance = -1;
            break;
        case VirtualKey::Right:
            distance = 1;
            break;
        case VirtualKey::Up:
            distance = -ColumnCount;
            break;
        case VirtualKey::Down:
            distance = ColumnCount;
            break;
        case VirtualKey::Enter:
        case VirtualKey::Space:
            arguments.SetHandled(true);
            return Choose();
        default:
            return ListBox::OnKeyDown(arguments);
    }
    arguments.SetHandled(true);
    int index = SelectedIndex() + distance;
    if (index < 0 || index >= Items().Count()) return;
    SetSelectedIndex(index);
    FocusSelectedItem();
}

void FileTypePicker::OnTapped(platform::TappedRoutedEventArgs& arguments) {
    ListBox::OnTapped(arguments);
    auto source = base::As<platform::UIElement>(arguments.OriginalSource());
    for (auto* element = source.get(); element && element != this; element = element->VisualParent()) {
        if (dynamic_cast<platform::ListBoxItem*>(element)) return Choose();
    }
}

void FileTypePicker::Choose() {
    if (auto type = base::As<FileType>(SelectedItem().Object())) chosen.Raise(*this, type);
}

}  // namespace veltramond::app
