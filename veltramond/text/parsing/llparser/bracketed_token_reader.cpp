/*
 * Reads a whole text through its lexer into a list of tokens and pairs the brackets while the list
 * grows. Initialize runs ReadAll, which hands each token to the virtual Read; what that passes on
 * to Add goes through OpenBrackets, which keeps a stack of open brackets and writes partners and
 * enclosing brackets into the entries by their place. OpenBrackets exists only during ReadAll, so
 * Add, OpenId and the alternatives work only until then. Afterwards the list stays as it is, and
 * looking ahead or skipping is a matter of comparing places.
 */
#include "veltramond/text/parsing/llparser/bracketed_token_reader.h"

#include "veltramond/text/lexing/lexers/mergable_lexer_coordinator.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <algorithm>

namespace veltramond::text::parsing {

/// The brackets that are open where the list ends. Unfinished code may leave very many of them, and close others that were
/// never opened: neither costs a search.
class BracketedTokenReader::OpenBrackets {
public:
    OpenBrackets(std::vector<Entry>& tokens, const TokenKinds& kinds)
        : tokens(tokens), kinds(kinds), depths(kinds.PairCount()) {}

    /// Gives the next token its place among the brackets.
    void Add(Entry token) {
        TokenKind kind = kinds[token.id];
        int32_t place = int32_t(tokens.size());
        if (kind.role == TokenKind::Closing) {
            token.partner = Close(kind.pair);
            if (token.partner >= 0) {
                tokens[size_t(token.partner)].partner = place;
            } else {
                token.id = TokenIdProviderBase::Invalid;
                ++strayCount;
            }
        }
        // Stands before the call of Open, so that an opening bracket gets the one around it and
        // not itself. In "{ ( a ) }" the "(" has 0 as its opening, while "a" and ")" have 1.
        token.opening = token.partner >= 0 ? token.partner : open.empty() ? -1 : open.back().place;
        tokens.push_back(token);
        if (kind.role == TokenKind::Opening) Open(place, kind.pair);
    }

    int32_t InnermostId() const {
        return open.empty() ? TokenIdProviderBase::Invalid : tokens[size_t(open.back().place)].id;
    }

    // The block itself stays open: with five open brackets and the innermost block at depth 3, two
    // are popped.
    void GiveUpInBlock() {
        while (Depth() > BlockDepth()) Pop();
    }

    void BeginAlternative() { alternatives.push_back({int32_t(tokens.size()), closed.size(), strayCount}); }

    // The alternative is popped first, so that Pop measures against the one around it. The
    // alternative's own brackets began behind that start, too, and are therefore not noted in
    // `closed`.
    bool EndAlternative(AlternativeUse use) {
        auto [start, closedCount, strays] = alternatives.back();
        alternatives.pop_back();
        auto hasOwn = [&] { return !open.empty() && open.back().place >= start; };
        bool isComplete = closed.size() == closedCount && strayCount == strays && !hasOwn();
        if (use == AlternativeUse::Always || (use == AlternativeUse::IfComplete && isComplete)) {
            // To an alternative around it, only those matter that were opened before that.
            int32_t outerStart = alternatives.empty() ? 0 : alternatives.back().start;
            auto isInside = [outerStart](const Bracket& bracket) { return bracket.place >= outerStart; };
            closed.erase(std::remove_if(closed.begin() + ptrdiff_t(closedCount), closed.end(), isInside), closed.end());
            return isComplete;
        }
        while (hasOwn()) Pop();
        // Its own brackets must be off the stack by now. The bracket noted last was the outermost,
        // so going from the back restores the old order, and Open finds the right depths again.
        for (; closed.size() > closedCount; closed.pop_back()) {
            tokens[size_t(closed.back().place)].partner = -1;
            Open(closed.back().place, closed.back().pair);
        }
        tokens.resize(size_t(start));
        return isComplete;
    }

    /// What stands in a bracket that nobody has closed stands in the next one around it.
    void End() {
        // One step for each token is enough, because an opening bracket stands before all that it
        // encloses and is corrected already. In "{ ( a }" the "a" first has 1 as its opening;
        // nobody closes that, so it gets 0.
        for (Entry& token : tokens) {
            if (token.opening < 0) continue;
            const Entry& opening = tokens[size_t(token.opening)];
            if (opening.partner < 0) token.opening = opening.opening;
        }
    }

private:
    // Depths count from 1, so that 0 can mean none.
    struct Bracket {
        int32_t place;
        int32_t pair;
        /// How deep the next one of its pair stands, further out.
        int32_t outerDepth;
        /// How deep the innermost block stands, which may be this one.
        int32_t blockDepth;
    };
    struct Alternative {
        int32_t start;
        size_t closedCount;
        int32_t strayCount;
    };

