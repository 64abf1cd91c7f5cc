#pragma once

#include "veltramond/base/object.h"

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace veltramond::editor {
class Corvanta;
class IIndentProvider;
struct EditorSnapshotChangedEventArgs;
}  // namespace veltramond::editor

namespace veltramond::text {
class TextSnapshot;
}

namespace veltramond::languages {

/// Whoever presses Enter does not wait for more: so far back, the place of a new line is sought.
constexpr int32_t FarthestIndentSource = 10'000;

/// The places behind one of these signs, once for each caret, when somebody has just typed it. None in a block, whose rows
/// stay in their columns, or when the document is read-only.
std::vector<int32_t> FindTypedSigns(const editor::Corvanta& corvanta,
                                    const editor::EditorSnapshotChangedEventArgs& arguments, std::u16string_view signs);

/// Moves the lines that hold the offsets to where the provider wants them, with one undo step of their own. Offsets ascend.
void ReindentLines(editor::IIndentProvider& provider, const base::Ref<text::TextSnapshot>& snapshot,
                   std::span<const int32_t> offsets);
inline void ReindentLine(editor::IIndentProvider& provider, const base::Ref<text::TextSnapshot>& snapshot, int32_t offset) {
    ReindentLines(provider, snapshot, {&offset, 1});
}

}  // namespace veltramond::languages
