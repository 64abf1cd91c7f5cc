#include "veltramond/base/disk_work.h"

#include <algorithm>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace veltramond::base {
namespace {

thread_local DiskWork* current = nullptr;

struct Everyone {
    struct Waiting {
        std::vector<std::filesystem::path> paths;
        std::weak_ptr<DiskPatience> patience;
    };

    std::recursive_mutex lock;
    std::vector<DiskWork*> works;
    std::vector<Waiting> waiting;
};
/// Never freed: a disk may answer while the process ends.
Everyone& All() {
    static auto& all = *new Everyone;
    return all;
}

/// On a thread of its own, as long as somebody waits.
void LookOut() {
    for (bool isLast = false; !isLast;) {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        std::vector<std::shared_ptr<DiskPatience>> over;
        {
            std::lock_guard guard(All().lock);
            std::erase_if(All().waiting, [&](const Everyone::Waiting& each) {
                if (each.patience.expired()) return true;
                bool isStuck = std::ranges::any_of(each.paths, [](const auto& path) { return DiskWork::IsStuck(path); });
                // Held only now that it ends: nobody else's work may be freed on this thread.
                if (isStuck) over.push_back(each.patience.lock());
                return isStuck;
            });
            isLast = All().waiting.empty();
        }
        for (const auto& patience : over) {
            if (patience) patience->End(false);
        }
    }
}

}  // namespace

DiskWork::DiskWork(std::filesystem::path givenPath) : path(std::move(givenPath)), outer(std::exchange(current, this)) {
    if (!outer) pause.emplace(WorkerPause::Reason::Disk);
    NoteAnswer();
    std::lock_guard guard(All().lock);
    All().works.push_back(this);
}

DiskWork::~DiskWork() {
    NoteAnswer();
    std::lock_guard guard(All().lock);
    std::erase(All().works, this);
    current = outer;
}

void DiskWork::NoteAnswer() {
    auto now = std::chrono::steady_clock::now();
    std::lock_guard guard(All().lock);
    for (DiskWork* work = current; work; work = work->outer) work->lastAnswer = now;
}

bool DiskWork::IsStuck() const {
    return std::chrono::steady_clock::now() - lastAnswer >= std::chrono::seconds(1);
}

bool DiskWork::IsStuck(const std::filesystem::path& path) {
    std::lock_guard guard(All().lock);
    return std::ranges::any_of(All().works, [&](const DiskWork* work) {
        auto end = std::mismatch(path.begin(), path.end(), work->path.begin(), work->path.end()).first;
        return end == path.end() && work->IsStuck();
    });
}

bool DiskWork::IsEachStuck() {
    std::lock_guard guard(All().lock);
    return std::ranges::all_of(All().works, [](const DiskWork* work) { return work->IsStuck(); });
}

std::shared_ptr<DiskPatience> DiskPatience::Begin(std::vector<std::filesystem::path> paths) {
    auto patience = std::make_shared<DiskPatience>();
    std::lock_guard guard(All().lock);
    if (All().waiting.empty()) std::thread(LookOut).detach();
    All().waiting.push_back({std::move(paths), patience});
    return patience;
}

void DiskPatience::End(bool isDone) {
    if (!hasEnded.exchange(true)) end.SetResult(isDone);
}

}  // namespace veltramond::base
