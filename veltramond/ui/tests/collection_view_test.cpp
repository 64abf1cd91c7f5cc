/*
 * Checks a view that filters an observable list and keeps a current item in it. The tests change
 * the list or the view and compare the items and the current position with what is expected. The
 * fixture also turns each event into words of one string, which Told() hands over and empties, so
 * an expectation covers the events since the last call.
 */
#include "veltramond/ui/data/collection_view.h"

#include "veltramond/base/errors.h"
#include "veltramond/ui/data/deferrable_observable_collection.h"

#include <gtest/gtest.h>
#include <sstream>
#include <utility>

namespace veltramond::ui {
namespace {

using Numbers = base::ObservableCollection<int>;

/// A view of the numbers 1 to 6, and what it tells: "Add 2", "changing changed".
class CollectionViewTest : public testing::Test {
protected:
    std::string Told() { return std::exchange(told, {}); }
    std::vector<int> Items() const {
        std::vector<int> items;
        for (const auto& item : *view) items.push_back(item.As<int>());
        return items;
    }
    // Drops the words that setting the filter causes, so that a test sees what comes after it.
    void ShowEven() {
        view->SetFilter([](const Value& item) { return item.As<int>() % 2 == 0; });
        Told();
    }

    Ref<Numbers> numbers = Make<Numbers>(std::vector{1, 2, 3, 4, 5, 6});
    Ref<CollectionView> view = Make<CollectionView>(numbers);
    bool isRefused = false;

private:
    void Tell(const std::string& word) { told += (told.empty() ? "" : " ") + word; }

    // Stands before the subscriptions, whose handlers write into it, so that it is built before
    // them and destroyed after them.
    std::string told;
    Subscription collection = view->CollectionChanged().Subscribe([this](auto&, const auto& change) {
        constexpr const char* Names[] = {"Add", "Remove", "Replace", "Move", "Reset"};
        Tell(Names[static_cast<int>(change.action)]);
        if (change.action != base::CollectionChange::Reset) {
            // An addition has no old index and a removal no new one; the missing one is negative,
            // so the larger is the real place.
            Tell(std::to_string(std::max(change.newStartingIndex, change.oldStartingIndex)));
        }
    });
    Subscription changing = view->CurrentChanging().Subscribe([this](auto&, auto& arguments) {
        Tell("changing");
        arguments.cancel = isRefused;
    });
    Subscription changed = view->CurrentChanged().Subscribe([this](auto&, auto) { Tell("changed"); });
};

TEST_F(CollectionViewTest, FollowsTheList) {
    numbers->Insert(2, 9);
    EXPECT_EQ(Told(), "Add 2");
    ShowEven();
    EXPECT_EQ(Items(), (std::vector{2, 4, 6}));
    // The list is now 1 2 9 3 8 4 5 6 and the view 2 8 4 6, so the 8 is told at its place in the
    // view, 1, and not at 4.
    numbers->Insert(4, 8);  // behind 3, before 4
    EXPECT_EQ(Told(), "Add 1");
    numbers->Insert(0, 7);
    numbers->Remove(1);
    EXPECT_EQ(Told(), "");
    numbers->Remove(4);
    EXPECT_EQ(Told(), "Remove 2");
    // The 10 passes where the hidden 7 did not, and the view tells a Reset instead of working out
    // an addition.
    numbers->Set(0, 10);
    EXPECT_EQ(Told(), "Reset");
    EXPECT_EQ(Items(), (std::vector{10, 2, 8, 6}));
    numbers->Add(10);
    numbers->RemoveAt(numbers->Count() - 1);
    EXPECT_EQ(Items(), (std::vector{10, 2, 8, 6})) << "the last one of two equal items";
}

// The filter changes its mind without the view being told. The 3 has to go although it fails the
// filter by now, and the 4 stays because nothing filters the items anew.
TEST_F(CollectionViewTest, ForgetsRemovedItemsThatNoLongerPass) {
    int least = 3;
    view->SetFilter([&](const Value& item) { return item.As<int>() >= least; });
    least = 5;
    numbers->Remove(3);
    EXPECT_EQ(Items(), (std::vector{4, 5, 6}));
}

TEST_F(CollectionViewTest, MovesTheCurrentItem) {
    EXPECT_TRUE(view->IsCurrentBeforeFirst());
    // The view stands at -1 already, so this succeeds without an event. Further down the same call
    // fails, as the view then stands on an item.
    EXPECT_TRUE(view->MoveCurrentToPosition(-1));
    EXPECT_TRUE(view->MoveCurrentTo(2));
    EXPECT_EQ(Told(), "changing changed");
    isRefused = true;
    EXPECT_FALSE(view->MoveCurrentToNext());
    EXPECT_EQ(view->CurrentItem(), Value(2));
    isRefused = false;
    EXPECT_TRUE(view->MoveCurrentToLast());
    EXPECT_FALSE(view->MoveCurrentToNext());
    EXPECT_FALSE(view->MoveCurrentToPosition(-1));
    EXPECT_FALSE(view->MoveCurrentTo(99));
    EXPECT_EQ(view->CurrentPosition(), 5);
}

TEST_F(CollectionViewTest, KeepsTheCurrentItemWhileOthersComeAndGo) {
    view->MoveCurrentTo(4);
    numbers->Insert(0, 0);
    numbers->Remove(1);
    numbers->Remove(2);
    EXPECT_EQ(view->CurrentItem(), Value(4));
    Told();
    isRefused = true;  // nobody can keep it from standing elsewhere
    ShowEven();
    EXPECT_EQ(view->CurrentItem(), Value(4));
    // The list is 0 3 4 5 6 by now, of which 0 4 6 pass, so the 4 stands at 1.
    EXPECT_EQ(view->CurrentPosition(), 1);

    view->SetFilter([](const Value& item) { return item.As<int>() % 2 == 1; });
    // The 4 is filtered out, so the refusal that is still set has no effect: the events come, but
    // the position is lost.
    EXPECT_EQ(Told(), "Reset changing changed");
    EXPECT_TRUE(view->CurrentItem().IsNull());
    EXPECT_EQ(view->CurrentPosition(), -1);
}

// The position steps back by one, from 1 to 0 and then to -1, without the events for the current
// item.
TEST_F(CollectionViewTest, LosesARemovedCurrentItemToTheOneBefore) {
    view->MoveCurrentToPosition(1);
    Told();
    numbers->Remove(2);
    EXPECT_EQ(view->CurrentItem(), Value(1));
    numbers->Remove(1);
    EXPECT_EQ(view->CurrentPosition(), -1);
    EXPECT_EQ(Told(), "Remove 1 Remove 0");
}

TEST_F(CollectionViewTest, CatchesUpAfterADeferral) {
    {
        UpdateBatch outer(*view);
        {
            UpdateBatch inner(*view);
            numbers->Clear();
        }
        numbers->Add(7);
        // The move is held back with the rest, and its events follow the Reset when the outer
        // batch ends.
        view->MoveCurrentToFirst();
        EXPECT_EQ(view->Count(), 6);
        EXPECT_EQ(Told(), "");
    }
    EXPECT_EQ(Items(), std::vector{7});
    EXPECT_EQ(Told(), "Reset changing changed");
}

TEST(CollectionView, NeedsAList) {
    EXPECT_THROW(Make<CollectionView>(nullptr), base::ArgumentNullException);
}

}  // namespace
}  // namespace veltramond::ui
