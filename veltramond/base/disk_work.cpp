/*
 * Watches how long disks take to answer and limits how many questions each one gets at a time.
 * Each DiskWork enters itself in a shared list while it lives and notes the time of the last
 * answer; long silence there, or a long wait in line, makes a file count as stuck. PostInLine
 * queues functions per disk, and each Turn that ends lets the next ones start on the thread pool.
 * A background thread ends each DiskPatience whose paths are stuck. One recursive lock guards all
 * the shared state.
 */
#include "veltramond/base/disk_work.h"

#include "veltramond/base/log.h"

#include <algorithm>
#include <map>
#include <mntent.h>
#include <mutex>
#include <optional>
#include <poll.h>
#include <set>
#include <string>
#include <system_error>
#include <thread>
#include <utility>

namespace veltramond::base {
namespace {

using Clock = std::chrono::steady_clock;

constexpr auto SlowAfter = std::chrono::seconds(1);
constexpr auto DeadAfter = std::chrono::minutes(1);

// The innermost work on this thread; the others follow through outer.
thread_local DiskWork* current = nullptr;

/// Where disks are in the tree of folders. The system tells that without asking any of them.
class MountTable {
public:
    /// The folder under which the whole disk lies, without following links.
    std::string DiskOf(const std::filesystem::path& path) {
        Update();
        std::error_code error;
        // The slash at the end keeps names whole: "/mnt/ab/" does not start with "/mnt/a/", while
        // the folder "/mnt/a" itself still matches.
        std::string file = absolute(path, error).lexically_normal().string() + '/';
        std::string found;
        for (const auto& folder : folders) {
            // The longest match wins, as disks can be mounted inside others: "/mnt/a/x" belongs to
            // "/mnt/a/", not to "/". Without a mount table the result is empty, and all paths
            // share one line.
            if (folder.length() > found.length() && file.starts_with(folder)) found = folder;
        }
        return found;
    }

private:
    void Update() {
        if (!table) return;
        pollfd change{fileno(table), POLLPRI, 0};
        // The kernel flags this file with POLLPRI when mounts change. With a timeout of 0 this
        // returns at once, and the list is read again only after a change or when it is still
        // empty.
        if (!folders.empty() && poll(&change, 1, 0) <= 0) return;
        folders.clear();
        rewind(table);
        while (const mntent* entry = getmntent(table)) {
            // Copied, since the next getmntent overwrites the entry.
            std::string folder = entry->mnt_dir;
            folders.push_back(folder.ends_with('/') ? folder : folder + '/');
        }
    }

    FILE* const table = setmntent("/proc/self/mounts", "re");
    std::vector<std::string> folders;
};

/// What people want to know of one disk.
struct Line {
    struct Question {
        std::string path;
        std::function<void()> ask;
        Clock::time_point start = Clock::now();
    };

    /// The next question that may be asked now, which then counts as asked.
    std::optional<Question> TakeNext();
    /// The folder in which all lie that are asked.
    std::string AskedFolder() const;

    std::vector<std::string> asked;
    std::vector<Question> waiting;
};

// Needs at least one asked path. "/a/b1" and "/a/b2" share "/a/b", which is cut after the last
// slash to "/a/", so that half a name does not count as a folder.
std::string Line::AskedFolder() const {
    std::string_view common = asked.front();
    for (std::string_view path : asked) {
        auto end = std::ranges::mismatch(common, path).in1;
        common = common.substr(0, static_cast<size_t>(end - common.begin()));
    }
    return std::string(common.substr(0, common.rfind('/') + 1));
}

// The caller holds the lock. The newest question goes first. Up to 24 are asked at once; from then
// until 32, only one outside the folder that the asked ones share may join them.
std::optional<Line::Question> Line::TakeNext() {
    constexpr size_t Most = 24, MostElsewhere = 8;
    auto next = waiting.rbegin();
    if (asked.size() >= Most) {
        if (asked.size() >= Most + MostElsewhere) return std::nullopt;
        // Behind a link lies another disk, which may sleep alone.
        next = std::find_if(next, waiting.rend(), [folder = AskedFolder()](const Question& question) {
            return !question.path.starts_with(folder);
        });
    }
    if (next == waiting.rend()) return std::nullopt;
    auto question = std::move(*next);
    // A reverse iterator's base lies one element further on, hence the step before converting.
    waiting.erase(std::next(next).base());
    asked.push_back(question.path);
    return question;
}

struct Everyone {
    struct Waiting {
        std::vector<std::filesystem::path> paths;
        std::weak_ptr<DiskPatience> patience;
    };

