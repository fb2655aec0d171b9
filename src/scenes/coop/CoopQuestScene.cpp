/*
 * Lets the player pick a quest on one of two pages, the main quests or those of the events, and
 * leads him to the rooms for it. initAppearance() reads the quests and loads the pictures of their
 * characters, and build() sets up the screen when these have come. show() turns a page into
 * m_rows, which the list then asks for by index, both to draw a row and to handle a tap. A chosen
 * quest passes the checks in choose(), and the crews are saved on the server before the next scene
 * opens.
 */
#include "scenes/coop/CoopQuestScene.h"

#include <algorithm>
#include <set>

#include "data/coop/CoopEvent.h"
#include "data/deck/DeckManager.h"
#include "data/errand/ErrandBook.h"
#include "data/user/UserStaminaChecker.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "scenes/coop/CoopErrandBalloon.h"
#include "scenes/coop/CoopHeader.h"
#include "scenes/coop/CoopRoomsScene.h"
#include "scenes/map/QuestInformationLayer.h"
#include "sound/SoundManager.h"
#include "text/multi_quest_event_top.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/coop/CoopParts.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/scene/AskServer.h"
#include "ui/social/PlateRow.h"
#include "ui/social/RowList.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/CCMask.h"
#include "ui/widgets/RZCommonButton.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

// Whether the player last chose the page of events; remembered until the game ends.
bool g_wasAtEvents = false;

// Above the button for the missions.
const engine::Rect kListArea{4, 115, 302, 259};
constexpr engine::Size kRowSize{300, 76};
// The tag is used on two levels: for the plate within its row, and for the details picture within
// the plate. tapped() goes down through both.
constexpr int kDetails = 1;

struct TabLook {
    float x;
    const char* on;
    const char* off;
};
// Indexed by Page, so the entries must stand in the order of that enum.
constexpr TabLook kTabs[] = {
    {78, "fight_together_quest_tab_normal_on.png", "fight_together_quest_tab_normal.png"},
    {195, "fight_together_quest_tab_event_on.png", "fight_together_quest_tab_event.png"}};
constexpr float kTabHeight = 393;

Node* createFigure(int characterId) {
    constexpr engine::Point kInMask{-33, 0};
    constexpr float kScale = 0.5f;
    Node* const figure = CCMask::createFromCorner(
        "fight_together_mask_chara_quest_event.png",
        UtilityForCharacter::getCharacterLiteSkillFilename(characterId), kInMask, kScale, {0, 0});
    // An empty node stands in when the masked picture can't be made, so the caller always has
    // something to add.
    return figure ? figure : Node::create();
}

const char* signOf(const CoopQuest& quest) {
    // Null for any other mark, and the plate then carries no sign.
    return quest.mark == CoopQuest::Mark::New       ? "areamap_info_box_icon_new.png"
           : quest.mark == CoopQuest::Mark::Cleared ? "areamap_info_box_icon_clear.png"
                                                    : nullptr;
}

// A plate with all that the quest costs and brings.
Node* createPlate(const CoopQuest& quest) {
    constexpr int kFont = RZLabelAtlas::FONT_TYPE_NUMBER_14_3;
    constexpr float kStones = 38;
    const bool isOfEvent = quest.isOfEvent;
    Sprite* plate = safeCreateForCCSprite(isOfEvent ? "fight_together_base_quest_event.png"
                                                    : "fight_together_base_quest.png");
    const engine::Size size = plate->getContentSize();
    if (isOfEvent) {
        addChildAt(plate, createFigure(quest.displayCharacterId), {8, 6}, {0, 0});
        addChildAt(plate,
                   safeCreateForCCSprite("fight_together_difficulty_quest_event_" +
                                         std::to_string(quest.info.difficulty) + ".png"),
                   {85, 5}, {0, 0});
        CoopParts::addLine(plate, quest.info.questTitle, {12, 50, 168, 18});
    } else {
        // The number is filled up with zeros to three digits: 7 gives "007" and 42 gives "042".
        // From 1000 on, min() keeps the count of zeros at 0, where a plain 3 - size would wrap
        // round, as size_t has no negative values.
        const std::string number = std::to_string(quest.info.iconColorId);
        addChildAt(plate,
                   safeCreateForCCSprite("fight_together_quest_banner_" +
                                         std::string(3 - std::min<size_t>(3, number.size()), '0') +
                                         number + ".png"),
                   {5, 4}, {0, 0});
    }
    CoopParts::addNumber(plate, std::to_string(quest.info.battleNum), kFont, 190, 216, 34);
    CoopParts::addNumber(plate, std::to_string(quest.info.getStamina()), kFont, 190, 216, 15);
    Sprite* stone = safeCreateForCCSprite(CoopEvent::getInstance().stoneIcon());
    stone->setScale(0.7f);
    addChildAt(plate, stone, {isOfEvent ? 236.f : 231.f, kStones});
    // The font has its own signs for "*" and "-".
    RZLabelAtlas* const count = RZLabelAtlas::create("*" + std::to_string(quest.stones) + "-",
                                                     RZLabelAtlas::FONT_TYPE_HEADER_NUMBER);
    addChildAt(plate, count, {isOfEvent ? 242.f : 237.f, kStones}, {0, 0.5f});
    Sprite* details = safeCreateForCCSprite("event_stone_openquest_btn_detail.png");
    addChildAt(plate, details, {250, 19}, {0.5f, 0.5f}, kDetails);
    // A locked quest gets the cover and no sign, even if it has a mark. The cover is stretched to
    // the height of its plate, as the two kinds of plate have different pictures.
    if (!quest.isOpen) {
        Sprite* cover = safeCreateForCCSprite("fight_together_cover_quest_locked.png");
        cover->setScaleY(size.height / cover->getContentSize().height);
        addChildAt(plate, cover, {size.width / 2, size.height / 2});
    } else if (const char* const sign = signOf(quest)) {
        addChildAt(plate, safeCreateForCCSprite(sign), {4, size.height - 6}, {0, 0.5f});
    }
    return plate;
}

}  // namespace

