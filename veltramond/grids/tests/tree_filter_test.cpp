/*
 * Checks what a tree shows and selects while a filter is on and after it ends. Filter() installs a
 * predicate on item names and runs the host until idle, since filtering waits for that moment.
 * Items that lead to a match stay, and can be opened automatically for as long as the filter
 * lasts.
 */
#include "veltramond/grids/tests/tree_test.h"
#include "veltramond/ui/data/data_filter.h"

namespace veltramond::grids {
namespace {

class TreeFilter : public TreeTest {
protected:
    /// Lets items with this letter pass.
    void Filter(char16_t letter, ui::DataFilterResult included = ui::DataFilterResult::Included) {
        auto filter = Make<ui::PredicateFilter>(
            [letter](const Value& item) { return ItemAdapter::Of(item).name.find(letter) != std::u16string::npos; });
        filter->SetIncludedFilterResult(included);
        tree->SetDataFilter(filter);
        tree->SetIsFilterActive(true);
        host.RunUntilIdle();
    }
    void EndFilter() {
        tree->SetIsFilterActive(false);
        host.RunUntilIdle();
    }
};

TEST_F(TreeFilter, KeepsWhatLeadsToMatches) {
    Show(u"a(b(x) c) d(e) x(f)");
    Node(u"d")->Expand();
    Filter(u'x');
    // b and its child x match below a, but a is closed and stays so.
    EXPECT_EQ(Rows(), "a x") << "nothing opens by itself";
    EndFilter();
    EXPECT_EQ(Rows(), "a d e x");

    tree->SetAutoExpandItemsOnFilter(true);
    Filter(u'x');
    EXPECT_EQ(Rows(), "a b x x");
    // The top-level x now brings its child f along, although f does not match.
    Filter(u'x', ui::DataFilterResult::IncludedWithDescendants);
    EXPECT_EQ(Rows(), "a b x x f");
    EndFilter();
    EXPECT_EQ(Rows(), "a d e x") << "open is what was open before";
}

TEST_F(TreeFilter, KeepsTheSelectionInSight) {
    Show(u"a(b(x) c) d");
    tree->SetAutoExpandItemsOnFilter(true);
    tree->SetSelectedItem((*this)[u"c"]);
    // Removes c, so the selection goes to its parent a.
    Filter(u'x');
    EXPECT_EQ(Rows(), "a b x");
    EXPECT_EQ(Selected(), "a") << "the nearest item that is left";
    tree->SetSelectedItem((*this)[u"x"]);
    EndFilter();
    EXPECT_EQ(Selected(), "x");
    // The selected x keeps a and b open after the filter has ended.
    EXPECT_EQ(Rows(), "a b x c d");
}

TEST_F(TreeFilter, FollowsItemsThatComeAndGo) {
    Show(u"a(b) c");
    tree->SetAutoExpandItemsOnFilter(true);
    Filter(u'x');
    EXPECT_EQ(Rows(), "");
    (*this)[u"b"]->children->Add(Make<Item>(u"x"));
    host.RunUntilIdle();
    EXPECT_EQ(Rows(), "a b x");
    (*this)[u"b"]->children->Clear();
    host.RunUntilIdle();
    EXPECT_EQ(Rows(), "");
}

TEST_F(TreeFilter, RunsOnceForManyChanges) {
    Show(u"a b");
    struct Counting : ItemAdapter {
        int asked = 0;
        ui::DataFilterResult Filter(TreeListBox& owner, const Value& item) override {
            ++asked;
            return ItemAdapter::Filter(owner, item);
        }
    };
    auto counting = Make<Counting>();
    tree->SetItemAdapter(counting);
    // Three filters are set before the host runs, so just the last one, for a, should be applied.
    for (char16_t letter : {u'x', u'y', u'a'}) {
        tree->SetDataFilter(
            Make<ui::PredicateFilter>([letter](const Value& item) { return ItemAdapter::Of(item).name[0] == letter; }));
        tree->SetIsFilterActive(true);
    }
    host.RunUntilIdle();
    EXPECT_EQ(Rows(), "a");
    // Running for each filter would ask three times as often.
    EXPECT_EQ(counting->asked, 3) << "the root and its two items";
}

}  // namespace
}  // namespace veltramond::grids
