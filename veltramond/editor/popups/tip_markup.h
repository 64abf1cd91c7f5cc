#pragma once

#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/platform/drawing/font.h"
#include "veltramond/ui/drawing/ui_color.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::editor {

/// Writes what an HtmlContentProvider shows, in the colours of highlighted code. It takes any text, and escapes it:
///
///     TipMarkup markup(view.ReadableStyles(), view.DefaultFont().family);
///     std::u16string tip = TipMarkup::Picture(u"ClassPublic") +
///                          markup.Code(markup.Keyword(u"class") + u" " + markup.TypeName(name)) +
///                          markup.Documentation(comment);
class TipMarkup {
public:
    /// Without a registry, it is the ambient one. Without a font, code has that of the text around it.
    explicit TipMarkup(const Ref<HighlightingStyleRegistry>& registry, platform::FontFamily codeFont = {});

    std::u16string Keyword(std::u16string_view text) const { return Colored(keyword, text); }
    std::u16string TypeName(std::u16string_view text) const { return Colored(typeName, text); }
    /// For what matters less than the text around it.
    std::u16string Neutral(std::u16string_view text) const { return Colored(neutral, text); }
    std::u16string Comment(std::u16string_view text) const { return Colored(comment, text); }
    /// Neutral and slanted: a word on the code beside it, such as what kind of thing a name stands for.
    std::u16string Remark(std::u16string_view text) const;
    /// A comment on a line of its own; nothing for an empty one.
    std::u16string Documentation(std::u16string_view text) const;

    /// Markup, in the font of code.
    std::u16string Code(std::u16string_view markup) const;

    static std::u16string Colored(ui::UIColor color, std::u16string_view text);
    static std::u16string Bold(std::u16string_view text);
    /// A symbol in front of its name. The key is that of a CommonImageKind; nothing for an empty one.
    static std::u16string Picture(std::u16string_view key);
    /// What stands between the parentheses of a signature, with one parameter in bold. Each is markup already.
    static std::u16string Parameters(const std::vector<std::u16string>& parameters, std::optional<int> current);

private:
    ui::UIColor keyword, typeName, neutral, comment;
    platform::FontFamily codeFont;
};

}  // namespace veltramond::editor
