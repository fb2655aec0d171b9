#include "net/http/RZHttpConnector.h"

#include <atomic>

#include "framework/core/Artillery.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/Log.h"
#include "framework/net/AsyncWebRequestWorker.h"
#include "framework/net/HKURL.h"
#include "framework/platform/LTAppPlatform.h"
#include "framework/platform/MainThread.h"
#include "net/Session.h"
#include "net/http/BodyEnvelope.h"
#include "net/http/RZHttpError.h"
#include "net/http/RZHttpResponse.h"
#include "net/http/RZMTWorker.h"

using namespace lussetBase::Net;

namespace {

constexpr int64_t kDownloadLimit = int64_t{2} << 30;
// A POST always has a body.
constexpr const char* kEmptyBody = "{\"_dummy\":\"1\"}";

std::atomic<int> g_mydataSegment{0};

// The session belongs to the game server alone: lists and files come from addresses that a reply
// names.
bool isGameServer(const HKURL& url) {
    HKURL own;
    own.parse(KorvelCommon::m_host_app);
    return url.scheme == own.scheme && url.host == own.host && url.port == own.port;
}

}  // namespace

std::shared_ptr<RZHttpConnector> RZHttpConnector::create(const std::string& url, Method method) {
    return std::shared_ptr<RZHttpConnector>(new RZHttpConnector(url, method));
}

std::shared_ptr<RZHttpConnector> RZHttpConnector::copy() const {
    auto connector = create(m_url, m_method);
    connector->m_body = m_body;
    connector->m_tag = m_tag;
    connector->m_worker = m_worker;
    connector->m_allowsResetSession = m_allowsResetSession;
    connector->m_isDownload = m_isDownload;
    return connector;
}

std::string RZHttpConnector::createUserAgent() {
    const auto* const phone = lussetBase::LTAppPlatform::instance();
    return "korvel/" + KorvelCommon::m_application_version + " (Android; " + phone->osVersion +
           "; " + phone->modelName + ")";
}

void RZHttpConnector::setMydataSegment(int segment) {
    g_mydataSegment = segment;
}

std::shared_ptr<WebRequest> RZHttpConnector::makeRequest() {
    if (m_body.empty() && m_method == WebRequest::METHOD_POST) {
        m_body = kEmptyBody;
    }
    auto body = BodyEnvelope::wrap(m_body);
    if (!body) {
        return nullptr;
    }
    m_body = *body;

    auto request = std::make_shared<WebRequest>(m_url, m_method);
    request->setSSLCertificate(KorvelCommon::m_host_cert_filename);
    request->setRequestHeader("Accept", "application/json");
    HKURL url;
    url.parse(m_url);
    if (url.scheme == "https") {
        request->setRequestHeader("Authorization",
                                  KorvelCommon::m_http_connector_authorization_header);
    }
    request->setRequestHeader("Connection", "close");
    request->setRequestHeader("Content-Type", "application/json");
    request->setRequestHeader("USER-AGENT", createUserAgent());
    if (m_allowsResetSession) {
        request->setRequestHeader("X-ALLOW-RESET-SESSION", "1");
    }
    request->setRequestHeader("X-SEGMENT", std::to_string(g_mydataSegment));
    if (const std::string session = Session::instance().id();
        !session.empty() && isGameServer(url)) {
        request->setRequestHeader("X-SESSION", session);
    }
    request->setRequestBody(std::move(*body));
    request->enableHttpDeflate(true);
    request->setBufferSize(KorvelCommon::m_http_window_size);
    if (m_isDownload) {
        request->setTimeout(0);
        request->setReplyLimit(kDownloadLimit);
    }
    return request;
}

void RZHttpConnector::connect() {
    const std::shared_ptr<WebRequest> request = makeRequest();
    if (!request) {
        fail(HTTP_ERROR_UNKNOWN, "Request failed, unknown error");
        return;
    }
    request->setListener(
        [self = shared_from_this(), body = std::string()](
            tagWebRequestEvent event, WebRequest& transfer, std::string_view data) mutable {
            if (event == EVENT_DATA) {
                body += data;
            } else if (event == EVENT_COMPLETED) {
                const WebHeaders& headers = transfer.getResponseHeaders();
                self->succeed({self->m_tag,
                               transfer.getResponseCode(),
                               {headers.begin(), headers.end()},
                               std::move(body)});
            } else if (event == EVENT_ERROR_SOCKET) {
                self->fail(HTTP_ERROR_SOCKET, "Request failed, socket error");
            } else if (event == EVENT_ERROR_TIMEOUT) {
                self->fail(HTTP_ERROR_TIMEOUT, "Request failed, timeout");
            } else if (event & EVENT_ERROR) {
                self->fail(HTTP_ERROR_UNKNOWN, "Request failed, unknown error");
            }
        });
    auto job = std::make_unique<AsyncWebRequestWorker>(request);
    if (m_worker == Worker::Pool) {
        RZMTWorker::instance().enqueue(std::move(job));
    } else {
        lussetBase::Threading::Artillery::getInstance().schedule(
            job.release(), lussetBase::Threading::ARTILLERY_PUSH_BACK);
    }
}

void RZHttpConnector::cancel() {
    m_onSuccess = {};
    m_onError = {};
}

void RZHttpConnector::succeed(RZHttpResponse response) {
    auto answer = std::make_shared<RZHttpResponse>(
        m_isDownload ? std::move(response) : RZHttpResponse::readJson(std::move(response)));
    postToMainThread([self = shared_from_this(), answer] {
        // The callback may cancel or replace the connector.
        if (const SuccessCallback callback = self->m_onSuccess) {
            callback(*answer);
        }
    });
}

void RZHttpConnector::fail(HTTP_ERROR type, const char* message) {
    logMessage(LogLevel::Warning, "RZHttpConnector", "[ERROR] Failed to http access");
    postToMainThread([self = shared_from_this(), error = RZHttpError(type, message, m_tag)] {
        if (const ErrorCallback callback = self->m_onError) {
            callback(error);
        }
    });
}
