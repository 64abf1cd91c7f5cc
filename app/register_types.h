#pragma once

namespace veltramond::app {

/// Makes the classes of this library known to markup, after those of all libraries below it. Later calls do nothing.
void RegisterTypes();

}  // namespace veltramond::app
