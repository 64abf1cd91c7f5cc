#include "app/ui/flyouts/document_menu.h"

#include "app/core/commands/document_commands.h"

namespace veltramond::app {

base::Ref<platform::MenuFlyout> MakeDocumentMenu(const DocumentCommands& commands, const base::Ref<base::Object>& document) {
    auto menu = base::Make<platform::MenuFlyout>();
    auto add = [&](std::u16string text, const DocumentCommands::Command& command, const base::Value& parameter = {}) {
        auto item = base::Make<platform::MenuFlyoutItem>();
        item->SetText(std::move(text));
        item->SetCommandParameter(parameter);
        item->SetCommand(command);
        menu->Items().Add(item);
    };
    add(u"Close", commands.Close, document);
    add(u"Close Others", commands.CloseAllButThis, document);
    add(u"Close Unmodified", commands.CloseUnmodified);
    add(u"Close All", commands.CloseAll);
    menu->Items().Add(base::Make<platform::MenuFlyoutSeparator>());
    add(u"Copy Full Path", commands.CopyFullPath, document);
    return menu;
}

}  // namespace veltramond::app
