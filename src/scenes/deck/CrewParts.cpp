/*
 * Builds the nodes and sums that the crew screens show: member icons, level signs, team skill
 * icons, sliding texts, a ship's effect and event boosts. The functions keep no state between
 * calls. Most hand back a new node without a parent, which the caller places and attaches;
 * addText() attaches its label itself. Things that share one spot are given to an RZNodeAnimator,
 * which is already running when it is returned. The texts of a page need two steps: addText() for
 * each, then slideTogether() once for all.
 */
#include "scenes/deck/CrewParts.h"

#include <cmath>

#include "data/boardgame/BoardRecord.h"
#include "data/character/CharacterDataDetail.h"
#include "data/character/LevelLimitBreak.h"
#include "data/ship/ShipData.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/deck_select.h"
#include "ui/animation/UIAnimation.h"
#include "ui/boardgame/BoardEffectBoxes.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/deck_edit_scene.h"
#include "ui/layout/deck_select_pop.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/scroll/RZVerticalSlideText.h"
#include "ui/util/NumberText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForShip.h"
#include "ui/widgets/RZNodeAnimator.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

// Colours of the level's number after a limit break: the first below the highest level, the second
// once it is reached.
constexpr engine::Color3 kBrokenLimit{254, 176, 93};
constexpr engine::Color3 kBrokenLimitReached{255, 0, 0};

// The picture in place of the highest level's number; empty where the number is shown.
std::string highestLevelPicture(const CharacterDataLite& character) {
    // Below the highest level there is always a number, whatever limits were broken.
    if (character.level < character.maxLevel) {
        return "";
    }
    // At the highest level, a character who can't break limits, or has not taken a step yet, gets
    // the plain picture.
    if (!canApplyLevelLimitBreak(character) || character.levelLimitBreakStep < 1) {
        return "common_lv_max";
    }
    // After at least one step the second picture waits for the last one. In between, at the
    // highest level of the current step, the result is empty and the number is drawn.
    return isLevelLimitBreakMax(character) ? "common_lv_max_02" : "";
}

// The picture's name lacks its ending so that both sizes share one choice: "common_lv_max" and
// "_s.png" give "common_lv_max_s.png". createLevel() allows for a null result.
Node* createLevelNumber(const CharacterDataLite& character, int font, const std::string& ending) {
    if (const std::string picture = highestLevelPicture(character); !picture.empty()) {
        return safeCreateForCCSprite(picture + ending);
    }
    // The flag alone doesn't colour the number; at least one composition must have been counted
    // too. The last colour is seen only where highestLevelPicture() gave nothing at the highest
    // level.
    const bool isBroken =
        character.levelLimitBreakEnabled && character.levelLimitBreakCompositionCount > 0;
    return RZLabelAtlas::create(std::to_string(character.level), font,
                                !isBroken ? RZLabelAtlas::FONT_COLOR_WHITE
                                : character.level < character.maxLevel ? kBrokenLimit
                                                                       : kBrokenLimitReached);
}

// A lamp that breathes.
Sprite* createLamp(const rzlayout::Layout& place) {
    constexpr uint8_t kDim = 51;
    Sprite* lamp = UtilityForLayout::createSpriteFromRZLayout(place);
    UIAnimation::flashForever(lamp, kDim);
    return lamp;
}

// There is a text for factors such as 1.5, and one for those such as 1.25.
std::string factorText(double factor, const rzresource::StringResource& oneDecimal,
                       const rzresource::StringResource& twoDecimals) {
    // Only a count of exactly 1 takes the first text; any other takes the second. The same count
    // goes into the rounding, so the number always fits the text chosen for it.
    const int decimals = UtilityForKorvel::getDecimalCount(factor);
    return formatText(decimals == 1 ? oneDecimal.get() : twoDecimals.get(),
                      UtilityForKorvel::floorWithDecimalCountLf(factor, decimals));
}

