#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <string>

#include "framework/net/WebRequest.h"

class RZHttpError;
enum HTTP_ERROR : int;
class RZHttpResponse;

// One request to the game server or for a resource: puts the fixed headers and the wrapped body
// together, lets a worker transfer it, and hands the outcome to the main thread. The transfer
// shares the connector, so its creator may let go of it at any time; cancel() then keeps it quiet.
class RZHttpConnector : public std::enable_shared_from_this<RZHttpConnector> {
public:
    using Method = lussetBase::Net::WebRequest::tagMETHOD;
    using SuccessCallback = std::function<void(const RZHttpResponse&)>;
    using ErrorCallback = std::function<void(const RZHttpError&)>;
    enum class Worker { Single, Pool };

    static std::shared_ptr<RZHttpConnector> create(
        const std::string& url, Method method = lussetBase::Net::WebRequest::METHOD_GET);
    // The same request once more, to be sent under the session of now. Without the callbacks.
    std::shared_ptr<RZHttpConnector> copy() const;

    void setRequestBody(const std::string& body) { m_body = body; }
    void setTag(int tag) { m_tag = tag; }
    // Transfers of a batch and of resources share a pool; the others go one after another.
    void setWorker(Worker worker) { m_worker = worker; }
    // Lets the server give up the player's web-store session.
    void setXAllowResetSession() { m_allowsResetSession = true; }
    // For files: up to a GiB, for as long as data keep coming, never read as JSON. They never hold
    // up the game's own requests.
    void setDownload() {
        m_isDownload = true;
        m_worker = Worker::Pool;
    }

    // One of them is called once, on the main thread. Any status is a success here.
    void setAsyncCallback(SuccessCallback callback) { m_onSuccess = std::move(callback); }
    void setAsyncErrorCallback(ErrorCallback callback) { m_onError = std::move(callback); }
    // For what can be dealt with where it arrives: called on the transfer's thread instead of both,
    // with null after an error.
    using Receiver = std::function<void(const RZHttpResponse*)>;
    void setReceiver(Receiver receiver) { m_receiver = std::move(receiver); }

    void connect();
    // The request goes on, but whatever comes is ignored.
    void cancel();
    // The same, and the transfer ends at once.
    void drop();

    static std::string createUserAgent();
    // The segment of the player's data, sent with every request once the server has given one.
    static void setMydataSegment(int segment);

private:
    RZHttpConnector(const std::string& url, Method method) : m_url(url), m_method(method) {}

    std::shared_ptr<lussetBase::Net::WebRequest> makeRequest(std::string body) const;
    void succeed(RZHttpResponse response);
    void fail(HTTP_ERROR type, const char* message);

    const std::string m_url;
    const Method m_method;
    std::string m_body;
    int m_tag = 0;
    Worker m_worker = Worker::Single;
    bool m_allowsResetSession = false;
    bool m_isDownload = false;
    SuccessCallback m_onSuccess;
    ErrorCallback m_onError;
    Receiver m_receiver;
    std::atomic<bool> m_isDropped = false;
    std::mutex m_mutex;  // guards the transfer
    std::weak_ptr<lussetBase::Net::WebRequest> m_transfer;
};
