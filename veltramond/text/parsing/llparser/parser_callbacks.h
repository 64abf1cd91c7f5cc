#pragma once

#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

namespace veltramond::text::parsing {

class ParserState;

/// A function that a grammar attaches to a symbol or a term. Two callbacks are equal when they call the same function, or
/// are copies of one that captures something.
template <class Result>
class Callback {
public:
    Callback() = default;
    template <class Callable>
    requires(!std::same_as<std::remove_cvref_t<Callable>, Callback> && std::is_invocable_r_v<Result, Callable, ParserState&>)
        Callback(Callable&& callable) {
        if constexpr (std::is_convertible_v<Callable, Function>) {
            function = callable;
        } else {
            closure = std::make_shared<const std::function<Result(ParserState&)>>(std::forward<Callable>(callable));
        }
    }

    explicit operator bool() const { return function || closure; }
    Result operator()(ParserState& state) const { return function ? function(state) : (*closure)(state); }
    friend bool operator==(const Callback&, const Callback&) = default;

private:
    using Function = Result (*)(ParserState&);

    Function function = nullptr;
    std::shared_ptr<const std::function<Result(ParserState&)>> closure;
};

/// What becomes of a term that did not match.
enum class ParserErrorResult {
    /// Reports that the symbol was expected; the term fails.
    Default,
    /// Reports it, and goes on as if the term had matched.
    Continue,
    /// Goes on without a word.
    Ignore,
    /// Lets the term fail without a word.
    NoReport,
};

/// Runs when the parser begins, matches or leaves a term.
using ParserCallback = Callback<void>;
/// Runs when a term does not match. It may skip text, up to where the parser finds its way again.
using ParserErrorCallback = Callback<ParserErrorResult>;
/// Tells whether a symbol can start at the next token, where one token is not enough to see it. It consumes nothing.
using ParserCanMatchCallback = Callback<bool>;

}  // namespace veltramond::text::parsing
