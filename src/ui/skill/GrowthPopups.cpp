/*
 * Builds the popups that explain how a character grows, what he does in the arena and in co-op
 * quests, and how a ship is boosted. The popup methods take much the same path: they read rows or
 * fields, turn them into sections with a text and often a level and a figure, put these into the
 * tabs of a SkillPopup and let its create() make the window with the caller's action and priority.
 * The level limit break and the super skill draw on the same table of replacements, where a row
 * names a step and, as JSON, the skill it brings. Nothing is kept here between calls.
 */
#include <cmath>

#include "data/character/ArenaSkills.h"
#include "data/character/ArenaStatus.h"
#include "data/character/LevelLimitBreak.h"
#include "data/ship/ShipData.h"
#include "db/models/Rows.h"
#include "db/models/master/arena/MstPiratesActiveSkillEffectModel.h"
#include "db/models/master/arena/MstPiratesActiveSkillModel.h"
#include "db/models/master/arena/MstPiratesGpAbilityEffectModel.h"
#include "db/models/master/arena/MstPiratesGpAbilityModel.h"
#include "db/models/master/arena/MstPiratesLimitBreakModel.h"
#include "db/models/master/arena/MstPiratesPassiveSkillEffectModel.h"
#include "db/models/master/arena/MstPiratesPassiveSkillModel.h"
#include "db/models/master/arena/MstPiratesSuperActiveSkillModel.h"
#include "db/models/master/character/MstCharacterLevelLimitBreakModel.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/character/MstLevelLimitBreakModel.h"
#include "db/models/master/coop/MstCoopActionModel.h"
#include "db/models/master/coop/MstCoopLeaderSkillModel.h"
#include "db/models/master/coop/MstCoopSkillModel.h"
#include "db/models/master/event/MstEventHelpModel.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "framework/json/ServerObject.h"
#include "text/character_detail.h"
#include "text/dockyard.h"
#include "text/zurovez_eraro_top.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/characterdetail.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/skill/SkillPopup.h"
#include "ui/skill/SkillPopups.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForShip.h"
#include "ui/widgets/RZPopupWindow.h"

using Detail = CharacterDataDetail;
using Section = SkillPopup::Section;
using Sections = SkillPopup::Sections;
using Replacement = MstCharacterLevelLimitBreakModel;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
namespace texts = rzresource::character_detail;

