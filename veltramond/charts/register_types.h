#pragma once

namespace veltramond::charts {

/// Tells markup, bindings and stored files about the classes of this library and of those below it, and adds its looks.
/// Programs call it once; another call does nothing.
void RegisterTypes();

}  // namespace veltramond::charts
