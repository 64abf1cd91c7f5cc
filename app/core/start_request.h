#pragma once

#include <filesystem>
#include <memory>
#include <optional>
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

/// The file that an address such as "file:///home/me/notes.txt" names, as file managers give it; none for other texts.
std::optional<std::filesystem::path> FileOfAddress(std::string_view text);

/// What somebody who asks for it in a terminal reads there, instead of seeing a window.
struct TerminalAnswer {
    /// None when no option is among the arguments. Behind "--" there are only names.
    static std::optional<TerminalAnswer> To(const std::vector<std::string>& arguments);

    std::string text;
    bool isError = false;
};

/// What somebody who starts the program wants of it.
struct StartRequest {
    StartRequest(std::vector<std::filesystem::path> files = {}) : files(std::move(files)) {}
    /// From the arguments of a command line: names of files, which count from the folder, and links. "+50" in front of a
    /// name is its line.
    StartRequest(const std::filesystem::path& folder, const std::vector<std::string>& arguments);

    /// "notes.txt:50:7", as compilers write it, is the seventh character of line 50 of notes.txt, unless a file has that
    /// whole name: whether there are such names, and the file and the place that they mean. For that, the disk is asked.
    bool HasNumberedNames() const { return !numbered.empty(); }
    void FindPlaces();
    /// The same when the disk does not answer.
    void GuessPlaces();

    std::vector<std::filesystem::path> files;
    /// Where to go in the last of the files, counted from 1; 0 for nowhere.
    int line = 0;
    /// In that line, counted from 1.
    int character = 1;
    std::vector<ProtocolCommand> commands;
    /// Whether the start is to end when the files are closed.
    bool isWaiting = false;
    /// Held until then.
    std::shared_ptr<const void> caller = nullptr;

private:
    void AddFile(const std::filesystem::path& file);
    void FindPlaces(bool (*isFile)(const std::filesystem::path& path));

    /// Those of the files that may end with a place.
    std::vector<size_t> numbered;
};

}  // namespace veltramond::app
