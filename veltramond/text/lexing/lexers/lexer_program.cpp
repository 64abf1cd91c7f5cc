/*
 * Turns a lexer's states, scopes and pattern groups into the tables that running lexers read. The
 * constructor hands the lexer to a Compiler, which makes the programs of the states, then those of
 * scopes and transitions, then reads the pattern groups, and at last builds the pattern lists over
 * one shared partition of characters. That order matters: a start pattern points to the scope it
 * opens, and the partition needs the character classes of the whole lexer. A group that cannot be
 * read leaves its failure in the list it was meant for, and compiling goes on.
 */
#include "veltramond/text/lexing/lexers/lexer_program.h"

#include "veltramond/text/lexing/lexers/dynamic_lexer.h"
#include "veltramond/text/lexing/regex/regex_parser.h"
#include "veltramond/text/model/string_resources.h"

#include <algorithm>
#include <map>

namespace veltramond::text {
namespace {

// An empty pattern counts as blank too, since all_of holds for no characters. Callers take a blank
// pattern as one that was not given.
bool IsBlank(std::u16string_view pattern) {
    return std::all_of(pattern.begin(), pattern.end(), base::IsWhiteSpace);
}

/// Reads a pattern. When it cannot be read, the message says where it stands.
RegexNode Parse(std::u16string_view pattern, CaseSensitivity caseSensitivity, const IRegexMacroMap* macros,
                SRName failureMessage, std::u16string_view ownerKey) {
    try {
        return RegexParser::ParseDefinition(pattern, caseSensitivity, macros);
    } catch (const InvalidRegexPatternException& failure) {
        // The parser's message comes first, then the owner's key and the pattern. A failure that
        // comes out of a macro can pass here again for the pattern that names the macro, and then
        // gains one more such text. The exception caught goes along as the cause.
        throw InvalidRegexPatternException(failure.Message() + u"\n" + SR::GetString(failureMessage, {ownerKey, pattern}),
                                           std::current_exception());
    }
}

/// The macros of a lexer. Each is read when the first pattern names it.
class Macros final : public IRegexMacroMap {
public:
    explicit Macros(const DynamicLexer& lexer) : lexer(lexer) {}

    /// {Remembered} means something in the end of a scope only.
    void SetIsInEnd(bool value) { isInEnd = value; }

    // The lexer's own macros are looked up first, so one that is called Remembered hides the
    // built-in node. Null means that the name is unknown.
    const RegexNode* GetRegexNodeForMacro(std::u16string_view key) const override {
        auto macro = lexer.LexicalMacros().Find(key);
        if (!macro) return isInEnd && key == u"Remembered" ? &remembered : nullptr;
        // The entry is made before the macro is parsed, because parsing may come back here for the
        // macros named inside. With A = {B} and B = {A}, reading A leaves an empty place, reading
        // B asks for A, and gets null. Such nested calls may insert into the map; its iterators
        // stay valid.
        auto [place, isNew] = nodes.try_emplace(macro.get());
        // A macro that leads back to itself meets the empty place that it left, and is unknown there.
        if (!isNew) return place->second.get();
        try {
            place->second = std::make_unique<RegexNode>(Parse(macro->Pattern(), CaseSensitivity::Sensitive, this,
                                                              SRName::ExInvalidDynamicLexicalMacroRegex, macro->Key()));
        } catch (...) {
            // If the empty place stayed, later patterns would hear that the macro is unknown, and
            // not why it cannot be read.
            nodes.erase(macro.get());
            throw;
        }
        return place->second.get();
    }

private:
    const DynamicLexer& lexer;
    const RegexNode remembered{RegexNode::Kind::Remembered};
    bool isInEnd = false;
    // Mutable because the lookup is const and yet fills it. The parser gets plain pointers to
    // these nodes, which the map owns.
    mutable std::map<const DynamicLexicalMacro*, std::unique_ptr<RegexNode>> nodes;
};

}  // namespace

/// What a pattern, or a state without a matching one, says of its tokens.
class LexerProgram::PatternOrigin final : public TokenOrigin {
public:
    explicit PatternOrigin(const DynamicLexicalState& state)
        : key(state.DefaultTokenKey()), classificationType(state.DefaultClassificationType()), state(&state) {}
    PatternOrigin(const DynamicLexicalPatternGroup& group, std::u16string autoCaseCorrectText)
        : autoCaseCorrectText(std::move(autoCaseCorrectText)), state(group.LexicalState()), scope(group.LexicalScope()) {
        const DynamicLexicalState* owner = group.LexicalState();
        // What the group gives wins over the defaults of its state. A key that is given but empty
        // still counts as given; only a missing one falls back, and without a state it becomes
        // empty.
        key = group.TokenKey() ? *group.TokenKey() : owner ? owner->DefaultTokenKey() : std::u16string();
        classificationType = group.ClassificationType();
        if (!classificationType && owner) classificationType = owner->DefaultClassificationType();
    }

