/*
 * Turns a mode and the typed text into the items that the palette shows. The constructor of
 * PaletteContent first settles the mode and corrects the text, then List passes both to the
 * function for that mode, which filters its source with Words and makes items that carry their
 * action as a closure. Back in the constructor, an empty result is replaced by a hint and the row
 * to select is found. The items describe the moment they were built, so a new text needs a new
 * PaletteContent.
 */
#include "app/ui/command_palette_items.h"

#include "base/number_text.h"
#include "base/unicode.h"
#include "editor/editing/editor_commands.h"

#include <algorithm>
#include <charconv>
#include <variant>

namespace veltramond::app {

using base::Make;
using base::Ref;
using editor::EditorCommands;
using Items = std::vector<Ref<PaletteItem>>;
using Kind = PaletteItem::Kind;

namespace {

/// The words that somebody typed. A text matches when each of them occurs in it, in any letter case.
class Words {
public:
    // Trimming in each round removes the white space before the next word, so the word found has
    // at least one character and the loop comes to an end. "  cut  line" gives "cut" and "line";
    // blank text gives no words.
    explicit Words(std::u16string_view text) {
        while (!(text = base::Trim(text)).empty()) {
            auto end = std::ranges::find_if(text, base::IsWhiteSpace);
            words.emplace_back(text.begin(), end);
            text.remove_prefix(words.back().size());
        }
    }

    // Without words this is true for any text, which is why an empty search lists everything.
    bool Match(std::u16string_view text) const {
        return std::ranges::all_of(words, [&](const auto& word) { return Find(text, word).has_value(); });
    }
    /// Where the words stand that the text has.
    std::vector<base::TextMatch> MatchesIn(std::u16string_view text) const {
        // A word that the text lacks is skipped, not an error: a file is found by its path, but
        // the marks are for its name, where the word may be missing.
        std::vector<base::TextMatch> found;
        for (const auto& word : words) {
            if (auto match = Find(text, word)) found.push_back(*match);
        }
        // Joining looks back at the last range alone, so the ranges have to be in order of their
        // start.
        std::ranges::sort(found, {}, &base::TextMatch::index);
        std::vector<base::TextMatch> joined;
        for (const auto& match : found) {
            // Ranges that overlap or touch become one, because the row draws them one after
            // another. In "Capitalize", the words "cap" and "apit" are found at 0 with length 3
            // and at 1 with length 4; the second reaches to 5, so the joined range is 0 with
            // length 5. The maximum keeps the longer range when the next lies inside it.
            if (joined.empty() || joined.back().index + joined.back().length < match.index) {
                joined.push_back(match);
            } else {
                auto& last = joined.back();
                last.length = std::max(last.length, match.index + match.length - last.index);
            }
        }
        return joined;
    }

private:
    static std::optional<base::TextMatch> Find(std::u16string_view text, std::u16string_view word) {
        return base::FindText(text, word, base::StringComparison::OrdinalIgnoreCase);
    }

    std::vector<std::u16string> words;
};

Ref<PaletteItem> MakeChoice(std::u16string name, const Words& words, std::function<void()> run) {
    auto item = Make<PaletteItem>(Kind::Choice, std::move(name));
    // Reads the name from the item, as the parameter has been moved from.
    item->matches = words.MatchesIn(item->name);
    item->run = std::move(run);
    return item;
}

// --- Files

Items ListRecentFiles(EditorPageViewModel& page, std::u16string_view text) {
    Words words(text);
    Items items;
    auto& application = page.Application();
    for (const auto& file : application.MostRecentlyUsed().Entries()) {
        // The whole path is searched, so a folder name finds its files too, though no letters of
        // the description are marked.
        if (!words.Match(file->Path())) continue;
        // Added with the first match, so that a search without results returns an empty list and
        // gets the hint of PaletteContent instead of a lone heading.
        if (items.empty()) items.push_back(Make<PaletteItem>(Kind::Heading, u"RECENT DOCUMENTS"));
        // The closure holds its own copy of the file entry, but refers to the application, which
        // must still exist when the item is run.
        items.push_back(
            MakeChoice(file->Name(), words, [&application, file] { application.Commands().OpenRecent->Execute(file); }));
        items.back()->description = file->FolderPath();
        items.back()->isDescriptionNear = true;
    }
    return items;
}

// --- Commands

struct CommandRow {
    using Command = ui::DelegateCommand;
    using OfPage = const Ref<Command> EditorPageViewModel::*;
    using OfDocuments = const Ref<Command> DocumentCommands::*;
    using OfEditor = const Ref<editor::EditActionBase>& (*)();

