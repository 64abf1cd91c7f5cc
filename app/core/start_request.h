#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::app {

/// What a link such as "veltramond://open?path=/home/me/notes.txt" asks for. Links come from anywhere.
struct ProtocolCommand {
    enum class Kind { None, CloseAll, Exceptionless, Intro, Open, ResetSettings, Exception, Help };

    /// None for a text that is no such link. A link with an unknown command has no kind.
    static bool IsOne(std::string_view text);
    static ProtocolCommand Parse(std::string_view uri);

    Kind kind = Kind::None;
    /// The file to open.
    std::string path;
    std::u16string uri;
};

/// What somebody who starts the program wants of it.
struct StartRequest {
    StartRequest(std::vector<std::filesystem::path> files = {}) : files(std::move(files)) {}
    /// From the arguments of a command line: names of files, which count from the folder, and links. "notes.txt:50", as
    /// compilers write it, is line 50 of notes.txt, unless a file has that whole name.
    StartRequest(const std::filesystem::path& folder, const std::vector<std::string>& arguments);

    std::vector<std::filesystem::path> files;
    /// Where to go in the last of the files, counted from 1; 0 for nowhere.
    int line = 0;
    std::vector<ProtocolCommand> commands;
};

}  // namespace veltramond::app
