#pragma once

#include <array>
#include <optional>
#include <vector>

#include "arenafight/data/Teams.h"
#include "arenafight/state/Fighter.h"
#include "scenes/arenafight/ChipRaises.h"
#include "scenes/arenafight/ChipStates.h"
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
    // Whether a point of the screen lies on it.
    bool contains(const engine::Point& point) const;
    void setPressed(bool isPressed);
    // Shows who has the place now. The enemies' chips are seen only while the player asks for them.
    void follow();

    // Plays once over it.
    void flash(const std::string& file, const engine::Point& place = {});
    // Where a state is told.
    engine::Point placeOf(State state) const;

private:
    enum class End { None, Out, Fallen };
    // What lies over a full gauge; the first one behind the second.
    enum Full { BACK, READY, SUPER, BOUND, FULL_SIGNS };

    void move() override;
    void show(FighterId id);
    void showBlank();
    engine::Sprite* addBar(const char* file, float height, int order);
    void fill(engine::Sprite* bar, float share) const;
    void addSuperGauge();
    void followHealth(const Fighter& fighter);
    void followGauge(const Fighter& fighter);
    void followSuperSkill(const Fighter& fighter);
    // His raises, but for those that are still seen on their way to him.
    ChipRaises::Values arrivedRaises(const Fighter& fighter) const;
    void followShield(const Fighter& fighter);
    void followBinds(const Fighter& fighter);
    void showEnd(const Fighter& fighter);

    const Team m_team;
    const bool m_isOnField;
    const size_t m_index;
    const float m_scale;
    FighterId m_id = NOBODY;
    float m_width = 0;
    float m_trailing = 0;
    int m_health = 0;
    int m_pause = 0;
    bool m_wasFull = false;
    bool m_wasShielded = false;
    double m_superShare = 0;
    std::array<bool, 2> m_binds{};
    std::optional<End> m_end;
    // Children of the node.
    engine::Node* m_content = nullptr;
    engine::Sprite* m_bar = nullptr;
    engine::Sprite* m_trail = nullptr;
    engine::Sprite* m_gauge = nullptr;
    engine::Sprite* m_boundGauge = nullptr;
    engine::Sprite* m_super = nullptr;  // with a super skill
    RZSSPlayer* m_superReady = nullptr;
    RZSSPlayer* m_endMark = nullptr;
    std::array<RZSSPlayer*, FULL_SIGNS> m_full{};
    std::optional<ChipStates> m_states;
    std::optional<ChipRaises> m_raises;
    std::vector<RZSSPlayer*> m_flashes;
};

// Adds the chips of both teams.
void addChips(FightView& view);
// Null for somebody without one.
CharacterChip* chipOf(const FightView& view, FighterId id);

}  // namespace arenafight
