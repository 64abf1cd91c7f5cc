#pragma once

#include "veltramond/languages/dotnet/syntax/compilation_unit.h"
#include "veltramond/languages/shared/syntax_tree_outliner.h"
#include "veltramond/text/parsing/llparser/ll_parser.h"

#include <vector>

namespace veltramond::languages::dotnet {

/// What a text is taken for.
enum class DotNetGrammarRootNonTerminal { CompilationUnit, StatementList, Statement, Expression, QueryExpression };

/// A parsed text of C# or VB. Its tree is a CompilationUnit, or whatever else the grammar's root stands for.
class DotNetParseData final : public OutlinedParseData {
    CLASS(DotNetParseData, OutlinedParseData)
public:
    /// The regions of the text.
    const std::vector<const PreprocessorDirective*>& PreprocessorDirectives() const { return preprocessorDirectives; }

private:
    friend class DotNetParserBase;
    std::vector<const PreprocessorDirective*> preprocessorDirectives;
};

/// The base of both parsers. Their token readers are DotNetTokenReaders.
class DotNetParserBase : public text::parsing::LLParserBase {
    CLASS(DotNetParserBase, text::parsing::LLParserBase)
protected:
    explicit DotNetParserBase(base::Ref<text::parsing::Grammar> grammar) : LLParserBase(std::move(grammar)) {}

    base::Ref<text::parsing::IParseData> CreateParseData(text::parsing::ParseRequest& request,
                                                         text::parsing::ParserState& state) override;
};

/// Parses a short text at once, such as the expression before the caret. It belongs to no document.
base::Ref<DotNetParseData> ParseText(const base::Ref<DotNetParserBase>& parser, std::u16string text);

}  // namespace veltramond::languages::dotnet
