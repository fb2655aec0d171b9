/*
 * Writes events as lines of text, and packs into one int what changed a harm and for which traits.
 * text looks names up by the number of the kind, so kNames must keep the order of EventKind.
 * noteChange writes the bytes that traitOf reads, and shiftOf gives both the same position.
 */
#include "arenafight/state/FightEvent.h"

#include <iterator>

namespace arenafight {
namespace {

constexpr const char* kNames[] = {"Begins",         "EffectsBegin",    "MotionBegins",
                                  "Voice",          "Struck",          "Harm",
                                  "Missed",         "Healed",          "ShieldUp",
                                  "ShieldGone",     "StateBegins",     "StateEnds",
                                  "StateShortened", "Resisted",        "Avoided",
                                  "RaiseBegins",    "RaiseEnds",       "SkillBegins",
                                  "EffectChosen",   "EffectDone",      "SkillEnds",
                                  "Falls",          "FliesOut",        "Held",
                                  "Revives",        "Board",           "Enters",
                                  "OrderChanged",   "CaptainReserved", "CaptainGivesBack",
                                  "LastSeconds",    "Decided"};
// Checks how many names there are, not their order: a new kind needs its name at the same
// position.
static_assert(std::size(kNames) == static_cast<size_t>(EventKind::Decided) + 1);

}  // namespace

std::string FightEvent::text() const {
    std::string line = std::to_string(tick) + ' ' + kNames[static_cast<size_t>(kind)];
    std::string numbers;
    // Goes from last to first, so that zeros at the end are dropped and those between stay: by 5,
    // who 7, value 0 and detail 3 give "5 7 0 3".
    for (const int number : {cause, detail, value, who, by}) {
        if (number != 0 || !numbers.empty()) {
            numbers = ' ' + std::to_string(number) + numbers;
        }
    }
    line += numbers;
    if (!targets.empty()) {
        line += " to";
        for (const FighterId target : targets) {
            line += ' ' + std::to_string(target);
        }
    }
    return line;
}

// Behind the bits, each of the last three changes has a byte for its trait.
static int shiftOf(HarmChange change) {
    return change == HARM_REDUCED ? 8 : change == HARM_RAISED ? 16 : 24;
}

void noteChange(int& changes, HarmChange change, int trait) {
    // A second trait in the same byte would blur the first: 1 and 2 would read as 3. HARM_REDUCED
    // with trait 11 gives 4 + 11 * 256 = 2820.
    if (traitOf(changes, change) == 0) {
        changes |= trait << shiftOf(change);
    }
    changes |= change;
}

int traitOf(int changes, HarmChange change) {
    return changes >> shiftOf(change) & 0xff;
}

}  // namespace arenafight
