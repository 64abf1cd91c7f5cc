#include "veltramond/text/lexing/regex/regex_matcher.h"

#include "veltramond/base/unicode.h"
#include "veltramond/text/lexing/regex/match_memory.h"
#include "veltramond/text/lexing/regex/regex_node.h"
#include "veltramond/text/lexing/regex/regex_program.h"
#include "veltramond/text/model/string_resources.h"

#include <algorithm>
#include <limits>
#include <utility>
#include <vector>

namespace veltramond::text {
namespace {

constexpr size_t MostChoices = size_t(1) << 24;
constexpr size_t MostChoicesToKeep = size_t(1) << 14;
/// So many failures are normal; after them, the match remembers where it has been.
constexpr int32_t HarmlessFailures = 64;
/// An attempt that fails after more steps is costly.
constexpr int64_t HarmlessSteps = 256;
constexpr int64_t StepsBetweenChecks = 1 << 16;

bool IsLineTerminator(char16_t unit) {
    return unit == u'\n' || unit == u'\r' || unit == 0x2028 || unit == 0x2029;
}

bool IsWordCharacter(char16_t unit) {
    static const CharFilter words(CharClass::Word());
    return words.Contains(unit);
}

bool IsLetterPart(char16_t unit) {
    static const RegexCharTest parts(CharClass::LetterPart());
    return unit >= 0x300 && parts.Accepts(unit);
}

bool EqualsIgnoringCase(std::u16string_view text, std::u16string_view upper) {
    return std::equal(text.begin(), text.end(), upper.begin(),
                      [](char16_t unit, char16_t other) { return unit == other || base::ToUpper(unit) == other; });
}

}  // namespace

/// Runs a program from one place of the text. Whenever there are two ways to go on, it keeps the other one as a choice and
/// returns to it when the first one fails.
class RegexMatcher::Machine {
public:
    explicit Machine(TextRunSource& source) : source(source), length(source.Length()) {}

    RegexMatch Match(const RegexProgram& program, int32_t start);
    RegexMatch FindNext(const RegexProgram& program, int32_t first, int32_t last, int32_t limit);
    RegexMatch FindPrevious(const RegexProgram& program, int32_t first, int32_t last, int32_t limit);
    RegexMatch Capture(int group) const;

    std::stop_token cancellation;
    void SetStepLimit(int64_t value);

private:
    /// A way that is still open, or the former value of a register to put back on the way there.
    struct Choice {
        /// The instruction to go on with, or the complement of a register.
        int32_t target;
        int32_t position;
        /// Only for a Repeat, which can end at any place from `position` down to here. Its characters reach to `runEnd`.
        int32_t lowest = RegexProgram::Nothing;
        int32_t runEnd = 0;
    };

    /// Tries the program at one place; the position is then where the match ends.
    bool Run(const RegexProgram& program, int32_t start);
    /// The same for one of many places.
    bool Try(const RegexProgram& program, int32_t start);
    RegexMatch Result(int32_t start) const {
        return {isLoose ? MatchType::LooseMatch : MatchType::ExactMatch, start, position};
    }

    // The text around the position.
    bool Holds(int32_t offset) { return run.Holds(offset) || LoadRun(offset); }
    bool LoadRun(int32_t offset);
    // How many units the character has that begins at an offset, or ends there, if it is of the class; else 0.
    int32_t LengthAt(int32_t offset, const RegexCharTest& test) {
        if (!Holds(offset)) return 0;
        bool mayBePair = isSearching && base::IsHighSurrogate(run[offset]);
        return mayBePair ? LengthAtHighSurrogate(offset, test) : test.Accepts(run[offset]);
    }
    int32_t LengthAtHighSurrogate(int32_t offset, const RegexCharTest& test);
    int32_t LengthBefore(int32_t offset, const RegexCharTest& test);
    /// The character that begins at an offset, if it takes two units; else 0.
    char32_t PairAt(int32_t offset);
    /// For lexers never: it must not look at text behind a match.
    bool IsInsidePair(int32_t offset) {
        return isSearching && Holds(offset) && base::IsLowSurrogate(run[offset]) && PairAt(offset - 1);
    }
    bool IsLineStart() { return !Holds(position - 1) || IsLineTerminator(run[position - 1]); }
    bool IsLineEnd() { return !Holds(position) || IsLineTerminator(run[position]); }
    bool IsWordBoundary();
    bool IsWordAt(int32_t offset);
    bool IsWordBefore(int32_t offset);
    bool Allows(int32_t expectation);

