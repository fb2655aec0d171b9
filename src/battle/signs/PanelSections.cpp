/*
 * Builds the framed boxes that tell, in the help column, which further skills a character has.
 * addSkillSections checks the character's flags one after another, and the order of those checks
 * is the order in which the boxes join the column. A Sections object carries the column and
 * gathers the scrolling texts of all boxes, so that their scrolling can be matched once the last
 * box is in. The conditionAndEffect functions turn a skill into the four lines that most of the
 * later boxes show.
 */
#include "battle/signs/PanelSections.h"

#include <algorithm>
#include <string>
#include <vector>

#include "battle/actors/Actor.h"
#include "battle/actors/ExceedReach.h"
#include "battle/signs/HelpColumn.h"
#include "battle/signs/SkillTexts.h"
#include "battle/special/ExceedSkills.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/quest.h"
#include "ui/elements/Parts.h"
#include "ui/scroll/RZScrollText.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

using namespace rzresource::quest;
using Lines = std::vector<std::string>;

constexpr float kSectionWidth = 169;
constexpr float kSectionMargin = 7;
constexpr float kLine = 13;
constexpr float kPlate = 10;

// The name stands on a plate of its own, or is part of the frame.
struct Frame {
    const char* picture;
    // With a plate the picture is stretched to the height of the lines. Without one it is a
    // finished frame that keeps its own size, so the lines must fit the picture.
    const char* plate = nullptr;
};

// All lines run in step.
struct Sections {
    HelpColumn& column;
    std::vector<RZScrollText*> texts;

    // Icons stand before their lines; some have none.
    void add(const Frame& frame, const Lines& lines, const Lines& icons = {}) {
        // Four lines give 4 * 13 + 10 + 7 = 69: 10 are kept for the plate at the top, and 7 stay
        // free below the last line.
        const float height = kLine * static_cast<float>(lines.size()) + kPlate + kSectionMargin;
        engine::Node* box = nullptr;
        if (frame.plate) {
            auto* slices = engine::NineSlice::create(frame.picture, {0, 0, 9, 9}, {4, 4, 1, 1});
            slices->setContentSize({kSectionWidth, height});
            box = slices;
        } else {
            box = engine::Sprite::create(frame.picture);
        }
        if (!box) {
            box = engine::Node::create();
            box->setContentSize({kSectionWidth, height});
        }
        // Read from the box and not taken from height, because a finished frame brings the size of
        // its picture.
        const engine::Size size = box->getContentSize();
        if (frame.plate) {
            engine::Sprite* plate = UtilityForLayout::safeCreateForCCSprite(frame.plate);
            plate->setAnchorPoint({0, 0.5f});
            plate->setPosition({4, size.height - 2});
            box->addChild(plate, 1);
        }
        // y grows upwards, so the lines start below the top edge and go down by 13 each. In a box
        // 69 high their tops are at 59, 46, 33 and 20.
        float top = size.height - kPlate;
        for (size_t i = 0; i < lines.size(); ++i) {
            float left = kSectionMargin;
            // The list of icons may be shorter than that of the lines, and an empty name stands
            // for a line without a picture.
            if (i < icons.size() && !icons[i].empty()) {
                engine::Sprite* icon = addPicture(*box, icons[i], {4, top - kLine / 2}, 1);
                icon->setAnchorPoint({0, 0.5f});
                // 4 before the icon and 4 after it: behind an icon 12 wide the text starts at 20.
                left = icon->getContentSize().width + 8;
            }
            const float width = size.width - left - kSectionMargin;
            auto* text = RZScrollText::create(lines[i], {.width = static_cast<int>(width),
                                                         .height = static_cast<int>(kLine),
                                                         .pattern = FontCodes::FONT_PATTERN_10});
            text->setInitialWaitTime(50);
            text->setAnchorPoint({0.5f, 1});
            text->setPosition({left + width / 2, top});
            box->addChild(text, 1);
            texts.push_back(text);
            top -= kLine;
        }
        column.addSpace(kSectionMargin);
        column.add(box);
    }
};

// A title before each of the two texts makes four lines. The caller picks the titles that fit the
// kind of skill.
Lines conditionAndEffect(const rzresource::StringResource& conditionTitle,
                         const rzresource::StringResource& effectTitle,
                         const std::string& condition, const std::string& effect) {
    return {conditionTitle, condition, effectTitle, effect};
}

// Takes whatever type has both descriptions and gives it the titles of the versus skill. The last
// tap skill, the rush attack and the fellow effect go through here as well.
template <class SkillType>
Lines conditionAndEffect(const SkillType& skill) {
    return conditionAndEffect(STATUS_INFO_VERSUS_SKILL_CONDITION_TITLE,
                              STATUS_INFO_VERSUS_SKILL_EFFECT_TITLE, skill.conditionDescription,
                              skill.description);
}

std::string usesLeft(int all, int used) {
    return formatText(SUPER_CHANGE_COUNT_LEFT.get(), std::max(0, all - used));
}

