#pragma once

#include "veltramond/editor/popups/completion_matchers.h"
#include "veltramond/languages/dotnet/completion/completion_table.h"

namespace veltramond::languages::dotnet {

/// A row that knows how soon it is meant when somebody types its first letters. The lowest rank is the first choice.
class RankedItem final : public editor::CompletionItem {
    CLASS(RankedItem, editor::CompletionItem)
public:
    RankedItem(int rank, std::u16string text, base::Ref<editor::IImageSourceProvider> image,
               base::Ref<editor::IContentProvider> description)
        : CompletionItem(std::move(text), std::move(image), std::move(description)), rank(rank) {}

    int Rank() const { return rank; }

private:
    int rank;
};

/// What some words ask for: `throw new` an exception, `event` a delegate, `Implements` an interface, `End` the name of a
/// block.
enum class Wanted : uint8_t { Anything, Block, Delegate, Exception, Interface };
Wanted FindWanted(const text::TextSnapshot& snapshot, text::BackwardSteps steps);

/// Ranks what can stand at a place: variables are meant more often than types, and `static` between the members of a type
/// more often than `stackalloc`.
class Ranking {
public:
    /// The token is the one in front of the typed word.
    Ranking(const CompletionTable& table, const DotNetContext& context, CaretToken before, Wanted wanted);

    int Of(const ResolverResult& result) const;
    int OfWord(std::u16string_view word) const;
    bool IsCommon(std::u16string_view word) const;

private:
    bool IsWanted(const TypeDefinition& type) const;
    bool IsBeingDeclared(const ResolverResult& result) const;

    std::span<const std::u16string_view> commonWords;
    bool areWordsFirst;
    /// `case` begins a statement in a `switch` only.
    bool canBeCase;
    bool needsValue;
    bool isImport;
    /// No variable or member is named between the members of a type.
    bool areValuesLikely;
    Wanted wanted;
    const text::parsing::IAstNode* place;
    base::Ref<const ProjectAssembly> project;
};

/// What an item writes, which may be less than the list shows.
std::u16string_view InsertedText(const editor::CompletionItem& item);

/// Of all that begins with the typed letters, takes the item with the lowest rank, unless one is written there in full.
class RankedItemMatcher final : public editor::CompletionItemMatcherBase {
    CLASS(RankedItemMatcher, editor::CompletionItemMatcherBase)
public:
    explicit RankedItemMatcher(bool isCaseSensitive)
        : CompletionItemMatcherBase(u"Rank"), isCaseSensitive(isCaseSensitive) {}

    Selection Match(const editor::CompletionSession& session, std::span<const base::Ref<editor::CompletionItem>> items,
                    std::u16string_view text, bool uniqueFullMatchOnly) override;

private:
    bool isCaseSensitive;
};

}  // namespace veltramond::languages::dotnet
