/*
 * Serves tokens one at a time from a single lexing run and keeps those read during a look-ahead,
 * so that they can come again. GetNextToken takes a kept token when there is one and asks the run
 * only past them. Push and Pop merely open and close counts into the kept tokens.
 */
#include "veltramond/text/lexing/lexers/mergable_lexer_coordinator.h"

#include "veltramond/text/lexing/lexers/lexing_run.h"
#include "veltramond/text/model/syntax_language.h"

namespace veltramond::text {

struct MergableLexerCoordinator::Reading {
    Reading(ITextBufferReader& reader, base::Ref<IMergableLexer> rootLexer)
        : text(reader), run(base::Make<LexingSession>(std::move(rootLexer)), text, reader.Offset(), reader.Position()) {}

    // Must stay declared before the run, which is built from it: members are initialised in the
    // order of their declaration.
    LexerText text;
    LexingRun run;
};

MergableLexerCoordinator::MergableLexerCoordinator(ITextBufferReader& reader, base::Ref<IMergableLexer> rootLexer)
    : reader(reader) {
    if (!rootLexer) throw base::ArgumentNullException(u"rootLexer");
    reading = std::make_unique<Reading>(reader, std::move(rootLexer));
}

MergableLexerCoordinator::~MergableLexerCoordinator() = default;

Token MergableLexerCoordinator::GetNextToken() {
    // Advances the innermost look-ahead alone. After Push, two reads and Pop, the outer count
    // still stands before those two tokens.
    size_t known = lookAheadIndices.empty() ? 0 : lookAheadIndices.back()++;
    if (known < lookAheadTokens.size()) {
        Token token = lookAheadTokens[known];
        // Tokens are dropped only when no look-ahead is open, since the open counts are positions
        // from the front.
        if (lookAheadIndices.empty()) lookAheadTokens.pop_front();
        if (reader.Offset() < token.EndOffset()) reader.SetOffset(token.EndOffset());
        return token;
    }
    Token token = reading->run.Next();
    if (!lookAheadIndices.empty()) lookAheadTokens.push_back(token);
    if (reader.Offset() != token.EndOffset()) reader.SetOffset(token.EndOffset());
    return token;
}

void MergableLexerCoordinator::Push() {
    lookAheadIndices.push_back(lookAheadIndices.empty() ? 0 : lookAheadIndices.back());
}

bool MergableLexerCoordinator::Pop() {
    if (lookAheadIndices.empty()) return false;
    lookAheadIndices.pop_back();
    return true;
}

MergableLexerCoordinator::LanguageMappings MergableLexerCoordinator::GetChildLexerLanguageMappings(
    const base::Ref<SyntaxLanguage>& rootLanguage) {
    if (!rootLanguage) throw base::ArgumentNullException(u"rootLanguage");
    LanguageMappings result;
    std::vector<base::Ref<SyntaxLanguage>> pending = {rootLanguage};
    while (!pending.empty()) {
        auto language = std::move(pending.back());
        pending.pop_back();
        auto lexer = language->GetService<IMergableLexer>();
        // A lexer already in the result is not followed again, so languages that embed each other
        // cause no endless walk.
        if (!lexer || !result.try_emplace(lexer.get(), language).second) continue;
        for (const auto& transition : lexer->GetAllLexicalStateTransitions())
            if (auto child = transition->ChildLanguage()) pending.push_back(std::move(child));
    }
    return result;
}

}  // namespace veltramond::text
