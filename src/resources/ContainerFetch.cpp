/*
 * Turns one HTTP download into a held container: the status, the saving and the holding are tried
 * in that order, and the first that fails ends the chain and makes the callback's answer false.
 */
#include "resources/ContainerFetch.h"

#include "net/http/HttpStatus.h"
#include "net/http/RZHttpConnector.h"
#include "net/http/RZHttpResponse.h"
#include "resources/ContainerStore.h"
#include "resources/HeldResources.h"

std::shared_ptr<RZHttpConnector> fetchContainer(const std::string& url, const std::string& folder,
                                                const std::string& name, HeldResources& holder,
                                                std::function<void(bool isThere)> callback) {
    auto connector = RZHttpConnector::create(url);
    connector->setDownload();
    // The holder is captured by reference and must still live when the answer comes; the other
    // arguments are copied.
    connector->setAsyncCallback([=, &holder](const RZHttpResponse& response) {
        callback(response.getStatusCode() == HTTP_STATUS_OK &&
                 ContainerStore::save(folder, name, response.getResponseBody()) &&
                 holder.addFile(folder + name));
    });
    connector->setAsyncErrorCallback([=](const RZHttpError&) { callback(false); });
    connector->connect();
    return connector;
}
