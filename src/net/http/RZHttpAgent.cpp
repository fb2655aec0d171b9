/*
 * Leads requests from their creation to their callbacks on the main thread, and asks the player
 * through popups where an error calls for it. Each request is found by its tag together with its
 * state, which tells who may go on with it. An answer comes in by receive() or receiveError() and
 * ends in finish(), in a popup or in a failed batch. Parts of a batch wait for
 * startMultiThreadRequest(), and settleBatches() sorts out failures and popups once the worker is
 * idle. Requests and batches belong to the overlay they were made under and go with it.
 */
#include "net/http/RZHttpAgent.h"

#include <algorithm>
#include <set>

#include "framework/core/ThreadCheck.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"
#include "net/http/LostTries.h"
#include "net/http/RZMTWorker.h"
#include "net/http/ReplyQueue.h"

using lussetBase::Net::WebRequest;

namespace {

constexpr float kCommunicatingDelay = 0.5f;
constexpr int kErrorThatSupportSolves = 65;

int buttonsFor(HTTPERROR_HANDLING_TYPE type) {
    switch (type) {
    // These are flags: 4 | 2 gives 6, a popup with both buttons.
    case HTTPERROR_HANDLING_SELECT: return POPUP_BUTTON_ABORT | POPUP_BUTTON_RETRY;
    case HTTPERROR_HANDLING_RETRY: return POPUP_BUTTON_RETRY;
    default: return POPUP_BUTTON_OK;
    }
}

RequestPopup popupFor(const RZHttpError& error, HTTPERROR_HANDLING_TYPE type) {
    RequestPopup popup{.kind = RequestPopup::Kind::CommunicationError, .buttons = buttonsFor(type)};
    if (error.getType() == HTTP_ERROR_STATUS) {
        popup.kind = RequestPopup::Kind::ResponseError;
        popup.statusCode = error.getStatusCode();
        popup.reply = RZHttpAgent::parseErrorResponse(error);
        // Added to the buttons of the handling type: with a single OK, 1 | 8 gives 9.
        popup.buttons |= popup.reply.code == kErrorThatSupportSolves ? POPUP_BUTTON_SUPPORT : 0;
    }
    return popup;
}

// Popups that a caller has asked for itself. Their button goes to its PopupCallback, while those
// about errors end in a retry, the error callback or the title.
bool isForCaller(const RequestPopup& popup) {
    return popup.kind == RequestPopup::Kind::Result ||
           popup.kind == RequestPopup::Kind::UnexpectedError;
}

}  // namespace

// A screen's layer and the number of brackets open on it. The lowest overlay starts without a
// layer and stands for the time when there is no screen.
struct RZHttpAgent::Overlay {
    CommunicationOverlay* layer = nullptr;
    int openTransactions = 0;
};

struct RZHttpAgent::Request {
    // Whoever takes a request out of m_requests thereby ends its transfer too.
    ~Request() { connector->cancel(); }

    int tag = 0;
    int batchTag = 0;
    // A weak reference, by which unsetCommunicationLayer() finds the requests of a screen that
    // goes.
    Bracket overlay;
    State state = State::Active;
    std::shared_ptr<RZHttpConnector> connector;
    bool isSent = false;
    // How many more tries follow a connection error before anybody hears of it.
    int retries = 0;
    // The server may have done what it was asked for in a try that brought no answer.
    bool hasLostTry = false;
    SuccessCallback onSuccess;
    ErrorCallback onError;

    std::function<bool(int)> isAccepted = [](int status) { return status == HTTP_STATUS_OK; };
    // A status without an entry here gets defaultHandling.
    std::map<int, HTTPERROR_HANDLING_TYPE> statusHandling{
        {HTTP_STATUS_NO_SESSION, HTTPERROR_HANDLING_TERMINATE},
        {HTTP_STATUS_MAINTENANCE, HTTPERROR_HANDLING_RETRY}};
    HTTPERROR_HANDLING_TYPE defaultHandling = HTTPERROR_HANDLING_NOTICE;
    HTTPERROR_HANDLING_TYPE communicationHandling = HTTPERROR_HANDLING_RETRY;

