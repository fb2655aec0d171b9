/*
 * Draws one crew with its captain, members, supporters, ship and helper, and works out whether it
 * may go on the quest. init stores its arguments and, unless the crew comes from the history,
 * judges it; build then reads the resulting verdict and fault for marks, skill texts and the
 * warning. Each piece becomes a child node, and what can be touched is collected in m_areas as
 * rects with callbacks. Sliding texts gather in m_texts until build sets them moving together. The
 * screen and the terms are held by pointer, so both must outlive the page.
 */
#include "scenes/deck/CrewSelectionPage.h"

#include "data/character/CharacterDataDetail.h"
#include "data/character/CharacterGroups.h"
#include "data/character/SupportTarget.h"
#include "data/ship/ShipData.h"
#include "data/tutorial/TutorialProgress.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/deck/CrewParts.h"
#include "scenes/deck/CrewPopups.h"
#include "text/deck_select.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/characterdetail.h"
#include "ui/layout/deck_select_pop.h"
#include "ui/layout/friend_select.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/scroll/RZVerticalSlideText.h"
#include "ui/util/NumberText.h"
#include "ui/util/UtilityForLabel.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForShip.h"
#include "ui/widgets/RZNodeAnimator.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzlayout::friend_select;
using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForKorvel::checkContentNone;
using UtilityForLayout::createSpriteFromRZLayout;
using UtilityForLayout::safeCreateForCCSprite;

namespace text = rzresource::deck_select;

using Fault = QuestTerms::Fault;

namespace {

constexpr int kCaptain = Deck::CAPTAIN;
// The three arrays below are indexed by slot without a range check, so each needs as many entries
// as this number says.
constexpr int kMembers = 5;
// How far the icon of a member or supporter from the history is darkened when he has no
// userCharacterId any more.
constexpr float kGone = 0.75f;

// The icons by slot; the captain's is larger.
const rzlayout::Layout* const kIcons[] = {&CAPTAIN_ICON, &MEMBER_2_ICON, &MEMBER_3_ICON,
                                          &MEMBER_4_ICON, &MEMBER_5_ICON};
const rzlayout::Layout* const kLevels[] = {&CAPTAIN_LV, &MEMBER_2_LV, &MEMBER_3_LV, &MEMBER_4_LV,
                                           &MEMBER_5_LV};
const rzlayout::Layout* const kSupporters[] = {&SUPPORT_MEMBER_1_ICON, &SUPPORT_MEMBER_2_ICON,
                                               &SUPPORT_MEMBER_3_ICON, &SUPPORT_MEMBER_4_ICON,
                                               &SUPPORT_MEMBER_5_ICON};

// Children are placed relative to this corner of the base picture. The rects in m_areas are not
// shifted by it; they keep the coordinates of the layout, so a new piece that can be touched needs
// both forms.
Point origin() {
    return BASE_FRIEND.getPoint();
}

// A character without a leader skill still yields a text: the empty string goes through
// checkContentNone, just as addCaptain does with the name.
std::string captainSkill(const CharacterDataDetail& character) {
    return checkContentNone(character.leaderSkill ? character.leaderSkill->description : "");
}

// A supporter's level takes turns with his cost, which counts for the limits, too.
Node* alternateWithCost(Node* level, int cost) {
    RZLabelAtlas* label = RZLabelAtlas::create(
        std::to_string(cost), RZLabelAtlas::FONT_TYPE_NUMBER_20, RZLabelAtlas::FONT_COLOR_GREEN);
    label->setPosition(SUPPORT_MEMBER_COST_LABEL_RELATIVE_POSITION.getPoint());
    // The animator takes the level and the cost as its two pictures and stands in for the level as
    // the child that addSupporter puts on the icon.
    RZNodeAnimator* both = RZNodeAnimator::createWithSprites(level, label);
    both->startAnimation();
    return both;
}

}  // namespace

