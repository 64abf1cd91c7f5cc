#pragma once

#include "veltramond/editboxes/boxes/part_edit_box_inlines.h"
#include "veltramond/editboxes/parts/incremental_change.h"
#include "veltramond/editboxes/parts/part.h"
#include "veltramond/platform/controls/interactive.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/input/input_pane.h"
#include "veltramond/platform/properties/command.h"
#include "veltramond/ui/input/wheel_notches.h"

#include <optional>
#include <string>
#include <vector>

namespace veltramond::platform {
class ContentPresenter;
}

namespace veltramond::ui {
class DelegateCommand;
class EmbeddedTextBox;
}  // namespace veltramond::ui

namespace veltramond::editboxes {

using platform::InputScopeNameValue;

/// Which edits make the value at once. The focus that leaves always does.
enum class PartEditBoxCommitTriggers {
    None = 0,
    EnterKeyDown = 1,
    SpinnerChange = 2,
    Default = 3,
    ActivePartChange = 4,
    StringValueChange = 8,
    All = 15,
};
constexpr bool Has(PartEditBoxCommitTriggers set, PartEditBoxCommitTriggers all) {
    return (static_cast<int>(set) & static_cast<int>(all)) == static_cast<int>(all);
}

/// An edit box for one value that has parts, seen without the type of the value: PartEditBox adds that. One types the value
/// as one thinks it, steps the part under the caret with arrows or wheel, or picks from a popup.
///
/// While somebody types, IntermediateValue follows the text; Value follows when the edit is committed. Text that nobody has
/// touched stands for the very value that it was made from, however much its format hides.
///
/// Template parts, all of them optional: "PART_HeaderContentPresenter", "PART_InlinePanel", "PART_Popup", "PART_TextBox".
/// Visual states: "Disabled", "FocusedPopup", "Focused", "FocusedNonEditable", "PointerOver", "Normal".
class PartEditBoxBase : public platform::Interactive<platform::Control> {
    CLASS(PartEditBoxBase, platform::Control)
public:
    ~PartEditBoxBase() override;

    // The value. Each box has a property Value of its own type.
    virtual const platform::DependencyProperty& ValueKey() const = 0;
    READ_ONLY_PROPERTY(Value, IntermediateValue)
    /// What the picker in the popup is bound to, both ways: the value. What is picked there becomes the nearest value that
    /// the box allows, or leaves the former one.
    PROPERTY(Value, PickedValue)
    PROPERTY(bool, IsNullAllowed)
    PROPERTY(PartEditBoxCommitTriggers, CommitTriggers)
    /// Makes the text the value, and then writes it anew if that is allowed. Answers whether the value has changed.
    bool Commit(bool allowTextUpdate);
    Event<PartEditBoxBase&, std::nullptr_t>& ValueChanged() { return valueChanged; }

    // The text and its parts
    const PartList& Parts();
    READ_ONLY_PROPERTY(int, ActivePartIndex)
    /// Null when there is none.
    PartBase* ActivePart() { return PartHelper::GetPart(Parts(), ActivePartIndex()); }
    PROPERTY(bool, IsArrowKeyPartNavigationEnabled)
    PROPERTY(editboxes::SpinWrapping, SpinWrapping)

    // What the user may do
    PROPERTY(bool, IsReadOnly)
    /// Otherwise there is nothing to type: the box is pressed, like a button, and steps through its only part.
    PROPERTY(bool, IsEditable)
    PROPERTY(bool, HasClearButton)
    /// Whether people think of the value as something to count up and down, and there is room for it.
    PROPERTY(bool, HasSpinner)
    PROPERTY(bool, HasPopup)
    PROPERTY(bool, IsPopupOpen)

    // Looks
    PROPERTY(Value, Header)
    PROPERTY(Ref<platform::DataTemplate>, HeaderTemplate)
    PROPERTY(Ref<PartEditBoxInlineCollection>, Inlines)
    PROPERTY(std::u16string, PlaceholderText)
    PROPERTY(platform::TextAlignment, TextAlignment)
    PROPERTY(editboxes::InputScopeNameValue, InputScopeNameValue)
    PROPERTY(Ref<platform::Brush>, PopupBackground)
    PROPERTY(Ref<platform::Brush>, PopupBorderBrush)
    PROPERTY(Ref<const platform::Style>, PopupPickerStyle)
    /// What the popup shows. Its data are a weak reference to the box, as for inlines.
    PROPERTY(Ref<platform::DataTemplate>, PopupContentTemplate)

    /// The sign on the button that opens the popup.
    PROPERTY(Ref<platform::Geometry>, PopupButtonData)

