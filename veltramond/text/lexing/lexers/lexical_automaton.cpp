/*
 * Turns a set of compiled patterns into a state table and runs that table over a text to find the
 * next match. Build hands the work to a Builder, which merges character kinds, discovers states
 * one after the other from the start states, and renumbers them so that states with something to
 * report come first. MatchAt starts from the state that fits the character before the offset,
 * takes one table step per character and keeps the latest ending it passed until a final state
 * stops it.
 */
#include "veltramond/text/lexing/lexers/lexical_automaton.h"

#include <algorithm>
#include <bit>
#include <map>
#include <string_view>
#include <unordered_map>
#include <utility>

namespace veltramond::text {
namespace {

// State numbers are stored as uint16_t in the table, so this has to stay below 65536. Build checks
// the limit before it works on each state, so a finished list holds at most 30000.
constexpr size_t MostStates = 30000;
constexpr size_t MostInstructions = 50000;
// Kinds are stored as uint8_t, and the end of the text takes a number too. That leaves 255 for
// characters, 0 to 254.
constexpr int MostKinds = 256;

using Instruction = PatternInstruction;

}  // namespace

/// Follows all ways through the patterns for every possible text. A state is the list of places in the patterns that can be
/// reached, those to be preferred first. Whatever comes behind a pattern that has matched is dropped from the list.
class LexicalAutomaton::Builder {
public:
    Builder(const PatternInstructions& patterns, const CharPartition& partition, LexicalAutomaton& result)
        : instructions(patterns.Instructions()), patterns(patterns), partition(partition), result(result) {}

    // The order matters: JoinKinds sets `endKind`, which gives the size of a row, and the failure
    // state has to be added first, since 0 in a row stands for failure. `states` doubles as the
    // list of work to do: AddTransitions appends what it discovers, and the loop ends when the
    // last state brings nothing new.
    bool Build() {
        if (instructions.size() > MostInstructions || !JoinKinds()) return false;
        visitedHere.resize(instructions.size());
        visitedNext.resize(instructions.size());
        State failure;
        failure.ending.isFinal = true;
        AddState(std::move(failure));
        AddStartStates();
        for (size_t state = 0; state < states.size(); ++state) {
            if (states.size() > MostStates) return false;
            AddTransitions(static_cast<int32_t>(state));
        }
        DropEarlyEndings();
        WriteTable();
        return true;
    }

private:
    // Stands for the start of the text. In a state it can also mean that the threads do not depend
    // on the character before.
    static constexpr int NoCharacter = -1;

    struct State {
        // Indexes of Read, NextIs and Accept instructions. Forks and tests of the character before
        // were already resolved by Follow.
        std::vector<int32_t> threads;
        /// A kind like that of the character before, where the threads depend on it.
        int32_t previous = NoCharacter;
        /// Nothing has been read: a pattern that matches here matches nothing.
        bool isStart = false;
        Ending ending;
    };

    struct TextHash {
        size_t operator()(const std::vector<int32_t>& key) const {
            return std::hash<std::string_view>()({reinterpret_cast<const char*>(key.data()), key.size() * sizeof(int32_t)});
        }
    };

    // Outside the text no class can be asked, so the instruction itself says how the test turns
    // out there.
    bool Holds(int characters, bool holdsAtEdge, int kind) const {
        return kind == NoCharacter || kind == endKind ? holdsAtEdge : members[characters][kind];
    }

