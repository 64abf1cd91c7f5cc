#pragma once

#include "veltramond/base/observable_collection.h"
#include "veltramond/ui/input/delegate_command.h"

#include <string>

namespace veltramond::app {

/// A row of the explorer, with those below it. What kind of row it is decides on its looks.
class TreeNode : public base::ObservableObject {
    CLASS(TreeNode, base::ObservableObject)
public:
    using Nodes = base::ObservableCollection<base::Ref<TreeNode>>;

    const base::Ref<Nodes>& Children() const { return children; }
    /// Runs with the node when somebody opens it; null to open or close what is below it.
    const base::Ref<ui::DelegateCommand>& DefaultActionCommand() const { return defaultActionCommand; }
    void SetDefaultActionCommand(base::Ref<ui::DelegateCommand> value) {
        SetProperty(defaultActionCommand, std::move(value), u"DefaultActionCommand");
    }
    bool IsExpanded() const { return isExpanded; }
    void SetIsExpanded(bool value) { SetProperty(isExpanded, value, u"IsExpanded"); }
    const std::u16string& Name() const { return name; }
    /// An empty one is not taken.
    void SetName(const std::u16string& value);
    /// What tells it apart from others of its name; mostly empty.
    const std::u16string& Description() const { return description; }
    void SetDescription(std::u16string value) { SetProperty(description, std::move(value), u"Description"); }
    /// All that its row shows, for assistive programs.
    const std::u16string& SpokenName() const { return spokenName; }
    void SetSpokenName(std::u16string value) { SetProperty(spokenName, std::move(value), u"SpokenName"); }
    /// What the node stands for; null for nothing.
    const base::Ref<base::Object>& Tag() const { return tag; }
    void SetTag(base::Ref<base::Object> value) { SetProperty(tag, std::move(value), u"Tag"); }

    /// For a log: "FileTreeNode[Name=a.txt]".
    std::u16string ToString() const { return std::u16string(GetType().Name()) + u"[Name=" + name + u"]"; }

private:
    base::Ref<Nodes> children = base::Make<Nodes>();
    base::Ref<ui::DelegateCommand> defaultActionCommand;
    bool isExpanded = false;
    std::u16string name;
    std::u16string description;
    std::u16string spokenName;
    base::Ref<base::Object> tag;
};

class CategoryTreeNode : public TreeNode {
    CLASS(CategoryTreeNode, TreeNode)
};
class FolderTreeNode : public TreeNode {
    CLASS(FolderTreeNode, TreeNode)
};
class FileTreeNode : public TreeNode {
    CLASS(FileTreeNode, TreeNode)
};
/// Its tag is the document.
class OpenDocumentTreeNode : public TreeNode {
    CLASS(OpenDocumentTreeNode, TreeNode)
};
/// Says that there is nothing.
class InfoTreeNode : public TreeNode {
    CLASS(InfoTreeNode, TreeNode)
};

}  // namespace veltramond::app
