#pragma once

#include "scenes/arena/ArenaConfirmScene.h"
#include "scenes/arena/PartyCards.h"

// The last look before a match of the grand party, and between two of its fights. The player's
// crews may change places until they have fought.
class PartyConfirmScene : public ArenaConfirmScene {
public:
    explicit PartyConfirmScene(const GrandPartyMatch::Rival& rival);
    explicit PartyConfirmScene(const GrandPartyMatch& match);

protected:
    std::vector<int64_t> getPictures() const override;
    CrewPage* createOpponent() override;
    size_t countPages() const override;
    CrewPage* createPage(size_t page) override;
    void save(RZHttpAgent& agent, AsyncCallback done) override;
    bool needsSave() const override;
    bool hasUnsavedCrew(size_t) const override { return needsSave(); }
    bool hasMainMember(size_t page) const override;
    bool isTooDear(size_t page) const override;
    FightUnderWay begin(size_t page) const override;
    void addButtons() override;

private:
    bool goesOn() const { return m_visit == Visit::BetweenFights; }
    PartyCard::Content describePage(size_t page);
    void exchange(size_t page, int crew);
    void showDetails();

    GrandPartyMatch m_match;
};

// Where the start of the game leads a player who goes on with a kept match.
class ResumedMatchScene : public RZNormalScene {
public:
    void initAppearance() override;

private:
    void goOn();
};
