#include "battle/data/EnemyActs.h"

namespace Quest {

void EnemyAct::read(yajl_val object) {
    readFields(*this, object);
    // The kind follows from what else there is.
    if (targetTag != 0) {
        behaviorType = ActKind::Talk;
    } else if (YAJL_IS_ARRAY(rizud::alt_json::ValueMediator::getValue(object, "effects"))) {
        behaviorType = ActKind::Skill;
    } else if (!message.empty()) {
        behaviorType = ActKind::Speech;
    }
}

}  // namespace Quest
