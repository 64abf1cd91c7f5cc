/*
 * Turns the tree of a mask into a graph of places and holds texts against it. The constructor
 * builds the graph backwards from its end and then measures how many characters each place is
 * still away from that end. Match sends a Run along all ways at once. If one of them can stop
 * where the Run ended, that is a full match; otherwise CreatePrompts works out what is still to be
 * written, and the way that leaves the least is chosen. Places name each other by index, and
 * nothing changes the graph after construction.
 */
#include "veltramond/editboxes/mask/mask_regex_code.h"

#include "veltramond/editboxes/string_resources.h"
#include "veltramond/text/lexing/regex/regex_node.h"

#include <algorithm>
#include <optional>

namespace veltramond::editboxes {

// --- Building

MaskRegexCode::MaskRegexCode(const MaskNode& mask, CaseSensitivity caseSensitivity, char16_t promptChar)
    : caseSensitivity(caseSensitivity), promptChar(promptChar) {
    // The empty Place is the end and gets index 0. It must be there first, since each part is
    // built with the index of what follows it.
    start = Build(mask, Add({}), 0);
    MeasureDistances();
}

int MaskRegexCode::Add(Place place) {
    // Counted repetitions copy their body and nested ones multiply: (a{200}){200} would need
    // 40,000 places and fails here instead.
    constexpr size_t MostPlaces = 20'000;
    if (places.size() >= MostPlaces) throw text::InvalidRegexPatternException(SR::GetString(SRName::ExRegexTooLarge));
    places.push_back(std::move(place));
    return static_cast<int>(places.size()) - 1;
}

// Returns the place where the node begins; next is where its last character leads.
int MaskRegexCode::Build(const MaskNode& node, int next, int depth) {
    using Kind = Place::Kind;
    switch (node.kind) {
        case MaskNode::Kind::Literal:
            return Add({.kind = Kind::Literal, .literal = node.literal, .next = next, .depth = depth});
        case MaskNode::Kind::Class:
            classes.push_back({node.accepted, node.written});
            return Add(
                {.kind = Kind::Class, .classIndex = static_cast<int>(classes.size()) - 1, .next = next, .depth = depth});
        case MaskNode::Kind::Sequence:
            // Backwards, so that each part finds its successor already built. An empty sequence
            // adds nothing and answers next.
            for (auto child = node.children.rbegin(); child != node.children.rend(); ++child)
                next = Build(*child, next, depth);
            return next;
        case MaskNode::Kind::Alternation: {
            Place fork{.kind = Kind::Fork, .depth = depth};
            // All alternatives lead to the same next. Their order is kept, because a Run prefers
            // the earlier one.
            for (const auto& child : node.children) fork.ways.push_back(Build(child, next, depth + 1));
            return Add(std::move(fork));
        }
        case MaskNode::Kind::Quantifier:
            break;
    }
    const MaskNode& body = node.children[0];
    auto fork = [&] { return Add({.kind = Kind::Fork, .isRepetition = true, .depth = depth}); };
    int end = next;
    if (node.maximum == MaskNode::Unbounded) {
        // The fork is added before its body, which has to lead back to it. Its ways are filled in
        // afterwards, by index, since Build may make the vector move its contents. Going on stands
        // first and leaving last; FindReached and CreatePrompts rely on that order.
        next = fork();
        int again = Build(body, next, depth);
        places[next].ways = {again, end};
    } else {
        // Each optional copy can be left straight for the end: a{2,4} becomes aa(a(a)?)?, with two
        // forks here and two more copies below.
        for (int i = node.minimum; i < node.maximum; ++i) {
            int again = Build(body, next, depth);
            next = fork();
            places[next].ways = {again, end};
        }
    }
    for (int i = 0; i < node.minimum; ++i) next = Build(body, next, depth);
    return next;
}

void MaskRegexCode::MeasureDistances() {
    // Stands for a distance not known yet. The + 1 below still fits into an int, and min keeps it
    // from growing.
    constexpr int Far = 1 << 30;
    for (auto& place : places) place.distance = place.kind == Place::Kind::End ? 0 : Far;
    // Ways lead to places that were built earlier, but for the loops.
    for (bool hasChanged = true; hasChanged;) {
        hasChanged = false;
        for (auto& place : places) {
            int distance = place.distance;
            if (place.next >= 0) distance = std::min(Far, places[place.next].distance + 1);
            for (int way : place.ways) distance = std::min(distance, places[way].distance);
            // Distances only shrink, so at some point a pass changes nothing and the loop ends.
            hasChanged |= distance != place.distance;
            place.distance = distance;
        }
    }
}

// --- Characters

bool MaskRegexCode::Accepts(const Place& place, char16_t unit) const {
    // Comes first, so that a Run stops at a prompt even where a class or a literal would take that
    // character.
    if (unit == promptChar) return false;
    if (place.kind == Place::Kind::Class) return classes[place.classIndex].accepted.Contains(unit);
    if (unit == place.literal) return true;
    return caseSensitivity != CaseSensitivity::Sensitive && base::ToUpper(unit) == base::ToUpper(place.literal);
}

char16_t MaskRegexCode::Coerce(const Place& place, char16_t unit) const {
    if (caseSensitivity != CaseSensitivity::AutoCorrect) return unit;
    if (place.kind == Place::Kind::Literal) return place.literal;
    if (classes[place.classIndex].written.Contains(unit)) return unit;
    // The unit was accepted but is not written like this, so the other case is tried. For [A-Z],
    // "a" becomes "A"; for [a-z], "A" is its own upper case already and becomes "a".
    char16_t upper = base::ToUpper(unit);
    return upper != unit ? upper : base::ToLower(unit);
}

// --- Matching

/// All ways through the mask over one text.
class MaskRegexCode::Run {
public:
    // Makes one more turn after the last character taken. So longest and length describe the ways
    // just before the first character that none of them took, or at the end of the text, and
    // isSure also has an entry for the offset where writing would go on.
    Run(const MaskRegexCode& code, std::u16string_view text) : code(code), visited(code.places.size(), -1) {
        ways = {{code.start, 0, -1}};
        for (int offset = 0; !ways.empty(); ++offset) {
            longest = ways;
            length = offset;
            FindReached(offset);
            ways.clear();
            if (offset < static_cast<int>(text.size())) Take(text[offset]);
        }
    }

