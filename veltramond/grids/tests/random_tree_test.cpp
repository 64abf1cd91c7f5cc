/*
 * Checks a tree list after random steps in two ways. The first test repeats changes of expansion
 * and filter in Model, which keeps plain sets of open items, and compares the rows; the selection
 * is held against what the selection events reported. The second has no model: its listeners
 * change items or throw in the middle of input, and the visible rows must match a walk over the
 * list's own nodes. Model reads the same live items as the list, so additions and moves need no
 * copying, but Forget must come before an item is removed.
 */
#include "veltramond/grids/tests/random_seeds.h"
#include "veltramond/grids/tests/tree_test.h"

#include <random>
#include <set>

namespace veltramond::grids {
namespace {

/// What the list should show, kept in the simplest way there is: the items, and which of them are open.
class Model {
public:
    explicit Model(Ref<Item> root) : root(std::move(root)) {}

    std::vector<Item*> Rows() const {
        std::vector<Item*> rows;
        AddRows(*root, rows);
        return rows;
    }

    // An item passes for its own name or for that of any descendant, so the way to a match stays
    // visible: with the letter c, a parent aab passes because of a child abc.
    bool Passes(const Item& item) const {
        if (letter == 0 || item.name.find(letter) != item.name.npos) return true;
        return std::ranges::any_of(*item.children, [&](const auto& child) { return Passes(*child); });
    }
    bool IsOpen(const Item& item) const { return open.contains(&item); }
    bool CanOpen(const Item& item) const {
        return std::ranges::any_of(*item.children, [&](const auto& child) { return Passes(*child); });
    }
    // An item without a passing child keeps its state, whether it is to be opened or closed.
    void Open(const Item& item, bool isOpen) {
        if (!CanOpen(item)) return;
        isOpen ? static_cast<void>(open.insert(&item)) : static_cast<void>(open.erase(&item));
    }

    /// 0 ends the filter.
    void Filter(char16_t newLetter, const std::set<const Item*>& aboveSelected) {
        // Saved only on entering the filter. Going from a to b keeps the state from before a, not
        // the one the filter made.
        if (letter == 0 && newLetter != 0) former = open;
        // Read before letter is overwritten, and letter is overwritten before the walk, since
        // Passes depends on it.
        bool wasFiltering = letter != 0;
        letter = newLetter;
        if (letter != 0) {
            OpenWhatLeadsToMatches(*root);
        } else if (wasFiltering) {
            // What was opened or closed during filtering is dropped, except that the items above
            // the selection are opened so that it stays visible.
            open = former;
            open.insert(aboveSelected.begin(), aboveSelected.end());
        }
    }
    // Both sets must let go, or the end of a filter would bring the item back. They hold bare
    // addresses, and a new item at a freed address would otherwise appear open. The children are
    // walked too, so call this while they are still attached.
    void Forget(const Item& item) {
        open.erase(&item);
        former.erase(&item);
        for (const auto& child : *item.children) Forget(*child);
    }
    // New items may bring new matches, and what leads to them has to be opened under a filter.
    // This also opens again what was closed by hand on the way to a match.
    void Refresh() {
        if (letter != 0) OpenWhatLeadsToMatches(*root);
    }

private:
    void AddRows(const Item& parent, std::vector<Item*>& rows) const {
        for (const auto& child : *parent.children) {
            if (!Passes(*child)) continue;
            rows.push_back(child.get());
            if (IsOpen(*child)) AddRows(*child, rows);
        }
    }
    void OpenWhatLeadsToMatches(const Item& item) {
        for (const auto& child : *item.children) OpenWhatLeadsToMatches(*child);
        if (&item != root.get() && CanOpen(item)) open.insert(&item);
    }

    Ref<Item> root;
    std::set<const Item*> open, former;
    char16_t letter = 0;
};

class LetterFilter : public ui::DataFilterBase {
    CLASS(LetterFilter, ui::DataFilterBase)
public:
    char16_t letter = u'a';
    // Judges the item alone. Unlike Model::Passes it does not look at children, so keeping the
    // parents of a match is left to the list.
    ui::DataFilterResult Filter(const Value& item, const Value&) const override {
        return ResultFor(ItemAdapter::Of(item).name.find(letter) != std::u16string::npos);
    }
    void SetLetter(char16_t value) {
        letter = value;
        RaiseFilterChangedEvent();
    }
};

class RandomTree : public TreeTest, public testing::WithParamInterface<int> {
protected:
    int Number(int limit) { return std::uniform_int_distribution(0, limit - 1)(random); }

