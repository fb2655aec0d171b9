/*
 * Lays out a character's co-op page: background, moving figure, values and head, then either his
 * skills or the conditions for releasing them. Two records feed it: "record" gives names, types,
 * style and attribute, while "whole" gives levels, luck, plus values and whether the abilities are
 * released. Coordinates in the helpers count from a raised origin, which the helpers add
 * themselves. The locks made for the conditions are kept, so that burstLock can later replace one
 * with an animation.
 */
#include "scenes/character/CoopPage.h"

#include "data/character/LevelMark.h"
#include "data/coop/CoopAbilities.h"
#include "data/coop/CoopFigures.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "db/models/master/coop/MstCoopActionModel.h"
#include "db/models/master/coop/MstCoopLeaderSkillModel.h"
#include "db/models/master/coop/MstCoopSkillModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/character_detail.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/MotionScale.h"
#include "ui/character/SmallMotion.h"
#include "ui/coop/CoopParts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/scroll/RZVerticalSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForFile.h"

using engine::Point;
using engine::Sprite;
using UtilityForKorvel::addChildAt;
namespace texts = rzresource::character_detail;

namespace {

constexpr int kCoopFont = RZLabelAtlas::FONT_TYPE_NUMBER_14;
constexpr int kYellowCoopFont = RZLabelAtlas::FONT_TYPE_NUMBER_14_YELLOW;
constexpr Point kCorner{0, 0};
// Everything stands so much above the screen's lower edge.
constexpr Point kRaised{0, 40};

// Styles 0 to 5 index the table; anything else, such as -1 or 6, falls back to the first name, the
// one for no style.
const rzresource::StringResource& styleName(int style) {
    const rzresource::StringResource* const names[] = {
        &texts::COOP_STATUS_ZUROVEZ_ERARO_STYLE_NONE, &texts::PIRATES_STATUS_STYLE_ATTACKER,
        &texts::PIRATES_STATUS_STYLE_DEFENDER,        &texts::PIRATES_STATUS_STYLE_HEALER,
        &texts::PIRATES_STATUS_STYLE_SUPPORTER,       &texts::PIRATES_STATUS_STYLE_JAMMER};
    return *names[style >= 0 && style < static_cast<int>(std::size(names)) ? style : 0];
}

}  // namespace

CoopPage* CoopPage::create(const ShownCharacter& character, const Actions& actions) {
    return engine::make<CoopPage>(character, actions);
}

// Stops if the base board fails to start. The background goes in first, so that the rest lies over
// it.
bool CoopPage::init(const ShownCharacter& character, const Actions& actions) {
    if (!DetailBoard::init({})) {
        return false;
    }
    // Level 0 means locked; from 1 on the page shows skills instead of conditions.
    const bool isReleased = character.whole->coopSkillLevel > 0;
    addPicture(isReleased ? "characterdetail_box_bg_fight_together_released.png"
                          : "characterdetail_box_bg_fight_together_unreleased.png",
               kRaised, kCorner);
    addFigure(*character.record);
    addValues(character);
    addHead(character, actions);
    if (isReleased) {
        addSkills(character, actions);
    } else {
        addConditions(character, actions);
    }
    return true;
}

void CoopPage::addLine(const std::string& text, const Point& corner, int width,
                       FontCodes::FONT_PATTERN pattern) {
    constexpr int kHeight = 20;
    // The corner is the line's lower left, but the text is placed by its middle: corner {12, 240}
    // becomes {12, 290}, with 40 for the raised origin and 10 for half the height.
    addText(text, kRaised + corner + Point{0, kHeight / 2},
            {.width = width, .height = kHeight, .pattern = pattern});
}

// For longer texts, centred in an area. Only the area's origin is raised; its size is used as
// given.
void CoopPage::addRows(const std::string& text, const engine::Rect& area,
                       FontCodes::FONT_PATTERN pattern) {
    auto* rows = RZVerticalSlideAlignmentText::create(
        text, area.size(),
        {.pattern = pattern,
         .alignment = FontCodes::FONT_ALIGNMENT_CENTER,
         .verticalAlignment = FontCodes::FONT_VERTICAL_ALIGNMENT_CENTER,
         .lineSpace = 5});
    addChildAt(this, rows, kRaised + area.origin(), kCorner);
    // Started after the text has become a child of the page.
    rows->startInnerScheduler();
}

