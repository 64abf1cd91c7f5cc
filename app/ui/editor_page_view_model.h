#pragma once

#include "app/core/application_view_model.h"
#include "app/ui/controls/auto_complete_mode.h"
#include "app/ui/side_bars/side_bar_view_models.h"
#include "veltramond/editor/view/corvanta.h"

#include <optional>

namespace veltramond::editor {
class EditActionBase;
}
namespace veltramond::text {
enum class SearchOperationType;
struct SearchResultSet;
}  // namespace veltramond::text

namespace veltramond::app {

/// The user wants to go to a side bar.
struct SideBarRequest {
    SideBarKind kind;
    /// For the side bar of the search: whether text is to be replaced. Nothing leaves it as it was.
    std::optional<bool> isReplacing = {};
};

/// The page of the editor without its looks: it puts the text of the selected document into the one editor control, and
/// brings back what each document showed when it was left. The properties are what the status bar says.
class EditorPageViewModel : public base::ObservableObject {
    CLASS(EditorPageViewModel, base::ObservableObject)
public:
    using Command = base::Ref<ui::DelegateCommand>;

    /// Both outlive this.
    EditorPageViewModel(ApplicationViewModel& application, editor::Corvanta& editor);

    ApplicationViewModel& Application() const { return application; }
    editor::Corvanta& Editor() const { return editor; }
    /// Whose text is in the editor; null when none is open.
    const base::Ref<Document>& ShownDocument() const { return shownDocument; }
    bool HasDocument() const { return shownDocument != nullptr; }

    /// Of the document's type.
    platform::Color AccentColor() const;
    /// The last message, as long as it counts; mostly empty.
    std::u16string StatusText() const;
    /// What stands there otherwise.
    std::u16string ReadyMessage() const;
    std::u16string CaretText() const;
    std::u16string CharacterEncodingText() const;
    std::u16string LineEndText() const;
    std::u16string FileTypeText() const;
    /// For the window.
    std::u16string Title() const;
    std::u16string DocumentName() const { return HasDocument() ? shownDocument->Name() : u"Veltramond"; }
    bool IsModified() const { return HasDocument() && shownDocument->IsModified(); }
    /// Where the document lies, from the user's own folder if it is there; also that this folder does not answer.
    std::u16string FolderName() const;

    /// Where nothing folds, nothing is to be seen beside the text.
    bool IsOutliningMarginVisible() const { return isOutliningMarginVisible; }

    // The side bars
    using SideBars = base::ObservableCollection<base::Ref<SideBarViewModelBase>>;
    const base::Ref<SideBarExplorerViewModel>& SideBarExplorer() const { return sideBarExplorer; }
    const base::Ref<SideBarSearchViewModel>& SideBarSearch() const { return sideBarSearch; }
    const base::Ref<SideBarSettingsViewModel>& SideBarSettings() const { return sideBarSettings; }
    const base::Ref<SideBarHelpViewModel>& SideBarHelp() const { return sideBarHelp; }
    /// In the order of their tabs.
    const base::Ref<SideBars>& SideBarViewModels() const { return sideBars; }
    /// The one that the user works with, or sees.
    SideBarKind CurrentSideBarKind() const { return currentSideBarKind; }
    /// All matches are marked as long as it is the search.
    void SetCurrentSideBarKind(SideBarKind value);
    /// The side bar that has the keys now; null for none.
    void UpdateCurrentSideBarKind(const SideBarViewModelBase* sideBar = nullptr);

    // How long the shown text is. Words are counted in the background: until then, and for very long texts, CalculatingText
    // stands there.
    static constexpr std::u16string_view CalculatingText = u"--";
    const std::u16string& StatisticTotalLineCount() const { return statisticTotalLineCount; }
    const std::u16string& StatisticTotalWordCount() const { return statisticTotalWordCount; }
    const std::u16string& StatisticTotalCharacterCount() const { return statisticTotalCharacterCount; }
    void UpdateStatistics();

    int MaximumLineNumber() const;
    /// Counted from 1. Another line than the text has is told in the status bar.
    void GoTo(int lineNumber, int character = 1);
    /// As the user has typed it: "3" or "3:9".
    void GoTo(std::u16string_view place);
    /// Notes on the document what the editor shows of it, for when it comes back.
    void SaveDocumentViewData();
    void FocusEditor();
    /// The user passes this document with the keys of a list, which go on there when it is shown.
    void KeepKeysFrom(base::Ref<Document> document) { passedDocument = std::move(document); }

