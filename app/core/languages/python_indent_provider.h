#pragma once

#include "veltramond/editor/editing/delimiter_indent_provider.h"

namespace veltramond::app {

/// What follows an opening bracket, or a colon that ends a line, stands further in than the statement with it; behind lines
/// in brackets, code stands level with the statement. A clause such as "else:" goes to the statement that it belongs to, and
/// a closing bracket that begins a line to the line with its partner.
class PythonIndentProvider final : public editor::DelimiterIndentProvider {
    CLASS(PythonIndentProvider, editor::DelimiterIndentProvider)
public:
    PythonIndentProvider();

    editor::IndentMode Mode() const override { return editor::IndentMode::Smart; }
    int32_t GetIndentAmount(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount) override;
    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override;

protected:
    bool IsValidStartDelimiter(const std::optional<text::Token>& token, char16_t delimiter) const override;
    bool IsValidEndDelimiter(const std::optional<text::Token>& token, char16_t delimiter) const override;
};

}  // namespace veltramond::app
