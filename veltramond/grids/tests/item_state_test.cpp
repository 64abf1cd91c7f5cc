/*
 * Checks how a tree and its items agree on what is selected, and that both stay consistent when an
 * adapter throws. The items count the writes they get, so a test can tell a selection that was
 * read from one that was written back. A tree first takes the state from its items; after that
 * user input writes to them and their notifications change the tree.
 */
#include "veltramond/grids/tests/tree_test.h"

namespace veltramond::grids {
namespace {

using platform::SelectionMode;

/// Items that know whether they are selected.
class Choice : public Item {
    CLASS(Choice, Item)
public:
    using Item::Item;
    bool isSelected = false;
    int writes = 0;
    void Select(bool value) { SetProperty(isSelected, value, u"IsSelected"); }
    // An empty name says that any of the properties may have changed, so a listener has to read
    // again whatever it follows.
    void TellAll() { OnPropertyChanged(u""); }
};

class ChoiceAdapter : public ItemAdapter {
    CLASS(ChoiceAdapter, ItemAdapter)
public:
    // Names the property to listen for. The overrides below read and write the value itself.
    ChoiceAdapter() { SetIsSelectedPath(u"IsSelected"); }
    static Choice& Of(const Value& item) { return static_cast<Choice&>(*item.Object()); }
    bool GetIsSelected(TreeListBox&, const Value& item) override { return Of(item).isSelected; }
    void SetIsSelected(TreeListBox&, const Value& item, bool value) override {
        // Counts before the value is compared, so a write that changes nothing shows up as well.
        ++Of(item).writes;
        Of(item).Select(value);
    }
};

class ItemState : public TreeTest {
protected:
    ItemState() { tree->SetItemAdapter(Make<ChoiceAdapter>()); }
    // Sets the field directly and before the item joins its parent: there is no notification and
    // no counted write, and the tree meets the item with its state in place.
    Ref<Choice> Add(const Ref<Item>& parent, std::u16string name, bool isSelected = false) {
        auto item = Make<Choice>(name);
        item->isSelected = isSelected;
        parent->children->Add(item);
        return item;
    }
    void ShowRoot() {
        tree->SetRootItem(root);
        host.SetContent(tree);
        host.RunUntilIdle();
    }
};

TEST_F(ItemState, SelectsWhatSaysSo) {
    // Several items say that they are selected, which a single selection could not hold.
    tree->SetSelectionMode(SelectionMode::Extended);
    root = Make<Choice>(u"root");
    auto a = Add(root, u"a", true);
    auto hidden = Add(a, u"hidden", true);
    Add(root, u"b");
    ShowRoot();
    EXPECT_TRUE(hidden->isSelected) << "showing a list changes no item";
    // Reading the state at the start must not echo back, not even for hidden, which has no row
    // yet.
    EXPECT_EQ(hidden->writes + a->writes, 0);
    auto late = Add(root, u"late", true);
    host.RunUntilIdle();
    EXPECT_TRUE(late->isSelected);
    EXPECT_EQ(late->writes, 0);
    EXPECT_TRUE(Row(u"late").IsSelected());
    // Now hidden gets its row, and its own word is enough to select it.
    Node(u"a")->Expand();
    host.RunUntilIdle();
    EXPECT_TRUE(Row(u"hidden").IsSelected());
    EXPECT_EQ(Selected(), "a hidden late");
    late->Select(false);
    EXPECT_EQ(Selected(), "a hidden");
    // A plain click selects b alone, and both items that lose the selection must be told.
    host.Click(Row(u"b"));
    EXPECT_FALSE(a->isSelected || hidden->isSelected);
}

TEST_F(ItemState, LeavesAloneWhatItemsDoNotTell) {
    auto plain = Make<TreeListBoxItemAdapter>();
    root = Make<Choice>(u"root");
    auto a = Add(root, u"a");
    Add(a, u"b");
    // Answers for the children alone and names no property for selection.
    struct Plain : TreeListBoxItemAdapter {
        Value GetChildren(TreeListBox&, const Value& item) override { return ItemAdapter::Of(item).children; }
    };
    tree->SetItemAdapter(Make<Plain>());
    ShowRoot();
    host.Click(Row(u"a"));
    Node(u"a")->Expand();
    // The item reports a change of everything. As the adapter cannot read a selection from it, the
    // tree has to keep what the click selected.
    a->TellAll();
    host.RunUntilIdle();
    EXPECT_EQ(Rows(), "a b");
    EXPECT_EQ(Selected(), "a");
}

/// Whoever throws, the rows are those of the open nodes.
TEST_F(ItemState, StaysWholeWhenSomebodyThrows) {
    // Passes calls on until throws is set, so the tree can be shown undisturbed and then fail at a
    // chosen moment. The filter fails for e alone.
    struct Thrower : ChoiceAdapter {
        bool throws = false;
        void SetIsExpanded(TreeListBox& owner, const Value& item, bool value) override {
            if (throws) throw base::InvalidOperationException(u"no");
            ChoiceAdapter::SetIsExpanded(owner, item, value);
        }
        void SetIsSelected(TreeListBox& owner, const Value& item, bool value) override {
            if (throws) throw base::InvalidOperationException(u"no");
            ChoiceAdapter::SetIsSelected(owner, item, value);
        }
        ui::DataFilterResult Filter(TreeListBox& owner, const Value& item) override {
            if (throws && Of(item).name == u"e") throw base::InvalidOperationException(u"no");
            return ChoiceAdapter::Filter(owner, item);
        }
    };
    auto thrower = Make<Thrower>();
    tree->SetItemAdapter(thrower);
    root = Make<Choice>(u"root");
    auto a = Add(root, u"a");
    Add(Add(a, u"b"), u"c");
    auto d = Add(root, u"d");
    Add(d, u"e");
    ShowRoot();
    thrower->throws = true;
    EXPECT_THROW(Node(u"a")->Expand(), base::InvalidOperationException);
    // Whether the node ends open or closed is left to the tree; what counts is that the rows agree
    // with the node.
    EXPECT_EQ(Rows(), Node(u"a")->IsExpanded() ? "a b d" : "a d");
    EXPECT_THROW(tree->AddToSelection(*Node(u"d"), false, true), base::InvalidOperationException);
    EXPECT_EQ(Selected(), Node(u"d")->IsSelected() ? "d" : "");
    // No selected item and no selected row have to go together, even after the failure.
    EXPECT_EQ(tree->SelectedItem().IsNull(), Selected().empty());
    // Once the adapter works again the same steps must succeed, so the failure has left nothing
    // half done behind.
    thrower->throws = false;
    Node(u"a")->Collapse();
    Node(u"a")->Expand();
    EXPECT_EQ(Rows(), "a b d");
    tree->AddToSelection(*Node(u"d"), false, true);
    EXPECT_EQ(Selected(), "d");
}

}  // namespace
}  // namespace veltramond::grids
