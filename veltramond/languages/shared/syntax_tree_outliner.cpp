/*
 * Turns a syntax tree into regions that can be folded, and hands them out on request. FindRegions
 * walks the tree of the parse data and SetRegions keeps the finished source there, so snapshot and
 * tree must be set before. GetOutliningSource does no walking of its own but fetches what was
 * stored.
 */
#include "veltramond/languages/shared/syntax_tree_outliner.h"

#include "veltramond/text/model/code_document.h"
#include "veltramond/text/parsing/ast_node.h"

#include <mutex>
#include <vector>

namespace veltramond::languages {
namespace {

using text::parsing::IAstNode;

/// Several threads may ask at once.
class SharedOutliningSource final : public editor::RangeOutliningSourceBase {
    CLASS(SharedOutliningSource, editor::RangeOutliningSourceBase)
public:
    // The callback runs only during construction, before another thread can know the object. So it
    // needs no lock and may refer to local variables of its caller.
    SharedOutliningSource(base::Ref<text::TextSnapshot> snapshot,
                          const std::function<void(RangeOutliningSourceBase&)>& addRegions)
        : RangeOutliningSourceBase(std::move(snapshot)) {
        addRegions(*this);
        // Puts all of them in order.
        RangeOutliningSourceBase::GetNodeAction(0);
    }

    editor::OutliningAnswer GetNodeAction(int32_t offset) override {
        std::lock_guard guard(lock);
        return RangeOutliningSourceBase::GetNodeAction(offset);
    }

private:
    std::mutex lock;
};

}  // namespace

void OutlinedParseData::SetRegions(const base::Ref<text::TextSnapshot>& snapshot,
                                   const std::function<void(editor::RangeOutliningSourceBase&)>& addRegions) {
    // Without a snapshot, the regions stay as they were.
    if (snapshot) regions = base::Make<SharedOutliningSource>(snapshot, addRegions);
}

void OutlinedParseData::FindRegions(AddRegion addRegion) {
    if (!Snapshot()) return;
    SetRegions(Snapshot(), [&](editor::RangeOutliningSourceBase& source) {
        auto lines = Snapshot()->Lines();
        // A stack of its own instead of recursion, so a deeply nested tree does not use up the
        // call stack. The last child is taken first, so regions are not added in the order of the
        // text.
        std::vector<const IAstNode*> waiting;
        if (Ast()) waiting.push_back(Ast());
        while (!waiting.empty()) {
            const IAstNode& node = *waiting.back();
            waiting.pop_back();
            // What stands on one line has nothing to fold, nor has anything in it.
            bool isOnOneLine = node.StartOffset() && node.EndOffset() &&
                               *node.EndOffset() <= lines.GetLineTextRange(lines.IndexOf(*node.StartOffset())).endOffset;
            // If the line ends at 40, a node from 10 to 40 is dropped with its children, while one
            // from 10 to 41 goes on. A node that lacks an offset goes on too, so addRegion must
            // cope with that.
            if (isOnOneLine) continue;
            addRegion(source, node);
            node.ForEachChild([&](const IAstNode& child) {
                waiting.push_back(&child);
                return true;
            });
        }
    });
}

base::Ref<editor::IOutliningSource> SyntaxTreeOutliner::GetOutliningSource(
    const base::Ref<text::TextSnapshot>& snapshot) const {
    auto document = snapshot ? base::As<text::CodeDocument>(snapshot->Document()) : nullptr;
    auto parseData = document ? base::As<OutlinedParseData>(document->ParseData()) : nullptr;
    // Regions hold offsets of the snapshot that was parsed, and in another one they could point to
    // the wrong text. Until the parse data catch up, the answer is null.
    return parseData && parseData->Snapshot() == snapshot ? parseData->Regions() : nullptr;
}

}  // namespace veltramond::languages
