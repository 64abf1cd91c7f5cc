/*
 * Turns document actions into commands, each running a coroutine that nobody waits for. A command
 * first resolves its parameter, then lets the document manager do the work, and the result decides
 * between a line in the status bar and a dialog. Failures that come back as false are explained by
 * TellFailure; exceptions end in TellFailureOf, which wraps each run. No document state is kept
 * here: documents, selection and recent files are read from the application when needed, so
 * Requery has to be called once they change, or buttons keep showing the former state.
 */
#include "app/core/commands/document_commands.h"

#include "app/core/application_view_model.h"
#include "veltramond/base/culture.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/base/number_text.h"
#include "veltramond/platform/controls/file_dialog.h"
#include "veltramond/platform/native/clipboard.h"
#include "veltramond/platform/native/data_package.h"

#include <algorithm>

namespace veltramond::app {

using base::Value;

// The noun follows the number: 1 gives "1 document", 3 gives "3 documents". The digits are written
// as the current culture groups them.
static std::u16string CountDocuments(size_t count) {
    return base::FormatNumber(static_cast<int64_t>(count), u"N0", base::Culture::Current()) +
           (count > 1 ? u" documents" : u" document");
}

// Both lambdas hold a plain this, so the object must outlive any use of its commands, even of one
// that somebody else still references. A null canExecute leaves out the test.
template <class Function>
DocumentCommands::Command DocumentCommands::Make(Function function, bool (DocumentCommands::*canExecute)() const) {
    // Forget lets Execute return while the coroutine may still be waiting for a dialog or the
    // disk. No caller sees its exceptions, which is why it runs inside TellFailureOf.
    auto execute = [this, function](const Value& parameter) { TellFailureOf((this->*function)(parameter)).Forget(); };
    if (!canExecute) return base::Make<ui::DelegateCommand>(execute);
    return base::Make<ui::DelegateCommand>(execute, [this, canExecute](const Value&) { return (this->*canExecute)(); });
}

// Make stores only this and member pointers, so it may run before application, the last member, is
// bound. Close has no test although it concerns a document: with none open it ends the program.
DocumentCommands::DocumentCommands(ApplicationViewModel& application)
    : BrowseToOpen(Make(&DocumentCommands::BrowseToOpenAsync)),
      ClearRecentList(Make(&DocumentCommands::ClearRecentListAsync, &DocumentCommands::HasRecentFiles)),
      Close(Make(&DocumentCommands::CloseAsync)),
      CloseAll(Make(&DocumentCommands::CloseAllAsync, &DocumentCommands::HasDocuments)),
      CloseAllButThis(Make(&DocumentCommands::CloseAllButThisAsync, &DocumentCommands::HasOtherDocuments)),
      CloseUnmodified(Make(&DocumentCommands::CloseUnmodifiedAsync, &DocumentCommands::HasUnmodifiedDocuments)),
      CopyFullPath(Make(&DocumentCommands::CopyFullPathAsync, &DocumentCommands::HasDocuments)),
      New(Make(&DocumentCommands::NewAsync)),
      NewFromClipboard(Make(&DocumentCommands::NewFromClipboardAsync)),
      OpenRecent(Make(&DocumentCommands::OpenRecentAsync)),
      Save(Make(&DocumentCommands::SaveAsync, &DocumentCommands::HasDocuments)),
      SaveAll(Make(&DocumentCommands::SaveAllAsync, &DocumentCommands::HasDocuments)),
      SaveAs(Make(&DocumentCommands::SaveAsAsync, &DocumentCommands::HasDocuments)),
      SelectDocument(Make(&DocumentCommands::SelectDocumentAsync, &DocumentCommands::HasDocuments)),
      SelectNextDocument(Make(&DocumentCommands::SelectNextDocumentAsync, &DocumentCommands::HasDocuments)),
      SelectPreviousDocument(Make(&DocumentCommands::SelectPreviousDocumentAsync, &DocumentCommands::HasDocuments)),
      application(application) {}

void DocumentCommands::Requery() {
    // Exactly the commands made with a test stand here. One left out would keep its buttons as
    // they were when documents come or go.
    for (const auto& command : {ClearRecentList, CloseAll, CloseAllButThis, CloseUnmodified, CopyFullPath, Save, SaveAll,
                                SaveAs, SelectDocument, SelectNextDocument, SelectPreviousDocument}) {
        command->RaiseCanExecuteChanged();
    }
}

// A parameter that is empty or of another type falls back to the selected document. That may be
// null too, so callers check the result before use.
DocumentCommands::DocumentRef DocumentCommands::DocumentOf(const Value& parameter) const {
    auto document = base::As<Document>(parameter.Object());
    return document ? document : application.SelectedDocument();
}

bool DocumentCommands::HasDocuments() const {
    return application.Documents().Count() > 0;
}

bool DocumentCommands::HasOtherDocuments() const {
    return application.Documents().Count() > 1;
}

bool DocumentCommands::HasUnmodifiedDocuments() const {
    // all_of is true for an empty collection, so without documents the answer is no. With two
    // modified documents and one unmodified it is yes.
    return !std::ranges::all_of(application.Documents(), [](const auto& document) { return document->IsModified(); });
}

bool DocumentCommands::HasRecentFiles() const {
    return application.MostRecentlyUsed().Entries().Count() > 0;
}

base::Task<> DocumentCommands::TellFailureOf(base::Task<> command) {
    std::exception_ptr failure;
    try {
        co_await command;
    } catch (const std::exception&) {
        // A catch block cannot hold a co_await, so the exception is kept and the dialog opened
        // after the block. What does not derive from std::exception is not caught here.
        failure = std::current_exception();
    }
    if (!failure) co_return;
    application.Analytics().NotifyException(failure);
    co_await application.Dialog().OpenMessageAsync(u"Error", base::DescribeException(failure));
}

base::Task<> DocumentCommands::TellFailure(std::u16string title, std::u16string lead) {
    // Read before the first co_await, as a later operation of the manager may replace the message.
    // If it is empty, no dialog appears, so callers can come here after any false result.
    std::u16string reason = application.DocumentManager().LastErrorMessage();
    if (!reason.empty()) co_await application.Dialog().OpenMessageAsync(std::move(title), lead + u"\n" + reason);
}

// --- Opening

base::Task<> DocumentCommands::BrowseToOpenAsync(Value) {
    auto files = co_await platform::FileDialog::OpenFilesAsync(application.DocumentManager().SettingsForOpening());
    co_await application.DocumentManager().OpenMultipleAsync(files);
}

base::Task<> DocumentCommands::OpenRecentAsync(Value parameter) {
    auto file = base::As<RecentFile>(parameter.Object());
    if (!file) co_return;
    const auto* encoding = CharacterEncoding::FromName(file->EncodingName()).GetEncoding();
    size_t group = application.Status().StartGroup(u"Opening document '" + file->Name() + u"'...");
    bool isOpen = co_await application.DocumentManager().OpenAsync(file->Path(), encoding);
    if (isOpen) {
        application.Status().StopGroup(group, u"Document '" + file->Name() + u"' opened");
        co_return;
    }
    application.Status().StopGroup(group);
    co_await TellFailure(u"Document Open Error", u"The file was unable to be opened:");
    application.Status().ReportStatus(u"Document removed from recent list");
    // The entry goes after any failed opening, even if TellFailure had no reason to show, and the
    // shortened list is saved at once.
    application.MostRecentlyUsed().Remove(file->Path());
    application.SaveRecentFiles();
}

base::Task<> DocumentCommands::ClearRecentListAsync(Value) {
    if (application.MostRecentlyUsed().Clear()) {
        application.Status().ReportStatus(u"Recent document list cleared");
        application.SaveRecentFiles();
    }
    // Nothing is awaited here; co_return is what makes the function a coroutine.
    co_return;
}

base::Task<> DocumentCommands::NewAsync(Value parameter) {
    auto fileType = base::As<FileType>(parameter.Object());
    if (!fileType) fileType = application.KnownFileTypes().Text();
    auto document = application.DocumentManager().New(fileType);
    application.GeneralOptions()->SetLastNewDocumentFileTypeName(fileType->Name());
    application.Status().ReportStatus(u"Document '" + document->Name() + u"' created");
    co_return;
}

base::Task<> DocumentCommands::NewFromClipboardAsync(Value) {
    std::u16string text;
    std::u16string failure;
    try {
        auto content = platform::Clipboard::GetContent();
        // Null content leaves the text empty, and an empty document is created further down. An
        // exception is kept as text instead, because the dialog's co_await may not stand in the
        // catch block.
        if (content) text = co_await content->GetTextAsync();
    } catch (const std::exception&) {
        failure = base::DescribeException(std::current_exception());
    }
    if (!failure.empty()) {
        co_await application.Dialog().OpenMessageAsync(u"Document Create Error",
                                                       u"Unable to create a new document from clipboard text:\n" + failure);
        co_return;
    }
    std::erase(text, u'\0');  // a file with one is no text any more
    auto& types = application.KnownFileTypes();
    // Only a text that begins with the XML declaration, space included, becomes XML: "<?xml
    // version" does, "<?xml-stylesheet" or a declaration after a blank does not.
    auto document = application.DocumentManager().New(
        text.starts_with(u"<?xml ") ? types.GetFileTypeByName(u"XML") : types.Text(), text);
    application.Status().ReportStatus(u"Document '" + document->Name() + u"' created using clipboard text");
}

// --- Saving

base::Task<> DocumentCommands::SaveAsync(Value parameter) {
    auto document = DocumentOf(parameter);
    if (!document) co_return;
    bool isSaved = co_await application.DocumentManager().SaveAsync(document);
    if (isSaved) {
        application.Status().ReportStatus(u"'" + document->Name() + u"' saved");
    } else {
        co_await TellFailure(u"Document Save Error", u"The file '" + document->Name() + u"' was unable to be saved:");
    }
}

base::Task<> DocumentCommands::SaveAsAsync(Value parameter) {
    auto document = DocumentOf(parameter);
    if (!document) co_return;
    bool isSaved = co_await application.DocumentManager().SaveAsAsync(document);
    if (isSaved) {
        application.Status().ReportStatus(u"'" + document->Name() + u"' saved");
    } else {
        co_await TellFailure(u"Document Save Error", u"The file '" + document->Name() + u"' was unable to be saved:");
    }
}

base::Task<> DocumentCommands::SaveAllAsync(Value) {
    // The list is taken once, so the total is that of the documents modified at the start. With 3
    // modified and 2 saved, the status says "2 of 3 documents saved" and the reason follows in a
    // dialog.
    auto modified = application.DocumentManager().ModifiedDocuments();
    if (modified.empty()) {
        application.Status().ReportStatus(u"No unsaved documents");
        co_return;
    }
    int saved = co_await application.DocumentManager().SaveAllAsync(modified);
    if (saved == static_cast<int>(modified.size())) {
        application.Status().ReportStatus(CountDocuments(modified.size()) + u" saved");
    } else {
        application.Status().ReportStatus(base::ToText(saved) + u" of " + CountDocuments(modified.size()) + u" saved");
        co_await TellFailure(u"Document Save Error", u"Not all modified documents were able to be saved:");
    }
}

// --- Closing

base::Task<> DocumentCommands::CloseAsync(Value parameter) {
    auto document = DocumentOf(parameter);
    // With nothing open at all, closing means leaving the program. If documents are open but none
    // is selected, nothing happens.
    if (!document && !HasDocuments()) application.Exit();
    if (!document) co_return;
    auto& manager = application.DocumentManager();
    // Compared by address, so that only this very document is checked for unsaved changes.
    auto isDocument = [document](const Document& other) { return &other == document.get(); };
    bool mayClose = co_await manager.CheckForUnsavedChangesAsync(isDocument);
    if (mayClose) {
        manager.Close(document);
        application.Status().ReportStatus(u"'" + document->Name() + u"' closed");
    } else {
        co_await TellFailure(u"Document Save Error", u"The file '" + document->Name() + u"' was unable to be saved:");
    }
}

base::Task<> DocumentCommands::CloseAllAsync(Value) {
    auto& manager = application.DocumentManager();
    auto all = [](const Document&) { return true; };
    bool mayClose = co_await manager.CheckForUnsavedChangesAsync(all);
    if (mayClose) {
        // Counted after the question, during which documents may come or go, and before CloseAll,
        // after which none would be left to count.
        auto count = static_cast<size_t>(application.Documents().Count());
        manager.CloseAll();
        application.Status().ReportStatus(CountDocuments(count) + u" closed");
    } else {
        co_await TellFailure(u"Document Save Error", u"Not all modified documents were able to be saved:");
    }
}

base::Task<> DocumentCommands::CloseAllButThisAsync(Value parameter) {
    auto document = DocumentOf(parameter);
    if (!document) co_return;
    auto& manager = application.DocumentManager();
    auto isOther = [document](const Document& other) { return &other != document.get(); };
    bool mayClose = co_await manager.CheckForUnsavedChangesAsync(isOther);
    if (mayClose) {
        // The document that stays is taken off: of 5 open, 4 are closed.
        auto count = static_cast<size_t>(application.Documents().Count() - 1);
        manager.CloseAllBut(document);
        application.Status().ReportStatus(CountDocuments(count) + u" closed.");
    } else {
        co_await TellFailure(u"Document Save Error", u"Not all modified documents were able to be saved:");
    }
}

base::Task<> DocumentCommands::CloseUnmodifiedAsync(Value) {
    // Gathered first, because Close takes documents out of the collection that the loop walks
    // through. No question is needed, since nothing unsaved is among them.
    std::vector<DocumentRef> unmodified;
    for (const auto& document : application.Documents()) {
        if (!document->IsModified()) unmodified.push_back(document);
    }
    for (auto document = unmodified.rbegin(); document != unmodified.rend(); ++document) {
        application.DocumentManager().Close(*document);
    }
    application.Status().ReportStatus(CountDocuments(unmodified.size()) + u" closed.");
    co_return;
}

// --- Others

base::Task<> DocumentCommands::CopyFullPathAsync(Value parameter) {
    auto document = DocumentOf(parameter);
    if (!document) co_return;
    if (platform::Clipboard::SetText(document->Path())) {
        application.Status().ReportStatus(u"Document '" + document->Name() + u"' full path copied");
    } else {
        co_await application.Dialog().OpenMessageAsync(u"Document Full Path Copy Error",
                                                       u"Unable to copy the full path of the document:\nThe desktop's "
                                                       u"clipboard has not taken it.");
    }
}

void DocumentCommands::Select(const DocumentRef& document) {
    // A negative index means that the document is not among the open ones. Selecting the selected
    // one again changes and reports nothing.
    int index = application.Documents().IndexOf(document);
    if (index < 0 || document == application.SelectedDocument()) return;
    application.SetSelectedDocument(document);
    auto number = [](int value) { return base::FormatNumber(value, u"", base::Culture::Current()); };
    // Positions count from one for the reader: index 1 of 5 shows as (2/5).
    application.Status().ReportStatus(u"Switched to '" + document->Name() + u"' (" + number(index + 1) + u"/" +
                                      number(application.Documents().Count()) + u")");
}

base::Task<> DocumentCommands::SelectDocumentAsync(Value parameter) {
    if (auto document = base::As<Document>(parameter.Object())) Select(document);
    co_return;
}

void DocumentCommands::SelectFrom(int step) {
    int count = application.Documents().Count();
    if (count == 0) return;
    int index = application.Documents().IndexOf(application.SelectedDocument());
    // Index -1 with a step of -1 would give 3 of 5, the last but one. Forward needs no such care:
    // -1 + 1 + 5 gives 0, the first.
    if (index < 0 && step < 0) index = 0;  // from nowhere, the last one comes before
    // Adding count before the remainder keeps the sum from going negative, so the steps go round:
    // with 5 documents, 4 + 1 + 5 gives 0, and 0 - 1 + 5 gives 4. A single document leads back to
    // itself, which Select ignores.
    Select(application.Documents()[(index + step + count) % count]);
}

base::Task<> DocumentCommands::SelectNextDocumentAsync(Value) {
    SelectFrom(1);
    co_return;
}

base::Task<> DocumentCommands::SelectPreviousDocumentAsync(Value) {
    SelectFrom(-1);
    co_return;
}

}  // namespace veltramond::app
