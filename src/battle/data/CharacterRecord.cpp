/*
 * Fills a CharacterRecord from the server's object, on top of what it already holds, so a form
 * that began as a copy changes only where its object says so. read takes the numbers first,
 * because the health bands and the skills' flags are worked out from them. readSpeeches compares
 * with characterId and so has to run after read.
 */
#include "battle/data/CharacterRecord.h"

#include <algorithm>

#include "framework/json/ServerObject.h"

namespace Quest {

namespace {

// The server tells the bands of a raid boss as shares of the whole boss, of whom one battle has a
// part.
void shareOut(std::vector<StaminaTrademark>& marks, int64_t wholeHealth, int64_t health) {
    if (wholeHealth < 1) {
        return;
    }
    const auto points = [wholeHealth](double rate) {
        return static_cast<int64_t>(rate * static_cast<double>(wholeHealth));
    };
    std::erase_if(marks, [&](const StaminaTrademark& mark) {
        // Drops bands that begin above this battle's part, and all of them if there is no health,
        // so the division below is never by 0.
        return health < 1 || points(mark.rateBottom) > health;
    });
    const double own = static_cast<double>(health);
    for (StaminaTrademark& mark : marks) {
        mark.rateBottom = static_cast<double>(points(mark.rateBottom)) / own;
        // With 1000 in the whole and 400 here, a band from 0.2 to 0.6 becomes 0.5 to 1, as 600 /
        // 400 is capped.
        mark.rateTop = std::min(static_cast<double>(points(mark.rateTop)) / own, 1.0);
    }
}

}  // namespace

void CharacterRecord::read(yajl_val object, bool isPartnersCaptain) {
    const ServerObject json(object);
    isUnread = !YAJL_IS_OBJECT(object);
    readFields(part<CharacterParameters>(*this), object);
    // A copied form would otherwise bring along the boss's total of the first one.
    vinclaBossMaxStamina = 0;
    readFields(*this, object);
    // Only bands from this object are converted; copied ones already refer to the own health and
    // would be scaled twice.
    if (json.has("stamina_trademarks")) {
        shareOut(staminaTrademarks, vinclaBossMaxStamina, health);
    }
    if (isPartnersCaptain) {
        // A partner's captain never begins in another form.
        useTransformCondition = false;
        transformConditionJson.clear();
    } else if (YAJL_IS_OBJECT(json.member("transform_condition_json"))) {
        transformConditionJson = json.json("transform_condition_json");
    }
    isPartnersCaptain ? alliesSkill.readAsPartnersCaptain(object) : alliesSkill.read(object);
    // Once set the flag stays, even if a later form's ability lacks it.
    chargesBeyondFull |= alliesSkill.ability.chargesBeyondFull;
}

void CharacterRecord::readSpeeches(yajl_val speeches) {
    const ServerObject source(speeches);
    for (const yajl_val item : source.items("finish")) {
        const ServerObject speech(item);
        // If several entries match, the last one counts.
        if (speech.integer("character_id") == characterId) {
            finishSpeechText = speech.text("text");
            finishSpeechVoiceFileName = speech.text("voice_file_name");
            finishSpeechCharacterId = characterId;
        }
    }
    for (const yajl_val item : source.items("support")) {
        const ServerObject speech(item);
        if (speech.integer("character_id") != characterId) {
            continue;
        }
        const std::string groups = speech.text("target_character_groups");
        // An entry without groups is the general line; one with groups is kept apart, together
        // with them.
        if (groups.empty()) {
            supportSpeechText = speech.text("text");
        } else {
            targetedSupportSpeechText = speech.text("text");
            supportSpeechTargetGroups = groups;
        }
    }
}

void CharacterRecord::removeOwnForm() {
    attackType = {};
    mapEffectResistances = {};
    alliesSkill.abilityId = 0;
    alliesSkill.leaderSkillId = alliesSkill.memberSkill1Id = alliesSkill.memberSkill2Id = 0;
    alliesSkill.leaderSkill = alliesSkill.memberSkill1 = alliesSkill.memberSkill2 = {};
    alliesSkill.leaderSkillActive = alliesSkill.memberSkillActive = false;
    characterType = subCharacterType = 0;
    characterTags.clear();
}

}  // namespace Quest
