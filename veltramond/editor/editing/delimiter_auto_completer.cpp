#include "veltramond/editor/editing/delimiter_auto_completer.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/edit_action_base.h"
#include "veltramond/editor/editing/typed_signs.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/editor_view_text_change_actions.h"
#include "veltramond/text/lexing/structure/structure_matcher.h"
#include "veltramond/text/model/text_snapshot_reader.h"
#include "veltramond/text/model/undo_history.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <memory>
#include <string>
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
/// inside the one before. Undoing and doing it again brings back those that there were in that text.
class DelimiterAutoCompleter::OpenPairs final : public Object {
    CLASS(OpenPairs, Object)
public:
    struct Pair {
        const Kind* kind;
        /// From the first character to the last.
        TextRange range;
        /// What the closing one was to the lexer when it came.
        std::u16string endTokenKey;
        bool hasEscapes;
    };
    using Pairs = std::vector<Pair>;

    /// The innermost one in the text, if it is of that kind.
    TextRange Find(const Kind& kind, const Ref<text::TextSnapshot>& snapshot) {
        TextRange range = InnermostRange(snapshot);
        bool isWhole = range.Length() > 1 && pairs.back().kind == &kind && (*snapshot)[range.startOffset] == kind.start &&
                       (*snapshot)[range.endOffset - 1] == kind.end;
        return isWhole ? range : TextRange::Deleted;
    }
    TextRange InnermostRange(const Ref<text::TextSnapshot>& snapshot) {
        MoveTo(snapshot);
        return pairs.empty() ? TextRange::Deleted : pairs.back().range;
    }
    /// Forgets those that the selection has left.
    void KeepAround(const text::TextSnapshotRange& selection) {
        MoveTo(selection.Snapshot());
        std::erase_if(pairs, [range = selection.TextRange()](const Pair& pair) {
            return pair.range.startOffset >= range.FirstOffset() || range.LastOffset() >= pair.range.endOffset;
        });
    }

    const Pairs& All() const { return pairs; }
    /// Somebody is about to type an end into this text, in place of the known one below or beside it.
    void ExpectEnd(const Ref<text::TextSnapshot>& snapshot) { endedText = snapshot; }
    bool IsEndExpected(const Ref<text::TextSnapshot>& snapshot) const { return endedText.lock() == snapshot; }
    void Add(const Pair& pair, const Ref<text::TextSnapshot>& snapshot) {
        MoveTo(snapshot);
        pairs.push_back(pair);
        SetAll(pairs, snapshot);
    }
    void Remove(int32_t startOffset, const Ref<text::TextSnapshot>& snapshot) {
        MoveTo(snapshot);
        std::erase_if(pairs, [startOffset](const Pair& pair) { return pair.range.startOffset == startOffset; });
        SetAll(pairs, snapshot);
    }
    /// In the text as it is now.
    void SetAll(Pairs value, const Ref<text::TextSnapshot>& snapshot) {
        pairs = std::move(value);
        version = snapshot->Version();
        pairsBySteps[LastStep(*snapshot)] = pairs;
    }
    /// Comes behind each change of the text.
    void FollowHistory(const Ref<text::TextSnapshot>& snapshot, const text::TextChange& change) {
        MoveTo(snapshot);
        DropOldSteps();
        bool isBack = change.IsUndo() || change.IsRedo();
        SetAll(isBack ? pairsBySteps[LastStep(*snapshot)] : pairs, snapshot);
    }

private:
    using Step = WeakRef<text::UndoableTextChange>;

    static Step LastStep(const text::TextSnapshot& snapshot) {
        const auto& steps = snapshot.Document()->UndoHistory().UndoStack();
        return steps.Count() > 0 ? steps.GetTextChange(0) : nullptr;
    }
    /// Now and then: it goes through all of them.
    void DropOldSteps() {
        constexpr size_t FewSteps = 100;
        if (pairsBySteps.size() < 2 * keptStepCount + FewSteps) return;
        std::erase_if(pairsBySteps, [](const auto& entry) { return entry.first.expired(); });
        keptStepCount = pairsBySteps.size();
    }
    void MoveTo(const Ref<text::TextSnapshot>& snapshot) {
        const auto& target = snapshot->Version();
        // Those of the text that the view showed before are over.
        if (version && !version->IsOfSameDocument(*target)) pairs.clear();
        for (Pair& pair : pairs)
            pair.range =
                TextRange::Translate(*version, *target, pair.range, text::TextRangeTrackingModes::DeleteWhenZeroLength);
        std::erase_if(pairs, [](const Pair& pair) { return pair.range.IsDeleted(); });
        version = target;
    }

