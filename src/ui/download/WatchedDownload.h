#pragma once

#include <functional>
#include <limits>
#include <optional>
#include <set>
#include <vector>

#include "engine/Node.h"
#include "framework/platform/KeepAwake.h"
#include "resources/ResourceUpdate.h"

// One download of resources, run by its node's frames until all files are there. What failed waits
// for the player, who is asked once for all of it. If something of it fails again before any file
// comes, his next answer starts the game anew, with a new session and the server's newest list.
// When another download begins meanwhile, this one starts again after that.
class WatchedDownload : public engine::Node {
public:
    struct Plan {
        ResourceSelection selection;
        // Takes up the server's newest list first.
        bool isWithResourceList = false;
        bool isValidated = false;
        bool isMultiThread = false;
    };
    struct Events {
        // There is something to download; so many bytes.
        std::function<void(int64_t size)> started = {};
        std::function<void(int percentage, int fileCount)> progressed = {};
        // Around the question to the player.
        std::function<void()> interrupted = {};
        std::function<void()> resumed = {};
        std::function<void()> finished = {};
    };

    static WatchedDownload* create(Plan plan, Events events);

    ~WatchedDownload() override;
    bool init(Plan plan, Events events);
    using Node::init;

    // So many failures in a row come again by themselves before the player hears of them.
    static constexpr int ALWAYS_SILENT = std::numeric_limits<int>::max();
    void setSilentRetries(int count) { m_silentRetries = count; }

    // A screen that is left takes its download with it; on its return that begins again.
    void onEnter() override;
    void onExit() override;
    void update(float dt) override;

private:
    void start();
    void end();
    void receive(UpdateCallbackMessage* message);
    void fail(const ResEntry* entry);
    void askPlayer();
    void answered();
    void retry();
    void retryLater(float);

    // The one at the end runs; the others wait for it.
    static inline std::vector<WatchedDownload*> s_downloads;

    Plan m_plan;
    Events m_events;
    int m_silentRetries = 0;
    int m_failures = 0;
    bool m_isFinished = false;
    bool m_isRunning = false;
    bool m_isRefused = false;
    // Null stands for a request that was not for a file.
    std::vector<const ResEntry*> m_failed;
    // By the player, since the last file.
    std::set<const ResEntry*> m_triedAgain;
    std::optional<KeepAwake> m_keepAwake;
    engine::Ref<engine::Node> m_question;  // a child
};
