#pragma once

namespace veltramond::platform {

/// Tells markup, bindings and stored files about the classes of this library, and reads its themes. Every program and test
/// that shows controls calls it first; another call does nothing.
void RegisterTypes();

}  // namespace veltramond::platform
