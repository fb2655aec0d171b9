#pragma once

#include "data/quest/QuestInfo.h"
#include "resources/HeldResources.h"
#include "ui/scene/RZNormalScene.h"

class RZSSPlayer;

// After some quests a stronger enemy lies in wait. The player fights him at once, with the same
// crew and helper, or goes back to the map below; he is asked only once.
class ExtraQuestScene : public RZNormalScene {
public:
    // Null when there is no such quest, or nobody in it.
    static ExtraQuestScene* create(int questId);

    void initAppearance() override;

protected:
    void backButtonPressed() override { decline(); }

private:
    explicit ExtraQuestScene(QuestInfo quest) : m_quest(std::move(quest)) {}

    void build();
    void showBoard();
    void showQuestion();
    void addNames();
    void addButtons();
    void challenge();
    void decline();
    void leave();

    const QuestInfo m_quest;
    HeldResources m_resources;
    bool m_isWaiting = false;
    // Children.
    RZSSPlayer* m_enemy = nullptr;
    RZSSPlayer* m_board = nullptr;
    engine::Node* m_question = nullptr;
};
