#include "battle/presentations/CutIns.h"

#include <algorithm>
#include <array>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/data/FirstOfType.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/presentations/ExceedCutIn.h"
#include "battle/presentations/SkillFiles.h"
#include "battle/rules/FirstForms.h"
#include "battle/run/BattleRun.h"
#include "battle/skills/PlayedSkill.h"
#include "battle/special/CaptainPower.h"
#include "battle/special/ExceedSkills.h"
#include "data/tutorial/TutorialProgress.h"
#include "framework/core/TextFormat.h"
#include "text/RZLanguage.h"
#include "ui/util/UtilityForFile.h"

namespace Quest {
namespace {

// The pictures in the shared animations that the character's own take the place of.
constexpr const char* kBannerPicture = "quest_combination_cutin_dummy_0001.png";
constexpr const char* kActionPicture = "fight_together_action_cutin_r_01_dummy.png";

struct Timing {
    // Ticks after which auto play cuts it short: the character's own animation, and the shared one.
    int mostTicks = 0;
    int mostTicksShared = 0;
    int ticksBefore = 0;
};
constexpr Timing atMost(int ticks, int ticksShared = 0) {
    return {.mostTicks = ticks, .mostTicksShared = ticksShared};
}
constexpr Timing after(int ticks) {
    return {.ticksBefore = ticks};
}

struct Row {
    CutInKind kind;
    // Part of the names of the character's own animation and its background, if it can have one.
    const char* own;
    const char* background;
    const char* shared;
    const char* picture;
    Timing timing = {};
};
constexpr std::array kRows{
    Row{CutInKind::Skill, "skill", "skill_bg", "fight_together_fight_special_skill_cutin.ssd",
        kBannerPicture, atMost(31)},
    // The partner's taps are told while he makes them, so his movie is seen a little later here.
    Row{CutInKind::ActionSkill, "", "", "fight_together_fight_special_action_cutin.ssd",
        kActionPicture, after(180)},
    Row{CutInKind::Versus, "versus_skill", "skill_bg", "fight_together_fight_vs_cutin.ssd",
        kActionPicture, atMost(23, 23)},
    Row{CutInKind::Exceed, "", "skill_bg", "", ""},
    // Only a few have one; the others just change.
    Row{CutInKind::Change, "ss_skill", "skill_bg", "", ""},
    Row{CutInKind::Ship, "", "", "ship_0000_skill.ssd", "ship_r_dummy.png"},
    Row{CutInKind::LastTap, "lasttap_skill", "last_tap_skill_bg",
        "fight_together_fight_lasttap_skill_cutin.ssd", kActionPicture, atMost(23, 23)},
    Row{CutInKind::CaptainAction, "leader_action", "skill_bg",
        "fight_together_fight_captain_action_cutin.ssd", kActionPicture, atMost(31)},
    Row{CutInKind::FirstForm, "", "skill_bg", "", "", atMost(31)},
    Row{CutInKind::KeptStates, "obliterate_cancel_leader_skill", "skill_bg",
        "quest_combination_cutin_01_uno.ssd", kBannerPicture},
    Row{CutInKind::StoodIn, "leader_skill", "skill_bg", "quest_combination_cutin_01_uno.ssd",
        kBannerPicture, after(20)},
    Row{CutInKind::CoopAction, "", "", "fight_together_fight_together_action_cutin.ssd",
        kActionPicture},
    Row{CutInKind::ReleasedToy, "", "", "quest_combination_cutin_01_uno.ssd", kBannerPicture},
    // For the partner's captain who keeps his party from falling.
    Row{CutInKind::Cooperation, "", "", "quest_combination_cutin_01_uno.ssd", kBannerPicture},
    Row{CutInKind::StartRush, "", "", "quest_RushAttack_cutin_01_uno.ssd", kBannerPicture},
    Row{CutInKind::Rush, "rush_skill", "rush_skill_bg",
        "fight_together_fight_rushattack_skill_cutin.ssd", kActionPicture, atMost(23, 23)},
};

// The plate for two lines lies lower. In other languages they may need more of them.
CutInWords onPlate(const std::string& text) {
    const bool hasTwoLines = contains(text, '\n');
    return RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_JAPANESE
               ? CutInWords{.text = text, .y = hasTwoLines ? -15.0f : 0.0f}
               : CutInWords{.text = text, .y = hasTwoLines ? -14.0f : 2.0f, .width = 320};
}

// A banner with the name of the skill, which enemies write themselves.
void nameEnemySkill(CutInLook& look, const Skill& skill) {
    constexpr int kReadingTicks = 40;
    look.skipFrom = kReadingTicks;
    look.voice = skill.voice;
    const bool hasTwoLines = contains(skill.name, '\n');
    look.words = {onPlate(skill.name),
                  {.text = skill.subName,
                   .y = hasTwoLines ? 15.0f : 16.0f,
                   .pattern = FontCodes::FONT_PATTERN_10}};
    for (CutInWords& words : look.words) {
        words.path.until = "fade_start";
    }
    look.file = hasTwoLines ? "quest_combination_cutin_01_reverse_2line_uno.ssd"
                            : "quest_combination_cutin_01_reverse_uno.ssd";
}

// Those of two characters in one place show both.
RZSSTextureChangeData largePicturesOf(const Battle& battle, const Actor& user) {
    const CharacterRecord* const whole =
        user.team == Team::Allies ? battle.deckOf(user).wholeOf(user.originalSlotIndex) : nullptr;
    const std::string character =
        whole ? formatText("character_%04d", whole->characterId) : "character_" + user.fileKey();
    return {{"quest_middle_skill_cutin_c1_dummy.png", character + "_c1.png"},
            {"quest_middle_skill_cutin_r2_dummy.png", character + "_r2.png"},
            {"quest_middle_skill_name_dummy.png",
             "skill_name_" + std::to_string(user.skill.skillId) + ".png"}};
}

void share(CutInLook& look, const Row& row, const Actor& user, const Battle& battle) {
    look.file = row.shared;
    look.pictures = {{row.picture, ownPortraitOf(battle, user)}};
    switch (row.kind) {
    case CutInKind::Skill:
        if (user.isPartners && user.team == Team::Enemies && user.actSkill.name.empty()) {
            look.voice = user.actSkill.voice;
        } else if (user.team == Team::Enemies) {
            nameEnemySkill(look, user.actSkill);
        } else if (!battle.isCoop() && hasLargePictures(battle, user)) {
            look.file = "quest_middle_skill_cutin_anime.ssd";
            look.pictures = largePicturesOf(battle, user);
        } else if (!battle.isCoop()) {
            look.pictures.emplace_back("quest_combination_text_dummy.png",
                                       "skill_name_" + std::to_string(user.skill.skillId) + ".png");
        }
        break;
    // The movie begins much later, and its sound doesn't wait for it.
    case CutInKind::ActionSkill: look.sound.clear(); break;
    case CutInKind::Exceed: look = exceedCutIn(battle, user); break;
    case CutInKind::ReleasedToy:
        look.pictures = {{row.picture, "character_" + user.fileKey() + "_r_toy_cutin.png"}};
        look.voice = "11552_transform_toy_01.awb";
        look.sound.clear();
        break;
    case CutInKind::StartRush:
        look.words = {onPlate(battle.evaluators.rushRun.message)};
        if (contains(look.words.front().text, '\n')) {
            look.file = "quest_RushAttack_cutin_01_2line_uno.ssd";
        }
        break;
    default: break;
    }
}

// A ship without an animation of its own is seen in the one that all share.
void showShip(CutInLook& look, int shipId) {
    const std::string own = formatText("ship_%04d_skill.ssd", shipId);
    look.pictures = {{"ship_r_dummy.png", formatText("ship_%04d_r.png", shipId)}};
    if (UtilityForFile::isExistFile(own)) {
        look.file = own;
        look.pictures.clear();
    }
}

// Captains with gears have a skill animation for each of them, and others for the form in which
// they begin the battle.
std::string skillFileOfForm(const Battle& battle, const Actor& user) {
    const CharacterForm& form = user.uniqueAbnormalState;
    const std::string end = "_" + user.skillFileKey() + "_skill.ssd";
    if (firstOfType(user.leaderSkill.effects, CaptainEffect::Gear)) {
        const bool isFree = user.abnormalState.leaderSkillBindTurns <= 0;
        const bool isCaptain =
            isFree && user.hasCaptainMark() && user.slotIndex == user.originalSlotIndex;
        const int gear = std::clamp(form.transformLevel + 3, 2, 4);
        const int variant = form.transformLevel < 0 && !isCaptain ? 3
                            : hasEatenEnough(user)                ? 2
                                                                  : 1;
        return "motion_gear" + std::to_string(gear) + "_" + std::to_string(variant) + end;
    }
    const std::optional<FirstForm> first = firstFormOf(battle, user);
    return first && first->isSeen && form.transformTurns > 0 ? "motion_c" + end : "";
}

std::string exceedFileOfForm(const Actor& user) {
    const CharacterForm& form = user.uniqueAbnormalState;
    const bool isTransformed = form.transformTurns > 0 && form.changeCharacterTurns <= 0;
    return (isTransformed ? "motion_c_" : "motion_") + user.skillFileKey() +
           "_extra_exceed_skill.ssd";
}

}  // namespace

bool hasLargePictures(const Battle& battle, const Actor& user) {
    // The ids of skills that such pictures are drawn for.
    constexpr int kFirst = 5000;
    constexpr int kLast = 7999;
    return user.skill.skillId >= kFirst && user.skill.skillId <= kLast &&
           std::ranges::all_of(largePicturesOf(battle, user), [](const auto& change) {
               return UtilityForFile::isExistFile(change.second);
           });
}

CutInChoice cutInOf(const BattleRun& run, const Actor& user, CutInKind kind, bool isShort) {
    const Battle& battle = *run.battle;
    const Row& row = *std::ranges::find(kRows, kind, &Row::kind);
    const bool isEnemy = user.team == Team::Enemies;
    // What an enemy does is seen in full until the quest was won once; in the partner's turn it was
    // he who had to see it.
    const bool isNew = isEnemy && !user.isPartners && battle.quest.clearCount == 0;
    CutInChoice choice;
    CutInLook& look = choice.look;
    look.isSkippable = battle.quest.raid.isVinclaBattle ||
                       (!isNew && !(run.hasPlayer && TutorialProgress::isInTutorial()));
    look.isHidden = kind == CutInKind::Skill && (isEnemy ? user.actSkill : user.skill).skipsCutin;
    look.ticksBefore = row.timing.ticksBefore;

    std::string own = *row.own ? motionFile(user, row.own) : "";
    if (kind == CutInKind::Skill) {
        const std::string ofForm = skillFileOfForm(battle, user);
        own = UtilityForFile::isExistFile(ofForm) ? ofForm : own;
    }
    if (kind == CutInKind::Exceed) {
        own = hasExceedAnimation(user) ? exceedFileOfForm(user) : "";
    }
    if (kind == CutInKind::FirstForm) {
        const auto first = firstFormOf(battle, user);
        own = first ? first->animation : "";
    }
    if (kind == CutInKind::Change && !isSuperChangeReady(user)) {
        own.clear();
    }
    const bool isOwnInCoop = kind == CutInKind::Exceed || kind == CutInKind::CaptainAction;
    const bool isShared = isOwnInCoop ? user.isPartners : battle.isCoop();
    choice.isOwn = !isShort && !isShared && UtilityForFile::isExistFile(own);
    if (run.autoTap->isAutoPlay() && !isNew) {
        look.mostTicks = choice.isOwn ? row.timing.mostTicks : row.timing.mostTicksShared;
    }
    if (choice.isOwn) {
        look.file = own;
        look.background = motionFile(user, row.background);
        // An exceed skill's cut-in strikes only when it is over.
        look.skipTo = kind == CutInKind::Exceed ? "end" : "";
        look.skipsToEnd = kind == CutInKind::Exceed;
    } else {
        share(look, row, user, battle);
    }
    if (kind == CutInKind::StoodIn) {
        look.fadeTicks = 0;
        look.skipTo = "end";
        look.skipsToEnd = true;
    }
    if (kind == CutInKind::Ship) {
        const QuestData& quest = battle.quest;
        showShip(look,
                 (user.isPartners ? quest.multiBattleData.partnerDeck : quest.allyDeck).shipId);
    }
    return choice;
}

}  // namespace Quest
