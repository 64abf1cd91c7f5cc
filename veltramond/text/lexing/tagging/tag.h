#pragma once

#include "veltramond/base/object.h"
#include "veltramond/text/lexing/lexers/token.h"
#include "veltramond/text/model/classification_type.h"

namespace veltramond::text {

// A tag says something about a range of text. Each interface here is a tag type: taggers hand out tags of one type,
// consumers ask for one type. Other libraries declare further ones; all that a tag type needs is INTERFACE in its body.

/// Says what kind of text it is, whatever that looks like.
class IClassificationTag {
    INTERFACE(IClassificationTag)
public:
    virtual ~IClassificationTag() = default;
    /// Null when the text has no classification.
    virtual const base::Ref<IClassificationType>& ClassificationType() const = 0;
};

/// Says which token covers the text. The token is valid as long as the tag.
class ITokenTag {
    INTERFACE(ITokenTag)
public:
    virtual ~ITokenTag() = default;
    virtual const text::Token& Token() const = 0;
};

/// Says that edits may not change the text. An edge that is not included may be typed at.
class IReadOnlyRegionTag {
    INTERFACE(IReadOnlyRegionTag)
public:
    virtual ~IReadOnlyRegionTag() = default;
    virtual bool IncludeFirstEdge() const = 0;
    virtual bool IncludeLastEdge() const = 0;
    virtual bool IsReadOnly() const = 0;
};

class ClassificationTag : public base::Object, public IClassificationTag {
    CLASS(ClassificationTag, base::Object)
public:
    explicit ClassificationTag(base::Ref<IClassificationType> classificationType = nullptr)
        : classificationType(std::move(classificationType)) {}

    const base::Ref<IClassificationType>& ClassificationType() const override { return classificationType; }
    void SetClassificationType(base::Ref<IClassificationType> value) { classificationType = std::move(value); }

private:
    base::Ref<IClassificationType> classificationType;
};

/// What the token tagger makes of each token. The owner is the object that keeps the token valid.
class TokenClassificationTag final : public ClassificationTag, public ITokenTag {
    CLASS(TokenClassificationTag, ClassificationTag)
public:
    TokenClassificationTag(const text::Token& token, base::Ref<const base::Object> tokenOwner,
                           base::Ref<IClassificationType> classificationType)
        : ClassificationTag(std::move(classificationType)), token(token), tokenOwner(std::move(tokenOwner)) {}

    const text::Token& Token() const override { return token; }

private:
    text::Token token;
    base::Ref<const base::Object> tokenOwner;
};

class ReadOnlyRegionTag : public ClassificationTag, public IReadOnlyRegionTag {
    CLASS(ReadOnlyRegionTag, ClassificationTag)
public:
    ReadOnlyRegionTag() : ClassificationTag(ClassificationTypes::ReadOnlyRegion()) {}

    bool IncludeFirstEdge() const override { return includeFirstEdge; }
    void SetIncludeFirstEdge(bool value) { includeFirstEdge = value; }
    bool IncludeLastEdge() const override { return includeLastEdge; }
    void SetIncludeLastEdge(bool value) { includeLastEdge = value; }
    bool IsReadOnly() const override { return isReadOnly; }
    void SetIsReadOnly(bool value) { isReadOnly = value; }

private:
    bool includeFirstEdge = false;
    bool includeLastEdge = false;
    bool isReadOnly = true;
};

/// The name of the tag's class and its classification, for diagnosis.
std::u16string TagToString(const base::Object& tag);

}  // namespace veltramond::text
