#include "app/register_types.h"

#include "app/ui/command_palette.h"
#include "app/ui/custom_title_bar.h"
#include "app/ui/document_list.h"
#include "app/ui/editor_page.h"
#include "app/ui/file_type_picker.h"
#include "app/ui/side_bar_explorer_view.h"
#include "app/ui/side_bar_settings_file_types_pane_view.h"
#include "app/ui/side_bar_settings_view.h"
#include "base/description.h"
#include "editboxes/register_types.h"
#include "editor/register_types.h"
#include "grids/properties/property_attributes.h"
#include "grids/register_types.h"
#include "platform/drawing/brush.h"
#include "platform/markup/theme.h"

namespace veltramond::app {
namespace {

constexpr std::u16string_view Library = u"app";

/// Commands are members that never change.
void DescribeCommand(std::u16string name, const EditorPageViewModel::Command& (*get)(const EditorPageViewModel&)) {
    base::RegisterProperty(
        base::TypeOf<EditorPageViewModel>(),
        {.name = std::move(name), .type = &base::TypeOf<ui::DelegateCommand>(), .get = [get](const base::Object& object) {
             return base::Value(get(dynamic_cast<const EditorPageViewModel&>(object)));
         }});
}

void DescribeEditorPage() {
    using Page = EditorPageViewModel;
    base::Describe<EditorPage>{Library};
    base::Describe<Page>(Library)
        .Property(u"StatusText", &Page::StatusText)
        .Property(u"CaretText", &Page::CaretText)
        .Property(u"CharacterEncodingText", &Page::CharacterEncodingText)
        .Property(u"LineEndText", &Page::LineEndText)
        .Property(u"FileTypeText", &Page::FileTypeText)
        .Property(u"DocumentName", &Page::DocumentName)
        .Property(u"IsModified", &Page::IsModified)
        .Property(u"FolderName", &Page::FolderName)
        .Property(u"OpenDocumentsTitle", &Page::OpenDocumentsTitle);
    using Get = const Page&;
    DescribeCommand(u"SaveCommand", [](Get page) -> const Page::Command& { return page.Application().Commands().Save; });
    DescribeCommand(u"UndoCommand", [](Get page) -> const Page::Command& { return page.UndoCommand; });
    DescribeCommand(u"RedoCommand", [](Get page) -> const Page::Command& { return page.RedoCommand; });
    DescribeCommand(u"OpenNewDocumentFlyoutCommand",
                    [](Get page) -> const Page::Command& { return page.OpenNewDocumentFlyoutCommand; });
    DescribeCommand(u"OpenCommand",
                    [](Get page) -> const Page::Command& { return page.Application().Commands().BrowseToOpen; });
    DescribeCommand(u"OpenGoToLineFlyoutCommand",
                    [](Get page) -> const Page::Command& { return page.OpenGoToLineFlyoutCommand; });
    DescribeCommand(u"OpenCharacterEncodingFlyoutCommand",
                    [](Get page) -> const Page::Command& { return page.OpenCharacterEncodingFlyoutCommand; });
    DescribeCommand(u"OpenLineEndFlyoutCommand",
                    [](Get page) -> const Page::Command& { return page.OpenLineEndFlyoutCommand; });
    DescribeCommand(u"OpenFileTypeFlyoutCommand",
                    [](Get page) -> const Page::Command& { return page.OpenFileTypeFlyoutCommand; });
}

void DescribeFileType() {
    base::Describe<FileType>(Library)
        .Property(u"Name", &FileType::Name)
        .Property(u"Abbreviation", &FileType::Abbreviation)
        .Property(u"IsEnabled", &FileType::IsEnabled, &FileType::SetIsEnabled)
        .Property(u"CustomFileExtensions", &FileType::CustomFileExtensions)
        .Attribute(grids::DisplayAttribute{.name = u"Own extensions"})
        .Attribute(grids::EditableAttribute{});
    base::RegisterProperty(
        base::TypeOf<FileType>(),
        {.name = u"PrimaryBrush", .type = &base::TypeOf<platform::Brush>(), .get = [](const base::Object& object) {
             auto color = dynamic_cast<const FileType&>(object).PrimaryColor();
             return base::Value(base::Make<platform::SolidColorBrush>(color));
         }});
}

bool RegisterAll() {
    editor::RegisterTypes();
    editboxes::RegisterTypes();
    grids::RegisterTypes();
    base::DescribeAll<EditorOptions, GeneralOptions, UsageData, DocumentList, DocumentListItem>(Library);
    base::DescribeAll<CustomTitleBar, SideBar, SideBarTab, SideBarExplorerView, SideBarSettingsView,
                      SideBarSettingsFileTypesPaneView, FileTypePicker>(Library);
    base::DescribeAll<CommandPalette, PaletteList, PaletteRow>(Library);
    base::Describe<Document>(Library)
        .Property(u"Name", &Document::Name)
        .Property(u"Path", &Document::Path)
        .Property(u"IsModified", &Document::IsModified);
    DescribeFileType();
    DescribeEditorPage();
    platform::Theme::AddLibrary("app");
    return true;
}

}  // namespace

void RegisterTypes() {
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

}  // namespace veltramond::app
