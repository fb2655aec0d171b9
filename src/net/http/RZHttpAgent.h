#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/AsyncResult.h"
#include "net/http/CommunicationOverlay.h"
#include "net/http/RZHttpConnector.h"
#include "net/http/RZHttpError.h"
#include "net/http/RZHttpResponse.h"

// What follows when a request fails: a popup with these buttons, or no popup.
enum HTTPERROR_HANDLING_TYPE {
    HTTPERROR_HANDLING_SELECT = 0,    // abort or retry
    HTTPERROR_HANDLING_RETRY = 1,     // only retry
    HTTPERROR_HANDLING_GO_TITLE = 2,  // OK, then back to the title
    HTTPERROR_HANDLING_NOTICE = 3,    // OK, then the error callback
    HTTPERROR_HANDLING_CALLBACK = 4,  // the error callback at once
    HTTPERROR_HANDLING_TERMINATE = 5  // back to the title at once
};

// The road of every request to the game server; data managers take it by way of callServer(). A
// request is created, which gives its tag, adjusted where its endpoint needs that, and started; it
// then ends in exactly one of its callbacks, unless the game returns to the title or the screen
// that asked is gone. Main thread only.
class RZHttpAgent {
public:
    using SuccessCallback = std::function<void(const RZHttpResponse&)>;
    using ErrorCallback = std::function<void(const RZHttpError&)>;
    using PopupCallback = std::function<void(POPUP_BUTTON_TYPE)>;
    // Of a batch: success, or the worst that one of its parts reported.
    using BatchCallback = std::function<void(ASYNC_RESULT)>;

    static RZHttpAgent& getInstance();

    // ---- requests; a batch tag makes the request a part of that batch ----
    int createGetRequest(const std::string& url, int batchTag = 0);
    int createDeleteRequest(const std::string& url, int batchTag = 0);
    int createPostRequest(const std::string& url, const std::string& body = {}, int batchTag = 0);

    void setStatusCodeErrorHandlingType(int tag, int statusCode, HTTPERROR_HANDLING_TYPE type);
    void setDefaultStatusCodeErrorHandlingType(int tag, HTTPERROR_HANDLING_TYPE type);
    void setCommunicationErrorHandlingType(int tag, HTTPERROR_HANDLING_TYPE type);
    // Accepts statuses; without one exactly 200.
    void setStatusCodeFilter(int tag, std::function<bool(int)> filter);
    // For endpoints that ask about open purchases in the web store.
    void enableCheckWebStoreSession(int tag);
    // For files instead of JSON.
    void setDownload(int tag);

    // A lost connection is tried again so many times before the player hears of it. A part of a
    // batch waits until that begins.
    bool startRequest(int tag, SuccessCallback onSuccess, ErrorCallback onError, int retries = 0);

    // ---- from inside a request's callback ----
    // Sends the request again; the next answer reaches the same callbacks.
    bool redoRequest(int tag);
    // For long work: the request stays open, and goes on with this callback in a later frame.
    void continueLater(int tag, std::function<void()> callback);
    // The retry button sends the request again, any other one goes to the callback.
    void showResultPopup(int tag, const std::string& title, const std::string& message, int buttons,
                         PopupCallback callback = {});
    void showUnexpectedErrorPopup(int tag, int buttons, PopupCallback callback = {});
    // Lets the request's batch end with this result.
    void setMultiRequestAsyncError(int tag, ASYNC_RESULT result);

    // ---- batches ----
    int createBatchTag() { return ++m_lastBatchTag; }
    void startMultiThreadRequest(int batchTag, BatchCallback completion);
    bool isExistMultiRequest() const;
    // Gives up a batch: its parts are dropped and nobody is told. False when it had not started or
    // has ended.
    bool clearMultiRequest(int batchTag);

    // ---- the overlays, the latest over the others ----
    struct Overlay;
    using Bracket = std::weak_ptr<Overlay>;
    // While a bracket is open its overlay shows, after a moment, that the game talks to the server.
    Bracket beginTransactions();
    void endTransactions(const Bracket& bracket);
    // Requests made from now on belong to it.
    void setCommunicationLayer(CommunicationOverlay* overlay);
    // Everything that it waited for is forgotten.
    void unsetCommunicationLayer(CommunicationOverlay* overlay);
    // All overlays, and all that anybody waits for.
    void forgetAll();
    // Leaves the screen for the title; false when there is none.
    bool goInitializeScene();
    // Expires with the overlay, for steps between requests that are no requests themselves.
    Bracket screenHandle() const { return m_overlays.back(); }

    static ErrorReply parseErrorResponse(const RZHttpError& error);
    static int getErrorCode(const RZHttpError& error) { return parseErrorResponse(error).code; }

private:
    // Active: being made, waiting for its batch, or under way. Its answer makes it InCallback, and
    // it ends with that call, unless it was sent again, goes on in a later frame (Interrupted) or
    // has a popup (WaitsForPlayer). A Failed part waits for the other transfers of its batch, which
    // ends then.
    enum class State { Active, InCallback, Interrupted, WaitsForPlayer, Failed };
    struct Request;

    RZHttpAgent();

    int createRequest(const std::string& url, RZHttpConnector::Method method,
                      const std::string& body, int batchTag);
    Request* find(int tag, State state) const;
    void send(Request& request);
    void resend(Request& request);

    void receive(const RZHttpResponse& response);
    void receiveError(const RZHttpError& error);
    void handleError(Request& request, HTTPERROR_HANDLING_TYPE type);
    void finish(Request& request, const std::function<void()>& callback);
    void finishWithError(Request& request);
    void terminate(Request& request);

    void queuePopup(Request& request, RequestPopup popup, PopupCallback callback);
    void showNextPopup();
    void popupClosed(int tag, POPUP_BUTTON_TYPE button);
    void retryFromPopup(Request& request);

    bool hasParts(int batchTag) const;
    void completeIfDone(int batchTag);
    void failPart(Request& request);
    void pauseBatches();
    void settleBatches();
    void endFailedBatches();

    int m_nextTag = 0;
    int m_lastBatchTag = 0;
    // The first stands for requests that no overlay waits for.
    std::vector<std::shared_ptr<Overlay>> m_overlays;
    std::map<int, std::unique_ptr<Request>> m_requests;
    std::vector<int> m_popups;  // requests that need one
    int m_shownPopup = -1;
    Bracket m_popupOverlay;  // of the shown popup

    struct Batch {
        BatchCallback completion;
        Bracket overlay;
        ASYNC_RESULT worst = ASYNC_RESULT_SUCCESS;
    };
    std::map<int, Batch> m_batches;
};
