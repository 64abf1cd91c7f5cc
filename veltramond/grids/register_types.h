#pragma once

namespace veltramond::grids {

/// Tells markup, bindings and stored files about the classes of this library and of those below it. Every program and test
/// that shows tree lists or property grids calls it first; another call does nothing.
void RegisterTypes();

}  // namespace veltramond::grids
