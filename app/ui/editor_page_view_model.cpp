/*
 * Keeps the editor in step with the document selected in the application and turns the wishes of
 * the user into commands, requests to the page and status messages. A new selection goes through
 * ShowSelectedDocument, which reads the file if need be, and then through Show, which stores the
 * caret and scroll state of the last document, fills the editor and tells bindings and commands.
 * While a file is being read, shownDocument lags behind the application's selected document, so it
 * matters which of the two a method asks. Search results come back through an editor event, not
 * from the search call.
 */
#include "app/ui/editor_page_view_model.h"

#include "app/ui/document_printing.h"
#include "app/ui/flyouts/vertical_flyout.h"
#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"
#include "veltramond/base/disk_work.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/base/home_folder.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/editing/search_actions.h"
#include "veltramond/editor/outlining/outlining_source.h"
#include "veltramond/editor/search/editor_view_searcher.h"
#include "veltramond/editor/search/incremental_search.h"
#include "veltramond/editor/view/editor_view.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/platform/automation/announcement.h"
#include "veltramond/platform/automation/automation_peer.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/text/model/text_statistics.h"
#include "veltramond/text/model/undo_history.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace veltramond::app {

using base::Make;
using base::Ref;
using text::SearchOperationType;
using ui::DelegateCommand;

// Uses the group signs of the current culture and no decimals, so 1234567 becomes "1,234,567" in
// an English culture.
static std::u16string Grouped(int32_t count) {
    return base::FormatNumber(count, u"N0", base::Culture::Current());
}

