/*
 * Decides whether this process shows the window. Questions that a text can answer end it first; a
 * start that waits hands its request over and ends with the outcome; otherwise the process goes on
 * only if it can claim the instance, and then also opens what later starts send.
 */
#include "app/ui/program.h"
#include "veltramond/platform/native/desktop.h"
#include "veltramond/platform/native/single_instance.h"

#include <cstdlib>
#include <iostream>
#include <span>

using namespace veltramond;

static app::StartRequest RequestOf(const platform::SingleInstance::Start& start) {
    app::StartRequest request(start.folder, start.arguments);
    if (request.isWaiting) request.caller = start.caller;
    return request;
}

int main(int argumentCount, char** arguments) {
    platform::SingleInstance::Start start;
    std::error_code error;
    // With an error code this does not throw: after a failure the folder is empty, and relative
    // names stay relative.
    start.folder = std::filesystem::current_path(error);
    for (const char* argument : std::span(arguments, static_cast<size_t>(argumentCount)).subspan(1)) {
        start.arguments.emplace_back(argument);
    }
    if (auto answer = app::TerminalAnswer::To(start.arguments)) {
        (answer->isError ? std::cerr : std::cout) << answer->text;
        return answer->isError ? EXIT_FAILURE : EXIT_SUCCESS;
    }
    if (RequestOf(start).isWaiting) {
        if (platform::SingleInstance::HandOverAndWait("veltramond", start)) return EXIT_SUCCESS;
        std::cerr << "veltramond: The window did not open, or ended before the files were closed.\n";
        return EXIT_FAILURE;
    }
    auto instance = platform::SingleInstance::Claim("veltramond", start);
    if (!instance) return 0;

    platform::Desktop desktop;
    app::Program program;
    // Declared after program, which the function refers to and which is therefore destroyed later;
    // subscribed before Start, so that the handler is in place by then.
    auto startedAgain = instance->Started().Subscribe([&](auto&, const auto& next) { program.Open(RequestOf(next)); });
    program.Start(RequestOf(start));
    return platform::Desktop::Run();
}
