/*
 * Downloads the container with the resource list, has it checked and stored in the background, and
 * then makes it the current list on the main thread. The constructor starts the request at once,
 * and a failure at any stage reaches the callback as false. Once storing has begun, it no longer
 * depends on this object: the new list is taken over even if the download has been destroyed, and
 * only the callback is left out.
 */
#include "resources/ResListDownload.h"

#include "framework/core/KorvelCommon.h"
#include "framework/core/Log.h"
#include "framework/json/ServerObject.h"
#include "framework/platform/BackgroundWork.h"
#include "net/http/HttpStatus.h"
#include "net/http/RZHttpConnector.h"
#include "net/http/RZHttpResponse.h"
#include "resources/ContainerStore.h"
#include "resources/ResList.h"

std::string ResListDownload::readAddress(const RZHttpResponse& response) {
    return ServerObject(response.json()).text("resource_list_uri");
}

ResListDownload::ResListDownload(const std::string& uri, Callback callback)
    : m_callback(std::make_shared<const Callback>(std::move(callback))),
      m_connector(RZHttpConnector::create(uri)) {
    m_connector->setDownload();
    // The callbacks use "this", which is why the destructor drops the connector. They are set
    // before connect() so that no answer can come too early.
    m_connector->setAsyncCallback([this](const RZHttpResponse& response) {
        if (response.getStatusCode() == HTTP_STATUS_OK) {
            store(response.getResponseBody());
        } else {
            (*m_callback)(false);
        }
    });
    m_connector->setAsyncErrorCallback([this](const RZHttpError&) { (*m_callback)(false); });
    m_connector->connect();
}

ResListDownload::~ResListDownload() {
    m_connector->drop();
}

void ResListDownload::store(const std::string& container) {
    // The container is copied into the task, because the response may be gone before the task
    // runs.
    runInBackground([container] { return ResList::store(container); },
                    [callback = std::weak_ptr(m_callback)](std::shared_ptr<const ResList> list) {
                        // Only m_callback owns the callback, so this is null once the download is
                        // destroyed. Otherwise it keeps the callback alive during the call, even
                        // if the callback destroys the download.
                        const auto listener = callback.lock();
                        if (list) {
                            // Set before the listener is called, so that it already finds the new
                            // list. A failed attach is only logged and the list still counts as
                            // taken.
                            ResList::current = list;
                            if (!ContainerStore::attach(
                                    ContainerStore::folder(KorvelCommon::m_res_list_file))) {
                                logMessage(LogLevel::Error, "ResListDownload",
                                           "the list can't be attached");
                            }
                        }
                        if (listener) {
                            (*listener)(list != nullptr);
                        }
                    });
}