    /// The ways that reach furthest, the first choice first.
    std::vector<Way> longest;
    int length = 0;

    // Distance 0 means that the end can be reached without another character, also through forks.
    // The pointer leads into longest and lives no longer than the Run.
    const Way* FindComplete() const {
        auto isComplete = [&](const Way& way) { return code.places[way.place].distance == 0; };
        auto way = std::ranges::find_if(longest, isComplete);
        return way == longest.end() ? nullptr : &*way;
    }

    std::u16string TextOf(const Way& way) const {
        std::u16string result;
        // Steps link backwards, so that ways with the same beginning share it. The text is
        // therefore collected from its end.
        for (int step = way.lastStep; step >= 0; step = steps[step].former) result += steps[step].coerced;
        return {result.rbegin(), result.rend()};
    }

    std::vector<int> LiteralsOf(const Way& way) const {
        std::vector<int> offsets;
        // Every way in longest has taken exactly length characters, so the offsets can be counted
        // down from there. They are returned ascending, as binary searches over them need.
        int offset = length;
        for (int step = way.lastStep; step >= 0; step = steps[step].former) {
            --offset;
            // In cat|cow the "c" is the mask's own, but the "a" of "ca" is not, because "o" was
            // open at that offset too.
            if (steps[step].isLiteral && IsSure(offset)) offsets.push_back(offset);
        }
        return {offsets.rbegin(), offsets.rend()};
    }

    /// Whether all ways that were open at an offset wanted the same character there.
    bool IsSure(int offset) const { return offset >= static_cast<int>(isSure.size()) || isSure[offset]; }

private:
    struct Reached {
        int place;
        int lastStep;
        bool isBehindChoice;
    };

    /// Follows the forks, the first way of each first, to all places that take a character.
    void FindReached(int offset) {
        reached.clear();
        for (const auto& way : ways) {
            std::vector<Reached> open{{way.place, way.lastStep, false}};
            while (!open.empty()) {
                Reached next = open.back();
                open.pop_back();
                // At each offset only the first arrival at a place counts. That keeps the
                // preferred way, limits the work to the size of the mask and ends loops whose body
                // can be empty.
                if (std::exchange(visited[next.place], offset) == offset) continue;
                const Place& place = code.places[next.place];
                if (place.kind == Place::Kind::Fork) {
                    // Whoever writes the text decides on a repetition, so in a+ the first "a" is
                    // the mask's own and the second is not.
                    bool isBehindChoice = next.isBehindChoice || place.isRepetition;
                    // Pushed in reverse, because the last one pushed is followed first.
                    for (auto each = place.ways.rbegin(); each != place.ways.rend(); ++each) {
                        open.push_back({*each, next.lastStep, isBehindChoice});
                    }
                } else if (place.kind != Place::Kind::End) {
                    reached.push_back(next);
                }
            }
        }
        std::optional<char16_t> wanted;
        bool isSame = true;
        for (const auto& each : reached) {
            const Place& place = code.places[each.place];
            // A class, or two different literals, make the offset unsure. If only the end was
            // reached, it stays sure.
            isSame = isSame && place.kind == Place::Kind::Literal && wanted.value_or(place.literal) == place.literal;
            wanted = place.literal;
        }
        isSure.push_back(isSame);
    }

