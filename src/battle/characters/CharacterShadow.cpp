/*
 * Draws the shadow under one character and keeps it with him. The constructor builds a single node
 * holding a plain shadow and, for a borrowed captain, a shadow of his own with a mark above it;
 * switching visibility picks between the two. Each tick then reads position, scale and visibility
 * afresh from the actor and his screen element, and ends the shadow once the actor is dead.
 */
#include "battle/characters/CharacterShadow.h"

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/characters/FortressWays.h"
#include "battle/effects/Auras.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "engine/Sprite.h"
#include "ui/elements/Parts.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

constexpr uint8_t kFaint = 64;

constexpr const char* kPlain = "shadow_0001.png";

struct Look {
    const char* shadow;
    const char* mark;
};
// The flags are tested in this order, so an actor with several gets the first match. A null mark
// tells the constructor to build no shadow of his own.
Look lookOf(const CharacterParameter& parameter) {
    return parameter.isFriendLeader  ? Look{"shadow_0002.png", "quest_ui_friendmark.png"}
           : parameter.isGuestLeader ? Look{"shadow_0003.png", "quest_ui_othermark.png"}
           : parameter.isCoopFirstLeader
               ? Look{"shadow_0004.png", "quest_ui_fight_togheter_captainmark.png"}
               : Look{kPlain, nullptr};
}

}  // namespace

CharacterShadow::CharacterShadow(BattleRun& run, engine::Ref<Actor> actor)
    : BaseScreenElement(run),
      m_actor(std::move(actor)),
      m_character(run.elements->character(*m_actor)) {
    const Look look = lookOf(m_actor->parameter);
    auto* const node = engine::Node::create();
    if (look.mark) {
        m_own = addPicture(*node, look.shadow, {}, 0);
        m_mark = UtilityForLayout::safeCreateForCCSprite(look.mark);
        const engine::Size& size = m_mark->getContentSize();
        const auto height = static_cast<float>(m_actor->parameter.unitHeight());
        // With a unit 100 high and a mark 20 high, y is 100 + 5 + 20 = 125, measured from the
        // shadow it hangs on.
        m_mark->setPosition({size.width / 2, height + 5 + size.height});
        m_own->addChild(m_mark);
    }
    engine::Sprite* const plain = addPicture(*node, kPlain, {}, 0);
    plain->setOpacity(kFaint);
    m_plain = plain;
    place(node, FieldDepth::CharacterShadow);
    tick();
}

void CharacterShadow::tick() {
    if (m_actor->isDead()) {
        end();
        return;
    }
    m_node->setPosition(standOf(*m_actor) +
                        (m_character ? m_character->shadowOffset() : engine::Point()));
    m_node->setScale(auraScaleOf(*m_actor));
    m_node->setVisible(m_actor->isLeft() && m_actor->motion != Motion::Scroll &&
                       m_actor->motion != Motion::Hidden && m_actor->motion != Motion::Fall &&
                       (!m_character || m_character->isSeen()));
    // The mark is a child of his own shadow, so hiding that for the fortress hides the mark too,
    // whatever is set for it here.
    if (m_own) {
        const bool isHeavy = isFortress(*m_run.battle, *m_actor);
        m_own->setVisible(!isHeavy);
        m_plain->setVisible(isHeavy);
        m_mark->setVisible(m_actor->motion == Motion::Wait);
    }
}

}  // namespace Quest
