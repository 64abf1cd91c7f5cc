#pragma once

#include "veltramond/editor/search/editor_search_options.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/properties/command.h"
#include "veltramond/text/lexing/search/search_result.h"

#include <vector>

namespace veltramond::platform {
class KeyRoutedEventArgs;
class TextBox;
}  // namespace veltramond::platform
namespace veltramond::ui {
class DelegateCommand;
}

namespace veltramond::editor {

class EditorView;
struct EditorViewSearchEventArgs;

/// The boxes and buttons with which the user searches a view. Template parts: "PART_FindWhatTextBox",
/// "PART_ReplaceWithTextBox", and "PART_FindNextButton", whose tool tip names the key for the direction.
class SearchViewBase : public platform::Control {
    CLASS(SearchViewBase, platform::Control)
public:
    /// What the boxes edit. Each search view has its own unless it is given others.
    PROPERTY(Ref<EditorSearchOptions>, SearchOptions)
    /// Raised when there are others, and when one of them changes.
    Event<SearchViewBase&, std::nullptr_t>& SearchOptionsChanged() { return searchOptionsChanged; }
    PROPERTY(bool, UseRegularExpressions)
    PROPERTY(Ref<text::ISearchPatternProviderFactory>, SearchPatternProviderFactory)
    /// What the factory offers: at least plain text.
    const std::vector<Ref<text::ISearchPatternProvider>>& SearchPatternProviders() const { return searchPatternProviders; }
    /// Whether the last search was in vain.
    PROPERTY(bool, HasNoSearchResults)

    // What it shows
    PROPERTY(bool, CanToggleReplace)
    PROPERTY(bool, IsReplaceVisible)
    PROPERTY(bool, IsOptionsPanelExpanded)
    PROPERTY(bool, IsFindAllButtonVisible)
    PROPERTY(Ref<const platform::Style>, ButtonStyle)

    // Commands
    /// With the parameter "Up" or "Down" it also sets the direction.
    READ_ONLY_PROPERTY(Ref<platform::ICommand>, FindNextCommand)
    READ_ONLY_PROPERTY(Ref<platform::ICommand>, FindAllCommand)
    READ_ONLY_PROPERTY(Ref<platform::ICommand>, ReplaceNextCommand)
    READ_ONLY_PROPERTY(Ref<platform::ICommand>, ReplaceAllCommand)
    READ_ONLY_PROPERTY(Ref<platform::ICommand>, ToggleOptionsPanelExpandedCommand)
    /// Null for a search view that cannot be closed.
    READ_ONLY_PROPERTY(Ref<platform::ICommand>, CloseCommand)

    /// The view that is searched, or null.
    virtual Ref<EditorView> TargetView() const = 0;
    /// Selects the text in the box as well. Answers false when there is no box.
    bool FocusFindWhatTextBox();

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;

    /// The options would find something else now.
    virtual void OnFindSearchOptionsChanged() {}
    void RaiseCanExecuteChangedForCommands();

private:
    void Search(text::SearchOperationType operation);
    void OnSearchOptionsPropertyChanged();
    void OnSearchOptionsChanged(std::u16string_view propertyName);
    void OnUseRegularExpressionsChanged();
    void OnSearchPatternProviderFactoryChanged();
    Ref<platform::ICommand> MakeSearchCommand(text::SearchOperationType operation);
    bool CanSearch(text::SearchOperationType operation) const;
    void UpdateFindNextToolTip();
    /// The keys that the tool tips name.
    bool ProcessAltKey(platform::VirtualKey key);
    void OnTextBoxKeyDown(platform::KeyRoutedEventArgs& arguments, text::SearchOperationType operation);

    std::vector<Ref<text::ISearchPatternProvider>> searchPatternProviders;
    std::vector<Ref<ui::DelegateCommand>> searchCommands;
    Ref<platform::TextBox> findWhatTextBox;  // parts of the template
    Ref<platform::UIElement> findNextButton;
    Subscription optionsChanged;
    std::vector<Subscription> keyEvents;
    Event<SearchViewBase&, std::nullptr_t> searchOptionsChanged;
};

}  // namespace veltramond::editor
