/*
 * Chooses the names of animation and picture files for a skill from the effect's type, the user's
 * team and character, and the files that exist. The effect table gives each type either a plain
 * name or a word with "=" before it, which effectAnimation turns into a name by a rule. Some of
 * these rules need the effect's arguments and live in singularAnimation, which may come back to
 * effectAnimation for a kept state. ownEffectAnimation prefers the character's own motion file and
 * falls back on the shared name. Effect animations are named without their ending, motions and
 * portraits with it.
 */
#include "battle/presentations/SkillFiles.h"

#include <array>

#include "battle/actors/Battle.h"
#include "battle/data/EffectTypes.h"
#include "battle/special/Toys.h"
#include "framework/core/TextFormat.h"
#include "ui/util/UtilityForFile.h"

namespace Quest {
namespace {

// The attribute's number is the index, so 0 is "allcolor" and 5 is "purple".
constexpr std::array<const char*, 6> kColours{"allcolor", "red",    "green",
                                              "blue",     "yellow", "purple"};

// A number outside 0 to 5 gives an empty string instead of reading past the table.
std::string colour(int64_t attribute) {
    return attribute >= 0 && attribute < static_cast<int64_t>(kColours.size())
               ? kColours[static_cast<size_t>(attribute)]
               : "";
}

// Those whose animation depends on more than who uses them.
std::string singularAnimation(const Actor& user, const SkillEffect& effect) {
    switch (static_cast<EffectType>(effect.type)) {
    case EffectType::DamageCut: {
        // Of several attributes the first decides: a list of 2 and 4 shows "lite_damagecut_green".
        // Without a list it counts as 0, which is "lite_damagecut_allcolor".
        const std::vector<int> attributes = effect.args.integers("trademarks");
        const std::string name = colour(attributes.empty() ? 0 : attributes.front());
        return name.empty() ? "" : "lite_damagecut_" + name;
    }
    case EffectType::AttributeChange: {
        // Here 0 adds nothing, so the name stays "attribute_before_" and doesn't become
        // "attribute_before_allcolor"; 3 gives "attribute_before_blue".
        const auto attribute = static_cast<int64_t>(user.attributeInForce());
        return "attribute_before_" + (attribute == 0 ? "" : colour(attribute));
    }
    case EffectType::SuperCancel:
        return effect.args.has("obliterate_exceed") ? "lite_super_frozen_wave_2"
                                                    : "lite_super_frozen_wave";
    case EffectType::AutoSlotConvert:
        return effect.args.has("is_debuff") && user.team == Team::Enemies
                   ? "lite_slot_auto_change_debuff"
                   : "lite_slot_auto_change";
    case EffectType::KeepState: {
        const AbnormalState& kept = user.skill.keptAbnormalState;
        // A kept state looks like the effect that brought it. The copy changes just the type, so
        // the arguments are still those of the keeping effect.
        SkillEffect shown = effect;
        shown.type = static_cast<int>(kept.effectType);
        // The types must differ, or a kept state of this same type would lead back here without
        // end.
        const bool isShown = kept.isInForce() && shown.type != effect.type;
        return isShown ? effectAnimation(user, shown) : "";
    }
    default: return "";
    }
}

// How well the taps that strengthen the next turn must be timed.
std::string timedAnimation(const SkillEffect& effect) {
    switch (static_cast<Timing>(effect.args.integer("chain_timing"))) {
    case Timing::Good: return "lite_damageup_consecutive_good";
    case Timing::Great: return "lite_damageup_consecutive_great";
    case Timing::Perfect: return "lite_damageup_consecutive_perfect";
    default: return "";
    }
}

}  // namespace

std::string blowAnimation(const Actor& user, bool isMirrored) {
    // Indexed by typeIndex, which must lie within the table as nothing checks it here. Types 4, 9
    // and 10 share "shot", and type 0 has no blow. Type 2 mirrored gives
    // "lite_attack_slash_reverse".
    constexpr std::array<const char*, CHARACTER_TYPE_COUNT> kBlows{
        "",         "blow",     "slash",  "pile", "shot", "freedom",
        "ambition", "polymath", "strong", "shot", "shot"};
    const std::string blow = kBlows[static_cast<size_t>(typeIndex(user.parameter.characterType))];
    return blow.empty() ? "" : "lite_attack_" + blow + (isMirrored ? "_reverse" : "");
}

std::string effectAnimation(const Actor& user, const SkillEffect& effect) {
    const auto type = static_cast<EffectType>(effect.type);
    const std::string_view name = infoOf(type).animation;
    const bool isAlly = user.team == Team::Allies;
    if (name == "=attack") {
        // An enemy's blow flies towards the party and is mirrored, but one with which it hurts its
        // own side is not.
        return blowAnimation(user, !isAlly && type != EffectType::EnemyHurtsSelf);
    }
    if (name == "=cure") {
        return isAlly ? "lite_cure" : "lite_cure_reverse";
    }
    // This cures the side opposite the user's, so the two files change places.
    if (name == "=cure-enemy") {
        return isAlly ? "lite_cure_reverse" : "lite_cure";
    }
    if (name == "=bind") {
        return isAlly ? "lite_clock" : "lite_bind";
    }
    if (name == "=own") {
        return singularAnimation(user, effect);
    }
    // For NextTurn the plain name in the table is passed over, as the timing picks the file.
    return type == EffectType::NextTurn ? timedAnimation(effect) : std::string(name);
}

std::string ownEffectAnimation(const Actor& user, const SkillEffect& effect) {
    const auto type = static_cast<EffectType>(effect.type);
    // Against all enemies at once these look the same, whoever uses them.
    const bool isSharedAtAll = type == EffectType::InstantDeathDamage ||
                               type == EffectType::EnemyDamage ||
                               type == EffectType::EnemyHurtsSelf;
    // Blows alone may have a file of their own. The three shared types need the location "single"
    // for it as well.
    const bool isBlow = infoOf(type).animation == "=attack" &&
                        (!isSharedAtAll || effect.args.text("location") == "single");
    const std::string file = isBlow ? motionFile(user, "skill_effect") : "";
    // The ending is cut off to match the shared names: "motion_0001_skill_effect.ssd" becomes
    // "motion_0001_skill_effect".
    return UtilityForFile::isExistFile(file) ? file.substr(0, file.rfind('.'))
                                             : effectAnimation(user, effect);
}

std::string motionFile(const Actor& user, const std::string& what) {
    const std::string name = "motion_" + user.skillFileKey() + "_" + what;
    const std::string mirrored = name + "_reverse.ssd";
    // Only the mirrored file is looked for. The plain name comes back whether or not it exists, so
    // a caller that can do without it has to check.
    return user.team == Team::Enemies && UtilityForFile::isExistFile(mirrored) ? mirrored
                                                                               : name + ".ssd";
}

std::string portraitOf(const Battle& battle, const Actor& actor, const std::string& kind) {
    // An ally that is a toy for the moment skips the shared picture and gets its own below.
    const bool isAlly = actor.team == Team::Allies && actor.uniqueAbnormalState.toyTurns <= 0;
    const CharacterRecord* const whole =
        isAlly ? battle.deckOf(actor).wholeOf(actor.originalSlotIndex) : nullptr;
    // The number is filled up to four digits: character 12 with kind "r" gives
    // "character_0012_r.png".
    return whole ? formatText("character_%04d_", whole->characterId) + kind + ".png"
                 : ownPortraitOf(battle, actor, kind);
}

std::string ownPortraitOf(const Battle& battle, const Actor& actor, const std::string& kind) {
    // The toy's picture belongs to whoever made it, so the maker's number is used and not the
    // actor's: maker 12 gives "character_0012_r_toy.png".
    if (const int maker = toyMakerOf(battle, actor); maker > 0) {
        return formatText("character_%04d_", maker) + kind + "_toy.png";
    }
    // The picture under fileKey comes first. If there is none, the one under skillFileKey is named
    // without a further check.
    const std::string file = "character_" + actor.fileKey() + "_" + kind + ".png";
    return UtilityForFile::isExistFile(file)
               ? file
               : "character_" + actor.skillFileKey() + "_" + kind + ".png";
}

}  // namespace Quest
