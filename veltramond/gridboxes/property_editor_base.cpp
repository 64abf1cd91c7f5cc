/*
 * Keeps an editor's settings as a list of named values and binds them to the boxes that show its
 * values. Setting SettingsSource on a box makes one binding for each setting whose name matches a
 * property of that box.
 */
#include "veltramond/gridboxes/property_editor_base.h"

#include "veltramond/platform/properties/binding.h"

namespace veltramond::gridboxes {

DEFINE_ATTACHED_PROPERTY(PropertyEditorBase, SettingsSource, nullptr, platform::Affects::Nothing,
                         [](platform::DependencyObject& box, const platform::PropertyChange& change) {
                             auto editor = change.newValue.As<Ref<grids::PropertyEditor>>();
                             auto* source = base::As<PropertyEditorBase>(editor.get());
                             if (!source) return;
                             for (const auto& setting : source->Settings()) {
                                 auto* property = platform::DependencyProperty::Find(box.GetType(), setting.name);
                                 // Boxes differ in what they offer, so a setting without a
                                 // matching property is passed over.
                                 if (!property) continue;
                                 box.SetBinding(*property,
                                                base::Make<platform::Binding>(platform::Binding::Settings{
                                                    .path = platform::PropertyPath(setting.name), .source = editor}));
                             }
                         })

PropertyEditorBase::PropertyEditorBase(grids::PropertyMatch match, std::u16string_view templateKey)
    : PropertyEditor(std::move(match)) {
    SetValueTemplateKey(std::u16string(templateKey));
}

// The index returned stays valid, as settings are only ever appended; the SETTING accessors rely
// on it.
size_t PropertyEditorBase::AddSetting(std::u16string_view name, const Type& type, Value value) {
    settings.push_back({std::u16string(name), &type, std::move(value)});
    return settings.size() - 1;
}

// Passes the setting's name along with the value, because the bindings use that name as their
// path.
void PropertyEditorBase::ChangeSetting(size_t index, Value value) {
    SetProperty(settings[index].value, std::move(value), settings[index].name);
}

}  // namespace veltramond::gridboxes
