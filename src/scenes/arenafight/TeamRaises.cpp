#include "scenes/arenafight/TeamRaises.h"

#include "arenafight/rules/Values.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/RaiseLook.h"

namespace arenafight {
namespace {

constexpr Raise kOfTeams[]{Raise::Avoid, Raise::Attribute};

}  // namespace

// That of the others goes with what is told of them.
TeamRaises::TeamRaises(FightView& view, Team team) : FightElement(view), m_team(team) {
    constexpr int kDepth = 330;
    constexpr engine::Point kOwn{20, 232};
    constexpr engine::Point kOther{35, 458};
    placeOnPanel(engine::Node::create(), kDepth);
    m_node->setPosition(team == Team::Own ? kOwn : kOther);
}

void TeamRaises::move() {
    constexpr float kStep = 20;
    m_node->setVisible(m_team == Team::Own || m_view.areEnemiesShown());
    std::vector<int> levels;
    for (const Raise raise : kOfTeams) {
        levels.push_back(
            raiseLevel(static_cast<int>(raise), raiseOf(m_view.fight(), m_team, raise)));
    }
    if (levels == m_levels) {
        return;
    }
    m_levels = levels;
    m_node->removeAllChildren();
    float x = 0;
    for (size_t i = 0; i < levels.size(); ++i) {
        if (levels[i] != 0) {
            addRaise(*m_node, static_cast<int>(kOfTeams[i]), levels[i], {x, 0});
            x += kStep;
        }
    }
}

}  // namespace arenafight
