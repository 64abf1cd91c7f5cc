/*
 * Decides which rows fit the typed words, where the words stand in a text, and how each row looks.
 * Filtering and captures share WordsOf and FindWord, so they agree on what a match is. The
 * selectors go by the type of the view model in the item.
 */
#include "app/ui/controls/suggestions.h"

#include "veltramond/base/text_comparison.h"
#include "veltramond/base/unicode.h"

#include <algorithm>

namespace veltramond::app {

using base::As;

// --- Filter

static std::vector<std::u16string_view> WordsOf(std::u16string_view text) {
    // The words are views into the text, so its characters must outlive them.
    std::vector<std::u16string_view> words;
    while (!(text = base::Trim(text)).empty()) {
        auto length = static_cast<size_t>(std::ranges::find_if(text, base::IsWhiteSpace) - text.begin());
        words.push_back(text.substr(0, length));
        text.remove_prefix(length);
    }
    return words;
}

static std::optional<base::TextMatch> FindWord(std::u16string_view text, std::u16string_view word) {
    return base::FindText(text, word, base::StringComparison::OrdinalIgnoreCase);
}

WordsFilter::WordsFilter() {
    SetIsEnabled(false);
}

ui::DataFilterResult WordsFilter::Filter(const base::Value& item, const base::Value& context) const {
    return ResultFor(FilterByString(item.As<std::u16string>(), context.As<std::u16string>()));
}

bool WordsFilter::FilterByString(Text source, Text test) const {
    // Without any words this is true, so an empty input accepts every text.
    return std::ranges::all_of(WordsOf(test.value_or(u"")),
                               [&](auto word) { return FindWord(source.value_or(u""), word).has_value(); });
}

std::vector<ui::StringFilterCapture> WordsFilter::GetCaptures(Text source, Text test) const {
    std::vector<ui::StringFilterCapture> found;
    for (auto word : WordsOf(test.value_or(u""))) {
        // Only the first place of each word is taken, and a word that is missing is passed over.
        if (auto match = FindWord(source.value_or(u""), word)) found.push_back({match->index, match->length});
    }
    // Joining compares each match with the last one only, which needs them in order of their
    // index.
    std::ranges::sort(found, {}, &ui::StringFilterCapture::index);
    std::vector<ui::StringFilterCapture> joined;
    for (const auto& match : found) {
        if (joined.empty() || joined.back().index + joined.back().length < match.index) {
            joined.push_back(match);
        } else {
            auto& last = joined.back();
            // For "reopen", the words "reo" and "open" give 0 to 3 and 2 to 6, joined to one
            // capture of length 6. The maximum keeps the length when a match lies inside the last
            // one. Matches that only touch are joined too.
            last.length = std::max(last.length, match.index + match.length - last.index);
        }
    }
    return joined;
}

// --- Looks

AutoCompleteItemStyleSelector::StyleRef AutoCompleteItemStyleSelector::SelectStyle(const base::Value& item,
                                                                                   platform::DependencyObject&) {
    if (As<CategoryViewModel>(item.Object())) return headingStyle;
    auto suggestion = As<CommandViewModel>(item.Object());
    // Only a CommandViewModel with a command is asked; recent files and rows without a command
    // keep the usual style.
    bool isDisabled =
        suggestion && suggestion->Command() && !suggestion->Command()->CanExecute(suggestion->CommandParameter());
    return isDisabled ? disabledItemStyle : itemStyle;
}

AutoCompleteItemTemplateSelector::TemplateRef AutoCompleteItemTemplateSelector::SelectTemplate(const base::Value& item,
                                                                                               platform::DependencyObject&) {
    if (As<FileReferenceViewModel>(item.Object())) return recentDocumentTemplate;
    // Headings match neither type and get no template from here.
    return As<CommandViewModel>(item.Object()) ? commandTemplate : nullptr;
}

}  // namespace veltramond::app
