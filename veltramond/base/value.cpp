/*
 * Holds the parts of Value that need no template: access to a shared object, and the message of a
 * failed cast.
 */
#include "veltramond/base/value.h"

namespace veltramond::base {

const Ref<Object>& Value::Object() const {
    // The result is a reference, so calls that find no object share this empty one.
    static const Ref<base::Object> none;
    const auto* object = TryGet<Ref<base::Object>>();
    return object ? *object : none;
}

void Value::ThrowInvalidCast(const base::Type& wanted) const {
    std::u16string message = u"A value of type ";
    message += Type() ? Type()->Name() : u"null";
    message += u" is no ";
    message += wanted.Name();
    throw InvalidCastException(message + u".");
}

}  // namespace veltramond::base