// The command lambdas read the members when they run, which is why they write this->application
// and this->editor: the plain names would mean the constructor's parameters, which they do not
// capture. The side bars do not exist yet at this point; OnConstructed makes them.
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
      ShareCommand(
          Make<DelegateCommand>([this](auto&) { ShareAsync(this->application, this->editor, shownDocument).Forget(); },
                                [this](auto&) { return HasDocument(); })),
      NoOpCommand(Make<DelegateCommand>([](auto&) {}, [this](auto&) { return HasDocument(); })),
      DuplicateCommand(Make<DelegateCommand>(
          [this](auto&) { this->editor.ActiveView()->ExecuteEditAction(*editor::EditorCommands::Duplicate()); },
          [this](auto&) { return HasDocument(); })),
      ExecuteEditActionCommand(Make<DelegateCommand>(
          [this](const base::Value& action) {
              this->editor.ActiveView()->ExecuteEditAction(*base::As<editor::EditActionBase>(action.Object()));
          },
          [this](const base::Value& parameter) {
              // A parameter that holds no edit action makes the command unavailable. The action
              // above dereferences the same cast untested, so it relies on this condition having
              // been asked first.
              auto action = base::As<editor::EditActionBase>(parameter.Object());
              return action && HasDocument() && action->CanExecute(*this->editor.ActiveView());
          })),
      GoToCommand(Make<DelegateCommand>(
          [this](const base::Value& line) { GoTo(base::FormatValue(line, u"", base::Culture::Current())); })),
      FindNextCommand(MakeSearchCommand(SearchOperationType::FindNext, false)),
      FindPreviousCommand(MakeSearchCommand(SearchOperationType::FindNext, true)),
      FindNextSelectedCommand(
          Make<DelegateCommand>([this](auto&) { FindSelected(); }, [this](auto&) { return HasDocument(); })),
      ReplaceNextCommand(MakeSearchCommand(SearchOperationType::ReplaceNext, false)),
      ReplaceAllCommand(MakeSearchCommand(SearchOperationType::ReplaceAll, false)),
      ReplaceInAllDocumentsCommand(Make<DelegateCommand>(
          [this](auto&) { ReplaceInAllDocuments().Forget(); },
          [this](auto&) { return HasDocument() && !this->application.SearchOptions()->FindText().empty(); })),
      ToggleSideBarCommand(Make<DelegateCommand>([this](auto&) { toggleSideBarRequested.Raise(*this, nullptr); })),
      ActivateExplorerSideBarCommand(MakeSideBarCommand({SideBarKind::Explorer})),
      ActivateSearchSideBar(MakeSideBarCommand({SideBarKind::Search})),
      ActivateSearchSideBarWithFindCommand(MakeSideBarCommand({SideBarKind::Search, false})),
      ActivateSearchSideBarWithReplaceCommand(MakeSideBarCommand({SideBarKind::Search, true})),
      ActivateSettingsSideBarCommand(MakeSideBarCommand({SideBarKind::Settings})),
      ActivateHelpSideBarCommand(MakeSideBarCommand({SideBarKind::Help})),
      OpenNewDocumentFlyoutCommand(Make<DelegateCommand>([this](auto&) { newDocumentRequested.Raise(*this, nullptr); })),
      OpenGoToFileFlyoutCommand(MakePaletteCommand(AutoCompleteMode::GoToFile, false)),
      OpenCommandsFlyoutCommand(MakePaletteCommand(AutoCompleteMode::Command, false)),
      OpenGoToLineFlyoutCommand(MakePaletteCommand(AutoCompleteMode::GoToLine, true)),
      OpenFileTypeFlyoutCommand(MakePaletteCommand(AutoCompleteMode::FileType, true)),
      OpenLineEndFlyoutCommand(MakePaletteCommand(AutoCompleteMode::LineEnd, true)),
      OpenCharacterEncodingFlyoutCommand(MakePaletteCommand(AutoCompleteMode::CharacterEncoding, true)),
      application(application),
      editor(editor) {
    // The handlers capture this without holding a reference, so the subscriptions are kept in a
    // member and end with the view model.
    subscriptions.push_back(
        application.PropertyChanged().Subscribe([this](auto&, const base::PropertyChangedEventArgs& arguments) {
            if (arguments.propertyName == u"SelectedDocument") ShowSelectedDocument().Forget();
        }));
    subscriptions.push_back(application.SelectedDocumentFocusRequested().Subscribe([this](auto&, auto) {
        VerticalFlyout::EnsureLastFlyoutClosed();
        FocusSelectedDocument();
    }));
    subscriptions.push_back(
        application.Status().CurrentMessageChanged().Subscribe([this](auto&, auto) { OnPropertyChanged(u"StatusText"); }));
    // The same message again leaves StatusText as it was, so no property change would tell of it.
    // It is announced directly for users of a screen reader.
    subscriptions.push_back(application.Status().CurrentMessageRepeated().Subscribe([this](auto& status, auto) {
        platform::Announce(*this->editor.ActiveView(), status.CurrentMessage().value_or(u""));
    }));
    subscriptions.push_back(
        application.KeepingProblemChanged().Subscribe([this](auto&, auto) { OnPropertyChanged(u"StatusText"); }));
    subscriptions.push_back(editor.ViewSelectionChanged().Subscribe([this](auto&, auto&) { OnSelectionChanged(); }));
    subscriptions.push_back(editor.ActiveViewChanged().Subscribe([this](auto&, auto&) { OnSelectionChanged(); }));
    // A new split starts without the highlighting that the other views have been given.
    subscriptions.push_back(editor.ViewSplitAdded().Subscribe([this](auto&, auto&) { MarkMatches(); }));
    subscriptions.push_back(editor.DocumentTextChanged().Subscribe([this](auto&, auto&) { RequeryUndo(); }));
    // Whether the text can fold depends on the language, which may change with the document or
    // while it stays open.
    subscriptions.push_back(editor.DocumentChanged().Subscribe([this](auto&, auto&) { UpdateOutliningMargin(); }));
    subscriptions.push_back(editor.DocumentLanguageChanged().Subscribe([this](auto&, auto&) { UpdateOutliningMargin(); }));
    subscriptions.push_back(editor.ViewSearch().Subscribe(
        [this](auto&, const editor::EditorViewSearchEventArgs& arguments) { TellSearchResult(arguments.resultSet); }));
    subscriptions.push_back(
        editor.ViewIsIncrementalSearchActiveChanged().Subscribe([this](auto&, auto&) { OnIncrementalSearchChanged(); }));
    subscriptions.push_back(application.SearchOptions()->PropertyChanged().Subscribe(
        [this](auto&, const base::PropertyChangedEventArgs& arguments) { OnSearchOptionChanged(arguments.propertyName); }));
    subscriptions.push_back(
        application.EditorOptions()->Changed().Subscribe([this](auto&, const platform::PropertyChange& change) {
            if (change.property == EditorOptions::IsSearchMatchHighlightingEnabledProperty()) MarkMatches();
        }));
}

