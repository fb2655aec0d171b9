/*
 * Lays out one crew as a page of the crew editor and turns touches on it into calls of that
 * editor. build() draws the frame and the enemy once and notes how many touch areas they took;
 * refresh() then empties the content node, cuts the areas back to that number and builds the rest
 * anew from the crew as it is now. Pictures and touch areas are kept apart: a button is a sprite
 * plus a rectangle in m_areas, and where rectangles overlap their order in that list matters. What
 * a page shows and allows follows from the type of its crews, from the visit and from whether the
 * crew is lent.
 */
#include "scenes/deck/QuestCrewPage.h"

#include <algorithm>

#include "data/character/CharacterDataDetail.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/SupportTarget.h"
#include "data/coop/CoopFigures.h"
#include "data/deck/DeckChecks.h"
#include "data/ship/ShipData.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/coop/MstCoopBanCharacterModel.h"
#include "db/models/master/coop/MstCoopLeaderSkillModel.h"
#include "db/models/master/quest/MstQuestGimmickInformationModel.h"
#include "db/models/user/UserMapGameModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/deck/CrewMember.h"
#include "scenes/deck/CrewParts.h"
#include "scenes/deck/CrewPopups.h"
#include "scenes/deck/DeckShipScene.h"
#include "scenes/deck/QuestCrewGuides.h"
#include "scenes/deck/QuestCrews.h"
#include "scenes/deck/StoredCrewsMenu.h"
#include "sound/SoundManager.h"
#include "text/deck_edit.h"
#include "ui/character/AttributeSign.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/characterdetail.h"
#include "ui/layout/deck_edit_log.h"
#include "ui/layout/deck_edit_scene.h"
#include "ui/layout/multi_quest_event_deck_edit_scene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/skill/SkillPopups.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForShip.h"
#include "ui/widgets/CCMask.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzlayout::deck_edit_scene;
using engine::Node;
using engine::Point;
using engine::Sprite;
using EventCharacterBoosts::Event;
using UtilityForLayout::createSpriteFromRZLayout;
using UtilityForLayout::safeCreateForCCSprite;

namespace text = rzresource::deck_edit;

namespace {

// Nodes of the page are placed relative to this point, while touch areas keep the full coordinates
// of the layout. Mixing up the two moves a button away from the area that belongs to it.
Point origin() {
    return DECK_FRAME.getPoint();
}

// The label becomes a child of the status frame, so its place is converted to that frame's point
// and not to origin().
void addNumber(Node* frame, const rzresource::RZLabelAtlasResource& look, const std::string& number,
               const rzlayout::Layout& place) {
    RZLabelAtlas* label = RZLabelAtlas::create(number, look.fontType.current());
    label->setPosition(place.getPointChangeOrigin(DECK_STATUS_FRAME.getPoint()));
    frame->addChild(label);
}

// A boss looks out of a window.
Node* createBossFigure(int characterId) {
    constexpr Point kPlace{4.5f, 55};
    constexpr float kScale = 0.7f;
    return CCMask::createFromCorner(
        "mapbattle_deckedit_frame_mask.png",
        UtilityForCharacter::getCroppingCharacterEntireFilename(characterId), kPlace, kScale);
}

}  // namespace

QuestCrewPage* QuestCrewPage::create(CrewEditor& editor, DeckManager& crews, size_t number) {
    return engine::make<QuestCrewPage>(editor, crews, number);
}

// The page keeps bare pointers to the editor and the crews and owns neither, so both have to
// outlive it. Nothing is drawn here; that waits for build().
bool QuestCrewPage::init(CrewEditor& editor, DeckManager& crews, size_t number) {
    if (!CrewPage::init()) {
        return false;
    }
    m_editor = &editor;
    m_crews = &crews;
    m_number = number;
    if (isForTwo()) {
        m_bannedIds = MstCoopBanCharacterModel::getBanCharacterIds();
    }
    // The first match wins, so the trail goes before the board. A usual crew opened under the
    // header of the board gets MapGame and not Score. isOnBoard() reads m_crews and m_editor,
    // which is why they are set before.
    m_boosts = editor.getVisit().isOnTrail           ? Event::Trail
               : isOnBoard()                         ? Event::MapGame
               : crews.getType() == DECK_TYPE_VINCLA ? Event::Raid
                                                     : Event::Score;
    return true;
}