    const Command UndoCommand;
    const Command RedoCommand;
    const Command PrintCommand;
    const Command ShareCommand;
    /// Does nothing, where there is a document to do nothing with: for buttons that open something.
    const Command NoOpCommand;
    const Command DuplicateCommand;
    /// With an EditActionBase.
    const Command ExecuteEditActionCommand;
    /// With a line's number, or with the text of a place.
    const Command GoToCommand;
    // With the search options of the application. What comes of them is told in the status bar.
    const Command FindNextCommand;
    const Command FindPreviousCommand;
    /// What is selected, or the word at the caret.
    const Command FindNextSelectedCommand;
    const Command ReplaceNextCommand;
    const Command ReplaceAllCommand;
    /// Each document can be undone for itself.
    const Command ReplaceInAllDocumentsCommand;
    const Command ToggleSideBarCommand;
    const Command ActivateExplorerSideBarCommand;
    const Command ActivateSearchSideBar;
    const Command ActivateSearchSideBarWithFindCommand;
    const Command ActivateSearchSideBarWithReplaceCommand;
    const Command ActivateSettingsSideBarCommand;
    const Command ActivateHelpSideBarCommand;
    /// Lets the user choose the type first.
    const Command OpenNewDocumentFlyoutCommand;
    // They open the palette.
    const Command OpenGoToFileFlyoutCommand;
    const Command OpenCommandsFlyoutCommand;
    const Command OpenGoToLineFlyoutCommand;
    const Command OpenFileTypeFlyoutCommand;
    const Command OpenLineEndFlyoutCommand;
    const Command OpenCharacterEncodingFlyoutCommand;
    /// Does the action in the editor, when there is a document and the action is possible.
    Command CreateEditActionCommandWrapper(base::Ref<editor::EditActionBase> action);

    base::Event<EditorPageViewModel&, AutoCompleteMode>& PaletteRequested() { return paletteRequested; }
    /// The side bar is open by now, and the keys are to go into it.
    base::Event<EditorPageViewModel&, SideBarRequest>& SideBarRequested() { return sideBarRequested; }
    base::Event<EditorPageViewModel&, std::nullptr_t>& ToggleSideBarRequested() { return toggleSideBarRequested; }
    base::Event<EditorPageViewModel&, std::nullptr_t>& NewDocumentRequested() { return newDocumentRequested; }

protected:
    void OnConstructed() override;

private:
    Command MakePaletteCommand(AutoCompleteMode mode, bool needsDocument);
    Command MakeSideBarCommand(SideBarRequest request);
    void ActivateSideBar(SideBarRequest request);
    Command MakeSearchCommand(text::SearchOperationType operation, bool searchUp);
    base::Task<> Search(text::SearchOperationType operation);
    base::Task<> ReplaceInAllDocuments();
    void FindSelected();
    /// The selected text, or the word at the caret if that is one.
    void TakeFindText();
    void MarkMatches();
    void OnSearchOptionChanged(std::u16string_view propertyName);
    void OnIncrementalSearchChanged();
    void TellSearchResult(const text::SearchResultSet& resultSet);
    base::Task<> CountWords(base::Ref<text::TextSnapshot> snapshot);
    /// Puts the selected document into the editor as soon as its text is there. Keys wait for it.
    base::Task<> ShowSelectedDocument();
    void Show(base::Ref<Document> document);
    /// What to show when the text of a document cannot be read.
    base::Ref<Document> FindOtherThan(const base::Ref<Document>& unreadable) const;
    /// Unless the keys are wanted where they are.
    void FocusSelectedDocument();
    void LoadDocumentViewData();
    void OnDocumentChanged(std::u16string_view propertyName);
    void OnSelectionChanged();
    void UpdateOutliningMargin();
    void Requery();
    /// After each letter.
    void RequeryUndo();

    ApplicationViewModel& application;
    editor::Corvanta& editor;
    base::Ref<Document> shownDocument;
    base::Ref<Document> passedDocument;
    bool isRestoring = false;
    bool isOutliningMarginVisible = false;
    base::Ref<SideBarExplorerViewModel> sideBarExplorer;
    base::Ref<SideBarSearchViewModel> sideBarSearch;
    base::Ref<SideBarSettingsViewModel> sideBarSettings;
    base::Ref<SideBarHelpViewModel> sideBarHelp;
    base::Ref<SideBars> sideBars = base::Make<SideBars>();
    SideBarKind currentSideBarKind = SideBarKind::None;
    std::u16string statisticTotalLineCount;
    std::u16string statisticTotalWordCount;
    std::u16string statisticTotalCharacterCount;
    int statisticsRequest = 0;
    base::Subscription documentChanged;
    std::vector<base::Subscription> subscriptions;
    base::Event<EditorPageViewModel&, AutoCompleteMode> paletteRequested;
    base::Event<EditorPageViewModel&, SideBarRequest> sideBarRequested;
    base::Event<EditorPageViewModel&, std::nullptr_t> toggleSideBarRequested;
    base::Event<EditorPageViewModel&, std::nullptr_t> newDocumentRequested;
};

}  // namespace veltramond::app
