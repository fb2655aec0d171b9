#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

namespace lussetBase::Net {

// What a request tells its listener, in this order: started, a response for each block of headers,
// the body piece by piece, and at last completed or one of the errors.
enum tagWebRequestEvent : uint32_t {
    EVENT_STARTED = 0x80000001,
    EVENT_RESPONSE = 0x80000002,
    EVENT_DATA = 0x80000004,
    EVENT_COMPLETED = 0x80000008,
    EVENT_ERROR = 0x40000000,  // the bit that all errors have
    EVENT_ERROR_SOCKET = 0x40000001,
    EVENT_ERROR_TIMEOUT = 0x40000002,
    EVENT_ERROR_ABORTED = 0x40000004,
};

// Names of headers don't regard letter case.
struct HeaderOrder {
    bool operator()(const std::string& a, const std::string& b) const;
};
using WebHeaders = std::map<std::string, std::string, HeaderOrder>;

// One HTTP exchange. It is set up on one thread and then runs on the thread that starts it, where
// its listener is called. A status like 404 is no error here.
class WebRequest {
public:
    enum tagMETHOD : uint32_t {
        METHOD_GET = 0x80000000,
        METHOD_DELETE = 0x80000004,
        METHOD_POST = 0x40000000,
        METHOD_PUT = 0x40000002,
    };
    // The data is only there for EVENT_DATA, during the call.
    using Listener = std::function<void(tagWebRequestEvent, WebRequest&, std::string_view data)>;

    WebRequest(std::string url, tagMETHOD method);
    WebRequest(const WebRequest&) = delete;
    WebRequest& operator=(const WebRequest&) = delete;

    // Both times, in milliseconds, of a request for which nothing else is set.
    static inline int defaultTimeout = 60'000;

    void setListener(Listener listener) { m_listener = std::move(listener); }
    void setRequestHeader(const std::string& name, const std::string& value);
    void setRequestBody(std::string body) { m_body = std::move(body); }
    void enableHttpDeflate(bool isAccepted) { m_acceptsDeflate = isAccepted; }
    void setBufferSize(long size) { m_bufferSize = size; }
    // The longest time for the whole exchange; 0 for downloads, which may take as long as they get
    // on.
    void setTimeout(int milliseconds) { m_timeout = milliseconds; }
    // The longest time without a sign of the server.
    void setStallTimeout(int milliseconds) { m_stallTimeout = milliseconds; }
    // A reply, unpacked, that grows beyond this fails.
    void setReplyLimit(int64_t bytes) { m_replyLimit = bytes; }
    // Trusts the certificates of this file alone instead of the platform's; the storage finds it.
    // LT_FAILURE changes nothing.
    int32_t setSSLCertificate(const std::string& name);

    // Runs the exchange to its end; false when it ended with an error.
    bool beginGetResponse();
    // Ends the exchange soon, with EVENT_ERROR_ABORTED, also one that has not begun. From any
    // thread.
    void abort();

    tagMETHOD getMethod() const { return m_method; }
    int getResponseCode() const { return m_responseCode; }        // -1 before there is one
    int64_t getContentLength() const { return m_contentLength; }  // -1 when not told
    const WebHeaders& getResponseHeaders() const { return m_responseHeaders; }

private:
    class Exchange;

    void tell(tagWebRequestEvent event, std::string_view data = {});

    const std::string m_url;
    const tagMETHOD m_method;
    Listener m_listener;
    WebHeaders m_requestHeaders;
    std::string m_body;
    std::shared_ptr<const std::string> m_certificates;
    bool m_acceptsDeflate = false;
    long m_bufferSize = 0;
    int m_timeout = defaultTimeout;
    int m_stallTimeout = defaultTimeout;
    int64_t m_replyLimit = 64 << 20;

    int m_responseCode = -1;
    int64_t m_contentLength = -1;
    WebHeaders m_responseHeaders;

    std::mutex m_mutex;  // guards the exchange that abort() wakes
    Exchange* m_exchange = nullptr;
    std::atomic<bool> m_isAborted = false;
};

}  // namespace lussetBase::Net
