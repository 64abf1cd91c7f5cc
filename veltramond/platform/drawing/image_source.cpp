/*
 * Supplies pictures as bitmaps: ImageSource paints itself into a render target, and BitmapImage
 * reads a resource of the program on first demand. Size and Draw of BitmapImage both go through
 * ToBitmap, so whichever comes first does the loading.
 */
#include "veltramond/platform/drawing/image_source.h"

#include "veltramond/base/resource.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/drawing/drawing_session.h"

#include <unordered_map>
#include <utility>

namespace veltramond::platform {

Ref<CanvasBitmap> ImageSource::ToBitmap() const {
    if (Size() == platform::Size()) return nullptr;
    constexpr double FineDpi = 192;
    auto target = Make<CanvasRenderTarget>(Size(), FineDpi);
    DrawingSession session = target->CreateDrawingSession();
    Draw(session, {});
    return target;
}

Ref<BitmapImage> BitmapImage::FromAddress(std::u16string_view address) {
    static std::unordered_map<std::u16string, WeakRef<BitmapImage>> known;
    // A new address gets an empty link here. The links are weak, so the table keeps no picture
    // alive, and one that has died is replaced.
    auto& link = known[std::u16string(address)];
    auto image = link.lock();
    if (!image) link = image = Make<BitmapImage>(std::u16string(address));
    return image;
}

Ref<CanvasBitmap> BitmapImage::ToBitmap() const {
    if (!address.empty()) {
        constexpr std::string_view Scheme = "ms-appx:///";
        // The address is emptied before the attempt, so a failed load is not tried again.
        std::string path = base::ToUtf8(std::exchange(address, {}));
        size_t slash = path.find('/', Scheme.size());
        if (path.starts_with(Scheme) && slash != path.npos) {
            auto file = base::Resource(path.substr(Scheme.size(), slash - Scheme.size()), path.substr(slash + 1));
            if (file) bitmap = CanvasBitmap::Load(std::as_bytes(std::span(*file)));
        }
    }
    return bitmap;
}

Size BitmapImage::Size() const {
    auto pixels = ToBitmap();
    return pixels ? pixels->Size() : platform::Size();
}

void BitmapImage::Draw(DrawingSession& session, Point position) const {
    if (auto pixels = ToBitmap()) session.DrawImage(*pixels, position);
}

}  // namespace veltramond::platform
