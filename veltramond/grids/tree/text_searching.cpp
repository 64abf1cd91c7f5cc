/*
 * Moves the focus to a row whose search text begins with what has been typed within the last
 * second. Typed text collects in a prefix that is tried on the active row first, then on the
 * visible rows after it, wrapping around.
 */
#include "veltramond/grids/tree/text_searching.h"

#include "veltramond/base/text_comparison.h"
#include "veltramond/grids/tree/tree_list_box.h"
#include "veltramond/grids/tree/tree_list_box_item_adapter.h"

namespace veltramond::grids {

TextSearching::TextSearching(TreeListBox& owner) : owner(owner), lastTyping(base::Clock::Steady::min()) {}

bool TextSearching::IsActive() const {
    return base::Clock::Current().SteadyNow() <= lastTyping + std::chrono::seconds(1);
}

void TextSearching::PerformTyping(std::u16string_view text) {
    auto adapter = owner.ItemAdapter();
    auto active = owner.ActiveTreeNode();
    if (!adapter || !active) return;
    if (!IsActive()) prefix.clear();
    // Must be compared before the text is appended.
    bool isSameAgain = base::EqualsText(prefix, text, base::StringComparison::OrdinalIgnoreCase);
    prefix += text;
    auto matches = [&](TreeNode& node) {
        auto found = node.Item().IsNull() ? std::nullopt : adapter->GetSearchText(owner, node.Item());
        return found && !found->empty() && base::FindPrefix(*found, prefix, base::StringComparison::OrdinalIgnoreCase);
    };
    if (!matches(*active)) {
        TreeNodeNavigator navigator(active);
        if (!navigator.GoToNextVisibleWithWrap(matches)) {
            // Nothing matches, so the new letter is dropped. With "b" typed twice and no text
            // beginning with "bb", the prefix is "b" again and the search goes to the next such
            // row.
            prefix.resize(prefix.size() - text.size());
            if (isSameAgain && !prefix.empty()) navigator.GoToNextVisibleWithWrap(matches);
        }
        owner.FocusCore(*navigator.CurrentNode(), SelectionUpdateMode::Replace);
    }
    lastTyping = base::Clock::Current().SteadyNow();
}

void TextSearching::PerformBackspace() {
    if (!IsActive()) return;
    if (!prefix.empty()) prefix.pop_back();
    lastTyping = base::Clock::Current().SteadyNow();
}

}  // namespace veltramond::grids
