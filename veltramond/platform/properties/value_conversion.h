#pragma once

#include "veltramond/platform/properties/property_metadata.h"

namespace veltramond::platform {

/// The value as a binding or a stored text hands it to a property of another type: numbers become numbers of that type, the
/// nearest one; numbers, truth values and members of enumerations become text; text becomes whatever can be read from it.
/// Anything else comes back as it is.
/// Text that cannot be read as that type is a FormatException.
Value ConvertTo(const Type& type, const Value& value);
/// What null becomes on its way into a type that cannot hold it; null for all others.
Value ZeroOf(const Type& type);

}  // namespace veltramond::platform

VALUE_TYPE(int8_t, u"SByte")
VALUE_TYPE(uint8_t, u"Byte")
VALUE_TYPE(uint16_t, u"UInt16")
VALUE_TYPE(int16_t, u"Int16")
