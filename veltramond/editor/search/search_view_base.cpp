/*
 * Connects the parts of a search box with a set of search options and with the view that a derived
 * class names as its target. Buttons and keys end in commands, which set the direction where
 * needed and pass an operation to the target view's searcher. Changes of the options come back
 * through OnSearchOptionsChanged, which brings the regular expression switch, the tool tip and the
 * commands up to date before it tells others. The commands must exist before the options are set,
 * because that first change already runs through this path.
 */
#include "veltramond/editor/search/search_view_base.h"

#include "veltramond/editor/search/editor_view_searcher.h"
#include "veltramond/editor/string_resources.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/controls/tool_tip_service.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/ui/input/delegate_command.h"
#include "veltramond/ui/input/keyboard.h"

#include <set>
#include <utility>

namespace veltramond::editor {

using platform::Affects;
using platform::VirtualKeyModifiers;
using text::SearchOperationType;

// A property with a handler has its side effects there, so they also happen when a template or a
// caller sets the value without going through the methods below.
DEFINE_PROPERTY(SearchViewBase, SearchOptions, nullptr, Affects::Nothing, &SearchViewBase::OnSearchOptionsPropertyChanged)
DEFINE_PROPERTY(SearchViewBase, UseRegularExpressions, false, Affects::Nothing,
                &SearchViewBase::OnUseRegularExpressionsChanged)
DEFINE_PROPERTY(SearchViewBase, SearchPatternProviderFactory, Make<text::DefaultSearchPatternProviderFactory>(),
                Affects::Nothing, &SearchViewBase::OnSearchPatternProviderFactoryChanged)
DEFINE_PROPERTY(SearchViewBase, HasNoSearchResults, false)
DEFINE_PROPERTY(SearchViewBase, CanToggleReplace, true)
DEFINE_PROPERTY(SearchViewBase, IsReplaceVisible, false)
DEFINE_PROPERTY(SearchViewBase, IsOptionsPanelExpanded, false)
DEFINE_PROPERTY(SearchViewBase, IsFindAllButtonVisible, false)
DEFINE_PROPERTY(SearchViewBase, ButtonStyle, nullptr)
DEFINE_READ_ONLY_PROPERTY(SearchViewBase, FindNextCommand, nullptr)
DEFINE_READ_ONLY_PROPERTY(SearchViewBase, FindAllCommand, nullptr)
DEFINE_READ_ONLY_PROPERTY(SearchViewBase, ReplaceNextCommand, nullptr)
DEFINE_READ_ONLY_PROPERTY(SearchViewBase, ReplaceAllCommand, nullptr)
DEFINE_READ_ONLY_PROPERTY(SearchViewBase, ToggleOptionsPanelExpandedCommand, nullptr)
DEFINE_READ_ONLY_PROPERTY(SearchViewBase, CloseCommand, nullptr)

void SearchViewBase::OnConstructed() {
    Control::OnConstructed();
    SetValue(FindNextCommandProperty(), MakeSearchCommand(SearchOperationType::FindNext));
    SetValue(FindAllCommandProperty(), MakeSearchCommand(SearchOperationType::FindAll));
    SetValue(ReplaceNextCommandProperty(), MakeSearchCommand(SearchOperationType::ReplaceNext));
    SetValue(ReplaceAllCommandProperty(), MakeSearchCommand(SearchOperationType::ReplaceAll));
    // This command depends neither on the options nor on the target view. It is therefore not
    // among searchCommands, and RaiseCanExecuteChangedForCommands leaves it alone.
    SetValue(ToggleOptionsPanelExpandedCommandProperty(),
             Ref<platform::ICommand>(Make<ui::DelegateCommand>(
                 RefTo(this), [this](auto&) { ChangeValue(IsOptionsPanelExpandedProperty(), !IsOptionsPanelExpanded()); })));
    // The default factory is there without having been set, so the handler is called by hand to
    // fill the list of providers.
    OnSearchPatternProviderFactoryChanged();
    SetSearchOptions(Make<EditorSearchOptions>());
}

// A control can get another template later. The subscriptions to the old boxes go first, or keys
// in them would still start searches. Any part may be missing from a template: a missing box is
// not listened to, and a missing button gets no tool tip.
void SearchViewBase::OnApplyTemplate() {
    keyEvents.clear();
    findWhatTextBox = GetTemplateChild<platform::TextBox>(u"PART_FindWhatTextBox");
    findNextButton = GetTemplateChild<platform::UIElement>(u"PART_FindNextButton");
    auto listen = [this](const Ref<platform::TextBox>& box, SearchOperationType operation) {
        if (!box) return;
        keyEvents.push_back(box->KeyDown().Subscribe(
            [this, operation](auto&, platform::KeyRoutedEventArgs& arguments) { OnTextBoxKeyDown(arguments, operation); }));
    };
    listen(findWhatTextBox, SearchOperationType::FindNext);
    listen(GetTemplateChild<platform::TextBox>(u"PART_ReplaceWithTextBox"), SearchOperationType::ReplaceNext);
    // The button may be a new one that has no tool tip yet, although the options have not changed.
    UpdateFindNextToolTip();
}

// The text has a place for the key: searching up gives "Find next (Shift+F3)", otherwise it is
// "Find next (F3)". Without options the direction counts as down.
void SearchViewBase::UpdateFindNextToolTip() {
    if (!findNextButton) return;
    bool isUp = SearchOptions() && SearchOptions()->SearchUp();
    platform::ToolTipService::SetToolTip(
        *findNextButton,
        Value(SR::GetString(SRName::UISearchOverlayPaneFindNextButtonToolTip, {isUp ? u"Shift+F3" : u"F3"})));
}

bool SearchViewBase::FocusFindWhatTextBox() {
    // The box is known only once the template is applied, and this may be called before the first
    // layout has done that.
    ApplyTemplate();
    if (!findWhatTextBox) return false;
    findWhatTextBox->SelectAll();
    return findWhatTextBox->Focus(platform::FocusState::Programmatic);
}

// Options

void SearchViewBase::OnSearchOptionsPropertyChanged() {
    // The old subscription ends first, so that options which are no longer shown here cannot
    // change the switch or the commands.
    optionsChanged = {};
    if (SearchOptions()) {
        optionsChanged = SearchOptions()->PropertyChanged().Subscribe(
            [this](auto&, const auto& change) { OnSearchOptionsChanged(change.propertyName); });
    }
    // No property name is given, since all of them may differ. The state is brought up to date as
    // a whole, but OnFindSearchOptionsChanged is not called for it.
    OnSearchOptionsChanged({});
}

void SearchViewBase::OnSearchOptionsChanged(std::u16string_view propertyName) {
    // Just these properties decide which text is found. A change of the direction or of the
    // replacement still updates the commands and raises the event, but does not reach
    // OnFindSearchOptionsChanged.
    static const std::set<std::u16string_view> whatIsFound = {u"FindText", u"MatchCase", u"MatchWholeWord",
                                                              u"PatternProvider", u"Scope"};
    if (SearchOptions()) {
        // The switch and the pattern provider stand for the same choice. Here the switch follows
        // the provider, and OnUseRegularExpressionsChanged carries a change of the switch back to
        // the options.
        ChangeValue(UseRegularExpressionsProperty(),
                    SearchOptions()->PatternProvider() == text::SearchPatternProviders::RegularExpression());
    }
    UpdateFindNextToolTip();
    RaiseCanExecuteChangedForCommands();
    searchOptionsChanged.Raise(*this, nullptr);
    if (whatIsFound.contains(propertyName)) OnFindSearchOptionsChanged();
}

void SearchViewBase::OnUseRegularExpressionsChanged() {
    if (!SearchOptions()) return;
    SearchOptions()->SetPatternProvider(UseRegularExpressions() ? text::SearchPatternProviders::RegularExpression()
                                                                : text::SearchPatternProviders::Normal());
}

void SearchViewBase::OnSearchPatternProviderFactoryChanged() {
    searchPatternProviders.clear();
    if (auto factory = SearchPatternProviderFactory()) searchPatternProviders = factory->CreateProviders();
    // Both a null factory and one that creates nothing end here, so the list is never empty after
    // this method.
    if (searchPatternProviders.empty()) searchPatternProviders.push_back(text::SearchPatternProviders::Normal());
}

// Commands

static bool IsReplacing(SearchOperationType operation) {
    return operation == SearchOperationType::ReplaceNext || operation == SearchOperationType::ReplaceAll;
}

Ref<platform::ICommand> SearchViewBase::MakeSearchCommand(SearchOperationType operation) {
    auto execute = [this, operation](const Value& parameter) {
        // The text "Up" searches up and any other text searches down. A parameter that is no text,
        // such as the empty value that the key handlers pass, leaves the direction as it is.
        if (auto* direction = parameter.TryGet<std::u16string>()) SearchOptions()->SetSearchUp(*direction == u"Up");
        Search(operation);
    };
    auto command =
        Make<ui::DelegateCommand>(RefTo(this), execute, [this, operation](auto&) { return CanSearch(operation); });
    // The list keeps the concrete type because RaiseCanExecuteChanged is called on it, while the
    // properties offer the commands as plain ICommand.
    searchCommands.push_back(command);
    return command;
}

// A read-only document forbids replacing but not finding. The tests for the view and the options
// come first, since the later ones use both.
bool SearchViewBase::CanSearch(SearchOperationType operation) const {
    auto view = TargetView();
    if (!view || !SearchOptions() || SearchOptions()->FindText().empty()) return false;
    return !IsReplacing(operation) || !view->Corvanta().Document()->IsReadOnly();
}

// The options report their own changes, but nothing in this class notices that TargetView answers
// something else or that a document becomes read-only. A derived class that learns of it can call
// this.
void SearchViewBase::RaiseCanExecuteChangedForCommands() {
    for (const auto& command : searchCommands) command->RaiseCanExecuteChanged();
}

void SearchViewBase::Search(SearchOperationType operation) {
    auto view = TargetView();
    // The search goes on by itself after this returns. The options are passed along, so the
    // searcher works with the set that belongs to this search view.
    if (view && SearchOptions()) view->Searcher().SearchAndTell(operation, SearchOptions()).Forget();
}

// Enter searches down and Shift+Enter up, from either box with the operation it was registered
// for. Ctrl+Enter finds all, but just in the box for the search text and while the button for that
// is visible. With other modifiers the key stays unhandled and goes on to others.
void SearchViewBase::OnTextBoxKeyDown(platform::KeyRoutedEventArgs& arguments, SearchOperationType operation) {
    if (arguments.Handled() || arguments.Key() != platform::VirtualKey::Enter) return;
    auto modifiers = ui::Keyboard::ModifierKeys();
    bool findsAll =
        operation == SearchOperationType::FindNext && IsFindAllButtonVisible() && modifiers == VirtualKeyModifiers::Control;
    if (findsAll) {
        arguments.SetHandled(true);
        FindAllCommand()->Execute({});
    } else if (modifiers == VirtualKeyModifiers::None || modifiers == VirtualKeyModifiers::Shift) {
        arguments.SetHandled(true);
        // The direction has to be set before the command runs, because the empty parameter does
        // not change it.
        if (SearchOptions()) SearchOptions()->SetSearchUp(modifiers == VirtualKeyModifiers::Shift);
        (operation == SearchOperationType::FindNext ? FindNextCommand() : ReplaceNextCommand())->Execute({});
    }
}

void SearchViewBase::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    Control::OnKeyDown(arguments);
    bool isAltKey = ui::Keyboard::ModifierKeys() == VirtualKeyModifiers::Menu;
    // The modifiers must be Alt alone, so Alt+Shift+C is not taken. A key for which ProcessAltKey
    // has no use remains unhandled.
    if (!arguments.Handled() && isAltKey) arguments.SetHandled(ProcessAltKey(arguments.Key()));
}

