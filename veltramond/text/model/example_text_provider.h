#pragma once

#include "veltramond/base/object.h"
#include "veltramond/base/type.h"

#include <string>

namespace veltramond::text {

/// A service with a sample of a language: the text of a new document, or of a preview of its colours.
class IExampleTextProvider {
    INTERFACE(IExampleTextProvider)
public:
    virtual ~IExampleTextProvider() = default;
    virtual const std::u16string& ExampleText() const = 0;
};

class ExampleTextProvider final : public base::Object, public IExampleTextProvider {
    CLASS(ExampleTextProvider, base::Object)
public:
    explicit ExampleTextProvider(std::u16string exampleText) : exampleText(std::move(exampleText)) {}

    const std::u16string& ExampleText() const override { return exampleText; }

private:
    std::u16string exampleText;
};

}  // namespace veltramond::text
