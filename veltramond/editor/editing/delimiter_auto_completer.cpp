#include "veltramond/editor/editing/delimiter_auto_completer.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/edit_action_base.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/editor_view_text_change_actions.h"
#include "veltramond/text/lexing/structure/structure_matcher.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <algorithm>
#include <iterator>
#include <utility>
#include <vector>

namespace veltramond::editor {

using text::TextChangeTypes;
using text::TextRange;

struct DelimiterAutoCompleter::Kind {
    char16_t start, end;
    bool Settings::*canComplete;
    std::optional<int32_t> Settings::*openTokenId;
};

const DelimiterAutoCompleter::Kind DelimiterAutoCompleter::Kinds[] = {
    {u'<', u'>', &Settings::canCompleteAngleBraces, &Settings::openAngleBraceTokenId},
    {u'{', u'}', &Settings::canCompleteCurlyBraces, &Settings::openCurlyBraceTokenId},
    {u'"', u'"', &Settings::canCompleteDoubleQuotes, &Settings::openDoubleQuoteTokenId},
    {u'(', u')', &Settings::canCompleteParentheses, &Settings::openParenthesisTokenId},
    {u'\'', u'\'', &Settings::canCompleteSingleQuotes, &Settings::openSingleQuoteTokenId},
    {u'[', u']', &Settings::canCompleteSquareBraces, &Settings::openSquareBraceTokenId},
};

/// The pairs of a view whose closing delimiter came by itself, and between which the caret has been ever since. Each lies
/// inside the one before.
class DelimiterAutoCompleter::OpenPairs final : public Object {
    CLASS(OpenPairs, Object)
public:
    void Add(const Kind& kind, text::TextVersionRange range) { pairs.push_back({&kind, std::move(range)}); }
    /// The innermost one, from its first character to its last, if it is of that kind.
    TextRange Find(const Kind& kind, const Ref<text::TextSnapshot>& snapshot) {
        bool isThere = !pairs.empty() && pairs.back().kind == &kind;
        TextRange range = isThere ? InnermostRange(snapshot) : TextRange::Deleted;
        bool isWhole = range.Length() > 1 && (*snapshot)[range.startOffset] == kind.start &&
                       (*snapshot)[range.endOffset - 1] == kind.end;
        return isWhole ? range : TextRange::Deleted;
    }
    TextRange InnermostRange(const Ref<text::TextSnapshot>& snapshot) {
        // Those of the text that the view showed before are over.
        if (!pairs.empty() && pairs.back().range.Document() != snapshot->Document()) pairs.clear();
        return pairs.empty() ? TextRange::Deleted : pairs.back().range.Translate(snapshot).TextRange();
    }
    /// Forgets those that the selection has left.
    void KeepAround(const text::TextSnapshotRange& selection) {
        while (true) {
            TextRange range = InnermostRange(selection.Snapshot());
            if (pairs.empty()) return;
            if (range.startOffset < selection.TextRange().FirstOffset() &&
                selection.TextRange().LastOffset() < range.endOffset)
                return;
            pairs.pop_back();
        }
    }

private:
    struct Pair {
        const Kind* kind;
        text::TextVersionRange range;
    };
    std::vector<Pair> pairs;
};

Ref<DelimiterAutoCompleter::OpenPairs> DelimiterAutoCompleter::OpenPairsOf(EditorView& view) {
    return view.Properties().GetOrCreateSingleton(u"OpenDelimiterPairs", [] { return Make<OpenPairs>(); });
}

/// Whether the user has made the change in the control's active view.
static bool IsEditIn(const Corvanta& corvanta, const text::TextChange* change) {
    return corvanta.IsDelimiterAutoCompleteEnabled() && change && !change->IsUndo() && !change->IsRedo() &&
           change->Source() == Value(corvanta.ActiveView());
}

// Closing delimiters

/// A closing delimiter that is typed where there may be one already. Macros do again what the user did, so this is an
/// action, too.
class DelimiterAutoCompleter::StepOverAction final : public EditActionBase {
    CLASS(StepOverAction, EditActionBase)
public:
    explicit StepOverAction(const Kind& kind) : kind(kind) {}