// Goes by the type of the crews alone. A usual crew opened from the board is on the board but not
// of an event, so it keeps its number and gets no picture of an enemy.
bool QuestCrewPage::isOfEvent() const {
    return m_crews->getType() == DECK_TYPE_MAP_GAME || m_crews->getType() == DECK_TYPE_VINCLA;
}

bool QuestCrewPage::isOnBoard() const {
    return m_crews->getType() == DECK_TYPE_MAP_GAME ||
           m_editor->getVisit().header == HEADER_MAP_GAME;
}

// The page number picks the boss out of the visit. The result can be null, so callers have to
// check it.
const CrewBoss* QuestCrewPage::getBoss() const {
    return m_editor->getVisit().getBoss(m_number);
}

// The recommended ids depend on the boss and not on the crew, so one look before the first
// refresh() is enough; mark() reads them there.
void QuestCrewPage::build() {
    if (const CrewBoss* const boss = getBoss(); boss && boss->questId > 0) {
        m_recommended =
            MstQuestGimmickInformationModel::getRecommendCharacterIdsFromQuestId(boss->questId);
    }
    // m_content is still null here, so addPicture() hangs these pictures on the page itself, where
    // refresh() doesn't remove them.
    addFrame();
    // Areas up to this count belong to the frame. Adding a fixed area after this line would make
    // the next refresh() drop it.
    m_fixedAreas = m_areas.size();
    m_content = Node::create();
    addChild(m_content, 1);
    refresh();
}

// Removing the children leaves the pointers in m_captainSkill, m_teamSkills and m_texts without
// their nodes, so they are reset before anything is added again. The captain's skill has to come
// before the team skills: both put areas at the front of the changing ones, and the one put there
// last ends up first.
void QuestCrewPage::refresh() {
    m_content->removeAllChildren();
    m_captainSkill.clear();
    m_teamSkills = nullptr;
    m_texts.clear();
    m_areas.resize(m_fixedAreas);
    addMembers();
    addSums();
    addCaptainSkill();
    // In the tutorial m_teamSkills stays null.
    if (!TutorialProgress::isInTutorial()) {
        addTeamSkills();
    }
    addShip();
    addBoosts();
    // Comes last, when the steps above have put their texts into the list.
    CrewParts::slideTogether(m_texts);
}

// Acts on the present node only. refresh() puts a new one in its place, and the setting doesn't
// carry over.
void QuestCrewPage::setMembersVisible(bool isVisible) {
    m_members->setVisible(isVisible);
}

// ---- pieces -------------------------------------------------------------------------------------

Node* QuestCrewPage::addPicture(const rzlayout::Layout& picture, int zOrder) {
    // Which parent the picture gets depends on the time of the call: the page before build() has
    // made m_content, the content node from then on.
    Sprite* const added = createSpriteFromRZLayout(picture, origin());
    (m_content ? m_content : this)->addChild(added, zOrder);
    return added;
}

// The captain's skill gives one node or two, its frame and perhaps its texts. The team skills give
// a list of one entry, which is null if they haven't been added.
std::vector<Node*> QuestCrewPage::findSkill(Skill skill) const {
    return skill == Skill::Captain ? m_captainSkill : std::vector{m_teamSkills};
}

// Areas go to the end of the list. One that lies over another has to be inserted further ahead
// instead, as the team skills and the captain's boost button are.
void QuestCrewPage::addArea(const engine::Rect& place, std::function<void()> tap,
                            std::function<void()> hold) {
    m_areas.push_back({.rect = place, .tap = std::move(tap), .hold = std::move(hold)});
}

// The rectangle comes straight from the layout, without the shift by origin() that the picture
// gets.
void QuestCrewPage::addButton(const rzlayout::Layout& picture, std::function<void()> tap) {
    addPicture(picture, 2);
    addArea(picture.getRect(), std::move(tap));
}