void CoopPage::addButton(const std::string& picture, const Point& place, const Point& anchor,
                         const std::function<void()>& action) {
    // An empty action leaves out the whole button, picture included, so a caller hides a button by
    // not setting its action.
    if (action) {
        Sprite* button = addPicture(picture, kRaised + place, anchor);
        // The tap area is read from the picture, which therefore has to be in place first.
        addTap(button->getBoundingBox(), action, button);
    }
}

void CoopPage::addFigure(const CharacterDataDetail& character) {
    const std::string file = findFacingMotion(character.characterId, "wait");
    // Without a motion file, or if the player can't be created, the page simply has no figure.
    if (RZSSPlayer* figure = file.empty() ? nullptr : RZSSPlayer::create(file, 0)) {
        addChildAt(this, figure, kRaised + Point{220, 272});
        // Measured before any scale is set on the figure.
        const float scale =
            scaleToPlainMotion(*figure, findSmallMotion(character.characterId, "wait"));
        figure->setScale(scale);
        // Mirrors the figure. It has to follow setScale, which sets both axes and would undo it: a
        // scale of 0.5 ends as -0.5 across and 0.5 up.
        figure->setScaleX(-scale);
    }
}

void CoopPage::addHead(const ShownCharacter& character, const Actions& actions) {
    const CharacterDataDetail& shown = *character.record;
    addPicture("characterdetail_box_frame_fight_together_name.png", kRaised + Point{3, 228},
               kCorner);
    // A lone name stands at 240. With a second name the two share the frame, the name at 233 and
    // the smaller line above it at 248.
    if (shown.subName.empty()) {
        addLine(shown.name, {12, 240}, 280, FontCodes::FONT_PATTERN_13);
    } else {
        addLine(shown.name, {12, 233}, 280, FontCodes::FONT_PATTERN_13);
        addLine(shown.subName, {12, 248}, 280, FontCodes::FONT_PATTERN_10);
    }
    CoopParts::addNumber(this, std::to_string(shown.cost), kCoopFont, 46, 66, kRaised.y + 370);
    // Attribute 0 gets no icon.
    if (const int attribute = shown.getCoopAttribute()) {
        addPicture(UtilityForCharacter::getQuestAttributeIconFilename(attribute),
                   kRaised + Point{12, 344}, kCorner)
            ->setScale(0.8f);
    }
    // Without a style there is no icon, but the line below still writes the name for none.
    if (shown.piratesStyle > 0) {
        addPicture(formatText("common_style_icon_%02d.png", shown.piratesStyle),
                   kRaised + Point{70, 363}, kCorner);
    }
    addLine(styleName(shown.piratesStyle), {88, 360}, 60, FontCodes::FONT_PATTERN_10);
    // The height moves on even when a type is missing, so the main type keeps 372 and the second
    // 357 whichever of them exists.
    float y = 372;
    for (const int type : {shown.characterType, shown.subCharacterType}) {
        if (type != CHARACTER_TYPE_NONE) {
            addChildAt(this, UtilityForCharacter::createCharacterTypeIcon(type),
                       kRaised + Point{246, y});
            addChildAt(this, UtilityForCharacter::createCharacterTypeName(type),
                       kRaised + Point{278, y});
        }
        y -= 15;
    }
    // Needs both a versus form to change to and an action from the owner, since addButton drops a
    // button without one.
    if (character.whole->hasVersusChildCharacters) {
        addButton("common_button_charachange.png", {270, 226}, kCorner, actions.changeForm);
    }
    addButton("character_detail_fight_together_btn_help.png", {248, 394}, kCorner,
              actions.showHelp);
}

