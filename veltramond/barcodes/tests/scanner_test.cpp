/*
 * Draws random bar codes, lets separate scanner programs read the pictures, and compares their
 * answers with what the symbols should hold. A maker function from the table of kinds pairs a
 * symbology with the text expected of a scanner. The tests bring it to a picture file by way of a
 * headless host or a printed PDF, and one shared comparison runs the scanner on that file. QR
 * codes are also read while turned. Count and seed can be set from the environment, and the tests
 * are skipped where the needed programs are missing.
 */
#include "veltramond/barcodes/bar_code.h"
#include "veltramond/barcodes/linear/codabar_symbology.h"
#include "veltramond/barcodes/linear/code128_symbology.h"
#include "veltramond/barcodes/linear/code39_symbology.h"
#include "veltramond/barcodes/linear/code93_symbology.h"
#include "veltramond/barcodes/linear/interleaved2of5_symbology.h"
#include "veltramond/barcodes/linear/retail_symbologies.h"
#include "veltramond/barcodes/qr/qr_code_symbology.h"
#include "veltramond/barcodes/register_types.h"
#include "veltramond/base/process.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/elements/element_painter.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/printing/pdf_printer.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <random>
#include <unistd.h>
#include <vector>

namespace veltramond::barcodes {
namespace {

using Random = std::mt19937;

int FromOutside(const char* name, int otherwise) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

int Choose(Random& random, int first, int last) {
    return std::uniform_int_distribution(first, last)(random);
}

// Picks one UTF-16 unit at a time, so the characters must not be empty and each must fit in one
// unit; a surrogate pair would be torn apart.
std::u16string AnyOf(Random& random, std::u16string_view characters, int shortest, int longest) {
    std::u16string text(static_cast<size_t>(Choose(random, shortest, longest)), u' ');
    int last = static_cast<int>(characters.size()) - 1;
    for (char16_t& character : text) character = characters[static_cast<size_t>(Choose(random, 0, last))];
    return text;
}

constexpr std::u16string_view Digits = u"0123456789";
constexpr std::u16string_view Capitals = u"0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ-. $/+%";

// Stops before 127, the delete character: Ascii(32) gives the 95 printable characters, and
// Ascii(0) puts the 32 control characters before them.
std::u16string Ascii(char16_t first) {
    std::u16string characters;
    for (char16_t character = first; character < 127; ++character) characters += character;
    return characters;
}

/// A symbology with something to show, and what a scanner says about it.
struct Sample {
    Ref<BarCodeSymbology> symbology;
    std::u16string text;
};

// A linear symbology is expected to read as its display value, which can hold more than was set:
// the check digit of EAN, or the zero before an odd count of digits in Interleaved 2 of 5. For a
// QR code it is the value itself.
template <class Symbology>
Sample Show(const std::u16string& value) {
    auto symbology = Make<Symbology>();
    symbology->SetValue(value);
    if constexpr (std::is_base_of_v<LinearBarCodeSymbology, Symbology>) {
        return {symbology, *symbology->DisplayValue()};
    } else {
        return {symbology, value};
    }
}

// Scanners tell the start and stop letters too, but the display value leaves them out by default,
// so the whole value replaces the text from Show.
Sample ShowCodabar(Random& random) {
    auto value = AnyOf(random, u"ABCD", 1, 1) + AnyOf(random, u"0123456789-$:/.+", 4, 12) + AnyOf(random, u"ABCD", 1, 1);
    return {Show<CodabarSymbology>(value).symbology, value};
}

/// Scanners tell the characters of plain Code 39.
Sample ShowCode39Extended(Random& random) {
    auto value = AnyOf(random, Ascii(0), 1, 8);
    std::u16string pairs;
    // A character outside the plain set becomes two plain ones: 'a' is written as '+A'.
    for (char16_t character : value) pairs += Code39ExtendedSymbology::ExtendedCharacter(character);
    return {Show<Code39ExtendedSymbology>(value).symbology, pairs};
}

/// Scanners tell the number of EAN-13.
Sample ShowUpcA(Random& random) {
    auto sample = Show<UpcASymbology>(AnyOf(random, Digits, 11, 11));
    return {sample.symbology, u"0" + sample.text};
}

/// Scanners tell the number with all its zeros: each pattern says where the digits a to e, and the last one, stand.
Sample ShowUpcE(Random& random) {
    // The last of the six digits picks the pattern. 123456 picks the one at index 6, abcde0000f,
    // which gives 1234500006 and, with the 0 in front, the eleven digits that UPC-A takes.
    constexpr std::u16string_view Patterns[] = {u"abf0000cde", u"abf0000cde", u"abf0000cde", u"abc00000de", u"abcd00000e",
                                                u"abcde0000f", u"abcde0000f", u"abcde0000f", u"abcde0000f", u"abcde0000f"};
    auto digits = AnyOf(random, Digits, 6, 6);
    std::u16string number = u"0";
    for (char16_t sign : Patterns[digits[5] - u'0']) number += sign == u'0' ? sign : digits[sign - u'a'];
    // UPC-E wants the check digit within its value and refuses a wrong one, so the long form
    // supplies it. 01234500006 has the check digit 5: UPC-E gets 01234565, and the scanner should
    // tell 0012345000065.
    auto longForm = Make<UpcASymbology>();
    longForm->SetValue(number);
    return {Show<UpcESymbology>(u"0" + digits + longForm->DisplayValue()->back()).symbology,
            u"0" + *longForm->DisplayValue()};
}

Sample ShowQrCode(Random& random) {
    const std::u16string alphabets[] = {std::u16string(Digits),
                                        u"0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ $%*+-./:",
                                        Ascii(32),
                                        u"\u00E9\u00DF\u03B1\u0416\u20AC\u4E2D abc",
                                        u"\u70B9\u8317\u6F22\u5B57\u65E5\u672C",
                                        u"\u3231\u5C71\u7530 \u2460\u2461 \uFF5E\uFF0D\uFFE1\u301C",
                                        u"\u0627\u0644\u05D0\u0E01\u0928\uD55C\u1E9E"};
    auto last = static_cast<int>(std::size(alphabets)) - 1;
    // The upper limit is itself a power of two from 1 to 256, so short texts come up far more
    // often than with a fixed limit of 256.
    auto sample = Show<QrCodeSymbology>(AnyOf(random, alphabets[Choose(random, 0, last)], 1, 1 << Choose(random, 0, 8)));
    auto& symbology = static_cast<QrCodeSymbology&>(*sample.symbology);
    symbology.SetErrorCorrectionLevel(static_cast<QrErrorCorrectionLevel>(Choose(random, 0, 3)));
    return sample;
}

struct Kind {
    const char* name;
    Sample (*make)(Random&);

