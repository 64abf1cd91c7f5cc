/*
 * Turns the syntax tree of a JSON document into regions that can be folded, one for each array or
 * object that spans several lines. JsonParseData builds the source from its own snapshot and tree,
 * and JsonOutliner hands it out as long as that snapshot is the one asked for. All regions are
 * collected in the constructor; later questions only look them up, under a lock.
 */
#include "languages/web/json/json_outliner.h"

#include "languages/web/javascript/syntax_tree.h"
#include "text/model/code_document.h"

#include <mutex>
#include <vector>

namespace veltramond::languages::json {
namespace {

using editor::OutliningNodeDefinition;
using javascript::JavaScriptAstNodeId;
using text::parsing::IAstNode;

base::Ref<const OutliningNodeDefinition> MakeDefinition(std::u16string key, std::u16string folded, bool isImplementation) {
    auto definition = base::Make<OutliningNodeDefinition>(std::move(key));
    definition->SetDefaultCollapsedContent(std::move(folded));
    definition->SetIsImplementation(isImplementation);
    return definition;
}

/// Several threads may ask at once.
class JsonOutliningSource final : public editor::RangeOutliningSourceBase {
    CLASS(JsonOutliningSource, editor::RangeOutliningSourceBase)
public:
    explicit JsonOutliningSource(const text::parsing::LLParseData& parseData)
        : RangeOutliningSourceBase(parseData.Snapshot()) {
        auto lines = parseData.Snapshot()->Lines();
        // A list of its own instead of recursion, so that deeply nested input does not use up the
        // call stack. Without a tree it stays empty and there are no regions.
        std::vector<const IAstNode*> waiting;
        if (parseData.Ast()) waiting.push_back(parseData.Ast());
        while (!waiting.empty()) {
            const IAstNode& node = *waiting.back();
            waiting.pop_back();
            // What stands on one line has nothing to fold, nor has anything in it.
            bool isOnOneLine = node.StartOffset() && node.EndOffset() &&
                               *node.EndOffset() <= lines.GetLineTextRange(lines.IndexOf(*node.StartOffset())).endOffset;
            // Leaves out the children too: for {"a": [1, 2]} on one line neither the object nor
            // the array is looked at. A node without an end is never taken for one line.
            if (isOnOneLine) continue;
            AddRegion(node);
            node.ForEachChild([&](const IAstNode& child) {
                // The last child is taken first, so regions are not added in the order of the
                // text.
                waiting.push_back(&child);
                return true;
            });
        }
        // Puts all of them in order.
        RangeOutliningSourceBase::GetNodeAction(0);
    }

    editor::OutliningAnswer GetNodeAction(int32_t offset) override {
        std::lock_guard guard(lock);
        return RangeOutliningSourceBase::GetNodeAction(offset);
    }

private:
    void AddRegion(const IAstNode& node) {
        // Made once and shared by all sources; the language guarantees that this happens only
        // once, even with several threads.
        static const auto array = MakeDefinition(u"ArrayInitializerExpression", u"[\u2026]", true);
        static const auto object = MakeDefinition(u"ObjectInitializerExpression", u"{\u2026}", false);
        bool isArray = node.Id() == int32_t(JavaScriptAstNodeId::ArrayInitializerExpression);
        bool isObject = node.Id() == int32_t(JavaScriptAstNodeId::ObjectInitializerExpression);
        if (!node.StartOffset() || !(isArray || isObject)) return;
        const auto& definition = isArray ? array : object;
        if (node.EndOffset()) {
            AddNode({*node.StartOffset(), *node.EndOffset()}, definition);
        } else {
            // An array or object without an end, such as one whose closing bracket is missing,
            // becomes a region that is left open.
            AddOpenNode(*node.StartOffset(), definition);
        }
    }

    std::mutex lock;
};

}  // namespace

void JsonParseData::FindRegions() {
    if (Snapshot()) regions = base::Make<JsonOutliningSource>(*this);
}

base::Ref<editor::IOutliningSource> JsonOutliner::GetOutliningSource(const base::Ref<text::TextSnapshot>& snapshot) const {
    auto document = snapshot ? base::As<text::CodeDocument>(snapshot->Document()) : nullptr;
    auto parseData = document ? base::As<JsonParseData>(document->ParseData()) : nullptr;
    // Parse data may lag behind the text. Its offsets fit only its own snapshot, so for another
    // one the answer is null.
    return parseData && parseData->Snapshot() == snapshot ? parseData->Regions() : nullptr;
}

}  // namespace veltramond::languages::json