    int32_t Depth() const { return int32_t(open.size()); }
    int32_t BlockDepth() const { return open.empty() ? 0 : open.back().blockDepth; }

    void Open(int32_t place, int32_t pair) {
        bool isBlock = kinds.IsBlock(pair);
        int32_t& depth = depths[size_t(pair)];
        // Keeps the old depth of the pair before the next line overwrites it, so that Pop can
        // restore it without a search. With braces as blocks, the second "(" in "( { (" stands at
        // depth 3, with outerDepth 1 and blockDepth 2.
        open.push_back({place, pair, depth, isBlock ? Depth() + 1 : BlockDepth()});
        depth = Depth();
    }

    int32_t Close(int32_t pair) {
        int32_t depth = depths[size_t(pair)];
        // Only the end of a block may drop other blocks on its way. With braces as blocks, the ")"
        // in "( { )" finds its partner at depth 1, below the block at 2, and is a stray one; in "{
        // ( }" the brace drops the "(".
        bool canReach = kinds.IsBlock(pair) || depth > BlockDepth();
        if (depth == 0 || !canReach) return -1;
        while (Depth() > depth) Pop();
        int32_t place = open.back().place;
        Pop();
        return place;
    }

    void Pop() {
        const Bracket& bracket = open.back();
        depths[size_t(bracket.pair)] = bracket.outerDepth;
        // Dropped brackets are noted like closed ones, since EndAlternative must put both back if
        // it takes the alternative out.
        if (!alternatives.empty() && bracket.place < alternatives.back().start) closed.push_back(bracket);
        open.pop_back();
    }

