#pragma once

#include "veltramond/text/model/ordering.h"

namespace veltramond::text {

/// Names a kind of text, such as a comment, whatever it looks like on the screen. The key is the identity: two types with
/// one key are the same, whoever made them.
class IClassificationType {
    INTERFACE(IClassificationType)
public:
    virtual ~IClassificationType() = default;
    virtual const std::u16string& Key() const = 0;
    /// What people read in a list of styles.
    virtual const std::u16string& Description() const = 0;

    friend bool operator==(const IClassificationType& left, const IClassificationType& right) {
        return left.Key() == right.Key();
    }
};

class ClassificationType : public base::Object, public IClassificationType, public IKeyedObject {
    CLASS(ClassificationType, base::Object)
public:
    explicit ClassificationType(std::u16string key) : key(std::move(key)), description(this->key) {}
    ClassificationType(std::u16string key, std::u16string description)
        : key(std::move(key)), description(std::move(description)) {}

    const std::u16string& Key() const override { return key; }
    const std::u16string& Description() const override { return description; }
    std::u16string ToString() const;

private:
    std::u16string key;
    std::u16string description;
};

/// The types that most languages share.
class ClassificationTypes {
public:
    using Type = base::Ref<IClassificationType>;

    static const Type& Comment();
    static const Type& CompilerError();
    static const Type& Identifier();
    static const Type& Keyword();
    static const Type& Number();
    static const Type& OtherError();
    static const Type& PreprocessorKeyword();
    static const Type& ReadOnlyRegion();
    static const Type& String();
    static const Type& SyntaxError();
    static const Type& Warning();
};

}  // namespace veltramond::text
