#pragma once

#include "data/arena/GrandPartyMatch.h"
#include "scenes/arena/PartyCards.h"
#include "scenes/deck/CrewPage.h"

class RZNormalScene;

// A rival's whole party: its leader, his wins, and the three crews as far as he shows them.
class RivalPartyPage : public CrewPage {
public:
    static RivalPartyPage* create(RZNormalScene& screen, const GrandPartyMatch& match);
    bool init(RZNormalScene& screen, const GrandPartyMatch& match);
    using CrewPage::init;

protected:
    void build() override;
    engine::Point toOwnPlace(const engine::Point& point) const override;

private:
    void addLeader();
    void addInfo();
    void addCrew(size_t crew);

    RZNormalScene* m_screen = nullptr;
    GrandPartyMatch::Rival m_rival;
    PartyCard::Content m_known;
    engine::Node* m_content = nullptr;  // a child
};
