/*
 * Carries copied data between the program's packages and Qt's QMimeData. On the way out, a package
 * is wrapped and encoded only when a type is requested; on the way in, the formats are listed at
 * once and each content is fetched when a reader wants it. Formats with a common MIME type use
 * that, and others travel under a private prefix. HTML gets a header with byte offsets inside the
 * program and loses it on leaving.
 */
#include "veltramond/platform/native/mime_data.h"

#include "veltramond/base/unicode.h"
#include "veltramond/platform/drawing/qt_values.h"
#include "veltramond/platform/windows/application.h"

#include <QMimeData>
#include <charconv>
#include <cstdio>
#include <optional>

namespace veltramond::platform {

namespace {

constexpr std::string_view StartMark = "<!--StartFragment-->";
constexpr std::string_view EndMark = "<!--EndFragment-->";
constexpr QLatin1String PrivateType("application/x-veltramond.");
// Other toolkits on Wayland take no other text.
constexpr char Utf8Text[] = "text/plain;charset=utf-8";

// The MIME types stand in order of preference, with null for an unused second one. All of them are
// offered, while Decode takes the first that is present.
struct KnownType {
    std::u16string_view format;
    const char* types[2];
};
constexpr KnownType KnownTypes[] = {
    {StandardDataFormats::Text, {Utf8Text, "text/plain"}},
    {StandardDataFormats::Html, {"text/html", nullptr}},
    {StandardDataFormats::Rtf, {"text/rtf", "application/rtf"}},
    {StandardDataFormats::Addresses, {"text/uri-list", nullptr}},
};

const KnownType* FindKnown(std::u16string_view format) {
    for (const auto& known : KnownTypes) {
        if (known.format == format) return &known;
    }
    return nullptr;
}

// Percent encoding leaves only ASCII, so Latin-1 loses nothing: "My List" ends in "My%20List".
// FormatsOf reverses this.
QString PrivateTypeOf(std::u16string_view format) {
    return PrivateType + QString::fromLatin1(ToQt(format).toUtf8().toPercentEncoding());
}

QStringList TypesOf(std::u16string_view format) {
    const auto* known = FindKnown(format);
    if (!known) return {PrivateTypeOf(format)};
    QStringList types;
    for (const char* type : known->types) {
        if (type) types += QString::fromLatin1(type);
    }
    return types;
}

/// Elsewhere on this system, lines end with one character.
QByteArray ToForeignText(std::u16string_view text) {
    QByteArray result = QStringView(text).toUtf8();
    char* bytes = result.data();  // with a zero behind the last one
    qsizetype length = 0;
    // Closes the gaps in place, as length never overtakes i. Only a return directly before a line
    // feed is dropped: "a\r\nb" shrinks from 4 bytes to 3, and a lone return stays. At the last
    // byte, i + 1 reads the closing zero.
    for (qsizetype i = 0; i < result.size(); ++i) {
        if (bytes[i] != '\r' || bytes[i + 1] != '\n') bytes[length++] = bytes[i];
    }
    result.truncate(length);
    return result;
}

// A truth value becomes a single byte of 0 or 1, which Decode recognizes. Values other than texts
// and truth values throw.
QByteArray Encode(std::u16string_view format, const base::Value& value) {
    if (const bool* truth = value.TryGet<bool>()) return QByteArray(1, *truth ? 1 : 0);
    const auto* text = value.TryGet<std::u16string>();
    if (!text) throw base::InvalidCastException(u"Only texts and truth values can leave the program.");
    if (format == StandardDataFormats::Text) return ToForeignText(*text);
    if (format == StandardDataFormats::Html) return QByteArray::fromStdString(UnwrapHtml(*text));
    return QByteArray::fromStdString(base::ToUtf8(*text));
}

base::Value Decode(const QMimeData& data, std::u16string_view format) {
    // Qt's own reader is used for HTML rather than the raw bytes, which the other types below are
    // taken from as UTF-8.
    if (format == StandardDataFormats::Html) return WrapHtml(data.html().toStdString());
    if (const auto* known = FindKnown(format)) {
        for (const char* type : known->types) {
            if (type && data.hasFormat(type)) return FromQt(QString::fromUtf8(data.data(type)));
        }
    }
    std::string bytes = data.data(PrivateTypeOf(format)).toStdString();
    // One byte of 0 or 1 is a truth value, as Encode writes it. The text "a" is byte 97 and stays
    // text, and no bytes give an empty text.
    if (bytes.size() == 1 && static_cast<unsigned char>(bytes[0]) <= 1) return bytes[0] == 1;
    return base::FromUtf8(bytes);
}

std::vector<std::u16string> FormatsOf(const QMimeData& data) {
    // Asked once: another program answers, and one that hangs lets us wait for seconds each time.
    const QStringList types = data.formats();
    auto has = [&types](const char* type) { return types.contains(QLatin1String(type)); };
    std::vector<std::u16string> formats;
    // Either type is enough, and the format is listed once even if both are there.
    if (has("text/plain") || has(Utf8Text)) formats.emplace_back(StandardDataFormats::Text);
    if (has("text/html")) formats.emplace_back(StandardDataFormats::Html);
    if (has("text/rtf") || has("application/rtf")) formats.emplace_back(StandardDataFormats::Rtf);
    if (has("text/uri-list")) formats.emplace_back(StandardDataFormats::Addresses);
    for (const QString& type : types) {
        if (!type.startsWith(PrivateType)) continue;
        formats.push_back(
            FromQt(QString::fromUtf8(QByteArray::fromPercentEncoding(type.mid(PrivateType.size()).toLatin1()))));
    }
    return formats;
}

// Offers a package to Qt and keeps it alive for as long as Qt keeps this object.
class PackageData : public QMimeData {
public:
    explicit PackageData(base::Ref<DataPackageView> package) : package(std::move(package)) {}

