/*
 * Checks which rows a tree shows as items open, close, move and are read again. Tests describe a
 * tree as text, where a(b) puts b below a, then act on nodes or on the items' own lists and
 * compare the visible names in order. Some trees contain themselves, and there opening and
 * searching must still come to an end. The LongList tests count how many items are read from a
 * list of a thousand, so that showing, selecting and refreshing stay cheap.
 */
#include "veltramond/grids/tests/tree_test.h"
#include "veltramond/ui/data/data_filter.h"

namespace veltramond::grids {
namespace {

class TreeExpansion : public TreeTest {};

TEST_F(TreeExpansion, ShowsWhatIsOpenAndTellsOfWholeRanges) {
    Show(u"a(b(c d) e) f");
    EXPECT_EQ(Rows(), "a f");
    // Each change of the visible rows should raise one notice, however many rows it covers:
    // opening a brings in four rows at once.
    int notices = 0;
    auto told = tree->VisibleItems().CollectionChanged().Subscribe([&](auto&, auto&) { ++notices; });
    Node(u"b")->Expand();
    EXPECT_EQ(Rows(), "a f") << "it is open, but not in sight";
    Node(u"a")->Expand();
    EXPECT_EQ(Rows(), "a b c d e f");
    EXPECT_EQ(notices, 1);
    Node(u"a")->Collapse();
    EXPECT_EQ(Rows(), "a f");
    EXPECT_EQ(notices, 2);
    EXPECT_TRUE((*this)[u"b"]->isExpanded) << "closing an item leaves those below it alone";
    EXPECT_FALSE(Node(u"f")->Expand()) << "there is nothing below it";

    tree->ExpandAll();
    EXPECT_EQ(Rows(), "a b c d e f");
    // Unlike Collapse, this also closes the items further down, so b forgets that it was open.
    tree->CollapseAll();
    EXPECT_EQ(Rows(), "a f");
    EXPECT_FALSE((*this)[u"b"]->isExpanded);
}

TEST_F(TreeExpansion, BeginsAsTheItemsSay) {
    root = Tree(u"a(b(c) d) e(f)");
    // The flags are set before the tree sees the items, so it has to open them while it takes in
    // the root.
    for (auto* name : {u"a", u"b"}) (*this)[name]->isExpanded = true;
    std::string events;
    auto expanding = tree->ItemExpanding().Subscribe([&](auto&, auto& arguments) {
        auto& item = ItemAdapter::Of(arguments.item);
        events += base::ToUtf8(item.name);
        // Refusing b keeps c out of sight, while a stays open with b and d. The closed e is never
        // asked about.
        if (item.name == u"b") arguments.cancel = true;
    });
    tree->SetRootItem(root);
    EXPECT_EQ(Rows(), "a b d e");
    EXPECT_EQ(events, "ab");
    // The root becomes a row of its own and is closed, so it hides what was on show before.
    tree->SetIsRootItemVisible(true);
    EXPECT_EQ(Rows(), "root");
    tree->SetRootItem(nullptr);
    EXPECT_EQ(Rows(), "");
    EXPECT_TRUE(tree->IsEmpty());
}

TEST_F(TreeExpansion, FollowsItemsThatChange) {
    Show(u"a(b c d) e");
    (*this)[u"a"]->Expand(true);
    EXPECT_EQ(Rows(), "a b c d e");
    auto& children = *(*this)[u"a"]->children;
    auto c = children[1];
    // Nothing is below c yet, so this shows no more rows. It is opened again once it has a child.
    Node(u"c")->Expand();
    children.Insert(0, Make<Item>(u"new"));
    // The insertion gave new b c d; this takes d from index 3 to the front: d new b c.
    children.Move(3, 0);
    EXPECT_EQ(Rows(), "a d new b c e");
    c->children->Add(Make<Item>(u"first"));
    c->Expand(true);
    EXPECT_EQ(Rows(), "a d new b c first e");
    // An open item moves together with the rows below it, so "first" travels with c.
    children.Move(3, 1);
    EXPECT_EQ(Rows(), "a d c first new b e");
    // Replacing c also takes away the rows that were below it.
    children.Set(1, Make<Item>(u"other"));
    EXPECT_EQ(Rows(), "a d other new b e");
    children.Clear();
    EXPECT_EQ(Rows(), "a e");
    root->children->RemoveAt(0);
    EXPECT_EQ(Rows(), "e");
}

TEST_F(TreeExpansion, FollowsAListThatAListenerChangesWhileItGrows) {
    Show(u"a b");
    auto open = (*Tree(u"c(d)")->children)[0];
    open->isExpanded = true;
    auto expanding = tree->ItemExpanding().Subscribe([&](auto&, auto&) {
        // Runs while the tree is still taking in the added item, which is open and therefore
        // raises this event. The condition keeps the handler from moving the item again once it is
        // at the front.
        if ((*root->children)[0] != open) root->children->Move(2, 0);
    });
    root->children->Add(open);
    EXPECT_EQ(Rows(), "c d a b");
}

TEST_F(TreeExpansion, KeepsEqualItemsApart) {
    auto twice = Make<Item>(u"x");
    twice->children->Add(Make<Item>(u"below"));
    Show(u"a b");
    root->children->Add(twice);
    // The very same object is now in the list twice, so the object alone cannot tell which row is
    // meant.
    root->children->Insert(0, twice);
    EXPECT_EQ(Rows(), "x a b x");
    host.RunUntilIdle();
    // Holds both nodes beyond the removal below, so that the last one can be asked whether it is
    // still in use.
    Ref<TreeNode> first(tree->VisibleItems().NodeAt(0)), last(tree->VisibleItems().NodeAt(3));
    EXPECT_NE(first->Container(), last->Container());
    root->children->RemoveAt(0);
    EXPECT_EQ(Rows(), "a b x");
    EXPECT_FALSE(last->IsDisposed());
    // Only the remaining place opens. Had the removal hit the wrong node, this one would be
    // disposed.
    last->Expand();
    EXPECT_EQ(Rows(), "a b x below");
}

TEST_F(TreeExpansion, AsksForChildrenOnlyWhenItMust) {
    struct Lazy : ItemAdapter {
        int asked = 0;
        Value GetChildren(TreeListBox& owner, const Value& item) override {
            ++asked;
            return ItemAdapter::GetChildren(owner, item);
        }
    };
    auto lazy = Make<Lazy>();
    lazy->SetChildrenQueryModeDefault(TreeItemChildrenQueryMode::OnExpansion);
    tree->SetItemAdapter(lazy);
    Show(u"a(b) c");
    // Just the root was asked. Both a and c are closed, so their children are still unknown.
    EXPECT_EQ(lazy->asked, 1);
    EXPECT_TRUE(Row(u"c").IsExpandable()) << "nobody knows yet";
    Node(u"c")->Expand();
    EXPECT_FALSE(Row(u"c").IsExpandable());
    // Opening c was the second question. It found nothing, and the row no longer offers to expand.
    EXPECT_EQ(lazy->asked, 2);
}

TEST_F(TreeExpansion, OpensWhatRefersToItselfOnDemand) {
    Show(u"a(b) c");
    auto a = (*this)[u"a"], b = (*this)[u"b"];
    // b now contains both a and itself, so the tree has no natural end.
    for (const auto& item : {a, b}) b->children->Add(item);
    tree->ExpandAll();
    // Each item opens once on the way down. The inner a and b are repeats and stay closed.
    EXPECT_EQ(Rows(), "a b a b c");
    // Index 2 is the inner a. A single node can still be opened by request, which shows one more
    // b.
    Ref<TreeNode>(tree->VisibleItems().NodeAt(2))->Expand();
    EXPECT_EQ(Rows(), "a b a b b c") << "somebody has asked for it";
    // The search for an item that is nowhere must end too, although the items lead back to each
    // other.
    tree->SetSelectedItem(Make<Item>(u"nowhere"));
    tree->SetRootItem(nullptr);
    tree->SetRootItem(root);
    EXPECT_EQ(Rows(), "a b a b c") << "open items stay so";
    // Breaks the circle of references, which would otherwise keep the items alive.
    b->children->Clear();
}

TEST_F(TreeExpansion, ComesToAnEndWhereAllKnowEachOther) {
    root = Make<Item>(u"root");
    auto& items = *root->children;
    for (int i = 0; i < 18; ++i) items.Add(Make<Item>(u"i"));
    // Each of the 18 items contains the 17 others. Stopping only where an item repeats on its own
    // path would still allow 18! paths, so opening needs a tighter limit.
    for (const auto& item : items) {
        for (const auto& other : items) {
            if (other != item) item->children->Add(other);
        }
    }
    host.SetContent(tree);
    tree->SetRootItem(root);
    tree->ExpandAll();
    // More than 18 * 17 = 306 rows shows that opening went beyond the first level of 18; the upper
    // bound shows that it stopped in time.
    auto hasOpenedAll = [&] { return tree->VisibleItems().Count() > 18 * 17 && tree->VisibleItems().Count() < 50'000; };
    EXPECT_TRUE(hasOpenedAll()) << tree->VisibleItems().Count();
    tree->SetRootItem(nullptr);
    tree->SetRootItem(root);
    EXPECT_TRUE(hasOpenedAll()) << "open items stay so: " << tree->VisibleItems().Count();
    tree->SetSelectedItem(Make<Item>(u"nowhere"));
    for (const auto& item : items) item->children->Clear();
}

TEST_F(TreeExpansion, AsksForChildrenAnew) {
    Show(u"a(b) c");
    // The first round has a closed and the second open. New children must not change that state,
    // only what appears below a.
    for (bool isOpen : {false, true}) {
        Node(u"a")->SetIsExpanded(isOpen);
        (*this)[u"a"]->children = Make<Item::List>(std::vector{Make<Item>(u"new")});
        tree->InvalidateChildren((*this)[u"a"]);
        EXPECT_TRUE(Row(u"a").IsExpandable());
        EXPECT_EQ(Rows(), isOpen ? "a new c" : "a c");
    }
}

/// A long list is read where somebody needs its items.
class LongList : public TreeTest {
protected:
    // Counts each item fetched through ItemAt. The counter is mutable because reading is const.
    struct Counting : Item::List {
        mutable int read = 0;
        Value ItemAt(int index) const override {
            ++read;
            return Item::List::ItemAt(index);
        }
    };
    LongList() {
        root = Make<Item>(u"root");
        root->children = many;
        for (int i = 0; i < 1000; ++i) {
            many->Add(Make<Item>(u"i" + base::FromUtf8(std::to_string(i))));
            (*many)[i]->children->Add(Make<Item>(u"x"));
        }
        tree->SetIsDataVirtualizationEnabled(true);
        tree->SetSelectionMode(platform::SelectionMode::Extended);
        tree->SetRootItem(root);
        host.SetContent(tree);
        host.RunUntilIdle();
        auto note = [this](auto&, auto& arguments) { told.push_back(arguments.item); };
        subscriptions.push_back(tree->ItemSelecting().Subscribe(note));
        subscriptions.push_back(tree->ItemExpanding().Subscribe(note));
    }
    // Runs after each test of this fixture, so none of them may raise selecting or expanding for
    // an item that has not been read yet.
    ~LongList() override {
        for (const auto& item : told) EXPECT_TRUE(base::As<Item>(item.Object())) << "nobody is told of placeholders";
    }

    Ref<Counting> many = Make<Counting>();
    std::vector<Value> told;
    std::vector<Subscription> subscriptions;
};

TEST_F(LongList, IsReadWhereItIsSeen) {
    // All rows count from the start, although fewer than 100 of them have been read.
    EXPECT_EQ(tree->VisibleItems().Count(), 1000);
    EXPECT_GT(many->read, 10);
    EXPECT_LT(many->read, 100);
    EXPECT_EQ(tree->VisibleItems()[800], Value((*many)[800]));
    EXPECT_LT(many->read, 100);
    tree->SetSelectedItem((*many)[600]);
    host.RunUntilIdle();
    EXPECT_EQ(Selected(), "i600");
    EXPECT_TRUE(Row(u"i600").IsExpandable());
    Node(u"i600")->Expand();
    EXPECT_EQ(tree->VisibleItems().Count(), 1001);
}

// Does it once for an item of the long list and once for the child of that item, which needs its
// parent to be found first.
TEST_F(LongList, KeepsWhatIsSelectedWhenItIsReadAgain) {
    auto item = (*many)[600];
    for (const auto& selected : {item, (*item->children)[0]}) {
        tree->SetSelectedItem(selected);
        host.RunUntilIdle();
        many->read = 0;
        tree->InvalidateChildren(root);
        host.RunUntilIdle();
        EXPECT_EQ(tree->SelectedItem(), Value(selected));
        // Walking from the start to index 600 would already break this limit, so the search has to
        // begin elsewhere.
        EXPECT_LT(many->read, 100);
    }
    // The list now starts with the former item 300, so the parent of the selected child moves from
    // index 600 to 300.
    root->children = Make<Item::List>(std::vector(many->begin() + 300, many->end()));
    tree->InvalidateChildren(root);
    EXPECT_EQ(Selected(), "x") << "its folder has moved";
    // Only the first 300 items are left. The parent is gone, and the selection of its child with
    // it.
    root->children = Make<Item::List>(std::vector(many->begin(), many->begin() + 300));
    tree->InvalidateChildren(root);
    EXPECT_TRUE(tree->SelectedItem().IsNull());
}

TEST_F(LongList, IsReadForWhoeverSearches) {
    // The click gives the tree the focus, so that the typed letters reach its search.
    host.Click(Row(u"i0"));
    host.Type(u"i900");
    EXPECT_EQ(Selected(), "i900");
    // The predicate looks at real names, so each item has to be read before it is judged. Ten of a
    // thousand end in 99.
    auto filter = Make<ui::PredicateFilter>([](const Value& item) { return ItemAdapter::Of(item).name.ends_with(u"99"); });
    tree->SetDataFilter(filter);
    tree->SetIsFilterActive(true);
    host.RunUntilIdle();
    EXPECT_EQ(Rows(), "i99 i199 i299 i399 i499 i599 i699 i799 i899 i999");
    tree->SetIsFilterActive(false);
    host.RunUntilIdle();
    tree->SelectAll();
    EXPECT_EQ(tree->SelectedItems().Count(), 1000);
    EXPECT_TRUE(tree->SelectedItems().Contains((*many)[950]));
}

TEST_F(TreeExpansion, FindsItemsByTheirPath) {
    Show(u"a(b(c)) d");
    EXPECT_EQ(tree->GetFullPath((*this)[u"c"]), u"a\\b\\c");
    EXPECT_EQ(tree->GetItemByFullPath(u"a\\b"), Value((*this)[u"b"]));
    // These are an empty path, a missing child, a path that goes on below the childless c, and a b
    // that is not at the top level.
    for (auto* nowhere : {u"", u"a\\x", u"a\\b\\c\\d", u"b"}) EXPECT_TRUE(tree->GetItemByFullPath(nowhere).IsNull());
    // Selecting by path also opens a and b, since c would be out of sight otherwise.
    EXPECT_TRUE(tree->SelectItemByFullPath(u"a\\b\\c"));
    EXPECT_EQ(Rows(), "a b c d");
    EXPECT_EQ(Selected(), "c");
}

}  // namespace
}  // namespace veltramond::grids
