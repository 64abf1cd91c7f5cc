#include "veltramond/languages/shared/reindent_line.h"

#include "veltramond/editor/editing/indent_provider.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/text/model/string_helper.h"
#include "veltramond/text/model/text_change.h"

namespace veltramond::languages {

void ReindentLine(editor::IIndentProvider& provider, editor::Corvanta& corvanta,
                  const base::Ref<text::TextSnapshot>& snapshot, int32_t offset) {
    auto lines = snapshot->Lines();
    auto line = lines[lines.IndexOf(offset)];
    int32_t start = line.FirstNonWhitespaceCharacterOffset();
    int32_t amount = provider.GetIndentAmount({snapshot, start}, line.IndentAmount());
    if (amount == line.IndentAmount()) return;
    const auto& document = *corvanta.Document();
    auto change = snapshot->CreateTextChange(text::TextChangeTypes::AutoIndent, {.retainSelection = true});
    std::u16string indent =
        text::StringHelper::GetIndentText(document.AutoConvertTabsToSpaces(), document.TabSize(), amount);
    // What stays is not replaced: the caret may stand behind it.
    while (start > line.StartOffset() && !indent.empty() && (*snapshot)[start - 1] == indent.back()) {
        --start;
        indent.pop_back();
    }
    change->ReplaceText({line.StartOffset(), start}, indent);
    change->Apply();
}

}  // namespace veltramond::languages
