#pragma once

#include "veltramond/editboxes/names.h"

#include <optional>

namespace veltramond::editboxes {

enum class IncrementalChangeRequestKind {
    /// No step: the value of the request is the result.
    None = 0,
    Increase = 1,
    MultipleIncrease = 2,
    Decrease = 3,
    MultipleDecrease = 4,
};
constexpr bool IsIncrease(IncrementalChangeRequestKind kind) {
    return kind == IncrementalChangeRequestKind::Increase || kind == IncrementalChangeRequestKind::MultipleIncrease;
}
constexpr bool IsMultiple(IncrementalChangeRequestKind kind) {
    return kind == IncrementalChangeRequestKind::MultipleIncrease || kind == IncrementalChangeRequestKind::MultipleDecrease;
}

/// What a step does at the end of a range.
enum class SpinWrapping {
    NoWrap = 0,
    /// Goes on at the other end, and changes no other part.
    SimpleWrap = 1,
    /// Goes on at the other end, and takes the larger units along: 59 seconds become the next minute.
    Wrap = 2,
};

/// One step of one part: made by the edit box from its settings, carried out by the part. T can be empty.
template <class T>
struct IncrementalChangeRequest {
    IncrementalChangeRequestKind kind = IncrementalChangeRequestKind::Increase;
    /// Before the step what to change, after it the result.
    T value{};
    // Empty for the part's own.
    T smallChange{};
    T largeChange{};
    // Empty for none.
    T minimum{};
    T maximum{};
    std::optional<int> roundingDecimalPlace = 8;
    editboxes::SpinWrapping spinWrapping = editboxes::SpinWrapping::NoWrap;
};

/// A part that arrows and wheel can step through.
template <class T>
class ISpinnablePart {
public:
    virtual ~ISpinnablePart() = default;
    /// Answers whether the request has a new value.
    virtual bool ApplyIncrementalChange(IncrementalChangeRequest<T>& request) const = 0;
};

}  // namespace veltramond::editboxes

ENUMERATION(veltramond::editboxes::SpinWrapping, u"SpinWrapping", {u"NoWrap", 0}, {u"SimpleWrap", 1}, {u"Wrap", 2})
