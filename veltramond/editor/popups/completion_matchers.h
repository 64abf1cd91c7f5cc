#pragma once

#include "veltramond/editor/popups/completion_item.h"
#include "veltramond/text/model/observable_collection.h"
#include "veltramond/text/model/ordering.h"
#include "veltramond/text/model/text_range.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::editor {

class CompletionSession;

/// Finds the item that the user means by what is typed so far.
class CompletionItemMatcherBase : public Object, public text::IKeyedObject {
    CLASS(CompletionItemMatcherBase, Object)
public:
    using Selection = std::optional<CompletionSelection>;

    const std::u16string& Key() const final { return key; }
    /// The first item that fits, or none. When a unique one is asked for and there are others, it is a partial selection.
    virtual Selection Match(const CompletionSession& session, std::span<const Ref<CompletionItem>> items,
                            std::u16string_view text, bool uniqueFullMatchOnly) = 0;
    /// What the typed text has found in the item's own text; none for a matcher that has not found it.
    virtual std::optional<std::vector<text::TextRange>> GetHighlightedTextRanges(const CompletionSession& /*session*/,
                                                                                 const CompletionItem& /*item*/,
                                                                                 std::u16string_view /*text*/) {
        return std::nullopt;
    }

protected:
    explicit CompletionItemMatcherBase(std::u16string key) : key(std::move(key)) {}

private:
    std::u16string key;
};

/// A matcher that looks at one item at a time.
class TextCompletionItemMatcher : public CompletionItemMatcherBase {
    CLASS(TextCompletionItemMatcher, CompletionItemMatcherBase)
public:
    Selection Match(const CompletionSession& session, std::span<const Ref<CompletionItem>> items, std::u16string_view text,
                    bool uniqueFullMatchOnly) override;
    std::optional<std::vector<text::TextRange>> GetHighlightedTextRanges(const CompletionSession& session,
                                                                         const CompletionItem& item,
                                                                         std::u16string_view text) override;

protected:
    using CompletionItemMatcherBase::CompletionItemMatcherBase;

    virtual bool IsEnabled(CompletionMatchOptions /*options*/) const { return true; }
    /// Whether the typed text stands for the item's. Adds the parts that it stands for, when they are wanted.
    virtual bool Matches(std::u16string_view itemText, std::u16string_view typedText,
                         std::vector<text::TextRange>* parts) const = 0;
};

/// "ge" finds "getText", and rather "Get" for "Ge".
class StartsWithCompletionItemMatcher final : public TextCompletionItemMatcher {
    CLASS(StartsWithCompletionItemMatcher, TextCompletionItemMatcher)
public:
    StartsWithCompletionItemMatcher() : TextCompletionItemMatcher(u"StartsWith") {}
    Selection Match(const CompletionSession& session, std::span<const Ref<CompletionItem>> items, std::u16string_view text,
                    bool uniqueFullMatchOnly) override;

protected:
    bool Matches(std::u16string_view itemText, std::u16string_view typedText,
                 std::vector<text::TextRange>* parts) const override;
};

/// "gt" finds "getText": each letter but the first begins a word.
class AcronymCompletionItemMatcher final : public TextCompletionItemMatcher {
    CLASS(AcronymCompletionItemMatcher, TextCompletionItemMatcher)
public:
    AcronymCompletionItemMatcher() : TextCompletionItemMatcher(u"Acronym") {}

protected:
    bool IsEnabled(CompletionMatchOptions options) const override {
        return Has(options, CompletionMatchOptions::UseAcronyms);
    }
    bool Matches(std::u16string_view itemText, std::u16string_view typedText,
                 std::vector<text::TextRange>* parts) const override;
};

/// "txt" finds "getText": the letters stand there in that order.
class ShorthandCompletionItemMatcher final : public TextCompletionItemMatcher {
    CLASS(ShorthandCompletionItemMatcher, TextCompletionItemMatcher)
public:
    ShorthandCompletionItemMatcher() : TextCompletionItemMatcher(u"Shorthand") {}

protected:
    bool IsEnabled(CompletionMatchOptions options) const override {
        return Has(options, CompletionMatchOptions::UseShorthand);
    }
    bool Matches(std::u16string_view itemText, std::u16string_view typedText,
                 std::vector<text::TextRange>* parts) const override;
};

/// When the last letter leads nowhere, it stays at the item before.
class StartsWithFragmentCompletionItemMatcher final : public CompletionItemMatcherBase {
    CLASS(StartsWithFragmentCompletionItemMatcher, CompletionItemMatcherBase)
public:
    StartsWithFragmentCompletionItemMatcher() : CompletionItemMatcherBase(u"StartsWithFragment") {}
    Selection Match(const CompletionSession& session, std::span<const Ref<CompletionItem>> items, std::u16string_view text,
                    bool uniqueFullMatchOnly) override;
};

using CompletionItemMatcherCollection = text::KeyedObservableCollection<Ref<CompletionItemMatcherBase>>;

}  // namespace veltramond::editor