    const base::Ref<DataPackageView>& Package() const { return package; }
    QStringList formats() const override {
        QStringList types;
        for (const auto& format : package->AvailableFormats()) types += TypesOf(format);
        return types;
    }

protected:
    // Runs when somebody asks for a type, and waits for the package to deliver. The bytes stay
    // empty when no format matches or the work inside Guard ends early.
    QVariant retrieveData(const QString& type, QMetaType) const override {
        QByteArray bytes;
        for (const auto& format : package->AvailableFormats()) {
            if (!TypesOf(format).contains(type)) continue;
            Application::Current().Guard(u"Copied data",
                                         [&] { bytes = Encode(format, package->GetDataAsync(format).Wait()); });
        }
        return bytes;
    }

private:
    base::Ref<DataPackageView> package;
};

}  // namespace

std::unique_ptr<QMimeData> ToMimeData(base::Ref<DataPackageView> package) {
    return std::make_unique<PackageData>(std::move(package));
}

// The cast also gives null for null, so callers need not check first.
base::Ref<DataPackageView> OwnDataIn(const QMimeData* data) {
    const auto* own = dynamic_cast<const PackageData*>(data);
    return own ? own->Package() : nullptr;
}

base::Ref<DataPackageView> FromMimeData(std::function<const QMimeData*()> data, DataPackageOperation requestedOperation) {
    const QMimeData* now = data();
    if (!now) return nullptr;
    auto formats = FormatsOf(*now);
    if (formats.empty()) return nullptr;
    return base::Make<DataPackageView>(std::move(formats), requestedOperation, [data](std::u16string_view format) {
        // Asked anew for each read, since the object seen above may be gone by then. In that case
        // the reader gets an empty text.
        const QMimeData* current = data();
        return current ? Decode(*current, format) : base::Value(std::u16string());
    });
}

std::u16string WrapHtml(std::string_view html) {
    constexpr char Header[] =
        "Version:1.0\r\nStartHTML:%08zu\r\nEndHTML:%08zu\r\nStartFragment:%08zu\r\nEndFragment:%08zu\r\n";
    constexpr std::string_view Before = "<html><body>";
    constexpr std::string_view After = "</body></html>";
    char header[sizeof Header + 32];
    // The first pass only measures the header. This works because each number is padded to 8
    // digits, so zeros take the same room as the real offsets.
    size_t start =
        static_cast<size_t>(std::snprintf(header, sizeof header, Header, size_t{0}, size_t{0}, size_t{0}, size_t{0}));
    // Offsets count bytes from the start of the header. The header has 97 bytes, so the fragment
    // starts at 97 + 12 + 20 = 129; 8 bytes of HTML end at 137, and the whole at 169.
    size_t fragment = start + Before.size() + StartMark.size();
    size_t fragmentEnd = fragment + html.size();
    std::snprintf(header, sizeof header, Header, start, fragmentEnd + EndMark.size() + After.size(), fragment, fragmentEnd);
    std::string wrapped = header;
    for (std::string_view part : {Before, StartMark, html, EndMark, After}) wrapped += part;
    return base::FromUtf8(wrapped);
}

std::string UnwrapHtml(std::u16string_view wrapped) {
    std::string text = base::ToUtf8(wrapped);
    // Text without the header is taken to be bare HTML already.
    if (!text.starts_with("Version:")) return text;
    // Nothing when the name is missing or no number follows it directly; leading zeros do no harm.
    auto offset = [&](std::string_view name) -> std::optional<size_t> {
        size_t place = text.find(name);
        size_t number = 0;
        if (place == text.npos) return std::nullopt;
        const char* digits = text.data() + place + name.size();
        if (std::from_chars(digits, text.data() + text.size(), number).ec != std::errc()) return std::nullopt;
        return number;
    };
    // The line feed in the name ties the match to the start of a header line.
    auto start = offset("\nStartFragment:");
    auto end = offset("\nEndFragment:");
    // With offsets that are missing, reversed or beyond the end, everything from the first tag on
    // is kept, or nothing when there is no tag. The checks also keep the subtraction below from
    // wrapping.
    if (!start || !end || *start > *end || *end > text.size()) return text.substr(std::min(text.find('<'), text.size()));
    return text.substr(*start, *end - *start);
}

}  // namespace veltramond::platform
