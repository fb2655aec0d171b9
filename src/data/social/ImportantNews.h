#pragma once

#include <deque>
#include <optional>

#include "db/models/user/MessageModel.h"
#include "net/http/ServerCall.h"

// The notices that the player has to read before the server does anything else for him, the oldest
// first. A screen shows them and says what he answers.
class ImportantNews {
public:
    enum class Step {
        Download,
        Reset,  // the server sends those again that it still waits for
        Show,
        Report,
        TakeGift,
        Leave,
    };
    enum class Answer { Ok, Delete, Protect };

    Step step() const { return m_step; }
    // Nothing where none is open.
    std::optional<MessageModel> message() const;

    void answer(Answer answer);
    // Asks the server for what the step needs. The screen tells how that ended.
    void ask(RZHttpAgent& agent, AsyncCallback done) const;
    void end(ASYNC_RESULT result);
    // Then the screen that led here must not go on: it would only be sent here again.
    bool hasFailed() const { return m_hasFailed; }

private:
    void showNext();
    void leaveGift();
    void finish();

    Step m_step = Step::Download;
    bool m_hasReset = false;
    bool m_hasFailed = false;
    Answer m_answer = Answer::Ok;
    std::deque<MessageModel> m_messages;
};
