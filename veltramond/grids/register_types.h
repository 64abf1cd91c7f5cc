#pragma once

namespace veltramond::grids {

/// Tells markup, bindings and stored files about the classes of this library and of those below it. The program's first
/// window calls it; what reads markup without any window calls it itself. Another call does nothing.
void RegisterTypes();

}  // namespace veltramond::grids
