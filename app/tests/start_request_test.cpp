/*
 * Checks how the words of a command line turn into files, a place in a file, links to carry out or
 * an answer in the terminal. A StartRequest sorts its words as it is made; FindPlaces is a second
 * step, which has to look at the disk to tell a place after a name from a part of that name.
 * TerminalAnswer and ProtocolCommand are asked directly, without a running program.
 */
#include "app/core/start_request.h"

#include <fstream>
#include <gtest/gtest.h>
#include <unistd.h>

namespace veltramond::app {
namespace {

using Kind = ProtocolCommand::Kind;

TEST(StartRequests, TellFilesFromLinks) {
    // The folder goes before relative names alone. In a file link, %20 becomes a blank and %25 a
    // percent sign.
    StartRequest request("/home/me", {"a.txt", "/tmp/b.txt", "file:///tmp/with%20blank%25.txt", "veltramond://help"});
    EXPECT_EQ(request.files, (std::vector<std::filesystem::path>{"/home/me/a.txt", "/tmp/b.txt", "/tmp/with blank%.txt"}));
    ASSERT_EQ(request.commands.size(), 1u);
    EXPECT_EQ(request.commands[0].kind, Kind::Help);
}

TEST(StartRequests, GoToPlacesAsCompilersWriteThem) {
    auto folder = std::filesystem::path(testing::TempDir()) / ("places" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    // One real name ends like a place: a whole name that exists must win over its reading as file
    // and line.
    for (const char* name : {"main.cpp", "odd:12"}) std::ofstream(folder / name) << "text";
    struct {
        const char* argument;
        // Null says that the whole argument is the name.
        const char* file;
        int line = 0;
        int character = 1;
    } cases[] = {
        {"main.cpp"},
        {"main.cpp:50", "main.cpp", 50},
        {"main.cpp:50:7", "main.cpp", 50, 7},
        {"main.cpp:50:7:", "main.cpp", 50, 7},
        {"main.cpp:50:", "main.cpp", 50},
        {"odd:12"},
        {"odd:12:3", "odd:12", 3},
        {"main.cpp:x"},
        {"main.cpp:0", "main.cpp"},
        {"none.cpp:50"},
    };
    for (const auto& [argument, file, line, character] : cases) {
        StartRequest request(folder, {argument});
        request.FindPlaces();
        EXPECT_EQ(request.files, std::vector{folder / (file ? file : argument)});
        EXPECT_EQ(request.line, line) << argument;
        EXPECT_EQ(request.character, character) << argument;
    }
    std::filesystem::remove_all(folder);
}

TEST(StartRequests, TakeALineBeforeItsFileAsLessWritesIt) {
    using Files = std::vector<std::filesystem::path>;
    StartRequest request("/", {"a.txt", "+50", "b.txt"});
    EXPECT_EQ(request.files, (Files{"/a.txt", "/b.txt"}));
    EXPECT_EQ(request.line, 50);
    // The place goes with a.txt, but b.txt comes after it, so no line is left.
    EXPECT_EQ(StartRequest("/", {"+50", "a.txt", "b.txt"}).line, 0);
    StartRequest withCharacter("/", {"+2:3", "a.txt"});
    EXPECT_EQ(withCharacter.line, 2);
    EXPECT_EQ(withCharacter.character, 3);
    // What is no full place is a name: "+2:" opens "/+2:".
    for (const char* name : {"+", "+x", "+:2", "+2:", "+1:2:3"})
        EXPECT_EQ(StartRequest("/", {name}).files, Files{std::string("/") + name});
    EXPECT_EQ(StartRequest("/", {"--", "+50"}).files, Files{"/+50"});
}

TEST(StartRequests, AnswerOptionsInTheTerminal) {
    EXPECT_FALSE(TerminalAnswer::To({"a.txt", "--", "--help"}));
    EXPECT_EQ(StartRequest("/", {"--", "--help"}).files, std::vector<std::filesystem::path>{"/--help"});
    EXPECT_TRUE(TerminalAnswer::To({"a.txt", "--help"})->text.starts_with("Usage"));
    EXPECT_TRUE(TerminalAnswer::To({"--version"})->text.starts_with("Veltramond "));
    EXPECT_TRUE(TerminalAnswer::To({"--whatever"})->isError);
    // This option is known, but asks for nothing in the terminal; it just sets a flag of the
    // request.
    EXPECT_FALSE(TerminalAnswer::To({"--wait", "a.txt"}));
    EXPECT_TRUE(StartRequest("/", {"--wait", "a.txt"}).isWaiting);
}

TEST(StartRequests, UnderstandLinks) {
    struct {
        const char* uri;
        Kind kind;
        const char* path = "";
    } cases[] = {
        {"veltramond://close-all", Kind::CloseAll},
        {"VELTRAMOND://Close-All/", Kind::CloseAll},
        {"veltramond:reset-settings", Kind::ResetSettings},
        {"veltramond://%20intro%20?x=1", Kind::Intro},
        {"veltramond://open?path=%2Fhome%2Fme%2Fc%2B%2B+notes.txt&line=3", Kind::Open, "/home/me/c++ notes.txt"},
        {"veltramond://open?line=3&path=/a.txt#path=/b.txt", Kind::Open, "/a.txt"},
        {"veltramond://open?path=/100%", Kind::Open, "/100%"},
        {"veltramond://open", Kind::Open},
        {"veltramond://", Kind::None},
        {"veltramond://format-disk", Kind::None},
        {"https://open?path=/a.txt", Kind::None},
    };
    // In the query a plus sign is a blank and %2B a plus, so "c%2B%2B+notes.txt" becomes "c++
    // notes.txt". What follows "#" is no parameter, and a percent sign without digits stays.
    for (const auto& [uri, kind, path] : cases) {
        auto command = ProtocolCommand::Parse(uri);
        EXPECT_EQ(command.kind, kind) << uri;
        EXPECT_EQ(command.path, path) << uri;
    }
}

}  // namespace
}  // namespace veltramond::app
