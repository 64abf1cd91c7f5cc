/*
 * Prepares an ordered list of patterns and finds the first of them that matches where a text
 * stands. CollectClasses goes first, as it decides whether the list can be built at all; Build
 * then puts patterns into automata where it can and gives the rest a matcher of their own. A list
 * with incomplete patterns keeps its nodes, from which Complete makes one that can match.
 * MatchNext asks the automata first, then the single patterns that stand before what was found.
 */
#include "veltramond/text/lexing/lexers/lexical_pattern_list.h"

#include "veltramond/text/lexing/regex/regex_analysis.h"

#include <algorithm>
#include <numeric>

namespace veltramond::text {

void LexicalPatternList::CollectClasses(CharClassTable& classes) {
    needsRemembered =
        !std::ranges::all_of(patterns, [](const LexicalPattern& pattern) { return pattern.node.IsComplete(); });
    if (needsRemembered) return;
    PatternInstructions instructions(classes);
    // A pattern that cannot be added keeps `mayHoldLineFeed` true, the cautious default.
    for (LexicalPattern& pattern : patterns)
        if (instructions.Add(pattern.node))
            pattern.mayHoldLineFeed = instructions.MayHoldLineFeed(instructions.PatternCount() - 1);
}

void LexicalPatternList::Build(CharClassTable& classes, const CharPartition& partition) {
    if (needsRemembered) return;
    Indices all(patterns.size());
    std::iota(all.begin(), all.end(), 0);
    BuildGroup(all, classes, partition);
    SortSingles();
    // Each pattern now lives in an automaton or a single. Lists that need remembered text returned
    // above and keep their nodes for Complete.
    for (LexicalPattern& pattern : patterns) pattern.node = RegexNode();
}

void LexicalPatternList::AddSingle(size_t index, const RegexNode& node) {
    RegexText start = LeadingTextOf(node);
    // An empty start switches the quick check in CanMatch off, since other spellings may match as
    // well.
    if (start.caseSensitivity != CaseSensitivity::Sensitive) start.characters.clear();
    bool isAtLineStart =
        node.GetKind() == RegexNode::Kind::Concatenation && node.Child().GetKind() == RegexNode::Kind::LineStart;
    singles.push_back({index, RegexCode(node), std::move(start.characters), isAtLineStart});
}

void LexicalPatternList::SortSingles() {
    // BuildGroup can add singles out of order, and bits go by position, so sorting comes first.
    // From the 64th on, all share the last bit.
    std::ranges::sort(singles, {}, &Single::pattern);
    for (size_t index = 0; index < singles.size(); ++index)
        for (char16_t unit = 0; unit < singlesByStart.size(); ++unit)
            if (singles[index].code.FirstCharacters().Contains(unit)) singlesByStart[unit] |= BitOf(index);
}

bool LexicalPatternList::Single::CanMatch(LexerText& text) const {
    return (!isAtLineStart || text.IsAtLineStart()) && (start.empty() || text.IsNext(start));
}

/// Patterns that are too much for one automaton are divided among several.
void LexicalPatternList::BuildGroup(const Indices& indices, CharClassTable& classes, const CharPartition& partition) {
    PatternInstructions instructions(classes);
    Indices together;
    for (size_t index : indices) {
        if (instructions.Add(patterns[index].node)) {
            together.push_back(index);
        } else {
            AddSingle(index, patterns[index].node);
        }
    }
    if (together.empty()) return;
    if (auto automaton = LexicalAutomaton::Build(instructions, partition)) {
        groups.push_back({std::move(together), std::move(automaton)});
    } else if (together.size() == 1) {
        AddSingle(together.front(), patterns[together.front()].node);
    } else {
        // The left half adds its groups first, which keeps them in pattern order. Five patterns
        // give parts of 2 and 3; neither part is empty, so the splitting ends.
        auto middle = together.begin() + together.size() / 2;
        BuildGroup({together.begin(), middle}, classes, partition);
        BuildGroup({middle, together.end()}, classes, partition);
    }
}

LexicalPatternList LexicalPatternList::Complete(const std::u16string& remembered) const {
    LexicalPatternList result;
    result.failure = failure;
    result.patterns = patterns;
    // Each pattern becomes a single one, so the result can match without CollectClasses and Build.
    for (size_t index = 0; index < patterns.size(); ++index)
        result.AddSingle(index, patterns[index].node.Complete(remembered));
    result.SortSingles();
    return result;
}

// A failed list says yes to each character, so a caller that asks here first still gets to
// MatchNext, which throws.
bool LexicalPatternList::CanStartWith(char16_t unit) const {
    return failure ||
           std::ranges::any_of(groups, [unit](const Group& group) { return group.automaton->CanStartWith(unit); }) ||
           std::ranges::any_of(singles,
                               [unit](const Single& single) { return single.code.FirstCharacters().Contains(unit); });
}

LexicalPatternList::Match LexicalPatternList::MatchNext(LexerText& text) const {
    if (failure) std::rethrow_exception(failure);
    if (patterns.empty()) return {};
    constexpr size_t none = SIZE_MAX;
    size_t first = none;
    int32_t end = 0;
    // Groups hold ascending parts of the list, so the first group that matches has the earliest of
    // all grouped patterns.
    for (const Group& group : groups) {
        auto found = text.Match(*group.automaton);
        if (found.pattern < 0) continue;
        first = group.patterns[found.pattern];
        end = found.end;
        break;
    }
    uint64_t candidates = 0;
    if (!singles.empty()) {
        const char16_t start = text.Next();
        candidates = start < singlesByStart.size() ? singlesByStart[start] : UINT64_MAX;
    }
    for (size_t index = 0; candidates && index < singles.size(); ++index) {
        const Single& single = singles[index];
        // With a group match at pattern 5, single 2 is still tried, while single 7 ends the loop.
        if (single.pattern > first) break;
        if (!(candidates & BitOf(index)) || !single.CanMatch(text)) continue;
        RegexMatch found = text.Match(single.code);
        if (!found) continue;
        first = single.pattern;
        end = found.end;
        break;
    }
    if (first == none) return {};
    const LexicalPattern& pattern = patterns[first];
    bool isExact = pattern.exactText.empty() || text.IsNext(pattern.exactText);
    // The pointer leads into `patterns` and holds only as long as this list lives unchanged.
    return {&pattern, end, isExact ? MatchType::ExactMatch : MatchType::LooseMatch};
}

}  // namespace veltramond::text
