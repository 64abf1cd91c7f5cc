#pragma once

#include "veltramond/languages/dotnet/completion/completion_table.h"

namespace veltramond::editor {
class EditorView;
}
namespace veltramond::text {
class CodeDocument;
}

namespace veltramond::languages::dotnet {

/// The code at the caret of a view, for whoever opens a list or a tip there.
///
/// In `$"{name.`, all is text until the closing brace is there: this looks at the same place in a document that has it. The
/// offsets are those of the view.
class CodeAtCaret {
public:
    CodeAtCaret(editor::EditorView& view, const CompletionTable& table);

    bool IsInText() const { return closed != nullptr; }
    /// What stands in front of the caret.
    CaretToken Before() const;
    /// Makes sure that the tree knows what was typed last.
    void UpdateTree(editor::EditorView& view);
    std::optional<DotNetContext> Find(DotNetContextKind kind) const;

private:
    const CompletionTable& table;
    base::Ref<text::CodeDocument> document;
    base::Ref<text::CodeDocument> closed;
    text::TextSnapshotOffset caret;
    base::Ref<const DotNetParseData> tree;
};

}  // namespace veltramond::languages::dotnet