    // For the template: which of its buttons are of use now
    READ_ONLY_PROPERTY(bool, IsClearButtonVisible)
    READ_ONLY_PROPERTY(bool, IsPopupButtonVisible)
    READ_ONLY_PROPERTY(bool, IsSpinnerVisible)
    /// Whether what the popup shows can be used. A picker that knows of read-only values can be looked through also then.
    READ_ONLY_PROPERTY(bool, IsPickerEnabled)

    Ref<platform::ICommand> ResetValueCommand() const;
    Ref<platform::ICommand> SmallIncrementValueCommand() const;
    Ref<platform::ICommand> SmallDecrementValueCommand() const;

    // For assistive programs
    std::u16string ValueText() const { return TextOf(CurrentValue()); }
    /// Refused like a commit: when the box is read-only, and when the text makes no valid value.
    bool SetValueText(std::u16string_view text);

protected:
    // What the type of the value decides
    virtual std::u16string TextOf(const Value& value) const = 0;
    /// None for text that is no value. Only with coercion may the value be another one than the text says.
    virtual std::optional<Value> ValueOf(std::u16string_view text, bool canCoerce) const = 0;
    virtual bool IsValid(const Value& value) const = 0;
    /// The nearest value that is valid, where there is one.
    virtual Value Coerced(const Value& value) const = 0;
    virtual bool IsSpinnable(const PartBase& part) const = 0;
    /// The value after a step of the part; none when there is no such step.
    virtual std::optional<Value> Step(const PartBase& part, IncrementalChangeRequestKind kind) = 0;

    virtual PartList GenerateParts() const = 0;
    virtual bool HasPopupButtonWhenReadOnly() const { return false; }
    /// Whether the picker itself refuses changes while the box is read-only.
    virtual bool HasReadOnlyPicker() const { return false; }
    /// A letter that was typed, as a capital. Answers whether the box has used it.
    virtual bool ProcessTextInput(char16_t /*letter*/) { return false; }
    /// Puts the default value in place.
    virtual void ResetValue() = 0;

    virtual void OnIntermediateValueChanged(const Value& /*oldValue*/, const Value& /*newValue*/) {}
    virtual void OnIsNullAllowedChanged() {}
    virtual void OnPopupOpened() {}
    /// What the popup shows this time.
    virtual Ref<platform::DataTemplate> PickerTemplate() const { return PopupContentTemplate(); }
    virtual void OnValueChanged(const Value& /*oldValue*/, const Value& /*newValue*/) {}

    // For the boxes
    /// The callback of each box's property Value.
    void OnValuePropertyChanged(const platform::PropertyChange& change);
    Value CurrentValue() const { return GetValue(ValueKey()); }
    /// What the text was made from, before somebody edited it.
    const Value& ShownValue() const { return shown.value; }
    std::u16string CurrentText() const;
    int CurrentSelectionStartOffset() const;
    int CurrentSelectionLength() const;
    /// The format has changed: the parts are made again when they are next needed.
    void InvalidateParts();
    /// Replaces the text of one part, and selects what follows the offset in it.
    void SetPartStringValue(const PartBase& part, std::u16string_view value, int selectionStartOffset);
    /// Drops the edit. Answers whether the text has changed.
    bool UpdateIntermediateValueAndTextFromValue();
    void EnsureNonNullValueInitializedIfAppropriate();
    const Ref<platform::Popup>& Popup() const { return popup; }

