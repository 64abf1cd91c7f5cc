#pragma once

#include <optional>
#include <string>

namespace veltramond::text {

/// Says that an item joined or left a collection. Index is -1 where items have no position.
template <class T>
struct CollectionChangeEventArgs {
    int index = -1;
    T item;
};

/// Says that one property of the sender has another value now.
template <class T>
struct PropertyChangedEventArgs {
    T oldValue;
    T newValue;
};

using StringPropertyChangedEventArgs = PropertyChangedEventArgs<std::optional<std::u16string>>;

}  // namespace veltramond::text
