#include "app/ui/controls/file_type_items_control.h"

#include "platform/controls/button.h"
#include "platform/input/focus_manager.h"
#include "platform/input/key_events.h"

namespace veltramond::app {

using base::As;
using platform::Button;
using platform::VirtualKey;

DEFINE_PROPERTY(FileTypeItemsControl, ItemCommand, nullptr)

bool FileTypeItemsControl::IsItemItsOwnContainerOverride(const base::Value& item) const {
    return As<Button>(item.Object()) != nullptr;
}

base::Ref<platform::UIElement> FileTypeItemsControl::GetContainerForItemOverride() const {
    return base::Make<Button>();
}

void FileTypeItemsControl::PrepareContainerForItemOverride(platform::UIElement& container, const base::Value& item) {
    ItemsControl::PrepareContainerForItemOverride(container, item);
    auto* button = dynamic_cast<Button*>(&container);
    if (!button) return;
    button->SetCommandParameter(item);
    button->SetCommand(ItemCommand());
}

int FileTypeItemsControl::ColumnCount() const {
    auto topOf = [this](int index) {
        auto container = ContainerFromIndex(index);
        return container ? container->TransformToVisual(this).Transform({}).y : -1;
    };
    int count = 1;
    while (count < Items().Count() && topOf(count) == topOf(0)) ++count;
    return count;
}

void FileTypeItemsControl::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    ItemsControl::OnKeyDown(arguments);
    auto focused = platform::FocusManager::GetFocusedElement();
    int index = focused ? IndexFromContainer(*focused) : -1;
    if (arguments.Handled() || index < 0) return;
    int distance = 0;
    switch (arguments.Key()) {
        case VirtualKey::Left:
            distance = -1;
            break;
        case VirtualKey::Right:
            distance = 1;
            break;
        case VirtualKey::Up:
            distance = -ColumnCount();
            break;
        case VirtualKey::Down:
            distance = ColumnCount();
            break;
        default:
            return;
    }
    arguments.SetHandled(true);
    if (auto next = As<Button>(ContainerFromIndex(index + distance))) next->Focus(platform::FocusState::Keyboard);
}

}  // namespace veltramond::app
