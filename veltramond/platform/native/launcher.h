#pragma once

#include <string_view>

namespace veltramond::platform {

class Launcher {
public:
    /// Opens an address of the web or of the mail in the program that the user has for it. Answers whether there is one; any
    /// other kind of address is refused, since it might start something.
    static bool LaunchUri(std::u16string_view uri);

    /// Shows a number beside the icon of the program with this desktop entry, such as "veltramond.desktop", in docks that
    /// do that. None for 0.
    static void ShowCount(std::u16string_view desktopFile, int count);
};

}  // namespace veltramond::platform
