/*
 * Translates regex trees into one flat list of instructions, the patterns one behind the other.
 * Add opens a pattern by recording its start, Emit walks the tree and appends steps that read,
 * fork or test, and an Accept closes each way through. A refusal travels up as false and leaves
 * the steps written so far; Add alone takes them back. Steps refer to each other by index, and a
 * branch to a place not yet reached gets its target once that place is known.
 */
#include "veltramond/text/lexing/lexers/pattern_instructions.h"

#include "veltramond/text/lexing/regex/regex_analysis.h"

#include <algorithm>
#include <optional>

namespace veltramond::text {
namespace {

using Kind = RegexNode::Kind;

// Counted repetitions are written out. A pattern that gets longer than this is better tried step by step.
constexpr int32_t LongestPattern = 4000;

/// How many characters every match of the node has, if all have the same number.
std::optional<int32_t> FixedLength(const RegexNode& node) {
    // Counts UTF-16 units, one for each Read that Emit writes. Alternations and quantifiers answer
    // nothing even where their length is fixed, as in ab|cd.
    switch (node.GetKind()) {
        case Kind::Empty:
            return 0;
        case Kind::Text:
            return static_cast<int32_t>(node.GetText().size());
        case Kind::CharClass:
            return 1;
        case Kind::CapturingGroup:
            return FixedLength(node.Child());
        case Kind::Concatenation: {
            int32_t sum = 0;
            for (const RegexNode& child : node.Children()) {
                auto length = FixedLength(child);
                if (!length) return std::nullopt;
                sum += *length;
            }
            return sum;
        }
        default:
            return std::nullopt;
    }
}

/// A boundary lies between a word character and another one. The two ends of a text always are boundaries.
RegexNode BoundaryAsLookArounds(bool isBoundary) {
    auto between = [isBoundary](const CharClass& before, const CharClass& after) {
        RegexNode next(after);
        // A look-behind for a class fails at the start of the text, which therefore has an
        // alternative of its own below. In the text "a", place 0 holds by DocumentStart, place 1
        // by a word character before the end.
        if (isBoundary) next = RegexNode::Alternation({next, RegexNode(Kind::DocumentEnd)});
        return RegexNode::Concatenation({RegexNode::LookBehind(RegexNode(before)), RegexNode::LookAhead(next)});
    };
    CharClass word = CharClass::Word();
    CharClass nonWord = CharClass::NonWord();
    if (!isBoundary) return RegexNode::Alternation({between(word, word), between(nonWord, nonWord)});
    return RegexNode::Alternation({between(word, nonWord), between(nonWord, word), RegexNode(Kind::DocumentStart)});
}

}  // namespace

bool PatternInstructions::Add(const RegexNode& pattern) {
    size_t formerSize = instructions.size();
    // Comes before any Emit: the length check reads the last start, Accept takes its pattern
    // number from the count of starts, and reading steps set the last line feed flag.
    starts.push_back(Position());
    mayHoldLineFeed.push_back(false);

    bool isAdded;
    const auto& items = pattern.Children();
    // Only a look-ahead that ends the outermost concatenation may read several characters;
    // elsewhere EmitLookAround allows a single one.
    if (pattern.GetKind() == Kind::Concatenation && items.back().GetKind() == Kind::PositiveLookAhead) {
        isAdded = EmitWithLookAhead({items.begin(), items.end() - 1}, items.back().Child());
    } else {
        isAdded = Emit(pattern);
        if (isAdded) EmitAccept(0);
    }
    if (isAdded && instructions.size() - formerSize <= LongestPattern) return true;

    instructions.resize(formerSize);
    starts.pop_back();
    mayHoldLineFeed.pop_back();
    return false;
}

/// A look-ahead at the end of a pattern is read like the rest; the match then ends that much earlier.
bool PatternInstructions::EmitWithLookAhead(const std::vector<RegexNode>& items, const RegexNode& lookAhead) {
    for (const RegexNode& item : items)
        if (!Emit(item)) return false;

    EdgeTest test;
    if (ReadEdgeTest(lookAhead, Side::Next, test)) {
        EmitTest(Side::Next, test.characters, test.holdsAtEdge);
        EmitAccept(0);
        return true;
    }
    // Before a longer look-ahead, at least one part must be sure to read something: a*(?=bc) is
    // refused here, a+(?=bc) is not.
    if (std::all_of(items.begin(), items.end(), CanMatchEmpty)) return false;

    std::vector<RegexNode> alternatives = {lookAhead};
    if (lookAhead.GetKind() == Kind::Alternation) alternatives = lookAhead.Children();
    // Each alternative has its own Accept because the lengths may differ: in x(?=ab|cde), the way
    // through ab gives back 2 characters, that through cde 3. An Accept ends its way, so no jump
    // past the other alternatives is needed.
    for (size_t index = 0; index < alternatives.size(); ++index) {
        auto length = FixedLength(alternatives[index]);
        if (!length) return false;
        int32_t fork = -1;
        if (index + 1 < alternatives.size()) fork = Append({.kind = PatternInstruction::Kind::Fork});
        if (!Emit(alternatives[index])) return false;
        EmitAccept(*length);
        if (fork >= 0) instructions[fork].other = Position();
    }
    return true;
}

bool PatternInstructions::Emit(const RegexNode& node) {
    // Stops nested repetitions early. Without it, (a{1000}){1000} would be written out to a
    // million steps before Add could refuse it.
    if (Position() - starts.back() > LongestPattern) return false;
    switch (node.GetKind()) {
        case Kind::Empty:
            return true;
        case Kind::Text:
            return EmitText(node);
        case Kind::CharClass:
            if (node.Characters().Contains(u'\n')) mayHoldLineFeed.back() = true;
            Append({.kind = PatternInstruction::Kind::Read, .characters = classes.Add(node.Characters())});
            return true;
        case Kind::CapturingGroup:
            return Emit(node.Child());
        case Kind::Concatenation:
            return std::all_of(node.Children().begin(), node.Children().end(),
                               [this](const RegexNode& child) { return Emit(child); });
        case Kind::Alternation:
            return EmitAlternation(node.Children());
        case Kind::Quantifier:
            return EmitQuantifier(node);
        case Kind::WordBoundary:
        case Kind::NonWordBoundary:
            return Emit(BoundaryAsLookArounds(node.GetKind() == Kind::WordBoundary));
        case Kind::DocumentStart:
        case Kind::LineStart:
        case Kind::DocumentEnd:
        case Kind::LineEnd: {
            bool isStart = node.GetKind() == Kind::DocumentStart || node.GetKind() == Kind::LineStart;
            EdgeTest test;
            // The side is picked to suit the node, so ReadEdgeTest cannot answer false here.
            ReadEdgeTest(node, isStart ? Side::Previous : Side::Next, test);
            EmitTest(isStart ? Side::Previous : Side::Next, test.characters, test.holdsAtEdge);
            return true;
        }
        case Kind::PositiveLookAhead:
        case Kind::NegativeLookAhead:
        case Kind::PositiveLookBehind:
        case Kind::NegativeLookBehind:
            return EmitLookAround(node);
        case Kind::Remembered:
            // Only the text tells what it stands for.
            return false;
    }
    return false;
}

bool PatternInstructions::EmitText(const RegexNode& node) {
    bool ignoreCase = node.GetCaseSensitivity() != CaseSensitivity::Sensitive;
    for (char16_t unit : node.GetText()) {
        if (unit == u'\n') mayHoldLineFeed.back() = true;
        Append({.kind = PatternInstruction::Kind::Read, .characters = classes.AddCharacter(unit, ignoreCase)});
    }
    return true;
}

bool PatternInstructions::EmitAlternation(const std::vector<RegexNode>& alternatives) {
    std::vector<int32_t> ends;
    // For a|b|c this writes 0 Fork to 1 or 3, 1 Read a, 2 jump to 7, 3 Fork to 4 or 6, 4 Read b, 5
    // jump to 7, 6 Read c. Each Fork prefers the alternative that comes first, which keeps the
    // order of the pattern.
    for (size_t index = 0; index < alternatives.size(); ++index) {
        bool isLast = index + 1 == alternatives.size();
        int32_t fork = isLast ? -1 : Append({.kind = PatternInstruction::Kind::Fork});
        if (!Emit(alternatives[index])) return false;
        if (isLast) break;
        // A fork with equal branches is a jump.
        ends.push_back(Append({.kind = PatternInstruction::Kind::Fork}));
        instructions[fork].other = Position();
    }
    // The common end is known only now. No step stands there yet, but one will follow, at the
    // latest an Accept.
    for (int32_t end : ends) instructions[end].next = instructions[end].other = Position();
    return true;
}

bool PatternInstructions::EmitQuantifier(const RegexNode& node) {
    const RegexNode& content = node.Child();
    bool isUnbounded = node.Maximum() == RegexNode::Unbounded;
    int32_t minimum = node.Minimum();
    int32_t maximum = std::max(minimum, node.Maximum());
    // A loop ends with a pass that reads nothing: that depends on the order in which ways are tried.
    if (maximum > 1 && CanMatchEmpty(content)) return false;

    int32_t lastPass = Position();
    for (int32_t pass = 0; pass < minimum; ++pass) {
        lastPass = Position();
        if (!Emit(content)) return false;
    }
    // The Fork goes back over the last required pass, so the content is not written once more:
    // a{2,} becomes 0 Read, 1 Read, 2 Fork to 1 or 3. It prefers another pass to leaving.
    if (isUnbounded && minimum > 0) {
        int32_t fork = Append({.kind = PatternInstruction::Kind::Fork});
        instructions[fork].next = lastPass;
        instructions[fork].other = Position();
        return true;
    }
    // Without a required pass the content must be skippable, so the Fork stands before it: a*
    // becomes 0 Fork to 1 or 3, 1 Read, 2 jump to 0.
    if (isUnbounded) {
        int32_t fork = Append({.kind = PatternInstruction::Kind::Fork});
        if (!Emit(content)) return false;
        int32_t jump = Append({.kind = PatternInstruction::Kind::Fork});
        instructions[jump].next = instructions[jump].other = fork;
        instructions[fork].other = Position();
        return true;
    }
    // Each optional pass can be left straight for the end: a{1,3} becomes 0 Read, 1 Fork to 2 or
    // 5, 2 Read, 3 Fork to 4 or 5, 4 Read.
    std::vector<int32_t> exits;
    for (int32_t pass = minimum; pass < maximum; ++pass) {
        exits.push_back(Append({.kind = PatternInstruction::Kind::Fork}));
        if (!Emit(content)) return false;
    }
    for (int32_t exit : exits) instructions[exit].other = Position();
    return true;
}

bool PatternInstructions::EmitLookAround(const RegexNode& node) {
    bool isAhead = node.GetKind() == Kind::PositiveLookAhead || node.GetKind() == Kind::NegativeLookAhead;
    bool isNegative = node.GetKind() == Kind::NegativeLookAhead || node.GetKind() == Kind::NegativeLookBehind;
    Side side = isAhead ? Side::Next : Side::Previous;
    EdgeTest test;
    if (!ReadEdgeTest(node.Child(), side, test)) return false;
    // Negation turns both halves of the test around: (?!a) holds before every character but a, and
    // also at the end of the text, where (?=a) fails.
    EmitTest(side, isNegative ? test.characters.Complement() : test.characters, test.holdsAtEdge != isNegative);
    return true;
}

/// A negated class stays one as long as it is alone: to join it with others, it is written out unit by unit.
void PatternInstructions::EdgeTest::Add(const CharClass& more) {
    if (characters == CharClass()) {
        characters = more;
        return;
    }
    if (characters.IsNegated()) characters = characters.GetNegation();
    characters.AddRange(more);
}

/// Reads what a look-around says of the character next to it; false when it looks farther.
bool PatternInstructions::ReadEdgeTest(const RegexNode& node, Side side, EdgeTest& test) {
    switch (node.GetKind()) {
        case Kind::CapturingGroup:
            return ReadEdgeTest(node.Child(), side, test);
        case Kind::Quantifier:
            // The first pass decides.
            return node.Minimum() == 1 && ReadEdgeTest(node.Child(), side, test);
        case Kind::Alternation:
            // A character that suits one alternative suits the union, so all gather in the same
            // test. When one is refused the test may be half filled, and the callers do not use
            // it.
            return std::all_of(node.Children().begin(), node.Children().end(),
                               [&](const RegexNode& child) { return ReadEdgeTest(child, side, test); });
        case Kind::LineStart:
        case Kind::DocumentStart:
        case Kind::LineEnd:
        case Kind::DocumentEnd: {
            bool isStart = node.GetKind() == Kind::LineStart || node.GetKind() == Kind::DocumentStart;
            // A start speaks of the character before a place, an end of the one behind it. A test
            // that looks to the other side cannot express it.
            if (isStart != (side == Side::Previous)) return false;
            bool isLine = node.GetKind() == Kind::LineStart || node.GetKind() == Kind::LineEnd;
            if (isLine) test.Add(CharClass::LineTerminator());
            test.holdsAtEdge = true;
            return true;
        }
        default: {
            auto character = SingleCharacterOf(node);
            if (character) test.Add(*character);
            return character.has_value();
        }
    }
}

void PatternInstructions::EmitTest(Side side, const CharClass& characters, bool holdsAtEdge) {
    Append({.kind = side == Side::Next ? PatternInstruction::Kind::NextIs : PatternInstruction::Kind::PreviousIs,
            .holdsAtEdge = holdsAtEdge,
            .characters = classes.Add(characters)});
}

void PatternInstructions::EmitAccept(int32_t lookAhead) {
    Append({.kind = PatternInstruction::Kind::Accept, .pattern = PatternCount() - 1, .lookAhead = lookAhead});
}

int32_t PatternInstructions::Append(PatternInstruction instruction) {
    // Position() is still the index that this step will get, so a step appended at 5 goes on with
    // 6 unless its targets are set later.
    instruction.next = Position() + 1;
    instructions.push_back(instruction);
    return Position() - 1;
}

}  // namespace veltramond::text
