#include "veltramond/languages/dotnet/completion/snippet_provider.h"

#include "veltramond/text/model/text_snapshot_reader.h"

namespace veltramond::languages::dotnet {

text::TextSnapshotRange DotNetSnippetProvider::GetPossibleShortcutSnapshotRange(
    const text::TextSnapshotOffset& snapshotOffset) const {
    auto word = CodeSnippetProvider::GetPossibleShortcutSnapshotRange(snapshotOffset);
    if (word.IsDeleted()) return word;
    const auto& snapshot = word.Snapshot();
    auto token = snapshot->GetReader(word.EndOffset() - 1).Token();
    switch (token ? table.contexts.kindOf(token->Id()) : CaretToken::Other) {
        case CaretToken::LineComment:
        case CaretToken::BlockComment:
        case CaretToken::Documentation:
        case CaretToken::Character:
        case CaretToken::Text:
        case CaretToken::TextPart:
        case CaretToken::Number:
            return {};
        default:
            break;
    }
    // "#region" is one word.
    int32_t start = word.StartOffset();
    bool isDirective = table.contexts.rules.isCaseSensitive && start > 0 && (*snapshot)[start - 1] == u'#';
    return isDirective ? text::TextSnapshotRange(snapshot, start - 1, word.EndOffset()) : word;
}

}  // namespace veltramond::languages::dotnet