    friend std::ostream& operator<<(std::ostream& stream, const Kind& kind) { return stream << kind.name; }
};

// The names become parts of test names, so they must differ from each other and hold nothing that
// GoogleTest forbids there, such as spaces or hyphens.
const Kind Kinds[] = {
    {"Codabar", ShowCodabar},
    {"Code128",
     [](Random& random) {
         return Show<Code128Symbology>(AnyOf(random, Ascii(0), 1, 4) + AnyOf(random, Digits, 0, 8) +
                                       AnyOf(random, Ascii(32), 0, 8));
     }},
    {"Code39", [](Random& random) { return Show<Code39Symbology>(AnyOf(random, Capitals, 1, 12)); }},
    {"Code39Extended", ShowCode39Extended},
    {"Code93", [](Random& random) { return Show<Code93Symbology>(AnyOf(random, Capitals, 1, 12)); }},
    {"Code93Extended", [](Random& random) { return Show<Code93ExtendedSymbology>(AnyOf(random, Ascii(0), 1, 12)); }},
    {"Ean8", [](Random& random) { return Show<Ean8Symbology>(AnyOf(random, Digits, 7, 7)); }},
    {"Ean13", [](Random& random) { return Show<Ean13Symbology>(AnyOf(random, Digits, 12, 12)); }},
    {"Interleaved2of5", [](Random& random) { return Show<Interleaved2of5Symbology>(AnyOf(random, Digits, 6, 16)); }},
    {"UpcA", ShowUpcA},
    {"UpcE", ShowUpcE},
    {"QrCode", ShowQrCode},
};

/// As a camera sees the screen: it has more pixels, and they don't lie on those of the screen.
Ref<platform::CanvasBitmap> Photograph(const platform::CanvasBitmap& screen) {
    auto photograph = Make<platform::CanvasRenderTarget>(screen.Size(), 2 * screen.Dpi());
    photograph->CreateDrawingSession().DrawImage(screen, Rect({}, screen.Size()));
    return photograph;
}

/// All that a program prints, without the last line feed.
std::string OutputOf(const std::vector<std::string>& command) {
    auto program = base::Process::Start(command, {}, true);
    // Reading comes before waiting: a program whose output fills the pipe would not end until
    // someone reads it.
    std::string text = program->ReadOutput();
    program->Wait();
    // Empty output becomes a word, so that a failed comparison says plainly that the scanner found
    // no code.
    return text.empty() ? "nothing" : text.substr(0, text.size() - 1);
}

/// All that the scanner reads in a picture.
std::string Scan(const std::string& picture) {
    return OutputOf({"zbarimg", "--nodbus", "-q", "--raw", picture});
}

/// What another scanner reads, which has tables of its own.
std::string ScanAgain(const std::string& picture) {
    std::string output = OutputOf({"ZXingReader", picture});
    // Only the text between the quotes is wanted. Output of another shape comes back whole, so
    // that the failed comparison shows it.
    constexpr std::string_view Start = "Text:       \"";
    size_t end = output.find("\"\nBytes:");
    return output.starts_with(Start) && end != output.npos ? output.substr(Start.size(), end - Start.size()) : output;
}

/// Scanners that others wrote read what random symbols hold.
class TurnedCodeTest : public testing::Test {
protected:
    void SetUp() override {
        if (!base::HasProgram("zbarimg") || !base::HasProgram("pdftoppm")) {
            GTEST_SKIP() << "There is no scanner: install zbar-tools and poppler-utils.";
        }
        RegisterTypes();
        std::filesystem::create_directories(folder);
    }
    ~TurnedCodeTest() override {
        // A failed test does not remove its pictures, so they can be looked at. A skipped test
        // made no folder, which remove_all accepts.
        if (!HasFailure()) std::filesystem::remove_all(folder);
    }

