#include "veltramond/editor/editing/typed_signs.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/document_edit.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/text/model/undo_history.h"

#include <algorithm>
#include <utility>

namespace veltramond::editor {

using text::TextChangeTypes;
using text::TextRange;

/// So much text beside what has changed shows that nobody has edited it since.
static constexpr int32_t Surroundings = 20;
static constexpr int32_t LongestStretch = 2'000;
static constexpr size_t MostSigns = 20;

Ref<TypedSigns> TypedSigns::Of(EditorView& view) {
    return view.Properties().GetOrCreateSingleton(u"TypedSigns", [] { return Make<TypedSigns>(); });
}

static std::u16string TextOf(const text::TextSnapshot& snapshot, const TextRange& range) {
    return snapshot.GetSubstring(range, text::LineTerminator::Newline);
}

void TypedSigns::WhenTakenBack(std::function<void()> restore) {
    if (isRecording) restorers.push_back(std::move(restore));
}

/// Whether the last edit was made in the blanks between the start of the line and the caret.
static bool HasEditedIndent(EditorView& view) {
    const auto& steps = view.Corvanta().Document()->UndoHistory().UndoStack();
    if (steps.Count() == 0) return false;
    const auto& snapshot = *view.CurrentSnapshot();
    auto lines = snapshot.Lines();
    int32_t caret = view.Selection().CaretOffset();
    auto line = lines[lines.IndexOf(caret)];
    const auto& last = steps.GetTextChange(0)->Operations().back();
    return line.FirstNonWhitespaceCharacterOffset() >= caret && last.StartOffset() >= line.StartOffset() &&
           last.InsertionEndOffset() <= caret && base::Trim(last.DeletedText()).empty();
}

void TypedSigns::Record(EditorView& view, const std::function<void()>& type) {
    const auto& selection = view.Selection();
    isColumnChosen = selection.IsLoneCaret() && HasEditedIndent(view);
    if (isRecording || !selection.IsLoneCaret()) return type();
    auto before = view.CurrentSnapshot();
    const int32_t formerCaret = selection.CaretOffset();
    bool isAlone = true, isByOthers = false;
    auto changed = view.Corvanta().Document()->AddTextChangedEventHandler(
        [&](auto&, const text::TextSnapshotChangedEventArgs& arguments) {
            const auto& changeType = arguments.textChange->Type();
            if (changeType == TextChangeTypes::Typing) return;
            isAlone = false;
            isByOthers |= changeType != TextChangeTypes::AutoComplete && changeType != TextChangeTypes::AutoIndent;
        },
        text::EventHandlerPriority::Low);
    restorers.clear();
    {
        base::Temporarily recording(isRecording, true);
        type();
    }
    changed = {};
    auto after = view.CurrentSnapshot();
    bool isSameText = before->Version()->IsOfSameDocument(*after->Version());
    if (isAlone || isByOthers || !isSameText || !selection.IsLoneCaret()) return;

    // What lies before the first and behind the last change is the same in both texts.
    const int32_t caret = selection.CaretOffset();
    int32_t start = std::min(formerCaret, caret);
    int32_t rest = std::min(before->Length() - formerCaret, after->Length() - caret);
    int32_t length = before->Length();
    for (const auto* version = before->Version().get(); version != after->Version().get(); version = version->Next()) {
        for (const auto& operation : version->Operations()) {
            length += operation.LengthDelta();
            start = std::min(start, operation.StartOffset());
            rest = std::min(rest, length - operation.InsertionEndOffset());
        }
    }
    start -= std::min(start, Surroundings);
    rest -= std::min(rest, Surroundings);
    TextRange former(start, before->Length() - rest), present(start, after->Length() - rest);
    if (std::max(former.Length(), present.Length()) > LongestStretch) return;
    Sign sign{after->Document(),       start,         TextOf(*after, present),
              TextOf(*before, former), caret - start, formerCaret - start,
              std::move(restorers)};
    // One that was typed over was there before. Further away, the caret has jumped to it.
    bool isSameLine = before->OffsetToPosition(formerCaret).line == after->OffsetToPosition(caret).line;
    if (sign.text == sign.formerText && isSameLine) return;
    if (signs.size() == MostSigns) signs.erase(signs.begin());
    signs.push_back(std::move(sign));
}

bool TypedSigns::IsThere(const Sign& sign, EditorView& view) {
    const auto& snapshot = *view.CurrentSnapshot();
    TextRange range(sign.start, sign.start + static_cast<int32_t>(sign.text.size()));
    return base::IsSame(sign.document, snapshot.Document()) && sign.start + sign.caret == view.Selection().CaretOffset() &&
           range.endOffset <= snapshot.Length() && TextOf(snapshot, range) == sign.text;
}

bool TypedSigns::TakeBack(EditorView& view) {
    if (!view.Selection().IsLoneCaret()) return false;
    auto last = std::ranges::find_if(signs.rbegin(), signs.rend(), [&](const Sign& sign) { return IsThere(sign, view); });
    if (last == signs.rend()) return false;
    Sign sign = std::move(*last);
    signs.erase(std::prev(last.base()), signs.end());

    // What is the same stays, with all that hangs on it.
    TextRange range(sign.start, sign.start + static_cast<int32_t>(sign.text.size()));
    std::u16string_view present = sign.text, former = sign.formerText;
    while (!present.empty() && !former.empty() && present.front() == former.front()) {
        present.remove_prefix(1);
        former.remove_prefix(1);
        ++range.startOffset;
    }
    while (!present.empty() && !former.empty() && present.back() == former.back()) {
        present.remove_suffix(1);
        former.remove_suffix(1);
        --range.endOffset;
    }
    TextRange caret(sign.start + sign.formerCaret);
    if (present.empty() && former.empty()) {
        view.Selection().SelectRange(caret);
    } else {
        auto change = CreateEdit(view, TextChangeTypes::Delete);
        change->ReplaceText(range, former);
        if (!change->Apply({&caret, 1}, 0, std::nullopt)) return false;
    }
    for (const auto& restore : sign.restorers) restore();
    return true;
}

void TypedSigns::NotifySelectionChanged(EditorView& view) {
    const auto& snapshot = view.CurrentSnapshot();
    bool hasOnlyMoved = base::IsSame(seenText, snapshot);
    seenText = snapshot;
    if (hasOnlyMoved && !isRecording) signs.clear();
}

}  // namespace veltramond::editor
