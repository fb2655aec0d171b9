#pragma once

#include <functional>
#include <vector>

#include "resources/HeldResources.h"
#include "resources/UpdateRun.h"

class RZHttpAgent;
class RZLoadingPopup;
class RZSceneBase;

namespace Quest {

struct QuestData;

// The way from the opened screen to the battle: asks the server for the quest, fetches and loads
// what it shows, and tells the server that it begins. An overlay keeps the player waiting.
class QuestStart : public WeakTarget {
public:
    // The answer tells whether there is a battle.
    using Done = std::function<void(bool isReady)>;
    QuestStart(RZSceneBase& scene, QuestData& quest, Done done);
    ~QuestStart();

    void begin();
    // The quest is there; only what it shows is fetched again.
    void resume();
    // Once a frame.
    void poll();

private:
    void started(RZHttpAgent& agent, int result);
    void download();
    void downloadTold(UpdateCallbackMessage* message);
    void askForRetry(const ResEntry* entry);
    void load();
    void loaded();
    void executed(RZHttpAgent& agent, int result);
    void end(bool isReady);

    RZSceneBase& m_scene;
    QuestData& m_quest;
    Done m_done;
    HeldResources m_resources;
    bool m_isDownloading = false;
    bool m_isResumed = false;
    // On the overlay, while something comes.
    RZLoadingPopup* m_progress = nullptr;
};

}  // namespace Quest
