#include "veltramond/ui/controls/horizontal_list_box.h"

#include "veltramond/platform/input/focus_manager.h"
#include "veltramond/platform/input/key_events.h"

#include <algorithm>

namespace veltramond::ui {

void HorizontalListBox::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    using platform::VirtualKey;
    bool isLeft = arguments.Key() == VirtualKey::Left;
    auto focused = platform::FocusManager::GetFocusedElement();
    if (!arguments.Handled() && (isLeft || arguments.Key() == VirtualKey::Right) && focused) {
        int index = IndexFromContainer(*focused);
        int target = std::clamp(index + (isLeft ? -1 : 1), -1, Items().Count() - 1);
        auto container =
            target == index ? nullptr : std::dynamic_pointer_cast<platform::Control>(ContainerFromIndex(target));
        if (container) {
            container->Focus(platform::FocusState::Keyboard);
            if (IsSingleSelection()) ChangeValue(SelectedIndexProperty(), target);
            arguments.SetHandled(true);
        }
    }
    ListBox::OnKeyDown(arguments);
}

}  // namespace veltramond::ui