    /// Kinds of the partition that these patterns cannot tell apart become one.
    bool JoinKinds() {
        // With classes for digits and letters only, the kinds of `+` and `-` answer no to both and
        // share one number.
        std::vector<int> used;
        std::vector<int> usedForPrevious;
        for (const Instruction& instruction : instructions) {
            if (instruction.kind == Instruction::Kind::Accept || instruction.kind == Instruction::Kind::Fork) continue;
            used.push_back(instruction.characters);
            if (instruction.kind == Instruction::Kind::PreviousIs) usedForPrevious.push_back(instruction.characters);
        }
        auto sortOut = [](std::vector<int>& classes) {
            std::sort(classes.begin(), classes.end());
            classes.erase(std::unique(classes.begin(), classes.end()), classes.end());
        };
        sortOut(used);
        sortOut(usedForPrevious);

        std::map<std::vector<bool>, int> known;
        std::map<std::vector<bool>, int> knownForPrevious;
        members.resize(used.empty() ? 0 : used.back() + 1);
        result.kinds.resize(partition.KindCount());
        for (int original = 0; original < partition.KindCount(); ++original) {
            auto membership = [&](const std::vector<int>& classes) {
                std::vector<bool> bits;
                for (int each : classes) bits.push_back(partition.Contains(each, original));
                return bits;
            };
            auto [place, isNew] = known.try_emplace(membership(used), static_cast<int>(known.size()));
            if (place->second >= MostKinds - 1) return false;
            result.kinds[original] = static_cast<uint8_t>(place->second);
            // `members` and `likePrevious` are indexed by joined kind, so they get one entry for
            // each new number, in the order in which the numbers are given out.
            if (!isNew) continue;
            for (int each : used) members[each].push_back(partition.Contains(each, original));
            // The first joined kind with the same answers speaks for all of them. Without tests of
            // the character before, the list of answers is empty and 0 speaks for every kind.
            likePrevious.push_back(knownForPrevious.try_emplace(membership(usedForPrevious), place->second).first->second);
        }
        for (char16_t unit = 0; unit < result.asciiKinds.size(); ++unit)
            result.asciiKinds[unit] = result.kinds[partition.KindOf(unit)];
        endKind = result.endKind = static_cast<int>(known.size());
        hasPreviousTests = !usedForPrevious.empty();
        return true;
    }

    // Makes a start state for each kind of preceding character that the patterns can tell apart,
    // and one for the start of the text. When nothing looks back, all tries give the same key, and
    // AddState returns one state for all.
    void AddStartStates() {
        result.starts.assign(endKind + 1, 0);
        std::map<int, int32_t> known;
        for (int kind = 0; kind <= endKind; ++kind) {
            int previous = kind == endKind ? NoCharacter : likePrevious[kind];
            auto [place, isNew] = known.try_emplace(previous, 0);
            if (isNew) {
                State state;
                state.isStart = true;
                if (hasPreviousTests) state.previous = previous;
                ++visit;
                // All patterns write to one list in their order, so threads of an earlier pattern
                // stay preferred. Follow's answer is ignored: a pattern that can match nothing
                // must not keep the later ones out.
                for (int pattern = 0; pattern < patterns.PatternCount(); ++pattern)
                    Follow(patterns.Start(pattern), previous, true, state.threads);
                place->second = AddState(std::move(state));
            }
            result.starts[kind] = static_cast<uint16_t>(place->second);
        }
    }

    // Returns the number of an equal state if there is one; without that, a loop in a pattern
    // would give new states without end. `isFinal` is not in the key because, apart from start
    // states, a state is final exactly when it has no threads.
    int32_t AddState(State state) {
        std::vector<int32_t> key = {state.isStart, state.previous, state.ending.pattern, state.ending.behind};
        key.insert(key.end(), state.threads.begin(), state.threads.end());
        auto [place, isNew] = known.try_emplace(std::move(key), static_cast<int32_t>(states.size()));
        if (isNew) states.push_back(std::move(state));
        return place->second;
    }

    /// Adds where a thread can go without reading; what is known is the character before. Answers false when the way leads
    /// to the end of the pattern: nothing behind that counts any more.
    bool Follow(int32_t start, int previous, bool isStart, std::vector<int32_t>& threads) {
        followed.assign(1, start);
        while (!followed.empty()) {
            int32_t index = followed.back();
            followed.pop_back();
            // An instruction met earlier in this visit was reached by a preferred way, so a second
            // arrival adds nothing. This also ends loops that read no character.
            if (std::exchange(visitedNext[index], visit) == visit) continue;
            const Instruction& instruction = instructions[index];
            switch (instruction.kind) {
                case Instruction::Kind::Fork:
                    // The last one pushed is taken first, so the whole branch of `next` comes
                    // before that of `other`.
                    followed.push_back(instruction.other);
                    followed.push_back(instruction.next);
                    break;
                case Instruction::Kind::PreviousIs:
                    if (Holds(instruction.characters, instruction.holdsAtEdge, previous))
                        followed.push_back(instruction.next);
                    break;
                case Instruction::Kind::Accept:
                    // At the start nothing has been read, so this match would be empty and is left
                    // out. Threads already listed are preferred to it and stay.
                    if (!isStart) threads.push_back(index);
                    return false;
                case Instruction::Kind::Read:
                case Instruction::Kind::NextIs:
                    threads.push_back(index);
                    break;
            }
        }
        return true;
    }

