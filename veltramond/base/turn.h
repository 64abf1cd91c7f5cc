#pragma once

#include "veltramond/base/task.h"

#include <memory>

namespace veltramond::base {

/// Pieces of work that follow one another: `auto turn = co_await TakeTurn(lastSave);`. The next turn comes when nobody holds
/// this one any more, however the work ends. The task is the caller's to keep; a completed one means that nobody works.
Task<std::shared_ptr<const void>> TakeTurn(Task<>& last);

}  // namespace veltramond::base
