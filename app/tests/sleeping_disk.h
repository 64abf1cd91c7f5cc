#pragma once

#include <functional>
#include <string>

namespace veltramond::app {

/// A share whose server sleeps: as long as this lives, every file call on a path with "/asleep/" waits. The main thread does
/// not wait, since nobody would wake the disk then, but it is remembered.
class SleepingDisk {
public:
    SleepingDisk();
    ~SleepingDisk();
    SleepingDisk(const SleepingDisk&) = delete;

    /// Runs once, on the thread that writes a file, when the file has its name and is not known to be safe yet.
    static void BeforeNextSync(std::function<void()> act);
    /// What the main thread has asked, one in a line.
    static std::string QuestionsOfWindow();
};

}  // namespace veltramond::app
