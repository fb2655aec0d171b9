#pragma once

#include <memory>

#include "framework/core/Artillery.h"
#include "framework/net/WebRequest.h"

namespace lussetBase::Net {

// Runs a request as the job of a worker. Cancelled before its turn, the request ends with
// EVENT_ERROR_ABORTED.
class AsyncWebRequestWorker final : public Threading::ArtilleryDelegate {
public:
    explicit AsyncWebRequestWorker(std::shared_ptr<WebRequest> request)
        : m_request(std::move(request)) {}

    void awakeFromArtillery() override { m_request->beginGetResponse(); }
    bool doneFromArtillery() override { return true; }
    bool cancelFromArtillery() override {
        m_request->abort();
        m_request->beginGetResponse();
        return true;
    }

private:
    const std::shared_ptr<WebRequest> m_request;
};

}  // namespace lussetBase::Net
