/*
 * Gathers reports as lines of JSON, first in memory and then in queue.jsonl, and lets curl send
 * them if a server and a key are given. Submit formats a report at once, under the lock for
 * memory. ProcessQueueAsync runs Write and then Send as disk work under fileLock, which also
 * covers the device id and the running process. Send renames the queue to sending.jsonl, so that
 * later reports start a new queue. These files carry the state from one run to the next.
 */
#include "app/core/services/report_queue.h"

#include "veltramond/base/disk_work.h"
#include "veltramond/base/files.h"
#include "veltramond/base/guid.h"
#include "veltramond/base/log.h"
#include "veltramond/base/unicode.h"

#include <chrono>
#include <ctime>
#include <fstream>

namespace veltramond::app {
namespace {

/// Nobody reads more than this, and nobody's disk is there for it.
constexpr uintmax_t LongestQueue = 1 << 20;

std::string Quote(std::u16string_view text) {
    std::string quoted = "\"";
    for (char byte : base::ToUtf8(text)) {
        if (byte == '"' || byte == '\\') {
            quoted += {'\\', byte};
        } else if (static_cast<unsigned char>(byte) < 0x20) {
            constexpr const char* Digits = "0123456789abcdef";
            quoted += {'\\', 'u', '0', '0', Digits[byte >> 4], Digits[byte & 15]};
        } else {
            quoted += byte;
        }
    }
    return quoted + '"';
}

std::string Now() {
    std::time_t now = std::chrono::system_clock::to_time_t(std::chrono::system_clock::now());
    std::tm parts{};
    gmtime_r(&now, &parts);
    char text[32];
    return {text, std::strftime(text, sizeof(text), "%Y-%m-%dT%H:%M:%SZ", &parts)};
}

void Append(const std::filesystem::path& file, const std::vector<std::string>& lines) {
    std::ofstream stream(file, std::ios::app | std::ios::binary);
    for (const auto& line : lines) stream << line << '\n';
}

}  // namespace

void ReportQueue::SetSender(Sender value) {
    std::scoped_lock guard(lock);
    sender = std::move(value);
}

// Locks nothing itself; Write calls it while fileLock is held. The id is cached after the first
// call. A file whose content is no GUID is replaced with a new id, and if the id cannot be stored,
// it still serves until the program ends.
const std::u16string& ReportQueue::DeviceId() {
    if (!deviceId.empty()) return deviceId;
    auto file = folder / "device-id";
    try {
        if (std::filesystem::exists(file)) deviceId = base::FromUtf8(base::ReadFile(file));
        if (base::Guid::Parse(deviceId)) return deviceId;
        deviceId = base::Guid::NewGuid().ToString('N');
        std::filesystem::create_directories(folder);
        base::WriteFileSafely(file, base::ToUtf8(deviceId));
    } catch (const std::exception&) {
        if (!base::Guid::Parse(deviceId)) deviceId = base::Guid::NewGuid().ToString('N');  // for this run
    }
    return deviceId;
}

// Reads the sender, so the caller must hold the lock. Empty texts and a value of 0 are left out.
// The returned line is not complete JSON yet: its "data" is closed but the report is not, which
// Write does after adding the user.
std::string ReportQueue::Describe(const Report& report) const {
    std::string line = "{\"type\":" + Quote(report.type) + ",\"date\":\"" + Now() + '"';
    if (!report.source.empty()) line += ",\"source\":" + Quote(report.source);
    if (!report.message.empty()) line += ",\"message\":" + Quote(report.message);
    if (!report.tag.empty()) line += ",\"tags\":[" + Quote(report.tag) + ']';
    if (report.value > 0) line += ",\"value\":" + std::to_string(report.value);
    line += ",\"version\":" + Quote(sender.version);
    line += ",\"data\":{";
    bool isFirst = true;
    for (const auto* values : {&sender.environment, &report.data}) {
        for (const auto& [name, value] : *values) {
            // One flag runs through both lists, so the comma is also right where the environment
            // is empty or the report's own data begins.
            line += (std::exchange(isFirst, false) ? "" : ",") + Quote(name) + ':' + Quote(value);
        }
    }
    return line + '}';  // whoever writes it adds who it was
}

void ReportQueue::Submit(Report report) {
    std::scoped_lock guard(lock);
    // Formatted now rather than when written, so the date is that of the event. The version and
    // environment are those set at this moment, so SetSender has to come before the first report.
    waiting.push_back(Describe(report));
}

void ReportQueue::StartLogging(std::filesystem::path file) {
    std::scoped_lock guard(lock);
    logFile = std::move(file);
}

void ReportQueue::Write() {
    std::vector<std::string> lines;
    Sender from;
    std::filesystem::path log;
    {
        // Held just to take things over, so that Submit does not have to wait for the disk.
        std::scoped_lock guard(lock);
        std::swap(lines, waiting);
        from = sender;
        log = logFile;
    }
    if (lines.empty()) return;
    auto name = from.version + u"-" + from.language + u"-" + DeviceId().substr(0, 10);
    // The last two braces close the user and then the report that Describe left open.
    std::string user = ",\"user\":{\"identity\":" + Quote(DeviceId()) + ",\"name\":" + Quote(name) + "}}";
    for (auto& line : lines) line += user;
    std::filesystem::create_directories(folder);
    auto queue = folder / "queue.jsonl";
    std::error_code error;
    // A queue of more than 1048576 bytes is dropped whole before the new lines go in, so the
    // newest reports are the ones kept. If there is no queue yet, the error is set and nothing is
    // removed.
    if (auto length = std::filesystem::file_size(queue, error); !error && length > LongestQueue) {
        std::filesystem::remove(queue);
    }
    Append(queue, lines);
    if (!log.empty()) Append(log, lines);
}

void ReportQueue::Send(const Server& server) {
    // While the process of an earlier call still runs, its parcel must stay where it is, so
    // nothing is done until a later call.
    if (server.address.empty() || server.key.empty() || (sending && !sending->HasEnded())) return;
    // The sender may outlive this run. It leaves the server's answer behind when all has arrived.
    auto parcel = folder / "sending.jsonl";
    auto answer = folder / "answer";
    if (std::filesystem::exists(answer)) {
        // The parcel goes first. If the program stops between the two lines, the answer is still
        // there and the next call finishes the job; the other way round, a delivered parcel would
        // be sent again.
        std::filesystem::remove(parcel);
        std::filesystem::remove(answer);
    }
    // A parcel left without an answer is tried again as it is, and newer reports wait in the queue
    // meanwhile.
    if (!std::filesystem::exists(parcel)) {
        if (!std::filesystem::exists(folder / "queue.jsonl")) return;
        std::filesystem::rename(folder / "queue.jsonl", parcel);
    }
    // Others see a program's arguments, but not what it reads.
    std::string settings =
        "url = " + Quote(server.address) + "\nheader = " + Quote(u"Authorization: Bearer " + server.key) +
        "\nheader = \"Content-Type: application/x-ndjson\"\ndata-binary = " + Quote(u"@" + base::FromPath(parcel)) +
        "\noutput = " + Quote(base::FromPath(answer)) + "\nproto = \"=https,http\"\nfail\nsilent\nmax-time = 60\n";
    // Nobody waits for the result here. The next call to Send learns it from the answer file.
    sending = base::Process::Start({"curl", "--config", "-"}, settings);
}

base::Task<> ReportQueue::ProcessQueueAsync(Server server) {
    // Holding a shared pointer keeps the queue alive until the work is done, so the queue must
    // itself be owned by one. If Write throws, Send is skipped and the exception goes into the
    // log.
    return base::AskDisk(folder, [self = shared_from_this(), server = std::move(server)] {
        std::scoped_lock guard(self->fileLock);
        try {
            self->Write();
            self->Send(server);
        } catch (const std::exception&) {
            base::Log(u"Reports", std::current_exception());
        }
    });
}

}  // namespace veltramond::app
