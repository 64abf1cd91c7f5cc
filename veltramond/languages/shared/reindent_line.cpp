#include "veltramond/languages/shared/reindent_line.h"

#include "veltramond/editor/editing/indent_provider.h"
#include "veltramond/text/model/text_change.h"
#include "veltramond/text/model/text_snapshot.h"

namespace veltramond::languages {

void ReindentLine(editor::IIndentProvider& provider, const base::Ref<text::TextSnapshot>& snapshot, int32_t offset) {
    auto lines = snapshot->Lines();
    auto line = lines[lines.IndexOf(offset)];
    int32_t start = line.FirstNonWhitespaceCharacterOffset();
    int32_t amount = provider.GetIndentAmount({snapshot, start}, line.IndentAmount());
    if (amount == line.IndentAmount()) return;
    auto change =
        snapshot->CreateTextChange(text::TextChangeTypes::AutoIndent, {.checkReadOnly = true, .retainSelection = true});
    bool isLikeAbove = line.IndentAmount() == 0 && line.Index() > 0;
    std::u16string indent = editor::GetIndentTextLike(isLikeAbove ? lines[line.Index() - 1] : line, amount);
    // What stays is not replaced: the caret may stand behind it.
    while (start > line.StartOffset() && !indent.empty() && (*snapshot)[start - 1] == indent.back()) {
        --start;
        indent.pop_back();
    }
    change->ReplaceText({line.StartOffset(), start}, indent);
    change->Apply();
}

}  // namespace veltramond::languages
