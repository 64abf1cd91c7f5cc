/*
 * Decides what Xerces may read when a document names another file. A name is made an absolute
 * path, and the file is opened only if it lies in the folder given at construction; everything
 * else reads as empty.
 */
#include "languages/web/xml/xml_folder_resolver.h"

#include "base/unicode.h"

#include <algorithm>
#include <xercesc/framework/LocalFileInputSource.hpp>
#include <xercesc/framework/MemBufInputSource.hpp>
#include <xercesc/util/PlatformUtils.hpp>
#include <xercesc/util/XMLResourceIdentifier.hpp>

namespace veltramond::languages::xml {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view FileScheme = "file://";

std::string WithoutScheme(std::string name) {
    if (name.starts_with(FileScheme)) name.erase(0, FileScheme.size());
    return name;
}

// Compares whole parts of the paths: /a/bc is not inside /a/b, though the text begins alike. Both
// paths must be canonical.
bool IsInside(const fs::path& file, const fs::path& folder) {
    return std::mismatch(folder.begin(), folder.end(), file.begin(), file.end()).first == folder.end();
}

}  // namespace

FolderResolver::FolderResolver(fs::path folderPath) {
    // If the folder cannot be resolved, it stays empty and no file is opened.
    std::error_code error;
    if (!folderPath.empty()) folder = fs::canonical(folderPath, error);
}

xercesc::InputSource* FolderResolver::resolveEntity(xercesc::XMLResourceIdentifier* resource) {
    auto toPath = [](const XMLCh* text) { return fs::path(WithoutScheme(text ? base::ToUtf8(text) : std::string())); };
    fs::path name = toPath(resource->getSystemId());
    std::error_code error;
    if (!folder.empty() && !name.empty()) {
        // Names are relative to the file that holds them, or else to the folder.
        fs::path base = toPath(resource->getBaseURI()).parent_path();
        // Resolves links and ".." before the test, and fails for files that do not exist.
        fs::path file = fs::canonical(base.is_absolute() ? base / name : folder / name, error);
        if (!error && IsInside(file, folder) && fs::is_regular_file(file, error))
            return new xercesc::LocalFileInputSource(base::FromUtf8(file.string()).c_str());
    }
    // With null instead, Xerces would open the name by itself.
    static constexpr XMLByte Nothing = 0;
    return new xercesc::MemBufInputSource(&Nothing, 0, resource->getSystemId() ? resource->getSystemId() : u"");
}

void StartXerces() {
    struct Started {
        Started() { xercesc::XMLPlatformUtils::Initialize(); }
    };
    // Never ended: threads may still read when the process goes.
    static Started started;
}

}  // namespace veltramond::languages::xml
