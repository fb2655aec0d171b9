#pragma once

#include "net/http/ServerCall.h"
#include "resources/HeldResources.h"
#include "scenes/questresult/StepScene.h"

class ResultDrops;
class ResultPanel;
class RZTextArea;

// What a won quest has brought, one after the other; a tap hurries it and at last leads on.
class QuestResultScene : public StepScene {
public:
    enum class From { Battle, Backup };

    explicit QuestResultScene(From from = From::Battle) : m_from(from) {}
    ~QuestResultScene() override;

protected:
    void initLogic() override;
    void backButtonPressed() override;

private:
    // ---- the result ----
    void fetchResult();
    static void tellReadScenarios(RZHttpAgent& agent, AsyncCallback then);
    void resultLoaded(ASYNC_RESULT answer);
    void tellFailure(const std::string& title, const std::string& message);
    void fetchCharacters();

    // ---- the screen ----
    void build();
    void addTitles();
    void addSteps();
    void addEarnings();
    void addCoopEarnings(StepQueue::Step countMoney);
    void addLuckButton();
    StepQueue::Step countExperience(int64_t target);
    std::vector<StepQueue::Step> levelUp();
    void addFirstClear();
    void addDrops();
    StepQueue::Step openDrops();
    StepQueue::Step showNewCharacter();
    StepQueue::Step slideIn(engine::Node* node, bool isFromLeft = false);
    // Shows a text until the player taps.
    std::vector<StepQueue::Step> showText(RZTextArea* text);
    void leave();
    void makeRoom();

    const From m_from;
    HeldResources m_resources;
    bool m_mayLeave = false;
    // Children.
    engine::Node* m_title = nullptr;
    engine::Node* m_areaName = nullptr;
    engine::Node* m_questTitle = nullptr;
    ResultPanel* m_panel = nullptr;
    ResultDrops* m_drops = nullptr;
};

// The result that was being shown when the game ended.
class ResumedQuestResultScene : public QuestResultScene {
public:
    ResumedQuestResultScene() : QuestResultScene(From::Backup) {}
};