// Fills the status frame. The places given to the helper count from the frame's corner and not
// from the page.
void CoopPage::addValues(const ShownCharacter& character) {
    const CharacterDataDetail& whole = *character.whole;
    const Point frame = kRaised + Point{6, 265};
    addPicture("characterdetail_box_frame_fight_together_status.png", frame, kCorner);
    // Gives each number a slot 50 wide and lifts it by 5. Health, with left 30 and y 42, gets the
    // slot from 36 to 86 at height 352.
    const auto add = [&](const std::string& text, int font, float left, float y) {
        CoopParts::addNumber(this, text, font, frame.x + left, frame.x + left + 50,
                             frame.y + y + 5);
    };
    const LevelMark mark = getLevelMark(whole);
    // At a limit a picture stands in for the level; the maximum beside it is written in either
    // case.
    if (mark == LevelMark::Number) {
        add(std::to_string(whole.level), kCoopFont, 12, 80.5f);
    } else {
        addPicture(mark == LevelMark::Highest ? "characterdetail_icon_lvmax.png"
                                              : "characterdetail_icon_lvmax2.png",
                   frame + Point{34.5f, 74}, kCorner);
    }
    add(std::to_string(whole.maxLevel), kCoopFont, 79, 80.5f);
    if (whole.isMaxLuck()) {
        addPicture("fight_together_text_luck_max_s.png", frame + Point{75, 64}, kCorner);
    } else {
        add(std::to_string(whole.getLuck()), kYellowCoopFont, 45, 64);
    }
    const auto figures = getCoopFigures(*character.record, whole);
    // Without figures the three rows stay blank. This has to remain the last part of the method,
    // or the return would skip what follows.
    if (!figures) {
        return;
    }
    // The plus is only written beside the value, not added to it here, and is left out when it is
    // 0.
    const struct {
        int value;
        int plus;
        float y;
    } rows[] = {{figures->health, whole.getCoopPlusStamina(), 42},
                {figures->attack, whole.getCoopPlusAttack(), 24},
                {figures->restoration, whole.getCoopPlusHealing(), 8}};
    for (const auto& row : rows) {
        add(std::to_string(row.value), kCoopFont, 30, row.y);
        if (row.plus > 0) {
            add(formatText("+%d", row.plus), kYellowCoopFont, 65, row.y);
        }
    }
}

// ---- released -----------------------------------------------------------------------------------

void CoopPage::addSkills(const ShownCharacter& character, const Actions& actions) {
    const CharacterDataDetail& shown = *character.record;
    const int captainLevel = character.whole->coopLeaderSkillLevel;
    const int level = character.whole->coopSkillLevel;
    // May be null; then the special skill has no text and its interval is left out further down.
    const auto skill = MstCoopSkillModel::createCoopSkill(shown.piratesStyle, level);
    const auto action =
        MstCoopActionModel::loadCoopActionDescription(shown.characterType, shown.subCharacterType);
    const struct {
        Skill skill;
        std::string name;
        std::string subName;
        int nameWidth;
        std::string text;
    } rows[] = {
        {Skill::Captain, shown.leaderSkill ? shown.leaderSkill->name : "", "", 165,
         MstCoopLeaderSkillModel::loadCoopLeaderSkillDescription(shown.getCoopAttribute(),
                                                                 captainLevel)},
        {Skill::Special, shown.ability ? shown.ability->name : "",
         shown.ability ? shown.ability->subName : "", 130, skill ? skill->description.value() : ""},
        {Skill::Action, action ? action->name.value() : "", "", 165,
         action ? action->description.value() : ""}};
    // Slightly more than the tap area's height of 46, which keeps neighbours apart: the first
    // covers 157 to 203, the second 109.5 to 155.5.
    constexpr float kRow = 47.5f;
    Point row;
    for (const auto& [which, name, subName, nameWidth, text] : rows) {
        // Only the special skill can have a second name. Both lines then use the small font, 10
        // apart, to fit where one normal line would stand.
        if (subName.empty()) {
            addLine(name, row + Point{80, 184}, nameWidth);
        } else {
            addLine(name, row + Point{80, 185}, nameWidth, FontCodes::FONT_PATTERN_10);
            addLine(subName, row + Point{80, 175}, nameWidth, FontCodes::FONT_PATTERN_10);
        }
        addLine(text, row + Point{57, 163}, 250);
        const engine::Rect area{kRaised + row + Point{6, 157}, {310, 46}};
        addPicture("characterdetail_box_button_someturn.png", area.origin(), kCorner);
        // Each tap keeps its own copy of the action and of the row's skill. The action isn't
        // checked for being empty as in addButton, so a released character's page needs explain to
        // be set.
        addTap(area, [explain = actions.explain, which] { explain(which); });
        row.y -= kRow;
    }
    const auto add = [this](const std::string& number, float left, float y) {
        CoopParts::addNumber(this, number, kCoopFont, left, left + 20, kRaised.y + y + 10);
    };
    // The captain's level is written against a fixed 5, as in "3/5". These numbers stand at 183
    // and 136, following the first two rows; the third row has none.
    add(formatText("%d/%d", captainLevel, 5), 283, 183);
    add(std::to_string(level), 231, 136);
    if (skill) {
        add(std::to_string(skill->interval), 283, 136);
    }
    addButton("UI_CharacterCommon_btn_fight_together_reinforce.png", {160, 23}, {0.5f, 0},
              actions.raise);
}