    Pairs pairs;
    Ref<const text::TextVersion> version;  // that the ranges refer to
    WeakRef<text::TextSnapshot> endedText;
    /// What there was behind each step that can be undone or redone.
    std::map<Step, Pairs, std::owner_less<>> pairsBySteps;
    size_t keptStepCount = 0;
};

Ref<DelimiterAutoCompleter::OpenPairs> DelimiterAutoCompleter::OpenPairsOf(EditorView& view) {
    return view.Properties().GetOrCreateSingleton(u"OpenDelimiterPairs", [] { return Make<OpenPairs>(); });
}

// Closing delimiters

/// A closing delimiter that is typed where there is one already. Macros do again what the user did, so this is an action,
/// too.
class DelimiterAutoCompleter::StepOverAction final : public EditActionBase {
    CLASS(StepOverAction, EditActionBase)
public:
    explicit StepOverAction(const Kind& kind) : kind(kind) {}

    using EditActionBase::Execute;
    void Execute(EditorView& view) override {
        if (!IsAtKnownEnd(view, kind)) return view.TextChangeActions().PerformTyping({&kind.end, 1});
        const auto& snapshot = view.CurrentSnapshot();
        auto& selection = view.Selection();
        auto pairs = OpenPairsOf(view);
        pairs->Remove(pairs->InnermostRange(snapshot).startOffset, snapshot);
        selection.SetCaretOffset(selection.CaretOffset() + 1);
        // Redoing the last edit leads here as well.
        const auto& steps = snapshot->Document()->UndoHistory().UndoStack();
        if (steps.Count() > 0) steps.GetTextChange(0)->SetPostSelectionPositionRanges(selection.CopyRanges());
    }

private:
    const Kind& kind;
};

static bool IsFirstInLine(const text::TextSnapshot& snapshot, int32_t offset) {
    auto lines = snapshot.Lines();
    return lines[lines.IndexOf(offset)].FirstNonWhitespaceCharacterOffset() == offset;
}

void DelimiterAutoCompleter::NotifyTextInput(EditorView& view, TextCompositionEventArgs& arguments) {
    if (!view.Corvanta().IsDelimiterAutoCompleteEnabled() || arguments.text.size() != 1) return;
    const auto* kind = std::ranges::find(Kinds, arguments.text[0], &Kind::end);
    if (kind == std::end(Kinds) || !(settings.*kind->canComplete)) return;
    // A bracket that begins a line is typed all the same: it may find another column there.
    if (kind->start != kind->end && IsFirstInLine(*view.CurrentSnapshot(), view.Selection().CaretOffset())) {
        ExpectEnd(view, *kind);
        return;
    }
    if (!IsAtKnownEnd(view, *kind)) return;
    arguments.handled |= view.ExecuteEditAction(*Make<StepOverAction>(*kind));
}

/// Whether the delimiter at the offset ends what it stands in. Behind a backslash that is an escape, a quote is one more
/// character of the text.
static bool IsEndDelimiter(const Ref<text::TextSnapshot>& snapshot, int32_t offset, char16_t startDelimiter,
                           bool hasEscapes) {
    text::TextSnapshotReader reader(snapshot, offset);
    if (reader.IsAtTokenStart()) return true;
    // A lexer may take a text, its quotes and what stands before them as one token.
    auto token = reader.Token();
    int32_t backslashes = 0;
    while (reader.ReadCharacterReverse() == u'\\') ++backslashes;
    if (!token || token->EndOffset() != offset + 1) return false;
    if (token->HasFlag(text::MergableLexerFlags::ScopeEnd)) return true;
    if (hasEscapes && backslashes % 2 != 0) return false;
    int32_t opening = token->StartOffset();
    while (opening < offset && (*snapshot)[opening] != startDelimiter) ++opening;
    return opening < offset;
}

