#include "framework/net/WebRequest.h"

#include <curl/curl.h>
#include <strings.h>

#include <algorithm>
#include <array>
#include <csignal>

#include "framework/core/Clock.h"
#include "framework/core/Log.h"
#include "framework/core/ResultCode.h"
#include "framework/net/Inflater.h"
#include "framework/net/TrustStore.h"
#include "framework/platform/LTAppPlatform.h"

namespace lussetBase::Net {

namespace {

constexpr long kSmallestBuffer = 2048;
constexpr int kLongestWait = 1000;  // milliseconds
constexpr int kFirstFinalCode = 200;

template <auto Free>
struct Freer {
    void operator()(auto* handle) const { Free(handle); }
};

// Some servers and caches also name what is no packing.
bool isPacked(const std::string& encoding) {
    return std::ranges::any_of(std::array{"gzip", "x-gzip", "deflate"}, [&](const char* name) {
        return ::strcasecmp(encoding.c_str(), name) == 0;
    });
}

void initializeCurl() {
    static const CURLcode result = [] {
        // A server that breaks off must not end the process; Java has a handler of its own.
        struct sigaction action;
        if (::sigaction(SIGPIPE, nullptr, &action) == 0 && action.sa_handler == SIG_DFL) {
            action.sa_handler = SIG_IGN;
            ::sigaction(SIGPIPE, &action, nullptr);
        }
        return ::curl_global_init(CURL_GLOBAL_ALL);
    }();
    static_cast<void>(result);
}

}  // namespace

bool HeaderOrder::operator()(const std::string& a, const std::string& b) const {
    return ::strcasecmp(a.c_str(), b.c_str()) < 0;
}

// The transfer of one request while it runs.
class WebRequest::Exchange {
public:
    explicit Exchange(WebRequest& request) : m_request(request) {
        if (m_easy && m_multi) {
            configure();
            ::curl_multi_add_handle(m_multi.get(), m_easy.get());
        }
    }

    ~Exchange() {
        if (m_easy && m_multi) {
            ::curl_multi_remove_handle(m_multi.get(), m_easy.get());
        }
    }

    // The event that ends the exchange.
    tagWebRequestEvent run() {
        if (!m_easy || !m_multi) {
            return EVENT_ERROR_SOCKET;
        }
        for (int running = 1;;) {
            if (::curl_multi_perform(m_multi.get(), &running) != CURLM_OK) {
                return EVENT_ERROR_SOCKET;
            }
            if (m_request.m_isAborted) {
                return EVENT_ERROR_ABORTED;
            }
            if (running == 0) {
                return result();
            }
            const int64_t timeLeft = this->timeLeft();
            if (timeLeft <= 0) {
                return EVENT_ERROR_TIMEOUT;
            }
            ::curl_multi_poll(m_multi.get(), nullptr, 0,
                              static_cast<int>(std::min<int64_t>(timeLeft, kLongestWait)), nullptr);
        }
    }

    void wake() { ::curl_multi_wakeup(m_multi.get()); }

private:
    template <class Value>
    void set(CURLoption option, Value value) {
        ::curl_easy_setopt(m_easy.get(), option, value);
    }

