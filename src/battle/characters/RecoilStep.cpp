#include "battle/characters/RecoilStep.h"

#include "battle/characters/CharacterScElm.h"

namespace Quest {

void RecoilStep::start() {
    m_character.show(Motion::Damage, Motion::Damage, false);
}

}  // namespace Quest