    // From depth 0 there are at most three levels below, with up to three children each, so at
    // most 1 + 3 + 9 + 27 = 40 items. Names use the letters a to h and may repeat.
    Ref<Item> NewItem(int depth = 0) {
        std::u16string name;
        for (int i = 0; i < 3; ++i) name += static_cast<char16_t>(u'a' + Number(8));
        auto item = Make<Item>(name);
        item->isExpanded = someBeginOpen && Number(3) == 0;
        if (depth < 3) {
            for (int i = Number(4); i > 0; --i) item->children->Add(NewItem(depth + 1));
        }
        return item;
    }
    // Goes down to a random child with a chance of three in four at each level, so it may return
    // the root itself or stop above the leaves.
    Ref<Item> Any() {
        auto item = root;
        while (item->children->Count() > 0 && Number(4) > 0) item = (*item->children)[Number(item->children->Count())];
        return item;
    }
    std::set<const Item*> AboveSelected() {
        std::set<const Item*> above;
        auto& selected = tree->SelectedItems();
        for (int i = 0; i < selected.Count(); ++i) {
            for (auto* node : selected.NodeAt(i)->GetAncestorNodes()) above.insert(&ItemAdapter::Of(node->Item()));
        }
        return above;
    }
    std::string Text(const std::vector<Item*>& rows) {
        std::string text;
        for (auto* row : rows) text += base::ToUtf8(row->name) + " ";
        return text;
    }

    // A fatal failure here returns only from Check, so the caller's loop has to look at
    // HasFatalFailure.
    void Check(Model& model) {
        std::vector<Item*> shown;
        auto& rows = tree->VisibleItems();
        for (int i = 0; i < rows.Count(); ++i) {
            shown.push_back(&ItemAdapter::Of(rows[i]));
            EXPECT_TRUE(rows.NodeAt(i)->IsVisible());
            EXPECT_EQ(rows.NodeAt(i)->VisibleItemsIndex(), i);
            EXPECT_EQ(tree->Items()[i], rows[i]) << "the copy that the rows are made from";
        }
        ASSERT_EQ(Text(shown), Text(model.Rows()));
        ASSERT_EQ(tree->IsEmpty(), shown.empty());

        std::set<Item*> selected;
        auto& selection = tree->SelectedItems();
        for (int i = 0; i < selection.Count(); ++i) {
            EXPECT_TRUE(selection.NodeAt(i)->IsVisible());
            EXPECT_TRUE(selection.NodeAt(i)->IsSelected());
            selected.insert(&ItemAdapter::Of(selection[i]));
        }
        ASSERT_EQ(selected, told) << "the events tell the whole story";
        ASSERT_TRUE(tree->SelectedItem().IsNull() ? selection.IsEmpty() : selection.Contains(tree->SelectedItem()));
    }

