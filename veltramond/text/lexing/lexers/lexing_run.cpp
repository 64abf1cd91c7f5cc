/*
 * Reads a text token by token while keeping track of the open scopes. Next looks for a match at
 * the current offset, moves offset and position behind it, and then opens or closes a scope if the
 * match calls for that. The chains of scopes come from the session, and the innermost node decides
 * the state, which in turn decides what is looked for. SkipUnmatched relies on the outcome of the
 * preceding Next and does nothing after a token that was matched.
 */
#include "veltramond/text/lexing/lexers/lexing_run.h"

#include <algorithm>
#include <utility>

namespace veltramond::text {

using Flags = MergableLexerFlags;

LexingRun::LexingRun(base::Ref<LexingSession> session, LexerText& text, int32_t offset, const TextPosition& position,
                     const LexicalScopeStateNode* scopeState)
    : session(std::move(session)), text(text), offset(offset), position(position) {
    GoTo(scopeState);
}

void LexingRun::GoTo(const LexicalScopeStateNode* value) {
    scopeState = value;
    state = value ? &value->State() : &session->DefaultState();
}

Token LexingRun::Next() {
    hasLeftLanguage = false;
    // Refers to the program itself, so the token still names the state it was read in after
    // StartScope or EndScope has moved on.
    const StateProgram& current = *state;
    if (offset >= text.Length())
        return Token(offset, 0, position, position, Flags::None, current.state,
                     {*current.state, TokenIdProviderBase::DocumentEnd});

    text.GoTo(offset, position);
    Found found = Find();
    TextPosition start = position;
    // Without a line feed only the character grows: from character 4 at offset 10, a token that
    // ends at offset 13 ends at character 7.
    TextPosition end =
        found.mayHoldLineFeed ? text.PositionAt(found.end) : TextPosition{start.line, start.character + found.end - offset};
    int32_t startOffset = offset;
    offset = found.end;
    position = end;

    Flags flags = found.type == MatchType::LooseMatch ? Flags::LooseMatch : Flags::None;
    // Reset before the scope is handled, because StartScope and EndScope may set it again for the
    // token that follows.
    bool isFirstOfLanguage = std::exchange(hasEnteredLanguage, false);
    if (found.startedScope) {
        const auto& pattern = found.startedScope->rememberedPattern;
        flags = flags | StartScope(*found.startedScope, pattern ? text.FindText(*pattern, found.end) : std::u16string());
    } else if (found.endedScope) {
        Flags ending = EndScope(*found.endedScope);
        flags = flags | ending;
        bool isLeft = ending != Flags::ScopeStateTransitionStart && state->lexer != current.lexer;
        // A language that ends with its very first token has had none of its own.
        hasLeftLanguage = isLeft && !isFirstOfLanguage;
        if (isLeft) isFirstOfLanguage = false;
        if (ending == Flags::ScopeStateTransitionEnd) {
            // The parent language reads the end again as its own text. If it spans offsets 40 to
            // 49, this token covers it, yet the next one also begins at 40. The same end is not
            // found forever, since the chain has already lost the ended scope.
            offset = startOffset;
            position = start;
        }
    }
    if (isFirstOfLanguage) flags = flags | Flags::LanguageStart;
    return Token(startOffset, found.end - startOffset, start, end, flags, current.state, found.lexerData);
}

void LexingRun::SkipUnmatched(int32_t through) {
    if (!isUnmatched || !state->hasPatterns) return;
    auto canEnd = [](const LexicalScopeStateNode::Nodes& nodes, char16_t unit) {
        return std::any_of(nodes.begin(), nodes.end(), [unit](const LexicalScopeStateNode* node) {
            // Whether code will find an end cannot be told from one character, so such a scope
            // prevents any skipping.
            return node->Scope()->code || node->EndPatterns().CanStartWith(unit);
        });
    };
    int32_t end = offset;
    for (; end < std::min(through, text.Length()); ++end) {
        char16_t unit = text.At(end);
        // Only the character is advanced below, so passing a line feed would leave the line number
        // wrong.
        if (unit == u'\n' || state->patterns.CanStartWith(unit)) break;
        if (scopeState && (canEnd(scopeState->OuterEnds(), unit) || canEnd(scopeState->OwnEnds(), unit))) break;
    }
    position.character += end - offset;
    offset = end;
}

LexingRun::Found LexingRun::Find() {
    Found found;
    isUnmatched = false;
    // The order sets the precedence. Ends that belong to other lexers beat the state's tokens, so
    // a child language cannot swallow its own end; ends of the state's own lexer are tried only
    // when no token matches.
    if (scopeState && FindEnd(scopeState->OuterEnds(), found)) return found;
    if (state->hasPatterns ? FindInState(found) : FindInCode(found)) return found;
    if (scopeState && FindEnd(scopeState->OwnEnds(), found)) return found;
    isUnmatched = true;
    found.type = MatchType::LooseMatch;
    found.lexerData = state->defaultToken;
    found.end = offset + 1;
    return found;
}

bool LexingRun::FindInState(Found& found) {
    auto match = state->patterns.MatchNext(text);
    if (!match.pattern) return false;
    Accept(match, found);
    found.startedScope = match.pattern->startedScope;
    return true;
}

bool LexingRun::FindInCode(Found& found) {
    for (const ScopeProgram* scope : state->childScopes) {
        if (!scope->code) continue;
        ITextBufferReader& reader = text.Reader();
        if (!Accept(scope->code->IsScopeStart(reader), reader, found)) continue;
        found.startedScope = scope;
        return true;
    }
    ITextBufferReader& reader = text.Reader();
    return Accept(state->lexer->GetNextToken(reader, *state->state), reader, found);
}

bool LexingRun::FindEnd(const LexicalScopeStateNode::Nodes& nodes, Found& found) {
    for (const LexicalScopeStateNode* node : nodes) {
        const ScopeProgram& scope = *node->Scope();
        if (auto match = node->EndPatterns().MatchNext(text); match.pattern) {
            Accept(match, found);
        } else {
            if (!scope.code) continue;
            ITextBufferReader& reader = text.Reader();
            if (!Accept(scope.code->IsScopeEnd(reader), reader, found)) continue;
        }
        found.endedScope = node;
        return true;
    }
    return false;
}

void LexingRun::Accept(const LexicalPatternList::Match& match, Found& found) {
    found.type = match.type;
    found.lexerData = match.pattern->lexerData;
    found.end = match.end;
    found.mayHoldLineFeed = match.pattern->mayHoldLineFeed;
}

bool LexingRun::Accept(const MergableLexerResult& result, const ITextBufferReader& reader, Found& found) {
    // Code that reports a match without moving the reader is ignored, or Next could return empty
    // tokens at one offset without end.
    if (!result || reader.Offset() <= offset) return false;
    found.type = result.matchType;
    found.lexerData = result.lexerData;
    found.end = reader.Offset();
    return true;
}

MergableLexerFlags LexingRun::StartScope(const ScopeProgram& scope, std::u16string remembered) {
    const StateProgram* former = state;
    // A state with a transition is replaced by the child's state, but under the same scope, whose
    // end then closes the child language. If the child cannot be reached, the scope opens as an
    // ordinary one.
    const StateProgram* child = scope.state->transition ? session->ChildState(*scope.state->transition) : nullptr;
    GoTo(session->Enter(scopeState, &scope, child ? *child : *scope.state, std::move(remembered)));
    if (!child) return Flags::ScopeStart;
    hasEnteredLanguage = state->lexer != former->lexer;
    return Flags::DirectStateTransition;
}

MergableLexerFlags LexingRun::EndScope(const LexicalScopeStateNode& ended) {
    const StateProgram* former = state;
    const ScopeProgram& scope = *ended.Scope();
    // The ended scope need not be the innermost; those still open inside it are dropped with it.
    GoTo(ended.Parent());
    if (!scope.state) return Flags::ScopeStateTransitionEnd;
    const StateProgram* child = scope.transition ? session->ChildState(*scope.transition) : nullptr;
    if (!child) return Flags::ScopeEnd;
    // The child language takes the place of the ended scope under the same parent. The remembered
    // text is passed on for the end patterns of the child's scope.
    GoTo(session->Enter(scopeState, scope.transition->childScope, *child, ended.Remembered()));
    hasEnteredLanguage = state->lexer != former->lexer;
    return Flags::ScopeStateTransitionStart;
}

}  // namespace veltramond::text
