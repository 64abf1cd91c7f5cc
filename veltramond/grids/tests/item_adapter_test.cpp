/*
 * Checks how an adapter made of bindings links a tree to items that describe their own properties.
 * The constructor of the fixture describes the item class and builds top with a and b, and c below
 * a; then bindings read children, paths and states, and two-way ones write back what the user
 * does. The link is tried from both sides: items change and the tree must follow, then the tree
 * changes and the items must hear of it. The last test takes the helper behind it by itself, with
 * paths that fail and values of the wrong type.
 */
#include "veltramond/base/log.h"
#include "veltramond/grids/tests/tree_test.h"
#include "veltramond/grids/tree/binding_expression_helper.h"
#include "veltramond/platform/markup/markup.h"

namespace veltramond::grids {
namespace {

using platform::Binding;
using platform::BindingMode;

/// An item that tells everything about itself, and wants to hear what becomes of it.
class BoundItem : public base::ObservableObject {
    CLASS(BoundItem, base::ObservableObject)
public:
    using List = base::ObservableCollection<Ref<BoundItem>>;
    explicit BoundItem(std::u16string title = {}) : title(std::move(title)) {}

    const std::u16string& Title() const { return title; }
    Ref<List> Parts() const { return parts; }
    bool IsOpen() const { return isOpen; }
    // The name given here has to be the one under which the property is described, since whoever
    // listens tells changes apart by it.
    void SetIsOpen(bool value) { SetProperty(isOpen, value, u"IsOpen"); }
    bool IsChosen() const { return isChosen; }
    void SetIsChosen(bool value) { SetProperty(isChosen, value, u"IsChosen"); }
    bool IsFree() const { return isFree; }
    void SetIsFree(bool value) { SetProperty(isFree, value, u"IsFree"); }

private:
    std::u16string title;
    Ref<List> parts = Make<List>();
    bool isOpen = false;
    bool isChosen = false;
    bool isFree = true;
};

class BoundTree : public TreeTest {
protected:
    // The description comes first, for a binding finds Title or Parts only by their described
    // names. The members top and a exist already when this body fills them.
    BoundTree() {
        base::Describe<BoundItem>(u"tests")
            .Property(u"Title", &BoundItem::Title)
            .Property(u"Parts", &BoundItem::Parts)
            .Property(u"IsOpen", &BoundItem::IsOpen, &BoundItem::SetIsOpen)
            .Property(u"IsChosen", &BoundItem::IsChosen, &BoundItem::SetIsChosen)
            .Property(u"IsFree", &BoundItem::IsFree, &BoundItem::SetIsFree);
        for (const auto& item : {a, Make<BoundItem>(u"b")}) top->Parts()->Add(item);
        a->Parts()->Add(Make<BoundItem>(u"c"));
    }
    // One way unless asked otherwise, so a test has to say so where the tree may write to an item.
    static Ref<Binding> To(std::u16string_view path, BindingMode mode = BindingMode::OneWay) {
        return Make<Binding>(Binding::Settings{.path = path, .mode = mode});
    }
    int RowCount() const { return tree->VisibleItems().Count(); }

