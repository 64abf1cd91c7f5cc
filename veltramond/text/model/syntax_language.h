#pragma once

#include "veltramond/text/model/ordering.h"
#include "veltramond/text/model/service_locator.h"

#include <string>

namespace veltramond::text {

/// A language as documents see it: a name and services (lexer, parser, commenter, ...) that whoever needs them looks up. One
/// object serves all documents of the language and lives as long as any of them. Every language has a word break finder.
class SyntaxLanguage : public ServiceLocator, public IKeyedObject {
    CLASS(SyntaxLanguage, ServiceLocator)
public:
    explicit SyntaxLanguage(std::u16string key);

    /// The name of the language.
    const std::u16string& Key() const override { return key; }

    /// A new language for documents without one.
    static base::Ref<SyntaxLanguage> PlainText();

protected:
    void SetKey(std::u16string value) { key = std::move(value); }

private:
    std::u16string key;
};

class PlainTextSyntaxLanguage final : public SyntaxLanguage {
    CLASS(PlainTextSyntaxLanguage, SyntaxLanguage)
public:
    PlainTextSyntaxLanguage();
};

}  // namespace veltramond::text
