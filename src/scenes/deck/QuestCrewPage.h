#pragma once

#include <vector>

#include "data/character/EventCharacterBoosts.h"
#include "data/deck/DeckManager.h"
#include "data/deck/TeamSkills.h"
#include "scenes/deck/CrewEditor.h"
#include "scenes/deck/CrewPage.h"
#include "scenes/deck/CrewParts.h"
#include "ui/character/CharacterIconValue.h"

class CrewMember;

class RZCharacterIconSprite;
class RZSlideText;

// A crew for quests in its editor: members with their supporters, the captain's skill, team skills
// and the ship. A crew for an event also shows the enemy that waits for it.
class QuestCrewPage : public CrewPage {
public:
    static QuestCrewPage* create(CrewEditor& editor, DeckManager& crews, size_t number);
    bool init(CrewEditor& editor, DeckManager& crews, size_t number);
    using CrewPage::init;

    void refresh() override;
    void setMembersVisible(bool isVisible) override;
    std::vector<engine::Node*> findSkill(Skill skill) const override;

protected:
    void build() override;

private:
    const Deck& getCrew() const { return m_crews->getDeck(m_number); }
    // Whether the crews are for an event, where an enemy waits for each of them.
    bool isOfEvent() const;
    // Whether the quest lends the crew, which can't be changed then.
    bool isLent() const { return m_crews->getTrialDeckData() != nullptr; }
    // On the board, whoever has fought has to rest, in whichever crew he stands.
    bool isOnBoard() const;
    bool isForTwo() const { return m_crews->getType() == DECK_TYPE_MULTI_QUEST_EVENT; }
    const CrewBoss* getBoss() const;
    engine::Node* addPicture(const rzlayout::Layout& picture, int zOrder = 0);
    void addButton(const rzlayout::Layout& picture, std::function<void()> tap);
    void addArea(const engine::Rect& place, std::function<void()> tap,
                 std::function<void()> hold = {});
    // Adds what stays the same whoever is in the crew.
    void addFrame();
    void addBoss(const CrewBoss& boss);
    // The rest is built anew with each change.
    void addMembers();
    void mark(const CrewMember& place, int slot) const;
    IconBoosts getIconBoosts() const;
    void markBanned(const CrewMember& place, int slot) const;
    void markForBoard(RZCharacterIconSprite& icon, int characterId) const;
    void addSums();
    void addCaptainSkill();
    void addCoopCaptainSkill();
    void addTeamSkills();
    void addShip();
    void addBoosts();
    void tapSupporter(int slot);
    void pick(int place);
    void showDetails(int place) const;

    CrewEditor* m_editor = nullptr;
    DeckManager* m_crews = nullptr;
    size_t m_number = 0;
    EventCharacterBoosts::Event m_boosts = EventCharacterBoosts::Event::Score;
    std::vector<int64_t> m_recommended;
    std::vector<int64_t> m_bannedIds;
    std::vector<RZSlideText*> m_texts;
    CrewParts::ShipSkill m_shipSkill;
    size_t m_fixedAreas = 0;
    // Children.
    engine::Node* m_content = nullptr;
    engine::Node* m_members = nullptr;
    std::vector<engine::Node*> m_captainSkill;
    engine::Node* m_teamSkills = nullptr;
};
