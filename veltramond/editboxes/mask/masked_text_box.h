#pragma once

#include "veltramond/editboxes/mask/mask_regex_code.h"
#include "veltramond/editboxes/names.h"
#include "veltramond/platform/controls/text_box.h"

#include <optional>

namespace veltramond::editboxes {

/// How a mask is written: see MaskRegexParser and WildcardToRegexPattern.
enum class MaskKind { Regex = 0, Wildcard = 1 };

enum class MaskPromptVisibility { FocusedOnly = 0, Always = 1, Never = 2 };

/// A text box that takes only what fits its mask. Prompts show what is missing, the mask's own characters write themselves,
/// and the caret passes over them.
///
/// Without a mask, and with one that cannot be read, it is an ordinary text box, and nothing matches.
class MaskedTextBox : public platform::TextBox {
    CLASS(MaskedTextBox, platform::TextBox)
public:
    PROPERTY(std::u16string, Mask)
    PROPERTY(editboxes::MaskKind, MaskKind)
    PROPERTY(bool, IsCaseSensitive)
    /// Takes letters in the wrong case, and writes them as the mask has them.
    PROPERTY(bool, IsCaseAutoCorrected)
    /// One character, which nobody can type.
    PROPERTY(std::u16string, PromptChar)
    PROPERTY(MaskPromptVisibility, PromptVisibility)
    /// The text without prompts. A value that doesn't fit the mask stays until somebody types another.
    PROPERTY(std::u16string, MatchedText)
    /// Whether the text is complete.
    READ_ONLY_PROPERTY(bool, IsMatched)
    Event<MaskedTextBox&, std::nullptr_t>& IsMatchedChanged() { return isMatchedChanged; }

protected:
    void OnConstructed() override;
    void OnGotFocus(platform::RoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;
    /// The text without prompts.
    Value ValueToWriteBack(const platform::DependencyProperty& property, Value value) const override;

private:
    /// But for an edit, what is shown follows from MatchedText.
    enum class Reason { Value, Focus, Text };
    struct Span {
        int start = 0;
        int length = 0;
    };
    struct Edited {
        std::u16string text;
        int caret;
    };

    /// Several changes of the mask in a row count as one.
    void OnMaskChanged();
    void OnPromptVisibilityChanged() { Refresh(Reason::Value); }
    void OnMatchedTextChanged();
    bool IsFromSource() const;
    void ReadMask();
    void KeepValue(const std::u16string& value);

    void Refresh(Reason reason);
    /// What was typed goes to the first free place, behind the mask's own characters.
    Edited PlaceTypedCharacter() const;
    /// The mask's own characters alone are nobody's value.
    std::u16string ValueOf(const MaskMatchResult& result) const;
    /// MatchedText may have been set to something else than the mask allows.
    bool DoesValueFit() const;
    /// Whether the edit leaves nothing that fits, or costs what stood behind it.
    bool IsRefused(const MaskMatchResult& result, const Edited& edited, bool isTyped) const;
    bool CostsWhatIsBehind(const MaskMatchResult& result, const Edited& edited) const;
    /// Up to the first prompt.
    int FilledLength(std::u16string_view text) const;
    /// What is selected gives way one by one where all of it at once would cost what is behind. None where that doesn't
    /// help.
    std::optional<std::pair<MaskMatchResult, Span>> TypeOverSelection() const;
    int CaretAfter(const Edited& edited, const MaskMatchResult& result, Reason reason, bool isTyped) const;
    void Show(const std::u16string& text, Span selected);
    bool ArePromptsVisible() const;
    char16_t Prompt() const;

    std::optional<MaskRegexCode> code;
    bool isMaskRead = false;
    int maskVersion = 0;
    std::u16string shownText;
    /// Before the edit that is under way.
    Span formerSelection;
    bool isUpdating = false;
    std::vector<Subscription> subscriptions;
    Event<MaskedTextBox&, std::nullptr_t> isMatchedChanged;
};

}  // namespace veltramond::editboxes

ENUMERATION(veltramond::editboxes::MaskKind, u"MaskKind", {u"Regex", 0}, {u"Wildcard", 1})
ENUMERATION(veltramond::editboxes::MaskPromptVisibility, u"MaskPromptVisibility", {u"FocusedOnly", 0}, {u"Always", 1},
            {u"Never", 2})
