/*
 * Rows of the document list turn clicks, middle-button releases and a right-tap menu into document
 * commands. A row holds no commands itself: it asks the list that contains it each time, and
 * passes its content as the parameter. The list marks the time in which it handles a key, so that
 * whoever follows the selection can tell keys from other causes.
 */
#include "app/ui/document_list.h"

#include "app/core/commands/document_commands.h"
#include "base/temporarily.h"
#include "platform/controls/button.h"
#include "platform/controls/menu_flyout.h"
#include "platform/input/pointer_events.h"

namespace veltramond::app {

void DocumentListItem::OnApplyTemplate() {
    ListBoxItem::OnApplyTemplate();
    // Ends the subscription to an earlier template's button, even if the new template has none.
    closeClicked = {};
    if (auto button = GetTemplateChild<platform::Button>(u"PART_CloseButton")) {
        closeClicked = button->Click().Subscribe([this](auto&, auto) { CloseDocument(); });
    }
}

void DocumentListItem::OnPointerReleased(platform::PointerRoutedEventArgs& arguments) {
    bool isMiddle =
        arguments.GetCurrentPoint(this).properties.pointerUpdateKind == platform::PointerUpdateKind::MiddleButtonReleased;
    ListBoxItem::OnPointerReleased(arguments);
    if (!isMiddle) return;
    arguments.SetHandled(true);
    CloseDocument();
}

void DocumentListItem::OnRightTapped(platform::TappedRoutedEventArgs& arguments) {
    ListBoxItem::OnRightTapped(arguments);
    const auto* commands = Commands();
    if (arguments.Handled() || !commands) return;
    arguments.SetHandled(true);
    auto menu = base::Make<platform::MenuFlyout>();
    auto add = [&](std::u16string text, const DocumentCommands::Command& command, const base::Value& parameter = {}) {
        auto item = base::Make<platform::MenuFlyoutItem>();
        item->SetText(std::move(text));
        // The parameter goes in before the command, so a command that is asked at once whether it
        // can execute already finds it.
        item->SetCommandParameter(parameter);
        item->SetCommand(command);
        menu->Items().Add(item);
    };
    add(u"Close", commands->Close, Content());
    add(u"Close Others", commands->CloseAllButThis, Content());
    add(u"Close Unmodified", commands->CloseUnmodified);
    add(u"Close All", commands->CloseAll);
    menu->Items().Add(base::Make<platform::MenuFlyoutSeparator>());
    add(u"Copy Full Path", commands->CopyFullPath, Content());
    menu->ShowAt(*this, arguments.GetPosition(this));
}

const DocumentCommands* DocumentListItem::Commands() {
    auto* list = dynamic_cast<DocumentList*>(platform::ItemsControl::ItemsControlFromItemContainer(*this));
    return list ? list->Commands() : nullptr;
}

void DocumentListItem::CloseDocument() {
    if (const auto* commands = Commands()) commands->Close->Execute(Content());
}

void DocumentList::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    // Covers the base class's handling, during which keys change the selection, and falls back
    // when the scope ends.
    base::Temporarily byKeys(isSelectingByKeys, true);
    ListBox::OnKeyDown(arguments);
}

}  // namespace veltramond::app
