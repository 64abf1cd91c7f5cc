#include "veltramond/base/object.h"

#include "veltramond/base/type.h"

namespace veltramond::base {

Object::~Object() = default;

const Type& Object::StaticType() {
    static const Type type(u"Object");
    return type;
}

const Type& Object::GetType() const {
    return StaticType();
}

}  // namespace veltramond::base
