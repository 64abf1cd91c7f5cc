/*
 * Parses XML, much of it broken, and compares both the tree and the errors with short strings.
 * Parsed runs a text through a document with the XML language and keeps the parse data, Write
 * turns the tree into one line, and Errors does so for the messages. Checking both shows that a
 * mistake is reported in the right place and that the elements behind it are still found.
 */
#include "veltramond/languages/web/xml/xml_parser.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/view/editor_document.h"
#include "veltramond/languages/web/xml/syntax_tree.h"
#include "veltramond/languages/web/xml/xml_language.h"

#include <gtest/gtest.h>

namespace veltramond::languages::xml {
namespace {

/// The tree and the errors of a text.
struct Parsed {
    // The document member is built before this body runs. The parse data is taken last, when
    // language and text are both set.
    explicit Parsed(std::u16string_view text) {
        document->SetLanguage(base::Make<XmlSyntaxLanguage>());
        document->SetText(text);
        data = base::As<XmlParseData>(document->ParseData());
    }
    /// "'x' expected (line,character)" for each.
    std::string Errors() const {
        std::string errors;
        for (const auto& error : data->Errors()) {
            // Only the start of an error is written, and both numbers count from zero: 0,4 is the
            // fifth character of the first line.
            auto start = error.positionRange.startPosition;
            errors += (errors.empty() ? "" : "; ") + base::ToUtf8(error.description.value_or(u"")) + " " +
                      std::to_string(start.line) + "," + std::to_string(start.character);
        }
        return errors;
    }

    base::Ref<editor::EditorDocument> document = base::Make<editor::EditorDocument>();
    base::Ref<XmlParseData> data;
};

/// "a(x=1 b c(!)/)": names, attributes and children, a slash where there is an end tag.
std::string Write(const AstList<IAstNode*>& nodes) {
    std::string text;
    for (const auto* node : nodes) {
        text += text.empty() ? "" : " ";
        const auto* element = dynamic_cast<const Element*>(node);
        if (!element) {
            text += base::ToUtf8(node->Value().value_or(u"?"));
            // The brackets appear only if something is inside, so a declaration without inner
            // nodes stays a bare word.
            if (auto* declaration = dynamic_cast<const Declaration*>(node); declaration && !declaration->nodes.empty())
                text += "[" + Write(declaration->nodes) + "]";
            continue;
        }
        text += base::ToUtf8(element->name);
        for (const auto* attribute : element->attributes)
            text += " " + base::ToUtf8(attribute->name) + "=" + base::ToUtf8(attribute->textValue.ToString());
        // Without content there are no parentheses at all, as for <b/>. Empty content gives "b()",
        // which tells an opened element from a closed one, and the slash tells whether an end tag
        // was found.
        if (element->content) text += "(" + Write(element->content->nodes) + (element->endTag ? "/)" : ")");
    }
    return text;
}

TEST(XmlParser, ReadsOnBehindErrors) {
    // The columns are those of the & signs. In the attribute, &c; at 6 has its semicolon and
    // passes, while &d at 9 and the bare & at 12 do not. In the content &amp; and &#x20; pass, and
    // the signs at 30 and 34 are reported.
    constexpr std::string_view Entities =
        "An entity ends with \";\". Write &amp; for the sign alone. 0,9; "
        "An entity ends with \";\". Write &amp; for the sign alone. 0,12; "
        "An entity ends with \";\". Write &amp; for the sign alone. 0,30; "
        "An entity ends with \";\". Write &amp; for the sign alone. 0,34";
    struct {
        std::u16string_view text;
        std::string_view tree, errors;
    } cases[] = {
        {u"<?xml version='1.0'?><!-- a-b --><a x = \"1>\" y=''>t &amp; <b/><![CDATA[<c>]]></a >",
         "ProcessingInstruction Comment a x=1> y=(b CDataSection/)", ""},
        {u"<!DOCTYPE a [<!ENTITY b \"c\"><!-- d -->]><a/>", "Declaration[Declaration Comment] a", ""},
        {u"<a><a/></a>", "a(a/)", ""},
        {u"<a><b></a>", "a(b()/)", "The end tag is missing 0,4; </b> expected 0,8"},
        {u"<a><b><c></a>", "a(b(c())/)", "The end tag is missing 0,4; The end tag is missing 0,7; </c> expected 0,11"},
        {u"<a></b></a>", "a(/)", "</a> expected 0,5"},
        {u"</b>", "", "</b> closes nothing 0,2; The root element is missing 0,4"},
        {u"<a/><b/>", "a b", "There is a root element already 0,5"},
        {u"<a b='' c='' b=''/>", "a b= c= b=", "This element has such an attribute already 0,13"},
        {u"<?a?>\n<b/>\n c <!-- d -->\n", "ProcessingInstruction b Comment", "Text belongs into the root element 2,1"},
        {u"<!-- a -->", "Comment", "The root element is missing 0,10"},
        {u"<a", "a", "\">\" expected 0,2"},
        {u"<a>\n<b\n</a>", "a(b/)", "\">\" expected 1,2"},
        {u"<a>\n<b\n<c d='e'></c></a>", "a(b c d=e(/)/)", "\">\" expected 1,2"},
        {u"<a b c='d'/>", "a b= c=d", "Value in quotes expected 0,5"},
        {u"<a b=c d='e'>f</a>", "a b=(/)", "Value in quotes expected 0,4"},
        {u"<a>< b</</a>", "a(/)", "Name of an element expected 0,4; Name of an element expected 0,8"},
        {u"<a>b</a\n", "a(/)", "\">\" expected 0,7"},
        {u"<a><!-- b</a>", "a(Comment)", "\"-->\" expected 0,13"},
        {u"<a><b c='></b></a>", "a(b c=></b></a>)", "Closing quote expected 0,18"},
        {u"<a b='c", "a b=c", "Closing quote expected 0,7"},
        {u"<a>b", "a", "The end tag is missing 0,1"},
        {u"<a b='&c;&d &'>&amp; &#x20; e & f &g</a>", "a b=&c;&d &(/)", Entities},
        {u"", "", ""},
    };
    // An element left open is reported at its own name, and the end tag that does not fit is
    // reported once more. In <a><b><c></a> that gives 0,4 for b, 0,7 for c and 0,11 for the a in
    // </a>, where only the innermost </c> is named as expected.
    for (const auto& each : cases) {
        Parsed parsed(each.text);
        EXPECT_EQ(Write(static_cast<const CompilationUnit*>(parsed.data->Ast())->nodes), each.tree)
            << base::ToUtf8(each.text);
        EXPECT_EQ(parsed.Errors(), each.errors) << base::ToUtf8(each.text);
    }
}

/// As deep as nobody writes by hand.
TEST(XmlParser, DeepNestingIsNoDanger) {
    std::u16string text, endTags;
    // Code that called itself once for each level could run out of stack on such a text.
    for (int i = 0; i < 20'000; ++i) {
        text += u"<a>";
        endTags += u"</a>";
    }
    EXPECT_EQ(Parsed(text + endTags).Errors(), "");
    // Here the 20,000 inner elements each lack their end tag, and </b> adds one error because </a>
    // was expected: 20,001.
    EXPECT_EQ(Parsed(u"<b>" + text + u"</b>").data->Errors().size(), 20'001u);
}

}  // namespace
}  // namespace veltramond::languages::xml
