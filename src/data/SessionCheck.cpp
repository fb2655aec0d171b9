/*
 * Sends one call up to three times and reports a single SessionState at the end. ask() sends it,
 * the judge inside the call notes a status that means gone, and judge() then either reports or
 * schedules ask() again. m_isGone and m_failures carry what was learnt between these steps.
 */
#include "data/SessionCheck.h"

#include <algorithm>

#include "engine/Scheduler.h"

namespace {

class Check final : public engine::Object {
public:
    Check(RZHttpAgent& agent, ServerCall call, std::vector<int> goneStatuses, ReplyReader read,
          SessionCallback done)
        : m_agent(agent),
          m_call(std::move(call)),
          m_read(std::move(read)),
          m_done(std::move(done)) {
        m_call.errorHandling = HTTPERROR_HANDLING_CALLBACK;
        m_call.communicationHandling = HTTPERROR_HANDLING_CALLBACK;
        // The list is copied into the lambda, since the constructor's parameter is gone when an
        // error arrives. A gone session is a failure here too; m_isGone tells it apart.
        m_call.judge = [this, goneStatuses](const RZHttpError& error) {
            m_isGone = std::ranges::count(goneStatuses, error.getStatusCode()) > 0;
            return ASYNC_RESULT_FAILURE;
        };
    }

    void ask(float = 0) {
        // This reference keeps the object alive during the request, as checkSession() lets go of
        // its own at once.
        const auto end = [kept = engine::Ref<Check>(this)](RZHttpAgent&, ASYNC_RESULT result) {
            kept->judge(result);
        };
        callServer(m_agent, m_call, m_read, end);
    }

private:
    void judge(ASYNC_RESULT result) {
        constexpr int kTries = 3;
        // The third failure brings m_failures to 3 and ends as Unknown; before that, the wait is
        // one second, then two.
        if (result == ASYNC_RESULT_SUCCESS || m_isGone || ++m_failures == kTries) {
            m_done(m_agent, result == ASYNC_RESULT_SUCCESS ? SessionState::Exists
                            : m_isGone                     ? SessionState::Gone
                                                           : SessionState::Unknown);
        } else {
            engine::Scheduler::instance().scheduleOnce(this, &Check::ask,
                                                       static_cast<float>(m_failures));
        }
    }

    RZHttpAgent& m_agent;
    ServerCall m_call;
    const ReplyReader m_read;
    const SessionCallback m_done;
    bool m_isGone = false;
    int m_failures = 0;
};

}  // namespace

void checkSession(RZHttpAgent& agent, ServerCall call, std::vector<int> goneStatuses,
                  ReplyReader read, SessionCallback done) {
    engine::Ref<Check>::adopt(new Check(agent, std::move(call), std::move(goneStatuses),
                                        std::move(read), std::move(done)))
        ->ask();
}
