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
    // In place of whom it was made for.
    void sendTo(Send send) { m_send = std::move(send); }

    // The player's turn begins: the partner sees the battle as it is.
    void begin();
    // Once a tick while it is his turn.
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
    // What rules have changed.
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
    // Turns of all that holds for the enemies.
    std::vector<int> statesOfEnemies() const;
    // How long each is held, by how it is seen and by place.
    using Binds = std::map<HitKind, std::map<int, int>>;
    Binds bindsOfAllies() const;
    void see();
    void meetNew();
    // What the partner's copy loses; a blow that fells tells all of it.
    int64_t loss(const Actor& enemy, int64_t shown);

    void tell(const Order& order);
    void tell(const Cue& cue, const Outcome& outcome);
    // Enemies who are healed together show it once.
    void tell(const Cure& cure, bool isFirst);
    // Whether he was struck and should have fallen; of the party it is told once.
    bool hasEndured(const Actor* struck);
    void tellHarm(const Outcome& outcome);
    void tellTurns();
    void tellBarriers();
    // As it stands now, with what it has taken since it was told last.
    BarrierRecord recordOf(const Actor& enemy);
    // All that is different, as the hits of a skill tell it.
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
    // What a skill has done to the party, by place, and how long it has blown somebody away.
    std::map<int, int64_t> m_partyHurt;
    std::map<int, int64_t> m_blown;
    // Enemies, by whether the last blow of the skill had none.
    std::map<int, bool> m_withoutAttribute;
    // What barriers have taken since they were told last, by the enemies' places.
    std::map<int, std::vector<BarrierBlow>> m_barrierBlows;
    LogEntry m_rush;
    LogEntry m_enemyAttacks;
};

}  // namespace Quest