void addBoostText(Node* frame, const std::string& text, const rzlayout::Layout& place) {
    // The label is made from the look of the layout alone, so its place has to be set by hand. It
    // counts from the frame, whose child the label becomes. It also starts sliding at once, unlike
    // the labels from addText().
    RZSlideText* label = RZSlideText::create(text, OneLineText::Look::of(place));
    label->setPosition(place.getPoint() + Point{0.5f, 0});
    label->startInnerScheduler();
    frame->addChild(label);
}

}  // namespace

// ---- members ------------------------------------------------------------------------------------

RZCharacterIconSprite* CrewParts::createIcon(const CharacterDataLite* character,
                                             const rzlayout::Layout& place, const Point& origin) {
    // An empty place gets the blank icon and returns early, since the marks below need a
    // character.
    if (!character) {
        return UtilityForCharacter::createNormalCharacterIconSprite(
            CharacterDataLite::BLANK_CHARACTER_ID, place, origin);
    }
    RZCharacterIconSprite* icon =
        UtilityForCharacter::createNormalCharacterIconSprite(*character, place, origin);
    // New marks belong above selfUpdate(), which runs once the icon has them all.
    icon->addPlusNumber();
    icon->addTeamSkillCount();
    icon->addCanExceedAttributeIcon();
    icon->addCanExceedTypeIcon();
    icon->addCanExceedMultipleIcon();
    icon->addLimitBreakSequenceIcon();
    icon->addPotentialSkillsLevelMaxFrame();
    if (character->hasChildCharacters) {
        icon->addMultipleCharacterChildIcon();
    }
    icon->selfUpdate();
    return icon;
}

// The sign and the number stand side by side in a plain node, whose size is worked out here
// because it doesn't follow from its children.
Node* CrewParts::createLevel(const CharacterDataLite& character, LevelSize levelSize) {
    const bool isSmall = levelSize == LevelSize::Small;
    const std::string ending = isSmall ? "_s.png" : ".png";
    Node* level = Node::create();
    Sprite* sign = safeCreateForCCSprite("common_lv" + ending);
    Node* number = createLevelNumber(
        character, isSmall ? RZLabelAtlas::FONT_TYPE_NUMBER_12 : RZLabelAtlas::FONT_TYPE_NUMBER_20,
        ending);
    sign->setAnchorPoint({0, 0});
    level->addChild(sign);
    engine::Size size = sign->getContentSize();
    // Without a number the sign stands alone and the node is just as wide as the sign.
    if (number) {
        number->setAnchorPoint({0, 0});
        // The number overlaps the sign by one unit. With a sign 20 wide and a number 15 wide, the
        // number covers 19 to 34 and the node is 35 wide.
        number->setPosition({size.width - 1, 1});
        level->addChild(number);
        size.width += number->getContentSize().width;
    }
    level->setContentSize(size);
    // The anchor lets callers place the whole by its middle, and createLevelWithCost() relies on
    // it to swap level and cost on the same point.
    level->setAnchorPoint({0.5f, 0.5f});
    return level;
}

Node* CrewParts::createLevelWithCost(const CharacterDataLite& character) {
    Node* level = createLevel(character);
    RZLabelAtlas* cost =
        RZLabelAtlas::create(std::to_string(character.cost), RZLabelAtlas::FONT_TYPE_NUMBER_12,
                             RZLabelAtlas::FONT_COLOR_GREEN);
    // Without a label for the cost there is nothing to take turns with, so the level is returned
    // as it is. Callers get either kind of node and should rely on neither.
    if (!cost) {
        return level;
    }
    cost->setAnchorPoint({0.5f, 0.5f});
    RZNodeAnimator* both = RZNodeAnimator::createWithSprites(level, cost);
    both->startAnimation();
    return both;
}

// ---- team skills --------------------------------------------------------------------------------

TeamSkills CrewParts::sumTeamSkills(const Deck& crew, const CharacterDataDetail* helper) {
    // Empty slots are passed over. The helper is added last and without the check for the shared
    // leader, which concerns only the crew's own slots.
    TeamSkills skills;
    for (int slot = 0; slot < crew.getSlotCount(); ++slot) {
        const DeckCharacter& member = crew.getCharacterData(slot);
        // The captain who leads both players brings no team skills.
        if (member && member != crew.getMultiBattleLeaderCharacterData()) {
            skills.add(*member);
        }
    }
    if (helper) {
        skills.add(*helper);
    }
    return skills;
}

