#include "net/http/RZHttpAgent.h"

#include <algorithm>
#include <set>

#include "framework/json/Parser.h"
#include "framework/json/ValueMediator.h"
#include "net/http/RZMTWorker.h"

using lussetBase::Net::WebRequest;

struct RZHttpAgent::Request {
    int tag = 0;
    int batchTag = 0;
    Place place = Place::Active;
    std::shared_ptr<RZHttpConnector> connector;
    bool isSent = false;
    SuccessCallback onSuccess;
    ErrorCallback onError;
    int retries = 0;

    std::function<bool(int)> isAccepted = [](int status) { return status == 200; };
    std::map<int, HTTPERROR_HANDLING_TYPE> statusHandling{{401, HTTPERROR_HANDLING_TERMINATE},
                                                          {503, HTTPERROR_HANDLING_RETRY}};
    HTTPERROR_HANDLING_TYPE defaultHandling = HTTPERROR_HANDLING_NOTICE;
    HTTPERROR_HANDLING_TYPE communicationHandling = HTTPERROR_HANDLING_RETRY;

    RZHttpError error;
    HTTPERROR_HANDLING_TYPE errorHandling = HTTPERROR_HANDLING_CALLBACK;
    RequestPopup popup;
    PopupCallback onPopupClosed;

    ~Request() { connector->cancel(); }
};

namespace {

constexpr float kCommunicatingDelay = 0.5f;

int buttonsFor(HTTPERROR_HANDLING_TYPE type) {
    switch (type) {
    case HTTPERROR_HANDLING_SELECT: return POPUP_BUTTON_ABORT | POPUP_BUTTON_RETRY;
    case HTTPERROR_HANDLING_RETRY: return POPUP_BUTTON_RETRY;
    default: return POPUP_BUTTON_OK;
    }
}

}  // namespace

RZHttpAgent& RZHttpAgent::getInstance() {
    static RZHttpAgent agent;
    return agent;
}

// ---- requests ----------------------------------------------------------------------------------

int RZHttpAgent::createGetRequest(const std::string& url, int batchTag) {
    return createRequest(url, WebRequest::METHOD_GET, {}, batchTag);
}

int RZHttpAgent::createDeleteRequest(const std::string& url, int batchTag) {
    return createRequest(url, WebRequest::METHOD_DELETE, {}, batchTag);
}

int RZHttpAgent::createPostRequest(const std::string& url, const std::string& body, int batchTag) {
    return createRequest(url, WebRequest::METHOD_POST, body, batchTag);
}

int RZHttpAgent::createRequest(const std::string& url, RZHttpConnector::Method method,
                               const std::string& body, int batchTag) {
    auto request = std::make_unique<Request>();
    request->tag = m_nextTag++;
    request->batchTag = batchTag;
    request->connector = RZHttpConnector::create(url, method);
    request->connector->setTag(request->tag);
    request->connector->setRequestBody(body);
    if (batchTag > 0) {
        request->connector->setWorker(RZHttpConnector::Worker::Pool);
    }
    const int tag = request->tag;
    m_requests[tag] = std::move(request);
    return tag;
}

RZHttpAgent::Request* RZHttpAgent::find(int tag, Place place) const {
    const auto found = m_requests.find(tag);
    return found != m_requests.end() && found->second->place == place ? found->second.get()
                                                                      : nullptr;
}

void RZHttpAgent::setStatusCodeErrorHandlingType(int tag, int statusCode,
                                                 HTTPERROR_HANDLING_TYPE type) {
    if (Request* const request = find(tag, Place::Active)) {
        request->statusHandling[statusCode] = type;
    }
}

void RZHttpAgent::setDefaultStatusCodeErrorHandlingType(int tag, HTTPERROR_HANDLING_TYPE type) {
    if (Request* const request = find(tag, Place::Active)) {
        request->defaultHandling = type;
    }
}

void RZHttpAgent::setCommunicationErrorHandlingType(int tag, HTTPERROR_HANDLING_TYPE type) {
    if (Request* const request = find(tag, Place::Active)) {
        request->communicationHandling = type;
    }
}

void RZHttpAgent::setStatusCodeFilter(int tag, std::function<bool(int)> filter) {
    if (Request* const request = find(tag, Place::Active)) {
        request->isAccepted = std::move(filter);
    }
}

void RZHttpAgent::enableCheckWebStoreSession(int tag) {
    if (Request* const request = find(tag, Place::Active)) {
        request->connector->setXAllowResetSession();
        request->statusHandling[409] = HTTPERROR_HANDLING_GO_TITLE;
    }
}

