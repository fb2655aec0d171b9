#pragma once

#include <functional>
#include <memory>
#include <string>

class RZHttpConnector;
class RZHttpResponse;

// Fetches the list of all containers, which comes in a container of its own, and lets it take the
// place of the current one. A list that is no list changes nothing.
class ResListDownload {
public:
    // Hears on the main thread whether there is a new list, unless the download is gone by then.
    using Callback = std::function<void(bool isTaken)>;

    ResListDownload(const std::string& uri, Callback callback);
    ~ResListDownload();
    ResListDownload(const ResListDownload&) = delete;
    ResListDownload& operator=(const ResListDownload&) = delete;

    // Where the server says that the list is, or nothing.
    static std::string readAddress(const RZHttpResponse& response);

private:
    void store(const std::string& container);

    const std::shared_ptr<const Callback> m_callback;
    std::shared_ptr<RZHttpConnector> m_connector;
};
