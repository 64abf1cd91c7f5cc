/*
 * Tracks pairs of quotes around the carets and changes what typing and deleting do to them.
 * NotifyDocumentTextChanged records pairs that one change has brought, NotifyTextInput swaps them
 * or steps over their end, and NotifySelectionChanged drops them once a caret has left. The three
 * share the Pairs object in the properties of the view. Pairs and carets are compared in order and
 * number, so a caret without its pair rules out the special handling.
 */
#include "veltramond/languages/web/xml/xml_quotes.h"

#include "veltramond/editor/editing/caret_actions.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/text/model/text_version.h"

#include <algorithm>
#include <ranges>
#include <vector>

namespace veltramond::languages::xml {
namespace {

// The bounds come first because both neighbours are read. The two must be of the same kind: a "
// followed by a ' is no pair.
bool IsBetweenQuotes(const text::TextSnapshot& snapshot, int32_t offset) {
    if (offset <= 0 || offset >= snapshot.Length() || snapshot[offset - 1] != snapshot[offset]) return false;
    return snapshot[offset] == u'"' || snapshot[offset] == u'\'';
}

/// Whether a change has brought the character that stands at an offset now.
bool IsNew(const text::TextChange& change, int32_t offset) {
    // Walks back from the text after the change and undoes the shift of the operations passed. If
    // a="" went in at 10, the operation covers 10 to 14: offset 13 is new, and offset 20 becomes
    // 16 for the operation before it.
    for (const auto& operation : std::views::reverse(change.Operations())) {
        if (offset >= operation.InsertionEndOffset()) {
            offset -= operation.LengthDelta();
        } else if (offset >= operation.StartOffset()) {
            return true;
        }
    }
    return false;
}

}  // namespace

/// Those of a view, one around each caret.
class XmlQuotes::Pairs final : public base::Object {
    CLASS(Pairs, base::Object)
public:
    static base::Ref<Pairs> Of(editor::EditorView& view) {
        return view.Properties().GetOrCreateSingleton(u"XmlQuotes", [] { return base::Make<Pairs>(); });
    }

    /// Each from its first character to its last. None if the view shows another text now.
    std::vector<text::TextRange> Find(const base::Ref<text::TextSnapshot>& snapshot) {
        std::vector<text::TextRange> found;
        for (auto& range : ranges) {
            if (range.Document() != snapshot->Document()) return {};
            found.push_back(range.Translate(snapshot).TextRange());
        }
        return found;
    }

    std::vector<text::TextVersionRange> ranges;
    bool isFirstExpected = false;
};

/// Macros do again what the user did, so this is an action.
class XmlQuotes::ReplaceAction final : public editor::EditActionBase {
    CLASS(ReplaceAction, editor::EditActionBase)
public:
    explicit ReplaceAction(std::u16string quote) : quote(std::move(quote)) {}