    /// What has become of the threads so far.
    struct Step {
        State next;
        /// A pattern that has matched nothing: its other threads do not count.
        int emptyPattern = -1;
        /// A pattern has matched: the threads behind do not count.
        bool isDecided = false;
    };

    /// The state after one more character, or after the end of the text.
    int32_t Next(const State& state, int kind) {
        ++visit;
        Step step;
        for (size_t index = 0; index < state.threads.size() && !step.isDecided; ++index)
            Advance(state, kind, state.threads[index], step);

        State& next = step.next;
        auto isKind = [this](Instruction::Kind kind) {
            return [this, kind](int32_t index) { return instructions[index].kind == kind; };
        };
        // No thread is left, so an ending set by Advance is the last word. Without one, this state
        // equals the failure state and AddState returns 0.
        if (next.threads.empty()) {
            next.ending.isFinal = true;
        } else if (isKind(Instruction::Kind::Accept)(next.threads.front())) {
            const Instruction& accept = instructions[next.threads.front()];
            // The preferred thread has matched right after this character, so no other can beat it
            // and no further character is needed.
            next.ending = {.pattern = accept.pattern, .behind = accept.lookAhead, .isFinal = true};
            next.threads.clear();
        } else if (hasPreviousTests &&
                   std::any_of(next.threads.begin(), next.threads.end(), isKind(Instruction::Kind::NextIs))) {
            // Follow has settled the tests of the character before that can be reached at once.
            // Only those behind a NextIs wait for the next step, so the kind is kept just then;
            // keeping it elsewhere would split states that behave alike.
            next.previous = likePrevious[kind];
        }
        return AddState(std::move(next));
    }

    /// Lets a thread read the character, after all that it does without reading.
    void Advance(const State& state, int kind, int32_t thread, Step& step) {
        pending.assign(1, thread);
        while (!pending.empty() && !step.isDecided) {
            int32_t index = pending.back();
            pending.pop_back();
            if (std::exchange(visitedHere[index], visit) == visit) continue;
            const Instruction& instruction = instructions[index];
            switch (instruction.kind) {
                case Instruction::Kind::Fork:
                    pending.push_back(instruction.other);
                    pending.push_back(instruction.next);
                    break;
                case Instruction::Kind::PreviousIs:
                case Instruction::Kind::NextIs: {
                    // Both tests look from the same spot between two characters: NextIs at the one
                    // being read, PreviousIs at the one kept in the state.
                    int neighbour = instruction.kind == Instruction::Kind::NextIs ? kind : state.previous;
                    if (Holds(instruction.characters, instruction.holdsAtEdge, neighbour))
                        pending.push_back(instruction.next);
                    break;
                }
                case Instruction::Kind::Read:
                    // The pattern prefers its empty match to the threads that follow it, and an
                    // empty match is none, so these drop out. Its earlier threads have already
                    // moved on and stay.
                    if (step.emptyPattern >= 0 && PatternOf(index) == step.emptyPattern) break;
                    // A read that reaches the end of its pattern settles the step. In a greedy
                    // `[a-z]+` each further letter does so before the old Accept is looked at, so
                    // no ending is noted inside the word.
                    if (kind != endKind && members[instruction.characters][kind])
                        step.isDecided = !Follow(instruction.next, kind, false, step.next.threads);
                    break;
                case Instruction::Kind::Accept:
                    if (state.isStart) {
                        step.emptyPattern = instruction.pattern;
                        return;
                    }
                    // The thread had matched before the character now read, so one more lies
                    // behind. For `[a-z]+` on `ab1`, the `1` gives `behind` 1 after three
                    // characters, and the match ends at 2.
                    step.next.ending = {.pattern = instruction.pattern, .behind = instruction.lookAhead + 1};
                    step.isDecided = true;
                    break;
            }
        }
    }

    // Relies on the instructions of the patterns standing one after the other. With starts 0, 5
    // and 9, instruction 6 moves `first` to 1, then `last` to 2, and the answer is 1.
    int PatternOf(int32_t instruction) const {
        int first = 0;
        int last = patterns.PatternCount();
        while (last - first > 1) {
            int middle = (first + last) / 2;
            (patterns.Start(middle) <= instruction ? first : last) = middle;
        }
        return first;
    }

