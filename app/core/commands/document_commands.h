#pragma once

#include "app/core/models/document.h"
#include "veltramond/base/task.h"
#include "veltramond/ui/input/delegate_command.h"

#include <vector>

namespace veltramond::app {

class ApplicationViewModel;

/// What the user can do with documents. Success is told in the status bar, failure in a dialog. A command that concerns one
/// document takes it as its parameter; without one, it is the selected document.
class DocumentCommands {
public:
    using Command = base::Ref<ui::DelegateCommand>;

    explicit DocumentCommands(ApplicationViewModel& application);

    const Command BrowseToOpen;
    const Command ClearRecentList;
    const Command Close;
    const Command CloseAll;
    const Command CloseAllButThis;
    const Command CloseUnmodified;
    const Command CopyFullPath;
    /// With a FileType.
    const Command New;
    const Command NewFromClipboard;
    /// With a RecentFile.
    const Command OpenRecent;
    const Command Save;
    const Command SaveAll;
    const Command SaveAs;
    const Command SelectDocument;
    const Command SelectNextDocument;
    const Command SelectPreviousDocument;

    /// Lets buttons and menus ask what is possible now.
    void Requery();

private:
    using DocumentRef = base::Ref<Document>;

    DocumentRef DocumentOf(const base::Value& parameter) const;
    bool HasDocuments() const;
    bool HasOtherDocuments() const;
    bool HasUnmodifiedDocuments() const;
    bool HasRecentFiles() const;
    template <class Function>
    Command Make(Function function, bool (DocumentCommands::*canExecute)() const = nullptr);
    /// Whatever fails in a command is told, and the program goes on.
    base::Task<> TellFailureOf(base::Task<> command);
    /// Tells why the last operation of the document manager failed, if there is anything to tell.
    base::Task<> TellFailure(std::u16string title, std::u16string lead);

    base::Task<> BrowseToOpenAsync(base::Value);
    base::Task<> ClearRecentListAsync(base::Value);
    base::Task<> CloseAsync(base::Value parameter);
    base::Task<> CloseAllAsync(base::Value);
    base::Task<> CloseAllButThisAsync(base::Value parameter);
    base::Task<> CloseUnmodifiedAsync(base::Value);
    base::Task<> CopyFullPathAsync(base::Value parameter);
    base::Task<> NewAsync(base::Value parameter);
    base::Task<> NewFromClipboardAsync(base::Value);
    base::Task<> OpenRecentAsync(base::Value parameter);
    base::Task<> SaveAsync(base::Value parameter);
    base::Task<> SaveAllAsync(base::Value);
    base::Task<> SaveAsAsync(base::Value parameter);
    base::Task<> SelectDocumentAsync(base::Value parameter);
    base::Task<> SelectNextDocumentAsync(base::Value);
    base::Task<> SelectPreviousDocumentAsync(base::Value);
    void Select(const DocumentRef& document);
    void SelectFrom(int step);

    ApplicationViewModel& application;
};

}  // namespace veltramond::app