    using EditActionBase::Execute;
    void Execute(EditorView& view) override {
        TextRange way = FindWayOver(view, kind);
        if (way.IsDeleted()) return view.TextChangeActions().PerformTyping({&kind.end, 1});
        if (way.Length() > 1) way = RemoveLineIfEmpty(view, way);
        view.Selection().SetCaretOffset(way.endOffset);
    }

private:
    /// The line that the closing delimiter would have stood in.
    static TextRange RemoveLineIfEmpty(EditorView& view, const TextRange& way) {
        const auto& snapshot = view.CurrentSnapshot();
        auto lines = snapshot->Lines();
        int32_t line = lines.IndexOf(way.startOffset);
        bool isEmpty = lines[line].FirstNonWhitespaceCharacterOffset() == lines[line].EndOffset();
        if (!isEmpty || lines[line].EndOffset() >= way.endOffset) return way;
        TextRange removed(lines[line - 1].EndOffset(), lines[line].EndOffset());
        bool isRemoved =
            view.Corvanta().Document()->DeleteText(TextChangeTypes::AutoComplete, removed, {.checkReadOnly = true});
        return isRemoved ? TextRange(removed.startOffset, way.endOffset - removed.Length()) : way;
    }

    const Kind& kind;
};

void DelimiterAutoCompleter::NotifyTextInput(EditorView& view, TextCompositionEventArgs& arguments) {
    if (!view.Corvanta().IsDelimiterAutoCompleteEnabled() || arguments.text.size() != 1) return;
    const auto* kind = std::ranges::find(Kinds, arguments.text[0], &Kind::end);
    if (kind == std::end(Kinds) || !(settings.*kind->canComplete) || FindWayOver(view, *kind).IsDeleted()) return;
    arguments.handled |= view.ExecuteEditAction(*Make<StepOverAction>(*kind));
}

/// Whether the delimiter at the offset ends what it stands in. Behind a backslash, a quote is one more character of the
/// text.
static bool IsEndDelimiter(const Ref<text::TextSnapshot>& snapshot, int32_t offset) {
    text::TextSnapshotReader reader(snapshot, offset);
    if (reader.IsAtTokenStart()) return true;
    // A lexer may take a text, its quotes and what stands before them as one token.
    auto token = reader.Token();
    int32_t backslashes = 0;
    while (reader.ReadCharacterReverse() == u'\\') ++backslashes;
    if (!token || token->EndOffset() != offset + 1 || backslashes % 2 != 0) return false;
    int32_t opening = token->StartOffset();
    while ((*snapshot)[opening] != (*snapshot)[offset]) ++opening;
    return opening < offset;
}

TextRange DelimiterAutoCompleter::FindWayOver(EditorView& view, const Kind& kind) {
    const auto& selection = view.Selection();
    const auto& snapshot = view.CurrentSnapshot();
    int32_t offset = selection.CaretOffset();
    TextRange pair = OpenPairsOf(view)->Find(kind, snapshot);
    if (!selection.IsLoneCaret() || pair.IsDeleted()) return TextRange::Deleted;
    TextRange way(offset, pair.endOffset);
    if (way.Length() == 1) return IsEndDelimiter(snapshot, offset) ? way : TextRange::Deleted;

    // It may wait in a line below.
    if (kind.start == kind.end) return TextRange::Deleted;
    auto reader = snapshot->GetBufferReader(offset);
    while (reader.Offset() + 1 < pair.endOffset) {
        if (!base::IsWhiteSpace(reader.Read())) return TextRange::Deleted;
    }
    // Unless it closes something else by now.
    auto matcher = view.Corvanta().Document()->Language()->GetService<text::IStructureMatcher>();
    if (!matcher) return TextRange::Deleted;
    auto matches = matcher->Match({snapshot, pair.endOffset}, false);
    auto isPartner = [&](const auto& match) { return match.snapshotRange.StartOffset() == pair.startOffset; };
    return std::ranges::any_of(matches, isPartner) ? way : TextRange::Deleted;
}

void DelimiterAutoCompleter::NotifySelectionChanged(EditorView& view, const EditorViewSelectionEventArgs&) {
    OpenPairsOf(view)->KeepAround(view.Selection().SnapshotRange());
}

// Opening delimiters

void DelimiterAutoCompleter::NotifyDocumentTextChanged(Corvanta& corvanta, EditorSnapshotChangedEventArgs& arguments) {
    if (!IsEditIn(corvanta, arguments.textChange.get())) return;
    auto& document = *corvanta.Document();
    if (auto closing = std::exchange(orphan, std::nullopt)) {
        TextRange range = closing->Translate(document.CurrentSnapshot()).TextRange();
        if (range.Length() == 1) document.DeleteText(TextChangeTypes::AutoComplete, range, {.retainSelection = true});
        return;
    }
    auto typed = arguments.TypedText();
    if (!typed || typed->size() != 1) return;
    const auto* kind = std::ranges::find(Kinds, (*typed)[0], &Kind::start);
    if (kind == std::end(Kinds) || !(settings.*kind->canComplete)) return;
    Complete(*corvanta.ActiveView(), {arguments.newSnapshot, arguments.textChange->Operations()[0].InsertionEndOffset()},
             *kind);
}

void DelimiterAutoCompleter::Complete(EditorView& view, const text::TextSnapshotOffset& opened, const Kind& kind) const {
    auto& document = *view.Corvanta().Document();
    auto place = opened.TranslateTo(document.CurrentSnapshot(), text::TextOffsetTrackingMode::Positive);
    int32_t offset = place.Offset();
    if (!CanComplete(view, place.Snapshot(), offset, kind)) return;
    if (!document.InsertText(TextChangeTypes::AutoComplete, offset, {&kind.end, 1}, {.retainSelection = true})) return;
    OpenPairsOf(view)->Add(kind, {document.CurrentSnapshot()->Version(), TextRange(offset - 1, offset + 1),
                                  text::TextRangeTrackingModes::DeleteWhenZeroLength});
}

bool DelimiterAutoCompleter::CanComplete(EditorView& view, const Ref<text::TextSnapshot>& snapshot, int32_t offset,
                                         const Kind& kind) const {
    // Nothing but blanks may follow in the line, or up to what closes the pair around.
    auto lines = snapshot->Lines();
    int32_t end = lines[lines.IndexOf(offset)].EndOffset();
    if (TextRange around = OpenPairsOf(view)->InnermostRange(snapshot); !around.IsDeleted()) {
        end = std::min(end, around.endOffset - 1);
    }
    auto reader = snapshot->GetBufferReader(offset);
    while (reader.Offset() < end) {
        if (!base::IsWhiteSpace(reader.Read())) return false;
    }
    text::TextSnapshotReader tokens(snapshot, offset);
    tokens.Options().initialTokenLoadBufferLength = 10;
    return IsValidStartDelimiter(tokens, kind.start);
}

bool DelimiterAutoCompleter::IsValidStartDelimiter(text::TextSnapshotReader& reader, char16_t startDelimiter) const {
    auto token = reader.PeekTokenReverse();
    return token && token->Length() == 1 && token->EndOffset() == reader.Offset() &&
           IsValidStartDelimiter(*token, startDelimiter);
}

bool DelimiterAutoCompleter::IsValidStartDelimiter(const text::Token& token, char16_t startDelimiter) const {
    const auto* kind = std::ranges::find(Kinds, startDelimiter, &Kind::start);
    if (kind == std::end(Kinds)) return false;
    const auto& id = settings.*kind->openTokenId;
    return !id || token.Id() == *id;
}

// Backspace

void DelimiterAutoCompleter::NotifyDocumentTextChanging(Corvanta& corvanta, EditorSnapshotChangingEventArgs& arguments) {
    const text::TextChange* change = arguments.textChange.get();
    if (!IsEditIn(corvanta, change)) return;
    orphan.reset();
    auto& view = *corvanta.ActiveView();
    bool isDeletion = change->Type() == TextChangeTypes::Backspace || change->Type() == TextChangeTypes::Delete;
    if (!isDeletion || change->Operations().size() != 1 || !view.Selection().IsLoneCaret()) return;
    const auto& operation = change->Operations()[0];
    bool isBackspace = operation.DeletionLength() == 1 && !operation.HasInsertion() &&
                       operation.DeletionEndOffset() == view.Selection().CaretOffset();
    if (!isBackspace) return;
    const auto& snapshot = arguments.oldSnapshot;
    for (const Kind& kind : Kinds) {
        TextRange pair = OpenPairsOf(view)->Find(kind, snapshot);
        if (pair != TextRange(operation.StartOffset(), operation.StartOffset() + 2)) continue;
        orphan.emplace(snapshot->Version(), TextRange(pair.startOffset + 1, pair.endOffset),
                       text::TextRangeTrackingModes::Default);
    }
}

}  // namespace veltramond::editor
