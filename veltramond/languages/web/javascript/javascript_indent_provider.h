#pragma once

#include "veltramond/editor/editing/delimiter_indent_provider.h"

namespace veltramond::languages::javascript {

/// Indents a new line like the statement or the item before it, and further where something is still to come: what stands in
/// brackets, behind a condition, a label, an operator. A brace or a label that is typed alone on its line finds its place.
class JavaScriptIndentProvider final : public editor::DelimiterIndentProvider {
    CLASS(JavaScriptIndentProvider, editor::DelimiterIndentProvider)
public:
    JavaScriptIndentProvider();

    editor::IndentMode Mode() const override { return editor::IndentMode::Smart; }
    int32_t GetIndentAmount(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount) override;
    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override;
};

}  // namespace veltramond::languages::javascript
