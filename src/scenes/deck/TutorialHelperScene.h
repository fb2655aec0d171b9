#pragma once

#include <functional>

#include "battle/data/QuestChoice.h"
#include "data/social/FriendData.h"
#include "scenes/deck/CrewSelectionScene.h"
#include "ui/scene/RZNormalScene.h"

// A new player learns how a quest is set out for: the only helper there is comes along, and the
// crew as it stands.
class TutorialHelperScene : public RZNormalScene {
public:
    // "next" makes the screen after the choice of the crew.
    TutorialHelperScene(Quest::QuestChoice choice, std::function<RZSceneBase*()> next)
        : m_choice(std::move(choice)), m_next(std::move(next)) {}

    void initAppearance() override;

private:
    void teach();
    void showHelper();

    const Quest::QuestChoice m_choice;
    const std::function<RZSceneBase*()> m_next;
    FriendData m_helper;
    // Children.
    engine::Node* m_row = nullptr;
    engine::Node* m_select = nullptr;
};

// The choice of a crew, of which nothing but its OK works. That leads on, and no quest begins.
class TutorialCrewSelectionScene : public CrewSelectionScene {
public:
    TutorialCrewSelectionScene(Quest::QuestChoice choice, const FriendData& helper,
                               std::function<RZSceneBase*()> next)
        : CrewSelectionScene(std::move(choice), helper), m_next(std::move(next)) {}

    void initAppearance() override;

private:
    const std::function<RZSceneBase*()> m_next;
};
