#include "app/core/languages/built_in_delimiters.h"

#include "veltramond/editor/editing/delimiter_auto_completer.h"
#include "veltramond/editor/editing/delimiter_indent_provider.h"
#include "veltramond/editor/outlining/outlining_source.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/languages/shared/reindent_line.h"
#include "veltramond/text/model/syntax_language.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <algorithm>
#include <string_view>

namespace veltramond::app {
namespace {

/// What the definitions call a delimiter that stands in code, and not in a text or a comment.
struct DelimiterToken {
    char16_t delimiter;
    std::u16string_view key;
};
constexpr DelimiterToken Tokens[] = {
    {u'\'', u"CharacterStartDelimiter"},
    {u'\'', u"StringStartDelimiter"},
    {u'\'', u"AlternateStringStartDelimiter"},
    {u'\'', u"SingleQuoteStringStartDelimiter"},
    {u'"', u"StringStartDelimiter"},
    {u'"', u"PrimaryStringStartDelimiter"},
    {u'"', u"DoubleQuoteStringStartDelimiter"},
    {u'(', u"OpenParenthesis"},
    {u'[', u"OpenSquareBrace"},
    {u'[', u"SectionStartDelimiter"},
    {u'{', u"OpenCurlyBrace"},
    {u'{', u"PropertyStart"},
    {u'{', u"BeginGroupToken"},
    {u'}', u"CloseCurlyBrace"},
    {u'}', u"PropertyEnd"},
};

bool IsDelimiter(const text::Token& token, char16_t delimiter) {
    return std::ranges::any_of(Tokens,
                               [&](const auto& each) { return each.delimiter == delimiter && each.key == token.Key(); });
}

class BuiltInDelimiterAutoCompleter final : public editor::DelimiterAutoCompleter {
    CLASS(BuiltInDelimiterAutoCompleter, editor::DelimiterAutoCompleter)
public:
    using DelimiterAutoCompleter::DelimiterAutoCompleter;

protected:
    using DelimiterAutoCompleter::IsValidStartDelimiter;
    bool IsValidStartDelimiter(const text::Token& token, char16_t startDelimiter) const override {
        return IsDelimiter(token, startDelimiter);
    }
};

/// Where the brace stands that is closed at the reader's place, unless that is farther away than somebody who types can wait
/// for.
std::optional<int32_t> FindOpenBrace(text::TextSnapshotReader& reader) {
    constexpr int32_t Farthest = 100'000;
    int32_t end = std::max(0, reader.Offset() - Farthest);
    int depth = 0;
    while (reader.Offset() > end) {
        char16_t character = reader.ReadCharacterReverse();
        if (character != u'{' && character != u'}') continue;
        auto token = reader.Token();
        if (!token || !IsDelimiter(*token, character)) continue;
        if (character == u'}') ++depth;
        if (character == u'{' && depth-- == 0) return reader.Offset();
    }
    return std::nullopt;
}

class BuiltInIndentProvider final : public editor::DelimiterIndentProvider {
    CLASS(BuiltInIndentProvider, editor::DelimiterIndentProvider)
public:
    explicit BuiltInIndentProvider(editor::IndentMode mode)
        : DelimiterIndentProvider({.canAutoIndentCurlyBraces = true}), mode(mode) {}

    editor::IndentMode Mode() const override { return mode; }

    /// What follows an opening brace stands further in, and a closing one on the level of its partner.
    int32_t GetIndentAmount(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount) override {
        const auto& snapshot = snapshotOffset.Snapshot();
        if (!snapshot) return defaultAmount;
        auto isBlank = [&](int32_t offset) { return (*snapshot)[offset] == u' ' || (*snapshot)[offset] == u'\t'; };
        auto lines = snapshot->Lines();
        auto amountAt = [&](int32_t offset) { return lines[lines.IndexOf(offset)].IndentAmount(); };

        int32_t next = snapshotOffset.Offset();
        while (next < snapshot->Length() && isBlank(next)) ++next;
        text::TextSnapshotReader reader(snapshot, next);
        auto token = reader.Token();
        if (token && token->StartOffset() == next && IsDelimiter(*token, u'}')) {
            auto start = FindOpenBrace(reader);
            return start ? amountAt(*start) : defaultAmount;
        }
        int32_t last = snapshotOffset.Offset() - 1;
        while (last >= 0 && isBlank(last)) --last;
        if (last < 0 || (*snapshot)[last] != u'{') return defaultAmount;
        reader.SetOffset(last);
        token = reader.Token();
        return token && IsDelimiter(*token, u'{') ? amountAt(last) + snapshot->TabSize() : defaultAmount;
    }

    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override {
        if (mode != editor::IndentMode::Smart || arguments.TypedText() != u"}" || corvanta.Document()->IsReadOnly()) return;
        const auto& snapshot = arguments.newSnapshot;
        int32_t end = arguments.textChange->Operations()[0].InsertionEndOffset();
        auto lines = snapshot->Lines();
        bool isFirst = lines[lines.IndexOf(end)].FirstNonWhitespaceCharacterOffset() == end - 1;
        if (isFirst) languages::ReindentLine(*this, snapshot, end);
    }

protected:
    bool IsValidStartDelimiter(const std::optional<text::Token>& token, char16_t delimiter) const override {
        return token && IsDelimiter(*token, delimiter);
    }
    bool IsValidEndDelimiter(const std::optional<text::Token>& token, char16_t delimiter) const override {
        return token && IsDelimiter(*token, delimiter);
    }

private:
    editor::IndentMode mode;
};

}  // namespace

void RegisterDelimiterServices(text::SyntaxLanguage& language) {
    // The words of a page are full of quotes.
    bool isPage = language.Key() == u"HTML";
    language.RegisterService<editor::DelimiterAutoCompleter>(base::Make<BuiltInDelimiterAutoCompleter>(
        editor::DelimiterAutoCompleter::Settings{.canCompleteDoubleQuotes = !isPage, .canCompleteSingleQuotes = !isPage}));
    // Where braces enclose lines, these fold.
    bool hasBlocks = language.GetService<editor::IOutliner>() != nullptr;
    language.RegisterService<editor::IIndentProvider>(
        base::Make<BuiltInIndentProvider>(hasBlocks ? editor::IndentMode::Smart : editor::IndentMode::Block));
}

}  // namespace veltramond::app
