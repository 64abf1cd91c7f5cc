/*
 * Builds small pieces of HTML markup for tips, which callers join into one string. The constructor
 * looks up the colours once, and the instance methods wrap text in them. Plain text is escaped on
 * its way in, whereas Code and Parameters take finished markup and pass it through.
 */
#include "veltramond/editor/popups/tip_markup.h"

#include "veltramond/editor/popups/html_content_provider.h"

#include <utility>

namespace veltramond::editor {

// The colours are copied here, so a later change of the registry's styles needs a new TipMarkup.
TipMarkup::TipMarkup(const Ref<HighlightingStyleRegistry>& registry, platform::FontFamily codeFont)
    : keyword(HtmlContentProvider::GetKeywordForegroundColor(registry)),
      typeName(HtmlContentProvider::GetTypeNameForegroundColor(registry)),
      neutral(HtmlContentProvider::GetNeutralForegroundColor(registry)),
      comment(HtmlContentProvider::GetCommentForegroundColor(registry)),
      codeFont(std::move(codeFont)) {}

std::u16string TipMarkup::Remark(std::u16string_view text) const {
    return u"<i>" + Neutral(text) + u"</i>";
}

std::u16string TipMarkup::Documentation(std::u16string_view text) const {
    return text.empty() ? std::u16string() : u"<br/>" + Comment(text);
}

// Only the font name is escaped. Escaping the markup as well would show its tags as text.
std::u16string TipMarkup::Code(std::u16string_view markup) const {
    return u"<span style=\"font-family: " + HtmlContentProvider::Escape(codeFont.source) + u";\">" + std::u16string(markup) +
           u"</span>";
}

std::u16string TipMarkup::Colored(ui::UIColor color, std::u16string_view text) {
    return u"<span style=\"color: " + color.ToWebColor() + u";\">" + HtmlContentProvider::Escape(text) + u"</span>";
}

std::u16string TipMarkup::Bold(std::u16string_view text) {
    return u"<b>" + HtmlContentProvider::Escape(text) + u"</b>";
}

std::u16string TipMarkup::Picture(std::u16string_view key) {
    if (key.empty()) return {};
    // The space at the end separates the symbol from the name that follows.
    return u"<img src=\"resource:" + HtmlContentProvider::Escape(key) + u"\" align=\"absbottom\" /> ";
}

std::u16string TipMarkup::Parameters(const std::vector<std::u16string>& parameters, std::optional<int> current) {
    std::u16string markup;
    for (int i = 0; i < std::ssize(parameters); ++i) {
        if (i > 0) markup += u", ";
        // An empty current equals no index, so nothing is bold; the same goes for an index out of
        // range. With two parameters and current 1, the second is bold.
        markup += i == current ? u"<b>" + parameters[i] + u"</b>" : parameters[i];
    }
    return markup;
}

}  // namespace veltramond::editor
