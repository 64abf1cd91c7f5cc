/*
 * Checks how a tree's selected item and its model keep in step when SelectedItem is bound two ways
 * and RootItem one way. Tests set the model through SetCurrent and SetTop, while the binding
 * writes through WriteCurrent, so `told` holds just what the tree itself wrote. The tests then
 * change lists, roots and reading modes, and compare the selection with that record. An item that
 * the tree cannot find yet is waited for in silence, but losing an item that was selected is
 * written back as null.
 */
#include "veltramond/grids/tests/tree_test.h"
#include "veltramond/platform/properties/binding.h"

namespace veltramond::grids {
namespace {

/// What a tree's SelectedItem is bound to, both ways.
class Page : public base::ObservableObject {
    CLASS(Page, base::ObservableObject)
public:
    const Value& Top() const { return top; }
    void SetTop(const Value& value) { SetProperty(top, value, u"Top"); }
    const Value& Current() const { return current; }
    void SetCurrent(const Value& value) { SetProperty(current, value, u"Current"); }
    /// As the tree does.
    void WriteCurrent(const Value& value) {
        // Noted before the refusal below, so `told` also shows a write that the page turned down.
        told += value.IsNull() ? "null " : base::ToUtf8(ItemAdapter::Of(value).name) + " ";
        // A refused value leaves `current` as it was and raises no change, so the tree has to read
        // the property again to notice.
        if (value != refused) SetCurrent(value);
    }

    // The default of `refused` is a text, which equals no item, so a test has to set it before
    // anything is turned down.
    Value top, current, refused = u"nothing";
    std::string told;
};

class SelectedItem : public TreeTest {
protected:
    SelectedItem() {
        base::Describe<Page>(u"tests")
            .Property(u"Top", &Page::Top, &Page::SetTop)
            .Property(u"Current", &Page::Current, &Page::WriteCurrent);
        tree->SetDataContext(page);
        Bind(TreeListBox::SelectedItemProperty(), u"Current", platform::BindingMode::TwoWay);
        Bind(TreeListBox::RootItemProperty(), u"Top", platform::BindingMode::OneWay);
        host.SetContent(tree);
    }
    void Bind(const platform::DependencyProperty& property, const char16_t* path, platform::BindingMode mode) {
        tree->SetBinding(property, Make<platform::Binding>(platform::Binding::Settings{.path = path, .mode = mode}));
    }

