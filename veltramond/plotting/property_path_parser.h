#pragma once

#include "veltramond/base/description.h"
#include "veltramond/plotting/names.h"

#include <optional>
#include <string>
#include <vector>

namespace veltramond::plotting {

/// A path names something that the items do not have.
class InvalidPropertyPathException : public base::Exception {
public:
    using Exception::Exception;
};

/// Reads a value of any item of one type. All names are looked up beforehand.
class PropertyPathResolver {
public:
    /// The names of properties, with points between them: "Quote.Close". Without a path it reads the item itself.
    PropertyPathResolver(const Type& rootType, const std::optional<std::u16string>& path);

    const Type& RootType() const { return *rootType; }
    /// As the last property declares it.
    const Type& PropertyType() const { return properties.empty() ? *rootType : *properties.back()->type; }
    /// Null also where something on the way is.
    Value GetValue(const Value& item) const;

private:
    const Type* rootType;
    std::vector<const base::PropertyDescription*> properties;
};

/// Follows one path into items of different types.
class PropertyPathParser {
public:
    explicit PropertyPathParser(std::optional<std::u16string> path) : path(std::move(path)) {}

    /// Valid until the next call.
    const PropertyPathResolver& ParsePropertyPath(const Type& itemType) const;
    Value GetValue(const Value& item) const { return item.IsNull() ? item : ParsePropertyPath(*item.Type()).GetValue(item); }

private:
    std::optional<std::u16string> path;
    mutable std::vector<PropertyPathResolver> resolvers;  // the one used last stands at the end
};

}  // namespace veltramond::plotting
