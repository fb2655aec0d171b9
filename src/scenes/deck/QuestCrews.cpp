/*
 * Describes the kinds of quest crews to the crew editor: the usual ones, those of the board, those
 * for raids and those for two players. A kind is a table of functions and layouts that create()
 * fills for one DECK_TYPE; kind() builds the tables once, and code here tells kinds apart by their
 * address. The functions keep no state of their own: they reach the crews through the DeckManager
 * of their type and take the rest from the visit, the page and the draft passed to them. A visit
 * ties a kind to a page, a header and perhaps a quest. addBosses() has to run after the kind is
 * set, as it decides by the kind whether there are bosses to list.
 */
#include "scenes/deck/QuestCrews.h"

#include <algorithm>

#include "data/boardgame/BoardAreas.h"
#include "data/boardgame/BoardRecord.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/character/CharacterDataDetail.h"
#include "data/character/CooperationSearch.h"
#include "data/deck/DeckChecks.h"
#include "data/deck/DeckDraft.h"
#include "data/quest/QuestDataManager.h"
#include "data/raid/VinclaBattleEventDataManager.h"
#include "data/trail/TrailRun.h"
#include "db/models/master/coop/MstCoopLeaderSkillModel.h"
#include "db/models/master/quest/MstQuestGimmickInformationModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/PlayerOptions.h"
#include "db/models/user/UserMapGameModel.h"
#include "scenes/deck/CombinationScene.h"
#include "scenes/deck/CombinationStoryScene.h"
#include "scenes/deck/CrewMember.h"
#include "scenes/deck/CrewParts.h"
#include "scenes/deck/QuestCrewGuides.h"
#include "scenes/deck/QuestCrewPage.h"
#include "scenes/deck/RaidBosses.h"
#include "scenes/map/QuestInformationLayer.h"
#include "scenes/quest/QuestKind.h"
#include "sound/SoundManager.h"
#include "text/deck_edit.h"
#include "text/dockyard.h"
#include "text/multi_quest_event_deck.h"
#include "ui/character/CharacterBoxLayer.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/layout/character_multi_select.h"
#include "ui/layout/common.h"
#include "ui/layout/deck_edit_scene.h"
#include "ui/layout/multi_quest_event_deck_edit_scene.h"
#include "ui/popup/DeckWarningPopups.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/scene/LastPlace.h"
#include "ui/trail/TrailBonusPopup.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"

namespace common = rzlayout::common;
namespace text = rzresource::deck_edit;

