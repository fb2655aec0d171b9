#pragma once

#include "data/deck/TeamSkills.h"
#include "scenes/deck/CrewPage.h"
#include "scenes/deck/CrewParts.h"
#include "scenes/deck/QuestTerms.h"

class RZNormalScene;
class RZSlideText;
namespace engine {
class Node;
}
namespace rzlayout {
class Layout;
}

// One crew before a quest, beside its helper: who may not go is marked, and why the crew can't go
// stands over it.
class CrewSelectionPage : public CrewPage {
public:
    struct Shown {
        Deck crew;
        // "2/8"; empty for none.
        std::string number;
        // A crew from the history is only looked at. Members whom the player has lost are dark.
        bool isHistory = false;
    };
    // What the page asks its screen for.
    struct Actions {
        std::function<void(const CharacterDataDetail& character, bool isHelper, bool isSupporter)>
            showDetails;
        std::function<void()> edit;
        std::function<void()> back;
    };
    static CrewSelectionPage* create(RZNormalScene& screen, const QuestTerms& terms, Shown shown,
                                     const Actions& actions);
    bool init(RZNormalScene& screen, const QuestTerms& terms, Shown shown, const Actions& actions);
    using CrewPage::init;

    // Whether the crew can go on the quest.
    bool isReady() const { return !m_fault; }

protected:
    void build() override;

private:
    const CharacterDataDetail* getPartner() const;
    void addNumber();
    void addShip();
    void addCaptain(const CharacterDataDetail& captain);
    void addHelper();
    void addMember(int slot);
    void addSupporter(int slot);
    void addTeamSkills();
    void addBoosts();
    void addWarning();
    engine::Node* createReason() const;
    void addCharacter(const CharacterDataDetail& character, const rzlayout::Layout& place,
                      bool isHelper);
    bool isForbidden(const CharacterDataDetail& character) const;
    void addLevel(const CharacterDataDetail& character, const rzlayout::Layout& place);
    void addPicture(const rzlayout::Layout& picture);
    void addSign(const std::string& picture, const rzlayout::Layout& place);
    void addBoostButton(const CharacterDataDetail& character, const rzlayout::Layout& place,
                        bool isHelper);
    void addArea(const rzlayout::Layout& place, std::function<void()> tap);

    RZNormalScene* m_screen = nullptr;
    const QuestTerms* m_terms = nullptr;
    Shown m_shown;
    Actions m_actions;
    CrewLimits::Verdict m_verdict;
    std::optional<QuestTerms::Fault> m_fault;
    std::vector<RZSlideText*> m_texts;  // children
    CrewParts::ShipSkill m_shipSkill;
};
