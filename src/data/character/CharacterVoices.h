#pragma once

#include <string>
#include <vector>

#include "framework/json/JsonTree.h"

class CharacterDataDetail;

// The appearance of a character in a fight.
enum APPEARANCE_TYPE : int {
    APPEARANCE_NORMAL = 0,
    APPEARANCE_TRANSFORMED = 1,
    APPEARANCE_COMBINED = 2,  // several that fight as one
};

// The sound files in which a character speaks. Empty for what it has no voice for; of several one
// is picked at random.
class CharacterVoices {
public:
    explicit CharacterVoices(const CharacterDataDetail& character);

    // "form" counts the transformed ones, -1 for the only one. Combined characters shout by type.
    std::vector<std::string> getAttackVoices(APPEARANCE_TYPE appearance, int characterType = 0,
                                             int form = -1) const;
    std::string getDyingVoice(APPEARANCE_TYPE appearance) const;
    std::string getKnockbackVoice(APPEARANCE_TYPE appearance, int form = -1) const;
    std::string getChangeVoice() const { return pick("change_voice"); }
    std::string getExceedTrademarkSkillVoice() const;
    std::string getExceedTypeSkillVoice() const { return pick("exceed_type_skill_voices"); }
    std::string getExtraExceedSkillVoice() const { return pick("extra_exceed_skill_voices"); }
    // These two go with the illustration that the player has chosen.
    std::string getGreatSuccessVoice() const;
    std::string getInformationVoice() const;

    // In the arena, transformed characters fall back on what they have.
    std::string getArenaKnockbackVoice(int form = -1) const;
    std::string getArenaDyingVoice() const { return text("arena_dying_voice"); }
    std::string getArenaSkillVoice() const { return text("arena_skill_voice"); }
    std::vector<std::string> getArenaAttackVoices(int form) const;

private:
    std::string text(const std::string& key) const;
    std::string pick(const std::string& key) const;

    const CharacterDataDetail& m_character;
    JsonTree m_voices;
};