void QuestCrewPage::addFrame() {
    // The background differs for board and raid; other types share the usual one.
    const DECK_TYPE type = m_crews->getType();
    addPicture(type == DECK_TYPE_MAP_GAME ? MAPGAME_DECK_FRAME
               : type == DECK_TYPE_VINCLA ? VINCLA_BATTLE_DECK_FRAME
                                          : DECK_FRAME);
    // Page numbers count from 0 but are shown from 1: the first of five crews has m_number 0 and
    // shows 1 and 5.
    if (!isOfEvent()) {
        addPicture(DECK_FRAME_DECK_NUM_BOARD);
        RZLabelAtlas* number = RZLabelAtlas::create(
            formatText(text::DECK_NUMBER_TEXT.get(), static_cast<int>(m_number) + 1,
                       static_cast<int>(m_crews->getDeckCount())),
            text::DECK_NUMBER_TEXT.fontType.current());
        number->setPosition(DECK_NUMBER_TEXT_V6.getPointChangeOrigin(origin()));
        addChild(number, 1);
    } else {
        addBoss(getBoss() ? *getBoss() : CrewBoss());
    }
    // A lent crew can't be changed, so it goes without these buttons. The arrows below are added
    // for it too, since turning pages changes nothing in a crew.
    if (!isLent()) {
        addButton(POSITION_CHANGE_BUTTON_OFF, [this] { m_editor->reorder(); });
        addButton(ALL_CHANGE_BUTTON_OFF, [this] { m_editor->pickAll(); });
    }
    if (!isLent() && !isForTwo()) {
        addButton(rzlayout::deck_edit_log::DECK_INFO_MEMO_MENU_BUTTON_OFF,
                  [this] { StoredCrewsMenu::show(*m_editor, *m_crews, m_number); });
    }
    addArea(RIGHT_ARROW.getRect(), [this] { m_editor->turn(1); });
    addArea(LEFT_ARROW.getRect(), [this] { m_editor->turn(-1); });
}

// The pieces are added from back to front: background, figure, frame, then the board with its
// sign. Another order would let the background cover the figure.
void QuestCrewPage::addBoss(const CrewBoss& boss) {
    const bool isRaid = m_crews->getType() == DECK_TYPE_VINCLA;
    addPicture(isRaid ? DECK_VINCLA_BATTLE_BG : DECK_MAP_BOSS_BG);
    if (boss.characterId <= 0) {
        addPicture(isRaid ? DECK_VINCLA_BATTLE_FREE : DECK_MAP_BOSS_FREE);
    } else if (Node* figure = createBossFigure(boss.characterId)) {
        figure->setPosition(DECK_MAP_BOSS_BG.getRelativeCoordinateCenterPoint(origin()));
        addChild(figure);
    }
    addPicture(isRaid ? DECK_VINCLA_BATTLE_FRAME : DECK_MAP_BOSS_FRAME);
    addPicture(isRaid ? VINCLA_BATTLE_DECK_FRAME_DECK_BOARD_BG : MAPGAME_DECK_FRAME_DECK_BOARD_BG);
    // With nobody to fight there is no attribute, no board for a kind of boss and no guide to
    // open.
    if (boss.characterId <= 0) {
        return;
    }
    constexpr float kSignScale = 0.5f;
    const auto master =
        CharacterDataFactory::createLiteCharacterDataFromMasterData(boss.characterId);
    // The boss's own attribute goes first, then the one from the character's master data, then 0.
    // With boss.attribute 0 and 3 in the master data the sign is that of 3; if there is no master
    // data either, it is that of 0.
    const int attribute = boss.attribute > 0 ? boss.attribute : master ? master->attribute : 0;
    const std::string picture = getAttributeSignFilename(attribute);
    // An attribute without a picture of its own gets the sign for none.
    Sprite* sign = safeCreateForCCSprite(picture.empty() ? "filter_attribute_none.png" : picture);
    sign->setScale(kSignScale);
    sign->setPosition(DECK_MAP_BOSS_ATTRIBUTE.getRelativeCoordinateCenterPoint(origin()));
    addChild(sign);
    // Indexed by boss.kind, so the order here has to match the values of the kinds in CrewBoss. A
    // new kind needs an entry at its place, or the index runs past the end.
    const rzlayout::Layout* const boards[] = {
        &VINCLA_BATTLE_DECK_FRAME_DECK_BOARD_BOSS, &VINCLA_BATTLE_DECK_FRAME_DECK_BOARD_SUPER_BOSS,
        &MAPGAME_DECK_FRAME_DECK_BOARD_BOSS, &MAPGAME_DECK_FRAME_DECK_BOARD_INTRUSION};
    addPicture(*boards[boss.kind]);
    // The boss is captured by value, because addFrame() passes a temporary that is gone long
    // before the button is tapped.
    addButton(QUEST_GUIDE_BUTTON, [this, boss] { QuestCrewGuides::showBoss(*m_editor, boss); });
}

// ---- the members --------------------------------------------------------------------------------