    RZHttpError error;
    HTTPERROR_HANDLING_TYPE errorHandling = HTTPERROR_HANDLING_CALLBACK;
    RequestPopup popup;
    PopupCallback onPopupClosed;
};

// The overlay without a layer is there from the start, so m_overlays.back() can be used before any
// screen exists.
RZHttpAgent::RZHttpAgent() : m_overlays{std::make_shared<Overlay>()} {}

RZHttpAgent& RZHttpAgent::getInstance() {
    static auto* const agent = new RZHttpAgent;  // outlives what its callbacks hold
    return *agent;
}

// ---- requests -----------------------------------------------------------------------------------

int RZHttpAgent::createGetRequest(const std::string& url, int batchTag) {
    return createRequest(url, WebRequest::METHOD_GET, {}, batchTag);
}

int RZHttpAgent::createPostRequest(const std::string& url, const std::string& body, int batchTag) {
    return createRequest(url, WebRequest::METHOD_POST, body, batchTag);
}

int RZHttpAgent::createDeleteRequest(const std::string& url, int batchTag) {
    return createRequest(url, WebRequest::METHOD_DELETE, {}, batchTag);
}

int RZHttpAgent::createRequest(const std::string& url, WebRequest::tagMETHOD method,
                               const std::string& body, int batchTag) {
    auto request = std::make_unique<Request>();
    // Tags only count up, so a late answer can't be taken for that of a newer request.
    request->tag = m_nextTag++;
    request->batchTag = batchTag;
    // Others may lie above by the time that a batch gets a further part.
    const auto batch = m_batches.find(batchTag);
    request->overlay = batch == m_batches.end() ? m_overlays.back() : batch->second.overlay;
    request->connector = RZHttpConnector::create(url, method);
    request->connector->setTag(request->tag);
    request->connector->setRequestBody(body);
    if (batchTag > 0) {
        // Parts of batches go to the pool, whose worker can be paused while the player decides.
        request->connector->setWorker(RZHttpConnector::Worker::Pool);
    }
    const int tag = request->tag;
    m_requests[tag] = std::move(request);
    return tag;
}

// Gives null unless the request is in the state that the caller expects. So answers to requests
// that were dropped, wait for the player or are in their callback already come to nothing.
RZHttpAgent::Request* RZHttpAgent::find(int tag, State state) const {
    lussetBase::Threading::expectMainThread();
    const auto found = m_requests.find(tag);
    return found != m_requests.end() && found->second->state == state ? found->second.get()
                                                                      : nullptr;
}

// Like the other settings below, this has no effect once the request has left State::Active.
void RZHttpAgent::setStatusCodeErrorHandlingType(int tag, int statusCode,
                                                 HTTPERROR_HANDLING_TYPE type) {
    if (Request* const request = find(tag, State::Active)) {
        request->statusHandling[statusCode] = type;
    }
}

void RZHttpAgent::setDefaultStatusCodeErrorHandlingType(int tag, HTTPERROR_HANDLING_TYPE type) {
    if (Request* const request = find(tag, State::Active)) {
        request->defaultHandling = type;
    }
}

void RZHttpAgent::setCommunicationErrorHandlingType(int tag, HTTPERROR_HANDLING_TYPE type) {
    if (Request* const request = find(tag, State::Active)) {
        request->communicationHandling = type;
    }
}

void RZHttpAgent::setStatusCodeFilter(int tag, std::function<bool(int)> filter) {
    if (Request* const request = find(tag, State::Active)) {
        request->isAccepted = std::move(filter);
    }
}

void RZHttpAgent::enableCheckWebStoreSession(int tag) {
    if (Request* const request = find(tag, State::Active)) {
        request->connector->setXAllowResetSession();
        // The way to the title is taken in popupClosed(), when the player presses OK.
        request->statusHandling[HTTP_STATUS_OPEN_PURCHASE] = HTTPERROR_HANDLING_GO_TITLE;
    }
}

void RZHttpAgent::setDownload(int tag) {
    if (Request* const request = find(tag, State::Active)) {
        request->connector->setDownload();
    }
}

