#pragma once

#include "veltramond/base/object.h"
#include "veltramond/base/type.h"
#include "veltramond/text/model/text_snapshot_range.h"

#include <functional>
#include <optional>
#include <stop_token>
#include <vector>

namespace veltramond::text {

class Token;

/// Which end of a structure something is.
enum class StructureMatchEdges { None = 0, Start = 1, End = 2, Both = 3 };

/// One of two delimiters that belong together.
struct StructureMatchResult {
    TextSnapshotRange snapshotRange;
    StructureMatchEdges matchEdges = StructureMatchEdges::Both;
    /// Whether this is the delimiter at the caret.
    bool isSource = false;
    /// Where a caret that goes to this delimiter ends up.
    TextSnapshotOffset navigationSnapshotOffset;
};

/// A service that finds the delimiters that belong to the one at the caret.
class IStructureMatcher {
    INTERFACE(IStructureMatcher)
public:
    virtual ~IStructureMatcher() = default;
    /// The delimiters in text order; none when there is no delimiter at the caret or it has no partner. A request to go to
    /// the partner also accepts delimiters on the other side of the caret than those that are highlighted. Once cancelled,
    /// it soon answers none: the partner may be far away.
    virtual std::vector<StructureMatchResult> Match(const TextSnapshotOffset& snapshotOffset, bool isNavigationRequest,
                                                    std::stop_token cancellation = {}) const = 0;
};

/// How a matcher treats one kind of bracket. With token ids, only brackets in such tokens count, and not those in comments.
struct BracketSettings {
    bool canMatch = true;
    std::optional<int32_t> openTokenId;
    std::optional<int32_t> closeTokenId;
};

/// Matches brackets. The language sets it up once; then any thread may use it.
class StructureMatcher : public base::Object, public IStructureMatcher {
    CLASS(StructureMatcher, base::Object)
public:
    BracketSettings parentheses;
    BracketSettings squareBraces;
    BracketSettings curlyBraces;
    BracketSettings angleBraces{.canMatch = false};
    /// Says of a token that what looks like a bracket in it is none. For languages whose brackets have no token ids.
    std::function<bool(const Token&)> hasNoBrackets;

    std::vector<StructureMatchResult> Match(const TextSnapshotOffset& snapshotOffset, bool isNavigationRequest,
                                            std::stop_token cancellation = {}) const override;
};

}  // namespace veltramond::text