void QuestCrewPage::addMembers() {
    m_members = Node::create();
    // Shifting the node back by the origin lets members place themselves by the full coordinates
    // of the layout, the same ones their touch areas use.
    m_members->setPosition(-origin());
    m_content->addChild(m_members, 3);
    const Deck& crew = getCrew();
    if (CrewParts::hasSkillsToList(crew)) {
        // The crew is asked for when the button is tapped and isn't kept in the function.
        addButton(MEMBERSKILL_ALL_VIEW_BUTTON_ON,
                  [this] { CrewPopups::showMemberSkills(*m_editor, getCrew(), nullptr); });
    } else {
        addPicture(MEMBERSKILL_ALL_VIEW_BUTTON_OFF, 2);
    }
    for (int slot = 0; slot < crew.getSlotCount(); ++slot) {
        CrewMember* member = CrewMember::create(crew, slot);
        m_members->addChild(member);
        mark(*member, slot);
        // A tap picks somebody for the slot, a hold shows the details of whoever stands there. The
        // slot is captured by value, since the loop variable changes.
        addArea(
            member->getArea(), [this, slot] { pick(slot); }, [this, slot] { showDetails(slot); });
        // Supporters share one numbering with members: the supporter of slot 2 has the place
        // CrewDraft::SUPPORTERS + 2. Both pick() and showDetails() take such a place.
        if (member->getSupporterIcon()) {
            addArea(
                member->getSupporterArea(), [this, slot] { tapSupporter(slot); },
                [this, slot] { showDetails(slot + CrewDraft::SUPPORTERS); });
        }
    }
}

// An empty slot gets no marks at all. The exclamation mark has several causes: a banned character,
// one already used on the board, one that canOverlap(), and a supporter who doesn't fit the
// member. Seeing it therefore doesn't tell which rule was broken.
void QuestCrewPage::mark(const CrewMember& place, int slot) const {
    const DeckCharacter& member = getCrew().getCharacterData(slot);
    const DeckCharacter& supporter = getCrew().getSupportCharacterData(slot);
    if (!member) {
        return;
    }
    RZCharacterIconSprite* const icon = place.getIcon();
    if (isForTwo()) {
        icon->showStyleIcon(slot == Deck::MULTI_BATTLE_LEADER);
        markBanned(place, slot);
    }
    if (const IconBoosts boosts = getIconBoosts(); boosts != IconBoosts::NONE) {
        icon->setBoosts(boosts);
        icon->updateDisplayStyle(DISPLAY_STYLE_EVENT_BOOST, false);
    }
    // Crews for two go without this mark, just as they go without the captain's boost button.
    if (!isForTwo() && CrewParts::findToldBoost(m_boosts, member->characterId)) {
        icon->setMark(IconMark::BoardGameBoost);
    }
    if (isOnBoard()) {
        markForBoard(*icon, member->characterId);
    }
    // The list is empty if the page has no boss or the boss has no quest, and then nobody is
    // marked.
    if (std::ranges::count(m_recommended, member->characterId)) {
        icon->recommendMark();
    }
    if (member->canOverlap()) {
        icon->setMark(IconMark::Exclamation);
    }
    // Relies on the slot having a supporter icon whenever the crew has a supporter there.
    if (supporter && !isSupportTarget(*supporter, *member)) {
        place.getSupporterIcon()->setMark(IconMark::Exclamation);
    }
}

// In raids only the usual bosses leave more to stronger crews.
IconBoosts QuestCrewPage::getIconBoosts() const {
    // The board is tested first and needs no boss. A raid crew facing a super boss, or nobody,
    // gets NONE, and addBoosts() then leaves out the raid's boost as well.
    const CrewBoss* const boss = getBoss();
    const bool isAgainstBoss = boss && boss->characterId > 0 && boss->kind != CrewBoss::SuperBoss;
    return isOnBoard()                                               ? IconBoosts::IN_QUESTS
           : m_crews->getType() == DECK_TYPE_VINCLA && isAgainstBoss ? IconBoosts::IN_RAIDS
                                                                     : IconBoosts::NONE;
}