    std::mt19937 random{static_cast<unsigned>(GetParam())};
    // Must stay false with Model, which starts with everything closed and does not read
    // isExpanded.
    bool someBeginOpen = false;
    std::set<Item*> told;
};

TEST_P(RandomTree, IsWhatAPlainModelSays) {
    SCOPED_TRACE("seed " + std::to_string(GetParam()));
    root = NewItem();
    for (int i = 0; i < 5; ++i) root->children->Add(NewItem());
    Model model(root);
    auto filter = Make<LetterFilter>();
    tree->SetItemAdapter(Make<ItemAdapter>());
    tree->SetRootItem(root);
    tree->SetDataFilter(filter);
    tree->SetAutoExpandItemsOnFilter(true);
    tree->SetIsDataVirtualizationEnabled(GetParam() % 3 == 0);
    tree->SetSelectionMode(GetParam() % 2 ? platform::SelectionMode::Extended : platform::SelectionMode::Single);
    host.SetContent(tree);
    auto changes = tree->SelectionChanged().Subscribe([&](auto&, const platform::SelectionChangedEventArgs& change) {
        // Taking away an item that was never reported as selected, or adding one twice, is a
        // failure. Check then compares told with the real selection.
        for (const auto& item : change.removedItems) EXPECT_EQ(told.erase(&ItemAdapter::Of(item)), 1);
        for (const auto& item : change.addedItems) EXPECT_TRUE(told.insert(&ItemAdapter::Of(item)).second);
    });

    for (int step = 0; step < 300 && !HasFatalFailure(); ++step) {
        auto item = Any();
        auto& children = *item->children;
        int count = children.Count();
        int action = Number(12);
        SCOPED_TRACE("step " + std::to_string(step) + ", action " + std::to_string(action) + " at " +
                     base::ToUtf8(item->name) + (tree->IsFilterActive() ? ", filtered" : ""));
        if (action <= 3 && item != root) {
            bool isOpen = !model.IsOpen(*item);
            model.Open(*item, isOpen);
            auto node = tree->GetTreeNode(item, true);
            if (node) isOpen ? node->Expand() : node->Collapse();
            // An item that nobody can see yet has no node, and begins closed.
            if (!node) model.Forget(*item);
        } else if (action == 4) {
            children.Insert(Number(count + 1), NewItem());
        } else if (action == 5 && count > 0) {
            int place = Number(count);
            // Comes first, since RemoveAt may free the item that Forget walks.
            model.Forget(*children[place]);
            children.RemoveAt(place);
        } else if (action == 6 && count > 1) {
            // The model needs no word of a move: it reads the order from the children, and open
            // items are known by address.
            children.Move(Number(count), Number(count));
        } else if (action == 7 && count > 0) {
            int place = Number(count);
            model.Forget(*children[place]);
            children.Set(place, NewItem());
        } else if (action == 8 && tree->VisibleItems().Count() > 0) {
            auto& rows = tree->VisibleItems();
            Ref<TreeNode> from(rows.NodeAt(Number(rows.Count()))), to(rows.NodeAt(Number(rows.Count())));
            bool isExtended = tree->SelectionMode() != platform::SelectionMode::Single;
            isExtended ? tree->SelectVisibleRange(*from, *to) : tree->SetSelectedItem(to->Item());
        } else if (action == 9 && tree->VisibleItems().Count() > 0) {
            auto& rows = tree->VisibleItems();
            tree->AddToSelection(*Ref<TreeNode>(rows.NodeAt(Number(rows.Count()))), true, Number(2) == 0);
        } else if (action == 10) {
            auto letter = static_cast<char16_t>(u'a' + Number(8));
            // Taken before the filter changes, which may alter the selection.
            auto above = AboveSelected();
            filter->SetLetter(letter);
            tree->SetIsFilterActive(Number(2) == 0);
            model.Filter(tree->IsFilterActive() ? letter : u'\0', above);
        }
        host.RunUntilIdle();
        // The count is from before the change, so a removal or replacement that found no children
        // is not included. A move is left out because it brings no new match.
        bool hasChangedItems = action == 4 || ((action == 5 || action == 7) && count > 0);
        if (hasChangedItems) model.Refresh();
        Check(model);
    }
}

/// Keys, clicks and drags, while listeners change the items behind the list's back.
TEST_P(RandomTree, SurvivesListenersThatChangeIt) {
    SCOPED_TRACE("seed " + std::to_string(GetParam()));
    someBeginOpen = true;
    root = NewItem();
    for (int i = 0; i < 8; ++i) root->children->Add(NewItem());
    auto filter = Make<LetterFilter>();
    tree->SetRootItem(root);
    tree->SetDataFilter(filter);
    tree->SetAutoExpandItemsOnFilter(GetParam() % 3 == 0);
    tree->SetIsDataVirtualizationEnabled(GetParam() % 5 == 0);
    tree->SetSelectionMode(static_cast<platform::SelectionMode>(GetParam() % 3));
    host.SetContent(tree);
    int depth = 0;
    bool throws = GetParam() % 4 == 0;
    auto meddle = [&] {
        if (throws && Number(20) == 0) throw base::InvalidOperationException(u"a listener");
        // A change made here can raise events that lead back here. The depth limit allows three
        // nested changes, and one call in six gets as far as trying one.
        if (depth > 2 || Number(6) > 0) return;
        ++depth;
        auto item = Any();
        int count = item->children->Count();
        int action = Number(5);
        if (action == 0) item->children->Add(NewItem());
        if (action == 1 && count > 0) item->children->RemoveAt(Number(count));
        if (action == 2) item->children->Clear();
        if (action == 3) item->Expand(!item->isExpanded);
        if (action == 4 && count > 1) item->children->Move(Number(count), Number(count));
        --depth;
    };
    auto listen = [&](auto& event) { return event.Subscribe([&](auto&, auto&) { meddle(); }); };
    Subscription listening[] = {listen(tree->ItemExpanding()),  listen(tree->ItemExpanded()),
                                listen(tree->ItemCollapsing()), listen(tree->ItemCollapsed()),
                                listen(tree->ItemSelecting()),  listen(tree->SelectionChanged())};
    using Key = platform::VirtualKey;
    const Key keys[] = {Key::Up,       Key::Down,     Key::Left,   Key::Right, Key::Home,  Key::End,
                        Key::PageUp,   Key::PageDown, Key::Back,   Key::A,     Key::Space, Key::Enter,
                        Key::Multiply, Key::Subtract, Key::Divide, Key::F2};
    for (int step = 0; step < 150 && !HasFailure(); ++step) {
        int action = Number(12);
        SCOPED_TRACE("step " + std::to_string(step) + ", action " + std::to_string(action));
        // Each product is 1 only when both draws are 1, so the 4 and the 1 each appear in about a
        // quarter of the steps, and 9 of 16 steps have no modifier.
        auto modifiers = static_cast<platform::VirtualKeyModifiers>(Number(2) * Number(2) * 4 + Number(2) * Number(2));
        try {
            if (action <= 5) host.PressKey(keys[Number(std::size(keys))], modifiers);
            if (action == 6 || action == 7) host.Click({Number(80) + 5.0, Number(400) + 0.0});
            if (action == 8) host.Wheel(Number(2) ? 120 : -120);
            if (action == 9) meddle();
            if (action == 10) filter->SetLetter(static_cast<char16_t>(u'a' + Number(8)));
            if (action == 11) tree->SetIsFilterActive(Number(3) == 0);
            // Idle work may raise events too, so it belongs inside the try. After a throw it is
            // run again so that the checks see a settled list.
            host.RunUntilIdle();
        } catch (const base::InvalidOperationException&) {
            host.RunUntilIdle();
        }

        auto& rows = tree->VisibleItems();
        std::vector<TreeNode*> expected;
        // A node that fails the filter hides its whole subtree, and a closed node hides its
        // children. The lambda is a std::function because it calls itself.
        std::function<void(TreeNode&)> add = [&](TreeNode& parent) {
            for (const auto& node : parent.ChildNodes()) {
                if (!node->PassesFilter()) continue;
                expected.push_back(node.get());
                if (node->IsExpanded()) add(*node);
            }
        };
        add(*tree->OriginTreeNode());
        ASSERT_EQ(rows.Count(), expected.size());
        for (int i = 0; i < rows.Count(); ++i) {
            ASSERT_EQ(rows.NodeAt(i).get(), expected[i]);
            ASSERT_TRUE(expected[i]->IsVisible() && !expected[i]->IsDisposed());
            const Value& copy = tree->Items()[i];  // maybe a placeholder until somebody asks for the item
            ASSERT_EQ(rows[i], copy);
            ASSERT_EQ(expected[i]->IsSelected(), tree->SelectedItems().Contains(*expected[i]));
            // A row may have no container, but one that exists must carry the node of its index.
            auto row = base::As<TreeListBoxItem>(tree->ContainerFromIndex(i));
            ASSERT_TRUE(!row || row->TreeNode().get() == expected[i]);
        }
        for (int i = 0; i < tree->SelectedItems().Count(); ++i) {
            ASSERT_TRUE(tree->SelectedItems().NodeAt(i)->IsVisible() && tree->SelectedItems().NodeAt(i)->IsSelected());
        }
        Value selected = tree->SelectedItem();
        ASSERT_TRUE(selected.IsNull() ? tree->SelectedItems().IsEmpty() : tree->SelectedItems().Contains(selected));
    }
}

// With the default seeds 1 to 20, listeners throw for 4, 8, 12, 16 and 20.
INSTANTIATE_TEST_SUITE_P(Seeds, RandomTree, Seeds(20));

}  // namespace
}  // namespace veltramond::grids