    void configure() {
        set(CURLOPT_URL, m_request.m_url.c_str());
        // Addresses come from the server too; no other protocol is wanted.
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_HTTP_VERSION, long{CURL_HTTP_VERSION_1_1});
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_QUICK_EXIT, 1L);  // an unanswered name lookup holds nobody up
        set(CURLOPT_WRITEFUNCTION, &Exchange::takeData);
        set(CURLOPT_WRITEDATA, this);
        set(CURLOPT_HEADERFUNCTION, &Exchange::takeHeader);
        set(CURLOPT_HEADERDATA, this);
        if (m_request.m_bufferSize > 0) {
            set(CURLOPT_BUFFERSIZE, std::max(m_request.m_bufferSize, kSmallestBuffer));
        }
        if (m_request.m_acceptsDeflate) {
            set(CURLOPT_ACCEPT_ENCODING, "gzip,deflate");
            // libcurl takes packed data that is cut off for whole.
            set(CURLOPT_HTTP_CONTENT_DECODING, 0L);
        }
        configureMethod();
        configureTrust();
        for (const auto& [name, value] : m_request.m_requestHeaders) {
            const std::string line = name + (value.empty() ? ";" : ": " + value);
            m_headers.reset(::curl_slist_append(m_headers.release(), line.c_str()));
        }
        set(CURLOPT_HTTPHEADER, m_headers.get());
    }

    void configureMethod() {
        if (m_request.m_method & METHOD_POST) {
            set(CURLOPT_POSTFIELDS, m_request.m_body.c_str());
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(m_request.m_body.size()));
        }
        if (m_request.m_method == METHOD_PUT) {
            set(CURLOPT_CUSTOMREQUEST, "PUT");
        } else if (m_request.m_method == METHOD_DELETE) {
            set(CURLOPT_CUSTOMREQUEST, "DELETE");
        }
    }

    void configureTrust() {
        set(CURLOPT_SSL_VERIFYPEER, 1L);
        set(CURLOPT_SSL_VERIFYHOST, 2L);
        m_certificates = m_request.m_certificates
                             ? m_request.m_certificates
                             : readCertificates(LTAppPlatform::instance()->trustStorePath);
        if (m_certificates) {
            curl_blob certificates{const_cast<char*>(m_certificates->data()),
                                   m_certificates->size(), CURL_BLOB_NOCOPY};
            set(CURLOPT_CAINFO_BLOB, &certificates);
            // Without these two, other certificates would count, too.
            set(CURLOPT_CAINFO, nullptr);
            set(CURLOPT_CAPATH, nullptr);
        }
    }

    int64_t timeLeft() const {
        const int64_t now = Clock::monotonicMilliseconds();
        const int64_t stall = m_lastSignAt + m_request.m_stallTimeout - now;
        return m_request.m_timeout > 0 ? std::min(stall, m_startedAt + m_request.m_timeout - now)
                                       : stall;
    }

    tagWebRequestEvent result() {
        int left = 0;
        while (const CURLMsg* const message = ::curl_multi_info_read(m_multi.get(), &left)) {
            if (message->msg == CURLMSG_DONE && message->data.result == CURLE_OK && isWhole()) {
                return EVENT_COMPLETED;
            }
            logMessage(LogLevel::Info, "WebRequest", "no whole reply: %s",
                       message->data.result == CURLE_OK
                           ? "it is cut off"
                           : ::curl_easy_strerror(message->data.result));
        }
        return EVENT_ERROR_SOCKET;
    }

    bool isWhole() const {
        return m_request.m_responseCode >= kFirstFinalCode &&
               (!m_inflater || m_inflater->isWhole());
    }

    // Whether the reply is still within its limit.
    bool count(size_t size) {
        m_lastSignAt = Clock::monotonicMilliseconds();
        m_received += static_cast<int64_t>(size);
        return m_received <= m_request.m_replyLimit;
    }

    bool handOver(std::string_view data) {
        const bool isTaken = count(data.size()) && !m_request.m_isAborted;
        if (isTaken) {
            m_request.tell(EVENT_DATA, data);
        }
        return isTaken;
    }

    // Any answer but the size ends the transfer with an error.
    static size_t takeData(char* bytes, size_t size, size_t count, Exchange* exchange) {
        const std::string_view data(bytes, size * count);
        const bool isTaken =
            exchange->m_inflater
                ? exchange->m_inflater->add(
                      data, [&](std::string_view plain) { return exchange->handOver(plain); })
                : exchange->handOver(data);
        return isTaken ? data.size() : 0;
    }

    static size_t takeHeader(char* bytes, size_t size, size_t count, Exchange* exchange) {
        const std::string_view line(bytes, size * count);
        if (!exchange->count(line.size())) {
            return 0;
        }
        exchange->readHeader(line);
        return line.size();
    }

    void readHeader(std::string_view line) {
        line = line.substr(0, line.find_last_not_of(" \t\r\n") + 1);
        if (line.empty()) {
            long code = -1;
            curl_off_t length = -1;
            ::curl_easy_getinfo(m_easy.get(), CURLINFO_RESPONSE_CODE, &code);
            ::curl_easy_getinfo(m_easy.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
            m_request.m_responseCode = static_cast<int>(code);
            m_request.m_contentLength = length;
            const auto packing = m_request.m_responseHeaders.find("Content-Encoding");
            if (m_request.m_acceptsDeflate && packing != m_request.m_responseHeaders.end() &&
                isPacked(packing->second)) {
                m_inflater.emplace();
            }
            m_request.tell(EVENT_RESPONSE);
            return;
        }
        // The status line has no colon.
        if (const size_t colon = line.find(':'); colon != std::string_view::npos) {
            const size_t value = std::min(line.find_first_not_of(" \t", colon + 1), line.size());
            m_request.m_responseHeaders[std::string(line.substr(0, colon))] = line.substr(value);
        }
    }

    WebRequest& m_request;
    std::shared_ptr<const std::string> m_certificates;
    std::unique_ptr<curl_slist, Freer<::curl_slist_free_all>> m_headers;
    std::unique_ptr<CURLM, Freer<::curl_multi_cleanup>> m_multi{::curl_multi_init()};
    std::unique_ptr<CURL, Freer<::curl_easy_cleanup>> m_easy{::curl_easy_init()};
    std::optional<Inflater> m_inflater;
    const int64_t m_startedAt = Clock::monotonicMilliseconds();
    int64_t m_lastSignAt = m_startedAt;
    int64_t m_received = 0;
};

WebRequest::WebRequest(std::string url, tagMETHOD method)
    : m_url(std::move(url)), m_method(method) {
    initializeCurl();
    if (method & METHOD_POST) {
        setRequestHeader("Connection", "Close");
        setRequestHeader("Content-Type", "application/x-www-form-urlencoded");
    }
}

void WebRequest::setRequestHeader(const std::string& name, const std::string& value) {
    m_requestHeaders.erase(name);  // the letter case of the last one goes out
    m_requestHeaders.emplace(name, value);
}

int32_t WebRequest::setSSLCertificate(const std::string& name) {
    const auto certificates = readCertificates(name);
    if (!certificates) {
        return LT_FAILURE;
    }
    m_certificates = certificates;
    return LT_SUCCESS;
}

bool WebRequest::beginGetResponse() {
    tell(EVENT_STARTED);
    tagWebRequestEvent end;
    {
        Exchange exchange(*this);
        const auto publish = [this](Exchange* running) {
            std::lock_guard lock(m_mutex);
            m_exchange = running;
        };
        publish(&exchange);
        end = m_isAborted ? EVENT_ERROR_ABORTED : exchange.run();
        publish(nullptr);
    }
    tell(end);
    return end == EVENT_COMPLETED;
}

void WebRequest::abort() {
    m_isAborted = true;
    std::lock_guard lock(m_mutex);
    if (m_exchange) {
        m_exchange->wake();
    }
}

void WebRequest::tell(tagWebRequestEvent event, std::string_view data) {
    if (m_listener) {
        m_listener(event, *this, data);
    }
}

}  // namespace lussetBase::Net
