#pragma once

#include <memory>

#include "battle/characters/CharacterMotions.h"
#include "battle/elements/Effect.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/EventManager.h"

namespace Quest {

// A supporter walks in beside his member, helps him and walks off. An animation without pictures
// leads him.
class SupporterFigure : public Effect, public Hears<AnimationSkip> {
public:
    // As long as something else holds the pause, he doesn't go.
    SupporterFigure(BattleRun& run, const Actor& member, const Actor& supporter,
                    std::weak_ptr<const int> pause);

    void tick() override;
    void hear(const AnimationSkip& event) override;
    // He is seen before the white that covers the field, or stands among the others.
    void standOut(bool isBefore);
    // Where he is now.
    engine::Point place() const;

private:
    void helps();
    void goes();
    void follow();
    float sizeOf(const Actor& actor) const;

    engine::Ref<Actor> m_member;
    engine::Ref<Actor> m_supporter;
    std::weak_ptr<const int> m_pause;
    bool m_leavesToAllies;
    CharacterMotions m_motions;
    int m_helpFrame = 0;
    int m_goFrame = 0;
};

}  // namespace Quest
