// The value of an edit box, its text, and how each follows the other.

#include "veltramond/base/culture.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editboxes/boxes/part_edit_box_base.h"
#include "veltramond/platform/properties/value_conversion.h"
#include "veltramond/ui/controls/embedded_text_box.h"
#include "veltramond/ui/input/delegate_command.h"

#include <algorithm>
#include <utility>

namespace veltramond::editboxes {

/// Each script has digits of its own, and people type those on their keyboards.
static std::u16string WithPlainDigits(std::u16string_view text) {
    std::u16string plain(text);
    // The separators are replaced in place, one unit for one. A sign of the culture with more than
    // one unit therefore cannot stand in, and the typed one is kept.
    const auto& signs = base::Culture::Current().Numbers();
    for (auto& unit : plain) {
        if (unit < 0x80) continue;
        // The value of a digit is the number of digits right before it in its row. For U+0663
        // these are U+0662, U+0661 and U+0660, while U+065F is none, so it becomes 3.
        if (base::IsDigit(unit)) {
            // Always ten in a row, from zero on
            int value = 0;
            while (value < 9 && base::IsDigit(static_cast<char16_t>(unit - value - 1))) ++value;
            unit = static_cast<char16_t>(u'0' + value);
        } else if (unit == u'\u066B' && signs.decimalSeparator.size() == 1) {
            unit = signs.decimalSeparator[0];
        } else if (unit == u'\u066C' && signs.groupSeparator.size() == 1) {
            unit = signs.groupSeparator[0];
        }
    }
    return plain;
}

// --- Text

std::u16string PartEditBoxBase::CurrentText() const {
    return textBox ? textBox->Text() : std::u16string();
}
int PartEditBoxBase::CurrentSelectionStartOffset() const {
    return textBox ? textBox->SelectionStart() : 0;
}
int PartEditBoxBase::CurrentSelectionLength() const {
    return textBox ? textBox->SelectionLength() : 0;
}

void PartEditBoxBase::WriteText(const std::u16string& text, int selectionStart, int selectionLength) {
    if (!textBox) return;
    // Tells OnTextChanged and OnSelectionChanged that the program is writing. Otherwise they would
    // read the text back as if the user had typed it, and might commit it.
    base::Temporarily writing(isUpdatingText, true);
    textBox->SetText(text);
    textBox->Select(selectionStart, selectionLength);
}

bool PartEditBoxBase::ShowValue(const Value& value) {
    // Remembered even if the text stays the same, as two values can look alike. ReadText needs the
    // exact one.
    shown = {TextOf(value), value};
    auto former = CurrentText();
    if (former == shown.text) return false;
    int length = static_cast<int>(shown.text.size());
    int start = std::min(CurrentSelectionStartOffset(), length);
    // Who has typed to the end goes on typing there, also when the text has become longer.
    bool isTyping = textBox && textBox->FocusState() != platform::FocusState::Unfocused;
    // With "12", the caret behind the 2 and "12.00" as the new text, the caret goes to 5 instead
    // of staying at 2.
    if (isTyping && CurrentSelectionStartOffset() == static_cast<int>(former.size())) start = length;
    WriteText(std::u16string(shown.text), start, std::min(CurrentSelectionLength(), length - start));
    return true;
}

// Text that is still as shown gives back the very value it was made from, so digits that the
// format leaves out are not lost. Only other text is parsed, and the result is empty if it cannot
// be read. Without a text box the value itself counts.
std::optional<Value> PartEditBoxBase::ReadText(bool canCoerce) const {
    if (!textBox) return CurrentValue();
    auto text = CurrentText();
    return text == shown.text ? std::optional(shown.value) : ValueOf(WithPlainDigits(base::Trim(text)), canCoerce);
}

void PartEditBoxBase::SetPartStringValue(const PartBase& part, std::u16string_view value, int selectionStartOffset) {
    auto text = CurrentText();
    int length = static_cast<int>(value.size());
    text.replace(part.startOffset, part.length, value);
    if (selectionStartOffset > length) selectionStartOffset = length;
    // Selects the rest of the part behind the offset. For a part at 3 that becomes "07" with
    // offset 1, the selection starts at 4 and is one long, so the next key replaces the 7.
    WriteText(text, part.startOffset + selectionStartOffset, length - selectionStartOffset);
}

// --- Parts

const PartList& PartEditBoxBase::Parts() {
    if (!hasParts) {
        // Set before anything else, because UpdateParts asks for the parts again and would
        // otherwise generate them without end.
        hasParts = true;
        parts = GenerateParts();
        UpdateParts();
        RaiseSpinCommandsChanged();
    }
    return parts;
}

void PartEditBoxBase::InvalidateParts() {
    hasParts = false;
    // New parts have no offsets yet. Without this, UpdateParts would find the text unchanged and
    // leave them so.
    partsText.reset();
}

void PartEditBoxBase::UpdateParts() {
    auto text = CurrentText();
    if (partsText == text) return;
    // Noted before Parts() is called, which may generate the parts and come back here. That inner
    // call then returns at once, and the outer one sets the offsets.
    partsText = text;
    PartHelper::UpdateParts(Parts(), text);
}

void PartEditBoxBase::RaiseSpinCommandsChanged() {
    for (const auto& command : {incrementCommand, decrementCommand}) {
        if (command) command->RaiseCanExecuteChanged();
    }
}

// --- The user's edits

void PartEditBoxBase::OnTextChanged() {
    UpdateParts();
    if (!isUpdatingText) return UpdateIntermediateValueFromText(PartEditBoxCommitTriggers::StringValueChange);
    // The caret stays, but another part may stand there.
    SetValue(ActivePartIndexProperty(), PartHelper::FindPartByOffset(Parts(), CurrentSelectionStartOffset()));
}

void PartEditBoxBase::OnSelectionChanged() {
    UpdateParts();
    int index = PartHelper::FindPartByOffset(Parts(), CurrentSelectionStartOffset());
    bool isOther = index != ActivePartIndex();
    SetValue(ActivePartIndexProperty(), index);
    // Moving to another part is a chance to commit what was typed in the one before. The active
    // part is already the new one by then.
    if (isOther && !isUpdatingText) UpdateIntermediateValueFromText(PartEditBoxCommitTriggers::ActivePartChange);
}

void PartEditBoxBase::OnTextLostFocus() {
    // The text may be what it was, and yet another value have been committed in between.
    bool isEdited = CurrentText() != originalText || IntermediateValue() != CurrentValue();
    // Text that cannot be read or is not valid gives way to the last value, so the box is never
    // left with it.
    if (isEdited && !UpdateValueFromText(true)) UpdateIntermediateValueAndTextFromValue();
}

void PartEditBoxBase::UpdateIntermediateValueFromText(PartEditBoxCommitTriggers reason) {
    auto value = ReadText(false);
    if (!value) return;
    // The reason cannot be passed through SetValue, so it waits in this field for
    // IntermediateValueHasChanged.
    base::Temporarily updating(updateReason, reason);
    SetValue(IntermediateValueProperty(), *value);
}

void PartEditBoxBase::IntermediateValueHasChanged(const platform::PropertyChange& change) {
    OnIntermediateValueChanged(change.oldValue, change.newValue);
    // Taken out before committing: a commit may set the intermediate value again, and that change
    // must not start another commit.
    auto reason = std::exchange(updateReason, PartEditBoxCommitTriggers::None);
    if (reason != PartEditBoxCommitTriggers::None) CommitFor(reason);
}

// --- Committing

bool PartEditBoxBase::CommitFor(PartEditBoxCommitTriggers trigger) {
    using enum PartEditBoxCommitTriggers;
    // Nobody likes a text that changes under the fingers.
    return Has(CommitTriggers(), trigger) && Commit(trigger != ActivePartChange && trigger != StringValueChange);
}

// True only if the value is another one afterwards, not merely if the text was valid. Enter
// depends on this to know whether it had any effect.
bool PartEditBoxBase::Commit(bool allowTextUpdate) {
    Value former = CurrentValue();
    return UpdateValueFromText(allowTextUpdate) && CurrentValue() != former;
}

bool PartEditBoxBase::UpdateValueFromText(bool allowTextUpdate) {
    // Coercing goes along with rewriting the text. Where the text must stay as typed, a value that
    // differs from it is not made up either.
    auto value = ReadText(allowTextUpdate);
    if (!value) return false;
    // What the program has put there may lie outside the bounds or have more decimals: one can always go back to it.
    bool isFormer = *value == CurrentValue() || (*value == shown.value && !value->IsNull());
    if (!isFormer && !IsValid(*value)) return false;
    {
        // Keeps OnValuePropertyChanged from rewriting the text, which would happen in the middle
        // of typing. Where it is allowed, it follows below, and also when the value has not
        // changed but its text was typed differently.
        base::Temporarily updating(isUpdatingValue, true);
        ChangeValue(ValueKey(), *value);
    }
    if (allowTextUpdate) UpdateIntermediateValueAndTextFromValue();
    return true;
}

bool PartEditBoxBase::SetValueText(std::u16string_view text) {
    auto value = IsReadOnly() ? std::nullopt : ValueOf(WithPlainDigits(base::Trim(text)), true);
    if (!value || !IsValid(*value)) return false;
    // Unlike a commit, this does not set isUpdatingValue, so the text follows the new value by
    // itself.
    ChangeValue(ValueKey(), *value);
    return true;
}

bool PartEditBoxBase::UpdateIntermediateValueAndTextFromValue() {
    Value value = CurrentValue();
    SetValue(IntermediateValueProperty(), value);
    bool hasChanged = ShowValue(value);
    // The text from which OnTextLostFocus tells whether anything has been edited since.
    originalText = shown.text;
    return hasChanged;
}

void PartEditBoxBase::ShowPickedValue() {
    base::Temporarily showing(isShowingPickedValue, true);
    ChangeValue(PickedValueProperty(), CurrentValue());
}

void PartEditBoxBase::OnPickedValueChanged() {
    if (isShowingPickedValue) return;
    // A calculator picks decimals for whole numbers, too.
    Value value = Coerced(platform::ConvertTo(ValueKey().PropertyType(), PickedValue()));
    if (!IsReadOnly() && IsValid(value)) ChangeValue(ValueKey(), value);
    // Whatever came of the pick, the picker goes back to the actual value, also when the pick was
    // refused or coerced. The flag set in there keeps this from counting as another pick.
    ShowPickedValue();
}

void PartEditBoxBase::OnValuePropertyChanged(const platform::PropertyChange& change) {
    // The picker and the text come first, so that OnValueChanged and the event's listeners find
    // them in line with the new value.
    ShowPickedValue();
    if (!isUpdatingValue) UpdateIntermediateValueAndTextFromValue();
    OnValueChanged(change.oldValue, change.newValue);
    valueChanged.Raise(*this, nullptr);
}

void PartEditBoxBase::IsNullAllowedHasChanged() {
    UpdateButtons();
    OnIsNullAllowedChanged();
    EnsureNonNullValueInitializedIfAppropriate();
}

void PartEditBoxBase::EnsureNonNullValueInitializedIfAppropriate() {
    // A bound value comes from elsewhere: several objects need not agree on one, and showing them must not change them.
    if (!IsNullAllowed() && CurrentValue().IsNull() && !GetBindingExpression(ValueKey())) ResetValue();
}

}  // namespace veltramond::editboxes
