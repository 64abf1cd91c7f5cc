#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/text/model/text_snapshot_event_args.h"
#include "veltramond/ui/data/event_args.h"

#include <optional>
#include <string>

namespace veltramond::text {
class SyntaxLanguage;
}

namespace veltramond::editor {

class Corvanta;
class EditorDocument;
class EditorView;
class TextView;

struct TextViewEventArgs {
    TextView& view;
};

/// The old view is null for a control's first one.
using EditorViewChangedEventArgs = ui::PropertyChangedEventArgs<Ref<EditorView>>;
using EditorDocumentChangedEventArgs = ui::PropertyChangedEventArgs<Ref<EditorDocument>>;
using EditorDocumentLanguageChangedEventArgs = ui::PropertyChangedEventArgs<Ref<text::SyntaxLanguage>>;

/// Whether the user of a control has just made the change, in its active view. Another one may show the same document.
bool IsMadeIn(const Corvanta& corvanta, const text::TextChange* textChange);
/// What the user typed, when the change is nothing but that.
std::optional<std::u16string> TypedTextOf(const text::TextChange* textChange);
/// Whether the change typed one letter that is a word of its own.
bool StartsTypedWord(const Ref<text::TextSnapshot>& newSnapshot, const text::TextChange* textChange);

/// The document is about to change. Whoever sets `cancel` keeps it as it is.
struct EditorSnapshotChangingEventArgs : ui::CancelableEventArgs {
    Ref<text::TextSnapshot> oldSnapshot;
    Ref<text::TextSnapshot> newSnapshot;
    Ref<text::TextChange> textChange;
    /// A sink sets it when no later one shall see the change.
    bool handled = false;

    bool IsTypedIn(const Corvanta& corvanta) const { return IsMadeIn(corvanta, textChange.get()); }
    std::optional<std::u16string> TypedText() const { return TypedTextOf(textChange.get()); }
    bool IsTypedWordStart() const { return StartsTypedWord(newSnapshot, textChange.get()); }
};

/// The document has changed. When the control got another document, there is neither an old snapshot nor a change.
struct EditorSnapshotChangedEventArgs {
    Ref<text::TextSnapshot> oldSnapshot;
    Ref<text::TextSnapshot> newSnapshot;
    Ref<text::TextChange> textChange;
    bool handled = false;

    /// Whether the user has just edited the text in that control: typed, pasted, deleted, but neither undone nor redone.
    bool IsTypedIn(const Corvanta& corvanta) const { return IsMadeIn(corvanta, textChange.get()); }
    std::optional<std::u16string> TypedText() const { return TypedTextOf(textChange.get()); }
    bool IsTypedWordStart() const { return StartsTypedWord(newSnapshot, textChange.get()); }
    /// The smallest range of the new text that holds all changes; Deleted when there is none.
    text::TextSnapshotRange ChangedSnapshotRange() const;
};

/// Text that a view received from the keyboard or an input method.
struct TextCompositionEventArgs {
    std::u16string text;
    bool handled = false;
};

}  // namespace veltramond::editor
