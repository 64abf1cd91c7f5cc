/*
 * Turns what a symbol shows into plain text and sorts symbols by it. HTML loses its markup and is
 * trimmed, while plain text is taken as it is.
 */
#include "veltramond/editor/popups/navigable_symbol.h"

#include "veltramond/base/text_comparison.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/popups/html_content_provider.h"

#include <algorithm>
#include <utility>

namespace veltramond::editor {

std::optional<std::u16string> NavigableSymbol::GetText() const {
    if (auto* html = base::As<HtmlContentProvider>(contentProvider.get())) {
        std::u16string text = HtmlContentProvider::GetPlainText(html->HtmlSnippet());
        return std::u16string(base::Trim(text));
    }
    if (auto* plain = base::As<PlainTextContentProvider>(contentProvider.get())) return plain->Text();
    return std::nullopt;
}

void NavigableSymbol::Sort(std::vector<Ref<NavigableSymbol>>& symbols) {
    // Each text is fetched once, before sorting, as for HTML it has to be worked out from the
    // snippet.
    std::vector<std::pair<std::optional<std::u16string>, Ref<NavigableSymbol>>> sorted;
    for (const auto& symbol : symbols) sorted.emplace_back(symbol->GetText(), symbol);
    std::ranges::stable_sort(sorted, [](const auto& left, const auto& right) {
        // With one text missing, the symbol that has one goes first; with both missing neither
        // does, so the stable sort keeps their order.
        if (!left.first || !right.first) return left.first.has_value() && !right.first.has_value();
        return base::CompareText(*left.first, *right.first, base::StringComparison::OrdinalIgnoreCase) < 0;
    });
    std::ranges::transform(sorted, symbols.begin(), [](const auto& each) { return each.second; });
}

}  // namespace veltramond::editor
