#pragma once

#include <memory>

#include "battle/data/QuestChoice.h"
#include "data/deck/ClearedCrew.h"
#include "scenes/deck/QuestTerms.h"
#include "ui/scene/RZNormalScene.h"

// The crew with which a quest was cleared last, to be taken over.
class ClearedCrewScene : public RZNormalScene {
public:
    // Taken over, it takes the place of the player's crew with that number.
    ClearedCrewScene(Quest::QuestChoice choice, size_t number)
        : m_choice(std::move(choice)), m_number(number) {}

    void initAppearance() override;

protected:
    void backButtonPressed() override;

private:
    void addTexts(bool canBeTaken);
    void addButtons(bool canBeTaken);
    void takeOver();
    void showDetails(const CharacterDataDetail& character, bool isHelper, bool isSupporter);

    const Quest::QuestChoice m_choice;
    const size_t m_number;
    ClearedCrew m_cleared;
    std::unique_ptr<QuestTerms> m_terms;
};
