#pragma once

#include "veltramond/base/atomic_ref.h"
#include "veltramond/base/event.h"
#include "veltramond/base/notify.h"
#include "veltramond/base/task.h"
#include "veltramond/text/model/change_event_args.h"
#include "veltramond/text/model/text_change.h"
#include "veltramond/text/model/text_changed_event.h"
#include "veltramond/text/model/text_file_format.h"
#include "veltramond/text/model/text_snapshot.h"
#include "veltramond/text/model/text_snapshot_event_args.h"

#include <atomic>
#include <filesystem>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

namespace veltramond::text {

class UndoableTextChange;
class UndoHistory;
struct TextDifference;

/// When a handler of a text change runs. Handlers of the changing event run in the opposite order.
enum class EventHandlerPriority {
    Low = 0,
    Medium = 1,
    High = 2,
    /// For documents that follow another one: before everybody else.
    Immediate = 3,
};

/// The same as the order in which an event calls its handlers. Plain subscriptions have medium priority.
constexpr int OrderOf(EventHandlerPriority priority) {
    return static_cast<int>(EventHandlerPriority::Medium) - static_cast<int>(priority);
}

/// A part of the text that edits may not touch. An edge that is not included may be typed at.
struct ReadOnlyRegion {
    TextRange textRange;
    bool includeFirstEdge = false;
    bool includeLastEdge = false;
};

/// A text that can be edited. Every edit, whoever makes it, is one text change that is applied in one step under the
/// document's lock: listeners see each one exactly once, and in order. The document keeps its current snapshot and its undo
/// history; old snapshots and versions refer back to it without keeping it alive. It belongs to one thread, the user
/// interface's; others may read the current snapshot, the flags and the tab size. The lock is re-entrant: a handler may edit
/// the document, and whoever has not heard of the present change by then does so first.
class TextDocument : public base::ObservableObject {
    CLASS(TextDocument, base::ObservableObject)
public:
    using ChangedEvent = TextChangedEvent;
    using ChangingEvent = base::Event<TextDocument&, TextSnapshotChangingEventArgs&>;
    using PlainEvent = base::Event<TextDocument&, const base::EventArgs&>;
    using FileNameChangedEvent = base::Event<TextDocument&, const StringPropertyChangedEventArgs&>;

    TextDocument();
    ~TextDocument() override;

    base::Ref<TextSnapshot> CurrentSnapshot() const { return currentSnapshot.Load(); }

    // Editing. Each operation is one change; they answer false when the document refuses it.
    base::Ref<TextChange> CreateTextChange(const TextChangeType& type, const TextChangeOptions& options = {});
    bool InsertText(const TextChangeType& type, int32_t offset, std::u16string_view text,
                    const TextChangeOptions& options = {});
    bool DeleteText(const TextChangeType& type, int32_t offset, int32_t length, const TextChangeOptions& options = {});
    bool DeleteText(const TextChangeType& type, const TextRange& textRange, const TextChangeOptions& options = {});
    bool ReplaceText(const TextChangeType& type, int32_t offset, int32_t length, std::u16string_view text,
                     const TextChangeOptions& options = {});
    bool ReplaceText(const TextChangeType& type, const TextRange& textRange, std::u16string_view text);
    /// Gives the document a new text, unmodified and without history.
    bool SetText(std::u16string_view text);
    bool SetText(StringTree text);
    /// Replaces the whole text as a user does: it can be undone.
    bool SetText(const TextChangeType& type, std::u16string_view text);
    /// Gives the document the text that its file has now, unmodified. Only what differs is touched, so that carets, views
    /// and folds stay where they were. It is one step of undo, together with the same step right before.
    bool ReloadText(const StringTree& text);

    text::UndoHistory& UndoHistory() { return *undoHistory; }
    /// Whether the user may not edit the range.
    bool IsTextRangeReadOnly(const TextRange& textRange) const;

    // What happens to the text. The changed handlers all run, whatever one of them throws.
    /// With medium priority.
    ChangedEvent& TextChanged() { return textChanged; }
    [[nodiscard]] base::Subscription AddTextChangedEventHandler(ChangedEvent::Function handler,
                                                                EventHandlerPriority priority);
    [[nodiscard]] base::Subscription AddTextChangingEventHandler(ChangingEvent::Function handler,
                                                                 EventHandlerPriority priority);

    // Settings.
    bool IsModified() const { return isModified; }
    void SetIsModified(bool value);
    PlainEvent& IsModifiedChanged() { return isModifiedChanged; }
    bool IsReadOnly() const { return isReadOnly; }
    void SetIsReadOnly(bool value);
    PlainEvent& IsReadOnlyChanged() { return isReadOnlyChanged; }
    int32_t TabSize() const { return link->tabSize; }
    /// At least 1.
    void SetTabSize(int32_t value);
    PlainEvent& TabSizeChanged() { return tabSizeChanged; }
    bool AutoConvertTabsToSpaces() const { return autoConvertTabsToSpaces; }
    void SetAutoConvertTabsToSpaces(bool value) { autoConvertTabsToSpaces = value; }
    /// The letter case that all inserted text gets.
    CharacterCasing AutoCharacterCasing() const { return autoCharacterCasing; }
    void SetAutoCharacterCasing(CharacterCasing value) { autoCharacterCasing = value; }

