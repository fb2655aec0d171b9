#pragma once

#include <vector>

#include "battle/elements/BaseScreenElement.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/EventManager.h"
#include "battle/run/Waits.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/elements/ShakeNode.h"

namespace Quest {

struct MapShake;

// Where the battle takes place: views that lie behind one another. On the way to the next wave the
// near ones move faster. Where they stand is saved with the quest.
class Scenery : public BaseScreenElement, public Hears<SetBGScroll> {
public:
    explicit Scenery(BattleRun& run);

    void tick() override;
    void hear(const SetBGScroll& event) override;

private:
    struct View {
        engine::Ref<engine::Node> node;
        size_t layer;
    };

    RZSSPlayer* addPlayer(size_t file, engine::Node& parent, int depth);
    void addView(engine::Node& parent, size_t file, size_t layer);
    // Things that stand in the near view and move by themselves.
    void addObjects(const RZSSPlayer& near, engine::Node& parent);
    void startShake(RZSSPlayer* base);
    void scroll();

    std::vector<engine::Ref<RZSSPlayer>> m_players;
    std::vector<View> m_views;
    ShakeNode m_shake;
    engine::Point m_speed;
    int m_ticksLeft = 0;
    Waits::Hold m_wait;
};

// As the server describes it; "repeats" with its pauses.
Shake shakeOf(const MapShake& shake, bool repeats);

}  // namespace Quest