namespace {

// Marks both the button and the menu it is packed into, so that updateCombinations() can find them
// again.
constexpr int kCombinationButton = 40;

// The type is a template parameter, so the functions of a table know their crews without capturing
// anything.
template <DECK_TYPE TYPE>
DeckManager& crews() {
    return DeckManager::getInstance(TYPE);
}

// Empty slots are left out, so the list may be shorter than the crew and an index in it isn't a
// slot. Supporters aren't included.
std::vector<int> memberIds(const Deck& crew) {
    std::vector<int> ids;
    for (int slot = 0; slot < crew.getSlotCount(); ++slot) {
        if (const DeckCharacter& member = crew.getCharacterData(slot)) {
            ids.push_back(member->characterId);
        }
    }
    return ids;
}

// ---- buttons beside the title -------------------------------------------------------------------

void addButton(CrewEditor& editor, const std::string& picture, std::function<void()> action,
               int tag = 0) {
    RZCommonButton* button = RZCommonButton::createSmallButton("", RZCommonButton::BUTTON_BROWN,
                                                               FontCodes::FONT_COLOR_NORMAL,
                                                               &common::TITLE_FUNCTION_BUTTON);
    button->setTextLabelSprite(UtilityForLayout::safeCreateForCCSprite(picture));
    // Taps are dropped while the editor is busy, so actions passed in here needn't check that
    // themselves.
    button->setCallback([&editor, action = std::move(action)] {
        if (!editor.isBusy()) {
            action();
        }
    });
    // The tag goes to the button and, below, to the menu around it. updateCombinations() needs
    // both to get from the base layer to the button.
    button->setTag(tag);
    editor.getBaseLayer()->addChild(
        UtilityForLayout::packageCommonButton(button, TouchPriority::TITLE), 2, tag);
}

void addCombinations(CrewEditor& editor) {
    // Without patterns there is no button, which is why updateCombinations() has to cope with
    // finding none.
    if (!hasCooperationPatterns()) {
        return;
    }
    // The ids are gathered at the tap, so they are those of the page shown at that moment. The
    // inner function takes them along and needs neither the editor nor the crew when it makes the
    // scene.
    const auto open = [&editor] {
        editor.open(CombinationStoryScene::before(
            [ids = memberIds(crews<DECK_TYPE_NORMAL>().getDeck(editor.getPage()))] {
                return new CombinationScene(ids, CombinationScene::Look::Crew);
            }));
    };
    addButton(editor, text::COMBINATION.get(), open, kCombinationButton);
}

// The button works only if a combination needs one of the crew.
void updateCombinations(CrewEditor& editor) {
    // Goes from the base layer to the menu and from there to the button, both under the same tag.
    // The menu is missing if there are no patterns or if the page has the buttons of the trail or
    // the board instead.
    if (engine::Node* const menu = editor.getBaseLayer()->getChildByTag(kCombinationButton)) {
        static_cast<RZCommonButton*>(menu->getChildByTag(kCombinationButton))
            ->setEnabled(hasCooperationPattern(
                memberIds(crews<DECK_TYPE_NORMAL>().getDeck(editor.getPage()))));
    }
}

// On the board both the usual crews and its own can be changed.
void addSwitch(CrewEditor& editor) {
    // The picture depends on the kind shown now, while the action is the same for both. After a
    // switch a new editor is made, so the picture needn't be changed here.
    addButton(editor,
              editor.getVisit().kind == &QuestCrews::kind(DECK_TYPE_NORMAL)
                  ? "mapbattle_deckedit_btn_deckchange_treasure.png"
                  : "mapbattle_deckedit_btn_deckchange_nomal.png",
              [&editor] {
                  SoundManager::playTapSE();
                  QuestCrews::showOtherKind(editor);
              });
}

// Buttons for what awaits the crew on the trail, and for what friends do for it.
void addTrailButtons(CrewEditor& editor) {
    // Does for these buttons what addButton() does for the others: nothing happens while the
    // editor is busy. The sound is played after that check, so a dropped tap is silent.
    const auto whenFree = [&editor](void (*act)(CrewEditor&)) {
        return [&editor, act] {
            if (!editor.isBusy()) {
                SoundManager::playTapSE();
                act(editor);
            }
        };
    };
    const auto showGuide = [](CrewEditor& screen) {
        // Needs a chosen quest. addButtonsOfUsualCrews() adds these buttons only when there is
        // one.
        const Quest::QuestChoice& quest = *screen.getVisit().quest;
        screen.popups().add(QuestInformationLayer::create(
            screen, QuestDataManager::getQuestInfo(quest.areaId, quest.questId), [] {},
            TouchPriority::POPUP, TrailRun::getInstance().selectedLevel));
    };
    const auto showBonuses = [](CrewEditor& screen) { showTrailBonuses(screen); };
    // Both functions capture nothing, so they turn into plain function pointers and fit into one
    // list.
    for (const auto& [button, act] :
         {std::pair<const rzlayout::Layout&, void (*)(CrewEditor&)>(
              rzlayout::deck_edit_scene::TRAIL_QUEST_GUIDE_BUTTON, showGuide),
          {rzlayout::deck_edit_scene::TRAIL_BONUS_BUTTON, showBonuses}}) {
        editor.getBaseLayer()->addChild(UtilityForLayout::createCCMenuFromRZLayout(
                                            button, whenFree(act), -1, TouchPriority::LIST),
                                        800);
    }
}

// One set of buttons is chosen, and the first match wins. On the trail with a chosen quest there
// is neither a switch nor a combination button; on the trail without a quest the tests below
// decide.
void addButtonsOfUsualCrews(CrewEditor& editor) {
    if (editor.getVisit().isOnTrail && editor.getVisit().quest) {
        addTrailButtons(editor);
    } else if (editor.getVisit().header == HEADER_MAP_GAME) {
        addSwitch(editor);
    } else {
        addCombinations(editor);
    }
    QuestCrewGuides::begin(editor);
}

void addButtonsOfBoard(CrewEditor& editor) {
    // Crews of the board can also be opened under another header, and then there is nothing to
    // switch to.
    if (editor.getVisit().header == HEADER_MAP_GAME) {
        addSwitch(editor);
    }
    QuestCrewGuides::begin(editor);
}

// ---- the picker ---------------------------------------------------------------------------------

void prepareBox(const CrewVisit& visit, size_t page, const CrewDraft& draft, int place,
                BoxUse& use) {
    // Fills in what the character box has to know about the place being picked for. Places from
    // CrewDraft::SUPPORTERS on mean supporters, and they take an early way out.
    const bool isSupporter = draft.isSupporter(place);
    // The trail is tested before the supporter, so a supporter picked there gets the trail's light
    // and not Nobody.
    use.light = visit.isOnTrail ? BoxLight::Trail
                : isSupporter   ? BoxLight::Nobody
                                : BoxLight::Event;
    use.context.boosts = visit.isOnTrail ? IconBoosts::ON_TRAILS
                         : visit.kind == &QuestCrews::kind(DECK_TYPE_VINCLA)
                             ? IconBoosts::IN_RAIDS
                             : IconBoosts::IN_QUESTS;
    if (isSupporter) {
        use.list = ListConditionModel::CHARACTER_SUPPORT_SELECT;
        // Takes the place back to the member's slot: SUPPORTERS + 2 gives slot 2. It is a bare
        // pointer and doesn't keep that member alive.
        use.context.supported = draft.at(place - CrewDraft::SUPPORTERS).get();
        use.adjust = [](SortFilterCondition& condition) {
            condition.sortOrder = SORT_ORDER_SUPPORT;
        };
        // What follows concerns members only: who has fought, who stands in another crew and who
        // is recommended.
        return;
    }
    // The crew for the intruder is free of the rules about having fought and about standing in two
    // crews, but recommendations still count for it.
    const bool isForIntruder = visit.isForIntruder(page);
    if (visit.header == HEADER_MAP_GAME && BoardRecord::getInstance().isOnBoard() &&
        !isForIntruder) {
        const auto ids = UserMapGameModel::getSelf().getUsedCharacterIds();
        use.fought.insert(ids.begin(), ids.end());
    }
    const CrewBoss* const boss = visit.getBoss(page);
    if (visit.forbidsTwice && boss && !isForIntruder) {
        // The counts aren't used here; whoever is named goes into the set, once or several times
        // alike.
        for (const auto& [id, count] : countMapGameCharacters(page)) {
            use.inCrew.insert(id);
        }
    }
    if (boss && boss->questId > 0) {
        const auto ids =
            MstQuestGimmickInformationModel::getRecommendCharacterIdsFromQuestId(boss->questId);
        use.recommended.insert(ids.begin(), ids.end());
    }
}

// A crew can't be without its captain, while other places may be cleared.
bool canBeEmptied(const CrewDraft&, int place) {
    return place != Deck::CAPTAIN;
}

const rzlayout::Layout& getStripPlace(int place) {
    using namespace rzlayout::character_multi_select;
    // There are five places, so this takes 0 to 4. A supporter's place or a sixth slot would read
    // past the end; getStripPlaceForTwo() shifts its places before asking.
    const rzlayout::Layout* const places[] = {&CHARACTER_1, &CHARACTER_2, &CHARACTER_3,
                                              &CHARACTER_4, &CHARACTER_5};
    return *places[place];
}

// ---- another order ------------------------------------------------------------------------------

CrewKind::Member createMember(const CrewVisit&, size_t, const CrewDraft& draft, int place) {
    // The cast holds because the open function in create() makes a DeckDraft for these kinds. A
    // kind with another draft would need its own createMember.
    CrewMember* member = CrewMember::create(static_cast<const DeckDraft&>(draft).getDeck(), place);
    // Members who keep their place are darkened. Supporters are darkened in any case.
    if (draft.isFixed(place)) {
        member->getIcon()->blackOutNoEvolution();
    }
    if (RZCharacterIconSprite* const supporter = member->getSupporterIcon()) {
        supporter->blackOutNoEvolution();
    }
    return {member, member->getIcon()};
}

// The captain's skill, which changes with the order: whoever stands first gives his to all.
engine::Node* createCaptainSkill(const CrewDraft& draft) {
    using namespace rzlayout::deck_edit_scene;
    // The board is the parent of the texts, so its own point is their origin.
    const engine::Point origin = DECK_STATUS_CAPTAIN_SKILL.getPoint();
    engine::Node* board = UtilityForLayout::createSpriteFromRZLayout(DECK_STATUS_CAPTAIN_SKILL);
    const DeckCharacter& captain = draft.at(Deck::CAPTAIN);
    std::vector<RZSlideText*> texts;
    if (captain && captain->leaderSkill) {
        CrewParts::addText(board, captain->leaderSkill->name, CAPTAIN_SKILL_NAME, origin, texts);
        CrewParts::addText(board, captain->leaderSkill->description, CAPTAIN_SKILL_TEXT, origin,
                           texts);
    }
    // This function serves the other kinds too, where somebody in this slot number isn't a leader
    // of two players. So the slot being filled isn't enough: the draft must also hold it fixed.
    const DeckCharacter& ofBoth = draft.at(Deck::MULTI_BATTLE_LEADER);
    if (ofBoth && draft.isFixed(Deck::MULTI_BATTLE_LEADER)) {
        CrewParts::addText(board,
                           MstCoopLeaderSkillModel::loadCoopLeaderSkillDescription(
                               ofBoth->getCoopAttribute(), ofBoth->coopLeaderSkillLevel),
                           rzlayout::multi_quest_event_deck_edit_scene::
                               FIGHT_TOGETHER_CAPTAIN_SKILL_SLIDE_TEXT_SHUFFLE,
                           origin, texts);
    }
    CrewParts::slideTogether(texts);
    return board;
}

// ---- crews for two ------------------------------------------------------------------------------

// Without the marks of other crews' lists, which tell of events that don't count for two.
void prepareBoxForTwo(const CrewVisit& visit, size_t page, const CrewDraft& draft, int place,
                      BoxUse& use) {
    // Has to come first, since the lines below overwrite what it sets. The other way round, the
    // event's light and boosts would come back.
    prepareBox(visit, page, draft, place, use);
    use.light = BoxLight::Nobody;
    use.context.boosts = IconBoosts::NONE;
    // The leader gets his own sort order and origin of the visit. Supporters keep the order that
    // prepareBox() gave them, as their places have other numbers.
    if (place == Deck::MULTI_BATTLE_LEADER) {
        use.adjust = [](SortFilterCondition& condition) {
            condition.sortOrder = SORT_ORDER_COOP_UNLOCKED;
        };
        use.visit.from = CharacterVisit::From::Coop;
    }
}

// Here two places must stay filled, the captain's and that of the leader of both players.
bool canBeEmptiedForTwo(const CrewDraft&, int place) {
    return place != Deck::CAPTAIN && place != Deck::MULTI_BATTLE_LEADER;
}

// The captain who leads both players isn't picked with the others.
const rzlayout::Layout& getStripPlaceForTwo(int place) {
    // Closes the gap the leader leaves, so that places after his move up by one. If his slot were
    // 1, the places 0, 2 and 3 would stand at 0, 1 and 2 of the strip.
    return getStripPlace(place > Deck::MULTI_BATTLE_LEADER ? place - 1 : place);
}

// ---- the way out --------------------------------------------------------------------------------

template <DECK_TYPE TYPE>
std::optional<CrewRefusal> findRefusal(const CrewVisit& visit, size_t page, bool isConfirmed) {
    // Without a value the crews raise no objection. A refusal names the page it concerns and how
    // to build its popup, which is made later, so the ids are copied into that function.
    if (crews<TYPE>().getTrialDeckData()) {
        return std::nullopt;  // lent, and not to be saved
    }
    // A character used twice is a warning: the popup gets a way to leave as well as one to stay,
    // and once isConfirmed is set the check is skipped. The next check doesn't look at
    // isConfirmed, so confirming doesn't get round it.
    if (visit.forbidsTwice && !isConfirmed) {
        if (const auto ids = getDuplicationMapGameDecksCharacterIds(); !ids.empty()) {
            return CrewRefusal{page, [ids](auto stay, auto leave, bool) {
                                   return UtilityForPopup::createMapGameDeckDuplicationErrorPopup(
                                       ids, leave, stay, ScreenPopups::BUTTON_PRIORITY);
                               }};
        }
    }
    // Looks through the crews of this type and names the faulty one, which may be another page
    // than the one shown. The popup has just an OK that stays; leadsBack merely picks the message.
    if (const auto faulty = findDeckWithFault(crews<TYPE>(), DeckFault::StackableCharacter)) {
        return CrewRefusal{
            *faulty, [](auto stay, auto, bool leadsBack) {
                return UtilityForPopup::createNoTitleLabelOnlyOKPopup(
                    leadsBack ? rzresource::dockyard::INVALID_DECK_ERROR : text::INVALID_DECK_ERROR,
                    stay, ScreenPopups::BUTTON_PRIORITY);
            }};
    }
    return std::nullopt;
}

std::optional<CrewRefusal> findRefusalForTwo(const CrewVisit& visit, size_t page,
                                             bool isConfirmed) {
    // Checked before the general reasons, and so even for lent crews, which findRefusal() lets
    // pass at once. Confirming doesn't help here either.
    if (const auto faulty =
            findDeckWithFault(crews<DECK_TYPE_MULTI_QUEST_EVENT>(), DeckFault::BannedCharacter)) {
        return CrewRefusal{
            *faulty, [](auto stay, auto, bool) {
                return UtilityForPopup::createNoTitleLabelOnlyOKPopup(
                    rzresource::multi_quest_event_deck::CONTAINS_BANNED_CHARACTER_MESSAGE, stay,
                    ScreenPopups::BUTTON_PRIORITY);
            }};
    }
    return findRefusal<DECK_TYPE_MULTI_QUEST_EVENT>(visit, page, isConfirmed);
}

template <DECK_TYPE TYPE>
void save(size_t activePage, RZHttpAgent& agent, AsyncCallback done) {
    // The page has to become the active crew before saving, so that the managers' state is
    // complete when saveDecks() starts.
    crews<TYPE>().setActiveDeckNo(activePage);
    crews<TYPE>().saveDecks(agent, std::move(done));
}

// ---- the table ----------------------------------------------------------------------------------

template <DECK_TYPE TYPE>
CrewKind create(const rzresource::StringResource& title, const UtilityForScene::TitleLook& look,
                void (*addButtons)(CrewEditor&), void (*turned)(CrewEditor&)) {
    // Gives what the kinds have in common. Differences are passed in as arguments, or set
    // afterwards as kind() does for crews for two. addButtons and turned may be null, so whoever
    // calls them has to check.
    return {
        .title = title,
        .boxTitle = TYPE == DECK_TYPE_MULTI_QUEST_EVENT ? nullptr : &text::SCENE_TITLE,
        .look = look,
        .frame = rzlayout::deck_edit_scene::DECK_FRAME,
        .arrows = {&rzlayout::deck_edit_scene::LEFT_ARROW, &rzlayout::deck_edit_scene::RIGHT_ARROW},
        .count = [] { return crews<TYPE>().getDeckCount(); },
        .getActive = [] { return crews<TYPE>().getActiveDeckNo(); },
        .createPage = [](CrewEditor& editor, size_t page) -> CrewPage* {
            return QuestCrewPage::create(editor, crews<TYPE>(), page);
        },
        .addButtons = addButtons,
        .turned = turned,
        .showHelp = QuestCrewGuides::showHelp,
        .open = [](const CrewVisit&, size_t page) -> std::unique_ptr<CrewDraft> {
            return std::make_unique<DeckDraft>(crews<TYPE>(), page);
        },
        .prepareBox = prepareBox,
        .canBeEmptied = canBeEmptied,
        .getStripPlace = getStripPlace,
        .strip = {rzlayout::character_multi_select::SELECT_BACKGROUND,
                  rzlayout::character_multi_select::OK_BUTTON,
                  rzlayout::character_multi_select::CLEAR_BUTTON},
        .reorderButton = rzlayout::deck_edit_scene::POSITION_CHANGE_BUTTON_ON,
        .createMember = createMember,
        .createOrderInfo = createCaptainSkill,
        .findRefusal = findRefusal<TYPE>,
        .save = save<TYPE>,
    };
}

// The board's first crew is for whoever waits at its end, the second one for the intruder.
void addBosses(CrewVisit& visit) {
    // The visit may be a copy from showOtherKind() that still has the bosses of the kind before.
    // They are cleared first so that the early returns leave none behind.
    visit.bosses.clear();
    visit.forbidsTwice = false;
    if (visit.kind != &QuestCrews::kind(DECK_TYPE_MAP_GAME)) {
        return;
    }
    // A board that has been started decides the area. If there is none, or its area isn't found,
    // the last area of the league is taken; if the league has no areas, the visit stays without
    // bosses.
    std::optional<BoardArea> area;
    if (BoardRecord& record = BoardRecord::getInstance(); record.exists()) {
        area = BoardAreas::find(record.play().mapGameId);
    }
    if (!area) {
        auto areas = BoardAreas::ofLeague(MapGameEventDataManager::getInstance().getDeckLeagueId());
        if (areas.empty()) {
            return;
        }
        area = std::move(areas.back());
    }
    const auto add = [&visit](const BoardBoss& boss) {
        visit.bosses.push_back({.kind = boss.isIntruder ? CrewBoss::Intruder : CrewBoss::LastBoss,
                                .characterId = static_cast<int>(boss.characterId),
                                .attribute = static_cast<int>(boss.trademarkId),
                                .questId = static_cast<int>(boss.questId)});
    };
    // The order of these two calls matters, as a page finds its boss by its number: the last boss
    // goes to page 0 and the intruder after him.
    if (const BoardBoss* const last = area->lastBoss()) {
        add(*last);
    }
    if (area->intruder) {
        add(*area->intruder);
    }
    // Set only once an area is known, so without one the rule against using a character twice is
    // off.
    visit.forbidsTwice = area->row.usedCharacterLimit;
}

}  // namespace