bool RZHttpAgent::startRequest(int tag, SuccessCallback onSuccess, ErrorCallback onError,
                               int retries) {
    Request* const request = find(tag, Place::Active);
    if (!request) {
        return false;
    }
    request->onSuccess = std::move(onSuccess);
    request->onError = std::move(onError);
    request->retries = retries;
    if (request->batchTag == 0 || m_batches.contains(request->batchTag)) {
        send(*request);
    }
    return true;
}

void RZHttpAgent::send(Request& request) {
    request.isSent = true;
    request.connector->setAsyncCallback([this](const RZHttpResponse& answer) { receive(answer); });
    request.connector->setAsyncErrorCallback(
        [this](const RZHttpError& error) { receiveError(error); });
    request.connector->connect();
}

void RZHttpAgent::retry(Request& request) {
    request.place = Place::Active;
    request.connector->cancel();
    request.connector = request.connector->copy();
    send(request);
}

// ---- answers -----------------------------------------------------------------------------------

void RZHttpAgent::receive(const RZHttpResponse& response) {
    Request* const request = find(response.getTag(), Place::Active);
    if (!request) {
        return;
    }
    const int status = response.getStatusCode();
    if (request->isAccepted(status)) {
        finish(request->tag, [callback = request->onSuccess, &response] {
            if (callback) {
                callback(response);
            }
        });
        return;
    }
    request->error = {HTTP_ERROR_STATUS, response.getResponseBody(), request->tag, status};
    const auto type = request->statusHandling.find(status);
    handleError(request->tag,
                type != request->statusHandling.end() ? type->second : request->defaultHandling,
                RequestPopup::Kind::ResponseError);
}

void RZHttpAgent::receiveError(const RZHttpError& error) {
    Request* const request = find(error.getTag(), Place::Active);
    if (!request) {
        return;
    }
    if (request->retries > 0) {
        --request->retries;
        retry(*request);
        return;
    }
    request->error = error;
    handleError(request->tag, request->communicationHandling,
                RequestPopup::Kind::CommunicationError);
}

void RZHttpAgent::handleError(int tag, HTTPERROR_HANDLING_TYPE type, RequestPopup::Kind kind) {
    Request& request = *find(tag, Place::Active);
    request.errorHandling = type;
    if (type > HTTPERROR_HANDLING_NOTICE) {
        type == HTTPERROR_HANDLING_TERMINATE ? terminate(tag) : finishWithError(tag);
        return;
    }
    RequestPopup popup{.kind = kind, .buttons = buttonsFor(type)};
    if (kind == RequestPopup::Kind::ResponseError) {
        constexpr int kAskSupport = 65;
        popup.statusCode = request.error.getStatusCode();
        popup.reply = parseErrorResponse(request.error);
        popup.buttons |= popup.reply.code == kAskSupport ? POPUP_BUTTON_SUPPORT : 0;
    }
    queuePopup(request, std::move(popup), {});
}

template <class Call>
void RZHttpAgent::finish(int tag, Call call) {
    const int batchTag = m_requests.at(tag)->batchTag;
    m_requests.at(tag)->place = Place::Finished;
    call();
    // The callback may have sent the request again, or kept it for a popup.
    if (find(tag, Place::Finished)) {
        m_requests.erase(tag);
        completeBatchIfDone(batchTag);
    }
}

void RZHttpAgent::finishWithError(int tag) {
    const Request& request = *m_requests.at(tag);
    finish(tag, [callback = request.onError, error = request.error] {
        if (callback) {
            callback(error);
        }
    });
}

void RZHttpAgent::terminate(int tag) {
    Request& request = *m_requests.at(tag);
    if (request.batchTag > 0) {
        failPart(request);
        return;
    }
    m_requests.erase(tag);
    goToTitle();
}

void RZHttpAgent::goToTitle() {
    if (CommunicationOverlay* const overlay = m_overlay) {
        unsetCommunicationLayer(overlay);
        overlay->goInitializeScene();
    }
}

bool RZHttpAgent::redoRequest(int tag) {
    Request* const request = find(tag, Place::Finished);
    if (request) {
        retry(*request);
    }
    return request;
}

ErrorReply RZHttpAgent::parseErrorResponse(const RZHttpError& error) {
    using rizud::alt_json::ValueMediator;
    rizud::alt_json::Parser json;
    ErrorReply reply;
    if (json.parse(error.getMessage().c_str()) != 0) {
        return reply;
    }
    const yajl_val body = ValueMediator::getValue(json.root, "error");
    const auto text = [body](const char* key) {
        return ValueMediator::asString(ValueMediator::getValue(body, key), "");
    };
    reply.code =
        static_cast<int>(ValueMediator::asInteger(ValueMediator::getValue(body, "code"), 0));
    reply.message = text("message");
    reply.translations = {"", text("message_en"), text("message_fr"), text("message_ko")};
    return reply;
}

