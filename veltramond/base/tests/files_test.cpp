/*
 * Tests saving and reading of files on a real file system, and the turning of paths and bytes into
 * text. A save must change the content and nothing else: links, other names, owner, rights and
 * attributes stay, and no helper file is left. Cases that change the user, lower a limit or die
 * run in a forked child, whose wait status tells the parent how it went. The fixture gives each
 * test a folder of its own, which also holds the state folder where saves may keep copies.
 */
#include "veltramond/base/files.h"

#include "veltramond/base/encoding.h"
#include "veltramond/base/errors.h"

#include <climits>
#include <csignal>
#include <functional>
#include <grp.h>
#include <gtest/gtest.h>
#include <set>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <sys/xattr.h>

using namespace std::string_literals;
using namespace veltramond::base;
namespace fs = std::filesystem;

namespace {

class Files : public testing::Test {
protected:
    void SetUp() override {
        fs::create_directories(folder);
        // Keeps the copies of these tests out of the state folder of whoever runs them.
        setenv("XDG_STATE_HOME", (folder / "state").c_str(), 1);
    }
    void TearDown() override {
        fs::remove_all(folder);
        unsetenv("XDG_STATE_HOME");
    }

    /// Names the files of the folder, hidden ones too, and those that are kept for later.
    std::string Names() const {
        // A set, since directories are walked in no fixed order. It also merges equal names from
        // different folders.
        std::set<std::string> names;
        for (const auto& entry : fs::recursive_directory_iterator(folder)) {
            if (!entry.is_directory()) names.insert(entry.path().filename());
        }
        std::string all;
        for (const auto& name : names) all += name + " ";
        return all;
    }

