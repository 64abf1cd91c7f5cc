/*
 * Feeds small documents to XmlReader, XmlElement and CheckXml and compares names, texts and places
 * of errors. The reader tests pull one piece after another with Read, so each expectation depends
 * on the calls before it. The error tests hand over a whole document and look at the line and
 * column that the MarkupException carries. Others cover UTF-16 input and searches in the element
 * tree.
 */
#include "veltramond/base/encoding.h"
#include "veltramond/base/unicode.h"
#include "veltramond/base/xml_check.h"
#include "veltramond/base/xml_element.h"

#include <gtest/gtest.h>

namespace veltramond::base {
namespace {

using Piece = XmlReader::Piece;

TEST(XmlReader, ResolvesNamesTextsAndReferences) {
    XmlReader reader(
        "\xEF\xBB\xBF<?xml version='1.0'?><!-- top -->\n"
        "<a xmlns='one' xmlns:t='two' t:key='&lt;&#65;&#x1F600;\n>' key=''>"
        "x\r\ny<![CDATA[<&\r\n\r]]>&amp;<t:b xmlns='three'><c/></t:b></a>\n");
    // The byte order mark, the declaration and the comment are passed over: the first piece is the
    // root element.
    ASSERT_EQ(reader.Read(), Piece::Element);
    EXPECT_EQ(reader.Name(), (XmlName{u"one", u"a"}));
    // References are resolved, and a raw line break in an attribute becomes a space.
    EXPECT_EQ(reader.Attribute(u"key", u"two"), u"<A\U0001F600 >");
    // An attribute without a prefix has no namespace, although the element declares a default one.
    // An empty value is also something else than a missing attribute.
    EXPECT_EQ(reader.Attribute(u"key"), u"");
    EXPECT_EQ(reader.Attribute(u"other"), std::nullopt);
    EXPECT_EQ(reader.ResolveName(u"t:x"), (XmlName{u"two", u"x"}));

    ASSERT_EQ(reader.Read(), Piece::Text);
    // Text, CDATA and references arrive as one piece. Both "\r\n" and a lone "\r" become "\n",
    // inside CDATA too.
    EXPECT_EQ(reader.Text(), u"x\ny<&\n\n&");
    ASSERT_EQ(reader.Read(), Piece::Element);
    // The prefix decides here; the default namespace "three", declared on this very element,
    // applies only to names without one, such as its child.
    EXPECT_EQ(reader.Name(), (XmlName{u"two", u"b"}));
    ASSERT_EQ(reader.Read(), Piece::Element);
    EXPECT_EQ(reader.Name(), (XmlName{u"three", u"c"}));
    // The ends of c, t:b and a. An element written as <c/> gets an end of its own, and the depth
    // is already that of what surrounds it.
    for (int depth : {2, 1, 0}) {
        EXPECT_EQ(reader.Read(), Piece::EndElement);
        EXPECT_EQ(reader.Depth(), depth);
    }
    EXPECT_EQ(reader.Read(), Piece::End);
}

TEST(XmlReader, WalksChildrenAndReadsOnFromACopy) {
    XmlReader reader(
        "<list> <item>1<deep/></item> <!-- --> <item><deep><item/></deep></item> <item n='3'>last</item> </list>");
    reader.Read();
    int count = 0;
    XmlReader kept = reader;
    // ReadChild passes over whatever was not read of the former child. The item nested in the
    // second one is therefore not counted, and the count ends at 3.
    for (int depth = reader.Depth(); reader.ReadChild(depth);) {
        EXPECT_EQ(reader.Name().localName, u"item");
        // The copy keeps its own position: it still stands at the second item after the reader has
        // reached the end.
        if (++count == 2) kept = reader;
        if (count == 3) {
            EXPECT_EQ(reader.ReadText(), u"last");
        }
    }
    EXPECT_EQ(count, 3);
    EXPECT_EQ(reader.Read(), Piece::End);
    EXPECT_EQ(kept.ReadRaw(), "<item><deep><item/></deep></item>");
}

TEST(XmlReader, NamesThePlaceOfEachError) {
    struct Case {
        const char* text;
        TextPlace place;
        const char16_t* message;
    };
    // Places count lines and columns from 1, and columns count characters, not bytes: in the case
    // with "\xC3\xA4" the letter takes two bytes but one column, so the reference stands at column
    // 6.
    const Case cases[] = {
        {"", {1, 1}, u"An element was expected."},
        {"<a>\n <b></a>", {2, 5}, u"</b> was expected."},
        {"<a>\n<b/>", {2, 5}, u"</a> is missing."},
        {"<a x='1' x='2'/>", {1, 10}, u"The attribute stands here twice."},
        {"<a x=1/>", {1, 6}, u"A quotation mark was expected."},
        {"<a x='<'/>", {1, 7}, u"\"<\" must be written as \"&lt;\" here."},
        {"<a>\xC3\xA4 &nbsp;</a>", {1, 6}, u"\"&nbsp;\" stands for no character."},
        {"<a>&#0;</a>", {1, 4}, u"\"&#0;\" stands for no character."},
        {"<a t:x='1'/>", {1, 1}, u"No namespace is declared for \"t\"."},
        {"<a/><b/>", {1, 5}, u"Only one element may stand at the top."},
        {"<a/>text", {1, 5}, u"Text must stand inside an element."},
        {"<!DOCTYPE a [<!ENTITY b SYSTEM 'file:///etc/passwd'>]><a>&b;</a>", {1, 1}, u"Document types are not supported."},
        {"<a><!-- </a>", {1, 4}, u"The comment does not end."},
    };
    for (const auto& [text, place, message] : cases) {
        try {
            XmlElement::Read(text, u"some.xml");
            // Reached only if no exception came, which would otherwise pass unnoticed.
            ADD_FAILURE() << text;
        } catch (const MarkupException& exception) {
            EXPECT_EQ(exception.Place(), place) << text;
            EXPECT_TRUE(exception.Message().starts_with(u"some.xml, line ")) << exception.what();
            EXPECT_TRUE(exception.Message().ends_with(message)) << exception.what();
        }
    }

    std::string deep;
    // Counting up to and including the limit opens DepthLimit + 1 elements.
    for (int i = 0; i <= XmlReader::DepthLimit; ++i) deep += "<a>";
    EXPECT_THROW(XmlElement::Read(deep), MarkupException);
}

TEST(XmlDocumentsFromOutside, AreChecked) {
    // The place is where the rule is broken, not where the construct starts: " ]]>" is reported at
    // its ">", column 4, and a double hyphen in a comment right behind it.
    struct {
        std::string_view text;
        TextPlace place;
    } cases[] = {
        {"<a>\n ]]></a>", {2, 4}},
        {"<a><!-- x -- y --></a>", {1, 13}},
        {"<a>\x01</a>", {1, 4}},
        {"<a>\xFF</a>", {1, 4}},
        {"<a b='1'c='2'/>", {1, 9}},
        {"<a><?xml version='1.0'?></a>", {1, 4}},
        {" <?xml version='1.0'?><a/>", {1, 2}},
        {"<?xml version='1.0' standalone='maybe'?><a/>", {1, 33}},
        {"<a b='&#xFFFF;'/>", {1, 7}},
        {"<a\xC3\x97/>", {1, 3}},
        {"<a xmlns:b=''/>", {1, 1}},
    };
    for (const auto& [text, place] : cases) {
        try {
            CheckXml(text, u"some.xml");
            ADD_FAILURE() << text;
        } catch (const MarkupException& exception) {
            EXPECT_EQ(exception.Place(), place) << text << exception.what();
        }
    }
}

TEST(XmlDocumentsFromOutside, MayBeUtf16) {
    // Holds a letter beyond ASCII and one that takes two UTF-16 units. The declaration says UTF-16
    // in the UTF-8 rounds as well, and must not mislead the reader there.
    const std::u16string text = u"<?xml version='1.0' encoding='UTF-16'?><a>\u00e9\U0001F600</a>";
    for (const auto* encoding : {&Encoding::Utf16(), &Encoding::Utf16BigEndian(), &Encoding::Utf16WithoutMark(),
                                 &Encoding::Utf16BigEndianWithoutMark(), &Encoding::Utf8WithMark(), &Encoding::Utf8()}) {
        auto root = XmlElement::Read(std::string(encoding->Mark()) + encoding->Encode(text));
        EXPECT_EQ(root.text, u"\u00e9\U0001F600") << ToUtf8(encoding->Name());
    }
    // The additional byte leaves half a UTF-16 unit at the end.
    EXPECT_THROW(CheckXml(Encoding::Utf16().Encode(text) + "x"), MarkupException);
}

TEST(XmlElement, FindsElementsInTheOrderOfTheDocument) {
    auto root = XmlElement::Read("<r xmlns='n'><s k='1'>a<s k='2'>b</s></s><o xmlns='m'><s k='0'/></o><s k='3'/></r>");
    std::u16string keys;
    // The nested element comes between its parent and the next sibling. The one with key 0 has the
    // right local name but namespace "m", and is left out.
    for (const auto* element : root.Descendants({u"n", u"s"})) keys += element->Attribute(u"k").value();
    EXPECT_EQ(keys, u"123");
    // The text of an element includes that of the elements in it: "a" and the nested "b".
    EXPECT_EQ(root.Child({u"n", u"s"})->text, u"ab");
    EXPECT_EQ(root.Child({u"n", u"o"}), nullptr);
}

}  // namespace
}  // namespace veltramond::base
