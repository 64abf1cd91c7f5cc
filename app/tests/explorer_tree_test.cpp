/*
 * Checks the explorer's list of open documents and the indentation of its rows, without a window
 * on the screen. The fixture builds an ApplicationViewModel on a headless host and attaches the
 * node provider to it. The tests then change the application's documents and read the result back
 * from the provider's root node, so they see only what the provider has noticed by itself. Nothing
 * refreshes the nodes by hand: each expectation right after a change also proves that the list
 * follows at once.
 */
#include "app/ui/explorer/explorer_tree.h"

#include "app/core/application_view_model.h"
#include "app/register_types.h"
#include "app/ui/explorer/explorer_tree_node_providers.h"
#include "veltramond/base/files.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <unistd.h>

namespace veltramond::app {
namespace {

using base::Make;

// The order of the members matters, as C++ makes them in the order in which they are declared:
// types first, then the host, its view context, the view model and last the provider.
class ExplorerTreeTest : public testing::Test {
protected:
    ExplorerTreeTest() {
        // The body runs after the members are made, so the view model gets the paths of its
        // folders before their parent exists.
        std::filesystem::create_directories(folder);
        provider.Attach(*application);
    }
    // The body runs before the members are destroyed, so the view model still exists while its
    // folder is deleted.
    ~ExplorerTreeTest() override { std::filesystem::remove_all(folder); }

    // The document has a name but no path yet. The reference that comes back is the one in the
    // list, so a test can compare it with a node's Tag or change it later.
    base::Ref<Document> Add(std::u16string name) {
        auto document = Make<Document>(Document::Settings{.fileType = application->KnownFileTypes().Text(),
                                                          .name = std::move(name),
                                                          .options = application->EditorOptions()});
        application->Documents().Add(document);
        return document;
    }
    /// The category with its nodes.
    std::u16string Text() const {
        // Joins the root's name and its children's names in the order of the tree, as in "OPEN
        // DOCUMENTS (2): b.txt z.txt", so that one comparison covers count, names and order.
        auto text = provider.RootTreeNode()->Name() + u":";
        for (const auto& node : *provider.RootTreeNode()->Children()) text += u" " + node->Name();
        return text;
    }

    // The process id keeps test processes that run at the same time out of each other's folder.
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / ("explorer" + std::to_string(getpid()));
    // The comma calls RegisterTypes for its effect and stores 0. As a member it runs before the
    // host and the view model are made, which the constructor's body would be too late for.
    const int types = (RegisterTypes(), 0);
    platform::HeadlessHost host{{260, 300}};
    // Entered before the view model and the provider are made, and left only after both are
    // destroyed.
    platform::ViewContext::Scope scope{host.View()};
    base::Ref<ApplicationViewModel> application = Make<ApplicationViewModel>(
        host.Window(), ApplicationViewModel::Folders{.settings = folder / "settings", .state = folder / "state"});
    OpenDocumentsExplorerTreeNodeProvider provider;
};

TEST_F(ExplorerTreeTest, FollowsTheOpenDocuments) {
    // Without documents the root still has one child, a placeholder, which the count of 0 leaves
    // out.
    EXPECT_EQ(Text(), u"OPEN DOCUMENTS (0): (no open documents)");
    auto first = Add(u"b.txt");
    auto second = Add(u"A.txt");
    auto third = Add(u"b.txt");
    EXPECT_EQ(Text(), u"OPEN DOCUMENTS (3): A.txt b.txt b.txt");
    // The nodes are A.txt, first, third: of two equal names the one that was added later stands
    // later.
    EXPECT_EQ((*provider.RootTreeNode()->Children())[2]->Tag(), third);
    EXPECT_EQ((*provider.RootTreeNode()->Children())[2]->ToString(), u"OpenDocumentTreeNode[Name=b.txt]");
    // A path brings a new name, here z.txt for A.txt, and the node has to move from the first
    // place to the last.
    second->SetPath(folder / "z.txt");
    EXPECT_EQ(Text(), u"OPEN DOCUMENTS (3): b.txt b.txt z.txt");
    application->Documents().Remove(first);
    EXPECT_EQ(Text(), u"OPEN DOCUMENTS (2): b.txt z.txt");
    application->Documents().Clear();
    EXPECT_EQ(Text(), u"OPEN DOCUMENTS (0): (no open documents)");
}

TEST_F(ExplorerTreeTest, TellsFilesOfTheSameNameApart) {
    // Three of the four share a name. "one" is enough for the first, but two folders are called
    // "two", so those descriptions need the parent as well: a/two and b/two. main.py is alone with
    // its name and gets an empty description.
    for (const char* path : {"/a/one/util.py", "/a/two/util.py", "/b/two/util.py", "/b/main.py"}) {
        Add(u"new")->SetPath(path);
    }
    auto open = application->Documents()[0];
    open->EditorDocument()->SetIsModified(true);
    // Put together from the name, the description and the state of the document.
    EXPECT_EQ(provider.FindNode(*open)->SpokenName(), u"util.py, one, not saved");
    std::vector<std::u16string> descriptions;
    for (const auto& node : *provider.RootTreeNode()->Children()) descriptions.push_back(node->Description());
    // Sorted because only the set of descriptions matters here, not the order of nodes with equal
    // names.
    std::ranges::sort(descriptions);
    EXPECT_EQ(descriptions, (std::vector<std::u16string>{u"", u"a/two", u"b/two", u"one"}));
}

TEST_F(ExplorerTreeTest, IndentsRowsByTheirDepth) {
    auto tree = Make<ExplorerTree>();
    tree->SetTopLevelIndent(10);
    tree->SetIndentIncrement(16);
    auto indent = [&](int depth) { return tree->ItemAdapter()->GetIndentAmount(*tree, {}, depth); };
    EXPECT_EQ(indent(1), 10);
    // Depth counts from 1, so the top level gets no increment: 10 + 2 * 16 = 42.
    EXPECT_EQ(indent(3), 42);
    tree->SetTopLevelIndent(-50);
    // -50 + 2 * 16 = -18, and an indent never goes below 0.
    EXPECT_EQ(indent(3), 0);
}

}  // namespace
}  // namespace veltramond::app
