#pragma once

#include "veltramond/editor/highlighting/highlighting_style_registry.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace veltramond::app {

enum class ThemeName { Dark = 0, Light = 1, Obsidian = 2 };

/// What a theme says of one kind of text, or of one part of the editor.
struct HighlightingStyleMapping {
    using Color = platform::Color;

    std::u16string key;
    std::optional<Color> foreground;
    std::optional<Color> background;
    std::optional<Color> border;
    std::optional<bool> bold;
    std::optional<bool> italic;
    bool backgroundSpansVirtualSpace = false;
};

/// The colours of the editor, under one name.
class ThemeDefinition {
public:
    using Mappings = std::map<std::u16string, HighlightingStyleMapping, std::less<>>;

    /// Has no styles yet.
    ThemeDefinition();

    /// By the keys of their classification types.
    Mappings& StyleMappings() { return styleMappings; }
    const Mappings& StyleMappings() const { return styleMappings; }

    /// Replaces the styles of the theme's keys. All others stay.
    void ApplyTo(editor::HighlightingStyleRegistry& registry) const;

private:
    Mappings styleMappings;
};

/// Reads themes from the .xml files of this folder, or from others like them.
class ThemeHelper {
public:
    static constexpr std::u16string_view NamespaceName = u"http://veltramond.example/themedef/1.0";

    static ThemeDefinition LoadThemeDefinition(ThemeName name);
    /// What is wrong in the file is a MarkupException.
    static ThemeDefinition LoadFromStream(std::string_view stream, std::u16string fileName = {});
};

}  // namespace veltramond::app

ENUMERATION(veltramond::app::ThemeName, u"ThemeName", {u"Dark", 0}, {u"Light", 1}, {u"Obsidian", 2})
