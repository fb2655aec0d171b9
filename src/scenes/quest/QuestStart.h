#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "battle/run/BattleEnd.h"
#include "framework/ui/animation/RZSSBinaryLoaderCache.h"
#include "resources/HeldResources.h"

class RZHttpAgent;
class RZLoadingPopup;
class RZSceneBase;

namespace Quest {

class CoopMatching;
struct QuestData;

// The way from the opened screen to the battle: asks the server for the quest, fetches and loads
// what it shows, and tells the server that it begins. An overlay keeps the player waiting.
class QuestStart : public WeakTarget {
public:
    // Why there is no battle; nothing when it can begin.
    using Done = std::function<void(std::optional<BattleEnd> refusal)>;
    QuestStart(RZSceneBase& scene, QuestData& quest, Done done);
    ~QuestStart();

    // Starts the quest that the QuestData name.
    void begin();
    // The quest is there; only what it shows is fetched again.
    void resume();
    // Once a frame.
    void poll();
    // Gives the back key to the search for a partner; false when that doesn't take it.
    bool goBack();
    // How much of what is downloaded has come.
    int percent() const { return m_percent; }

private:
    void ask();
    void started();
    // The server's answer can't make a battle.
    void refuse();
    void download();
    void showProgress();
    void hideProgress();
    void load();
    void loaded();
    void executed(RZHttpAgent& agent, int result);
    void end(std::optional<BattleEnd> refusal);

    RZSceneBase& m_scene;
    QuestData& m_quest;
    Done m_done;
    // Of a battle for two, until the partner is known.
    std::unique_ptr<CoopMatching> m_matching;
    HeldResources m_resources;
    // The animations of the first blows, read ahead so that the battle doesn't halt for them.
    MemoryRegistSSD m_animations;
    bool m_isResumed = false;
    int m_percent = 0;
    int64_t m_downloadSize = 0;
    // On the overlay, while something comes.
    RZLoadingPopup* m_progress = nullptr;
};

}  // namespace Quest
