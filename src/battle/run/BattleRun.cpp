/*
 * Builds the parts of one battle and moves them on by one tick at a time. Events sent earlier are
 * told before the elements and the logic move, so what those two send by send() is heard in the
 * next tick. The partner's recorder follows the logic, and thus meets the state that this tick has
 * led to.
 */
#include "battle/run/BattleRun.h"

#include "battle/actors/BattleSave.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/flow/QuestEnemyAI.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/partner/PartnerHub.h"
#include "battle/run/EventManager.h"
#include "battle/run/Waits.h"

namespace Quest {

BattleRun::BattleRun()
    : battle(std::make_unique<Battle>()),
      events(std::make_unique<EventManager>()),
      waits(std::make_unique<Waits>()),
      logic(std::make_unique<QuestLogic>(*this)),
      enemyAI(std::make_unique<QuestEnemyAI>(*this)),
      taps(std::make_unique<TapRequests>(*this)),
      autoTap(std::make_unique<QuestAutoTap>(*this)),
      elements(std::make_unique<ScreenElementManager>(*this)) {}

BattleRun::~BattleRun() {
    // As elements go, some still ask the run for others, and "elements" itself may read as null by
    // then.
    for (BaseScreenElement* element : elements->all<BaseScreenElement>()) {
        element->end();
    }
    elements->removeEnded();
}

void BattleRun::tick() {
    autoTap->tick();
    events->deliver();
    elements->tick();
    logic->tick();
    if (partner) {
        partner->recorder().tick();
        partner->replay().hideOurs();
    }
    // Elements that have ended stay in the manager until here, so that a tick of the elements or
    // the logic that ends one doesn't remove it under a running loop.
    elements->removeEnded();
    elements->moveShake();
}

}  // namespace Quest
