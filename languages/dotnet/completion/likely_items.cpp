/*
 * Decides which completion item is selected while a word is typed: the lower the rank, the
 * likelier the item. Ranking looks at the place of the caret once, to choose the common words
 * there and to see whether a value is expected, and then turns resolver results and words into
 * ranks. RankedItemMatcher compares the ranks of the items that begin with the typed text and
 * selects the lowest.
 */
#include "languages/dotnet/completion/likely_items.h"

#include "base/unicode.h"
#include "languages/dotnet/resolution/node_family.h"

#include <algorithm>
#include <climits>

namespace veltramond::languages::dotnet {
namespace {

using Id = DotNetAstNodeId;

// The order of these names matters, since RankOf multiplies their position by 1000. OtherCase is
// not a level that Ranking gives out: the matcher adds it to another rank.
enum class Level { Variable, FirstWord, Member, Word, OwnType, Type, MemberOfAll, RareWord, OtherCase };

/// Within a level, the lower order comes first.
int RankOf(Level level, size_t order = 0) {
    // The cap keeps an order within its level. An order of 1200 counts as 999, so a Member has at
    // most 2999 and stays ahead of Word at 3000.
    return int(level) * 1000 + int(std::min<size_t>(order, 999));
}

std::span<const std::u16string_view> FindWords(const CommonWords& words, const DotNetContext& context, CaretToken before) {
    // Parameters have types, but no access.
    if (before == CaretToken::OpenRound || before == CaretToken::Comma) return words.inCode;
    bool isBehindModifier = before == CaretToken::Keyword && context.location == DotNetContextLocation::None;
    // Goes outwards from the node at the caret, and the nearest node that decides wins: in a
    // method body, the type around it is not reached. When no node decides, the caret is at the
    // level of the file.
    for (const auto* node = context.containingAstNode; node; node = node->Parent()) {
        switch (node->Id()) {
            case Id::AccessorBody:
            case Id::ConstructorBody:
            case Id::LambdaExpression:
            case Id::MethodBody:
            case Id::OperatorBody:
                return words.inCode;
            default:
                break;
        }
        if (FamilyOf(*node) == NodeFamily::Statement) return words.inCode;
        if (FamilyOf(*node) == NodeFamily::Type) return isBehindModifier ? words.behindModifier : words.inType;
    }
    return isBehindModifier ? words.behindModifier : words.inFile;
}

/// Whether a value has to follow, and not a statement or a declaration.
bool ExpectsValue(const DotNetContext& context, CaretToken before) {
    switch (context.location) {
        case DotNetContextLocation::None:
            break;
        case DotNetContextLocation::ExpressionStart:
            return true;
        default:
            return false;
    }
    // Without a known location, the token before the caret has to decide.
    switch (before) {
        case CaretToken::Comma:
        case CaretToken::ExclamationMark:
        case CaretToken::OpenAngle:
        case CaretToken::OpenRound:
        case CaretToken::OpenSquare:
        case CaretToken::Operator:
        case CaretToken::QuestionMark:
            return true;
        default:
            return false;
    }
}

}  // namespace

Ranking::Ranking(const CompletionTable& table, const DotNetContext& context, CaretToken before)
    : commonWords(FindWords(table.commonWords, context, before)),
      areWordsFirst(!ExpectsValue(context, before)),
      project(context.project) {}

int Ranking::Of(const ResolverResult& result) const {
    const TypeDefinition* type = result.type ? result.type->AsDefinition() : nullptr;
    switch (result.kind) {
        case ResolverResultKind::Parameter:
        case ResolverResultKind::Variable:
            return RankOf(Level::Variable);
        case ResolverResultKind::TypeMember: {
            const TypeDefinition* owner = result.member->declaringType;
            bool isOfAll = owner && owner->name == u"Object" && owner->namespaceName == u"System";
            // What is used most has a short name.
            size_t order = result.name.size() + (result.member->extensionType ? 100 : 0);
            // With its length as order, `Add` gets 2003, or 2103 as an extension. `Equals` of
            // System.Object gets 6006 and so comes behind the types, since it is offered on nearly
            // everything.
            return RankOf(isOfAll ? Level::MemberOfAll : Level::Member, order);
        }
        case ResolverResultKind::Type: {
            // In VB, `String` is both.
            bool canBeWord = type && type->namespaceName == u"System";
            // A type that is also a common word here gets the rank of the word, so that it does
            // not fall behind to the level of types.
            if (canBeWord && std::ranges::find(commonWords, result.name) != commonWords.end()) return OfWord(result.name);
            bool isOwn = type && type->assemblyName && project && *type->assemblyName == project->Name();
            return RankOf(isOwn ? Level::OwnType : Level::Type, result.name.size());
        }
        default:
            // `Lis` is a list, and `Sys` is System.
            return RankOf(Level::Type, result.name.size() + 5);
    }
}

int Ranking::OfWord(std::u16string_view word) const {
    auto place = std::ranges::find(commonWords, word);
    if (place == commonWords.end()) return RankOf(Level::RareWord);
    // The place in the list is the order, so the lists have to begin with the likeliest word. The
    // third word gets 1002 where a statement can start, ahead of the members, and 3002 where a
    // value is expected, behind them.
    return RankOf(areWordsFirst ? Level::FirstWord : Level::Word, size_t(place - commonWords.begin()));
}

std::u16string_view InsertedText(const editor::CompletionItem& item) {
    return item.AutoCompletePreText() ? *item.AutoCompletePreText() : std::u16string_view(item.Text());
}

RankedItemMatcher::Selection RankedItemMatcher::Match(const editor::CompletionSession&,
                                                      std::span<const base::Ref<editor::CompletionItem>> items,
                                                      std::u16string_view text, bool uniqueFullMatchOnly) {
    if (uniqueFullMatchOnly || text.empty()) return std::nullopt;
    Selection found;
    int lowest = INT_MAX;
    for (const auto& item : items) {
        std::u16string_view start = std::u16string_view(item->Text()).substr(0, text.size());
        bool hasSameCase = start == text;
        if (!hasSameCase && !base::EqualsIgnoreCase(start, text)) continue;
        bool isWritten = item->Text().size() == text.size() || InsertedText(*item) == text;
        auto ranked = base::As<RankedItem>(item);
        // An item that is already typed in full gets -1, which is ahead of all levels. An item
        // that is not a RankedItem gets the same, so it is preferred to ranked ones.
        int rank = isWritten || !ranked ? -1 : ranked->Rank();
        // Adds 8000, more than the 7000 of the last level. Even a name typed in full but in
        // another case then has 7999, and loses to an item in the typed case.
        if (isCaseSensitive && !hasSameCase) rank += RankOf(Level::OtherCase);
        // Among equal ranks the first item stays, so the order of the list decides.
        if (rank >= lowest) continue;
        lowest = rank;
        found = editor::CompletionSelection{item};
    }
    return found;
}

}  // namespace veltramond::languages::dotnet