bool RZHttpAgent::startRequest(int tag, SuccessCallback onSuccess, ErrorCallback onError,
                               int retries) {
    Request* const request = find(tag, State::Active);
    if (!request) {
        return false;
    }
    request->onSuccess = std::move(onSuccess);
    request->onError = std::move(onError);
    request->retries = retries;
    // A part of a batch that hasn't started only keeps its callbacks here;
    // startMultiThreadRequest() sends it. A part added to a running batch goes out at once.
    if (request->batchTag == 0 || m_batches.contains(request->batchTag)) {
        send(*request);
    }
    return true;
}

void RZHttpAgent::send(Request& request) {
    request.isSent = true;
    // The callbacks hold the agent and not the request, which may be gone when they come; the
    // answer's tag leads back to it.
    request.connector->setAsyncCallback([this](const RZHttpResponse& answer) { receive(answer); });
    request.connector->setAsyncErrorCallback(
        [this](const RZHttpError& error) { receiveError(error); });
    request.connector->connect();
}

void RZHttpAgent::resend(Request& request) {
    // After a refusal the server has done nothing. Any other try may have had an effect, which
    // later errors of this request and every LostTries object then tell.
    if (!request.error.isRefusal()) {
        request.hasLostTry = true;
        LostTries::add();
    }
    request.error = {};
    request.state = State::Active;
    // The tag stays the same for all tries, so an answer to the old one could pass for the new
    // one's. It is cancelled before its copy goes out.
    request.connector->cancel();
    request.connector = request.connector->copy();
    send(request);
}

// Works only from within the request's own callback. As the state is Active again afterwards,
// finish() doesn't remove the request.
bool RZHttpAgent::redoRequest(int tag) {
    Request* const request = find(tag, State::InCallback);
    if (request) {
        resend(*request);
    }
    return request;
}

void RZHttpAgent::continueLater(int tag, std::function<void()> callback) {
    if (Request* const request = find(tag, State::InCallback)) {
        // Keeps finish() from removing the request, and a batch from ending without it. If the
        // request is dropped before its turn comes, the callback doesn't run.
        request->state = State::Interrupted;
        ReplyQueue::post([this, tag, callback = std::move(callback)] {
            if (Request* const interrupted = find(tag, State::Interrupted)) {
                finish(*interrupted, callback);
            }
        });
    }
}

// ---- answers ------------------------------------------------------------------------------------

void RZHttpAgent::receive(const RZHttpResponse& response) {
    Request* const request = find(response.getTag(), State::Active);
    if (!request) {
        return;
    }
    const int status = response.getStatusCode();
    if (request->isAccepted(status)) {
        // The callback is copied: redoRequest() needs it once more, and the copy lasts when the
        // request is removed while it runs, as showResultPopup() does without a screen.
        finish(*request, [callback = request->onSuccess, &response] {
            if (callback) {
                callback(response);
            }
        });
        return;
    }
    request->error = {HTTP_ERROR_STATUS, response.getResponseBody(), request->tag, status,
                      request->hasLostTry};
    // A rule for this very status comes before the default.
    const auto own = request->statusHandling.find(status);
    handleError(*request,
                own == request->statusHandling.end() ? request->defaultHandling : own->second);
}

void RZHttpAgent::receiveError(const RZHttpError& error) {
    Request* const request = find(error.getTag(), State::Active);
    if (!request) {
        return;
    }
    // Repeats silently; with 2 retries, the third connection error in a row is the first to be
    // handled.
    if (request->retries > 0) {
        --request->retries;
        resend(*request);
        return;
    }
    request->error = error;
    handleError(*request, request->communicationHandling);
}

// The type is kept in the request, as popupClosed() and settleBatches() look at it later. Types up
// to HTTPERROR_HANDLING_NOTICE ask the player first, and those above go straight to the error
// callback.
void RZHttpAgent::handleError(Request& request, HTTPERROR_HANDLING_TYPE type) {
    request.errorHandling = type;
    if (type == HTTPERROR_HANDLING_TERMINATE) {
        terminate(request);
    } else if (type <= HTTPERROR_HANDLING_NOTICE) {
        queuePopup(request, popupFor(request.error, type), {});
    } else {
        finishWithError(request);
    }
}

