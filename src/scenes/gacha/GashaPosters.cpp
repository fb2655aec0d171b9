/*
 * Chooses and creates the films for what a draw brings: falling posters and boxes, the walls they
 * break through, and the small drops. The type of a character's data decides between a box and a
 * poster, and rarity and the drawn one's own files decide the pictures that replace the dummies in
 * the film. The functions keep no state and return players without a parent, which the caller has
 * to add.
 */
#include "scenes/gacha/GashaPosters.h"

#include <array>

#include "framework/core/TextFormat.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/util/UtilityForCharacter.h"

namespace {

// These two names are compared with the drawn one's poster to choose special films and walls, so
// they must match the given file names exactly.
constexpr const char* kRedPoster = "gacha_effect_wanted_6.png";
constexpr const char* kGoldenPoster = "gacha_effect_wanted_11.png";

const RZSSTextureChangeData kRareWall{
    {"gacha_effect_wall_front.png", "gacha_effect_wall_front_rare.png"},
    {"gacha_effect_wall_back.png", "gacha_effect_wall_back_rare.png"},
    {"gacha_effect_other.png", "gacha_effect_other_rare.png"}};

// In which box things fall. What the table lacks is a character on a poster.
struct Box {
    int first;  // of the data types
    int last;
    const char* name;
};
// Both ends of a range belong to it, and the ranges don't overlap, so their order doesn't matter.
// Type 17 gives "rainbow_box", while type 15 lies in a gap and gives "wanted". Type 23 is missing
// here because boxOf settles it beforehand.
constexpr Box kBoxes[] = {
    {1, 1, "gold_box"},      {2, 14, "wata_ame_box"},  {16, 16, "wata_ame_box"},
    {17, 18, "rainbow_box"}, {19, 19, "gold_box"},     {20, 20, "wata_ame_box"},
    {21, 21, "rainbow_box"}, {22, 22, "wata_ame_box"}, {24, 56, "wata_ame_box"},
    {57, 68, "rainbow_box"},
};
constexpr int kArenaMaterial = 23;

const char* boxOf(const CharacterDataLite& character) {
    const int type = character.getCharacterDataType();
    if (type == kArenaMaterial) {
        // For this type the rarity decides: 4 is a rainbow box, 3 a wata_ame box, and any other
        // value, higher ones too, a gold box.
        return character.rarity == 4   ? "rainbow_box"
               : character.rarity == 3 ? "wata_ame_box"
                                       : "gold_box";
    }
    for (const Box& box : kBoxes) {
        if (type >= box.first && type <= box.last) {
            return box.name;
        }
    }
    return "wanted";
}

// One of these is enough: any plus value, an ability above level 1 or an optional skill. It
// selects the second plus symbol on the poster.
bool isRaised(const CharacterDataLite& character) {
    return character.healthPlus + character.attackDamagePlus + character.restorationPlus > 0 ||
           character.abilityLevel > 1 || !character.optionSkills.empty();
}

RZSSTextureChangeData pictureOf(const Drawn::One& one) {
    const int rarity = one.character->rarity;
    // A poster of its own wins. Otherwise rarities 1 to 3 have their own pictures and all others
    // share the fourth, so rarity 5 gives "gacha_effect_wanted_4.png".
    const std::string usual =
        formatText("gacha_effect_wanted_%d.png", rarity >= 1 && rarity <= 3 ? rarity : 4);
    return {{"gacha_effect_wanted_dummy.png", one.poster.empty() ? usual : one.poster},
            {"gasha_effect_wanted_plus_symbol_dummy.png",
             isRaised(*one.character) ? "gasha_effect_wanted_plus_symbol_2.png"
                                      : "gasha_effect_wanted_plus_symbol_1.png"}};
}

}  // namespace

RZSSPlayer* GashaPosters::create(const Drawn::One& one, Fall fall) {
    // In the order of the enum Fall, whose value is the index; a new kind of fall needs its word
    // here at the same position.
    static constexpr std::array words{"near", "far", "middle", "last"};
    // A special appearance counts only for the last poster. In other cases box and fall form the
    // name: type 19 falling near gives "gasha_effect_gold_box_near_anim.ssd".
    const std::string file = fall == Fall::Last && one.appearance.animation == SPECIAL_APPEARANCE
                                 ? "gasha_effect_wanted_last_sp.ssd"
                                 : formatText("gasha_effect_%s_%s_anim.ssd", boxOf(*one.character),
                                              words[static_cast<size_t>(fall)]);
    // Only a normal character has poster pictures to put in; other things keep the film's own
    // textures.
    return RZSSPlayer::create(
        file, 1, one.character->isNormalCharacter() ? pictureOf(one) : RZSSTextureChangeData());
}

