#pragma once

#include <optional>

#include "battle/elements/BaseScreenElement.h"
#include "battle/rules/Outcome.h"
#include "battle/run/Waits.h"

class RZSSPlayer;

namespace Quest {

// What an attack with a slot that heals knocks out of an enemy: a piece of meat, or a Sorbel that
// is kept for later. It cracks while nobody taps, and is lost with the attack unless a tap in time
// saves it; then it flies to where it heals.
class RecoveryItem : public BaseScreenElement {
public:
    enum class Kind { Meat, Sorbel };

    RecoveryItem(BattleRun& run, Kind kind, const engine::Ref<Actor>& attacker,
                 const engine::Point& place, float rate, int64_t healing = 0);

    const Actor& attacker() const { return *m_attacker; }
    Kind kind() const { return m_kind; }
    // What it brings, as long as it isn't lost.
    int64_t healing() const;
    void tick() override;
    // Lets it fly to where it heals, once it has come to rest. A Sorbel brings no healing yet.
    void fly(const Cure& cure);
    const std::optional<Cure>& collected() const { return m_cure; }
    // Where it has begun its way, if it was collected just now.
    std::optional<engine::Point> start() const;

private:
    void setOff();
    void crack(int stage);
    // The numbers beside the item jump out with it.
    void moveBadges(bool areShown);
    void addRate(float rate);
    std::string fileOf(const char* meat, const char* sorbel) const;

    Kind m_kind;
    engine::Ref<Actor> m_attacker;
    engine::Point m_place;
    RZSSPlayer* m_item;
    RZSSPlayer* m_cracks = nullptr;
    engine::Node* m_rate = nullptr;
    engine::Node* m_extra = nullptr;
    int64_t m_healing;
    int m_stage = 0;
    std::optional<Cure> m_cure;
    int m_ticksCollected = 0;
    Waits::Hold m_wait;
};

// Healing that an attack has earned is carried to the party's bar by its item.
void carryHealing(BattleRun& run, const Cure& cure);
// What has not arrived there yet; the bar doesn't show it before.
int64_t healingOnItsWay(const BattleRun& run);
// That, and what attacks will still bring.
int64_t expectedHealing(const BattleRun& run);
// Where a meal has begun its way just now, on the screen.
std::optional<engine::Point> startOfMeal(const BattleRun& run);

}  // namespace Quest
