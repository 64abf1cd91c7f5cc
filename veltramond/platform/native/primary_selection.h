#pragma once

#include <functional>
#include <string>

namespace veltramond::platform {

/// The text that is selected somewhere on the desktop: the middle button puts it down. Where the desktop knows no such
/// thing, it works within the program.
class PrimarySelection {
public:
    /// Runs when somebody wants the text, also another program.
    using Read = std::function<std::u16string()>;

    static void Offer(Read read);
    static std::u16string Text();
};

}  // namespace veltramond::platform