bool DelimiterAutoCompleter::IsAtKnownEnd(EditorView& view, const Kind& kind) {
    const auto& snapshot = view.CurrentSnapshot();
    int32_t offset = view.Selection().CaretOffset();
    auto pairs = OpenPairsOf(view);
    TextRange pair = pairs->Find(kind, snapshot);
    return view.Selection().IsLoneCaret() && pair.endOffset == offset + 1 &&
           IsEndDelimiter(snapshot, offset, kind.start, pairs->All().back().hasEscapes);
}

static bool HasOnlyBlanks(const text::TextSnapshot& snapshot, int32_t start, int32_t end) {
    auto reader = snapshot.GetBufferReader(start);
    while (reader.Offset() < end) {
        if (!base::IsWhiteSpace(reader.Read())) return false;
    }
    return true;
}

/// What stands there, to the lexer. The tokens of many languages have a key, but no id.
static text::Token TokenAt(const Ref<text::TextSnapshot>& snapshot, int32_t offset) {
    return text::TextSnapshotReader(snapshot, offset).Token().value_or(text::Token());
}

/// Asked before the end is typed. With both of them, lexers may no longer see that there is code within a text.
void DelimiterAutoCompleter::ExpectEnd(EditorView& view, const Kind& kind) {
    const auto& snapshot = view.CurrentSnapshot();
    int32_t offset = view.Selection().CaretOffset();
    auto pairs = OpenPairsOf(view);
    TextRange pair = pairs->Find(kind, snapshot);
    int32_t knownEnd = pair.endOffset - 1;
    bool isInPair = !pair.IsDeleted() && pair.startOffset < offset && offset <= knownEnd;
    // A text or a comment that has begun above the known one has made a letter of it, and so of the one that is typed.
    if (isInPair && HasOnlyBlanks(*snapshot, offset, knownEnd) && IsEndDelimiter(snapshot, knownEnd, kind.start, true) &&
        TokenAt(snapshot, knownEnd).Key() == pairs->All().back().endTokenKey) {
        pairs->ExpectEnd(snapshot);
    }
}

/// Whether the bracket at one offset closes that at the other. Empty when nobody knows: in a text or a comment it closes
/// nothing.
static std::optional<bool> Closes(EditorView& view, int32_t offset, int32_t opening) {
    auto matcher = view.Corvanta().Document()->Language()->GetService<text::IStructureMatcher>();
    if (!matcher) return true;
    auto matches = matcher->Match({view.CurrentSnapshot(), offset + 1}, false);
    if (matches.empty()) return std::nullopt;
    return std::ranges::any_of(matches, [&](const auto& match) { return match.snapshotRange.StartOffset() == opening; });
}

void DelimiterAutoCompleter::ReplaceKnownEnd(EditorView& view, int32_t offset, const Kind& kind, bool isExpected) {
    const auto& snapshot = view.CurrentSnapshot();
    auto pairs = OpenPairsOf(view);
    TextRange pair = pairs->Find(kind, snapshot);
    const int32_t knownEnd = pair.endOffset - 1;
    bool isInPair = kind.start != kind.end && pair.startOffset < offset && offset < knownEnd;
    if (pair.IsDeleted() || !isInPair || !view.Selection().IsLoneCaret()) return;
    if (!HasOnlyBlanks(*snapshot, offset + 1, knownEnd)) return;
    // Right in front of the known one, it ends what that would have ended.
    bool isInPlace = isExpected && knownEnd == offset + 1;
    if (!isInPlace && !Closes(view, offset, pair.startOffset).value_or(isExpected)) return;

    auto change = snapshot->CreateTextChange(
        TextChangeTypes::AutoComplete, {.canMergeIntoPreviousChange = true, .checkReadOnly = true, .retainSelection = true});
    change->DeleteText({offset + 1, knownEnd + 1});
    bool isInOwnLine = IsFirstInLine(*snapshot, offset) && IsFirstInLine(*snapshot, knownEnd);
    if (isInOwnLine && !TypedSigns::Of(view)->IsColumnChosen()) {
        auto lines = snapshot->Lines();
        int32_t lineStart = lines[lines.IndexOf(offset)].StartOffset();
        int32_t knownStart = lines[lines.IndexOf(knownEnd)].StartOffset();
        change->ReplaceText({lineStart, offset},
                            snapshot->GetSubstring({knownStart, knownEnd}, text::LineTerminator::Newline));
    }
    auto former = pairs->All();
    if (!change->Apply()) return;
    if (isInOwnLine) TypedSigns::Of(view)->ChooseColumn();
    pairs->Remove(pair.startOffset, view.CurrentSnapshot());
    TypedSigns::Of(view)->WhenTakenBack([&view, pairs, former] { pairs->SetAll(former, view.CurrentSnapshot()); });
}

