#pragma once

#include "veltramond/text/model/string_tree.h"
#include "veltramond/text/model/text_range.h"

#include <vector>

namespace veltramond::text {

/// A piece of an old text, and what stands in its place in the new one. One of the two may be empty.
struct TextDifference {
    TextRange oldRange;
    TextRange newRange;

    friend bool operator==(const TextDifference&, const TextDifference&) = default;
};

/// What distinguishes two texts, from top to bottom. Lines that are in both stay out of it; of a line that has changed, only
/// the changed part is in it. The time grows with the length of the texts, not with what differs: where too much does, one
/// piece may cover lines that are in both.
std::vector<TextDifference> FindDifferences(const StringTree& oldText, const StringTree& newText);

}  // namespace veltramond::text
