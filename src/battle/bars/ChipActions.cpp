#include "battle/bars/ChipActions.h"

#include <array>

#include "battle/actors/Battle.h"
#include "battle/elements/Parts.h"
#include "battle/special/SpecialActions.h"

namespace Quest {
namespace {

constexpr int kTicksOfEach = 67;
constexpr engine::Point kMiddle{77, 34};

struct Action {
    bool (*isOffered)(const Battle& battle, const Actor& actor);
    // Played once, and what follows it for as long as it is offered.
    const char* intro;
    const char* wait;
};
constexpr std::array kActions{
    Action{[](const Battle&, const Actor& actor) { return actor.status.cooperationIcon; },
           "lite_cooperation_icon.ssd", "lite_cooperation_icon.ssd"},
    Action{[](const Battle&, const Actor& actor) {
               return actor.status.canDemonstrateSuperCooperation;
           },
           "SuperCooperation_controller_txt.ssd", "SuperCooperation_controller_txt.ssd"},
    Action{[](const Battle&, const Actor& actor) {
               return actor.status.canDemonstrateLastTapSkill;
           },
           "quest_lasttapskill.ssd", "quest_lasttapskill_wait.ssd"},
    Action{[](const Battle& battle, const Actor& actor) {
               return actor.status.canDemonstrateRushAttack && !usedRushInTurn(battle);
           },
           "rush_controller_txt.ssd", "rush_controller_txt.ssd"},
};

}  // namespace

void ChipActions::update(const Battle& battle, const Actor& actor, bool mayBeTapped) {
    const auto isOffered = [&](size_t action) {
        return mayBeTapped && kActions[action].isOffered(battle, actor);
    };
    if (!m_shown || !isOffered(*m_shown) || ++m_ticks > kTicksOfEach) {
        // The one behind it, around to itself.
        const size_t first = m_shown ? *m_shown + 1 : 0;
        std::optional<size_t> next;
        for (size_t i = 0; i < kActions.size() && !next; ++i) {
            const size_t action = (first + i) % kActions.size();
            next = isOffered(action) ? std::optional(action) : std::nullopt;
        }
        show(next);
    }
    if (m_icon) {
        if (m_icon->isEndOfAnimation()) {
            m_icon->setAnimation(kActions[*m_shown].wait, 0);
            m_icon->stop();
        }
        m_icon->next();
    }
}

void ChipActions::show(std::optional<size_t> action) {
    m_ticks = 0;
    if (m_shown == action) {
        return;
    }
    m_shown = action;
    removePart(m_icon);
    if (action) {
        m_icon = addAnimation(m_chip, kActions[*action].intro, 1, kMiddle, 45);
    }
}

}  // namespace Quest