namespace {

// These two bars part the condition of an effect from the effect itself, for the GP burst as well
// as for the boosts of a ship.
constexpr const char* kConditionBar = "character_detail_vs_subttl_condition.png";
constexpr const char* kSkillBar = "character_detail_vs_subttl_skill.png";

// ---- level limit break ----

// The skill that takes another one's place, after what it is.
std::string describe(const std::string& kind, const std::optional<SkillInfo>& skill) {
    // The blank line is part of the result, so that pieces can be strung together after the text
    // of a step. A skill that isn't found gives an empty string and leaves no gap.
    return skill ? "\n\n" + kind + "\n" + skill->description : "";
}

// Turns one replacement into text for the step that brings it. The type of the row decides which
// table the id belongs to and which further keys of the JSON are read.
std::string describeReplacement(const Replacement& row, const Detail& character) {
    const JsonTree tree(row.skillReplaceJson);
    const ServerObject json(tree);
    const auto id = static_cast<int>(json.integer("id"));
    // A level of 0 or less is read as level 1, so that the skill can be described before the
    // character has a level in it.
    const auto atLeastFirst = [](int level) { return std::max(level, 1); };
    switch (row.getCharacterLevelLimitBreakType()) {
    case Replacement::TYPE_SKILL:
        return describe(texts::LEVEL_LIMIT_BREAK_POPUP_SKILL, SkillInfo::ability(id));
    // The JSON may name a second id for a leader skill that has been broken to its limit. Where
    // that key is missing, the plain id is used.
    case Replacement::TYPE_LEADER_SKILL:
        return describe(
            texts::LEVEL_LIMIT_BREAK_POPUP_LEADER_SKILL,
            SkillInfo::leaderSkill(character.leaderSkillLimitBreakMax
                                       ? static_cast<int>(json.integer("after_limit_break_id", id))
                                       : id));
    // "number" tells which of the member skills is replaced; without it the first is meant.
    case Replacement::TYPE_MEMBER_SKILL:
        return describe(formatText(texts::LEVEL_LIMIT_BREAK_POPUP_MEMBER_SKILL.get(),
                                   json.integer("number", 1)),
                        SkillInfo::memberSkill(id));
    case Replacement::TYPE_PIRATES_ACTIVE_SKILL:
        return describe(
            texts::LEVEL_LIMIT_BREAK_POPUP_PIRATES_ACTIVE_SKILL,
            SkillInfo::piratesActiveSkill(id, atLeastFirst(character.piratesActiveSkillLevel)));
    case Replacement::TYPE_PIRATES_PASSIVE_SKILL:
        return describe(
            texts::LEVEL_LIMIT_BREAK_POPUP_PIRATES_PASSIVE_SKILL,
            SkillInfo::piratesPassiveSkill(id, atLeastFirst(character.piratesPassiveSkillLevel)));
    case Replacement::TYPE_PIRATES_ABILITY:
        return describe(texts::LEVEL_LIMIT_BREAK_POPUP_PIRATES_ABILITY,
                        SkillInfo::piratesAbility(id));
    // One ability gives two texts, the burst and the leader skill. They are found together, so
    // either both are shown or neither.
    case Replacement::TYPE_PIRATES_GP_ABILITY: {
        const auto ability =
            SkillInfo::piratesGpAbility(id, atLeastFirst(character.piratesGpAbilityLevel));
        if (!ability) {
            return "";
        }
        // The burst's text is wrapped into a SkillInfo just to go through describe() like the
        // others.
        SkillInfo burst;
        burst.description = ability->effectDescription;
        return describe(texts::LEVEL_LIMIT_BREAK_POPUP_PIRATES_GP_BURST, burst) +
               describe(texts::LEVEL_LIMIT_BREAK_POPUP_PIRATES_GP_LEADER_SKILL, ability);
    }
    // This one comes as a row of its table and not as a SkillInfo, so the text is put together
    // here in the same form as describe() does it.
    case Replacement::TYPE_PIRATES_SUPER_ACTIVE_SKILL: {
        const auto super = MstPiratesSuperActiveSkillModel::getModel(id);
        return super ? std::string("\n\n") +
                           texts::LEVEL_LIMIT_BREAK_POPUP_PIRATES_SUPER_SKILL.get() + "\n" +
                           super->effectDescription.value()
                     : "";
    }
    case Replacement::TYPE_UNKNOWN: break;
    }
    return "";
}

// Replacements of every step in force now, ordered by type and then by id. The order fixes how the
// texts follow each other when one step brings several skills.
std::vector<Replacement> sortedReplacements(const Detail& character) {
    auto rows = Replacement::getCharacterLevelLimitBreakModels(
        character.characterId, Replacement::ALL_STEPS, Clock::wallSeconds());
    std::ranges::sort(rows, {}, [](const Replacement& row) {
        return std::pair(row.getCharacterLevelLimitBreakType(), row.serverId.value());
    });
    return rows;
}

// Each step with how far the character is on its way there.
Sections levelLimitBreakSteps(const Detail& character) {
    // The steps have to be in ascending order, because each figure below is a difference from the
    // step before.
    auto steps = MstLevelLimitBreakModel::getLevelLimitBreakModelAll(Clock::wallSeconds());
    std::ranges::sort(steps, {}, [](const auto& step) { return step.step.value(); });
    const auto replacements = sortedReplacements(character);
    Sections sections;
    // compositionCount counts from the very beginning, but a step shows its own share. With steps
    // at 1 and 3 and a character at 2, the first has needed = 1 and done = 1, "1/1"; the second
    // has needed = 3 - 1 = 2 and done = 2 - 1 = 1, "1/2".
    int before = 0;
    for (const MstLevelLimitBreakModel& step : steps) {
        // After a step with a count the share is at least 1, and it is never below 0. This also
        // keeps the upper bound of the clamp in the next line from falling under its lower bound,
        // which std::clamp doesn't allow.
        const int needed = std::max(step.compositionCount - before, before ? 1 : 0);
        // A character who hasn't reached the step before gives a negative difference, shown as 0;
        // one who is past this step is held at the full share.
        const int done = std::clamp(character.levelLimitBreakCompositionCount - before, 0, needed);
        std::string text =
            texts::LEVEL_LIMIT_BREAK_POPUP_MAX_LEVEL.get() + std::to_string(step.maxLevel);
        // Replacements are matched to steps by number, so a step may add several texts or none to
        // its new highest level.
        for (const Replacement& row : replacements) {
            text += row.step == step.step ? describeReplacement(row, character) : "";
        }
        sections.push_back(
            {.text = text, .level = step.step, .figure = formatText("%d/%d", done, needed)});
        before = step.compositionCount;
    }
    return sections;
}

// ---- the arena ----

// Only an owned character knows how far his own skill goes; for others it is the skill's limit.
template <class Skill>
int highestLevel(int64_t id, int ofCharacter) {
    // A limit known from the character saves the lookup. When it is unknown and the table has no
    // row either, the character's own value of 0 or less is returned.
    const auto skill = ofCharacter > 0 ? std::nullopt : Skill::getModel(id);
    return skill ? skill->maxLevel.value() : ofCharacter;
}

int highestActiveLevel(const Detail& character) {
    return highestLevel<MstPiratesActiveSkillModel>(character.piratesActiveSkillId,
                                                    character.piratesActiveSkillMaxLevel);
}

// Stands over what a level limit break brings; its picture has the words.
engine::Node* createStepBar(int step) {
    engine::Sprite* const bar =
        safeCreateForCCSprite("character_detail_levelupperlimit_subttl_condition.png");
    engine::Sprite* const badge = safeCreateForCCSprite(
        formatText(rzlayout::characterdetail::TEAM_SKILL_POPUP_LV.getFilename(), step));
    badge->setScale(0.9f);
    // The badge is anchored at its right edge, which stands 7 beyond the end of the bar.
    addChildAt(bar, badge, {bar->getContentSize().width + 7, 11}, {1, 0.5f});
    return bar;
}

// The versions that are still to come, and the one in force: the highest comes last.
Sections superSkillVersions(const Detail& character, SuperSkill state) {
    // The versions are chosen in three moves: list the steps that bring a super skill, go back
    // from the highest to the one in force, and add the character's basic skill if no such step is
    // reached. With A at step 2 and B at step 4, a character at step 1 sees the basic skill, A and
    // B; at step 3 he sees A and B; at step 5 just B.
    auto rows = Replacement::getCharacterLevelLimitBreakModels(
        character.characterId, Replacement::ALL_STEPS, Clock::wallSeconds());
    std::erase_if(rows, [](const Replacement& row) {
        return row.getCharacterLevelLimitBreakType() !=
               Replacement::TYPE_PIRATES_SUPER_ACTIVE_SKILL;
    });
    // Sorting by step first is what makes the first row found for an id the lowest step that
    // brings it.
    std::ranges::sort(rows, {}, [](const Replacement& row) { return row.step.value(); });
    // Several steps may bring the same one; the first of them counts.
    using Version = std::pair<int, int64_t>;
    std::vector<Version> all;
    for (const Replacement& row : rows) {
        const JsonTree tree(row.skillReplaceJson);
        const int64_t id = ServerObject(tree).integer("id");
        // A row whose JSON can't be read is passed over, as its id would mean nothing.
        if (tree && std::ranges::find(all, id, &Version::second) == all.end()) {
            all.emplace_back(row.step, id);
        }
    }
    std::vector<Version> versions;
    // Goes from the highest step down and stops after the first one already reached. What lies
    // below that has been replaced and isn't shown, and the last version added is the one in
    // force.
    for (auto version = all.rbegin(); version != all.rend(); ++version) {
        versions.push_back(*version);
        if (version->first <= character.levelLimitBreakStep) {
            break;
        }
    }
    // Nothing has been reached when the list is empty or its lowest step is still ahead. The basic
    // skill then goes in as step 0, which stands for "no limit break needed".
    if (versions.empty() || versions.back().first > character.levelLimitBreakStep) {
        using Character = MstCharacterModel;
        versions.emplace_back(0, findRows<Character>(Character::ServerId == character.characterId)
                                     .first(&Character::piratesSuperActiveSkillId, 0));
    }
    Sections sections;
    // The condition for the release stands over the versions, once, and just while the skill is
    // waiting for it.
    if (state == SuperSkill::Waiting) {
        sections.push_back({.bar = "character_detail_box_pbattle_superskill_condition.png",
                            .heading = texts::PIRATES_SUPER_SKILL_RELEASE_CONDITION.get()});
    }
    // The versions were collected from the highest down, so they are walked backwards to be read
    // in ascending order. An id without a row in the table is left out together with its bar and
    // headings.
    for (auto version = versions.rbegin(); version != versions.rend(); ++version) {
        if (const auto skill = MstPiratesSuperActiveSkillModel::getModel(version->second)) {
            // The basic skill, at step 0, has no step to announce.
            if (version->first > 0) {
                sections.push_back({.bar = "", .node = createStepBar(version->first)});
            }
            sections.push_back(
                {.bar = "",
                 .node = RZLabelTTF::createWithColor(
                     texts::PIRATES_SUPER_SKILL_ACTIVATION_CONDITION, FontCodes::FONT_PATTERN_12,
                     FontCodes::FONT_COLOR_ORANGE_NO_SHADOW)});
            sections.push_back({.text = skill->conditionDescription, .bar = ""});
            sections.push_back({.text = skill->effectDescription, .bar = "common_line_rope_l.png"});
        }
    }
    return sections;
}

// How many were spent on the character, on a band.
engine::Node* createCompositionCount(int count) {
    constexpr float kMargin = 5;
    engine::Sprite* band = safeCreateForCCSprite("common_character_window_fight_together_bg.png");
    engine::Sprite* sign = safeCreateForCCSprite("common_icon_levelLimitBreak_count.png");
    const engine::Size size = band->getContentSize();
    addChildAt(band, sign, {kMargin, kMargin}, {0, 0});
    // The title begins one margin after the sign, at the sign's width + 10, and has a fixed width
    // of 170.
    RZSlideText* title = RZSlideText::create(
        texts::LEVEL_LIMIT_BREAK_POPUP_COMPOSITION_COUNT_TITLE,
        RZSlideText::Look{.width = 170, .height = 12, .pattern = FontCodes::FONT_PATTERN_12});
    addChildAt(band, title, {sign->getContentSize().width + 2 * kMargin, 8}, {0, 0});
    title->startInnerScheduler();
    // Anchored at its right edge, the number grows to the left when it gets more digits and keeps
    // its distance of 5 from the end of the band.
    addChildAt(band,
               RZLabelTTF::createNormalFont(std::to_string(count), FontCodes::FONT_PATTERN_12),
               {size.width - kMargin, 8}, {1, 0});
    return band;
}

}  // namespace

