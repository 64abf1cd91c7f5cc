#pragma once

namespace veltramond::platform {

/// Lets markup write numbers, colours, margins and the like as text: "4,8", "#FF0078D4", "Auto", "0:0:0.2".
void RegisterParsers();

}  // namespace veltramond::platform
