#pragma once

namespace veltramond::plotting {

/// Tells markup, bindings and stored files about the classes of this library and of those below it. Both chart libraries
/// call it first; another call does nothing.
void RegisterTypes();

}  // namespace veltramond::plotting
