#pragma once

#include <optional>

#include "arenafight/data/Teams.h"
#include "arenafight/state/Fighter.h"
#include "scenes/arenafight/FightElement.h"

class RZSSPlayer;

namespace engine {
class Sprite;
}

namespace arenafight {

// A place of a team on the panel: who stands there, his health and his gauge, and what holds for
// him. It reads the fight in each tick.
class CharacterChip : public FightElement {
public:
    CharacterChip(FightView& view, Team team, bool isOnField, size_t index);

    bool goesOnDuringSkills() const override { return true; }
    Team team() const { return m_team; }
    // Nobody where there is none.
    FighterId id() const;
    bool isOnField() const { return m_isOnField; }
    engine::Node* node() const { return m_node.get(); }
    engine::Point place() const { return m_node->getPosition(); }
    // On the screen.
    bool contains(const engine::Point& point) const;

private:
    void move() override;
    void show(FighterId id);
    engine::Sprite* addBar(const char* file, float height, int order);
    void fill(engine::Sprite* bar, float share) const;
    void addSuperGauge();
    void followHealth(const Fighter& fighter);
    void followSuperSkill(const Fighter& fighter);
    void showStates(const Fighter& fighter);
    void showRaises(const Fighter& fighter);
    void showEnd(const Fighter& fighter);
    // What begins, ends, rises or falls is seen for a moment.
    void watchChanges(const Fighter& fighter);
    void flash(const std::string& file, const engine::Point& place);
    void playFlashes();

    const Team m_team;
    const bool m_isOnField;
    const size_t m_index;
    FighterId m_id = NOBODY;
    float m_width = 0;
    float m_trailing = 0;
    int m_health = 0;
    int m_pause = 0;
    int m_ticks = 0;
    // Children of the node.
    engine::Node* m_content = nullptr;
    engine::Sprite* m_bar = nullptr;
    engine::Sprite* m_trail = nullptr;
    engine::Sprite* m_gauge = nullptr;
    engine::Sprite* m_boundGauge = nullptr;
    engine::Sprite* m_super = nullptr;  // with a super skill
    RZSSPlayer* m_superReady = nullptr;
    engine::Node* m_states = nullptr;
    engine::Node* m_raises = nullptr;
    engine::Node* m_end = nullptr;
    RZSSPlayer* m_full = nullptr;
    std::vector<int> m_shownStates;
    std::vector<int> m_shownRaises;
    std::vector<int> m_watched;  // as of the last tick
    std::vector<RZSSPlayer*> m_flashes;
};

// All of both teams.
void addChips(FightView& view);

}  // namespace arenafight
