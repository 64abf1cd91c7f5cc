#pragma once

#include <string_view>

namespace veltramond::platform {

class Launcher {
public:
    /// Opens an address of the web or of the mail in the program that the user has for it. Answers whether there is one; any
    /// other kind of address is refused, since it might start something.
    static bool LaunchUri(std::u16string_view uri);
};

}  // namespace veltramond::platform
