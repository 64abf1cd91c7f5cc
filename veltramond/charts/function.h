#pragma once

#include "veltramond/charts/names.h"

#include <functional>
#include <string>

namespace veltramond::charts {

template <class Signature>
class Function;

/// A function as the value of a property: Make<DateLabelFunc>([](const base::DateTime& start, const base::DateTime&) { … }).
template <class Result, class... Arguments>
class Function<Result(Arguments...)> : public Object {
    CLASS(Function, Object)
public:
    explicit Function(std::function<Result(Arguments...)> function) : function(std::move(function)) {}

    Result operator()(Arguments... arguments) const { return function(arguments...); }

private:
    std::function<Result(Arguments...)> function;
};

}  // namespace veltramond::charts