// The tables are static, made at the first call and then kept, so their addresses stay the same.
// Comparisons such as visit.kind == &kind(type) depend on that; a copied table would count as
// another kind.
const CrewKind& QuestCrews::kind(DECK_TYPE type) {
    static const CrewKind usual = create<DECK_TYPE_NORMAL>(
        text::SCENE_TITLE, {.backButton = common::TITLE_ADVENTURE_BACK_BUTTON},
        addButtonsOfUsualCrews, updateCombinations);
    static const CrewKind board = create<DECK_TYPE_MAP_GAME>(
        text::MAPGAME_SCENE_TITLE, {common::TITLE_LABEL_BLUE}, addButtonsOfBoard, nullptr);
    // Its title is long, and the help button stands beside it.
    static const CrewKind raid =
        create<DECK_TYPE_VINCLA>(text::VINCLA_BATTLE_SCENE_TITLE,
                                 {common::TITLE_LABEL_VINCLA, UtilityForScene::title::MINIMINI},
                                 QuestCrewGuides::begin, nullptr);
    // Starts from the common table and replaces what differs for two players. There are no buttons
    // beside the title and no help, and a wrapper adds the check for banned characters to the
    // general ones.
    static const CrewKind forTwo = [] {
        CrewKind kind = create<DECK_TYPE_MULTI_QUEST_EVENT>(
            rzresource::multi_quest_event_deck::MULTI_QUEST_DECK_SCENE_TITLE, {common::TITLE_LABEL},
            nullptr, nullptr);
        kind.showHelp = nullptr;
        kind.prepareBox = prepareBoxForTwo;
        kind.canBeEmptied = canBeEmptiedForTwo;
        kind.getStripPlace = getStripPlaceForTwo;
        kind.findRefusal = findRefusalForTwo;
        return kind;
    }();
    switch (type) {
    case DECK_TYPE_MAP_GAME: return board;
    case DECK_TYPE_VINCLA: return raid;
    case DECK_TYPE_MULTI_QUEST_EVENT: return forTwo;
    // Types without a table of their own are treated as usual crews.
    default: return usual;
    }
}

