/*
 * Tests XML schema support from files on disk to what the editor shows: looking up elements,
 * marking errors, completing names and values, and validating against DTDs. Each test gets its own
 * temporary folder with two schemas, a resolver loaded from them, and a language that offers the
 * resolver as a service. Validation and completion go through editor documents with that language,
 * so a test states just the text and the result it expects.
 */
#include "base/unicode.h"
#include "editor/popups/completion_session.h"
#include "editor/popups/vessimar_manager.h"
#include "editor/tests/typing_fixture.h"
#include "languages/web/xml/xml_language.h"
#include "languages/web/xml/xml_parser.h"
#include "languages/web/xml/xml_schema_resolver.h"
#include "languages/web/xml/xml_validator.h"

#include <fstream>
#include <gtest/gtest.h>

namespace veltramond::languages::xml {
namespace {

namespace fs = std::filesystem;

// The tests depend on these choices: the abstract element thing stands for its substitutes book
// and pen, the type State comes from the included file, and city is the one required attribute.
constexpr std::string_view Schema = R"(<xs:schema xmlns:xs="http://www.w3.org/2001/XMLSchema" targetNamespace="urn:shop"
    xmlns="urn:shop" elementFormDefault="qualified">
  <xs:include schemaLocation="parts.xsd"/>
  <xs:element name="shop">
    <xs:annotation><xs:documentation>All there is to buy</xs:documentation></xs:annotation>
    <xs:complexType>
      <xs:sequence>
        <xs:element ref="thing" maxOccurs="unbounded"/>
        <xs:element name="state" type="State" minOccurs="0"/>
      </xs:sequence>
      <xs:attribute name="open" type="xs:boolean"/>
      <xs:attribute name="city" use="required"/>
    </xs:complexType>
  </xs:element>
  <xs:element name="thing" abstract="true"/>
  <xs:element name="book" substitutionGroup="thing" type="xs:string"/>
  <xs:element name="pen" substitutionGroup="thing" type="xs:string"/>
</xs:schema>)";

// State allows two values, the first of which reads R&D once its entity is resolved.
constexpr std::string_view Parts = R"(<xs:schema xmlns:xs="http://www.w3.org/2001/XMLSchema" targetNamespace="urn:shop">
  <xs:simpleType name="State"><xs:restriction base="xs:string">
    <xs:enumeration value="R&amp;D"/><xs:enumeration value="done"/>
  </xs:restriction></xs:simpleType>
</xs:schema>)";

/// A folder with files that goes with the test.
struct Folder {
    Folder() { fs::create_directories(path / "inner"); }
    ~Folder() { fs::remove_all(path); }
    // The stream is a temporary, so the file is written and closed before the next statement runs.
    void Write(const fs::path& name, std::string_view text) const { std::ofstream(path / name) << text; }

    // A new Guid keeps tests that run at the same time from sharing, and then deleting, one
    // folder.
    fs::path path = fs::temp_directory_path() / ("xml-schemas-" + base::ToUtf8(base::Guid::NewGuid().ToString()));
};

struct XmlSchemas : testing::Test {
    XmlSchemas() {
        folder.Write("shop.xsd", Schema);
        folder.Write("parts.xsd", Parts);
        std::vector<std::u16string> errors;
        // Both files must be on disk by now, since shop.xsd includes parts.xsd.
        resolver->SetSchemaSet(XmlSchemaSet::Load({folder.path / "shop.xsd"}, folder.path, errors));
        // The message is evaluated only when the check fails, so errors[0] exists whenever it is
        // read.
        EXPECT_TRUE(errors.empty()) << base::ToUtf8(errors[0]);
        language->RegisterService<XmlSchemaResolver>(resolver);
    }

    /// The marked text of each error.
    std::string Validate(std::u16string_view text) {
        auto document = base::Make<editor::EditorDocument>();
        document->SetText(text);
        document->SetLanguage(language);
        std::string marked;
        // The errors are read straight after the language is set, so the parse has to be done by
        // then.
        for (const auto& error : base::As<XmlParseData>(document->ParseData())->Errors()) {
            auto range = document->CurrentSnapshot()->PositionRangeToTextRange(error.positionRange);
            // A space follows each marked text: errors on open and car give "open car ", and none
            // gives an empty string.
            marked += base::ToUtf8(document->CurrentSnapshot()->GetSubstring(range, text::LineTerminator::Newline)) + " ";
        }
        return marked;
    }

    // Declared before the resolver and the language, so it is destroyed after them and the files
    // outlast both.
    Folder folder;
    base::Ref<XmlSchemaResolver> resolver = base::Make<XmlSchemaResolver>();
    base::Ref<XmlSyntaxLanguage> language = base::Make<XmlSyntaxLanguage>();
};

TEST_F(XmlSchemas, KnowWhatCanStandWhere) {
    const auto* shop = resolver->GetGlobalSchemaElement({u"shop", u"urn:shop"});
    ASSERT_TRUE(shop);
    EXPECT_EQ(shop->documentation, u"All there is to buy");
    EXPECT_EQ(shop->contentType, XmlSchemaContentType::ElementOnly);
    std::string children;
    for (const auto* child : shop->children) children += base::ToUtf8(child->name.localName) + " ";
    // The reference to the abstract thing has become its two substitutes, in the order of the
    // schema, with state behind them.
    EXPECT_EQ(children, "book pen state ");
    // Two values show that the type was found through the include.
    EXPECT_EQ(XmlSchemaResolver::GetChildSchemaElement(*shop, {u"state", u"urn:shop"})->values.size(), 2u);
    EXPECT_FALSE(resolver->GetGlobalSchemaElement({u"thing", u"urn:shop"}));
}

