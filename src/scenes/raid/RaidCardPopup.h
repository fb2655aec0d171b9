#pragma once

#include <functional>

#include "data/quest/QuestInfo.h"
#include "engine/Menu.h"
#include "engine/Sprite.h"
#include "scenes/raid/RaidCard.h"

// What the buttons of a card do. "call" calls for help against the player's own boss; after a lost
// fight the card offers that, a little later.
struct RaidCardTaps {
    std::function<void()> ok;
    std::function<void()> thank = {};
    std::function<void()> call = {};
};

// The card of a fight against a boss: the last blow once more, and what it has brought.
class RaidCardPopup : public engine::Sprite {
public:
    static RaidCardPopup* create(const RaidCard& card, const QuestInfo& quest, RaidCardTaps taps);
    bool init(const RaidCard& card, const QuestInfo& quest, RaidCardTaps taps);
    using Sprite::init;

    bool hasButtons() const { return m_hasButtons; }

private:
    void addHead(const QuestInfo& quest);
    void addGains();
    void addHelpTexts(float shift);
    void addSuperBoss();
    void addAwards(float shift);
    void addTickets(float shift);
    void addLoss();
    void offerCall(float);
    void addButtons(const std::vector<std::pair<engine::MenuItem*, engine::Point>>& buttons);
    void addOk(const engine::Point& place);

    RaidCard m_card;
    RaidCardTaps m_taps;
    bool m_hasButtons = false;
};
