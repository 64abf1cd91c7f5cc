#include "app/ui/editor_page_view_model.h"

#include "app/ui/document_printing.h"
#include "base/errors.h"
#include "base/files.h"
#include "base/number_text.h"
#include "base/temporarily.h"
#include "base/text_comparison.h"
#include "editor/editing/edit_action_base.h"
#include "editor/view/editor_view.h"
#include "editor/view/editor_view_scroller.h"
#include "editor/view/selection/editor_view_selection.h"
#include "platform/windows/view_context.h"
#include "text/model/undo_history.h"

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <utility>

namespace veltramond::app {

using base::Make;
using base::Ref;
using ui::DelegateCommand;

EditorPageViewModel::EditorPageViewModel(ApplicationViewModel& application, editor::Corvanta& editor)
    : UndoCommand(Make<DelegateCommand>(
          [this](auto&) { shownDocument->EditorDocument()->UndoHistory().Undo(); },
          [this](auto&) { return HasDocument() && shownDocument->EditorDocument()->UndoHistory().CanUndo(); })),
      RedoCommand(Make<DelegateCommand>(
          [this](auto&) { shownDocument->EditorDocument()->UndoHistory().Redo(); },
          [this](auto&) { return HasDocument() && shownDocument->EditorDocument()->UndoHistory().CanRedo(); })),
      PrintCommand(
          Make<DelegateCommand>([this](auto&) { PrintAsync(this->application, this->editor, shownDocument).Forget(); },
                                [this](auto&) { return HasDocument(); })),
      ToggleSideBarCommand(Make<DelegateCommand>([this](auto&) { toggleSideBarRequested.Raise(*this, nullptr); })),
      ActivateExplorerSideBarCommand(MakeSideBarCommand({SideBarKind::Explorer})),
      ActivateSearchSideBarWithFindCommand(MakeSideBarCommand({SideBarKind::Search})),
      ActivateSearchSideBarWithReplaceCommand(MakeSideBarCommand({SideBarKind::Search, true})),
      ActivateSettingsSideBarCommand(MakeSideBarCommand({SideBarKind::Settings})),
      OpenNewDocumentFlyoutCommand(Make<DelegateCommand>([this](auto&) { newDocumentRequested.Raise(*this, nullptr); })),
      OpenGoToFileFlyoutCommand(MakePaletteCommand(PaletteMode::GoToFile, false)),
      OpenCommandsFlyoutCommand(MakePaletteCommand(PaletteMode::Command, false)),
      OpenGoToLineFlyoutCommand(MakePaletteCommand(PaletteMode::GoToLine, true)),
      OpenFileTypeFlyoutCommand(MakePaletteCommand(PaletteMode::FileType, true)),
      OpenLineEndFlyoutCommand(MakePaletteCommand(PaletteMode::LineEnd, true)),
      OpenCharacterEncodingFlyoutCommand(MakePaletteCommand(PaletteMode::CharacterEncoding, true)),
      application(application),
      editor(editor) {
    subscriptions.push_back(
        application.PropertyChanged().Subscribe([this](auto&, const base::PropertyChangedEventArgs& arguments) {
            if (arguments.propertyName == u"SelectedDocument") ShowSelectedDocument().Forget();
        }));
    subscriptions.push_back(
        application.SelectedDocumentFocusRequested().Subscribe([this](auto&, auto) { FocusSelectedDocument(); }));
    subscriptions.push_back(
        application.Status().CurrentMessageChanged().Subscribe([this](auto&, auto) { OnPropertyChanged(u"StatusText"); }));
    subscriptions.push_back(
        application.KeepingProblemChanged().Subscribe([this](auto&, auto) { OnPropertyChanged(u"StatusText"); }));
    subscriptions.push_back(
        application.Documents().CollectionChanged().Subscribe([this](auto&, auto&) { UpdateOpenDocuments(); }));
    subscriptions.push_back(editor.ViewSelectionChanged().Subscribe([this](auto&, auto&) { OnSelectionChanged(); }));
    subscriptions.push_back(editor.DocumentTextChanged().Subscribe([this](auto&, auto&) { RequeryUndo(); }));
}

void EditorPageViewModel::OnConstructed() {
    ObservableObject::OnConstructed();
    UpdateOpenDocuments();
    ShowSelectedDocument().Forget();
}

EditorPageViewModel::Command EditorPageViewModel::MakePaletteCommand(PaletteMode mode, bool needsDocument) {
    return Make<DelegateCommand>([this, mode](auto&) { paletteRequested.Raise(*this, mode); },
                                 [this, needsDocument](auto&) { return !needsDocument || HasDocument(); });
}

EditorPageViewModel::Command EditorPageViewModel::MakeSideBarCommand(SideBarRequest request) {
    return Make<DelegateCommand>([this, request](auto&) { sideBarRequested.Raise(*this, request); });
}

EditorPageViewModel::Command EditorPageViewModel::CreateEditActionCommandWrapper(Ref<editor::EditActionBase> action) {
    return Make<DelegateCommand>(
        RefTo(this), [this, action](auto&) { editor.ActiveView()->ExecuteEditAction(*action); },
        [this, action](auto&) { return HasDocument() && action->CanExecute(*editor.ActiveView()); });
}

// --- Documents

base::Task<> EditorPageViewModel::ShowSelectedDocument() {
    auto keep = RefTo(this);
    auto document = application.SelectedDocument();
    if (document == shownDocument) co_return;
    std::u16string notice;
    {
        std::optional<platform::ViewContext::KeyPause> pause;
        if (document && !document->IsLoaded()) {
            pause.emplace(*platform::ViewContext::Current());
            try {
                notice = co_await document->LoadAsync();
            } catch (const std::exception&) {
                notice = base::DescribeException(std::current_exception());
            }
        }
        // Meanwhile the user may have gone on to another one.
        if (document == application.SelectedDocument()) {
            !document || document->IsLoaded() ? Show(document) : application.SetSelectedDocument(shownDocument);
        }
    }
    // Only now, since the keys that answer it would wait as well.
    if (!notice.empty()) co_await application.Dialog().OpenMessageAsync(document->Name(), notice);
}

void EditorPageViewModel::Show(Ref<Document> document) {
    SaveDocumentViewData();
    shownDocument = std::move(document);
    documentChanged = {};
    if (HasDocument()) {
        documentChanged = shownDocument->PropertyChanged().Subscribe(
            [this](auto&, const base::PropertyChangedEventArgs& arguments) { OnDocumentChanged(arguments.propertyName); });
        LoadDocumentViewData();
    } else {
        editor.SetDocument(Make<editor::EditorDocument>());  // lets go of the last one
    }
    OnPropertyChanged(u"");
    Requery();
    FocusSelectedDocument();
}

void EditorPageViewModel::FocusSelectedDocument() {
    if (!passedDocument || passedDocument != application.SelectedDocument()) FocusEditor();
}

void EditorPageViewModel::SaveDocumentViewData() {
    if (!HasDocument() || isRestoring) return;
    auto view = editor.ActiveView();
    shownDocument->selection = view->Selection().PositionRange();
    shownDocument->scrollState = view->ScrollState();
}

void EditorPageViewModel::LoadDocumentViewData() {
    // The editor tells of selections while it changes its document.
    base::Temporarily restoring(isRestoring, true);
    auto selection = shownDocument->selection;
    auto scrollState = shownDocument->scrollState;
    editor.SetDocument(shownDocument->EditorDocument());
    auto view = editor.ActiveView();
    view->Selection().SelectRange(selection);
    view->Scroller().ScrollTo(scrollState);
}

void EditorPageViewModel::UpdateOpenDocuments() {
    auto& open = *openDocuments;
    const auto& all = application.Documents();
    for (int i = open.Count() - 1; i >= 0; --i) {
        if (!all.Contains(open[i])) open.RemoveAt(i);
    }
    for (const auto& document : all) {
        if (open.Contains(document)) continue;
        auto next = std::ranges::find_if(open, [&](const auto& other) {
            return base::CompareText(other->Name(), document->Name(), base::StringComparison::CurrentCultureIgnoreCase) > 0;
        });
        open.Insert(static_cast<int>(next - open.begin()), document);
    }
    OnPropertyChanged(u"OpenDocumentsTitle");
}

std::u16string EditorPageViewModel::OpenDocumentsTitle() const {
    return u"OPEN DOCUMENTS (" + base::ToText(openDocuments->Count()) + u")";
}

void EditorPageViewModel::OnDocumentChanged(std::u16string_view propertyName) {
    if (propertyName == u"FileType") OnPropertyChanged(u"AccentColor");
    OnPropertyChanged(std::u16string(propertyName) + u"Text");
    for (auto name : {u"Title", u"DocumentName", u"IsModified", u"FolderName"}) OnPropertyChanged(name);
}

void EditorPageViewModel::OnSelectionChanged() {
    SaveDocumentViewData();
    OnPropertyChanged(u"CaretText");
}

void EditorPageViewModel::Requery() {
    RequeryUndo();
    for (const auto& command : {PrintCommand, OpenGoToLineFlyoutCommand, OpenFileTypeFlyoutCommand, OpenLineEndFlyoutCommand,
                                OpenCharacterEncodingFlyoutCommand}) {
        command->RaiseCanExecuteChanged();
    }
}

void EditorPageViewModel::RequeryUndo() {
    UndoCommand->RaiseCanExecuteChanged();
    RedoCommand->RaiseCanExecuteChanged();
}

void EditorPageViewModel::FocusEditor() {
    passedDocument = nullptr;
    if (HasDocument()) editor.ActiveView()->Focus(platform::FocusState::Programmatic);
}

// --- What the page says

platform::Color EditorPageViewModel::AccentColor() const {
    return HasDocument() ? shownDocument->FileType()->PrimaryColor() : platform::Color::FromArgb(0xFFAB002B);
}

std::u16string EditorPageViewModel::StatusText() const {
    if (const auto& message = application.Status().CurrentMessage()) return *message;
    if (!application.KeepingProblem().empty()) return u"Unsaved texts have no backup: " + application.KeepingProblem();
    return HasDocument() ? u"Ready" : u"Create or open a document from the Explorer side bar";
}

std::u16string EditorPageViewModel::CaretText() const {
    const auto& selection = editor.ActiveView()->Selection();
    return u"Ln " + base::ToText(selection.CaretPosition().line + 1) + u"  Col " +
           base::ToText(selection.CaretDisplayCharacterColumn());
}

std::u16string EditorPageViewModel::CharacterEncodingText() const {
    return HasDocument() ? std::u16string(shownDocument->CharacterEncoding().DisplayName()) : u"";
}

std::u16string EditorPageViewModel::LineEndText() const {
    return HasDocument() ? std::u16string(LineEnd::Of(shownDocument->LineEnd()).name) : u"";
}

std::u16string EditorPageViewModel::FileTypeText() const {
    return HasDocument() ? shownDocument->FileType()->Name() : u"";
}

std::u16string EditorPageViewModel::Title() const {
    if (!HasDocument()) return u"Veltramond";
    return (shownDocument->IsModified() ? u"\u2022 " : u"") + shownDocument->Name() + u" - Veltramond";
}

std::u16string EditorPageViewModel::FolderName() const {
    if (!HasDocument() || !shownDocument->HasFile()) return u"";
    std::u16string folder = shownDocument->FolderPath();
    const char* home = std::getenv("HOME");
    std::u16string ownFolder = home ? base::FromPath(home) : u"";
    bool isOwn = !ownFolder.empty() && folder.starts_with(ownFolder) &&
                 (folder.size() == ownFolder.size() || folder[ownFolder.size()] == u'/');
    return isOwn ? u"~" + folder.substr(ownFolder.size()) : folder;
}

// --- Lines

int EditorPageViewModel::MaximumLineNumber() const {
    return editor.ActiveView()->CurrentSnapshot()->Lines().Count();
}

void EditorPageViewModel::GoTo(int lineNumber) {
    if (!HasDocument()) return;
    if (lineNumber < 1 || lineNumber > MaximumLineNumber()) {
        application.Status().ReportStatus(u"Enter valid line number (1-" + base::ToText(MaximumLineNumber()) + u")");
        return;
    }
    text::TextPosition position(lineNumber - 1, 0);
    auto view = editor.ActiveView();
    view->Selection().SetCaretPosition(position);
    view->Scroller().EnsureVisible(position, true);
    FocusEditor();
}

}  // namespace veltramond::app
