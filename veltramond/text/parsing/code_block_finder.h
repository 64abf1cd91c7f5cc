#pragma once

#include "veltramond/base/object.h"
#include "veltramond/base/type.h"
#include "veltramond/text/model/text_snapshot_range.h"

#include <functional>

namespace veltramond::text::parsing {
class IAstNode;
}

namespace veltramond::text {

/// A service that finds the block of code around a range, so that a selection can grow step by step.
class ICodeBlockFinder {
    INTERFACE(ICodeBlockFinder)
public:
    virtual ~ICodeBlockFinder() = default;
    /// The smallest block that holds all of the range and more; deleted when there is none.
    virtual TextSnapshotRange FindContaining(const TextSnapshotRange& snapshotRange) const = 0;
};

/// Finds blocks in the syntax tree that the document's parser made.
class LLParseDataCodeBlockFinder : public base::Object, public ICodeBlockFinder {
    CLASS(LLParseDataCodeBlockFinder, base::Object)
public:
    using NodeFilter = std::function<bool(const parsing::IAstNode&)>;

    /// Without a filter, every node is a block.
    explicit LLParseDataCodeBlockFinder(NodeFilter filter = nullptr) : filter(std::move(filter)) {}

    TextSnapshotRange FindContaining(const TextSnapshotRange& snapshotRange) const override;

protected:
    /// The range to answer with for a node that was found, such as one without the braces around a block.
    virtual TextSnapshotRange GetSnapshotRange(const TextSnapshotRange& snapshotRange, const parsing::IAstNode& node,
                                               const TextSnapshotRange& nodeRange) const;

private:
    NodeFilter filter;
};

}  // namespace veltramond::text
