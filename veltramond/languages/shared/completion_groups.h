#pragma once

#include "veltramond/editor/popups/image_source_provider.h"
#include "veltramond/platform/drawing/color.h"

#include <span>
#include <string>
#include <string_view>

namespace veltramond::editor {
class CompletionSession;
}

namespace veltramond::languages {

/// A button below a completion list that shows or hides some of the items: those whose tag is the group's number.
struct CompletionGroup {
    std::u16string_view key;
    std::u16string toolTip;
    editor::CommonImageKind image;
};

/// Adds the buttons of those groups that the session's items belong to, if there are several. The background decides which
/// pictures can be seen.
void AddGroupButtons(editor::CompletionSession& session, std::span<const CompletionGroup> groups,
                     platform::Color background);

}  // namespace veltramond::languages
