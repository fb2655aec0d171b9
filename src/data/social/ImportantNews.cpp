#include "data/social/ImportantNews.h"

#include "data/social/GiftReceipt.h"
#include "data/social/MessageDataManager.h"
#include "net/http/HttpStatus.h"
#include "net/http/TellServer.h"

namespace {

// What the server no longer knows, it no longer waits for.
std::optional<ASYNC_RESULT> judgeReport(const RZHttpError& error) {
    return error.getStatusCode() == HTTP_STATUS_GONE ? ASYNC_RESULT_SUCCESS : ASYNC_RESULT_FAILURE;
}

}  // namespace

std::optional<MessageModel> ImportantNews::message() const {
    return m_messages.empty() ? std::nullopt : std::optional(m_messages.front());
}

void ImportantNews::answer(Answer answer) {
    if (m_step == Step::Show) {
        m_answer = answer;
        m_step = Step::Report;
    }
}

void ImportantNews::ask(RZHttpAgent& agent, AsyncCallback done) const {
    switch (m_step) {
    case Step::Download: MessageDataManager::syncImportantMessages(agent, std::move(done)); break;
    case Step::Reset:
        tellServer(agent,
                   {.path = "/admin_gifts/reset_read_important_notice.json",
                    .body = "",
                    .statusHandling = {{HTTP_STATUS_GONE, HTTPERROR_HANDLING_CALLBACK}}},
                   std::move(done));
        break;
    case Step::Report:
        tellServer(
            agent,
            {.path = "/admin_gifts/" + std::to_string(m_messages.front().adminGiftId.value()) +
                     "/read_important_notice.json",
             .body = "",
             .errorHandling = HTTPERROR_HANDLING_SELECT,
             .statusHandling = {{HTTP_STATUS_GONE, HTTPERROR_HANDLING_CALLBACK}},
             .communicationHandling = HTTPERROR_HANDLING_SELECT,
             .judge = judgeReport},
            std::move(done));
        break;
    case Step::TakeGift:
        GiftReceipt::receive(
            agent, m_messages.front().messageId,
            [done = std::move(done)](RZHttpAgent& same, const GiftReceipt::Outcome& outcome) {
                done(same, outcome.received > 0 ? ASYNC_RESULT_SUCCESS : ASYNC_RESULT_FAILURE);
            });
        break;
    case Step::Show:
    case Step::Leave: break;
    }
}

// A gift that can't be taken here waits in the inbox, as that of any mail, also for whoever would
// delete it. Else it would hold up all later notices, and come again as one at each start.
void ImportantNews::leaveGift() {
    const uint64_t id = m_messages.front().messageId;
    MessageModel::passOverNews(id);
    if (auto mail = MessageModel::find(id)) {
        mail->messageType = MessageModel::MESSAGE_TYPE_GIFT;
        if (m_answer == Answer::Protect) {
            mail->isProtected = !mail->isProtected;
        }
        mail->setReadState(false);
    }
    m_messages.pop_front();
    showNext();
}

void ImportantNews::end(ASYNC_RESULT result) {
    const bool isDone = result == ASYNC_RESULT_SUCCESS;
    if (m_step == Step::TakeGift && !isDone) {
        leaveGift();
        return;
    }
    if (!isDone) {
        m_hasFailed = true;
        m_step = Step::Leave;
        return;
    }
    switch (m_step) {
    case Step::Download: {
        const auto messages = MessageModel::getImportantMessage();
        m_messages.assign(messages.begin(), messages.end());
        if (m_messages.empty() && !m_hasReset) {
            m_step = Step::Reset;
        } else {
            // Without any even after a reset, what the server waits for can't be read.
            m_hasFailed = m_messages.empty();
            showNext();
        }
        break;
    }
    case Step::Reset:
        m_hasReset = true;
        m_step = Step::Download;
        break;
    case Step::Report:
        // These two bring nothing before the player has drawn or chosen.
        if (m_messages.front().isGashaTicket() || m_messages.front().isSerial()) {
            leaveGift();
            break;
        }
        if (m_messages.front().giftId != uint64_t{0}) {
            m_step = Step::TakeGift;
            break;
        }
        [[fallthrough]];
    case Step::TakeGift: finish(); break;
    case Step::Show:
    case Step::Leave: break;
    }
}

void ImportantNews::finish() {
    const MessageModel message = std::move(m_messages.front());
    m_messages.pop_front();
    const uint64_t id = message.messageId;
    // So that it counts as read even if the table can't be written.
    MessageModel::passOverNews(id);
    MessageModel::setReadState(id, true);
    if (m_answer == Answer::Delete || message.messageType == MessageModel::MESSAGE_TYPE_IMPORTANT) {
        MessageModel::deleteRead(id);
    } else if (m_answer == Answer::Protect) {
        MessageModel::protect(id, !message.isProtected);
    }
    m_answer = Answer::Ok;
    showNext();
}

void ImportantNews::showNext() {
    m_step = m_messages.empty() ? Step::Leave : Step::Show;
}
