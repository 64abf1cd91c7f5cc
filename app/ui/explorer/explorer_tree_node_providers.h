#pragma once

#include "app/ui/explorer/tree_nodes.h"

#include <memory>
#include <vector>

namespace veltramond::app {

class ApplicationViewModel;
class Document;

/// Fills a part of the explorer.
class IExplorerTreeNodeProvider {
public:
    virtual ~IExplorerTreeNodeProvider() = default;
    virtual const base::Ref<CategoryTreeNode>& RootTreeNode() const = 0;
    /// From now on, the nodes follow the application, which outlives the provider. Called once.
    virtual void Attach(ApplicationViewModel& application) = 0;
};

/// A category with all open documents by their names.
class OpenDocumentsExplorerTreeNodeProvider : public IExplorerTreeNodeProvider {
public:
    OpenDocumentsExplorerTreeNodeProvider();

    const base::Ref<CategoryTreeNode>& RootTreeNode() const override { return rootTreeNode; }
    void Attach(ApplicationViewModel& application) override;
    /// Null when the document is not open.
    base::Ref<TreeNode> FindNode(const Document& document) const;

private:
    void OnDocumentsChanged(const base::CollectionChangedEventArgs& change);
    void Add(const base::Ref<Document>& document);
    void Insert(const base::Ref<TreeNode>& node);
    /// Where the nodes of that name begin, or where they end.
    int FindPlace(const std::u16string& name, bool isEnd) const;
    /// A document that is saved under another name.
    void Rename(const Document& document);
    void ShowInfoNode(bool isShown);
    /// Files of the same name show their folders, as far as these differ.
    void UpdateDescriptions(const std::u16string& name);
    void UpdateName();

    base::Ref<CategoryTreeNode> rootTreeNode = base::Make<CategoryTreeNode>();
    const base::Ref<TreeNode> noOpenDocumentsTreeNode = base::Make<InfoTreeNode>();
    base::Ref<ui::DelegateCommand> openDocumentCommand;
    base::Subscription documentsChanged;
    struct Followed {
        const TreeNode* node;
        base::Subscription nameChanged;
    };
    std::vector<Followed> followed;
};

/// The whole explorer: one category for each provider.
class RootExplorerTreeNodeProvider : public IExplorerTreeNodeProvider {
public:
    RootExplorerTreeNodeProvider();

    const base::Ref<CategoryTreeNode>& RootTreeNode() const override { return rootTreeNode; }
    void Attach(ApplicationViewModel& application) override;

private:
    std::vector<std::unique_ptr<IExplorerTreeNodeProvider>> providers;
    base::Ref<CategoryTreeNode> rootTreeNode = base::Make<CategoryTreeNode>();
};

}  // namespace veltramond::app