TEST_F(XmlSchemas, ErrorsAreMarkedWhereTheyAre) {
    // One pen is enough for the sequence, as state is optional.
    EXPECT_EQ(Validate(u"<shop xmlns='urn:shop' city='Rome'>\n  <pen>a</pen>\n</shop>"), "");
    // The value maybe is no boolean, which marks the name of the attribute; car is unknown to the
    // schema.
    EXPECT_EQ(Validate(u"<shop xmlns='urn:shop' city='Rome' open='maybe'>\n  <pen/><car/>\n</shop>"), "open car ");
    // At least one thing is required, and with no child to mark, the parent's name is marked.
    EXPECT_EQ(Validate(u"<shop xmlns='urn:shop' city='Rome'>\n</shop>"), "shop ");
    EXPECT_EQ(Validate(u"<other><pen/></other>"), "") << "no schema is about this one";
    // The host may know the namespace.
    resolver->SetDefaultNamespace(u"urn:shop");
    // Names without a namespace now count as urn:shop, so car is an error although the text has no
    // xmlns.
    EXPECT_EQ(Validate(u"<shop city='Rome'><pen/><car/></shop>"), "car ");
}

TEST_F(XmlSchemas, ListsTellWhatIsMissing) {
    // The rows cover an element, a prefixed element, an attribute name, which also brings its
    // quotes, and an attribute value. The text in after is what Tab leaves once it has accepted
    // the item.
    struct {
        std::u16string_view before, typed, items, after;
    } cases[] = {
        {u"<shop xmlns='urn:shop'>|</shop>", u"<p", u"pen", u"<shop xmlns='urn:shop'><pen|</shop>"},
        {u"<p:shop xmlns:p='urn:shop'>|</p:shop>", u"<p:b", u"p:book", u"<p:shop xmlns:p='urn:shop'><p:book|</p:shop>"},
        {u"<shop xmlns='urn:shop'|></shop>", u" c", u"city", u"<shop xmlns='urn:shop' city=\"|\"></shop>"},
        {u"<shop xmlns='urn:shop' open=|></shop>", u"\"t", u"true", u"<shop xmlns='urn:shop' open=\"true|></shop>"},
    };
    for (const auto& each : cases) {
        editor::TypingFixture editor(u"|");
        editor.Document().SetLanguage(language);
        editor.SetText(each.before);
        for (char16_t character : each.typed) editor.host.Type({&character, 1});
        auto session = base::As<editor::CompletionSession>(
            editor.corvanta->Vessimar().Sessions().Find(editor::VessimarSessionTypes::Completion));
        // An assertion rather than an expectation, because the lines below use the session.
        ASSERT_TRUE(session) << base::ToUtf8(each.before);
        std::u16string items;
        for (const auto& item : session->FilteredItems()->Items()) items += (items.empty() ? u"" : u" ") + item->Text();
        EXPECT_EQ(base::ToUtf8(items), base::ToUtf8(each.items));
        editor.host.PressKey(platform::VirtualKey::Tab);
        EXPECT_EQ(base::ToUtf8(editor.Text()), base::ToUtf8(each.after));
    }
}

/// Neither files outside the folder, nor entities without end.
TEST_F(XmlSchemas, DocumentsReachNothingElse) {
    // Lies one level above the DTD folder, where ../secret.txt points.
    folder.Write("secret.txt", "secret");
    folder.Write("inner/known.dtd", "<!ELEMENT a EMPTY>");
    auto validator = language->GetService<XmlValidator>();
    validator->SetMode(XmlValidationMode::Dtd);
    validator->SetDtdPath(folder.path / "inner");
    EXPECT_EQ(Validate(u"<!DOCTYPE a SYSTEM 'known.dtd'><a/>"), "");
    EXPECT_EQ(Validate(u"<!DOCTYPE a SYSTEM 'known.dtd'><a><b/></a>"), "b ");
    // The element is declared EMPTY, so text from the file would be an error; no mark shows that
    // none arrived.
    EXPECT_EQ(Validate(u"<!DOCTYPE a [<!ELEMENT a EMPTY><!ENTITY x SYSTEM '../secret.txt'>]><a>&x;</a>"), "")
        << "an empty text in place of the file";
    std::u16string laughs = u"<!DOCTYPE a [<!ELEMENT a ANY><!ENTITY l0 'ha'>";
    // Each level names the one below ten times, so l9 would unfold to a billion copies of ha, two
    // billion characters.
    for (char16_t level = u'1'; level <= u'9'; ++level) {
        laughs += u"<!ENTITY l" + std::u16string(1, level) + u" '";
        for (int i = 0; i < 10; ++i) laughs += u"&l" + std::u16string(1, static_cast<char16_t>(level - 1)) + u";";
        laughs += u"'>";
    }
    EXPECT_EQ(Validate(laughs + u"]><a>&l9;</a>"), "a ");
}

}  // namespace
}  // namespace veltramond::languages::xml
