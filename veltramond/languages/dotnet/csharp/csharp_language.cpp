/*
 * Sets up the C# language object by registering its services: lexer, token tagger, line commenter,
 * example text and parser. The constructor does all of this once, on top of what
 * DotNetSyntaxLanguage receives with the name and the bracket ids. The example text and the
 * brackets are constants of this file, so constructing a language reads nothing from outside.
 */
#include "veltramond/languages/dotnet/csharp/csharp_language.h"

#include "veltramond/languages/dotnet/csharp/csharp_lexer.h"
#include "veltramond/languages/dotnet/csharp/csharp_parser.h"
#include "veltramond/languages/dotnet/csharp/token_ids.h"
#include "veltramond/languages/dotnet/csharp/token_tagger.h"
#include "veltramond/text/lexing/tagging/tagger_provider.h"
#include "veltramond/text/model/example_text_provider.h"
#include "veltramond/text/model/line_commenter.h"

namespace veltramond::languages::csharp {
namespace {

using base::Make;

constexpr BracketIds Brackets = {CSharpTokenId::OpenCurlyBrace,  CSharpTokenId::CloseCurlyBrace,
                                 CSharpTokenId::OpenSquareBrace, CSharpTokenId::CloseSquareBrace,
                                 CSharpTokenId::OpenParenthesis, CSharpTokenId::CloseParenthesis};

// The literals join into one string, so every line must bring its own line break. Without the one
// behind `// All of them are positive`, the declaration of `even` would become part of that
// comment. The numbers fit together as well: the even squares below 100 are 0, 4, 16, 36 and 64,
// which makes the five that the assertion expects. Their sum is 120, and one halving brings `rest`
// to 60. Whoever changes the loop has to adjust the assertion.
constexpr std::u16string_view ExampleText =
    u"using System;\r\n"
    u"using System.Linq;\r\n"
    u"using Generics = System.Collections.Generic;\r\n"
    u"\r\n"
    u"namespace CorvantaDemo {\r\n"
    u"\r\n"
    u"\tusing System.Diagnostics;\r\n"
    u"\r\n"
    u"\t/// <summary>\r\n"
    u"\t/// Counts words and sums up numbers.\r\n"
    u"\t/// </summary>\r\n"
    u"\tclass Program {\r\n"
    u"\r\n"
    u"\t\t/// <summary>The entry point of the program.</summary>\r\n"
    u"\t\t/// <param name=\"args\">What stands behind its name on the command line.</param>\r\n"
    u"\t\tstatic void Main(string[] args) {\r\n"
    u"\t\t\tvar numbers = new Generics.List<int>();\r\n"
    u"\t\t\tfor (int i = 0; i < 10; i++)\r\n"
    u"\t\t\t\tnumbers.Add(i * i);\r\n"
    u"\r\n"
    u"\t\t\t// All of them are positive\r\n"
    u"\t\t\tvar even = numbers.Where(n => n % 2 == 0).OrderByDescending(n => n).ToArray();\r\n"
    u"\t\t\tDebug.Assert(even.Length == 5, string.Format(\"{0} numbers\", even.Length));\r\n"
    u"\r\n"
    u"\t\t\tint rest = Tools.Sum(even, n => n);\r\n"
    u"\t\t\twhile (rest > 100)\r\n"
    u"\t\t\t\trest /= 2;\r\n"
    u"\t\t\tConsole.WriteLine(@\"The rest is \" + rest);\r\n"
    u"\t\t}\r\n"
    u"\r\n"
    u"\t\tprivate static class Tools {\r\n"
    u"\r\n"
    u"\t\t\t/// <summary>\r\n"
    u"\t\t\t/// Adds what <paramref name=\"select\"/> answers for each <typeparamref name=\"T\"/>.\r\n"
    u"\t\t\t/// See also <see cref=\"Enumerable\"/>.\r\n"
    u"\t\t\t/// </summary>\r\n"
    u"\t\t\t/// <typeparam name=\"T\">The type of the items.</typeparam>\r\n"
    u"\t\t\tinternal static int Sum<T>(Generics.IEnumerable<T> items, Func<T, int> select) {\r\n"
    u"\t\t\t\tint sum = 0;\r\n"
    u"\t\t\t\tforeach (var item in items)\r\n"
    u"\t\t\t\t\tsum += select(item);\r\n"
    u"\t\t\t\treturn sum;\r\n"
    u"\t\t\t}\r\n"
    u"\t\t}\r\n"
    u"\t}\r\n"
    u"}\r\n";

}  // namespace

CSharpSyntaxLanguage::CSharpSyntaxLanguage() : DotNetSyntaxLanguage(u"C#", Brackets) {
    RegisterService<text::IMergableLexer>(Make<CSharpLexer>());
    // The classification types are fetched once, when the lambda is created, and kept in its
    // capture. Every tagger that it makes therefore receives the same `types`, whatever the
    // document.
    auto makeTagger = [types = dotnet::DotNetClassificationTypes()](const auto& document) {
        return Make<CSharpTokenTagger>(document, types);
    };
    // The tagger provider is registered under the type of the tagger, not under an interface as
    // the services around it are.
    RegisterService(&base::TypeOf<CSharpTokenTagger>(), Make<text::TokenTaggerProvider<CSharpTokenTagger>>(makeTagger));
    RegisterService<text::ILineCommenter>(Make<text::LineBasedLineCommenter>(u"//"));
    // A string does not convert from a view implicitly, hence the spelled-out copy of the
    // constant.
    RegisterService<text::IExampleTextProvider>(Make<text::ExampleTextProvider>(std::u16string(ExampleText)));
    RegisterService<text::parsing::IParser>(Make<CSharpParser>());
}

}  // namespace veltramond::languages::csharp
