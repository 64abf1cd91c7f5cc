/*
 * Turns an ordered list of patterns into matchers and tries them at the text's position.
 * Neighbouring patterns share an automaton where possible, and the others get regex code of their
 * own. The parts are stored in pattern order, so the first part that matches also holds the first
 * pattern that wins. Collecting classes has to come before building, which empties the pattern
 * nodes.
 */
#include "text/lexing/lexers/lexical_pattern_list.h"

#include <algorithm>

namespace veltramond::text {

// A pattern that cannot join the instructions keeps mayHoldLineFeed at true, the cautious answer.
// One that joins is the last there, hence the index PatternCount() - 1.
void LexicalPatternList::CollectClasses(CharClassTable& classes) {
    PatternInstructions instructions(classes);
    for (LexicalPattern& pattern : patterns)
        if (instructions.Add(pattern.node))
            pattern.mayHoldLineFeed = instructions.MayHoldLineFeed(instructions.PatternCount() - 1);
}

void LexicalPatternList::Build(CharClassTable& classes, const CharPartition& partition) {
    BuildParts(0, patterns.size(), classes, partition);
    // The matchers no longer need the nodes, and clearing them means that a list can be built only
    // once.
    for (LexicalPattern& pattern : patterns) pattern.node = RegexNode();
}

// Takes the longest run of patterns that the instructions accept, then the refused one alone, and
// goes on behind it. If only pattern 2 of five is refused, the parts cover 0 to 1, 2, and 3 to 4.
void LexicalPatternList::BuildParts(size_t first, size_t last, CharClassTable& classes, const CharPartition& partition) {
    while (first < last) {
        PatternInstructions instructions(classes);
        size_t next = first;
        while (next < last && instructions.Add(patterns[next].node)) ++next;
        if (next > first) BuildAutomaton(instructions, first, classes, partition);
        if (next < last) {
            parts.push_back({next, nullptr, RegexCode(patterns[next].node)});
            ++next;
        }
        first = next;
    }
}

// When no automaton comes of a run, the run is halved and each half tried again: five patterns
// become two and three. A single pattern falls back to regex code, which ends the recursion.
void LexicalPatternList::BuildAutomaton(const PatternInstructions& instructions, size_t first, CharClassTable& classes,
                                        const CharPartition& partition) {
    size_t count = instructions.PatternCount();
    if (auto automaton = LexicalAutomaton::Build(instructions, partition)) {
        parts.push_back({first, std::move(automaton), std::nullopt});
    } else if (count == 1) {
        parts.push_back({first, nullptr, RegexCode(patterns[first].node)});
    } else {
        BuildParts(first, first + count / 2, classes, partition);
        BuildParts(first + count / 2, first + count, classes, partition);
    }
}

bool LexicalPatternList::CanStartWith(char16_t unit) const {
    // A failed list answers true for every character, so that a caller who asks here first still
    // goes on to MatchNext and gets the exception.
    return failure || std::any_of(parts.begin(), parts.end(), [unit](const Part& part) {
               return part.automaton ? part.automaton->CanStartWith(unit) : part.code->FirstCharacters().Contains(unit);
           });
}

LexicalPatternList::Match LexicalPatternList::MatchNext(LexerText& text) const {
    if (failure) std::rethrow_exception(failure);
    Match match;
    for (const Part& part : parts) {
        if (part.automaton) {
            auto found = text.Match(*part.automaton);
            if (found.pattern < 0) continue;
            // The automaton counts patterns from the start of its part: pattern 1 in a part that
            // begins at 3 is pattern 4 of the list. The result points into the list and is valid
            // only as long as the list is.
            match = {&patterns[part.firstPattern + found.pattern], found.end, MatchType::ExactMatch};
        } else {
            RegexMatch found = text.Match(*part.code);
            if (!found) continue;
            match = {&patterns[part.firstPattern], found.end, MatchType::ExactMatch};
        }
        const std::u16string& exactText = match.pattern->exactText;
        // The pattern has matched already; a difference from the exact spelling only lowers the
        // match to a loose one.
        if (!exactText.empty() && !text.IsNext(exactText)) match.type = MatchType::LooseMatch;
        return match;
    }
    return match;
}

}  // namespace veltramond::text