    // The platform's
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;
    std::u16string CommonState() const override;
    void UpdateStates(bool useTransitions) override;
    void OnGotFocus(platform::RoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnPointerPressed(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerWheelChanged(platform::PointerRoutedEventArgs& arguments) override;

private:
    // Template
    void SetInlinePanel(Ref<PartEditBoxInlinePanel> value);
    void SetPopup(Ref<platform::Popup> value);
    void SetTextBox(Ref<ui::EmbeddedTextBox> value);
    void UpdateInlines();
    void RemoveInlines();
    void UpdateButtons();
    void UpdateHeader();
    void UpdateEditing();

    // Popup
    void OnIsPopupOpenChanged();
    void ProcessPopupOpened();
    void PlacePopup();

    // Value and text
    /// What the text stands for: none when it makes no value.
    std::optional<Value> ReadText(bool canCoerce) const;
    bool CommitFor(PartEditBoxCommitTriggers trigger);
    bool UpdateValueFromText(bool allowTextUpdate);
    void ShowPickedValue();
    void OnPickedValueChanged();
    void UpdateIntermediateValueFromText(PartEditBoxCommitTriggers reason);
    /// Writes what the value formats to. Answers whether the text has changed.
    bool ShowValue(const Value& value);
    void WriteText(const std::u16string& text, int selectionStart, int selectionLength);
    void IntermediateValueHasChanged(const platform::PropertyChange& change);
    void IsNullAllowedHasChanged();
    void UpdateParts();
    void OnTextChanged();
    void OnSelectionChanged();
    void OnTextLostFocus();

    // Keys
    void ProcessTextKey(platform::KeyRoutedEventArgs& arguments);
    void ProcessOwnKey(platform::KeyRoutedEventArgs& arguments);
    void ProcessLetter(platform::KeyRoutedEventArgs& arguments);
    bool ProcessPartNavigation(bool isForward);
    /// The nearest one that can be edited, from this index on.
    bool SelectEditablePart(int index, bool isForward);
    void ProcessIncrementalChange(IncrementalChangeRequestKind kind);
    void SpinByCommand(bool isIncrease);
    bool HasOnlyOneEditablePart();
    void FocusTextBoxOrSelf();
    static void Paste(Ref<PartEditBoxBase> box);
    void RaiseSpinCommandsChanged();

    Ref<platform::FrameworkElement> headerPresenter;
    Ref<PartEditBoxInlinePanel> inlinePanel;
    std::vector<Ref<platform::UIElement>> shownInlines;
    Ref<platform::Popup> popup;
    Ref<platform::ContentPresenter> popupContent;
    Ref<ui::EmbeddedTextBox> textBox;
    std::vector<Subscription> popupEvents;
    Subscription boxMoved;  // while the popup is open
    std::vector<Subscription> textBoxEvents;

    PartList parts;
    bool hasParts = false;
    std::optional<std::u16string> partsText;  // for which their places hold

    /// The last text that was made from a value, and that value.
    struct Shown {
        std::u16string text;
        Value value;
    };
    Shown shown;
    std::u16string originalText;
    PartEditBoxCommitTriggers updateReason = PartEditBoxCommitTriggers::None;
    bool isUpdatingText = false;
    bool isUpdatingValue = false;
    bool isShowingPickedValue = false;
    bool isFocused = false;  // or something inside
    ui::WheelNotches wheel;

    Event<PartEditBoxBase&, std::nullptr_t> valueChanged;
    Ref<ui::DelegateCommand> resetCommand;
    Ref<ui::DelegateCommand> incrementCommand;
    Ref<ui::DelegateCommand> decrementCommand;
};

/// The same for boxes of one type. T can be empty: std::optional<double>, Ref<Brush>.
template <class T, class Base = PartEditBoxBase>
class PartEditBox : public Base {
protected:
    virtual std::u16string ConvertToString(const T& value) const = 0;
    virtual std::optional<T> TryConvertFromString(std::u16string_view text, bool canCoerce) const = 0;
    virtual bool IsValidValue(const T& value) const = 0;
    virtual T CoerceValue(const T& value) const { return value; }
    /// None when the box cannot be stepped. Of a request without a step, the value counts as it is.
    virtual std::optional<IncrementalChangeRequest<T>> CreateIncrementalChangeRequest(IncrementalChangeRequestKind kind) = 0;

    std::u16string TextOf(const base::Value& value) const final { return ConvertToString(value.template As<T>()); }
    std::optional<base::Value> ValueOf(std::u16string_view text, bool canCoerce) const final {
        auto value = TryConvertFromString(text, canCoerce);
        return value ? std::optional(base::Value(*value)) : std::nullopt;
    }
    bool IsValid(const base::Value& value) const final { return IsValidValue(value.template As<T>()); }
    base::Value Coerced(const base::Value& value) const final { return CoerceValue(value.template As<T>()); }
    bool IsSpinnable(const PartBase& part) const final { return dynamic_cast<const ISpinnablePart<T>*>(&part) != nullptr; }
    std::optional<base::Value> Step(const PartBase& part, IncrementalChangeRequestKind kind) final {
        auto request = CreateIncrementalChangeRequest(kind);
        if (!request) return std::nullopt;
        bool isReady = request->kind == IncrementalChangeRequestKind::None;
        if (!isReady && !dynamic_cast<const ISpinnablePart<T>&>(part).ApplyIncrementalChange(*request)) return std::nullopt;
        return base::Value(request->value);
    }
};

}  // namespace veltramond::editboxes

FLAGS(veltramond::editboxes::PartEditBoxCommitTriggers, u"PartEditBoxCommitTriggers", {u"None", 0}, {u"EnterKeyDown", 1},
      {u"SpinnerChange", 2}, {u"Default", 3}, {u"ActivePartChange", 4}, {u"StringValueChange", 8}, {u"All", 15})
