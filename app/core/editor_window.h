#pragma once

#include "app/core/themes/theme_definition.h"

#include <filesystem>

namespace veltramond::platform {
class Window;
}

namespace veltramond::app {

/// Opens a window with one editor, in which a file appears as soon as it is read. One that cannot be read is told to the
/// user there. Without a path, the editor is empty. Whoever calls keeps the window.
base::Ref<platform::Window> OpenEditorWindow(ThemeName theme, const std::filesystem::path& path = {});

}  // namespace veltramond::app