CrewSelectionPage* CrewSelectionPage::create(RZNormalScene& screen, const QuestTerms& terms,
                                             Shown shown, const Actions& actions) {
    return engine::make<CrewSelectionPage>(screen, terms, std::move(shown), actions);
}

bool CrewSelectionPage::init(RZNormalScene& screen, const QuestTerms& terms, Shown shown,
                             const Actions& actions) {
    if (!CrewPage::init()) {
        return false;
    }
    m_screen = &screen;
    m_terms = &terms;
    m_shown = std::move(shown);
    m_actions = actions;
    // The crew is read from m_shown because the parameter has been moved from by now. The verdict
    // must be there before the fault, since findFault takes it. A history crew is not judged: its
    // fault stays empty, so it gets no warning and isReady returns true.
    if (!m_shown.isHistory) {
        m_verdict = terms.limits.judge(m_shown.crew, terms.getLeader());
        m_fault = terms.findFault(m_shown.crew, m_verdict);
    }
    return true;
}

// Needs a successful init, as it reads m_terms, m_shown and m_fault from the start. The order
// matters at the end: slideTogether runs once the captain and the helper have put their texts into
// m_texts.
void CrewSelectionPage::build() {
    const Deck& crew = m_shown.crew;
    const auto& helper = m_terms->helper;
    // A co-op quest decides the picture before the helper is looked at, so the helper is not asked
    // for isFriend until he is known to exist.
    addPicture(m_terms->quest.coop  ? BASE_MULTI_BATTLE
               : !helper            ? BASE_UNSELECT
               : helper->isFriend() ? BASE_FRIEND
                                    : BASE_HELPER);
    addNumber();
    addShip();
    // In lent crews for two the captain of both players stands first, and the player's own captain
    // stands in the helper's place.
    const bool isForTwo = m_terms->quest.coop && m_terms->isLent();
    const DeckCharacter& first =
        isForTwo ? crew.getMultiBattleLeaderCharacterData() : crew.getCharacterData(kCaptain);
    if (first) {
        addCaptain(*first);
        addSign(isForTwo ? "friend_select_fight_togheter_captain.png" : CAPTAIN.getFilename(),
                CAPTAIN);
    }
    // Both conditions must hold to fill the helper's place with the player's own captain. A lent
    // co-op crew without one falls back to addHelper, as does every other crew.
    if (const DeckCharacter& own = crew.getCharacterData(kCaptain); isForTwo && own) {
        addCharacter(*own, FRIEND_ICON, false);
        addSign(CAPTAIN.getFilename(), FRIEND);
        addLevel(*own, FRIEND_LV);
        CrewParts::addText(this, captainSkill(*own), FRIEND_SKILL_DETAIL, origin(), m_texts);
    } else {
        addHelper();
    }
    // The captain's slot is left out for members because he has been drawn above, but his
    // supporter is drawn here with the others.
    for (int slot = 0; slot < kMembers; ++slot) {
        addSupporter(slot);
        if (slot != kCaptain) {
            addMember(slot);
        }
    }
    // The list opened by the button is asked for with the same crew and partner as this check, so
    // the active button and a list with something in it belong together.
    if (CrewParts::hasSkillsToList(crew, getPartner())) {
        addPicture(MEMBER_SKILL_POPUP_BUTTON);
        addArea(MEMBER_SKILL_POPUP_BUTTON,
                [this] { CrewPopups::showMemberSkills(*m_screen, m_shown.crew, getPartner()); });
    } else {
        addPicture(MEMBER_SKILL_POPUP_BUTTON_OFF);
    }
    addBoosts();
    if (!TutorialProgress::isInTutorial()) {
        addTeamSkills();
    }
    if (m_fault) {
        addWarning();
    }
    CrewParts::slideTogether(m_texts);
}