void DelimiterAutoCompleter::NotifySelectionChanged(EditorView& view, const EditorViewSelectionEventArgs&) {
    OpenPairsOf(view)->KeepAround(view.Selection().SnapshotRange());
}

// Opening delimiters

void DelimiterAutoCompleter::NotifyDocumentTextChanged(Corvanta& corvanta, EditorSnapshotChangedEventArgs& arguments) {
    auto view = corvanta.ActiveView();
    if (!view || !arguments.textChange) return;
    auto pairs = OpenPairsOf(*view);
    bool isEndExpected = pairs->IsEndExpected(arguments.oldSnapshot);
    pairs->FollowHistory(view->CurrentSnapshot(), *arguments.textChange);
    // Whoever types at several carets closes all brackets alike.
    bool isTyped =
        corvanta.IsDelimiterAutoCompleteEnabled() && arguments.IsTypedIn(corvanta) && view->Selection().IsLoneCaret();
    auto typed = isTyped ? arguments.TypedText() : std::nullopt;
    if (!typed || typed->size() != 1) return;
    text::TextSnapshotOffset behind(arguments.newSnapshot, arguments.textChange->Operations()[0].InsertionEndOffset());
    const auto* kind = std::ranges::find(Kinds, typed->front(), &Kind::end);
    if (kind != std::end(Kinds) && settings.*kind->canComplete) {
        auto place = behind.TranslateTo(view->CurrentSnapshot(), text::TextOffsetTrackingMode::Negative);
        ReplaceKnownEnd(*view, place.Offset() - 1, *kind, isEndExpected);
    }
    kind = std::ranges::find(Kinds, typed->front(), &Kind::start);
    if (kind != std::end(Kinds) && settings.*kind->canComplete) Complete(*view, behind, *kind);
}

void DelimiterAutoCompleter::Complete(EditorView& view, const text::TextSnapshotOffset& opened, const Kind& kind) const {
    auto& document = *view.Corvanta().Document();
    auto place = opened.TranslateTo(document.CurrentSnapshot(), text::TextOffsetTrackingMode::Positive);
    int32_t offset = place.Offset();
    if (!CanComplete(view, place.Snapshot(), offset, kind)) return;
    text::TextChangeOptions options{.checkReadOnly = true, .retainSelection = true};
    if (!document.InsertText(TextChangeTypes::AutoComplete, offset, {&kind.end, 1}, options)) return;
    const auto& snapshot = document.CurrentSnapshot();
    auto end = TokenAt(snapshot, offset);
    OpenPairsOf(view)->Add({&kind, {offset - 1, offset + 1}, std::u16string(end.Key()), HasEscapes(end)}, snapshot);
}

bool DelimiterAutoCompleter::CanComplete(EditorView& view, const Ref<text::TextSnapshot>& snapshot, int32_t offset,
                                         const Kind& kind) const {
    // Nothing but blanks may follow in the line, or up to what closes the pair around.
    auto lines = snapshot->Lines();
    int32_t end = lines[lines.IndexOf(offset)].EndOffset();
    if (TextRange around = OpenPairsOf(view)->InnermostRange(snapshot); !around.IsDeleted()) {
        end = std::min(end, around.endOffset - 1);
    }
    if (!HasOnlyBlanks(*snapshot, offset, end)) return false;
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

}  // namespace veltramond::editor
