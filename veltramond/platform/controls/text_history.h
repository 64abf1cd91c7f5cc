#pragma once

#include <optional>
#include <string>
#include <vector>

namespace veltramond::platform {

/// What was selected, and where the caret stands: at one of the two ends.
struct TextSelection {
    int anchor = 0;
    int caret = 0;

    int Start() const { return anchor < caret ? anchor : caret; }
    int End() const { return anchor < caret ? caret : anchor; }
    int Length() const { return End() - Start(); }
    bool operator==(const TextSelection&) const = default;
};

/// The former states of a short text, for undo and redo.
class TextHistory {
public:
    struct State {
        std::u16string text;
        TextSelection selection;
    };
    enum class Edit { Type, Delete, Other };

    /// Keeps the state before an edit. Typing goes back in one step until the caret moves or a word ends.
    void Add(State before, Edit edit, bool endsWord = false);
    /// What comes next begins a step of its own.
    void EndStep() { last = Edit::Other; }
    void Clear();

    /// None when there is nothing to go back or forward to.
    std::optional<State> Undo(State now) { return Move(past, future, std::move(now)); }
    std::optional<State> Redo(State now) { return Move(future, past, std::move(now)); }

private:
    static constexpr size_t Limit = 200;
    std::optional<State> Move(std::vector<State>& from, std::vector<State>& to, State now);

    std::vector<State> past;
    std::vector<State> future;
    Edit last = Edit::Other;
};

}  // namespace veltramond::platform
