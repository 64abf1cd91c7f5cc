#pragma once

#include <type_traits>
#include <utility>

namespace veltramond::base {

/// Gives a variable another value as long as this lives, however its scope is left:
///
///     Temporarily writing(isWriting, true);
template <class T>
class [[nodiscard]] Temporarily {
public:
    Temporarily(T& variable, std::type_identity_t<T> value)
        : variable(variable), former(std::exchange(variable, std::move(value))) {}
    Temporarily(const Temporarily&) = delete;
    ~Temporarily() { variable = std::move(former); }

private:
    T& variable;
    T former;
};

}  // namespace veltramond::base
