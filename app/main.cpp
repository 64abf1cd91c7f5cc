#include "app/core/editor_window.h"
#include "editor/register_types.h"
#include "platform/native/desktop.h"
#include "platform/windows/window.h"

#include <span>
#include <string_view>
#include <vector>

using namespace veltramond;

/// veltramond [--dark] [FILE...]
int main(int argumentCount, char** arguments) {
    platform::Desktop desktop;
    editor::RegisterTypes();

    auto theme = app::ThemeName::Light;
    std::vector<std::filesystem::path> files;
    for (std::string_view argument : std::span(arguments, static_cast<size_t>(argumentCount)).subspan(1)) {
        if (argument == "--dark") {
            theme = app::ThemeName::Dark;
        } else {
            files.emplace_back(argument);
        }
    }
    if (files.empty()) files.emplace_back();

    std::vector<base::Ref<app::EditorWindow>> windows;
    for (const auto& file : files) windows.push_back(app::EditorWindow::Open(theme, file));
    return platform::Desktop::Run();
}