// ---- level limit break ----

RZPopupWindow* SkillPopups::createLevelLimitBreakDetailPopup(const Detail& character,
                                                             const TapAction& okAction,
                                                             int priority) {
    // The level on top is the step already reached, while the sections list the later ones too. A
    // character who can't apply the limit break still gets the whole list, in a popup marked as
    // locked.
    return SkillPopup{
        .title = texts::LEVEL_LIMIT_BREAK_POPUP_TITLE.get(),
        .level = formatText(texts::SUPPORT_SKILL_LEVEL.get(), character.levelLimitBreakStep),
        .titlePicture = "popup_title_bg_02.png",
        .isLocked = !canApplyLevelLimitBreak(character),
        .tabs = {{levelLimitBreakSteps(character)}}}
        .create(okAction, priority);
}

RZPopupWindow* SkillPopups::createLevelLimitBreakAndLuckDetailPopup(const Detail& character,
                                                                    const TapAction& okAction,
                                                                    int priority) {
    constexpr int kLuckHelp = 6;
    // The words about luck come from the help table; without an entry the tab stays but has no
    // text. The luck itself is on the tab's label.
    const auto help = MstEventHelpModel::getOneHelpFromFilterCondition(kLuckHelp, 1);
    const SkillPopup::Tab luck{.sections = {{help ? help->body.value() : "", ""}},
                               .label = std::to_string(character.getLuck()),
                               .labelLeft = 62,
                               .picture = "charcter_detail_btn_tab_luck.png",
                               .currentPicture = "charcter_detail_btn_tab_luck_on.png"};
    // For a character without the limit break the steps aren't read. His popup opens on the tab
    // for luck, and the tabs are fixed so that he can't change to the empty one.
    const bool hasSteps = character.levelLimitBreakEnabled;
    const SkillPopup::Tab limitBreak{
        .sections = hasSteps ? levelLimitBreakSteps(character) : Sections(),
        .label = formatText(texts::SUPPORT_SKILL_LEVEL.get(), character.levelLimitBreakStep),
        .labelLeft = 53,
        .picture = "charcter_detail_btn_tab_levelUpperLimit.png",
        .currentPicture = "charcter_detail_btn_tab_levelUpperLimit_on.png"};
    // currentTab is an index into the tabs in the order given here: 0 is the limit break, 1 is
    // luck. The two have to be changed together.
    return SkillPopup{.foot = createCompositionCount(character.levelLimitBreakCompositionCount),
                      .tabs = {limitBreak, luck},
                      .currentTab = hasSteps ? 0u : 1u,
                      .areTabsFixed = !hasSteps}
        .create(okAction, priority);
}

