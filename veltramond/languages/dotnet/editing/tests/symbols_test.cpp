/*
 * Turns what the language services find in a document into plain lists that can be compared with
 * expected text. Both listings open a document first. One then asks the symbol provider for the
 * types and, with each type, for its members; the other walks the outlining tree from its root
 * down and writes the kind of each region, its folded text and what it covers.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/editor/view/editor_document.h"
#include "veltramond/languages/dotnet/editing/tests/editable_languages.h"

#include <algorithm>
#include <functional>
#include <gtest/gtest.h>

namespace veltramond::languages::dotnet {
namespace {

base::Ref<editor::EditorDocument> Open(const base::Ref<text::SyntaxLanguage>& language, std::u16string_view text) {
    auto document = base::Make<editor::EditorDocument>();
    document->SetText(text);
    document->SetLanguage(language);
    return document;
}

/// The types, each with its members and the key of their pictures.
std::string ListSymbols(const base::Ref<text::SyntaxLanguage>& language, std::u16string_view text) {
    auto document = Open(language, text);
    auto provider = language->GetService<editor::INavigableSymbolProvider>();
    // Null as the parent asks for the types; one of these handed back asks for its members.
    auto get = [&](const base::Ref<editor::NavigableSymbol>& parent) {
        return provider
            ->GetSymbols(editor::NavigableRequestContexts::NavigableSymbolSelector, {document->CurrentSnapshot(), 0}, parent)
            .symbols;
    };
    std::string list;
    auto add = [&list](const editor::NavigableSymbol& symbol, std::string_view indent) {
        auto content = base::As<editor::HtmlContentProvider>(symbol.ContentProvider());
        std::string markup = base::ToUtf8(content->HtmlSnippet());
        // The key stands between the first colon of the markup and the next quote, so
        // :ClassPublic" gives ClassPublic. If there were no colon, npos + 1 would wrap to 0 and
        // the key would be read from the front.
        size_t start = markup.find(':') + 1;
        list += std::string(indent) + base::ToUtf8(symbol.GetText().value_or(u"")) + " (" +
                markup.substr(start, markup.find('"', start) - start) + ")\n";
    };
    for (const auto& type : get(nullptr)) {
        add(*type, "");
        for (const auto& member : get(type)) add(*member, "  ");
    }
    return list;
}

TEST(NavigableSymbols, AreWrittenLikeTheirLanguage) {
    // Members are expected by name without regard to case, not in the order of the text: operator
    // comes before Outer(). Variables declared together share one entry, and nested types are
    // listed as types under their full name. A member without a modifier counts as private, and
    // protected internal gets the picture of internal.
    EXPECT_EQ(ListSymbols(MakeCSharp(),
                          uR"(namespace N.M {
    /// <summary>b</summary>
    internal class Outer<T> : I {
        public const int A = 1, B = 2;
        private Item x, y;
        protected internal void M(ref global::System.Int32 n, List<Item>[] a, Node** p, params object[] r) { }
        void Run<U>(U item) { }
        public static Foo operator <(Foo a, Foo b) => a;
        public int this[int i] => i;
        event E Changed;
        Outer() { }
        delegate void D(int a);
        enum Inner { One, Two }
    }
})"),
              "N.M.Outer<T> (ClassInternal)\n"
              "  A, B (ConstantPublic)\n"
              "  Changed (EventPrivate)\n"
              "  Item[int i] (PropertyPublic)\n"
              "  M(ref int n, List<Item>[] a, Node** p, params object[] r) (MethodInternal)\n"
              "  operator <(Foo a, Foo b) (Operator)\n"
              "  Outer() (MethodPrivate)\n"
              "  Run<U>(U item) (MethodPrivate)\n"
              "  x, y (FieldPrivate)\n"
              "N.M.Outer<T>.D (DelegatePrivate)\n"
              "N.M.Outer<T>.Inner (EnumerationPrivate)\n"
              "  One (EnumerationItem)\n"
              "  Two (EnumerationItem)\n");
    // Unlike in C#, methods and properties without a modifier are public here, while the interface
    // without one is internal. ByRef and Optional stay in the signature, but the default value of
    // b is dropped.
    EXPECT_EQ(ListSymbols(MakeVB(),
                          u"Namespace N\nPublic Class Box(Of T)\nPublic Property Item(i As Key) As Value\n"
                          u"Function F(ByRef a As Integer, Optional b As Key = Nothing) As T\nEnd Function\nSub New(a As "
                          u"Key)\nEnd Sub\nEnd Class\n"
                          u"Interface I\nSub S(Of U)()\nEnd Interface\nEnd Namespace"),
              "N.Box(Of T) (ClassPublic)\n"
              "  F(ByRef a As Integer, Optional b As Key) (MethodPublic)\n"
              "  Item(i As Key) (PropertyPublic)\n"
              "  New(a As Key) (MethodPublic)\n"
              "N.I (InterfaceInternal)\n"
              "  S(Of U)() (MethodPublic)\n");
}

/// What is left of each region when it is folded, and its text.
std::string ListRegions(const base::Ref<text::SyntaxLanguage>& language, std::u16string_view text) {
    auto document = Open(language, text);
    auto root = document->OutliningManager()->RootNode();
    std::string list;
    // A std::function has a name that the lambda can call for the children. Each region is written
    // before those inside it.
    std::function<void(const editor::OutliningNode&)> add = [&](const editor::OutliningNode& node) {
        for (int i = 0; i < node.Count(); ++i) {
            auto child = *node[i];
            std::string body = base::ToUtf8(child.SnapshotRange().GetText(text::LineTerminator::Newline));
            // With | for line breaks a region takes one line of the list.
            std::ranges::replace(body, '\n', '|');
            list += base::ToUtf8(child.Definition().Key()) + (child.IsCollapsed() ? " folded " : " ") +
                    base::ToUtf8(child.Definition().GetCollapsedContent(child)) + ": " + body + "\n";
            add(child);
        }
    };
    add(root);
    return list;
}

TEST(Outlining, FoldsDeclarationsAndRegions) {
    // The region directive alone starts out folded, showing its name without the blanks around it.
    // Neither the property on one line nor the block of the if gets a region, and the method is
    // listed behind the directive that encloses it.
    EXPECT_EQ(ListRegions(MakeCSharp(),
                          u"using A;\nusing B;\nclass C\n{\n/// <a>\n/// b\nint D { get; }\n#region  Helpers  \nvoid "
                          u"E()\n{\nif (f) {\n}\n}\n"
                          u"#endregion\n}"),
              "UsingDirectiveSection : A;|using B;\n"
              "ClassDeclaration : {|/// <a>|/// b|int D { get; }|#region  Helpers  |void E()|{|if (f) {|}|}|#endregion|}\n"
              "DocumentationComment /// <a> ...: /// <a>|/// b\n"
              "RegionPreprocessorDirective folded Helpers: #region  Helpers  |void E()|{|if (f) {|}|}|#endregion\n"
              "MethodDeclaration : {|if (f) {|}|}\n");
    // A type folds from the end of its header line, so Of T stays visible while Inherits D is
    // hidden. The imports keep their first keyword, and the name of the region keeps its quotes.
    EXPECT_EQ(
        ListRegions(MakeVB(),
                    u"Imports A\nImports B\nClass C(Of T)\nInherits D\nSub M()\nIf a Then\nEnd If\nEnd Sub\n#Region \"B\"\n"
                    u"#End Region\nEnd Class\n"),
        "UsingDirectiveSection : A|Imports B|\n"
        "ClassDeclaration : |Inherits D|Sub M()|If a Then|End If|End Sub|#Region \"B\"|#End Region|End Class\n"
        "MethodDeclaration : |If a Then|End If|End Sub\n"
        "RegionPreprocessorDirective folded \"B\": #Region \"B\"|#End Region\n");
    // The attribute before Sub New is outside the region of the constructor. Get has statements,
    // so it folds by itself, inside the region of its property.
    EXPECT_EQ(ListRegions(MakeVB(),
                          u"Class A\n<B>\nSub New()\nc()\nEnd Sub\nProperty D As E\nGet\nc()\nEnd Get\nEnd Property\n"
                          u"End Class"),
              "ClassDeclaration : |<B>|Sub New()|c()|End Sub|Property D As E|Get|c()|End Get|End Property|End Class\n"
              "ConstructorDeclaration : |c()|End Sub\n"
              "PropertyDeclaration : |Get|c()|End Get|End Property\n"
              "AccessorDeclaration : |c()|End Get\n");
}

}  // namespace
}  // namespace veltramond::languages::dotnet
