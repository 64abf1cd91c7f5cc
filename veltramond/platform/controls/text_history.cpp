/*
 * Moves whole snapshots between two stacks, past and future, and merges a run of equal edits into
 * one step.
 */
#include "veltramond/platform/controls/text_history.h"

#include <utility>

namespace veltramond::platform {

void TextHistory::Add(State before, Edit edit, bool endsWord) {
    future.clear();
    // The run's first call has already kept the state before it, so the later ones add nothing.
    bool goesOn = edit != Edit::Other && edit == last && !past.empty();
    last = endsWord ? Edit::Other : edit;
    if (goesOn) return;
    // The 201st step pushes out the oldest.
    if (past.size() == Limit) past.erase(past.begin());
    past.push_back(std::move(before));
}

void TextHistory::Clear() {
    past.clear();
    future.clear();
    EndStep();
}

std::optional<TextHistory::State> TextHistory::Move(std::vector<State>& from, std::vector<State>& to, State now) {
    EndStep();
    if (from.empty()) return std::nullopt;
    to.push_back(std::move(now));
    State next = std::move(from.back());
    from.pop_back();
    return next;
}

}  // namespace veltramond::platform
