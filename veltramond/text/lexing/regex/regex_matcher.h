#pragma once

#include "veltramond/text/lexing/regex/match_type.h"
#include "veltramond/text/lexing/regex/regex_code.h"
#include "veltramond/text/model/text_run_source.h"

#include <cstdint>
#include <memory>
#include <stop_token>

namespace veltramond::text {

/// Where a pattern or one of its groups matched.
struct RegexMatch {
    MatchType type = MatchType::NoMatch;
    int32_t start = -1;
    int32_t end = -1;

    explicit operator bool() const { return type != MatchType::NoMatch; }
};

/// Runs compiled patterns over one text. It holds the state of a match, so each thread needs its own; make one per text, not
/// one per match.
class RegexMatcher {
public:
    /// The text must outlive the matcher.
    explicit RegexMatcher(TextRunSource& text);
    ~RegexMatcher();
    RegexMatcher(const RegexMatcher&) = delete;

    /// The match that starts exactly at the offset, for lexers: a match of no characters is none, since it would not bring
    /// them forward, and neither is one that goes beyond all limits, since any text must be lexed.
    RegexMatch Match(const RegexCode& code, int32_t offset);

    /// The first match that starts at one of the offsets from `first` to `last` and ends at `limit` or before. It may be
    /// empty.
    RegexMatch FindNext(const RegexCode& code, int32_t first, int32_t last, int32_t limit);
    /// The same, trying the offsets from `last` down to `first`.
    RegexMatch FindPrevious(const RegexCode& code, int32_t first, int32_t last, int32_t limit);

    /// Where a capturing group took part in the last match that was found. Groups count from 1.
    RegexMatch Capture(int group) const;

    /// Looked at now and then inside a match, which then ends with an OperationCanceledException.
    void SetCancellation(std::stop_token token);
    /// How many steps the searches from now on may take together before they end with an InvalidRegexPatternException. A
    /// step is one failed attempt, or a few characters read.
    void SetStepLimit(int64_t steps);

private:
    class Machine;
    std::unique_ptr<Machine> machine;
};

}  // namespace veltramond::text
