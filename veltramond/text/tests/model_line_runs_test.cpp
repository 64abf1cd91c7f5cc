/*
 * Puts LineRuns and a plain vector with one value for each line through the same 5000 random
 * replacements. Every twentieth time both are read from a random line on and compared. The seed is
 * in the trace, so a failure names it.
 */
#include "veltramond/text/model/line_runs.h"

#include <gtest/gtest.h>
#include <random>

namespace veltramond::text {
namespace {

TEST(LineRuns, AgreeWithAPlainList) {
    unsigned seed = std::random_device()();
    SCOPED_TRACE("seed " + std::to_string(seed));
    std::mt19937 random(seed);
    auto number = [&](int32_t high) { return std::uniform_int_distribution(0, high)(random); };
    LineRuns<int> runs;
    std::vector<int> lines;
    for (int edit = 0; edit < 5000; ++edit) {
        int32_t first = number(static_cast<int32_t>(lines.size()) + 5);
        int32_t count = number(100) == 0 ? number(500) : number(3);
        std::vector<LineRuns<int>::Run> inserted;
        for (int32_t run = number(100) == 0 ? 2000 : number(3); run > 0; --run)
            inserted.push_back({1 + number(3), number(4)});

        runs.Replace(first, count, inserted);
        // An edit may start up to 5 lines past the end; the lines between then have the value 0.
        if (first > int32_t(lines.size())) lines.resize(first);
        auto place = lines.begin() + first;
        place = lines.erase(place, place + std::min<ptrdiff_t>(count, lines.end() - place));
        std::vector<int> added;
        for (const auto& run : inserted) added.insert(added.end(), run.count, run.value);
        lines.insert(place, added.begin(), added.end());
        if (edit % 20 != 0) continue;

        first = number(static_cast<int32_t>(lines.size()));
        std::vector<int> found;
        for (const auto& run : runs.Get(first, 3000)) found.insert(found.end(), run.count, run.value);
        std::vector<int> expected(lines.begin() + first, lines.end());
        // Get has to fill up with zeros as well: with 10 lines left, 2990 follow.
        expected.resize(3000);
        ASSERT_EQ(found, expected);
    }
}

}  // namespace
}  // namespace veltramond::text
