#pragma once

#include "veltramond/base/task.h"
#include "veltramond/grids/names.h"
#include "veltramond/grids/tree/tree_types.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/ui/data/data_filter.h"

#include <optional>
#include <string>
#include <vector>

namespace veltramond::platform {
class DataPackage;
class DragEventArgs;
}  // namespace veltramond::platform

namespace veltramond::grids {

/// What stands in for an item of a long list until somebody looks at it.
class ITreeItemVirtualPlaceholder {
public:
    virtual ~ITreeItemVirtualPlaceholder() = default;
    /// Where the item stands in its list.
    virtual int Index() const = 0;
};

class TreeItemVirtualPlaceholder : public Object, public ITreeItemVirtualPlaceholder {
    CLASS(TreeItemVirtualPlaceholder, Object)
public:
    explicit TreeItemVirtualPlaceholder(int index) : index(index) {}
    int Index() const override { return index; }

private:
    int index;
};

#define BINDING(Name)                     \
    const BindingRef& Name() const {      \
        return bindings.Name;             \
    }                                     \
    void Set##Name(BindingRef value) {    \
        bindings.Name = std::move(value); \
    }
#define FOLLOWED_BINDING(Name)                                                     \
    const BindingRef& Name##Binding() const {                                      \
        return followed.Name.binding;                                              \
    }                                                                              \
    void Set##Name##Binding(BindingRef value) {                                    \
        followed.Name.SetBinding(std::move(value));                                \
    }                                                                              \
    const std::optional<std::u16string>& Name##Path() const {                      \
        return followed.Name.path;                                                 \
    }                                                                              \
    void Set##Name##Path(std::optional<std::u16string> value) {                    \
        followed.Name.path = std::move(value);                                     \
    }                                                                              \
    /** The property whose changes count; none when there is nothing to follow. */ \
    const std::optional<std::u16string>& Name##PathResolved() const {              \
        return followed.Name.Resolved();                                           \
    }

/// All that a tree list knows of its items. Either give it bindings, which it reads on each item:
///
///     adapter->SetChildrenBinding(Make<Binding>(Binding::Settings{.path = u"Files"}));
///
/// or derive from it and answer the questions in code. One adapter can serve several lists.
///
/// A binding to a property of the item itself is followed when the item tells of changes; for any other binding, the ...Path
/// names the property to follow.
class TreeListBoxItemAdapter : public Object {
    CLASS(TreeListBoxItemAdapter, Object)
public:
    using BindingRef = Ref<const platform::Binding>;

    BINDING(IsDraggableBinding)
    BINDING(IsEditableBinding)
    BINDING(PathBinding)
    BINDING(SearchTextBinding)
    FOLLOWED_BINDING(Children)
    FOLLOWED_BINDING(IsEditing)
    FOLLOWED_BINDING(IsExpanded)
    FOLLOWED_BINDING(IsLoading)
    FOLLOWED_BINDING(IsSelectable)
    FOLLOWED_BINDING(IsSelected)

    // What holds where there is no binding.
    bool IsExpandedDefault() const { return isExpandedDefault; }
    void SetIsExpandedDefault(bool value) { isExpandedDefault = value; }
    bool IsEditableDefault() const { return isEditableDefault; }
    void SetIsEditableDefault(bool value) { isEditableDefault = value; }
    /// Below the first level.
    TreeItemExpandability ExpandabilityDefault() const { return expandabilityDefault; }
    void SetExpandabilityDefault(TreeItemExpandability value) { expandabilityDefault = value; }
    TreeItemExpandability TopLevelExpandabilityDefault() const { return topLevelExpandabilityDefault; }
    void SetTopLevelExpandabilityDefault(TreeItemExpandability value) { topLevelExpandabilityDefault = value; }
    TreeItemChildrenQueryMode ChildrenQueryModeDefault() const { return childrenQueryModeDefault; }
    void SetChildrenQueryModeDefault(TreeItemChildrenQueryMode value) { childrenQueryModeDefault = value; }

