/*
 * Turns a pattern's tree into a flat list of instructions in which branches and jumps hold the
 * places they lead to. Compile lays out the registers, lets Emit write the nodes one after another
 * and then notes what helps a search to skip places. Nodes are written together with a Rest, which
 * says what follows them, so that branches and runs can carry expectations. Some members describe
 * the surroundings of the node being written, such as the direction and the registers in use; a
 * node that changes them has to put them back.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/text/lexing/regex/regex_analysis.h"
#include "veltramond/text/lexing/regex/regex_node.h"
#include "veltramond/text/lexing/regex/regex_program.h"
#include "veltramond/text/model/string_resources.h"

#include <algorithm>
#include <utility>

namespace veltramond::text {
namespace {

using Kind = RegexNode::Kind;

// Counted loops are written out, so nesting multiplies: (?:(?:ab){1000}){1000} would take a
// million instructions. Append throws at this limit.
constexpr size_t LongestProgram = 100'000;

/// What follows a node in the pattern.
struct Rest {
    RegexExpectation next = RegexExpectation::Anything();
    /// Nothing that follows can fail, so no choice before it needs to be kept.
    bool alwaysMatches = false;
};

/// Writes the instructions for one pattern. Trees are never high, so it recurses.
class Compiler {
public:
    RegexProgram Compile(const RegexNode& pattern);

private:
    void Emit(const RegexNode& node, const Rest& rest);
    void EmitText(const RegexNode& node);
    void EmitPositionTest(Kind kind);
    void EmitConcatenation(const RegexNode& node, const Rest& rest);
    void EmitAlternation(const RegexNode& node, const Rest& rest);
    void EmitCapturingGroup(const RegexNode& node, const Rest& rest);
    void EmitLookAround(const RegexNode& node);
    void EmitLookAroundBody(const RegexNode& node, bool isBehind);
    void EmitQuantifier(const RegexNode& node, const Rest& rest);
    void EmitRun(CharClass characters, const RegexNode& node, const Rest& rest);
    void EmitLoop(const RegexNode& node, const Rest& rest);

    int32_t Here() const { return static_cast<int32_t>(program.instructions.size()); }
    /// Appends an instruction and gives its place.
    int32_t Append(RegexOp op, int32_t a = 0, int32_t b = 0, int32_t c = 0, int32_t d = 0);
    /// A choice between going on here and going on at a place that is still to be set.
    int32_t AppendBranch(const RegexExpectation& here, const RegexExpectation& elsewhere);
    int32_t AddClass(CharClass characters);
    int32_t AddExpectation(const RegexExpectation& expectation);
    RegexExpectation Expect(const RegexNode& node, const RegexExpectation& rest) const;
    int32_t LeadingRepeat() const;

    RegexProgram program;
    // Set while the body of a look-behind is written. Its instructions read towards the start of
    // the text, and expectations, which are about the text ahead, are left out.
    bool isBackward = false;
    /// Registers are shared: those of a node are free again behind it.
    int32_t nextRegister = 1;
    // The registers from here up to nextRegister hold the pass starts of the loops around the
    // current place, within the same look. Append notes this range in the instruction.
    int32_t firstLoop = 1;
};

int32_t CountGroups(const RegexNode& node) {
    int32_t count = node.GetKind() == Kind::CapturingGroup ? 1 : 0;
    for (const RegexNode& child : node.Children()) count += CountGroups(child);
    return count;
}

RegexProgram Compiler::Compile(const RegexNode& pattern) {
    program.captureCount = CountGroups(pattern);
    // Group 1 has registers 1 and 2, group 2 has 3 and 4; with two groups, looks and loops
    // therefore get theirs from 5 on.
    nextRegister = firstLoop = program.registerCount = 1 + 2 * program.captureCount;
    // Just Match comes behind the pattern, and it cannot fail, hence true.
    Emit(pattern, {RegexExpectation::Anything(), true});
    Append(RegexOp::Match);

    program.canMatchEmpty = CanMatchEmpty(pattern);
    // The empty rest adds nothing, so a* gives {a}; with Anything() a pattern that can match empty
    // would let every character through.
    program.firstCharacters = ExpectationOf(pattern, {}).characters;
    program.prefix = LiteralScanner(LeadingTextOf(pattern));
    program.leadingRepeat = LeadingRepeat();
    return std::move(program);
}

// Looks past the stores of opening groups: (\w+): begins with a Store, and its Repeat is found at
// place 1. The search finds something in any program because Match is already there, so Compile
// has to append that first.
int32_t Compiler::LeadingRepeat() const {
    auto first = std::find_if(program.instructions.begin(), program.instructions.end(),
                              [](const RegexInstruction& instruction) { return instruction.op != RegexOp::Store; });
    bool isRun = first->op == RegexOp::Repeat && first->c == RegexNode::Unbounded;
    return isRun ? static_cast<int32_t>(first - program.instructions.begin()) : RegexProgram::Nothing;
}

void Compiler::Emit(const RegexNode& node, const Rest& rest) {
    switch (node.GetKind()) {
        case Kind::Empty:
            return;
        case Kind::Text:
            return EmitText(node);
        case Kind::CharClass:
            Append(isBackward ? RegexOp::ClassBackward : RegexOp::Class, AddClass(node.Characters()));
            return;
        case Kind::Concatenation:
            return EmitConcatenation(node, rest);
        case Kind::Alternation:
            return EmitAlternation(node, rest);
        case Kind::CapturingGroup:
            return EmitCapturingGroup(node, rest);
        case Kind::PositiveLookAhead:
        case Kind::NegativeLookAhead:
        case Kind::PositiveLookBehind:
        case Kind::NegativeLookBehind:
            return EmitLookAround(node);
        case Kind::Quantifier:
            return EmitQuantifier(node, rest);
        default:
            return EmitPositionTest(node.GetKind());
    }
}

void Compiler::EmitText(const RegexNode& node) {
    RegexText text{node.GetText(), node.GetCaseSensitivity()};
    // A single unit fits into the instruction itself; other texts go into a table, where equal
    // ones share an entry.
    if (!isBackward && text.characters.size() == 1 && text.caseSensitivity == CaseSensitivity::Sensitive) {
        Append(RegexOp::Char, text.characters[0]);
        return;
    }
    // Done before the search, so that abc and ABC share an entry when case is ignored.
    // Auto-correction keeps the pattern's spelling, as that is what the text is to be corrected
    // to.
    if (text.caseSensitivity == CaseSensitivity::Insensitive) text.characters = base::ToUpper(text.characters);
    auto known = std::find(program.texts.begin(), program.texts.end(), text);
    auto index = static_cast<int32_t>(known - program.texts.begin());
    if (known == program.texts.end()) program.texts.push_back(std::move(text));
    Append(isBackward ? RegexOp::TextBackward : RegexOp::Text, index);
}

void Compiler::EmitPositionTest(Kind kind) {
    switch (kind) {
        case Kind::DocumentStart:
            Append(RegexOp::DocumentStart);
            return;
        case Kind::LineStart:
            Append(RegexOp::LineStart);
            return;
        // A look-behind takes the end to be the one that it reads towards.
        case Kind::DocumentEnd:
            Append(isBackward ? RegexOp::DocumentStart : RegexOp::DocumentEnd);
            return;
        case Kind::LineEnd:
            Append(isBackward ? RegexOp::LineStart : RegexOp::LineEnd);
            return;
        case Kind::WordBoundary:
            Append(RegexOp::WordBoundary);
            return;
        default:
            Append(RegexOp::NonWordBoundary);
            return;
    }
}

void Compiler::EmitConcatenation(const RegexNode& node, const Rest& rest) {
    const std::vector<RegexNode>& items = node.Children();
    if (isBackward) {
        // A look-behind reads from right to left, so its last item is written first: (?<=\d[a-z])
        // tests the letter, then the digit.
        for (auto item = items.rbegin(); item != items.rend(); ++item) Emit(*item, {});
        return;
    }
    std::vector<Rest> rests(items.size(), rest);
    // Goes from the back, because the rest of an item depends on the items behind it. Just the
    // last item takes over alwaysMatches, as the others are followed by something that may fail.
    for (size_t index = items.size() - 1; index > 0; --index)
        rests[index - 1] = {Expect(items[index], rests[index].next), false};
    for (size_t index = 0; index < items.size(); ++index) Emit(items[index], rests[index]);
}

// For ab|cd|ef this writes Branch, ab, Jump, Branch, cd, Jump, ef at places 0 to 6. The branches
// lead on to 3 and 6, and both jumps lead to 7. The last alternative needs no branch, as no other
// is left.
void Compiler::EmitAlternation(const RegexNode& node, const Rest& rest) {
    const std::vector<RegexNode>& alternatives = node.Children();
    // What each alternative expects, and what those behind it do.
    std::vector<RegexExpectation> own(alternatives.size());
    std::vector<RegexExpectation> others(alternatives.size());
    // From the back, so that others adds up: with three alternatives, others[0] is what the second
    // or the third expects.
    for (size_t index = alternatives.size(); index-- > 0;) {
        own[index] = Expect(alternatives[index], rest.next);
        if (index > 0) (others[index - 1] = others[index]) |= own[index];
    }
    std::vector<int32_t> jumps;
    for (size_t index = 0; index + 1 < alternatives.size(); ++index) {
        int32_t branch = AppendBranch(own[index], others[index]);
        Emit(alternatives[index], rest);
        jumps.push_back(Append(RegexOp::Jump));
        program.instructions[branch].b = Here();
    }
    Emit(alternatives.back(), rest);
    for (int32_t jump : jumps) program.instructions[jump].a = Here();
}

void Compiler::EmitCapturingGroup(const RegexNode& node, const Rest& rest) {
    // Group 2 has registers 3 and 4. A look-behind comes to the end of the group first, so the two
    // stores change places there.
    int32_t start = 2 * node.GroupNumber() - 1;
    int32_t end = start + 1;
    Append(RegexOp::Store, isBackward ? end : start);
    Emit(node.Child(), rest);
    Append(RegexOp::Store, isBackward ? start : end);
}

void Compiler::EmitLookAround(const RegexNode& node) {
    Kind kind = node.GetKind();
    bool isBehind = kind == Kind::PositiveLookBehind || kind == Kind::NegativeLookBehind;
    bool isNegative = kind == Kind::NegativeLookAhead || kind == Kind::NegativeLookBehind;
    // A single character needs no body, just one test of the next or the previous character.
    // SingleCharacterOf refuses capturing groups, so no capture gets lost this way.
    if (auto character = SingleCharacterOf(node.Child())) {
        Append(isBehind ? RegexOp::PreviousIsOf : RegexOp::NextIsOf, AddClass(std::move(*character)), !isNegative);
    } else if (isNegative) {
        // The first way runs the body, which ends in FailLook. The other leads behind it, where
        // the pattern goes on if the body does not match.
        int32_t branch = AppendBranch(RegexExpectation::Anything(), RegexExpectation::Anything());
        EmitLookAroundBody(node, isBehind);
        program.instructions[branch].b = Here();
    } else {
        EmitLookAroundBody(node, isBehind);
    }
}

void Compiler::EmitLookAroundBody(const RegexNode& node, bool isBehind) {
    // Three registers belong to this look up to its closing instruction; those taken inside the
    // body come after them.
    int32_t state = nextRegister;
    nextRegister += 3;
    // Loops in the body are counted apart from those around the look, and a look-ahead inside a
    // look-behind reads forwards again. Both values are put back below.
    int32_t outerLoop = std::exchange(firstLoop, nextRegister);
    bool outerDirection = std::exchange(isBackward, isBehind);
    int32_t look = program.lookCount++;
    Append(RegexOp::EnterLook, state, look);
    // The body gets a rest of its own, because what follows the look goes on from where the look
    // began, not from where its body ended.
    Emit(node.Child(), {RegexExpectation::Anything(), true});
    bool isNegative = node.GetKind() == Kind::NegativeLookAhead || node.GetKind() == Kind::NegativeLookBehind;
    Append(isNegative ? RegexOp::FailLook : RegexOp::LeaveLook, state, look);
    isBackward = outerDirection;
    firstLoop = outerLoop;
    nextRegister = state;
}

void Compiler::EmitQuantifier(const RegexNode& node, const Rest& rest) {
    if (node.Maximum() == 0) return;
    // Runs are written forwards only; in a look-behind even a single character becomes a loop.
    auto character = isBackward ? std::nullopt : SingleCharacterOf(node.Child());
    if (character) {
        EmitRun(std::move(*character), node, rest);
    } else {
        EmitLoop(node, rest);
    }
}

void Compiler::EmitRun(CharClass characters, const RegexNode& node, const Rest& rest) {
    int32_t index = AddClass(std::move(characters));
    // Giving characters back helps only if the rest can begin with one of them. In [a-z]+; a
    // letter given back would stand where the semicolon must, so the run keeps what it read, while
    // [a-z]+e may have to give back an e. The filters may hold too much, which costs tries but
    // loses no match.
    bool mayGiveBack = node.Minimum() != node.Maximum() && !rest.alwaysMatches &&
                       rest.next.characters.Intersects(CharFilter::OfFirstUnits(program.classes[index].Characters()));
    int32_t repeat = Append(RegexOp::Repeat, index, node.Minimum(), node.Maximum(),
                            mayGiveBack ? AddExpectation(rest.next) : RegexProgram::GivesNothingBack);
    program.instructions[repeat].e = program.repeatCount++;
}

/// Required passes are written out one by one, so that a place in the program also tells how many there were. Passes that
/// read nothing end the loop once there were enough.
void Compiler::EmitLoop(const RegexNode& node, const Rest& rest) {
    const RegexNode& body = node.Child();
    bool isUnbounded = node.Maximum() == RegexNode::Unbounded;
    bool mayBeEmpty = CanMatchEmpty(body);

    RegexExpectation pass = Expect(body, rest.next);
    // After a required pass another must come, and that can fail. After an optional one the loop
    // may also stop, so the rest is added to what can come next.
    Rest afterRequiredPass{pass, false};
    Rest afterPass{pass, rest.alwaysMatches};
    afterPass.next |= rest.next;

    std::vector<int32_t> exits;
    auto emitLastPass = [&] {
        if (!mayBeEmpty) return Emit(body, afterPass);
        // Remembers where the pass began, for ExitIfEmpty; without it, (?:a*)* could go round at
        // one place without end. Loops inside the body take later registers, and this one is free
        // again after the pass.
        int32_t passStart = nextRegister++;
        Append(RegexOp::Store, passStart);
        Emit(body, afterPass);
        exits.push_back(Append(RegexOp::ExitIfEmpty, passStart));
        --nextRegister;
    };

    // (?:ab){2,4} becomes ab, ab, Branch, ab, Branch, ab. This line writes the first pass, and the
    // code below writes the other three.
    for (int32_t count = 1; count < node.Minimum(); ++count) Emit(body, afterRequiredPass);
    if (node.Minimum() == 0) exits.push_back(AppendBranch(pass, rest.next));
    if (isUnbounded) {
        int32_t start = Here();
        emitLastPass();
        int32_t branch = AppendBranch(pass, rest.next);
        // This branch leads back instead of on to the next instruction: (?:ab){2,} becomes ab, ab,
        // Branch, which goes to the second ab or behind the loop.
        program.instructions[branch].a = start;
        program.instructions[branch].b = Here();
    } else {
        for (int32_t count = std::max(node.Minimum(), 1); count < node.Maximum(); ++count) {
            emitLastPass();
            exits.push_back(AppendBranch(pass, rest.next));
        }
        // No pass can follow this one, so it takes the loop's own rest and needs no test for
        // emptiness.
        Emit(body, rest);
    }
    // Branch and ExitIfEmpty both keep their way out in b, so one step sets them all.
    for (int32_t exit : exits) program.instructions[exit].b = Here();
}

int32_t Compiler::Append(RegexOp op, int32_t a, int32_t b, int32_t c, int32_t d) {
    if (program.instructions.size() >= LongestProgram)
        throw InvalidRegexPatternException(SR::GetString(SRName::ExRegexPatternTooLarge));
    // Registers are given back and used again, so the highest number reached counts, not the sum.
    program.registerCount = std::max(program.registerCount, nextRegister);
    program.instructions.push_back({op, firstLoop, nextRegister - firstLoop, a, b, c, d});
    return Here() - 1;
}

int32_t Compiler::AppendBranch(const RegexExpectation& here, const RegexExpectation& elsewhere) {
    // The branch itself comes to stand at Here(), so its first way is the instruction behind it.
    // The second stays 0 until the caller sets it.
    return Append(RegexOp::Branch, Here() + 1, 0, AddExpectation(here), AddExpectation(elsewhere));
}

int32_t Compiler::AddClass(CharClass characters) {
    auto known = std::find_if(program.classes.begin(), program.classes.end(),
                              [&](const RegexCharTest& test) { return test.Characters() == characters; });
    // Also right for a new class: the search then ends at the size of the list, which is where the
    // class is added.
    auto index = static_cast<int32_t>(known - program.classes.begin());
    if (known == program.classes.end()) program.classes.emplace_back(std::move(characters));
    return index;
}

int32_t Compiler::AddExpectation(const RegexExpectation& expectation) {
    // An expectation that anything meets needs no test, and in a look-behind it would be about the
    // wrong side of the text.
    if (isBackward || expectation == RegexExpectation::Anything()) return RegexProgram::Nothing;
    auto known = std::find(program.expectations.begin(), program.expectations.end(), expectation);
    auto index = static_cast<int32_t>(known - program.expectations.begin());
    if (known == program.expectations.end()) program.expectations.push_back(expectation);
    return index;
}

RegexExpectation Compiler::Expect(const RegexNode& node, const RegexExpectation& rest) const {
    return isBackward ? RegexExpectation::Anything() : ExpectationOf(node, rest);
}

}  // namespace

RegexProgram CompileRegex(const RegexNode& pattern) {
    return Compiler().Compile(pattern);
}

}  // namespace veltramond::text
