/*
 * Shows items as buttons and moves the keyboard focus among them. While the focus is inside,
 * characters typed in the window go to Find, which builds up a name and lets FocusFrom search for
 * it. The arrow keys work by index instead, with the length of a row read from the finished
 * layout.
 */
#include "app/ui/controls/file_type_items_control.h"

#include "app/core/models/file_type.h"
#include "veltramond/base/text_comparison.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/input/core_window.h"
#include "veltramond/platform/input/focus_manager.h"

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
    // The parameter goes first, so the button already has its item when the command arrives.
    button->SetCommandParameter(item);
    button->SetCommand(ItemCommand());
}

void FileTypeItemsControl::OnGotFocus(platform::RoutedEventArgs& arguments) {
    ItemsControl::OnGotFocus(arguments);
    if (auto* window = platform::CoreWindow::GetForCurrentThread()) {
        characterReceived = window->CharacterReceived().Subscribe([this](auto&, auto& typed) { Find(typed); });
    }
}

void FileTypeItemsControl::OnLostFocus(platform::RoutedEventArgs& arguments) {
    ItemsControl::OnLostFocus(arguments);
    // Without this, characters typed after the focus has left would still reach Find.
    characterReceived.End();
}

void FileTypeItemsControl::Find(platform::CharacterReceivedEventArgs& typed) {
    auto focused = platform::FocusManager::GetFocusedElement();
    int index = focused ? IndexFromContainer(*focused) : -1;
    // The space and the characters below it stay unhandled, so they keep their usual effect on a
    // button. The search also needs a focused item to start from.
    if (typed.Handled() || typed.KeyCode() <= U' ' || typed.KeyCode() == 127 || index < 0) return;
    typed.SetHandled(true);
    auto now = base::Clock::Current().SteadyNow();
    // The second is added to the last time, not compared with a difference, because now minus the
    // initial min() could overflow.
    if (now > lastTyping + std::chrono::seconds(1)) typedName.clear();
    lastTyping = now;
    std::u16string letter;
    base::AppendCodePoint(letter, typed.KeyCode());
    constexpr auto AnyCase = base::StringComparison::OrdinalIgnoreCase;
    auto beginsWith = [](std::u16string start) {
        return [start](const FileType& type) {
            // A type is found by its name or its first extension, so each type needs at least one
            // extension.
            return base::FindPrefix(type.Name(), start, AnyCase) ||
                   base::FindPrefix(type.FileExtensions().front(), u"." + start, AnyCase);
        };
    };
    std::u16string name = typedName + letter;
    // "js" is what its button says, and only the beginning of "JSON".
    auto isCalled = [&](const FileType& type) {
        return base::EqualsText(type.Abbreviation(), name, AnyCase) ||
               base::EqualsText(type.FileExtensions().front(), u"." + name, AnyCase);
    };
    // The search for an exact name goes through all items before any beginning counts, so "js"
    // finds its own button even if "JSON" comes earlier. Both searches start at the focused item,
    // which therefore keeps the focus while it still fits a longer name.
    if (FocusFrom(index, isCalled) || FocusFrom(index, beginsWith(name))) {
        typedName = name;
    } else if (base::EqualsText(typedName, letter, AnyCase)) {
        // The same letter again goes on to the next match: after "j", a second "j" makes "jj",
        // which fits nothing, so the search for "j" starts one item further. The typed name stays
        // "j", and a third one moves on again. Any other letter that fits nothing is dropped.
        FocusFrom(index + 1, beginsWith(letter));
    }
}

bool FileTypeItemsControl::FocusFrom(int first, const std::function<bool(const FileType&)>& isWanted) {
    int count = Items().Count();
    for (int i = 0; i < count; ++i) {
        // Wraps around to the items before the first one, and also allows a start that equals the
        // count.
        int index = (first + i) % count;
        auto type = As<FileType>(Items()[index].Object());
        if (!type || !isWanted(*type)) continue;
        if (auto button = As<Button>(ContainerFromIndex(index))) button->Focus(platform::FocusState::Keyboard);
        return true;
    }
    return false;
}

// Counts the leading buttons whose top edge is level with that of the first: tops of 0, 0, 0, 40
// give 3. The result is at least 1, so Up and Down always have a distance.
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
    // With three columns, Down goes from 1 to 4, and Right from 2 to 3, the start of the next row.
    // Where no button has the new index, the focus stays, though the key counts as handled.
    if (auto next = As<Button>(ContainerFromIndex(index + distance))) next->Focus(platform::FocusState::Keyboard);
}

}  // namespace veltramond::app
