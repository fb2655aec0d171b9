/*
 * Declares the scene that takes over a prepared power-up context and holds on to it for its whole
 * life, since the member is const. Its methods share that context, the marks built from the
 * context's selection and a queue of checks. The material selection scene hands its own context to
 * the constructor, so the selection made there arrives here without being passed separately.
 */
#pragma once

#include <deque>

#include "data/growth/GrowthChecks.h"
#include "data/growth/ReinforceManager.h"
#include "resources/HeldResources.h"
#include "scenes/growth/MaterialMarks.h"
#include "ui/scene/RZNormalScene.h"

class DetailBoard;

// The last look before a power-up: who grows, whom that takes and what it brings. From here the
// characters are spent.
class ReinforceConfirmScene : public RZNormalScene {
public:
    using Context = ReinforceManager::Context;

    // Stores the context and draws nothing; the base class hooks below do the rest.
    explicit ReinforceConfirmScene(Context context) : m_context(std::move(context)) {}

    void callbackFromPopScene() override;

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    // ---- the way in ----
    void takeBase();
    void build();
    void begin();
    bool isValid() const;
    bool showFirstHelp();

    // ---- what is shown ----
    void addButtons();
    void addMaterials();
    void addSameCharacterBonus(RZCharacterIconSprite& icon,
                               const CharacterDataDetail& material) const;
    void addMaterial(size_t slot, const engine::Point& place);
    void addHelpButton();
    void showTeamSkillHelp(bool showsAll);
    void showHelp(const char* file);
    void look(const CharacterDataLite& character, bool isMaterial);
    void changeBase();
    void changeMaterials();

    // ---- questions ----
    void askForPowerUp();
    void askNext();
    void askForPotentialLevels();
    void askForPlusPoints();
    void showCoinGuide();

    // ---- the requests ----
    void powerUp();
    void askForOpenChoice();
    void execute();
    void executed(ASYNC_RESULT result);
    void askWhetherItHappened();
    void refused(ASYNC_RESULT result);

    bool isForStatus() const { return m_context->kind == REINFORCE_STATUS; }

    // Must stay declared above m_marks. Members are initialised in order of declaration, and the
    // initialiser of m_marks already reads the selection through this one, so the context may not
    // be null.
    const Context m_context;
    MaterialMarks m_marks{m_context->selection};
    HeldResources m_pictures;
    std::deque<PowerUpCheck> m_questions;
    DetailBoard* m_materials = nullptr;  // a child
};
