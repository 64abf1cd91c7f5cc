#pragma once

#include "app/core/file_saves.h"
#include "veltramond/base/event.h"

#include <filesystem>
#include <functional>
#include <optional>
#include <string>

namespace veltramond::text {
class TextDocument;
class TextSnapshot;
class TextSnapshotRange;
}  // namespace veltramond::text

namespace veltramond::app {

/// What a file asks before it changes something that the user has not touched. The last text is that of the button which
/// agrees.
struct FileQuestion {
    std::u16string title;
    std::u16string text;
    std::u16string confirmation;
    /// Whether the file's present text could be shown instead.
    bool canReopen = false;
};

/// What other programs have done to a file that the open text does not show.
enum class OthersChange { None, Written, Deleted };

/// The file of one document. It keeps the encoding and the line ends, and writes nothing that would be lost or changed
/// without a question. One that does not exist is made by the first save.
class DocumentFile : public base::Object {
    CLASS(DocumentFile, base::Object)
public:
    /// Answers whether the user agrees.
    using Confirm = std::function<base::Task<bool>(FileQuestion question)>;
    /// For what turns out when the text is there already.
    using Tell = std::function<void(std::u16string notice)>;

    DocumentFile(base::Ref<text::TextDocument> document, std::filesystem::path path, Confirm confirm, Tell tell = {},
                 base::Ref<FileSaves> saves = base::Make<FileSaves>());
    ~DocumentFile() override;
    void OnConstructed() override;

    /// Such as "main.cpp".
    std::u16string Name() const;
    /// Empty for a text that has no file yet.
    const std::filesystem::path& Path() const { return path; }
    /// From now on the text belongs to another file, and may replace what that holds since it looked like this.
    void SetPath(std::filesystem::path value, const FileStamp& stamp = {});
    /// What the text goes back to. When it was undone to a time before the file was read again, that is no more than how the
    /// file holds its text.
    KnownFile Known() const;
    /// So that the next run knows the file again. From the text: the disk is not asked.
    base::Task<> TakeFingerprintAsync();
    /// For a text that the last run has kept, and for one that goes back to its former path.
    void SetKnown(const KnownFile& value);

    /// How the next save ends the lines: as the file does, unless somebody has chosen.
    text::LineTerminator LineTerminator() const { return chosenLineTerminator.value_or(known.format.lineTerminator); }
    void SetLineTerminator(text::LineTerminator value) { chosenLineTerminator = value; }
    /// For a file that ends no lines yet.
    void SetUsualLineTerminator(text::LineTerminator value) { known.format.lineTerminator = value; }
    /// How the next save encodes the text: as the file was, unless somebody has chosen.
    const base::Encoding& Encoding() const;
    void SetEncoding(const base::Encoding& value) { chosenEncoding = &value; }
    /// Whether somebody has chosen another encoding or other line ends than the file has.
    bool HasNewFormat() const;
    /// How the user's files are encoded that are no Unicode; null to guess.
    void SetUsualEncoding(const base::Encoding* value);
    /// How the file seems to be encoded; null when it cannot be read. Bytes that are no Unicode do not tell what they are:
    /// for them the answer is the given one, if there is one.
    base::Task<const base::Encoding*> FindEncodingAsync(const base::Encoding* otherwise) const;
    const base::Encoding* UsualEncoding() const { return usualEncoding; }
    /// How the file holds its text, so that the next save knows what it would change.
    const text::TextFileFormat& Format() const { return known.format; }

    /// Whether the text has had an indented line, which decides between tabs and blanks.
    bool HasIndentation() const { return hasIndentation; }

    /// Fills the document, which is read-only meanwhile. Answers what the user should know; mostly nothing. A text that
    /// could not be saved again stays read-only. Without an encoding, it is found out. When a text is there already, undoing
    /// brings it back, and it stays if the file cannot be read.
    base::Task<std::u16string> LoadAsync(const base::Encoding* encoding = nullptr);
    /// Fills the document from a copy of an unsaved text, which goes back to what is known of the file. Answers as LoadAsync
    /// does.
    base::Task<std::u16string> LoadCopyAsync(std::filesystem::path copy);
    /// Whether there is something to show: false as long as the file could not be read.
    bool HasText() const { return hasText; }
    /// How the file looked when somebody asked last. Others may have moved it since, and put another one there.
    const FileStamp& Seen() const { return seen; }
    void SetSeen(const FileStamp& value) { seen = value; }

    /// Looks at the file, and takes over what other programs have written unless the text has changes of its own. The text
    /// of a deleted file counts as unsaved. Answers false when somebody may still be writing: then it is too early, unless
    /// that one is known to be done.
    base::Task<bool> FollowAsync(bool isWriterDone);
    app::OthersChange OthersChange() const { return othersChange; }

    /// Writes the text as it is now, and as the file was, whatever happens until the disk answers. Answers false when the
    /// user did not agree. Whatever else goes wrong is an exception, and then the file holds what it held before.
    base::Task<bool> SaveAsync();

private:
    /// Reads the file, as it was read before unless an encoding is given.
    base::Task<> Read(const base::Encoding* encoding, FileStamp present);
    base::Task<bool> Follow(bool isWriterDone);
    /// What is typed from now on is indented as the first lines that are, wherever they come from.
    void TakeOverIndentation(const text::TextSnapshotRange& changedRange);
    /// The user should know about a save that was killed.
    base::Task<> TellOfCopies() const;
    /// After all that the user must agree to.
    base::Task<bool> Write(std::shared_ptr<FileSave> save);
    /// Whether the user agrees if the save would take back what other programs have written.
    base::Task<bool> MayReplaceOthersText(std::shared_ptr<FileSave> save);
    base::Task<bool> Ask(std::shared_ptr<FileSave> save, FileQuestion question);
    void TakeOver(const FileSave& save, const KnownFile& written);

    base::Ref<text::TextDocument> document;
    std::filesystem::path path;
    Confirm confirm;
    Tell tell;
    base::Ref<FileSaves> saves;
    KnownFile known{.format = {.lineTerminator = text::LineTerminator::Newline}};
    FileStamp seen;
    std::optional<text::LineTerminator> chosenLineTerminator;
    const base::Encoding* chosenEncoding = nullptr;
    const base::Encoding* usualEncoding = nullptr;
    bool hasText = false;
    app::OthersChange othersChange = app::OthersChange::None;
    /// Without changes of its own, in case that the file comes back.
    base::Ref<text::TextSnapshot> textOfDeletedFile;
    /// Reads, compares or writes the file at this path.
    base::Task<> lastUse = base::CompletedTask();
    bool hasIndentation = false;
    base::Subscription edited;
    /// Why the text cannot be saved.
    std::u16string obstacle;
};

}  // namespace veltramond::app
