/*
 * Tests saving and reading files on a real folder, and encodings in memory. The file tests look at
 * what a save leaves on disk: links, permissions, neighbours. The encoding tests compare text
 * after a round trip, and decoding in pieces with decoding at once.
 */
#include "base/files.h"

#include "base/encoding.h"
#include "base/errors.h"

#include <climits>
#include <gtest/gtest.h>
#include <sys/stat.h>

using namespace std::string_literals;
using namespace veltramond::base;
namespace fs = std::filesystem;

namespace {

class Files : public testing::Test {
protected:
    void SetUp() override { fs::create_directories(folder); }
    void TearDown() override { fs::remove_all(folder); }
    // The process id keeps test processes that run at the same time out of each other's folder.
    fs::path folder = fs::temp_directory_path() / ("veltramond-files-" + std::to_string(getpid()));
};

}  // namespace

TEST_F(Files, SavingKeepsLinkAndPermissionsAndLeavesNothingBeside) {
    auto file = folder / "real.txt", link = folder / "link.txt";
    WriteFileSafely(file, "old");
    fs::permissions(file, fs::perms(0750));
    // The target is relative to the link's own folder, not to the working directory.
    fs::create_symlink("real.txt", link);
    // The s suffix keeps the text after the null character, which a plain literal would lose on
    // conversion.
    WriteFileSafely(link, "new\0text"s);
    EXPECT_EQ(ReadFile(file), "new\0text"s);
    EXPECT_TRUE(fs::is_symlink(link));
    EXPECT_EQ(fs::status(file).permissions(), fs::perms(0750));
    // Just the file and its link: a temporary file left behind would make three.
    EXPECT_EQ(std::distance(fs::directory_iterator(folder), {}), 2);
}

TEST_F(Files, NamesMayBeAsLongAsTheSystemAllows) {
    // Leaves no room for a suffix, so a temporary name made by lengthening this one would fail.
    auto file = folder / std::string(NAME_MAX, 'x');
    WriteFileSafely(file, "text");
    EXPECT_EQ(ReadFile(file), "text");
}

TEST_F(Files, FailuresAreTold) {
    EXPECT_THROW(ReadFile(folder / "missing"), InputOutputException);
    EXPECT_THROW(ReadFile(folder), InputOutputException);
    EXPECT_THROW(WriteFileSafely(folder, "text"), InputOutputException);
    // A missing parent folder is not created for the caller.
    EXPECT_THROW(WriteFileSafely(folder / "missing" / "file", "text"), InputOutputException);
}

TEST(Encoding, TextSurvivesThereAndBack) {
    std::u16string text = u"Grüße, 世界 \U0001F600!";
    for (const auto* encoding : {&Encoding::Utf8(), &Encoding::Utf8WithMark(), &Encoding::Utf16(),
                                 &Encoding::Utf16BigEndian(), &Encoding::Utf32(), &Encoding::Utf32BigEndian()}) {
        // Starts as true, so the check below proves that Encode also reports the absence of loss.
        bool hasLoss = true;
        // Encode writes no mark, so it is put in front by hand; Decode must skip it again.
        auto bytes = std::string(encoding->Mark()) + encoding->Encode(text, &hasLoss);
        EXPECT_FALSE(hasLoss);
        EXPECT_EQ(encoding->Decode(bytes), text) << encoding->CodePage();
        if (!encoding->Mark().empty()) {
            EXPECT_EQ(Encoding::FromMark(bytes), encoding);
        }
    }
    bool hasLoss = false;
    // Code page 1252 has a byte for ü, FC, but none for 世.
    EXPECT_EQ(Encoding::ForCodePage(1252)->Encode(u"Grü世", &hasLoss), "Gr\xFC?");
    EXPECT_TRUE(hasLoss);
    EXPECT_EQ(Encoding::ForCodePage(99999), nullptr);
}

TEST(Encoding, PiecesMayCutACharacterAnywhere) {
    // After the valid text come a byte that is never valid, a character cut short by z, an encoded
    // surrogate and a character cut by the end. They give one, one, three and one U+FFFD. The
    // literal is split so that the digits don't continue the escape \x80.
    std::string bytes =
        "a\xC3\xBC\xE4\xB8\x96\xF0\x9F\x98\x80"
        "12345678\xFF\xE4\xB8z\xED\xA0\x80\xF0\x9F";
    auto whole = Encoding::Utf8().Decode(bytes);
    EXPECT_EQ(whole,
              u"aü世\U0001F600"
              u"12345678\uFFFD\uFFFDz\uFFFD\uFFFD\uFFFD\uFFFD");
    // Size 1 cuts at every byte, and the larger sizes shift the cuts.
    for (size_t size = 1; size < bytes.size(); ++size) {
        auto decoder = Encoding::Utf8().MakeDecoder();
        std::u16string text;
        for (size_t i = 0; i < bytes.size(); i += size)
            decoder->Decode(std::string_view(bytes).substr(i, size), false, text);
        // The incomplete F0 9F is still held back until this empty last piece turns it into
        // U+FFFD.
        decoder->Decode("", true, text);
        EXPECT_EQ(text, whole) << "pieces of " << size;
    }
}
