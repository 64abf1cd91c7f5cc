/*
 * Changes a followed list and checks what ItemsFollower counts and reports.
 */
#include "veltramond/plotting/items_follower.h"

#include "veltramond/base/observable_collection.h"

#include <gtest/gtest.h>

namespace veltramond::plotting {
namespace {

TEST(ItemsFollower, CountsWhatLeavesAtTheStart) {
    auto items = Make<base::ObservableCollection<double>>(std::vector<double>{1, 2, 3, 4});
    int changes = 0;
    ItemsFollower follower;
    follower.Follow(items, [&] { ++changes; });
    items->RemoveAt(0);
    items->Add(5);
    items->RemoveAt(1);
    items->RemoveAt(0);
    // Three items were removed, but the one at index 1 did not leave at the start.
    EXPECT_EQ(follower.CountOfLeft(), 2);
    EXPECT_EQ(changes, 4);
    items->Clear();
    EXPECT_EQ(follower.CountOfLeft(), 0);
    follower.Follow(u"1;2", nullptr);
    // This list is no longer followed: the count stays at four changes and the Clear.
    items->Add(1);
    EXPECT_EQ(changes, 5);
}

}  // namespace
}  // namespace veltramond::plotting
