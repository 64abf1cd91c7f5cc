#pragma once

#include "veltramond/editor/editing/delimiter_indent_provider.h"

#include <string_view>

namespace veltramond::languages::dotnet {

/// What an indent provider knows of its language.
struct IndentRules {
    /// In columns, as the provider is asked.
    int32_t (*findAmount)(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount);
    /// Whether a line finds its place when something is typed that ends behind these characters of it.
    bool (*isPlaced)(std::u16string_view typed, std::u16string_view line);
    editor::DelimiterIndentProvider::Settings brackets;
};

/// Whether a line of the preprocessor begins there. Those stand at the left edge.
bool IsDirective(const text::TextSnapshot& snapshot, int32_t offset);

/// Indents a new line like the statement before it, and further where something is still to come. Words and braces that end
/// a block, or a part of it, find their place as soon as they are there.
class DotNetIndentProvider final : public editor::DelimiterIndentProvider {
    CLASS(DotNetIndentProvider, editor::DelimiterIndentProvider)
public:
    explicit DotNetIndentProvider(const IndentRules& rules) : DelimiterIndentProvider(rules.brackets), rules(rules) {}

    editor::IndentMode Mode() const override { return editor::IndentMode::Smart; }
    int32_t GetIndentAmount(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount) override {
        return rules.findAmount(snapshotOffset, defaultAmount);
    }
    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override;

private:
    const IndentRules& rules;
    struct Line {
        /// Only to be compared.
        const void* document = nullptr;
        int32_t index = -1;
        bool operator==(const Line&) const = default;
    };
    /// Where somebody has typed last.
    Line lastTyped;
};

}  // namespace veltramond::languages::dotnet