Node* CrewParts::createTeamSkillIcons(const TeamSkills& skills) {
    constexpr int kInRow = 5;
    constexpr float kStep = 18;
    constexpr float kScale = 0.75f;
    std::vector<Node*> rows;
    // Counts only the icons shown, not the types looked at, so skills that are not in force leave
    // no gaps in a row.
    int count = 0;
    for (int type = TEAM_SKILL_DAMAGE_CUT; type < TeamSkills::TYPES; ++type) {
        if (skills.getSkillLevel(type) < 1) {
            continue;
        }
        // A new row begins at every fifth icon. The seventh icon has count 6: it goes into the
        // second row, at 18 * (6 % 5) = 18.
        if (count % kInRow == 0) {
            rows.push_back(Node::create());
        }
        Sprite* icon = safeCreateForCCSprite(formatText("teamskill_icon_%03d.png", type));
        icon->setScale(kScale);
        icon->setPosition({kStep * static_cast<float>(count % kInRow), 0});
        rows.back()->addChild(icon);
        ++count;
    }
    // A single row needs no animation. With no skill in force the result is an empty node rather
    // than null, so callers can attach it unchecked.
    if (rows.size() < 2) {
        return rows.empty() ? Node::create() : rows.front();
    }
    // Two rows share one spot and take turns; seven skills, for example, show as five and then
    // two.
    RZNodeAnimator* both = RZNodeAnimator::createWithSprites(rows[0], rows[1]);
    both->startAnimation();
    return both;
}

// Doesn't count the captain's member skill, nor skills of the captain who leads both players.
bool CrewParts::hasSkillsToList(const Deck& crew, const CharacterDataDetail* helper) {
    // The first member with something to tell ends the search. A supporter counts only where the
    // slot itself is filled.
    for (int slot = 0; slot < crew.getSlotCount(); ++slot) {
        const DeckCharacter& member = crew.getCharacterData(slot);
        if (member && member != crew.getMultiBattleLeaderCharacterData() &&
            (crew.getSupportCharacterData(slot) || member->hasPotentialSkill() ||
             (slot != Deck::CAPTAIN && member->hasMemberSkill()))) {
            return true;
        }
    }
    // A helper counts for potential skills alone; his member skill doesn't open the list.
    return helper && helper->hasPotentialSkill();
}

// ---- texts --------------------------------------------------------------------------------------

RZSlideText* CrewParts::addText(Node* parent, const std::string& text,
                                const rzlayout::Layout& place, const Point& origin,
                                std::vector<RZSlideText*>& texts) {
    // The label is not started here. The list holds bare pointers to children of the parent, so it
    // must be dropped or cleared when the parent goes.
    RZSlideText* label = RZSlideText::create(text, place, origin);
    parent->addChild(label);
    texts.push_back(label);
    return label;
}

// All labels are brought to a common sequence before the first one starts; a label started earlier
// would run out of step with the others.
void CrewParts::slideTogether(const std::vector<RZSlideText*>& texts) {
    RZSlideText::syncSequenceFrame(texts);
    for (RZSlideText* const text : texts) {
        text->startInnerScheduler();
    }
}

CrewParts::ShipSkill CrewParts::createShipSkill(const ShipData& ship,
                                                const rzlayout::Layout& textPlace) {
    using namespace rzlayout::deck_edit_scene;
    engine::NineSlice* board = engine::NineSlice::create(DECK_POPUP_EXTENDED_FRAME.getFilename(),
                                                         {0, 0, 170, 124}, {149, 23, 10, 87});
    // The struct's Ref keeps this outer node alive while it is off the screen. The picture and the
    // text hang below it, so the bare text pointer is good as long as the board is.
    ShipSkill skill{.board = Node::create()};
    const engine::Rect frame = DECK_POPUP_EXTENDED_FRAME.getRect();
    board->setContentSize(frame.size());
    board->setAnchorPoint({0, 0});
    skill.board->addChild(board);
    skill.board->setContentSize(frame.size());
    skill.text = RZVerticalSlideText::create(UtilityForShip::getEffectText(ship), textPlace);
    skill.text->startInnerScheduler();
    board->addChild(skill.text);
    return skill;
}

