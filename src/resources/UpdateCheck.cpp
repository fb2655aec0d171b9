/*
 * Finds out what is missing by a chain of requests and a comparison in the background, moved on by
 * the caller's poll(). m_step names what poll() does next: a step that sends something sets Wait,
 * and a callback later sets the step that follows. The path leads from the list's address through
 * the list and the comparison to Done, with a notice to the server before that if the comparison
 * is complete.
 */
#include "resources/UpdateCheck.h"

#include "framework/core/Clock.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/WeakPointer.h"
#include "framework/platform/BackgroundWork.h"
#include "net/http/RZHttpAgent.h"
#include "resources/ResListDownload.h"

namespace {

constexpr int64_t kPause = 1'000;

}  // namespace

UpdateCheck::UpdateCheck(ResourceSelection selection, bool isValidated)
    : m_selection(std::move(selection)), m_isValidated(isValidated) {}

// Defined here because the header only declares ResListDownload, and deleting it takes the whole
// type.
UpdateCheck::~UpdateCheck() = default;

const ResListComparison* UpdateCheck::poll() {
    if (Clock::monotonicMilliseconds() >= m_notBefore) {
        switch (m_step) {
        case Step::RequestAddress: requestAddress(); break;
        case Step::SendCompletion: sendCompletion(); break;
        case Step::Wait: break;
        // The result is held back while removeOldResources() answers true, so the removal can
        // spread over several frames. The pointer still belongs to this object.
        case Step::Done: return m_result->removeOldResources() ? nullptr : m_result.get();
        }
    }
    return nullptr;
}

// With the clock at 5,000, the step is taken by the first poll() at 6,000 or later.
void UpdateCheck::repeat(Step step) {
    m_step = step;
    m_notBefore = Clock::monotonicMilliseconds() + kPause;
}

void UpdateCheck::requestAddress() {
    // Set before sending, so that the next frame doesn't send a second request.
    m_step = Step::Wait;
    RZHttpAgent& agent = RZHttpAgent::getInstance();
    const int tag =
        agent.createGetRequest(KorvelCommon::m_host_app + KorvelCommon::m_res_list_path);
    agent.setDefaultStatusCodeErrorHandlingType(tag, HTTPERROR_HANDLING_RETRY);
    agent.startRequest(
        tag, whileAlive(this, [this](const RZHttpResponse& response) { receiveAddress(response); }),
        whileAlive(this, [this](const RZHttpError&) { repeat(Step::RequestAddress); }));
}

void UpdateCheck::receiveAddress(const RZHttpResponse& response) {
    const std::string address = ResListDownload::readAddress(response);
    // The address of a list that could not be read may be outdated. So the player's retry asks for
    // it again.
    if (address.empty() || std::exchange(m_hasListFailed, false)) {
        // After a failed list, the next address only leads to this popup; the one that comes after
        // the retry starts the download.
        RZHttpAgent::getInstance().showUnexpectedErrorPopup(
            response.getTag(), POPUP_BUTTON_RETRY,
            whileAlive(this, [this](POPUP_BUTTON_TYPE) { repeat(Step::RequestAddress); }));
        return;
    }
    m_listDownload =
        std::make_unique<ResListDownload>(address, [this](bool isTaken) { receiveList(isTaken); });
}

void UpdateCheck::receiveList(bool isTaken) {
    if (!isTaken) {
        m_hasListFailed = true;
        repeat(Step::RequestAddress);
        return;
    }
    runInBackground(
        [list = ResList::current, selection = m_selection, isValidated = m_isValidated] {
            return std::make_unique<ResListComparison>(list, selection, isValidated, true);
        },
        whileAlive(this, [this](std::unique_ptr<ResListComparison> result) {
            // Asked before the move, which leaves result null.
            m_step = result->isComplete() ? Step::SendCompletion : Step::Done;
            m_result = std::move(result);
        }));
}

// The server gives its reward for a complete download when it hears of it.
void UpdateCheck::sendCompletion() {
    m_step = Step::Wait;
    RZHttpAgent& agent = RZHttpAgent::getInstance();
    const int tag = agent.createPostRequest(KorvelCommon::m_host_app + "/download_bonuses/finish");
    agent.setDefaultStatusCodeErrorHandlingType(tag, HTTPERROR_HANDLING_RETRY);
    agent.startRequest(
        tag, whileAlive(this, [this](const RZHttpResponse&) { m_step = Step::Done; }),
        whileAlive(this, [this](const RZHttpError&) { repeat(Step::SendCompletion); }));
}
