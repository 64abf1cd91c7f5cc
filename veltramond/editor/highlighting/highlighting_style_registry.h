#pragma once

#include "veltramond/editor/highlighting/highlighting_style.h"
#include "veltramond/text/lexing/tagging/tag.h"

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace veltramond::editor {

/// Says how each kind of text looks. Types are known by their keys, whoever made them, so that languages, themes and the
/// editor's own parts share one style for one kind. Styles are only ever added or replaced. It belongs to the user-interface
/// thread.
class HighlightingStyleRegistry : public base::ObservableObject {
    CLASS(HighlightingStyleRegistry, base::ObservableObject)
public:
    using ClassificationType = Ref<text::IClassificationType>;
    using ChangedEvent = base::Event<HighlightingStyleRegistry&, const base::EventArgs&>;
    struct Entry {
        ClassificationType classificationType;
        Ref<HighlightingStyle> style;
    };

    HighlightingStyleRegistry() = default;

    /// What people read where they choose among registries.
    const std::u16string& Description() const { return description; }
    void SetDescription(std::u16string value) { SetProperty(description, std::move(value), u"Description"); }

    /// Without `overwrite`, a type that has a style keeps it. Answers whether the style was taken.
    bool Register(const ClassificationType& classificationType, const Ref<HighlightingStyle>& style, bool overwrite = false);

    /// The type that was first registered under the key, or null.
    ClassificationType GetClassificationType(std::u16string_view key) const;
    /// The same, or else a new type that is registered with the style.
    ClassificationType GetOrRegister(std::u16string_view key, std::u16string_view description,
                                     const Ref<HighlightingStyle>& style);
    /// Null when there is none.
    Ref<HighlightingStyle> GetHighlightingStyle(const text::IClassificationType& classificationType) const;
    /// The same for a tag, which may bring a registry of its own that is asked first.
    Ref<HighlightingStyle> GetHighlightingStyle(const text::IClassificationTag& tag) const;

    int32_t Count() const { return static_cast<int32_t>(entries.size()); }
    /// In order of registration.
    const std::vector<Entry>& Entries() const { return entries; }
    /// In the order for people: by description, unless types say themselves what they come behind.
    std::vector<ClassificationType> ClassificationTypes() const;

    /// Raised for each registration, and when a registered style changes.
    ChangedEvent& Changed() { return changed; }

private:
    const Entry* Find(std::u16string_view key) const;

    std::u16string description;
    std::vector<Entry> entries;
    /// One for each entry.
    std::vector<Subscription> styleChanges;
    /// The keys are those of the types in the entries.
    std::unordered_map<std::u16string_view, size_t> indices;
    ChangedEvent changed;
};

/// The registry that all editors use which have no other.
class AmbientHighlightingStyleRegistry final : public HighlightingStyleRegistry {
    CLASS(AmbientHighlightingStyleRegistry, HighlightingStyleRegistry)
public:
    static const Ref<HighlightingStyleRegistry>& Instance();
};

/// A tag that carries a registry of its own.
class IHighlightingStyleRegistryProvider {
    INTERFACE(IHighlightingStyleRegistryProvider)
public:
    virtual ~IHighlightingStyleRegistryProvider() = default;
    /// May be null.
    virtual Ref<editor::HighlightingStyleRegistry> HighlightingStyleRegistry() const = 0;
};

}  // namespace veltramond::editor
