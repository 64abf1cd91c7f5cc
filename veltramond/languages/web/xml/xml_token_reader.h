#pragma once

#include "veltramond/text/parsing/llparser/mergable_token_reader.h"

#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace veltramond::languages::xml {

/// The elements around the place where the parser stands.
class XmlParserContext {
public:
    struct OpenElement {
        std::u16string name;
        text::TextPositionRange nameRange;
        /// Behind its start tag.
        int32_t contentOffset = 0;
        bool isWaitingForEndTag = false;
    };

    void Push(OpenElement element);
    OpenElement Pop();
    bool IsEmpty() const { return elements.empty(); }
    OpenElement& Innermost() { return elements.back(); }
    bool Contains(const std::u16string& name) const;

    /// The names of those that ended without an end tag.
    std::vector<text::TextPositionRange> unclosedNameRanges;
    /// Where "&" begins no entity, or one without an end.
    std::vector<text::TextPositionRange> openEntityRanges;
    /// The end tags that closed nothing.
    std::unordered_set<std::u16string> strayEndTagNames;

private:
    std::vector<OpenElement> elements;
    std::unordered_map<std::u16string, int32_t> counts;
};

/// Leaves out text and blanks. Where a tag begins inside another one that was never ended, the grammar sees it as a tag like
/// any other.
class XmlTokenReader final : public text::parsing::MergableTokenReader {
public:
    using MergableTokenReader::MergableTokenReader;

    XmlParserContext& Context() { return context; }
    /// That of the end tag that the next token begins.
    const std::u16string& EndTagName() const { return endTagName; }

private:
    text::Token GetNextToken() override;
    /// The id that the grammar knows the token by, or 0 for one that it never sees.
    int32_t FindId(const text::Token& token);
    void CheckEntity(const text::Token& token);
    void CheckEntitiesInValue(const text::Token& token);
    int32_t FindIdInEndTag(int32_t id);
    int32_t FindIdOfNextTag(const text::Token& token);
    std::u16string ReadName();

    XmlParserContext context;
    std::u16string endTagName;
    /// Whether the lexer still believes to be in a start tag.
    bool isInMisreadEndTag = false;
    bool hasMisreadName = false;
};

}  // namespace veltramond::languages::xml
