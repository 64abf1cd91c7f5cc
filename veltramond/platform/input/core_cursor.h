#pragma once

#include "veltramond/platform/properties/property_metadata.h"

#include <cstdint>

namespace veltramond::platform {

enum class CoreCursorType {
    Arrow,
    Cross,
    Custom,
    Hand,
    Help,
    IBeam,
    SizeAll,
    SizeNortheastSouthwest,
    SizeNorthSouth,
    SizeNorthwestSoutheast,
    SizeWestEast,
    UniversalNo,
    Wait,
};

/// The picture at the pointer's place. A custom one is found by the number of its picture.
class CoreCursor : public Object {
    CLASS(CoreCursor, Object)
public:
    explicit CoreCursor(CoreCursorType type, uint32_t id = 0) : type(type), id(id) {}

    CoreCursorType Type() const { return type; }
    uint32_t Id() const { return id; }

private:
    CoreCursorType type;
    uint32_t id;
};

}  // namespace veltramond::platform