    // Recursive, because LookOut calls FindStuckFiles, which locks too, while it holds the lock.
    std::recursive_mutex lock;
    std::vector<DiskWork*> works;
    MountTable mounts;
    std::map<std::string, Line> lines;
    bool mayLeaveWrites = false;
    std::vector<Waiting> waiting;
    bool isLookingOut = false;
};
/// Never freed: a disk may answer while the process ends.
Everyone& All() {
    static auto& all = *new Everyone;
    return all;
}

/// A place among those who ask a disk. The next one in line takes it over.
class Turn {
public:
    Turn(std::string disk, std::string path) : disk(std::move(disk)), path(std::move(path)) {}
    ~Turn() {
        {
            std::lock_guard guard(All().lock);
            auto line = All().lines.find(disk);
            auto& asked = line->second.asked;
            // Takes out one entry only, as the same path may be asked several times at once.
            asked.erase(std::ranges::find(asked, path));
            if (asked.empty() && line->second.waiting.empty()) All().lines.erase(line);
        }
        // After the block, so that nothing is posted to the thread pool under the lock.
        BeginNext(disk);
    }
    Turn(const Turn&) = delete;

    static void BeginNext(const std::string& disk) {
        while (auto next = TakeNext(disk)) {
            // The posted function owns the turn, so the place is given back when that function is
            // destroyed, even if ask throws. Shared because a Turn cannot be copied.
            auto turn = std::make_shared<Turn>(disk, std::move(next->path));
            PostToThreadPool([turn = std::move(turn), ask = std::move(next->ask)] { ask(); });
        }
    }

private:
    static std::optional<Line::Question> TakeNext(const std::string& disk) {
        std::lock_guard guard(All().lock);
        auto line = All().lines.find(disk);
        return line == All().lines.end() ? std::nullopt : line->second.TakeNext();
    }

