/*
 * Holds the editable parts of a lexer and reports their changes upward. Patterns point to their
 * group, and groups to the state or scope that holds them. These are plain pointers, set when a
 * part is put in and cleared when it is taken out or its holder is destroyed. A change follows
 * them to the state, if there is one; a part that belongs to nothing can be changed freely.
 */
#include "veltramond/text/lexing/lexers/dynamic_lexer.h"

#include "veltramond/text/model/classification_type.h"
#include "veltramond/text/model/string_resources.h"

namespace veltramond::text {

void DynamicLexicalPattern::SetPattern(std::u16string value) {
    pattern = std::move(value);
    if (lexicalPatternGroup) lexicalPatternGroup->Invalidate();
}

std::u16string DynamicLexicalPattern::ToString() const {
    return u"DynamicLexicalPattern{" + pattern + u"}";
}

DynamicLexicalPatternCollection::~DynamicLexicalPatternCollection() {
    // Patterns are counted references and can outlive the group. Without this they would keep a
    // pointer to a destroyed one.
    for (const auto& pattern : *this) pattern->lexicalPatternGroup = nullptr;
}

void DynamicLexicalPatternCollection::OnItemAdded(int32_t index, const base::Ref<DynamicLexicalPattern>& pattern) {
    // The pointer is set first, so whatever the base class does afterwards finds the pattern with
    // its group.
    pattern->lexicalPatternGroup = &owner;
    owner.Invalidate();
    SimpleObservableCollection::OnItemAdded(index, pattern);
}

void DynamicLexicalPatternCollection::OnItemRemoved(int32_t index, const base::Ref<DynamicLexicalPattern>& pattern) {
    // A pattern that has meanwhile been added to another group points there, and that pointer must
    // stay.
    if (pattern->lexicalPatternGroup == &owner) pattern->lexicalPatternGroup = nullptr;
    owner.Invalidate();
    SimpleObservableCollection::OnItemRemoved(index, pattern);
}

DynamicLexicalPatternGroup::DynamicLexicalPatternGroup(DynamicLexicalPatternType patternType,
                                                       std::optional<std::u16string> tokenKey,
                                                       base::Ref<IClassificationType> classificationType)
    : patternType(patternType),
      tokenKey(std::move(tokenKey)),
      classificationType(std::move(classificationType)),
      patterns(*this) {}

void DynamicLexicalPatternGroup::SetPatternType(DynamicLexicalPatternType value) {
    patternType = value;
    Invalidate();
}

void DynamicLexicalPatternGroup::SetCaseSensitivity(std::optional<text::CaseSensitivity> value) {
    // Checked before the assignment, so a refused value leaves the group as it was.
    if (patternType == DynamicLexicalPatternType::Regex && value == text::CaseSensitivity::AutoCorrect)
        throw base::ArgumentException(u"value", SR::GetString(SRName::ExAutoCorrectNotPermittedWithRegex));
    caseSensitivity = value;
    Invalidate();
}

// The group's own value wins, then that of the state it belongs to, then that of the state passed
// in; without any state the result is Insensitive. Auto-correction is inherited by explicit
// patterns only: in an AutoCorrect state, a Regex group without its own value gets Insensitive and
// an Explicit one AutoCorrect.
CaseSensitivity DynamicLexicalPatternGroup::CaseSensitivityResolved(const DynamicLexicalState* writtenIn) const {
    if (caseSensitivity) return *caseSensitivity;
    const DynamicLexicalState* state = LexicalState() ? LexicalState() : writtenIn;
    if (!state) return text::CaseSensitivity::Insensitive;
    bool canCorrect = patternType == DynamicLexicalPatternType::Explicit;
    bool corrects = state->DefaultCaseSensitivity() == text::CaseSensitivity::AutoCorrect;
    return corrects && !canCorrect ? text::CaseSensitivity::Insensitive : state->DefaultCaseSensitivity();
}

void DynamicLexicalPatternGroup::SetLookAheadPattern(std::u16string value) {
    lookAheadPattern = std::move(value);
    Invalidate();
}

void DynamicLexicalPatternGroup::SetLookBehindPattern(std::u16string value) {
    lookBehindPattern = std::move(value);
    Invalidate();
}

void DynamicLexicalPatternGroup::SetTokenId(int32_t value) {
    tokenId = value;
    Invalidate();
}

void DynamicLexicalPatternGroup::SetClassificationType(base::Ref<IClassificationType> value) {
    classificationType = std::move(value);
    Invalidate();
}

// A group in a state's collection knows its state directly, while the start or end group of a
// scope finds it through the scope. The result is null when there is neither, or when the scope's
// state is of another type.
DynamicLexicalState* DynamicLexicalPatternGroup::LexicalState() const {
    if (lexicalState) return lexicalState;
    return lexicalScope ? dynamic_cast<DynamicLexicalState*>(lexicalScope->LexicalState()) : nullptr;
}

std::u16string DynamicLexicalPatternGroup::ToString() const {
    return u"DynamicLexicalPatternGroup{Key='" + key + u"'}";
}

void DynamicLexicalPatternGroup::Invalidate() {
    if (DynamicLexicalState* state = LexicalState()) state->Invalidate();
}

DynamicLexicalPatternGroupCollection::~DynamicLexicalPatternGroupCollection() {
    for (const auto& group : *this) group->lexicalState = nullptr;
}

void DynamicLexicalPatternGroupCollection::OnItemAdded(int32_t index, const base::Ref<DynamicLexicalPatternGroup>& group) {
    group->lexicalState = &owner;
    owner.Invalidate();
    KeyedObservableCollection::OnItemAdded(index, group);
}

void DynamicLexicalPatternGroupCollection::OnItemRemoved(int32_t index, const base::Ref<DynamicLexicalPatternGroup>& group) {
    // As with patterns, a group that now belongs to another state keeps its pointer.
    if (group->lexicalState == &owner) group->lexicalState = nullptr;
    owner.Invalidate();
    KeyedObservableCollection::OnItemRemoved(index, group);
}

DynamicLexicalScope::~DynamicLexicalScope() {
    // The groups may live on elsewhere. One that has been given to another scope since then is
    // left alone.
    for (const auto& group : {startGroup, endGroup})
        if (group && group->lexicalScope == this) group->lexicalScope = nullptr;
}

void DynamicLexicalScope::SetRememberedPattern(std::u16string value) {
    rememberedPattern = std::move(value);
    Invalidate();
}

void DynamicLexicalScope::Replace(base::Ref<DynamicLexicalPatternGroup>& group,
                                  base::Ref<DynamicLexicalPatternGroup> value) {
    // Letting go of the old group comes before taking the new one, so passing the same group again
    // ends with its pointer set. The new value may be null, which just empties the place.
    if (group && group->lexicalScope == this) group->lexicalScope = nullptr;
    group = std::move(value);
    if (group) group->lexicalScope = this;
    Invalidate();
}

void DynamicLexicalState::SetDefaultCaseSensitivity(text::CaseSensitivity value) {
    defaultCaseSensitivity = value;
    Invalidate();
}

void DynamicLexicalState::SetDefaultClassificationType(base::Ref<IClassificationType> value) {
    defaultClassificationType = std::move(value);
    Invalidate();
}

std::u16string DynamicLexicalMacro::ToString() const {
    return u"DynamicLexicalMacro{Key='" + key + u"'}";
}

DynamicLexer::DynamicLexer() {
    // A new lexer has this state from the start, so it can be used, or extended, without choosing
    // a default first.
    auto state = base::Make<DynamicLexicalState>(u"Default");
    LexicalStates().Add(state);
    SetDefaultLexicalState(state);
}

DynamicLexicalState* DynamicLexer::DefaultLexicalState() const {
    // The cast relies on the setter below, which takes only a DynamicLexicalState. Code that sets
    // the default through the base class must keep to that type too.
    return static_cast<DynamicLexicalState*>(MergableLexerBase::DefaultLexicalState());
}

void DynamicLexer::SetDefaultLexicalState(base::Ref<DynamicLexicalState> value) {
    MergableLexerBase::SetDefaultLexicalState(std::move(value));
    Invalidate();
}

DynamicLexicalState* DynamicLexer::FindLexicalState(std::u16string_view key) const {
    // Unlike the default state, a state in the collection may be of another type, and then the
    // result is null. The pointer returned doesn't keep the state alive.
    return dynamic_cast<DynamicLexicalState*>(LexicalStates().Find(key).get());
}

}  // namespace veltramond::text