void RZHttpAgent::finish(Request& request, const std::function<void()>& callback) {
    // Both tags are read beforehand, as the request may no longer exist after the callback.
    const int tag = request.tag;
    const int batchTag = request.batchTag;
    // In this state the request survives clearMultiRequest(), forgetAll() and the loss of its
    // screen; it is removed here afterwards.
    request.state = State::InCallback;
    // The callback may have sent it again, or keep it for a popup.
    const auto remove = [&] { return find(tag, State::InCallback) && m_requests.erase(tag) > 0; };
    try {
        callback();
    } catch (...) {
        // The request goes also when its callback throws, but its batch isn't completed from here.
        remove();
        throw;
    }
    if (remove()) {
        // This may have been the last part that the batch waited for.
        completeIfDone(batchTag);
    }
}

void RZHttpAgent::finishWithError(Request& request) {
    finish(request, [callback = request.onError, error = request.error] {
        if (callback) {
            callback(error);
        }
    });
}

void RZHttpAgent::terminate(Request& request) {
    // A part of a batch doesn't leave the screen on its own: it is marked as failed, and
    // settleBatches() decides once the transfers have ended.
    if (request.batchTag > 0) {
        failPart(request);
    } else if (m_overlays.back()->layer) {
        m_requests.erase(request.tag);
        goInitializeScene();
    } else {
        finishWithError(request);  // there is no screen to leave
    }
}

bool RZHttpAgent::goInitializeScene() {
    // Fetched before forgetAll() drops the overlays. The agent is empty by the time the layer
    // changes the scene.
    CommunicationOverlay* const layer = m_overlays.back()->layer;
    if (layer) {
        forgetAll();
        layer->goInitializeScene();
    }
    return layer;
}

ErrorReply RZHttpAgent::parseErrorResponse(const RZHttpError& error) {
    const JsonTree tree(error.getMessage());
    const ServerObject body = ServerObject(tree).object("error");
    // The first language has no translation in the reply, so its text stays empty and the message
    // serves.
    return {static_cast<int>(body.integer("code")),
            body.text("message"),
            {"", body.text("message_en"), body.text("message_fr"), body.text("message_ko")}};
}

// ---- popups -------------------------------------------------------------------------------------

void RZHttpAgent::showResultPopup(int tag, const std::string& title, const std::string& message,
                                  int buttons, PopupCallback callback) {
    // Only from the request's own callback. The popup changes the state, so finish() leaves the
    // request in place until a button is pressed.
    if (Request* const request = find(tag, State::InCallback)) {
        queuePopup(*request,
                   {.kind = RequestPopup::Kind::Result,
                    .buttons = buttons,
                    .title = title,
                    .message = message},
                   std::move(callback));
    }
}

void RZHttpAgent::showUnexpectedErrorPopup(int tag, int buttons, PopupCallback callback) {
    Request* const unsent = find(tag, State::Active);  // and never will be
    if (Request* const request = unsent ? unsent : find(tag, State::InCallback)) {
        queuePopup(*request, {.kind = RequestPopup::Kind::UnexpectedError, .buttons = buttons},
                   std::move(callback));
    }
}

void RZHttpAgent::queuePopup(Request& request, RequestPopup popup, PopupCallback callback) {
    request.state = State::WaitsForPlayer;
    request.popup = std::move(popup);
    request.onPopupClosed = std::move(callback);
    m_popups.push_back(request.tag);
    // A part's popup has to wait until the worker is idle; settleBatches() shows it then. Any
    // other comes up at once if none is open.
    if (request.batchTag > 0) {
        pauseBatches();
    } else {
        showNextPopup();
    }
}

