/*
 * Keeps numbers for states in a hash table where a newcomer overwrites whatever has its place.
 * Recall makes the table four times as large once the count, which includes overwrites, reaches
 * half its size, up to a limit. After Clear, the next Recall starts again with 256 places.
 */
#include "veltramond/text/lexing/regex/match_memory.h"

#include <utility>

namespace veltramond::text {
namespace {

constexpr size_t FewestPlaces = size_t(1) << 8;
constexpr size_t MostPlaces = size_t(1) << 22;

size_t Hash(const MatchMemory::State& state) {
    uint64_t hash = uint64_t(uint32_t(state.position)) << 32 | uint32_t(state.instruction);
    hash ^= (uint64_t(uint32_t(state.look)) << 20) ^ uint64_t(uint32_t(state.emptyLoops));
    hash *= 0x9E3779B97F4A7C15;
    // The low bits of the product do not depend on the position, which is in the high half;
    // without the fold, an instruction would get the same place at every position.
    return hash ^ hash >> 32;
}

}  // namespace

int32_t& MatchMemory::Recall(const State& state, int32_t unknown) {
    if (count * 2 >= places.size() && places.size() < MostPlaces) Grow();
    Place& place = PlaceOf(state);
    if (place.state != state) {
        place = {state, unknown};
        ++count;
    }
    return place.number;
}

void MatchMemory::Clear() {
    if (count == 0) return;
    places = {};
    count = 0;
}

MatchMemory::Place& MatchMemory::PlaceOf(const State& state) {
    return places[Hash(state) & (places.size() - 1)];
}

void MatchMemory::Grow() {
    std::vector<Place> former = std::exchange(places, std::vector<Place>(places.empty() ? FewestPlaces : places.size() * 4));
    for (const Place& place : former) {
        // No two entries meet here, as the wider mask keeps the bits that told them apart.
        if (place.state.instruction != State().instruction) PlaceOf(place.state) = place;
    }
}

}  // namespace veltramond::text
