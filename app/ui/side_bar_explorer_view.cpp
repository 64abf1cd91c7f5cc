/*
 * Fills a list with the page's open documents and keeps its selection in step with the document
 * the page shows. Choosing a row runs the select command, while the page's change notices set the
 * selection back from the page. A second path builds a menu of recent documents each time its
 * button is clicked. The handlers last as long as their entries in the subscriptions vector, which
 * is emptied whenever a template is applied.
 */
#include "app/ui/side_bar_explorer_view.h"

#include "app/ui/document_list.h"
#include "app/ui/editor_page_view_model.h"
#include "platform/controls/button.h"
#include "platform/controls/menu_flyout.h"
#include "platform/input/key_events.h"

namespace veltramond::app {

using base::Make;

void SideBarExplorerView::OnApplyTemplate() {
    Control::OnApplyTemplate();
    subscriptions.clear();
    documents = GetTemplateChild<DocumentList>(u"PART_Documents");
    if (!page || !documents) return;
    auto& commands = page->Application().Commands();
    documents->SetItemsSource(page->OpenDocuments());
    documents->SetCommands(&commands);
    // Runs before the handler below is subscribed, so this first selection does not execute the
    // select command.
    UpdateSelectedDocument();
    subscriptions.push_back(documents->SelectionChanged().Subscribe([this, &commands](auto&, auto&) {
        auto chosen = documents->SelectedItem();
        if (chosen.IsNull()) return;
        // The page must know that the choice came from the keyboard before the command runs, hence
        // this order.
        if (documents->IsSelectingByKeys()) page->KeepKeysFrom(base::As<Document>(chosen.Object()));
        commands.SelectDocument->Execute(chosen);
    }));
    subscriptions.push_back(documents->KeyDown().Subscribe([this](auto&, platform::KeyRoutedEventArgs& arguments) {
        if (arguments.Handled() || arguments.Key() != platform::VirtualKey::Enter) return;
        arguments.SetHandled(true);
        page->FocusEditor();
    }));
    subscriptions.push_back(page->PropertyChanged().Subscribe([this](auto&, const auto& arguments) {
        if (arguments.propertyName.empty()) UpdateSelectedDocument();
    }));
    if (auto button = GetTemplateChild<platform::Button>(u"PART_RecentButton")) {
        subscriptions.push_back(button->Click().Subscribe([this](auto& sender, auto) {
            auto menu = MakeRecentDocumentsMenu();
            menu->SetPlacement(platform::PlacementMode::Bottom);
            menu->ShowAt(sender);
        }));
    }
}

void SideBarExplorerView::UpdateSelectedDocument() {
    documents->SetSelectedItem(page->ShownDocument());
}

base::Ref<platform::UIElement> SideBarExplorerView::ShownRow() const {
    return documents ? documents->ContainerFromIndex(documents->SelectedIndex()) : nullptr;
}

base::Ref<platform::MenuFlyout> SideBarExplorerView::MakeRecentDocumentsMenu() const {
    auto menu = Make<platform::MenuFlyout>();
    // Returns the new item so that the caller can still give it a parameter or disable it.
    auto add = [&](std::u16string text, const DocumentCommands::Command& command) {
        auto item = Make<platform::MenuFlyoutItem>();
        item->SetText(std::move(text));
        item->SetCommand(command);
        menu->Items().Add(item);
        return item;
    };
    auto& application = page->Application();
    for (const auto& file : application.MostRecentlyUsed().Entries()) {
        // The path tells files of the same name apart.
        auto item = add(file->Name() + u"  \u2013  " + file->FolderPath(), application.Commands().OpenRecent);
        item->SetCommandParameter(file);
    }
    // A count of zero here means that the loop found no entries, so a disabled line takes their
    // place. With two recent files the menu has four items: both files, a separator and the
    // command that clears the list.
    if (menu->Items().Count() == 0) {
        add(u"No recent documents", nullptr)->SetIsEnabled(false);
    } else {
        menu->Items().Add(Make<platform::MenuFlyoutSeparator>());
        add(u"Clear Recent Documents List", application.Commands().ClearRecentList);
    }
    return menu;
}

}  // namespace veltramond::app