void RZHttpAgent::showNextPopup() {
    // Popups come one at a time; popupClosed() leads back here for the next one.
    if (m_shownPopup >= 0) {
        return;
    }
    // While the player decides about a batch, none of its parts may bring news.
    const auto next = std::find_if(m_popups.begin(), m_popups.end(), [this](int tag) {
        // Every tag in m_popups has to be in m_requests, or at() throws. A popup outside a batch
        // may overtake one that waits for the worker.
        return m_requests.at(tag)->batchTag == 0 || RZMTWorker::instance().isIdle();
    });
    if (next == m_popups.end()) {
        return;
    }
    m_shownPopup = *next;
    // Tells unsetCommunicationLayer() whether the popup goes with its screen.
    m_popupOverlay = m_overlays.back();
    if (CommunicationOverlay* const layer = m_overlays.back()->layer) {
        layer->showPopup(
            m_requests.at(m_shownPopup)->popup,
            [this, tag = m_shownPopup](POPUP_BUTTON_TYPE button) { popupClosed(tag, button); });
    } else {
        // Without a screen the player counts as having given up, so the request ends at once and
        // doesn't wait forever.
        popupClosed(m_shownPopup, POPUP_BUTTON_ABORT);
    }
}

void RZHttpAgent::popupClosed(int tag, POPUP_BUTTON_TYPE button) {
    // A press on a popup that no longer counts, for instance because another screen has covered
    // it.
    if (tag != m_shownPopup) {
        return;
    }
    m_shownPopup = -1;
    std::erase(m_popups, tag);
    Request* const waiting = find(tag, State::WaitsForPlayer);
    if (!waiting) {  // its batch was dropped meanwhile
        settleBatches();
        return;
    }
    Request& request = *waiting;
    // The support button opens the page and then ends the request like a button that gives up, as
    // the code below goes on.
    if (button == POPUP_BUTTON_SUPPORT && m_overlays.back()->layer) {
        m_overlays.back()->layer->openSupportPage();
    }
    if (button == POPUP_BUTTON_RETRY) {
        retryFromPopup(request);
    } else if (!isForCaller(request.popup)) {
        const bool isTitleWanted =
            button == POPUP_BUTTON_OK && request.errorHandling == HTTPERROR_HANDLING_GO_TITLE;
        // The request may be gone after either call and isn't used again.
        isTitleWanted ? terminate(request) : finishWithError(request);
    } else {
        // Taken out first, as the request is erased before the callback runs. A part of a batch
        // stays instead and is marked as failed, so that settleBatches() ends its batch.
        const PopupCallback callback = std::move(request.onPopupClosed);
        if (request.batchTag > 0) {
            request.state = State::Failed;
        } else {
            m_requests.erase(tag);
        }
        if (callback) {
            callback(button);
        }
    }
    // Lets the batches go on if no part waits for the player any more, and shows the next popup.
    settleBatches();
}

void RZHttpAgent::retryFromPopup(Request& request) {
    // An answer that is lost once more would only lead to the same button. Who wants to hear of it
    // first looks whether the server has done its work.
    const auto repeat = [this](Request& each) {
        // With HTTPERROR_HANDLING_RETRY one more connection error passes silently; with any other
        // type the first one is handled.
        each.retries = each.communicationHandling == HTTPERROR_HANDLING_RETRY ? 1 : 0;
        resend(each);
    };
    repeat(request);
    if (request.batchTag == 0) {
        return;
    }
    // The answer counts for all parts that wait.
    std::erase_if(m_popups, [&, this](int tag) {
        Request& other = *m_requests.at(tag);
        if (other.batchTag == 0) {
            return false;
        }
        repeat(other);
        return true;
    });
}

// ---- batches ------------------------------------------------------------------------------------

void RZHttpAgent::startMultiThreadRequest(int batchTag, BatchCallback completion) {
    // Entered before the parts are sent; from now on startRequest() and createRequest() treat
    // further parts as those of a running batch.
    m_batches[batchTag] = {std::move(completion), m_overlays.back()};
    for (const auto& [tag, request] : m_requests) {
        if (request->batchTag == batchTag && !request->isSent) {
            send(*request);
        }
    }
    // A batch without parts ends here at once, with success.
    completeIfDone(batchTag);
}

bool RZHttpAgent::hasParts(int batchTag) const {
    // The state doesn't matter: a part that waits for the player, is interrupted or has failed
    // still keeps its batch from completing.
    return std::any_of(m_requests.begin(), m_requests.end(), [batchTag](const auto& entry) {
        return entry.second->batchTag == batchTag;
    });
}

