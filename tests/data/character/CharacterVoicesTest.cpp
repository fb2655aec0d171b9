/*
 * Checks how a character's voice names are picked out of the JSON text in voiceFileNames. The
 * first test goes through the forms, the arena and damaged texts; the second lets the chosen
 * illustration decide. A CharacterVoices is built anew after each change to the character or the
 * tables, so that no expectation rests on an object made from the older state.
 */
#include "data/character/CharacterVoices.h"

#include <gmock/gmock.h>

#include "data/character/CharacterDataDetail.h"
#include "db/user/UserCharacterSelectIllust.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/PlayerDatabase.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(CharacterVoicesTest, PickTheSoundOfTheForm) {
    const PlayerDatabase player;
    CharacterDataDetail character;
    // The values are of mixed shape on purpose: a voice may be a plain string or a list, as with
    // success_voice and change_voice, and both must be read.
    character.voiceFileNames = R"({"attack_voices":["a","b"],"sub_attack_voices":["s"],
        "sub_attack_voices_2":["s2"],"combine_ambition_voices":["c"],"dying_voice":"d",
        "sub_dying_voices":"sd","knockback_voice":"k","sub_knockback_voice_3":"k3",
        "change_voice":["one"],"success_voice":"great","information_voices":["i"]})";
    const CharacterVoices voices(character);
    EXPECT_THAT(voices.getAttackVoices(APPEARANCE_NORMAL), ElementsAre("a", "b"));
    EXPECT_THAT(voices.getAttackVoices(APPEARANCE_TRANSFORMED), ElementsAre("s"));
    // The last argument counts from zero but the keys from one, so 1 reads sub_attack_voices_2.
    EXPECT_THAT(voices.getAttackVoices(APPEARANCE_TRANSFORMED, 0, 1), ElementsAre("s2"));
    EXPECT_THAT(voices.getAttackVoices(APPEARANCE_COMBINED, CHARACTER_TYPE_AMBITION),
                ElementsAre("c"));
    // No combine list belongs to type 9, so the plain attack voices are used.
    EXPECT_THAT(voices.getAttackVoices(APPEARANCE_COMBINED, 9), ElementsAre("a", "b"));
    EXPECT_EQ(voices.getDyingVoice(APPEARANCE_TRANSFORMED), "sd");
    EXPECT_EQ(voices.getArenaKnockbackVoice(2), "k3");
    EXPECT_EQ(voices.getArenaKnockbackVoice(0), "k") << "it has none of its own";
    EXPECT_THAT(voices.getArenaAttackVoices(0), ElementsAre("s"));
    EXPECT_THAT(voices.getArenaAttackVoices(-1), ElementsAre("a", "b")) << "in his plain form";
    EXPECT_EQ(voices.getInformationVoice(), "i");
    EXPECT_EQ(voices.getGreatSuccessVoice(), "great");
    EXPECT_EQ(voices.getChangeVoice(), "one");

    // Empty, cut off, a list instead of an object, and values of the wrong type: each must give
    // empty results, not an error.
    for (const char* damaged : {"", "[", "[]", R"({"attack_voices":7,"dying_voice":[]})"}) {
        character.voiceFileNames = damaged;
        const CharacterVoices none(character);
        EXPECT_THAT(none.getAttackVoices(APPEARANCE_NORMAL), IsEmpty()) << damaged;
        EXPECT_EQ(none.getDyingVoice(APPEARANCE_NORMAL), "") << damaged;
    }
}

TEST(CharacterVoicesTest, GoWithTheChosenIllustration) {
    const PlayerDatabase player;
    CharacterDataDetail character;
    character.userCharacterId = 7;
    character.hasImmersiveIllust = true;
    character.immersiveIllustCharacterIds = {5, 6};
    character.voiceFileNames = R"({"information_voices":{"normal_voices":["n"],
        "immersive_voices":{"5":["five"],"6":["six"]}},"success_voice":{"6":"great"}})";
    // With two illustrations and no choice stored, neither is preferred and the normal voices are
    // used.
    EXPECT_EQ(CharacterVoices(character).getInformationVoice(), "n");
    character.immersiveIllustCharacterIds = {5};
    EXPECT_EQ(CharacterVoices(character).getInformationVoice(), "five") << "the only one";
    // The row is found by userCharacterId 7. Its choice of 6 wins over the single illustration 5,
    // and selects the success voice too.
    addRows<korveldb::UserCharacterSelectIllust>("characterUniqueId, selectIllustId", "(7, 6)");
    EXPECT_EQ(CharacterVoices(character).getInformationVoice(), "six");
    EXPECT_EQ(CharacterVoices(character).getGreatSuccessVoice(), "great");
}

}  // namespace
