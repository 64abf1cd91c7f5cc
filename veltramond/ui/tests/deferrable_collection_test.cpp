/*
 * Checks a collection that can hold back its notices during a batch and can keep its items in the
 * order of a comparison. The listener writes property and collection events into one log, so the
 * tests compare their order as well as their number. Batches may be nested, and the outermost one
 * tells what happened. In the sorted tests texts are compared by length, so different texts can be
 * equal in order.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/ui/data/deferrable_observable_collection.h"
#include "veltramond/ui/names.h"

#include <gtest/gtest.h>
#include <utility>

namespace veltramond::ui {
namespace {

using Texts = DeferrableObservableCollection<std::u16string>;

/// Writes down what a collection tells: "Item[]", "Count", and each change with its place.
struct Listener {
    // The handlers hold the address of this listener, so it must not be copied or moved while it
    // is subscribed.
    explicit Listener(Texts& texts)
        : properties(texts.PropertyChanged().Subscribe(
              [this](auto&, const base::PropertyChangedEventArgs& e) { log.push_back(base::ToUtf8(e.propertyName)); })),
          changes(texts.CollectionChanged().Subscribe([this](auto&, const base::CollectionChangedEventArgs& e) {
              static constexpr const char* Names[] = {"Add", "Remove", "Replace", "Move", "Reset"};
              log.push_back(Names[static_cast<int>(e.action)] + std::to_string(e.newStartingIndex));
          })) {}

    std::vector<std::string> Take() { return std::exchange(log, {}); }

    std::vector<std::string> log;
    Subscription properties;
    Subscription changes;
};

int CompareLengths(const std::u16string& left, const std::u16string& right) {
    return static_cast<int>(left.size()) - static_cast<int>(right.size());
}

std::vector<std::u16string> ItemsOf(const Texts& texts) {
    return {texts.begin(), texts.end()};
}

TEST(DeferrableObservableCollection, TellsOfABatchOnceAtItsEnd) {
    auto texts = Make<Texts>();
    Listener listener(*texts);
    using Log = std::vector<std::string>;

    // An end without a beginning and a batch without changes both tell nothing.
    texts->EndUpdate();
    { UpdateBatch batch(*texts); }
    EXPECT_EQ(listener.Take(), Log());

    {
        UpdateBatch outer(*texts);
        {
            UpdateBatch inner(*texts);
            texts->Add(u"a");
        }
        EXPECT_TRUE(texts->IsDirty());
        EXPECT_TRUE(texts->IsPropertyChangeSuspended());
        EXPECT_EQ(listener.Take(), Log());
    }
    // A single change in a batch is told as itself, with its place. The two items added below
    // become one Reset, whose index is -1.
    EXPECT_EQ(listener.Take(), (Log{"Item[]", "Count", "Add0"}));
    EXPECT_FALSE(texts->IsDirty());

    texts->BeginUpdate();
    texts->AddRange(std::vector<std::u16string>{u"b", u"c"});
    texts->EndUpdate();
    EXPECT_EQ(listener.Take(), (Log{"Item[]", "Count", "Reset-1"}));

    texts->Remove(u"b");
    EXPECT_EQ(listener.Take().size(), 3u);
}

// The batch ends in a destructor, where the listener throws. Alone, that exception has to reach
// the caller. When the batch is left by another exception, a second one escaping would end the
// program, so the first one wins. The suspension has to be over in both cases.
TEST(DeferrableObservableCollection, EndsABatchWhateverIsThrown) {
    auto texts = Make<Texts>();
    auto failing =
        texts->CollectionChanged().Subscribe([](auto&, auto&) { throw base::InvalidOperationException(u"listener"); });
    auto change = [&](bool fails) {
        UpdateBatch batch(*texts);
        texts->Add(u"a");
        if (fails) throw base::NotSupportedException(u"batch");
    };
    EXPECT_THROW(change(false), base::InvalidOperationException);
    base::LogListener silence([](const std::u16string&) {});
    EXPECT_THROW(change(true), base::NotSupportedException);
    EXPECT_FALSE(texts->IsPropertyChangeSuspended());
}

TEST(DeferrableObservableCollection, PutsNewItemsWhereTheyBelong) {
    auto stable = Make<Texts>(CompareLengths, true);
    stable->AddRange(std::vector<std::u16string>{u"bb", u"a", u"cc"});
    EXPECT_EQ(ItemsOf(*stable), (std::vector<std::u16string>{u"a", u"bb", u"cc"}));
    // Asks for the front, but the shorter "a" stays before it. Among texts of equal length the
    // wanted place counts, so "dd" goes before "bb" and "ee", which is added at the end, behind
    // "cc".
    stable->Insert(0, u"dd");
    stable->Add(u"ee");
    EXPECT_EQ(ItemsOf(*stable), (std::vector<std::u16string>{u"a", u"dd", u"bb", u"cc", u"ee"}));

    auto quick = Make<Texts>(CompareLengths);
    for (size_t length : {4, 1, 3, 9, 2, 3}) quick->Add(std::u16string(length, u'x'));
    // Without the stable sort the order among equal lengths is left open, so only the lengths are
    // compared.
    EXPECT_TRUE(std::ranges::is_sorted(*quick, {}, &std::u16string::size));
}

TEST(DeferrableObservableCollection, ReplacesTheItemAskedForAndMovesIt) {
    for (bool useStableSort : {false, true}) {
        auto texts = Make<Texts>(CompareLengths, useStableSort);
        texts->AddRange(std::vector<std::u16string>{u"a", u"bb", u"ccc"});
        Listener listener(*texts);
        // The new text takes the place of "a" first and then moves to where its length belongs,
        // from 0 to 2. The number of items stays the same, so "Count" is not told.
        texts->Set(0, u"dddd");
        EXPECT_EQ(ItemsOf(*texts), (std::vector<std::u16string>{u"bb", u"ccc", u"dddd"}));
        EXPECT_EQ(listener.Take(), (std::vector<std::string>{"Item[]", "Replace0", "Item[]", "Move2"}));
        texts->Set(1, u"eee");
        // The 2 means the place after the earlier moves, so "dddd" is replaced, and the short "f"
        // moves to the front.
        texts->Set(2, u"f");
        EXPECT_EQ(ItemsOf(*texts), (std::vector<std::u16string>{u"f", u"bb", u"eee"}));
    }
}

}  // namespace
}  // namespace veltramond::ui
