#pragma once

#include <cstdint>

#include "net/http/ServerCall.h"

// Fills up one kind of stamina for a jewel. The server confirms first and then takes the jewel.
// "done" may get that there are important news, and for the board game that its event has ended.
class StaminaRecovery {
public:
    static void staminaRecoveryWhenUseMagicStone(RZHttpAgent& agent, AsyncCallback done);
    static void mapgameStaminaRecoveryWhenUseMagicStone(RZHttpAgent& agent, uint64_t userMapGameId,
                                                        AsyncCallback done);
    static void mapgameStaminaRecoveryWhenUseMagicStoneForExpedition(RZHttpAgent& agent,
                                                                     int64_t expeditionId,
                                                                     AsyncCallback done);
    static void vinclaStaminaRecovery(RZHttpAgent& agent, AsyncCallback done);
};
