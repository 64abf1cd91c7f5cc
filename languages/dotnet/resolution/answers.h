#pragma once

#include <algorithm>
#include <array>
#include <climits>
#include <unordered_map>
#include <utility>
#include <vector>

namespace veltramond::languages::dotnet {

/// The questions of one request, each of which is answered once. Code may go round in circles, `var a = b; var b = a;`, and
/// nest as deep as somebody types it: a question that needs its own answer has none, nor has one that lies too deep. What
/// comes out of such a cut counts only until the question is answered that was cut short.
class Answers {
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
        if (depth == DepthLimit || rest == 0) {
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
            order.push_back(question);
        } else {
            own.highest = std::min(own.highest, depth);
            passing.insert_or_assign(question, Passing{answer, own, runs[size_t(own.highest)]});
            Note(own);
        }
        return answer;
    }
    bool IsKnown(const void* question) const { return known.contains(question); }

    /// While it lives, somebody tries out what an answer could be. What is found meanwhile holds only then.
    class Trial {
    public:
        explicit Trial(Answers& answers) : answers(answers), count(answers.order.size()) { answers.passing.clear(); }
        Trial(const Trial&) = delete;
        Trial& operator=(const Trial&) = delete;
        ~Trial() {
            answers.passing.clear();
            for (; answers.order.size() > count; answers.order.pop_back()) answers.known.erase(answers.order.back());
        }

    private:
        Answers& answers;
        size_t count;
    };

private:
    static constexpr int DepthLimit = 120;

    /// The open questions that would have been needed, by how deep they lie.
    struct Cut {
        int lowest = INT_MAX;
        int highest = 0;
    };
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
    std::vector<const void*> order;
    std::unordered_map<const void*, Passing> passing;
    std::unordered_map<const void*, int> open;
    std::array<int, DepthLimit + 1> runs{};
    int runCount = 0;
    int depth = 0;
    Cut cut;
    /// Nobody waits longer for an answer.
    int rest = 50'000;
};

}  // namespace veltramond::languages::dotnet
