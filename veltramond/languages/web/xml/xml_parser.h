#pragma once

#include "veltramond/languages/shared/syntax_tree_outliner.h"
#include "veltramond/text/parsing/llparser/ll_parser.h"

#include <string>
#include <unordered_set>

namespace veltramond::text {
class IMergableLexer;
}

namespace veltramond::languages::xml {

class XmlParseData final : public OutlinedParseData {
    CLASS(XmlParseData, OutlinedParseData)
public:
    /// Whether the text is XML at all, be it valid or not.
    bool IsWellFormed() const { return isWellFormed; }
    /// Whether an end tag of that name closes nothing.
    bool HasStrayEndTag(const std::u16string& name) const { return strayEndTagNames.contains(name); }

private:
    friend class XmlParser;
    bool isWellFormed = false;
    std::unordered_set<std::u16string> strayEndTagNames;
};

/// Makes the syntax tree of an XML text, and finds its errors. Each end tag closes the innermost element of its name; what
/// is open in there stays without end tag.
class XmlParser final : public text::parsing::LLParserBase {
    CLASS(XmlParser, text::parsing::LLParserBase)
public:
    explicit XmlParser(base::Ref<text::IMergableLexer> lexer);

private:
    std::unique_ptr<text::parsing::TokenReaderBase> CreateTokenReader(text::ITextBufferReader& reader) override;
    void InitializeParserState(text::parsing::ParserState& state, text::parsing::ParseRequest& request) override;
    base::Ref<text::parsing::IParseData> CreateParseData(text::parsing::ParseRequest& request,
                                                         text::parsing::ParserState& state) override;

    base::Ref<text::IMergableLexer> lexer;
};

}  // namespace veltramond::languages::xml
