#pragma once

#include "veltramond/base/value.h"
#include "veltramond/text/lexing/tagging/token_tagger.h"
#include "veltramond/text/model/code_document.h"

#include <algorithm>
#include <concepts>
#include <functional>
#include <vector>

namespace veltramond::text {

/// A service through which a language says which taggers its documents have. Whoever needs tags asks for them here.
class ICodeDocumentTaggerProvider {
    INTERFACE(ICodeDocumentTaggerProvider)
public:
    virtual ~ICodeDocumentTaggerProvider() = default;
    virtual std::vector<const base::Type*> TagTypes() const = 0;
    /// A tagger that is an ITagger for the tag type, or null when the provider has none. It may have been asked for before.
    virtual base::Ref<Tagger> GetTagger(const base::Type& tagType, const base::Ref<CodeDocument>& document) const = 0;
};

/// Offers taggers of one class. With a singleton key, a document has one of them, kept among its properties under that key
/// until it closes; without, each request makes a new one.
template <class TaggerClass>
class CodeDocumentTaggerProvider : public base::Object, public ICodeDocumentTaggerProvider {
    CLASS(CodeDocumentTaggerProvider, base::Object)
public:
    using Factory = std::function<base::Ref<TaggerClass>(const base::Ref<CodeDocument>&)>;

    explicit CodeDocumentTaggerProvider(base::Value singletonKey = nullptr, Factory factory = MakeTagger)
        : singletonKey(std::move(singletonKey)), factory(std::move(factory)) {
        static_assert(TaggerClass::TagTypes::template ArePublishedBy<TaggerClass>,
                      "TagTypes lists a type for which the class is no ITagger.");
    }

    std::vector<const base::Type*> TagTypes() const override { return TaggerClass::TagTypes::Types(); }

    base::Ref<Tagger> GetTagger(const base::Type& tagType, const base::Ref<CodeDocument>& document) const override {
        auto types = TagTypes();
        if (std::find(types.begin(), types.end(), &tagType) == types.end()) return nullptr;
        if (singletonKey.IsNull()) return factory(document);
        return document->Properties().GetOrCreateSingleton(singletonKey,
                                                           [&]() -> base::Ref<Tagger> { return factory(document); });
    }

private:
    static base::Ref<TaggerClass> MakeTagger(const base::Ref<CodeDocument>& document) {
        return base::Make<TaggerClass>(document);
    }

    base::Value singletonKey;
    Factory factory;
};

/// The key of a document's one token tagger, whatever its class.
inline base::Value TokenTaggerKey() {
    return &base::TypeOf<ITagger<ITokenTag>>();
}

/// Offers the token tagger. Whoever is asked first makes it.
template <std::derived_from<TokenTagger> TaggerClass = TokenTagger>
class TokenTaggerProvider : public CodeDocumentTaggerProvider<TaggerClass> {
    CLASS(TokenTaggerProvider, CodeDocumentTaggerProvider<TaggerClass>)
    using Base = CodeDocumentTaggerProvider<TaggerClass>;

public:
    TokenTaggerProvider() : Base(TokenTaggerKey()) {}
    explicit TokenTaggerProvider(typename Base::Factory factory) : Base(TokenTaggerKey(), std::move(factory)) {}
};

}  // namespace veltramond::text
