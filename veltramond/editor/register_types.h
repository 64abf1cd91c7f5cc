#pragma once

namespace veltramond::editor {

/// Tells markup, bindings and stored files about the classes of this library and of those below it. Every program and test
/// that shows editors calls it first; another call does nothing.
void RegisterTypes();

}  // namespace veltramond::editor
