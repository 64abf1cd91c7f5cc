#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <xercesc/util/XMLEntityResolver.hpp>

namespace veltramond::languages::xml {

/// Gives the XML reader the files of one folder and nothing else, whatever a document or a schema asks for: other files, and
/// all addresses, are empty texts.
class FolderResolver final : public xercesc::XMLEntityResolver {
public:
    /// Without a folder there are no files at all. The function may refuse one.
    explicit FolderResolver(std::filesystem::path folder, std::function<bool(xercesc::InputSource&)> accepts = {});

    xercesc::InputSource* resolveEntity(xercesc::XMLResourceIdentifier* resource) override;

private:
    std::filesystem::path folder;
    std::function<bool(xercesc::InputSource&)> accepts;
};

/// Starts the XML reader, once for the whole process.
void StartXerces();

}  // namespace veltramond::languages::xml