    // The questions. The list that asks comes first.
    /// An IReadOnlyList, or null for none. One that tells of its changes is followed.
    virtual Value GetChildren(TreeListBox& ownerControl, const Value& item);
    /// Asked in place of GetChildren where children are queried on expansion only.
    virtual bool CanHaveChildren(TreeListBox&, const Value& item) { return !item.IsNull(); }
    virtual TreeItemChildrenQueryMode GetChildrenQueryMode(TreeListBox&, const Value&) { return childrenQueryModeDefault; }
    virtual TreeItemExpandability GetExpandability(TreeListBox& ownerControl, const Value& item, int depth);
    virtual double GetIndentAmount(TreeListBox& ownerControl, const Value& item, int depth);
    virtual bool GetIsDraggable(TreeListBox& ownerControl, const Value& item);
    virtual bool GetIsEditable(TreeListBox& ownerControl, const Value& item);
    virtual bool GetIsEditing(TreeListBox& ownerControl, const Value& item);
    virtual bool GetIsExpanded(TreeListBox& ownerControl, const Value& item);
    virtual bool GetIsLoading(TreeListBox& ownerControl, const Value& item);
    virtual bool GetIsSelectable(TreeListBox& ownerControl, const Value& item);
    virtual bool GetIsSelected(TreeListBox& ownerControl, const Value& item);
    /// What an item stands for: items with the same one have the same below them. Null for what is never met again.
    virtual Value GetIdentity(TreeListBox&, const Value& item) { return item; }
    /// The item's part of a full path.
    virtual std::optional<std::u16string> GetPath(TreeListBox& ownerControl, const Value& item);
    /// What typing in the list finds the item by.
    virtual std::optional<std::u16string> GetSearchText(TreeListBox& ownerControl, const Value& item);
    virtual ui::DataFilterResult Filter(TreeListBox& ownerControl, const Value& item);
    virtual Ref<ITreeItemVirtualPlaceholder> CreateVirtualPlaceholder(TreeListBox& ownerControl, const Value& parentItem,
                                                                      int index);

    // What the list has changed.
    virtual void SetIsEditing(TreeListBox& ownerControl, const Value& item, bool value);
    virtual void SetIsExpanded(TreeListBox& ownerControl, const Value& item, bool value);
    virtual void SetIsSelected(TreeListBox& ownerControl, const Value& item, bool value);

    // Drag and drop. As they stand, nothing is dragged and every drop is refused.
    virtual void InitializeDataObject(TreeListBox& /*sourceControl*/, platform::DataPackage&, const std::vector<Value>&) {}
    /// The pointer rests on an item during a drag: Never keeps it from opening.
    virtual TreeItemExpandability OnDragHover(platform::DragEventArgs&, TreeListBox&, const Value& /*targetItem*/) {
        return TreeItemExpandability::Auto;
    }
    /// Sets the event's accepted operation, and answers where the row shows that something would be dropped. The target item
    /// is null over the background.
    virtual base::Task<TreeItemDropArea> OnDragOverAsync(Ref<platform::DragEventArgs> arguments,
                                                         Ref<TreeListBox> targetControl, Value targetItem,
                                                         TreeItemDropArea dropArea);
    virtual base::Task<> OnDropAsync(Ref<platform::DragEventArgs> arguments, Ref<TreeListBox> targetControl,
                                     Value targetItem, TreeItemDropArea dropArea);

private:
    struct Followed {
        BindingRef binding;
        std::optional<std::u16string> path;
        std::optional<std::u16string> pathFromBinding;

        void SetBinding(BindingRef value);
        const std::optional<std::u16string>& Resolved() const { return path ? path : pathFromBinding; }
    };

    struct {
        BindingRef IsDraggableBinding, IsEditableBinding, PathBinding, SearchTextBinding;
    } bindings;
    struct {
        Followed Children, IsEditing, IsExpanded, IsLoading, IsSelectable, IsSelected;
    } followed;
    bool isExpandedDefault = false;
    bool isEditableDefault = false;
    TreeItemExpandability expandabilityDefault = TreeItemExpandability::Auto;
    TreeItemExpandability topLevelExpandabilityDefault = TreeItemExpandability::Auto;
    TreeItemChildrenQueryMode childrenQueryModeDefault = TreeItemChildrenQueryMode::OnDisplay;
};
#undef BINDING
#undef FOLLOWED_BINDING

}  // namespace veltramond::grids
