#pragma once

#include "base/object.h"

#include <cstdint>

namespace veltramond::editor {
class Corvanta;
class IIndentProvider;
}  // namespace veltramond::editor

namespace veltramond::text {
class TextSnapshot;
}

namespace veltramond::languages {

/// Moves the line that holds the offset to where the provider wants it, with an undo step of its own.
void ReindentLine(editor::IIndentProvider& provider, editor::Corvanta& corvanta,
                  const base::Ref<text::TextSnapshot>& snapshot, int32_t offset);

}  // namespace veltramond::languages