// Needed before the search commands and side bar requests can work, because they use sideBarSearch
// and the list filled here.
void EditorPageViewModel::OnConstructed() {
    ObservableObject::OnConstructed();
    sideBarExplorer = Make<SideBarExplorerViewModel>(*this);
    sideBarSearch = Make<SideBarSearchViewModel>(*this);
    sideBarSettings = Make<SideBarSettingsViewModel>(*this);
    sideBarHelp = Make<SideBarHelpViewModel>(*this);
    for (const Ref<SideBarViewModelBase>& sideBar :
         std::initializer_list<Ref<SideBarViewModelBase>>{sideBarExplorer, sideBarSearch, sideBarSettings, sideBarHelp}) {
        sideBars->Add(sideBar);
    }
    // The subscription hears only of later changes, so a document that was selected before is
    // fetched here. With none selected, this returns at once.
    ShowSelectedDocument().Forget();
}

// Raises a request only; opening the flyout is up to whoever listens. With needsDocument false the
// command stays available on an empty page, as for going to a file, while going to a line needs a
// text.
EditorPageViewModel::Command EditorPageViewModel::MakePaletteCommand(AutoCompleteMode mode, bool needsDocument) {
    return Make<DelegateCommand>([this, mode](auto&) { paletteRequested.Raise(*this, mode); },
                                 [this, needsDocument](auto&) { return !needsDocument || HasDocument(); });
}

EditorPageViewModel::Command EditorPageViewModel::MakeSideBarCommand(SideBarRequest request) {
    return Make<DelegateCommand>([this, request](auto&) { ActivateSideBar(request); });
}

// The command belongs to the caller and is given a reference to the view model, unlike the member
// commands. A member command that held such a reference would form a cycle with its owner.
EditorPageViewModel::Command EditorPageViewModel::CreateEditActionCommandWrapper(Ref<editor::EditActionBase> action) {
    return Make<DelegateCommand>(
        RefTo(this), [this, action](auto&) { editor.ActiveView()->ExecuteEditAction(*action); },
        [this, action](auto&) { return HasDocument() && action->CanExecute(*editor.ActiveView()); });
}

// --- Documents

base::Task<> EditorPageViewModel::ShowSelectedDocument() {
    // The callers forget the task, so it must keep the view model alive itself across the waits.
    auto keep = RefTo(this);
    auto document = application.SelectedDocument();
    // Covers a return to the shown document while another is being read. With A shown, choosing B
    // and then A again ends the second call here, and the first call later finds that B is neither
    // shown nor selected and leaves the editor alone.
    if (document == shownDocument) co_return;
    // With nothing shown, both properties follow the selected document, which has just changed.
    // They are told before the reading starts, not after it.
    if (!shownDocument) {
        for (auto name : {u"AccentColor", u"ReadyMessage"}) OnPropertyChanged(name);
    }
    std::u16string notice;
    {
        // Keys typed during the reading are held back rather than going into the text of the last
        // document. The pause ends with this block, hence before the dialog below, or earlier if
        // the disk gives no answer.
        std::optional<platform::ViewContext::KeyPause> pause;
        if (document && !document->IsLoaded()) {
            pause.emplace(*platform::ViewContext::Current());
            auto loading = document->LoadAsync();
            // Gives false when the reading seems stuck. That does not stop it: the same task is
            // awaited again below, however long it takes.
            auto answering = base::EndsUnlessStuck(loading, {document->Source()});
            bool hasAnswer = co_await answering;
            if (!hasAnswer) {
                // The keys are free for all other documents, and the page says what it waits for.
                if (document == application.SelectedDocument()) Show(document);
                pause.reset();
            }
            // A reading that throws is treated like one that returns a notice: both end up in the
            // dialog, and IsLoaded decides what happens to the page.
            try {
                notice = co_await loading;
            } catch (const std::exception&) {
                notice = base::DescribeException(std::current_exception());
            }
        }
        // Meanwhile the user may have gone on to another one.
        if (document && document == shownDocument && document->IsLoaded()) {
            // A stuck document was shown before its text came. Calling Show again would first
            // store the view's present caret and scroll state over those kept in the document.
            LoadDocumentViewData();
        } else if (document == application.SelectedDocument()) {
            // A document that could not be read gives up the selection to another one, which
            // starts this method afresh through PropertyChanged. If the user has already chosen
            // something else, neither branch runs, since that choice has its own call.
            !document || document->IsLoaded() ? Show(document) : application.SetSelectedDocument(FindOtherThan(document));
        }
    }
    // Only now, since the keys for the text would wait until it is answered.
    if (!notice.empty()) co_await application.Dialog().TellAboutFileAsync(document->Name(), notice);
}