void QuestCrewPage::markBanned(const CrewMember& place, int slot) const {
    const std::pair<RZCharacterIconSprite*, const DeckCharacter&> both[] = {
        {place.getIcon(), getCrew().getCharacterData(slot)},
        {place.getSupporterIcon(), getCrew().getSupportCharacterData(slot)}};
    // Member and supporter go through the same test with the same slot number. Either may be
    // missing, and so may the supporter's icon, so both halves of the pair are checked.
    for (const auto& [icon, character] : both) {
        if (icon && character &&
            MstCoopBanCharacterModel::isBannedCharacter(character->characterId, slot,
                                                        m_bannedIds)) {
            icon->setMark(IconMark::Exclamation);
        }
    }
}

// Having been used on the board outweighs standing in two crews: somebody to whom both apply gets
// the exclamation mark and not the text. The crew for the intruder is free of both rules, and the
// second one also needs a boss and a visit that forbids using a character twice. prepareBox() in
// QuestCrews.cpp makes the same exceptions for the picker.
void QuestCrewPage::markForBoard(RZCharacterIconSprite& icon, int characterId) const {
    const CrewVisit& visit = m_editor->getVisit();
    const auto contains = [characterId](const auto& ids) {
        return std::ranges::find(ids, characterId) != ids.end();
    };
    const bool isForIntruder = visit.isForIntruder(m_number);
    if (!isForIntruder && contains(UserMapGameModel::getSelf().getUsedCharacterIds())) {
        icon.setMark(IconMark::Exclamation);
    } else if (visit.forbidsTwice && getBoss() && !isForIntruder &&
               contains(getDuplicationMapGameDecksCharacterIds())) {
        icon.duplicatureText();
    }
}

// As long as supporters aren't available, a tap explains them, except in crews for two, where it
// does nothing. After that a supporter can be picked only for a slot that has a member to support.
void QuestCrewPage::tapSupporter(int slot) {
    if (!UserDataManager::getInstance().isAvailableSupportCharacter()) {
        if (!isForTwo()) {
            QuestCrewGuides::showSupporters(*m_editor);
        }
    } else if (getCrew().getCharacterData(slot)) {
        pick(slot + CrewDraft::SUPPORTERS);
    }
}

// Members of a lent crew keep their touch areas, so the check has to be made here, when one is
// tapped.
void QuestCrewPage::pick(int place) {
    if (!isLent()) {
        m_editor->pick(place);
    }
}

void QuestCrewPage::showDetails(int place) const {
    QuestCrews::showDetails(*m_editor, *m_crews, m_number, place);
}

// ---- what they are together ---------------------------------------------------------------------

void QuestCrewPage::addSums() {
    Sprite* frame = createSpriteFromRZLayout(DECK_STATUS_FRAME, origin());
    m_content->addChild(frame, 3);
    const Deck& crew = getCrew();
    const int most = UserDataManager::getInstance().createUserData().getMaxDeckCost();
    int cost = crew.getSumOfCost();
    int health = crew.getSumOfHealth();
    int restoration = crew.getSumOfHeal();
    // Crews for two are summed up by other rules: health and restoration come from sumForTwo(),
    // and the cost is asked for with the leader's slot. These replace the plain sums above.
    if (isForTwo()) {
        const CoopCrewSums sums = sumForTwo(crew);
        cost = crew.getSumOfCost(Deck::MULTI_BATTLE_LEADER);
        health = sums.health;
        restoration = sums.restoration;
    }
    addNumber(frame, text::DECK_COST, formatText(text::DECK_COST.get(), cost, most),
              DECK_STATUS_COST);
    addNumber(frame, text::DECK_HEALTH, formatText(text::DECK_HEALTH.get(), health),
              DECK_STATUS_HEALTH);
    addNumber(frame, text::DECK_RESTORATION, formatText(text::DECK_RESTORATION.get(), restoration),
              DECK_STATUS_RESTORATION);
}

