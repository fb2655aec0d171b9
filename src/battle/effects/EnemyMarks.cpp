/*
 * Shows that an enemy acts, what it announces and that it is held. The sign and the announcement
 * hold Wait::Message, the mark of a held enemy holds nothing. EnemyMessage hangs its label into
 * the animation and, on each tick, moves it to where one part of the animation stands.
 */
#include "battle/effects/EnemyMarks.h"

#include "battle/actors/Actor.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelTTF.h"

namespace Quest {
namespace {

constexpr engine::Point kMessagePlace{160, 320};

class EnemyMessage : public Effect {
public:
    EnemyMessage(BattleRun& run, const std::string& text)
        : Effect(run, "enemy_popup.ssd", kMessagePlace, ScreenDepth::CutIn) {
        hold(Wait::Message);
        // Without an animation there is no label: m_text stays null, and its check in tick() keeps
        // player() from being used there.
        if (player()) {
            m_text = RZLabelTTF::createNormalFont(text, FontCodes::FONT_PATTERN_16_B, true);
            m_text->setVisible(false);
            player()->addChild(m_text, 1);
            onMark("fade_start", [this] { removePart(m_text); });
        }
    }

    // The text stands where the animation has left room for it, and as long.
    void tick() override {
        // The animation goes first, so that the place read below is the one it has after this
        // tick.
        Effect::tick();
        LTSSPartState part;
        if (m_text && player()->getPartState(part, "null")) {
            // A part at exactly 0, 0 counts as having no place, and the text is hidden.
            m_text->setVisible(part.x != 0 || part.y != 0);
            m_text->setPosition({part.x, part.y});
        }
    }

    bool message(const Message& message) override {
        // The end of a touch closes it, not its beginning, and the hold needn't wait for the
        // animation.
        if (message.kind == Message::Kind::Ended) {
            end();
        }
        return false;
    }

private:
    RZLabelTTF* m_text = nullptr;
};

}  // namespace

void markActingEnemy(BattleRun& run, const Actor& enemy, bool isAnswer) {
    // Left empty, the animation keeps its own picture; only an answer swaps it.
    RZSSTextureChangeData changes;
    if (isAnswer) {
        changes.emplace_back("quest_effect_enemy_ai.png", "quest_effect_enemy_ai_super.png");
    }
    run.elements
        ->add<Effect>("quest_effect_enemy_skill.ssd", standOf(enemy), ScreenDepth::CharacterActs,
                      changes)
        ->hold(Wait::Message);
}

void announceEnemyAct(BattleRun& run, const std::string& text) {
    run.elements->add<EnemyMessage>(text);
}

void markHeldEnemy(BattleRun& run, const Actor& enemy) {
    run.elements->add<Effect>("lite_attack_206_skill.ssd", standOf(enemy),
                              FieldDepth::TurnEndDamage);
}

}  // namespace Quest