// Prefers what costs no reading: the document still on the page, then the first loaded one, then
// the one after the unreadable. With three unread documents and nothing shown, a failure at index
// 1 leads to index 2, and a failure there to null, which empties the page.
Ref<Document> EditorPageViewModel::FindOtherThan(const Ref<Document>& unreadable) const {
    const auto& documents = application.Documents();
    if (documents.Contains(shownDocument)) return shownDocument;
    auto loaded = std::ranges::find_if(documents, &Document::IsLoaded, &Ref<Document>::operator*);
    if (loaded != documents.end()) return *loaded;
    // Forward only, so that it ends when none can be read.
    int next = documents.IndexOf(unreadable) + 1;
    return next < documents.Count() ? documents[next] : nullptr;
}

// The order matters: the view state is saved into shownDocument, so this must happen before the
// member is replaced.
void EditorPageViewModel::Show(Ref<Document> document) {
    SaveDocumentViewData();
    shownDocument = std::move(document);
    // Ends the subscription to the last document, also when no new one follows, so that its
    // changes no longer reach the page.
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
    // The keys stay where they are, but the text has another name.
    auto view = editor.ActiveView();
    // Tested in this order so that a peer is made only if an assistive program listens and the
    // text has the focus.
    auto peer = platform::AutomationPeer::ListenerExists() && view->HasFocus() ? view->GetOrCreateAutomationPeer() : nullptr;
    if (peer) peer->RaiseAutomationEvent(platform::AutomationEvents::FocusChanged);
}

// The document noted in passedDocument may be selected without taking the keyboard from where it
// is. For a different document, or with none noted, the focus goes to the text.
void EditorPageViewModel::FocusSelectedDocument() {
    if (!passedDocument || passedDocument != application.SelectedDocument()) FocusEditor();
}

// Runs at each selection change as well as before a switch. A document that is not loaded has no
// caret worth keeping, and during a restore the view reports passing states that would overwrite
// the stored one.
void EditorPageViewModel::SaveDocumentViewData() {
    if (!HasDocument() || !shownDocument->IsLoaded() || isRestoring) return;
    auto view = editor.ActiveView();
    shownDocument->selection = view->Selection().CopyRanges();
    shownDocument->scrollState = view->ScrollState();
}

void EditorPageViewModel::LoadDocumentViewData() {
    // The editor tells of selections while it changes its document.
    base::Temporarily restoring(isRestoring, true);
    // Both values are taken before the editor receives the document, as that already moves the
    // caret.
    auto ranges = shownDocument->selection;
    auto scrollState = shownDocument->scrollState;
    editor.SetDocument(shownDocument->EditorDocument());
    auto view = editor.ActiveView();
    auto& selection = view->Selection();
    selection.SelectRange(ranges->Primary(),
                          ranges->IsBlock() ? editor::SelectionModes::Block : editor::SelectionModes::ContinuousStream);
    // A single range is complete by now. With several, the whole list replaces it, and
    // PrimaryIndex tells which of them leads.
    if (ranges->Count() > 1) {
        std::vector<text::TextPositionRange> all;
        for (int i = 0; i < ranges->Count(); ++i) all.push_back((*ranges)[i]);
        selection.SelectRanges(std::move(all), ranges->PrimaryIndex());
    }
    // Comes last, so that scrolling caused by the selection cannot undo it.
    view->Scroller().ScrollTo(scrollState);
}

// The text properties are found by name: a change of "LineEnd" is passed on as "LineEndText", and
// "FileType" as "FileTypeText". Renaming a property on one side alone breaks the update without an
// error. The names in the loop below are raised for whatever has changed.
void EditorPageViewModel::OnDocumentChanged(std::u16string_view propertyName) {
    if (propertyName == u"FileType") OnPropertyChanged(u"AccentColor");
    OnPropertyChanged(std::u16string(propertyName) + u"Text");
    for (auto name : {u"Title", u"DocumentName", u"IsModified", u"FolderName", u"ReadyMessage"}) OnPropertyChanged(name);
}