void addExceedSkill(Sections& sections, const Actor& actor) {
    const Skill& skill = actor.exceedSkill();
    // A kind without a case here adds no box.
    switch (exceedKindOf(actor)) {
    case ExceedKind::Attribute:
        sections.add({"quest_ui_pop_cho_s.png", "quest_ui_pop_cho_name.png"},
                     conditionAndEffect(STATUS_INFO_EXCEED_ATTRIBUTE_CONDITION_TITLE,
                                        STATUS_INFO_EXCEED_ATTRIBUTE_EFFECT_TITLE,
                                        skill.conditionDescription, skill.description));
        break;
    case ExceedKind::Type:
        sections.add({"quest_ui_pop_supertype_frame_line.png"},
                     conditionAndEffect(STATUS_INFO_EXCEED_TYPE_CONDITION_TITLE,
                                        STATUS_INFO_EXCEED_TYPE_EFFECT_TITLE,
                                        skill.conditionDescription, skill.description));
        break;
    case ExceedKind::Multiple:
        sections.add({"quest_ui_pop_ex_frame_line.png", "quest_ui_pop_ex_name.png"},
                     conditionAndEffect(STATUS_INFO_EXCEED_MULTIPLE_CONDITION_TITLE,
                                        STATUS_INFO_EXCEED_MULTIPLE_EFFECT_TITLE,
                                        skill.conditionDescription, skill.description));
        break;
    }
}

}  // namespace

void addSkillSections(HelpColumn& column, const Actor& actor) {
    Sections sections{column};
    // Whoever has the captain mark shows the member skill only if the leader skill is empty.
    // Without the mark the leader skill doesn't matter.
    if (actor.memberSkillEnabled && (!actor.hasCaptainMark() || actor.leaderSkill.isEmpty())) {
        Lines lines;
        Lines icons;
        const size_t count = actor.secondMemberSkillEnabled ? 2 : 1;
        for (size_t i = 0; i < count; ++i) {
            const PassiveSkillState& skill = actor.memberSkills[i];
            lines.push_back(skill.description);
            // An entry is pushed even for a skill without a group, so that icons[i] stays with
            // lines[i].
            icons.push_back(
                skill.memberSkillGroupId > 0
                    ? formatText("common_member_skill_icn_%d.png", skill.memberSkillGroupId)
                    : "");
        }
        sections.add({"quest_ui_pop_member_frame_line.png", "quest_ui_pop_member_name.png"}, lines,
                     icons);
    }
    if (actor.hasChangeAction) {
        sections.add({"quest_ui_pop_change_frame_line.png", "quest_ui_pop_change_name.png"},
                     {actor.changeSkill.description});
    }
    if (actor.hasSuperChangeSkill) {
        const PassiveSkillState& skill = actor.superChangeSkill;
        // The gauge is read as the number of uses so far: a gauge of 1 with a maximum of 3 leaves
        // 2.
        sections.add(
            {"quest_ui_pop_superchange_frame_line.png", "quest_ui_pop_superchange_name.png"},
            {skill.description, usesLeft(skill.superChangeGaugeMax, skill.superChangeGauge)});
    }
    if (!actor.leaderShift.description.empty()) {
        const LeaderShift& shift = actor.leaderShift;
        sections.add({"quest_ui_pop_278_captainshift_frame_line.png",
                      "quest_ui_pop_278_captainshift_name.png"},
                     {shift.description, usesLeft(shift.useLimit, shift.uses)});
    }
    if (actor.potentialSkillEnabled) {
        Lines lines;
        for (const PassiveSkillState& skill : actor.potentialSkills) {
            if (!skill.isEmpty()) {
                lines.insert(lines.end(), {skill.name, skill.description});
            }
        }
        sections.add(
            {"quest_ui_pop_potentialskill_frame_line.png", "quest_ui_pop_potentialskill_name.png"},
            lines);
    }
    // The exceed skill has two possible places: by attribute it comes before the versus skill,
    // otherwise after the last tap skill. The two conditions exclude each other, so it is shown at
    // most once.
    const bool isByAttribute = exceedKindOf(actor) == ExceedKind::Attribute;
    if (mayExceed(actor) && isByAttribute) {
        addExceedSkill(sections, actor);
    }
    if (actor.hasVersusSkill) {
        sections.add({"quest_ui_pop_vs_s.png", "quest_ui_pop_vs_name.png"},
                     conditionAndEffect(actor.versusSkill));
    }
    if (actor.hasLastTapSkill) {
        sections.add({"quest_ui_pop_lasttapskill_frame_line.png"},
                     conditionAndEffect(actor.lastTapSkill));
    }
    if (mayExceed(actor) && !isByAttribute) {
        addExceedSkill(sections, actor);
    }
    if (actor.hasRushAttack) {
        sections.add({"quest_ui_pop_rushtapskill_frame_line.png"},
                     conditionAndEffect(actor.rushAttack));
    }
    if (actor.hasFellowEffect) {
        sections.add({"quest_ui_pop_SuperCooperationBoost_frame_line.png"},
                     conditionAndEffect(actor.fellowEffect));
    }
    // Needs the texts of all boxes at once, so it comes after the last section. A box added below
    // this point would be neither matched with the others nor started.
    RZScrollText::syncScrollWidth(sections.texts);
    for (RZScrollText* text : sections.texts) {
        text->startInnerScheduler();
    }
}

}  // namespace Quest