    std::vector<Entry>& tokens;
    const TokenKinds& kinds;
    std::vector<Bracket> open;
    /// How deep the innermost open bracket of each pair stands; 0 where there is none.
    std::vector<int32_t> depths;
    int32_t strayCount = 0;
    std::vector<Alternative> alternatives;
    /// Brackets that were opened before an alternative and closed in it.
    std::vector<Bracket> closed;
};

// The text is not read here but in Initialize: a constructor of the base class would not reach a
// language's override of Read.
BracketedTokenReader::BracketedTokenReader(ITextBufferReader& reader, base::Ref<IMergableLexer> lexer,
                                           const TokenKinds& kinds)
    : TokenReaderBase(reader), lexer(std::move(lexer)), kinds(kinds) {}

// Defined here because the unique_ptr needs the complete OpenBrackets to delete it.
BracketedTokenReader::~BracketedTokenReader() = default;

// Reading the text

void BracketedTokenReader::Initialize() {
    // Comes first, as GetNextToken and GetLookAheadToken answer from the list.
    ReadAll();
    TokenReaderBase::Initialize();
}

void BracketedTokenReader::ReadAll() {
    constexpr int32_t UsualTokenLength = 4;
    tokens.reserve(size_t(Reader().Length() / UsualTokenLength) + 16);
    openBrackets = std::make_unique<OpenBrackets>(tokens, kinds);
    TextPosition start = Reader().Position();
    // The reader may stand within a line, so the column is taken off to get the line's start.
    lines.push_back({Reader().Offset() - start.character, start.line});
    MergableLexerCoordinator coordinator(Reader(), lexer);
    for (int32_t count = 0; LastId() != TokenIdProviderBase::DocumentEnd; ++count) {
        if (count % TokensBetweenChecks == 0) CheckRequest();
        const text::Token token = coordinator.GetNextToken();
        TextPosition end = token.EndPosition();
        // Blanks count here, too, before Read drops them. A token that ends at offset 120 in
        // column 5 gives a line that starts at 115.
        if (end.line > lines.back().index) lines.push_back({token.EndOffset() - end.character, end.line});
        Read(token);
        // A language may have set aside the rest of its text.
        bool isEndMissing = token.Id() == TokenIdProviderBase::DocumentEnd && LastId() != token.Id();
        // The loop stops only at a DocumentEnd in the list, and At relies on it as the last entry.
        if (isEndMissing) Add(token.Id(), token.StartOffset(), 0);
    }
    // LineAt compares with the start of the next line, and for the last real line this entry
    // provides it.
    lines.push_back({INT32_MAX, 0});
    openBrackets->End();
    openBrackets = nullptr;
}

void BracketedTokenReader::Read(const text::Token& token) {
    if (!kinds.IsBlank(token.Id())) Add(token.Id(), token.StartOffset(), token.Length());
}

void BracketedTokenReader::Add(int32_t id, int32_t startOffset, int32_t length) {
    openBrackets->Add({startOffset, length, id});
}

int32_t BracketedTokenReader::OpenId() const {
    return openBrackets->InnermostId();
}

void BracketedTokenReader::GiveUpBrackets() {
    openBrackets->GiveUpInBlock();
}

void BracketedTokenReader::Clear() {
    tokens.clear();
    // The old object holds places in the list that is now empty. Alternatives that were begun are
    // forgotten with it.
    openBrackets = std::make_unique<OpenBrackets>(tokens, kinds);
}

void BracketedTokenReader::BeginAlternative() {
    openBrackets->BeginAlternative();
}

bool BracketedTokenReader::EndAlternative(AlternativeUse use) {
    return openBrackets->EndAlternative(use);
}

// Looking at the list

const BracketedTokenReader::Entry& BracketedTokenReader::At(int32_t place) const {
    static constexpr Entry None;
    // Needs a list that is not empty. None has the id Invalid and no partner, so callers may pass
    // on a -1 from PartnerOf or OpeningAround.
    return place < 0 ? None : tokens[std::min(size_t(place), tokens.size() - 1)];
}

text::Token BracketedTokenReader::TokenAt(int32_t place) const {
    static_assert(sizeof(Entry) <= 24, "large texts have millions of tokens");
    if (place < 0) return {};
    const Entry& token = At(place);
    int32_t endOffset = token.startOffset + token.length;
    const Line &line = LineAt(token.startOffset), &endLine = LineAt(endOffset);
    return {token.startOffset,
            token.length,
            {line.index, token.startOffset - line.startOffset},
            {endLine.index, endOffset - endLine.startOffset},
            MergableLexerFlags::None,
            nullptr,
            {*lexer->DefaultLexicalState(), token.id}};
}

const BracketedTokenReader::Line& BracketedTokenReader::LineAt(int32_t offset) const {
    auto holds = [offset](const Line* line) { return line->startOffset <= offset && offset < line[1].startOffset; };
    const Line* line = &lines[knownLine];
    if (holds(line)) return *line;
    // Most are asked for in their order.
    if (knownLine + 2 < lines.size() && holds(line + 1)) return lines[++knownLine];
    // The offset must not lie before the first line. With lines from 0, 20 and 45, offset 30 finds
    // the one from 45, and the one before it is the answer.
    knownLine = size_t(std::ranges::upper_bound(lines, offset, {}, &Line::startOffset) - lines.begin()) - 1;
    return lines[knownLine];
}

int32_t BracketedTokenReader::Behind(int32_t place) const {
    const Entry& token = At(place);
    bool isUnclosed = token.partner < 0 && kinds.IsOpening(token.id);
    // A closing bracket has its partner before it and other tokens have -1, so for both the
    // maximum is the place itself.
    return isUnclosed ? Count() - 1 : std::max(place, token.partner) + 1;
}

bool BracketedTokenReader::AreNext(std::initializer_list<int32_t> tokenIds) {
    return std::ranges::all_of(tokenIds, [this, place = Place()](int32_t id) mutable { return IdAt(place++) == id; });
}

// Skipping

void BracketedTokenReader::SkipThrough(int32_t place) {
    while (Place() <= place && !IsAtEnd()) Advance();
}

bool BracketedTokenReader::SkipPart() {
    TokenKind kind = kinds[LookAheadToken().Id()];
    bool isBlockEnd = kind.role == TokenKind::Closing && kinds.IsBlock(kind.pair);
    if (isBlockEnd || IsAtEnd()) return false;
    // An opening bracket that nobody closes has no partner and is consumed alone, as is a closing
    // one that ends no block.
    SkipThrough(std::max(Place(), PartnerOf(Place())));
    return true;
}

bool BracketedTokenReader::SkipTo(std::initializer_list<int32_t> tokenIds) {
    // Pairs are skipped as a whole, so that a search for ";" in "a ( ; ) ;" stops at the second
    // one. The token found is not consumed; after a false answer, the parts skipped stay consumed.
    while (std::ranges::find(tokenIds, LookAheadToken().Id()) == tokenIds.end())
        if (!SkipPart()) return false;
    return true;
}

bool BracketedTokenReader::SkipThroughEndOf(int32_t openingId) {
    // End has left only closed pairs here, or -1, so an opening that is found has a partner to
    // skip to. With "c" next in "( a b c )", both "c" and ")" are consumed.
    int32_t opening = OpeningAround(Place());
    if (IdAt(opening) != openingId) return false;
    SkipThrough(PartnerOf(opening));
    return true;
}

}  // namespace veltramond::text::parsing
