#include "resources/ServerDocuments.h"

#include "framework/core/KorvelCommon.h"
#include "framework/core/Path.h"
#include "net/http/RZHttpConnector.h"
#include "resources/ContainerFetch.h"
#include "resources/ContainerStore.h"

ServerDocuments::~ServerDocuments() {
    for (const Request& request : {m_agreement, m_aboutCheating}) {
        if (request) {
            request->drop();
        }
    }
}

void ServerDocuments::startAgreementDocumentResources(const DocumentDelegate& delegate) {
    start(m_agreement, KorvelCommon::m_agreement_android_file, KorvelCommon::m_agreement_cache_dir,
          delegate);
}

void ServerDocuments::startAboutCheatingDocumentResources(const DocumentDelegate& delegate) {
    start(m_aboutCheating, KorvelCommon::m_about_cheating_android_file,
          KorvelCommon::m_about_cheating_cache_dir, delegate);
}

void ServerDocuments::start(Request& request, const std::string& path, const char* cacheFolder,
                            const DocumentDelegate& delegate) {
    if (request) {
        request->drop();
    }
    const std::string folder = ContainerStore::folder(cacheFolder);
    ContainerStore::removeFolder(folder);
    const std::string name = lussetBase::IO::Path::getFileName(path);
    request = fetchContainer(KorvelCommon::m_host_app + path, folder, name + ".nty",
                             [delegate, name](bool isThere) {
                                 DownloadDocumentCallbackMessage message{isThere, name};
                                 delegate(&message);
                             });
}
