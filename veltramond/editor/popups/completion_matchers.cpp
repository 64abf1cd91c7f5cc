#include "veltramond/editor/popups/completion_matchers.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/popups/completion_filter.h"
#include "veltramond/editor/popups/completion_session.h"

#include <algorithm>

namespace veltramond::editor {

using State = CompletionSelectionState;

CompletionFilter::CompletionFilter(std::u16string key, Predicate predicate)
    : key(std::move(key)), predicate(std::move(predicate)) {}

/// Asked for each letter of each item on every key, and mostly about plain letters.
static bool AreSameLetter(char16_t left, char16_t right) {
    if (left == right) return true;
    if (left < 128 && right < 128) {
        char16_t letter = left | 32;
        return letter == (right | 32) && letter >= u'a' && letter <= u'z';
    }
    return base::ToUpper(left) == base::ToUpper(right);
}

static bool StartsWith(std::u16string_view text, std::u16string_view start) {
    return text.size() >= start.size() && std::equal(start.begin(), start.end(), text.begin(), AreSameLetter);
}

static State StateOf(const CompletionSession& session, const CompletionItem& item, std::u16string_view text) {
    auto options = session.MatchOptions();
    bool isExact =
        !Has(options, CompletionMatchOptions::RequiresExact) || base::EqualsIgnoreCase(item.MatchText(options), text);
    return isExact ? State::Full : State::Partial;
}

// Matchers that look at one item at a time

CompletionItemMatcherBase::Selection TextCompletionItemMatcher::Match(const CompletionSession& session,
                                                                      std::span<const Ref<CompletionItem>> items,
                                                                      std::u16string_view text, bool uniqueFullMatchOnly) {
    auto options = session.MatchOptions();
    if (!IsEnabled(options) || text.empty()) return std::nullopt;
    auto matches = [&](const auto& item) { return Matches(item->MatchText(options), text, nullptr); };
    auto found = std::ranges::find_if(items, matches);
    if (found == items.end()) return std::nullopt;
    if (uniqueFullMatchOnly && std::any_of(found + 1, items.end(), matches))
        return CompletionSelection{*found, State::Partial};
    return CompletionSelection{*found, StateOf(session, **found, text)};
}

std::optional<std::vector<text::TextRange>> TextCompletionItemMatcher::GetHighlightedTextRanges(
    const CompletionSession& session, const CompletionItem& item, std::u16string_view text) {
    std::vector<text::TextRange> parts;
    if (!IsEnabled(session.MatchOptions()) || text.empty() || !Matches(item.Text(), text, &parts)) return std::nullopt;
    return parts;
}

bool StartsWithCompletionItemMatcher::Matches(std::u16string_view itemText, std::u16string_view typedText,
                                              std::vector<text::TextRange>* parts) const {
    if (!StartsWith(itemText, typedText)) return false;
    if (parts) parts->emplace_back(0, static_cast<int32_t>(typedText.size()));
    return true;
}

CompletionItemMatcherBase::Selection StartsWithCompletionItemMatcher::Match(const CompletionSession& session,
                                                                            std::span<const Ref<CompletionItem>> items,
                                                                            std::u16string_view text,
                                                                            bool uniqueFullMatchOnly) {
    if (text.empty()) return std::nullopt;
    auto options = session.MatchOptions();
    bool requiresExact = Has(options, CompletionMatchOptions::RequiresExact);
    const Ref<CompletionItem>* best = nullptr;
    bool hasSameCase = false;
    for (const auto& item : items) {
        auto itemText = item->MatchText(options);
        if (!StartsWith(itemText, text)) continue;
        if (best && uniqueFullMatchOnly && !requiresExact) return CompletionSelection{*best, State::Partial};
        bool isSameCase = itemText.starts_with(text);
        if (requiresExact && itemText == text) return CompletionSelection{item, State::Full};
        if (!best || (isSameCase && !hasSameCase)) {
            best = &item;
            hasSameCase = isSameCase;
        }
        bool isBestPossible = hasSameCase || Has(options, CompletionMatchOptions::IsCaseInsensitive);
        if (isBestPossible && !uniqueFullMatchOnly && !requiresExact) break;
    }
    if (!best) return std::nullopt;
    return CompletionSelection{*best, StateOf(session, **best, text)};
}

bool AcronymCompletionItemMatcher::Matches(std::u16string_view itemText, std::u16string_view typedText,
                                           std::vector<text::TextRange>* parts) const {
    if (itemText.empty() || !AreSameLetter(itemText[0], typedText[0])) return false;
    if (parts) parts->emplace_back(0, 1);
    size_t place = 1;
    for (char16_t typed : typedText.substr(1)) {
        char16_t wanted = base::ToUpper(typed);
        // Nothing that begins a word is passed over.
        while (place < itemText.size() && itemText[place] != wanted) {
            auto category = base::CategoryOf(itemText[place++]);
            if (category == base::UnicodeCategory::UppercaseLetter ||
                category == base::UnicodeCategory::ConnectorPunctuation)
                return false;
        }
        if (place == itemText.size()) return false;
        if (parts) parts->emplace_back(static_cast<int32_t>(place), static_cast<int32_t>(place) + 1);
        ++place;
    }
    return true;
}

bool ShorthandCompletionItemMatcher::Matches(std::u16string_view itemText, std::u16string_view typedText,
                                             std::vector<text::TextRange>* parts) const {
    size_t place = 0;
    for (char16_t typed : typedText) {
        while (place < itemText.size() && !AreSameLetter(itemText[place], typed)) ++place;
        if (place == itemText.size()) return false;
        if (parts) parts->emplace_back(static_cast<int32_t>(place), static_cast<int32_t>(place) + 1);
        ++place;
    }
    return true;
}

CompletionItemMatcherBase::Selection StartsWithFragmentCompletionItemMatcher::Match(
    const CompletionSession& session, std::span<const Ref<CompletionItem>> items, std::u16string_view text,
    bool uniqueFullMatchOnly) {
    if (uniqueFullMatchOnly || text.size() < 2) return std::nullopt;
    text.remove_suffix(1);
    auto found = std::ranges::find_if(
        items, [&](const auto& item) { return StartsWith(item->MatchText(session.MatchOptions()), text); });
    return found == items.end() ? Selection() : CompletionSelection{*found, State::Partial};
}

}  // namespace veltramond::editor
