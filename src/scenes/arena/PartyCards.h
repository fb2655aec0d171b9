#pragma once

#include <array>
#include <optional>

#include "data/arena/GrandPartyMatch.h"
#include "scenes/deck/CrewPage.h"
#include "ui/arena/PartyPlates.h"

class OpponentsScene;
struct OpponentChoices;

// A party of the grand party with its three crews, as lists and confirmations show it.
class PartyCard : public CrewPage {
public:
    struct Content {
        bool isInList = false;
        bool isOpponents = false;
        int leaderId = 0;
        std::string name;
        int wins = 0;
        int power = 0;  // -1 for what isn't told
        std::array<PartyPlate::Content, 3> crews;
        // Of fights that are over, each as the player saw it.
        std::array<int, 3> results{};
        std::function<void(PartyCard& card)> finish = {};
        std::function<void()> tap = {};
    };
    // Tells what stands on the card, once that comes near the screen.
    using Describe = std::function<Content()>;
    static PartyCard* create(Describe describe, bool isInList = false);
    bool init(Describe describe, bool isInList);
    using CrewPage::init;

    engine::Node* addButton(const std::string& picture, const engine::Point& place,
                            std::function<void()> tap);
    void addArea(Area area) { m_areas.push_back(std::move(area)); }

protected:
    void build() override;
    engine::Point toOwnPlace(const engine::Point& point) const override;

private:
    void addLeader();
    void addCrews();

    Describe m_describe;
    Content m_content;
};

namespace PartyCards {

// Whose pictures are needed: the leader and the first of each crew.
std::vector<int64_t> getFirsts(const GrandPartyMatch::Rival& rival);
// Of all parties of the player.
std::vector<int64_t> getOwnFirsts();
std::array<int, 3> getPowers(const GrandPartyMatch::Rival& rival);
std::array<int, 3> getOwnPowers(size_t party);

// What the rival shows before a fight; crews that he has fought with are known.
PartyCard::Content describe(const GrandPartyMatch::Rival& rival, int64_t eventId, int ownWins,
                            int fought = 0);
PartyCard::Content describeOwn(size_t party, const std::vector<int>& order = {0, 1, 2});

CrewPage* createChoice(OpponentsScene& screen, const GrandPartyMatch::Rival& rival);
engine::Node* createFooter(const OpponentChoices& choices);

}  // namespace PartyCards
