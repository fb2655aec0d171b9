/*
 * Collects the animations that show which gestures an actor can make now. guidesOf() asks the
 * special actions for what is possible and adds one entry for each, so several can come back
 * together. For two kinds of captain, the file also depends on the present form and on whether the
 * collected count has reached the limit in the leader skill.
 */
#include "battle/bars/ActionGuides.h"

#include "battle/actors/Battle.h"
#include "battle/bars/ExceedFile.h"
#include "battle/skills/PlayedSkill.h"
#include "battle/special/CaptainActions.h"
#include "battle/special/ExceedSkills.h"
#include "battle/special/SpecialActions.h"

namespace Quest {
namespace {

constexpr engine::Point kBeside{-40, 23};

// The first effect with this action decides. A limit below 1 is taken as 1, so a power of 0 is
// never full, and a captain without such an effect isn't either.
bool isFullOf(const Actor& captain, CaptainEffect action, int power, const char* most) {
    for (const SkillEffect& effect : captain.leaderSkill.effects) {
        if (effect.is(action)) {
            return power >= std::max<int64_t>(1, effect.args.integer(most));
        }
    }
    return false;
}

ActionGuide gearGuide(const Actor& captain) {
    const std::string file = "special_attack_gear_flick_";
    const int gear = captain.uniqueAbnormalState.transformLevel;
    if (gear < 0) {
        return {file + "3rd_anime_1.ssd", {-40, 33}};
    }
    // Only level 0 with a full count leads to the 4th file; any level above 0 shows the 2nd again.
    const bool isNext = gear == 0 && isFullOf(captain, CaptainEffect::Gear,
                                              captain.uniqueParameter.gearCount, "max_gear_count");
    return isNext ? ActionGuide{file + "4th_anime_1.ssd", {-40, 40}}
                  : ActionGuide{file + "2nd_anime_1.ssd", {-40, 30}};
}

ActionGuide renkoGuide(const Actor& captain) {
    const int form = captain.uniqueAbnormalState.transformLevel;
    const bool isFull = isFullOf(captain, CaptainEffect::Renko, captain.uniqueParameter.renkoCount,
                                 "max_renko_count");
    // A form below 0 gives 2, form 0 with a full count gives 3, and everything else gives 1.
    const int next = form < 0 ? 2 : form == 0 && isFull ? 3 : 1;
    return {"quest_renko_lv" + std::to_string(next) + "_character_ctrl_flick.ssd", kBeside};
}

}  // namespace

std::vector<ActionGuide> guidesOf(const Battle& battle, const Actor& actor) {
    std::vector<ActionGuide> guides;
    // Silence hides every guide, also those for changing and for the versus skill.
    if (actor.abnormalState.silenceTurns > 0) {
        return guides;
    }
    switch (captainActionOf(battle, actor)) {
    case CaptainEffect::None: break;
    case CaptainEffect::Renko: guides.push_back(renkoGuide(actor)); break;
    // Gear adds its own guide and then, by falling through, the common swipe; Renko stops after
    // its own.
    case CaptainEffect::Gear: guides.push_back(gearGuide(actor)); [[fallthrough]];
    default: guides.push_back({"leaderskill_captainattack_swipe.ssd", {}}); break;
    }
    if (mayChange(battle, actor)) {
        guides.push_back({isSuperChangeReady(actor) ? "quest_superchange_swipe.ssd"
                                                    : "quest_multiplecharacter_swipe_anim.ssd",
                          kBeside});
    } else if (mayExceed(actor) && actor.exceedSkill().exceedSkillStatus == ExceedStatus::Ready) {
        // The same gesture would change him first.
        guides.push_back({exceedFile(actor, "standby_ctrl_flick.ssd"), kBeside});
    }
    // This and the next check don't depend on the ones above, so their guides may share the same
    // place beside the chip.
    if (actor.hasVersusSkill && actor.versusSkill.isReady()) {
        guides.push_back({"quest_vs_character_ctrl_flick.ssd", kBeside});
    }
    if (actor.hasCoopAction && actor.parameter.isCoopFirstLeader &&
        actor.coopAction.coopActionStatus == CoopActionStatus::Ready) {
        guides.push_back({"fight_together_action_standby_ctrl_flick.ssd", kBeside});
    }
    return guides;
}

}  // namespace Quest
