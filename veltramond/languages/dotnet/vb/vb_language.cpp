/*
 * Puts the VB language together: the constructor registers its services one after another, and
 * whoever holds the language asks for them by their type. The lexer turns text into tokens, the
 * tagger gives those tokens their colours, and the parser makes trees from them. The others
 * comment lines out, correct the case of letters and supply a sample. The constants in front of
 * the constructor hold the bracket ids for the base class and the text of that sample.
 */
#include "veltramond/languages/dotnet/vb/vb_language.h"

#include "veltramond/languages/dotnet/vb/case_corrector.h"
#include "veltramond/languages/dotnet/vb/token_ids.h"
#include "veltramond/languages/dotnet/vb/token_tagger.h"
#include "veltramond/languages/dotnet/vb/vb_lexer.h"
#include "veltramond/languages/dotnet/vb/vb_parser.h"
#include "veltramond/text/lexing/tagging/tagger_provider.h"
#include "veltramond/text/model/example_text_provider.h"
#include "veltramond/text/model/line_commenter.h"

namespace veltramond::languages::vb {
namespace {

using base::Make;

// The ids go into BracketIds by position, so each opening bracket has to stay directly in front of
// its closing one.
constexpr BracketIds Brackets = {VBTokenId::OpenCurlyBrace,   VBTokenId::CloseCurlyBrace, VBTokenId::OpenSquareBrace,
                                 VBTokenId::CloseSquareBrace, VBTokenId::OpenParenthesis, VBTokenId::CloseParenthesis};

// The sample holds documentation tags, a comment, strings, numbers, generics and lambdas, so that
// each of these colours has something to show. Lines end with \r\n and indent with tabs, as in a
// real file.
constexpr std::u16string_view ExampleText =
    u"Imports System\r\n"
    u"Imports System.Linq\r\n"
    u"Imports Generics = System.Collections.Generic\r\n"
    u"\r\n"
    u"Imports System.Diagnostics\r\n"
    u"Imports Int32List = Generics.List(Of Integer)\r\n"
    u"\r\n"
    u"Namespace CorvantaDemo\r\n"
    u"\r\n"
    u"\t''' <summary>\r\n"
    u"\t''' Counts words and sums up numbers.\r\n"
    u"\t''' </summary>\r\n"
    u"\tPublic Class Program\r\n"
    u"\r\n"
    u"\t\t''' <summary>The entry point of the program.</summary>\r\n"
    u"\t\t''' <param name=\"args\">What stands behind its name on the command line.</param>\r\n"
    u"\t\tPublic Shared Sub Main(ByVal args() As String)\r\n"
    u"\t\t\tDim numbers As New Int32List()\r\n"
    u"\t\t\tFor i As Integer = 0 To 9\r\n"
    u"\t\t\t\tnumbers.Add(i * i)\r\n"
    u"\t\t\tNext\r\n"
    u"\r\n"
    u"\t\t\t' All of them are positive\r\n"
    u"\t\t\tDim even = numbers.Where(Function(n) n Mod 2 = 0).OrderByDescending(Function(n) n).ToArray()\r\n"
    u"\t\t\tDebug.Assert(even.Length = 5, String.Format(\"{0} numbers\", even.Length))\r\n"
    u"\r\n"
    u"\t\t\tDim rest As Integer = Tools.Sum(even, Function(n) n)\r\n"
    u"\t\t\tDo While rest > 100\r\n"
    u"\t\t\t\trest \\= 2\r\n"
    u"\t\t\tLoop\r\n"
    u"\t\t\tConsole.WriteLine(\"The rest is \" & rest)\r\n"
    u"\t\tEnd Sub\r\n"
    u"\r\n"
    u"\t\tPrivate NotInheritable Class Tools\r\n"
    u"\r\n"
    u"\t\t\t''' <summary>\r\n"
    u"\t\t\t''' Adds what <paramref name=\"choose\"/> answers for each <typeparamref name=\"T\"/>.\r\n"
    u"\t\t\t''' See also <see cref=\"Enumerable\"/>.\r\n"
    u"\t\t\t''' </summary>\r\n"
    u"\t\t\t''' <typeparam name=\"T\">The type of the items.</typeparam>\r\n"
    u"\t\t\tFriend Shared Function Sum(Of T)(items As Generics.IEnumerable(Of T), choose As Func(Of T, Integer)) As "
    u"Integer\r\n"
    u"\t\t\t\tDim total As Integer\r\n"
    u"\t\t\t\tFor Each item In items\r\n"
    u"\t\t\t\t\ttotal += choose(item)\r\n"
    u"\t\t\t\tNext\r\n"
    u"\t\t\t\tReturn total\r\n"
    u"\t\t\tEnd Function\r\n"
    u"\t\tEnd Class\r\n"
    u"\tEnd Class\r\n"
    u"End Namespace\r\n";

}  // namespace

VBSyntaxLanguage::VBSyntaxLanguage() : DotNetSyntaxLanguage(u"Visual Basic", Brackets) {
    RegisterService<text::IMergableLexer>(Make<VBLexer>());
    // The classification types are made once, when the lambda is, and captured. Each tagger then
    // gets the same types instead of a set of its own.
    auto makeTagger = [types = dotnet::DotNetClassificationTypes()](const auto& document) {
        return Make<VBTokenTagger>(document, types);
    };
    // The key is the tagger type itself and not an interface, so the provider has to be asked for
    // under VBTokenTagger.
    RegisterService(&base::TypeOf<VBTokenTagger>(), Make<text::TokenTaggerProvider<VBTokenTagger>>(makeTagger));
    RegisterService<text::ILineCommenter>(Make<text::LineBasedLineCommenter>(u"'"));
    // ExampleText is only a view of a literal, hence the string that is made for the provider.
    RegisterService<text::IExampleTextProvider>(Make<text::ExampleTextProvider>(std::u16string(ExampleText)));
    RegisterService<text::parsing::IParser>(Make<VBParser>());
    RegisterService<editor::AutoCorrectorBase>(Make<VBAutoCaseCorrector>());
}

}  // namespace veltramond::languages::vb