    std::u16string_view TokenKey(int32_t) const override { return key; }
    const LexicalState* DeclaringLexicalState() const override { return state; }
    const LexicalScope* DeclaringLexicalScope() const override { return scope; }
    const base::Ref<IClassificationType>& TokenClassificationType() const override { return classificationType; }
    std::u16string_view AutoCaseCorrectText() const override { return autoCaseCorrectText; }

private:
    // A copy, so the view that TokenKey returns holds as long as this origin, whatever becomes of
    // the group.
    std::u16string key;
    std::u16string autoCaseCorrectText;
    base::Ref<IClassificationType> classificationType;
    // Plain pointers that keep nothing alive; the program holds references to the states and
    // scopes that it compiled.
    const LexicalState* state;
    const LexicalScope* scope = nullptr;
};

// Needed only while the program is constructed. It writes straight into the program and keeps for
// itself what serves to link the parts: the macros, and the way from a scope to its program.
class LexerProgram::Compiler {
public:
    Compiler(LexerProgram& result, const MergableLexerBase& lexer) : result(result), lexer(lexer) {
        if (auto dynamicLexer = dynamic_cast<const DynamicLexer*>(&lexer)) macros.emplace(*dynamicLexer);
    }

    void Compile() {
        for (const auto& state : lexer.LexicalStates()) AddState(*state);
        // The default state may be missing from the lexer's list. If it was there, AddState finds
        // it and does nothing.
        if (const LexicalState* state = lexer.DefaultLexicalState()) {
            AddState(*state);
            result.defaultState = result.statesByObject[state];
        }
        // All scopes exist before the patterns that start them.
        for (StateProgram& state : result.states) {
            // No state is added from here on, so the loops over the states can hold references
            // while scopes are still being added.
            for (const auto& scope : state.state->LexicalScopes()) AddScope(*scope, &state, state);
            state.transition = CompileTransition(state.state->Transition(), state);
        }
        for (StateProgram& state : result.states) AddPatterns(state);
        BuildPatterns();
    }

private:
    void AddState(const LexicalState& state) {
        auto [place, isNew] = result.statesByObject.try_emplace(&state);
        if (!isNew) return;
        StateProgram& program = result.states.emplace_back();
        place->second = &program;
        program.state = &state;
        program.lexer = &lexer;
        result.described.push_back(state.shared_from_this());
        if (auto dynamicState = dynamic_cast<const DynamicLexicalState*>(&state)) {
            program.hasPatterns = true;
            program.defaultToken = {result.origins.emplace_back(*dynamicState), state.DefaultTokenId()};
        } else {
            // A state without patterns is itself the origin of its default token; one with
            // patterns has an origin stored in the program.
            program.defaultToken = {state, state.DefaultTokenId()};
        }
    }