bool RZHttpAgent::isExistMultiRequest() const {
    return std::any_of(m_requests.begin(), m_requests.end(),
                       [](const auto& entry) { return entry.second->batchTag > 0; });
}

bool RZHttpAgent::clearMultiRequest(int batchTag) {
    // The popups go first, as their requests are looked up here and must still exist.
    std::erase_if(m_popups, [&](int tag) { return m_requests.at(tag)->batchTag == batchTag; });
    std::erase_if(m_requests, [&](const auto& entry) {
        const Request& request = *entry.second;
        // A part in its callback stays for finish() to remove. Its batch is gone by then, so
        // nothing completes.
        const bool isDropped = request.batchTag == batchTag && request.state != State::InCallback;
        if (isDropped) {
            request.connector->drop();
        }
        return isDropped;
    });
    // The completion isn't called; the result tells whether the batch was still running.
    return m_batches.erase(batchTag) > 0;
}

void RZHttpAgent::completeIfDone(int batchTag) {
    const auto batch = m_batches.find(batchTag);
    if (batch == m_batches.end() || hasParts(batchTag)) {
        return;
    }
    const BatchCallback completion = std::move(batch->second.completion);
    // Erased before the completion runs, so it is called once and may start a batch with the same
    // tag.
    m_batches.erase(batch);
    if (completion) {
        completion(ASYNC_RESULT_SUCCESS);
    }
}

// To be called from a part's own callback. A part that ended in an error but doesn't report it
// here counts as done, and its batch can still end with success.
void RZHttpAgent::setMultiRequestAsyncError(int tag, ASYNC_RESULT result) {
    Request* const request = find(tag, State::InCallback);
    if (!request || request->batchTag == 0 || result == ASYNC_RESULT_SUCCESS) {
        return;
    }
    if (const auto batch = m_batches.find(request->batchTag); batch != m_batches.end()) {
        // When several parts report, the greatest value becomes the batch's result.
        batch->second.worst = std::max(batch->second.worst, result);
    }
    failPart(*request);
}

void RZHttpAgent::failPart(Request& request) {
    // The part stays in m_requests, so finish() and completeIfDone() can't take the batch for
    // complete before settleBatches() ends it.
    request.state = State::Failed;
    pauseBatches();
}

void RZHttpAgent::pauseBatches() {
    RZMTWorker::instance().pause([this] { settleBatches(); });
}

// Once nothing is transferred: failed batches end, then the player is asked, then the rest goes on.
void RZHttpAgent::settleBatches() {
    if (RZMTWorker::instance().isIdle()) {
        // Leads to the title from here: a failed part with HTTPERROR_HANDLING_TERMINATE whose
        // error isn't a status. Other failed parts end only their batch.
        const auto isFatal = [](const auto& entry) {
            const Request& request = *entry.second;
            return request.state == State::Failed && request.error.getType() != HTTP_ERROR_STATUS &&
                   request.errorHandling == HTTPERROR_HANDLING_TERMINATE;
        };
        if (m_overlays.back()->layer &&
            std::any_of(m_requests.begin(), m_requests.end(), isFatal)) {
            goInitializeScene();
            // All batches and popups are forgotten now, so there is nothing left to settle.
            return;
        }
        endFailedBatches();
        // The worker stays paused as long as a part waits for the player's answer.
        if (std::ranges::none_of(m_popups,
                                 [this](int tag) { return m_requests.at(tag)->batchTag > 0; })) {
            RZMTWorker::instance().resume();
        }
    }
    // Also while transfers still run, as popups of requests outside batches needn't wait for them.
    showNextPopup();
}

