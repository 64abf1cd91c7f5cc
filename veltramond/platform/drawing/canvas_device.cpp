/*
 * Makes the one device when first asked, then hands out the same.
 */
#include "veltramond/platform/drawing/canvas_device.h"

namespace veltramond::platform {

const Ref<CanvasDevice>& CanvasDevice::GetSharedDevice() {
    static const Ref<CanvasDevice> device = Make<CanvasDevice>();
    return device;
}

}  // namespace veltramond::platform
