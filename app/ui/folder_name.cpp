/*
 * Shortens a path for display by dropping one slash at its end and writing the home folder as ~.
 */
#include "app/ui/folder_name.h"

#include "base/files.h"

#include <cstdlib>

namespace veltramond::app {

std::u16string FolderName(std::u16string path) {
    if (path.size() > 1 && path.ends_with(u'/')) path.pop_back();
    const char* home = std::getenv("HOME");
    std::u16string own = home ? base::FromPath(home) : u"";
    // With HOME=/home/me, /home/me/docs becomes ~/docs, but /home/meg stays whole.
    bool isOwn = !own.empty() && path.starts_with(own) && (path.size() == own.size() || path[own.size()] == u'/');
    return isOwn ? u"~" + path.substr(own.size()) : path;
}

}  // namespace veltramond::app
