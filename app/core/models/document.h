#pragma once

#include "app/core/document_file.h"
#include "app/core/models/file_type.h"
#include "app/core/models/options.h"
#include "veltramond/editor/view/editor_document.h"
#include "veltramond/editor/view/text_view_scroll_state.h"
#include "veltramond/text/lexing/search/search_options.h"
#include "veltramond/text/model/text_position.h"

#include <set>

namespace veltramond::app {

/// One open text: its file, its type and its text. It tells of changes by the names of its properties.
///
/// A document of an earlier run is not read before it is shown: LoadAsync fetches its text, from its file or from the copy
/// of what was not saved.
class Document : public base::ObservableObject {
    CLASS(Document, base::ObservableObject)
public:
    struct Settings {
        base::Ref<app::FileType> fileType;
        /// Of a text without a file.
        std::u16string name;
        std::filesystem::path path;
        base::Ref<const EditorOptions> options;
        DocumentFile::Confirm confirm;
        DocumentFile::Tell tell;
        base::Ref<FileSaves> saves;
        /// How to read the file; null to find out.
        const base::Encoding* encoding = nullptr;
    };
    explicit Document(Settings settings);

    /// Such as "main.cpp".
    std::u16string Name() const;
    /// With its folder; the name alone for a text without a file.
    std::u16string Path() const;
    std::u16string FolderPath() const;
    bool HasFile() const { return !file->Path().empty(); }
    /// As DocumentFile does.
    void SetPath(std::filesystem::path value, const FileStamp& stamp = {});
    /// The one that has the path; null when there is none. The same file may be open by another of its names.
    static base::Ref<Document> Find(const base::ObservableCollection<base::Ref<Document>>& documents,
                                    const std::filesystem::path& path);

    const base::Ref<app::FileType>& FileType() const { return fileType; }
    void SetFileType(base::Ref<app::FileType> value);
    app::CharacterEncoding CharacterEncoding() const;
    /// For the next save. "Auto" stands for UTF-8.
    void SetCharacterEncoding(app::CharacterEncoding value);
    text::LineTerminator LineEnd() const { return file->LineTerminator(); }
    void SetLineEnd(text::LineTerminator value);
    /// Whether the file lacks something: changes of the text, or what was chosen for its encoding and its line ends.
    bool IsModified() const { return isModified; }

    const base::Ref<editor::EditorDocument>& EditorDocument() const { return editorDocument; }
    DocumentFile& File() const { return *file; }
    void ApplyTabSize();
    /// For a text whose lines do not show it, and when the user changes the option.
    void ApplyTabsOrBlanks();

    bool IsLoaded() const { return isLoaded; }
    /// Ends when the text is there, whoever asked for it first. That one learns what the user should know; mostly nothing.
    base::Task<std::u16string> LoadAsync();
    /// Reads the file anew; undoing brings back what was not saved.
    base::Task<std::u16string> ReloadAsync(const base::Encoding* encoding);
    /// As DocumentFile does.
    base::Task<bool> SaveAsync();
    /// Takes over what other programs have done to the file, as DocumentFile does.
    base::Task<bool> FollowFileAsync(bool isWriterDone);
    app::OthersChange OthersChange() const { return file->OthersChange(); }
    /// Where the text is read from: the file, or the copy of what was not saved.
    const std::filesystem::path& Source() const { return waitingCopy ? waitingCopy->path : file->Path(); }
    /// Whether something that reads or writes the file waits for a disk that does not answer.
    bool IsStuck() const { return stuckPaths.contains(Source()); }

    /// Replaces all that a search finds, as one change. Answers how much that was.
    base::Task<int32_t> ReplaceAllAsync(base::Ref<const text::ISearchOptions> options);

    /// A text that was in no file when the last run ended.
    struct UnsavedCopy {
        std::filesystem::path path;
        /// Not so for an example that nobody has touched.
        bool isModified = true;
        /// Fingerprints of what was to be written into the file after the text was copied.
        std::vector<int64_t> newerTexts;
    };
    void SetUnsavedCopy(UnsavedCopy copy);
    const std::optional<UnsavedCopy>& WaitingCopy() const { return waitingCopy; }
    /// The file holds a newer text.
    void ForgetUnsavedCopy();

    /// What the editor showed when it last showed the document.
    editor::TextViewScrollState scrollState;
    base::Ref<text::ITextPositionRangeCollection> selection = text::TextPositionRange::CreateCollection({}, false);

protected:
    void OnConstructed() override;

private:
    /// Tells when the disk does not answer.
    template <class T>
    base::Task<T> Watch(base::Task<T> work);
    void UpdateIsModified();
    base::Task<std::u16string> ReadText();
    /// Nobody shows the text while it changes: what the editor noted stays at its place.
    void MovePlaces(const text::TextSnapshot& formerText);
    /// That something about the file may be another now.
    void TellOfFile();

    Settings settings;
    base::Ref<app::FileType> fileType;
    base::Ref<editor::EditorDocument> editorDocument;
    base::Ref<DocumentFile> file;
    base::Subscription modifiedChanged;
    std::optional<UnsavedCopy> waitingCopy;
    bool isModified = false;
    bool isLoaded = false;
    std::multiset<std::filesystem::path> stuckPaths;
    std::optional<base::Task<std::u16string>> reading;
};

}  // namespace veltramond::app