    // Each of these tells whether the instruction succeeded, and has moved the position then.
    bool ReadCharacter(char16_t unit);
    bool HasTextAt(int32_t start, const RegexText& text);
    bool HasCharacters(std::u16string_view characters, std::u16string_view expected, CaseSensitivity caseSensitivity);
    bool ReadText(const RegexText& text);
    bool ReadTextBackward(const RegexText& text);
    bool ReadRun(const RegexInstruction& repeat);
    struct KnownRun;
    const KnownRun& FindRun(const RegexInstruction& repeat, int32_t start);
    int32_t SkipCharacters(int32_t offset, int32_t count);
    bool Branch(const RegexInstruction& branch);

    // Choices and registers.
    void AddChoice(const Choice& choice);
    void SetRegister(int32_t index, int32_t value);
    bool ReturnToChoice();
    bool EndRepeat(Choice& choice);
    bool IsRemembering() const { return failures > HarmlessFailures; }
    bool HasFailedHere(const RegexInstruction& instruction);
    void EnterLook(const RegexInstruction& look);
    void LeaveLook(const RegexInstruction& look);
    void FailLook(const RegexInstruction& look);

    void CountSteps(int64_t count) {
        steps += count;
        if (steps >= nextCheck) CheckSteps();
    }
    void CheckSteps();
    void Begin(const RegexProgram& code, bool isForSearch);
    int32_t NextCandidate(int32_t first, int32_t last);

    TextRunSource& source;
    const int32_t length;
    TextRun run;

    const RegexProgram* program = nullptr;
    /// Somebody searches: what takes two units is one character, and marks belong to their letters. Lexers go by units.
    bool isSearching = false;
    const RegexInstruction* next = nullptr;
    int32_t position = 0;
    bool isLoose = false;
    std::vector<Choice> choices;
    std::vector<int32_t> registers;

    int32_t failures = 0;
    /// An attempt of this search failed only after much work: the next ones had better remember, too.
    bool wasCostly = false;
    MatchMemory memory;
    /// For each look-around the number under which its states are remembered, and the last number given.
    std::vector<int32_t> lookNumbers;
    int32_t lastLookNumber = 0;

    /// What each Repeat has read last.
    struct KnownRun {
        int32_t start = 0;
        int32_t end = -1;
        bool hasPairs = false;
    };
    std::vector<KnownRun> knownRuns;