    // The process id keeps test programs that run at the same time apart.
    fs::path folder = fs::temp_directory_path() / ("veltramond-files-" + std::to_string(getpid()));
};

constexpr int User = 12345;
constexpr int Group = 23456;

/// Runs in a process of its own. Answers how it ended: 0 when the function was true.
int RunApart(const std::function<bool()>& function) {
    pid_t child = fork();
    // _exit skips the exit handlers that the child inherited from the test program.
    if (child == 0) _exit(function() ? 0 : 1);
    int status = 0;
    waitpid(child, &status, 0);
    // The raw status, so that callers can also ask which signal ended the child.
    return status;
}

/// The same as a plain user who is a member of a group.
int RunAsUser(const std::function<bool()>& function) {
    return RunApart([&] {
        gid_t group = Group;
        // The order matters: after setuid the process may no longer change its groups. Group is
        // only an additional one, as the main group becomes User.
        return setgroups(1, &group) == 0 && setgid(User) == 0 && setuid(User) == 0 && function();
    });
}

/// Dies in the middle of a save.
bool WriteHalf(const fs::path& file) {
    WriteFileSafely(file, [](const TakeBytes& write) {
        write("half");
        // SIGKILL can't be caught, so nothing of WriteFileSafely gets to clean up.
        raise(SIGKILL);
    });
    return true;
}

/// Answers whether a save failed that was larger than the user may write.
bool FailsAtTheSizeLimit(const fs::path& file) {
    // Writing past this limit sends SIGXFSZ, which by default ends the process, so a save has to
    // turn it into an exception. A plain user can't raise the hard limit again, hence this belongs
    // in a child.
    rlimit limit{100'000, 100'000};
    setrlimit(RLIMIT_FSIZE, &limit);
    try {
        WriteFileSafely(file, std::string(200'000, 'x'));
        return false;
    } catch (const InputOutputException&) {
        return true;
    }
}

}  // namespace

TEST_F(Files, SavingKeepsLinkAndPermissionsAndLeavesNothingBeside) {
    auto file = folder / "real.txt", link = folder / "link.txt";
    WriteFileSafely(file, "old");
    fs::permissions(file, fs::perms(0750));
    fs::create_symlink("real.txt", link);
    // The null character is part of the text, which the s suffix keeps. A save that took the text
    // for a C string would stop at "new".
    WriteFileSafely(link, "new\0text"s);
    EXPECT_EQ(ReadFile(file), "new\0text"s);
    EXPECT_TRUE(fs::is_symlink(link));
    EXPECT_EQ(fs::status(file).permissions(), fs::perms(0750));
    // The file and its link, and no temporary file.
    EXPECT_EQ(std::distance(fs::directory_iterator(folder), {}), 2);
}

TEST_F(Files, NamesMayBeAsLongAsTheSystemAllows) {
    // The name already has the greatest length, so a temporary name made by adding to it would be
    // refused.
    auto file = folder / std::string(NAME_MAX, 'x');
    WriteFileSafely(file, "text");
    EXPECT_EQ(ReadFile(file), "text");
}

TEST_F(Files, SavingToALinkWithoutTargetMakesTheTarget) {
    fs::create_directory(folder / "deep");
    fs::create_symlink("deep/link.txt", folder / "first.txt");
    fs::create_symlink("../real.txt", folder / "deep" / "link.txt");
    WriteFileSafely(folder / "first.txt", "text");
    EXPECT_EQ(ReadFile(folder / "real.txt"), "text");
    EXPECT_TRUE(fs::is_symlink(folder / "deep" / "link.txt"));
    // Points to itself, so following it must end in a failure and not in a loop.
    fs::create_symlink("circle", folder / "circle");
    EXPECT_THROW(WriteFileSafely(folder / "circle", "text"), InputOutputException);
}

TEST_F(Files, SavingKeepsOtherNamesOfTheFile) {
    WriteFileSafely(folder / "a", "a longer text");
    // Putting a new file in the place of "a" would leave "b" with the old content, so the save
    // must write into the file they share. The new text is shorter, so the rest must be cut off
    // too.
    fs::create_hard_link(folder / "a", folder / "b");
    WriteFileSafely(folder / "a", "new");
    EXPECT_EQ(ReadFile(folder / "b"), "new");
    EXPECT_EQ(Names(), "a b ");
}

TEST_F(Files, SavingLeavesWhatOthersWriteMeanwhile) {
    for (bool hasOtherName : {false, true}) {
        auto file = folder / "file";
        WriteFileSafely(file, "old");
        if (hasOtherName) fs::create_hard_link(file, folder / "other");
        auto write = [&](const TakeBytes& take) { take("mine"); };
        // Saves something else to the same file and then says no. The outer save must answer
        // false, leave "theirs" and remove what it had prepared, also when a second name rules out
        // a plain replacement.
        auto mayReplace = [&] {
            WriteFileSafely(file, "theirs");
            return false;
        };
        EXPECT_FALSE(WriteFileSafely(file, write, mayReplace));
        EXPECT_EQ(ReadFile(file), "theirs");
        EXPECT_EQ(Names(), hasOtherName ? "file other " : "file ");
    }
}

TEST_F(Files, SavingKeepsGroupAttributesAndAccessList) {
    if (getuid() != 0) GTEST_SKIP() << "Only root can give files away.";
    // Lets the plain user make files here, so the folder is no obstacle in this test.
    fs::permissions(folder, fs::perms(0777));
    // A plain user can't give files to root. So when root owns the file, a new one in its place
    // would lose the owner, and the content has to go into the old one. The user's right to write
    // then comes from the group.
    for (int owner : {0, User}) {
        auto file = folder / ("of " + std::to_string(owner));
        WriteFileSafely(file, "old");
        fs::permissions(file, fs::perms(0664));
        ASSERT_EQ(chown(file.c_str(), owner, Group), 0);
        const std::string note = "mine";
        // The owner may do all, one more user and the group may write, others nothing.
        const std::string access =
            "\2\0\0\0\1\0\6\0\xFF\xFF\xFF\xFF\2\0\6\0\xE8\3\0\0\4\0\6\0\xFF\xFF\xFF\xFF"
            "\x10\0\6\0\xFF\xFF\xFF\xFF\x20\0\0\0\xFF\xFF\xFF\xFF"s;
        ASSERT_EQ(setxattr(file.c_str(), "user.note", note.data(), note.size(), 0), 0);
        ASSERT_EQ(setxattr(file.c_str(), "system.posix_acl_access", access.data(), access.size(), 0), 0);

        EXPECT_EQ(RunAsUser([&] {
                      WriteFileSafely(file, "new");
                      return true;
                  }),
                  0);
        EXPECT_EQ(ReadFile(file), "new");
        struct stat status;
        ASSERT_EQ(stat(file.c_str(), &status), 0);
        EXPECT_EQ(status.st_uid, static_cast<uid_t>(owner));
        EXPECT_EQ(status.st_gid, static_cast<gid_t>(Group));
        // 0664 was set first, and the access list then took reading away from others. A save must
        // keep that.
        EXPECT_EQ(status.st_mode & 07777, 0660u);
        for (const auto& [name, value] : {std::pair("user.note", note), std::pair("system.posix_acl_access", access)}) {
            std::string present(100, '\0');
            // A missing attribute gives -1, which becomes an empty text here and fails the
            // comparison instead of asking for a huge size.
            present.resize(std::max<ssize_t>(getxattr(file.c_str(), name, present.data(), present.size()), 0));
            EXPECT_EQ(present, value) << name;
        }
    }
}

TEST_F(Files, SavingWorksInAFolderThatPermitsNoNewFiles) {
    if (getuid() != 0) GTEST_SKIP() << "Only root can become another user.";
    auto file = folder / "file", state = folder / "state";
    WriteFileSafely(file, "old content");
    fs::permissions(file, fs::perms(0666));
    fs::create_directory(state);
    // The user may write the file and the state folder but make nothing in the folder between. The
    // save must write into the file itself, and the old content can be kept only in the state
    // folder.
    ASSERT_EQ(chown(state.c_str(), User, User), 0);
    EXPECT_EQ(RunAsUser([&] {
                  WriteFileSafely(file, "new");
                  return true;
              }),
              0);
    EXPECT_EQ(ReadFile(file), "new");
    // Names looks into the state folder too, so this also shows that no copy is left after
    // success.
    EXPECT_EQ(Names(), "file ");

    // What fails half-way is undone.
    EXPECT_EQ(RunAsUser([&] { return FailsAtTheSizeLimit(file); }), 0);
    // The save failed at 100000 of 200000 bytes, and the three old ones must be back without a
    // trace of the rest.
    EXPECT_EQ(ReadFile(file), "new");
    EXPECT_EQ(Names(), "file ");

    // After the worst, the old content can be found, whatever is saved later.
    auto copies = [&] {
        std::vector<std::string> contents;
        for (const auto& copy : FindCopiesOfCutFile(file)) contents.push_back(ReadFile(copy));
        return contents;
    };
    for (const char* content : {"new", "whole"}) {
        WriteFileSafely(file, content);
        int status = RunAsUser([&] { return WriteHalf(file); });
        EXPECT_EQ(WTERMSIG(status), SIGKILL);
        // Only the start is compared, as bytes of a longer old content may follow it.
        EXPECT_EQ(ReadFile(file).substr(0, 4), "half");
    }
    // A later save that succeeds removes its own copy at most, not those of the two that were
    // killed.
    RunAsUser([&] {
        WriteFileSafely(file, "later");
        return true;
    });
    // One copy for each killed save with the content from before it, the oldest first.
    EXPECT_EQ(copies(), (std::vector<std::string>{"new", "whole"}));
}

TEST(Paths, SurviveAsTextWhateverBytesTheyHave) {
    // File names are bytes and need not be UTF-8, like the lone \xE9. The percent sign is escaped
    // as well, or "/100%41/" would come back as "/100A/".
    for (std::string path : {"/a b/caf\xE9.txt", "/100%41/\n", "/gr\xC3\xBC\xC3\x9F"}) {
        EXPECT_EQ(UnescapePath(EscapePath(path)).native(), path);
    }
    EXPECT_EQ(EscapePath("caf\xE9%"), u"caf%E9%25");
}

TEST_F(Files, ASaveThatIsStoppedLeavesTheOldContentAndNothingElse) {
    auto file = folder / "file";
    WriteFileSafely(file, "old");
    int status = RunApart([&] { return WriteHalf(file); });
    EXPECT_EQ(WTERMSIG(status), SIGKILL);
    status = RunApart([&] { return FailsAtTheSizeLimit(file); });
    EXPECT_EQ(status, 0) << "the limit is a failure, and not the end of the program";
    // In a folder that permits new files the old one stays whole until the new is complete, so
    // even the killed save did it no harm. Its unfinished file must be gone though nobody could
    // delete it.
    EXPECT_EQ(ReadFile(file), "old");
    EXPECT_EQ(Names(), "file ");
}

TEST_F(Files, PipesAreNeitherReadNorWritten) {
    auto pipe = folder / "pipe";
    // Opening a pipe normally waits for the other end, so a save or read that doesn't look first
    // would hang here.
    ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
    EXPECT_THROW(ReadFile(pipe), InputOutputException);
    EXPECT_THROW(WriteFileSafely(pipe, "text"), InputOutputException);
    // This device has no end, so reading it would go on until memory runs out.
    EXPECT_THROW(ReadFile("/dev/zero"), InputOutputException);
    // Files in /proc give their size as 0, so the reader must not go by it.
    EXPECT_FALSE(ReadFile("/proc/self/status").empty());
}

TEST_F(Files, FailuresAreTold) {
    EXPECT_THROW(ReadFile(folder / "missing"), InputOutputException);
    EXPECT_THROW(ReadFile(folder), InputOutputException);
    EXPECT_THROW(WriteFileSafely(folder, "text"), InputOutputException);
    EXPECT_THROW(WriteFileSafely(folder / "missing" / "file", "text"), InputOutputException);
}

TEST(Encoding, TextSurvivesThereAndBack) {
    std::u16string text = u"Grüße, 世界 \U0001F600!";
    for (const auto* encoding : {&Encoding::Utf8(), &Encoding::Utf8WithMark(), &Encoding::Utf16(),
                                 &Encoding::Utf16BigEndian(), &Encoding::Utf32(), &Encoding::Utf32BigEndian()}) {
        // Starts as true, so Encode must also clear it and not just set it.
        bool hasLoss = true;
        auto bytes = std::string(encoding->Mark()) + encoding->Encode(text, &hasLoss);
        EXPECT_FALSE(hasLoss);
        EXPECT_EQ(encoding->Decode(bytes), text) << encoding->CodePage();
        if (!encoding->Mark().empty()) {
            // The mark of little-endian UTF-32 begins with that of UTF-16, so the longer one must
            // be tried first.
            EXPECT_EQ(Encoding::FromMark(bytes), encoding);
        }
    }
    bool hasLoss = false;
    // 世 has no place in this code page. It becomes a question mark, and hasLoss tells of it.
    EXPECT_EQ(Encoding::ForCodePage(1252)->Encode(u"Grü世", &hasLoss), "Gr\xFC?");
    EXPECT_TRUE(hasLoss);
    EXPECT_EQ(Encoding::ForCodePage(28591, "iso-8859-1")->Encode(u"Grü"), "Gr\xFC");
    EXPECT_EQ(Encoding::ForCodePage(99999), nullptr);
    EXPECT_EQ(Encoding::ForCodePage(932)->Decode("a\x80"), u"a\uFFFD");
    const Encoding& dos = *Encoding::ForCodePage(437);
    EXPECT_EQ(dos.Decode("\xE6"), u"\u00B5");
    // hasLoss is still true from the first call and must be cleared.
    EXPECT_EQ(dos.Encode(u"\u00B5m", &hasLoss), "\xE6m");
    EXPECT_FALSE(hasLoss);
}

TEST(Encoding, PiecesMayCutACharacterAnywhere) {
    std::string bytes =
        "a\xC3\xBC\xE4\xB8\x96\xF0\x9F\x98\x80"
        "12345678\xFF\xE4\xB8z\xED\xA0\x80\xF0\x9F";
    // The broken parts give seven marks: one for \xFF, one for the cut \xE4\xB8, one for each byte
    // of \xED\xA0\x80, and one for the unfinished \xF0\x9F at the end.
    auto whole = Encoding::Utf8().Decode(bytes);
    EXPECT_EQ(whole,
              u"aü世\U0001F600"
              u"12345678\uFFFD\uFFFDz\uFFFD\uFFFD\uFFFD\uFFFD");
    // Size 1 cuts at every byte, and larger sizes cut at other places, so the decoder must carry
    // the start of a character from piece to piece.
    for (size_t size = 1; size < bytes.size(); ++size) {
        auto decoder = Encoding::Utf8().MakeDecoder();
        std::u16string text;
        for (size_t i = 0; i < bytes.size(); i += size)
            decoder->Decode(std::string_view(bytes).substr(i, size), false, text);
        // Only now is it certain that \xF0\x9F stays unfinished, so this call must write the last
        // mark.
        decoder->Decode("", true, text);
        EXPECT_EQ(text, whole) << "pieces of " << size;
    }
}