void EditorPageViewModel::OnSelectionChanged() {
    SaveDocumentViewData();
    OnPropertyChanged(u"CaretText");
}

// A language without an outliner service cannot fold, so the margin would stay empty and is
// hidden.
void EditorPageViewModel::UpdateOutliningMargin() {
    bool canFold = editor.Document()->Language()->GetService<editor::IOutliner>() != nullptr;
    SetProperty(isOutliningMarginVisible, canFold, u"IsOutliningMarginVisible");
}

// The commands do not watch shownDocument, so Show has to call this after replacing it.
void EditorPageViewModel::Requery() {
    RequeryUndo();
    for (const auto& command : {NoOpCommand, FindNextCommand, FindPreviousCommand, FindNextSelectedCommand,
                                ReplaceNextCommand, ReplaceAllCommand, PrintCommand, ShareCommand, OpenGoToLineFlyoutCommand,
                                OpenFileTypeFlyoutCommand, OpenLineEndFlyoutCommand, OpenCharacterEncodingFlyoutCommand}) {
        command->RaiseCanExecuteChanged();
    }
}

// Runs at each change of the text and is therefore kept to the commands whose answer typing can
// alter. Edit actions belong here because they decide by the state of the view.
void EditorPageViewModel::RequeryUndo() {
    ExecuteEditActionCommand->RaiseCanExecuteChanged();
    UndoCommand->RaiseCanExecuteChanged();
    RedoCommand->RaiseCanExecuteChanged();
}

// Going to the text ends the exception made for passedDocument, even when there is no document to
// focus, so later selections take the focus again.
void EditorPageViewModel::FocusEditor() {
    passedDocument = nullptr;
    if (HasDocument()) editor.ActiveView()->Focus(platform::FocusState::Programmatic);
}

// --- What the page says

platform::Color EditorPageViewModel::AccentColor() const {
    // One that is being read is there already.
    const auto& document = HasDocument() ? shownDocument : application.SelectedDocument();
    return document ? document->FileType()->PrimaryColor() : platform::Color::FromArgb(0xFFAB002B);
}

// A current message covers the backup problem, which appears again once the message has gone. The
// constructor raises StatusText for changes of either source.
std::u16string EditorPageViewModel::StatusText() const {
    if (const auto& message = application.Status().CurrentMessage()) return *message;
    if (!application.KeepingProblem().empty()) return u"Unsaved texts have no backup: " + application.KeepingProblem();
    return {};
}

std::u16string EditorPageViewModel::ReadyMessage() const {
    // The selected file is still being read, so neither an invitation to open one nor "Ready"
    // would be true.
    if (!HasDocument() && application.SelectedDocument()) return {};
    if (!HasDocument()) return u"Create or open a document from the Explorer side bar";
    switch (shownDocument->OthersChange()) {
        case OthersChange::Written:
            return u"Another program has changed this file";
        case OthersChange::Deleted:
            return u"This file was deleted";
        default:
            return u"Ready";
    }
}

