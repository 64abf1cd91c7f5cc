#pragma once

#include "veltramond/base/event.h"
#include "veltramond/base/task.h"
#include "veltramond/base/type.h"
#include "veltramond/text/model/string_tree.h"
#include "veltramond/text/model/text_file_format.h"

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

/// How a file looks from outside. Two that differ are two contents. The time alone is too coarse for programs that write one
/// right after the other.
struct FileStamp {
    using Time = std::filesystem::file_time_type;

    bool Exists() const { return time != Time::min(); }
    /// One that comes from the last run has its time only.
    bool IsSame(const FileStamp& other) const;
    /// Whether both are names of one file, as far as that is known.
    bool IsSameFile(const FileStamp& other) const;

    /// The earliest time of all where there is no file.
    Time time = Time::min();
    uint64_t disk = 0;
    uint64_t place = 0;
    uint64_t size = 0;
};

/// What the disk says about a path. Where it says nothing, each of them is false.
struct FileSight {
    /// Not for the user-interface thread.
    static FileSight Of(const std::filesystem::path& path);
    static base::Task<FileSight> OfAsync(std::filesystem::path path);
    /// Whether the first save is to make the file.
    bool IsNewFile() const { return isMissing && hasFolder; }

    FileStamp stamp;
    bool isFolder = false;
    bool isMissing = false;
    /// Whether the folder is there in which the path lies.
    bool hasFolder = false;
};

/// The file of one document. It keeps the encoding and the line ends, and writes nothing that would be lost or changed
/// without a question. One that does not exist is made by the first save.
class DocumentFile : public base::Object {
    CLASS(DocumentFile, base::Object)
public:
    /// Answers whether the user agrees.
    using Confirm = std::function<base::Task<bool>(FileQuestion question)>;
    /// For what turns out when the text is there already.
    using Tell = std::function<void(std::u16string notice)>;

    DocumentFile(base::Ref<text::TextDocument> document, std::filesystem::path path, Confirm confirm, Tell tell = {});
    ~DocumentFile() override;
    void OnConstructed() override;

    /// Such as "main.cpp".
    std::u16string Name() const;
    /// Empty for a text that has no file yet.
    const std::filesystem::path& Path() const { return path; }
    /// From now on the text belongs to another file. Whatever that holds since it looked like this, the text may replace.
    void SetPath(std::filesystem::path value, FileStamp known = {});

    /// How the next save ends the lines: as the file does, unless somebody has chosen.
    text::LineTerminator LineTerminator() const { return chosenLineTerminator.value_or(lineTerminator); }
    void SetLineTerminator(text::LineTerminator value) { chosenLineTerminator = value; }
    /// For a file that ends no lines yet.
    void SetUsualLineTerminator(text::LineTerminator value) { lineTerminator = value; }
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
    const text::TextFileFormat& Format() const;
    /// For a text that comes from a copy.
    void SetFormat(const text::TextFileFormat& value) { formatOfCopy = value; }

    /// Whether the text has had an indented line, which decides between tabs and blanks.
    bool HasIndentation() const { return hasIndentation; }

    /// Fills the document, which is read-only meanwhile. Answers what the user should know; mostly nothing. A text that
    /// could not be saved again stays read-only. Without an encoding, it is found out. When a text is there already, undoing
    /// brings it back, and it stays if the file cannot be read.
    base::Task<std::u16string> LoadAsync(const base::Encoding* encoding = nullptr);
    /// Fills the document from a copy of an unsaved text. When another text was written into the file since the given time,
    /// the next save asks. Answers as LoadAsync does.
    base::Task<std::u16string> LoadCopyAsync(std::filesystem::path copy, std::filesystem::file_time_type fileTime);
    /// Whether there is something to show: false as long as the file could not be read.
    bool HasText() const { return hasText; }
    /// How the file was when this program read or wrote it last.
    const FileStamp& Stamp() const { return stamp; }
    /// Where the file lies, for one that was not read yet.
    void SetPlace(const FileStamp& value) { seen = value; }
    /// Whether the path leads to this file, perhaps by another of its names.
    bool IsAt(const std::filesystem::path& otherPath, const FileStamp& other) const;
    /// Stands for what the file held then, so that the next run knows it again; 0 as long as nobody has asked for it.
    int64_t Fingerprint() const { return fingerprint; }
    void SetFingerprint(int64_t value) { fingerprint = value; }
    /// From the text: the disk is not asked.
    base::Task<> TakeFingerprintAsync();

    /// Looks at the file, and takes over what other programs have written unless the text has changes of its own. The text
    /// of a deleted file counts as unsaved. Answers false when somebody may still be writing: then it is too early, unless
    /// that one is known to be done.
    base::Task<bool> FollowAsync(bool isWriterDone);
    app::OthersChange OthersChange() const { return othersChange; }

    /// Writes the text as the file was: one save after the other, so that the newest text is written last. Answers false
    /// when the user did not agree. Whatever else goes wrong is an exception, and then the file holds what it held before.
    base::Task<bool> SaveAsync();
    /// The user wants none of what a save has not yet begun to write: its disk may answer late.
    void GiveUpSaves() { ++givenUpCount; }
    /// Ends with the save that runs, if one does.
    const base::Task<>& LastSave() const { return lastSave; }

private:
    /// Reads the file, as it was read before unless an encoding is given.
    base::Task<> Read(const base::Encoding* encoding, FileStamp present);
    base::Task<bool> Follow(bool isWriterDone);
    /// What is typed from now on is indented as the first lines that are, wherever they come from.
    void TakeOverIndentation(const text::TextSnapshotRange& changedRange);
    /// The user should know about a save that was killed.
    base::Task<> TellOfCopies() const;
    /// The given function says whether the save was given up.
    base::Task<bool> Write(std::function<bool()> isGivenUp);
    base::Task<bool> WriteText(std::function<bool()> isGivenUp);
    /// Whether a save would take back what other programs have written.
    base::Task<bool> LosesOthersText() const;
    base::Task<bool> HoldsText(text::StringTree text, text::LineTerminator terminator, const base::Encoding& encoding) const;
    /// Whether saving this text would change nothing in the file.
    base::Task<bool> HoldsText(text::StringTree text) const { return HoldsText(text, LineTerminator(), Encoding()); }
    /// The same for the text that this program read or wrote last: others have written the file, but changed nothing.
    base::Task<bool> HoldsFormerText() const;
    void SetFormerText(std::optional<text::StringTree> value);

    base::Ref<text::TextDocument> document;
    std::filesystem::path path;
    Confirm confirm;
    Tell tell;
    FileStamp stamp;
    FileStamp seen;
    text::LineTerminator lineTerminator = text::LineTerminator::Newline;
    std::optional<text::LineTerminator> chosenLineTerminator;
    const base::Encoding* chosenEncoding = nullptr;
    const base::Encoding* usualEncoding = nullptr;
    std::optional<text::TextFileFormat> formatOfCopy;
    bool hasText = false;
    bool isWriting = false;
    int givenUpCount = 0;
    app::OthersChange othersChange = app::OthersChange::None;
    /// What the file held when this program read or wrote it last; none for a text that comes from a copy.
    std::optional<text::StringTree> formerText;
    int64_t fingerprint = 0;
    /// Without changes of its own, in case that the file comes back.
    base::Ref<text::TextSnapshot> textOfDeletedFile;
    base::Task<> lastReading = base::CompletedTask();
    bool hasIndentation = false;
    base::Subscription edited;
    /// Why the text cannot be saved.
    std::u16string obstacle;
    base::Task<> lastSave = base::CompletedTask();
};

}  // namespace veltramond::app
