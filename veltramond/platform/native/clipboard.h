#pragma once

#include "veltramond/platform/native/data_package.h"

namespace veltramond::platform {

/// What the user has copied, here or in another program.
class Clipboard {
public:
    /// Null when there is nothing that we understand.
    static base::Ref<DataPackageView> GetContent();
    /// None when there is no text.
    static base::Task<std::optional<std::u16string>> GetTextAsync();
    /// Null empties the clipboard. Answers whether the desktop has taken the content.
    static bool SetContent(const base::Ref<DataPackage>& package);
    /// The same for nothing but a text. An empty one leaves the clipboard as it is.
    static bool SetText(std::u16string text);
    /// Asks the desktop to keep the content after the program's end. It does so by itself where a clipboard manager runs.
    static void Flush() {}
};

}  // namespace veltramond::platform