// ---- in the arena ----

int SkillPopups::getChargeIntervalTime(const Detail& character, int interval) {
    // Just a finished limit break shortens or lengthens the time. Without one, or when its row
    // isn't found, the factor is 1 and the interval stays as it is.
    const auto limitBreak = character.piratesLimitBreakStatus >= PIRATES_LIMIT_BREAK_DONE
                                ? MstPiratesLimitBreakModel::loadByPiratesLimitBreakAbilityId(
                                      character.piratesLimitBreakAbilityId)
                                : std::nullopt;
    const double factor = limitBreak ? limitBreak->chargeIntervalTimeCoefficient.value() : 1;
    // Fractions are dropped: an interval of 25 with a coefficient of 0.75 gives 18.75 and so 18.
    return static_cast<int>(std::floor(interval * factor));
}

RZPopupWindow* SkillPopups::createActiveSkillDetailWindow(const Detail& character, SuperSkill super,
                                                          bool hidesChargeTime,
                                                          const TapAction& okAction, int priority) {
    // Level 0 is looked up as level 1, so the popup has the skill's name even for a character who
    // has no level in it yet.
    const auto skill = SkillInfo::piratesActiveSkill(
        character.piratesActiveSkillId, std::max(character.piratesActiveSkillLevel, 1));
    Sections sections;
    // One section for each row of the effect table, with the charge time as this character would
    // have it and not as the table gives it. When the time is to be hidden a dash takes its place,
    // and the frame around it stays.
    for (const auto& effect :
         MstPiratesActiveSkillEffectModel::getModels(character.piratesActiveSkillId)) {
        sections.push_back({.text = effect.description,
                            .level = effect.level,
                            .figure = hidesChargeTime ? "-"
                                                      : std::to_string(getChargeIntervalTime(
                                                            character, effect.chargeIntervalTime)),
                            .figureFrame = "characterdetail_frame_ct.png"});
    }
    // The level is left empty for a character who has none in this skill, though the name and the
    // effects are still shown.
    SkillPopup popup{.title = skill ? skill->name : "",
                     .level = character.piratesActiveSkillLevel > 0
                                  ? skillLevelText(character.piratesActiveSkillLevel,
                                                   highestActiveLevel(character))
                                  : "",
                     .tabs = {{.sections = sections,
                               .picture = "charcter_detail_btn_tab_pbattle_skill_off.png",
                               .currentPicture = "charcter_detail_btn_tab_pbattle_skill.png"}}};
    // The second tab exists just for characters with a super skill. "super" is passed on because
    // it decides whether the condition for the release is shown there.
    if (character.piratesSuperActiveSkillId > 0) {
        popup.tabs.push_back({.sections = superSkillVersions(character, super),
                              .picture = "charcter_detail_btn_tab_pbattle_superskill_off.png",
                              .currentPicture = "charcter_detail_btn_tab_pbattle_superskill.png"});
    }
    return popup.create(okAction, priority);
}

