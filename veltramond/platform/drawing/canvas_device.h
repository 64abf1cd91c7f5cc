#pragma once

#include "veltramond/platform/properties/property_metadata.h"

namespace veltramond::platform {

class CanvasDevice;

/// Whatever brushes, geometries and text layouts may be made for: a canvas control, or the device itself.
class ICanvasResourceCreator {
    INTERFACE(ICanvasResourceCreator)
public:
    virtual ~ICanvasResourceCreator() = default;
    virtual CanvasDevice& Device() = 0;
};

/// The one device of the process. It never gets lost; it exists to be told from the others that resources may be made for.
class CanvasDevice : public Object, public ICanvasResourceCreator {
    CLASS(CanvasDevice, Object)
public:
    static const Ref<CanvasDevice>& GetSharedDevice();

    CanvasDevice& Device() override { return *this; }
};

}  // namespace veltramond::platform