    std::u16string_view name;
    std::u16string_view keys;
    // Says where the command is found: a member of the page, a member of the application's
    // document commands, or a function that returns an edit action. The type of the pointer in a
    // table row picks the case.
    std::variant<OfPage, OfDocuments, OfEditor> command;

    Ref<Command> CommandFor(EditorPageViewModel& page) const {
        // get_if returns a pointer to the stored member pointer, so one star reads that and the
        // other, with the dot, applies it to the object.
        if (auto* ofPage = std::get_if<OfPage>(&command)) return page.**ofPage;
        if (auto* ofDocuments = std::get_if<OfDocuments>(&command)) return page.Application().Commands().**ofDocuments;
        // An edit action is no command by itself; the page wraps it in one, anew for each list.
        return page.CreateEditActionCommandWrapper(std::get<OfEditor>(command)());
    }
};

using Page = EditorPageViewModel;
using Documents = DocumentCommands;

// The rows appear in this order, as nothing sorts them later. The keys are text for display and
// bind nothing here, so a changed shortcut has to be changed in this table as well. The table
// holds pointers to members and functions, not commands, and therefore does not depend on a page;
// CommandFor looks the command up when a list is built.
const CommandRow CommandRows[] = {
    {u"Change Character Encoding...", u"", &Page::OpenCharacterEncodingFlyoutCommand},
    {u"Change File Type...", u"", &Page::OpenFileTypeFlyoutCommand},
    {u"Change Line End...", u"", &Page::OpenLineEndFlyoutCommand},
    {u"Command Palette...", u"Ctrl+Shift+P", &Page::OpenCommandsFlyoutCommand},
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
    {u"Search: Find Next", u"F3", &EditorCommands::FindNext},
    {u"Search: Find Next Selected", u"Ctrl+F3", &EditorCommands::FindNextSelected},
    {u"Search: Find Previous", u"Shift+F3", &EditorCommands::FindPrevious},
    {u"Search: Incremental Search", u"Ctrl+I", &EditorCommands::IncrementalSearch},
    {u"Search: Backward Incremental Search", u"Ctrl+Shift+I", &EditorCommands::ReverseIncrementalSearch},
    {u"Search: Replace", u"Ctrl+H", &Page::ActivateSearchSideBarWithReplaceCommand},
    {u"View: Search Side Bar", u"", &Page::ActivateSearchSideBarWithFindCommand},
    {u"View: Select Next Document", u"Ctrl+Tab", &Documents::SelectNextDocument},
    {u"View: Select Previous Document", u"Ctrl+Shift+Tab", &Documents::SelectPreviousDocument},
    {u"View: Explorer Side Bar", u"Ctrl+Shift+E", &Page::ActivateExplorerSideBarCommand},
    {u"View: Settings Side Bar", u"", &Page::ActivateSettingsSideBarCommand},
    {u"View: Toggle Side Bar", u"Ctrl+B", &Page::ToggleSideBarCommand},
    {u"View: Zoom In", u"Ctrl+=", &EditorCommands::ZoomIn},
    {u"View: Zoom Out", u"Ctrl+-", &EditorCommands::ZoomOut},
    {u"View: Reset Zoom Level to 100%", u"Ctrl+0", &EditorCommands::ResetZoomLevel},
};

Items ListCommands(EditorPageViewModel& page, std::u16string_view text) {
    Words words(text);
    Items items;
    for (const auto& row : CommandRows) {
        // The words may stand anywhere in the name and in any order: "li trans" finds "Edit:
        // Transpose Lines".
        if (!words.Match(row.name)) continue;
        auto command = row.CommandFor(page);
        std::function<void()> run;
        // A command that cannot execute now is still listed, but its run stays empty. This is
        // asked while the list is built and not again when the item is chosen.
        if (command->CanExecute()) run = [command] { command->Execute(); };
        items.push_back(MakeChoice(std::u16string(row.name), words, std::move(run)));
        items.back()->description = row.keys;
    }
    return items;
}

// --- Help

Items ListHelp() {
    struct Row {
        std::u16string_view name;
        PaletteMode mode;
        std::u16string_view description;
    };
    constexpr Row rows[] = {{u"...", PaletteMode::GoToFile, u"Go to File"},
                            {u">", PaletteMode::Command, u"Command Palette"},
                            {u":", PaletteMode::GoToLine, u"Go to Line"}};
    Items items;
    for (const auto& row : rows) {
        auto item = Make<PaletteItem>(Kind::Choice, std::u16string(row.name));
        item->description = row.description;
        item->isDescriptionNear = true;
        // These items have no run. Choosing one puts the prefix into the text box, and the mode
        // follows from that; for "..." the prefix is empty, which leads to the files.
        item->nextText = PaletteContent::Prefix(row.mode);
        items.push_back(std::move(item));
    }
    return items;
}

// --- Lines

/// 0 for a text that is no number, or too large for one.
int ParseLineNumber(std::u16string_view digits) {
    // Narrowing the characters loses nothing for ASCII digits, and Correct has cut off the text at
    // the first other character.
    std::string text(digits.begin(), digits.end());
    int number = 0;
    auto result = std::from_chars(text.data(), text.data() + text.size(), number);
    // Nothing typed is an invalid argument and "99999999999" is out of range for an int; both
    // become 0, which ListLine refuses as it does a typed 0.
    return result.ec == std::errc() ? number : 0;
}

Items ListLine(EditorPageViewModel& page, std::u16string_view text) {
    int number = ParseLineNumber(text);
    int maximum = page.MaximumLineNumber();
    if (number < 1 || number > maximum) {
        return {Make<PaletteItem>(Kind::Hint,
                                  u"Type a line number between 1 and " + base::ToText(maximum) + u" to navigate to")};
    }
    auto name = u"Go to line " + base::ToText(number) + u" (of " + base::ToText(maximum) + u")";
    // Made without words, so nothing in the name is set in bold. The closure refers to the page,
    // which has to live until the item is run.
    return {MakeChoice(name, Words({}), [&page, number] { page.GoTo(number); })};
}

// --- What the document has one of

/// The choice that the document has now is marked.
class Picker {
public:
    explicit Picker(std::u16string_view text) : words(text) {}