    int64_t steps = 0;
    int64_t nextCheck = StepsBetweenChecks;
    int64_t stepLimit = std::numeric_limits<int64_t>::max();
};

bool RegexMatcher::Machine::Try(const RegexProgram& code, int32_t start) {
    int64_t before = steps;
    if (Run(code, start)) return true;
    wasCostly |= steps - before > HarmlessSteps;
    return false;
}

bool RegexMatcher::Machine::Run(const RegexProgram& code, int32_t start) {
    next = code.instructions.data();
    position = start;
    isLoose = false;
    failures = memory.IsEmpty() && !wasCostly ? 0 : HarmlessFailures + 1;
    choices.clear();
    if (choices.capacity() > MostChoicesToKeep) choices.shrink_to_fit();
    std::fill_n(registers.begin(), 1 + 2 * code.captureCount, RegexProgram::Nothing);

    for (;;) {
        const RegexInstruction& instruction = *next++;
        bool succeeded = true;
        switch (instruction.op) {
            case RegexOp::Char:
                succeeded = ReadCharacter(static_cast<char16_t>(instruction.a));
                break;
            case RegexOp::Class: {
                int32_t read = LengthAt(position, code.classes[instruction.a]);
                succeeded = read > 0;
                position += read;
                break;
            }
            case RegexOp::Text:
                succeeded = ReadText(code.texts[instruction.a]);
                break;
            case RegexOp::Repeat:
                succeeded = ReadRun(instruction);
                break;
            case RegexOp::ClassBackward: {
                int32_t read = LengthBefore(position, code.classes[instruction.a]);
                succeeded = read > 0;
                position -= read;
                break;
            }
            case RegexOp::TextBackward:
                succeeded = ReadTextBackward(code.texts[instruction.a]);
                break;

            case RegexOp::DocumentStart:
                succeeded = position == 0;
                break;
            case RegexOp::DocumentEnd:
                succeeded = position == length;
                break;
            case RegexOp::LineStart:
                succeeded = IsLineStart();
                break;
            case RegexOp::LineEnd:
                succeeded = IsLineEnd();
                break;
            case RegexOp::WordBoundary:
                succeeded = IsWordBoundary();
                break;
            case RegexOp::NonWordBoundary:
                succeeded = !IsWordBoundary();
                break;
            case RegexOp::NextIsOf:
                succeeded = (LengthAt(position, code.classes[instruction.a]) > 0) == (instruction.b != 0);
                break;
            case RegexOp::PreviousIsOf:
                succeeded = (LengthBefore(position, code.classes[instruction.a]) > 0) == (instruction.b != 0);
                break;

            case RegexOp::Jump:
                next = &code.instructions[instruction.a];
                break;
            case RegexOp::Branch:
                succeeded = Branch(instruction);
                break;
            case RegexOp::Store:
                SetRegister(instruction.a, position);
                break;
            case RegexOp::ExitIfEmpty:
                if (registers[instruction.a] == position) next = &code.instructions[instruction.b];
                break;
            case RegexOp::EnterLook:
                EnterLook(instruction);
                break;
            case RegexOp::LeaveLook:
                LeaveLook(instruction);
                break;
            case RegexOp::FailLook:
                FailLook(instruction);
                succeeded = false;
                break;
            case RegexOp::Match:
                // The pattern may name half a character.
                if (!IsInsidePair(position)) return true;
                succeeded = false;
                break;
        }
        if (!succeeded && !ReturnToChoice()) return false;
    }
}

bool RegexMatcher::Machine::LoadRun(int32_t offset) {
    if (offset < 0 || offset >= length) return false;
    run = source.RunAt(offset);
    return true;
}

/// The ends of the text always count as boundaries.
bool RegexMatcher::Machine::IsWordBoundary() {
    if (position == 0 || position == length) return true;
    if (isSearching && Holds(position) && IsLetterPart(run[position])) return false;
    return IsWordBefore(position) != IsWordAt(position);
}

bool RegexMatcher::Machine::IsWordAt(int32_t offset) {
    if (char32_t pair = PairAt(offset)) return CharClass::Word().ContainsPair(pair);
    return Holds(offset) && IsWordCharacter(run[offset]);
}

bool RegexMatcher::Machine::IsWordBefore(int32_t offset) {
    while (isSearching && Holds(offset - 1) && IsLetterPart(run[offset - 1])) --offset;
    return IsWordAt(IsInsidePair(offset - 1) ? offset - 2 : offset - 1);
}

char32_t RegexMatcher::Machine::PairAt(int32_t offset) {
    if (!isSearching || !Holds(offset) || !base::IsHighSurrogate(run[offset])) return 0;
    char16_t high = run[offset];
    return Holds(offset + 1) && base::IsLowSurrogate(run[offset + 1]) ? base::CodePointOf(high, run[offset + 1]) : 0;
}

int32_t RegexMatcher::Machine::LengthAtHighSurrogate(int32_t offset, const RegexCharTest& test) {
    if (char32_t pair = PairAt(offset)) return test.AcceptsPair(pair) ? 2 : 0;
    return Holds(offset) && test.Accepts(run[offset]);
}

int32_t RegexMatcher::Machine::LengthBefore(int32_t offset, const RegexCharTest& test) {
    if (IsInsidePair(offset - 1)) return test.AcceptsPair(PairAt(offset - 2)) ? 2 : 0;
    return Holds(offset - 1) && test.Accepts(run[offset - 1]);
}

bool RegexMatcher::Machine::Allows(int32_t expectation) {
    if (expectation == RegexProgram::Nothing) return true;
    const RegexExpectation& expected = program->expectations[expectation];
    return Holds(position) ? expected.characters.Contains(run[position]) : expected.mayBeEnd;
}

bool RegexMatcher::Machine::ReadCharacter(char16_t unit) {
    if (!Holds(position) || run[position] != unit) return false;
    ++position;
    return true;
}

bool RegexMatcher::Machine::ReadText(const RegexText& text) {
    if (!HasTextAt(position, text)) return false;
    position += static_cast<int32_t>(text.characters.size());
    return true;
}

bool RegexMatcher::Machine::ReadTextBackward(const RegexText& text) {
    int32_t start = position - static_cast<int32_t>(text.characters.size());
    if (!HasTextAt(start, text)) return false;
    position = start;
    return true;
}

bool RegexMatcher::Machine::HasTextAt(int32_t start, const RegexText& text) {
    std::u16string_view expected = text.characters;
    if (start < 0 || expected.size() > static_cast<size_t>(length - start)) return false;
    // Nearly always the text lies in one run.
    while (!expected.empty()) {
        Holds(start);
        std::u16string_view characters = run.characters.substr(start - run.start, expected.size());
        if (!HasCharacters(characters, expected.substr(0, characters.size()), text.caseSensitivity)) return false;
        expected.remove_prefix(characters.size());
        start += static_cast<int32_t>(characters.size());
    }
    return true;
}

bool RegexMatcher::Machine::HasCharacters(std::u16string_view characters, std::u16string_view expected,
                                          CaseSensitivity caseSensitivity) {
    if (caseSensitivity == CaseSensitivity::Insensitive) return EqualsIgnoringCase(characters, expected);
    if (characters == expected) return true;
    if (caseSensitivity == CaseSensitivity::Sensitive || !base::EqualsIgnoreCase(characters, expected)) return false;
    isLoose = true;
    return true;
}

bool RegexMatcher::Machine::ReadRun(const RegexInstruction& repeat) {
    int32_t start = position;
    const KnownRun& known = FindRun(repeat, start);
    position = known.end;
    int32_t lowest = known.hasPairs ? SkipCharacters(start, repeat.b) : start + repeat.b;
    if (position < lowest) return false;
    if (repeat.d == RegexProgram::GivesNothingBack) return true;
    auto index = static_cast<int32_t>(&repeat - program->instructions.data());
    AddChoice({index, position, lowest, position});
    return EndRepeat(choices.back());
}

int32_t RegexMatcher::Machine::SkipCharacters(int32_t offset, int32_t count) {
    CountSteps(count / 8);
    for (; count > 0 && offset < length; --count) offset += PairAt(offset) ? 2 : 1;
    return offset + count;
}

/// The characters that a Repeat reads from an offset on. Where it came by before, it need not read them again.
const RegexMatcher::Machine::KnownRun& RegexMatcher::Machine::FindRun(const RegexInstruction& repeat, int32_t start) {
    KnownRun& known = knownRuns[repeat.e];
    bool isWhole = repeat.c == RegexNode::Unbounded;
    if (isWhole && known.start <= start && start <= known.end) return known;
    const RegexCharTest& test = program->classes[repeat.a];
    // A search towards the start of the text comes into the run that it knows from before it.
    bool isBeforeKnown = isWhole && start < known.start;
    int32_t end = isBeforeKnown ? known.start : start + std::min(repeat.c, length - start);
    KnownRun found{start, start};
    while (found.end < end && Holds(found.end)) {
        int32_t runEnd = std::min(end, run.End());
        int32_t offset = found.end;
        while (offset < runEnd && !base::IsHighSurrogate(run[offset]) && test.Accepts(run[offset])) ++offset;
        found.end = offset;
        if (offset == runEnd) continue;
        int32_t read = LengthAt(offset, test);
        if (read == 0) break;
        found.end += read;
        if (read == 1) continue;
        found.hasPairs = true;
        if (!isWhole) end = std::min(end + 1, length);
    }
    CountSteps((found.end - start) / 8);
    if (isBeforeKnown && found.end == end) {
        found.end = known.end;
        found.hasPairs |= known.hasPairs;
    }
    return known = found;
}

bool RegexMatcher::Machine::Branch(const RegexInstruction& branch) {
    const RegexInstruction* instructions = program->instructions.data();
    // Another pass of a loop is work even where there is nothing to choose.
    bool isNextPass = instructions + branch.a <= &branch;
    if (isNextPass) CountSteps(1);
    if (!Allows(branch.c)) {
        next = instructions + branch.b;
        return Allows(branch.d);
    }
    next = instructions + branch.a;
    bool isChoice = Allows(branch.d);
    if ((isChoice || isNextPass) && HasFailedHere(branch)) return false;
    if (isChoice) AddChoice({branch.b, position});
    return true;
}

void RegexMatcher::Machine::AddChoice(const Choice& choice) {
    CountSteps(1);
    if (choices.size() >= MostChoices) throw InvalidRegexPatternException(SR::GetString(SRName::ExRegexTooManySteps));
    choices.push_back(choice);
}

void RegexMatcher::Machine::SetRegister(int32_t index, int32_t value) {
    if (!choices.empty()) AddChoice({~index, registers[index]});
    registers[index] = value;
}

bool RegexMatcher::Machine::ReturnToChoice() {
    CountSteps(1);
    ++failures;
    while (!choices.empty()) {
        Choice& choice = choices.back();
        if (choice.lowest != RegexProgram::Nothing) {
            if (EndRepeat(choice)) return true;
            continue;
        }
        Choice taken = choice;
        choices.pop_back();
        if (taken.target >= 0) {
            next = &program->instructions[taken.target];
            position = taken.position;
            return true;
        }
        registers[~taken.target] = taken.position;
    }
    return false;
}

/// Lets a Repeat end at the next place where the rest of the pattern has a chance. Removes the choice when it is used up.
/// Where a run of characters was left before, the rest has failed, however the Repeat came into the run.
bool RegexMatcher::Machine::EndRepeat(Choice& choice) {
    const RegexInstruction& repeat = program->instructions[choice.target];
    int32_t lowestTried = choice.runEnd + 1;
    int32_t* known =
        IsRemembering() ? &memory.Recall({~choice.target, choice.runEnd, 0, registers[0]}, lowestTried) : nullptr;
    if (known) lowestTried = *known;

    int32_t highest = std::min(choice.position, lowestTried - 1);
    // To read nothing at all is another thing: the loops around it may be about to end.
    if (repeat.b == 0) highest = std::max(highest, choice.lowest);
    position = highest;
    while (position >= choice.lowest && (IsInsidePair(position) || !Allows(repeat.d))) --position;
    CountSteps((highest - position) / 4);
    bool hasReadNothing = repeat.b == 0 && position <= choice.lowest;
    if (known) *known = std::min(lowestTried, hasReadNothing ? choice.lowest + 1 : std::max(position, choice.lowest));

    bool isPossible = position >= choice.lowest && !(hasReadNothing && HasFailedHere(repeat));
    next = &repeat + 1;
    choice.position = position - 1;
    if (choice.position < choice.lowest) choices.pop_back();
    return isPossible;
}

/// Whether the match has been at this place of pattern and text before. What happens from there on also depends on the loops
/// whose pass has read nothing yet; the innermost ones come last.
bool RegexMatcher::Machine::HasFailedHere(const RegexInstruction& instruction) {
    if (!IsRemembering()) return false;
    int32_t emptyLoops = 0;
    while (emptyLoops < instruction.loopCount &&
           registers[instruction.firstLoop + instruction.loopCount - 1 - emptyLoops] == position)
        ++emptyLoops;
    auto index = static_cast<int32_t>(&instruction - program->instructions.data());
    int32_t& wasHere = memory.Recall({index, position, emptyLoops, registers[0]}, false);
    return std::exchange(wasHere, true);
}

void RegexMatcher::Machine::EnterLook(const RegexInstruction& look) {
    auto height = static_cast<int32_t>(choices.size());
    SetRegister(look.a, height);
    SetRegister(look.a + 1, position);
    SetRegister(look.a + 2, registers[0]);
    SetRegister(0, lookNumbers[look.b]);
}

void RegexMatcher::Machine::LeaveLook(const RegexInstruction& look) {
    // States that led to a match have not failed: the next time counts anew.
    lookNumbers[look.b] = ++lastLookNumber;
    // What registers held before the look-around is still needed by the choices before it.
    auto first = choices.begin() + registers[look.a];
    choices.erase(std::remove_if(first, choices.end(), [](const Choice& choice) { return choice.target >= 0; }),
                  choices.end());
    position = registers[look.a + 1];
    SetRegister(0, registers[look.a + 2]);
}

void RegexMatcher::Machine::FailLook(const RegexInstruction& look) {
    lookNumbers[look.b] = ++lastLookNumber;
    // The choice below the look-around leads on as if it had not matched.
    auto height = static_cast<size_t>(registers[look.a] - 1);
    for (; choices.size() > height; choices.pop_back()) {
        const Choice& choice = choices.back();
        if (choice.target < 0) registers[~choice.target] = choice.position;
    }
}

void RegexMatcher::Machine::SetStepLimit(int64_t value) {
    steps = 0;
    stepLimit = value;
    nextCheck = std::min(stepLimit, StepsBetweenChecks);
}

void RegexMatcher::Machine::CheckSteps() {
    if (cancellation.stop_requested()) throw base::OperationCanceledException(u"The search was cancelled.");
    if (steps >= stepLimit) throw InvalidRegexPatternException(SR::GetString(SRName::ExRegexTooManySteps));
    nextCheck = std::min(stepLimit, steps + StepsBetweenChecks);
}

void RegexMatcher::Machine::Begin(const RegexProgram& code, bool isForSearch) {
    program = &code;
    isSearching = isForSearch;
    memory.Clear();
    wasCostly = false;
    knownRuns.assign(code.repeatCount, {});
    registers.resize(code.registerCount);
    lookNumbers.resize(code.lookCount);
    for (int32_t& number : lookNumbers) number = ++lastLookNumber;
}

RegexMatch RegexMatcher::Machine::Match(const RegexProgram& code, int32_t start) {
    Begin(code, false);
    return Run(code, start) && position > start ? Result(start) : RegexMatch();
}

RegexMatch RegexMatcher::Machine::FindNext(const RegexProgram& code, int32_t first, int32_t last, int32_t limit) {
    Begin(code, true);
    for (int32_t start = NextCandidate(first, last); start <= last; start = NextCandidate(start + 1, last)) {
        if (IsInsidePair(start)) continue;
        if (!Try(code, start)) {
            if (code.leadingRepeat != RegexProgram::Nothing)
                start = std::max(start, FindRun(code.instructions[code.leadingRepeat], start).end - 1);
        } else if (position <= limit) {
            return Result(start);
        } else {
            memory.Clear();
        }
    }
    return {};
}

/// The first offset where a match may start, or one behind `last`.
int32_t RegexMatcher::Machine::NextCandidate(int32_t first, int32_t last) {
    if (program->canMatchEmpty) return first;
    int32_t offset = first;
    while (offset <= last && Holds(offset)) {
        size_t index = offset - run.start;
        if (program->prefix) {
            index = program->prefix.Find(run.characters, index);
        } else {
            while (index < run.characters.size() && !program->firstCharacters.Contains(run.characters[index])) ++index;
        }
        int32_t found = run.start + static_cast<int32_t>(index);
        CountSteps((found - offset) / 32 + 1);
        if (index < run.characters.size()) return found;
        offset = found;
    }
    return last + 1;
}

RegexMatch RegexMatcher::Machine::FindPrevious(const RegexProgram& code, int32_t first, int32_t last, int32_t limit) {
    Begin(code, true);
    for (int32_t start = last; start >= first; --start) {
        CountSteps(1);
        bool mayStart =
            (code.canMatchEmpty || (Holds(start) && code.firstCharacters.Contains(run[start]))) && !IsInsidePair(start);
        if (!mayStart || !Try(code, start)) continue;
        if (position <= limit) return Result(start);
        memory.Clear();
    }
    return {};
}

RegexMatch RegexMatcher::Machine::Capture(int group) const {
    int32_t end = registers[2 * group];
    if (end == RegexProgram::Nothing) return {};
    return {MatchType::ExactMatch, registers[2 * group - 1], end};
}

RegexMatcher::RegexMatcher(TextRunSource& text) : machine(std::make_unique<Machine>(text)) {}
RegexMatcher::~RegexMatcher() = default;

RegexMatch RegexMatcher::Match(const RegexCode& code, int32_t offset) {
    try {
        return machine->Match(code.Program(), offset);
    } catch (const InvalidRegexPatternException&) {
        return {};
    }
}

RegexMatch RegexMatcher::FindNext(const RegexCode& code, int32_t first, int32_t last, int32_t limit) {
    return machine->FindNext(code.Program(), first, last, limit);
}

RegexMatch RegexMatcher::FindPrevious(const RegexCode& code, int32_t first, int32_t last, int32_t limit) {
    return machine->FindPrevious(code.Program(), first, last, limit);
}

RegexMatch RegexMatcher::Capture(int group) const {
    return machine->Capture(group);
}

void RegexMatcher::SetCancellation(std::stop_token token) {
    machine->cancellation = std::move(token);
}

void RegexMatcher::SetStepLimit(int64_t steps) {
    machine->SetStepLimit(steps);
}

}  // namespace veltramond::text