    std::string disk;
    std::string path;
};

/// Whether one of them is the file, or lies in the folder.
bool HaveOneOf(const std::set<std::string>& files, const std::filesystem::path& path) {
    std::string start = path.string();
    if (files.contains(start)) return true;
    if (!start.ends_with('/')) start += '/';
    // In sorted order, whatever lies in the folder comes right from here on. The slash matters:
    // for "/a/b" without it, "/a/b.txt" would come first and hide "/a/b/c".
    auto next = files.lower_bound(start);
    return next != files.end() && next->starts_with(start);
}

}  // namespace

// Works nest on a thread, and only the outermost one starts a pause. NoteAnswer runs before
// current changes, so it refreshes the enclosing works: reaching a new step shows that they moved
// on.
DiskWork::DiskWork(std::filesystem::path givenPath, Kind kind) : path(std::move(givenPath)), kind(kind), outer(current) {
    if (!outer) pause.emplace(WorkerPause::Reason::Disk);
    NoteAnswer();
    std::lock_guard guard(All().lock);
    All().works.push_back(this);
    current = this;
}

// Must run on the thread that made the object, innermost first, since it puts this thread's
// current back to outer.
DiskWork::~DiskWork() {
    NoteAnswer();
    std::lock_guard guard(All().lock);
    std::erase(All().works, this);
    current = outer;
}

void DiskWork::NoteAnswer() {
    auto now = Clock::now();
    std::lock_guard guard(All().lock);
    for (DiskWork* work = current; work; work = work->outer) work->lastAnswer = now;
}

// Two kinds count: running work that has been silent for a second, and questions that have stood
// in line for a second without being asked.
std::set<std::string> DiskWork::FindStuckFiles() {
    std::set<std::string> files;
    std::lock_guard guard(All().lock);
    for (const DiskWork* work : All().works) {
        if (work->Silence() >= SlowAfter) files.insert(work->path);
    }
    for (const auto& [disk, line] : All().lines) {
        for (const auto& question : line.waiting) {
            if (Clock::now() - question.start >= SlowAfter) files.insert(question.path);
        }
    }
    return files;
}

bool DiskWork::IsStuck(const std::filesystem::path& path) {
    return HaveOneOf(FindStuckFiles(), path);
}

std::vector<std::filesystem::path> DiskWork::Writes() {
    std::lock_guard guard(All().lock);
    std::vector<const DiskWork*> writes;
    std::ranges::copy_if(All().works, std::back_inserter(writes),
                         [](const auto* work) { return work->kind == Kind::Write; });
    // Longest silent first; equal times keep the order in which the works began.
    std::ranges::stable_sort(writes, {}, &DiskWork::lastAnswer);
    std::vector<std::filesystem::path> paths;
    for (const DiskWork* work : writes) paths.push_back(work->path);
    return paths;
}

void DiskWork::LeaveStuckWrites() {
    std::lock_guard guard(All().lock);
    // Never cleared again: from here on IsWorthWaiting grants one second of silence even where it
    // granted a minute.
    All().mayLeaveWrites = true;
}

bool DiskWork::IsWorthWaiting(bool isAnswerNeeded) {
    std::lock_guard guard(All().lock);
    // One work still within its limit is enough. A read that has been silent for 5 seconds counts
    // if an answer is needed (limit 60), otherwise not (limit 1).
    return All().works.empty() || std::ranges::any_of(All().works, [&](const DiskWork* work) {
               bool isNeeded = isAnswerNeeded || work->kind == Kind::Write;
               return work->Silence() < (isNeeded && !All().mayLeaveWrites ? DeadAfter : SlowAfter);
           });
}

void PostInLine(std::filesystem::path path, std::function<void()> function) {
    std::string disk;
    {
        std::lock_guard guard(All().lock);
        disk = All().mounts.DiskOf(path);
        All().lines[disk].waiting.push_back({path.string(), std::move(function)});
    }
    Turn::BeginNext(disk);
}

std::shared_ptr<DiskPatience> DiskPatience::Begin(std::vector<std::filesystem::path> paths) {
    auto patience = std::make_shared<DiskPatience>();
    std::lock_guard guard(All().lock);
    All().waiting.push_back({std::move(paths), patience});
    // One thread serves all who wait, so only the first to come starts it. The lock is held
    // throughout, so the entry taken back on failure is the one just added.
    if (std::exchange(All().isLookingOut, true)) return patience;
    try {
        std::thread(LookOut).detach();
    } catch (const std::system_error&) {
        // Nobody may wait for a disk that nobody watches.
        Log(u"Waiting for a disk", std::current_exception());
        All().isLookingOut = false;
        All().waiting.pop_back();
        patience->End(false);
    }
    return patience;
}

void DiskPatience::LookOut() {
    for (bool isLast = false; !isLast;) {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        std::vector<std::shared_ptr<DiskPatience>> over;
        {
            std::lock_guard guard(All().lock);
            auto stuck = DiskWork::FindStuckFiles();
            std::erase_if(All().waiting, [&](const Everyone::Waiting& each) {
                if (each.patience.expired()) return true;
                bool isStuck = std::ranges::any_of(each.paths, [&](const auto& path) { return HaveOneOf(stuck, path); });
                // Held only now that it ends: nobody else's work may be freed on this thread.
                if (isStuck) over.push_back(each.patience.lock());
                return isStuck;
            });
            isLast = All().waiting.empty();
            // Set under the same lock as the check for an empty list, so Begin either finds this
            // thread still looking or starts a new one.
            All().isLookingOut = !isLast;
        }
        for (const auto& patience : over) {
            // Null when the last owner let go after the check for expiry. End runs without the
            // lock, so that whatever waits for the result cannot hold up others.
            if (patience) patience->End(false);
        }
    }
}

void DiskPatience::End(bool isDone) {
    // Only the first call sets the result; a later one, from whichever thread, does nothing.
    if (!hasEnded.exchange(true)) end.SetResult(isDone);
}

}  // namespace veltramond::base
