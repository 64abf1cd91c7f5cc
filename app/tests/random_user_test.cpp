#include "app/tests/random_user.h"

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <ctime>
#include <gtest/gtest.h>
#include <numeric>
#include <sstream>
#include <unistd.h>

extern "C" void __sanitizer_set_death_callback(void (*callback)()) __attribute__((weak));

namespace veltramond::app {
namespace {

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
constexpr int SecondsForAStep = 40;
#else
constexpr int SecondsForAStep = 4;
#endif

/// What the user did, with the numbers of the steps. A process that dies tells its end, also while static objects go.
std::string& story = *new std::string;

void TellStory() {
    std::string_view end = story;
    if (end.size() > 4000) end.remove_prefix(end.size() - 4000);
    for (std::string_view part : {std::string_view("\nThe random user's last steps:\n"), end, std::string_view("\n")}) {
        [[maybe_unused]] auto written = write(STDERR_FILENO, part.data(), part.size());
    }
}

void TellStoryAndDie(int signal) {
    TellStory();
    std::signal(signal, SIG_DFL);
    std::raise(signal);
}

void TellStoryAtDeath() {
    for (int signal : {SIGABRT, SIGALRM}) std::signal(signal, TellStoryAndDie);
    if (__sanitizer_set_death_callback) {
        __sanitizer_set_death_callback(TellStory);
    } else {
        for (int signal : {SIGSEGV, SIGFPE, SIGBUS}) std::signal(signal, TellStoryAndDie);
    }
}

/// In seconds, of this thread alone: other programs may be busy, and nobody waits for the workers.
double WorkingTime() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

/// Answers what went wrong, or nothing. The steps after that are taken out.
std::string Work(unsigned seed, std::vector<int>& steps) {
    constexpr int SecondsUntilItHangs = 300;  // by the clock on the wall: a busy machine is slow
    story = "RANDOM_USER_SEED=" + std::to_string(seed) + "\n";
    alarm(SecondsUntilItHangs);
    RandomUser user(seed, story);
    for (size_t i = 0; i < steps.size() && !user.IsTired(); ++i) {
        alarm(SecondsUntilItHangs);
        double start = WorkingTime();
        user.Do(steps[i]);
        bool isSlow = WorkingTime() - start >= SecondsForAStep;
        if (!isSlow && user.Fault().empty()) continue;
        steps.resize(i + 1);
        return isSlow ? "the step took too long" : user.Fault();
    }
    user.UndoAndRedoEverything();
    alarm(0);
    return user.Fault();
}

/// Leaves out what is not needed for a fault. Answers what then goes wrong.
std::string Shorten(unsigned seed, std::vector<int>& steps, std::string fault) {
    std::string shortStory = story;
    auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    for (size_t length = steps.size() / 2; length > 0; length /= 2) {
        for (size_t start = 0; start < steps.size() && std::chrono::steady_clock::now() < deadline;) {
            auto rest = steps;
            rest.erase(rest.begin() + start, rest.begin() + std::min(start + length, rest.size()));
            std::string found = Work(seed, rest);
            if (found.empty()) {
                start += length;
                continue;
            }
            steps = rest;
            fault = found;
            shortStory = story;
        }
    }
    story = shortStory;
    return fault;
}

int Setting(const char* name, int otherwise) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

/// By hand: RANDOM_USER_SECONDS for how long, RANDOM_USER_SEED for where to begin, and RANDOM_USER_STEPS to tell one story
/// again, all of it or some steps. RANDOM_USER_PICTURES is a folder for what the window showed at the last look, and what it
/// should have shown.
TEST(RandomUsers, DoNoHarm) {
    TellStoryAtDeath();
    auto seed = static_cast<unsigned>(Setting("RANDOM_USER_SEED", 1));
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(Setting("RANDOM_USER_SECONDS", 2));
    std::vector<int> steps(100);
    std::iota(steps.begin(), steps.end(), 1);
    const char* chosen = std::getenv("RANDOM_USER_STEPS");
    if (chosen) {
        std::istringstream numbers(chosen);
        steps.assign(std::istream_iterator<int>(numbers), {});
    }
    for (; std::chrono::steady_clock::now() < end; ++seed) {
        auto taken = steps;
        std::string fault = Work(seed, taken);
        if (!fault.empty()) {
            if (!chosen) fault = Shorten(seed, taken, fault);
            std::ostringstream numbers;
            for (int step : taken) numbers << step << ' ';
            FAIL() << fault << "\n" << story << "RANDOM_USER_STEPS=\"" << numbers.str() << "\"";
        }
        if (chosen) return;
    }
}

}  // namespace
}  // namespace veltramond::app