    // Files.
    const std::optional<std::u16string>& FileName() const { return fileName; }
    void SetFileName(std::optional<std::u16string> value);
    FileNameChangedEvent& FileNameChanged() { return fileNameChanged; }
    /// Reads a file in the background, then makes it the document's text and name. A byte-order mark wins over the encoding;
    /// without either, it is found out. Answers how the file ends its lines. When it cannot be read, the document stays as
    /// it was. Of several files, the one asked for last that can be read is loaded; an OperationCanceledException tells the
    /// others.
    base::Task<LineTerminator> LoadFileAsync(std::filesystem::path path);
    base::Task<LineTerminator> LoadFileAsync(std::filesystem::path path, const base::Encoding& encoding);
    /// Reads the file again that the document has open, as ReloadText does. When the text is edited meanwhile, it stays, and
    /// an OperationCanceledException tells.
    base::Task<LineTerminator> ReloadFileAsync(std::filesystem::path path);
    base::Task<LineTerminator> ReloadFileAsync(std::filesystem::path path, const base::Encoding& encoding);
    /// As the file was read or written last.
    const TextFileFormat& FileFormat() const { return fileFormat; }
    /// Writes the text in the background, in the encoding of its file unless another one is given; the file holds the old
    /// content or the new one, never a part. When the encoding lacks a character, nothing is written, and a
    /// MissingCharacterException tells. The document is unmodified afterwards if the file is its own and nothing was edited
    /// meanwhile. Files are written in the order in which that was asked for.
    base::Task<> SaveFileAsync(std::filesystem::path path, LineTerminator lineTerminator);
    base::Task<> SaveFileAsync(std::filesystem::path path, LineTerminator lineTerminator, const base::Encoding& encoding);

protected:
    void OnConstructed() override;
    /// What is to be inserted in place of an operation that replaces the whole text; nothing for its own text.
    virtual std::optional<std::u16string> GetTextReplacementInsertText(const TextChangeOperation& operation);
    /// Raises TextChanged. Overrides may do something before that, still under the lock.
    virtual void OnTextChanged(const TextSnapshotChangedEventArgs& arguments);
    /// The regions that touch a range.
    virtual std::vector<ReadOnlyRegion> GetReadOnlyRegions(const TextRange& textRange) const;
    virtual void OnFileNameChanged(const StringPropertyChangedEventArgs& arguments);

private:
    friend class TextChange;
    friend class text::UndoHistory;
    using SnapshotCallback = std::function<void(const base::Ref<TextSnapshot>& newSnapshot)>;

    /// Answers whether the change became the new current snapshot. The callback sees that before any listener.
    bool ApplyTextChange(const base::Ref<TextChange>& textChange, const SnapshotCallback& callback = nullptr);
    bool ApplyUndoableChange(const base::Ref<UndoableTextChange>& undoableChange, bool isUndo);
    /// The snapshot that the change leads to, or null when it is refused or cancelled. The change then holds what was done,
    /// and its queued operations are handed out.
    base::Ref<TextSnapshot> TryChange(const base::Ref<TextChange>& textChange, const base::Ref<TextSnapshot>& oldSnapshot,
                                      const SnapshotCallback& callback, std::vector<TextChangeOperation>& queuedOperations);
    void Accept(const base::Ref<TextChange>& textChange, const base::Ref<TextSnapshot>& oldSnapshot,
                const base::Ref<TextSnapshot>& newSnapshot);
    bool TouchesReadOnlyRegion(const std::vector<TextChangeOperation>& operations) const;
    /// Sets the flag without making the present text the saved one.
    void UpdateIsModified(bool value);
    bool Reload(const StringTree& text, const std::vector<TextDifference>& differences);
    base::Task<LineTerminator> Load(std::filesystem::path path, const base::Encoding* encoding, bool isReloading);

    /// Serializes changes. Taken before every other lock.
    std::recursive_mutex syncRoot;
    base::Ref<DocumentLink> link;
    base::AtomicRef<TextSnapshot> currentSnapshot;
    std::unique_ptr<text::UndoHistory> undoHistory;

    std::atomic<bool> isModified = false;
    std::atomic<bool> isReadOnly = false;
    bool autoConvertTabsToSpaces = false;
    CharacterCasing autoCharacterCasing = CharacterCasing::Normal;
    std::optional<std::u16string> fileName;
    TextFileFormat fileFormat;
    base::Task<> lastWriting = base::CompletedTask();
    int32_t writingCount = 0;
    /// Files are numbered as they are asked for, from 1.
    int32_t lastLoading = 0;
    int32_t lastLoaded = 0;
    base::Task<> lastLoadingEnd = base::CompletedTask();

    ChangedEvent textChanged;
    /// The change that handlers hear of at present; null in between.
    ChangedEvent::Notice* notice = nullptr;
    ChangingEvent textChanging;
    PlainEvent isModifiedChanged;
    PlainEvent isReadOnlyChanged;
    PlainEvent tabSizeChanged;
    FileNameChangedEvent fileNameChanged;
};

}  // namespace veltramond::text
