/*
 * Ties a tagger to its document through a weak reference and ends that tie on closing.
 * Construction subscribes to language changes, such a change closes the tagger, and closing clears
 * the document, which in turn drops the subscription. The lock guards the document reference
 * alone, so that other threads may read it.
 */
#include "veltramond/text/lexing/tagging/tagger.h"

#include "veltramond/text/model/code_document.h"

namespace veltramond::text {

Tagger::Tagger(std::u16string key, std::vector<Ordering> orderings, const base::Ref<CodeDocument>& document,
               bool isForLanguage)
    : key(std::move(key)), orderings(std::move(orderings)), document(document), isForLanguage(isForLanguage) {
    if (!document) throw base::ArgumentNullException(u"document");
}

void Tagger::OnConstructed() {
    ListenToLanguage();
}

base::Ref<CodeDocument> Tagger::Document() const {
    std::lock_guard guard(documentLock);
    return document.lock();
}

void Tagger::ListenToLanguage() {
    auto current = Document();
    if (!isForLanguage || !current) {
        languageChanged = {};
        return;
    }
    // Before others ask for the tags of the new language.
    languageChanged = current->AddLanguageChangedEventHandler([this](auto&, auto&) { Close(); }, EventHandlerPriority::High);
}

void Tagger::ChangeDocument(const base::Ref<CodeDocument>& newDocument) {
    if (auto former = Document()) former->Properties().RemoveObject(*this);
    {
        std::lock_guard guard(documentLock);
        document = newDocument;
    }
    ListenToLanguage();
}

void Tagger::Close() {
    if (!isOpen) return;
    // The document may hold the last reference.
    auto self = RefTo(this);
    // Cleared before the notices go out, so that a handler that calls Close again returns at once.
    isOpen = false;
    OnClosed();
    closed.Raise(*this, {});
    ChangeDocument(nullptr);
}

}  // namespace veltramond::text
