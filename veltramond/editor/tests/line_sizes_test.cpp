/*
 * Compares LineSizes with a plain list that gets the same random changes, where a line of unknown
 * size counts with the estimated height and no width. After each step the line count, heights,
 * greatest width, search by distance and first unknown line have to agree.
 */
#include "veltramond/editor/view/lines/line_sizes.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <numeric>
#include <vector>

namespace veltramond::editor {
namespace {

TEST(LineSizes, AnswersAsAPlainListWould) {
    constexpr double Estimate = 10;
    std::vector<std::optional<platform::Size>> list(50);
    LineSizes sizes(50);
    sizes.SetEstimatedHeight(Estimate);
    // Seeded by default, so each run takes the same steps and a failure can be repeated.
    std::minstd_rand random;
    auto upTo = [&](size_t most) { return static_cast<int32_t>(random() % (most + 1)); };

    for (int step = 0; step < 2000; ++step) {
        int32_t first = upTo(list.size() - 1);
        int32_t count = std::min<int32_t>(upTo(3), static_cast<int32_t>(list.size()) - first);
        auto place = list.begin() + first;
        if (step % 3 == 0) {
            // Keeps the list from running empty, which upTo(list.size() - 1) could not stand: a
            // list of 40 can fall to 37, and below 40 five lines replace at most three.
            int32_t newCount = list.size() < 40 ? 5 : upTo(4);
            sizes.Replace(first, count, newCount);
            list.insert(list.erase(place, place + count), static_cast<size_t>(newCount), std::nullopt);
        } else {
            platform::Size size(upTo(100), upTo(30));
            sizes.Set(first, count, size);
            std::fill_n(place, count, size);
        }

        ASSERT_EQ(sizes.LineCount(), static_cast<int32_t>(list.size()));
        auto heightOf = [](const auto& size) { return size ? size->height : Estimate; };
        double top = 0;
        double width = 0;
        int32_t wanted = upTo(list.size() - 1);
        for (int32_t line = 0; line < wanted; ++line) top += heightOf(list[static_cast<size_t>(line)]);
        for (const auto& size : list) width = std::max(width, size ? size->width : 0);
        ASSERT_DOUBLE_EQ(sizes.HeightBefore(wanted), top);
        ASSERT_EQ(sizes.MaxWidth(), width);
        // A line of height 0 or 1 ends at or before top + 1, so that distance would belong to a
        // line further down.
        if (heightOf(list[static_cast<size_t>(wanted)]) > 1) {
            auto found = sizes.Find(top + 1);
            ASSERT_EQ(found.line, wanted);
            ASSERT_DOUBLE_EQ(found.distance, 1);
        }
        auto unknown = std::ranges::find_if(list, [](const auto& size) { return !size; });
        auto expected = unknown == list.end() ? std::nullopt : std::optional(static_cast<int32_t>(unknown - list.begin()));
        ASSERT_EQ(sizes.FindUnknown(), expected);
    }
}

TEST(LineSizes, EndsHold) {
    LineSizes sizes(3);
    sizes.SetEstimatedHeight(10);
    // Distances outside the lines are held to the first and the last one; the three lines end at
    // 30.
    EXPECT_EQ(sizes.Find(-5).line, 0);
    EXPECT_EQ(sizes.Find(500).line, 2);
    EXPECT_EQ(sizes.TotalHeight(), 30);
}

}  // namespace
}  // namespace veltramond::editor
