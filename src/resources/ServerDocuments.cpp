/*
 * Fetches either of two documents, each into its own cache folder and with its own request and
 * held container, so that the two can run side by side. Both public calls end in start(), which
 * throws away the former copy before it asks for a new one.
 */
#include "resources/ServerDocuments.h"

#include "framework/core/KorvelCommon.h"
#include "framework/core/Path.h"
#include "net/http/RZHttpConnector.h"
#include "resources/ContainerFetch.h"
#include "resources/ContainerStore.h"

// The requests were given references to the containers in this object, so they are dropped while
// those still exist.
ServerDocuments::~ServerDocuments() {
    for (const Document* document : {&m_agreement, &m_aboutCheating}) {
        if (document->request) {
            document->request->drop();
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

void ServerDocuments::start(Document& document, const std::string& path, const char* cacheFolder,
                            const DocumentDelegate& delegate) {
    if (document.request) {
        document.request->drop();
    }
    // Cleared after the request that fills it is dropped, and before its file is deleted.
    document.container.clear();
    const std::string folder = ContainerStore::folder(cacheFolder);
    ContainerStore::removeFolder(folder);
    const std::string name = lussetBase::IO::Path::getFileName(path);
    document.request = fetchContainer(KorvelCommon::m_host_app + path, folder, name + ".nty",
                                      document.container, [delegate, name](bool isThere) {
                                          // The message lives only during the call. A path ending
                                          // in "/a.html" is stored as "a.html.nty" but reported as
                                          // "a.html".
                                          DownloadDocumentCallbackMessage message{isThere, name};
                                          delegate(&message);
                                      });
}
