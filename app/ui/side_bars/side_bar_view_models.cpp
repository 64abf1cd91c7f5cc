/*
 * Holds the state behind the side bars: a common base with texts, icon and flags, and a class each
 * for explorer, search, settings and help. The derived classes keep little themselves; they reach
 * through the page to commands and options that belong to the page or the application. Setters for
 * such outside values compare first and then raise the change by hand. DescribeSideBars makes the
 * properties known by name, and these names have to agree with the ones that are raised.
 */
#include "app/ui/side_bars/side_bar_view_models.h"

#include "app/ui/editor_page_view_model.h"
#include "app/ui/flyouts/menu_flyout_items.h"
#include "veltramond/base/description.h"
#include "veltramond/base/files.h"
#include "veltramond/base/home_folder.h"
#include "veltramond/docking/tabs/value_converters.h"
#include "veltramond/editor/search/editor_search_options.h"
#include "veltramond/platform/controls/menu_flyout.h"

namespace veltramond::app {

using base::Make;
using text::SearchPatternProviders;

// The page is kept as a reference, so it has to outlive the side bar. The looks come by value and
// their texts are moved on into the fields. IsSecondary has no default among the fields and gets
// its value only here.
SideBarViewModelBase::SideBarViewModelBase(SideBarKind kind, EditorPageViewModel& page, Looks looks)
    : kind(kind),
      page(page),
      title(std::move(looks.title)),
      toolTipText(std::move(looks.toolTipText)),
      keyboardShortcut(std::move(looks.keyboardShortcut)),
      icon(std::move(looks.icon)),
      isSecondary(looks.isSecondary) {}

// Asked of the page on each call and not kept here. The derived classes come to the shared options
// this way.
ApplicationViewModel& SideBarViewModelBase::Application() const {
    return page.Application();
}

// --- Explorer

SideBarExplorerViewModel::SideBarExplorerViewModel(EditorPageViewModel& page)
    : SideBarViewModelBase(SideBarKind::Explorer, page,
                           {.title = u"EXPLORER",
                            .toolTipText = u"Explorer",
                            .keyboardShortcut = u"Ctrl+Shift+E",
                            .icon = u"M3.5 5.5h3l3 3v4a1 1 0 0 1-1 1h-5a1 1 0 0 1-1-1v-6a1 1 0 0 1 1-1zM5.5 3.5a1 1 0 0 1 "
                                    u"1-1h3.5l3.5 3.5v4.5a1 1 0 0 1-1 1h-.5"}) {}

void SideBarExplorerViewModel::OnConstructed() {
    SideBarViewModelBase::OnConstructed();
    // Waits until the base class has done its own part of the construction.
    treeNodes.Attach(Application());
}

// The command belongs to the application; the reference is good only as long as the application's
// commands are.
const DocumentCommands::Command& SideBarExplorerViewModel::NewDocumentCommand() const {
    return Application().Commands().New;
}

const DocumentCommands::Command& SideBarExplorerViewModel::BrowseToOpenCommand() const {
    return Application().Commands().BrowseToOpen;
}

// The options keep just the name, so the type is looked up on each call and follows a change of
// that name.
base::Ref<FileType> SideBarExplorerViewModel::LastNewDocumentFileType() const {
    return Application().KnownFileTypes().GetFileTypeByName(Application().GeneralOptions()->LastNewDocumentFileTypeName());
}

// Puts the menu together from top to bottom: a title, an item for each file, then either a line
// that says there is none, or a separator and the command that clears the list. Two files make
// five entries, an empty list makes two.
base::Ref<platform::MenuFlyout> SideBarExplorerViewModel::GetRecentDocumentsMenu() const {
    auto menu = Make<platform::MenuFlyout>();
    // Adds an item of any kind and returns it with its own type, so that a caller can go on to set
    // what only that kind has, such as the description below. Without a command the item gets a
    // null one.
    auto fill = [&](auto item, std::u16string text, const DocumentCommands::Command& command = nullptr) {
        item->SetText(std::move(text));
        item->SetCommand(command);
        menu->Items().Add(item);
        return item;
    };
    fill(Make<TitleMenuFlyoutItem>(), u"RECENT DOCUMENTS");
    docking::TitleConverter shorten;
    const auto& commands = Application().Commands();
    const auto& files = Application().MostRecentlyUsed().Entries();
    for (const auto& file : files) {
        // The converter is made for bindings and is called directly here, which is why the name is
        // wrapped into a value and the result is unwrapped again below.
        auto name = shorten.Convert(base::Value(file->Name()), base::TypeOf<std::u16string>(), {}, {});
        auto item = fill(Make<ExtendedMenuFlyoutItem>(), name.As<std::u16string>(), commands.OpenRecent);
        // It tells files of the same name apart.
        item->SetDescription(file->FolderName());
        // All the files share one command, and the parameter tells it which of them is meant.
        item->SetCommandParameter(file);
    }
    if (files.Count() == 0) {
        // Disabled because it only informs and has no command to run.
        fill(Make<platform::MenuFlyoutItem>(), u"No recent documents")->SetIsEnabled(false);
    } else {
        menu->Items().Add(Make<platform::MenuFlyoutSeparator>());
        fill(Make<platform::MenuFlyoutItem>(), u"Clear Recent Documents List", commands.ClearRecentList);
    }
    return menu;
}

// --- Search

SideBarSearchViewModel::SideBarSearchViewModel(EditorPageViewModel& page)
    : SideBarViewModelBase(SideBarKind::Search, page,
                           {.title = u"SEARCH",
                            .toolTipText = u"Search",
                            .keyboardShortcut = u"Ctrl+F or Ctrl+H",
                            .icon = u"M11.5 7a4.5 4.5 0 1 1-9 0 4.5 4.5 0 0 1 9 0zM10.25 10.25l3.25 3.25"}) {
    // The options are shared and can be set before this side bar exists, so the words are worked
    // out at once.
    UpdateSearchOptionsDescription();
}

// This and the next three hand out the page's own commands, so the side bar has no state of its
// own about whether they can run.
const DocumentCommands::Command& SideBarSearchViewModel::FindNextCommand() const {
    return Page().FindNextCommand;
}

const DocumentCommands::Command& SideBarSearchViewModel::FindPreviousCommand() const {
    return Page().FindPreviousCommand;
}

const DocumentCommands::Command& SideBarSearchViewModel::ReplaceNextCommand() const {
    return Page().ReplaceNextCommand;
}

const DocumentCommands::Command& SideBarSearchViewModel::ReplaceAllCommand() const {
    return Page().ReplaceAllCommand;
}

// Puts the options that are on into one line: match case with regular expressions gives "Match
// case, regular expressions", whole word alone gives "Whole word". Nothing in this class listens
// to the options, so it has to be called again after they have changed.
void SideBarSearchViewModel::UpdateSearchOptionsDescription() {
    const auto& options = *Application().SearchOptions();
    std::u16string text;
    // Takes the capitalised form while the text is still empty, and the one with a leading comma
    // after that.
    auto add = [&](bool isOn, std::u16string_view first, std::u16string_view next) {
        if (isOn) text += text.empty() ? first : next;
    };
    // Always comes first, when the text is still empty, so its second form is never used.
    add(options.MatchCase(), u"Match case", u"");
    add(options.MatchWholeWord(), u"Whole word", u", whole word");
    add(IsRegexSearchPatternProviderActive(), u"Regular expressions", u", regular expressions");
    SetProperty(searchOptionsDescription, std::move(text), u"SearchOptionsDescription");
    // Reads the field and not the local text, which has been moved away, so it has to stay behind
    // the line above.
    SetProperty(areAdvancedSearchOptionsSet, !searchOptionsDescription.empty(), u"AreAdvancedSearchOptionsSet");
}

bool SideBarSearchViewModel::IsRegexSearchPatternProviderActive() const {
    // Any provider other than the one for regular expressions counts as off.
    return Application().SearchOptions()->PatternProvider() == SearchPatternProviders::RegularExpression();
}

// Switching off goes back to the normal provider. If some third provider is set, false changes
// nothing, because regular expressions already count as off then.
void SideBarSearchViewModel::SetIsRegexSearchPatternProviderActive(bool value) {
    if (value == IsRegexSearchPatternProviderActive()) return;
    Application().SearchOptions()->SetPatternProvider(value ? SearchPatternProviders::RegularExpression()
                                                            : SearchPatternProviders::Normal());
    // The value lives in the shared options and not in a field here, so SetProperty cannot raise
    // the change.
    OnPropertyChanged(u"IsRegexSearchPatternProviderActive");
}

// --- Settings

SideBarSettingsViewModel::SideBarSettingsViewModel(EditorPageViewModel& page)
    : SideBarViewModelBase(
          SideBarKind::Settings, page,
          {.title = u"SETTINGS",
           .toolTipText = u"Settings",
           .icon = u"M2.5 4.5h5M10.5 4.5h3M2.5 11.5h3M8.5 11.5h5M10.5 4.5a1.5 1.5 0 1 1-3 0 1.5 1.5 0 0 1 3 "
                   u"0zM8.5 11.5a1.5 1.5 0 1 1-3 0 1.5 1.5 0 0 1 3 0z",
           .isSecondary = true}) {}

int SideBarSettingsViewModel::TabSize() const {
    return Application().EditorOptions()->TabSize();
}

void SideBarSettingsViewModel::SetTabSize(int value) {
    // A binding that writes back the value it has just read ends here, without touching the
    // options or raising anything.
    if (value == TabSize()) return;
    Application().EditorOptions()->SetTabSize(value);  // the application tells the open documents
    // Raised by hand, as the number is kept by the editor options.
    OnPropertyChanged(u"TabSize");
}

bool SideBarSettingsViewModel::AutoConvertTabsToSpaces() const {
    return Application().EditorOptions()->AutoConvertTabsToSpaces();
}

// Works like SetTabSize: an equal value is dropped, any other goes to the shared options and is
// then raised under the property's name.
void SideBarSettingsViewModel::SetAutoConvertTabsToSpaces(bool value) {
    if (value == AutoConvertTabsToSpaces()) return;
    Application().EditorOptions()->SetAutoConvertTabsToSpaces(value);
    OnPropertyChanged(u"AutoConvertTabsToSpaces");
}

// --- Help

SideBarHelpViewModel::SideBarHelpViewModel(EditorPageViewModel& page)
    : SideBarViewModelBase(SideBarKind::Help, page,
                           {.title = u"HELP",
                            .toolTipText = u"Help",
                            .icon = u"M13.5 8a5.5 5.5 0 1 1-11 0 5.5 5.5 0 0 1 11 0zM6.35 6.6a1.65 1.65 0 1 1 2.5 "
                                    u"1.4c-.55.35-.85.65-.85 1.25M8 11h.01",
                            .isSecondary = true}) {}

std::u16string SideBarHelpViewModel::Version() const {
    // The two literals are joined when compiling, so the macro has to be a string literal and not
    // a variable or a number. The same holds for the build below.
    return u"Version " VELTRAMOND_VERSION;
}

std::u16string SideBarHelpViewModel::Build() const {
    return u"Build " VELTRAMOND_BUILD;
}

// --- Markup

void DescribeSideBars(std::u16string_view library) {
    using Base = SideBarViewModelBase;
    // Each name here has to be spelled as in the SetProperty call of its setter, or a binding
    // would wait for a change under another name.
    base::Describe<Base>(library)
        .Property(u"Title", &Base::Title, &Base::SetTitle)
        .Property(u"ToolTipText", &Base::ToolTipText, &Base::SetToolTipText)
        .Property(u"KeyboardShortcut", &Base::KeyboardShortcut, &Base::SetKeyboardShortcut)
        .Property(u"Icon", &Base::Icon, &Base::SetIcon)
        .Property(u"IsOpen", &Base::IsOpen, &Base::SetIsOpen)
        .Property(u"IsActive", &Base::IsActive, &Base::SetIsActive)
        .Property(u"IsSelected", &Base::IsSelected, &Base::SetIsSelected)
        .Property(u"IsSecondary", &Base::IsSecondary, &Base::SetIsSecondary)
        .Property(u"State", &Base::State, &Base::SetState);
    using Explorer = SideBarExplorerViewModel;
    // Without setters these can only be read. The tree and the recent documents are not described
    // here, so they are reached from code.
    base::Describe<Explorer>(library)
        .Property(u"NewDocumentCommand", &Explorer::NewDocumentCommand)
        .Property(u"BrowseToOpenCommand", &Explorer::BrowseToOpenCommand)
        .Property(u"LastNewDocumentFileType", &Explorer::LastNewDocumentFileType);
    using Search = SideBarSearchViewModel;
    // The description and the flag beside it have no setter, because
    // UpdateSearchOptionsDescription alone works them out.
    base::Describe<Search>(library)
        .Property(u"FindNextCommand", &Search::FindNextCommand)
        .Property(u"FindPreviousCommand", &Search::FindPreviousCommand)
        .Property(u"ReplaceNextCommand", &Search::ReplaceNextCommand)
        .Property(u"ReplaceAllCommand", &Search::ReplaceAllCommand)
        .Property(u"IsExpanded", &Search::IsExpanded, &Search::SetIsExpanded)
        .Property(u"SearchOptionsDescription", &Search::SearchOptionsDescription)
        .Property(u"AreAdvancedSearchOptionsSet", &Search::AreAdvancedSearchOptionsSet)
        .Property(u"IsRegexSearchPatternProviderActive", &Search::IsRegexSearchPatternProviderActive,
                  &Search::SetIsRegexSearchPatternProviderActive);
    using Settings = SideBarSettingsViewModel;
    // Both setters write through to the editor options, so a binding to them changes more than
    // this side bar.
    base::Describe<Settings>(library)
        .Property(u"TabSize", &Settings::TabSize, &Settings::SetTabSize)
        .Property(u"AutoConvertTabsToSpaces", &Settings::AutoConvertTabsToSpaces, &Settings::SetAutoConvertTabsToSpaces);
    using Help = SideBarHelpViewModel;
    // These texts do not change while the program runs, so nothing raises a change for them.
    base::Describe<Help>(library)
        .Property(u"SubmitFeedbackText", &Help::SubmitFeedbackText)
        .Property(u"Version", &Help::Version)
        .Property(u"Build", &Help::Build);
}

}  // namespace veltramond::app
