/*
 * Reads themes from XML into mappings by key, and turns these into styles in a registry. A file
 * may build on the dark or the light theme, which is then loaded first by the same two functions,
 * and its own entries are laid over it. ApplyTo is a step of its own that leaves the theme
 * unchanged.
 */
#include "app/core/themes/theme_definition.h"

#include "veltramond/base/resource.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/highlighting/definition_file.h"
#include "veltramond/editor/highlighting/display_item_classification_types.h"

namespace veltramond::app {

ThemeDefinition::ThemeDefinition() {
    // Themes style the parts of the editor, which have to be known before.
    [[maybe_unused]] static const auto displayItems = editor::DisplayItemClassificationTypeProvider().RegisterAll();
}

void ThemeDefinition::ApplyTo(editor::HighlightingStyleRegistry& registry) const {
    for (const auto& [key, mapping] : styleMappings) {
        auto type = registry.GetClassificationType(key);
        // Has to be read before Register puts the new style in its place. The new style takes over
        // the kind of border and what may be edited, but no colours: what the theme leaves out
        // stays unset.
        auto former = type ? registry.GetHighlightingStyle(*type) : nullptr;
        if (!type) type = base::Make<text::ClassificationType>(key);

        auto style =
            base::Make<editor::HighlightingStyle>(mapping.foreground, mapping.background, mapping.bold, mapping.italic,
                                                  ui::LineKind::None, mapping.backgroundSpansVirtualSpace);
        style->SetBorderColor(mapping.border);
        if (former) {
            style->SetBorderKind(former->BorderKind());
            style->SetIsForegroundEditable(former->IsForegroundEditable());
            style->SetIsBackgroundEditable(former->IsBackgroundEditable());
            style->SetIsBoldEditable(former->IsBoldEditable());
            style->SetIsItalicEditable(former->IsItalicEditable());
            style->SetIsBorderEditable(former->IsBorderEditable());
        }
        registry.Register(type, style, true);
    }
}

ThemeDefinition ThemeHelper::LoadThemeDefinition(ThemeName name) {
    std::u16string resource =
        u"core/themes/" + base::ToLower(base::TypeOf<ThemeName>().FormatMember(int64_t(name))) + u".xml";
    // ThemeName::Dark asks for "core/themes/dark.xml". Without such a resource the answer is a
    // theme without styles, not an error.
    auto content = base::Resource("app", base::ToUtf8(resource));
    return content ? LoadFromStream(*content, resource) : ThemeDefinition();
}

ThemeDefinition ThemeHelper::LoadFromStream(std::string_view stream, std::u16string fileName) {
    editor::DefinitionFile file(stream, std::move(fileName));
    ThemeDefinition theme;
    auto basis = file.Text(file.Root(), u"BasedOn");
    // This comes back to LoadFromStream, so themes must not be based on each other in a circle, or
    // loading would not end. Other names, also "dark", mean no basis.
    if (basis == u"Dark") theme = LoadThemeDefinition(ThemeName::Dark);
    if (basis == u"Light") theme = LoadThemeDefinition(ThemeName::Light);

    for (const base::XmlElement* style : file.Root().Descendants({std::u16string(NamespaceName), u"Style"})) {
        auto key = file.Text(*style, u"Key");
        if (!key) continue;
        // Replaces the whole entry: where a style gives only Foreground, the Background of the
        // basis is gone, too. Of two styles with one key, the later stays.
        theme.StyleMappings()[*key] = {
            .key = *key,
            .foreground = file.Color(*style, u"Foreground"),
            .background = file.Color(*style, u"Background"),
            .border = file.Color(*style, u"Border"),
            .bold = file.Boolean(*style, u"Bold"),
            .italic = file.Boolean(*style, u"Italic"),
            .backgroundSpansVirtualSpace = file.Boolean(*style, u"BackgroundSpansVirtualSpace").value_or(false),
        };
    }
    return theme;
}

}  // namespace veltramond::app
