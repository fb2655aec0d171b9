#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "db/models/AccountCache.h"
#include "db/models/master/home/MstLoginStampBonusModel.h"
#include "db/models/master/home/MstLoginStampCampaignModel.h"
#include "db/models/master/home/MstLoginStampSquareModel.h"
#include "net/http/ServerCall.h"

// The card of a campaign on which the player's logins are stamped, as it is today.
struct LoginStampCard {
    struct Square {
        MstLoginStampSquareModel square;
        std::vector<MstLoginStampBonusModel> bonuses;
    };

    MstLoginStampCampaignModel campaign;
    int step = 0;  // the number of the card
    int day = 0;   // today's square on it
    std::vector<Square> squares;
    // Of the next card, when this one is full and another follows.
    std::vector<Square> nextSquares;

    int nextStep() const { return step < campaign.totalStep ? step + 1 : 1; }
};

// Every day's first login gets a stamp, and a gift for it.
class LoginStamps final : private AccountCache {
public:
    static LoginStamps& getInstance();

    // Lets the server stamp all cards and takes over what that gives.
    void execute(RZHttpAgent& agent, AsyncCallback done);

    // What was stamped last, until somebody shows it.
    const std::vector<LoginStampCard>& getCards() const { return m_cards; }
    std::vector<LoginStampCard> takeCards() { return std::exchange(m_cards, {}); }
    // What the cards' jewels come to.
    int getJewels() const { return m_jewels; }

private:
    void empty() override;
    void take(yajl_val reply);
    void addCard(int64_t campaignId, int step, int day);

    std::vector<LoginStampCard> m_cards;
    int m_jewels = 0;
};