std::u16string EditorPageViewModel::CaretText() const {
    const auto& selection = editor.ActiveView()->Selection();
    // Lines count from zero in the text and from one for the reader, so a caret in the first line
    // gives "Ln 1". The display column is used as it comes.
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

// A document without a file has no folder to name. For one whose disk is stuck, the folder is
// where the user reads the reason for the wait.
std::u16string EditorPageViewModel::FolderName() const {
    if (!HasDocument() || !shownDocument->HasFile()) return u"";
    auto folder = base::ShortenPath(shownDocument->File().Path().parent_path());
    return shownDocument->IsStuck() ? folder + u" does not answer" : folder;
}

// --- Side bars

void EditorPageViewModel::ActivateSideBar(SideBarRequest request) {
    // Must come before the flyout closes and the side bar is activated: TakeFindText looks at the
    // selection only while the text has the focus.
    if (request.kind == SideBarKind::Search) {
        TakeFindText();
        // Only a request that carries a value changes the replace part: false folds it, true
        // unfolds it, and the plain search request leaves it as the user had it.
        if (request.isReplacing) sideBarSearch->SetIsExpanded(*request.isReplacing);
    }
    VerticalFlyout::EnsureLastFlyoutClosed();
    for (const auto& sideBar : *sideBars) {
        if (sideBar->Kind() == request.kind) sideBar->SetIsActive(true);
    }
    sideBarRequested.Raise(*this, request);
}

// Highlighting depends on whether the search side bar is current, so the marks are renewed, but
// only if the kind has really changed.
void EditorPageViewModel::SetCurrentSideBarKind(SideBarKind value) {
    if (SetProperty(currentSideBarKind, value, u"CurrentSideBarKind")) MarkMatches();
}

// The given side bar wins. Without one, the first selected in the list counts, and with none
// selected the kind becomes None.
void EditorPageViewModel::UpdateCurrentSideBarKind(const SideBarViewModelBase* sideBar) {
    auto selected = std::ranges::find_if(*sideBars, [](const auto& each) { return each->IsSelected(); });
    if (!sideBar && selected != sideBars->end()) sideBar = selected->get();
    SetCurrentSideBarKind(sideBar ? sideBar->Kind() : SideBarKind::None);
}

// --- Find and replace

EditorPageViewModel::Command EditorPageViewModel::MakeSearchCommand(SearchOperationType operation, bool searchUp) {
    return Make<DelegateCommand>(
        [this, operation, searchUp](auto&) {
            // The direction lives in the shared options, so it is written before each search.
            // Otherwise finding the next match after a search upwards would go up again.
            application.SearchOptions()->SetSearchUp(searchUp);
            Search(operation).Forget();
        },
        [this](auto&) { return HasDocument() && !application.SearchOptions()->FindText().empty(); });
}

static constexpr std::u16string_view NotFound = u"Find text not found";

// One replacement in one document gives "1 replacement made"; 1200 in three give "1,200
// replacements made in 3 documents" in an English culture. The documents are mentioned only from
// two on.
static std::u16string DescribeReplacements(int32_t count, int32_t documentCount) {
    std::u16string text = Grouped(count) + (count == 1 ? u" replacement made" : u" replacements made");
    return documentCount > 1 ? text + u" in " + Grouped(documentCount) + u" documents" : text;
}

base::Task<> EditorPageViewModel::Search(SearchOperationType operation) {
    auto keep = RefTo(this);
    // Success is not reported here, since the editor's ViewSearch event brings the result to
    // TellSearchResult. Only a failure becomes a status message at this place.
    try {
        auto searching = editor.ActiveView()->Searcher().SearchAsync(operation, *application.SearchOptions());
        co_await searching;
    } catch (const base::Exception& exception) {
        application.Status().ReportStatus(exception.Message());
    }
}

base::Task<> EditorPageViewModel::ReplaceInAllDocuments() {
    auto keep = RefTo(this);
    // A copy, so that typing in the search side bar during the waits does not change the search
    // halfway through the documents.
    auto options = Make<editor::EditorSearchOptions>(*application.SearchOptions());
    int32_t count = 0;
    int32_t documentCount = 0;
    std::u16string message;
    try {
        // The list is copied because documents may be opened or closed while this waits, which
        // would upset a loop over the live collection.
        for (const auto& document : std::vector(application.Documents().begin(), application.Documents().end())) {
            auto notice = co_await document->LoadAsync();
            if (!notice.empty()) co_await application.Dialog().TellAboutFileAsync(document->Name(), notice);
            int32_t replaced = co_await document->ReplaceAllAsync(options);
            count += replaced;
            // Adds one only for a document in which something was replaced, so the message leaves
            // out those without a match.
            documentCount += replaced > 0;
        }
    } catch (const std::exception&) {
        // A failure ends the run. Replacements made before it remain, and the status shows the
        // error instead of their number.
        message = base::DescribeException(std::current_exception());
    }
    if (message.empty()) message = count == 0 ? std::u16string(NotFound) : DescribeReplacements(count, documentCount);
    application.Status().ReportStatus(std::move(message));
}

// Takes the selection or, with none, the word at the caret, and makes it the find text of the side
// bar too.
void EditorPageViewModel::FindSelected() {
    auto& view = *editor.ActiveView();
    bool isWord = view.Selection().IsZeroLength();
    auto text = isWord ? view.GetCurrentWordText() : view.SelectedText();
    // Blanks at the caret are no word to look for, but blanks that were selected on purpose are
    // searched.
    if (text.empty() || (isWord && base::Trim(text).empty())) return;
    auto& options = *application.SearchOptions();
    options.SetSearchUp(false);
    options.SetFindText(std::move(text));
    // The text is meant literally and in whatever case, so the options left from an earlier search
    // are switched off, including the regular expression pattern below.
    options.SetMatchCase(false);
    options.SetMatchWholeWord(false);
    sideBarSearch->SetIsRegexSearchPatternProviderActive(false);
    Search(SearchOperationType::FindNext).Forget();
}

void EditorPageViewModel::TakeFindText() {
    auto& view = *editor.ActiveView();
    // A caret beside a semicolon is no reason to forget the last search.
    bool isTextMeant =
        !view.Selection().IsZeroLength() || std::ranges::any_of(view.GetCurrentWordText(), base::IsLetterOrDigit);
    // When the keys are elsewhere, such as in a side bar, the find text there stays as it is.
    if (view.HasFocus() && isTextMeant) editor::SearchActionBase::TakeFindText(view);
}

// Sets or clears the marks according to the present state, without remembering the last one. It
// must therefore be called whenever an input changes: the current side bar, the option, the views
// or the incremental search.
void EditorPageViewModel::MarkMatches() {
    bool isSearching =
        currentSideBarKind == SideBarKind::Search && application.EditorOptions()->IsSearchMatchHighlightingEnabled();
    for (const auto& view : editor.Views()) {
        if (editor.IncrementalSearch().IsActiveIn(*view)) continue;  // it marks its own
        view->SetHighlightedResultSearchOptions(isSearching ? application.SearchOptions() : nullptr);
    }
}

void EditorPageViewModel::OnSearchOptionChanged(std::u16string_view propertyName) {
    // Neither property affects whether a search command can run, and the search commands
    // themselves set SearchUp each time.
    if (propertyName == u"ReplaceText" || propertyName == u"SearchUp") return;
    for (const auto& command : {FindNextCommand, FindNextSelectedCommand, FindPreviousCommand, ReplaceAllCommand,
                                ReplaceInAllDocumentsCommand, ReplaceNextCommand}) {
        command->RaiseCanExecuteChanged();
    }
    sideBarSearch->UpdateSearchOptionsDescription();
}

/// Else it would come over the text: then the status bar shows what is looked for.
static bool IsBesideText(const SideBarViewModelBase& sideBar) {
    return sideBar.State() == docking::DockingWindowState::Docked;
}

void EditorPageViewModel::OnIncrementalSearchChanged() {
    if (editor.IncrementalSearch().IsActive()) {
        if (IsBesideText(*sideBarSearch)) {
            sideBarSearch->SetIsSelected(true);
        } else {
            application.Status().ReportStatus(u"Incremental search");
        }
    }
    // Needed at the end of an incremental search too: the view it ran in was skipped until then
    // and now gets the common highlighting back.
    MarkMatches();
}

void EditorPageViewModel::TellSearchResult(const text::SearchResultSet& resultSet) {
    auto count = resultSet.results.Count();
    const auto& searched = *resultSet.options;
    bool isIncremental = resultSet.operationType == SearchOperationType::FindNextIncremental;
    // An incremental search runs on options of its own. They are copied into the shared ones so
    // that finding the next match carries on with the same text and the side bar shows it.
    if (isIncremental) {
        auto& options = *application.SearchOptions();
        options.SetFindText(searched.FindText());
        options.SetMatchCase(searched.MatchCase());
        options.SetMatchWholeWord(searched.MatchWholeWord());
        sideBarSearch->SetIsRegexSearchPatternProviderActive(searched.PatternProvider() ==
                                                             text::SearchPatternProviders::RegularExpression());
    }
    auto& status = application.Status();
    if (count > 0 && status.CurrentMessage() == NotFound) status.ReportStatus(u"");  // that was another text
    if (count == 0) {
        // An empty incremental search has nothing to look for yet, so finding nothing is no
        // failure.
        if (!isIncremental || !searched.FindText().empty()) status.ReportStatus(std::u16string(NotFound));
    } else if (resultSet.operationType == SearchOperationType::ReplaceAll) {
        status.ReportStatus(DescribeReplacements(count, 1));
    } else if (isIncremental && !IsBesideText(*sideBarSearch)) {
        application.Status().ReportStatus(u"Incremental search: " + searched.FindText());
    }
}

// --- How long the text is

void EditorPageViewModel::UpdateStatistics() {
    // Makes the results of word counts still running out of date, also when no new count follows.
    ++statisticsRequest;
    Ref<text::TextSnapshot> snapshot;
    int32_t lineCount = 0;
    int32_t characterCount = 0;
    if (HasDocument()) {
        snapshot = shownDocument->EditorDocument()->CurrentSnapshot();
        lineCount = snapshot->Lines().Count();
        characterCount = snapshot->Length();
        // The snapshot counts a line break as one character, while these files store two. Three
        // lines of two characters have length 8 in the snapshot and 8 + 2 = 10 in the file, as the
        // last line has no break.
        if (shownDocument->LineEnd() == text::LineTerminator::CarriageReturnNewline) characterCount += lineCount - 1;
    }
    SetProperty(statisticTotalLineCount, Grouped(lineCount), u"StatisticTotalLineCount");
    SetProperty(statisticTotalCharacterCount, Grouped(characterCount), u"StatisticTotalCharacterCount");
    // The words take longer than the other two numbers, so a placeholder stands there until
    // CountWords replaces it.
    SetProperty(statisticTotalWordCount, snapshot ? std::u16string(CalculatingText) : Grouped(0),
                u"StatisticTotalWordCount");
    constexpr int32_t TooLong = 1'000'000;
    if (snapshot && snapshot->Length() < TooLong) CountWords(snapshot).Forget();
}

base::Task<> EditorPageViewModel::CountWords(Ref<text::TextSnapshot> snapshot) {
    auto keep = RefTo(this);
    // Taken before the wait. If this is 5 and UpdateStatistics runs meanwhile, the member becomes
    // 6 and the late result is dropped.
    int request = statisticsRequest;
    // The work on the other thread holds its own reference to the snapshot and does not touch the
    // view model, so the user can go on typing. The property is set only after the wait.
    auto counting = base::RunOnThreadPool([snapshot] { return snapshot->GetTextStatistics().words; });
    int32_t count = co_await counting;
    // Meanwhile somebody may have asked about another text.
    if (request == statisticsRequest) SetProperty(statisticTotalWordCount, Grouped(count), u"StatisticTotalWordCount");
}

// --- Lines

int EditorPageViewModel::MaximumLineNumber() const {
    return editor.ActiveView()->CurrentSnapshot()->Lines().Count();
}

// Both numbers count from one, as the status bar shows them, and are turned into positions from
// zero below.
void EditorPageViewModel::GoTo(int lineNumber, int character) {
    if (!HasDocument()) return;
    // This also refuses the 0 that the overload for text passes on when it could not read a line
    // number.
    if (lineNumber < 1 || lineNumber > MaximumLineNumber()) {
        application.Status().ReportStatus(u"Enter valid line number (1-" + base::ToText(MaximumLineNumber()) + u")");
        return;
    }
    auto view = editor.ActiveView();
    int length = view->CurrentSnapshot()->Lines()[lineNumber - 1].Length();
    // A character outside the line is moved to its nearest end instead of being refused: 50 in a
    // line of length 10 gives offset 10, and 0 gives offset 0.
    text::TextPosition position(lineNumber - 1, std::clamp(character - 1, 0, length));
    view->Selection().SetCaretPosition(position);
    view->Scroller().EnsureVisible(position, true);
    FocusEditor();
}

void EditorPageViewModel::GoTo(std::u16string_view place) {
    auto parse = [](std::u16string_view number) {
        return base::ParseInteger<int>(number, base::NumberStyles::Integer, base::Culture::Current());
    };
    size_t colon = std::min(place.find(u':'), place.size());
    // Without a colon, the position equals the length of the text, and one beyond it would make
    // substr throw. The limit yields an empty text instead.
    std::u16string_view character = place.substr(std::min(colon + 1, place.size()));
    GoTo(parse(place.substr(0, colon)).value_or(0), parse(character).value_or(1));
}

}  // namespace veltramond::app
