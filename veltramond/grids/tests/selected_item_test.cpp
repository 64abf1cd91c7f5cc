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
        told += value.IsNull() ? "null " : base::ToUtf8(ItemAdapter::Of(value).name) + " ";
        if (value != refused) SetCurrent(value);
    }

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
    page->SetCurrent((*this)[u"c"]);
    page->SetTop(root);
    EXPECT_EQ(Selected(), "c");
    tree->SetIsRootItemVisible(true);
    EXPECT_EQ(Selected(), "c");

    auto later = Make<Item>(u"later");
    page->SetCurrent(later);
    EXPECT_EQ(Selected(), "");
    (*this)[u"a"]->children->Add(Make<Item>(u"other"));
    EXPECT_EQ(Selected(), "");
    Press({platform::VirtualKey::Tab});
    EXPECT_TRUE(tree->IsKeyboardFocusWithin());
    (*this)[u"a"]->children->Add(later);
    EXPECT_EQ(Selected(), "later");
    EXPECT_EQ(page->told, "") << "nobody has chosen anything";
    page->SetTop(Tree(u"x"));
    EXPECT_EQ(page->told, "null ");
}

TEST_F(SelectedItem, TellsOnlyWhatIsChosen) {
    root = Tree(u"a b c");
    page->SetTop(root);
    host.RunUntilIdle();
    for (auto name : {u"a", u"b"}) host.Click(Row(name));
    EXPECT_EQ(page->told, "a b ");
    root->children->CollectionChanged().Raise(*root->children, {});
    EXPECT_EQ(Selected(), "b") << "a list that was sorted has what it had";
    tree->SetSelectionMode(platform::SelectionMode::Extended);
    tree->AddToSelection(*Node(u"c"), true, false);
    root->children->CollectionChanged().Raise(*root->children, {});
    EXPECT_EQ(Selected(), "b c");
    EXPECT_EQ(page->told, "a b c ");
    tree->SetSelectionMode(platform::SelectionMode::Single);
    {
        auto batch = tree->CreateSelectionBatch();
        tree->ClearSelection();
        tree->SetSelectedItem((*this)[u"b"]);
    }
    EXPECT_EQ(Selected(), "b");
    page->refused = (*this)[u"c"];
    host.Click(Row(u"c"));
    EXPECT_EQ(Selected(), "b") << "the model keeps its own";
}

}  // namespace
}  // namespace veltramond::grids
