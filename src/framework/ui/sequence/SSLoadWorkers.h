#pragma once

#include <deque>
#include <functional>

#include "framework/platform/WNScheduler.h"
#include "framework/ui/sequence/SSPlayer.h"

struct SSPlayerRequest {
    std::string file;
    std::string imageFolder;
    SSPlayer::Replacements replacements;
};

// Makes one player each frame, so that none of them holds up the screen.
class SSPlayerLoadWorker : public lussetApp::util::IWNScheduleWorker {
public:
    // Null for a file that can't be read; "index" is the request's.
    using Loaded = std::function<void(size_t index, SSPlayer* player)>;

    SSPlayerLoadWorker(std::vector<SSPlayerRequest> requests, Loaded loaded)
        : m_requests(std::move(requests)), m_loaded(std::move(loaded)) {}

    void start(lussetApp::util::WNScheduler*) override {}
    void update(lussetApp::util::WNScheduler*, float) override;
    bool requestCancel(lussetApp::util::WNScheduler*) override { return m_isCancelled = true; }
    void end(lussetApp::util::WNScheduler*) override {}
    bool isDone(lussetApp::util::WNScheduler*) override {
        return m_isCancelled || m_next == m_requests.size();
    }

private:
    std::vector<SSPlayerRequest> m_requests;
    Loaded m_loaded;
    size_t m_next = 0;
    bool m_isCancelled = false;
};

// Brings the pictures that animations use into the memory, one after the other. They are read and
// decoded on another thread.
class SSTextureLoadWorker : public lussetApp::util::IWNScheduleWorker, public WeakTarget {
public:
    using Loaded = std::function<void(const std::string& picture)>;

    SSTextureLoadWorker(std::vector<SSPlayerRequest> requests, Loaded loaded)
        : m_requests(std::move(requests)), m_loaded(std::move(loaded)) {}

    void start(lussetApp::util::WNScheduler*) override;
    void update(lussetApp::util::WNScheduler*, float) override {}
    // A picture that is being loaded is finished first.
    bool requestCancel(lussetApp::util::WNScheduler*) override;
    void end(lussetApp::util::WNScheduler*) override {}
    bool isDone(lussetApp::util::WNScheduler*) override { return !m_isLoading; }

private:
    void loadNext();

    std::vector<SSPlayerRequest> m_requests;
    Loaded m_loaded;
    std::deque<std::string> m_pictures;
    bool m_isLoading = false;
};
