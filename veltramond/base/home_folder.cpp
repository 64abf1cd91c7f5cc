/*
 * Finds the user's home folder, from the environment first and the account database second, and
 * writes paths below it with ~.
 */
#include "veltramond/base/home_folder.h"

#include "veltramond/base/files.h"

#include <cstdlib>
#include <pwd.h>
#include <unistd.h>

namespace veltramond::base {

std::filesystem::path HomeFolder() {
    const char* home = std::getenv("HOME");
    if (home && *home) return home;
    const passwd* user = getpwuid(getuid());
    return user ? user->pw_dir : "/";
}

std::u16string ShortenPath(const std::filesystem::path& path) {
    std::u16string text = FromPath(path);
    if (text.size() > 1 && text.ends_with(u'/')) text.pop_back();
    std::u16string home = FromPath(HomeFolder());
    // The name must end where home ends: with home /home/ann, /home/annabel stays as it is.
    bool isBelow = text.starts_with(home) && (text.size() == home.size() || text[home.size()] == u'/');
    return isBelow ? u"~" + text.substr(home.size()) : text;
}

}  // namespace veltramond::base