// ---- locked -------------------------------------------------------------------------------------

void CoopPage::addConditions(const ShownCharacter& character, const Actions& actions) {
    const auto book = MstLimitBreakItemModel::getItemModel(
        MstLimitBreakItemModel::ITEM_TYPE_COOP_BOOK, CoopAbilities::getBookId(character));
    addRows(texts::COOP_STATUS_UNRELEASE_LABEL, {10, 188, 300, 20}, FontCodes::FONT_PATTERN_12);
    addRows(texts::COOP_STATUS_UNRELEASE_DESCRIPTION, {10, 140, 300, 45});
    const auto addLock = [this](float y) {
        return addPicture("character_detail_icon_lock_ability.png", kRaised + Point{40, y});
    };
    // The order matters to burstLock: index 0 is the level's lock, index 1 the book's.
    m_locks = {addLock(105), addLock(77)};
    // Lines start at 95, 81 and 67 and are centred 10 higher, at 105, 91 and 77. The locks above
    // use the first and the last of these, which leaves the "or" without one.
    float y = 95;
    const std::string conditions[] = {
        texts::COOP_STATUS_RELEASE_LEVEL_CONDITION_LABEL, texts::COOP_STATUS_RELEASE_OR_LABEL,
        formatText(texts::COOP_STATUS_RELEASE_USE_ITEM_LABEL.get(), book.name)};
    for (const std::string& condition : conditions) {
        addLine(condition, {54, y}, 190, FontCodes::FONT_PATTERN_10);
        y -= 14;
    }
    // RELEASE_BUTTON already includes the raised origin, and addButton adds it again, so it is
    // subtracted here. The lesson relies on this when it lays its copy over the button.
    addButton("UI_CharacterCommon_btn_fight_together_release.png", RELEASE_BUTTON - kRaised,
              {0.5f, 0}, actions.release);
    addButton("common_btn_item.png", {252, 108}, kCorner, actions.showItems);
    // If both kinds of child characters exist, the versus text wins.
    if (character.whole->hasChildCharacters || character.whole->hasVersusChildCharacters) {
        addRows(character.whole->hasVersusChildCharacters ? texts::COOP_STATUS_VS_CHARA_DESCRIPTION
                                                          : texts::COOP_STATUS_W_CHARA_DESCRIPTION,
                {10, 9, 300, 30});
    }
}

// Replaces one lock with a bursting animation and hands "then" to playToEnd. There is no lock to
// burst on the page of a released character, so the pointer is checked.
void CoopPage::burstLock(bool isLevelLock, std::function<void()> then) {
    Sprite* lock = m_locks[isLevelLock ? 0 : 1];
    RZSSPlayer* burst =
        lock ? RZSSPlayer::create("fight_together_status_unlock_eff.ssd", 1) : nullptr;
    // The lock is hidden only when an animation takes its place; otherwise it stays visible. Both
    // are children of the page, so the lock's position can be used unchanged.
    if (burst) {
        lock->setVisible(false);
        addChildAt(this, burst, lock->getPosition());
    }
    playToEnd(burst, [then = std::move(then)](engine::Node*) { then(); });
}