void QuestCrewPage::addCaptainSkill() {
    // Starts the list for findSkill() with the frame; the captain's texts join it below. The line
    // for two players isn't put into it.
    m_captainSkill = {addPicture(DECK_STATUS_CAPTAIN_SKILL, 2)};
    // Has to stand before the return below, as the leader of both players may have a skill even if
    // the captain's slot is empty.
    if (isForTwo()) {
        addCoopCaptainSkill();
    }
    // A copy and not a reference, because the functions below keep it until they are tapped.
    const DeckCharacter captain = getCrew().getCharacterData(Deck::CAPTAIN);
    if (!captain) {
        return;
    }
    if (captain->leaderSkill) {
        Node* texts = Node::create();
        m_content->addChild(texts, 4);
        m_captainSkill.push_back(texts);
        CrewParts::addText(texts, captain->leaderSkill->name, CAPTAIN_SKILL_NAME, origin(),
                           m_texts);
        CrewParts::addText(texts, captain->leaderSkill->description, CAPTAIN_SKILL_BUTTON_TEXT,
                           origin(), m_texts);
        Sprite* button = safeCreateForCCSprite(
            rzlayout::characterdetail::CAPTAIN_SKILL_DETAIL_BUTTON.getFilename());
        button->setPosition(CAPTAIN_SKILL_BUTTON.getPoint());
        texts->addChild(button);
    }
    // A captain without a skill can still be tapped if hasVersusChildCharacters is set. With
    // neither there is nothing to open, and no area is added.
    if (captain->leaderSkill || captain->hasVersusChildCharacters) {
        addArea(DECK_STATUS_CAPTAIN_SKILL.getRect(),
                [this, captain] { CrewPopups::showCaptainSkill(*m_editor, *captain); });
    }
    if (!isForTwo() && CrewParts::findToldBoost(m_boosts, captain->characterId)) {
        Sprite* button = safeCreateForCCSprite(
            rzlayout::characterdetail::EVENT_BOOST_DETAIL_BUTTON.getFilename());
        button->setPosition(CAPTAIN_BOOST_BUTTON.getPoint());
        m_content->addChild(button, 5);
        const engine::Size size = button->getContentSize();
        // The button is placed by its centre, but a rectangle starts at its corner, half the size
        // to the left and below. For a button of 40 by 20 that is 20 and 10 less. The origin is
        // added because areas use the full coordinates.
        const Point corner =
            CAPTAIN_BOOST_BUTTON.getPoint() + origin() - Point{size.width / 2, size.height / 2};
        // Goes ahead of the area for the captain's skill, which would otherwise come first in the
        // list.
        m_areas.insert(m_areas.begin() + static_cast<std::ptrdiff_t>(m_fixedAreas),
                       {.rect = engine::Rect(corner, size), .tap = [this, captain] {
                            CrewPopups::showBoost(*m_editor, {m_boosts, *captain});
                        }});
    }
}

// What one of the crew does for both players stands below the captain's own skill.
void QuestCrewPage::addCoopCaptainSkill() {
    using namespace rzlayout::multi_quest_event_deck_edit_scene;
    const DeckCharacter& leader = getCrew().getMultiBattleLeaderCharacterData();
    // No leader gives an empty text, which ends the method like a leader without a skill does.
    const std::string skill = leader ? MstCoopLeaderSkillModel::loadCoopLeaderSkillDescription(
                                           leader->getCoopAttribute(), leader->coopLeaderSkillLevel)
                                     : "";
    if (skill.empty()) {
        return;
    }
    Node* line = Node::create();
    m_content->addChild(line, 4);
    CrewParts::addText(line, skill, FIGHT_TOGETHER_CAPTAIN_SKILL_SLIDE_TEXT, origin(), m_texts);
    Sprite* button =
        safeCreateForCCSprite(rzlayout::characterdetail::CAPTAIN_SKILL_DETAIL_BUTTON.getFilename());
    const Point place = FIGHT_TOGETHER_CAPTAIN_SKILL_DETAIL_BUTTON.getPoint();
    button->setPosition(place);
    line->addChild(button);
    const engine::Size size = button->getContentSize();
    // Though leader is a reference, capturing it by value copies the character, so the popup
    // doesn't depend on the crew staying as it is.
    addArea({place + origin() - Point{size.width / 2, size.height / 2}, size}, [this, leader] {
        SoundManager::playTapSE();
        // The same closing function goes to the popup's own button and to show(), so it is made
        // before either.
        const auto close = m_editor->popups().closing();
        m_editor->popups().show(SkillPopups::createCoopCaptainSkillDetailPopup(
                                    *leader, close, ScreenPopups::BUTTON_PRIORITY),
                                close);
    });
}

