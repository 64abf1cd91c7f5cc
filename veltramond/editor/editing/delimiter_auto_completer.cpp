#include "veltramond/editor/editing/delimiter_auto_completer.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/edit_action_base.h"
#include "veltramond/editor/editing/typed_signs.h"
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

    struct Pair {
        const Kind* kind;
        text::TextVersionRange range;
    };
    std::vector<Pair> All() const { return pairs; }
    void SetAll(std::vector<Pair> value) { pairs = std::move(value); }

private:
    std::vector<Pair> pairs;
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
        view.Selection().SetCaretOffset(view.Selection().CaretOffset() + 1);
    }

private:
    const Kind& kind;
};

void DelimiterAutoCompleter::NotifyTextInput(EditorView& view, TextCompositionEventArgs& arguments) {
    if (!view.Corvanta().IsDelimiterAutoCompleteEnabled() || arguments.text.size() != 1) return;
    const auto* kind = std::ranges::find(Kinds, arguments.text[0], &Kind::end);
    if (kind == std::end(Kinds) || !(settings.*kind->canComplete) || !IsAtKnownEnd(view, *kind)) return;
    arguments.handled |= view.ExecuteEditAction(*Make<StepOverAction>(*kind));
}

/// Whether the delimiter at the offset ends what it stands in. Behind a backslash, a quote is one more character of the
/// text.
static bool IsEndDelimiter(const Ref<text::TextSnapshot>& snapshot, int32_t offset, char16_t startDelimiter) {
    text::TextSnapshotReader reader(snapshot, offset);
    if (reader.IsAtTokenStart()) return true;
    // A lexer may take a text, its quotes and what stands before them as one token.
    auto token = reader.Token();
    int32_t backslashes = 0;
    while (reader.ReadCharacterReverse() == u'\\') ++backslashes;
    if (!token || token->EndOffset() != offset + 1) return false;
    if (token->HasFlag(text::MergableLexerFlags::ScopeEnd)) return true;
    if (backslashes % 2 != 0) return false;
    int32_t opening = token->StartOffset();
    while (opening < offset && (*snapshot)[opening] != startDelimiter) ++opening;
    return opening < offset;
}

bool DelimiterAutoCompleter::IsAtKnownEnd(EditorView& view, const Kind& kind) {
    const auto& snapshot = view.CurrentSnapshot();
    int32_t offset = view.Selection().CaretOffset();
    TextRange pair = OpenPairsOf(view)->Find(kind, snapshot);
    return view.Selection().IsLoneCaret() && pair.endOffset == offset + 1 && IsEndDelimiter(snapshot, offset, kind.start);
}

/// What goes with a delimiter that was typed in vain: the line that it would have stood in, if there is nothing else.
static TextRange FindLineOfItsOwn(const text::TextSnapshot& snapshot, int32_t offset, int32_t knownEnd) {
    auto lines = snapshot.Lines();
    auto line = lines[lines.IndexOf(offset)];
    auto reader = snapshot.GetBufferReader(offset + 1);
    bool isAlone = line.FirstNonWhitespaceCharacterOffset() == offset && reader.IsWhitespaceOnlyAfterOnLine();
    if (!isAlone || line.Index() == 0 || line.EndOffset() >= knownEnd) return {offset, offset + 1};
    return {lines[line.Index() - 1].EndOffset(), line.EndOffset()};
}

bool DelimiterAutoCompleter::GoToKnownEnd(EditorView& view, int32_t offset, const Kind& kind) {
    const auto& snapshot = view.CurrentSnapshot();
    auto pairs = OpenPairsOf(view);
    TextRange pair = pairs->Find(kind, snapshot);
    bool isInPair = kind.start != kind.end && pair.startOffset < offset && offset < pair.endOffset - 1;
    if (pair.IsDeleted() || !isInPair || !view.Selection().IsLoneCaret()) return false;
    auto reader = snapshot->GetBufferReader(offset + 1);
    while (reader.Offset() + 1 < pair.endOffset) {
        if (!base::IsWhiteSpace(reader.Read())) return false;
    }
    // In a text or a comment it closes nothing.
    auto matcher = view.Corvanta().Document()->Language()->GetService<text::IStructureMatcher>();
    if (!matcher) return false;
    auto matches = matcher->Match({snapshot, offset + 1}, false);
    auto isPartner = [&](const auto& match) { return match.snapshotRange.StartOffset() == pair.startOffset; };
    if (std::ranges::none_of(matches, isPartner)) return false;

    TextRange removed = FindLineOfItsOwn(*snapshot, offset, pair.endOffset - 1);
    auto change = snapshot->CreateTextChange(
        TextChangeTypes::AutoComplete,
        {.canMergeIntoPreviousChange = true, .checkReadOnly = true, .source = Value(view.shared_from_this())});
    change->DeleteText(removed);
    TextRange caret(pair.endOffset - removed.Length());
    auto former = pairs->All();
    if (!change->Apply({&caret, 1}, 0, std::nullopt)) return false;
    TypedSigns::Of(view)->WhenTakenBack([pairs, former] { pairs->SetAll(former); });
    return true;
}

void DelimiterAutoCompleter::NotifySelectionChanged(EditorView& view, const EditorViewSelectionEventArgs&) {
    OpenPairsOf(view)->KeepAround(view.Selection().SnapshotRange());
}

// Opening delimiters

void DelimiterAutoCompleter::NotifyDocumentTextChanged(Corvanta& corvanta, EditorSnapshotChangedEventArgs& arguments) {
    bool isTyped = corvanta.IsDelimiterAutoCompleteEnabled() && arguments.IsTypedIn(corvanta);
    auto typed = isTyped ? arguments.TypedText() : std::nullopt;
    if (!typed || typed->size() != 1) return;
    auto& view = *corvanta.ActiveView();
    text::TextSnapshotOffset behind(arguments.newSnapshot, arguments.textChange->Operations()[0].InsertionEndOffset());
    const auto* kind = std::ranges::find(Kinds, typed->front(), &Kind::end);
    if (kind != std::end(Kinds) && settings.*kind->canComplete) {
        auto place = behind.TranslateTo(view.CurrentSnapshot(), text::TextOffsetTrackingMode::Negative);
        arguments.handled |= GoToKnownEnd(view, place.Offset() - 1, *kind);
    }
    kind = std::ranges::find(Kinds, typed->front(), &Kind::start);
    if (kind != std::end(Kinds) && settings.*kind->canComplete) Complete(view, behind, *kind);
}

void DelimiterAutoCompleter::Complete(EditorView& view, const text::TextSnapshotOffset& opened, const Kind& kind) const {
    auto& document = *view.Corvanta().Document();
    auto place = opened.TranslateTo(document.CurrentSnapshot(), text::TextOffsetTrackingMode::Positive);
    int32_t offset = place.Offset();
    if (!CanComplete(view, place.Snapshot(), offset, kind)) return;
    text::TextChangeOptions options{.checkReadOnly = true, .retainSelection = true};
    if (!document.InsertText(TextChangeTypes::AutoComplete, offset, {&kind.end, 1}, options)) return;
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

}  // namespace veltramond::editor
