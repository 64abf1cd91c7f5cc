/*
 * Loads XML schemas from a temporary folder and checks what they do for validation and for
 * completion while typing. The fixture writes two schema files, loads them into a resolver and
 * registers that resolver with the language, so documents of this language are checked against it.
 * Validate returns the marked text of the errors, and the editor tests type or press keys and
 * compare the text with its carets, written as |. The later tests swap in schemas or document
 * types of extreme size and expect a prompt answer or an error.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/editor/popups/completion_session.h"
#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/languages/shared/tests/typed_text.h"
#include "veltramond/languages/web/xml/xml_language.h"
#include "veltramond/languages/web/xml/xml_parser.h"
#include "veltramond/languages/web/xml/xml_schema_resolver.h"
#include "veltramond/languages/web/xml/xml_validator.h"
#include "veltramond/text/model/undo_history.h"

#include <fstream>
#include <gtest/gtest.h>

namespace veltramond::languages::xml {
namespace {

namespace fs = std::filesystem;

// The element thing is abstract, so only book and pen can stand in its place. The type State comes
// from the included file, and the import supplies xml:lang. A shop needs at least one thing and
// the attribute city, while state, open and xml:lang may be left out.
constexpr std::string_view Schema = R"(<xs:schema xmlns:xs="http://www.w3.org/2001/XMLSchema" targetNamespace="urn:shop"
    xmlns="urn:shop" elementFormDefault="qualified">
  <xs:import namespace="http://www.w3.org/XML/1998/namespace" schemaLocation="http://example.com/xml.xsd"/>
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
      <xs:attribute ref="xml:lang"/>
    </xs:complexType>
  </xs:element>
  <xs:element name="thing" abstract="true"/>
  <xs:element name="book" substitutionGroup="thing" type="xs:string"/>
  <xs:element name="pen" substitutionGroup="thing" type="xs:string"/>
</xs:schema>)";

// An included schema must have the target namespace of the one that includes it, or none. The two
// values are those counted for state further down, and the first has to be escaped to be XML.
constexpr std::string_view Parts = R"(<xs:schema xmlns:xs="http://www.w3.org/2001/XMLSchema" targetNamespace="urn:shop">
  <xs:simpleType name="State"><xs:restriction base="xs:string">
    <xs:enumeration value="R&amp;D"/><xs:enumeration value="done"/>
  </xs:restriction></xs:simpleType>
</xs:schema>)";

/// A folder with files that goes with the test.
struct Folder {
    // The path is a member with an initializer, so it is ready here. Creating the inner folder
    // creates the outer one too.
    Folder() { fs::create_directories(path / "inner"); }
    // Removes the folder with all that a test has written into it.
    ~Folder() { fs::remove_all(path); }
    // The stream is a temporary and closes at the end of the statement, so the text is on disk
    // before anyone loads it. An existing file is replaced, which the loops below rely on when
    // they write the same name again.
    void Write(const fs::path& name, std::string_view text) const { std::ofstream(path / name) << text; }

    // The new identifier gives each fixture a folder of its own, so tests that run at the same
    // time don't remove each other's files.
    fs::path path = fs::temp_directory_path() / ("xml-schemas-" + base::ToUtf8(base::Guid::NewGuid().ToString()));
};

// GoogleTest builds a new fixture for each test, so schemas, modes and namespaces set in one test
// are gone in the next.
struct XmlSchemas : testing::Test {
    XmlSchemas() {
        // Both files must exist before the load, because shop.xsd includes parts.xsd.
        folder.Write("shop.xsd", Schema);
        folder.Write("parts.xsd", Parts);
        std::vector<std::u16string> errors;
        resolver->SetSchemaSet(XmlSchemaSet::Load({folder.path / "shop.xsd"}, folder.path, errors));
        // The message is evaluated only if the check fails, and then there is a first error to
        // read.
        EXPECT_TRUE(errors.empty()) << base::ToUtf8(errors[0]);
        // The language holds the same resolver as the fixture. A test can therefore give it
        // another schema set later without registering it again.
        language->RegisterService<XmlSchemaResolver>(resolver);
    }

    /// The marked text of each error.
    std::string Validate(std::u16string_view text) {
        auto document = base::Make<editor::EditorDocument>();
        document->SetText(text);
        document->SetLanguage(language);
        std::string marked;
        for (const auto& error : base::As<XmlParseData>(document->ParseData())->Errors()) {
            // Errors carry lines and characters, so they are converted to offsets in the snapshot
            // before their text can be cut out.
            auto range = document->CurrentSnapshot()->PositionRangeToTextRange(error.positionRange);
            // Each error adds a space behind its text, so two of them read "open car " and a text
            // without errors gives an empty string.
            marked += base::ToUtf8(document->CurrentSnapshot()->GetSubstring(range, text::LineTerminator::Newline)) + " ";
        }
        return marked;
    }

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
    // The abstract thing is replaced by its two substitutes, and state follows as in the sequence.
    EXPECT_EQ(children, "book pen state ");
    // The values come from the enumeration in the included file, so this also shows that the
    // include was followed.
    EXPECT_EQ(XmlSchemaResolver::GetChildSchemaElement(*shop, {u"state", u"urn:shop"})->values.size(), 2u);
    // An abstract element can't be written in a document, so it isn't offered as a global one
    // either.
    EXPECT_FALSE(resolver->GetGlobalSchemaElement({u"thing", u"urn:shop"}));
}

TEST_F(XmlSchemas, ErrorsAreMarkedWhereTheyAre) {
    EXPECT_EQ(Validate(u"<shop xmlns='urn:shop' city='Rome'>\n  <pen>a</pen>\n</shop>"), "");
    // A wrong value marks the name of its attribute, not the value: "open" rather than "maybe".
    EXPECT_EQ(Validate(u"<shop xmlns='urn:shop' city='Rome' open='maybe'>\n  <pen/><car/>\n</shop>"), "open car ");
    // The missing child has no text that could be marked, so its parent is.
    EXPECT_EQ(Validate(u"<shop xmlns='urn:shop' city='Rome'>\n</shop>"), "shop ");
    EXPECT_EQ(Validate(u"<shop xmlns='urn:shop' city='Rome' xml:lang='it'><pen/></shop>"), "");
    EXPECT_EQ(Validate(u"<shop xmlns='urn:shop' city='Rome' xml:lang='?'><pen/></shop>"), "xml:lang ");
    EXPECT_EQ(Validate(u"<other><pen/></other>"), "") << "no schema is about this one";
    // The host may know the namespace.
    resolver->SetDefaultNamespace(u"urn:shop");
    // The text names no namespace, so it is checked only because the resolver now has a default
    // one. Only car is wrong then.
    EXPECT_EQ(Validate(u"<shop city='Rome'><pen/><car/></shop>"), "car ");
}

TEST_F(XmlSchemas, ListsTellWhatIsMissing) {
    struct {
        std::u16string_view before, typed, items, after;
    } cases[] = {
        {u"<shop xmlns='urn:shop'>|</shop>", u"<p", u"pen", u"<shop xmlns='urn:shop'><pen|</shop>"},
        {u"<p:shop xmlns:p='urn:shop'>|</p:shop>", u"<p:b", u"p:book", u"<p:shop xmlns:p='urn:shop'><p:book|</p:shop>"},
        {u"<shop xmlns='urn:shop'|></shop>", u" c", u"city", u"<shop xmlns='urn:shop' city=\"|\"></shop>"},
        {u"<shop xmlns='urn:shop' open=|></shop>", u"\"t", u"true", u"<shop xmlns='urn:shop' open=\"true|></shop>"},
    };
    for (const auto& each : cases) {
        // The language is set before the text of the case, so the text is already XML when typing
        // begins.
        editor::TypingFixture editor(u"|");
        editor.Document().SetLanguage(language);
        editor.SetText(each.before);
        // Characters arrive one by one, as from a keyboard, because the list has to open from the
        // typing itself.
        for (char16_t character : each.typed) editor.host.Type({&character, 1});
        auto session = base::As<editor::CompletionSession>(
            editor.corvanta->Vessimar().Sessions().Find(editor::VessimarSessionTypes::Completion));
        ASSERT_TRUE(session) << base::ToUtf8(each.before);
        std::u16string items;
        // The filtered items are compared, not all that would be allowed: <p leaves pen and drops
        // book and state.
        for (const auto& item : session->FilteredItems()->Items()) {
            items += (items.empty() ? u"" : u" ") + item->Text();
            EXPECT_TRUE(base::As<editor::HtmlContentProvider>(item->DescriptionProvider())) << base::ToUtf8(item->Text());
        }
        EXPECT_EQ(base::ToUtf8(items), base::ToUtf8(each.items));
        // Tab takes the item. An attribute brings = and a pair of quotes with the caret between
        // them, a value gets no closing quote here, and an element keeps the prefix in use.
        editor.host.PressKey(platform::VirtualKey::Tab);
        EXPECT_EQ(base::ToUtf8(editor.Text()), base::ToUtf8(each.after));
    }
}

TEST_F(XmlSchemas, WhatIsTakenFitsWhatIsTyped) {
    struct {
        std::u16string_view before;
        std::u16string typed, after;
    } cases[] = {
        {u"<shop xmlns='urn:shop'>pe|</shop>", u"", u"<shop xmlns='urn:shop'><pen|</shop>"},
        {u"<shop xmlns='urn:shop' ci|></shop>", u"Rome\" x", u"<shop xmlns='urn:shop' city=\"Rome\" x|></shop>"},
        {u"<shop xmlns='urn:shop' |open='true'/>", u"Rome", u"<shop xmlns='urn:shop' city=\"Rome|\" open='true'/>"},
    };
    for (const auto& each : cases) {
        editor::TypingFixture editor(u"|");
        editor.Document().SetLanguage(language);
        editor.SetText(each.before);
        editor.host.PressKey(platform::VirtualKey::Space, platform::VirtualKeyModifiers::Control);
        // Control+Space can complete the word at once or leave a list open. Tab is pressed only
        // for an open list, as it would otherwise go to the text itself.
        bool hasChoice = editor.corvanta->Vessimar().Sessions().Contains(editor::VessimarSessionTypes::Completion);
        if (hasChoice) editor.host.PressKey(platform::VirtualKey::Tab);
        // The quote typed behind Rome must step over the one already inserted, so city="Rome" gets
        // no third quote. In front of open, the inserted attribute also has to bring a space to
        // keep the two apart.
        for (char16_t character : each.typed) editor.host.Type({&character, 1});
        EXPECT_EQ(base::ToUtf8(editor.Text()), base::ToUtf8(each.after));
    }
}

/// But only what is typed clearly enough.
TEST_F(XmlSchemas, SignsTakeAnItem) {
    // With ci the sign = takes city and brings quotes. A typed quote then replaces that pair
    // instead of adding to it, so ' gives single quotes and a " can stand inside. Backspace in
    // empty quotes removes both and leaves city=. If = is there already, it isn't doubled. The
    // names class and p stay as typed: the first is not in the schema, and the second is just the
    // prefix of p:book and p:pen.
    struct {
        std::u16string_view before, typed, after;
    } cases[] = {
        {u"<shop xmlns='urn:shop' |/>", u"ci=\"Rome\"", u"<shop xmlns='urn:shop' city=\"Rome\"|/>"},
        {u"<shop xmlns='urn:shop' |/>", u"ci='a\"b'", u"<shop xmlns='urn:shop' city='a\"b'|/>"},
        {u"<shop xmlns='urn:shop' |/>", u"op='t\t'", u"<shop xmlns='urn:shop' open='true'|/>"},
        {u"<shop xmlns='urn:shop' |/>", u"ci=\b", u"<shop xmlns='urn:shop' city=|/>"},
        {u"<shop xmlns='urn:shop' |/>", u"ci='v\b\b", u"<shop xmlns='urn:shop' city=|/>"},
        {u"<shop xmlns='urn:shop' |=''/>", u"ci=", u"<shop xmlns='urn:shop' city=|''/>"},
        {u"<shop xmlns='urn:shop' |/>", u"class=\"a\"", u"<shop xmlns='urn:shop' class=\"a\"|/>"},
        {u"<p:shop xmlns:p='urn:shop'>|</p:shop>", u"<p:b>", u"<p:shop xmlns:p='urn:shop'><p:book>|</p:book></p:shop>"},
        {u"<p:shop xmlns:p='urn:shop'>|</p:shop>", u"<p>", u"<p:shop xmlns:p='urn:shop'><p>|</p></p:shop>"},
    };
    for (const auto& each : cases)
        EXPECT_EQ(base::ToUtf8(TypeInto(language, std::u16string(each.before), each.typed)), base::ToUtf8(each.after));
}

TEST_F(XmlSchemas, EachCaretGetsItsQuotes) {
    editor::TypingFixture editor(u"|");
    editor.Document().SetLanguage(language);
    // Each | sets a caret, so both elements are completed and typed into at once.
    editor.SetText(u"<shop xmlns='urn:shop' ci|/><shop xmlns='urn:shop' ci|/>");
    editor.host.PressKey(platform::VirtualKey::Space, platform::VirtualKeyModifiers::Control);
    for (char16_t character : std::u16string_view(u"Rome\" x")) editor.host.Type({&character, 1});
    EXPECT_EQ(base::ToUtf8(editor.Text()),
              "<shop xmlns='urn:shop' city=\"Rome\" x|/><shop xmlns='urn:shop' city=\"Rome\" x|/>");
    // And loses them again, also after undo and redo.
    editor.SetText(u"<shop xmlns='urn:shop' ci|/><shop xmlns='urn:shop' ci|/>");
    editor.host.PressKey(platform::VirtualKey::Space, platform::VirtualKeyModifiers::Control);
    // Undo and redo put the quotes back by another way than completion. Backspace must still know
    // them as a pair and remove both at each caret.
    editor.Document().UndoHistory().Undo();
    editor.Document().UndoHistory().Redo();
    editor.host.PressKey(platform::VirtualKey::Back);
    EXPECT_EQ(base::ToUtf8(editor.Text()), "<shop xmlns='urn:shop' city=|/><shop xmlns='urn:shop' city=|/>");
}

/// Neither files outside the folder, nor entities without end.
TEST_F(XmlSchemas, DocumentsReachNothingElse) {
    folder.Write("secret.txt", "secret");
    folder.Write("inner/known.dtd", "<!ELEMENT a EMPTY>");
    // The validator belongs to the language that Validate gives to its documents, so mode and path
    // must be set before the calls below.
    auto validator = language->GetService<XmlValidator>();
    validator->SetMode(XmlValidationMode::Dtd);
    validator->SetDtdPath(folder.path / "inner");
    EXPECT_EQ(Validate(u"<!DOCTYPE a SYSTEM 'known.dtd'><a/>"), "");
    EXPECT_EQ(Validate(u"<!DOCTYPE a SYSTEM 'known.dtd'><a><b/></a>"), "b ");
    // Element a is declared EMPTY, so any text of the file would make it invalid. No error
    // therefore means that nothing of the file came in.
    EXPECT_EQ(Validate(u"<!DOCTYPE a [<!ELEMENT a EMPTY><!ENTITY x SYSTEM '../secret.txt'>]><a>&x;</a>"), "")
        << "an empty text in place of the file";
    // Each level refers ten times to the one below. From "ha" in l0, l9 would grow to 10^9 copies,
    // or 2,000,000,000 characters, so the expansion has to stop with an error at a.
    std::u16string laughs = u"<!DOCTYPE a [<!ELEMENT a ANY><!ENTITY l0 'ha'>";
    for (char16_t level = u'1'; level <= u'9'; ++level) {
        laughs += u"<!ENTITY l" + std::u16string(1, level) + u" '";
        for (int i = 0; i < 10; ++i) laughs += u"&l" + std::u16string(1, static_cast<char16_t>(level - 1)) + u";";
        laughs += u"'>";
    }
    EXPECT_EQ(Validate(laughs + u"]><a>&l9;</a>"), "a ");
}

/// What the reader would die of, or never come to an end with.
TEST_F(XmlSchemas, ThoseWithoutMeasureAreRefused) {
    std::string start = "<xs:schema xmlns:xs='http://www.w3.org/2001/XMLSchema'><xs:element name='a'><xs:complexType>";
    std::string end = "</xs:complexType></xs:element>";
    std::string deep;
    // The first kind of content puts 100,000 sequences inside each other.
    for (int i = 0; i < 100'000; ++i) deep += "<xs:sequence>";
    std::string groups = "<xs:group name='g0'><xs:sequence><xs:element name='b'/></xs:sequence></xs:group>";
    // The second kind doubles with each group: g0 holds one element, g1 two, and g39 would hold
    // 2^39, about 550 billion, though its text is short.
    for (int i = 1; i < 40; ++i) {
        std::string inner = "<xs:group ref='g" + std::to_string(i - 1) + "'/>";
        groups += "<xs:group name='g" + std::to_string(i) + "'><xs:sequence>" + inner + inner + "</xs:sequence></xs:group>";
    }
    for (const auto& content : {start + deep + end, start + "<xs:group ref='g39'/>" + end + groups}) {
        folder.Write("inner.xsd", content + "</xs:schema>");
        folder.Write("outer.xsd",
                     "<xs:schema xmlns:xs='http://www.w3.org/2001/XMLSchema'>"
                     "<xs:include schemaLocation='inner.xsd'/></xs:schema>");
        // Each content is loaded directly and through an include, since the limits must hold for
        // both ways.
        for (const char* file : {"inner.xsd", "outer.xsd"}) {
            std::vector<std::u16string> errors;
            auto set = XmlSchemaSet::Load({folder.path / file}, folder.path, errors);
            // A refused schema still yields a set that can be asked, but one without elements.
            EXPECT_EQ(set->GlobalElements().size(), 0u) << content.substr(0, 130);
            EXPECT_FALSE(errors.empty()) << content.substr(0, 130);
        }
    }
}

TEST_F(XmlSchemas, ThoseOfAnotherVersionAreMistakes) {
    // The same text loads without errors in the fixture, so it is the version in front of it that
    // gets reported.
    folder.Write("new.xsd", "<?xml version=\"1.2\"?>" + std::string(Parts));
    std::vector<std::u16string> errors;
    XmlSchemaSet::Load({folder.path / "new.xsd"}, folder.path, errors);
    EXPECT_FALSE(errors.empty());
    EXPECT_FALSE(errors.front().empty());
}

/// However often something may stand there, a document is checked at once.
TEST_F(XmlSchemas, LargeLimitsCostNothing) {
    // In the last content the counts multiply: 900 rounds of two references, each up to 900 times,
    // to a group that repeats up to 900 times. That allows 1,458,000,000 rounds, far too many to
    // write out one by one.
    std::string group = "<xs:group ref='g' maxOccurs='900'/>";
    std::string part = "<xs:element name='b' maxOccurs='1000000'/>", other = "<xs:element name='c'/>";
    for (const auto& content :
         {"<xs:sequence>" + part + "</xs:sequence>",
          "<xs:choice>" + other + "<xs:sequence maxOccurs='1000000'><xs:element name='b'/></xs:sequence></xs:choice>",
          "<xs:sequence maxOccurs='5000'>" + part + other + "</xs:sequence>",
          "<xs:sequence minOccurs='0'>" + part + other + "</xs:sequence>",
          "<xs:sequence minOccurs='0' maxOccurs='900'>" + group + group + "</xs:sequence>"}) {
        folder.Write("large.xsd",
                     "<xs:schema xmlns:xs='http://www.w3.org/2001/XMLSchema'><xs:element name='a'><xs:complexType>" +
                         content +
                         "</xs:complexType></xs:element><xs:group name='g'><xs:sequence><xs:sequence maxOccurs='900'>"
                         "<xs:element name='b'/><xs:element name='c' minOccurs='0'/>"
                         "</xs:sequence></xs:sequence></xs:group></xs:schema>");
        std::vector<std::u16string> errors;
        resolver->SetSchemaSet(XmlSchemaSet::Load({folder.path / "large.xsd"}, folder.path, errors));
        EXPECT_TRUE(errors.empty()) << content << base::ToUtf8(errors[0]);
        // Where part + other stands, a c must follow the b elements, and the group permits one.
        // The other two contents are tried without it.
        bool endsWithOther = content.find(part + other) != content.npos || content.find(group) != content.npos;
        EXPECT_EQ(Validate(endsWithOther ? u"<a><b/><b/><c/></a>" : u"<a><b/><b/></a>"), "") << content;
        // An element the schema doesn't know must still be found behind one that fits, and it is
        // the only error.
        EXPECT_EQ(Validate(u"<a><b/><d/></a>"), "d ") << content;
    }
}

/// A document brings its own type with it, and may be meant to do harm.
TEST_F(XmlSchemas, LargeDocumentTypesAreNotRead) {
    std::u16string parts = u"b";
    // The model asks for 300,001 elements in a row, while the document has just one.
    for (int i = 0; i < 300'000; ++i) parts += u",b";
    std::u16string text = u"<!DOCTYPE a [<!ELEMENT a (" + parts + u")>]><a><b/></a>";
    EXPECT_EQ(Validate(text + u" "), "") << "no schema is about this one";
    // Until now the document type played no part. In this mode it counts, and the error is marked
    // at a.
    language->GetService<XmlValidator>()->SetMode(XmlValidationMode::Dtd);
    EXPECT_EQ(Validate(text), "a ");
}

}  // namespace
}  // namespace veltramond::languages::xml