    // Appends one row per call, so `rows[i]` belongs to `states[i]`. The row of a final state
    // stays all 0; a match stops there and does not read it.
    void AddTransitions(int32_t index) {
        std::vector<int32_t> row(endKind + 1, 0);
        if (!states[index].ending.isFinal) {
            // The list of states grows meanwhile.
            State state = states[index];
            std::map<uint64_t, int32_t> known;
            std::vector<uint64_t> signatures = Signatures(state);
            for (int kind = 0; kind < endKind; ++kind) {
                auto [place, isNew] = known.try_emplace(signatures[kind], 0);
                if (isNew) place->second = Next(state, kind);
                row[kind] = place->second;
            }
            // No Read passes at the end of the text, so the state reached here has no threads and
            // is final.
            row[endKind] = Next(state, endKind);
        }
        rows.push_back(std::move(row));
    }

    /// Kinds with equal signatures lead from the state to the same next one.
    std::vector<uint64_t> Signatures(const State& state) const {
        // A signature has 64 bits: 8 for `likePrevious`, whose values are below 255, and one for
        // each of at most 56 threads.
        constexpr size_t mostRelevant = 56;
        std::vector<uint64_t> result(endKind);
        std::vector<int> relevant;
        bool isSimple = true;
        for (int32_t thread : state.threads) {
            const Instruction& instruction = instructions[thread];
            if (instruction.kind == Instruction::Kind::Accept) continue;
            relevant.push_back(instruction.characters);
            // Other steps behind such a test look at the same character again.
            if (instruction.kind == Instruction::Kind::NextIs)
                isSimple &= instructions[instruction.next].kind == Instruction::Kind::Accept;
        }
        isSimple &= relevant.size() <= mostRelevant;
        for (int kind = 0; kind < endKind; ++kind) {
            // If the state is not simple, each kind is its own signature, which gives up sharing
            // but stays right. With tests of the character before, the kind read now matters to
            // Follow as the previous one and has to count too.
            result[kind] = isSimple && !hasPreviousTests ? 0 : isSimple ? likePrevious[kind] : kind;
            if (!isSimple) continue;
            for (int each : relevant) result[kind] = result[kind] << 1 | members[each][kind];
        }
        return result;
    }

    /// An ending that the very next character is bound to replace need not be noted: so a word is read without a pause at
    /// each letter.
    void DropEarlyEndings() {
        // The end of the text leads to a final state, and final endings are kept. So a later
        // ending is sure to be noted, even if those right behind a dropped one are dropped as
        // well.
        std::vector<bool> isReplaced(states.size());
        for (size_t state = 0; state < states.size(); ++state) {
            isReplaced[state] = !states[state].ending.isFinal &&
                                std::all_of(rows[state].begin(), rows[state].end(),
                                            [this](int32_t next) { return states[next].ending.pattern >= 0; });
        }
        for (size_t state = 0; state < states.size(); ++state)
            if (isReplaced[state]) states[state].ending.pattern = -1;
    }

    // States with an ending get the first numbers, in step with `endings`, so one comparison tells
    // MatchAt whether to look there. The failure state is final and was added first, so it keeps
    // 0.
    void WriteTable() {
        std::vector<uint16_t> numbers(states.size());
        auto isSpecial = [](const State& state) { return state.ending.isFinal || state.ending.pattern >= 0; };
        for (size_t state = 0; state < states.size(); ++state) {
            if (!isSpecial(states[state])) continue;
            numbers[state] = static_cast<uint16_t>(result.endings.size());
            result.endings.push_back(states[state].ending);
        }
        auto next = static_cast<uint16_t>(result.endings.size());
        for (size_t state = 0; state < states.size(); ++state)
            if (!isSpecial(states[state])) numbers[state] = next++;

        // The end of the text needs a column too. With `endKind` 5 the shift is 3, and 6 of the 8
        // entries in a row are used.
        result.rowShift = std::bit_width(static_cast<unsigned>(endKind));
        result.transitions.resize(states.size() << result.rowShift);
        for (size_t state = 0; state < states.size(); ++state)
            for (int kind = 0; kind <= endKind; ++kind)
                result.transitions[(size_t(numbers[state]) << result.rowShift) + kind] = numbers[rows[state][kind]];

        result.canStart.resize(endKind + 1);
        result.dependsOnPrevious.resize(endKind + 1);
        for (int kind = 0; kind < endKind; ++kind) {
            // `starts` still holds the builder's numbers here, which index `rows`; they are
            // exchanged only after this loop. A start state that leads elsewhere than the one for
            // the start of the text shows that the character before matters.
            int32_t expected = rows[result.starts[endKind]][kind];
            for (uint16_t start : result.starts) {
                if (rows[start][kind] != 0) result.canStart[kind] = true;
                if (rows[start][kind] != expected) result.dependsOnPrevious[kind] = true;
            }
        }
        for (uint16_t& start : result.starts) start = numbers[start];
        // A single entry tells StartState that it need not look back.
        if (!hasPreviousTests) result.starts.resize(1);
    }