CrewVisit QuestCrews::visitOf(const Quest::QuestChoice& choice, size_t page) {
    const Quest::QuestKind& quest = Quest::kindOf(choice.areaId);
    // The choice carries the type as a plain number, so it is cast back before the table is looked
    // up.
    CrewVisit visit{.kind = &kind(static_cast<DECK_TYPE>(choice.deckType)),
                    .page = page,
                    .header = quest.header,
                    // On a voyage the button that leads on takes the footer's place.
                    .hasFooter = quest.hasFooter && !MstAreaModel::isVoyageArea(choice.areaId),
                    .quest = choice,
                    .isOnTrail = quest.boosts == EventCharacterBoosts::Event::Trail};
    // Reads visit.kind, so it has to follow the initialisation above. It lists bosses for crews of
    // the board only; a raid gets none from here.
    addBosses(visit);
    return visit;
}

// There is no quest and no page in this visit, so neither may be taken for granted by code that
// gets it.
CrewVisit QuestCrews::visitOfBoard() {
    CrewVisit visit{
        .kind = &kind(DECK_TYPE_MAP_GAME), .header = HEADER_MAP_GAME, .hasFooter = false};
    addBosses(visit);
    return visit;
}

// For opening the editor at one particular crew. The board starts from its full visit with header
// and bosses, the other types from a bare one.
CrewVisit QuestCrews::visitToMend(DECK_TYPE type, size_t page) {
    CrewVisit visit = type == DECK_TYPE_MAP_GAME ? visitOfBoard() : CrewVisit{.kind = &kind(type)};
    if (type == DECK_TYPE_VINCLA) {
        visit.hasFooter = false;
        // Raid bosses come from the event running now. Without one the list stays empty, and the
        // pages show that nobody waits.
        if (const auto event =
                VinclaBattleEventDataManager::getInstance().displayableEvents.current()) {
            visit.bosses = listRaidBosses(static_cast<int>(event->serverId), nullptr);
        }
    }
    visit.page = page;
    visit.createBack = LastPlace::create;
    return visit;
}