    void Add(std::u16string name, bool isCurrent, std::function<void()> run) {
        // Comes before the name is moved into the item. The current choice is filtered like the
        // others and can be missing from the list.
        if (!words.Match(name)) return;
        items.push_back(MakeChoice(std::move(name), words, std::move(run)));
        // PaletteContent finds the current choice by comparing the description with this mark, so
        // the two uses have to stay the same.
        if (isCurrent) items.back()->description = CurrentMark;
    }

    static constexpr std::u16string_view CurrentMark = u"[current]";
    Items items;

private:
    Words words;
};

Items ListFileTypes(EditorPageViewModel& page, std::u16string_view text) {
    Picker picker(text);
    const auto& document = page.ShownDocument();
    for (const auto& type : page.Application().KnownFileTypes().All()) {
        // The closure copies the document, so the change goes to the one that was shown when the
        // list was built.
        picker.Add(type->Name(), type == document->FileType(), [document, type] { document->SetFileType(type); });
    }
    // The items are a member of a local object, which a plain return would copy.
    return std::move(picker.items);
}

Items ListLineEnds(EditorPageViewModel& page, std::u16string_view text) {
    Picker picker(text);
    const auto& document = page.ShownDocument();
    for (const auto& lineEnd : LineEnd::All) {
        // Copied out, so that the closure holds the value and not a reference to the loop's
        // element.
        auto terminator = lineEnd.lineTerminator;
        picker.Add(std::u16string(lineEnd.description), terminator == document->LineEnd(),
                   [document, terminator] { document->SetLineEnd(terminator); });
    }
    return std::move(picker.items);
}

Items ListCharacterEncodings(EditorPageViewModel& page, std::u16string_view text) {
    Picker picker(text);
    const auto& document = page.ShownDocument();
    auto& application = page.Application();
    for (const auto& encoding : CharacterEncoding::All()) {
        // Both parts are in the name, so the search finds an encoding by either of them, and the
        // matches in both are marked.
        auto name = std::u16string(encoding.DisplayName()) + u": " + std::u16string(encoding.Description());
        // The change runs as a task that nobody waits for; the palette does not learn how it ends.
        picker.Add(name, encoding == document->CharacterEncoding(), [&application, document, encoding] {
            application.ChangeCharacterEncodingAsync(document, encoding).Forget();
        });
    }
    return std::move(picker.items);
}

// --- Modes

constexpr char16_t CommandPrefix = u'>';
constexpr char16_t LinePrefix = u':';
constexpr char16_t HelpPrefix = u'?';

// Relies on the order of the enumeration: the modes that choose a property of the document come
// last, beginning with FileType. A mode added after it counts as a picker too.
bool IsPicker(PaletteMode mode) {
    return mode >= PaletteMode::FileType;
}

// The prefix has to be the very first character; with a space before it, the text is a search for
// files.
PaletteMode ModeOf(std::u16string_view text) {
    if (text.starts_with(CommandPrefix)) return PaletteMode::Command;
    if (text.starts_with(LinePrefix)) return PaletteMode::GoToLine;
    return text.starts_with(HelpPrefix) ? PaletteMode::Help : PaletteMode::GoToFile;
}

/// From help one goes on by typing another prefix, and lines have nothing but digits.
std::u16string_view Correct(std::u16string_view text) {
    // Drops the question mark, so "?>" becomes ">" and the mode changes with it.
    if (text.starts_with(u"?>") || text.starts_with(u"?:")) text.remove_prefix(1);
    if (!text.starts_with(LinePrefix)) return text;
    // The search starts behind the colon. ":12a" becomes ":12", and when there are digits alone,
    // nothing is found and substr keeps the whole text.
    return text.substr(0, text.find_first_not_of(u"0123456789", 1));
}

Items List(EditorPageViewModel& page, PaletteMode mode, std::u16string_view text) {
    // The functions for these modes use the shown document or its lines without asking, so the
    // check has to come before the switch.
    bool needsDocument = mode == PaletteMode::GoToLine || IsPicker(mode);
    if (needsDocument && !page.HasDocument()) return {Make<PaletteItem>(Kind::Hint, u"No document is open")};
    switch (mode) {
        case PaletteMode::GoToFile:
            return ListRecentFiles(page, text);
        case PaletteMode::Command:
            // Cutting off one character is possible here because this mode comes from a text that
            // starts with the prefix. The same holds for lines, but the pickers have no prefix and
            // get the text whole.
            return ListCommands(page, text.substr(1));
        case PaletteMode::Help:
            return ListHelp();
        case PaletteMode::GoToLine:
            return ListLine(page, text.substr(1));
        case PaletteMode::FileType:
            return ListFileTypes(page, text);
        case PaletteMode::LineEnd:
            return ListLineEnds(page, text);
        case PaletteMode::CharacterEncoding:
            return ListCharacterEncodings(page, text);
    }
    return {};
}

}  // namespace

// A picker keeps its mode whatever is typed, so ">" or ":" is an ordinary search there. Otherwise
// the start mode is ignored and the corrected text decides. The initializer of the text reads the
// mode, so the mode has to be declared before it in the class.
PaletteContent::PaletteContent(EditorPageViewModel& page, PaletteMode startMode, std::u16string_view typed)
    : mode(IsPicker(startMode) ? startMode : ModeOf(Correct(typed))), text(IsPicker(mode) ? typed : Correct(typed)) {
    items = List(page, mode, text);
    if (items.empty()) {
        auto hint = mode == PaletteMode::Command ? u"No commands match" : u"No results match";
        items.push_back(Make<PaletteItem>(Kind::Hint, hint));
    }
    // Passes over headings and commands that cannot execute. The search comes after the hint is
    // added, since push_back can invalidate iterators.
    auto selected = std::ranges::find_if(items, &PaletteItem::CanBeChosen, &Ref<PaletteItem>::operator*);
    // A picker that has just opened starts on the current value. Once something is typed, the
    // first match is selected instead, as it is when no item has the mark.
    if (IsPicker(mode) && text.empty()) {
        auto isCurrent = [](const auto& item) { return item->description == Picker::CurrentMark; };
        auto current = std::ranges::find_if(items, isCurrent);
        if (current != items.end()) selected = current;
    }
    // With nothing to choose, as with a lone hint, the index keeps its initial value.
    if (selected != items.end()) selectedIndex = static_cast<int>(selected - items.begin());
}

// The counterpart of ModeOf: Open writes this text, and the mode is then read back from it. A
// prefix that ModeOf does not know would open the list of files. The pickers return an empty text
// like the files do, but their mode is kept without it.
std::u16string_view PaletteContent::Prefix(PaletteMode mode) {
    switch (mode) {
        case PaletteMode::Command:
            return u">";
        case PaletteMode::GoToLine:
            return u":";
        case PaletteMode::Help:
            return u"?";
        default:
            return u"";
    }
}

// A placeholder is visible while the box is empty, so the modes with a prefix need none of their
// own.
std::u16string_view PaletteContent::Placeholder(PaletteMode mode) {
    switch (mode) {
        case PaletteMode::FileType:
            return u"Change document file type";
        case PaletteMode::LineEnd:
            return u"Change document line end";
        case PaletteMode::CharacterEncoding:
            return u"Change document character encoding for next save";
        default:
            return u"Type '?' to get help";
    }
}

}  // namespace veltramond::app
