/*
 * Gives a completion session one toggle button for each group that occurs among its items. The int
 * in an item's tag ties both passes together: first it marks its group as used, and later each
 * filter compares it with its own group's number to include or exclude the item.
 */
#include "veltramond/languages/shared/completion_groups.h"

#include "veltramond/editor/popups/completion_filter.h"
#include "veltramond/editor/popups/completion_item.h"
#include "veltramond/editor/popups/completion_session.h"

#include <algorithm>
#include <vector>

namespace veltramond::languages {

using editor::CompletionFilter;
using editor::CompletionFilterResult;
using editor::CompletionItem;

void AddGroupButtons(editor::CompletionSession& session, std::span<const CompletionGroup> groups,
                     platform::Color background) {
    std::vector<bool> isUsed(groups.size());
    // Every tag must hold an int from 0 to groups.size() - 1, as it is used as an index without a
    // check.
    for (const auto& item : session.Items()) isUsed[size_t(item->Tag().As<int>())] = true;
    // Tags 0, 0 and 2 give buttons for groups 0 and 2, while 0 and 0 give none.
    if (std::ranges::count(isUsed, true) < 2) return;
    for (size_t i = 0; i < groups.size(); ++i) {
        if (!isUsed[i]) continue;
        auto isInGroup = [tag = base::Value(int(i))](const auto&, const CompletionItem& item) {
            return item.Tag() == tag ? CompletionFilterResult::Included : CompletionFilterResult::Excluded;
        };
        auto filter = base::Make<CompletionFilter>(std::u16string(groups[i].key), isInGroup);
        filter->SetDisplayMode(editor::CompletionFilterDisplayMode::ToggleButton);
        filter->SetGroupName(u"MemberType");
        filter->SetToolTip(base::Value(groups[i].toolTip));
        filter->SetContent(base::Value(editor::CommonImageSourceProvider::Of(groups[i].image)->GetImageSource(background)));
        session.Filters().Add(filter);
    }
}

}  // namespace veltramond::languages
