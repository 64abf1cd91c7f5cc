#pragma once

#include "app/core/start_request.h"
#include "veltramond/base/object.h"
#include "veltramond/base/task.h"

namespace veltramond::app {

class ApplicationViewModel;

/// Does what a link asks for. Whoever wrote the link may be a stranger: nothing is closed, reset or switched on before the
/// user agrees. Some links mean only the start of the program.
base::Task<> RunProtocolCommandAsync(base::Ref<ApplicationViewModel> application, ProtocolCommand command, bool isStart);

}  // namespace veltramond::app