void QuestCrewPage::addTeamSkills() {
    // The tap below shows this same sum. It can be kept because refresh() makes a new one when the
    // crew changes.
    const TeamSkills skills = CrewParts::sumTeamSkills(getCrew());
    Sprite* board = createSpriteFromRZLayout(TEAMSKILL_BACKGROUND, origin());
    m_content->addChild(board, 4);
    m_teamSkills = board;
    Node* icons = CrewParts::createTeamSkillIcons(skills);
    // Icons and button are children of the board, so their places are relative to it and need no
    // origin().
    icons->setPosition(TEAMSKILL_SKILLICON_BASEPOSITION.getCenterPoint());
    board->addChild(icons);
    board->addChild(createSpriteFromRZLayout(TEAMSKILL_CONFIRM_BUTTON));
    // Put before other areas, as the team skills lie over the captain's skill.
    m_areas.insert(m_areas.begin() + static_cast<std::ptrdiff_t>(m_fixedAreas),
                   {.rect = TEAMSKILL_BACKGROUND.getRect(),
                    .tap = [this, skills] { CrewPopups::showTeamSkills(*m_editor, skills); }});
}

void QuestCrewPage::addShip() {
    const Deck& crew = getCrew();
    // A lent ship is built from master data at its highest level, one of the player's own is
    // looked up by its unique id. If neither is found, no picture is drawn, but the button for
    // choosing a ship is still added.
    const std::optional<ShipData> ship = crew.lentShipId
                                             ? ShipData::createMasterMaxLevel(crew.lentShipId)
                                             : ShipData::createHold(crew.shipUniqueId);
    // Pages of an event show just the bow, at 0.7 of its size, without the ship's name or skill.
    if (ship && isOfEvent()) {
        constexpr float kScale = 0.7f;
        Sprite* bow = UtilityForShip::createShipSprite(*ship, UtilityForShip::PICTURE_BOW,
                                                       MAPGAME_DECK_SHIP_ICON, origin());
        bow->setScale(kScale);
        m_content->addChild(bow, 2);
    } else if (ship) {
        m_content->addChild(UtilityForShip::createShipSprite(*ship, UtilityForShip::PICTURE_ENTIRE,
                                                             DECK_BACKGROUND_SHIP_IMAGE, origin()));
        addPicture(DECK_SHIP_SKILL_FRAME, 1);
        addPicture(DECK_SHIP_SKILL, 2);
        m_content->addChild(UtilityForShip::createShipSprite(*ship, UtilityForShip::PICTURE_BOW,
                                                             DECK_SHIP_ICON, origin()),
                            2);
        RZSlideText* name = RZSlideText::create(ship->getShipFullName(), DECK_SHIP_NAME, origin());
        // The name isn't in m_texts, so slideTogether() doesn't move it and it has to slide by
        // itself.
        name->startInnerScheduler();
        m_content->addChild(name, 2);
        m_shipSkill = CrewParts::createShipSkill(*ship, DECK_SHIP_SKILL_TEXT);
        m_shipSkill.board->setPosition(DECK_POPUP_EXTENDED_FRAME.getPoint() - Point{143, 0});
        // Uses press instead of tap: the skill's text is shown and hidden as the finger goes down
        // and up.
        m_areas.push_back({.rect = DECK_POPUP_FRAME_TOUCH_RECT.getRect(),
                           .press = [this](bool isDown) { m_shipSkill.show(*m_editor, isDown); }});
    }
    if (!isLent()) {
        addButton(isOfEvent() ? MAPGAME_DECK_SHIP_CHANGE_BUTTON : DECK_SHIP_CHANGE_BUTTON, [this] {
            m_editor->open(new DeckShipScene(m_editor->getVisit(), *m_crews, m_number));
        });
    }
}

void QuestCrewPage::addBoosts() {
    // As long as no quest is chosen, the crew may be meant for the boss.
    const auto& quest = m_editor->getVisit().quest;
    // True without a quest, and for raid quests of the types Boss and Rescue. It matters for raids
    // only, as the board is handled first below.
    const bool isAgainstBoss = !quest || quest->raid.questType == Quest::RaidQuest::Type::Boss ||
                               quest->raid.questType == Quest::RaidQuest::Type::Rescue;
    Node* boost = nullptr;
    if (isOnBoard()) {
        boost = CrewParts::createBoardBoost(getCrewCoefficient(m_boosts, getCrew()).points);
    } else if (getIconBoosts() == IconBoosts::IN_RAIDS && isAgainstBoss) {
        const CrewCoefficient coefficient = getCrewCoefficient(m_boosts, getCrew());
        // A coefficient of 1 changes nothing, so it isn't shown: 1 gives no sign, 1.2 does.
        boost = coefficient.points > 1 ? CrewParts::createRaidBoost(coefficient) : nullptr;
    }
    if (boost) {
        m_content->addChild(boost, 5);
    }
}