// Lists the effects from the lowest level up. The title is a fixed text, so the skill itself isn't
// looked up except for its highest level, when the character doesn't tell it.
RZPopupWindow* SkillPopups::createPassiveSkillDetailWindow(const Detail& character,
                                                           const TapAction& okAction,
                                                           int priority) {
    using Effect = MstPiratesPassiveSkillEffectModel;
    Sections sections;
    for (const Effect& effect :
         findRows<Effect>(Effect::PiratesPassiveSkillId == character.piratesPassiveSkillId)
             .orderBy(Effect::Level)
             .all()) {
        sections.push_back({.text = effect.description, .level = effect.level});
    }
    return SkillPopup{.title = texts::PIRATES_STATUS_POPUUP_PASSIVE_SKILL.get(),
                      .level = character.piratesPassiveSkillLevel > 0
                                   ? skillLevelText(character.piratesPassiveSkillLevel,
                                                    highestLevel<MstPiratesPassiveSkillModel>(
                                                        character.piratesPassiveSkillId,
                                                        character.piratesPassiveSkillMaxLevel))
                                   : "",
                      .tabs = {{sections}}}
        .create(okAction, priority);
}

RZPopupWindow* SkillPopups::createPiratesGPSwitchSkillDetailPopup(const Detail& character,
                                                                  bool showsLeaderFirst,
                                                                  const TapAction& okAction,
                                                                  int priority) {
    using Effect = MstPiratesGpAbilityEffectModel;
    // The ability's own row is needed for the burst's condition alone. If it is missing, the
    // condition is empty and the effects below are still listed.
    const auto ability = MstPiratesGpAbilityModel::getModel(character.piratesGpAbilityId);
    // The burst tab starts with the condition under its bar. The second section has no text: it
    // puts the bar for the skill over the levels that are added after it.
    Sections burst{{ability ? ability->burstConditionDescription.value() : "", kConditionBar},
                   {"", kSkillBar}};
    Sections leader;
    for (const Effect& effect :
         findRows<Effect>(Effect::PiratesGpAbilityId == character.piratesGpAbilityId)
             .orderBy(Effect::Level)
             .all()) {
        // Each row of effects feeds both tabs, so they show the same levels in the same order. The
        // limit of the burst goes to the burst tab alone.
        burst.push_back({.text = effect.burstDescription,
                         .level = effect.level,
                         .figure = std::to_string(effect.burstLimit),
                         .figureFrame = "characterdetail_frame_gp_count.png"});
        leader.push_back({.text = effect.leaderSkillDescription, .level = effect.level});
    }
    // Burst is tab 0 and leader is tab 1; showsLeaderFirst picks the tab that is open at the start
    // and doesn't change their order.
    return SkillPopup{.title = rzresource::zurovez_eraro_top::GP_HELP_MESSAGE_2.get(),
                      .level = character.piratesGpAbilityLevel > 0
                                   ? skillLevelText(character.piratesGpAbilityLevel,
                                                    highestLevel<MstPiratesGpAbilityModel>(
                                                        character.piratesGpAbilityId,
                                                        character.piratesGpAbilityMaxLevel))
                                   : "",
                      .tabs = {{.sections = burst,
                                .picture = "characterdetail_btn_gp_birst_off.png",
                                .currentPicture = "characterdetail_btn_gp_birst.png"},
                               {.sections = leader,
                                .picture = "characterdetail_btn_gp_leader_off.png",
                                .currentPicture = "characterdetail_btn_gp_leader.png"}},
                      .currentTab = showsLeaderFirst ? 1u : 0u}
        .create(okAction, priority);
}

