#include "veltramond/platform/elements/image.h"

#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/drawing/image_source.h"

namespace veltramond::platform {

DEFINE_PROPERTY(Image, Source, nullptr, Affects::Measure | Affects::Render)

Size Image::MeasureOverride(Size) {
    auto source = Source();
    return source ? source->Size() : Size();
}

Size Image::ArrangeOverride(Size) {
    // What is left of the room goes to the sides, as the alignment says.
    return MeasureOverride({});
}

void Image::OnRender(DrawingSession& session) {
    if (auto source = Source()) source->Draw(session, {});
}

}  // namespace veltramond::platform
