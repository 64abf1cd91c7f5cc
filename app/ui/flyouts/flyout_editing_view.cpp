#include "app/ui/flyouts/flyout_editing_view.h"

#include "app/ui/editor_page_view_model.h"
#include "app/ui/flyouts/menu_flyout_items.h"
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/platform/markup/data_template.h"

namespace veltramond::app {

using editor::EditorCommands;

namespace {

struct Row {
    std::u16string_view text;
    std::u16string_view keys;
    const base::Ref<editor::EditActionBase>& (*action)();
    /// Only pictures stand beside each other.
    std::u16string_view picture = {};
};

// Rows without a text part the groups.
const Row Rows[] = {
    {u"Cut", u"", &EditorCommands::CutToClipboard,
     u"M6 12a1.75 1.75 0 1 1-3.5 0A1.75 1.75 0 0 1 6 12zM13.5 12a1.75 1.75 0 1 1-3.5 0 1.75 1.75 0 0 1 3.5 0zM5.2 10.5 11 "
     u"2.5M10.8 10.5 5 2.5"},
    {u"Copy", u"", &EditorCommands::CopyToClipboard,
     u"M6.5 5.5h6a1 1 0 0 1 1 1v6a1 1 0 0 1-1 1h-6a1 1 0 0 1-1-1v-6a1 1 0 0 1 1-1zM3.5 10.5a1 1 0 0 1-1-1v-6a1 1 0 0 1 "
     u"1-1h6a1 1 0 0 1 1 1"},
    {u"Paste", u"", &EditorCommands::PasteFromClipboard,
     u"M5.5 3.5h-1a1 1 0 0 0-1 1v8a1 1 0 0 0 1 1h7a1 1 0 0 0 1-1v-8a1 1 0 0 0-1-1h-1M5.5 2.5h5v2h-5z"},
    {},
    {u"Comment selection", u"C", &EditorCommands::CommentLines},
    {u"Uncomment selection", u"Y", &EditorCommands::UncommentLines},
    {},
    {u"Format document", u"D", &EditorCommands::FormatDocument},
    {u"Format selection", u"F", &EditorCommands::FormatSelection},
    {},
    {u"Capitalize", u"Z", &EditorCommands::Capitalize},
    {u"Toggle character casing", u"G", &EditorCommands::ToggleCharacterCasing},
    {},
    {u"Tabify selection", u"T", &EditorCommands::TabifySelectedLines},
    {u"Untabify selection", u"B", &EditorCommands::UntabifySelectedLines},
    {u"Trim white space", u"W", &EditorCommands::TrimAllTrailingWhitespace},
};

base::Ref<platform::MenuFlyoutItemBase> MakeItem(const Row& row, EditorPageViewModel& page) {
    if (row.text.empty()) return base::Make<platform::MenuFlyoutSeparator>();
    auto fill = [&](auto item) {
        item->SetText(std::u16string(row.text));
        item->SetAccessKey(std::u16string(row.keys));
        item->SetCommand(page.CreateEditActionCommandWrapper(row.action()));
        return item;
    };
    if (!row.picture.empty()) {
        auto item = fill(base::Make<GalleryFlyoutItem>());
        item->SetImageSource(std::u16string(row.picture));
        return item;
    }
    auto item = fill(base::Make<KeyBindingMenuFlyoutItem>());
    item->SetKeyboardShortcut(std::u16string(row.keys));
    return item;
}

}  // namespace

void FlyoutEditingView::OnConstructed() {
    MenuFlyout::OnConstructed();
    SetPlacement(platform::PlacementMode::Left);
    for (const auto& row : Rows) Items().Add(MakeItem(row, page));
}

base::Ref<platform::FrameworkElement> FlyoutEditingView::CreatePresenter() {
    auto presenter = MenuFlyout::CreatePresenter();
    auto makePanel = []() -> base::Ref<platform::Panel> { return base::Make<GalleryFlyoutPresenterPanel>(); };
    base::As<platform::ItemsControl>(presenter)->SetItemsPanel(base::Make<platform::ItemsPanelTemplate>(makePanel));
    return presenter;
}

}  // namespace veltramond::app
