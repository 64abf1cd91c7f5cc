#pragma once

namespace veltramond::base {

/// Blocks until the worker threads have nothing left to do: for tests that look at what background work leads to.
void WaitForThreadPool();

/// Whether the program ends as soon as the worker threads let it: who only reads or counts may give up then.
bool IsThreadPoolEnding();

}  // namespace veltramond::base
