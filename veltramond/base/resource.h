#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::base {

/// The content of a file that was compiled into the program: Resource("platform", "themes/button.xaml"). None when there
/// is no such file.
std::optional<std::string_view> Resource(std::string_view library, std::string_view name);

/// Whether the text is such a content.
bool IsResource(std::string_view text);

/// The names of a library's files that begin with the prefix, in alphabetical order.
std::vector<std::string_view> ResourceNames(std::string_view library, std::string_view prefix = {});

/// One library's files. The build writes them; they add themselves before main begins.
struct EmbeddedFile {
    std::string_view name;
    const char* begin;
    const char* end;
};
class EmbeddedFiles {
public:
    EmbeddedFiles(std::string_view library, const EmbeddedFile* files, size_t count);
};

}  // namespace veltramond::base