// ---- popups ------------------------------------------------------------------------------------

void RZHttpAgent::showResultPopup(int tag, const std::string& title, const std::string& message,
                                  int buttons, PopupCallback callback) {
    if (Request* const request = find(tag, Place::Finished)) {
        queuePopup(*request,
                   {.kind = RequestPopup::Kind::Result,
                    .buttons = buttons,
                    .title = title,
                    .message = message},
                   std::move(callback));
    }
}

void RZHttpAgent::showUnexpectedErrorPopup(int tag, int buttons, PopupCallback callback) {
    if (Request* const request = find(tag, Place::Finished)) {
        queuePopup(*request, {.kind = RequestPopup::Kind::UnexpectedError, .buttons = buttons},
                   std::move(callback));
    }
}

void RZHttpAgent::queuePopup(Request& request, RequestPopup popup, PopupCallback callback) {
    request.place = Place::Queued;
    request.popup = std::move(popup);
    request.onPopupClosed = std::move(callback);
    m_popups.push_back(request.tag);
    if (request.batchTag > 0) {
        pausePool();
    } else {
        showNextPopup();
    }
}

void RZHttpAgent::showNextPopup() {
    while (!m_isPopupShown && !m_popups.empty()) {
        const int tag = m_popups.front();
        if (m_overlay) {
            m_isPopupShown = true;
            m_overlay->showPopup(m_requests.at(tag)->popup, [this, tag](POPUP_BUTTON_TYPE button) {
                popupClosed(tag, button);
            });
        } else {
            m_popups.erase(m_popups.begin());
            finishWithError(tag);
        }
    }
}

void RZHttpAgent::popupClosed(int tag, POPUP_BUTTON_TYPE button) {
    if (!m_isPopupShown || m_popups.empty() || m_popups.front() != tag) {
        return;
    }
    m_isPopupShown = false;
    m_popups.erase(m_popups.begin());
    Request& request = *m_requests.at(tag);
    const bool isResult = request.popup.kind == RequestPopup::Kind::Result ||
                          request.popup.kind == RequestPopup::Kind::UnexpectedError;
    if (button == POPUP_BUTTON_SUPPORT && m_overlay) {
        m_overlay->openSupportPage();
    }
    if (button == POPUP_BUTTON_RETRY ||
        (!isResult && request.errorHandling == HTTPERROR_HANDLING_RETRY &&
         button != POPUP_BUTTON_SUPPORT)) {
        retryFromPopup(request);
    } else if (isResult) {
        const PopupCallback callback = std::exchange(request.onPopupClosed, {});
        const int batchTag = request.batchTag;
        if (batchTag > 0) {
            request.place = Place::Failed;
        } else {
            m_requests.erase(tag);
        }
        if (callback) {
            callback(button);
        }
        if (batchTag > 0) {
            endFailedBatches(!callback);
        }
    } else if (request.errorHandling == HTTPERROR_HANDLING_GO_TITLE &&
               button != POPUP_BUTTON_SUPPORT) {
        m_requests.erase(tag);
        goToTitle();
    } else {
        finishWithError(tag);
    }
    showNextPopup();
}

void RZHttpAgent::retryFromPopup(Request& request) {
    request.retries = 1;
    retry(request);
    if (request.batchTag == 0) {
        return;
    }
    // The player answers for all parts at once.
    for (const int tag : std::exchange(m_popups, {})) {
        Request& other = *m_requests.at(tag);
        if (other.batchTag > 0) {
            other.retries = 1;
            retry(other);
        } else {
            m_popups.push_back(tag);
        }
    }
    const bool hasFailed = std::any_of(m_requests.begin(), m_requests.end(), [](const auto& entry) {
        return entry.second->place == Place::Failed;
    });
    if (hasFailed) {
        endFailedBatches(true);
    } else {
        RZMTWorker::instance().resume();
    }
}

// ---- batches -----------------------------------------------------------------------------------

void RZHttpAgent::startMultiThreadRequest(int batchTag, BatchCallback completion) {
    m_batches[batchTag] = std::move(completion);
    for (const auto& [tag, request] : m_requests) {
        if (request->batchTag == batchTag && request->place == Place::Active && !request->isSent) {
            send(*request);
        }
    }
    completeBatchIfDone(batchTag);
}

bool RZHttpAgent::hasParts(int batchTag) const {
    return std::any_of(m_requests.begin(), m_requests.end(), [batchTag](const auto& entry) {
        return entry.second->batchTag == batchTag;
    });
}

