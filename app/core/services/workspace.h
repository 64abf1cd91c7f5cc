#pragma once

#include "app/core/models/document.h"
#include "base/settings_store.h"
#include "platform/windows/dispatcher_timer.h"

#include <functional>
#include <map>
#include <string>

namespace veltramond::app {

/// Keeps the open documents from one run to the next, with all that was not saved: also after a crash, since the copies are
/// never more than a few seconds old. They are written beside the old ones; the list of documents then names the new ones in
/// one step. Documents are not changed by any of this.
class Workspace {
public:
    using Documents = base::ObservableCollection<base::Ref<Document>>;
    /// Makes a document that was open, by the name of its type, its own name, and its file.
    using MakeDocument = std::function<base::Ref<Document>(std::u16string_view fileTypeName, std::u16string name,
                                                           std::filesystem::path path)>;

    Workspace(Documents& documents, std::filesystem::path folder, MakeDocument makeDocument);
    ~Workspace();

    /// Adds the documents of the last run; their texts are read when they are shown. Those that were saved come back only
    /// when that is wished. Answers what was wrong, for the user; mostly nothing.
    std::u16string Load(bool withSavedDocuments);
    /// Brings everything up to date. Answers what went wrong; mostly nothing.
    base::Task<std::u16string> SaveAsync();
    /// The same a little later, so that typing does not write all the time.
    void SaveSoon();

private:
    struct Copy {
        std::string fileName;
        base::Ref<text::TextSnapshot> snapshot;
    };

    void Follow();
    void Restore(const base::CompositeValue& values, bool withSavedDocuments);
    base::Task<std::u16string> Write();
    /// Writes the text if there is no copy of it yet.
    base::Task<Copy> WriteCopy(base::Ref<Document> document);
    base::CompositeValue Describe(const base::Ref<Document>& document) const;
    void RemoveOldCopies() const;
    std::filesystem::path CopyPath(const std::string& fileName) const { return folder / "copies" / fileName; }

    Documents& documents;
    std::filesystem::path folder;
    MakeDocument makeDocument;
    base::SettingsStore store;
    std::map<const Document*, Copy> copies;
    std::map<const Document*, base::Subscription> edits;
    base::Subscription documentsChanged;
    platform::DispatcherTimer timer{std::chrono::seconds(5)};
    base::Subscription ticked;
    base::Task<> lastSave = base::CompletedTask();
    bool isLoading = false;
};

}  // namespace veltramond::app
