#include "battle/characters/CharacterShadow.h"

#include <array>

#include "battle/actors/Battle.h"
#include "battle/elements/Places.h"
#include "battle/flow/BattleRun.h"
#include "engine/Sprite.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

constexpr uint8_t kFaint = 64;

struct Look {
    const char* shadow;
    const char* mark;
};
Look lookOf(const CharacterParameter& parameter) {
    return parameter.isFriendLeader ? Look{"shadow_0002.png", "quest_ui_friendmark.png"}
           : parameter.isGuestLeader
               ? Look{"shadow_0003.png", "quest_ui_othermark.png"}
           : parameter.isCoopFirstLeader
               ? Look{"shadow_0004.png", "quest_ui_fight_togheter_captainmark.png"}
               : Look{"shadow_0001.png", nullptr};
}

float sizeOf(const Actor& actor) {
    constexpr std::array kSizes{0.8f, 0.8f, 0.9f, 1.0f, 1.2f, 1.5f};
    const auto size = static_cast<size_t>(std::clamp(actor.parameter.unitSize, 0, 5));
    return kSizes[size] * actor.transform.currentScale;
}

}  // namespace

CharacterShadow::CharacterShadow(BattleRun& run, engine::Ref<Actor> actor)
    : BaseScreenElement(run), m_actor(std::move(actor)) {
    const Look look = lookOf(m_actor->parameter);
    engine::Sprite* shadow = UtilityForLayout::safeCreateForCCSprite(look.shadow);
    if (look.mark) {
        engine::Sprite* mark = UtilityForLayout::safeCreateForCCSprite(look.mark);
        const engine::Size& size = mark->getContentSize();
        const float height = static_cast<float>(m_actor->parameter.unitHeight());
        mark->setPosition({size.width / 2, height + 5 + size.height});
        shadow->addChild(mark);
    } else {
        shadow->setOpacity(kFaint);
    }
    place(shadow, FieldDepth::CharacterShadow);
    tick();
}

void CharacterShadow::tick() {
    if (!m_actor->isStanding()) {
        end();
        return;
    }
    m_node->setPosition(standOf(*m_actor));
    m_node->setScale(sizeOf(*m_actor));
    m_node->setVisible(m_actor->motion != Motion::Scroll && m_actor->motion != Motion::Hidden &&
                       m_actor->motion != Motion::Fall);
}

}  // namespace Quest
