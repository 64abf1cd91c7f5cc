/*
 * Ties a text document in memory to its file: loads it, follows what other programs do to it, and
 * saves it. The field known says what the file held when last read or written, by stamp, format
 * and text or fingerprint; comparing with it tells a foreign change from an own one. Loading,
 * following and writing take turns through lastUse, and saves are queued by saves before that.
 * Disk work runs elsewhere, so after waiting the path is compared with the former one, and a
 * result for a path that SetPath has replaced is dropped.
 */
#include "app/core/document_file.h"

#include "veltramond/base/disk_work.h"
#include "veltramond/base/encoding.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/base/turn.h"
#include "veltramond/text/model/string_helper.h"
#include "veltramond/text/model/text_document.h"
#include "veltramond/text/model/text_file.h"
#include "veltramond/text/model/undo_history.h"

#include <algorithm>
#include <chrono>
#include <optional>
#include <utility>

namespace veltramond::app {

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

// Without a path there is nothing to load, so the text counts as there from the start; otherwise
// hasText waits for the first load. The test needs this->path, because the parameter has been
// moved from.
DocumentFile::DocumentFile(base::Ref<text::TextDocument> document, std::filesystem::path path, Confirm confirm, Tell tell,
                           base::Ref<FileSaves> saves)
    : document(std::move(document)),
      path(std::move(path)),
      confirm(std::move(confirm)),
      tell(std::move(tell)),
      saves(std::move(saves)),
      hasText(this->path.empty()) {}

DocumentFile::~DocumentFile() = default;

void DocumentFile::OnConstructed() {
    Object::OnConstructed();
    edited = document->TextChanged().Subscribe(
        [this](auto&, const auto& change) { TakeOverIndentation(change.ChangedSnapshotRange()); });
}

void DocumentFile::TakeOverIndentation(const text::TextSnapshotRange& changedRange) {
    if (changedRange.IsDeleted()) return;
    const auto& snapshot = *changedRange.Snapshot();
    // Once an indentation is found, later edits do not change it, unless the whole text is
    // replaced.
    bool isAllNew = changedRange.Length() == snapshot.Length();
    if (hasIndentation && !isAllNew) return;
    // Whole lines are looked at, since a change may begin in the middle of one, but at most
    // 100,000 characters from the first, so that a huge paste does not hold up typing.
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

void DocumentFile::SetPath(std::filesystem::path value, const FileStamp& stamp) {
    path = std::move(value);
    // Only stamp and format are known of the new file, neither text nor fingerprint. Reads and
    // saves still under way for the former path see that path differs and leave this alone.
    known = {.stamp = stamp, .format = Format()};
    seen = stamp;
    lastUse = base::CompletedTask();  // the disk of the former path may not answer
    othersChange = app::OthersChange::None;
    document->SetFileName(base::FromPath(path));
}

KnownFile DocumentFile::Known() const {
    // When the history has left the reading, only the format is handed on. Without a stamp to
    // match, a save then has to compare contents before it replaces the file.
    return document->UndoHistory().HasLeftReading() ? KnownFile{.format = Format()} : known;
}

void DocumentFile::SetKnown(const KnownFile& value) {
    known = value;
    seen = value.stamp;
}

const base::Encoding& DocumentFile::Encoding() const {
    return chosenEncoding ? *chosenEncoding : *Format().encoding;
}

bool DocumentFile::HasNewFormat() const {
    return !path.empty() && (&Encoding() != Format().encoding || LineTerminator() != Format().lineTerminator);
}

void DocumentFile::SetUsualEncoding(const base::Encoding* value) {
    usualEncoding = value && !value->IsUnicode() ? value : nullptr;
}

base::Task<std::u16string> DocumentFile::LoadCopyAsync(std::filesystem::path copy) {
    auto keep = RefTo(this);
    // Typing is barred during the read, because SetText would replace it. Both ways out lift this
    // again.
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
    // The field known stays as it was: this text comes from a copy, not from the file at path.
    document->SetText(std::move(content.text));
    if (!path.empty()) document->SetFileName(base::FromPath(path));
    hasText = true;
    TellOfCopies().Forget();
    co_return u"";
}

base::Task<const base::Encoding*> DocumentFile::FindEncodingAsync(const base::Encoding* otherwise) const {
    auto finding = base::RunOnThreadPool([path = path] { return text::ReadTextFile(path).format.encoding; });
    try {
        // Only a Unicode finding outweighs the encoding given. Null means that the file could not
        // be read; Read then tries without an encoding and meets the error itself.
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
        // A file that is unchanged and was read in this encoding needs no second look. Otherwise
        // it may have become Unicode meanwhile: a Latin-1 file rewritten as UTF-8 ends with a null
        // encoding here, and loading finds UTF-8 by itself.
        if (!present.IsSame(known.stamp) || former != Format().encoding) {
            auto finding = FindEncodingAsync(former);
            encoding = co_await finding;
        }
        if (encoding && encoding->IsUnicode()) encoding = nullptr;
    }
    auto load = [&] { return encoding ? document->LoadFileAsync(path, *encoding) : document->LoadFileAsync(path); };
    auto reload = [&] { return encoding ? document->ReloadFileAsync(path, *encoding) : document->ReloadFileAsync(path); };
    auto loading = hasText ? reload() : load();
    co_await loading;
    // What is typed looks like what is there.
    bool hasLineEnds = document->CurrentSnapshot()->Lines().Count() > 1;
    auto lineTerminator = hasLineEnds ? document->FileFormat().lineTerminator : Format().lineTerminator;
    known = {.stamp = present, .format = document->FileFormat(), .text = document->CurrentSnapshot()->TextData()};
    known.format.lineTerminator = lineTerminator;
    seen = present;
    othersChange = app::OthersChange::None;
    textOfDeletedFile = nullptr;
    hasText = true;
    const auto& snapshot = document->CurrentSnapshot();
    TakeOverIndentation({snapshot, snapshot->TextRange()});
    obstacle.clear();
    // The text stays in view, but as long as obstacle is set, LoadAsync leaves it read-only and
    // SaveAsync refuses.
    if (Format().hasNullCharacters) {
        obstacle = Name() + u" holds null characters, so it is no text. You can look at it, but not change it.";
    }
    if (!Format().hasMixedLineTerminators && !Format().hasInvalidBytes) co_return;
    // The text does not tell what such a file held.
    auto counting = base::RunInLine(path, [path = path, present] {
        // The stamp is looked at after the counting: a file changed in between gives 0, no
        // fingerprint, rather than that of a newer content.
        int64_t found = FingerprintOf(path);
        return FileSight::Of(path).stamp.IsSame(present) ? found : 0;
    });
    auto readPath = path;
    int64_t found = co_await counting;
    if (path != readPath) co_return;
    // Must go, or a fingerprint could be counted from a text that has lost the mixed line ends or
    // the invalid bytes.
    known.text.reset();
    known.fingerprint = found;
}

base::Task<> DocumentFile::TakeFingerprintAsync() {
    auto keep = RefTo(this);
    if (known.fingerprint != 0) co_return;
    auto counted = known;
    auto counting = base::RunOnThreadPool([counted] { return counted.CountFingerprint(); });
    int64_t found = co_await counting;
    // Another read or save may have replaced known during the counting; its stamp tells. Otherwise
    // the text can go, as the number is enough to compare with.
    if (found == 0 || known.stamp != counted.stamp) co_return;
    known.fingerprint = found;
    known.text.reset();
}

base::Task<std::u16string> DocumentFile::LoadAsync(const base::Encoding* encoding) {
    auto keep = RefTo(this);
    // Held until the coroutine ends, so no following or writing of the same path comes between
    // look and read.
    auto turn = co_await base::TakeTurn(lastUse);
    bool wasOpen = hasText;
    if (!wasOpen) document->SetIsReadOnly(true);  // it may be in view while the disk does not answer
    auto looking = FileSight::OfAsync(path);
    auto seenPath = path;
    auto sight = co_await looking;
    if (path != seenPath) co_return u"";  // the text belongs to another one by now
    // A path without a file opens as an empty, editable document; one that is already open reports
    // the loss and keeps its text.
    if (sight.IsNewFile()) {
        if (wasOpen) co_return u"There is no such file.";
        document->SetIsReadOnly(false);
        document->SetFileName(base::FromPath(path));
        obstacle.clear();
        hasText = true;
        co_return u"";
    }
    bool wasReadOnly = document->IsReadOnly();
    document->SetIsReadOnly(true);
    try {
        auto reading = Read(encoding, sight.stamp);
        co_await reading;
    } catch (const base::Exception& exception) {
        // A failed re-open leaves text and read-only state as they were. A failed first load
        // becomes the obstacle: the document stays read-only and cannot be saved over the file.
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
    auto turn = co_await base::TakeTurn(lastUse);
    co_return co_await Follow(isWriterDone);
}

// False asks the caller to come again later, because the file may still be half written; every
// other outcome is true, even if nothing could be found out.
base::Task<bool> DocumentFile::Follow(bool isWriterDone) {
    auto keep = RefTo(this);
    if (!hasText || path.empty()) co_return true;
    auto looking = FileSight::OfAsync(path);
    auto seenPath = path;
    auto sight = co_await looking;
    const auto& present = sight.stamp;
    if (path != seenPath) co_return true;
    seen = present;
    if (sight.isMissing) {
        // The exchange empties the stamp, so the loss is news only once, and a file that comes
        // back differs from what is known.
        bool isNews = std::exchange(known.stamp, {}).Exists();
        if (!isNews && othersChange != app::OthersChange::Deleted) co_return true;
        othersChange = app::OthersChange::Deleted;
        if (document->IsModified()) co_return true;
        // Marked as modified because the file no longer holds the text. The snapshot is kept so
        // that, if the file returns before anything is typed, the text still counts as untouched
        // and is read anew.
        textOfDeletedFile = document->CurrentSnapshot();
        document->SetIsModified(true);
        co_return true;
    }
    if (!present.Exists()) co_return true;  // nobody can tell now
    if (present.IsSame(known.stamp)) {
        othersChange = app::OthersChange::None;
        co_return true;
    }
    auto age = FileStamp::Time::clock::now() - present.time;
    // Changed 300 ms ago means wait, 2 s ago means go on. A time in the future, from a clock that
    // differs, gives a negative age and is not waited for.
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
        // The user has typed, so the file is not read over the text; only contents are compared.
        // If the file holds the same as the text, it counts as saved; if it holds what was known,
        // merely the stamp has changed. Anything else is a foreign change.
        FileSave text{path, document->CurrentSnapshot(), LineTerminator(), &Encoding(), known};
        auto reading = base::RunInLine(path, [path = path] { return FingerprintOf(path); });
        auto counting =
            base::RunOnThreadPool([text] { return std::pair(text.CountFingerprint(), text.known.CountFingerprint()); });
        int64_t held = co_await reading;
        auto [own, former] = co_await counting;
        if (path != seenPath) co_return true;
        if (held != 0 && held == own) {
            auto written = text.WrittenIn(*text.encoding);
            written.stamp = present;
            TakeOver(text, written);  // as if this program had written it
            co_return true;
        }
        if (held != 0 && held == former) {
            known.stamp = present;
            othersChange = app::OthersChange::None;
            co_return true;
        }
    }
    othersChange = app::OthersChange::Written;
    co_return true;
}

// --- Saving

base::Task<bool> DocumentFile::SaveAsync() {
    auto keep = RefTo(this);
    if (!obstacle.empty()) throw base::InvalidOperationException(obstacle);
    // The save keeps its own snapshot, encoding and known state from this moment. What is typed
    // while it waits for its turn is not written, and TakeOver sees the difference afterwards.
    auto save =
        std::make_shared<FileSave>(FileSave{path, document->CurrentSnapshot(), LineTerminator(), &Encoding(), Known()});
    auto turn = co_await saves->TakeTurn(save);
    co_return co_await Write(save);
}

/// Whether a save would take back what other programs have written into the file that looks like this.
static bool LosesOthersText(const FileSave& save, const FileStamp& present) {
    if (!present.Exists() || present.IsSame(save.known.stamp)) return false;
    int64_t held = FingerprintOf(save.path);
    // Equal contents lose nothing, whether they match what was known or what will be written. A
    // fingerprint of 0 says that nothing can be compared, so it counts as a loss and the user is
    // asked.
    return held == 0 || (held != save.known.CountFingerprint() && held != save.CountFingerprint());
}

base::Task<bool> DocumentFile::Ask(std::shared_ptr<FileSave> save, FileQuestion question) {
    auto keep = RefTo(this);
    saves->SetIsAsking(*save, true);
    auto agreed = confirm(std::move(question));
    bool isAgreed = co_await agreed;
    saves->SetIsAsking(*save, false);
    co_return isAgreed;
}

base::Task<bool> DocumentFile::MayReplaceOthersText(std::shared_ptr<FileSave> save) {
    auto keep = RefTo(this);
    auto comparing = base::RunInLine(save->path, [save] {
        auto present = FileSight::Of(save->path).stamp;
        return std::pair(present, LosesOthersText(*save, present));
    });
    auto [present, losesText] = co_await comparing;
    // The stamp that was compared is kept for Write, which replaces only a file that still has it.
    // Before a question it is emptied: whoever agrees to overwrite accepts whatever is there.
    save->replaced = losesText ? std::nullopt : std::optional(present);
    if (!losesText) co_return true;
    auto asking =
        Ask(save, {u"Overwrite " + base::FromPath(save->path.filename()) + u"?",
                   u"Another program has changed the file. Overwrite loses its changes. Re-open shows them instead "
                   u"of yours, which Undo brings back.",
                   u"Overwrite", true});
    co_return co_await asking;
}

base::Task<bool> DocumentFile::Write(std::shared_ptr<FileSave> save) {
    auto keep = RefTo(this);
    auto first = MayReplaceOthersText(save);
    bool mayReplace = co_await first;
    if (!mayReplace) co_return false;
    std::u16string name = base::FromPath(save->path.filename());
    const auto& format = save->known.format;
    if (format.hasMixedLineTerminators) {
        auto asking = Ask(save, {u"Make all line ends alike?",
                                 u"The lines of " + name +
                                     u" end in different ways. Saving ends all of them as the first "
                                     u"one, with " +
                                     std::u16string(NameOf(save->lineTerminator)) + u".",
                                 u"Make alike"});
        bool isAgreed = co_await asking;
        if (!isAgreed) co_return false;
    }
    const auto* encoding = save->encoding;
    std::u16string loss;
    if (format.hasInvalidBytes) {
        loss = u"Some bytes of the file are no " + encoding->Name() + u". They show as \uFFFD, and would be saved as that.";
        if (!encoding->IsUnicode()) encoding = &base::Encoding::Utf8();
    }
    // Goes round again in two cases: the file changed after the comparison, or a character is
    // missing in the encoding. Saving "€" as Latin-1 fails first, sets loss and UTF-8, asks, and
    // writes in the second round.
    for (;;) {
        if (!loss.empty()) {
            auto asking =
                Ask(save, {u"Save " + name + u" as " + encoding->Name() + u"?", loss, u"Save as " + encoding->Name()});
            bool isAgreed = co_await asking;
            if (!isAgreed) co_return false;
            loss.clear();
        }
        try {
            auto written = save->WrittenIn(*encoding);
            auto counting = base::RunOnThreadPool([written] { return written.CountFingerprint(); });
            written.fingerprint = co_await counting;
            written.text.reset();
            auto noting = saves->NoteBegin(*save, written.fingerprint);
            co_await noting;
            auto otherUse = base::CompletedTask();
            // Taken only now, so that an open question does not block reading. If the path has
            // changed, reads of the new one need not wait, and an already finished task serves.
            auto use = co_await base::TakeTurn(path == save->path ? lastUse : otherUse);
            auto writing = base::RunInLine(save->path, [save, encoding]() -> std::optional<FileStamp> {
                // Handed to the writing to see whether the file is still the one compared. If not,
                // the result is empty and the comparison is made again below.
                auto isAsCompared = [&] { return !save->replaced || FileSight::Of(save->path).stamp == *save->replaced; };
                bool isWritten =
                    text::WriteTextFile(save->path, save->text->TextData(), save->lineTerminator, *encoding, isAsCompared);
                return isWritten ? std::optional(FileSight::Of(save->path).stamp) : std::nullopt;
            });
            auto stamp = co_await writing;
            if (!stamp) {
                use = nullptr;  // the user may want to read the file
                auto next = MayReplaceOthersText(save);
                mayReplace = co_await next;
                if (!mayReplace) co_return false;
                continue;
            }
            written.stamp = *stamp;
            // Somebody may have written right after this program, such as one that formats whatever is saved.
            auto reading = base::RunInLine(save->path, [save] { return FingerprintOf(save->path); });
            bool isUntouched = co_await reading == written.fingerprint;
            // A stamp one second too early no longer matches the file, so Follow will look at its
            // content instead of taking it for this program's own.
            if (!isUntouched) written.stamp.time -= std::chrono::seconds(1);
            saves->NoteEnd(*save, written);
            TakeOver(*save, written);
            co_return true;
        } catch (const text::MissingCharacterException& exception) {
            loss = exception.Message() + u" UTF-8 has all characters, but other programs may expect the old encoding.";
        }
        encoding = &base::Encoding::Utf8();
    }
}

void DocumentFile::TakeOver(const FileSave& save, const KnownFile& written) {
    if (path != save.path) return;  // the text belongs to another one by now
    known = written;
    seen = written.stamp;
    othersChange = app::OthersChange::None;
    textOfDeletedFile = nullptr;
    // What was chosen meanwhile is for the next save.
    if (chosenLineTerminator == save.lineTerminator) chosenLineTerminator.reset();
    if (chosenEncoding == save.encoding) chosenEncoding = nullptr;
    hasText = true;
    // If the snapshots differ, typing went on while the file was written, and the flag is set
    // again right after.
    document->SetIsModified(false);
    // No undoing may lead to a text that would count as saved.
    if (document->CurrentSnapshot() != save.text) document->SetIsModified(true);
}

}  // namespace veltramond::app
