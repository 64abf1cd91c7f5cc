/*
 * Makes the list of commands that can be found by name, each looked up for a given page. A
 * constant table pairs a name and a text for the keys with a pointer that tells where the command
 * lives: on the page, among the document commands, in the navigation service or among the editor's
 * actions. MakeCommandCatalog walks the table and has each row find its command through the page,
 * so the table itself holds neither a page nor a command. A further command from one of these four
 * places needs only a row in the table.
 */
#include "app/ui/controls/command_catalog.h"

#include "app/core/services/navigation_service.h"
#include "app/ui/editor_page_view_model.h"
#include "veltramond/editor/editing/editor_commands.h"

#include <variant>

namespace veltramond::app {

using base::Ref;
using editor::EditorCommands;

namespace {

// Holds a way to reach a command, not the command itself. The three member pointers need an
// object, which CommandFor gets from the page, while the editor's actions come from plain
// functions that need none.
struct CommandRow {
    using Command = ui::DelegateCommand;
    using OfPage = const Ref<Command> EditorPageViewModel::*;
    using OfDocuments = const Ref<Command> DocumentCommands::*;
    using OfNavigation = const Ref<Command> NavigationService::*;
    using OfEditor = const Ref<editor::EditActionBase>& (*)();

    // A view of a literal, which lives as long as the program, so the catalog can pass it on
    // without a copy.
    std::u16string_view name;
    // Empty where the palette has no keys to show. Changing this text binds no key.
    std::u16string_view keys;
    // The type of the pointer in a row picks the alternative, so no row has to say which kind it
    // is. Commands of yet another class need a new alternative here and a new branch in
    // CommandFor.
    std::variant<OfPage, OfDocuments, OfNavigation, OfEditor> command;

