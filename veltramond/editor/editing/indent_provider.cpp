/*
 * Works out the tabs and blanks at the start of a new line. The language's provider decides the
 * mode, and in smart mode also the column, while otherwise the caller's default stands. That
 * column is then turned into text by repeating the blanks of the line that holds the offset as far
 * as they fit.
 */
#include "veltramond/editor/editing/indent_provider.h"

#include "veltramond/editor/view/editor_document.h"

#include <algorithm>

namespace veltramond::editor {

IndentMode GetIndentMode(const EditorDocument& document) {
    auto provider = document.Language()->GetService<IIndentProvider>();
    return provider ? provider->Mode() : IndentMode::Block;
}

std::u16string GetIndentTextLike(const text::TextSnapshotLine& line, int32_t amount) {
    const auto& snapshot = line.Snapshot();
    auto document = snapshot->Document();
    const int32_t tabSize = std::max(1, snapshot->TabSize());
    std::u16string present = snapshot->GetSubstring({line.StartOffset(), line.FirstNonWhitespaceCharacterOffset()},
                                                    text::LineTerminator::Newline);
    bool hasBlanks = present.empty() ? document && document->AutoConvertTabsToSpaces() : present.find(u'\t') == present.npos;

    std::u16string indent;
    int32_t column = 0;
    // Takes a blank only if it ends at or before the wanted column. With a tab size of 4, a tab at
    // column 2 is 2 columns wide.
    auto add = [&](char16_t blank) {
        int32_t width = blank == u'\t' ? tabSize - column % tabSize : 1;
        if (column + width > amount) return false;
        indent += blank;
        column += width;
        return true;
    };
    // For 6 columns below a line with one tab of size 4, that tab leads to column 4, a second
    // would end at 8 and is refused, and two spaces fill the rest.
    for (char16_t blank : present)
        if (!add(blank)) break;
    while (!hasBlanks && add(u'\t')) continue;
    while (add(u' ')) continue;
    return indent;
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
            // Smart comes from a provider alone, so there is one here.
            amount = std::max(0, provider->GetIndentAmount(snapshotOffset, defaultAmount));
            break;
        }
    }
    auto lines = snapshotOffset.Snapshot()->Lines();
    return GetIndentTextLike(lines[lines.IndexOf(snapshotOffset.Offset())], amount);
}

}  // namespace veltramond::editor
