#pragma once

#include "veltramond/base/process.h"
#include "veltramond/base/task.h"

#include <filesystem>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace veltramond::app {

/// One thing that has happened.
struct Report {
    using Values = std::vector<std::pair<std::u16string, std::u16string>>;

    /// "session", "sessionend", "usage" or "error".
    std::u16string type;
    std::u16string source;
    std::u16string message;
    std::u16string tag;
    int value = 0;
    Values data;
};

/// Keeps reports in a file of this machine. They leave it only when somebody has set a server and a key.
class ReportQueue : public std::enable_shared_from_this<ReportQueue> {
public:
    struct Server {
        std::u16string address;
        std::u16string key;
    };
    /// Who reports. The environment is the same for all reports of a run.
    struct Sender {
        std::u16string version;
        std::u16string language;
        Report::Values environment;
    };

    explicit ReportQueue(std::filesystem::path folder) : folder(std::move(folder)) {}

    void SetSender(Sender value);
    /// From any thread. Waits in memory until the queue is written.
    void Submit(Report report);
    /// Writes what waits, and goes on to send it if there is a server. Never fails: whatever cannot be done now is tried
    /// another time.
    base::Task<> ProcessQueueAsync(Server server);
    /// Besides, everything goes into this file, for somebody who looks for a mistake.
    void StartLogging(std::filesystem::path file);

private:
    std::string Describe(const Report& report) const;
    // In the background
    void Write();
    void Send(const Server& server);
    /// Stays the same on this machine: 32 digits.
    const std::u16string& DeviceId();

    std::filesystem::path folder;
    std::mutex lock;  // held for a moment only
    std::vector<std::string> waiting;
    Sender sender;
    std::filesystem::path logFile;

    std::mutex fileLock;  // taken before the other one
    std::u16string deviceId;
    std::optional<base::Process> sending;
};

}  // namespace veltramond::app
