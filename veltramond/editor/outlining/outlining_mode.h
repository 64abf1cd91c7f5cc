#pragma once

#include "veltramond/base/type.h"

namespace veltramond::editor {

/// Who says which regions of a document can be folded: its language, or the user, who hides what is in the way.
enum class OutliningMode {
    None = 0,
    Automatic = 1,
    Manual = 2,
    /// Automatic if the language can, else manual.
    Default = 3,
};

}  // namespace veltramond::editor

ENUMERATION(veltramond::editor::OutliningMode, u"OutliningMode", {u"None", 0}, {u"Automatic", 1}, {u"Manual", 2},
            {u"Default", 3})
