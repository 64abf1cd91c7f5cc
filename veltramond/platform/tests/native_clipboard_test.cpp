/*
 * Follows data on its way out of a DataPackage and back, first through the system's clipboard and
 * then through QMimeData alone. The clipboard tests compare what this program reads back with what
 * Qt shows to others. The clipboard is shared by the whole process and beyond, so those tests
 * empty it when they are done. The rest check that formats survive the round trip, that another
 * program is asked as little as possible, and that the byte offsets of wrapped HTML are right.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/platform/native/clipboard.h"
#include "veltramond/platform/native/desktop.h"
#include "veltramond/platform/native/mime_data.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

using base::Make;
using base::Value;

TEST(Clipboard, GivesBackWhatWasCopiedHere) {
    auto package = Make<DataPackage>();
    package->SetText(u"one\r\ntwo \U0001F600");
    package->SetData(u"MSDEVColumnSelect", true);
    // The content is fixed at this call. The text set on the same package afterwards must not show
    // up below.
    Clipboard::SetContent(package);
    package->SetText(u"too late");

    auto content = Clipboard::GetContent();
    // Within the program the line ends stay as they were given, although Qt hands out the same
    // text with single line feeds.
    EXPECT_EQ(content->GetTextAsync().Wait(), u"one\r\ntwo \U0001F600");
    EXPECT_EQ(content->GetDataAsync(u"MSDEVColumnSelect").Wait(), Value(true));
    EXPECT_FALSE(content->Contains(u"Other"));
    EXPECT_THROW(content->GetDataAsync(u"Other").Wait(), base::KeyNotFoundException);

    // Other programs on this system end lines their own way.
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "one\ntwo \U0001F600");

    Clipboard::SetContent(nullptr);
    // An emptied clipboard gives null and not a view without formats.
    EXPECT_EQ(Clipboard::GetContent(), nullptr);
}

TEST(Clipboard, TakesTextButNothingEmpty) {
    EXPECT_TRUE(Clipboard::SetText(u"copied"));
    // An empty text is refused and leaves the earlier one in place, as the next check shows.
    EXPECT_FALSE(Clipboard::SetText(u""));
    EXPECT_EQ(Clipboard::GetTextAsync().Wait(), u"copied");
    Clipboard::SetContent(nullptr);
    // No text at all is distinct from an empty text.
    EXPECT_EQ(Clipboard::GetTextAsync().Wait(), std::nullopt);
}

TEST(Clipboard, MakesWhatIsLargeWhenSomebodyAsks) {
    int made = 0;
    auto package = Make<DataPackage>();
    package->SetData(StandardDataFormats::Text, [&] {
        ++made;
        return Value(u"large");
    });
    Clipboard::SetContent(package);
    // Asking whether a format is there must not make its data, hence the count of 0 afterwards.
    EXPECT_TRUE(Clipboard::GetContent()->Contains(StandardDataFormats::Text));
    EXPECT_EQ(made, 0);
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "large");
    EXPECT_EQ(made, 1);
    // The package's function refers to a local variable of this test, so the clipboard must not
    // hold it any longer.
    Clipboard::SetContent(nullptr);
}

TEST(MimeData, CarriesEveryFormatBetweenPrograms) {
    auto package = Make<DataPackage>();
    package->SetText(u"t\u00E9xt");
    package->SetData(StandardDataFormats::Html, WrapHtml("<b>caf\u00E9</b>"));
    package->SetData(StandardDataFormats::Rtf, u"{\\rtf1 text}");
    package->SetData(u"Preferred DropEffect", u"5");
    package->SetData(u"Own/format", false);
    auto sent = package->GetView();
    std::shared_ptr<QMimeData> data = ToMimeData(sent);
    EXPECT_EQ(data->html(), "<b>caf\u00E9</b>");
    EXPECT_EQ(data->data("application/rtf"), "{\\rtf1 text}");
    EXPECT_EQ(data->data("text/plain;charset=utf-8"), "t\u00E9xt");

    // The function keeps a share in the data, which therefore lives as long as the received view
    // can ask for it.
    auto received = FromMimeData([data] { return data.get(); }, DataPackageOperation::Copy);
    // One format may travel under several MIME names, but has to come back as one: five were set
    // and five arrive.
    EXPECT_EQ(received->AvailableFormats().size(), 5u);
    for (const auto& format : sent->AvailableFormats()) {
        // Types have to survive too: false returns as a bool and "5" as a string.
        EXPECT_EQ(received->GetDataAsync(format).Wait(), sent->GetDataAsync(format).Wait());
    }
}

TEST(MimeData, AsksAnotherProgramOnceForEachThing) {
    // One that hangs lets us wait for seconds each time.
    struct SlowData : QMimeData {
        // Three names for the same text, each of which could tempt the reader into another
        // request.
        QStringList formats() const override {
            ++formatsCount;
            return {"text/plain", "text/plain;charset=utf-8", "TEXT"};
        }
        QVariant retrieveData(const QString&, QMetaType) const override {
            ++dataCount;
            return {};
        }
        // Qt declares both functions const, so the counters have to be mutable.
        mutable int formatsCount = 0;
        mutable int dataCount = 0;
    } data;
    auto received = FromMimeData([&data] { return &data; }, DataPackageOperation::None);
    EXPECT_EQ(data.formatsCount, 1);
    // The answer holds nothing, which gives an empty text. The other two names are not tried after
    // it, so the count stays at 1.
    EXPECT_EQ(received->GetTextAsync().Wait(), u"");
    EXPECT_EQ(data.dataCount, 1);
}

TEST(MimeData, CountsBytesInFrontOfHtml) {
    // The accented letter is one UTF-16 unit but two bytes in UTF-8, so the fragment has 8 units
    // and 9 bytes. Offsets counted in units would cut it short.
    std::u16string wrapped = WrapHtml("<i>\u00E9</i>");
    std::string bytes = base::ToUtf8(wrapped);
    // Takes up to eight characters after the name, and stoul stops at the first that is no digit.
    auto offset = [&](const std::string& name) { return std::stoul(bytes.substr(bytes.find(name) + name.size(), 8)); };
    EXPECT_EQ(bytes.substr(offset("StartHTML:"), 6), "<html>");
    EXPECT_EQ(offset("EndHTML:"), bytes.size());
    EXPECT_EQ(bytes.substr(offset("StartFragment:"), offset("EndFragment:") - offset("StartFragment:")), "<i>\u00E9</i>");
    EXPECT_EQ(UnwrapHtml(wrapped), "<i>\u00E9</i>");
    // Offsets that lead nowhere are not followed.
    EXPECT_EQ(UnwrapHtml(u"Version:0.9\nStartFragment:90000000\nEndFragment:5\n<p>x</p>"), "<p>x</p>");
    EXPECT_EQ(UnwrapHtml(u"<p>bare</p>"), "<p>bare</p>");
}

}  // namespace
}  // namespace veltramond::platform
