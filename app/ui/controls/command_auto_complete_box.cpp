/*
 * Turns what is typed in one box into a mode and a list of items for it. OnTextChanged picks the
 * mode from the first characters, and InitializeItems builds the list from the page in the data
 * context. Commands, file types, line ends and encodings run in OnSuggestionChosen, files and
 * lines in OnSubmitted, and the rows of the help only lead to another mode. In both places Closed
 * is raised before the command runs. The modes for file type, line end and encoding are entered
 * through SetMode, and typing does not leave them.
 */
#include "app/ui/controls/command_auto_complete_box.h"

#include "app/ui/controls/command_catalog.h"
#include "app/ui/editor_page_view_model.h"
#include "veltramond/base/culture.h"
#include "veltramond/base/files.h"
#include "veltramond/base/number_text.h"
#include "veltramond/platform/automation/announcement.h"
#include "veltramond/platform/automation/automation_peer.h"
#include "veltramond/platform/automation/selection_announcement.h"
#include "veltramond/platform/controls/selector.h"

#include <utility>

namespace veltramond::app {

using base::As;
using base::Make;
using editboxes::AutoCompleteBoxChangeReason;
using editboxes::AutoCompleteBoxEventArgs;
using ui::DelegateCommand;

namespace {

// Each prefix is a single character, and FilterText relies on that when it cuts off just the first
// one.
constexpr char16_t CommandPrefix = u'>';
constexpr char16_t GoToLinePrefix = u':';
constexpr char16_t HelpPrefix = u'?';

// Going to a line has no items only when there is no document, because ListLine answers a wrong
// number with a hint.
std::u16string_view NothingFound(AutoCompleteMode mode) {
    if (mode == AutoCompleteMode::Command) return u"No commands match";
    return mode == AutoCompleteMode::GoToLine ? u"No document is open" : u"No results match";
}

/// A line, and the character in it: behind the prefix, digits and at most one colon.
size_t FindEndOfPlace(std::u16string_view text) {
    constexpr std::u16string_view Digits = u"0123456789";
    // The search starts behind the prefix. It gives npos when nothing but digits follows, and then
    // substr keeps the whole text.
    size_t end = text.find_first_not_of(Digits, 1);
    // With ":12:5x" the first stop is the colon at 3 and the second the x at 5, which leaves
    // ":12:5". With "::5" the stop is at 1, where no line precedes the colon, so only the prefix
    // is left.
    bool hasCharacter = end != text.npos && end > 1 && text[end] == u':';
    return hasCharacter ? text.find_first_not_of(Digits, end + 1) : end;
}

std::u16string_view Placeholder(AutoCompleteMode mode) {
    switch (mode) {
        case AutoCompleteMode::FileType:
            return u"Change document file type";
        case AutoCompleteMode::LineEnd:
            return u"Change document line end";
        case AutoCompleteMode::CharacterEncoding:
            return u"Change document character encoding for next save";
        default:
            return u"Type '?' to get help";
    }
}

}  // namespace

void CommandAutoCompleteBox::OnConstructed() {
    AutoCompleteBox::OnConstructed();
    SetDataFilter(Make<WordsFilter>());
    SetCanSelectAllOnUpdate(false);
    SetNoItemsContent(NothingFound(mode));
    // The page may come after construction, and InitializeItems does nothing without one. Once
    // there are items, another data context does not rebuild them here.
    dataContextChanged = DataContextChanged().Subscribe([this](auto&, auto&) {
        if (ItemsSource().IsNull()) InitializeItems();
    });
}

void CommandAutoCompleteBox::OnApplyTemplate() {
    AutoCompleteBox::OnApplyTemplate();
    statistics = GetTemplateChild<platform::UIElement>(u"PART_Statistics");
    // Ends the subscription to the list of a former template, even when the new template has no
    // such part.
    selectionChanged = {};
    if (auto list = GetTemplateChild<platform::Selector>(u"PART_Selector")) {
        selectionChanged = list->SelectionChanged().Subscribe([](auto& sender, auto&) {
            auto& changed = static_cast<platform::Selector&>(sender);
            if (!platform::AutomationPeer::ListenerExists() || changed.SelectedIndex() < 0) return;
            changed.UpdateLayout();  // the selected row may be new
            platform::AnnounceSelectedItem(changed);
        });
    }
    UpdateStatisticsVisibility();
}

base::Ref<EditorPageViewModel> CommandAutoCompleteBox::ViewModel() const {
    return As<EditorPageViewModel>(DataContext().Object());
}

void CommandAutoCompleteBox::UpdateStatisticsVisibility() {
    if (!statistics) return;
    auto page = ViewModel();
    bool isShown = mode == AutoCompleteMode::GoToLine && page && page->HasDocument();
    // The exchange is reached only when the part is to be shown, so the page is asked for its
    // statistics at the first showing and not again for this box.
    if (isShown && !std::exchange(haveUpdatedStatistics, true)) page->UpdateStatistics();
    statistics->SetVisibility(isShown ? platform::Visibility::Visible : platform::Visibility::Collapsed);
}

// --- Modes

std::u16string CommandAutoCompleteBox::FilterText() const {
    auto text = Text();
    // The user can delete the prefix, and substr(1) on an empty text would throw.
    return ModeHasPrefix() && !text.empty() ? text.substr(1) : text;
}

void CommandAutoCompleteBox::SetMode(AutoCompleteMode value) {
    if (mode == value) return;
    if (value == AutoCompleteMode::Command || value == AutoCompleteMode::GoToLine) {
        // The mode is set before the text, so that if the new text comes back through
        // OnTextChanged, SetMode finds the mode in place and returns at once.
        mode = value;
        ChangeValue(TextProperty(), std::u16string(1, value == AutoCompleteMode::Command ? CommandPrefix : GoToLinePrefix));
    }
    EnterMode(value);
}

void CommandAutoCompleteBox::EnterMode(AutoCompleteMode value) {
    mode = value;
    SetNoItemsContent(NothingFound(mode));
    InitializeItems();
    UpdateStatisticsVisibility();
}

void CommandAutoCompleteBox::OnTextChanged(AutoCompleteBoxEventArgs& arguments) {
    using enum AutoCompleteMode;
    const std::u16string text = *arguments.text;
    // In the modes for file type, line end and encoding, a prefix character is ordinary text to
    // filter by.
    if (ModeIsSwitchable()) {
        // From the help one goes on by typing another prefix.
        if (text.starts_with(u"?>")) return SetMode(Command);
        if (text.starts_with(u"?:")) return SetMode(GoToLine);
        auto former = mode;
        if (text.starts_with(CommandPrefix)) {
            SetMode(Command);
        } else if (text.starts_with(GoToLinePrefix)) {
            SetMode(GoToLine);
        } else if (auto next = text.starts_with(HelpPrefix) ? Help : GoToFile; mode != next) {
            // The typed text stays as it is here: GoToFile needs no prefix, and the one of the
            // help is already there.
            EnterMode(next);
        }
        // EnterMode has already built the list for the new mode.
        if (mode != former) return;
        if (mode == GoToLine) arguments.text = text.substr(0, FindEndOfPlace(text));
    }
    // Building the list clears the selection, so a change of text that was not typed leaves the
    // list alone.
    if (arguments.reason == AutoCompleteBoxChangeReason::UserInput) InitializeItems();
}

// --- Choosing

static void ExecuteSuggestionCommand(const base::Value& item) {
    auto suggestion = As<IAutoCompleteSuggestion>(item.Object());
    // Items that are no suggestions, and suggestions without a command, are passed over.
    if (auto command = suggestion ? suggestion->Command() : nullptr) command->Execute(suggestion->CommandParameter());
}

void CommandAutoCompleteBox::OnSuggestionChosen(AutoCompleteBoxEventArgs& arguments) {
    if (mode == AutoCompleteMode::GoToFile) return;
    if (mode == AutoCompleteMode::Help) {
        // The dots stand for no prefix, and an empty text belongs to GoToFile. The other two rows
        // are named after their prefix, which stays as the text.
        if (arguments.text == u"...") arguments.text = u"";
        return;
    }
    arguments.text = std::nullopt;
    // OnSubmitted goes to the line, because it can do so from the typed number even without a
    // chosen row.
    if (mode == AutoCompleteMode::GoToLine) return;
    auto item = arguments.item;
    // First, so that the command may send the keys elsewhere.
    Close();
    ExecuteSuggestionCommand(item);
}

void CommandAutoCompleteBox::OnSubmitted(AutoCompleteBoxEventArgs& arguments) {
    arguments.canRetainFocus = false;
    // The commands of the other modes have run in OnSuggestionChosen and must not run twice. The
    // help has none to run.
    if (mode != AutoCompleteMode::GoToFile && mode != AutoCompleteMode::GoToLine) return;
    auto item = arguments.item;
    auto page = ViewModel();
    int line = mode == AutoCompleteMode::GoToLine && page ? ParseGoToLineNumber(*page) : -1;
    // A valid number takes precedence over the chosen item. For ":12:5" the check reads 12, but
    // the command gets "12:5", with the character.
    if (line > 0) item = Make<CommandViewModel>(CommandViewModel::Settings{{}, page->GoToCommand, FilterText()});
    // What was chosen in the help has led here, and does nothing more.
    auto suggestion = As<IAutoCompleteSuggestion>(item.Object());
    if (!suggestion || !suggestion->Command()) return;
    Close();
    ExecuteSuggestionCommand(item);
}

// --- What is offered

void CommandAutoCompleteBox::InitializeItems() {
    auto page = ViewModel();
    if (!page) return;
    SetPlaceholderText(std::u16string(Placeholder(mode)));
    // This has to come before the list is built, because AddChoice selects the current value while
    // building, and clearing later would undo that.
    ChangeValue(SelectedItemProperty(), {});
    auto list = [&]() -> Items {
        switch (mode) {
            case AutoCompleteMode::GoToFile:
                return ListFiles(*page);
            case AutoCompleteMode::Command:
                return ListCommands(*page);
            case AutoCompleteMode::Help:
                return ListHelp();
            case AutoCompleteMode::GoToLine:
                return ListLine(*page);
            case AutoCompleteMode::FileType:
                return ListFileTypes(*page);
            case AutoCompleteMode::LineEnd:
                return ListLineEnds(*page);
            case AutoCompleteMode::CharacterEncoding:
                return ListCharacterEncodings(*page);
        }
        return {};
    };
    auto items = list();
    // An empty list is announced only when there is something typed to filter by.
    if (items.empty() && !FilterText().empty()) platform::Announce(*this, std::u16string(NothingFound(mode)));
    SetItemsSource(Make<base::ObservableCollection<base::Value>>(std::move(items)));
}

bool CommandAutoCompleteBox::Accepts(std::u16string_view itemText, std::u16string_view text) const {
    using enum ui::DataFilterResult;
    auto filter = DataFilter();
    // Without a filter every item is accepted.
    auto result = filter ? filter->Filter(itemText, text) : Included;
    return result == Included || result == IncludedWithDescendants;
}

CommandAutoCompleteBox::Items CommandAutoCompleteBox::ListFiles(EditorPageViewModel& page) const {
    Items items;
    auto& application = page.Application();
    auto add = [&](bool hasWordsInName) {
        for (const auto& file : application.MostRecentlyUsed().Entries()) {
            // The path has to match in both passes. The first takes the files whose name matches
            // too, the second the others, so that matches in the name come first and no entry is
            // listed twice.
            if (!Accepts(base::FromPath(file->Path()), Text()) || Accepts(file->Name(), Text()) != hasWordsInName) continue;
            // The heading waits for the first match, so that a search without matches leaves the
            // list empty and is announced as such.
            if (items.empty()) items.emplace_back(Make<CategoryViewModel>(u"RECENT DOCUMENTS"));
            items.emplace_back(Make<FileReferenceViewModel>(file, application.Commands().OpenRecent));
        }
    };
    add(true);
    add(false);  // what is typed may also be a part of the folder
    return items;
}

CommandAutoCompleteBox::Items CommandAutoCompleteBox::ListCommands(EditorPageViewModel& page) const {
    Items items;
    for (const auto& entry : MakeCommandCatalog(page)) {
        if (!Accepts(entry.name, FilterText())) continue;
        items.emplace_back(Make<CommandViewModel>(CommandViewModel::Settings{
            .name = std::u16string(entry.name), .command = entry.command, .description = std::u16string(entry.keys)}));
    }
    return items;
}

CommandAutoCompleteBox::Items CommandAutoCompleteBox::ListHelp() const {
    Items items;
    constexpr std::pair<const char16_t*, const char16_t*> rows[] = {
        {u"...", u"Go to File"}, {u">", u"Command Palette"}, {u":", u"Go to Line"}};
    for (const auto& [name, description] : rows) {
        items.emplace_back(Make<CommandViewModel>(CommandViewModel::Settings{
            .name = name, .description = description, .descriptionAlignment = platform::TextAlignment::Left}));
    }
    return items;
}

int CommandAutoCompleteBox::ParseGoToLineNumber(const EditorPageViewModel& page) const {
    auto text = FilterText();
    // For "12:5" only "12" is read. Without a colon find gives npos, and the whole text is read.
    auto line =
        base::ParseInteger<int>(text.substr(0, text.find(u':')), base::NumberStyles::Integer, base::Culture::Current());
    // In a document whose last line is 200, both 0 and 201 give -1, just like a text that is no
    // number.
    return line && *line >= 1 && *line <= page.MaximumLineNumber() ? *line : -1;
}

CommandAutoCompleteBox::Items CommandAutoCompleteBox::ListLine(EditorPageViewModel& page) const {
    if (!page.HasDocument()) return {};
    auto maximum = base::ToText(page.MaximumLineNumber());
    int line = ParseGoToLineNumber(page);
    if (line < 0) return {Make<CategoryViewModel>(u"Type a line number between 1 and " + maximum + u" to navigate to")};
    return {Make<CommandViewModel>(
        CommandViewModel::Settings{.name = u"Go to line " + base::ToText(line) + u" (of " + maximum + u")",
                                   .command = page.GoToCommand,
                                   .commandParameter = FilterText()})};
}

void CommandAutoCompleteBox::AddChoice(Items& items, CommandViewModel::Settings settings, bool isCurrent) {
    // The modes that use this have no prefix, so the whole text is the filter. When the current
    // value does not match it, nothing is selected.
    if (!Accepts(settings.name, Text())) return;
    if (isCurrent) settings.description = u"[current]";
    items.emplace_back(Make<CommandViewModel>(std::move(settings)));
    if (isCurrent) SetSelectedItem(items.back());
}

CommandAutoCompleteBox::Items CommandAutoCompleteBox::ListFileTypes(EditorPageViewModel& page) {
    Items items;
    auto document = page.ShownDocument();
    if (!document) return items;
    // The rows share one command, which gets the type as its parameter. It keeps the document that
    // is shown now, even if the page shows another one later.
    auto set = Make<DelegateCommand>(
        [document](const base::Value& type) { document->SetFileType(type.As<base::Ref<FileType>>()); });
    for (const auto& type : page.Application().KnownFileTypes().All()) {
        AddChoice(items, {type->Name(), set, type}, type == document->FileType());
    }
    return items;
}

CommandAutoCompleteBox::Items CommandAutoCompleteBox::ListLineEnds(EditorPageViewModel& page) {
    Items items;
    auto document = page.ShownDocument();
    if (!document) return items;
    auto set = Make<DelegateCommand>(
        [document](const base::Value& lineEnd) { document->SetLineEnd(lineEnd.As<text::LineTerminator>()); });
    for (const auto& lineEnd : LineEnd::All) {
        auto terminator = lineEnd.lineTerminator;
        AddChoice(items, {std::u16string(lineEnd.description), set, terminator}, terminator == document->LineEnd());
    }
    return items;
}

CommandAutoCompleteBox::Items CommandAutoCompleteBox::ListCharacterEncodings(EditorPageViewModel& page) {
    Items items;
    auto document = page.ShownDocument();
    if (!document) return items;
    auto& application = page.Application();
    auto set = Make<DelegateCommand>([&application, document](const base::Value& encoding) {
        // Nothing waits for the change to end; the box has raised Closed before this runs.
        application.ChangeCharacterEncodingAsync(document, encoding.As<CharacterEncoding>()).Forget();
    });
    for (const auto& encoding : CharacterEncoding::All()) {
        // Both parts belong to the name, so that an encoding can be found by either.
        auto name = std::u16string(encoding.DisplayName()) + u": " + std::u16string(encoding.Description());
        AddChoice(items, {std::move(name), set, encoding}, encoding == document->CharacterEncoding());
    }
    return items;
}

}  // namespace veltramond::app
