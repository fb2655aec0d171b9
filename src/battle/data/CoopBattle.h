#pragma once

#include <cstdint>
#include <string>

#include "battle/data/Deck.h"

namespace Quest {

// A battle that two players play turn by turn.
struct CoopBattle {
    bool isMultiBattle = false;
    Deck partnerDeck;
    std::string realtimeDatabaseUrl;
    uint64_t userCoopRoomId = 0;
    bool isHostUser = false;
    bool isTurnFirst = false;
    int64_t partnerUserId = 0;
    std::string partnerNickname;
    int writeIntervalMsec = 0;
    std::string syncKey;
    bool firstTurnStarted = false;
    // Of the wave whose skills that begin by themselves wait for the player's turn; 0 for none.
    int heldWave = 0;
    bool isRandomMatching = false;
    int timeoutSec = 30;
    std::string ticketId;

    bool hasPartner() const { return partnerUserId > 0; }
    // The replies on the way to the battle: the ticket for a match, who was found, and his crew.
    void readTicket(yajl_val reply);
    void readMatch(yajl_val reply);
    void readPartnerDeck(yajl_val reply);

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.isMultiBattle, self.partnerDeck, self.realtimeDatabaseUrl,
                   self.userCoopRoomId, self.isHostUser, self.isTurnFirst, self.partnerUserId,
                   self.partnerNickname, self.writeIntervalMsec, self.syncKey,
                   self.firstTurnStarted, self.heldWave, self.isRandomMatching);
    }
};

}  // namespace Quest
