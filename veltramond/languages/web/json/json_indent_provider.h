#pragma once

#include "veltramond/editor/editing/delimiter_indent_provider.h"

namespace veltramond::languages::json {

/// Indents a new line like its siblings, or one level deeper than the line with the bracket around it. A bracket that is
/// typed alone on its line finds its place.
class JsonIndentProvider final : public editor::DelimiterIndentProvider {
    CLASS(JsonIndentProvider, editor::DelimiterIndentProvider)
public:
    JsonIndentProvider();

    editor::IndentMode Mode() const override { return editor::IndentMode::Smart; }
    int32_t GetIndentAmount(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount) override;
    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override;
};

}  // namespace veltramond::languages::json