    const std::vector<Instruction>& instructions;
    const PatternInstructions& patterns;
    const CharPartition& partition;
    LexicalAutomaton& result;

    int endKind = 0;
    /// By class: whether it holds the characters of a kind.
    std::vector<std::vector<bool>> members;
    bool hasPreviousTests = false;
    /// By kind: one that is the same for every test of the character before.
    std::vector<int> likePrevious;

    std::vector<State> states;
    std::vector<std::vector<int32_t>> rows;
    std::unordered_map<std::vector<int32_t>, int32_t, TextHash> known;
    /// By instruction: the last visit, before and after the character that is being looked at.
    std::vector<uint32_t> visitedHere;
    // Kept apart from the list above because one step can meet an instruction on both sides of the
    // character, as when a loop comes back to its own Read.
    std::vector<uint32_t> visitedNext;
    // Raised before each walk, so the zeros in the fresh lists mean not visited.
    uint32_t visit = 0;
    /// Ways still to go: kept here, since they are needed again and again.
    std::vector<int32_t> pending;
    std::vector<int32_t> followed;
};

// The automaton keeps a reference to the partition, which has to outlive it. When the Builder
// gives up, the partly filled result is discarded.
std::unique_ptr<const LexicalAutomaton> LexicalAutomaton::Build(const PatternInstructions& patterns,
                                                                const CharPartition& partition) {
    std::unique_ptr<LexicalAutomaton> result(new LexicalAutomaton(partition));
    return Builder(patterns, partition, *result).Build() ? std::move(result) : nullptr;
}

int32_t LexicalAutomaton::StartState(int32_t offset, TextRun& run, TextRunSource& text, Extent& extent) const {
    if (starts.size() == 1) return starts.front();
    if (offset == 0) return starts.back();
    int first = KindOf(run[offset]);
    // For other first characters all start states lead to the same next state, so a change of the
    // character before cannot alter the match and the extent need not reach back.
    if (dependsOnPrevious[first]) extent.from = std::min(extent.from, offset - 1);
    if (run.Holds(offset - 1)) return starts[KindOf(run[offset - 1])];
    int previous = KindOf(text.RunAt(offset - 1)[offset - 1]);
    // The match goes on reading at `offset`. The run is fetched again, so nothing here relies on
    // the old one after another call of RunAt.
    run = text.RunAt(offset);
    return starts[previous];
}

LexicalAutomaton::Match LexicalAutomaton::MatchAt(int32_t offset, TextRun& run, TextRunSource& text, Extent& extent) const {
    Match match;
    uint32_t state = StartState(offset, run, text, extent);
    const uint16_t* table = transitions.data();
    const auto endingCount = static_cast<uint32_t>(endings.size());
    int32_t position = offset;

    // Notes an ending after one more character; answers whether it is the last one.
    auto isLast = [&](int32_t read) {
        const Ending& ending = endings[state];
        // A state without a pattern leaves the earlier match in place. `a(bcd)?` on `abx` notes
        // the end 2 - 1 = 1 at `b`; then `x` leads to failure, and `a` remains the match.
        if (ending.pattern >= 0) match = {ending.pattern, read - ending.behind};
        return ending.isFinal;
    };
    for (;;) {
        const char16_t* first = run.characters.data() + (position - run.start);
        const char16_t* last = run.characters.data() + run.characters.size();
        for (const char16_t* next = first; next != last;) {
            state = table[(state << rowShift) + KindOf(*next++)];
            if (state >= endingCount) continue;
            int32_t read = position + static_cast<int32_t>(next - first);
            if (!isLast(read)) continue;
            extent.through = std::max(extent.through, read);
            return match;
        }
        position = run.End();
        extent.through = std::max(extent.through, position);
        if (position >= text.Length()) break;
        run = text.RunAt(position);
    }
    // The end counts as a character that was read: patterns that look at it matched before it.
    extent.through = position + 1;
    // The end is one more step in the table, and endings count it: `[a-z]+` on `ab` has `behind` 1
    // here, and 3 - 1 gives 2.
    state = table[(state << rowShift) + endKind];
    if (state < endingCount) isLast(position + 1);
    return match;
}

}  // namespace veltramond::text