bool SearchViewBase::ProcessAltKey(platform::VirtualKey key) {
    if (!SearchOptions()) return false;
    auto& options = *SearchOptions();
    // These keys work while the replace part is visible, whether or not the options panel is
    // expanded. A command that cannot run leaves its key unhandled.
    if (IsReplaceVisible() && (key == platform::VirtualKey::A || key == platform::VirtualKey::R)) {
        auto command = key == platform::VirtualKey::A ? ReplaceAllCommand() : ReplaceNextCommand();
        if (!command->CanExecute({})) return false;
        command->Execute({});
        return true;
    }
    // The remaining keys switch options in the panel, so they do nothing while it is collapsed and
    // the user could not see the effect.
    if (!IsOptionsPanelExpanded()) return false;
    switch (key) {
        case platform::VirtualKey::C:
            options.SetMatchCase(!options.MatchCase());
            return true;
        case platform::VirtualKey::W:
            options.SetMatchWholeWord(!options.MatchWholeWord());
            return true;
        case platform::VirtualKey::E:
            // Going through the property keeps the switch right at once, and its handler then
            // chooses the pattern provider.
            ChangeValue(UseRegularExpressionsProperty(), !UseRegularExpressions());
            return true;
        case platform::VirtualKey::U:
            options.SetSearchUp(!options.SearchUp());
            return true;
        default:
            return false;
    }
}

}  // namespace veltramond::editor
