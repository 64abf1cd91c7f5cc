/*
 * Looks up dotted property names once for each item type, then reads values by walking the
 * properties found. The parser creates a resolver when it first meets a type and keeps it for
 * later items.
 */
#include "veltramond/plotting/property_path_parser.h"

#include <algorithm>

namespace veltramond::plotting {

PropertyPathResolver::PropertyPathResolver(const Type& rootType, const std::optional<std::u16string>& path)
    : rootType(&rootType) {
    if (!path) return;
    for (size_t start = 0; start <= path->size();) {
        size_t end = std::min(path->find(u'.', start), path->size());
        // PropertyType is the type of the property added last, so each name is sought in the type
        // its predecessor declares. For "Quote.Close" the parts start at 0 and 6, and 12 ends the
        // loop.
        const auto* property = base::FindProperty(PropertyType(), std::u16string_view(*path).substr(start, end - start));
        if (!property) {
            throw InvalidPropertyPathException(u"Could not resolve property path " + *path +
                                               u". Please ensure that properties listed are valid.");
        }
        properties.push_back(property);
        start = end + 1;
    }
}

Value PropertyPathResolver::GetValue(const Value& item) const {
    if (properties.empty()) return item;
    Value value;
    const Object* object = item.Object().get();
    for (const auto* property : properties) {
        if (!object) return nullptr;
        value = property->get(*object);
        // The bare pointer relies on value to keep the object alive until the next property has
        // been read from it.
        object = value.Object().get();
    }
    return value;
}

const PropertyPathResolver& PropertyPathParser::ParsePropertyPath(const Type& itemType) const {
    if (!resolvers.empty() && resolvers.back().RootType() == itemType) return resolvers.back();
    auto known = std::ranges::find(resolvers, &itemType, [](const auto& resolver) { return &resolver.RootType(); });
    if (known == resolvers.end()) {
        resolvers.emplace_back(itemType, path);
    } else {
        // Moving the resolver to the end lets a row of items of the same type skip the search.
        std::swap(*known, resolvers.back());
    }
    return resolvers.back();
}

}  // namespace veltramond::plotting
