// Which editor is meant for which property.

#include "veltramond/grids/properties/property_editor.h"
#include "veltramond/grids/properties/property_model.h"

namespace veltramond::grids {

namespace {

/// How near one type is to another: 0 for the same, 1 for a class derived from it.
std::optional<int> GetTypeMatchScore(const Type& wanted, const Type& type) {
    // A derived class scores 1 however many steps lie between. AnyEnumeration stands for all
    // enumerations and is asked about before the usual test of assignability.
    if (wanted == type) return 0;
    if (wanted == PropertyMatch::AnyEnumeration()) return type.IsEnumeration() ? std::optional(1) : std::nullopt;
    return wanted.IsAssignableFrom(type) ? std::optional(1) : std::nullopt;
}

}  // namespace

int PropertyMatch::GetMatchScore(const PropertyModelBase& property) const {
    // The lowest score is the best. The thousands say which conditions were given, from name with
    // both types (0) to none at all (6000). Within a level, a derived owner with the same value
    // type gives 1 * 5 + 0 = 5, the same owner with a derived value type gives 1 and wins.
    constexpr int MaximumTypeMatchScore = 5;  // the class that has the property counts for more than its value
    bool hasName = !propertyName.empty();
    if (hasName && property.Name() != propertyName) return NoMatchScore;
    // An owner's type alone does not say which of its properties is meant.
    if (objectType && !hasName && !propertyType) return NoMatchScore;
    auto object = objectType ? GetTypeMatchScore(*objectType, property.TargetType()) : std::optional(0);
    auto value = propertyType ? GetTypeMatchScore(*propertyType, property.ValueType()) : std::optional(0);
    // isNullable only narrows when it is set; unset, it accepts both kinds.
    if (!object || !value || (isNullable && property.IsNullable() != isNullable)) return NoMatchScore;
    if (objectType) {
        int level = hasName && propertyType ? 0 : hasName ? 1000 : 2000;
        return *object * MaximumTypeMatchScore + (hasName ? *value : 0) + level;
    }
    if (hasName) return propertyType ? *value + 3000 : 4000;
    return propertyType ? *value + 5000 : 6000;
}

// --- Choosing

Ref<PropertyEditor> PropertyEditorCollection::Find(const PropertyModelBase& property, CanMatch canMatch, int& score) const {
    Ref<PropertyEditor> best;
    score = PropertyMatch::NoMatchScore;
    // Going backwards and skipping equal scores lets the later of two equal editors win. The same
    // test drops those that do not match, as NoMatchScore is the starting value and has to be
    // above every real score.
    for (int i = Count() - 1; i >= 0; --i) {
        const auto& editor = (*this)[i];
        int own = (editor.get()->*canMatch)() ? editor->Match().GetMatchScore(property) : PropertyMatch::NoMatchScore;
        if (own >= score) continue;
        score = own;
        best = editor;
    }
    return best;
}

Ref<PropertyEditor> PropertyEditorCollection::FindBest(const PropertyModelBase& property, CanMatch canMatch) const {
    int ownScore, defaultScore;
    auto own = Find(property, canMatch, ownScore);
    auto general = Default().Find(property, canMatch, defaultScore);
    // On equal scores the editor from this collection goes before the default one.
    return defaultScore < ownScore ? general : own;
}

Ref<PropertyEditor> PropertyEditorCollection::GetValueEditor(const PropertyModelBase& property) const {
    return FindBest(property, &PropertyEditor::CanMatchValueTemplate);
}

Ref<PropertyEditor> PropertyEditorCollection::GetNameEditor(const PropertyModelBase& property) const {
    return FindBest(property, &PropertyEditor::CanMatchNameTemplate);
}

std::optional<std::vector<Ref<PropertyModelBase>>> CategoryEditor::FindProperties(
    const std::vector<Ref<DataModelBase>>& models) const {
    std::vector<Ref<PropertyModelBase>> found;
    for (const auto& wanted : *properties) {
        size_t before = found.size();
        for (const auto& model : models) {
            auto property = base::As<PropertyModelBase>(model);
            if (property && wanted->Match().GetMatchScore(*property) != PropertyMatch::NoMatchScore)
                found.push_back(property);
        }
        // Each wanted editor needs at least one property, or the category editor does not apply. A
        // property that fits two of them is listed twice.
        if (found.size() == before) return std::nullopt;
    }
    return found;
}

}  // namespace veltramond::grids
