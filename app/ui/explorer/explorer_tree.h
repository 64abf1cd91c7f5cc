#pragma once

#include "app/ui/explorer/tree_nodes.h"
#include "veltramond/grids/tree/tree_list_box.h"
#include "veltramond/grids/tree/tree_list_box_item_adapter.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/markup/style.h"

namespace veltramond::app {

class DocumentCommands;

/// How a tree list reads the explorer's nodes.
class DefaultTreeListBoxItemAdapter : public grids::TreeListBoxItemAdapter {
    CLASS(DefaultTreeListBoxItemAdapter, grids::TreeListBoxItemAdapter)
public:
    DefaultTreeListBoxItemAdapter();

    base::Value GetChildren(grids::TreeListBox& ownerControl, const base::Value& item) override;
    double GetIndentAmount(grids::TreeListBox& ownerControl, const base::Value& item, int depth) override;
    /// Only documents can be selected.
    bool GetIsSelectable(grids::TreeListBox& ownerControl, const base::Value& item) override;
    bool GetIsExpanded(grids::TreeListBox& ownerControl, const base::Value& item) override;
    void SetIsExpanded(grids::TreeListBox& ownerControl, const base::Value& item, bool value) override;
    std::optional<std::u16string> GetPath(grids::TreeListBox& ownerControl, const base::Value& item) override;
    std::optional<std::u16string> GetSearchText(grids::TreeListBox& ownerControl, const base::Value& item) override;
};

/// The looks of a row follow from the kind of its node.
class TreeNodeStyleSelector : public platform::StyleSelector {
    CLASS(TreeNodeStyleSelector, platform::StyleSelector)
public:
    using StyleRef = base::Ref<const platform::Style>;

#define STYLE(Name)                     \
    StyleRef Name() const {             \
        return styles.Name;             \
    }                                   \
    void Set##Name(StyleRef value) {    \
        styles.Name = std::move(value); \
    }
    STYLE(CategoryStyle)
    STYLE(FolderStyle)
    STYLE(FileStyle)
    STYLE(InfoStyle)
    STYLE(OpenDocumentStyle)
    STYLE(DefaultStyle)
#undef STYLE

    StyleRef SelectStyle(const base::Value& item, platform::DependencyObject& container) override;

private:
    struct {
        StyleRef CategoryStyle, FolderStyle, FileStyle, InfoStyle, OpenDocumentStyle, DefaultStyle;
    } styles;
};

/// Closes the document that is its data context.
class TreeNodeCloseButton : public platform::Button {
    CLASS(TreeNodeCloseButton, platform::Button)
protected:
    void OnClick() override;
};

/// The tree itself.
class ExplorerTree : public grids::TreeListBox {
    CLASS(ExplorerTree, grids::TreeListBox)
public:
    /// What its rows can do with their documents. They outlive the tree.
    const DocumentCommands* Commands() const { return commands; }
    void SetCommands(const DocumentCommands* value) { commands = value; }
    /// Whether a selection that changes now does so under the user's keys, which will go on in the tree.
    bool IsSelectingByKeys() const { return isSelectingByKeys; }
    void ProcessKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    /// The one below the pointer; null where there is none.
    static base::Ref<OpenDocumentTreeNode> FindDocumentNode(const platform::RoutedEventArgs& arguments);

protected:
    void OnConstructed() override;
    void PrepareContainerForItemOverride(platform::UIElement& container, const base::Value& item) override;
    /// The middle button closes a document.
    void OnPointerReleased(platform::PointerRoutedEventArgs& arguments) override;

private:
    void OnItemMenuRequested(grids::TreeListBoxItemMenuEventArgs& arguments) override;

    const DocumentCommands* commands = nullptr;
    bool isSelectingByKeys = false;
};

}  // namespace veltramond::app