    Ref<BoundItem> top = Make<BoundItem>(u"top");
    Ref<BoundItem> a = Make<BoundItem>(u"a");
};

TEST_F(BoundTree, ReadsWritesAndFollowsItsItems) {
    auto bound = Make<TreeListBoxItemAdapter>();
    bound->SetChildrenBinding(To(u"Parts"));
    bound->SetIsExpandedBinding(To(u"IsOpen", BindingMode::TwoWay));
    bound->SetIsSelectedBinding(To(u"IsChosen", BindingMode::TwoWay));
    bound->SetIsSelectableBinding(To(u"IsFree"));
    bound->SetPathBinding(To(u"Title"));
    EXPECT_EQ(bound->ChildrenPathResolved(), u"Parts");
    tree->SetItemAdapter(bound);
    tree->SetRootItem(top);
    // The root has no row, which leaves a and b. Opening a through its own property brings c as
    // the third.
    EXPECT_EQ(RowCount(), 2);
    a->SetIsOpen(true);
    EXPECT_EQ(RowCount(), 3);
    // The path is made of the titles, joined by a backslash. Selecting c also writes to c, as that
    // binding goes both ways.
    EXPECT_TRUE(tree->SelectItemByFullPath(u"a\\c"));
    EXPECT_TRUE((*a->Parts())[0]->IsChosen());
    // The row of c, which is selected, goes away with this. Selection passes to a, and both items
    // are told.
    tree->GetTreeNode(a, false)->Collapse();
    EXPECT_FALSE(a->IsOpen());
    EXPECT_TRUE(a->IsChosen()) << "the selection went up with the rows";
    // An item that may no longer be selected loses the selection it has.
    a->SetIsFree(false);
    EXPECT_FALSE(a->IsChosen());
    (*top->Parts())[1]->SetIsChosen(true);
    EXPECT_EQ(tree->SelectedItem(), Value((*top->Parts())[1]));
}

TEST_F(BoundTree, IsWrittenInMarkup) {
    auto adapter = base::As<TreeListBoxItemAdapter>(platform::Markup::Build(
        "<TreeListBoxItemAdapter xmlns='grids' ChildrenQueryModeDefault='OnExpansion' IsEditableDefault='True' "
        "TopLevelExpandabilityDefault='Never' IsSelectedPath='IsChosen'/>"));
    EXPECT_EQ(adapter->ChildrenQueryModeDefault(), TreeItemChildrenQueryMode::OnExpansion);
    EXPECT_TRUE(adapter->IsEditableDefault());
    EXPECT_EQ(adapter->TopLevelExpandabilityDefault(), TreeItemExpandability::Never);
    EXPECT_EQ(adapter->IsSelectedPath(), u"IsChosen");
}

TEST_F(BoundTree, ReadsPathsAndWritesOnlyBothWays) {
    using Helper = BindingExpressionHelper;
    EXPECT_EQ(Helper::GetBindingValue(To(u"Parts[0].Title"), top), Value(u"a"));
    std::u16string logged;
    base::LogListener log([&](const std::u16string& line) { logged += line + u"\n"; });
    // Asks twice but expects one line in the log: a broken path is reported once, and its value is
    // null each time.
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(Helper::GetBindingValue(To(u"Parts[0].Nothing.Title"), top).IsNull());
    EXPECT_EQ(base::ToUtf8(logged),
              "BoundItem has no property \"Nothing\" for the binding \"Parts[0].Nothing.Title\", or "
              "nobody has described it.\n");
    // The typed reader gives an empty optional where the value has another type, while the reader
    // for booleans on the next line throws.
    EXPECT_EQ(Helper::GetBindingValue<std::optional<std::u16string>>(To(u"IsOpen"), top), std::nullopt);
    EXPECT_THROW(Helper::GetBooleanBindingValue(To(u"Title"), top), base::InvalidCastException);
    // A write through a one-way binding is dropped without an error.
    Helper::SetBindingValue(To(u"IsOpen"), a, true);
    EXPECT_FALSE(a->IsOpen());
    Helper::SetBindingValue(To(u"Parts[0].IsOpen", BindingMode::TwoWay), top, true);
    EXPECT_TRUE(a->IsOpen());
    auto adapter = Make<TreeListBoxItemAdapter>();
    // The value lies in a part of the item. A change there is announced by that part and not by
    // the item, so there is no property name on the item to listen for.
    adapter->SetIsExpandedBinding(To(u"Parts[0].IsOpen"));
    EXPECT_EQ(adapter->IsExpandedPathResolved(), std::nullopt) << "the item does not tell of it";
}

}  // namespace
}  // namespace veltramond::grids
