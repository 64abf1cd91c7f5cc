#pragma once

#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/properties/drawn_resource.h"

#include <string_view>

namespace veltramond::platform {

/// A picture that any number of elements may show. Subclasses draw it, sharp at every scale, or read it from a file.
class ImageSource : public DrawnResource {
    CLASS(ImageSource, DrawnResource)
public:
    /// 0 by 0 when there is nothing to show.
    virtual platform::Size Size() const = 0;
    virtual void Draw(DrawingSession& session, Point position) const = 0;

    /// The picture in pixels, for whoever cannot draw it in place. Null when there is nothing to show.
    virtual Ref<CanvasBitmap> ToBitmap() const;
};

/// A picture of pixels.
class BitmapImage : public ImageSource {
    CLASS(BitmapImage, ImageSource)
public:
    /// A file that is compiled into the program: "ms-appx:///library/folder/name.png". It is read when it is first shown; a
    /// missing one shows nothing. The same address gives the same object as long as somebody uses it.
    static Ref<BitmapImage> FromAddress(std::u16string_view address);

    explicit BitmapImage(Ref<CanvasBitmap> bitmap) : bitmap(std::move(bitmap)) {}
    explicit BitmapImage(std::u16string address) : address(std::move(address)) {}

    platform::Size Size() const override;
    void Draw(DrawingSession& session, Point position) const override;
    Ref<CanvasBitmap> ToBitmap() const override;

private:
    mutable std::u16string address;  // empty once the file has been read
    mutable Ref<CanvasBitmap> bitmap;
};

}  // namespace veltramond::platform
