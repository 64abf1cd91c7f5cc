#pragma once

#include "veltramond/text/parsing/code_block_finder.h"

namespace veltramond::languages::xml {

/// In a start tag, a selection grows over the name, or over all attributes, before it takes the element.
class XmlCodeBlockFinder final : public text::LLParseDataCodeBlockFinder {
    CLASS(XmlCodeBlockFinder, text::LLParseDataCodeBlockFinder)
protected:
    text::TextSnapshotRange GetSnapshotRange(const text::TextSnapshotRange& snapshotRange,
                                             const text::parsing::IAstNode& node,
                                             const text::TextSnapshotRange& nodeRange) const override;
};

}  // namespace veltramond::languages::xml
