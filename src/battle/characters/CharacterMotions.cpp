/*
 * Keeps a player for each motion asked for, as a hidden child of one node, and makes one of them
 * visible at a time. show() switches between them, next() advances the visible one and
 * followActor() puts it where the actor stands. Files are named after the actor's look at the time
 * of loading, so a changed look is seen only once reload() has thrown the old players away.
 */
#include "battle/characters/CharacterMotions.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/rules/Forms.h"
#include "battle/special/Toys.h"
#include "framework/core/FileName.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/util/UtilityForFile.h"

namespace Quest {
namespace {

const char* nameOf(Motion motion) {
    switch (motion) {
    case Motion::Wait: return "wait";
    case Motion::Tired: return "tired";
    case Motion::Ready: return "ready";
    case Motion::Go: return "go";
    case Motion::Attack: return "attack";
    case Motion::Finish: return "finish";
    case Motion::Rush1: return "rush_a";
    case Motion::Rush2: return "rush_b";
    case Motion::Rush3: return "rush_c";
    case Motion::Rush4: return "rush_d";
    case Motion::Damage: return "damage";
    case Motion::Scroll: return "scroll_go";
    // Not null, so that load() goes on and takes the shared file; a null name makes it give up.
    case Motion::Aloft: return "";
    default: return nullptr;
    }
}

// Changed characters may look different under the same name.
std::string lookOf(const Actor& actor) {
    const CharacterForm& form = actor.uniqueAbnormalState;
    if (!isTransformed(actor) || form.transformKeepsLook) {
        return "";
    }
    // Level 0 gives "_c1" and level 2 gives "_c3"; before any selection it is plain "_c".
    return actor.transformSelectCount < 1 ? "_c"
           : form.transformLevel >= 0     ? "_c" + std::to_string(form.transformLevel + 1)
                                          : "";
}

}  // namespace

void CharacterMotions::show(Motion motion, bool repeats) {
    // Whoever is replaced runs off as he has looked, though the actor is another one by then.
    load(Motion::Go);
    RZSSPlayer* player = load(motion);
    m_isMissing = !player;
    if (!player) {
        return;
    }
    // The opacity is handed on, so a fade goes on through a change of motion. The player may be
    // the one already shown, so hiding has to come before showing.
    if (m_shown) {
        player->setOpacity(m_shown->getOpacity());
        m_shown->setVisible(false);
    }
    m_shown = player;
    player->setVisible(true);
    player->setLoop(repeats ? 0 : 1);
    player->stop();
    player->setRotation(0);
    followActor();
}

void CharacterMotions::next() {
    m_shake.tick();
    // The flag is cleared with each call: stay() holds the animation for one tick only, while the
    // shaking goes on.
    if (!std::exchange(m_stays, false) && m_shown) {
        m_shown->next();
    }
}

int CharacterMotions::frame() const {
    return m_shown ? m_shown->getCurrentFrame() : 0;
}

void CharacterMotions::keepStep(int frame) {
    // The frame comes from another character's animation, which may be longer than this one.
    if (m_shown && frame < m_shown->getTotalFrame()) {
        m_shown->specifyFrame(frame);
    }
}

void CharacterMotions::goToTag(const char* tag) {
    if (const int frame = m_shown ? m_shown->getFrameNoOfTag(tag) : 0; frame > 0) {
        m_shown->specifyFrame(frame);
    }
}

bool CharacterMotions::hasMark(std::string_view beginning) const {
    return m_shown && std::ranges::any_of(m_shown->getUserData(), [beginning](const auto& mark) {
               return mark.starts_with(beginning);
           });
}

engine::Point CharacterMotions::offsetOf(std::string_view part) const {
    LTSSPartState state;
    if (!m_shown || !m_shown->getPartStatePrefix(state, part)) {
        return {};
    }
    // A mirrored actor has his parts on the other side: an x of 30 becomes -30.
    return {m_actor.transform.reverse ? -state.x : state.x, state.y};
}

std::string CharacterMotions::fileOf(const std::string& name) const {
    // The figure of a combined party goes before toys and transformations, and has no other file
    // to fall back on.
    if (m_figure) {
        return m_figure->parameter.motionSsdPrefix + "_" + m_figure->fileKey() + "_" + name +
               "_combine.ssd";
    }
    const std::string own = "_" + m_actor.fileKey() + "_" + name + ".ssd";
    const int maker = m_battle ? toyMakerOf(*m_battle, m_actor) : 0;
    const std::string changed = maker > 0
                                    ? "motion_" + std::to_string(maker) + "_" + name + "_toy.ssd"
                                    : m_actor.parameter.motionSsdPrefix + lookOf(m_actor) + own;
    // Not every form has all motions of its own.
    return isSafeFileName(changed) && UtilityForFile::isExistFile(changed)
               ? changed
               : m_actor.parameter.motionSsdPrefix + own;
}

void CharacterMotions::shake(int strength) {
    m_shake.start(m_node, {ShakeType::Alternate, {3}, strength, 0});
}

bool CharacterMotions::isOver() const {
    // Nothing is shown only while m_isMissing is set, so testing it first keeps the null pointer
    // from being used.
    return m_isMissing || m_shown->isEndOfAnimation();
}

void CharacterMotions::followActor() {
    if (m_shown) {
        const auto& place = m_actor.transform;
        m_shown->setPosition({place.currentX, place.currentY});
        m_shown->setScale(place.currentScale);
        m_shown->setReverse(place.reverse);
    }
}

void CharacterMotions::setOpacity(int opacity) {
    if (m_shown) {
        m_shown->setOpacity(static_cast<uint8_t>(opacity));
    }
}

void CharacterMotions::lean(float degrees) {
    if (m_shown) {
        m_shown->setRotation(degrees);
    }
}

engine::Ref<RZSSPlayer> CharacterMotions::reload(const Actor* figure) {
    // fileOf() reads m_figure, so the new figure is set before the trial load and put back if that
    // fails. Nothing of the old look has been touched by then.
    const Actor* const previous = std::exchange(m_figure, figure);
    const std::string first = fileOf(nameOf(Motion::Wait));
    if (!isSafeFileName(first) || !RZSSPlayer::create(first, 1)) {
        m_figure = previous;
        return nullptr;
    }
    // The map and m_shown hold plain pointers, and the players live as children of the node. This
    // reference keeps the old one alive when the node is emptied.
    const engine::Ref<RZSSPlayer> before = std::exchange(m_shown, nullptr);
    m_isMissing = true;
    m_players.clear();
    m_node->removeAllChildren();
    return before;
}

void CharacterMotions::strikeAs(const std::string& strike) {
    const auto attack = m_players.find(Motion::Attack);
    // One that is seen now plays on.
    if (std::exchange(m_strike, strike) == strike || attack == m_players.end() ||
        (m_shown && attack->second == m_shown)) {
        return;
    }
    if (attack->second) {
        attack->second->removeFromParent();
    }
    // With the entry gone, the next load() looks for the file of the new strike. An entry that
    // says there is none is dropped too.
    m_players.erase(attack);
}

engine::Ref<RZSSPlayer> CharacterMotions::release(Motion motion) {
    const engine::Ref<RZSSPlayer> player = load(motion);
    if (!player || player == m_shown) {
        return nullptr;
    }
    // Forgotten here, the motion is loaded afresh when it is next needed; the reference keeps the
    // player alive off the node.
    m_players.erase(motion);
    player->removeFromParent();
    return player;
}

RZSSPlayer* CharacterMotions::load(Motion motion) {
    // The null entry goes in first, so a motion that fails to load is remembered and not tried
    // again before the entry is dropped.
    const auto [known, isNew] = m_players.try_emplace(motion, nullptr);
    const char* name = nameOf(motion);
    if (!isNew || !name) {
        return known->second;
    }
    // Nothing is seen of who is out of reach but a sign that all share.
    std::string file =
        motion == Motion::Aloft ? "leaderskill_captainattack_status.ssd" : fileOf(name);
    if (m_figure && motion == Motion::Attack) {
        std::string own = file;
        // The strike goes before the extension: "_attack_combine.ssd" with "slash" becomes
        // "_attack_combine_slash.ssd". Without such a file the plain attack serves.
        own.insert(own.rfind('.'), "_" + m_strike);
        file = UtilityForFile::isExistFile(own) ? own : file;
    }
    RZSSPlayer* player = isSafeFileName(file) ? RZSSPlayer::create(file, 1) : nullptr;
    if (player) {
        player->stop();
        player->setVisible(false);
        m_node->addChild(player);
        known->second = player;
    }
    return player;
}

}  // namespace Quest
