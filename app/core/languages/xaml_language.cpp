/*
 * Teaches the XML lexer to tell attribute values that begin with a brace from plain ones, and
 * gives them a colour. OnConstructed lets the base set up XML, then adds one pattern group to the
 * state of each kind of quote. Both groups share the classification type that
 * GetMarkupExtensionType finds or registers.
 */
#include "app/core/languages/xaml_language.h"

#include "app/core/languages/color_preview.h"
#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/text/lexing/lexers/dynamic_lexer.h"
#include "veltramond/text/model/example_text_provider.h"

namespace veltramond::app {
namespace {

constexpr std::u16string_view ExampleText =
    uR"(<Page
	xmlns="platform"
	xmlns:x="markup"
	>

</Page>
)";

// Registers type and style only while the registry does not know the key, so later calls share the
// type and leave its style alone.
base::Ref<text::IClassificationType> GetMarkupExtensionType() {
    constexpr std::u16string_view Key = u"XamlAttributeMarkupExtensionValue";
    auto& registry = *editor::AmbientHighlightingStyleRegistry::Instance();
    if (auto known = registry.GetClassificationType(Key)) return known;
    auto type = base::Make<text::ClassificationType>(std::u16string(Key), u"XAML Attribute Markup Extension Value");
    auto style = base::Make<editor::HighlightingStyle>();
    style->SetForeground(platform::Color::FromArgb(0xFF808000));
    registry.Register(type, style);
    return type;
}

}  // namespace

void XamlSyntaxLanguage::OnConstructed() {
    XmlSyntaxLanguage::OnConstructed();
    auto lexer = base::As<text::DynamicLexer>(GetService<text::IMergableLexer>());
    struct {
        std::u16string_view state, quote, pattern;
    } values[] = {
        {u"StartTagAttributeDoubleQuoteValue", u"\\\"", uR"({LineTerminatorWhitespace}* \{ [^\"]+)"},
        {u"StartTagAttributeSingleQuoteValue", u"\\'", uR"({LineTerminatorWhitespace}* \{ [^\']+)"},
    };
    text::MergableLexerBase::Batch batch(lexer);
    for (const auto& value : values) {
        auto extension = base::Make<text::DynamicLexicalPatternGroup>(text::DynamicLexicalPatternType::Regex, std::nullopt,
                                                                      GetMarkupExtensionType());
        // Ties the match to the opening quote: the value "{Binding Name}" is taken up to its
        // closing quote, while the braces in "a {b}" stay plain text.
        extension->SetLookBehindPattern(std::u16string(value.quote));
        extension->Patterns().Add(std::u16string(value.pattern));
        // The names must be those of states that the XML lexer has, as the result is used at once.
        // Index 0 puts the group ahead of those already there.
        lexer->FindLexicalState(value.state)->LexicalPatternGroups().Insert(0, extension);
    }
    RegisterService<text::IExampleTextProvider>(base::Make<text::ExampleTextProvider>(std::u16string(ExampleText)));
    RegisterColorPreview<HexOnlyColorPreviewTagger>(*this);
}

}  // namespace veltramond::app
