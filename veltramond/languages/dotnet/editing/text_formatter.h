#pragma once

#include "veltramond/languages/dotnet/editing/token_layout.h"
#include "veltramond/languages/shared/brace_text_formatter.h"

#include <memory>

namespace veltramond::languages::dotnet {

/// What a formatter knows of its language.
struct LayoutRules {
    const base::Ref<text::IMergableLexer>& (*lexer)();
    std::unique_ptr<DotNetTokenReader> (*readTokens)(text::ITextBufferReader& reader);
    std::vector<TokenLayout> (*findLayout)(const TokenLines& tokens, bool isOpeningBraceOnNewLine);
    /// Of the ends of statements that are no signs of their own.
    int32_t lineTerminatorId;
    /// Of comments that end with their line.
    char16_t commentStart;
    bool hasCommentsOverLines;
};
extern const LayoutRules CSharpLayoutRules;
extern const LayoutRules VBLayoutRules;

/// Gives each statement its indentation, C# braces their lines, and words and signs the blanks between them. It changes
/// nothing but white space between tokens. Code that a condition of the preprocessor leaves out moves with what stands
/// around it. Where the ends of blocks are missing, all lines stay where they are: what is formatted twice looks as if
/// formatted once.
class DotNetTextFormatter final : public BraceTextFormatter {
    CLASS(DotNetTextFormatter, BraceTextFormatter)
public:
    explicit DotNetTextFormatter(const LayoutRules& rules) : rules(rules) {}

    void Format(const base::Ref<text::TextSnapshot>& snapshot, const text::ITextPositionRangeCollection& selection,
                text::TextFormatMode mode) const override;

private:
    const LayoutRules& rules;
};

}  // namespace veltramond::languages::dotnet
