#include "app/ui/program.h"
#include "platform/native/desktop.h"
#include "platform/native/single_instance.h"

#include <span>

using namespace veltramond;

static app::StartRequest RequestOf(const platform::SingleInstance::Start& start) {
    return {start.folder, start.arguments};
}

/// veltramond [FILE, FILE:LINE or LINK...]
int main(int argumentCount, char** arguments) {
    platform::SingleInstance::Start start;
    std::error_code error;
    start.folder = std::filesystem::current_path(error);
    for (const char* argument : std::span(arguments, static_cast<size_t>(argumentCount)).subspan(1)) {
        start.arguments.emplace_back(argument);
    }
    auto instance = platform::SingleInstance::Claim("veltramond", start);
    if (!instance) return 0;

    platform::Desktop desktop;
    app::Program program;
    auto startedAgain = instance->Started().Subscribe([&](auto&, const auto& next) { program.Open(RequestOf(next)); });
    program.Start(RequestOf(start));
    return platform::Desktop::Run();
}
