#include "app/core/document_file.h"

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

/// Whether the first save is to make the file.
static bool IsNewFile(const std::filesystem::path& path) {
    std::error_code error;
    return !std::filesystem::exists(path, error) && !error &&
           std::filesystem::is_directory(absolute(path, error).parent_path(), error);
}

FileStamp FileStamp::Of(const std::filesystem::path& path) {
    std::error_code error;
    struct stat status;
    if (stat(path.c_str(), &status) != 0) return {};
    return {std::filesystem::last_write_time(path, error), status.st_ino, static_cast<uint64_t>(status.st_size)};
}

bool FileStamp::IsSame(const FileStamp& other) const {
    bool knowsOnlyTime = place == 0 || other.place == 0;
    return time == other.time && (knowsOnlyTime || (place == other.place && size == other.size));
}

/// 0 for a file that cannot be read.
static int64_t FingerprintOf(const std::filesystem::path& path) {
    uint64_t number = 0xCBF29CE484222325;
    try {
        base::ReadFileInPieces(path, [&](std::string_view bytes) {
            for (unsigned char byte : bytes) number = (number ^ byte) * 0x100000001B3;
        });
    } catch (const base::InputOutputException&) {
        return 0;
    }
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

DocumentFile::DocumentFile(base::Ref<text::TextDocument> document, std::filesystem::path path, Confirm confirm)
    : document(std::move(document)),
      path(std::move(path)),
      confirm(std::move(confirm)),
      placeBeforeReading(FileStamp::Of(this->path).place) {}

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

void DocumentFile::SetPath(std::filesystem::path value) {
    auto present = FileStamp::Of(value);
    SetPath(std::move(value), present.time);
    stamp = present;
}

void DocumentFile::SetPath(std::filesystem::path value, std::filesystem::file_time_type fileTime) {
    path = std::move(value);
    stamp = {fileTime};
    placeBeforeReading = FileStamp::Of(path).place;
    SetFormerText(std::nullopt);
    othersChange = app::OthersChange::None;
    document->SetFileName(base::FromPath(path));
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
    co_return TellOfCopies();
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

base::Task<> DocumentFile::Read(const base::Encoding* encoding) {
    auto keep = RefTo(this);
    auto present = FileStamp::Of(path);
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
    if (IsNewFile(path)) {
        if (hasText) co_return u"There is no such file.";
        document->SetFileName(base::FromPath(path));
        hasText = true;
        co_return u"";
    }
    bool wasOpen = hasText;
    bool wasReadOnly = document->IsReadOnly();
    document->SetIsReadOnly(true);
    try {
        auto reading = Read(encoding);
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
    co_return TellOfCopies();
}

std::u16string DocumentFile::TellOfCopies() const {
    auto copies = path.empty() ? std::vector<std::filesystem::path>() : base::FindCopiesOfCutFile(path);
    if (copies.empty()) return u"";
    std::u16string text = u"A save of " + Name() + u" was cut off. What the file held before is kept until you delete it:";
    for (const auto& copy : copies) text += u"\n" + base::FromPath(copy);
    return text;
}

// --- Other programs

base::Task<bool> DocumentFile::FollowAsync(bool isWriterDone) {
    auto keep = RefTo(this);
    auto turn = co_await base::TakeTurn(lastReading);
    co_return co_await Follow(isWriterDone);
}

base::Task<bool> DocumentFile::Follow(bool isWriterDone) {
    struct Sight {
        FileStamp present;
        bool isGone;
    };
    auto keep = RefTo(this);
    if (!hasText || path.empty()) co_return true;
    auto looking = base::RunOnThreadPool([path = path] {
        std::error_code error;
        bool isGone = !std::filesystem::exists(path, error) && !error;
        return Sight{FileStamp::Of(path), isGone};
    });
    auto seenPath = path;
    auto seenStamp = stamp;
    auto [present, isGone] = co_await looking;
    if (path != seenPath) co_return true;
    if (isWriting) co_return false;
    if (!stamp.IsSame(seenStamp)) co_return false;  // it was saved meanwhile
    if (isGone) {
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
            auto reading = Read(nullptr);
            co_await reading;
            document->SetIsReadOnly(!obstacle.empty());
            co_return true;
        } catch (const base::Exception&) {
            // The user has typed meanwhile, or may not read it: the text is no longer that of the file.
        }
    } else {
        auto compared = document->CurrentSnapshot();
        if (co_await HoldsText(compared->TextData()) && document->CurrentSnapshot() == compared && stamp.IsSame(seenStamp)) {
            stamp = present;
            SetFormerText(compared->TextData());
            othersChange = app::OthersChange::None;
            document->SetIsModified(false);
            co_return true;
        }
        if (co_await HoldsFormerText() && stamp.IsSame(seenStamp)) {
            stamp = present;
            othersChange = app::OthersChange::None;
            co_return true;
        }
    }
    othersChange = app::OthersChange::Written;
    co_return true;
}

bool DocumentFile::HasOthersText() const {
    auto present = FileStamp::Of(path);
    return present.Exists() && !present.IsSame(stamp);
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
    return base::RunOnThreadPool([path = path, expected = fingerprint] { return FingerprintOf(path) == expected; });
}

void DocumentFile::SetFormerText(std::optional<text::StringTree> value) {
    formerText = std::move(value);
    fingerprint = 0;
}

base::Task<> DocumentFile::TakeFingerprintAsync() {
    auto keep = RefTo(this);
    if (fingerprint != 0 || !stamp.Exists()) co_return;
    auto seenPath = path;
    auto seenStamp = stamp;
    auto reading = base::RunOnThreadPool([path = path, stamp = stamp] {
        // Others may have written it, or be doing so now.
        auto isSame = [&] { return FileStamp::Of(path).IsSame(stamp); };
        int64_t found = isSame() ? FingerprintOf(path) : 0;
        return isSame() ? found : 0;
    });
    int64_t found = co_await reading;
    if (path == seenPath && stamp.IsSame(seenStamp)) fingerprint = found;
}

base::Task<bool> DocumentFile::LosesOthersText() const {
    // Undoing may have led back to a time before the file was read again.
    bool hasLeftReading = document->UndoHistory().HasLeftReading();
    if (!HasOthersText() && !hasLeftReading) co_return false;
    if (co_await HoldsText(document->CurrentSnapshot()->TextData())) co_return false;
    co_return hasLeftReading || !co_await HoldsFormerText();
}

bool DocumentFile::AsksBeforeSaving() const {
    return HasOthersText() || document->UndoHistory().HasLeftReading() || Format().hasMixedLineTerminators ||
           Format().hasInvalidBytes;
}

base::Task<bool> DocumentFile::SaveAsync() {
    auto keep = RefTo(this);
    if (!obstacle.empty()) throw base::InvalidOperationException(obstacle);
    auto turn = co_await base::TakeTurn(lastSave);
    co_return co_await Write();
}

base::Task<bool> DocumentFile::Write() {
    auto keep = RefTo(this);
    if (co_await LosesOthersText()) {
        auto agreed =
            confirm({u"Overwrite " + Name() + u"?",
                     u"Another program has changed the file. Overwrite loses its changes. Re-open shows them instead of "
                     u"yours, which Undo brings back.",
                     u"Overwrite", true});
        if (!co_await agreed) co_return false;
    }
    if (Format().hasMixedLineTerminators) {
        auto agreed =
            confirm({u"Make all line ends alike?",
                     u"The lines of " + Name() + u" end in different ways. Saving ends all of them as the first one, with " +
                         std::u16string(NameOf(LineTerminator())) + u".",
                     u"Make alike"});
        if (!co_await agreed) co_return false;
    }
    co_return co_await WriteText();
}

base::Task<bool> DocumentFile::WriteText() {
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
            if (!co_await agreed) co_return false;
        }
        try {
            base::Temporarily writing(isWriting, true);
            auto writtenTerminator = LineTerminator();
            const auto* formerChoice = chosenEncoding;
            auto writtenText = document->CurrentSnapshot()->TextData();
            co_await document->SaveFileAsync(path, writtenTerminator, *encoding);
            SetFormerText(std::move(writtenText));
            stamp = FileStamp::Of(path);
            othersChange = app::OthersChange::None;
            textOfDeletedFile = nullptr;
            formatOfCopy.reset();
            // What was chosen meanwhile is for the next save.
            lineTerminator = writtenTerminator;
            if (chosenLineTerminator == writtenTerminator) chosenLineTerminator.reset();
            if (chosenEncoding == formerChoice) chosenEncoding = nullptr;
            hasText = true;
            // Somebody may have written right after this program, such as one that formats whatever is saved.
            if (!co_await HoldsFormerText()) stamp.time -= std::chrono::seconds(1);
            co_return true;
        } catch (const text::MissingCharacterException& exception) {
            loss = exception.Message() + u" UTF-8 has all characters, but other programs may expect the old encoding.";
        }
        encoding = &base::Encoding::Utf8();
    }
}

}  // namespace veltramond::app
