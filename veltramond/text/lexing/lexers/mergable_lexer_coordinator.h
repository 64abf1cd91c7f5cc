#pragma once

#include "veltramond/text/lexing/lexers/mergable_lexer.h"

#include <deque>
#include <memory>
#include <unordered_map>
#include <vector>

namespace veltramond::text {

/// Gives the tokens of a text one by one, whatever languages it holds. Parsers read through it; each has its own, and it
/// belongs to one thread. Its tokens are valid as long as it lives.
class MergableLexerCoordinator {
public:
    /// Begins at the reader's offset in the lexer's default state. The reader must outlive the coordinator.
    MergableLexerCoordinator(ITextBufferReader& reader, base::Ref<IMergableLexer> rootLexer);
    ~MergableLexerCoordinator();
    MergableLexerCoordinator(const MergableLexerCoordinator&) = delete;

    /// The next token; the reader moves to its end. At the end of the text, a token of no length with the id
    /// TokenIdProviderBase::DocumentEnd.
    Token GetNextToken();

    /// Begins to look ahead: once Pop ends that, the tokens read meanwhile come again. Look-aheads nest. The reader is not
    /// moved back; whoever needs that pushes and pops the reader, too.
    void Push();
    /// False when no look-ahead is open.
    bool Pop();

    using LanguageMappings = std::unordered_map<const IMergableLexer*, base::Ref<SyntaxLanguage>>;
    /// The language of each lexer that the text of a language can reach.
    static LanguageMappings GetChildLexerLanguageMappings(const base::Ref<SyntaxLanguage>& rootLanguage);

private:
    struct Reading;

    ITextBufferReader& reader;
    std::unique_ptr<Reading> reading;
    /// Tokens read while looking ahead, and how many of them each open look-ahead has read; the innermost is the last.
    std::deque<Token> lookAheadTokens;
    std::vector<size_t> lookAheadIndices;
};

}  // namespace veltramond::text
