/*
 * Walks the tree of docking nodes for three purposes: to list its nodes, to find the drop target
 * under a point, and to print the tree as indented text. Both walks use their own stack instead of
 * recursion and go depth first, a parent before its children and siblings in order. The printing
 * part turns each node into one line through the Describe overloads, and the depth found by the
 * walk becomes the number of tabs.
 */
#include "veltramond/docking/layout/hierarchy.h"

#include "veltramond/base/unicode.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/split_container.h"
#include "veltramond/docking/layout/tabbed_mdi_container.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/layout/workspace.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <sstream>

namespace veltramond::docking {

// The root itself is not in the result. Its children have depth 1 and a null parent. For a root
// with children A and B, where A holds C, the result is A, C, B with depths 1, 2, 1. Nodes already
// seen are not remembered, so the graph must be free of cycles or the loop would not end.
std::vector<HierarchySearchResult<IHierarchyNode>> HierarchyHelper::Walk(const IHierarchyNode& root) {
    std::vector<HierarchySearchResult<IHierarchyNode>> found;
    // What is still to be visited, the next one last.
    std::vector<HierarchySearchResult<IHierarchyNode>> waiting;
    auto wait = [&](const Ref<IHierarchyNode>& parent, const IHierarchyNode& node, int depth) {
        auto children = node.ChildNodes();
        // Pushed from last to first, because the stack hands out the last one first.
        for (auto child = children.rbegin(); child != children.rend(); ++child) {
            if (*child) waiting.push_back({depth, parent, *child});
        }
    };
    wait(nullptr, root, 1);
    while (!waiting.empty()) {
        // Moved out before its children are pushed: growing the vector could otherwise invalidate
        // the reference to the parent.
        auto next = std::move(waiting.back());
        waiting.pop_back();
        wait(next.node, *next.node, next.depth + 1);
        found.push_back(std::move(next));
    }
    return found;
}

// The location is relative to the dock host. The search starts at its child, so the host is never
// the result. A parent is tested before its children, so where both contain the point, the parent
// wins.
Ref<IDragDockTarget> HierarchyHelper::SearchHierarchyForDockTargetAtLocation(const DockHost& dockHost, Point location) {
    std::vector<Ref<IHierarchyContainer>> waiting{std::dynamic_pointer_cast<IHierarchyContainer>(dockHost.Child())};
    while (!waiting.empty()) {
        auto node = std::move(waiting.back());
        waiting.pop_back();
        // Null stands for an empty child or a node that is no container, such as the missing child
        // of an empty host.
        if (!node) continue;
        auto target = std::dynamic_pointer_cast<IDragDockTarget>(node);
        auto* element = dynamic_cast<const platform::FrameworkElement*>(node.get());
        if (target && target->HasDockGuides() && element) {
            // What cannot be seen hides all that is below it.
            if (element->Visibility() == platform::Visibility::Collapsed || !element->VisualParent()) continue;
            // Brings the point into the element's own coordinates, where its area starts at 0,0.
            // With an element shifted by 200,0 and sized 100x50, the host's point 250,20 becomes
            // 50,20 and is a hit.
            auto toElement = ui::VisualTreeHelperExtended::TransformTo(dockHost, *element);
            if (Rect({}, element->RenderSize()).Contains(toElement.Transform(location))) return target;
        }
        // Also reached when the point misses a target, so its children still get their chance.
        auto children = node->ChildNodes();
        for (auto child = children.rbegin(); child != children.rend(); ++child) {
            waiting.push_back(std::dynamic_pointer_cast<IHierarchyContainer>(*child));
        }
    }
    return nullptr;
}

// --- For people who look for a fault

template <class... Parts>
static std::string Text(const Parts&... parts) {
    // Numbers get the stream's default six significant digits, so a width of 1234.5678 reads
    // 1234.57.
    std::ostringstream text;
    (text << ... << parts);
    return text.str();
}

static std::string SizeText(const platform::FrameworkElement& element) {
    return Text(" - ", element.ActualWidth(), "x", element.ActualHeight());
}

static std::string NameOf(const Object& object) {
    return base::ToUtf8(object.GetType().Name());
}

static std::string Describe(const DockingWindow& window) {
    // A window without a title keeps the empty parentheses.
    return NameOf(window) + " (" + base::ToUtf8(window.Title().value_or(u"")) + ")";
}

static std::string Describe(const DockHost& dockHost) {
    if (dockHost.IsPrimaryDockHost()) return "DockHost (primary)";
    auto location = dockHost.FloatingWindowLocation();
    // Without a known location the text ends right after "at ".
    return Text("DockHost (", dockHost.IsFloatingInWindow() ? "floating at " : "hidden at ",
                location ? Text(location->x, ",", location->y) : "", ")");
}

/// Empty for what gets no line.
static std::string Describe(const IHierarchyNode& node, const DockSite& dockSite) {
    // Null if the node is no Object. The casts below then give null too and their branches are
    // skipped.
    auto* object = dynamic_cast<const Object*>(&node);
    if (auto* dockHost = dynamic_cast<const DockHost*>(object)) return Describe(*dockHost);
    if (auto* split = dynamic_cast<const SplitContainer*>(object)) {
        bool isHorizontal = split->Orientation() == platform::Orientation::Horizontal;
        return Text("SplitContainer (", isHorizontal ? "Horizontal)" : "Vertical)", SizeText(*split));
    }
    if (auto* container = dynamic_cast<const ToolWindowContainer*>(object)) {
        // A side is named only in the auto-hide state; otherwise the container is shown with its
        // size.
        auto side = container->State() == DockingWindowState::AutoHide ? container->AutoHideSide() : std::nullopt;
        if (!side) return "ToolWindowContainer" + SizeText(*container);
        auto name = base::TypeOf<Side>().FormatMember(static_cast<int>(*side));
        return "ToolWindowContainer (auto-hide " + base::ToUtf8(name) + ")";
    }
    if (auto* window = dynamic_cast<const DockingWindow*>(object)) return Describe(*window);
    if (auto* breadcrumb = dynamic_cast<const DockingWindowBreadcrumb*>(object)) {
        // A breadcrumb holds just the id of its window, so the dock site has to look it up, and
        // may find none.
        auto window = dockSite.GetDockingWindowByUniqueId(breadcrumb->UniqueId());
        return window ? "Breadcrumb for " + Describe(*window) : "Breadcrumb";
    }
    if (auto* workspace = dynamic_cast<const Workspace*>(object)) return "Workspace" + SizeText(*workspace);
    if (auto* container = dynamic_cast<const TabbedMdiContainer*>(object))
        return "TabbedMdiContainer" + SizeText(*container);
    // Comes last, so that types with a line of their own are handled first and the remaining MDI
    // hosts and containers show their type name.
    bool isOfMdi = dynamic_cast<const IMdiHost*>(&node) || dynamic_cast<const IMdiContainer*>(&node);
    return isOfMdi ? NameOf(*object) : "";
}

std::u16string HierarchyHelper::ToHierarchyString(const DockSite& dockSite) {
    std::string text = "DockSite\n";
    for (const auto& found : SearchHierarchy<IHierarchyNode>(dockSite)) {
        auto line = Describe(*found.node, dockSite);
        // A node without a line is left out, but its children keep their depth. Below an omitted
        // node at depth 2 they still get three tabs.
        if (!line.empty()) text += std::string(found.depth, '\t') + line + '\n';
    }
    return base::FromUtf8(text);
}

}  // namespace veltramond::docking
