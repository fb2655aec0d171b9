#pragma once

#include "data/growth/GrowthChecks.h"
#include "ui/widgets/TapAction.h"

class RZPopupWindow;

// The questions before a power-up that only need a "yes".
namespace PowerUpQuestions {

// Whether "yes" goes on, or just ends the matter.
bool isQuestion(PowerUpCheck check);

RZPopupWindow* create(PowerUpCheck check, const ReinforceSelectedCharacterData& selection,
                      const TapAction& yes, const TapAction& no, int priority);

// What becomes of the plus values of somebody who takes these in. The question comes where some of
// them are lost.
struct PlusWords {
    std::string heading;
    std::string question;
};
void addPlusRows(RZPopupWindow& popup, const CharacterDataLite& base, const PlusValues& added,
                 const PlusWords& words);

}  // namespace PowerUpQuestions
