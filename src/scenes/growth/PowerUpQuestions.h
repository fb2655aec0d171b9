#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/growth/GrowthChecks.h"

class PopupRow;
class RZNormalScene;

// The questions before a power-up that only need a "yes".
namespace PowerUpQuestions {

// Whether the check asks for a "yes"; else it only tells why nothing comes of it.
bool isQuestion(PowerUpCheck check);

void ask(RZNormalScene& screen, PowerUpCheck check, const ReinforceSelectedCharacterData& selection,
         const std::function<void()>& yes, const std::function<void()>& no = {});

// Words for rows that tell what becomes of a character's plus values when more are added. The
// question is only asked where some are lost.
struct PlusWords {
    std::string heading;
    std::string question;
};
std::vector<PopupRow> createPlusRows(const CharacterDataLite& base, const PlusValues& added,
                                     const PlusWords& words);

}  // namespace PowerUpQuestions
