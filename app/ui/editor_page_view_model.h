#pragma once

#include "app/core/application_view_model.h"
#include "editor/view/corvanta.h"

namespace veltramond::editor {
class EditActionBase;
}

namespace veltramond::app {

/// What the command palette offers. The user leads it to one of the first four by what they type.
enum class PaletteMode { GoToFile, Command, Help, GoToLine, FileType, LineEnd, CharacterEncoding };

enum class SideBarKind { None = 0, Explorer = 1, Search = 2, Settings = 4, Help = 8 };

/// The user wants to go to a side bar.
struct SideBarRequest {
    SideBarKind kind;
    /// For the side bar of the search: whether text is to be replaced.
    bool isReplacing = false;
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
    /// All documents by their names.
    const base::Ref<Workspace::Documents>& OpenDocuments() const { return openDocuments; }
    std::u16string OpenDocumentsTitle() const;

    /// Of the document's type.
    platform::Color AccentColor() const;
    std::u16string StatusText() const;
    std::u16string CaretText() const;
    std::u16string CharacterEncodingText() const;
    std::u16string LineEndText() const;
    std::u16string FileTypeText() const;
    /// For the window.
    std::u16string Title() const;
    std::u16string DocumentName() const { return HasDocument() ? shownDocument->Name() : u"Veltramond"; }
    bool IsModified() const { return HasDocument() && shownDocument->IsModified(); }
    /// Where the document lies, from the user's own folder if it is there.
    std::u16string FolderName() const;

    int MaximumLineNumber() const;
    /// Counted from 1. Another number than the text has is told in the status bar.
    void GoTo(int lineNumber);
    /// Notes on the document what the editor shows of it, for when it comes back.
    void SaveDocumentViewData();
    void FocusEditor();
    /// The user passes this document with the keys of a list, which go on there when it is shown.
    void KeepKeysFrom(base::Ref<Document> document) { passedDocument = std::move(document); }

    const Command UndoCommand;
    const Command RedoCommand;
    const Command PrintCommand;
    const Command ToggleSideBarCommand;
    const Command ActivateExplorerSideBarCommand;
    const Command ActivateSearchSideBarWithFindCommand;
    const Command ActivateSearchSideBarWithReplaceCommand;
    const Command ActivateSettingsSideBarCommand;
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

    base::Event<EditorPageViewModel&, PaletteMode>& PaletteRequested() { return paletteRequested; }
    base::Event<EditorPageViewModel&, SideBarRequest>& SideBarRequested() { return sideBarRequested; }
    base::Event<EditorPageViewModel&, std::nullptr_t>& ToggleSideBarRequested() { return toggleSideBarRequested; }
    base::Event<EditorPageViewModel&, std::nullptr_t>& NewDocumentRequested() { return newDocumentRequested; }

protected:
    void OnConstructed() override;

private:
    Command MakePaletteCommand(PaletteMode mode, bool needsDocument);
    Command MakeSideBarCommand(SideBarRequest request);
    /// Puts the selected document into the editor as soon as its text is there. Keys wait for it.
    base::Task<> ShowSelectedDocument();
    void Show(base::Ref<Document> document);
    /// Unless the keys are wanted where they are.
    void FocusSelectedDocument();
    void LoadDocumentViewData();
    void OnDocumentChanged(std::u16string_view propertyName);
    void OnSelectionChanged();
    void UpdateOpenDocuments();
    void Requery();
    /// After each letter.
    void RequeryUndo();

    ApplicationViewModel& application;
    editor::Corvanta& editor;
    base::Ref<Document> shownDocument;
    base::Ref<Document> passedDocument;
    base::Ref<Workspace::Documents> openDocuments = base::Make<Workspace::Documents>();
    bool isRestoring = false;
    base::Subscription documentChanged;
    std::vector<base::Subscription> subscriptions;
    base::Event<EditorPageViewModel&, PaletteMode> paletteRequested;
    base::Event<EditorPageViewModel&, SideBarRequest> sideBarRequested;
    base::Event<EditorPageViewModel&, std::nullptr_t> toggleSideBarRequested;
    base::Event<EditorPageViewModel&, std::nullptr_t> newDocumentRequested;
};

}  // namespace veltramond::app