// Who adds his skills to those of the crew: the helper, or in co-op the captain of both players.
const CharacterDataDetail* CrewSelectionPage::getPartner() const {
    const CharacterDataDetail* const helper = m_terms->getLeader();
    // The helper's leader wins if there is one. Without him a co-op quest gives the captain of
    // both players, and another quest gives null. Even in co-op the result can be null, if the
    // crew has no such captain, so callers must pass it on as a pointer.
    return helper || !m_terms->quest.coop ? helper
                                          : m_shown.crew.getMultiBattleLeaderCharacterData().get();
}

// ---- its pieces ---------------------------------------------------------------------------------

void CrewSelectionPage::addPicture(const rzlayout::Layout& picture) {
    addChild(createSpriteFromRZLayout(picture, origin()));
}

// The picture and the place are separate arguments because they may come from different layouts:
// build puts the co-op captain's sign where the ordinary captain's sign would be.
void CrewSelectionPage::addSign(const std::string& picture, const rzlayout::Layout& place) {
    Sprite* sign = safeCreateForCCSprite(picture);
    sign->setPosition(place.getRelativeCoordinateCenterPoint(origin()));
    addChild(sign);
}

void CrewSelectionPage::addArea(const rzlayout::Layout& place, std::function<void()> tap) {
    m_areas.push_back({.rect = place.getRect(), .tap = std::move(tap)});
}

void CrewSelectionPage::addNumber() {
    // The scene leaves the number empty when there is a single crew. If that crew is lent, the
    // trial sign takes the place of the number.
    if (m_shown.number.empty() && m_terms->isLent()) {
        Sprite* sign = safeCreateForCCSprite("friend_select_trial_txt.png");
        sign->setPosition(TRIAL_DECK_LABEL.getRelativeCoordinateCenterPoint(origin()));
        addChild(sign);
    }
    Node* number = RZLabelAtlas::create(m_shown.number, RZLabelAtlas::FONT_TYPE_NUMBER_20);
    number->setPosition(DECK_NO.getPointChangeOrigin(origin()));
    addChild(number);
}

void CrewSelectionPage::addShip() {
    const Deck& crew = m_shown.crew;
    // A lent ship id other than 0 takes precedence and gives a ship at its highest level from the
    // master data, whatever ship the player holds. With 0 the player's own ship is looked up by
    // its unique id. If neither yields a ship, the page has no ship picture, no skill board and no
    // touch area for it.
    const std::optional<ShipData> ship = crew.lentShipId
                                             ? ShipData::createMasterMaxLevel(crew.lentShipId)
                                             : ShipData::createHold(crew.shipUniqueId);
    if (!ship) {
        return;
    }
    addChild(UtilityForShip::createShipSprite(*ship, UtilityForShip::PICTURE_SIDE_BOW, SHIP_ICON,
                                              origin()));
    using namespace rzlayout::deck_select_pop;
    m_shipSkill = CrewParts::createShipSkill(*ship, SHIP_INFORMATION_BOARD_TEXT);
    RZSlideText* name = RZSlideText::create(ship->getShipFullName(),
                                            OneLineText::Look::of(SHIP_INFORMATION_SHIP_NAME));
    name->setPosition(DECK_SELECT_SHIP_NAME.getPoint());
    name->startInnerScheduler();
    m_shipSkill.board->addChild(name);
    const engine::Size size = m_shipSkill.board->getContentSize();
    constexpr float kRightMost = 320;
    const float middle = DECK_SELECT_SHIP_DESCRIPTION_FRAME.getPoint().y;
    // The board's size depends on its contents, so its position is worked out from it. A board 200
    // wide and 80 high with the middle at 300 is put at x = 320 - 200 = 120 and y = 300 - 40 =
    // 260.
    m_shipSkill.board->setPosition({kRightMost - size.width, middle - size.height / 2});
    // This area uses press instead of tap, and hands isDown on to show, so that the board follows
    // the finger going down and up.
    m_areas.push_back({.rect = SHIP_BUTTON_V6.getRect(),
                       .press = [this](bool isDown) { m_shipSkill.show(*m_screen, isDown); }});
}