    /// The scope of a child language belongs to no state. Its end is written in the state that hands over.
    const ScopeProgram* AddScope(const LexicalScope& scope, const StateProgram* state, const StateProgram& writtenIn) {
        // The first call for a scope decides its state and where it is written; later calls just
        // return the program. It is in the map before its transition is compiled, since that may
        // lead through other scopes back to this one. Such a caller gets a program that is not yet
        // filled, and may keep only its address.
        auto [place, isNew] = scopes.try_emplace(&scope);
        if (!isNew) return place->second;
        ScopeProgram& program = result.scopes.emplace_back();
        place->second = &program;
        program.scope = &scope;
        program.state = state;
        program.isAncestorEndScopeCheckEnabled = scope.IsAncestorEndScopeCheckEnabled();
        program.transition = CompileTransition(scope.Transition(), writtenIn);
        result.described.push_back(scope.shared_from_this());
        program.code = dynamic_cast<const ProgrammaticLexicalScope*>(&scope);
        if (auto dynamicScope = dynamic_cast<const DynamicLexicalScope*>(&scope)) AddEnd(program, *dynamicScope, writtenIn);
        return &program;
    }

    void AddEnd(ScopeProgram& program, const DynamicLexicalScope& scope, const StateProgram& writtenIn) {
        if (macros) macros->SetIsInEnd(true);
        if (scope.EndLexicalPatternGroup())
            AddGroup(program.endPatterns, *scope.EndLexicalPatternGroup(), nullptr, writtenIn);
        // Switched off before the remembered pattern is read: that one finds the text in the
        // scope's start, so {Remembered} has no meaning in it.
        if (macros) macros->SetIsInEnd(false);
        if (IsBlank(scope.RememberedPattern())) return;
        try {
            program.rememberedPattern.emplace(Parse(scope.RememberedPattern(), CaseSensitivity::Sensitive,
                                                    macros ? &*macros : nullptr,
                                                    SRName::ExInvalidDynamicLexicalPatternGroupRegex, u"RememberedPattern"));
        } catch (const InvalidRegexPatternException&) {
            // The end depends on what this pattern finds, so the failure goes to the end patterns
            // and leaves the scope's start usable.
            program.endPatterns.SetFailure(std::current_exception());
        }
    }

    std::optional<TransitionProgram> CompileTransition(const base::Ref<LexicalStateTransition>& transition,
                                                       const StateProgram& writtenIn) {
        if (!transition) return std::nullopt;
        const auto& scope = transition->ChildLexicalScope();
        // A transition without a child scope is kept, with null for its end. The null state marks
        // the scope as that of a child language.
        return TransitionProgram{transition, scope ? AddScope(*scope, nullptr, writtenIn) : nullptr};
    }

    void AddPatterns(StateProgram& state) {
        for (const LexicalState* child : state.state->ChildLexicalStates()) {
            for (const auto& scope : child->LexicalScopes()) {
                auto place = scopes.find(scope.get());
                // A child state need not be among the lexer's own states. Its scopes then have no
                // program, and cannot be started from here.
                if (place == scopes.end()) continue;
                // Noted even when the scope has no start patterns, as when code finds its start.
                state.childScopes.push_back(place->second);
                auto dynamicScope = dynamic_cast<const DynamicLexicalScope*>(scope.get());
                if (dynamicScope && dynamicScope->StartLexicalPatternGroup())
                    AddGroup(state.patterns, *dynamicScope->StartLexicalPatternGroup(), place->second, state);
            }
        }
        if (auto dynamicState = dynamic_cast<const DynamicLexicalState*>(state.state))
            for (const auto& group : dynamicState->LexicalPatternGroups()) AddGroup(state.patterns, *group, nullptr, state);
    }

    /// A group that cannot be read makes those fail who come to it, and nobody else.
    void AddGroup(LexicalPatternList& list, const DynamicLexicalPatternGroup& group, const ScopeProgram* startedScope,
                  const StateProgram& writtenIn) {
        try {
            ReadGroup(list, group, startedScope, writtenIn);
        } catch (const InvalidRegexPatternException&) {
            // Patterns of the group that were added before the failing one stay in the list.
            list.SetFailure(std::current_exception());
        }
    }

