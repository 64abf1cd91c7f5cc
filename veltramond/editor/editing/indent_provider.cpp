#include "veltramond/editor/editing/indent_provider.h"

#include "veltramond/editor/view/editor_document.h"
#include "veltramond/text/model/string_helper.h"

#include <algorithm>

namespace veltramond::editor {

IndentMode GetIndentMode(const EditorDocument& document) {
    auto provider = document.Language()->GetService<IIndentProvider>();
    return provider ? provider->Mode() : IndentMode::Block;
}

std::u16string GetNewLineIndentText(const EditorDocument& document, const text::TextSnapshotOffset& snapshotOffset,
                                    int32_t defaultAmount) {
    int32_t amount = defaultAmount;
    switch (GetIndentMode(document)) {
        case IndentMode::None:
            return {};
        case IndentMode::Block:
            break;
        case IndentMode::Smart: {
            auto provider = document.Language()->GetService<IIndentProvider>();
            amount = std::max(0, provider->GetIndentAmount(snapshotOffset, defaultAmount));
            break;
        }
    }
    return text::StringHelper::GetIndentText(document.AutoConvertTabsToSpaces(), document.TabSize(), amount);
}

}  // namespace veltramond::editor
