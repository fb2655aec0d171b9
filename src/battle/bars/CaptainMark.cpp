/*
 * Plays the mark on a member's chip through a cycle of four stages. update() first settles which
 * mark the actor should have, then moves the animation on, and only at its end asks nextStage()
 * where to go. play() is the one place that swaps the animation, so stage, file and colour change
 * together.
 */
#include "battle/bars/CaptainMark.h"

#include <array>

#include "battle/actors/Actor.h"
#include "battle/passives/OwnSkills.h"
#include "ui/elements/Parts.h"

namespace Quest {
namespace {

constexpr engine::Point kMarkPlace{82, 52};
constexpr int kMarkDepth = 20;
constexpr const char* kPartners = "fight_together_leaderskill_affect_captain";

// The first match wins: a leader who also has a member skill shows the leader's mark. An empty
// name means no mark.
std::string nameFor(const Actor& actor) {
    const CharacterParameter& parameter = actor.parameter;
    const bool hasMemberSkill =
        !actor.memberSkills[0].effects.empty() || !actor.memberSkills[1].effects.empty();
    return parameter.isFriendLeader      ? "leaderskill_affect_friend"
           : parameter.isGuestLeader     ? "leaderskill_affect_helper"
           : parameter.isLeader          ? "leaderskill_affect_captain"
           : parameter.isCoopFirstLeader ? kPartners
           : hasMemberSkill              ? "leaderskill_affect_member"
                                         : "";
}

}  // namespace

void CaptainMark::play(Stage stage) {
    // Indexed by Stage, so the words must stay in the order of that enum.
    constexpr std::array kWords{"_disabled", "_executing", "_enabled", "_disappear"};
    m_stage = stage;
    removePart(m_player);
    if (!m_name.empty()) {
        m_player = addAnimation(m_chip,
                                m_name + kWords[static_cast<size_t>(stage)] +
                                    (m_name == kPartners ? ".ssd" : "_anim.ssd"),
                                1, kMarkPlace, kMarkDepth);
    }
    // A new player knows nothing of the colour set earlier, so it is given again.
    if (m_player) {
        m_player->setColor(m_color);
    }
}

CaptainMark::Stage CaptainMark::nextStage(const Battle& battle, const Actor& actor,
                                          bool mayBeTapped) const {
    const CharacterAbnormalState& own = actor.abnormalState;
    switch (m_stage) {
    case Stage::Resting:
        return mayBeTapped && !actor.isBound() && isOwnSkillActing(battle, actor) ? Stage::Opening
                                                                                  : m_stage;
    case Stage::Opening: return Stage::Shining;
    case Stage::Shining:
        // While no tap is possible, the mark goes on shining even if the skill has stopped acting,
        // unless the actor is bound or his leader skill is.
        return (mayBeTapped || actor.isBound() || own.leaderSkillBindTurns > 0) &&
                       !isOwnSkillActing(battle, actor)
                   ? Stage::Closing
                   : m_stage;
    default: return Stage::Resting;
    }
}

void CaptainMark::update(const Battle& battle, const Actor& actor, bool mayBeTapped) {
    // Another mark begins at rest, whatever stage the old one had reached.
    if (std::string name = nameFor(actor); name != m_name) {
        m_name = std::move(name);
        play(Stage::Resting);
    }
    if (!m_player) {
        return;
    }
    if (!m_player->isEndOfAnimation()) {
        // It was drawn for twice the speed.
        m_player->next();
        m_player->next();
    } else if (const Stage next = nextStage(battle, actor, mayBeTapped); next != m_stage) {
        // Opening and Closing always lead on, so each is played through once.
        play(next);
    } else {
        // The stage stays, so its animation starts over and loops.
        m_player->head();
    }
}

void CaptainMark::setColor(const engine::Color3& color) {
    m_color = color;
    if (m_player) {
        m_player->setColor(color);
    }
}

}  // namespace Quest