void CrewParts::ShipSkill::show(RZNormalScene& screen, bool isShown) const {
    if (!isShown) {
        // Taking the board off its parent doesn't destroy it, thanks to the Ref, so it can be
        // shown again later.
        board->removeFromParent(false);
        return;
    }
    // The text has been running since it was created, so each showing restarts it for the player
    // to read from the beginning.
    if (text) {
        text->restart();
    }
    screen.getCommonMenu()->addLayerAboveHeaderMenu(board);
}

// ---- boosts -------------------------------------------------------------------------------------

const EventCharacterBoosts::Boost* CrewParts::findToldBoost(EventCharacterBoosts::Event event,
                                                            int characterId) {
    // Score stands for the usual quests: the search then goes by the character alone, without an
    // event. The other events are looked up by themselves.
    return event == EventCharacterBoosts::Event::Score
               ? EventCharacterBoosts::findTold(characterId)
               : EventCharacterBoosts::find(event, characterId);
}

// The frame is there in any case. The lamp and the text need a factor above 1, so exactly 1 leaves
// the frame bare.
Node* CrewParts::createBoardBoost(double coefficient) {
    using namespace rzlayout::deck_edit_scene;
    Node* boost = Node::create();
    Sprite* frame = UtilityForLayout::createSpriteFromRZLayout(MAPGAME_BOOST_FRAME);
    boost->addChild(frame);
    if (coefficient > 1) {
        boost->addChild(createLamp(MAPGAME_BOOST_LAMP_ICON));
        addBoostText(frame,
                     factorText(coefficient, rzresource::deck_select::MAPGAME_BOOST_LABEL_1,
                                rzresource::deck_select::MAPGAME_BOOST_LABEL_2),
                     MAPGAME_BOOST_LABEL);
    }
    // The effects depend on the game being on a board, not on the factor, and so may appear beside
    // a bare frame.
    if (BoardRecord::getInstance().isOnBoard()) {
        const engine::Point place = MAPGAME_BUFF_BOX.getPoint();
        BoardEffectBoxes* const effects =
            BoardEffectBoxes::create(BoardEffectBoxes::Form::TakingTurns);
        effects->setPosition(place);
        // The description's place is given relative to the boxes, so their own place is
        // subtracted: with boxes at x = 100 and a description at x = 130 it is 30.
        effects->setDescriptionPlace(MAPGAME_SPOT_EFFECT_DESCRIPTION_POS.getPoint() - place, 0);
        boost->addChild(effects, 2);
    }
    return boost;
}

Node* CrewParts::createRaidBoost(const CrewCoefficient& coefficient) {
    using namespace rzlayout::deck_edit_scene;
    using namespace rzresource::deck_select;
    // Tickets decide the frame, points decide whether there is any text. Tickets above 1 with
    // points of 1 give the second frame without lamp or text.
    const bool hasTickets = coefficient.tickets > 1;
    Node* boost = Node::create();
    Sprite* frame = UtilityForLayout::createSpriteFromRZLayout(hasTickets ? VINCLA_BOOST_FRAME2
                                                                          : VINCLA_BOOST_FRAME1);
    boost->addChild(frame);
    if (coefficient.points > 1) {
        boost->addChild(createLamp(VINCLA_BOOST_LAMP_ICON));
        std::string text =
            factorText(coefficient.points, VINCLA_BOOST_LABEL_1, VINCLA_BOOST_LABEL_2);
        // Both factors share one label and so slide as one text. Points of 1.5 and tickets of 1.25
        // use the first and the fourth text, with three spaces between.
        if (hasTickets) {
            text +=
                "   " + factorText(coefficient.tickets, VINCLA_BOOST_LABEL_3, VINCLA_BOOST_LABEL_4);
        }
        addBoostText(frame, text, VINCLA_BOOST_LABEL);
    }
    return boost;
}
