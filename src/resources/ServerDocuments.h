#pragma once

#include <memory>
#include <string>

#include "framework/core/FastDelegate.h"
#include "resources/HeldResources.h"

class RZHttpConnector;

// The texts that the server keeps up to date, which come anew each time: the terms of use and the
// notice about cheating. Main thread only.
class ServerDocuments {
public:
    struct DownloadDocumentCallbackMessage {
        bool success;
        std::string fileName;  // under which the storage finds it
    };
    using DocumentDelegate = FastDelegate1<DownloadDocumentCallbackMessage*>;

    ~ServerDocuments();

    void startAgreementDocumentResources(const DocumentDelegate& delegate);
    void startAboutCheatingDocumentResources(const DocumentDelegate& delegate);

private:
    struct Document {
        std::shared_ptr<RZHttpConnector> request;
        HeldResources container;
    };

    static void start(Document& document, const std::string& path, const char* cacheFolder,
                      const DocumentDelegate& delegate);

    Document m_agreement;
    Document m_aboutCheating;
};