void CoopQuestScene::initAppearance() {
    SoundManager::fadeOutAndPlayBGM("coop_adventures_top.awb");
    m_quests = CoopQuests::read(CoopEvent::getInstance(), Clock::wallSeconds());
    // The set keeps each character once, though several quests may show the same one. Quests on
    // the main page add none, so a plate that draws a figure has its picture loaded only if the
    // quest is in a group.
    std::set<int64_t> characters;
    for (const CoopQuestGroup& group : m_quests.groups) {
        for (const CoopQuest& quest : group.quests) {
            characters.insert(quest.displayCharacterId);
        }
    }
    addFrame();
    // The screen has only its frame until build() runs. The header, the list and the back key come
    // there, so nothing before that may use m_header or m_list.
    loadResources(this, m_resources, RESOURCE_CHARACTERS, {characters.begin(), characters.end()},
                  {this, &CoopQuestScene::build});
}

void CoopQuestScene::build() {
    getCommonMenu()->setDayChangeChecked(true);
    m_header = CoopHeader::create(*this, rzresource::multi_quest_event_top::HEADER_TITLE,
                                  [this] { backButtonCallback(); });
    getBaseLayer()->addChild(m_header, 4);
    CoopParts::addButton(getBaseLayer(), "fight_together_btn_deck_edit.png", {318, kTabHeight},
                         {1, 0.5f}, [this] {
                             if (!isBusy()) {
                                 SoundManager::playTapSE();
                                 editCrews();
                             }
                         });
    // Both callbacks look up m_rows at the moment they are called, so the list must never be shown
    // more rows than m_rows holds.
    m_list = RowList::create(
        {.area = kListArea,
         .rowSize = kRowSize,
         .gap = 3,
         .createRow = [this](size_t index) { return createRow(m_rows[index]); },
         .tapped = [this](size_t index, Node& row,
                          const Point& place) { tapped(m_rows[index], row, place); }});
    getBaseLayer()->addChild(m_list, 1);
    addErrands();
    const Page last = g_wasAtEvents ? EVENTS : MAIN;
    const Page other = g_wasAtEvents ? MAIN : EVENTS;
    // Opens the page that was chosen last, unless it is empty and the other is not. If events were
    // chosen last but there are no groups now, the main page comes up; if both are empty, it stays
    // with the last one.
    show(isEmpty(last) && !isEmpty(other) ? other : last);
    startFade(3);
    m_isBackKeyEnabled = true;
}

bool CoopQuestScene::isEmpty(Page page) const {
    return page == MAIN ? m_quests.main.empty() : m_quests.groups.empty();
}

void CoopQuestScene::addTabs() {
    // Built anew at each change of page, because the look of each tab, the cursor and the sign for
    // new groups all depend on the state at that moment.
    if (m_tabs) {
        m_tabs->removeFromParent();
    }
    m_tabs = Node::create();
    getBaseLayer()->addChild(m_tabs, 2);
    addChildAt(m_tabs, safeCreateForCCSprite("fight_together_quest_tab_bg.png"), {148, 404});
    for (const Page page : {MAIN, EVENTS}) {
        const TabLook& look = kTabs[page];
        RZCommonButton* tab =
            CoopParts::addButton(m_tabs, page == m_page ? look.on : look.off, {look.x, kTabHeight},
                                 {0.5f, 0.5f}, [this, page] {
                                     if (page != m_page && !isBusy()) {
                                         SoundManager::playTapSE();
                                         // Only a tap is remembered. When build() falls back to
                                         // the other page because this one is empty, the player's
                                         // choice stays as it was.
                                         g_wasAtEvents = page == EVENTS;
                                         if (page == EVENTS) {
                                             // The tap takes the sign off.
                                             m_quests.noteSeen();
                                         }
                                         show(page);
                                     }
                                 });
        // The tab of an empty page can't be used, so a tap never leads to a list without rows.
        CoopParts::setUsable(tab, !isEmpty(page));
    }
    addChildAt(m_tabs, safeCreateForCCSprite("fight_together_quest_cursor_tab.png"),
               {kTabs[m_page].x, kTabHeight - 1});
    if (m_quests.hasNewGroup()) {
        if (RZSSPlayer* sign = RZSSPlayer::create("worldmap_special_pop_new.ssd", 0)) {
            addChildAt(m_tabs, sign, {kTabs[EVENTS].x, kTabHeight + 10});
        }
    }
}