// Decides on the exclamation mark for captain, members and helper. Some reasons concern the one
// character: the limits, having fought already, or being stackable. Others concern the whole crew:
// a cost that is too high, which is not held against anyone in co-op, or missing kinds mark
// everybody. When the helper is not somebody else, the characters identical with him are marked. A
// history crew has no verdict, so it is left out first.
bool CrewSelectionPage::isForbidden(const CharacterDataDetail& character) const {
    if (m_shown.isHistory) {
        return false;
    }
    const CharacterDataDetail* const leader = m_terms->getLeader();
    return !m_terms->limits.ofCharacters().allow(character) ||
           (!m_verdict.isCostAllowed && !m_terms->quest.coop) || !m_verdict.areKindsThere ||
           m_terms->hasFought(character) || character.canOverlap() ||
           (!m_verdict.isHelperSomebodyElse && leader &&
            CharacterGroups::isIdentical(*leader, character));
}

void CrewSelectionPage::addCharacter(const CharacterDataDetail& character,
                                     const rzlayout::Layout& place, bool isHelper) {
    RZCharacterIconSprite* icon = CrewParts::createIcon(&character, place, origin());
    if (isForbidden(character)) {
        icon->setMark(IconMark::Exclamation);
    }
    // The helper is excepted because he does not belong to the player, so a missing
    // userCharacterId says nothing about him.
    const bool isGone = m_shown.isHistory && !isHelper && !character.userCharacterId;
    if (isGone) {
        icon->blackOutWithPercentage(kGone);
    }
    if (isHelper) {
        // Which of the helper's pair the player wants to go first.
        icon->addMultipleCharacterChildIcon(character.characterId, m_terms->helper->childIndex);
    }
    // The glow needs both the flag in the terms and an entry for this character in the running
    // event's boosts.
    if (m_terms->boostedGlow &&
        EventCharacterBoosts::find(m_terms->boosts, character.characterId)) {
        icon->setMark(IconMark::BoardGameBoost);
    }
    addChild(icon);
    if (!isGone) {
        // The callback keeps a reference to the character, who lives in m_shown.crew or in the
        // helper of the terms. Neither may be replaced while the page can still be touched. A
        // member who is gone gets no area, so his details can't be opened.
        m_areas.push_back({.rect = place.getRect(), .hold = [this, &character, isHelper] {
                               m_actions.showDetails(character, isHelper, false);
                           }});
    }
}

void CrewSelectionPage::addLevel(const CharacterDataDetail& character,
                                 const rzlayout::Layout& place) {
    Node* level = m_terms->limits.hasCostLimit() ? CrewParts::createLevelWithCost(character)
                                                 : CrewParts::createLevel(character);
    level->setPosition(place.getRelativeCoordinateCenterPoint(origin()));
    // Order 1 keeps the level above the icon, which is added with the default order.
    addChild(level, 1);
}

void CrewSelectionPage::addCaptain(const CharacterDataDetail& captain) {
    addCharacter(captain, CAPTAIN_ICON, false);
    addLevel(captain, CAPTAIN_LV);
    addBoostButton(captain, CAPTAIN_BOOST_BUTTON, false);
    // While the cost is over the limit, the skill lines of the captain are left out; addHelper
    // does the same with the helper's.
    if (m_fault != Fault::CostOver) {
        const std::string name = captain.leaderSkill ? captain.leaderSkill->name : "";
        CrewParts::addText(this, checkContentNone(name), CAPTAIN_SKILL, origin(), m_texts);
        // The second name is optional and stands in brackets: "abc" is shown as "(abc)", and an
        // empty one adds no line instead of an empty pair.
        if (captain.leaderSkill && !captain.leaderSkill->subName.empty()) {
            CrewParts::addText(this, "(" + captain.leaderSkill->subName + ")", CAPTAIN_SKILL_KANA,
                               origin(), m_texts);
        }
        CrewParts::addText(this, captainSkill(captain), CAPTAIN_SKILL_DETAIL, origin(), m_texts);
    }
}

