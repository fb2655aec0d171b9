#pragma once

#include "ui/character/CharacterVisit.h"
#include "ui/character/DetailBoard.h"

// The page of a character with its values and skills for quests.
class StatusPage : public DetailBoard {
public:
    struct Actions {
        Asked explain;
        std::function<void()> changeForm;
        std::function<void()> showSkills;
        std::function<void()> showCombinations;
        // The first time in a visit the page opens with sound.
        bool isOpening = false;
    };
    static StatusPage* create(const ShownCharacter& character, const CharacterVisit& visit,
                              const Actions& actions);
    bool init(const ShownCharacter& character, const CharacterVisit& visit, const Actions& actions);
    using DetailBoard::init;

private:
    void addHead();
    void addStars();
    void addValues();
    void addLevel();
    void addExperience();
    void addCost();
    void addSlots();
    bool hasSupportSign() const;
    void addSupportSkill();
    void addMemberSigns();
    void addSpecialActions();
    void addExceeding();
    void addEventBoost();
    void addFormButton();
    void addTopRightButton();

    bool isRare() const;
    const CharacterDataDetail& whole() const { return *m_character->whole; }
    const CharacterDataDetail& shown() const { return *m_character->record; }
    bool isOthers() const { return m_visit->owner == CharacterVisit::Owner::Others; }

    // These three are only valid while the page is made.
    const ShownCharacter* m_character = nullptr;
    const CharacterVisit* m_visit = nullptr;
    const Actions* m_actions = nullptr;
};
