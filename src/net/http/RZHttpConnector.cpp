/*
 * Turns an address, a method and a body into one transfer and brings the outcome back. connect()
 * builds the request and hands a worker a job whose listener gathers the reply; the listener ends
 * in succeed() or fail(), which call the receiver on the spot if there is one and otherwise post
 * to the ReplyQueue. The tag, the download flag and the receiver are read on the transfer's thread
 * without a lock, so they have to be set before connect().
 */
#include "net/http/RZHttpConnector.h"

#include "framework/core/KorvelCommon.h"
#include "framework/core/Log.h"
#include "framework/net/AsyncWebRequestWorker.h"
#include "framework/net/HKURL.h"
#include "framework/platform/LTAppPlatform.h"
#include "net/http/BodyEnvelope.h"
#include "net/http/RZHttpError.h"
#include "net/http/RZHttpResponse.h"
#include "net/http/RZMTWorker.h"
#include "net/http/ReplyQueue.h"
#include "net/session/Session.h"

using lussetBase::Net::HKURL;
using lussetBase::Net::WebRequest;

namespace {

// The server wants a body with every POST.
constexpr const char* kEmptyBody = R"({"_dummy":"1"})";
constexpr int64_t kLargestDownload = int64_t{1} << 30;

// Goes into each request as it is built, as 0 until setMydataSegment() is called.
std::atomic<int> g_mydataSegment = 0;

// Lists and files come from addresses that replies name; the session is none of their business.
bool isGameServer(const HKURL& url) {
    // Parsed anew on each call, so a changed host counts from the next request on. All three parts
    // must match: the same host over http instead of https gets no session.
    HKURL server;
    server.parse(KorvelCommon::m_host_app);
    return url.scheme == server.scheme && url.host == server.host && url.port == server.port;
}

}  // namespace

// make_shared() cannot reach the private constructor. A connector has to live in a shared_ptr,
// since connect() calls shared_from_this(), which throws without one.
std::shared_ptr<RZHttpConnector> RZHttpConnector::create(const std::string& url, Method method) {
    return std::shared_ptr<RZHttpConnector>(new RZHttpConnector(url, method));
}

// Neither the receiver nor the dropped flag is taken over, so the copy of a dropped connector can
// still be sent.
std::shared_ptr<RZHttpConnector> RZHttpConnector::copy() const {
    auto connector = create(m_url, m_method);
    connector->m_body = m_body;
    connector->m_tag = m_tag;
    connector->m_worker = m_worker;
    connector->m_allowsResetSession = m_allowsResetSession;
    connector->m_isDownload = m_isDownload;
    return connector;
}

// Version 1.2 on system 13 and model X gives "korvel/1.2 (Android; 13; X)".
std::string RZHttpConnector::createUserAgent() {
    const auto* const phone = lussetBase::LTAppPlatform::instance();
    return "korvel/" + KorvelCommon::m_application_version + " (Android; " + phone->osVersion +
           "; " + phone->modelName + ")";
}

void RZHttpConnector::setMydataSegment(int segment) {
    g_mydataSegment = segment;
}

std::shared_ptr<WebRequest> RZHttpConnector::makeRequest(std::string body) const {
    auto request = std::make_shared<WebRequest>(m_url, m_method);
    HKURL url;
    url.parse(m_url);
    request->setRequestHeader("Accept", "application/json");
    request->setRequestHeader("Connection", "close");
    request->setRequestHeader("Content-Type", "application/json");
    request->setRequestHeader("USER-AGENT", createUserAgent());
    request->setRequestHeader("X-SEGMENT", std::to_string(g_mydataSegment));
    // Kept off plain http, where it could be read on the way.
    if (url.scheme == "https") {
        request->setRequestHeader("Authorization",
                                  KorvelCommon::m_http_connector_authorization_header);
    }
    if (m_allowsResetSession) {
        request->setRequestHeader("X-ALLOW-RESET-SESSION", "1");
    }
    const std::string session = Session::instance().id();
    if (!session.empty() && isGameServer(url)) {
        request->setRequestHeader("X-SESSION", session);
    }
    request->setRequestBody(std::move(body));
    request->enableHttpDeflate(true);
    request->setBufferSize(KorvelCommon::m_http_window_size);
    if (m_isDownload) {
        request->setTimeout(0);
        request->setReplyLimit(kLargestDownload);
    }
    return request;
}

