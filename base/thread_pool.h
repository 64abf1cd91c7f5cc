#pragma once

namespace veltramond::base {

/// Blocks until the worker threads have nothing left to do: for tests that look at what background work leads to.
void WaitForThreadPool();

}  // namespace veltramond::base