// The option is the one showOtherKind() sets, so the board opens with the kind the player switched
// to last.
DECK_TYPE QuestCrews::typeForBoard() {
    return PlayerOptions::hasBoardCrews() ? DECK_TYPE_MAP_GAME : DECK_TYPE_NORMAL;
}

void QuestCrews::showOtherKind(CrewEditor& editor) {
    // The switch is handed to leave() and runs when that lets the player go, not at once.
    editor.leave([&editor] {
        // A copy, because the editor and its visit are about to be replaced. It keeps the quest
        // and the header, so the new editor serves the same purpose.
        CrewVisit other = editor.getVisit();
        const bool wasUsual = other.kind == &kind(DECK_TYPE_NORMAL);
        PlayerOptions::hasBoardCrews.set(wasUsual);
        other.kind = &kind(wasUsual ? DECK_TYPE_MAP_GAME : DECK_TYPE_NORMAL);
        // A page number of one kind says nothing about the other, so it is dropped. Only from
        // usual crews to those of the board is there a better guess, the position of the quest's
        // boss: with position 1 the second crew opens.
        other.page.reset();
        if (wasUsual && other.quest) {
            other.page = other.quest->mapGameBossPosition;
        }
        // Follows the change of kind, which decides whether there are bosses. Going back to usual
        // crews clears them.
        addBosses(other);
        editor.replaceScene(new CrewEditor(std::move(other)));
    });
}

