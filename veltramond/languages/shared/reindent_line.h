#pragma once

#include "veltramond/base/object.h"

#include <cstdint>

namespace veltramond::editor {
class IIndentProvider;
}  // namespace veltramond::editor

namespace veltramond::text {
class TextSnapshot;
}

namespace veltramond::languages {

/// Whoever presses Enter does not wait for more: so far back, the place of a new line is sought.
constexpr int32_t FarthestIndentSource = 10'000;

/// Moves the line that holds the offset to where the provider wants it, with an undo step of its own.
void ReindentLine(editor::IIndentProvider& provider, const base::Ref<text::TextSnapshot>& snapshot, int32_t offset);

}  // namespace veltramond::languages
