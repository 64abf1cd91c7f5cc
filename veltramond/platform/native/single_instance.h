#pragma once

#include "veltramond/base/event.h"

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace veltramond::platform {

/// One process of the program for each user and display. A second start hands its arguments to the first one, and ends.
class SingleInstance {
public:
    struct Start {
        /// Relative names among the arguments count from here.
        std::filesystem::path folder;
        std::vector<std::string> arguments;
        /// The process that has handed it over may be waiting until nobody has this any more. Null elsewhere.
        std::shared_ptr<const void> caller = nullptr;
    };

    /// Null when another process runs already, and has taken the arguments. A process that does not answer is passed over,
    /// so that the user always gets a window.
    static std::unique_ptr<SingleInstance> Claim(const std::string& program, const Start& start);
    /// Hands the arguments to the process that runs, or to one that is started for them, and waits until that has let go of
    /// their caller. Answers false when it never did: it may have crashed.
    static bool HandOverAndWait(const std::string& program, const Start& start);
    ~SingleInstance();

    /// Somebody has started the program again. Comes on the user-interface thread.
    base::Event<SingleInstance&, const Start&>& Started() { return started; }

private:
    class Server;
    SingleInstance();

    std::unique_ptr<Server> server;
    base::Event<SingleInstance&, const Start&> started;
};

}  // namespace veltramond::platform
