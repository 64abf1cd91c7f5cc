/*
 * Gives tests of the tree list a window without a screen, a tree of named items and short ways to
 * look things up. A text such as "a(b) c" becomes items, the adapter lets the list read and change
 * them, and the state of the list comes back as names joined by spaces, so that expectations stay
 * readable. Types are registered before the host and the list are made, and the order of the
 * fixture's fields ensures it.
 */
#pragma once

#include "veltramond/base/description.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/base/unicode.h"
#include "veltramond/grids/register_types.h"
#include "veltramond/grids/tree/tree_list_box.h"
#include "veltramond/grids/tree/tree_list_box_item.h"
#include "veltramond/grids/tree/tree_list_box_item_adapter.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"

#include <gtest/gtest.h>

namespace veltramond::grids {

/// Something with a name and others below it.
class Item : public base::ObservableObject {
    CLASS(Item, base::ObservableObject)
public:
    using List = base::ObservableCollection<Ref<Item>>;
    explicit Item(std::u16string name) : name(std::move(name)) {}

    const std::u16string& Name() const { return name; }
    const Ref<List>& Children() const { return children; }

    std::u16string name;
    // Tests change this collection directly, and the list is expected to follow.
    Ref<List> children = Make<List>();
    bool isExpanded = false;
    bool isEditing = false;

    // Reports the change under the name that ItemAdapter gives as its path for the expanded state.
    // Both have to stay the same for the list to notice an item that is opened from outside.
    void Expand(bool value) { SetProperty(isExpanded, value, u"IsExpanded"); }
};

/// "a(b c(d)) e": each word is an item, with those in brackets behind it below it.
inline void ReadItems(std::u16string_view text, size_t& place, Item::List& into) {
    // Stops at a closing bracket without stepping over it; the caller that opened the bracket does
    // that. At the top level a stray ")" therefore ends the reading.
    while (place < text.size() && text[place] != u')') {
        if (text[place] == u' ') {
            ++place;
            continue;
        }
        // A name at the end of the text has no separator behind it; the search then gives npos,
        // which min cuts to the length of the text.
        size_t end = std::min(text.find_first_of(u" ()", place), text.size());
        auto item = Make<Item>(std::u16string(text.substr(place, end - place)));
        place = end;
        // The bracket must follow the name directly. With a space between, as in "a (b)", b would
        // go below a second item with an empty name.
        if (place < text.size() && text[place] == u'(') {
            // The place is shared by reference, so the inner call moves it on for the outer one.
            // In "a(b c(d)) e" the call for c stops at the first ")", the step below skips it, and
            // the call for a then stops at the second.
            ReadItems(text, ++place, *item->children);
            ++place;
        }
        into.Add(item);
    }
}

// The root itself is not shown as a row; it holds the items of the top level.
inline Ref<Item> Tree(std::u16string_view text) {
    auto root = Make<Item>(u"root");
    size_t place = 0;
    ReadItems(text, place, *root->children);
    return root;
}

class ItemAdapter : public TreeListBoxItemAdapter {
    CLASS(ItemAdapter, TreeListBoxItemAdapter)
public:
    // Items can be edited by default, which the tests of F2 and the slow click need.
    ItemAdapter() {
        SetIsExpandedPath(u"IsExpanded");
        SetIsEditableDefault(true);
    }
    // The cast is unchecked, so the adapter may be used with values that hold an Item and nothing
    // else.
    static Item& Of(const Value& item) { return static_cast<Item&>(*item.Object()); }

    // Hands out the collection itself and not a copy, so that later inserts, moves and removals
    // reach the list.
    Value GetChildren(TreeListBox&, const Value& item) override { return Of(item).children; }
    bool GetIsExpanded(TreeListBox&, const Value& item) override { return Of(item).isExpanded; }
    void SetIsExpanded(TreeListBox&, const Value& item, bool value) override { Of(item).Expand(value); }
    void SetIsEditing(TreeListBox&, const Value& item, bool value) override { Of(item).isEditing = value; }
    // The bare name without its parents, so two items of one name have the same path.
    std::optional<std::u16string> GetPath(TreeListBox&, const Value& item) override { return Of(item).name; }
    std::optional<std::u16string> GetSearchText(TreeListBox&, const Value& item) override { return Of(item).name; }
};

/// A tree list in a window without a screen.
class TreeTest : public testing::Test {
protected:
    // The size matters to tests that count the rows of a page or point near an edge. The template
    // shows the same centred text in every row; tests that need something else set their own.
    explicit TreeTest(Size size = {300, 400}) : host(size) {
        tree->SetItemAdapter(adapter);
        tree->SetItemTemplate(Make<platform::DataTemplate>([] {
            auto text = Make<platform::TextBlock>();
            text->SetText(u"row");
            text->SetVerticalAlignment(platform::VerticalAlignment::Center);
            return text;
        }));
    }

    // The tree is given its root before it enters the window, and the host is not run until idle
    // here.
    void Show(std::u16string_view text) {
        root = Tree(text);
        tree->SetRootItem(root);
        host.SetContent(tree);
    }

    /// The item of this name, wherever it is.
    Ref<Item> operator[](std::u16string_view name) const { return Find(root, name); }
    // Searches depth first, beginning with the given item itself. Of several items with one name
    // the first in reading order is found, and an unknown name gives null.
    static Ref<Item> Find(const Ref<Item>& from, std::u16string_view name) {
        if (from->name == name) return from;
        for (const auto& child : *from->children) {
            if (auto found = Find(child, name)) return found;
        }
        return nullptr;
    }
    Ref<TreeNode> Node(std::u16string_view name) { return tree->GetTreeNode((*this)[name], true); }
    // Works for items whose row exists at the moment. For one that may be scrolled away or hidden,
    // ask Node for its container and check it.
    TreeListBoxItem& Row(std::u16string_view name) { return *Node(name)->Container(); }

    // Gives "a b c" in the order of the collection, and an empty string when there is nothing in
    // it.
    static std::string Names(const TreeNodeItemCollection& items) {
        std::string text;
        for (int i = 0; i < items.Count(); ++i) {
            text += (i > 0 ? " " : "") + base::ToUtf8(static_cast<Item&>(*items[i].Object()).name);
        }
        return text;
    }
    std::string Rows() const { return Names(tree->VisibleItems()); }
    std::string Selected() const { return Names(tree->SelectedItems()); }
    std::string Active() const {
        auto node = tree->ActiveTreeNode();
        return node ? base::ToUtf8(static_cast<Item&>(*node->Item().Object()).name) : "";
    }
    void Press(std::initializer_list<platform::VirtualKey> keys,
               platform::VirtualKeyModifiers modifiers = platform::VirtualKeyModifiers::None) {
        for (auto key : keys) host.PressKey(key, modifiers);
    }

    static void Describe() {
        base::Describe<Item>(u"tests").Property(u"Name", &Item::Name).Property(u"Children", &Item::Children);
    }

    // Before everything that asks for a type.
    const int types = (RegisterTypes(), Describe(), 0);
    platform::HeadlessHost host;
    // Needs the host above it and has to be in force when the list below is made. Fields are
    // destroyed in reverse, so the list's reference goes before the scope and the host do.
    platform::ViewContext::Scope scope{host.View()};
    Ref<ItemAdapter> adapter = Make<ItemAdapter>();
    Ref<TreeListBox> tree = Make<TreeListBox>();
    Ref<Item> root;
};

}  // namespace veltramond::grids
