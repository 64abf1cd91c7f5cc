#pragma once

#include <string>

namespace veltramond::app {

/// A share whose server sleeps: as long as this lives, every file call on a path with "/asleep/" waits. The main thread does
/// not wait, since nobody would wake the disk then, but it is remembered.
class SleepingDisk {
public:
    SleepingDisk();
    ~SleepingDisk();
    SleepingDisk(const SleepingDisk&) = delete;

    /// What the main thread has asked, one in a line.
    static std::string QuestionsOfWindow();
};

}  // namespace veltramond::app