bool RZHttpAgent::isExistMultiRequest() const {
    return std::any_of(m_requests.begin(), m_requests.end(),
                       [](const auto& entry) { return entry.second->batchTag > 0; });
}

void RZHttpAgent::clearMultiRequest(int batchTag) {
    std::erase_if(m_popups, [&](int tag) { return m_requests.at(tag)->batchTag == batchTag; });
    std::erase_if(m_requests, [&](const auto& entry) {
        const Request& request = *entry.second;
        return request.batchTag == batchTag &&
               (request.place == Place::Active || request.place == Place::Queued);
    });
}

void RZHttpAgent::completeBatchIfDone(int batchTag) {
    const auto batch = m_batches.find(batchTag);
    if (batch == m_batches.end() || hasParts(batchTag)) {
        return;
    }
    const BatchCallback completion = std::move(batch->second);
    m_batches.erase(batch);
    if (completion) {
        completion(ASYNC_RESULT_SUCCESS);
    }
}

void RZHttpAgent::setMultiRequestAsyncError(int tag, ASYNC_RESULT result) {
    Request* const request = find(tag, Place::Finished);
    if (request && request->batchTag > 0 && result != ASYNC_RESULT_SUCCESS) {
        ASYNC_RESULT& worst = m_batchResults[request->batchTag];
        worst = std::max(worst, result);
        failPart(*request);
    }
}

void RZHttpAgent::failPart(Request& request) {
    request.place = Place::Failed;
    pausePool();
}

void RZHttpAgent::pausePool() {
    // Nothing else comes in while the player decides.
    RZMTWorker::instance().pause([this] { handleBatchErrors(); });
}

void RZHttpAgent::handleBatchErrors() {
    bool hasFailed = false;
    bool goesToTitle = false;
    for (const auto& [tag, request] : m_requests) {
        if (request->place == Place::Failed) {
            hasFailed = true;
            goesToTitle = goesToTitle || (request->error.getType() != HTTP_ERROR_STATUS &&
                                          request->errorHandling == HTTPERROR_HANDLING_TERMINATE);
        }
    }
    if (hasFailed) {
        endFailedBatches(!goesToTitle);
        if (goesToTitle) {
            goToTitle();
        }
    } else if (!m_popups.empty()) {
        showNextPopup();
    } else {
        RZMTWorker::instance().resume();
    }
}

void RZHttpAgent::endFailedBatches(bool withCompletions) {
    std::set<int> batchTags;
    for (const auto& [tag, request] : m_requests) {
        if (request->place == Place::Failed) {
            batchTags.insert(request->batchTag);
        }
    }
    std::erase_if(m_requests,
                  [](const auto& entry) { return entry.second->place == Place::Failed; });
    std::vector<std::pair<BatchCallback, ASYNC_RESULT>> completions;
    for (const int batchTag : batchTags) {
        clearMultiRequest(batchTag);
        const auto result = m_batchResults.find(batchTag);
        completions.emplace_back(m_batches[batchTag], result == m_batchResults.end()
                                                          ? ASYNC_RESULT_FAILURE
                                                          : result->second);
        m_batches.erase(batchTag);
        m_batchResults.erase(batchTag);
    }
    RZMTWorker::instance().resume();
    for (const auto& [completion, result] : completions) {
        if (withCompletions && completion) {
            completion(result);
        }
    }
}

// ---- the screen --------------------------------------------------------------------------------

void RZHttpAgent::beginTransactions() {
    if (m_transactions++ == 0 && m_overlay) {
        m_overlay->showCommunicatingPopup(kCommunicatingDelay);
    }
}

void RZHttpAgent::endTransactions() {
    m_transactions = std::max(m_transactions - 1, 0);
    if (m_transactions == 0 && m_overlay) {
        m_overlay->closeCommunicatingPopup(false);
    }
}

void RZHttpAgent::setCommunicationLayer(CommunicationOverlay* overlay) {
    if (m_overlay && m_overlay != overlay) {
        unsetCommunicationLayer(m_overlay);
    }
    m_overlay = overlay;
    m_transactions = 0;
}

void RZHttpAgent::unsetCommunicationLayer(CommunicationOverlay* overlay) {
    if (!overlay || m_overlay != overlay) {
        return;
    }
    m_overlay = nullptr;
    m_transactions = 0;
    m_popups.clear();
    m_isPopupShown = false;
    m_batches.clear();
    m_batchResults.clear();
    // A request whose callback runs right now ends by itself.
    std::erase_if(m_requests,
                  [](const auto& entry) { return entry.second->place != Place::Finished; });
    RZMTWorker::instance().resume();
}
