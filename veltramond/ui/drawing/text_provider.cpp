/*
 * Hands a layout its text and translates positions between that text and the source. One provider
 * holds a string that may be a piece of a longer text; the other wraps a provider and weaves a
 * placeholder character for each spacer into its text. The wrapping one shifts positions by the
 * number of spacers in front of them.
 */
#include "veltramond/ui/drawing/text_provider.h"

#include "veltramond/base/errors.h"

#include <algorithm>

namespace veltramond::ui {

using enum TextProviderTranslateModes;

std::u16string StringTextProvider::GetSubstring(int characterIndex, int length) const {
    return text.substr(static_cast<size_t>(characterIndex), static_cast<size_t>(length));
}

int StringTextProvider::Translate(int characterIndex, TextProviderTranslateModes mode) const {
    bool isToSource = Has(mode, ToSourceText);
    int indexHere = isToSource ? characterIndex : characterIndex - startCharacterIndex;
    // The bounds are those of this piece: with a start of 100 and five characters, source position
    // 102 becomes 2, and 105 throws.
    if (indexHere < 0 || indexHere >= Length()) throw base::ArgumentOutOfRangeException(u"characterIndex");
    return isToSource ? characterIndex + startCharacterIndex : indexHere;
}

SpacerTextProvider::SpacerTextProvider(Ref<const ITextProvider> wrappedProvider, std::vector<TextSpacer> spacers)
    : wrappedProvider(std::move(wrappedProvider)), spacers(std::move(spacers)) {
    if (!this->wrappedProvider) throw base::ArgumentNullException(u"wrappedProvider");
    // The binary searches and the early break below need this order.
    std::ranges::stable_sort(this->spacers, {}, &TextSpacer::characterIndex);
}

std::u16string SpacerTextProvider::GetSubstring(int characterIndex, int length) const {
    if (spacers.empty()) return wrappedProvider->GetSubstring(characterIndex, length);

    std::u16string text;
    int position = characterIndex;
    int end = characterIndex + length;
    // Counts the spacers in front of the range. With spacers at 2 and 5 in "ab_cd_ef", four
    // characters from 3 start with passed at 1, read "cd" from 2 of the wrapped text, add the
    // spacer and read "e" from 4.
    int passed = static_cast<int>(std::ranges::lower_bound(spacers, characterIndex, {}, &TextSpacer::characterIndex) -
                                  spacers.begin());
    while (position < end) {
        bool hasSpacer = passed < static_cast<int>(spacers.size());
        int stop = hasSpacer ? std::min(end, spacers[static_cast<size_t>(passed)].characterIndex) : end;
        if (position < stop) {
            text += wrappedProvider->GetSubstring(position - passed, stop - position);
            position = stop;
        } else {
            text += SpacerText;
            ++position;
            ++passed;
        }
    }
    return text;
}

int SpacerTextProvider::Translate(int characterIndex, TextProviderTranslateModes mode) const {
    if (Has(mode, ToSourceText)) {
        auto next = std::ranges::lower_bound(spacers, characterIndex, {}, &TextSpacer::characterIndex);
        // Behind a spacer, which stands for hidden text, the source goes on behind that text.
        bool isBehindSpacer = next != spacers.begin() && std::prev(next)->characterIndex == characterIndex - 1;
        int index = characterIndex - static_cast<int>(next - spacers.begin());
        return wrappedProvider->Translate(index, isBehindSpacer ? ToSourceText | PositiveTracking : ToSourceText);
    }
    if (spacers.empty()) return wrappedProvider->Translate(characterIndex, FromSourceText);

    int index = wrappedProvider->Translate(characterIndex, FromSourceText | PositiveTracking);
    bool isVisible = index >= 0;
    if (!isVisible) index = ~index;
    // A visible character stands behind the spacers at its place, a hidden one in front of them.
    for (const TextSpacer& spacer : spacers) {
        // Spacer positions count the spacers before them, so they compare with the index as
        // shifted so far. With spacers at 2 and 5, a visible 2 becomes 3 and a hidden 2 stays, on
        // the spacer.
        if (spacer.characterIndex >= index + (isVisible ? 1 : 0)) break;
        ++index;
    }
    return index;
}

}  // namespace veltramond::ui