void QuestCrews::showDetails(CrewEditor& editor, DeckManager& crews, size_t number, int place) {
    const Deck& crew = crews.getDeck(number);
    const bool isSupporter = place >= CrewDraft::SUPPORTERS;
    // Kept as a copy for the rest of the function. For a supporter the place is first turned back
    // into a slot.
    const DeckCharacter character =
        isSupporter ? crew.getSupportCharacterData(place - CrewDraft::SUPPORTERS)
                    : crew.getCharacterData(place);
    // An empty place does nothing and makes no sound.
    if (!character) {
        return;
    }
    const CrewVisit& from = editor.getVisit();
    CharacterVisit visit = CharacterVisit::inCrew(crews.getType(), number);
    visit.header = from.header;
    // This can take the permission away but not grant it: inCrew() has to allow it, and the visit
    // must be neither on the trail nor under a special header.
    visit.canGrow = visit.canGrow && !from.isOnTrail && from.header == HEADER_NORMAL;
    visit.opensSupport = isSupporter;
    // Affects members of crews for two other than the leader, and supporters as well, since their
    // places have numbers of their own.
    if (crews.getType() == DECK_TYPE_MULTI_QUEST_EVENT && place != Deck::MULTI_BATTLE_LEADER) {
        visit.from = CharacterVisit::From::Quests;
    }
    SoundManager::playTapSE();
    visit.of(*character).open(editor);
}

// Opens the editor on the usual crews without a quest or a page; the way back leads to the last
// place.
CrewEditScene::CrewEditScene()
    : CrewEditor({.kind = &QuestCrews::kind(DECK_TYPE_NORMAL), .createBack = LastPlace::create}) {}
