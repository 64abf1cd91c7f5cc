/*
 * Keeps the open documents and their unsaved texts on disk, so that the next run can bring them
 * back. The program locks a folder of its own, which holds a list of the documents and copies of
 * their texts. Find chooses that folder and gathers what other runs have left, and Take makes
 * documents of it. Later changes start a timer, whose tick leads through SaveAsync and SaveInTurn
 * to Write. That writes new copies first, then the list that names them, and removes old copies
 * last, so that a run that is killed in between leaves the former list with its copies.
 */
#include "app/core/services/workspace.h"

#include "app/core/services/stored_path.h"
#include "veltramond/base/disk_work.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/base/guid.h"
#include "veltramond/base/log.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/base/turn.h"
#include "veltramond/base/unicode.h"
#include "veltramond/text/model/text_file.h"
#include "veltramond/text/model/text_position_range_collection.h"
#include "veltramond/text/model/text_snapshot.h"

#include <algorithm>
#include <optional>
#include <set>
#include <utility>

namespace veltramond::app {

using base::CompositeValue;
using base::Value;

// Nobody else may read a copy: its file may belong to one user alone.

static void MakePrivateFolder(const std::filesystem::path& path) {
    std::error_code ignored;
    std::filesystem::create_directories(path, ignored);
    std::filesystem::permissions(path, std::filesystem::perms::owner_all, ignored);
}

static void WritePrivateFile(const std::filesystem::path& path, const base::WriteContent& writeContent) {
    // The folder gets its rights first, since the file gets its own only after it has been
    // written.
    MakePrivateFolder(path.parent_path());
    base::WriteFileSafely(path, writeContent);
    using std::filesystem::perms;
    std::error_code ignored;
    std::filesystem::permissions(path, perms::owner_read | perms::owner_write, ignored);
}

// Has three outcomes, so callers must look at lock as well as at the text. With a lock the folder
// is ours; without one, an empty text means that another program holds it, and any other text
// tells why it could not be tried.
std::u16string Workspace::Folder::TryLock() {
    try {
        lock = base::FileLock::TryLock(path / "lock");
        if (lock) MakePrivateFolder(path);
        return u"";
    } catch (const base::InputOutputException& exception) {
        return exception.Message();
    }
}

template <class T>
static T Get(const CompositeValue& values, std::u16string_view name, T otherwise) {
    auto place = std::ranges::find(values, name, &base::NamedValue::name);
    // A value of another type counts as missing, so a damaged entry yields the default instead of
    // an error.
    return place != values.end() && place->value.TryGet<T>() ? place->value.As<T>() : otherwise;
}

static std::u16string NameOfCopy(const CompositeValue& values) {
    return Get(values, u"CurrentTextFileName", std::u16string());
}

// Collects names from the list and from the folder, as either may know some that the other does
// not: the list can name a file that the folder does not show now, and the folder can hold one
// that the list has lost. HasCopy then drops the names that have no file.
void Workspace::Folder::Read() {
    list = std::make_unique<base::SettingsStore>(ListPath());
    std::set<std::string> names;
    if (const auto* entries = list->Root().FindContainer(u"Documents")) {
        for (const auto& entry : entries->Values()) {
            if (const auto* values = entry.value.TryGet<CompositeValue>()) names.insert(base::ToUtf8(NameOfCopy(*values)));
        }
    }
    std::error_code error;
    for (std::filesystem::directory_iterator next(CopyPath(""), error), end; !error && next != end; next.increment(error)) {
        if (next->path().extension() == ".txt") names.insert(next->path().filename());
    }
    for (const auto& name : names) {
        if (HasCopy(name)) copies.insert(name);
    }
    saveNotes = SaveNote::ReadAll(SaveNotesPath());
}

// The copies keep their names, so that the list of this folder also leads to them in the other
// one. A failure is noted under its name and does not hold up the rest; Restore reports it when it
// comes to that copy.
void Workspace::Folder::CopyInto(const Folder& other) {
    for (const auto& name : copies) {
        try {
            // A run that was killed may have left one there already.
            WritePrivateFile(other.CopyPath(name),
                             [&](const base::TakeBytes& write) { base::ReadFileInPieces(CopyPath(name), write); });
        } catch (const base::Exception& exception) {
            problems[name] = exception.Message();
        }
    }
}

bool Workspace::Folder::HasCopy(const std::string& fileName) const {
    // The name may come from the list, and must stay within the folder of the copies: "../a.txt"
    // is refused for its slash.
    bool isName = !fileName.empty() && fileName != "." && fileName != ".." && fileName.find('/') == fileName.npos;
    if (!isName) return false;
    std::error_code error;
    auto type = std::filesystem::symlink_status(CopyPath(fileName), error).type();
    // One that cannot be looked at now may be read later.
    bool isHidden = type == std::filesystem::file_type::none && error != std::errc::filename_too_long;
    // A link is not followed, and so is no regular file. A missing file has the type not_found and
    // gives false, while one whose state cannot be read has the type none and still counts as
    // there. A name that is too long also gives none, but no file can have it.
    return type == std::filesystem::file_type::regular || isHidden;
}

bool Workspace::Folder::IsEmpty() const {
    auto isMissing = [](const std::filesystem::path& file) {
        std::error_code error;
        // If the question itself fails, the file does not count as missing. Find then goes on to
        // lock the folder, and can tell the user about the obstacle.
        return !std::filesystem::exists(file, error) && !error;
    };
    return isMissing(ListPath()) && isMissing(CopyPath(""));
}

Workspace::Workspace(Documents& documents, base::Ref<FileSaves> saves, const std::filesystem::path& allFolder,
                     MakeDocument makeDocument)
    : documents(documents), saves(std::move(saves)), allFolder(allFolder), makeDocument(std::move(makeDocument)) {
    documentsChanged =
        documents.CollectionChanged().Subscribe([this](auto&, const auto& change) { OnDocumentsChanged(change); });
    ticked = timer.Tick().Subscribe([this](auto&, auto) {
        // SaveSoon does nothing while the timer runs. It has to stop here, so that changes made
        // during the save can start it again.
        timer.Stop();
        SaveAsync().Forget();
    });
}

Workspace::~Workspace() {
    // The lock goes with folder, so this waits until the last writing of the list has ended. It
    // looks again every 50 milliseconds, and gives up when the disk counts as stuck, so that
    // closing does not hang.
    while (!listWriting.Wait(std::chrono::milliseconds(50)) && !base::DiskWork::IsStuck(folder.path)) {
    }
}

void Workspace::SaveSoon() {
    // A running timer is not started anew, so steady typing cannot put off the save. While Take
    // adds documents nothing is scheduled, since they come from the disk.
    if (isLoading || timer.IsEnabled()) return;
    // Copies of long texts take their time, and must not slow those who type.
    constexpr int64_t UsualLength = 1'000'000, MostWaits = 15;
    int64_t length = 0;
    for (const auto& document : documents) {
        if (NeedsCopy(*document) && !HasNewestCopy(*document))
            length += document->EditorDocument()->CurrentSnapshot()->Length();
    }
    // Texts of 5,400,000 in total give 5, and so 3 seconds. Below 2,000,000 it is 600
    // milliseconds, and from 15,000,000 on it stays at 9 seconds.
    timer.SetInterval(std::chrono::milliseconds(600) * std::clamp<int64_t>(length / UsualLength, 1, MostWaits));
    timer.Start();
}

void Workspace::SetShownDocument(const base::Ref<Document>& document) {
    shownDocument = document;
    SaveSoon();
}

// Both maps have the bare address of the document as their key, so an entry must go together with
// its document: a later one at the same address would otherwise seem to have a copy already. The
// file of the copy stays until Write clears up.
void Workspace::OnDocumentsChanged(const base::CollectionChangedEventArgs& change) {
    if (change.action == base::CollectionChange::Reset) {
        edits.clear();
        copies.clear();
        for (const auto& document : documents) Follow(document);
    }
    if (change.action == base::CollectionChange::Remove) {
        for (const auto& item : change.oldItems) {
            const auto* document = base::As<Document>(item.Object()).get();
            edits.erase(document);
            copies.erase(document);
        }
    }
    if (change.action == base::CollectionChange::Add) {
        for (const auto& item : change.newItems) Follow(base::As<Document>(item.Object()));
    }
    SaveSoon();
}

void Workspace::Follow(const base::Ref<Document>& document) {
    edits[document.get()] = {
        document->EditorDocument()->TextChanged().Subscribe([this](auto&, const auto&) { SaveSoon(); }),
        // The same text needs a copy when its file is deleted, or is to be encoded in another way.
        document->PropertyChanged().Subscribe([this](auto&, const auto&) { SaveSoon(); }),
    };
}

// --- Reading

static KnownFile ReadKnown(const CompositeValue& values) {
    using FileTime = std::filesystem::file_time_type;
    KnownFile known;
    // Without a stored time this is the earliest one possible, which an ordinary file does not
    // have, so that the file does not pass for the known one by its time.
    known.stamp.time = FileTime(FileTime::duration(Get(values, u"FileTime", FileTime::min().time_since_epoch().count())));
    known.fingerprint = Get(values, u"FileFingerprint", int64_t{0});
    auto& format = known.format;
    const auto* encoding = CharacterEncoding::FromName(Get(values, u"CharacterEncoding", std::u16string())).GetEncoding();
    if (encoding) format.encoding = encoding;
    // WriteKnown leaves this out when there is a mark, hence the default. It matters for the two
    // kinds of UTF-16, where it selects the variant without one.
    if (!Get(values, u"HasMark", true)) {
        if (encoding == &base::Encoding::Utf16()) format.encoding = &base::Encoding::Utf16WithoutMark();
        if (encoding == &base::Encoding::Utf16BigEndian()) format.encoding = &base::Encoding::Utf16BigEndianWithoutMark();
    }
    format.hasMixedLineTerminators = Get(values, u"HasMixedLineEnds", false);
    format.hasInvalidBytes = Get(values, u"HasInvalidBytes", false);
    return known;
}

// Leaves out what equals the defaults in ReadKnown, so both must change together: no HasMark means
// true there, and no FileFingerprint means 0, which stands for none.
static void WriteKnown(const KnownFile& known, const base::Encoding& encoding, CompositeValue& values) {
    values.push_back({u"CharacterEncoding", std::u16string(CharacterEncoding::Of(encoding).Name())});
    if (encoding.Mark().empty()) values.push_back({u"HasMark", false});
    if (known.format.hasMixedLineTerminators) values.push_back({u"HasMixedLineEnds", true});
    if (known.format.hasInvalidBytes) values.push_back({u"HasInvalidBytes", true});
    values.push_back({u"FileTime", static_cast<int64_t>(known.stamp.time.time_since_epoch().count())});
    if (known.fingerprint != 0) values.push_back({u"FileFingerprint", known.fingerprint});
}

/// Tells whether the list has lost some.
static constexpr std::u16string_view CopyCountKey = u"CopyCount";

static std::u16string Join(std::u16string problems, const std::u16string& problem) {
    if (!problems.empty() && !problem.empty()) problems += u"\n\n";
    return problems + problem;
}

// Touches no member of the workspace, because Write lets it run on the disk's side while the
// documents stay in use. What it finds goes back as a value, and Take applies it.
Workspace::Found Workspace::Find(const std::filesystem::path& allFolder) {
    constexpr int MostPrograms = 20;
    Found found;
    // Tries "Default", "Default 2" and so on up to "Default 20", until one can be locked. The
    // first reason for a failure is kept. If there is none although no lock was gained, other
    // programs hold all twenty.
    for (int number = 1; number <= MostPrograms && !found.own.lock; ++number) {
        found.own = {.path = allFolder / (number == 1 ? "Default" : "Default " + std::to_string(number))};
        std::u16string reason = found.own.TryLock();
        if (found.obstacle.empty()) found.obstacle = reason;
    }
    if (!found.own.lock) {
        if (found.obstacle.empty()) {
            found.obstacle = u"Other programs keep their texts in all folders of \"" + base::FromPath(allFolder) + u"\".";
        }
        return found;
    }
    // A later folder did work, so the reason no longer stands in the way. If "Default" failed and
    // "Default 2" was locked, the loop below meets "Default" again, and reports it among the
    // problems unless it is empty.
    found.obstacle.clear();
    found.own.Read();
    found.problems = found.own.list->Problem();
    std::error_code error;
    for (std::filesystem::directory_iterator next(allFolder, error), end; !error && next != end; next.increment(error)) {
        Folder other{.path = next->path()};
        if (other.path == found.own.path || !std::filesystem::is_directory(other.path, error)) continue;
        if (other.IsEmpty()) continue;  // for the next program that starts
        std::u16string obstacle = other.TryLock();
        if (!obstacle.empty()) {
            found.problems = Join(found.problems, u"Texts that were not saved may lie in a folder that cannot be used:\n" +
                                                      obstacle + u"\nThose of this session are kept in \"" +
                                                      base::FromPath(found.own.path) + u"\".");
        }
        // No lock and no obstacle means that a running program uses the folder, and its texts are
        // left to it.
        if (!other.lock) continue;
        other.Read();
        // Done before any document is made, since Restore points documents to the copy in the own
        // folder, wherever the entry came from.
        other.CopyInto(found.own);
        found.others.push_back(std::move(other));
    }
    return found;
}

std::u16string Workspace::Load(bool withSavedDocuments) {
    return Take(Find(allFolder), withSavedDocuments);
}

std::u16string Workspace::Take(Found found, bool withSavedDocuments) {
    if (!found.own.lock) return u"";  // the first save tells why
    // Adding documents raises the events that call SaveSoon, and this keeps them from starting the
    // timer. The own folder must be in place before RestoreAll, because Restore builds the paths
    // of the copies from it.
    base::Temporarily loading(isLoading, true);
    folder = std::move(found.own);
    MakePrivateFolder(folder.SaveNotesPath());
    saves->SetFolder(folder.SaveNotesPath());
    std::u16string problems = Join(std::move(found.problems), RestoreAll(folder, withSavedDocuments).problem);
    for (auto& other : found.others) {
        auto restored = RestoreAll(other, withSavedDocuments);
        problems = Join(problems, restored.problem);
        // Else what is there stays there, for the next run.
        if (!restored.hasMore) takenOver.push_back(std::move(other));
    }
    // The folders in takenOver keep their locks until Write has stored their texts in the own list
    // and emptied them. One that was not fully restored is let go with found.
    return problems;
}

// Restores what the list names, and then, if the list does not fit the copies, also those that it
// does not name. An entry that fails is noted and sets hasMore, and the others are still tried.
Workspace::Restored Workspace::RestoreAll(const Folder& from, bool withSavedDocuments) {
    Restored result;
    auto restore = [&](const CompositeValue& values, bool withSaved) {
        try {
            Restore(from, values, withSaved);
        } catch (const base::Exception& exception) {
            result.problem = exception.Message();
            result.hasMore = true;
        }
    };
    const auto* entries = from.list->Root().FindContainer(u"Documents");
    bool isDamaged = !entries;
    int copyCount = 0;
    std::set<std::u16string> named;
    std::u16string lost;
    if (entries) {
        for (const auto& entry : entries->Values()) {
            const auto* values = entry.value.TryGet<CompositeValue>();
            std::u16string copyName = values ? NameOfCopy(*values) : u"";
            bool hasPath = values && !ReadPath(*values).empty();
            bool hasCopy = from.copies.contains(base::ToUtf8(copyName));
            // Said of files that are really gone: HasCopy lets one that cannot be looked at count
            // as there, and that one fails later, with its own message.
            if (!copyName.empty() && !hasCopy) lost += u"\n- " + Get(*values, u"Name", copyName);
            // An entry needs its copy if it names one, and otherwise at least a path. With
            // neither, it has lost something.
            isDamaged |= copyName.empty() ? !hasPath : !hasCopy;
            copyCount += hasCopy;
            // Also when restoring fails, so that the same copy is not tried a second time as a
            // recovered one.
            named.insert(copyName);
            if (values) restore(*values, withSavedDocuments);
        }
    }
    Value writtenCount = from.list->Root().Find(CopyCountKey);
    // Finds entries that vanished without a trace: if 3 were written and the entries lead to 2
    // copies, one is missing. A list without the number is not judged by it.
    isDamaged |= writtenCount.TryGet<int>() && writtenCount.As<int>() != copyCount;
    if (!lost.empty()) lost.insert(0, u"Somebody has deleted the unsaved text of:");
    auto tellOfLost = [&] {
        result.problem = Join(std::move(result.problem), lost);
        return std::move(result);
    };
    // Copies without an entry are no damage by themselves. A run that ended after writing a copy
    // but before the list, or before RemoveOldCopies, leaves some that nobody needs, and they must
    // not come back as documents.
    if (!isDamaged) return tellOfLost();
    // All copies that the list has lost become documents: nobody else knows of them.
    int number = 0;
    for (const auto& fileName : from.copies) {
        std::u16string copyName = base::FromUtf8(fileName);
        if (named.contains(copyName)) continue;
        std::u16string name = u"Recovered" + base::FromUtf8(std::to_string(++number)) + u".txt";
        restore({{u"Name", name}, {u"CurrentTextFileName", copyName}}, false);
    }
    return tellOfLost();
}

void Workspace::Restore(const Folder& from, const CompositeValue& values, bool withSavedDocuments) {
    std::string copyName = base::ToUtf8(NameOfCopy(values));
    bool hasCopy = from.copies.contains(copyName);
    // The same copy can be named twice: if a run was killed after it had stored a text taken over
    // from another folder, but before that folder was emptied, both lists have it. The first one
    // wins.
    if (std::ranges::any_of(copies, [&](const auto& entry) { return entry.second.fileName == copyName; })) return;
    auto path = ReadPath(values);
    // With a copy, the document comes back in any case. Without one, it must be wanted, have a
    // path, and not be open already.
    if (!hasCopy && (!withSavedDocuments || path.empty() || Document::Find(documents, path))) return;
    if (auto failure = from.problems.find(copyName); hasCopy && failure != from.problems.end()) {
        // Caught in RestoreAll, which sets hasMore, so that the other folder is not emptied while
        // its text is missing here.
        throw base::InputOutputException(failure->second);
    }

    auto document =
        makeDocument(Get(values, u"FileType", std::u16string()), Get(values, u"Name", std::u16string(u"Document")), path);
    auto known = ReadKnown(values);
    auto lineEndOf = [](int number) { return LineEnd::Of(static_cast<text::LineTerminator>(number)).lineTerminator; };
    known.format.lineTerminator = lineEndOf(Get(values, u"LineEnd", static_cast<int>(document->LineEnd())));
    int64_t time = Get(values, u"TextTime", int64_t{0});
    if (hasCopy) {
        std::vector<int64_t> newerTexts;
        // Compares the saves of this file with the time of the copy. With a TextTime of 100, a
        // save noted at 90 gives the fingerprint by which the file is known, and one noted at 120
        // goes into newerTexts, since the file may then hold a later text than the copy. Without a
        // TextTime, every save after 0 counts as newer.
        for (const auto& note : from.saveNotes) {
            if (note.file != path) continue;
            if (note.time > time) {
                newerTexts.push_back(note.fingerprint);
            } else {
                known.fingerprint = note.fingerprint;  // if the save was in time; else the file looks as before
            }
        }
        document->SetUnsavedCopy({folder.CopyPath(copyName), Get(values, u"IsModified", true), newerTexts});
        if (!document->HasFile()) document->File().SetEncoding(*known.format.encoding);
    }
    document->File().SetKnown(known);
    auto position = [&](std::u16string name) {
        // Negative numbers become 0. Whether the text has such a line is not checked here.
        return text::TextPosition(std::max(0, Get(values, name + u".Line", 0)),
                                  std::max(0, Get(values, name + u".Character", 0)));
    };
    document->scrollState.verticalAnchorTextPosition = position(u"ViewFirstVisiblePosition");
    document->scrollState.horizontalAmount = std::max(0.0, Get(values, u"ViewFirstVisibleX", 0.0));
    document->selection = text::TextPositionRange::CreateCollection(
        {position(u"ViewSelectionRange.StartPosition"), position(u"ViewSelectionRange.EndPosition")},
        Get(values, u"ViewSelectionRange.IsBlock", false));
    documents.Add(document);
    // There is no snapshot yet. HasNewestCopy accepts the copy as long as the document is not
    // loaded; after that the snapshots differ, and a document that still needs a copy gets a new
    // one.
    if (hasCopy) copies[document.get()] = {copyName, nullptr, known, time};
}

// --- Writing

CompositeValue Workspace::Describe(const base::Ref<Document>& document) const {
    CompositeValue values;
    auto addPosition = [&](std::u16string name, text::TextPosition position) {
        values.push_back({name + u".Line", position.line});
        values.push_back({name + u".Character", position.character});
    };
    values.push_back({u"Name", document->Name()});
    if (document->HasFile()) StorePath(document->File().Path(), values);
    values.push_back({u"FileType", document->FileType()->Name()});
    auto copy = copies.find(document.get());
    // Another encoding for the next save would misread the file as it is.
    const auto& encoding = copy == copies.end() ? *document->File().Format().encoding : document->File().Encoding();
    // With a copy, the state of the file is the one from the moment of the copy, so that text and
    // file fit together in the next run.
    WriteKnown(copy == copies.end() ? document->File().Known() : copy->second.known, encoding, values);
    values.push_back({u"LineEnd", static_cast<int>(document->LineEnd())});
    addPosition(u"ViewFirstVisiblePosition", document->scrollState.verticalAnchorTextPosition);
    values.push_back({u"ViewFirstVisibleX", document->scrollState.horizontalAmount});
    addPosition(u"ViewSelectionRange.StartPosition", document->selection->Primary().startPosition);
    addPosition(u"ViewSelectionRange.EndPosition", document->selection->Primary().endPosition);
    if (document->selection->IsBlock()) values.push_back({u"ViewSelectionRange.IsBlock", true});
    if (copy != copies.end()) {
        values.push_back({u"CurrentTextFileName", base::FromUtf8(copy->second.fileName)});
        values.push_back({u"TextTime", copy->second.time});
        // Restore takes a missing value as true. False occurs for a document without a file, which
        // has a copy even when nothing was changed.
        if (!document->IsModified()) values.push_back({u"IsModified", false});
    }
    return values;
}

base::Task<std::u16string> Workspace::SaveAsync() {
    // At most one save waits behind the one that runs, and all who ask meanwhile share it: it has
    // not begun to look at the documents, so it will include their changes.
    if (isNextWaiting) return nextSave;
    // Set before the call, because SaveInTurn may get its turn at once and set it back.
    isNextWaiting = true;
    return nextSave = SaveInTurn();
}

base::Task<std::u16string> Workspace::SaveInTurn() {
    // This object may be gone after each co_await. The weak pointer lies in the coroutine itself
    // and can still be asked; members may be used only after that.
    std::weak_ptr<const bool> life = lifetime;
    auto turn = co_await base::TakeTurn(lastSave);
    if (life.expired()) co_return u"";
    // From here on Write may already have passed a document, so whoever asks now needs another
    // save.
    isNextWaiting = false;
    std::u16string result = co_await Write();
    if (life.expired()) co_return result;
    // Tries again after five seconds, even if nobody changes anything. SaveSoon leaves this timer
    // alone while it runs.
    if (!result.empty()) {
        timer.SetInterval(std::chrono::seconds(5));
        timer.Start();
    }
    // The same failure in several attempts is announced once, and so is its end, when the text
    // becomes empty.
    if (std::exchange(problem, result) != result) problemChanged.Raise(*this, nullptr);
    co_return result;
}

bool Workspace::NeedsCopy(const Document& document) {
    return document.IsModified() || !document.HasFile();
}

/// A file that was written anew with what it held is the same.
static bool AreSame(const KnownFile& left, const KnownFile& right) {
    // Two zeros do not make the files the same, as 0 means that no fingerprint was taken. With
    // different stamps, 7 and 7 are the same, but 0 and 0 are not.
    return left.stamp == right.stamp || (left.fingerprint != 0 && left.fingerprint == right.fingerprint);
}

bool Workspace::HasNewestCopy(const Document& document) const {
    // One that was not read since the last run has its copy.
    if (!document.IsLoaded()) return true;
    auto copy = copies.find(&document);
    // The text alone is not enough: after the file was saved or read anew, the same text belongs
    // to another state of the file, and the list would describe the old one.
    return copy != copies.end() && copy->second.snapshot == document.EditorDocument()->CurrentSnapshot() &&
           AreSame(copy->second.known, document.File().Known());
}

bool Workspace::IsUpToDate() const {
    return std::ranges::all_of(documents, [this](const auto& document) {
        // A copy that is no longer needed also counts as work to do, since the list on disk still
        // names it and the next run would bring it back.
        return NeedsCopy(*document) ? HasNewestCopy(*document) : !copies.contains(document.get());
    });
}

base::Task<Workspace::Copy> Workspace::WriteCopy(base::Ref<Document> document) {
    // Both as they are at this moment.
    auto snapshot = document->EditorDocument()->CurrentSnapshot();
    auto known = document->File().Known();
    // The entry in copies stays for long, and needs just the stamp, the fingerprint and the
    // format.
    known.text.reset();
    // Taken before the writing, together with the snapshot: a save that is noted while the copy is
    // being written is then newer than the copy, and Restore sees it as such.
    int64_t time = SaveNote::Now();
    // A new name for every copy. The former file is not touched, and the list on disk goes on
    // leading to it until the new list is written.
    std::string fileName = base::ToUtf8(base::Guid::NewGuid().ToString('N')) + ".txt";
    auto path = folder.CopyPath(fileName);
    auto writing = base::RunOnThreadPool([path, snapshot] {
        // Copies are UTF-8 with plain newlines, whatever the document uses; its own encoding and
        // line ends stand in the list.
        WritePrivateFile(path, [&](const base::TakeBytes& write) {
            text::EncodeText(snapshot->TextData(), text::LineTerminator::Newline, base::Encoding::Utf8(), write);
        });
        return true;
    });
    co_await writing;
    co_return Copy{fileName, snapshot, known, time};
}

/// Those that no document needs now, and all that was in the folders which this program has taken over.
static void RemoveOldCopies(const std::filesystem::path& copies, const std::set<std::string>& used,
                            const std::vector<std::filesystem::path>& takenOver) {
    std::error_code error;
    for (std::filesystem::directory_iterator next(copies, error), end; !error && next != end; next.increment(error)) {
        std::error_code ignored;
        if (!used.contains(next->path().filename().string())) std::filesystem::remove(next->path(), ignored);
    }
    // Takes away the list, the copies and the notes, but leaves the folder and its lock file.
    // IsEmpty then finds it free for the next program.
    for (const auto& other : takenOver) {
        std::filesystem::remove(other / "workspace.xml", error);
        std::filesystem::remove_all(other / "copies", error);
        std::filesystem::remove_all(other / "saves", error);
    }
}

base::Task<std::u16string> Workspace::Write() {
    std::u16string problem;
    std::weak_ptr<const bool> life = lifetime;
    // Without a folder each save looks for one again. The obstacle is returned as the problem,
    // which makes SaveInTurn try once more.
    if (!folder.lock) {
        auto finding = base::AskDisk(allFolder, [all = allFolder] { return std::make_shared<Found>(Find(all)); });
        auto found = co_await finding;
        if (life.expired() || !found->own.lock) co_return found->obstacle;
        std::u16string notice = Take(std::move(*found), false);
        // Logged and not returned, because a returned text would count as a failed save.
        if (!notice.empty()) base::Log(notice);
    }
    // Each once. Meanwhile documents come, go, and get their texts: in the end, all that need a copy have one.
    std::set<base::Ref<Document>> done;
    // Searches from the beginning each time, since documents may come and go during every co_await
    // and an iterator would not outlast that. The set keeps a document that is being typed in from
    // being copied without end; its later changes have started the timer.
    auto findNext = [&] {
        auto next = std::ranges::find_if(documents, [&](const auto& document) {
            return !done.contains(document) && NeedsCopy(*document) && !HasNewestCopy(*document);
        });
        return next == documents.end() ? nullptr : *next;
    };
    while (auto document = findNext()) {
        done.insert(document);
        std::optional<Copy> copy;
        try {
            auto counting = document->File().TakeFingerprintAsync();
            co_await counting;
            if (life.expired()) co_return problem;
            copy = co_await WriteCopy(document);
        } catch (const std::exception&) {
            // The other documents still get their copies. The former entry of this one stays, so
            // that the list goes on naming its older copy.
            problem = base::DescribeException(std::current_exception());
        }
        if (life.expired()) co_return problem;
        // If the document was closed meanwhile, its new file stays without an entry and is removed
        // with the old copies.
        if (!copy || !documents.Contains(document)) continue;
        bool isOlderThanFile = !AreSame(copy->known, document->File().Known());
        if (isOlderThanFile) {
            // The copy describes a state of the file that has passed. The document is looked at
            // again, and gets another copy only if it still needs one.
            done.erase(document);  // it was saved meanwhile
        } else {
            copies[document.get()] = std::move(*copy);
        }
    }
    // Before the list is built, as Describe, the count and the names in use all go by this map.
    std::erase_if(copies, [](const auto& entry) { return !NeedsCopy(*entry.first); });
    try {
        auto& list = folder.list->Root().Container(u"Documents");
        list.Clear();
        std::vector<base::Ref<Document>> ordered(documents.begin(), documents.end());
        // The shown document is written first and so restored first, while the others keep their
        // order: A, B, C with B shown become B, A, C.
        std::ranges::stable_partition(ordered, [shown = shownDocument.lock()](const auto& each) { return each == shown; });
        int number = 0;
        for (const auto& document : ordered) list.Set(base::FromUtf8(std::to_string(number++)), Describe(document));
        folder.list->Root().Set(CopyCountKey, static_cast<int>(copies.size()));
        std::set<std::string> used;
        for (const auto& [document, copy] : copies) used.insert(copy.fileName);
        auto changes = folder.list->BeginSave();
        std::vector<std::filesystem::path> former;
        for (const auto& other : takenOver) former.push_back(other.path);
        bool isComplete = problem.empty();
        // The work gets values and nothing of this object, which may be gone before it ends.
        listWriting = base::AskDisk(folder.path, [changes, used, former, isComplete, copies = folder.CopyPath(""),
                                                  notes = folder.SaveNotesPath(), firstTime = saves->FirstTime()] {
            // The list comes first. If writing it fails, the exception skips the removal, and the
            // copies that the former list names are still there.
            if (changes) changes->Run();
            // After a failed copy nothing is removed, neither here nor in the folders taken over.
            if (!isComplete) return;
            RemoveOldCopies(copies, used, former);
            SaveNote::RemoveOlder(notes, firstTime);
        });
        // A task of its own to wait for, as the member may go away with the object meanwhile.
        auto writing = listWriting;
        co_await writing;
        if (life.expired()) co_return problem;
        if (changes) folder.list->EndSave(std::move(*changes));
        // Gives the folders free, now that they are emptied and the own list names their texts.
        if (isComplete) takenOver.clear();
    } catch (const std::exception& exception) {
        problem = base::DescribeException(std::current_exception());
    }
    co_return problem;
}

}  // namespace veltramond::app
