#include "app/register_types.h"

#include "app/ui/command_palette.h"
#include "app/ui/document_list.h"
#include "app/ui/editor_page.h"
#include "base/description.h"
#include "editor/register_types.h"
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
        .Property(u"OpenDocumentsTitle", &Page::OpenDocumentsTitle);
    using Get = const Page&;
    DescribeCommand(u"NewCommand", [](Get page) -> const Page::Command& { return page.Application().Commands().New; });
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

bool RegisterAll() {
    editor::RegisterTypes();
    base::DescribeAll<EditorOptions, GeneralOptions, UsageData, DocumentList, DocumentListItem>(Library);
    base::DescribeAll<CommandPalette, PaletteList, PaletteRow>(Library);
    base::Describe<Document>(Library)
        .Property(u"Name", &Document::Name)
        .Property(u"Path", &Document::Path)
        .Property(u"IsModified", &Document::IsModified);
    DescribeEditorPage();
    platform::Theme::AddLibrary("app");
    return true;
}

}  // namespace

void RegisterTypes() {
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

}  // namespace veltramond::app
