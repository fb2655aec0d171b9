/*
 * Shows a row of icons for the two values that change for a whole team. move reads their levels
 * and rebuilds the icons only when one has changed, keeping the drawn levels in m_levels. flash
 * takes its place from those same levels, so a cancelled raise flashes where its icon belongs in
 * the row last drawn.
 */
#include "scenes/arenafight/TeamRaises.h"

#include <algorithm>
#include <iterator>

#include "arenafight/rules/Values.h"
#include "scenes/arenafight/Digits.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/RaiseLook.h"
#include "ui/elements/Parts.h"

namespace arenafight {
namespace {

constexpr Raise kOfTeams[]{Raise::Avoid, Raise::Attribute};

// Those without a level leave no gap.
float placeIn(const std::vector<int>& levels, size_t index) {
    constexpr float kStep = 20;
    // The end is clamped because m_levels is empty until the first move. With levels {0, 2}, index
    // 1 gives 20 * (1 - 1) = 0; with {1, 2} it gives 20.
    const auto end = levels.begin() + static_cast<ptrdiff_t>(std::min(index, levels.size()));
    return kStep * static_cast<float>(end - levels.begin() - std::count(levels.begin(), end, 0));
}

}  // namespace

// The other team's row is seen only together with its chips.
TeamRaises::TeamRaises(FightView& view, Team team)
    : FightElement(view), m_team(team), m_icons(engine::Node::create()) {
    constexpr int kDepth = 330;
    constexpr engine::Point kOwn{20, 232};
    constexpr engine::Point kOther{35, 458};
    placeOnPanel(engine::Node::create(), kDepth);
    m_node->setPosition(team == Team::Own ? kOwn : kOther);
    m_node->addChild(m_icons);
}

bool TeamRaises::areFor(int raise) {
    return std::ranges::find(kOfTeams, static_cast<Raise>(raise)) != std::end(kOfTeams);
}

void TeamRaises::flash(const FightEvent& end) {
    // One target from this team is enough, as the raise belongs to the team and not to a fighter.
    const bool isOwn = std::ranges::any_of(
        end.targets, [this](FighterId id) { return m_view.fight()[id].team == m_team; });
    const auto* const found = std::ranges::find(kOfTeams, static_cast<Raise>(end.value));
    RZSSPlayer* const player =
        isOwn ? addAnimation(*m_node, "zurovez_eraro_BattleController_status_cancel.ssd", 1,
                             {placeIn(m_levels, static_cast<size_t>(found - kOfTeams)), 0}, 1)
              : nullptr;
    if (player) {
        m_flashes.push_back(player);
    }
}

void TeamRaises::move() {
    m_node->setVisible(m_team == Team::Own || m_view.areEnemiesShown());
    playOnce(m_flashes);
    std::vector<int> levels;
    for (const Raise raise : kOfTeams) {
        levels.push_back(
            raiseLevel(static_cast<int>(raise), raiseOf(m_view.fight(), m_team, raise)));
    }
    // m_levels starts empty, so the first call gets past this even when both levels are 0.
    if (levels == m_levels) {
        return;
    }
    m_levels = levels;
    m_icons->removeAllChildren();
    for (size_t i = 0; i < levels.size(); ++i) {
        if (levels[i] != 0) {
            addRaise(*m_icons, static_cast<int>(kOfTeams[i]), levels[i], {placeIn(levels, i), 0},
                     digits::TEAM_LEVEL);
        }
    }
}

}  // namespace arenafight
