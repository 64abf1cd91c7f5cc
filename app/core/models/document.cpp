/*
 * Binds an editor document, its file and the settings into one observable text. The setters change
 * one part, tell its property name and work out the modified state again where it depends on the
 * change. Text comes in through LoadAsync, which lets later callers wait for a reading under way;
 * ReadText takes the unsaved copy if there is one, else calls ReloadAsync. Loading, saving and
 * following pass through Watch, which notes paths whose disk does not answer. Each coroutine first
 * takes a reference to the document, so that it outlives the wait.
 */
#include "app/core/models/document.h"

#include "veltramond/base/disk_work.h"
#include "veltramond/base/encoding.h"
#include "veltramond/base/files.h"
#include "veltramond/text/lexing/search/text_searcher.h"
#include "veltramond/text/model/syntax_language.h"
#include "veltramond/text/model/undo_history.h"

#include <algorithm>
#include <memory>
#include <utility>

namespace veltramond::app {

// The parameter is already moved from when fileType is set; it copies from the member, which is
// declared earlier and so filled first.
Document::Document(Settings givenSettings) : settings(std::move(givenSettings)), fileType(settings.fileType) {}

void Document::OnConstructed() {
    ObservableObject::OnConstructed();
    editorDocument = base::Make<editor::EditorDocument>();
    editorDocument->SetLanguage(fileType->GetSyntaxLanguageForDocument());
    // A day's work can be undone.
    editorDocument->UndoHistory().UndoStack().SetCapacity(-1);
    editorDocument->UndoHistory().RedoStack().SetCapacity(-1);
    file = base::Make<DocumentFile>(editorDocument, settings.path, settings.confirm, settings.tell, settings.saves);
    file->SetUsualLineTerminator(settings.options->LineEnd());
    // A text with a file gets the option in ReloadAsync instead. "Auto" yields null here, and the
    // file object keeps the encoding it has.
    if (const auto* encoding = settings.options->CharacterEncoding().GetEncoding(); encoding && !HasFile()) {
        file->SetEncoding(*encoding);
    }
    ApplyTabSize();
    ApplyTabsOrBlanks();
    isLoaded = !HasFile();
    // Subscribed after file is made, because UpdateIsModified reads it.
    modifiedChanged = editorDocument->IsModifiedChanged().Subscribe([this](auto&, auto&) { UpdateIsModified(); });
}

void Document::UpdateIsModified() {
    // Until the copy is read, the editor document knows nothing of its changes, so the copy
    // answers for them.
    bool hasUnsavedCopy = waitingCopy && waitingCopy->isModified;
    SetProperty(isModified, hasUnsavedCopy || editorDocument->IsModified() || file->HasNewFormat(), u"IsModified");
}

std::u16string Document::Name() const {
    return HasFile() ? file->Name() : settings.name;
}

std::u16string Document::Path() const {
    return HasFile() ? base::FromPath(file->Path()) : settings.name;
}

std::u16string Document::FolderPath() const {
    return base::FromPath(file->Path().parent_path());
}

void Document::SetPath(std::filesystem::path value, const FileStamp& stamp) {
    if (value == file->Path()) return;
    file->SetPath(std::move(value), stamp);
    for (auto name : {u"Path", u"FolderPath", u"Name"}) OnPropertyChanged(name);
}

base::Ref<Document> Document::Find(const base::ObservableCollection<base::Ref<Document>>& documents,
                                   const std::filesystem::path& path) {
    // An empty path finds the first document without a file.
    auto found = std::ranges::find_if(documents, [&](const auto& each) { return each->File().Path() == path; });
    return found == documents.end() ? nullptr : *found;
}

void Document::SetFileType(base::Ref<app::FileType> value) {
    std::u16string_view formerExtension = fileType->FileExtensions().front();
    if (!SetProperty(fileType, std::move(value), u"FileType")) return;
    editorDocument->SetLanguage(fileType->GetSyntaxLanguageForDocument());
    if (!file->HasIndentation()) ApplyTabsOrBlanks();
    // A file on disk keeps its name. Otherwise, going from ".txt" to ".cs", "a.txt" is cut from 5
    // characters to 1 and becomes "a.cs"; "a.log" would stay.
    if (HasFile() || !settings.name.ends_with(formerExtension)) return;
    // Saved under the former extension, the file would open as the former type.
    settings.name.resize(settings.name.size() - formerExtension.size());
    settings.name += fileType->FileExtensions().front();
    for (auto name : {u"Path", u"Name"}) OnPropertyChanged(name);
}

app::CharacterEncoding Document::CharacterEncoding() const {
    return app::CharacterEncoding::Of(file->Encoding());
}

void Document::SetCharacterEncoding(app::CharacterEncoding value) {
    // Encodings are compared by address. One that this machine cannot convert gives null and
    // changes nothing.
    const auto* encoding = value == app::CharacterEncoding() ? &base::Encoding::Utf8() : value.GetEncoding();
    if (!encoding || encoding == &file->Encoding()) return;
    file->SetEncoding(*encoding);
    OnPropertyChanged(u"CharacterEncoding");
    UpdateIsModified();
}

void Document::SetLineEnd(text::LineTerminator value) {
    if (value == LineEnd()) return;
    file->SetLineTerminator(value);
    OnPropertyChanged(u"LineEnd");
    UpdateIsModified();
}

void Document::ApplyTabSize() {
    editorDocument->SetTabSize(settings.options->TabSize());
}

void Document::ApplyTabsOrBlanks() {
    bool needsBlanks = fileType->Lines() == FileType::LineKind::CodeWithBlanks;
    if (needsBlanks && file->HasIndentation()) return;  // the rest must be indented as it is
    editorDocument->SetAutoConvertTabsToSpaces(needsBlanks || settings.options->AutoConvertTabsToSpaces());
}

void Document::SetUnsavedCopy(UnsavedCopy copy) {
    waitingCopy = std::move(copy);
    // A text without a file counts as loaded from the start; without this, LoadAsync would return
    // at once and never read the copy.
    isLoaded = false;
    UpdateIsModified();
}

void Document::ForgetUnsavedCopy() {
    waitingCopy.reset();
    UpdateIsModified();
}

template <class T>
base::Task<T> Document::Watch(base::Task<T> work) {
    auto keep = RefTo(this);
    // Noted once, since Source() changes when ReadText drops the copy.
    auto path = Source();
    auto answering = base::EndsUnlessStuck(work, {path});
    bool hasAnswer = co_await answering;
    if (hasAnswer) co_return co_await work;
    auto place = stuckPaths.insert(path);
    OnPropertyChanged(u"IsStuck");
    // Serves as a scope guard: a shared_ptr calls its deleter even for a null pointer, and also
    // when the work throws. With two works stuck on one path, the multiset holds it twice; the
    // first to end erases its own entry, and IsStuck stays true for the other.
    std::shared_ptr<const void> wait(nullptr, [this, place](const void*) {
        stuckPaths.erase(place);
        OnPropertyChanged(u"IsStuck");
    });
    co_return co_await work;
}

base::Task<std::u16string> Document::LoadAsync() {
    auto keep = RefTo(this);
    bool isMissing = HasFile() && !file->HasText();  // it could not be read the last time
    if (isLoaded && !isMissing) co_return u"";
    // A later caller only waits and gets an empty notice, so that the user is told once.
    if (reading && !reading->IsCompleted()) {
        auto first = *reading;
        co_await first;
        co_return u"";
    }
    auto own = Watch(ReadText());
    reading = own;
    co_return co_await own;
}

base::Task<std::u16string> Document::ReadText() {
    auto keep = RefTo(this);
    std::u16string notice;
    if (waitingCopy) {
        // Copied, because ForgetUnsavedCopy may clear the member during the wait.
        auto copy = *waitingCopy;
        notice = co_await file->LoadCopyAsync(copy.path);
        waitingCopy.reset();
        editorDocument->SetIsModified(copy.isModified);
        // Needed even if SetIsModified changes nothing: the dropped copy no longer counts.
        UpdateIsModified();
    } else {
        notice = co_await ReloadAsync(settings.encoding);
    }
    // Set also when the file could not be read. LoadAsync then sees that the file has no text and
    // tries again.
    SetProperty(isLoaded, true, u"IsLoaded");
    co_return notice;
}

void Document::TellOfFile() {
    for (auto name : {u"CharacterEncoding", u"LineEnd", u"OthersChange"}) OnPropertyChanged(name);
    UpdateIsModified();
}

base::Task<std::u16string> Document::ReloadAsync(const base::Encoding* encoding) {
    auto keep = RefTo(this);
    file->SetUsualEncoding(settings.options->CharacterEncoding().GetEncoding());
    std::u16string notice = co_await file->LoadAsync(encoding);
    TellOfFile();
    co_return notice;
}

base::Task<bool> Document::SaveAsync() {
    auto keep = RefTo(this);
    auto saving = Watch(file->SaveAsync());
    bool isSaved = co_await saving;
    TellOfFile();
    co_return isSaved;
}

base::Task<bool> Document::FollowFileAsync(bool isWriterDone) {
    auto keep = RefTo(this);
    if (!isLoaded) co_return true;  // its file is read when it is shown
    if (HasFile() && !file->HasText()) {
        auto loading = LoadAsync();
        co_await loading;  // why it still cannot be read was told
        co_return true;
    }
    auto formerText = editorDocument->CurrentSnapshot();
    auto formerSelection = selection;
    auto following = Watch(file->FollowAsync(isWriterDone));
    bool isAnswered = co_await following;
    // A selection that was replaced during the wait was not made for the former text, so neither
    // it nor the scroll anchor is moved.
    if (selection == formerSelection) MovePlaces(*formerText);
    TellOfFile();
    co_return isAnswered;
}

void Document::MovePlaces(const text::TextSnapshot& formerText) {
    auto present = editorDocument->CurrentSnapshot();
    if (present.get() == &formerText) return;
    constexpr auto Default = text::TextRangeTrackingModes::Default;
    selection = present->TranslatePositionRanges(*selection, formerText, Default);
    auto& anchor = scrollState.verticalAnchorTextPosition;
    anchor = present->TranslatePositionRange({anchor, anchor}, formerText, Default).startPosition;
}

base::Task<int32_t> Document::ReplaceAllAsync(base::Ref<const text::ISearchOptions> options) {
    auto keep = RefTo(this);
    // Each round searches a fixed snapshot on the thread pool. What it finds fits that snapshot
    // alone, so a change in between means a new search.
    for (;;) {
        auto searched = editorDocument->CurrentSnapshot();
        auto find = [searched, options] {
            return text::TextSearcher::FindAll(searched, *options, text::TextRange(0, searched->Length()));
        };
        auto found = co_await base::RunOnThreadPool(find);
        if (searched != editorDocument->CurrentSnapshot()) continue;  // somebody has typed meanwhile
        if (found.results.IsEmpty()) co_return 0;
        text::TextSearcher::ReplaceFound(*editorDocument, {}, found);
        if (searched == editorDocument->CurrentSnapshot()) co_return 0;  // it may not be changed
        MovePlaces(*searched);
        co_return found.results.Count();
    }
}

}  // namespace veltramond::app
