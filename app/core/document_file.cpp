#include "app/core/document_file.h"

#include "veltramond/base/disk_work.h"
#include "veltramond/base/encoding.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/base/turn.h"
#include "veltramond/text/model/string_helper.h"
#include "veltramond/text/model/text_document.h"
#include "veltramond/text/model/text_file.h"
#include "veltramond/text/model/undo_history.h"

#include <algorithm>
#include <chrono>
#include <optional>
#include <sys/stat.h>
#include <utility>

namespace veltramond::app {

FileSight FileSight::Of(const std::filesystem::path& path) {
    FileSight sight;
    std::error_code error;
    struct stat status;
    if (stat(path.c_str(), &status) == 0) {
        sight.isFolder = S_ISDIR(status.st_mode);
        sight.stamp = {std::filesystem::last_write_time(path, error), status.st_dev, status.st_ino,
                       static_cast<uint64_t>(status.st_size)};
    } else {
        sight.isMissing = errno == ENOENT || errno == ENOTDIR;
        sight.hasFolder = std::filesystem::is_directory(absolute(path, error).parent_path(), error);
    }
    return sight;
}

base::Task<FileSight> FileSight::OfAsync(std::filesystem::path path) {
    return base::AskDisk(path, [path] { return Of(path); });
}

bool FileStamp::IsSame(const FileStamp& other) const {
    bool knowsOnlyTime = place == 0 || other.place == 0;
    return time == other.time && (knowsOnlyTime || (place == other.place && size == other.size));
}

bool FileStamp::IsSameFile(const FileStamp& other) const {
    return place != 0 && place == other.place && disk == other.disk;
}

/// Of what the function writes.
static int64_t FingerprintOf(const base::WriteContent& write) {
    uint64_t number = 0xCBF29CE484222325;
    write([&](std::string_view bytes) {
        for (unsigned char byte : bytes) number = (number ^ byte) * 0x100000001B3;
    });
    return static_cast<int64_t>(number);
}

/// Whether lines are indented with blanks. Empty when none is indented.
static std::optional<bool> IsIndentedWithBlanks(std::u16string_view lines) {
    int tabs = 0;
    int blanks = 0;
    for (const auto& line : text::StringHelper::ConvertTextToLines(lines)) {
        tabs += line.starts_with(u'\t');
        blanks += line.starts_with(u"  ");  // a single one may only align a comment
    }
    if (tabs == 0 && blanks == 0) return std::nullopt;
    return blanks > tabs;
}

static std::u16string_view NameOf(text::LineTerminator lineTerminator) {
    if (lineTerminator == text::LineTerminator::Newline) return u"LF";
    return lineTerminator == text::LineTerminator::CarriageReturn ? u"CR" : u"CRLF";
}

DocumentFile::DocumentFile(base::Ref<text::TextDocument> document, std::filesystem::path path, Confirm confirm, Tell tell)
    : document(std::move(document)), path(std::move(path)), confirm(std::move(confirm)), tell(std::move(tell)) {}

DocumentFile::~DocumentFile() = default;

void DocumentFile::OnConstructed() {
    Object::OnConstructed();
    edited = document->TextChanged().Subscribe(
        [this](auto&, const auto& change) { TakeOverIndentation(change.ChangedSnapshotRange()); });
}

void DocumentFile::TakeOverIndentation(const text::TextSnapshotRange& changedRange) {
    if (changedRange.IsDeleted()) return;
    const auto& snapshot = *changedRange.Snapshot();
    bool isAllNew = changedRange.Length() == snapshot.Length();
    if (hasIndentation && !isAllNew) return;
    constexpr int32_t MostLength = 100'000;
    int32_t start = changedRange.StartLine().StartOffset();
    int32_t end = std::min(changedRange.EndLine().EndOffset(), start + MostLength);
    auto usesBlanks = IsIndentedWithBlanks(snapshot.GetSubstring({start, end}));
    hasIndentation = usesBlanks.has_value();
    if (usesBlanks) document->SetAutoConvertTabsToSpaces(*usesBlanks);
}

std::u16string DocumentFile::Name() const {
    return base::FromPath(path.filename());
}

void DocumentFile::SetPath(std::filesystem::path value, FileStamp known) {
    path = std::move(value);
    stamp = known;
    seen = known;
    SetFormerText(std::nullopt);
    othersChange = app::OthersChange::None;
    document->SetFileName(base::FromPath(path));
}

bool DocumentFile::IsAt(const std::filesystem::path& otherPath, const FileStamp& other) const {
    return !path.empty() && (path == otherPath || other.IsSameFile(stamp) || other.IsSameFile(seen));
}

const base::Encoding& DocumentFile::Encoding() const {
    return chosenEncoding ? *chosenEncoding : *Format().encoding;
}

bool DocumentFile::HasNewFormat() const {
    return !path.empty() && (&Encoding() != Format().encoding || LineTerminator() != lineTerminator);
}

void DocumentFile::SetUsualEncoding(const base::Encoding* value) {
    usualEncoding = value && !value->IsUnicode() ? value : nullptr;
}

const text::TextFileFormat& DocumentFile::Format() const {
    return formatOfCopy ? *formatOfCopy : document->FileFormat();
}

base::Task<std::u16string> DocumentFile::LoadCopyAsync(std::filesystem::path copy,
                                                       std::filesystem::file_time_type fileTime) {
    auto keep = RefTo(this);
    document->SetIsReadOnly(true);
    auto reading = base::RunOnThreadPool([copy] { return text::ReadTextFile(copy, &base::Encoding::Utf8()); });
    text::TextFileContent content;
    try {
        content = co_await reading;
    } catch (...) {
        document->SetIsReadOnly(false);
        throw;
    }
    document->SetIsReadOnly(false);
    document->SetText(std::move(content.text));
    if (!path.empty()) document->SetFileName(base::FromPath(path));
    stamp = {fileTime};
    hasText = true;
    TellOfCopies().Forget();
    co_return u"";
}

base::Task<const base::Encoding*> DocumentFile::FindEncodingAsync(const base::Encoding* otherwise) const {
    auto finding = base::RunOnThreadPool([path = path] { return text::ReadTextFile(path).format.encoding; });
    try {
        const auto* found = co_await finding;
        co_return found->IsUnicode() || !otherwise ? found : otherwise;
    } catch (const base::Exception&) {
        co_return nullptr;
    }
}

base::Task<> DocumentFile::Read(const base::Encoding* encoding, FileStamp present) {
    auto keep = RefTo(this);
    // What was no Unicode stays what it was.
    const auto* former = Format().encoding->IsUnicode() ? usualEncoding : Format().encoding;
    if (!encoding && former) {
        encoding = former;
        if (!present.IsSame(stamp) || former != Format().encoding) {
            auto finding = FindEncodingAsync(former);
            encoding = co_await finding;
        }
        if (encoding && encoding->IsUnicode()) encoding = nullptr;
    }
    auto load = [&] { return encoding ? document->LoadFileAsync(path, *encoding) : document->LoadFileAsync(path); };
    auto reload = [&] { return encoding ? document->ReloadFileAsync(path, *encoding) : document->ReloadFileAsync(path); };
    auto loading = hasText ? reload() : load();
    auto readTerminator = co_await loading;
    formatOfCopy.reset();
    SetFormerText(document->CurrentSnapshot()->TextData());
    stamp = present;
    othersChange = app::OthersChange::None;
    textOfDeletedFile = nullptr;
    hasText = true;
    // What is typed looks like what is there.
    if (document->CurrentSnapshot()->Lines().Count() > 1) lineTerminator = readTerminator;
    const auto& snapshot = document->CurrentSnapshot();
    TakeOverIndentation({snapshot, snapshot->TextRange()});
    obstacle.clear();
    if (document->FileFormat().hasNullCharacters) {
        obstacle = Name() + u" holds null characters, so it is no text. You can look at it, but not change it.";
    }
}

base::Task<std::u16string> DocumentFile::LoadAsync(const base::Encoding* encoding) {
    auto keep = RefTo(this);
    auto turn = co_await base::TakeTurn(lastReading);
    bool wasOpen = hasText;
    if (!wasOpen) document->SetIsReadOnly(true);  // it may be in view while the disk does not answer
    auto looking = FileSight::OfAsync(path);
    auto sight = co_await looking;
    if (sight.IsNewFile()) {
        if (wasOpen) co_return u"There is no such file.";
        document->SetIsReadOnly(false);
        document->SetFileName(base::FromPath(path));
        hasText = true;
        co_return u"";
    }
    bool wasReadOnly = document->IsReadOnly();
    document->SetIsReadOnly(true);
    try {
        auto reading = Read(encoding, sight.stamp);
        co_await reading;
    } catch (const base::Exception& exception) {
        if (wasOpen) {
            document->SetIsReadOnly(wasReadOnly);
            co_return exception.Message();
        }
        obstacle = exception.Message();
    }
    if (wasOpen) {
        chosenEncoding = nullptr;
        chosenLineTerminator.reset();
    }
    if (!obstacle.empty()) co_return obstacle;
    document->SetIsReadOnly(false);
    TellOfCopies().Forget();
    co_return u"";
}

base::Task<> DocumentFile::TellOfCopies() const {
    auto keep = RefTo(this);
    if (path.empty() || !tell) co_return;
    auto finding = base::RunOnThreadPool([path = path] { return base::FindCopiesOfCutFile(path); });
    auto copies = co_await finding;
    if (copies.empty()) co_return;
    std::u16string text = u"A save of " + Name() + u" was cut off. What the file held before is kept until you delete it:";
    for (const auto& copy : copies) text += u"\n" + base::FromPath(copy);
    tell(std::move(text));
}

// --- Other programs

base::Task<bool> DocumentFile::FollowAsync(bool isWriterDone) {
    auto keep = RefTo(this);
    auto turn = co_await base::TakeTurn(lastReading);
    co_return co_await Follow(isWriterDone);
}

base::Task<bool> DocumentFile::Follow(bool isWriterDone) {
    auto keep = RefTo(this);
    if (!hasText || path.empty()) co_return true;
    auto looking = FileSight::OfAsync(path);
    auto seenPath = path;
    auto seenStamp = stamp;
    auto sight = co_await looking;
    const auto& present = sight.stamp;
    if (path != seenPath) co_return true;
    seen = present;
    if (isWriting) co_return false;
    if (!stamp.IsSame(seenStamp)) co_return false;  // it was saved meanwhile
    if (sight.isMissing) {
        bool isNews = std::exchange(stamp, {}).Exists();
        if (!isNews && othersChange != app::OthersChange::Deleted) co_return true;
        othersChange = app::OthersChange::Deleted;
        if (document->IsModified()) co_return true;
        textOfDeletedFile = document->CurrentSnapshot();
        document->SetIsModified(true);
        co_return true;
    }
    if (!present.Exists()) co_return true;  // nobody can tell now
    if (present.IsSame(stamp)) {
        othersChange = app::OthersChange::None;
        co_return true;
    }
    auto age = FileStamp::Time::clock::now() - present.time;
    if (!isWriterDone && age >= age.zero() && age < std::chrono::seconds(1)) co_return false;
    bool isUntouched = !document->IsModified() || document->CurrentSnapshot() == textOfDeletedFile;
    if (isUntouched) {
        try {
            auto reading = Read(nullptr, present);
            co_await reading;
            document->SetIsReadOnly(!obstacle.empty());
            co_return true;
        } catch (const base::Exception&) {
            // The user has typed meanwhile, or may not read it: the text is no longer that of the file.
        }
    } else {
        auto compared = document->CurrentSnapshot();
        bool isSameText = co_await HoldsText(compared->TextData());
        if (isSameText && document->CurrentSnapshot() == compared && stamp.IsSame(seenStamp)) {
            stamp = present;
            SetFormerText(compared->TextData());
            othersChange = app::OthersChange::None;
            document->SetIsModified(false);
            co_return true;
        }
        bool isFormerText = co_await HoldsFormerText();
        if (isFormerText && stamp.IsSame(seenStamp)) {
            stamp = present;
            othersChange = app::OthersChange::None;
            co_return true;
        }
    }
    othersChange = app::OthersChange::Written;
    co_return true;
}

base::Task<bool> DocumentFile::HoldsText(text::StringTree expected, text::LineTerminator terminator,
                                         const base::Encoding& encoding) const {
    auto comparing = base::RunOnThreadPool([path = path, expected = std::move(expected), terminator, &encoding] {
        if (text::FindMissingCharacter(expected, encoding)) return false;
        std::string content = base::ReadFile(path);
        std::string_view rest = content;
        bool isSame = true;
        text::EncodeText(expected, terminator, encoding, [&](std::string_view bytes) {
            isSame = isSame && rest.starts_with(bytes);
            if (isSame) rest.remove_prefix(bytes.size());
        });
        return isSame && rest.empty();
    });
    try {
        co_return co_await comparing;
    } catch (const base::InputOutputException&) {
        co_return false;
    }
}

base::Task<bool> DocumentFile::HoldsFormerText() const {
    if (formerText) return HoldsText(*formerText, lineTerminator, *Format().encoding);
    if (fingerprint == 0) return base::CompletedTask(false);
    return base::RunOnThreadPool([path = path, expected = fingerprint] {
        try {
            return FingerprintOf([&](const base::TakeBytes& take) { base::ReadFileInPieces(path, take); }) == expected;
        } catch (const base::InputOutputException&) {
            return false;
        }
    });
}

void DocumentFile::SetFormerText(std::optional<text::StringTree> value) {
    formerText = std::move(value);
    fingerprint = 0;
}

base::Task<> DocumentFile::TakeFingerprintAsync() {
    auto keep = RefTo(this);
    if (fingerprint != 0 || !formerText) co_return;
    auto seenStamp = stamp;
    auto counting = base::RunOnThreadPool([text = *formerText, terminator = lineTerminator, encoding = Format().encoding] {
        return FingerprintOf([&](const base::TakeBytes& take) { text::EncodeText(text, terminator, *encoding, take); });
    });
    int64_t found = co_await counting;
    if (stamp.IsSame(seenStamp)) fingerprint = found;
}

base::Task<bool> DocumentFile::LosesOthersText() const {
    // Undoing may have led back to a time before the file was read again.
    bool hasLeftReading = document->UndoHistory().HasLeftReading();
    auto looking = FileSight::OfAsync(path);
    auto present = (co_await looking).stamp;
    bool hasOthersText = present.Exists() && !present.IsSame(stamp);
    if (!hasOthersText && !hasLeftReading) co_return false;
    bool isSameText = co_await HoldsText(document->CurrentSnapshot()->TextData());
    if (isSameText) co_return false;
    co_return hasLeftReading || !co_await HoldsFormerText();
}

base::Task<bool> DocumentFile::SaveAsync() {
    auto keep = RefTo(this);
    if (!obstacle.empty()) throw base::InvalidOperationException(obstacle);
    auto isGivenUp = [this, count = givenUpCount] { return givenUpCount != count; };
    auto turn = co_await base::TakeTurn(lastSave);
    co_return co_await Write(isGivenUp);
}

base::Task<bool> DocumentFile::Write(std::function<bool()> isGivenUp) {
    auto keep = RefTo(this);
    bool losesText = co_await LosesOthersText();
    if (isGivenUp()) co_return false;
    if (losesText) {
        auto agreed =
            confirm({u"Overwrite " + Name() + u"?",
                     u"Another program has changed the file. Overwrite loses its changes. Re-open shows them instead of "
                     u"yours, which Undo brings back.",
                     u"Overwrite", true});
        bool isAgreed = co_await agreed;
        if (!isAgreed) co_return false;
    }
    if (Format().hasMixedLineTerminators) {
        auto agreed =
            confirm({u"Make all line ends alike?",
                     u"The lines of " + Name() + u" end in different ways. Saving ends all of them as the first one, with " +
                         std::u16string(NameOf(LineTerminator())) + u".",
                     u"Make alike"});
        bool isAgreed = co_await agreed;
        if (!isAgreed) co_return false;
    }
    co_return co_await WriteText(isGivenUp);
}

base::Task<bool> DocumentFile::WriteText(std::function<bool()> isGivenUp) {
    auto keep = RefTo(this);
    const auto* encoding = &Encoding();
    std::u16string loss;
    if (Format().hasInvalidBytes) {
        loss = u"Some bytes of the file are no " + encoding->Name() + u". They show as \uFFFD, and would be saved as that.";
        if (!encoding->IsUnicode()) encoding = &base::Encoding::Utf8();
    }
    for (;;) {
        if (!loss.empty()) {
            auto agreed =
                confirm({u"Save " + Name() + u" as " + encoding->Name() + u"?", loss, u"Save as " + encoding->Name()});
            bool isAgreed = co_await agreed;
            if (!isAgreed) co_return false;
        }
        if (isGivenUp()) co_return false;
        try {
            base::Temporarily writing(isWriting, true);
            auto writtenTerminator = LineTerminator();
            const auto* formerChoice = chosenEncoding;
            auto writtenText = document->CurrentSnapshot()->TextData();
            co_await document->SaveFileAsync(path, writtenTerminator, *encoding);
            auto looking = FileSight::OfAsync(path);
            stamp = (co_await looking).stamp;
            SetFormerText(std::move(writtenText));
            othersChange = app::OthersChange::None;
            textOfDeletedFile = nullptr;
            formatOfCopy.reset();
            // What was chosen meanwhile is for the next save.
            lineTerminator = writtenTerminator;
            if (chosenLineTerminator == writtenTerminator) chosenLineTerminator.reset();
            if (chosenEncoding == formerChoice) chosenEncoding = nullptr;
            hasText = true;
            // Somebody may have written right after this program, such as one that formats whatever is saved.
            bool isUntouched = co_await HoldsFormerText();
            if (!isUntouched) stamp.time -= std::chrono::seconds(1);
            co_return true;
        } catch (const text::MissingCharacterException& exception) {
            loss = exception.Message() + u" UTF-8 has all characters, but other programs may expect the old encoding.";
        }
        encoding = &base::Encoding::Utf8();
    }
}

}  // namespace veltramond::app
