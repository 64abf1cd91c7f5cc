/*
 * Moves the focus to the neighbouring item on the left or right arrow before ListBox handles the
 * key.
 */
#include "veltramond/ui/controls/horizontal_list_box.h"

#include "veltramond/platform/input/focus_manager.h"
#include "veltramond/platform/input/key_events.h"

namespace veltramond::ui {

void HorizontalListBox::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    using platform::VirtualKey;
    bool isLeft = arguments.Key() == VirtualKey::Left;
    auto focused = platform::FocusManager::GetFocusedElement();
    if (!arguments.Handled() && (isLeft || arguments.Key() == VirtualKey::Right) && focused && Items().Count() > 0) {
        int current = IndexFromContainer(*focused);
        bool hasMoved = GoTowards(current, current + (isLeft ? -1 : 1), [this](int index) {
            auto container = ContainerFromIndex(index);
            // An item without a container, or one that refuses the focus, is not selected.
            if (!container || !container->Focus(platform::FocusState::Keyboard)) return false;
            if (IsSingleSelection()) ChangeValue(SelectedIndexProperty(), index);
            return true;
        });
        if (hasMoved) arguments.SetHandled(true);
    }
    // Comes last, so that the base class sees a key used above as handled.
    ListBox::OnKeyDown(arguments);
}

}  // namespace veltramond::ui
