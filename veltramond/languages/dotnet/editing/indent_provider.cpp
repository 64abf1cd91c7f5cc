#include "veltramond/languages/dotnet/editing/indent_provider.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/languages/shared/reindent_line.h"
#include "veltramond/text/model/text_change.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <utility>

namespace veltramond::languages::dotnet {

bool IsDirective(const text::TextSnapshot& snapshot, int32_t offset) {
    auto lines = snapshot.Lines();
    return offset < snapshot.Length() && snapshot[offset] == u'#' &&
           lines[lines.IndexOf(offset)].FirstNonWhitespaceCharacterOffset() == offset;
}

void DotNetIndentProvider::NotifyDocumentTextChanged(editor::Corvanta& corvanta,
                                                     editor::EditorSnapshotChangedEventArgs& arguments) {
    const auto* change = arguments.textChange.get();
    bool isByUser = change && !change->IsUndo() && !change->IsRedo() && !corvanta.Document()->IsReadOnly();
    if (!isByUser || change->Operations().size() != 1) return;
    bool isEnter = change->Type() == text::TextChangeTypes::Enter;
    auto typed = isEnter ? std::u16string(u"\n") : arguments.TypedText().value_or(u"");
    if (typed.empty()) return;

    const auto& snapshot = arguments.newSnapshot;
    int32_t end = isEnter ? change->Operations()[0].StartOffset() : change->Operations()[0].InsertionEndOffset();
    auto lines = snapshot->Lines();
    int32_t index = lines.IndexOf(end), start = lines[index].FirstNonWhitespaceCharacterOffset();
    // An end that stands there already stays: only who has just typed it wants it to find its place.
    Line typedBefore = std::exchange(lastTyped, isEnter ? Line() : Line{corvanta.Document().get(), index});
    if (isEnter && typedBefore != Line{corvanta.Document().get(), index}) return;
    if (start >= end || !rules.isPlaced(typed, snapshot->GetSubstring(start, end - start, text::LineTerminator::Newline)))
        return;
    // In a text or a comment of several lines, blanks belong to the user.
    text::TextSnapshotReader reader(snapshot, start);
    if (!reader.IsAtTokenStart()) return;
    // Who has moved the empty line first has chosen a column for the bracket.
    bool isClosing = typed == u")" || typed == u"]" || typed == u"}";
    int32_t amount = lines[index].IndentAmount();
    if (isClosing && GetIndentAmount({arguments.oldSnapshot, start}, amount) != amount) return;
    ReindentLine(*this, snapshot, end);
    if (!isEnter) return;
    // The new line was placed below one that has moved.
    const auto& current = corvanta.Document()->CurrentSnapshot();
    if (current != snapshot) ReindentLine(*this, current, current->Lines()[index + 1].StartOffset());
}

}  // namespace veltramond::languages::dotnet
