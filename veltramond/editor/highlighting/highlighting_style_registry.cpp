/*
 * Keeps one style for each classification key, in three structures that work together: entries in
 * order of registration, a subscription at the same position for each, and an index from key to
 * position. Register is the one place that changes them, and since nothing is removed, positions
 * stay valid. Lookups go through Find, and changes to a registered style are passed on as the
 * registry's own Changed event.
 */
#include "veltramond/editor/highlighting/highlighting_style_registry.h"

#include "veltramond/base/text_comparison.h"
#include "veltramond/editor/string_resources.h"
#include "veltramond/text/model/classification_type.h"

namespace veltramond::editor {

// Throws on a null type or style before anything is touched, so a failed check leaves the registry
// as it was.
bool HighlightingStyleRegistry::Register(const ClassificationType& classificationType, const Ref<HighlightingStyle>& style,
                                         bool overwrite) {
    if (!classificationType) throw base::ArgumentNullException(u"classificationType");
    if (!style) throw base::ArgumentNullException(u"style");
    // The position is the current size, which is where push_back puts a new entry. For a known
    // key, try_emplace changes nothing and place leads to the existing one.
    auto [place, isNew] = indices.try_emplace(classificationType->Key(), entries.size());
    if (!isNew && !overwrite) return false;
    if (isNew) {
        entries.push_back({classificationType, style});
        styleChanges.emplace_back();
    }
    // When overwriting, the entry keeps its first type object and takes only the style. The index
    // holds views of that type's key, so replacing the type could leave a view without its text.
    entries[place->second].style = style;
    // Takes the place of the subscription to the previous style, so that the registry follows the
    // style it now holds.
    styleChanges[place->second] =
        style->PropertyChanged().Subscribe([this](auto&, auto&) { changed.RaiseToAll(*this, {}); });
    changed.RaiseToAll(*this, {});
    if (isNew) OnPropertyChanged(u"ClassificationTypes");
    return true;
}

// The pointer leads into the vector and is good only until the next registration, which may move
// the entries.
const HighlightingStyleRegistry::Entry* HighlightingStyleRegistry::Find(std::u16string_view key) const {
    auto place = indices.find(key);
    return place == indices.end() ? nullptr : &entries[place->second];
}

HighlightingStyleRegistry::ClassificationType HighlightingStyleRegistry::GetClassificationType(
    std::u16string_view key) const {
    const Entry* entry = Find(key);
    return entry ? entry->classificationType : nullptr;
}

HighlightingStyleRegistry::ClassificationType HighlightingStyleRegistry::GetOrRegister(std::u16string_view key,
                                                                                       std::u16string_view description,
                                                                                       const Ref<HighlightingStyle>& style) {
    // For a known key, the description and style passed in are ignored.
    if (auto known = GetClassificationType(key)) return known;
    ClassificationType type = base::Make<text::ClassificationType>(std::u16string(key), std::u16string(description));
    Register(type, style);
    return type;
}

Ref<HighlightingStyle> HighlightingStyleRegistry::GetHighlightingStyle(
    const text::IClassificationType& classificationType) const {
    const Entry* entry = Find(classificationType.Key());
    return entry ? entry->style : nullptr;
}

Ref<HighlightingStyle> HighlightingStyleRegistry::GetHighlightingStyle(const text::IClassificationTag& tag) const {
    if (!tag.ClassificationType()) return nullptr;
    // The tag's own registry gets the first word. If it is null or has no style for the type, this
    // registry answers.
    if (auto provider = dynamic_cast<const IHighlightingStyleRegistryProvider*>(&tag)) {
        auto own = provider->HighlightingStyleRegistry();
        if (auto style = own ? own->GetHighlightingStyle(*tag.ClassificationType()) : nullptr) return style;
    }
    return GetHighlightingStyle(*tag.ClassificationType());
}

std::vector<HighlightingStyleRegistry::ClassificationType> HighlightingStyleRegistry::ClassificationTypes() const {
    std::vector<ClassificationType> types;
    for (const Entry& entry : entries) types.push_back(entry.classificationType);
    auto byDescription = [](const ClassificationType& left, const ClassificationType& right) {
        return base::CompareText(left->Description(), right->Description(), base::StringComparison::CurrentCulture);
    };
    return text::OrderableHelper::Sort<text::IClassificationType>(types, nullptr, byDescription);
}

const Ref<HighlightingStyleRegistry>& AmbientHighlightingStyleRegistry::Instance() {
    // Made on the first call and shared from then on. The description is fetched from the
    // resources at that moment.
    static const Ref<HighlightingStyleRegistry> instance = [] {
        auto made = Make<AmbientHighlightingStyleRegistry>();
        made->SetDescription(SR::GetString(SRName::UIAmbientHighlightingStyleRegistryDescription));
        return made;
    }();
    return instance;
}

}  // namespace veltramond::editor
