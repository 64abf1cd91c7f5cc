#pragma once

#include "editor/outlining/outlining_source.h"
#include "text/parsing/llparser/ll_parse_data.h"

namespace veltramond::languages::json {

/// A parsed text with the regions that can be folded: objects and arrays that take several lines. In a large text there are
/// many, so the thread that parses finds them.
class JsonParseData final : public text::parsing::LLParseData {
    CLASS(JsonParseData, text::parsing::LLParseData)
public:
    void FindRegions();
    const base::Ref<editor::IOutliningSource>& Regions() const { return regions; }

private:
    base::Ref<editor::IOutliningSource> regions;
};

/// Lets objects and arrays be folded, as soon as the text is parsed.
class JsonOutliner final : public base::Object, public editor::IOutliner {
    CLASS(JsonOutliner, base::Object)
public:
    editor::AutomaticOutliningUpdateTrigger UpdateTrigger() const override {
        return editor::AutomaticOutliningUpdateTrigger::ParseDataChanged;
    }
    /// None for a text that has gone on since: its own parse data will come.
    base::Ref<editor::IOutliningSource> GetOutliningSource(const base::Ref<text::TextSnapshot>& snapshot) const override;
};

}  // namespace veltramond::languages::json
