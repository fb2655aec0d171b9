#pragma once

#include <memory>
#include <utility>

#include "arenafight/state/FightState.h"
#include "scenes/arenafight/Camera.h"
#include "scenes/arenafight/FightElement.h"
#include "ui/elements/ElementList.h"
#include "ui/elements/ShakeNode.h"

class RZSSPlayer;

namespace arenafight {

class Figure;

// Holds all that is seen of a fight: the field, which moves with the camera, and the panel before
// it. It only reads the fight.
class FightView {
public:
    explicit FightView(const FightState& fight);
    ~FightView();

    const FightState& fight() const { return m_fight; }
    engine::Node& node() const { return *m_node; }
    // In points of the decks, on which the fighters stand.
    engine::Node& field() const { return *m_scroll; }
    engine::Node& panel() const { return *m_panel; }

    // The element gets the view before the arguments.
    template <class T, class... Arguments>
    T* add(Arguments&&... arguments) {
        return m_elements.add(std::make_unique<T>(*this, std::forward<Arguments>(arguments)...));
    }
    // For everybody on the field who has none yet.
    void addFigures();
    // Null when he isn't on the field.
    Figure* figure(FighterId id) const;
    template <class T>
    std::vector<T*> all() const {
        return m_elements.all<T>();
    }

    // Who the enemies are, as long as the player wants to see it.
    void showEnemies(bool isShown);
    bool areEnemiesShown() const { return m_enemies->isVisible(); }

    // Until what comes before the battle has been seen.
    bool isOpening() const { return m_isOpening; }
    // Films are seen to their end, and before the battle also what passive skills do.
    bool holdsFight() const;
    // The battle has begun, and isn't decided yet.
    bool isBattleRunning() const { return !m_isOpening && m_fight.phase == FightPhase::Battle; }

    void tick();
    // Field and panel alike.
    void shake();

    // The camera looks at the user, and everybody else grows dark.
    void beginSkill(const Fighter& user);
    // Everybody is in view again, with those whom an effect touches before the others.
    void pickOut(const FighterList& fighters);
    void endSkill();
    bool isSkillShown() const { return m_skillUser != NOBODY; }
    bool isCaptainsSkillShown() const { return isSkillShown() && m_fight[m_skillUser].isCaptain; }

    // What comes at once is seen one after the other: tells how many ticks to wait.
    class Queue {
    public:
        int take(int ticks) { return std::exchange(m_ticks, m_ticks + ticks); }
        void tick() { m_ticks -= m_ticks > 0 ? 1 : 0; }

    private:
        int m_ticks = 0;
    };
    Queue& raises() { return m_raises; }
    Queue& acts() { return m_acts; }

private:
    void addScenery();
    void addBorders();
    void addPanel();
    void addDisplays();
    void moveScenery();
    void liftUp(const FighterList& fighters);
    RZSSPlayer* addScene(engine::Node& parent, const std::string& file, const engine::Point& place,
                         int depth);

    const FightState& m_fight;
    engine::Ref<engine::Node> m_node;
    engine::Ref<engine::Node> m_camera;
    engine::Ref<engine::Node> m_scroll;
    engine::Ref<engine::Node> m_panel;
    engine::Ref<engine::Node> m_enemies;
    engine::Ref<engine::Node> m_near;
    engine::Ref<engine::Node> m_far;
    std::vector<engine::Ref<RZSSPlayer>> m_scenery;
    Camera m_view;
    ShakeNode m_fieldShake;
    ShakeNode m_panelShake;
    FighterId m_skillUser = NOBODY;
    Queue m_raises;
    Queue m_acts;
    bool m_isOpening = true;
    ElementList<FightElement> m_elements;
};

}  // namespace arenafight
