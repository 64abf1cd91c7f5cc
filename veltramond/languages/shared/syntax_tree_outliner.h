#pragma once

#include "veltramond/editor/outlining/outlining_source.h"
#include "veltramond/text/parsing/llparser/ll_parse_data.h"

#include <functional>

namespace veltramond::languages {

/// A parsed text with the regions that can be folded. In a large text there are many, so the thread that parses finds them.
class OutlinedParseData : public text::parsing::LLParseData {
    CLASS(OutlinedParseData, text::parsing::LLParseData)
public:
    /// Adds the region of a node, if it is one that can be folded.
    using AddRegion = void (*)(editor::RangeOutliningSourceBase& regions, const text::parsing::IAstNode& node);

    /// Looks at all nodes that take several lines.
    void FindRegions(AddRegion addRegion);
    /// For languages that find them elsewhere: the function adds all of them.
    void SetRegions(const base::Ref<text::TextSnapshot>& snapshot,
                    const std::function<void(editor::RangeOutliningSourceBase& regions)>& addRegions);
    const base::Ref<editor::IOutliningSource>& Regions() const { return regions; }

private:
    base::Ref<editor::IOutliningSource> regions;
};

/// Lets the regions of parse data be folded, as soon as the text is parsed.
class SyntaxTreeOutliner final : public base::Object, public editor::IOutliner {
    CLASS(SyntaxTreeOutliner, base::Object)
public:
    editor::AutomaticOutliningUpdateTrigger UpdateTrigger() const override {
        return editor::AutomaticOutliningUpdateTrigger::ParseDataChanged;
    }
    /// None for a text that has gone on since: its own parse data will come.
    base::Ref<editor::IOutliningSource> GetOutliningSource(const base::Ref<text::TextSnapshot>& snapshot) const override;
};

}  // namespace veltramond::languages
