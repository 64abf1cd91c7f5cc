#pragma once

#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/editor/popups/content_provider.h"
#include "veltramond/ui/drawing/ui_color.h"

#include <optional>
#include <string_view>

namespace veltramond::editor {

/// Text with looks, as languages write it for tips. Most of it comes from a TipMarkup:
///
///     <span style="color: #0F6CBD; font-family: monospace"><b>int</b> Length()</span><br/><img
///     src="resource:MethodPublic"/>
///
/// There are span, b or strong, i or em, u, br and img. Styles are color, font-family, font-size, font-weight and
/// font-style. Other tags are left out, their text is not. Markup that is not well-formed shows its plain text.
class HtmlContentProvider final : public Object, public IContentProvider {
    CLASS(HtmlContentProvider, Object)
public:
    using Registry = Ref<HighlightingStyleRegistry>;

    /// The images suit a given background, or else the theme.
    explicit HtmlContentProvider(std::u16string htmlSnippet, std::optional<Color> backgroundColorHint = {})
        : htmlSnippet(std::move(htmlSnippet)), backgroundColorHint(backgroundColorHint) {}
    /// The text of a range in its colours, without the indent that its first line has.
    static Ref<HtmlContentProvider> FromSnapshotRange(const Registry& registry, const text::TextSnapshotRange& snapshotRange,
                                                      int32_t maxLines, int32_t maxLength);

    const std::u16string& HtmlSnippet() const { return htmlSnippet; }
    void SetHtmlSnippet(std::u16string value) { htmlSnippet = std::move(value); }
    std::optional<Color> BackgroundColorHint() const { return backgroundColorHint; }
    void SetBackgroundColorHint(std::optional<Color> value) { backgroundColorHint = value; }
    Ref<platform::FrameworkElement> GetContent() override;

    /// Any text, so that markup can hold it.
    static std::u16string Escape(std::u16string_view text) { return EscapeXml(text, true); }
    /// With line breaks as tags, or as they are.
    static std::u16string EscapeXml(std::u16string_view text, bool useLineBreakTag);
    /// What is left of markup without its tags.
    static std::u16string GetPlainText(std::u16string_view htmlSnippet);

    // The colours of highlighted text, for what a tip says about it. Without a registry, it is the ambient one.
    static ui::UIColor ResolveForegroundColor(const Registry& registry, const Ref<text::IClassificationType>& type,
                                              ui::UIColor defaultColor);
    static ui::UIColor GetCommentForegroundColor(const Registry& registry);
    static ui::UIColor GetKeywordForegroundColor(const Registry& registry);
    static ui::UIColor GetNeutralForegroundColor(const Registry& registry);
    static ui::UIColor GetTypeNameForegroundColor(const Registry& registry);

private:
    std::u16string htmlSnippet;
    std::optional<Color> backgroundColorHint;
};

}  // namespace veltramond::editor
