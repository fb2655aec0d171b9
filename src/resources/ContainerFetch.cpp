#include "resources/ContainerFetch.h"

#include "net/http/RZHttpConnector.h"
#include "net/http/RZHttpResponse.h"
#include "resources/ContainerStore.h"

std::shared_ptr<RZHttpConnector> fetchContainer(const std::string& url, const std::string& folder,
                                                const std::string& name,
                                                std::function<void(bool isThere)> callback) {
    auto connector = RZHttpConnector::create(url);
    connector->setDownload();
    connector->setAsyncCallback([=](const RZHttpResponse& response) {
        callback(response.getStatusCode() == 200 &&
                 ContainerStore::saveAndAttach(folder, name, response.getResponseBody()));
    });
    connector->setAsyncErrorCallback([=](const RZHttpError&) { callback(false); });
    connector->connect();
    return connector;
}
