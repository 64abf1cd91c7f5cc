#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace veltramond::text {

/// What a match has found out about states that it has been in, so that it takes no way twice, and patterns that fit a text
/// in countless ways still end soon. It forgets some states when there are very many: that costs time, never a match.
class MatchMemory {
public:
    struct State {
        int32_t instruction = -1;
        int32_t position = 0;
        int32_t emptyLoops = 0;
        int32_t look = 0;

        friend bool operator==(const State&, const State&) = default;
    };

    /// The number kept for a state; an unknown one gets the given number. It stays in place until the next call.
    int32_t& Recall(const State& state, int32_t unknown);
    bool IsEmpty() const { return count == 0; }
    void Clear();

private:
    struct Place {
        State state;
        int32_t number = 0;
    };
    Place& PlaceOf(const State& state);
    void Grow();

    // Each state has one place, by its hash; a later one takes it over. The number of places is a power of two.
    std::vector<Place> places;
    size_t count = 0;
};

}  // namespace veltramond::text