void CrewSelectionPage::addHelper() {
    const auto& helper = m_terms->helper;
    // A helper without a leader is treated like no helper at all: the place gets the icon for no
    // friend, and there is nothing to hold or tap.
    if (!helper || !helper->leader) {
        addChild(UtilityForCharacter::createNormalCharacterIconSprite(text::NO_FRIEND_ICON.get(),
                                                                      FRIEND_ICON, origin()));
        return;
    }
    const CharacterDataDetail& leader = *helper->leader;
    addCharacter(leader, FRIEND_ICON, true);
    addPicture(helper->isFriend() ? FRIEND : HELPER);
    addLevel(leader, FRIEND_LV);
    addBoostButton(leader, FRIEND_BOOST_BUTTON, true);
    if (m_fault != Fault::CostOver) {
        CrewParts::addText(this, captainSkill(leader), FRIEND_SKILL_DETAIL, origin(), m_texts);
    }
}

void CrewSelectionPage::addMember(int slot) {
    const DeckCharacter& member = m_shown.crew.getCharacterData(slot);
    // An empty slot still gets an icon, made without a character, so that the row has no hole. It
    // has no level, no sign and no touch area.
    if (!member) {
        addChild(CrewParts::createIcon(nullptr, *kIcons[slot], origin()));
        return;
    }
    addCharacter(*member, *kIcons[slot], false);
    addLevel(*member, *kLevels[slot]);
    if (member->hasMemberSkill()) {
        constexpr Point kAboveLevel{0, 35};
        Sprite* sign = safeCreateForCCSprite(DECK_MEMBERSKILL_LABEL.getFilename());
        // The sign is placed from the level of the same slot, 35 higher: with a level at (50, 20)
        // it stands at (50, 55).
        sign->setPosition(kLevels[slot]->getRelativeCoordinateCenterPoint(origin()) + kAboveLevel);
        addChild(sign, 1);
    }
}

void CrewSelectionPage::addSupporter(int slot) {
    const bool isForTwo = m_terms->quest.coop && m_terms->isLent();
    // In lent co-op crews the player's own captain moves to the helper's place, so his supporter
    // goes to the sixth support place instead of the first.
    const rzlayout::Layout& place =
        isForTwo && slot == kCaptain ? SUPPORT_MEMBER_6_ICON : *kSupporters[slot];
    const DeckCharacter& supporter = m_shown.crew.getSupportCharacterData(slot);
    RZCharacterIconSprite* icon = UtilityForCharacter::createNormalCharacterIconSprite(
        supporter ? supporter->characterId : CharacterDataLite::BLANK_CHARACTER_ID, place,
        origin());
    addChild(icon);
    if (!supporter) {
        return;
    }
    // The level icon may be null and is then skipped. It is a child of the supporter's icon, at
    // the highest order there, so that it is not covered by the icon's other parts.
    if (Node* level = UtilityForCharacter::createSupportLevelIcon(*supporter)) {
        icon->addChild(
            m_terms->limits.hasCostLimit() ? alternateWithCost(level, supporter->cost) : level,
            RZCharacterIconSprite::getMaxZOrder());
    }
    if (m_shown.isHistory) {
        // A supporter the player no longer has is darkened, and the early return keeps him from
        // getting the area that opens his details.
        if (!supporter->userCharacterId) {
            icon->blackOutWithPercentage(kGone);
            return;
        }
    } else if (!m_terms->limits.ofCharacters().allowSupporter(*supporter) ||
               !m_verdict.isCostAllowed ||
               !isSupportTarget(*supporter, *m_shown.crew.getCharacterData(slot))) {
        icon->setMark(IconMark::Exclamation);
    }
    // The supporter is captured by value here, unlike the character in addCharacter, so the
    // callback has its own DeckCharacter.
    m_areas.push_back({.rect = place.getRect(), .hold = [this, supporter] {
                           m_actions.showDetails(*supporter, false, true);
                       }});
}

