#pragma once

#include "veltramond/editor/editing/delimiter_indent_provider.h"

namespace veltramond::languages::python {

/// Indents new lines: deeper behind a colon, less behind a statement that ends its block, and in open brackets below what
/// stands there already. Once `else:` and its like are typed, they go to the statement that they belong to.
class PythonIndentProvider final : public editor::DelimiterIndentProvider {
    CLASS(PythonIndentProvider, editor::DelimiterIndentProvider)
public:
    PythonIndentProvider();

    editor::IndentMode Mode() const override { return editor::IndentMode::Smart; }
    int32_t GetIndentAmount(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount) override;
    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override;
};

}  // namespace veltramond::languages::python
