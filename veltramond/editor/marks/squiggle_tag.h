#pragma once

#include "veltramond/editor/popups/content_provider.h"
#include "veltramond/text/model/classification_type.h"

namespace veltramond::editor {

/// Draws a wavy line below its text: something is wrong there.
class ISquiggleTag {
    INTERFACE(ISquiggleTag)
public:
    virtual ~ISquiggleTag() = default;
    /// Its style has the colour of the line. Null for red.
    virtual const Ref<text::IClassificationType>& ClassificationType() const = 0;
    virtual void SetClassificationType(Ref<text::IClassificationType> value) = 0;
    /// What a tip says about it; null for no tip.
    virtual const Ref<IContentProvider>& ContentProvider() const = 0;
    virtual void SetContentProvider(Ref<IContentProvider> value) = 0;
};

class SquiggleTag final : public Object, public ISquiggleTag {
    CLASS(SquiggleTag, Object)
public:
    explicit SquiggleTag(Ref<text::IClassificationType> classificationType = nullptr,
                         Ref<IContentProvider> contentProvider = nullptr)
        : classificationType(std::move(classificationType)), contentProvider(std::move(contentProvider)) {}

    const Ref<text::IClassificationType>& ClassificationType() const override { return classificationType; }
    void SetClassificationType(Ref<text::IClassificationType> value) override { classificationType = std::move(value); }
    const Ref<IContentProvider>& ContentProvider() const override { return contentProvider; }
    void SetContentProvider(Ref<IContentProvider> value) override { contentProvider = std::move(value); }

private:
    Ref<text::IClassificationType> classificationType;
    Ref<IContentProvider> contentProvider;
};

}  // namespace veltramond::editor