void CrewSelectionPage::addTeamSkills() {
    // The sum is made once, and the callback keeps a copy, so the popup shows the same skills as
    // the icons on the board.
    const TeamSkills skills = CrewParts::sumTeamSkills(m_shown.crew, getPartner());
    Sprite* board = createSpriteFromRZLayout(TEAM_SKILL_BOARD, origin());
    addChild(board);
    Node* icons = CrewParts::createTeamSkillIcons(skills);
    icons->setPosition(
        {TEAM_SKILL_BOARD_ICON.getPoint().x, board->getContentSize().height / 2 - 1});
    board->addChild(icons);
    board->addChild(createSpriteFromRZLayout(TEAM_SKILL_BOARD_BUTTON));
    addArea(TEAM_SKILL_BOARD, [this, skills] { CrewPopups::showTeamSkills(*m_screen, skills); });
}

// ---- events -------------------------------------------------------------------------------------

void CrewSelectionPage::addBoosts() {
    using enum EventCharacterBoosts::Event;
    // Turns the optional helper into a pointer, null for none, which is the form
    // getCrewCoefficient takes.
    const FriendData* const helper = m_terms->helper ? &*m_terms->helper : nullptr;
    const CrewCoefficient coefficient = getCrewCoefficient(m_terms->boosts, m_shown.crew, helper);
    // A board game shows its points in each case, a raid shows its coefficient against a boss, and
    // other events add nothing here.
    if (m_terms->boosts == MapGame) {
        addChild(CrewParts::createBoardBoost(coefficient.points));
    } else if (m_terms->boosts == Raid && m_terms->isAgainstBoss) {
        addChild(CrewParts::createRaidBoost(coefficient));
    }
}

void CrewSelectionPage::addBoostButton(const CharacterDataDetail& character,
                                       const rzlayout::Layout& place, bool isHelper) {
    // A character without a boost to tell about gets neither the button nor its area.
    if (!CrewParts::findToldBoost(m_terms->boosts, character.characterId)) {
        return;
    }
    Sprite* button =
        safeCreateForCCSprite(rzlayout::characterdetail::EVENT_BOOST_DETAIL_BUTTON.getFilename());
    button->setPosition(place.getPointChangeOrigin(origin()));
    addChild(button, 2);
    const engine::Size size = button->getContentSize();
    // The rect is built around the place as its centre: a button of 40 by 20 at (100, 50) has its
    // corner at (80, 40).
    const Point corner = place.getPoint() - Point{size.width / 2, size.height / 2};
    // The helper's bonus is passed on to the popup just for the helper himself and outside the
    // history. The order of the checks matters, because m_terms->helper may be empty when isHelper
    // is false.
    const bool bringsBonus =
        isHelper && !m_shown.isHistory && m_terms->helper->isBoostHelper(m_terms->boosts);
    // The area goes to the front of the list, ahead of the icon's own area, which addCharacter has
    // appended just before. Appended like the others, it would come after the icon.
    m_areas.insert(m_areas.begin(),
                   {.rect = engine::Rect(corner, size), .tap = [this, &character, bringsBonus] {
                        CrewPopups::showBoost(*m_screen, {m_terms->boosts, character, bringsBonus});
                    }});
}

// ---- why it can't go ----------------------------------------------------------------------------

