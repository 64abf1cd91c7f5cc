/*
 * Builds the language object that the editor uses for Python. The constructor makes the lexer, the
 * parser, the tagger provider and the editing helpers, and registers each under the type by which
 * it is looked up. Lexer, parser and project get the same version, so that they agree on what the
 * text means. The example text and the rule for growing selections are local to this file and
 * reach their services as arguments.
 */
#include "veltramond/languages/python/syntax/python_language.h"

#include "veltramond/languages/python/modules/project.h"
#include "veltramond/languages/python/syntax/bracket_ids.h"
#include "veltramond/languages/python/syntax/python_delimiter_auto_completer.h"
#include "veltramond/languages/python/syntax/python_indent_provider.h"
#include "veltramond/languages/python/syntax/python_navigable_symbol_provider.h"
#include "veltramond/languages/python/syntax/python_parser.h"
#include "veltramond/languages/python/syntax/syntax_tree.h"
#include "veltramond/languages/python/syntax/token_tagger.h"
#include "veltramond/text/lexing/tagging/tagger_provider.h"
#include "veltramond/text/model/example_text_provider.h"
#include "veltramond/text/model/line_commenter.h"
#include "veltramond/text/parsing/code_block_finder.h"

namespace veltramond::languages::python {
namespace {

using base::Make;

// Lines end in \r\n. The doubled backslash before one of these ends puts a single backslash into
// the text, which Python reads as a line that goes on.
constexpr std::u16string_view ExampleText =
    u"#\r\n"
    u"# PythonSample.py\r\n"
    u"#\r\n"
    u"# This file uses some common Python constructs.\r\n"
    u"#\r\n"
    u"\r\n"
    u"class FibTest:\r\n"
    u"    def __init__(self, count):\r\n"
    u"        if count <= 0:\r\n"
    u"            raise ValueError(\"'count' must be larger than zero.\")\r\n"
    u"        self.count = count\r\n"
    u"\r\n"
    u"    def get_series(self, can_reverse=False):\r\n"
    u"        \"\"\"Returns the whole series as one text,\r\n"
    u"        beginning with the largest number if that is wanted.\"\"\"\r\n"
    u"        series = self.fib(self.count)\r\n"
    u"        if can_reverse:\r\n"
    u"            series.reverse()\r\n"
    u"\r\n"
    u"        return 'The first ' + str(self.count) + ' numbers: ' + \\\r\n"
    u"            str(series)\r\n"
    u"\r\n"
    u"    @staticmethod\r\n"
    u"    def fib(n):\r\n"
    u"        \"\"\"Returns a list with the first n numbers of that series.\"\"\"\r\n"
    u"\r\n"
    u"        result = []\r\n"
    u"        a, b = 0, 1\r\n"
    u"\r\n"
    u"        while len(result) < n:\r\n"
    u"            result.append(a)  # add to the list\r\n"
    u"            a, b = b, a + b\r\n"
    u"\r\n"
    u"        return result\r\n";

/// A selection that grows steps from a name to the whole chain that it belongs to, and over a row of operators at once.
bool IsBlock(const text::parsing::IAstNode& node) {
    // A missing parent matches nothing, so a node without one passes the tests on the parent
    // below.
    auto is = [](const text::parsing::IAstNode* each, int32_t id) { return each && each->Id() == id; };
    // `a + b + c` is one operator expression inside another. The inner one has a parent of its own
    // kind and is passed over, so a selection goes from `b` to the whole row.
    if (is(&node, PythonAstNodeId::BinaryOperatorExpression))
        return !is(node.Parent(), PythonAstNodeId::BinaryOperatorExpression);
    // In `self.fib(n)` the names are blocks wherever they stand. `self.fib` lies directly in the
    // invocation and is none, so the step after `fib` is the whole call.
    return is(&node, PythonAstNodeId::SimpleName) || !(is(node.Parent(), PythonAstNodeId::AttributeReferenceExpression) ||
                                                       is(node.Parent(), PythonAstNodeId::InvocationExpression) ||
                                                       is(node.Parent(), PythonAstNodeId::UnaryOperatorExpression));
}

}  // namespace

PythonSyntaxLanguage::PythonSyntaxLanguage(PythonVersion version) : SyntaxLanguage(u"Python"), version(version) {
    using Tagger = PythonTokenTagger;
    // The classification types are made once, together with the lambda, and each tagger that it
    // makes gets these same ones.
    auto makeTagger = [types = PythonClassificationTypes()](const auto& document) { return Make<Tagger>(document, types); };
    RegisterService<text::IMergableLexer>(Make<PythonLexer>(version));
    RegisterService(&base::TypeOf<Tagger>(), Make<text::TokenTaggerProvider<Tagger>>(makeTagger));
    RegisterService<text::ILineCommenter>(Make<text::LineBasedLineCommenter>(u"#"));
    RegisterService<text::IExampleTextProvider>(Make<text::ExampleTextProvider>(std::u16string(ExampleText)));
    RegisterService<text::parsing::IParser>(Make<PythonParser>(version));
    RegisterParsingServices(*this);
    RegisterService<editor::IIndentProvider>(Make<PythonIndentProvider>());
    RegisterService<editor::INavigableSymbolProvider>(Make<PythonNavigableSymbolProvider>());
    RegisterService<text::ICodeBlockFinder>(Make<text::LLParseDataCodeBlockFinder>(IsBlock));
    RegisterBracketMatching(*this, Brackets);
    RegisterService<editor::DelimiterAutoCompleter>(Make<PythonDelimiterAutoCompleter>());
    RegisterProject(*this, Make<Project>(version));
}

}  // namespace veltramond::languages::python
