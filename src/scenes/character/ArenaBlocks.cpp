#include "scenes/character/ArenaBlocks.h"

#include "data/character/ArenaSkills.h"
#include "data/character/ArenaStatus.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/character_detail.h"
#include "text/common.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/characterdetail.h"
#include "ui/skill/SkillPopups.h"

using engine::Point;
using rzlayout::Layout;
using namespace rzlayout::characterdetail;
using Look = OneLineText::Look;
namespace texts = rzresource::character_detail;

namespace {

constexpr int kBlockFont = RZLabelAtlas::FONT_TYPE_NUMBER_14;

RZSlideText* addLine(DetailBoard& board, const std::string& text, const Layout& layout,
                     int narrower = 0) {
    Look look = Look::of(layout);
    look.width -= narrower;
    return board.addText(text, layout.getPoint(), look);
}

// The sign for more words, and the row that it stands in.
void addRow(DetailBoard& board, const Layout& sign, Explained what) {
    const engine::Size area = PIRATES_STATUS_DETAIL_TOUCH_SIZE.getRect().size();
    board.addPicture(SKILL_DETAIL_BUTTON.getFilename(), sign.getPoint());
    board.addTap(
        {160 - area.width / 2, sign.getPoint().y - area.height / 2, area.width, area.height},
        {what});
}

void addLevel(DetailBoard& board, const SkillInfo& skill, const Point& place) {
    if (skill.currentLevel >= skill.maxLevel) {
        board.addPicture(PIRATES_STATUS_LEVEL_MAX_ICON.getFilename(), place);
    } else {
        board.addNumber(formatText(texts::PIRATES_STATUS_LEVEL_FRACTION.get(), skill.currentLevel,
                                   skill.maxLevel),
                        kBlockFont, place);
    }
}

void addActiveSkill(DetailBoard& board, const CharacterDataDetail& character) {
    const auto skill = SkillInfo::piratesActiveSkill(
        character.piratesActiveSkillId, std::max(character.piratesActiveSkillLevel, 1));
    if (!skill) {
        addLine(board, rzresource::common::CONTENT_NONE, PIRATES_STATUS_ACTIVE_SKILL_DESCRIPTION);
        board.addNumber("-", kBlockFont, PIRATES_STATUS_ACTIVE_SKILL_LEVEL.getPoint());
        board.addNumber("-", kBlockFont, PIRATES_STATUS_ACTIVE_SKILL_COOLTIME_NONE.getPoint());
        return;
    }
    const SuperSkill super = getSuperSkill(character);
    int narrower = 0;
    if (super != SuperSkill::None) {
        engine::Sprite* sign =
            board.addPicture("character_detail_pbattle_superskill_btn.png", {198, 213});
        if (super == SuperSkill::Waiting) {
            sign->setColor({100, 100, 100});
        }
        narrower = 22;
    }
    const auto addName = [&](const std::string& name, const Layout& layout) {
        Look look = Look::of(layout);
        look.width -= narrower;
        board.addText(
            name, {layout.getPoint().x, layout.getPoint().y + layout.getRect().height / 2}, look);
    };
    if (skill->subName.empty()) {
        addName(skill->name, PIRATES_STATUS_ACTIVE_SKILL_NAME_NORMAL);
    } else {
        addName(skill->name, PIRATES_STATUS_ACTIVE_SKILL_NAME_TWOLINE_MAIN);
        addName(skill->subName, PIRATES_STATUS_ACTIVE_SKILL_NAME_TWOLINE_SUB);
    }
    addRow(board, PIRATES_STATUS_ACTIVE_SKILL_DETAIL_POS, Explained::ActiveSkill);
    addLine(board, skill->description, PIRATES_STATUS_ACTIVE_SKILL_DESCRIPTION);
    addLevel(board, *skill, PIRATES_STATUS_ACTIVE_SKILL_LEVEL.getPoint());
    board.addNumber(
        formatText(texts::PIRATES_STATUS_LEVEL_COOLTIME.get(),
                   SkillPopups::getChargeIntervalTime(character, skill->chargeIntervalTime)),
        kBlockFont, PIRATES_STATUS_ACTIVE_SKILL_COOLTIME.getPoint());
}

void addPassiveSkill(DetailBoard& board, const CharacterDataDetail& character) {
    const auto skill = SkillInfo::piratesPassiveSkill(
        character.piratesPassiveSkillId, std::max(character.piratesPassiveSkillLevel, 1));
    if (!skill) {
        addLine(board, rzresource::common::CONTENT_NONE, PIRATES_STATUS_PASSIVE_SKILL_DESCRIPTION);
        board.addNumber("-", kBlockFont, PIRATES_STATUS_PASSIVE_SKILL_LEVEL.getPoint());
        return;
    }
    addRow(board, PIRATES_STATUS_PASSIVE_SKILL_DETAIL_POS, Explained::PassiveSkill);
    addLine(board, skill->description, PIRATES_STATUS_PASSIVE_SKILL_DESCRIPTION);
    addLevel(board, *skill, PIRATES_STATUS_PASSIVE_SKILL_LEVEL.getPoint());
}

void addBehavior(DetailBoard& board, const CharacterDataDetail& character) {
    if (character.zurovezEraroAIPatterns.empty()) {
        return;
    }
    addRow(board, PIRATES_STATUS_BEHAVIOR_DETAIL, Explained::Routine);
    addLine(board, getRoutineText(character, false), PIRATES_STATUS_BEHAVIOR_DESCRIPTION);
    addRow(board, PIRATES_STATUS_ACTION_TARGRT_DETAIL, Explained::Target);
    addLine(board, getTargetText(character), PIRATES_STATUS_ACTION_TARGRT_DESCRIPTION);
}

void addResistances(DetailBoard& board, const CharacterDataDetail& character) {
    const ArenaResistances resistances = getArenaResistances(character);
    const std::string line = resistances.getLine();
    addLine(board, line.empty() ? rzresource::common::CONTENT_NONE.get() : line,
            PIRATES_STATUS_ABILITY_DESCRIPTION);
    if (character.piratesLimitBreakStatus != PIRATES_LIMIT_BREAK_NONE) {
        board.addPicture(resistances.isReleased ? "UI_CharacterCommon_icon_pirateslimit_1.png"
                                                : "UI_CharacterCommon_icon_pirateslimit_2.png",
                         PIRATES_STATUS_LIMIT_BREAK_ABILITY_ICON.getPoint());
    }
    if (!resistances.isEmpty()) {
        addRow(board, PIRATES_STATUS_ABILITY_DETAIL, Explained::Resistance);
    }
}

}  // namespace

