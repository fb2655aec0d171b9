#pragma once

#include <functional>
#include <vector>

#include "battle/data/QuestChoice.h"
#include "db/models/master/world/MstAreaMapScenarioModel.h"
#include "scenes/deck/QuestTerms.h"

class RZNormalScene;
class RZPopupWindow;

// From the chosen crew into the battle: questions and checks one after the other, each of which may
// end it.
class CrewDeparture {
public:
    struct Outcomes {
        std::function<void()> cancelled;
        // Called before a story, through which the screen may be seen; the battle follows it.
        std::function<void()> leaving;
        // Covers the screen before the change.
        std::function<void(std::function<void()> then)> close;
    };
    CrewDeparture(RZNormalScene& screen, Quest::QuestChoice choice, const QuestTerms& terms,
                  Outcomes outcomes);

    // "rate" is by how much the quest's price and gain are multiplied.
    void begin(size_t crew, int rate);

    // Until its first clear it costs nothing, and gives twice as much where that is offered.
    bool isFree() const;
    bool isFreeAndDouble() const;
    // Whether he can choose to go for twice or three times as much.
    bool hasRates() const;

private:
    void checkStamina();
    void checkConditions();
    void askForReview();
    void saveCrews();
    void checkNews();
    void leave();
    void playStories(bool hasToldOne = false);
    void openBattle();

    // Asks a question, below lines in a box.
    void ask(const std::string& title, const std::string& question,
             const std::vector<std::string>& lines, std::function<void()> yes,
             std::function<void()> no);

    RZNormalScene& m_screen;
    Quest::QuestChoice m_choice;
    const QuestTerms& m_terms;
    const Outcomes m_outcomes;
    std::vector<AreaMapScenarioData> m_stories;
};
