#pragma once

#include <string_view>

namespace veltramond::app {

/// So that markup and bindings know the controls, the flyouts and the views of the side bars.
void DescribeControls(std::u16string_view library);

}  // namespace veltramond::app
