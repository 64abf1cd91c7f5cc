#pragma once

#include "veltramond/base/observable_collection.h"
#include "veltramond/editboxes/boxes/part_edit_box_base.h"
#include "veltramond/grids/properties/property_editor.h"
#include "veltramond/platform/properties/property.h"

#include <string>
#include <vector>

namespace veltramond::gridboxes {

using base::Ref;
using base::Type;
using base::Value;

/// Shows the values of one type in an edit box, and says how that box is set up:
///
///     auto percent = Make<DoublePropertyEditor>();
///     percent->SetMaximum(100);
///     grid->PropertyEditors().Add(percent);
///
/// A setting goes to the property of the same name of each of its boxes, at once and whenever it changes.
class PropertyEditorBase : public grids::PropertyEditor {
    CLASS(PropertyEditorBase, grids::PropertyEditor)
public:
    /// For the templates: where a box has its settings from. Stands before its value, which no setting then moves.
    ATTACHED_PROPERTY(Ref<grids::PropertyEditor>, SettingsSource)

    struct Setting {
        std::u16string name;
        const Type* type;
        Value value;
    };
    const std::vector<Setting>& Settings() const { return settings; }
    void ChangeSetting(size_t index, Value value);

protected:
    /// The key is that of a template among the resources.
    PropertyEditorBase(grids::PropertyMatch match, std::u16string_view templateKey);
    size_t AddSetting(std::u16string_view name, const Type& type, Value value);

private:
    std::vector<Setting> settings;
};

/// Declares a setting with its first value: Maximum() and SetMaximum(value).
#define SETTING(ValueType, Name, Default)                                    \
public:                                                                      \
    ValueType Name() const {                                                 \
        return this->Settings()[Name##Index].value.template As<ValueType>(); \
    }                                                                        \
    void Set##Name(ValueType value) {                                        \
        this->ChangeSetting(Name##Index, std::move(value));                  \
    }                                                                        \
                                                                             \
private:                                                                     \
    const size_t Name##Index =                                               \
        this->AddSetting(u"" #Name, ::veltramond::platform::TypeOfProperty<ValueType>(), ValueType(Default));

/// What the editors of all boxes with parts have in common.
class PartEditBoxPropertyEditorBase : public PropertyEditorBase {
    CLASS(PartEditBoxPropertyEditorBase, PropertyEditorBase)
protected:
    PartEditBoxPropertyEditorBase(grids::PropertyMatch match, std::u16string_view templateKey)
        : PropertyEditorBase(match, templateKey) {
        SetIsNullAllowed(match.isNullable == true);
    }

    SETTING(editboxes::PartEditBoxCommitTriggers, CommitTriggers, editboxes::PartEditBoxCommitTriggers::Default)
    SETTING(bool, HasPopup, true)
    SETTING(bool, IsArrowKeyPartNavigationEnabled, true)
    SETTING(bool, IsEditable, true)
    SETTING(bool, IsNullAllowed, false)
    SETTING(std::u16string, PlaceholderText, u"")
    SETTING(editboxes::SpinWrapping, SpinWrapping, editboxes::SpinWrapping::NoWrap)
    SETTING(platform::TextAlignment, TextAlignment, platform::TextAlignment::Left)
    SETTING(bool, HasClearButton, true)
};

}  // namespace veltramond::gridboxes
