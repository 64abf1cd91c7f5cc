#pragma once

#include "app/ui/controls/auto_complete_mode.h"
#include "app/ui/controls/suggestions.h"
#include "veltramond/editboxes/auto_complete/auto_complete_box.h"

namespace veltramond::app {

class EditorPageViewModel;

/// One box for everything: the user types a few letters and chooses. Its data context is the page. Template part, beside
/// those of its base: "PART_Statistics", which tells how long the text is while somebody goes to a line.
class CommandAutoCompleteBox : public editboxes::AutoCompleteBox {
    CLASS(CommandAutoCompleteBox, editboxes::AutoCompleteBox)
public:
    AutoCompleteMode Mode() const { return mode; }
    void SetMode(AutoCompleteMode value);
    /// What is typed behind the prefix of a mode.
    std::u16string FilterText() const override;

    /// The user has chosen something, and the box is no longer needed.
    base::Event<CommandAutoCompleteBox&, std::nullptr_t>& Closed() { return closed; }

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnTextChanged(editboxes::AutoCompleteBoxEventArgs& arguments) override;
    void OnSuggestionChosen(editboxes::AutoCompleteBoxEventArgs& arguments) override;
    void OnSubmitted(editboxes::AutoCompleteBoxEventArgs& arguments) override;

private:
    using Items = std::vector<base::Value>;

    bool ModeIsSwitchable() const { return mode < AutoCompleteMode::FileType; }
    bool ModeHasPrefix() const { return ModeIsSwitchable() && mode != AutoCompleteMode::GoToFile; }
    /// Without a change of the text.
    void EnterMode(AutoCompleteMode value);
    base::Ref<EditorPageViewModel> ViewModel() const;
    void InitializeItems();
    bool Accepts(std::u16string_view itemText, std::u16string_view text) const;
    void UpdateStatisticsVisibility();
    void Close() { closed.Raise(*this, nullptr); }

    // The lists of the modes
    Items ListFiles(EditorPageViewModel& page) const;
    Items ListCommands(EditorPageViewModel& page) const;
    Items ListHelp() const;
    Items ListLine(EditorPageViewModel& page) const;
    Items ListFileTypes(EditorPageViewModel& page);
    Items ListLineEnds(EditorPageViewModel& page);
    Items ListCharacterEncodings(EditorPageViewModel& page);
    /// Something that a document has one of. The one that it has now is marked and selected.
    void AddChoice(Items& items, CommandViewModel::Settings settings, bool isCurrent);
    /// -1 for a text that is no number of a line.
    int ParseGoToLineNumber(const EditorPageViewModel& page) const;

    AutoCompleteMode mode = AutoCompleteMode::GoToFile;
    bool haveUpdatedStatistics = false;
    base::Ref<platform::UIElement> statistics;
    base::Subscription dataContextChanged;
    base::Subscription selectionChanged;
    base::Event<CommandAutoCompleteBox&, std::nullptr_t> closed;
};

}  // namespace veltramond::app
