/*
 * Sorts the words of a command line into files, a place in the last file, link commands and the
 * wish to wait. TerminalAnswer::To looks for options first and may end the matter with a text; the
 * StartRequest constructor then goes through the same arguments without reporting errors. Names
 * such as "a.txt:50" stay whole at first and are noted in numbered, since sorting does not ask the
 * disk; FindPlaces or GuessPlaces settles them later.
 */
#include "app/core/start_request.h"

#include "veltramond/base/unicode.h"

#include <algorithm>
#include <charconv>
#include <optional>
#include <utility>

namespace veltramond::app {
namespace {

constexpr std::string_view Scheme = "veltramond:";
constexpr std::string_view FileScheme = "file://";

// Only the first text is lowered, so the second has to be in lower case already. Just A to Z
// change, whatever the locale.
bool StartsWith(std::string_view text, std::string_view lowerCaseStart) {
    auto lower = [](char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter; };
    return text.size() >= lowerCaseStart.size() &&
           std::ranges::equal(text.substr(0, lowerCaseStart.size()), lowerCaseStart, {}, lower);
}

int DigitOf(char letter) {
    if (letter >= '0' && letter <= '9') return letter - '0';
    letter = static_cast<char>(letter | 32);
    return letter >= 'a' && letter <= 'f' ? letter - 'a' + 10 : -1;
}

/// What is no escape stands as it is.
std::string Decode(std::string_view text, bool isForm) {
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i) {
        // Both digits must be there: "%2" and "%zz" stay as they are. "%C3" gives 12 * 16 + 3 =
        // 195, one byte, so a UTF-8 letter of two bytes takes two escapes.
        bool isEscape = text[i] == '%' && i + 2 < text.size() && DigitOf(text[i + 1]) >= 0 && DigitOf(text[i + 2]) >= 0;
        if (isEscape) {
            decoded += static_cast<char>(DigitOf(text[i + 1]) * 16 + DigitOf(text[i + 2]));
            i += 2;
        } else {
            decoded += isForm && text[i] == '+' ? ' ' : text[i];
        }
    }
    return decoded;
}

// Splits at '&' and '=' before decoding, so "%26" in a value does not end it. The first part with
// the name wins; a missing name and an empty value both give an empty string.
std::string FindValue(std::string_view query, std::string_view name) {
    while (!query.empty()) {
        auto part = query.substr(0, query.find('&'));
        query.remove_prefix(std::min(query.size(), part.size() + 1));
        auto equals = part.find('=');
        if (equals != part.npos && Decode(part.substr(0, equals), true) == name)
            return Decode(part.substr(equals + 1), true);
    }
    return {};
}

struct KnownCommand {
    std::u16string_view name;
    ProtocolCommand::Kind kind;
};
using Kind = ProtocolCommand::Kind;
constexpr KnownCommand KnownCommands[] = {
    {u"CLOSE-ALL", Kind::CloseAll}, {u"EXCEPTIONLESS", Kind::Exceptionless},  {u"INTRO", Kind::Intro},
    {u"OPEN", Kind::Open},          {u"RESET-SETTINGS", Kind::ResetSettings}, {u"EXCEPTION", Kind::Exception},
    {u"HELP", Kind::Help},
};

/// Takes the number off a name like "notes.txt:50", if it has one.
std::optional<int> TakeNumber(std::string& name) {
    auto colon = name.rfind(':');
    if (colon == name.npos) return std::nullopt;
    int number = 0;
    const char* end = name.data() + name.size();
    auto [last, problem] = std::from_chars(name.data() + colon + 1, end, number);
    // The name stays whole unless digits reach from the last colon to the end: "a:", "a:5x" and
    // numbers too large for an int are refused. from_chars accepts a minus, hence the last test.
    if (problem != std::errc() || last != end || number < 0) return std::nullopt;
    name.resize(colon);
    return number;
}

struct Place {
    int line = 0;
    int character = 1;
};

/// What "+50" or "+50:7" says, as less and others write it before a file.
std::optional<Place> PlaceBefore(const std::string& argument) {
    if (!argument.starts_with('+')) return std::nullopt;
    // With a colon in place of '+', TakeNumber can read from the back: ":50:7" gives 7, then 50,
    // and nothing is left. ":50" is used up by the first call, and the character stays 1. "+x:7"
    // leaves ":x" and so counts as a file name.
    std::string rest = ':' + argument.substr(1);
    auto last = TakeNumber(rest);
    if (last && rest.empty()) return Place{*last};
    auto first = TakeNumber(rest);
    return last && first && rest.empty() ? std::optional(Place{*first, *last}) : std::nullopt;
}

constexpr std::string_view OnlyNamesFollow = "--";

bool IsWait(std::string_view argument) {
    return argument == "-w" || argument == "--wait";
}

constexpr std::string_view Usage =
    "Usage: veltramond [FILE | FILE:LINE[:CHARACTER] | +LINE[:CHARACTER] FILE | LINK]...\n"
    "Opens the files in the editor. Those that do not exist are made by the first save.\n\n"
    "  -w, --wait   returns when the files are closed, as Git expects it:\n"
    "               git config --global core.editor \"veltramond --wait\"\n"
    "  -h, --help   tells this\n"
    "  --version    tells the version\n"
    "  --           only names of files follow\n";

}  // namespace