void CoopQuestScene::show(Page page) {
    m_page = page;
    // The rows point into m_quests and don't own their quests. The lists in m_quests must
    // therefore not be changed or moved while m_rows is in use.
    m_rows.clear();
    if (page == MAIN) {
        for (const CoopQuest& quest : m_quests.main) {
            m_rows.push_back({.quest = &quest});
        }
    } else {
        for (const CoopQuestGroup& group : m_quests.groups) {
            // A banner is a row of its own, ahead of its quests: two groups with 2 and 1 quests
            // make 1 + 2 + 1 + 1 = 5 rows.
            m_rows.push_back({.banner = group.banner});
            for (const CoopQuest& quest : group.quests) {
                m_rows.push_back({.quest = &quest});
            }
        }
    }
    addTabs();
    // This comes after addTabs(), so a player who lands on the events without a tap still sees the
    // sign, though the groups are noted as seen. After a tap they have already been noted, and the
    // tabs are drawn without it.
    if (page == EVENTS && m_quests.hasNewGroup()) {
        m_quests.noteSeen();
    }
    // Last, as the list draws its rows from m_rows.
    m_list->show(m_rows.size());
}

Node* CoopQuestScene::createRow(const Row& row) const {
    Node* place = Node::create();
    place->setContentSize(kRowSize);
    // A row without a quest is a banner. Either picture gets the tag, but tapped() turns banners
    // away before it looks for the plate.
    addChildAt(place, row.quest ? createPlate(*row.quest) : safeCreateForCCSprite(row.banner),
               {kRowSize.width / 2, kRowSize.height / 2}, {0.5f, 0.5f}, kDetails);
    return place;
}

// ---- what is tapped -----------------------------------------------------------------------------

void CoopQuestScene::tapped(const Row& row, Node& node, const Point& place) {
    // Banners and locked quests take no taps, not even on the details picture, and make no sound.
    if (!row.quest || !row.quest->isOpen || isBusy()) {
        return;
    }
    const Node* const plate = node.getChildByTag(kDetails);
    SoundManager::playTapSE();
    // The plate is one row to the list, so the point of the touch decides: on the details picture
    // it opens the information, anywhere else it chooses the quest.
    if (PlateRow::isOn(plate->getChildByTag(kDetails), place)) {
        popups().add(QuestInformationLayer::createForTwo(*this, row.quest->info, true));
    } else {
        choose(row.quest->info);
    }
}

void CoopQuestScene::choose(const QuestInfo& quest) {
    const int needed = quest.getStamina();
    // Stamina is checked before anything else. No callback is passed to offerStamina(), so after
    // recovering the player has to tap the quest again.
    if (!UserStaminaChecker().check(needed)) {
        m_header->offerStamina(needed);
    } else if (isEventRunning() && areCrewsReady()) {
        saveCrews(quest);
    }
}

// The partner sees, and fights beside, what the server has.
void CoopQuestScene::saveCrews(const QuestInfo& quest) {
    const auto request = [](RZHttpAgent& agent, AsyncCallback done) {
        DeckManager::getInstance(DECK_TYPE_MULTI_QUEST_EVENT).saveDecks(agent, std::move(done));
    };
    // The quest is copied into the callback, because the answer comes after this method has
    // returned. Only success opens the rooms; any other result goes to hasLeftAfter() and this
    // method opens nothing.
    askServer(this, request, [this, quest](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            topScene(new CoopRoomsScene(quest));
        } else {
            hasLeftAfter(result);
        }
    });
}

void CoopQuestScene::addErrands() {
    constexpr Point kButton{318, 83};
    CoopParts::addButton(getBaseLayer(), "fight_together_btn_mission.png", kButton, {1, 0.5f},
                         [this] {
                             if (!isBusy()) {
                                 SoundManager::playTapSE();
                                 openErrands();
                             }
                         });
    getBaseLayer()->addChild(CoopErrandBalloon::create(), 3);
}

std::function<RZSceneBase*()> CoopQuestScene::getWayBack() const {
    // Captures nothing, so it can be called after this scene is gone. The new scene reads the
    // quests afresh and finds its page through g_wasAtEvents.
    return [] { return new CoopQuestScene(); };
}

void CoopQuestScene::backButtonPressed() {
    SoundManager::playTapSE();
    goToTop();
}
