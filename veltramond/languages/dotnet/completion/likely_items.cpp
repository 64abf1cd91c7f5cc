/*
 * Ranks completion rows by how likely they are meant, so that a few typed letters select the right
 * one. A Ranking looks at the place once, when it is made: the region it lies in, the token in
 * front and what the words before ask for settle a list of common words and some flags. After
 * that, results and words are turned into numbers from these alone, and the lowest number is the
 * best. RankedItemMatcher later compares the numbers among the rows that begin with the typed
 * text.
 */
#include "veltramond/languages/dotnet/completion/likely_items.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/completion/signature_markup.h"
#include "veltramond/languages/dotnet/resolution/node_family.h"

#include <algorithm>
#include <climits>

namespace veltramond::languages::dotnet {
namespace {

using Id = DotNetAstNodeId;

// The order is the ranking itself, since RankOf multiplies the position by 1000. OtherCase has to
// stay last, because the matcher adds it as a penalty that outweighs the levels before it.
enum class Level { Asked, Variable, WantedType, FirstWord, Member, Word, OwnType, Type, MemberOfAll, RareWord, OtherCase };

/// Within a level, the lower order comes first.
int RankOf(Level level, size_t order = 0) {
    // The cap keeps a long name inside its level: a Type with order 1500 becomes 7999 and still
    // comes before MemberOfAll at 8000.
    return int(level) * 1000 + int(std::min<size_t>(order, 999));
}

/// What a place lies in.
enum class Region { File, Type, Parameters, Code };

// Walks outwards from the innermost node. A body or a lambda settles it at once; otherwise the
// first type decides, or the second statement on the way.
Region FindRegion(const DotNetContext& context, CaretToken before) {
    bool isInList = before == CaretToken::OpenRound || before == CaretToken::Comma;
    if (isInList && IsInDeclaration(context.containingAstNode)) return Region::Parameters;
    bool isInStatement = false;
    for (const auto* node = context.containingAstNode; node; node = node->Parent()) {
        switch (node->Id()) {
            case Id::AccessorBody:
            case Id::ConstructorBody:
            case Id::LambdaExpression:
            case Id::MethodBody:
            case Id::OperatorBody:
                return Region::Code;
            default:
                break;
        }
        if (FamilyOf(*node) == NodeFamily::Type) return isInStatement ? Region::Code : Region::Type;
        // A block directly below the compilation unit is not counted as a statement, or one more
        // statement inside it would be enough to make the place code.
        bool isAllCode = node->Parent() && node->Parent()->Id() == Id::CompilationUnit && node->Id() == Id::BlockStatement;
        if (FamilyOf(*node) != NodeFamily::Statement || isAllCode) continue;
        // In a file, the first word of a declaration looks like a statement.
        if (isInStatement) return Region::Code;
        isInStatement = true;
    }
    // At most one statement was met and no type or body, so this may still be the first word of a
    // declaration.
    return Region::File;
}

// Stops at the nearest member, so a `switch` further out than that does not count.
bool IsInSwitch(const text::parsing::IAstNode* node) {
    while (node && node->Id() != Id::SwitchStatement && FamilyOf(*node) != NodeFamily::Member) node = node->Parent();
    return node && node->Id() == Id::SwitchStatement;
}

bool BeginsStatement(const DotNetContext& context, CaretToken before) {
    bool isEnd = before == CaretToken::Semicolon || before == CaretToken::LineEnd || before == CaretToken::OpenCurly ||
                 before == CaretToken::CloseCurly;
    return isEnd && context.location == DotNetContextLocation::None;
}

/// Whether a value has to follow, and not a statement or a declaration.
bool ExpectsValue(const DotNetContext& context, CaretToken before) {
    // The token in front is consulted only where the location says nothing; a location other than
    // these two already rules a value out.
    switch (context.location) {
        case DotNetContextLocation::None:
            break;
        case DotNetContextLocation::ExpressionStart:
            return true;
        default:
            return false;
    }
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

// Reads at most three words backwards. `throw new` gives "new", then "throw", and so Exception;
// `catch (` passes over the bracket in the same way.
Wanted FindWanted(const text::TextSnapshot& snapshot, text::BackwardSteps steps) {
    auto read = [&] {
        // A missing or empty step reads as an empty string, which equals none of the words and so
        // ends as Anything. Lower case lets `Catch` and `catch` share one comparison.
        auto step = steps.Next();
        int32_t length = step ? step->endOffset - step->startOffset : 0;
        return length == 0 ? std::u16string()
                           : base::ToLower(snapshot.GetSubstring(step->startOffset, length, text::LineTerminator::Newline));
    };
    std::u16string word = read();
    if (word == u"as") {
        // `Catch e As`, `Event Saved As`
        read();
        word = read();
    } else if (word == u"new" || word == u"(") {
        word = read();
    }
    if (word == u"end") return Wanted::Block;
    if (word == u"event") return Wanted::Delegate;
    if (word == u"implements") return Wanted::Interface;
    return word == u"throw" || word == u"catch" ? Wanted::Exception : Wanted::Anything;
}

// The base order matters in the choice of words below: a word after `End` wins over any region,
// and the region over the start of a statement.
Ranking::Ranking(const CompletionTable& table, const DotNetContext& context, CaretToken before, Wanted wanted)
    : wanted(wanted), place(context.containingAstNode), project(context.project) {
    const CommonWords& words = table.commonWords;
    bool expectsValue = ExpectsValue(context, before);
    Region region = FindRegion(context, before);
    // Where a value has to follow, even the top level of a file is treated as code, so that
    // variables and members are offered early.
    if (region == Region::File && expectsValue) region = Region::Code;
    bool isBehindModifier = before == CaretToken::Keyword && context.location == DotNetContextLocation::None;
    commonWords = wanted == Wanted::Block                      ? words.behindEnd
                  : region == Region::File                     ? words.inFile
                  : region == Region::Parameters               ? words.ofParameters
                  : region == Region::Type && isBehindModifier ? words.behindModifier
                  : region == Region::Type                     ? words.inType
                  : BeginsStatement(context, before)           ? words.ofStatement
                                                               : words.inCode;
    // Compares where the lists lie, not what they contain: only the list for statements is subject
    // to the test for a `switch`.
    canBeCase = commonWords.data() != words.ofStatement.data() || IsInSwitch(place);
    // Narrower than expectsValue, which can also be true because of the token in front alone.
    needsValue = context.location == DotNetContextLocation::ExpressionStart;
    isImport = context.location == DotNetContextLocation::UsingDirectiveNamespace ||
               context.location == DotNetContextLocation::UsingDirectiveNamespaceOrType;
    areWordsFirst = region == Region::Parameters || !expectsValue;
    // Between the members of a type, values become likely only behind something like the `=` of a
    // field.
    areValuesLikely = wanted != Wanted::Block && region != Region::Parameters && (region != Region::Type || expectsValue);
}

int Ranking::Of(const ResolverResult& result) const {
    const TypeDefinition* type = result.type ? result.type->AsDefinition() : nullptr;
    switch (result.kind) {
        case ResolverResultKind::Parameter:
        case ResolverResultKind::Variable:
            // A variable inside its own declarator falls from 1000 to 9000, behind the types and
            // the common words.
            return RankOf(areValuesLikely && !IsBeingDeclared(result) ? Level::Variable : Level::RareWord);
        case ResolverResultKind::TypeMember: {
            if (!areValuesLikely) return RankOf(Level::RareWord);
            const TypeDefinition* owner = result.member->declaringType;
            bool isOfAll = owner && owner->name == u"Object" && owner->namespaceName == u"System";
            bool isMethod = result.member->kind == TypeMemberDefinitionKind::Method;
            // A method that returns nothing cannot supply the value, so it drops to the level of
            // the members of System.Object.
            if (needsValue && isMethod && IsVoid(result.member->returnType)) return RankOf(Level::MemberOfAll);
            // What is used most has a short name.
            size_t order = 2 * result.name.size() + size_t(isMethod) + (result.member->extensionType ? 200 : 0);
            // Length counts double, so being a method only breaks ties: the property `Count` gets
            // 4010, the method `Add` 4007. An extension method `Any` gets 4207, behind members
            // with names of up to a hundred letters.
            return RankOf(isOfAll ? Level::MemberOfAll : Level::Member, order);
        }
        case ResolverResultKind::Type: {
            if (type && IsWanted(*type)) return RankOf(Level::WantedType, result.name.size());
            // In VB, `String` is both.
            bool canBeWord = type && type->namespaceName == u"System";
            // The type then gets the same rank as the word, instead of a second, later one among
            // the types.
            if (canBeWord && IsCommon(result.name)) return OfWord(result.name);
            bool isOwn = type && type->assemblyName && project && *type->assemblyName == project->Name();
            // The level outweighs the length: a type of the project with twelve letters gets 6012,
            // a type from elsewhere with four letters 7004.
            return RankOf(isOwn ? Level::OwnType : Level::Type, result.name.size());
        }
        default:
            // In an import a namespace is what is asked for. Elsewhere the 5 added below holds it
            // back: `List` gets 7004, `System` 7011.
            if (isImport) return RankOf(Level::WantedType, result.name.size());
            // `Lis` is a list, and `Sys` is System.
            return RankOf(Level::Type, result.name.size() + 5);
    }
}

bool Ranking::IsWanted(const TypeDefinition& type) const {
    switch (wanted) {
        case Wanted::Anything:
        case Wanted::Block:
            return false;
        case Wanted::Delegate:
            return type.kind == TypeDefinitionKind::Delegate;
        case Wanted::Exception:
            // Goes by the end of the name alone; no base types are looked up.
            return type.name.ends_with(u"Exception");
        case Wanted::Interface:
            return type.kind == TypeDefinitionKind::Interface;
    }
    return false;
}

/// In `var line = li`, somebody means other lines.
bool Ranking::IsBeingDeclared(const ResolverResult& result) const {
    // Only a name that belongs to a variable declarator can match. The walk starts at the place
    // and has to arrive at that same declarator, so a variable from an earlier declaration is not
    // affected.
    const auto* declarator = result.declaredName ? result.declaredName->Parent() : nullptr;
    const auto* node = declarator && declarator->Id() == Id::VariableDeclarator ? place : nullptr;
    while (node && node != declarator) node = node->Parent();
    return node != nullptr;
}

// Compares exactly, so the lists have to hold the words in the case in which they are offered.
bool Ranking::IsCommon(std::u16string_view word) const {
    return std::ranges::find(commonWords, word) != commonWords.end();
}

int Ranking::OfWord(std::u16string_view word) const {
    // This is a position in the list and hides the field of the same name, which is a node.
    auto place = std::ranges::find(commonWords, word);
    bool isStray = !canBeCase && base::EqualsIgnoreCase(word, u"case");
    // `throw new`
    if (wanted == Wanted::Exception && needsValue && base::EqualsIgnoreCase(word, u"new")) return RankOf(Level::Asked);
    // `case` outside a `switch` is treated as if it were not on the list. `new` after `throw` has
    // been answered before this and needs no entry there.
    if (place == commonWords.end() || isStray) return RankOf(Level::RareWord);
    // The position in the list is the order: the third word gets 3002 where words come first, and
    // 5002 elsewhere.
    return RankOf(areWordsFirst ? Level::FirstWord : Level::Word, size_t(place - commonWords.begin()));
}

// The result is a view that owns nothing, so the text it points into has to outlive it.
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
        // Another case never excludes an item, even in a language that is case sensitive; it only
        // costs rank there.
        if (!hasSameCase && !base::EqualsIgnoreCase(start, text)) continue;
        bool isWritten = item->Text().size() == text.size() || InsertedText(*item) == text;
        // An item written in full gets -2, or -1 in another case; one without a rank also gets -1.
        // All of these precede the ranks from 0 upwards.
        auto ranked = base::As<RankedItem>(item);
        // `each` may be a snippet, and `Each` a word.
        int rank = isWritten && hasSameCase ? -2 : isWritten || !ranked ? -1 : ranked->Rank();
        // An item written in full but in another case ends at -1 + 10000 = 9999, still behind a
        // rare word in the right case at 9000.
        if (isCaseSensitive && !hasSameCase) rank += RankOf(Level::OtherCase);
        // On a tie the earlier item stays, so the order of the list decides.
        if (rank >= lowest) continue;
        lowest = rank;
        found = editor::CompletionSelection{item};
    }
    return found;
}

}  // namespace veltramond::languages::dotnet
