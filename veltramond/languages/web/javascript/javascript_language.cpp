/*
 * Gathers what an editor needs for JavaScript in a single language object. Its constructor creates
 * the lexer, the parser and the helpers for typing and formatting, and registers each under the
 * interface by which it is looked up; `RegisterCodeServices` is given the same object. The code
 * block finder also receives `IsBlock`, which picks the syntax nodes at which a growing selection
 * stops.
 */
#include "veltramond/languages/web/javascript/javascript_language.h"

#include "veltramond/languages/web/javascript/code_services.h"
#include "veltramond/languages/web/javascript/javascript_completion_provider.h"
#include "veltramond/languages/web/javascript/javascript_indent_provider.h"
#include "veltramond/languages/web/javascript/javascript_lexer.h"
#include "veltramond/languages/web/javascript/javascript_parser.h"
#include "veltramond/languages/web/javascript/javascript_text_formatter.h"
#include "veltramond/languages/web/javascript/syntax_tree.h"
#include "veltramond/text/model/example_text_provider.h"
#include "veltramond/text/model/line_commenter.h"
#include "veltramond/text/parsing/code_block_finder.h"

namespace veltramond::languages::javascript {
namespace {

using base::Make;

constexpr std::u16string_view ExampleText =
    u"/* Comment */\r\n"
    u"\r\n"
    u"var label = 'Number of pixels: ';\r\n"
    u"\r\n"
    u"function showPixels(screenWidth, screenHeight) {\r\n"
    u"\t// Write the result into the page\r\n"
    u"\tdocument.write(\"<p>\" + label);\r\n"
    u"\r\n"
    u"\tvar count = product(screenWidth, screenHeight);\r\n"
    u"\tdocument.write(count);\r\n"
    u"\r\n"
    u"\tif (count <= 64000) {\r\n"
    u"\t\tdocument.write(\" (small)\");\r\n"
    u"\t}\r\n"
    u"\telse {\r\n"
    u"\t\tdocument.write(\" (large)\");\r\n"
    u"\t}\r\n"
    u"\r\n"
    u"\tdocument.write(\"</p>\");\r\n"
    u"}\r\n"
    u"\r\n"
    u"function product(a, b) {\r\n"
    u"\treturn a * b;\r\n"
    u"}\r\n";

/// A selection that grows steps from a name to the whole chain that it belongs to, and over a row of operators at once.
bool IsBlock(const text::parsing::IAstNode& node) {
    // A null node matches nothing, so a node without a parent passes the tests below.
    auto is = [](const text::parsing::IAstNode* each, int32_t id) { return each && each->Id() == id; };
    // In `a + b * c` the node of `b * c` has a binary parent and is passed over; only the whole
    // row counts.
    if (is(&node, JavaScriptAstNodeId::BinaryOperatorExpression))
        return !is(node.Parent(), JavaScriptAstNodeId::BinaryOperatorExpression);
    // In `a.b()` the name `a` counts, the member access `a.b` does not because its parent is the
    // invocation, and the invocation counts again unless it is itself part of a longer chain.
    return is(&node, JavaScriptAstNodeId::SimpleName) || !(is(node.Parent(), JavaScriptAstNodeId::InvocationExpression) ||
                                                           is(node.Parent(), JavaScriptAstNodeId::MemberAccess) ||
                                                           is(node.Parent(), JavaScriptAstNodeId::UnaryOperatorExpression));
}

}  // namespace

JavaScriptSyntaxLanguage::JavaScriptSyntaxLanguage() : SyntaxLanguage(u"JavaScript") {
    RegisterService<text::IMergableLexer>(Make<JavaScriptLexer>());
    RegisterService<text::parsing::IParser>(Make<JavaScriptParser>());
    RegisterCodeServices(*this);
    RegisterService<text::ICodeBlockFinder>(Make<text::LLParseDataCodeBlockFinder>(IsBlock));
    RegisterService<text::ILineCommenter>(Make<text::LineBasedLineCommenter>(u"//"));
    // The constant is only a view of a literal, so the provider gets a string made from it.
    RegisterService<text::IExampleTextProvider>(Make<text::ExampleTextProvider>(std::u16string(ExampleText)));
    RegisterService<editor::IIndentProvider>(Make<JavaScriptIndentProvider>());
    RegisterService<text::ITextFormatter>(Make<JavaScriptTextFormatter>());
    RegisterService<editor::ICompletionProvider>(Make<JavaScriptCompletionProvider>());
}

}  // namespace veltramond::languages::javascript