RZSSPlayer* GashaPosters::createOfTen(const Drawn::One& one) {
    if (!one.character->isNormalCharacter()) {
        return nullptr;
    }
    constexpr int kKinds = 4;
    const std::string file =
        one.poster == kRedPoster ? "gasha_effect_wanted_10rare_red_anim.ssd"
        : one.poster == kGoldenPoster
            ? "gasha_effect_wanted_10rare_gold02_anim.ssd"
            : formatText("gasha_effect_wanted_10rare_%02d_anim.ssd", std::rand() % kKinds + 1);
    return RZSSPlayer::create(file, 1, pictureOf(one));
}

// The first rule that fits wins: the drawn one's own wall, the red wall for red and golden
// posters, the first wall, the last one, then the numbered ones. A single draw is first and last
// at once and gets the first wall. An own wall that can't be created falls through to the other
// rules.
RZSSPlayer* GashaPosters::createWall(const Drawn::One& one, size_t index, bool isLast) {
    if (!one.wall.empty()) {
        if (RZSSPlayer* own = RZSSPlayer::create(one.wall, 1)) {
            return own;
        }
    }
    if (one.poster == kRedPoster || one.poster == kGoldenPoster) {
        return RZSSPlayer::create(isLast ? "gacha_effect_crash_wall_red_last_anim.ssd"
                                         : "gacha_effect_crash_wall_red_anim.ssd",
                                  1);
    }
    if (index == 0) {
        return RZSSPlayer::create("gacha_effect_crash_wall_first_anim.ssd", 1);
    }
    // The numbered walls take turns: index 1 gives 03, 2 gives 04, 3 gives 01, 4 gives 02.
    return isLast ? createCrash(true)
                  : RZSSPlayer::create(formatText("gacha_effect_crash_wall_%02d_anim.ssd",
                                                  static_cast<int>((index + 1) % 4) + 1),
                                       1);
}

RZSSPlayer* GashaPosters::createCrash(bool isRare) {
    return RZSSPlayer::create("gacha_effect_crash_anim.ssd", 1,
                              isRare ? kRareWall : RZSSTextureChangeData());
}

RZSSPlayer* GashaPosters::createBrokenWall() {
    constexpr int kFromEnd = 10;
    RZSSPlayer* wall = createCrash(true);
    if (wall) {
        // The wall is only a still picture here, so its sound is turned off before the film is
        // moved to a late frame.
        wall->setEnablePlaySE(false);
        // Of 120 frames this takes frame 110; a film shorter than ten frames stays at 0.
        wall->specifyFrame(std::max(wall->getTotalFrame() - kFromEnd, 0));
        wall->pause();
    }
    return wall;
}

RZSSPlayer* GashaPosters::createDrop(const CharacterDataLite& character) {
    struct Drop {
        const char* icon;
        const char* animation;
    };
    // Unlike in create, this type opens as a poster and not as a box, whatever its rarity.
    const bool isOfArena = character.getCharacterDataType() == kArenaMaterial;
    const std::string box = isOfArena ? "wanted" : boxOf(character);
    const Drop drop = box == "gold_box"       ? Drop{"questresult_dummy_icon_skillbook.png",
                                               "questresult_effect_opendrop_skillbook_anim.ssd"}
                      : box == "wata_ame_box" ? Drop{"questresult_dummy_icon_wataame.png",
                                                     "questresult_effect_opendrop_wataame_anim.ssd"}
                      : box == "rainbow_box"
                          ? Drop{"questresult_dummy_icon_superevol.png",
                                 "questresult_effect_opendrop_superevol_item_anim.ssd"}
                          : Drop{"questresult_dummy_icon_character.png",
                                 "questresult_effect_opendrop_character_anim.ssd"};
    // The number is filled up to four digits, so character 42 gives "character_0042_t1.png".
    RZSSTextureChangeData changes{
        {drop.icon, formatText("character_%04d_t1.png", character.characterId)}};
    // Only the film with a poster has this second dummy, whose picture depends on the rarity.
    if (box == "wanted") {
        changes.emplace_back(
            "questresult_dummy_icon_wanted.png",
            UtilityForCharacter::getCharacterPosterImageFilename(character.rarity));
    }
    return RZSSPlayer::create(drop.animation, 1, changes);
}
