#pragma once

#include "veltramond/editor/popups/completion_item.h"
#include "veltramond/text/model/observable_collection.h"
#include "veltramond/text/model/ordering.h"

#include <functional>

namespace veltramond::editor {

class CompletionSession;

enum class CompletionFilterResult { Included = 0, Excluded = 1 };

/// How the user reaches a filter.
enum class CompletionFilterDisplayMode {
    None = 0,
    ToggleButton = 1,
    Tab = 2,
    /// The one tab that shows everything.
    AllTab = 3,
};

/// Leaves items out of a completion list while it is active. Of several filters with the same group name, one that lets an
/// item through is enough.
class CompletionFilter final : public Object, public text::IKeyedObject {
    CLASS(CompletionFilter, Object)
public:
    using Predicate = std::function<CompletionFilterResult(const CompletionSession&, const CompletionItem&)>;

    explicit CompletionFilter(std::u16string key, Predicate predicate = nullptr);

    const std::u16string& Key() const override { return key; }
    /// Without a predicate, everything passes.
    CompletionFilterResult Filter(const CompletionSession& session, const CompletionItem& item) const {
        return predicate ? predicate(session, item) : CompletionFilterResult::Included;
    }
    bool IsActive() const { return isActive; }
    void SetIsActive(bool value) { isActive = value; }
    const std::u16string& GroupName() const { return groupName; }
    void SetGroupName(std::u16string value) { groupName = std::move(value); }

    // What stands for it below the list
    CompletionFilterDisplayMode DisplayMode() const { return displayMode; }
    void SetDisplayMode(CompletionFilterDisplayMode value) { displayMode = value; }
    /// A text, an element or a picture.
    const Value& Content() const { return content; }
    void SetContent(Value value) { content = std::move(value); }
    const Value& ToolTip() const { return toolTip; }
    void SetToolTip(Value value) { toolTip = std::move(value); }

private:
    std::u16string key;
    Predicate predicate;
    bool isActive = false;
    std::u16string groupName;
    CompletionFilterDisplayMode displayMode = CompletionFilterDisplayMode::None;
    Value content;
    Value toolTip;
};

using CompletionFilterCollection = text::KeyedObservableCollection<Ref<CompletionFilter>>;

}  // namespace veltramond::editor
