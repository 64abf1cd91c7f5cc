/*
 * Lexes from the first known place through a wanted range, keeps the tokens that touch it and cuts
 * the text into stretches that can be stored. Each round of Run lets the lexer skip as far as no
 * offset matters, compares the open scopes with a known place at that offset, may begin a new
 * stretch and passes one token to Collect. Behind the range it stops once earlier knowledge
 * applies again or the limit is reached, and End turns the begun points into the outcome. Points
 * and known places are walked forwards, so offsets must not decrease.
 */
#include "veltramond/text/lexing/lexers/stretch_lexer.h"

#include <algorithm>

namespace veltramond::text {
namespace {

/// Inside a line, resume points lie at least so far apart.
constexpr int32_t LongestStretch = 4000;
constexpr int32_t LongTokenLength = 2000;
constexpr int32_t MostTokensToExpect = 1000;

}  // namespace

// `places` must not be empty. Its front is read for `run` before `known` takes the vector over,
// which relies on the order in which the members are declared. The first point makes begun.back()
// valid from the start.
StretchLexer::StretchLexer(const base::Ref<LexingSession>& session, StringTree tree, const TextPosition& startPosition,
                           std::vector<ResumePoints::Place> places)
    : text(std::move(tree)),
      run(session, text, places.front().start, startPosition, places.front().scopeState),
      known(std::move(places)) {
    AddPoint({known.front().start, known.front().scopeState});
}

StretchLexer::Outcome StretchLexer::Run(const Options& options) {
    Outcome outcome;
    // Guesses three units a token: a range of 600 reserves 200 tokens, one of 30000 stops at 1000.
    outcome.tokens.reserve(static_cast<size_t>(std::clamp(options.range.Length() / 3, 0, MostTokensToExpect)));
    // As long as the text is known to hold the same tokens as before, it needs no new resume points.
    bool isKnown = known.front().status == ResumePoints::Status::Lexed;
    for (;;) {
        run.SkipUnmatched(NextOffsetOfInterest(run.Offset(), options));
        const Point here{run.Offset(), run.ScopeState()};
        const bool isBehindRange = here.offset >= options.range.endOffset;
        if (here.offset >= text.Length()) {
            Collect(run.Next(), here, options.range, outcome);
            return End(here, true, std::move(outcome));
        }
        bool canResume = here.offset > begun.back().offset && !run.IsBetweenLanguages();
        if (const ResumePoints::Place* place = KnownPlaceAt(here.offset); place && canResume) {
            AddPoint(here);
            canResume = false;
            bool isSame = place->scopeState == here.scopeState;
            // With equal scopes the old knowledge behind this place holds. With other scopes
            // lexing goes on to a later place, unless the limit is reached.
            if (isBehindRange && (isSame || here.offset >= options.limit)) return End(here, isSame, std::move(outcome));
            isKnown = isSame && place->status == ResumePoints::Status::Lexed;
        }
        // The stretch begun last holds the same tokens as before, so the outcome ends at its start
        // and leaves that stretch out.
        if (isBehindRange && isKnown) return End(begun.back(), true, std::move(outcome));
        if (isBehindRange && canResume && here.offset >= options.limit) return End(here, false, std::move(outcome));

        Token token = run.Next();
        bool endsLine = token.EndPosition().line > token.StartPosition().line;
        // A point may directly follow a long token, so that resuming need not read it again.
        // Otherwise the start of a token that crosses a line end needs the requested spacing, and
        // other places need 4000 units.
        int32_t spacing = here.offset == longTokenEnd ? 1 : endsLine ? options.spacing : LongestStretch;
        if (canResume && !isKnown && here.offset - begun.back().offset >= spacing) AddPoint(here);
        // Taken after AddPoint, so that a stretch beginning at this token also gets the token's
        // extent.
        begun.back().looked.Add(text.TakeExtent());
        Collect(token, here, options.range, outcome);
    }
}

StretchLexer::Outcome StretchLexer::End(const Point& end, bool isMatch, Outcome outcome) const {
    outcome.stretches = Stretches(end.offset);
    outcome.end = end;
    outcome.isMatch = isMatch;
    return outcome;
}

const ResumePoints::Place* StretchLexer::KnownPlaceAt(int32_t offset) {
    while (nextKnown < known.size() && known[nextKnown].start < offset) ++nextKnown;
    return nextKnown < known.size() && known[nextKnown].start == offset ? &known[nextKnown] : nullptr;
}

int32_t StretchLexer::NextOffsetOfInterest(int32_t offset, const Options& options) const {
    if (offset >= options.range.startOffset && offset < options.range.endOffset) return offset;
    int32_t next = offset < options.range.startOffset ? options.range.startOffset : std::max(options.limit, offset);
    // A token may have run past the known place. With that place at 70 and the offset at 80, the
    // clamp gives 80, and KnownPlaceAt moves on afterwards.
    return nextKnown < known.size() ? std::clamp(known[nextKnown].start, offset, next) : next;
}

void StretchLexer::Collect(const Token& token, const Point& start, const TextRange& range, Outcome& outcome) {
    if (run.HasLeftLanguage() && !outcome.tokens.empty())
        outcome.tokens.back().SetFlag(MergableLexerFlags::LanguageEnd, true);
    // The text of the token that ends a child language comes again, as the parent language reads it.
    if (token.HasFlag(MergableLexerFlags::ScopeStateTransitionEnd)) return;
    if (token.Length() >= LongTokenLength) {
        outcome.longTokens.push_back(token);
        longTokenEnd = token.EndOffset();
    }
    // The empty token at the end of a text of 10 starts at 10, so the test below would drop it for
    // the range 4 to 10. An empty range gets it only if the text is empty too.
    bool isAtDocumentEnd = token.Length() == 0 && range.endOffset == text.Length() &&
                           (range.startOffset < range.endOffset || text.Length() == 0);
    if (!isAtDocumentEnd && (token.StartOffset() >= range.endOffset || token.EndOffset() <= range.startOffset)) return;
    outcome.tokens.push_back(token);
    outcome.last = start;
}

std::vector<ResumePoints::Stretch> StretchLexer::Stretches(int32_t end) const {
    std::vector<ResumePoints::Stretch> result;
    for (size_t index = 0; index < begun.size() && begun[index].offset < end; ++index) {
        int32_t start = begun[index].offset;
        int32_t next = index + 1 < begun.size() ? std::min(begun[index + 1].offset, end) : end;
        const auto& looked = begun[index].looked;
        // Looks beyond the stretch are stored as distances: for a stretch from 120 to 200 that
        // looked from 118 through 205, they are 2 back and 5 ahead.
        result.push_back({next - start, ResumePoints::Status::Lexed, start - std::min(looked.from, start),
                          std::max(looked.through - next, 0), begun[index].scopeState});
    }
    return result;
}

}  // namespace veltramond::text
