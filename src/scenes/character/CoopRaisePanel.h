#pragma once

#include <array>

#include "data/coop/CoopAbilities.h"
#include "engine/Node.h"

class RZCommonButton;
class RZLabelAtlas;
class RZLabelTTF;
class RZSliderPopupItem;
namespace engine {
class ProgressTimer;
}

// Asks how far a character shall be raised for two players, on two tabs: his skills and luck, and
// his figures. Each unit costs medals.
class CoopRaisePanel : public engine::Node {
public:
    struct Actions {
        std::function<void(const CoopAbilities::Increase&)> raise;
        std::function<void()> close;
    };
    static CoopRaisePanel* create(const ShownCharacter& character, int priority,
                                  const Actions& actions);
    bool init(const ShownCharacter& character, int priority, const Actions& actions);
    using Node::init;

    // Shows the character as he is now, and celebrates what has risen since.
    void show(const ShownCharacter& character);

    // The player's medals are others by now: the chosen values were paid for, or can't be.
    bool isOutdated() const;

    // The back key does nothing while a rise is celebrated.
    bool isCelebrating() const { return m_isCelebrating; }

    void update(float dt) override;

private:
    enum class Tab { Skills, Figures };
    static constexpr int kRows = 3;

    struct Row {
        CoopAbilities::Way way = CoopAbilities::CAPTAIN_SKILL;
        CoopAbilities::Range range;
        std::vector<int> levels;
        // Children.
        RZSliderPopupItem* slider = nullptr;
        engine::ProgressTimer* gauge = nullptr;
        RZLabelTTF* remaining = nullptr;
        engine::Node* highest = nullptr;
        RZLabelAtlas* level = nullptr;
        RZLabelTTF* value = nullptr;
        RZLabelTTF* plus = nullptr;
    };

    void build(Tab tab);
    void addTabs();
    void addSliders(engine::Node* ground);
    void addSkillRow(Row& row, float y);
    void addFigureRow(Row& row, float y);
    void addConditions(engine::Node* panel);
    void addMedals();
    void addButtons();
    int getAdded(const Row& row) const;
    void showFigures();
    void showProgress(Row& row);

    ShownCharacter m_character{std::make_shared<CharacterDataDetail>(), 0};
    int m_priority = 0;
    Actions m_actions;
    Tab m_tab = Tab::Skills;
    int m_medals = 0;
    bool m_isCelebrating = false;
    std::array<Row, kRows> m_rows;
    // Children.
    RZLabelTTF* m_needed = nullptr;
    RZCommonButton* m_yes = nullptr;
};