Node* CrewSelectionPage::createReason() const {
    using namespace rzlayout::deck_select_pop;
    constexpr float kHighest = 65;
    const auto line = [](const std::string& reason, FontCodes::FONT_COLOR color) {
        return RZTextArea::createTextAreaAutoResizeHeight(
            reason, POP_POS.getRect().width - 32,
            {.pattern = TEXT_POPUP_MESSAGE.getFontPattern(),
             .color = color,
             .alignment = FontCodes::FONT_ALIGNMENT_CENTER});
    };
    // Reads m_fault without a check, so this may be called only when there is a fault; build sees
    // to that through addWarning. The cost needs three colours in one line and so has its own
    // label, while the other named faults are one text in one colour. Whatever is not named here
    // falls through to the quest's condition below.
    switch (*m_fault) {
    case Fault::CostOver:
        return UtilityForLabel::createMultiColorLabel(
            {{text::DECK_COST_OVER_1, FontCodes::FONT_COLOR_NORMAL},
             {text::DECK_COST_OVER_2, FontCodes::FONT_COLOR_RED},
             {text::DECK_COST_OVER_3, FontCodes::FONT_COLOR_NORMAL}},
            TEXT_POPUP_MESSAGE.getFontPattern());
    case Fault::HasFought:
        return line(text::MAPGAME_USED_CHARACTER_LABEL, FontCodes::FONT_COLOR_RED);
    case Fault::SupportTarget:
        return line(text::INVALID_SUPPORT_CHARACTER_LABEL, FontCodes::FONT_COLOR_RED);
    case Fault::NeedsCaptain:
        return line(text::INVALID_LEADER_CHARACTER_LABEL, FontCodes::FONT_COLOR_RED);
    case Fault::StackableCharacter:
        return line(text::INVALID_STACKABLE_CHARACTER_LABEL, FontCodes::FONT_COLOR_RED);
    case Fault::SameCharacter: return line(text::SAME_CHARACTER_IN, FontCodes::FONT_COLOR_NORMAL);
    default: break;
    }
    const std::string condition = m_terms->quest.conditionText + m_verdict.cost;
    Node* whole = line(condition, FontCodes::FONT_COLOR_RED);
    // The condition is first laid out at full height to measure it. At 65 or less it stays as it
    // is; at 80, say, it is replaced by a text that slides vertically inside a window 65 high.
    // Both use the same width, pattern and colour.
    if (whole->getContentSize().height <= kHighest) {
        return whole;
    }
    auto* moving = RZVerticalSlideText::create(condition, {POP_POS.getRect().width - 32, kHighest},
                                               {.pattern = TEXT_POPUP_MESSAGE.getFontPattern(),
                                                .color = FontCodes::FONT_COLOR_RED,
                                                .alignment = FontCodes::FONT_ALIGNMENT_CENTER});
    moving->startInnerScheduler();
    return moving;
}

void CrewSelectionPage::addWarning() {
    constexpr engine::Color4 kBottom{14, 12, 5, 255};
    constexpr engine::Color4 kTop{79, 65, 28, 255};
    constexpr int kGap = 8;
    const rzlayout::Layout& place = rzlayout::deck_select_pop::POP_POS;
    RZPopupWindow* popup = RZPopupWindow::createNormalPopup(place.getRect().size(), kBottom, kTop);
    popup->setMenuButtonPriority(TouchPriority::LIST - 1);
    popup->addHeight(kGap);
    // A lent crew can't be edited, so the one way offered is back; otherwise the popup offers
    // both.
    if (m_terms->isLent()) {
        popup->addButton(text::DECK_BACK_BUTTON, m_actions.back);
    } else {
        popup->addTwoButton(text::DECK_EDIT_BUTTON, m_actions.edit, text::DECK_BACK_BUTTON,
                            m_actions.back);
    }
    popup->addHeight(kGap);
    popup->addItem(createReason());
    popup->addHeight(kGap);
    // The height is fitted after the last item is in. An item added later would not be counted.
    popup->resizeHeight();
    popup->setPosition(place.getRelativeCoordinateCenterPoint(origin()));
    // Order 10 puts the warning over the rest of the page, where levels have order 1 and boost
    // buttons 2.
    addChild(popup, 10);
}
