#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/text/model/ordering.h"

#include <string>

namespace veltramond::editor {

class OutliningNode;

/// A kind of region that can be folded, such as "CurlyBraces". A language sets its definitions up once; then any thread may
/// read them.
class OutliningNodeDefinition : public Object, public text::IKeyedObject {
    CLASS(OutliningNodeDefinition, Object)
public:
    /// An empty key is an ArgumentNullException. Regions of one kind end each other: the key tells the kinds apart.
    explicit OutliningNodeDefinition(std::u16string key);

    const std::u16string& Key() const override { return key; }

    /// What is shown in place of a folded region. Nothing means "...".
    virtual std::u16string GetCollapsedContent(const OutliningNode& node) const;
    const std::u16string& DefaultCollapsedContent() const { return defaultCollapsedContent; }
    void SetDefaultCollapsedContent(std::u16string value) { defaultCollapsedContent = std::move(value); }

    /// Whether something in the text ends the region. Others reach to where the next one begins.
    bool HasEndDelimiter() const { return hasEndDelimiter; }
    void SetHasEndDelimiter(bool value) { hasEndDelimiter = value; }
    /// Whether the user can fold the region. Others only give it a structure.
    bool IsCollapsible() const { return isCollapsible; }
    void SetIsCollapsible(bool value) { isCollapsible = value; }
    /// Whether the region is folded when its text is opened.
    bool IsDefaultCollapsed() const { return isDefaultCollapsed; }
    void SetIsDefaultCollapsed(bool value) { isDefaultCollapsed = value; }
    /// Whether the region is folded where only definitions are to be seen.
    bool IsImplementation() const { return isImplementation; }
    void SetIsImplementation(bool value) { isImplementation = value; }

    std::u16string ToString() const;

private:
    std::u16string key;
    std::u16string defaultCollapsedContent;
    bool hasEndDelimiter = true;
    bool isCollapsible = true;
    bool isDefaultCollapsed = false;
    bool isImplementation = false;
};

}  // namespace veltramond::editor
