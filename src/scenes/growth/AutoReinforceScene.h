#pragma once

#include "data/growth/AutoReinforceManager.h"
#include "ui/character/CharacterGrid.h"
#include "ui/scene/RZNormalScene.h"

class RZMenuItemSprite;
class RZCommonButton;
class RZLabelTTF;

// The groups of the automatic power-up, each of which the player can switch: those of the plan, or
// those that he keeps out of it.
class AutoReinforceScene : public RZNormalScene {
public:
    enum class List { Plan, KeptOut };

    // Those who grow are brought up to date first, unless the player comes from the other list.
    explicit AutoReinforceScene(List list, bool isFromOtherList = false)
        : m_list(list), m_isFromOtherList(isFromOtherList) {}

    void update(float dt) override;

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    using Recipe = AutoReinforceManager::Recipe;

    std::string getTitle() const;
    void start();
    void show();
    engine::Node* createTitle(size_t group) const;
    void toggle(size_t group);
    void look(RZCharacterIconSprite& icon) const;
    bool hasOtherList() const;
    void addOtherListButton();
    void addPlanFrame();
    void addCountFrame();
    void showState();

    const List m_list;
    const bool m_isFromOtherList;
    AutoReinforceManager::Recipes m_recipes;
    bool m_isSeen = false;
    // Children.
    CharacterGrid* m_grid = nullptr;
    std::vector<engine::Node*> m_titles;  // in the grid
    RZMenuItemSprite* m_otherList = nullptr;
    RZCommonButton* m_confirm = nullptr;
    RZLabelTTF* m_figure = nullptr;  // the cost, or how many are kept out
};
