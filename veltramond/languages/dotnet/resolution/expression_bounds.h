#pragma once

#include "veltramond/languages/dotnet/resolution/context_table.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <optional>

namespace veltramond::languages::dotnet {

/// Finds where expressions begin and end in a text that may be unfinished, by its tokens alone.
class ExpressionBounds {
public:
    ExpressionBounds(text::TextSnapshotReader& reader, const ContextTable& table) : reader(reader), table(table) {}

    /// Goes back over `a.B(c)[d]`. Nothing when no expression ends there.
    std::optional<int32_t> FindStart(int32_t end);
    /// Where the arguments end that stand behind a name. Nothing when there are none.
    std::optional<int32_t> FindCallEnd(int32_t nameEnd);

    /// Where `<int>` ends that stands behind a name. Nothing when there is none.
    std::optional<int32_t> FindTypeArgumentsEnd(int32_t nameEnd);

    /// The steps back from an offset, which move the reader.
    text::BackwardSteps StepsFrom(int32_t offset);
    CaretToken KindOf(const std::optional<text::BackwardSteps::Step>& step) const {
        return step ? table.kindOf(step->id) : CaretToken::Other;
    }
    CaretToken KindOf(const std::optional<text::Token>& token) const {
        return token ? table.kindOf(token->Id()) : CaretToken::Other;
    }
    /// Goes on in the line above when that one ends with `_`.
    void SkipContinuation(text::BackwardSteps& steps);
    /// What stands before an offset.
    std::optional<text::BackwardSteps::Step> StepBefore(int32_t offset) { return StepsFrom(offset).Next(); }

private:
    bool SkipTypeArguments(text::BackwardSteps& steps);

    text::TextSnapshotReader& reader;
    const ContextTable& table;
};

}  // namespace veltramond::languages::dotnet
