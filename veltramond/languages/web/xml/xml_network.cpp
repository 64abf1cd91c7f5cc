// The XML reader has no network: what documents and schemas name lies in a folder, or nowhere. Having this here, programs
// need none of the libraries that would fetch it.
#include <xercesc/util/NetAccessors/Curl/CurlNetAccessor.hpp>

XERCES_CPP_NAMESPACE_BEGIN

const XMLCh CurlNetAccessor::fgMyName[] = u"None";

CurlNetAccessor::CurlNetAccessor() = default;
CurlNetAccessor::~CurlNetAccessor() = default;

BinInputStream* CurlNetAccessor::makeNew(const XMLURL&, const XMLNetHTTPInfo*) {
    return nullptr;
}

void CurlNetAccessor::initCurl() {}
void CurlNetAccessor::cleanupCurl() {}

XERCES_CPP_NAMESPACE_END