void ArenaBlocks::addSkills(DetailBoard& board, const CharacterDataDetail& character) {
    addActiveSkill(board, character);
    addPassiveSkill(board, character);
    addBehavior(board, character);
    addResistances(board, character);
}

void ArenaBlocks::addGrandPartySkills(DetailBoard& board, const CharacterDataDetail& character) {
    constexpr Point kText{42, 168};
    constexpr Point kLeaderText{42, 97};
    constexpr Point kLevel{299, 188};
    constexpr Point kLimit{303, 167};
    constexpr Point kSign{33, 168};
    constexpr Point kLeaderSign{33, 98};
    const Look look{.width = 250,
                    .height = 20,
                    .pattern = PIRATES_STATUS_ACTIVE_SKILL_DESCRIPTION.getFontPattern()};

    const auto skill = SkillInfo::piratesGpAbility(character.piratesGpAbilityId,
                                                   std::max(character.piratesGpAbilityLevel, 1));
    if (!skill) {
        board.addText(rzresource::common::CONTENT_NONE, kText, look);
        board.addText(rzresource::common::CONTENT_NONE, kLeaderText, look);
        board.addNumber("-", kBlockFont, kLevel);
        board.addNumber("-", kBlockFont, kLimit);
        return;
    }
    if (skill->subName.empty()) {
        board.addText(skill->name, {72, 188},
                      {.width = 160, .height = 20, .pattern = look.pattern});
    } else {
        board.addText(skill->name, {72, 193},
                      Look::of(PIRATES_STATUS_ACTIVE_SKILL_NAME_TWOLINE_MAIN));
        board.addText(skill->subName, {72, 183},
                      Look::of(PIRATES_STATUS_ACTIVE_SKILL_NAME_TWOLINE_SUB));
    }
    board.addText(skill->effectDescription, kText, look);
    board.addText(skill->conditionDescription, {12, 145},
                  {.width = 290, .height = 20, .pattern = look.pattern});
    addLevel(board, *skill, kLevel);
    board.addNumber(std::to_string(skill->limit), kBlockFont, kLimit);
    board.addPicture(SKILL_DETAIL_BUTTON.getFilename(), kSign);
    board.addTap({10, 140, 300, 80}, {Explained::GrandParty});

    board.addText(skill->description, kLeaderText, look);
    board.addPicture(SKILL_DETAIL_BUTTON.getFilename(), kLeaderSign);
    board.addTap({10, 85, 300, 50}, {Explained::GrandParty, 1});
}
