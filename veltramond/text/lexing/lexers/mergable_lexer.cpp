/*
 * Compiles a lexer's description on demand and keeps the result until a change drops it. A Batch
 * holds the lock throughout, so other threads cannot compile a half-made change, and the program
 * is dropped once, at the end.
 */
#include "veltramond/text/lexing/lexers/mergable_lexer.h"

#include "veltramond/base/log.h"
#include "veltramond/text/lexing/lexers/lexer_program.h"

namespace veltramond::text {

MergableLexerResult MergableLexerBase::GetNextToken(ITextBufferReader&, const LexicalState&) const {
    // The reader stays where it is, so LexingRun takes this as no match.
    return {};
}

std::vector<base::Ref<LexicalStateTransition>> MergableLexerBase::GetAllLexicalStateTransitions() const {
    return lexicalStates.GetAllLexicalStateTransitions();
}

base::Ref<const LexerProgram> MergableLexerBase::Program() const {
    if (auto known = program.Load()) return known;
    std::lock_guard guard(describing);
    // Another thread may have compiled it while this one waited.
    auto compiled = program.Load();
    if (!compiled) {
        compiled = base::Make<LexerProgram>(*this);
        program.Store(compiled);
    }
    return compiled;
}

void MergableLexerBase::Invalidate() {
    std::lock_guard guard(describing);
    if (batchLevel == 0) program.Store(nullptr);
}

void MergableLexerBase::OnChanged() {
    changed.Raise(*this, {});
}

MergableLexerBase::Batch::Batch(base::Ref<MergableLexerBase> lexer) : lexer(std::move(lexer)) {
    this->lexer->describing.lock();
    ++this->lexer->batchLevel;
}

MergableLexerBase::Batch::~Batch() {
    bool isOutermost = --lexer->batchLevel == 0;
    if (isOutermost) lexer->program.Store(nullptr);
    lexer->describing.unlock();
    // Listeners are called after unlocking, and only for the outermost batch.
    if (!isOutermost) return;
    try {
        lexer->OnChanged();
    } catch (...) {
        base::Log(u"A listener to changes of a lexer", std::current_exception());
    }
}

}  // namespace veltramond::text
