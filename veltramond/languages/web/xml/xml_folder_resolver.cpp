/*
 * Answers what the XML reader asks for with a file of one folder, with a built-in schema, or with
 * an empty text. The constructor settles the folder as a canonical path, and resolveEntity holds
 * the canonical path of each wanted file against it. It gives back a source in every case, because
 * Xerces would open the system id itself if it got null.
 */
#include "veltramond/languages/web/xml/xml_folder_resolver.h"

#include "veltramond/base/unicode.h"

#include <algorithm>
#include <memory>
#include <utility>
#include <xercesc/framework/LocalFileInputSource.hpp>
#include <xercesc/framework/MemBufInputSource.hpp>
#include <xercesc/util/PlatformUtils.hpp>
#include <xercesc/util/XMLResourceIdentifier.hpp>

namespace veltramond::languages::xml {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view FileScheme = "file://";

constexpr std::u16string_view XmlNamespace = u"http://www.w3.org/XML/1998/namespace";
/// Many schemas take it from an address.
constexpr std::string_view SchemaOfXmlNamespace =
    R"(<xs:schema xmlns:xs="http://www.w3.org/2001/XMLSchema" targetNamespace="http://www.w3.org/XML/1998/namespace">
  <xs:attribute name="lang">
    <xs:simpleType><xs:union memberTypes="xs:language">
      <xs:simpleType><xs:restriction base="xs:string"><xs:enumeration value=""/></xs:restriction></xs:simpleType>
    </xs:union></xs:simpleType>
  </xs:attribute>
  <xs:attribute name="space">
    <xs:simpleType><xs:restriction base="xs:NCName">
      <xs:enumeration value="default"/><xs:enumeration value="preserve"/>
    </xs:restriction></xs:simpleType>
  </xs:attribute>
  <xs:attribute name="base" type="xs:anyURI"/>
  <xs:attribute name="id" type="xs:ID"/>
  <xs:attributeGroup name="specialAttrs">
    <xs:attribute ref="xml:base"/><xs:attribute ref="xml:lang"/><xs:attribute ref="xml:space"/><xs:attribute ref="xml:id"/>
  </xs:attributeGroup>
</xs:schema>)";

std::string WithoutScheme(std::string name) {
    if (name.starts_with(FileScheme)) name.erase(0, FileScheme.size());
    return name;
}

// Compares whole parts of the paths, not characters: for the folder /a/b the file /a/b/c.xsd is
// inside, and /a/bc/c.xsd is not. Both paths must be canonical, since a ".." behind the folder
// would count as inside.
bool IsInside(const fs::path& file, const fs::path& folder) {
    return std::mismatch(folder.begin(), folder.end(), file.begin(), file.end()).first == folder.end();
}

}  // namespace

FolderResolver::FolderResolver(fs::path folderPath, std::function<bool(xercesc::InputSource&)> accepts)
    : accepts(std::move(accepts)) {
    // A folder that does not exist throws nothing here. The path stays empty, and then
    // resolveEntity looks for no files.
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
        // Links and ".." are resolved before the test for the folder, so a name like "../x.xsd" is
        // judged by where it leads. A missing file sets the error.
        fs::path file = fs::canonical(base.is_absolute() ? base / name : folder / name, error);
        if (!error && IsInside(file, folder) && fs::is_regular_file(file, error)) {
            auto source = std::make_unique<xercesc::LocalFileInputSource>(base::FromUtf8(file.string()).c_str());
            // The reader takes ownership of the source. A refused one is deleted here, and the
            // answer is one of the texts below.
            if (!accepts || accepts(*source)) return source.release();
        }
    }
    bool isXmlNamespace = resource->getResourceIdentifierType() == xercesc::XMLResourceIdentifier::SchemaImport &&
                          resource->getNameSpace() && resource->getNameSpace() == XmlNamespace;
    std::string_view text = isXmlNamespace ? SchemaOfXmlNamespace : "";
    // The source points to these bytes without a copy. Both texts are constants, so they outlive
    // it.
    return new xercesc::MemBufInputSource(reinterpret_cast<const XMLByte*>(text.data()), text.size(),
                                          resource->getSystemId() ? resource->getSystemId() : u"");
}

void StartXerces() {
    struct Started {
        Started() { xercesc::XMLPlatformUtils::Initialize(); }
    };
    // Never ended: threads may still read when the process goes.
    static Started started;
}

}  // namespace veltramond::languages::xml