// ---- in co-op quests ----

constexpr int kCoopLevels = 5;

// The effects are found by the character's co-op attribute and not by a skill id, so characters
// with the same attribute share them. The title is the name of his own leader skill, or empty if
// he has none.
RZPopupWindow* SkillPopups::createCoopCaptainSkillDetailPopup(const Detail& character,
                                                              const TapAction& okAction,
                                                              int priority) {
    using Skill = MstCoopLeaderSkillModel;
    Sections sections;
    for (const Skill& skill : findRows<Skill>(Skill::TrademarkId == character.getCoopAttribute())
                                  .orderBy(Skill::Level)
                                  .all()) {
        sections.push_back({.text = skill.description, .level = skill.level});
    }
    return SkillPopup{.title = character.leaderSkill ? character.leaderSkill->name : "",
                      .level = skillLevelText(character.coopLeaderSkillLevel, kCoopLevels),
                      .tabs = {{sections}}}
        .create(okAction, priority);
}

// Here the style of the character picks the rows, while the title is the name of his ability, or
// empty without one.
RZPopupWindow* SkillPopups::createCoopSkillDetailPopup(const Detail& character,
                                                       const TapAction& okAction, int priority) {
    using Skill = MstCoopSkillModel;
    Sections sections;
    for (const Skill& skill : findRows<Skill>(Skill::PiratesStyle == character.piratesStyle)
                                  .orderBy(Skill::Level)
                                  .all()) {
        // An interval of 0 or less isn't a number of turns to show, so the figure is left empty.
        sections.push_back({.text = skill.description,
                            .level = skill.level,
                            .figure = skill.interval > 0 ? std::to_string(skill.interval) : "",
                            .figureFrame = "characterdetail_frame_turn.png"});
    }
    return SkillPopup{.title = character.ability ? character.ability->name : "",
                      .level = skillLevelText(character.coopSkillLevel, kCoopLevels),
                      .tabs = {{sections}}}
        .create(okAction, priority);
}

