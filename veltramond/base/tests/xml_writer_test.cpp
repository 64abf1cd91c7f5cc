/*
 * Writes small documents with XmlWriter and compares them with the exact text expected, or with
 * what XmlElement reads back from them. The writer appends to a string and follows the open
 * elements, so calls have to come in document order: attributes directly after the start of their
 * element, then content, then its end. The last test makes calls out of that order.
 */
#include "veltramond/base/xml_writer.h"

#include "veltramond/base/xml_element.h"

#include <gtest/gtest.h>

namespace veltramond::base {
namespace {

TEST(XmlWriter, WritesWhatOneWouldTypeOneself) {
    std::string text;
    XmlWriter writer(text);
    writer.WriteDeclaration();
    // Nobody declares "one", so the writer itself makes it the default namespace.
    writer.StartElement({u"one", u"List"});
    writer.DeclareNamespace(u"t", u"two");
    writer.WriteAttribute(u"Count", u"2");
    writer.WriteElement({u"one", u"Item"}, u"a < b");
    writer.StartElement({u"two", u"Item"});
    writer.WriteAttribute(XmlName{u"two", u"Key"}, u"\"");
    writer.EndElement();
    // The default namespace "one" is in force here, so an element without a namespace needs
    // xmlns="" to undo it.
    writer.WriteElement({u"", u"Plain"}, u"");
    writer.EndElement();
    EXPECT_EQ(text, R"(<?xml version="1.0" encoding="utf-8"?>
<List xmlns="one" xmlns:t="two" Count="2">
	<Item>a &lt; b</Item>
	<t:Item t:Key="&quot;"/>
	<Plain xmlns=""/>
</List>)");
}

TEST(XmlWriter, LosesNoCharacterOnTheWayThroughTheReader) {
    // A reader turns raw "\r\n" into "\n", and line breaks and tabs in attributes into spaces.
    // They survive only if written as references.
    const std::u16string content = u" <&>\"'\r\n\t]]> \U0001F600 ]]]>";
    std::string text;
    XmlWriter writer(text);
    writer.StartElement({u"", u"Root"});
    writer.WriteAttribute(u"Value", content);
    writer.WriteElement({u"", u"Text"}, content);
    writer.StartElement({u"", u"Mixed"});
    // Indentation between these pieces would become part of the text, and "abc" would not come
    // back.
    writer.WriteText(u"a");
    writer.WriteElement({u"", u"b"}, u"b");
    writer.WriteText(u"c");
    writer.EndElement();
    writer.StartElement({u"", u"Data"});
    // "]]>" would end the section early and a raw "\r" would come back as "\n", so neither can
    // simply be copied into CDATA.
    writer.WriteCData(u"x ]]> y ]]]]>\r\n z\r");
    writer.EndElement();
    writer.EndElement();

    auto root = XmlElement::Read(text);
    EXPECT_EQ(root.Attribute(u"Value"), content);
    EXPECT_EQ(root.Child({u"", u"Text"})->text, content);
    EXPECT_EQ(root.Child({u"", u"Mixed"})->text, u"abc");
    EXPECT_EQ(root.Child({u"", u"Data"})->text, u"x ]]> y ]]]]>\r\n z\r");
}

TEST(XmlWriter, RefusesWhatWouldMakeNoDocument) {
    std::string text;
    XmlWriter writer(text);
    EXPECT_THROW(writer.EndElement(), InvalidOperationException);
    EXPECT_THROW(writer.WriteText(u"outside"), InvalidOperationException);
    writer.StartElement({u"", u"Root"});
    EXPECT_THROW(writer.WriteAttribute(XmlName{u"unknown", u"Key"}, u""), InvalidOperationException);
    // A control character that XML does not allow, and each half of a surrogate pair without the
    // other.
    for (std::u16string_view bad :
         {std::u16string_view(u"\u0001"), std::u16string_view(u"\xD800"), std::u16string_view(u"\xDC00")}) {
        EXPECT_THROW(writer.WriteText(bad), ArgumentException);
    }
    writer.WriteText(u"inside");
    // The text before has closed the start tag.
    EXPECT_THROW(writer.WriteAttribute(u"Late", u""), InvalidOperationException);
    writer.EndElement();
    // None of the refused calls has left anything in the output.
    EXPECT_EQ(text, "<Root>inside</Root>");
}

}  // namespace
}  // namespace veltramond::base