void RZHttpAgent::endFailedBatches() {
    // The tags are gathered first, because clearMultiRequest() removes entries from the map that
    // is walked through here.
    std::set<int> tags;
    for (const auto& [tag, request] : m_requests) {
        if (request->state == State::Failed) {
            tags.insert(request->batchTag);
        }
    }
    std::vector<Batch> ended;
    for (const int tag : tags) {
        // Taken out before the batch is cleared, which would destroy the completion with it.
        if (auto batch = m_batches.extract(tag)) {
            ended.push_back(std::move(batch.mapped()));
        }
        clearMultiRequest(tag);
    }
    // The completions run last, when no failed part is left, as they may start new requests and
    // batches.
    for (const Batch& batch : ended) {
        if (batch.completion) {
            // If no part gave a result of its own, the batch ends with a plain failure.
            batch.completion(batch.worst == ASYNC_RESULT_SUCCESS ? ASYNC_RESULT_FAILURE
                                                                 : batch.worst);
        }
    }
}

// ---- the overlays -------------------------------------------------------------------------------

RZHttpAgent::Bracket RZHttpAgent::beginTransactions() {
    const std::shared_ptr<Overlay>& overlay = m_overlays.back();
    // Only the first bracket shows the picture and only the last one closes it: with two open at a
    // time, the end of one changes nothing on the screen.
    if (overlay->openTransactions++ == 0 && overlay->layer) {
        overlay->layer->showCommunicatingPopup(kCommunicatingDelay);
    }
    return overlay;
}

void RZHttpAgent::endTransactions(const Bracket& bracket) {
    const std::shared_ptr<Overlay> overlay = bracket.lock();
    // The overlay may be gone with its screen, and the end of its bracket then does nothing.
    if (overlay && --overlay->openTransactions == 0 && overlay->layer) {
        overlay->layer->closeCommunicatingPopup(false);
    }
}

void RZHttpAgent::setCommunicationLayer(CommunicationOverlay* layer) {
    // A layer that is set again comes to the top with a new overlay, and loses the requests it
    // had.
    unsetCommunicationLayer(layer);
    m_overlays.push_back(std::make_shared<Overlay>(layer));
    if (m_shownPopup >= 0) {  // which lies below now
        // The popup counts as not shown, but its tag is still in m_popups, so the new screen shows
        // it again.
        m_shownPopup = -1;
        ReplyQueue::post([this] { settleBatches(); });
    }
}

void RZHttpAgent::forgetAll() {
    // A new overlay in place of the lowest one too, so that brackets opened before no longer
    // count.
    m_overlays.front() = std::make_shared<Overlay>();
    m_overlays.resize(1);
    m_popups.clear();
    m_shownPopup = -1;
    m_batches.clear();
    // Neither error callbacks nor completions are called for what is dropped. Requests in their
    // callback stay until finish() removes them.
    std::erase_if(m_requests,
                  [](const auto& entry) { return entry.second->state != State::InCallback; });
    // A pause may have been for parts that no longer exist, and nobody else would end it.
    RZMTWorker::instance().resume();
}

void RZHttpAgent::unsetCommunicationLayer(CommunicationOverlay* layer) {
    // Expects a real layer: a null one would match the lowest overlay.
    const auto found = std::ranges::find_if(
        m_overlays, [layer](const auto& overlay) { return overlay->layer == layer; });
    if (found == m_overlays.end()) {
        return;
    }
    // Held until the end, or the weak references of batches and requests would have expired before
    // they are compared with it.
    const std::shared_ptr<Overlay> gone = *found;
    m_overlays.erase(found);
    std::erase_if(m_batches,
                  [&](const auto& entry) { return entry.second.overlay.lock() == gone; });
    std::erase_if(m_requests, [&](const auto& entry) {
        const Request& request = *entry.second;
        // Dropped without a callback, except for a request that is in its callback just now.
        return request.state != State::InCallback && request.overlay.lock() == gone;
    });
    std::erase_if(m_popups, [this](int tag) { return !m_requests.contains(tag); });
    // If only the screen is gone and the request still waits, its popup is shown again on the
    // overlay that is on top now.
    if (!m_requests.contains(m_shownPopup) || m_popupOverlay.lock() == gone) {
        m_shownPopup = -1;
    }
    // As long as parts of other batches are left, a pause may still be needed, and settleBatches()
    // decides about it.
    if (!isExistMultiRequest()) {
        RZMTWorker::instance().resume();
    }
    if (m_shownPopup < 0) {
        ReplyQueue::post([this] { settleBatches(); });
    }
}