    Ref<Page> page = Make<Page>();
};

TEST_F(SelectedItem, WaitsForAnItemThatIsNotThereYet) {
    root = Tree(u"a(b(c)) d");
    // There is no root yet, so the wish has to outlive the moment it is made and come true when
    // SetTop brings the tree.
    page->SetCurrent((*this)[u"c"]);
    page->SetTop(root);
    EXPECT_EQ(Selected(), "c");
    tree->SetIsRootItemVisible(true);
    EXPECT_EQ(Selected(), "c");

    auto later = Make<Item>(u"later");
    page->SetCurrent(later);
    // The item is in no list, so the selection is empty, yet the model must keep its wish: a null
    // written here would lose it before the item arrives.
    EXPECT_EQ(Selected(), "");
    (*this)[u"a"]->children->Add(Make<Item>(u"other"));
    EXPECT_EQ(Selected(), "");
    // Focus coming into the tree must not pick an item either, which the empty `told` below
    // confirms.
    Press({platform::VirtualKey::Tab});
    EXPECT_TRUE(tree->IsKeyboardFocusWithin());
    (*this)[u"a"]->children->Add(later);
    EXPECT_EQ(Selected(), "later");
    EXPECT_EQ(page->told, "") << "nobody has chosen anything";
    // "later" was really selected this time, and the new root lacks it, so this loss is told.
    page->SetTop(Tree(u"x"));
    EXPECT_EQ(page->told, "null ");
}

TEST_F(SelectedItem, TellsOnlyWhatIsChosen) {
    root = Tree(u"a b c");
    page->SetTop(root);
    host.RunUntilIdle();
    for (auto name : {u"a", u"b"}) host.Click(Row(name));
    EXPECT_EQ(page->told, "a b ");
    // The list itself is unchanged; just the notice is raised, with empty arguments. The tree has
    // to find its selection again without writing to the model.
    root->children->CollectionChanged().Raise(*root->children, {});
    EXPECT_EQ(Selected(), "b") << "a list that was sorted has what it had";
    tree->SetSelectionMode(platform::SelectionMode::Extended);
    tree->AddToSelection(*Node(u"c"), true, false);
    root->children->CollectionChanged().Raise(*root->children, {});
    EXPECT_EQ(Selected(), "b c");
    // Adding c is the one new entry, so neither raised notice wrote anything.
    EXPECT_EQ(page->told, "a b c ");
    tree->SetSelectionMode(platform::SelectionMode::Single);
    {
        // The braces end the batch before the selection is checked, so clearing and choosing b
        // again count as one step.
        auto batch = tree->CreateSelectionBatch();
        tree->ClearSelection();
        tree->SetSelectedItem((*this)[u"b"]);
    }
    EXPECT_EQ(Selected(), "b");
    page->refused = (*this)[u"c"];
    host.Click(Row(u"c"));
    EXPECT_EQ(Selected(), "b") << "the model keeps its own";
}

/// Reads its folders as they open. Those of a disk are other objects each time.
class Folders : public ItemAdapter {
    CLASS(Folders, ItemAdapter)
public:
    Folders() { SetChildrenQueryModeDefault(TreeItemChildrenQueryMode::OnExpansion); }
    Value GetChildren(TreeListBox&, const Value& item) override {
        read += base::ToUtf8(Of(item).name) + " ";
        if (!isDisk) return Of(item).children;
        // New items with the old names, sharing the old lists of children. An item found by
        // identity before is therefore not found among these.
        auto folders = Make<Item::List>();
        for (const auto& child : *Of(item).children) {
            folders->Add(Make<Item>(child->name));
            (*folders)[folders->Count() - 1]->children = child->children;
        }
        return folders;
    }
    std::string read;
    bool isDisk = false;
};

TEST_F(SelectedItem, IsLookedForWhereItWas) {
    auto folders = Make<Folders>();
    tree->SetItemAdapter(folders);
    root = Tree(u"a(b(c)) d(e(f) g(h))");
    page->SetTop(root);
    page->SetCurrent((*this)[u"g"]);
    host.RunUntilIdle();
    auto changed = tree->SelectionChanged().Subscribe(
        [&](auto&, auto&) { EXPECT_EQ(page->Current(), tree->SelectedItem()) << "the model has heard of it"; });
    auto refresh = [&] {
        folders->read.clear();
        tree->InvalidateChildren(root);
        host.RunUntilIdle();
        return folders->read;
    };
    // Only the way to g is read again: the root, then d. The closed folder a is not asked.
    EXPECT_EQ(refresh(), "root d ");
    EXPECT_EQ(Selected(), "g");
    EXPECT_EQ(page->told, "");
    (*this)[u"d"]->children->RemoveAt(1);
    EXPECT_EQ(page->told, "d ") << "the folder around it";

    // From here on, each reading of the root yields new objects, so the selected d is not among
    // them and the selection is lost.
    folders->isDisk = true;
    EXPECT_EQ(refresh(), "root ");
    EXPECT_EQ(Selected(), "");
    EXPECT_EQ(page->told, "d null ");
}

TEST_F(SelectedItem, StaysWhenALongListIsReadAgain) {
    tree->SetIsDataVirtualizationEnabled(true);
    root = Tree(u"a(b) c");
    page->SetTop(root);
    page->SetCurrent((*this)[u"b"]);
    host.RunUntilIdle();
    tree->InvalidateChildren(root);
    EXPECT_EQ(Selected(), "b");
    EXPECT_EQ(page->told, "");
    // The list is exchanged for one without a, so b can no longer be reached and its loss is told.
    root->children = Tree(u"x")->children;
    tree->InvalidateChildren(root);
    EXPECT_EQ(page->told, "null ");
}

TEST_F(SelectedItem, StaysWhenALongListBecomesShort) {
    tree->SetIsDataVirtualizationEnabled(true);
    root = Make<Item>(u"root");
    for (int i = 0; i < 2000; ++i) root->children->Add(Make<Item>(i == 1500 ? u"chosen" : u"other"));
    page->SetTop(root);
    page->SetCurrent((*this)[u"chosen"]);
    host.RunUntilIdle();
    EXPECT_EQ(Selected(), "chosen");
    // Kept so that the very same object goes into the new list. It moves from index 1500 to index
    // 2 of three, so its old place lies far beyond the new end.
    auto chosen = (*this)[u"chosen"];
    root->children = Tree(u"x y")->children;
    root->children->Add(chosen);
    tree->InvalidateChildren(root);
    EXPECT_EQ(Selected(), "chosen");
    EXPECT_EQ(page->told, "");
}

TEST_F(SelectedItem, IsSetTogetherWithTheRootItemInAnyOrder) {
    auto folders = Make<Folders>();
    tree->SetItemAdapter(folders);
    page->SetTop(Tree(u"x"));
    host.RunUntilIdle();
    root = Tree(u"a(b(c)) d(e)");
    // At this moment the tree still shows the old root, which has no c. The wish must wait for the
    // next line.
    page->SetCurrent((*this)[u"c"]);
    page->SetTop(root);
    EXPECT_EQ(Selected(), "c");

    // This item is in neither tree. Had the new root been searched for it, `read` would go on with
    // "a " after "root ".
    page->SetCurrent(Make<Item>(u"elsewhere"));
    host.RunUntilIdle();
    folders->read.clear();
    page->SetTop(Tree(u"a(b(c))"));
    EXPECT_EQ(folders->read, "root ") << "nobody has asked for it again";
}

}  // namespace
}  // namespace veltramond::grids
