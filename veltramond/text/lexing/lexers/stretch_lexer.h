#pragma once

#include "veltramond/text/lexing/lexers/lexing_run.h"
#include "veltramond/text/lexing/lexers/resume_points.h"
#include "veltramond/text/model/text_range.h"

#include <vector>

namespace veltramond::text {

/// Lexes a text from a resume point on and finds new ones on the way. Whoever asked stores them, so that nobody waits while
/// it works.
class StretchLexer {
public:
    struct Options {
        /// The tokens of this range are wanted; lexing goes on at least to its end.
        TextRange range;
        /// Behind the range it looks for a resume point that still holds: up to the first one behind this offset.
        int32_t limit = 0;
        /// New resume points lie at least so far apart.
        int32_t spacing = 1;
    };
    /// The start of a token, and the scopes that are open there.
    struct Point {
        int32_t offset = 0;
        const LexicalScopeStateNode* scopeState = nullptr;
    };
    struct Outcome {
        std::vector<Token> tokens;
        /// The start of the last token.
        Point last;
        /// Those that are better remembered than lexed again.
        std::vector<Token> longTokens;
        /// What was found out about the text from the start to `end`.
        std::vector<ResumePoints::Stretch> stretches;
        Point end;
        /// What was known of the text behind `end` still holds.
        bool isMatch = false;
    };

    /// The first place is the one to begin with; the known ones behind it follow.
    StretchLexer(const base::Ref<LexingSession>& session, StringTree text, const TextPosition& startPosition,
                 std::vector<ResumePoints::Place> known);

    Outcome Run(const Options& options);

private:
    /// A stretch that begins at a point, and how far its tokens have looked.
    struct Begun : Point {
        LexerText::Extent looked;
    };

    Outcome End(const Point& end, bool isMatch, Outcome outcome) const;
    const ResumePoints::Place* KnownPlaceAt(int32_t offset);
    /// How far nobody wants to hear of single tokens.
    int32_t NextOffsetOfInterest(int32_t offset, const Options& options) const;
    void AddPoint(const Point& point) { begun.push_back({point, {}}); }
    void Collect(const Token& token, const Point& start, const TextRange& range, Outcome& outcome);
    std::vector<ResumePoints::Stretch> Stretches(int32_t end) const;

    LexerText text;
    LexingRun run;
    std::vector<ResumePoints::Place> known;
    size_t nextKnown = 1;
    std::vector<Begun> begun;
    int32_t longTokenEnd = -1;
};

}  // namespace veltramond::text
