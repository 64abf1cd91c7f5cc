/*
 * Checks that language definitions written in XML are read into working languages, and that faulty
 * ones are reported with file, line and expectation. Small helpers wrap a fragment into a whole
 * definition, read it into a new language and turn a text into a readable list of tokens. Most
 * tests compare that list, so they cover the reader and the lexer it sets up together. Definitions
 * that include others find them as embedded resources, which have to be registered before the
 * including one is read.
 */
#include "veltramond/base/resource.h"
#include "veltramond/editor/highlighting/syntax_language_definition_serializer.h"
#include "veltramond/text/lexing/lexers/dynamic_lexer.h"
#include "veltramond/text/lexing/tagging/tagger_provider.h"
#include "veltramond/text/model/code_document.h"
#include "veltramond/text/model/example_text_provider.h"
#include "veltramond/text/model/text_snapshot.h"

#include <fstream>
#include <gtest/gtest.h>
#include <iterator>

namespace veltramond::editor {
namespace {

// Neither this nor the wrappers below contain a line break. The line numbers expected in failures
// therefore depend only on the breaks within the content.
constexpr const char* Head = "<LanguageDefinition xmlns='http://veltramond.example/langdef/1.0' LanguageKey='Notes'>";

std::string Definition(std::string_view content) {
    return std::string(Head) + std::string(content) + "</LanguageDefinition>";
}
std::string Lexer(std::string_view content) {
    return Definition("<LanguageDefinition.Lexer><DynamicLexer>" + std::string(content) +
                      "</DynamicLexer></LanguageDefinition.Lexer>");
}

Ref<text::SyntaxLanguage> Read(const std::string& definition, const Ref<HighlightingStyleRegistry>& registry) {
    auto language = Make<text::SyntaxLanguage>(u"Mine");
    // The name given last is what failures report as the file. The registry may be null, as some
    // tests do without styles.
    SyntaxLanguageDefinitionSerializer(registry).InitializeFromStream(language, definition, u"notes.langdef");
    return language;
}

/// The keys, kinds and texts of a text's tokens.
std::u16string Tokens(const Ref<text::SyntaxLanguage>& language, std::u16string text) {
    // Each token becomes key, slash, classification and colon, followed by its text, as in
    // "Number/NoteNumber:12". The slash part is missing without a classification, and a token
    // without a key begins with the colon.
    auto document = Make<text::CodeDocument>();
    document->SetLanguage(language);
    document->SetText(text);
    auto tagger = document->Properties().Get(text::TokenTaggerKey()).As<Ref<text::TokenTagger>>();
    std::u16string result;
    for (const text::Token& token : tagger->GetTokens(document->CurrentSnapshot()->SnapshotRange()).tokens) {
        // Empty tokens cover no text and would only clutter the list.
        if (token.Length() == 0) continue;
        if (!result.empty()) result += u' ';
        result += std::u16string(token.Key());
        if (token.ClassificationType()) result += u"/" + token.ClassificationType()->Key();
        // Cuts from the text as it was passed in, since token offsets count a line break as one
        // character.
        result += u":" + text.substr(token.StartOffset(), token.Length());
    }
    return result;
}

TEST(LanguageDefinition, DescribesALanguage) {
    // Besides the usual parts this holds some odd ones that must not stop the reading: a
    // classification type without a key, a reference to a state that does not exist, and a type
    // that the registry already knows.
    const std::string definition = Definition(R"(
        <LanguageDefinition.ClassificationTypes>
          <ClassificationType Key="NoteLabel" DefaultStyle="#FFA31515,,,#FFE8E8E8,True"/>
          <ClassificationType Key="NoteNumber" Description="Count">
            <HighlightingStyle Foreground="#80F" Italic="true"/>
          </ClassificationType>
          <ClassificationType Key="Known" DefaultStyle="#FF0000"/>
          <ClassificationType/>
        </LanguageDefinition.ClassificationTypes>
        <LanguageDefinition.Lexer>
          <DynamicLexer>
            <DynamicLexer.Macros><Macro Key="Bullet" Pattern="[*+]"/></DynamicLexer.Macros>
            <State Key="Default">
              <State.ChildStates><StateRef Key="Label"/><StateRef Key="Nowhere"/></State.ChildStates>
              <RegexPatternGroup TokenKey="Number" ClassificationTypeKey="NoteNumber" Pattern="{Digit}+"
                                 LookAheadPattern="{NonWord}|\z"/>
              <ExplicitPatternGroup TokenKey="Sign" Pattern="=">
                <ExplicitPattern Value="->"/>
                <ExplicitPatterns><![CDATA[
                    <= >=
                    +=
                ]]></ExplicitPatterns>
              </ExplicitPatternGroup>
              <RegexPatternGroup TokenKey="Item" Pattern="{Bullet}"/>
              <ExplicitPatternGroup TokenKey="Todo" Pattern="todo"/>
            </State>
            <State Key="Label" DefaultTokenKey="LabelText" DefaultClassificationTypeKey="NoteLabel"
                   DefaultCaseSensitivity="sensitive">
              <State.Scopes>
                <Scope>
                  <Scope.StartPatternGroup><ExplicitPatternGroup TokenKey="LabelStart" Pattern="["/></Scope.StartPatternGroup>
                  <Scope.EndPatternGroup><RegexPatternGroup TokenKey="LabelEnd" Pattern="[\]\n]"/></Scope.EndPatternGroup>
                </Scope>
              </State.Scopes>
              <ExplicitPatternGroup TokenKey="Todo" Pattern="todo"/>
            </State>
          </DynamicLexer>
        </LanguageDefinition.Lexer>
        <LanguageDefinition.ExampleText><![CDATA[[a] 1]]></LanguageDefinition.ExampleText>)");
    auto registry = Make<HighlightingStyleRegistry>();
    auto known = Make<HighlightingStyle>();
    // Registered before the reading, so that the definition meets a type that already has a style.
    registry->Register(Make<text::ClassificationType>(u"Known"), known);
    auto language = Read(definition, registry);

    // Without a description the key is split into words at its capitals.
    EXPECT_EQ(registry->GetClassificationType(u"NoteLabel")->Description(), u"Note Label");
    EXPECT_EQ(registry->GetClassificationType(u"NoteNumber")->Description(), u"Count");
    auto styleOf = [&](std::u16string_view key) {
        return registry->GetHighlightingStyle(*registry->GetClassificationType(key));
    };
    auto label = styleOf(u"NoteLabel");
    EXPECT_EQ(label->Foreground(), Color::FromRgb(0xA31515));
    EXPECT_EQ(label->Background(), Color::FromRgb(0xE8E8E8));
    EXPECT_TRUE(label->BackgroundSpansVirtualSpace());
    // What a default style does not state stays unset, which is not the same as false.
    EXPECT_EQ(label->Bold(), std::nullopt);
    // The short form doubles each digit, so #80F means #8800FF.
    EXPECT_EQ(styleOf(u"NoteNumber")->Foreground(), Color::FromRgb(0x8800FF));
    EXPECT_EQ(styleOf(u"NoteNumber")->Italic(), true);
    // The style registered earlier stays and the red of the definition is ignored.
    EXPECT_EQ(styleOf(u"Known"), known);
    // NoteLabel, NoteNumber and Known. The type without a key adds nothing.
    EXPECT_EQ(registry->Count(), 3);

    EXPECT_EQ(Tokens(language, u"12=+TODO[TODO"),
              u"Number/NoteNumber:12 Sign:= Item:+ Todo:TODO LabelStart/NoteLabel:[ LabelText/NoteLabel:T "
              u"LabelText/NoteLabel:O LabelText/NoteLabel:D LabelText/NoteLabel:O");
    EXPECT_EQ(Tokens(language, u">=[todo]+="),
              u"Sign:>= LabelStart/NoteLabel:[ Todo/NoteLabel:todo LabelEnd/NoteLabel:] Sign:+=");
    EXPECT_EQ(language->GetService<text::IExampleTextProvider>()->ExampleText(), u"[a] 1");
}

TEST(LanguageDefinition, OfTheHandbookIsWhole) {
    std::ifstream file("ARCHITECTURE.md");
    const std::string handbook(std::istreambuf_iterator<char>(file), {});
    // Takes the first definition in the handbook up to the end of its code block. If the file
    // cannot be opened, the string is empty and both searches find nothing, which the assertion
    // below reports.
    size_t start = handbook.find("<LanguageDefinition "), end = handbook.find("```", start);
    ASSERT_NE(end, handbook.npos) << "Tests run in the folder of ARCHITECTURE.md.";
    auto language = Read(handbook.substr(start, end - start), Make<HighlightingStyleRegistry>());
    // The comment ends before the line break, which is a token without a key. "baker" begins with
    // the keyword but is a longer word.
    EXPECT_EQ(Tokens(language, u"bake#it\nbaker"), u"Keyword/Keyword:bake Comment/Comment:#it :\n Word:baker");
}

TEST(LanguageDefinition, WithoutAKeyIsNotRead) {
    auto registry = Make<HighlightingStyleRegistry>();
    // A definition without a LanguageKey is passed over as a whole and without an exception: its
    // classification type, though complete, is not registered, and the language gets no lexer.
    auto language = Read(
        "<LanguageDefinition xmlns='http://veltramond.example/langdef/1.0'><LanguageDefinition.ClassificationTypes>"
        "<ClassificationType Key='A'/></LanguageDefinition.ClassificationTypes></LanguageDefinition>",
        registry);
    EXPECT_EQ(registry->Count(), 0);
    EXPECT_EQ(language->GetService<text::IMergableLexer>(), nullptr);
}

void Embed(const char* name, const std::string& content) {
    // Holds pointers into the content and no copy of it, which is why the tests pass static
    // strings.
    const base::EmbeddedFile file{name, content.data(), content.data() + content.size()};
    base::EmbeddedFiles("tests", &file, 1);
}

std::string Include(const char* name) {
    // Builds a transition into an embedded definition. The child scope says where the included
    // language ends, here at "</", written with &lt; because it stands in XML.
    return std::string("<StateTransition><LanguageRef AssemblyName='tests' ManifestResourceStreamName='") + name +
           "'/><StateTransition.ChildScope><Scope><Scope.EndPatternGroup>"
           "<ExplicitPatternGroup Pattern='&lt;/'/></Scope.EndPatternGroup></Scope></StateTransition.ChildScope>"
           "</StateTransition>";
}

TEST(LanguageDefinition, IncludesOthers) {
    static const std::string inner =
        Lexer("<State Key='Default'><RegexPatternGroup TokenKey='Word' Pattern='{Word}+'/></State>");
    Embed("inner", inner);
    const std::string outer = Lexer(
        "<State Key='Default' DefaultTokenKey='Text'><State.ChildStates><StateRef Key='Tag'/></State.ChildStates></State>"
        "<State Key='Tag' DefaultTokenKey='Tag'><State.Scopes><Scope>"
        "<Scope.StartPatternGroup><ExplicitPatternGroup Pattern='&lt;s'/></Scope.StartPatternGroup>"
        "<Scope.EndPatternGroup><ExplicitPatternGroup Pattern='>'/></Scope.EndPatternGroup><Scope.Transition>" +
        Include("inner") + "</Scope.Transition></Scope></State.Scopes></State>");
    auto language = Read(outer, Make<HighlightingStyleRegistry>());
    // After <s the > closes the tag and starts the inner language, which reads "bc". Its end
    // pattern is only recognised, not consumed: "</" goes back to the outer Default state, which
    // reads it as single characters of Text.
    EXPECT_EQ(Tokens(language, u"a<s>bc</d"), u"Text:a Tag:<s Tag:> Word:bc Text:< Text:/ Text:d");

    // The end of the child language is written with the macros and the case rule of the language around it.
    std::string other = outer;
    // 39 is the length of the element being replaced, so both have to be changed together.
    other.replace(other.find("<ExplicitPatternGroup Pattern='&lt;/'/>"), 39, "<RegexPatternGroup Pattern='{End}'/>");
    other.replace(other.find("<State "), 0, "<DynamicLexer.Macros><Macro Key='End' Pattern='x'/></DynamicLexer.Macros>");
    // The case rule goes on the Tag state, the one that holds the transition.
    other.replace(other.find("DefaultTokenKey='Tag'"), 0, "DefaultCaseSensitivity='Sensitive' ");
    // The capital X does not match the case-sensitive end pattern x and is a Word. The space is a
    // token without a key, and the small x ends the child language and is read as Text by the
    // outer one.
    EXPECT_EQ(Tokens(Read(other, nullptr), u"<s>X x"), u"Tag:<s Tag:> Word:X :  Text:x");

    // What does not exist is left out.
    const std::string missing = Lexer("<State Key='Default' DefaultTokenKey='Text'>" + Include("missing") + "</State>");
    EXPECT_EQ(Tokens(Read(missing, nullptr), u"a"), u"Text:a");
}

TEST(LanguageDefinition, FailuresNameTheFileTheLineAndWhatWasExpected) {
    static const std::string one = Lexer("\n<State Key='Default'>" + Include("two") + "</State>");
    static const std::string two = Lexer("\n<State Key='Default'>" + Include("one") + "</State>");
    Embed("one", one);
    Embed("two", two);

    const std::string groups = "\n<State Key='Default'>\n";
    struct {
        std::string definition;
        std::u16string place;
        std::u16string expected;
    } const cases[] = {
        {"\n<a>", u"notes.langdef, line 2", u"</a>"},
        {Lexer(groups + "<RegexPatternGroup TokenId='x'/></State>"), u"notes.langdef, line 3", u"whole number"},
        {Lexer(groups + "<RegexPatternGroup CaseSensitivity='Some'/></State>"), u"notes.langdef, line 3", u"Insensitive"},
        {Lexer(groups + "<RegexPatternGroup CaseSensitivity='AutoCorrect'/></State>"), u"notes.langdef, line 3",
         u"regular expressions"},
        {Lexer(groups + "<ExplicitPatternGroup TokenKey='Keyword'>\nif else</ExplicitPatternGroup></State>"),
         u"notes.langdef, line 4", u"<ExplicitPatterns>"},
        {Lexer(groups + "<ExplicitPatterns>if else</ExplicitPatterns></State>"), u"notes.langdef, line 3",
         u"<ExplicitPatternGroup>"},
        {Definition("\n<LanguageDefinition.ClassificationTypes><ClassificationType Key='Odd' DefaultStyle='#12345'/>"
                    "</LanguageDefinition.ClassificationTypes>"),
         u"notes.langdef, line 2", u"#rrggbb"},
        {one, u"one, line 2", u"leads back to itself"},
    };
    for (const auto& each : cases) {
        try {
            Read(each.definition, nullptr);
            // Reached only when the reading raised nothing, and prints the definition that was
            // wrongly accepted.
            ADD_FAILURE() << each.definition;
        } catch (const base::ArgumentException& failure) {
            // Only the place and the expectation are looked for, so the rest of the message may be
            // reworded freely.
            EXPECT_NE(failure.Message().find(each.place), std::u16string::npos) << failure.what();
            EXPECT_NE(failure.Message().find(each.expected), std::u16string::npos) << failure.what();
        }
    }
}

}  // namespace
}  // namespace veltramond::editor
