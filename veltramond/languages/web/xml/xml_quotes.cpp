#include "veltramond/languages/web/xml/xml_quotes.h"

#include "veltramond/editor/editing/caret_actions.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/text/model/text_version.h"

#include <algorithm>
#include <vector>

namespace veltramond::languages::xml {

/// The latest ones of a view.
class XmlQuotes::Pairs final : public base::Object {
    CLASS(Pairs, base::Object)
public:
    static base::Ref<Pairs> Of(editor::EditorView& view) {
        return view.Properties().GetOrCreateSingleton(u"XmlQuotes", [] { return base::Make<Pairs>(); });
    }

    /// Each from its first character to its last. None if the text is another one now.
    std::vector<text::TextRange> Find(const base::Ref<text::TextSnapshot>& snapshot) {
        std::vector<text::TextRange> found;
        for (auto& range : ranges) {
            if (range.Document() != snapshot->Document()) return {};
            found.push_back(range.Translate(snapshot).TextRange());
        }
        return found;
    }

    std::vector<text::TextVersionRange> ranges;
    /// The text in which nothing stands between them yet.
    base::WeakRef<text::TextSnapshot> emptyIn;
    bool isFirstExpected = false;
    /// What somebody types for the second one: as for the first.
    char16_t typedQuote = u'"';
};

void XmlQuotes::Add(editor::EditorView& view, bool isBehindTypedSign) {
    const auto& snapshot = view.CurrentSnapshot();
    auto pairs = Pairs::Of(view);
    pairs->ranges.clear();
    for (const auto& caret : view.Selection().GetTextRanges()) {
        text::TextRange pair(caret.endOffset - 1, caret.endOffset + 1);
        bool isThere = pair.startOffset >= 0 && pair.endOffset <= snapshot->Length() &&
                       snapshot->GetSubstring(pair, text::LineTerminator::Newline) == u"\"\"";
        if (isThere)
            pairs->ranges.push_back({snapshot->Version(), pair, text::TextRangeTrackingModes::DeleteWhenZeroLength});
    }
    pairs->emptyIn = snapshot;
    pairs->isFirstExpected = isBehindTypedSign;
    pairs->typedQuote = u'"';
}

void XmlQuotes::NotifyTextInput(editor::EditorView& view, editor::TextCompositionEventArgs& arguments) {
    if (arguments.text != u"\"" && arguments.text != u"'") return;
    const auto& snapshot = view.CurrentSnapshot();
    auto pairs = Pairs::Of(view);
    bool isFirst = pairs->isFirstExpected && pairs->emptyIn.lock() == snapshot;
    if (!isFirst && arguments.text[0] != pairs->typedQuote) return;
    auto ranges = pairs->Find(snapshot);
    bool isAtEnds = std::ranges::all_of(view.Selection().GetTextRanges(), [&](const text::TextRange& caret) {
        auto endsHere = [&](const text::TextRange& pair) {
            return pair.Length() > 1 && pair.endOffset == caret.endOffset + 1;
        };
        return caret.IsZeroLength() && std::ranges::any_of(ranges, endsHere) && (*snapshot)[caret.endOffset] == u'"';
    });
    if (!isAtEnds) return;
    arguments.handled = true;
    if (isFirst) {
        pairs->isFirstExpected = false;
        pairs->typedQuote = arguments.text[0];
    } else {
        view.ExecuteEditAction(*base::Make<editor::MoveRightAction>());
        pairs->ranges.clear();
    }
}

void XmlQuotes::NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) {
    const auto& view = corvanta.ActiveView();
    auto pairs = view ? Pairs::Of(*view) : nullptr;
    if (!pairs || pairs->ranges.empty()) return;
    // At each change, for they keep all versions since they were last asked.
    auto ranges = pairs->Find(arguments.newSnapshot);
    bool isDeletion = arguments.textChange && arguments.textChange->Type() == text::TextChangeTypes::Delete;
    if (!isDeletion || pairs->emptyIn.lock() != arguments.oldSnapshot) return;
    // The other key that deletes has taken the second ones.
    int32_t first = arguments.textChange->Operations()[0].StartOffset();
    bool isFirstGone = std::ranges::any_of(ranges, [&](const auto& range) { return range.startOffset == first; });
    if (!isFirstGone) return;
    auto change = arguments.newSnapshot->CreateTextChange(
        text::TextChangeTypes::AutoComplete,
        {.canMergeIntoPreviousChange = true, .checkReadOnly = true, .retainSelection = true});
    for (const auto& range : ranges)
        if (range.Length() == 1) change->DeleteText(range);
    change->Apply();
}

}  // namespace veltramond::languages::xml