// An action has one description for each pair of main and sub type, and no levels. If the pair
// isn't in the table, the popup still opens, with an empty title and text.
RZPopupWindow* SkillPopups::createCoopActionDetailPopup(const Detail& character,
                                                        const TapAction& okAction, int priority) {
    const auto action = MstCoopActionModel::loadCoopActionDescription(character.characterType,
                                                                      character.subCharacterType);
    return SkillPopup{.title = action ? action->name.value() : "",
                      .tabs = {{{{action ? action->description.value() : "", ""}}}}}
        .create(okAction, priority);
}

// ---- ships ----

RZPopupWindow* SkillPopups::createShipLevelBoostDetailPopup(const ShipData& ship, int phase,
                                                            const TapAction& okAction,
                                                            int priority) {
    using namespace rzresource::dockyard;
    // Phase 1 takes the first set of texts; whatever else is passed takes the second.
    const bool isFirst = phase == 1;
    // The icon is made for a boost that has been reached when the ship's phase is at least the one
    // asked for: a ship at phase 2 has both, one at phase 1 just the first. The condition is a
    // fixed text, and the effect comes from the ship itself.
    return SkillPopup{
        .title = isFirst ? SHIP_LEVEL_BOOST_1 : SHIP_LEVEL_BOOST_2,
        .titlePicture = "popup_title_bg_02.png",
        .icon = UtilityForShip::createShipLevelBoostIcon(ship.boostPhase >= phase),
        .tabs = {{{{isFirst ? SHIP_LEVEL_BOOST_1_CONDITION : SHIP_LEVEL_BOOST_2_CONDITION,
                    kConditionBar},
                   {isFirst ? ship.boostPhase1Description : ship.boostPhase2Description,
                    kSkillBar}}}}}
        .create(okAction, priority);
}