    void ReadGroup(LexicalPatternList& list, const DynamicLexicalPatternGroup& group, const ScopeProgram* startedScope,
                   const StateProgram& writtenIn) {
        const DynamicLexicalState* state = group.LexicalState();
        const IRegexMacroMap* known = macros ? &*macros : nullptr;
        // Resolved against the state that the group is written in, which for the end of a child
        // language is the state that hands over. The cast gives null when that state is not
        // described by patterns.
        CaseSensitivity caseSensitivity =
            group.CaseSensitivityResolved(dynamic_cast<const DynamicLexicalState*>(writtenIn.state));
        std::u16string groupKey = group.TokenKey().value_or(std::u16string());
        auto parse = [&](std::u16string_view pattern, SRName failureMessage) {
            return Parse(pattern, caseSensitivity, known, failureMessage, groupKey);
        };

        // The parts are joined as trees: alternatives in one of them do not reach into the others.
        std::vector<RegexNode> before;
        if (!IsBlank(group.LookBehindPattern()))
            before.push_back(RegexNode::LookBehind(
                parse(group.LookBehindPattern(), SRName::ExInvalidDynamicLexicalPatternGroupLookBehindRegex)));
        std::vector<RegexNode> behind;
        if (!IsBlank(group.LookAheadPattern()))
            behind.push_back(RegexNode::LookAhead(
                parse(group.LookAheadPattern(), SRName::ExInvalidDynamicLexicalPatternGroupLookAheadRegex)));

        bool isExplicit = group.PatternType() == DynamicLexicalPatternType::Explicit;
        // Only a positive id of the group counts. With 0 in the group and 7 as the state's
        // default, its tokens get 7; without a state the group's id stays as it is.
        int32_t tokenId = group.TokenId() > 0 || !state ? group.TokenId() : state->DefaultTokenId();
        const PatternOrigin* origin = nullptr;
        for (const auto& pattern : group.Patterns()) {
            // Look-behind, pattern and look-ahead follow each other in this order. With neither
            // look-around there is a single part, which is added without a concatenation around
            // it. An explicit pattern is taken literally, so macros and operators mean nothing in
            // it.
            std::vector<RegexNode> parts = before;
            parts.push_back(isExplicit ? RegexNode::Text(pattern->Pattern(), caseSensitivity)
                                       : parse(pattern->Pattern(), SRName::ExInvalidDynamicLexicalPatternGroupRegex));
            parts.insert(parts.end(), behind.begin(), behind.end());

            LexicalPattern& added = list.Add(parts.size() == 1 ? parts.front() : RegexNode::Concatenation(parts));
            if (caseSensitivity == CaseSensitivity::AutoCorrect) added.exactText = pattern->Pattern();
            // Only the text to be corrected differs from pattern to pattern.
            if (!origin || isExplicit) origin = &result.origins.emplace_back(group, isExplicit ? pattern->Pattern() : u"");
            // Three regular expressions in a group share one origin, while three explicit patterns
            // get one each.
            added.lexerData = {*origin, tokenId};
            added.startedScope = startedScope;
        }
    }

    // Takes two passes, because the partition has to know the classes of all lists before the
    // first list is built on it. A pattern added after the first pass would use classes that the
    // partition does not account for.
    void BuildPatterns() {
        CharClassTable classes;
        for (StateProgram& state : result.states) state.patterns.CollectClasses(classes);
        for (ScopeProgram& scope : result.scopes) scope.endPatterns.CollectClasses(classes);
        result.partition.emplace(classes);
        for (StateProgram& state : result.states) state.patterns.Build(classes, *result.partition);
        for (ScopeProgram& scope : result.scopes) scope.endPatterns.Build(classes, *result.partition);
    }

    LexerProgram& result;
    const MergableLexerBase& lexer;
    std::optional<Macros> macros;
    std::unordered_map<const LexicalScope*, ScopeProgram*> scopes;
};

LexerProgram::LexerProgram(const MergableLexerBase& lexer) {
    Compiler(*this, lexer).Compile();
}

// Defined here because destroying the origins needs the complete PatternOrigin, which the header
// only declares.
LexerProgram::~LexerProgram() = default;

const StateProgram* LexerProgram::Find(const LexicalState* state) const {
    auto place = statesByObject.find(state);
    return place == statesByObject.end() ? nullptr : place->second;
}

}  // namespace veltramond::text
