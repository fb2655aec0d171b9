#pragma once

#include <map>
#include <string>
#include <vector>

#include "arenafight/state/FightEvent.h"
#include "arenafight/state/FightState.h"

namespace arenafight {

class FightView;

// Turns what a tick has done into what is seen and heard. It can let the fight wait, but never
// changes it.
class FightShow {
public:
    FightShow(FightView& view, const PerTeam<int>& powers) : m_view(view), m_powers(powers) {}

    void show(const std::vector<FightEvent>& events);
    // Before each tick that is due: whether something is to be seen to its end first.
    bool holds() const;
    void tick();
    // After a skip, during which nothing was shown.
    void catchUp();

private:
    struct Voices {
        std::vector<std::string> attack;
        std::string damage;
        std::string defeat;
        std::string skill;
    };

    void show(const FightEvent& event);
    void showMotion(const FightEvent& event);
    void showAttack(const Fighter& fighter, const Motion& motion);
    void showAct(const Fighter& fighter, const Motion& motion);
    void showStrike(const FightEvent& event);
    void showHarm(const FightEvent& event);
    void showPain(const FightEvent& event);
    void showHealing(const FightEvent& event);
    void showSaviour(const FightEvent& event);
    void hearHealing(FighterId by, const Effect& effect);
    void hearHealing();
    void hearPoison(const FightEvent& event);
    void showFall(const FightEvent& event);
    void showEntry(const FightEvent& event);
    void showEffect(const FightEvent& event);
    void speak(const FightEvent& event);
    const Voices& voicesOf(const Fighter& fighter);
    void hold(int ticks);
    void playOutSkill();
    void endSkill();

    FightView& m_view;
    PerTeam<int> m_powers;
    std::map<FighterId, Voices> m_voices;
    int m_held = 0;
    bool m_isSkillEnding = false;
    // How many have come in this tick, as they run in side by side.
    int m_entered = 0;
    bool m_isHealingHeard = false;
};

}  // namespace arenafight
