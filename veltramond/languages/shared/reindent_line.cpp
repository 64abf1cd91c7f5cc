/*
 * Finds out whether a change was the typing of certain signs, and moves lines to the indentation a
 * provider asks for. FindTypedSigns answers offsets in the new snapshot in the order of the
 * change's operations, and ReindentLines takes such offsets together with their snapshot. All
 * lines are measured in that one snapshot and moved by a single text change.
 */
#include "veltramond/languages/shared/reindent_line.h"

#include "veltramond/editor/editing/indent_provider.h"
#include "veltramond/editor/editing/typed_signs.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/text/model/text_change.h"
#include "veltramond/text/model/text_snapshot.h"

#include <ranges>
#include <utility>

namespace veltramond::languages {

std::vector<int32_t> FindTypedSigns(const editor::Corvanta& corvanta,
                                    const editor::EditorSnapshotChangedEventArgs& arguments, std::u16string_view signs) {
    const text::TextChange* change = arguments.textChange.get();
    bool isTyping = change && change->Type() == text::TextChangeTypes::Typing && !change->IsUndo() && !change->IsRedo();
    const auto& view = corvanta.ActiveView();
    bool isInBlock = view && view->Selection().Mode() == editor::SelectionModes::Block;
    if (!isTyping || isInBlock || corvanta.Document()->IsReadOnly()) return {};
    if (view && editor::TypedSigns::Of(*view)->IsColumnChosen()) return {};
    std::vector<int32_t> places;
    for (const auto& operation : change->Operations()) {
        // A sign inserted at 5 ends at 6, so it is read at 5 and 6 is the place. The length is
        // tested first, so a deletion at offset 0 does not read before the text. One operation
        // that does not fit empties the whole answer.
        int32_t end = operation.InsertionEndOffset();
        if (operation.InsertionLength() != 1 || signs.find((*arguments.newSnapshot)[end - 1]) == signs.npos) return {};
        places.push_back(end);
    }
    return places;
}

void ReindentLines(editor::IIndentProvider& provider, const base::Ref<text::TextSnapshot>& snapshot,
                   std::span<const int32_t> offsets) {
    auto lines = snapshot->Lines();
    auto change =
        snapshot->CreateTextChange(text::TextChangeTypes::AutoIndent, {.checkReadOnly = true, .retainSelection = true});
    int32_t lineBehind = -1;
    // From the last line up, a replacement does not shift the lines still to come. Ascending
    // offsets also keep those of one line together, so comparing with the line before is enough to
    // move each line once.
    for (int32_t offset : std::views::reverse(offsets)) {
        auto line = lines[lines.IndexOf(offset)];
        if (std::exchange(lineBehind, line.Index()) == line.Index()) continue;
        int32_t start = line.FirstNonWhitespaceCharacterOffset();
        int32_t amount = provider.GetIndentAmount({snapshot, start}, line.IndentAmount());
        if (amount == line.IndentAmount()) continue;
        // A line without indentation shows no characters to go by, so the line above serves as the
        // pattern. The first line has none above it.
        bool isLikeAbove = line.IndentAmount() == 0 && line.Index() > 0;
        std::u16string indent = editor::GetIndentTextLike(isLikeAbove ? lines[line.Index() - 1] : line, amount);
        // What stays is not replaced: the caret may stand behind it.
        while (start > line.StartOffset() && !indent.empty() && (*snapshot)[start - 1] == indent.back()) {
            --start;
            indent.pop_back();
        }
        // Going from eight spaces to four, the loop keeps the last four and the first four are
        // deleted. From four to eight, four are inserted at the start of the line.
        change->ReplaceText({line.StartOffset(), start}, indent);
    }
    if (!change->Operations().empty()) change->Apply();
}

}  // namespace veltramond::languages
