/*
 * Shows the icons of the states that lie on one side of the battle and keeps them in step with
 * that side's status. A tick drops the icons of ended states, adds missing ones, gives them their
 * places and then updates their look and help. This order matters, since the later steps work on
 * the list that the earlier ones leave. m_shown stays sorted by icon number, m_ticksOfEnd holds
 * new icons back for a moment after an end that was shown with an effect, and m_ticks decides
 * whose turn it is at a shared place.
 */
#include "battle/signs/SideStates.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "battle/elements/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "battle/signs/HelpSign.h"
#include "battle/signs/StateHelp.h"
#include "battle/signs/StateIcon.h"
#include "battle/skills/StateLists.h"
#include "ui/layout/quest_ui.h"

namespace Quest {
namespace {

using K = StateKind;

constexpr int kColumns = 5;
// Only the party's first two rows can be held: other things lie above the third.
constexpr int kHeldIcons = 10;
constexpr int kTicksOfSharer = 90;
constexpr int kTicksOfEnd = 30;

// In the order in which they are shown.
std::vector<K> kindsOf(Team side) {
    const StateSide wanted = side == Team::Allies ? StateSide::Party : StateSide::Enemies;
    std::vector<StateInfo> states;
    std::ranges::copy_if(STATES, std::back_inserter(states), [wanted](const StateInfo& info) {
        return info.side == wanted && info.picture && *info.picture;
    });
    // Stable, so that kinds with the same icon number stay in the order of STATES.
    std::ranges::stable_sort(states, {}, &StateInfo::icon);
    std::vector<K> kinds;
    std::ranges::transform(states, std::back_inserter(kinds), &StateInfo::kind);
    return kinds;
}

// Enemies who can't be poisoned in several ways show it at one place, in turn.
bool sharesPlace(K kind) {
    return kind == K::NoPoison || kind == K::NoDeadlyPoison || kind == K::NoDamageUpPoison;
}

bool endsByBlow(EffectType type) {
    return type == EffectType::SuperCancel || type == EffectType::CancelEnemyAdvantages;
}

}  // namespace

SideStates::SideStates(BattleRun& run, Team side, BattleField Battle::*field)
    : BaseScreenElement(run), m_side(side), m_field(field), m_kinds(kindsOf(side)) {
    using namespace rzlayout::quest_ui;
    const auto& layout = side == Team::Allies ? QUEST_ABNORMALINFO_ALLY : QUEST_ABNORMALINFO_ENEMY;
    auto* node = engine::Node::create();
    node->setPosition(layout.getCenterPoint());
    place(node, ScreenDepth::AutoPlayButton);
}

// Stands here because the header only declares HelpSign and StateIcon, and the unique pointers
// need the full types to delete them.
SideStates::~SideStates() = default;

TeamStatus& SideStates::status() const {
    return ((*m_run.battle).*m_field).status;
}

void SideStates::add(K kind) {
    const StateIcon::Form form{{0, -13}, {-12, -14, 24, 24}};
    // The first icon with a higher number. The new one goes before it, which keeps the list sorted
    // and puts equals behind those already there.
    const auto next = std::ranges::find_if(m_shown, [&](const Shown& shown) {
        return infoOf(shown.icon->kind()).icon > infoOf(kind).icon;
    });
    auto icon = std::make_unique<StateIcon>(*m_node, status().state(kind), form);
    auto help = std::make_unique<HelpSign>(m_run, icon->node(), [this, kind] {
        return m_run.elements->add<StateHelp>(status().state(kind), status(), m_side);
    });
    if (sharesPlace(kind)) {
        // The new one is seen first.
        m_ticks = kTicksOfSharer *
                  static_cast<int>(std::count_if(m_shown.begin(), next, [](const Shown& shown) {
                      return sharesPlace(shown.icon->kind());
                  }));
    }
    m_shown.insert(next, {std::move(icon), std::move(help)});
}

void SideStates::removeEnded() {
    // Reading the two requests also resets them, so that each plays its effect once. A state that
    // merely runs out loses its icon without an effect and without the pause.
    std::erase_if(m_shown, [this](const Shown& shown) {
        AbnormalState& state = status().state(shown.icon->kind());
        const bool isCancelled = std::exchange(state.obliterateRequested, false);
        // The effect that the state has put off acts now.
        const bool isDue = std::exchange(state.specifiedTurnBuffEnded, false);
        if (isCancelled || isDue) {
            m_ticksOfEnd = kTicksOfEnd;
            const bool isBlow = endsByBlow(m_run.battle->memory.lastSkillEffectType);
            m_run.elements->add<Effect>(
                isDue    ? "state_icon_effect_extension.ssd"
                : isBlow ? "state_icon_effect_cancel_red.ssd"
                         : "state_icon_effect_cancel.ssd",
                m_node->getPosition() + shown.icon->node().getBoundingBox().center(),
                ScreenDepth::AutoPlayButton + 1);
        }
        // A new one that has come in its place gets an icon of its own.
        return isCancelled || !state.isInForce();
    });
}

int SideStates::furtherRows() const {
    // Places count from 0, so a last icon at place 4 gives 0 and one at place 5 gives 1. The
    // numbers are those that line() gave last.
    return m_shown.empty() ? 0 : m_shown.back().number / kColumns;
}

void SideStates::line() {
    const bool isCrowded = status().isInForce(K::DoubleDamageUp) &&
                           status().isInForce(standingFor(status(), K::AilmentDamageUp));
    // A free icon, two sharers and another free icon get the numbers 0, 1, 1 and 2, as number
    // grows only for an icon that needs a new place.
    int number = 0;
    int sharers = 0;
    std::optional<int> shared;
    for (Shown& shown : m_shown) {
        const bool shares = sharesPlace(shown.icon->kind());
        // All of them stand where the first one does.
        shown.number = shares && shared ? *shared : number++;
        shared = shares ? shown.number : shared;
        sharers += shares;
        const auto column = static_cast<float>(shown.number % kColumns);
        const auto row = static_cast<float>(shown.number / kColumns);
        const K kind = shown.icon->kind();
        const float closer = !isCrowded                         ? 0
                             : kind == K::AilmentDamageUp       ? 2
                             : kind == K::SecondAilmentDamageUp ? 8
                                                                : 0;
        shown.icon->setCrowded(closer > 0);
        // The party's rows run to the right, the enemies' to the left. Number 6 is column 1 of row
        // 1: (24, -25) for the party if nothing is moved closer, (-25, -25) for the enemies.
        shown.icon->setPosition(
            {m_side == Team::Allies ? 26 * column - 2 - closer : -25 * column, -ROW * row});
    }
    // A second pass, because the number of sharers has to be known first. With two of them, ticks
    // 0 to 89 show the first and 90 to 179 the second.
    int sharer = 0;
    for (const Shown& shown : m_shown) {
        if (sharesPlace(shown.icon->kind())) {
            shown.icon->setVisible(m_ticks / kTicksOfSharer % sharers == sharer++);
        }
    }
}

// May give null though the state is in force, as new icons wait while m_ticksOfEnd runs down.
const engine::Node* SideStates::findSign(StateKind kind) const {
    const auto shown = std::ranges::find_if(
        m_shown, [kind](const Shown& each) { return each.icon && each.icon->kind() == kind; });
    return shown == m_shown.end() ? nullptr : &shown->icon->node();
}

void SideStates::tick() {
    ++m_ticks;
    removeEnded();
    if (m_ticksOfEnd > 0) {
        --m_ticksOfEnd;
    } else {
        for (const K kind : m_kinds) {
            const auto isShown = [kind](const Shown& shown) { return shown.icon->kind() == kind; };
            // One that nobody has set properly has no look.
            const AbnormalState& state = status().state(kind);
            if (state.isInForce() && state.abnormalState == kind &&
                std::ranges::none_of(m_shown, isShown)) {
                add(kind);
            }
        }
    }
    line();
    for (const Shown& shown : m_shown) {
        const K kind = shown.icon->kind();
        shown.icon->update(status().state(kind));
        shown.help->tick();
    }
}

bool SideStates::message(const Message& message) {
    for (const Shown& shown : m_shown) {
        // An icon that can't be seen hears no finger, but the one that is read about hears it go.
        if (shown.help->isPressed() || (shown.icon->node().isVisible() &&
                                        (m_side == Team::Enemies || shown.number < kHeldIcons))) {
            shown.help->message(message);
        }
    }
    // Whoever lies behind them hears of it, too.
    return false;
}

}  // namespace Quest
