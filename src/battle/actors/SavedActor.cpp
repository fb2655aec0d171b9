/*
 * Copies an actor's state into a plain record and back. The constructor takes the values and
 * shortens the lists of skills; copyTo lays them over an actor that is already filled, then tidies
 * what could lead a lookup astray. What isn't copied stays as the actor has it.
 */
#include "battle/actors/SavedActor.h"

#include <algorithm>

#include "battle/actors/FillActor.h"

namespace Quest {

namespace {

// Skills that a character doesn't have are left out at the end.
template <size_t N>
std::vector<PassiveSkillState> takeSkills(const std::array<PassiveSkillState, N>& skills) {
    // Searching from the back finds the last skill that exists, and base() points just behind it.
    // With skills at 0 and 2 only, three entries are kept, the empty one at 1 among them, so
    // positions don't shift. With none at all, the list is empty.
    const auto last = std::find_if(skills.rbegin(), skills.rend(),
                                   [](const PassiveSkillState& skill) { return !skill.isEmpty(); });
    return {skills.begin(), last.base()};
}

// A longer list is cut to the N skills that fit; with a shorter one, the actor's remaining skills
// stay untouched.
template <size_t N>
void giveSkills(const std::vector<PassiveSkillState>& saved,
                std::array<PassiveSkillState, N>& skills) {
    std::copy_n(saved.begin(), std::min(saved.size(), N), skills.begin());
}

template <class Code>
void keepKnown(Code& code, Code last) {
    // Whatever lies outside the range from zero to the last known code becomes the zero code.
    code = code >= Code{} && code <= last ? code : Code{};
}

// The partner of a battle for two can send anything. Tables and lists are looked up by these.
void tidy(Actor& actor) {
    keepKnown(actor.parameter.attribute, Attribute::Intellect);
    keepKnown(actor.status.chanceSlot, Slot::Bomb);
    // Brings the list to the length that a new skill has, whether the saved one was shorter or
    // longer.
    actor.leaderSkill.stockValues.resize(PassiveSkillState().stockValues.size());
    fillUses(actor.enemyAI);
}

}  // namespace

SavedActor::SavedActor(const Actor& actor)
    : parameter(actor.parameter),
      uniqueParameter(actor.uniqueParameter),
      status(actor.status),
      abnormalState(actor.abnormalState),
      place(actor.transform),
      skill(actor.skill),
      leaderSkill(actor.leaderSkill),
      memberSkills(takeSkills(actor.memberSkills)),
      potentialSkills(takeSkills(actor.potentialSkills)),
      supportSkill(actor.supportSkill),
      drop(actor.drop),
      enemyAI(actor.enemyAI),
      actSkill(actor.actSkill),
      chanceSlotResults(actor.chanceSlotResults.begin(), actor.chanceSlotResults.end()),
      exceedAttributeSkill(actor.exceedAttributeSkill),
      form(actor.uniqueAbnormalState),
      versusSkill(actor.versusSkill),
      superChangeSkill(actor.superChangeSkill),
      lastTapSkill(actor.lastTapSkill),
      exceedTypeSkill(actor.exceedTypeSkill),
      exceedMultipleSkill(actor.exceedMultipleSkill),
      coopAction(actor.coopAction),
      leaderShift(actor.leaderShift) {}

// The actor should have been filled from its record before, since change skill and most of the
// leader shift aren't set here.
void SavedActor::copyTo(Actor& actor) const {
    actor.parameter = parameter;
    actor.uniqueParameter = uniqueParameter;
    actor.status = status;
    actor.abnormalState = abnormalState;
    actor.transform = place;
    actor.skill = skill;
    actor.leaderSkill = leaderSkill;
    giveSkills(memberSkills, actor.memberSkills);
    giveSkills(potentialSkills, actor.potentialSkills);
    actor.supportSkill = supportSkill;
    actor.drop = drop;
    actor.enemyAI = enemyAI;
    actor.actSkill = actSkill;
    // Bounded by both sizes, as the saved list may have any length.
    std::copy_n(chanceSlotResults.begin(),
                std::min(chanceSlotResults.size(), actor.chanceSlotResults.size()),
                actor.chanceSlotResults.begin());
    actor.exceedAttributeSkill = exceedAttributeSkill;
    actor.uniqueAbnormalState = form;
    actor.versusSkill = versusSkill;
    actor.superChangeSkill = superChangeSkill;
    actor.lastTapSkill = lastTapSkill;
    actor.exceedTypeSkill = exceedTypeSkill;
    actor.exceedMultipleSkill = exceedMultipleSkill;
    actor.coopAction = coopAction;
    // What the shift does comes from the character's record.
    actor.leaderShift.useLimit = leaderShift.useLimit;
    actor.leaderShift.uses = leaderShift.uses;
    actor.leaderShift.leaderShifted = leaderShift.leaderShifted;
    // Must come last: it corrects the values that were just copied in.
    tidy(actor);
}

}  // namespace Quest
