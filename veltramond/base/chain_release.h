#pragma once

#include <memory>

namespace veltramond::base {

/// Releases long chains of shared objects, where each owns the next one, in a loop: call it from the destructor with the
/// link to the next object. Left to itself, each destructor would run inside the one before, until the stack is full.
void ReleaseChainLink(std::shared_ptr<const void> link);

}  // namespace veltramond::base