void RZHttpConnector::connect() {
    // The answer comes under the same key, also when a login replaces it meanwhile.
    const Session::Key key = Session::instance().bodyKey();
    std::optional<std::string> body = m_body;
    if (m_method == WebRequest::METHOD_POST) {
        body = BodyEnvelope::wrap(key, m_body.empty() ? kEmptyBody : m_body);
    }
    // Without a wrapped body nothing is sent, but the failure is still reported, so the caller is
    // not left waiting. A receiver is then called from inside connect().
    if (!body) {
        fail(HTTP_ERROR_UNKNOWN, "Request failed, unknown error");
        return;
    }
    const std::shared_ptr<WebRequest> request = makeRequest(std::move(*body));
    // The listener holds the connector and the request holds the listener; m_transfer is weak so
    // that the three do not keep each other alive.
    request->setListener([self = shared_from_this(), key, reply = std::string()](
                             lussetBase::Net::tagWebRequestEvent event, WebRequest& transfer,
                             std::string_view data) mutable {
        using namespace lussetBase::Net;
        switch (event) {
        case EVENT_STARTED:
            // A job dropped while it waited in a queue is stopped here, as soon as it starts.
            if (self->m_isDropped) {
                transfer.abort();
            } else {
                transfer.setSSLCertificate(KorvelCommon::m_host_cert_filename);
            }
            break;
        case EVENT_DATA: reply += data; break;
        // Statuses such as 404 or 500 arrive here too. Parsing on this thread spares the main one
        // the work, and has to be done before succeed() passes the response on.
        case EVENT_COMPLETED: {
            RZHttpResponse response(self->m_tag, transfer.getResponseCode(),
                                    transfer.getResponseHeaders(), std::move(reply));
            if (!self->m_isDownload) {
                response.readJson(key);
            }
            self->succeed(std::move(response));
            break;
        }
        case EVENT_ERROR_SOCKET:
            self->fail(HTTP_ERROR_SOCKET, "Request failed, socket error");
            break;
        case EVENT_ERROR_TIMEOUT: self->fail(HTTP_ERROR_TIMEOUT, "Request failed, timeout"); break;
        default:
            // Any other event with the error bit ends the request as an unknown error; the rest
            // are passed over.
            if (event & EVENT_ERROR) {
                self->fail(HTTP_ERROR_UNKNOWN, "Request failed, unknown error");
            }
        }
    });
    {
        // Stored before the job is handed over, so that drop() finds the transfer from the moment
        // it can run.
        const std::lock_guard lock(m_mutex);
        m_transfer = request;
    }
    auto job = std::make_unique<lussetBase::Net::AsyncWebRequestWorker>(request);
    if (m_worker == Worker::Pool) {
        RZMTWorker::instance().enqueue(std::move(job), m_isDownload);
    } else {
        lussetBase::Threading::Artillery::getInstance().schedule(
            job.release(), lussetBase::Threading::ARTILLERY_PUSH_BACK);
    }
}

// Silences an outcome that is already posted as well, since the posted step looks at the callbacks
// only when it runs.
void RZHttpConnector::cancel() {
    m_onSuccess = {};
    m_onError = {};
}

// The flag goes up before the abort, so that fail() logs nothing for an error that follows from
// it. Once the transfer is gone, the weak pointer yields null and there is nothing to abort.
void RZHttpConnector::drop() {
    m_isDropped = true;  // for a transfer that begins this moment
    {
        const std::lock_guard lock(m_mutex);
        if (const auto transfer = m_transfer.lock()) {
            transfer->abort();
        }
    }
    cancel();
}

void RZHttpConnector::succeed(RZHttpResponse response) {
    // The pointer is good only during the call; a receiver has to copy what it wants to keep.
    if (m_receiver) {
        m_receiver(&response);
        return;
    }
    ReplyQueue::post([self = shared_from_this(), response = std::move(response)] {
        // A copy, since the callback may cancel the connector.
        if (const SuccessCallback callback = self->m_onSuccess) {
            callback(response);
        }
    });
}

// The error carries no status, so getStatusCode() gives -1 and isRefusal() is false: the caller
// cannot conclude that the server did nothing.
void RZHttpConnector::fail(HTTP_ERROR type, const char* message) {
    if (!m_isDropped) {
        logMessage(LogLevel::Warning, "RZHttpConnector", "[ERROR] Failed to http access");
    }
    if (m_receiver) {
        m_receiver(nullptr);
        return;
    }
    ReplyQueue::post([self = shared_from_this(), error = RZHttpError(type, message, m_tag)] {
        if (const ErrorCallback callback = self->m_onError) {
            callback(error);
        }
    });
}
