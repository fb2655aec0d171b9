#pragma once

#include <array>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "battle/actors/Party.h"
#include "battle/partner/HitKinds.h"
#include "battle/partner/LogEntry.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/EventManager.h"

namespace Quest {

class BattleRun;

// Writes down what the partner has to see of this player's turn. It knows how the partner's copies
// of the enemies stand: each entry brings them to where ours are, and what nobody has told is made
// up for as soon as all stand still.
class LogRecorder : public WeakTarget, public Hears<FinishSkill> {
public:
    using Send = std::function<void(LogEntry entry)>;
    LogRecorder(BattleRun& run, Send send);
    // Replaces the receiver that was given to the constructor.
    void sendTo(Send send) { m_send = std::move(send); }

    // The player's turn begins: the partner sees the battle as it is.
    void begin();
    // Once a tick while it is the player's turn.
    void tick();

    // Somebody has struck; the strikes of a rush are told together.
    struct Strike {
        const Actor* target = nullptr;
        int64_t damage = 0;
        Timing timing = Timing::None;
        bool isLastTap = false;
        bool isParalysed = false;
        // More strikes of the same rush follow.
        bool isRush = false;
        bool goesOn = false;
    };
    void tell(const Actor& attacker, const Strike& strike);
    // Tells what the battle's rules have changed.
    void tell(const Outcome& outcome);
    void tell(LogEntry entry);
    // The enemies' turn is over; what it changes as it ends is told afterwards.
    void endEnemyTurn();

    void hear(const FinishSkill& event) override;

private:
    // An enemy as the partner sees it.
    struct Told {
        int64_t health = 0;
        int turns = 0;
        int interval = 0;
        Attribute attribute = Attribute::None;
        Attribute changedAttribute = Attribute::None;
        int64_t barrier = 0;
        std::vector<int> counters;

        bool operator==(const Told& other) const = default;
    };
    static Told look(const Actor& enemy);
    // The enemies that the partner knows, with how they stand for him. Takes a function of an
    // Actor& and a Told&.
    template <class Visit>
    void eachKnown(const Visit& visit);
    // The turns left of each state of the enemies' side.
    std::vector<int> statesOfEnemies() const;
    // For how many turns each ally is bound, by kind of bind and by place.
    using Binds = std::map<HitKind, std::map<int, int>>;
    Binds bindsOfAllies() const;
    void see();
    void meetNew();
    // What the partner's copy of the enemy loses; if it has fallen, at least the number shown.
    int64_t loss(const Actor& enemy, int64_t shown);

    void tell(const Order& order);
    void tell(const Cue& cue, const Outcome& outcome);
    // Of enemies who are healed together only the first shows the animation.
    void tell(const Cure& cure, bool isFirst);
    // Whether the blow should have felled him and he stands; of the party it is told only once.
    bool hasEndured(const Actor* struck);
    void tellHarm(const Outcome& outcome);
    void tellTurns();
    void tellBarriers();
    // The enemy's barrier as it stands now, with the blows since it was told last.
    BarrierRecord recordOf(const Actor& enemy);
    // Tells all changes that no entry has told yet, in the form of a skill's hits.
    void tellRest(const Actor& user, bool areHitsSkipped);
    void addResults(LogEntry& entry);
    void addStates(LogEntry& entry);
    void sendAttacks();
    void send(LogEntry entry) const;

    BattleRun& m_run;
    Send m_send;
    std::array<WeakPointer<Actor>, Party::PLACES> m_enemies;
    std::array<Told, Party::PLACES> m_told;
    std::vector<int> m_states;
    Binds m_binds;
    // The territories that were told last, packed.
    std::string m_ground;
    // The party should have fallen and stands.
    bool m_hasPartyEndured = false;
    // By the ally's place: a skill's damage, and for how many turns it has blown him away.
    std::map<int, int64_t> m_partyHurt;
    std::map<int, int64_t> m_blown;
    // By the enemy's place: whether the last blow of the skill had no attribute.
    std::map<int, bool> m_withoutAttribute;
    // What barriers have taken since they were told last, by the enemies' places.
    std::map<int, std::vector<BarrierBlow>> m_barrierBlows;
    LogEntry m_rush;
    LogEntry m_enemyAttacks;
};

}  // namespace Quest