    void Take(char16_t unit) {
        for (const auto& each : reached) {
            const Place& place = code.places[each.place];
            if (!code.Accepts(place, unit)) continue;
            bool isLiteral = place.kind == Place::Kind::Literal && !each.isBehindChoice;
            steps.push_back({each.lastStep, code.Coerce(place, unit), isLiteral});
            // The way keeps the depth of the character it took, not that of the place it leads to.
            // Match takes its threshold from it.
            ways.push_back({place.next, place.depth, static_cast<int>(steps.size()) - 1});
        }
    }

    const MaskRegexCode& code;
    std::vector<int> visited;  // at which offset last
    std::vector<Way> ways;
    std::vector<Reached> reached;
    std::vector<Step> steps;
    std::vector<bool> isSure;
};

// Comes to an end because loops run only through repetition forks, and those are left at once by
// their last way. The caller passes alternationPromptLength as 0.
std::u16string MaskRegexCode::CreatePrompts(int from, int threshold, int& alternationPromptLength) const {
    std::u16string prompts;
    for (const Place* place = &places[from]; place->kind != Place::Kind::End;) {
        if (place->kind == Place::Kind::Fork) {
            // The shortest way; of two equal ones the first, but no repetition that is not needed.
            auto distanceOf = [&](int way) { return places[way].distance; };
            int way = place->isRepetition ? place->ways.back() : *std::ranges::min_element(place->ways, {}, distanceOf);
            place = &places[way];
            continue;
        }
        bool isLiteral = place->kind == Place::Kind::Literal;
        // Counts only the unbroken row of literals at the beginning that stand exactly as deep as
        // the threshold.
        if (isLiteral && place->depth == threshold && alternationPromptLength == static_cast<int>(prompts.size())) {
            ++alternationPromptLength;
        }
        prompts += isLiteral && place->depth <= threshold ? place->literal : promptChar;
        place = &places[place->next];
    }
    return prompts;
}

MaskMatchResult MaskRegexCode::Match(std::u16string_view text, bool createPrompts) const {
    MaskMatchResult result;
    Run run(*this, text);
    // The text may go on behind a full match, so callers that need all of it taken compare the
    // lengths.
    if (const Way* complete = run.FindComplete()) {
        result.isMatch = true;
        result.matchedText = run.TextOf(*complete);
        result.literalOffsets = run.LiteralsOf(*complete);
        return result;
    }

    // Of several ways to go on, those count that leave the least to fill in.
    struct Candidate {
        const Way* way;
        size_t promptLength;
        size_t rest;
    };
    std::vector<Candidate> candidates;
    for (const Way& way : run.longest) {
        int ownLiterals = 0;
        size_t promptLength = CreatePrompts(way.place, way.depth, ownLiterals).size();
        // Literals that follow directly at the depth of the last character need nobody to fill
        // them in, so they do not count.
        candidates.push_back({&way, promptLength, promptLength - ownLiterals});
    }
    size_t smallestRest = std::ranges::min_element(candidates, {}, &Candidate::rest)->rest;
    std::erase_if(candidates, [&](const Candidate& each) { return each.rest > smallestRest; });
    const Way& way = *std::ranges::min_element(candidates, {}, &Candidate::promptLength)->way;
    // With no character taken there is no match, yet the prompts are still made below.
    result.isMatch = result.isPartialMatch = run.length > 0;
    result.matchedText = run.TextOf(way);
    result.literalOffsets = run.LiteralsOf(way);
    if (!createPrompts) return result;

    int threshold = way.depth;
    // Several ways are equally good, so it is open which alternative is meant. One level less
    // turns its literals into prompts: with cat|cow, "c" is followed by two prompts, while "ca" is
    // followed by "t".
    if (candidates.size() > 1) {
        for (const Way& each : run.longest) threshold = std::min(threshold, each.depth);
        threshold = std::max(0, threshold - 1);
    }
    int ignored = 0;
    result.promptText = CreatePrompts(way.place, threshold, ignored);
    for (size_t i = 0; i < result.promptText.size(); ++i) {
        int offset = run.length + static_cast<int>(i);
        if (result.promptText[i] != promptChar && run.IsSure(offset)) result.literalOffsets.push_back(offset);
    }
    // The mask writes the rest itself.
    if (result.promptText.find(promptChar) == std::u16string::npos) {
        // Tries the text itself and not matchedText, so that a refused character keeps the match
        // partial: with the mask cat, "caX" is tried as "caXt".
        if (Run(*this, std::u16string(text.substr(0, text.find(promptChar))) + result.promptText).FindComplete()) {
            result.isMatch = true;
            result.isPartialMatch = false;
        }
    }
    return result;
}

}  // namespace veltramond::editboxes
