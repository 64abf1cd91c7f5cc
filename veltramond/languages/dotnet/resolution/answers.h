#pragma once

#include <algorithm>
#include <array>
#include <climits>
#include <unordered_map>
#include <utility>

namespace veltramond::languages::dotnet {

/// The questions of one request, each of which is answered once. Code may go round in circles, `var a = b; var b = a;`, and
/// nest as deep as somebody types it: a question that needs its own answer has none, nor has one that lies too deep. What
/// comes out of such a cut counts only until the question is answered that was cut short.
class Answers {
    /// The open questions that would have been needed, by how deep they lie.
    struct Cut {
        int lowest = INT_MAX;
        int highest = 0;
    };

public:
    /// Does the work unless the answer is known. It lives in the request's arena, and null is one as well.
    template <class Answer, class Work>
    const Answer* Get(const void* question, Work work) {
        if (auto found = known.find(question); found != known.end()) return static_cast<const Answer*>(found->second);
        if (auto found = passing.find(question); found != passing.end()) {
            const Passing& answer = found->second;
            if (answer.cut.highest <= depth && runs[size_t(answer.cut.highest)] == answer.run) {
                Note(answer.cut);
                return static_cast<const Answer*>(answer.answer);
            }
        }
        if (auto own = open.find(question); own != open.end()) {
            Note({own->second, own->second});
            return nullptr;
        }
        if (depth >= DepthLimit || rest == 0) {
            Note({0, depth});
            return nullptr;
        }
        --rest;
        int level = ++depth;
        runs[size_t(level)] = ++runCount;
        open.emplace(question, level);
        Cut outer = std::exchange(cut, {});
        const Answer* answer = work();
        open.erase(question);
        --depth;
        Cut own = std::exchange(cut, outer);
        if (own.lowest >= level) {
            known.emplace(question, answer);
        } else {
            own.highest = std::min(own.highest, depth);
            passing.insert_or_assign(question, Passing{answer, own, runs[size_t(own.highest)]});
            Note(own);
        }
        return answer;
    }
    bool IsKnown(const void* question) const { return known.contains(question); }

    /// While it lives, somebody tries out what an answer could be. What is found meanwhile, and has used what is tried,
    /// holds only then.
    class Trial {
    public:
        explicit Trial(Answers& answers) : answers(answers), level(++answers.depth), outer(std::exchange(answers.cut, {})) {
            answers.runs[size_t(level)] = ++answers.runCount;
        }
        Trial(const Trial&) = delete;
        Trial& operator=(const Trial&) = delete;
        ~Trial() {
            --answers.depth;
            Cut own = std::exchange(answers.cut, outer);
            if (own.lowest < level) answers.Note({own.lowest, std::min(own.highest, answers.depth)});
        }
        int Level() const { return level; }

    private:
        Answers& answers;
        int level;
        Cut outer;
    };
    /// Something is used that the trial of that level tries.
    void NoteTried(int level) { Note({level, level}); }

private:
    static constexpr int DepthLimit = 400;

    struct Passing {
        const void* answer;
        Cut cut;
        /// Tells whether the same question is still open there.
        int run;
    };

    void Note(Cut other) {
        cut.lowest = std::min(cut.lowest, other.lowest);
        cut.highest = std::max(cut.highest, other.highest);
    }

    std::unordered_map<const void*, const void*> known;
    std::unordered_map<const void*, Passing> passing;
    std::unordered_map<const void*, int> open;
    /// A trial may lie one deeper than questions do.
    std::array<int, DepthLimit + 2> runs{};
    int runCount = 0;
    int depth = 0;
    Cut cut;
    /// Nobody waits longer for an answer.
    int rest = 50'000;
};

}  // namespace veltramond::languages::dotnet
