#include "battle/data/SkillData.h"

#include <algorithm>

#include "battle/data/ConditionTypes.h"

namespace Quest {

void SkillData::read(yajl_val object) {
    // A form begins as a copy of its character, but a skill that it names is another one.
    *this = {};
    readFields(*this, object);
    const yajl_val effectList = rizud::alt_json::ValueMediator::getValue(object, "effects");
    isEmpty = !YAJL_IS_ARRAY(effectList);
    const yajl_val configuration = rizud::alt_json::ValueMediator::getValue(object, "config");
    if (!YAJL_IS_ARRAY(configuration)) {
        readValue(config.emplace_back(), configuration);
    }
    for (const auto* list : {&conditions, &sub1Conditions, &sub2Conditions}) {
        chargesBeyondFull |= std::any_of(list->begin(), list->end(), [](const auto& condition) {
            return condition.is(SkillConditionType::ShortenedTurns);
        });
    }
}

}  // namespace Quest