    // Tries the alternatives in turn. For "Edit: Undo" the first three do not match, so
    // EditorCommands::Undo is called, and the page wraps the action that it returns.
    Ref<Command> CommandFor(EditorPageViewModel& page) const {
        // get_if gives null or a pointer to the stored member pointer. The second star fetches
        // that member pointer, and ".*" applies it to the page.
        if (auto* ofPage = std::get_if<OfPage>(&command)) return page.**ofPage;
        // For "File: Save Document" this reads the member Save of the application's document
        // commands.
        if (auto* ofDocuments = std::get_if<OfDocuments>(&command)) return page.Application().Commands().**ofDocuments;
        if (auto* ofNavigation = std::get_if<OfNavigation>(&command)) return page.Application().Navigation().**ofNavigation;
        // Only the editor's functions are left here, so std::get finds what it asks for. An entry
        // of the catalog holds a DelegateCommand, and the wrapper makes one of the edit action.
        return page.CreateEditActionCommandWrapper(std::get<OfEditor>(command)());
    }
};

using Page = EditorPageViewModel;
using Documents = DocumentCommands;

// The palette lists the rows in this order, since neither the catalog nor ListCommands sorts them.
// What the user types is compared with the name alone, not with the keys.
const CommandRow CommandRows[] = {
    {u"Change Character Encoding...", u"", &Page::OpenCharacterEncodingFlyoutCommand},
    {u"Change File Type...", u"", &Page::OpenFileTypeFlyoutCommand},
    {u"Change Line End...", u"", &Page::OpenLineEndFlyoutCommand},
    {u"Command Palette...", u"Ctrl+Shift+P", &Page::OpenCommandsFlyoutCommand},
    {u"Documentation...", u"F1", &NavigationService::DocumentViewerPage},
    {u"Edit: Capitalize", u"Ctrl+Shift+G, Z", &EditorCommands::Capitalize},
    {u"Edit: Comment Selection", u"Ctrl+Shift+G, C", &EditorCommands::CommentLines},
    {u"Edit: Contract Selection", u"Ctrl+Shift+-", &EditorCommands::CodeBlockSelectionContract},
    {u"Edit: Copy", u"Ctrl+C", &EditorCommands::CopyToClipboard},
    {u"Edit: Cut", u"Ctrl+X", &EditorCommands::CutToClipboard},
    {u"Edit: Cut Line", u"Ctrl+L", &EditorCommands::CutLineToClipboard},
    {u"Edit: Delete Line", u"Ctrl+Shift+L", &EditorCommands::DeleteLine},
    {u"Edit: Duplicate", u"Ctrl+D", &EditorCommands::Duplicate},
    {u"Edit: Expand Selection", u"Ctrl+Shift+=", &EditorCommands::CodeBlockSelectionExpand},
    {u"Edit: Format Document", u"Ctrl+Shift+G, D", &EditorCommands::FormatDocument},
    {u"Edit: Format Selection", u"Ctrl+Shift+G, F", &EditorCommands::FormatSelection},
    {u"Edit: Indent Lines", u"Tab", &EditorCommands::Indent},
    {u"Edit: Insert Line Above", u"Ctrl+Enter", &EditorCommands::OpenLineAbove},
    {u"Edit: Insert Line Below", u"Ctrl+Shift+Enter", &EditorCommands::OpenLineBelow},
    {u"Edit: Make Lowercase", u"Ctrl+U", &EditorCommands::MakeLowercase},
    {u"Edit: Make Uppercase", u"Ctrl+Shift+U", &EditorCommands::MakeUppercase},
    {u"Edit: Move Selected Lines Down", u"Alt+Down", &EditorCommands::MoveSelectedLinesDown},
    {u"Edit: Move Selected Lines Up", u"Alt+Up", &EditorCommands::MoveSelectedLinesUp},
    {u"Edit: Outdent Lines", u"Shift+Tab", &EditorCommands::Outdent},
    {u"Edit: Paste", u"Ctrl+V", &EditorCommands::PasteFromClipboard},
    {u"Edit: Redo", u"Ctrl+Y", &EditorCommands::Redo},
    {u"Edit: Select All", u"Ctrl+A", &EditorCommands::SelectAll},
    {u"Edit: Tabify Selected Lines", u"Ctrl+Shift+G, T", &EditorCommands::TabifySelectedLines},
    {u"Edit: Toggle Character Casing", u"Ctrl+Shift+G, G", &EditorCommands::ToggleCharacterCasing},
    {u"Edit: Transpose Characters", u"Ctrl+T", &EditorCommands::TransposeCharacters},
    {u"Edit: Transpose Lines", u"Shift+Alt+T", &EditorCommands::TransposeLines},
    {u"Edit: Transpose Words", u"Ctrl+Shift+T", &EditorCommands::TransposeWords},
    {u"Edit: Trim All Trailing Whitespace", u"Ctrl+Shift+G, W", &EditorCommands::TrimAllTrailingWhitespace},
    {u"Edit: Uncomment Selection", u"Ctrl+Shift+G, Y", &EditorCommands::UncommentLines},
    {u"Edit: Undo", u"Ctrl+Z", &EditorCommands::Undo},
    {u"Edit: Untabify Selected Lines", u"Ctrl+Shift+G, B", &EditorCommands::UntabifySelectedLines},
    {u"File: Close All Documents", u"", &Documents::CloseAll},
    {u"File: Close Document", u"Ctrl+W", &Documents::Close},
    {u"File: Close Other Documents", u"", &Documents::CloseAllButThis},
    {u"File: Close Unmodified", u"", &Documents::CloseUnmodified},
    {u"File: Copy Full Path", u"", &Documents::CopyFullPath},
    {u"File: New Document...", u"Ctrl+N", &Page::OpenNewDocumentFlyoutCommand},
    {u"File: Open Document...", u"Ctrl+O", &Documents::BrowseToOpen},
    {u"File: Save Document", u"Ctrl+S", &Documents::Save},
    {u"File: Save Document As...", u"Ctrl+Shift+S", &Documents::SaveAs},
    {u"File: Save All Documents", u"Ctrl+Alt+S", &Documents::SaveAll},
    {u"Go to Line...", u"Ctrl+G", &Page::OpenGoToLineFlyoutCommand},
    {u"Go to File...", u"Ctrl+P", &Page::OpenGoToFileFlyoutCommand},
    {u"Print...", u"Ctrl+Alt+P", &Page::PrintCommand},
    {u"Search: Find", u"Ctrl+F", &Page::ActivateSearchSideBarWithFindCommand},
    {u"Search: Find Next", u"F3", &Page::FindNextCommand},
    {u"Search: Find Next Selected", u"Ctrl+F3", &Page::FindNextSelectedCommand},
    {u"Search: Find Previous", u"Shift+F3", &Page::FindPreviousCommand},
    {u"Search: Incremental Search", u"Ctrl+I", &EditorCommands::IncrementalSearch},
    {u"Search: Backward Incremental Search", u"Ctrl+Shift+I", &EditorCommands::ReverseIncrementalSearch},
    {u"Search: Replace", u"Ctrl+H", &Page::ActivateSearchSideBarWithReplaceCommand},
    {u"Search: Replace All in Open Documents", u"", &Page::ReplaceInAllDocumentsCommand},
    {u"Share...", u"", &Page::ShareCommand},
    {u"View: Explorer Side Bar", u"Ctrl+Shift+E", &Page::ActivateExplorerSideBarCommand},
    {u"View: Fold or Unfold All", u"", &EditorCommands::ToggleAllOutliningExpansion},
    {u"View: Fold or Unfold Block", u"", &EditorCommands::ToggleOutliningExpansion},
    {u"View: Help Side Bar", u"", &Page::ActivateHelpSideBarCommand},
    {u"View: Search Side Bar", u"", &Page::ActivateSearchSideBar},
    {u"View: Select Next Document", u"Ctrl+Tab", &Documents::SelectNextDocument},
    {u"View: Select Previous Document", u"Ctrl+Shift+Tab", &Documents::SelectPreviousDocument},
    {u"View: Settings Side Bar", u"", &Page::ActivateSettingsSideBarCommand},
    {u"View: Toggle Side Bar", u"Ctrl+B", &Page::ToggleSideBarCommand},
    {u"View: Zoom In", u"Ctrl+=", &EditorCommands::ZoomIn},
    {u"View: Zoom Out", u"Ctrl+-", &EditorCommands::ZoomOut},
    {u"View: Reset Zoom Level to 100%", u"Ctrl+0", &EditorCommands::ResetZoomLevel},
};

}  // namespace

std::vector<CatalogEntry> MakeCommandCatalog(EditorPageViewModel& page) {
    std::vector<CatalogEntry> catalog;
    // The commands are looked up anew in each call and belong to the page that was passed, so a
    // catalog must not be reused for another page.
    for (const auto& row : CommandRows) catalog.push_back({row.name, row.keys, row.CommandFor(page)});
    return catalog;
}

}  // namespace veltramond::app