    using EditActionBase::Execute;
    void Execute(editor::EditorView& view) override {
        const auto& snapshot = view.CurrentSnapshot();
        auto change = snapshot->CreateTextChange(
            text::TextChangeTypes::AutoComplete,
            {.canMergeIntoPreviousChange = true, .checkReadOnly = true, .source = base::Value(view.shared_from_this())});
        auto carets = view.Selection().GetTextRanges();
        // Goes from the last caret to the first, so that the edits do not shift the offsets still
        // to come.
        for (const auto& caret : std::views::reverse(carets)) {
            int32_t offset = caret.endOffset;
            if (!IsBetweenQuotes(*snapshot, offset)) continue;
            // The new ones come outside the old ones, so that the caret and an open list stay where they are.
            change->InsertText(offset + 1, quote);
            // With "" at 4 and 5 and the caret at 5, the four edits give ""', then "', then '"'
            // and then ''. The last one deletes at the same offset because the insertion before it
            // has pushed the old first quote there.
            change->DeleteText(offset, 1);
            change->InsertText(offset - 1, quote);
            change->DeleteText(offset, 1);
        }
        change->Apply();
    }

private:
    std::u16string quote;
};

void XmlQuotes::SetIsFirstExpected(editor::EditorView& view, bool value) {
    Pairs::Of(view)->isFirstExpected = value;
}

void XmlQuotes::NotifyTextInput(editor::EditorView& view, editor::TextCompositionEventArgs& arguments) {
    if (arguments.text != u"\"" && arguments.text != u"'") return;
    const auto& snapshot = view.CurrentSnapshot();
    auto pairs = Pairs::Of(view);
    auto ranges = pairs->Find(snapshot);
    auto carets = view.Selection().GetTextRanges();
    // For a pair from 4 to 6 the caret has to be at 5, right before the closing quote.
    auto isAtEnd = [](const text::TextRange& pair, const text::TextRange& caret) {
        return caret.IsZeroLength() && pair.endOffset == caret.endOffset + 1;
    };
    if (!std::ranges::equal(ranges, carets, isAtEnd)) return;
    bool isEmpty = std::ranges::all_of(ranges, [](const text::TextRange& pair) { return pair.Length() == 2; });
    bool isSame = (*snapshot)[carets[0].endOffset] == arguments.text[0];
    // The first quote typed into an empty pair stands for the opening one: it is swallowed, and
    // the pair is swapped if it is of the other kind. The flag is off afterwards, so the next
    // matching quote steps over the closing one. Otherwise a different quote is left unhandled, as
    // in "it's".
    if (isEmpty && pairs->isFirstExpected) {
        if (!isSame) view.ExecuteEditAction(*base::Make<ReplaceAction>(arguments.text));
        pairs->isFirstExpected = false;
        arguments.handled = true;
    } else if (isSame) {
        arguments.handled = view.ExecuteEditAction(*base::Make<editor::MoveRightAction>());
    }
}

void XmlQuotes::NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) {
    const auto& view = corvanta.ActiveView();
    if (!view || !arguments.textChange) return;
    const auto& snapshot = arguments.newSnapshot;
    auto pairs = Pairs::Of(*view);
    auto ranges = pairs->Find(snapshot);
    if (ranges.empty() && !IsBetweenQuotes(*snapshot, view->Selection().CaretOffset())) return;

    auto carets = view->Selection().GetTextRanges();
    // Here the opening quote has been deleted: a pair from 4 to 6 with the caret at 5 is now 4 to
    // 5 with the caret at 4, and what is left of it is the closing quote.
    auto isFirstGone = [](const text::TextRange& pair, const text::TextRange& caret) {
        return pair.Length() == 1 && pair.startOffset == caret.endOffset;
    };
    if (std::ranges::equal(ranges, carets, isFirstGone)) {
        // Cleared before Apply, which changes the text once more and must not meet the old pairs.
        pairs->ranges.clear();
        auto change =
            snapshot->CreateTextChange(text::TextChangeTypes::AutoComplete,
                                       {.canMergeIntoPreviousChange = true, .checkReadOnly = true, .retainSelection = true});
        for (const auto& range : std::views::reverse(ranges)) change->DeleteText(range);
        change->Apply();
        return;
    }
    // Both quotes must be new, so one typed next to an older quote makes no pair.
    auto isInNewPair = [&](const text::TextRange& caret) {
        return IsBetweenQuotes(*snapshot, caret.endOffset) && IsNew(*arguments.textChange, caret.endOffset - 1) &&
               IsNew(*arguments.textChange, caret.endOffset);
    };
    if (!std::ranges::all_of(carets, isInNewPair)) return;
    pairs->ranges.clear();
    for (const auto& caret : carets)
        pairs->ranges.push_back(snapshot->Version()->CreateRange({caret.endOffset - 1, caret.endOffset + 1}));
}

void XmlQuotes::NotifySelectionChanged(editor::EditorView& view, const editor::EditorViewSelectionEventArgs&) {
    auto pairs = Pairs::Of(view);
    if (pairs->ranges.empty()) return;
    // Strictly inside: for a pair from 4 to 6 that is offset 5 alone. A selection between the
    // quotes keeps the pair.
    auto isAround = [](const text::TextRange& pair, const text::TextRange& caret) {
        return pair.startOffset < caret.FirstOffset() && caret.LastOffset() < pair.endOffset;
    };
    if (!std::ranges::equal(pairs->Find(view.CurrentSnapshot()), view.Selection().GetTextRanges(), isAround))
        pairs->ranges.clear();
}

}  // namespace veltramond::languages::xml
