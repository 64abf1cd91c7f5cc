/*
 * Keeps the explorer's list of open documents in step with the application's collection. The root
 * provider gathers the root nodes of its providers and hands them the application in Attach; from
 * then on, changes of the collection and of each followed document update the nodes. Document
 * nodes stay sorted by name without regard to letter case, because places are found by binary
 * search. A placeholder node stands in the list while it has no documents. Nodes of the same name
 * are described together, since the folders shown for one depend on the others.
 */
#include "app/ui/explorer/explorer_tree_node_providers.h"

#include "app/core/application_view_model.h"
#include "veltramond/base/files.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/text_comparison.h"

#include <algorithm>

namespace veltramond::app {

using base::As;
using base::Make;
using base::Ref;

void TreeNode::SetName(const std::u16string& value) {
    if (value == name) return;
    // An empty name is not taken over, but the change is still raised so that a bound field can
    // show the kept name again.
    if (!value.empty()) name = value;
    OnPropertyChanged(u"Name");  // also to whoever wanted an empty one
}

RootExplorerTreeNodeProvider::RootExplorerTreeNodeProvider() {
    providers.push_back(std::make_unique<OpenDocumentsExplorerTreeNodeProvider>());
    // The root nodes are in the tree before Attach, in the order of the providers.
    for (const auto& provider : providers) rootTreeNode->Children()->Add(provider->RootTreeNode());
}

void RootExplorerTreeNodeProvider::Attach(ApplicationViewModel& application) {
    for (const auto& provider : providers) provider->Attach(application);
}

// --- Open documents

OpenDocumentsExplorerTreeNodeProvider::OpenDocumentsExplorerTreeNodeProvider() {
    rootTreeNode->SetIsExpanded(true);
    noOpenDocumentsTreeNode->SetName(u"(no open documents)");
    ShowInfoNode(true);
    UpdateName();
}

void OpenDocumentsExplorerTreeNodeProvider::Attach(ApplicationViewModel& application) {
    // Has to exist before the first Add, which gives it to each node. The first function uses the
    // node unchecked and so relies on the condition in the second one. The application is captured
    // by reference and must outlive the command.
    openDocumentCommand = Make<ui::DelegateCommand>(
        [&application](const base::Value& node) {
            application.Commands().SelectDocument->Execute(As<TreeNode>(node.Object())->Tag());
        },
        [](const base::Value& node) {
            auto document = As<OpenDocumentTreeNode>(node.Object());
            return document && As<Document>(document->Tag());
        });
    // Documents that are open already raise no change any more, so they are added here. Add does
    // not look for duplicates, therefore Attach is to be called once.
    for (const auto& document : application.Documents()) Add(document);
    UpdateName();
    documentsChanged = application.Documents().CollectionChanged().Subscribe(
        [this](auto&, const base::CollectionChangedEventArgs& change) { OnDocumentsChanged(change); });
}

void OpenDocumentsExplorerTreeNodeProvider::OnDocumentsChanged(const base::CollectionChangedEventArgs& change) {
    using enum base::CollectionChange;
    auto& nodes = *rootTreeNode->Children();
    if (change.action == Replace) throw base::NotSupportedException(u"An open document is never replaced by another one.");
    if (change.action == Add) {
        for (const auto& item : change.newItems) {
            // Within this function the plain name Add means the enumerator, hence the "this->".
            if (auto document = As<Document>(item.Object())) this->Add(document);
        }
    } else if (change.action == Remove) {
        for (const auto& item : change.oldItems) {
            auto document = As<Document>(item.Object());
            auto node = document ? FindNode(*document) : nullptr;
            if (!node) continue;
            // Ends the subscription first, so that a later change of the document no longer
            // reaches this list.
            std::erase_if(followed, [&](const Followed& each) { return each.node == node.get(); });
            nodes.Remove(node);
            // Namesakes that remain may need fewer folders now: of two "a.txt", the one left loses
            // its description.
            UpdateDescriptions(node->Name());
        }
        // The second condition keeps a placeholder that is already there, as it makes the count 1
        // instead of 0.
        ShowInfoNode(nodes.Count() == 0 || nodes.Contains(noOpenDocumentsTreeNode));
    } else if (change.action == Reset) {
        followed.clear();
        nodes.Clear();
        // Clear has taken the placeholder away as well, if it was there.
        ShowInfoNode(true);
    }
    UpdateName();
}

Ref<TreeNode> OpenDocumentsExplorerTreeNodeProvider::FindNode(const Document& document) const {
    // Compares the document itself, as names may occur twice and the node still has the former
    // name during a renaming.
    auto isWanted = [&](const Ref<TreeNode>& node) { return node->Tag().get() == &document; };
    const auto& nodes = *rootTreeNode->Children();
    auto found = std::ranges::find_if(nodes, isWanted);
    return found == nodes.end() ? nullptr : *found;
}

void OpenDocumentsExplorerTreeNodeProvider::Add(const Ref<Document>& document) {
    // The placeholder must go before a place is searched, as it would count as a node among the
    // sorted names.
    ShowInfoNode(false);
    auto node = Make<OpenDocumentTreeNode>();
    node->SetDefaultActionCommand(openDocumentCommand);
    node->SetName(document->Name());
    // Set before UpdateDescriptions, which reads the folders and the modified state from the tag.
    node->SetTag(document);
    Insert(node);
    UpdateDescriptions(node->Name());
    // The handler captures a bare pointer, so the subscription does not keep its own document
    // alive.
    followed.push_back(
        {node.get(), document->PropertyChanged().Subscribe([this, document = document.get()](auto&, const auto& arguments) {
             if (arguments.propertyName == u"Name") Rename(*document);
             if (arguments.propertyName == u"IsModified") UpdateDescriptions(document->Name());
         })});
}

void OpenDocumentsExplorerTreeNodeProvider::Insert(const Ref<TreeNode>& node) {
    rootTreeNode->Children()->Insert(FindPlace(node->Name(), true), node);
}

int OpenDocumentsExplorerTreeNodeProvider::FindPlace(const std::u16string& name, bool isEnd) const {
    const auto& nodes = *rootTreeNode->Children();
    // With isEnd the place is behind all equal names, otherwise before them. For "b.txt" among
    // "a.txt", "b.txt", "B.txt", "c.txt" that is 3 or 1. This only works while the nodes are
    // sorted by the same comparison.
    auto place = std::ranges::partition_point(nodes, [&](const Ref<TreeNode>& node) {
        return base::CompareText(node->Name(), name, base::StringComparison::CurrentCultureIgnoreCase) < (isEnd ? 1 : 0);
    });
    return static_cast<int>(place - nodes.begin());
}

void OpenDocumentsExplorerTreeNodeProvider::Rename(const Document& document) {
    auto node = FindNode(document);
    if (!node) return;
    if (node->Name() != document.Name()) {
        std::u16string former = node->Name();
        // The node leaves the list before its name changes, since a wrong order would mislead the
        // search for its new place. The former name is kept to describe the namesakes left behind.
        rootTreeNode->Children()->Remove(node);
        node->SetName(document.Name());
        Insert(node);
        UpdateDescriptions(former);
    }
    UpdateDescriptions(document.Name());
}

/// The folders above a file, up to so many; "" above the first one.
static std::u16string LastFolders(const TreeNode& node, int count) {
    auto document = As<Document>(node.Tag());
    std::filesystem::path folders;
    if (!document) return {};
    auto folder = document->File().Path().parent_path();
    // Goes upwards and puts each folder in front: for /home/src/ui/a.txt a count of 2 gives "ui",
    // then "src/ui". It ends early at the root, and a document without a path gives an empty text.
    for (; count > 0 && folder.has_relative_path(); --count, folder = folder.parent_path()) {
        folders = folders.empty() ? folder.filename() : folder.filename() / folders;
    }
    return base::FromPath(folders);
}

void OpenDocumentsExplorerTreeNodeProvider::UpdateDescriptions(const std::u16string& name) {
    const auto& all = *rootTreeNode->Children();
    std::vector<TreeNode*> nodes;
    // Those that differ in letter case only stand among them.
    for (int i = FindPlace(name, false), end = FindPlace(name, true); i < end; ++i) {
        if (all[i]->Name() == name) nodes.push_back(all[i].get());
    }
    constexpr int MostFolders = 8;
    for (auto* node : nodes) {
        int count = nodes.size() > 1 ? 1 : 0;
        auto looksTheSame = [&](const TreeNode* other) {
            return other != node && LastFolders(*other, count) == LastFolders(*node, count);
        };
        while (count > 0 && count < MostFolders && std::ranges::any_of(nodes, looksTheSame)) ++count;
        node->SetDescription(LastFolders(*node, count));
        auto document = As<Document>(node->Tag());
        node->SetSpokenName(node->Name() + (count > 0 ? u", " + node->Description() : u"") +
                            (document && document->IsModified() ? u", not saved" : u""));
    }
}

void OpenDocumentsExplorerTreeNodeProvider::ShowInfoNode(bool isShown) {
    auto& nodes = *rootTreeNode->Children();
    if (nodes.Contains(noOpenDocumentsTreeNode) == isShown) return;
    // The cast gives both branches the type void, which the conditional operator needs here.
    isShown ? nodes.Add(noOpenDocumentsTreeNode) : static_cast<void>(nodes.Remove(noOpenDocumentsTreeNode));
}

void OpenDocumentsExplorerTreeNodeProvider::UpdateName() {
    const auto& nodes = *rootTreeNode->Children();
    // The placeholder is no document, so an empty list says 0. Has to run after the nodes have
    // changed.
    int count = nodes.Count() - (nodes.Contains(noOpenDocumentsTreeNode) ? 1 : 0);
    rootTreeNode->SetName(u"OPEN DOCUMENTS (" + base::ToText(count) + u")");
}

}  // namespace veltramond::app
