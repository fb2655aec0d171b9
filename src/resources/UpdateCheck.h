#pragma once

#include <cstdint>
#include <memory>

#include "resources/ResListComparison.h"
#include "resources/ResourceSelection.h"

class ResListDownload;
class RZHttpResponse;

// Finds out once whether anything has to be downloaded. When a request fails, the player is asked
// and it is sent again; the check ends with the answer or with the object.
class UpdateCheck : public std::enable_shared_from_this<UpdateCheck> {
public:
    UpdateCheck(ResourceSelection selection, bool isValidated);
    ~UpdateCheck();

    // To be called every frame until it answers the result; by then what is damaged or not listed
    // any more has been deleted. Main thread only.
    const ResListComparison* poll();

private:
    enum class Step { RequestAddress, SendCompletion, Wait, Done };

    void requestAddress();
    void receiveAddress(const RZHttpResponse& response);
    void receiveList(bool isTaken);
    void sendCompletion();
    // Repeats a step after a pause, since the player wasn't asked.
    void repeat(Step step);

    const ResourceSelection m_selection;
    const bool m_isValidated;
    Step m_step = Step::RequestAddress;
    int64_t m_notBefore = 0;  // of the monotonic clock, in milliseconds
    std::unique_ptr<ResListDownload> m_listDownload;
    bool m_hasListFailed = false;
    std::unique_ptr<ResListComparison> m_result;
};
