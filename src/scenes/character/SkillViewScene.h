#pragma once

#include "ui/character/DetailBoard.h"
#include "ui/scene/RZNormalScene.h"

// All skills of a character at once, for quests or for the arena.
class SkillViewScene : public RZNormalScene {
public:
    enum class For { Quests, Arena };

    // "changed" is told the form that is shown from then on.
    SkillViewScene(ShownCharacter character, For what, bool canChangeForm,
                   std::function<void(int form)> changed)
        : m_character(std::move(character)),
          m_for(what),
          m_canChangeForm(canChangeForm),
          m_changed(std::move(changed)) {}

    void onEnterTransitionDidFinish() override;

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    // Builds all of it anew for each form.
    void build();
    float addQuestSkills();
    float addArenaSkills();
    void addTags(float top);
    // For quests: the character's name and icon, and the button for his other forms.
    void addNamePlate(DetailBoard& plate);
    void changeForm();
    void leave();
    void showTagHelp();

    ShownCharacter m_character;
    const For m_for;
    const bool m_canChangeForm;
    const std::function<void(int)> m_changed;
    // From when the screen has slid in until it leaves.
    bool m_isReady = false;
    DimBackground m_ground{};
    engine::Node* m_content = nullptr;  // a child
};