    static Ref<BarCode> PutOnPaper(const Sample& sample) {
        auto code = Make<BarCode>();
        code->SetSymbology(sample.symbology);
        return code;
    }

    static void Compare(const std::string& picture, const Sample& sample) {
        SCOPED_TRACE(testing::Message() << picture << " at zoom " << sample.symbology->ZoomLevel());
        std::string text = base::ToUtf8(sample.text);
        EXPECT_EQ(Scan(picture), text);
        // The cast gives null for linear symbologies, so the second scanner checks QR codes only,
        // and only where it is installed.
        bool hasAlphabets = base::As<QrCodeSymbology>(sample.symbology) != nullptr;
        if (hasAlphabets && base::HasProgram("ZXingReader")) {
            EXPECT_EQ(ScanAgain(picture), text);
        }
    }

    const int count = FromOutside("BARCODES_COUNT", 10);
    // GoogleTest builds a new fixture for each test, so each one starts from the seed again and
    // does not depend on which tests ran before it.
    Random random{static_cast<uint32_t>(FromOutside("BARCODES_SEED", 1))};
    // The process number keeps runs at the same time from writing into one folder.
    const std::string folder = testing::TempDir() + "scanned-" + std::to_string(getpid());
};

class ScannerTest : public TurnedCodeTest, public testing::WithParamInterface<Kind> {};

TEST_P(ScannerTest, ReadsWhatTheScreenShows) {
    for (int i = 0; i < count; ++i) {
        Sample sample = GetParam().make(random);
        // Zoom goes from 1 to 4 and the scale below from 1 to 2, both in steps of a quarter.
        sample.symbology->SetZoomLevel(Choose(random, 4, 16) / 4.0);
        auto code = PutOnPaper(sample);
        code->UpdateLayout();
        double scale = 1 + Choose(random, 0, 4) / 4.0;
        // A length of at least one pixel less than doubles when it is rounded up: 1.25 becomes 2,
        // which is 1.6 times as much.
        constexpr double Room = 2;  // for modules that are rounded up
        platform::HeadlessHost host({code->RenderSize().width * Room, code->RenderSize().height * Room}, scale);
        platform::ViewContext::Scope scope(host.View());
        host.SetContent(code);
        host.Resize(code->RenderSize());
        std::string picture = folder + "/" + std::to_string(i) + ".png";
        ASSERT_TRUE(Photograph(host.Picture())->Save(picture));
        SCOPED_TRACE(testing::Message() << "scale " << scale);
        Compare(picture, sample);
    }
}

TEST_P(ScannerTest, ReadsWhatIsPrinted) {
    std::vector<Sample> samples;
    std::vector<Ref<BarCode>> codes;
    Size paper;
    for (int i = 0; i < count; ++i) {
        samples.push_back(GetParam().make(random));
        samples.back().symbology->SetZoomLevel(Choose(random, 1, 4));
        codes.push_back(PutOnPaper(samples.back()));
        codes.back()->UpdateLayout();
        Size size = codes.back()->RenderSize();
        paper = {std::max(paper.width, size.width), std::max(paper.height, size.height)};
    }
    auto document = Make<platform::CanvasPrintDocument>();
    // Runs when the document is printed below, by which time the paper has its final size. Each
    // session is a page of its own, so code i stands on page i + 1.
    auto print = document->Print().Subscribe([&](auto&, const platform::CanvasPrintEventArgs& asked) {
        for (const auto& code : codes) {
            auto session = asked.createDrawingSession();
            Rect page({}, paper);
            platform::ElementPainter(session, {&page, 1}).Paint(*code);
        }
    });
    std::string pdf = platform::PrintToPdf(*document, platform::PrintTaskOptions({paper, Rect({}, paper)}));
    EXPECT_EQ(pdf.find("/Subtype /Image"), pdf.npos) << "bars are no pictures";
    std::string file = folder + "/codes.pdf";
    // The stream is a temporary that closes with this statement, so the file is complete before
    // pdftoppm opens it.
    std::ofstream(file, std::ios::binary) << pdf;
    for (int i = 0; i < count; ++i) {
        std::string page = std::to_string(i + 1);
        std::string picture = folder + "/page" + page;
        // With -singlefile no page number is added to the name, and -gray makes the ending .pgm,
        // which the comparison below counts on.
        auto painter = base::Process::Start({"pdftoppm", "-r", "200", "-gray", "-singlefile", "-f", page, file, picture});
        ASSERT_EQ(painter->Wait(), 0);
        Compare(picture + ".pgm", samples[i]);
    }
}

TEST_F(TurnedCodeTest, IsReadAtEveryAngle) {
    for (int i = 0; i < count; ++i) {
        Sample sample = ShowQrCode(random);
        double angle = Choose(random, 1, 359);
        auto turn = Make<platform::RotateTransform>();
        turn->SetAngle(angle);
        sample.symbology->SetRenderTransform(turn);
        sample.symbology->SetRenderTransformOrigin({0.5, 0.5});
        sample.symbology->UpdateLayout();
        // A square is widest when turned by 45 degrees, about 1.41 times its side, so 1.5 keeps
        // its corners inside the picture.
        double room = 1.5 * sample.symbology->RenderSize().width;
        platform::HeadlessHost host({room, room});
        platform::ViewContext::Scope scope(host.View());
        auto page = Make<platform::Grid>();
        // The turned square leaves the corners of the picture uncovered, and the white ground
        // keeps them light, as scanners need around a code.
        page->SetBackground(Make<platform::SolidColorBrush>(platform::Colors::White));
        sample.symbology->SetHorizontalAlignment(platform::HorizontalAlignment::Center);
        sample.symbology->SetVerticalAlignment(platform::VerticalAlignment::Center);
        page->Children().Add(sample.symbology);
        host.SetContent(page);
        std::string picture = folder + "/" + std::to_string(i) + ".png";
        ASSERT_TRUE(Photograph(host.Picture())->Save(picture));
        SCOPED_TRACE(testing::Message() << "turned by " << angle);
        Compare(picture, sample);
    }
}

INSTANTIATE_TEST_SUITE_P(Symbologies, ScannerTest, testing::ValuesIn(Kinds),
                         [](const auto& tested) { return std::string(tested.param.name); });

}  // namespace
}  // namespace veltramond::barcodes
