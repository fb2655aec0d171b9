#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "data/FieldLists.h"
#include "data/errand/BonusParser.h"

// Where a play stands when the game ends, and goes on from. The numbers are kept.
enum class BoardPhase : int {
    SetsSail = 0,
    Turn = 3,
    Rolled = 5,
    SailsOn = 11,
    Branch = 13,
    Arrived = 18,
    Intruder = 27,
    Card = 28,
};

// The same for the intruder.
enum class IntruderStep : int {
    SetsOut = 0,
    MeetsShip = 6,
    Fled = 9,  // the player did
    Beaten = 12,
};

// A thing that the board gave, for its popup.
struct BoardReward {
    QuestResult::REWARD_KIND kind = QuestResult::REWARD_MONEY;
    int64_t source = 0;  // of a card: which it is; of a point goal's gift: the goal
    int64_t quantity = 0;
    int64_t contentId = 0;
    std::string image;
    bool isNew = false;
    uint64_t userCharacterId = 0;
    int count = 0;     // of characters that came together
    std::string type;  // as the server names items

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.kind, self.source, self.quantity, self.contentId, self.image,
                   self.isNew, self.userCharacterId, self.count, self.type);
    }
};

// What spots do to the crew for a time.
struct BoardEffect {
    // The last one moves the ship; the others count in battles.
    enum Status { NONE, ATTACK, STAMINA, HEALING, SKILL_TURNS, SHIP };

    int duration = 0;  // in rolls
    int turns = 0;
    float coefficient = 0;
    int steps = 0;
    int status = NONE;
    std::vector<int> characterTypes;
};

struct BoardEffects {
    BoardEffect buff;
    BoardEffect debuff;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.buff.duration, self.debuff.duration, self.buff.turns,
                   self.debuff.turns, self.buff.coefficient, self.debuff.coefficient,
                   self.buff.steps, self.debuff.steps, self.buff.status, self.debuff.status,
                   self.buff.characterTypes, self.debuff.characterTypes);
    }
};

// A boss who comes onto the board and hunts the ship.
struct BoardIntruder {
    float trigger = 0;  // factor on the points of bosses until he is gone
    float pendingTrigger = 0;
    float clear = 0;  // factor on the crew, for having beaten him
    float pendingClear = 0;
    int64_t at = 0;
    int64_t to = 0;
    bool isBlockBroken = false;
    bool pendingBlockBroken = false;
    IntruderStep step = IntruderStep::SetsOut;
    bool isWarning = false;
    bool hasCome = false;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.trigger, self.pendingTrigger, self.clear, self.pendingClear, self.at,
                   self.to, self.isBlockBroken, self.pendingBlockBroken, self.step, self.isWarning,
                   self.hasCome);
    }
};

// All that is kept of one voyage over a board. "pending" is what the server has said and the player
// hasn't seen yet.
struct BoardPlay {
    // Also while crews are edited for it, in its battles and their results.
    bool isOnBoard = false;
    int lapLevel = 0;
    float pointFactor = 0;
    float attackFactor = 0;
    double staminaFactor = 0;
    uint64_t userMapGameId = 0;
    bool isStarted = false;
    int64_t spot = 0;
    int route = 0;  // the chosen one among the spot's ways
    int steps = 0;  // still to sail
    int mapGameId = 0;
    std::string map;
    BoardPhase phase = BoardPhase::SetsSail;

    int lastKind = 0;  // of the spot that the last effect came from
    int points = 0;
    int basePoints = 0;
    double pointCoefficient = 0;
    int pendingStatus = 0;
    int pendingValue = 0;
    int pendingDuration = 0;
    BoardEffects effects;
    std::vector<BoardReward> spotRewards;
    std::vector<BoardReward> pointRewards;

    std::vector<int> lockedBefore;  // areas, when he set sail
    uint64_t transactionId = 0;
    bool needsSync = false;
    BoardIntruder intruder;

    std::vector<int64_t> hand;
    int64_t handLimit = 0;
    std::vector<int64_t> boosts;
    int cardPoints = 0;
    int catSteps = 0;  // for which another ship carries this one
    int isCardRoll = 0;
    float cardCoefficient = 0;
    int bossCardPoints = 0;
    bool isCardRollDue = false;
    // The answer to a card for the wheel was lost: only the server knows whether it has worked.
    bool mayOweRoll = false;

    int growth = 0;
    int shownGrowth = 0;
    int bonusCount = -1;  // voyages that still bring more; -1 for none
    bool isSuperBonus = false;

    bool isHandTooFull() const { return std::ssize(hand) > handLimit; }
    // What is still to be counted for the player.
    int64_t countPoints() const {
        return int64_t{points} + (bossCardPoints > 0 ? bossCardPoints : cardPoints);
    }
    // Forgets what the last move brought.
    void clearMove();

    // Some places hold what nobody needs any more.
    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        bool isUnused = false;
        int unused = 0;
        listFields(field, self.isOnBoard, isUnused, self.mayOweRoll, self.lapLevel,
                   self.pointFactor, self.attackFactor, self.staminaFactor, self.userMapGameId,
                   self.isStarted, self.spot, unused, self.route, self.steps, self.mapGameId,
                   self.map, self.phase, self.lastKind, self.points, self.basePoints,
                   self.pointCoefficient, self.pendingStatus, self.pendingValue,
                   self.pendingDuration, self.effects, self.spotRewards, self.pointRewards,
                   self.lockedBefore, self.transactionId, self.needsSync, self.intruder, self.hand,
                   self.handLimit, self.boosts, self.cardPoints, self.catSteps, self.isCardRoll,
                   self.cardCoefficient, self.bossCardPoints, self.isCardRollDue, self.growth,
                   self.shownGrowth, self.bonusCount, self.isSuperBonus);
    }
};
