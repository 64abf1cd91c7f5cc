/*
 * Holds the text of the box against a mask and keeps what is shown, perhaps with prompts, apart
 * from the value in MatchedText. Changes of text, value, mask and focus lead to Refresh, which
 * reads the mask if necessary, works out what an edit meant and matches it. It then either puts
 * the former text back or shows the result and keeps its value. shownText and formerSelection
 * describe the box before the edit, and the rules for refusing and for the caret compare with
 * them, so they must stay untouched until those have run. isUpdating marks the box's own changes,
 * which its handlers ignore.
 */
#include "veltramond/editboxes/mask/masked_text_box.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/platform/windows/core_dispatcher.h"
#include "veltramond/text/lexing/regex/regex_node.h"

#include <algorithm>
#include <ranges>
#include <tuple>
#include <utility>

namespace veltramond::editboxes {

using platform::Affects;

static constexpr char16_t Bullet = u'\u2022';

DEFINE_PROPERTY(MaskedTextBox, Mask, u"", Affects::Nothing, &MaskedTextBox::OnMaskChanged)
DEFINE_PROPERTY(MaskedTextBox, MaskKind, MaskKind::Regex, Affects::Nothing, &MaskedTextBox::OnMaskChanged)
DEFINE_PROPERTY(MaskedTextBox, IsCaseSensitive, false, Affects::Nothing, &MaskedTextBox::OnMaskChanged)
DEFINE_PROPERTY(MaskedTextBox, IsCaseAutoCorrected, false, Affects::Nothing, &MaskedTextBox::OnMaskChanged)
DEFINE_PROPERTY(MaskedTextBox, PromptChar, std::u16string(1, Bullet), Affects::Nothing, &MaskedTextBox::OnMaskChanged)
DEFINE_PROPERTY(MaskedTextBox, PromptVisibility, MaskPromptVisibility::FocusedOnly, Affects::Nothing,
                &MaskedTextBox::OnPromptVisibilityChanged)
DEFINE_PROPERTY(MaskedTextBox, MatchedText, u"", Affects::Nothing, &MaskedTextBox::OnMatchedTextChanged)
DEFINE_READ_ONLY_PROPERTY(MaskedTextBox, IsMatched, false, Affects::Nothing,
                          [](MaskedTextBox& box) { box.isMatchedChanged.Raise(box, nullptr); })

void MaskedTextBox::OnConstructed() {
    TextBox::OnConstructed();
    // Refresh relies on this still being the selection from before the edit when TextChanging
    // arrives.
    subscriptions.push_back(SelectionChanged().Subscribe([this](auto&, auto) {
        formerSelection = {SelectionStart(), SelectionLength()};
    }));
    subscriptions.push_back(TextChanging().Subscribe([this](auto&, auto) {
        if (isUpdating) return;
        // What the source of a binding has is not held against what stood there before.
        if (!IsFromSource()) return Refresh(Reason::Text);
        KeepValue(Text());
        Refresh(Reason::Value);
    }));
}

void MaskedTextBox::OnGotFocus(platform::RoutedEventArgs& arguments) {
    TextBox::OnGotFocus(arguments);
    if (PromptVisibility() == MaskPromptVisibility::FocusedOnly) Refresh(Reason::Focus);
}

void MaskedTextBox::OnLostFocus(platform::RoutedEventArgs& arguments) {
    TextBox::OnLostFocus(arguments);
    if (PromptVisibility() == MaskPromptVisibility::FocusedOnly) Refresh(Reason::Focus);
}

bool MaskedTextBox::ArePromptsVisible() const {
    if (PromptVisibility() == MaskPromptVisibility::Always) return true;
    return PromptVisibility() == MaskPromptVisibility::FocusedOnly && FocusState() != platform::FocusState::Unfocused;
}

char16_t MaskedTextBox::Prompt() const {
    auto text = PromptChar();
    return text.empty() ? Bullet : text.front();
}

// --- The mask

void MaskedTextBox::OnMaskChanged() {
    code.reset();
    isMaskRead = false;
    // When several properties of the mask change in a row, each raises the version and only the
    // last queued call refreshes. A Refresh that comes sooner reads the new mask by itself.
    auto read = [this, version = ++maskVersion] {
        if (version != maskVersion) return;
        Refresh(Reason::Value);
    };
    Dispatcher()->RunAsync(platform::CoreDispatcherPriority::Low, read, RefTo(this)).Forget();
}

void MaskedTextBox::ReadMask() {
    // Set before anything can fail, so that an empty or invalid mask is not read again at each
    // Refresh. code stays empty then, and Refresh lets any text through.
    if (std::exchange(isMaskRead, true)) return;
    auto mask = MaskKind() == MaskKind::Wildcard ? WildcardToRegexPattern(Mask()) : Mask();
    if (mask.empty()) return;
    // Correcting the case wins over being case sensitive if both are set.
    auto caseSensitivity = IsCaseAutoCorrected() ? CaseSensitivity::AutoCorrect
                           : IsCaseSensitive()   ? CaseSensitivity::Sensitive
                                                 : CaseSensitivity::Insensitive;
    try {
        code.emplace(MaskRegexParser::ParsePattern(mask, caseSensitivity), caseSensitivity, Prompt());
    } catch (const text::InvalidRegexPatternException&) {
        // Somebody may still be writing it.
    }
}

// --- The text

Value MaskedTextBox::ValueToWriteBack(const platform::DependencyProperty& property, Value value) const {
    // The text shown can contain prompts, so a binding of Text gets the value instead.
    return property == TextProperty() ? Value(MatchedText()) : value;
}

bool MaskedTextBox::IsFromSource() const {
    auto binding = GetBindingExpression(TextProperty());
    return binding && binding->IsTransferring();
}

void MaskedTextBox::OnMatchedTextChanged() {
    if (!isUpdating) Refresh(Reason::Value);
}

void MaskedTextBox::KeepValue(const std::u16string& value) {
    base::Temporarily updating(isUpdating, true);
    ChangeValue(MatchedTextProperty(), value);
}

void MaskedTextBox::Refresh(Reason reason) {
    ReadMask();
    if (!code) {
        if (reason == Reason::Text) KeepValue(Text());
        Show(MatchedText(), {SelectionStart(), SelectionLength()});
        SetValue(IsMatchedProperty(), false);
        return;
    }
    bool hasPrompts = ArePromptsVisible();
    // A caret one further on with nothing selected counts as typing, also if the character
    // replaced a selection or was a paste of just one.
    bool isTyped = reason == Reason::Text && SelectionLength() == 0 && SelectionStart() == formerSelection.start + 1;
    Edited edited = hasPrompts && isTyped ? PlaceTypedCharacter() : Edited{Text(), SelectionStart()};
    // Without an edit the value is the starting point, since the text shown may contain prompts.
    if (reason != Reason::Text) edited.text = MatchedText();
    int added = reason == Reason::Text && !isTyped ? SelectionStart() - formerSelection.start : 0;
    // With \(\d{3}\) and only its parentheses and prompts shown, pasting "(123)" at 1 would double
    // the parenthesis. The five added characters fill the mask alone, so they become the whole
    // text, with the caret at 5.
    if (added > 0 && ValueOf(code->Match(shownText, hasPrompts)).empty()) {
        // Where nothing is filled in, what fills the whole mask by itself is all of the text.
        auto whole = Text().substr(formerSelection.start, added);
        auto inserted = std::u16string(shownText).replace(formerSelection.start, formerSelection.length, whole);
        auto match = code->Match(whole, false);
        bool isWhole = match.isMatch && !match.isPartialMatch && match.matchedText.size() == whole.size();
        if (isWhole && inserted == Text()) edited = {whole, added};
    }
    auto result = code->Match(edited.text, hasPrompts);
    Span selected;
    if (reason == Reason::Text && IsRefused(result, edited, isTyped)) {
        auto overwritten = isTyped ? TypeOverSelection() : std::nullopt;
        // Returns early, so the value and IsMatched stay as they were before the edit.
        if (!overwritten) return Show(shownText, formerSelection);
        std::tie(result, selected) = *overwritten;
    } else {
        int caret = CaretAfter(edited, result, reason, isTyped);
        // A selection survives only if the caret does not have to move.
        selected = {caret, caret == SelectionStart() ? SelectionLength() : 0};
    }
    // Has to be compared before Show, which overwrites shownText.
    bool isEdited = reason == Reason::Text && result.EditableText() != shownText;
    Show(result.EditableText(), selected);
    // Focus only makes prompts come and go; the value and IsMatched do not depend on it.
    if (reason == Reason::Focus) return;
    // A value that does not fit stays until somebody types another.
    if (isEdited || DoesValueFit()) KeepValue(ValueOf(result));
    SetValue(IsMatchedProperty(), result.isMatch && !result.isPartialMatch);
}

std::u16string MaskedTextBox::ValueOf(const MaskMatchResult& result) const {
    int length = static_cast<int>(result.matchedText.size());
    auto isOwn = [&](int offset) { return std::ranges::binary_search(result.literalOffsets, offset); };
    // With prompts visible, a text made only of the mask's own characters, or of none, counts as
    // empty. Without prompts such characters are taken as typed.
    bool isTyped = !ArePromptsVisible() || !std::ranges::all_of(std::views::iota(0, length), isOwn);
    if (!isTyped) return {};
    // The mask may have written the last characters itself.
    return result.isPartialMatch ? result.matchedText : result.EditableText();
}

// Used when a typed character in place of the whole selection was refused: it then replaces just
// one character. With "(123)" all selected, a typed "4" skips the parenthesis, gives "(423)" and
// leaves the three characters behind it selected. Answers nothing if the selection holds only the
// mask's own characters.
std::optional<std::pair<MaskMatchResult, MaskedTextBox::Span>> MaskedTextBox::TypeOverSelection() const {
    auto literals = code->Match(shownText, ArePromptsVisible()).literalOffsets;
    auto [start, length] = formerSelection;
    for (; length > 0 && std::ranges::binary_search(literals, start); --length) ++start;
    if (length == 0) return std::nullopt;
    auto text = shownText;
    text[start] = Text()[formerSelection.start];
    auto result = code->Match(text, ArePromptsVisible());
    // Whatever the mask drops here would be lost, so the character is refused instead.
    if (static_cast<int>(result.matchedText.size()) < FilledLength(text)) return std::nullopt;
    return std::pair(std::move(result), Span{start + 1, length - 1});
}

// The value must come back unchanged, though it may be only a beginning. A letter whose case the
// mask corrects makes it not fit.
bool MaskedTextBox::DoesValueFit() const {
    auto text = MatchedText();
    return code->Match(text, false).matchedText == text;
}

// Works out where a typed character belongs. With \(\d{3}\) and no digits yet, a "4" typed at 0
// goes behind the parenthesis and uses up one prompt, and the caret goes to 2.
MaskedTextBox::Edited MaskedTextBox::PlaceTypedCharacter() const {
    std::u16string text = Text();
    size_t place = formerSelection.start;
    char16_t typed = text[place];
    // A character typed further back among the prompts moves up to the first of them. What stood
    // behind it is then dropped, since Match makes the prompts anew.
    std::u16string before = text.substr(0, std::min(place, text.find(Prompt())));
    std::u16string after = before.size() == place ? text.substr(place + 1) : u"";

    auto rest = code->Match(before, true);
    // If the typed character is the very one the mask wants next, it is taken as that one and
    // nothing is written ahead of it.
    if (rest.matchedText.size() == before.size() && !rest.promptText.starts_with(typed)) {
        for (char16_t unit : rest.promptText) {
            if (!std::ranges::binary_search(rest.literalOffsets, static_cast<int>(before.size()))) break;
            before += unit;
            // The mask's character has just been written in front, so the copy behind the caret
            // must go or it would stand there twice.
            if (after.starts_with(unit)) after.erase(0, 1);
        }
    }
    if (after.starts_with(Prompt())) after.erase(0, 1);
    int caret = static_cast<int>(before.size()) + 1;
    return {before + typed + after, caret};
}

// Without a prompt find answers npos, and min falls back to the whole length.
int MaskedTextBox::FilledLength(std::u16string_view text) const {
    return static_cast<int>(ArePromptsVisible() ? std::min(text.size(), text.find(Prompt())) : text.size());
}

// Whether the edit would lose characters behind the caret that somebody typed. It matters only if
// the mask did not take everything up to the first prompt.
bool MaskedTextBox::CostsWhatIsBehind(const MaskMatchResult& result, const Edited& edited) const {
    int length = FilledLength(edited.text);
    if (static_cast<int>(result.matchedText.size()) >= length) return false;
    // The mask writes its own characters again.
    auto literals = code->Match(shownText, ArePromptsVisible()).literalOffsets;
    int end = FilledLength(shownText);
    // What stands behind the caret also ended the former text, so it is looked up there by
    // counting back from the end. With \d\d/\d\d, taking the "2" out of "12/34" leaves three
    // characters behind the caret; the slash is the mask's own, the "3" is not, so the answer is
    // true.
    for (int offset = end - (length - edited.caret); offset < end; ++offset) {
        if (!std::ranges::binary_search(literals, offset)) return true;
    }
    return false;
}

bool MaskedTextBox::IsRefused(const MaskMatchResult& result, const Edited& edited, bool isTyped) const {
    int filledLength = FilledLength(edited.text);
    int former = formerSelection.start;
    // Deleting the first character backwards may leave a text that the mask does not take at all;
    // that is allowed as long as nothing typed behind it is lost.
    bool isFirstDeleted = former == 1 && SelectionStart() == 0 && SelectionLength() == 0;
    if (!result.isMatch) return filledLength > 0 && (!isFirstDeleted || CostsWhatIsBehind(result, edited));
    // A program gives the whole text, wherever the caret stands.
    if (FocusState() == platform::FocusState::Unfocused) return false;
    bool isInserted = isTyped && formerSelection.length == 0;
    // Behind the mask's own characters there must be a free place, or room for one more.
    bool isPlaceTaken = edited.caret > former + 1 && edited.caret <= FilledLength(shownText);
    // With \d\d/\d\d and "12/34", a "5" typed at 2 is moved behind the slash, to a caret of 4. The
    // result "12/53" is no longer than before and would push out the "4", so it is refused.
    if (isInserted && isPlaceTaken && result.EditableText().size() <= shownText.size()) return true;
    int valueLength = DoesValueFit() ? static_cast<int>(MatchedText().size()) : FilledLength(shownText);
    // Shorter counts only if something filled in remains behind the former caret; deleting at the
    // end is no cut.
    bool isShorter = static_cast<int>(result.matchedText.size()) < valueLength && filledLength > former;
    bool isCut = isShorter && (isInserted || !result.matchedText.empty());
    bool isCutHere = static_cast<int>(result.matchedText.size()) == former;
    return isCut && (isInserted || isCutHere || CostsWhatIsBehind(result, edited));
}

int MaskedTextBox::CaretAfter(const Edited& edited, const MaskMatchResult& result, Reason reason, bool isTyped) const {
    auto text = result.EditableText();
    int length = static_cast<int>(text.size());
    int caret = std::min(edited.caret, length);
    if (reason == Reason::Value) return caret;
    if (reason == Reason::Text && !isTyped && caret < length) {
        // In "(123)" deleting the last parenthesis gives "(123", and the mask adds it again. The
        // caret stays at 4; the loop below would carry it back to 5, and deleting backwards would
        // never get any further.
        auto shorter = text;
        // A deleted character that the mask has put back: the caret moves over it.
        if (shorter.erase(caret, 1) == edited.text) return caret;
    }
    size_t former = formerSelection.start;
    // The mask did not take the typed character and the prompt is still there, so the caret waits
    // in front of it.
    bool isDropped = isTyped && text == shownText && former < text.size() && text[former] == Prompt();
    if (isDropped) return formerSelection.start;
    while (std::ranges::binary_search(result.literalOffsets, caret)) caret++;
    return std::min(caret, length);
}

// Every text the box displays for itself goes through here, so that shownText stays in step with
// it.
void MaskedTextBox::Show(const std::u16string& text, Span selected) {
    base::Temporarily updating(isUpdating, true);
    shownText = text;
    // Prompts are no news for the source of a binding.
    auto binding = GetBindingExpression(TextProperty());
    binding ? binding->Correct(text) : ChangeValue(TextProperty(), text);
    // Comes after the text, since the positions refer to the new one.
    Select(selected.start, selected.length);
}

}  // namespace veltramond::editboxes
