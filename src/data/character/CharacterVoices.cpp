/*
 * Finds a character's sound files in the JSON that its details carry, by turning appearance, type,
 * form or chosen illustration into a key. Some keys are read as a single text, others as a list
 * that is returned whole or from which one is drawn. The arena lookups test whether a key is there
 * and step down to a more general one, while the fight lookups read the one key they have worked
 * out. A reference to the character is kept, so it has to outlive this object.
 */
#include "data/character/CharacterVoices.h"

#include <array>

#include "data/character/CharacterDataDetail.h"
#include "db/models/user/UserCharacterSelectIllustModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using rizud::alt_json::readTexts;

namespace {

std::string pickOne(const std::vector<std::string>& names) {
    // The test for empty has to come first, as a remainder by a size of 0 is undefined.
    return names.empty() ? "" : names[static_cast<size_t>(std::rand()) % names.size()];
}

std::string ofForm(const std::string& key, int form) {
    // Forms count from 0 but keys from 1: form 0 of sub_attack_voices reads sub_attack_voices_1,
    // and a negative form reads the key without a number.
    return form < 0 ? key : key + "_" + std::to_string(form + 1);
}

std::string combinedAttackKey(int characterType) {
    // The index is the type minus 1, so the order has to follow the CHARACTER_TYPE values. The
    // range test below keeps other types away from the array.
    static constexpr std::array<const char*, 8> kTypes = {
        "blow", "slash", "pile", "shot", "freedom", "ambition", "polymath", "strong"};
    const std::string type =
        characterType >= CHARACTER_TYPE_HAND_TO_HAND && characterType <= CHARACTER_TYPE_STRONG
            ? kTypes[characterType - 1]
        : characterType == CHARACTER_TYPE_REINFORCE ? "reinforce"
        : characterType == CHARACTER_TYPE_EVOLUTION ? "evolution"
                                                    : "";
    // A type without a name here shouts as in a normal attack.
    return type.empty() ? "attack_voices" : "combine_" + type + "_voices";
}

int64_t chosenIllust(const CharacterDataLite& character) {
    return UserCharacterSelectIllustModel::getUserCharacterSelectIllust(character.userCharacterId);
}

}  // namespace

CharacterVoices::CharacterVoices(const CharacterDataDetail& character)
    : m_character(character), m_voices(character.voiceFileNames) {}

std::string CharacterVoices::text(const std::string& key) const {
    return ServerObject(m_voices).text(key.c_str());
}

std::string CharacterVoices::pick(const std::string& key) const {
    return pickOne(readTexts(ServerObject(m_voices).member(key.c_str())));
}

std::vector<std::string> CharacterVoices::getAttackVoices(APPEARANCE_TYPE appearance,
                                                          int characterType, int form) const {
    // Only the type counts for combined characters and only the form for transformed ones; the
    // normal appearance uses neither.
    const std::string key = appearance == APPEARANCE_COMBINED ? combinedAttackKey(characterType)
                            : appearance == APPEARANCE_TRANSFORMED
                                ? ofForm("sub_attack_voices", form)
                                : "attack_voices";
    return readTexts(ServerObject(m_voices).member(key.c_str()));
}

std::string CharacterVoices::getDyingVoice(APPEARANCE_TYPE appearance) const {
    // Dying voices have no numbered keys, so all transformed forms share one.
    return text(appearance == APPEARANCE_TRANSFORMED ? "sub_dying_voices"
                : appearance == APPEARANCE_COMBINED  ? "combine_dying_voices"
                                                     : "dying_voice");
}

std::string CharacterVoices::getKnockbackVoice(APPEARANCE_TYPE appearance, int form) const {
    return text(appearance == APPEARANCE_TRANSFORMED ? ofForm("sub_knockback_voice", form)
                : appearance == APPEARANCE_COMBINED  ? "combine_knockback_voice"
                                                     : "knockback_voice");
}

std::string CharacterVoices::getExceedTrademarkSkillVoice() const {
    return pick("exceed_attribute_skill_voices");
}

std::string CharacterVoices::getGreatSuccessVoice() const {
    // With immersive illustrations, success_voice is an object with the illustration's id as key,
    // otherwise it is plain text. The flag tells which of the two to read.
    return m_character.hasImmersiveIllust
               ? ServerObject(m_voices)
                     .object("success_voice")
                     .text(std::to_string(chosenIllust(m_character)).c_str())
               : text("success_voice");
}

std::string CharacterVoices::getInformationVoice() const {
    // Here the member is a plain list. With immersive illustrations it is an object that holds a
    // normal list and one for each illustration.
    if (!m_character.hasImmersiveIllust) {
        return pick("information_voices");
    }
    const ServerObject voices = ServerObject(m_voices).object("information_voices");
    int64_t illust = chosenIllust(m_character);
    // When nothing is chosen, a sole immersive illustration counts as the choice. With several, or
    // none listed, the normal voices are used.
    if (illust < 1 && m_character.immersiveIllustCharacterIds.size() == 1) {
        illust = m_character.immersiveIllustCharacterIds.front();
    }
    return pickOne(readTexts(
        illust < 1 ? voices.member("normal_voices")
                   : voices.object("immersive_voices").member(std::to_string(illust).c_str())));
}

std::string CharacterVoices::getArenaKnockbackVoice(int form) const {
    // The most specific key comes first: form 1 tries sub_knockback_voice_2, then
    // sub_knockback_voice, and ends with the normal knockback_voice.
    for (const std::string& key :
         {ofForm("sub_knockback_voice", form), std::string("sub_knockback_voice")}) {
        // A negative form skips both keys, so an untransformed character gets the normal voice
        // even if it has transformed ones.
        if (form >= 0 && ServerObject(m_voices).has(key.c_str())) {
            return text(key);
        }
    }
    return text("knockback_voice");
}

std::vector<std::string> CharacterVoices::getArenaAttackVoices(int form) const {
    // Steps down in the same way as the knockback voice, but returns the whole list of the first
    // key that is there.
    for (const std::string& key :
         {ofForm("sub_attack_voices", form), std::string("sub_attack_voices")}) {
        if (form >= 0 && ServerObject(m_voices).has(key.c_str())) {
            return readTexts(ServerObject(m_voices).member(key.c_str()));
        }
    }
    return getAttackVoices(APPEARANCE_NORMAL);
}