std::optional<std::filesystem::path> FileOfAddress(std::string_view text) {
    if (!StartsWith(text, FileScheme)) return std::nullopt;
    auto path = text.substr(FileScheme.size());
    if (StartsWith(path, "localhost/")) path.remove_prefix(path.find('/'));
    return path.starts_with('/') ? std::optional(Decode(path, false)) : std::nullopt;
}

std::optional<TerminalAnswer> TerminalAnswer::To(const std::vector<std::string>& arguments) {
    // The first option that has an answer decides. Waiting has none, so the search goes on behind
    // it.
    for (const auto& argument : arguments) {
        if (argument == OnlyNamesFollow) break;
        if (!argument.starts_with('-') || IsWait(argument)) continue;
        if (argument == "-h" || argument == "--help") return TerminalAnswer{std::string(Usage)};
        if (argument == "--version") return TerminalAnswer{"Veltramond " VELTRAMOND_VERSION "\n"};
        return TerminalAnswer{"veltramond: There is no option \"" + argument + "\". See veltramond --help.\n", true};
    }
    return std::nullopt;
}

bool ProtocolCommand::IsOne(std::string_view text) {
    return StartsWith(text, Scheme);
}

ProtocolCommand ProtocolCommand::Parse(std::string_view uri) {
    ProtocolCommand command{.uri = base::FromUtf8(uri)};
    if (!IsOne(uri)) return command;
    auto rest = uri.substr(Scheme.size());
    if (rest.starts_with("//")) rest.remove_prefix(2);
    auto end = std::min(rest.find_first_of("/?#"), rest.size());
    auto name = base::ToUpper(base::Trim(base::FromUtf8(Decode(rest.substr(0, end), false))));
    const auto* known = std::ranges::find(KnownCommands, name, &KnownCommand::name);
    if (known != std::end(KnownCommands)) command.kind = known->kind;
    auto query = rest.find('?');
    if (query != rest.npos) {
        auto values = rest.substr(query + 1);
        command.path = FindValue(values.substr(0, values.find('#')), "path");
    }
    return command;
}

StartRequest::StartRequest(const std::filesystem::path& folder, const std::vector<std::string>& arguments) {
    bool hasOnlyNames = false;
    std::optional<Place> nextPlace;
    for (const auto& argument : arguments) {
        // Behind "--" the special tests are switched off, so that even "-w" or a second "--" is a
        // file name.
        if (!hasOnlyNames && argument == OnlyNamesFollow) {
            hasOnlyNames = true;
        } else if (!hasOnlyNames && IsWait(argument)) {
            isWaiting = true;
        } else if (!hasOnlyNames && ProtocolCommand::IsOne(argument)) {
            commands.push_back(ProtocolCommand::Parse(argument));
        } else if (auto path = hasOnlyNames ? std::nullopt : FileOfAddress(argument)) {
            files.push_back(*path);
            line = 0;
        } else if (auto place = hasOnlyNames ? std::nullopt : PlaceBefore(argument)) {
            nextPlace = place;
        } else {
            AddFile(folder / argument);
            // Has to follow AddFile, which sets line and character back.
            if (nextPlace) {
                line = nextPlace->line;
                character = nextPlace->character;
            }
            nextPlace.reset();
        }
    }
}

void StartRequest::AddFile(const std::filesystem::path& file) {
    files.push_back(file);
    line = 0;
    character = 1;
    // Tried on a copy, as the entry in files stays whole for now. A colon may also stand behind
    // the place, as in "a.cpp:50:7:".
    std::string name = file.native();
    if (name.ends_with(':')) name.pop_back();
    if (TakeNumber(name)) numbered.push_back(files.size() - 1);
}

void StartRequest::FindPlaces() {
    FindPlaces([](const std::filesystem::path& path) {
        std::error_code error;
        return std::filesystem::is_regular_file(path, error);
    });
}

void StartRequest::GuessPlaces() {
    // Here a name counts as a file when neither a number nor a colon ends it. "notes.txt:50:7"
    // loses both numbers; "a:1:2:3" still has one after two are gone and stays whole.
    FindPlaces([](const std::filesystem::path& path) {
        std::string name = path.native();
        return !name.ends_with(':') && !TakeNumber(name);
    });
}

void StartRequest::FindPlaces(bool (*isFile)(const std::filesystem::path& path)) {
    // Taking the list empties it, so a second call changes nothing.
    for (size_t index : std::exchange(numbered, {})) {
        std::string name = files[index].native();
        if (isFile(name)) continue;
        if (name.ends_with(':')) name.pop_back();
        auto last = TakeNumber(name);
        bool hasCharacter = !isFile(name);
        auto first = hasCharacter ? TakeNumber(name) : last;
        if (!first || !isFile(name)) continue;
        files[index] = name;
        bool hasPlace = line != 0;
        // The name is shortened even when its place is not used: a "+50" in front takes
        // precedence, and files before the last have no place.
        if (hasPlace || index + 1 < files.size()) continue;
        line = *first;
        if (hasCharacter) character = *last;
    }
}

}  // namespace veltramond::app
