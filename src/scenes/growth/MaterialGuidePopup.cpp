/*
 * Builds a popup that names a topic and lists the places where it can be had, each on a plate with
 * a button or the reason why it is closed. show reads the guide, drops quests in an unknown state
 * and collects the tappable buttons; a table in kindOf supplies the titles, pictures, opening
 * tests and ways that the rest works from. A tap closes the popup, tests the place again and then
 * either leaves for another scene or shows a notice. The places are held in a shared vector, as
 * the taps come after show has returned.
 */
#include "scenes/growth/MaterialGuidePopup.h"

#include <array>

#include "data/arena/ArenaSeason.h"
#include "data/arena/ArenaShopLesson.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/character/CharacterDataFactory.h"
#include "data/gacha/OfferedGasha.h"
#include "data/raid/VinclaBattleEventDataManager.h"
#include "data/user/Login.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "db/models/master/character/MstMaterialGuideModel.h"
#include "db/models/master/shop/MstGashaModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/growth/MaterialGuideData.h"
#include "sound/SoundManager.h"
#include "text/material_guide.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/area_map.h"
#include "ui/layout/material_guide.h"
#include "ui/layout/tobble_errand.h"
#include "ui/popup/Popup.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/WaysOut.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::material_guide;
using engine::Node;
using engine::Sprite;
using Place = MaterialGuideData;
using rzlayout::Layout;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
namespace text = rzresource::material_guide;

namespace MaterialGuidePopup {
namespace {

constexpr float kWidth = 245;

using Unlock = MstUnlockLevelModel;
using Model = MstMaterialGuideMaterialModel;

bool isUnlocked(Unlock::UNLOCK_CATEGORY category) {
    return TutorialContentLockUtility::isUnlockContentCategory(category);
}

bool isArenaOpen() {
    using State = ArenaSeason::State;
    const State state = ArenaSeason::getInstance().getState();
    // Counting is open as well as Matches; any other state closes the arena.
    return state == State::Matches || state == State::Counting;
}

// Reads friendGashaGuideData untested, so it may be asked of friend gacha places alone; the table
// in kindOf sees to that. The place is open while its id is among the current gachas at server
// time.
bool isFriendGachaOpen(const Place& place) {
    const auto gachas = MstGashaModel::createCurrentFriendGashas(true, Login::getServerTime());
    return std::ranges::any_of(gachas, [&place](const MstGashaModel& gacha) {
        return gacha.uniqueId == place.friendGashaGuideData->friendshipGachaId;
    });
}

// ---- the places ----

struct Kind {
    Place::TRANSITION_TYPE type;
    const rzresource::StringResource* title;  // null for a name of its own
    // Null for a quest, whose icon createQuestIcon draws from its own data.
    const Layout* icon;
    const Layout& open;
    const Layout& closed;
    // What must be unlocked first; 0 for nothing.
    Unlock::UNLOCK_CATEGORY lock;
    bool (*isOpen)(const Place& place);
    WayOut way;
    // Chooses in leave between topScene and pushScene.
    bool isTop;
};

// Finds the fixed traits of a place by its type. The result of the search is dereferenced
// untested, so a new TRANSITION_TYPE needs a row here first. The table is static, which keeps the
// returned reference valid after the call.
const Kind& kindOf(const Place& place) {
    constexpr auto kNone = Unlock::UNLOCK_CATEGORY_NONE;
    static const auto always = [](const Place&) { return true; };
    static const Kind kKinds[] = {
        {Place::TRANSITION_TYPE_PRIZE_EXCHANGE, &text::BUTTON_ITEM_EXCHANGE, &EXCHANGE_ICON,
         EXCHANGE_BUTTON_ACTIVE, EXCHANGE_BUTTON_DEACTIVE, kNone, always, WayOut::ItemExchange,
         false},
        {Place::TRANSITION_TYPE_FRIEND_GASHA, nullptr, &FRIEND_GASHA_ICON,
         FRIEND_GASHA_BUTTON_ACTIVE, FRIEND_GASHA_BUTTON_DEACTIVE, kNone, isFriendGachaOpen,
         WayOut::Gacha, true},
        {Place::TRANSITION_TYPE_MAP_GAME, &text::BUTTON_MAP_GAME, &MAP_GAME_ICON,
         CHALLENGE_BUTTON_ACTIVE, CHALLENGE_BUTTON_DEACTIVE, Unlock::UNLOCK_CATEGORY_MAP_GAME,
         [](const Place&) { return MapGameEventDataManager::getInstance().isEventActive(); },
         WayOut::BoardGame, true},
        {Place::TRANSITION_TYPE_MAP_GAME_EXCHANGE, &text::BUTTON_TREASURE_TICKET_EXCHANGE,
         &TREASURE_TICKET_EXCHANGE_ICON, EXCHANGE_BUTTON_ACTIVE, EXCHANGE_BUTTON_DEACTIVE,
         Unlock::UNLOCK_CATEGORY_MAP_GAME, always, WayOut::TreasureStore, false},
        {Place::TRANSITION_TYPE_VINCLA_BATTLE, &text::BUTTON_VINCLA_BATTLE, &VINCLA_ICON,
         CHALLENGE_BUTTON_ACTIVE, CHALLENGE_BUTTON_DEACTIVE, Unlock::UNLOCK_CATEGORY_VINCLA_BATTLE,
         [](const Place&) { return VinclaBattleEventDataManager::getInstance().isEventActive(); },
         WayOut::AllianceRaid, true},
        {Place::TRANSITION_TYPE_ZUROVEZ_ERARO, &text::BUTTON_ZUROVEZ_ERARO, &ZUROVEZ_ERARO_ICON,
         CHALLENGE_BUTTON_ACTIVE, CHALLENGE_BUTTON_DEACTIVE, Unlock::UNLOCK_CATEGORY_ZUROVEZ_ERARO,
         [](const Place&) { return isArenaOpen(); }, WayOut::Arena, true},
        {Place::TRANSITION_TYPE_ZUROVEZ_ERARO_SHOP, &text::BUTTON_ZUROVEZ_ERARO_SHOP,
         &ZUROVEZ_ERARO_SHOP_ICON, EXCHANGE_BUTTON_ACTIVE, EXCHANGE_BUTTON_DEACTIVE, kNone,
         [](const Place&) { return !isArenaShopLessonDue(); }, WayOut::ArenaShop, false},
        {Place::TRANSITION_TYPE_QUEST, nullptr, nullptr, CHALLENGE_BUTTON_ACTIVE,
         CHALLENGE_BUTTON_DEACTIVE, kNone,
         [](const Place& place) {
             return place.questGuideData->isChallengeableForButtonSelected();
         },
         WayOut::QuestMap, true},
    };
    return *std::ranges::find(kKinds, place.transitionType, &Kind::type);
}

bool isOpen(const Place& place) {
    const Kind& kind = kindOf(place);
    // The lock comes first, so a locked map game isn't asked whether its event is active.
    return (kind.lock == Unlock::UNLOCK_CATEGORY_NONE || isUnlocked(kind.lock)) &&
           kind.isOpen(place);
}

// Meant for a place that isOpen has refused: it works out which of the tests failed. With the map
// game unlocked but no event active, for example, the answer is REASON_OUT_OF_PERIOD, and while it
// is locked REASON_NOT_OPENED_CONDITION.
std::string getReason(const Place& place) {
    const Kind& kind = kindOf(place);
    if (place.questGuideData) {
        switch (place.questGuideData->challengeState) {
        case CHALLENGE_STATE_RELEASES_USED: return text::REASON_RELEASE_LIMIT_OVER;
        case CHALLENGE_STATE_CLEAR_LIMIT: return text::REASON_CLEAR_LIMIT_OVER;
        case CHALLENGE_STATE_LOCKED: return text::REASON_NOT_OPENED_CONDITION;
        default: return text::REASON_OUT_OF_PERIOD;
        }
    }
    // The arena shop has no lock in the table; what closes it is a lesson still due, which counts
    // as a condition and not as a period.
    return kind.way == WayOut::ArenaShop ||
                   (kind.lock != Unlock::UNLOCK_CATEGORY_NONE && !isUnlocked(kind.lock))
               ? text::REASON_NOT_OPENED_CONDITION
               : text::REASON_OUT_OF_PERIOD;
}

std::string getTitle(const Place& place) {
    const Kind& kind = kindOf(place);
    // Two kinds have no title in the table, quests and friend gachas, so the last branch can rely
    // on friendGashaGuideData.
    return kind.title             ? kind.title->get()
           : place.questGuideData ? place.questGuideData->displayName
                                  : place.friendGashaGuideData->displayName;
}

Node* createQuestIcon(const QuestGuideData& quest) {
    using engine::Point;
    Node* icon = safeCreateForCCSprite(quest.tipImageFileName);
    // Anything but a plain quest gets its picture shrunk to 0.8 and tilted between a base and a
    // cover. The base then becomes the icon, so that the mark further down goes on the whole.
    if (quest.kind != QuestGuideData::KIND_QUEST) {
        Node* base = safeCreateForCCSprite("eventgroup_event_base.png");
        const engine::Size size = base->getContentSize();
        icon->setScale(0.8f);
        icon->setRotation(-13);
        addChildAt(base, icon, {size.width / 2, size.height / 2 + 5});
        addChildAt(base, safeCreateForCCSprite("eventgroup_event_cover.png"), {}, {0, 0});
        icon = base;
    } else if (!quest.inNormalArea) {
        addChildAt(
            icon,
            RZLabelTTF::createNormalFont(std::to_string(quest.stamina), FontCodes::FONT_PATTERN_12),
            Point{38, 12});
    }
    // Untried is tested first and so wins when both are set; a quest of a normal area gets neither
    // mark nor stamina.
    if (!quest.inNormalArea && (quest.untried || quest.cleared)) {
        using namespace rzlayout::area_map;
        const Layout& mark = quest.untried ? QUESTICON_NEW_MARK : QUESTICON_CLEAR_MARK;
        addChildAt(icon, safeCreateForCCSprite(mark.getFilename()),
                   {icon->getContentSize().width / 2, 0});
    }
    return icon;
}

// Sets button when the place is open and otherwise leaves it alone, so the caller must pass it in
// as null.
Node* createPlate(const Place& place, Node*& button) {
    Sprite* plate = safeCreateForCCSprite(QUEST_GUIDE_BG.getFilename());
    const engine::Size size = plate->getContentSize();
    const auto addText = [plate](const std::string& words, int width, const engine::Point& middle,
                                 FontCodes::FONT_PATTERN pattern) {
        RZSlideText* line =
            RZSlideText::create(words, {.width = width, .height = 20, .pattern = pattern});
        addChildAt(plate, line, middle);
        line->startInnerScheduler();
    };
    const Kind& kind = kindOf(place);
    addText(getTitle(place), static_cast<int>(size.width) - 10, {size.width / 2, size.height - 14},
            FontCodes::FONT_PATTERN_12);
    addChildAt(plate,
               kind.icon ? safeCreateForCCSprite(kind.icon->getFilename())
                         : createQuestIcon(*place.questGuideData),
               {1, 3}, {0, 0});
    constexpr engine::Point kButton{128, 29};
    const bool isThere = isOpen(place);
    Node* picture = safeCreateForCCSprite((isThere ? kind.open : kind.closed).getFilename());
    addChildAt(plate, picture, kButton);
    if (isThere) {
        button = picture;
    } else {
        addText(getReason(place), 126, {128, 9}, FontCodes::FONT_PATTERN_11);
    }
    return plate;
}

void leave(RZNormalScene& screen, const Place& place) {
    const Kind& kind = kindOf(place);
    MapGoal goal;
    if (const auto& quest = place.questGuideData) {
        const bool isQuest = quest->kind == QuestGuideData::KIND_QUEST;
        // An event or event group passes -1 here, and its targetId is put into the goal's own
        // field for it below.
        goal = MapGoal::toQuest(quest->areaId, isQuest ? quest->targetId : -1);
        goal.type = MapGoal::TRANSITION_GUIDE;
        goal.isQuestFolderOpen = goal.questId > 0 && MstAreaModel::isSpecialArea(goal.areaId);
        if (!isQuest) {
            (quest->kind == QuestGuideData::KIND_EVENT ? goal.eventId : goal.eventGroupId) =
                quest->targetId;
        }
    }
    if (place.friendGashaGuideData) {
        // The bar opens on that gacha.
        GashaOffers::setLastSeen(place.friendGashaGuideData->friendshipGachaId);
    }
    // WaysOut may give no scene, and then the player stays where he is.
    if (RZSceneBase* const next = WaysOut::create(kind.way, screen, goal)) {
        kind.isTop ? screen.topScene(next) : screen.pushScene(next);
    }
}

// ---- the popup ----

const rzresource::StringResource& titleOf(const Topic& topic) {
    // Indexed by topic.category, so the order is fixed: category 6 gives TITLE_REINFORCE_SKILL.
    // CONTENT is handled apart, and at throws for a category above 10.
    static constexpr std::array kTitles = {
        &text::TITLE_ALL,
        &text::TITLE_REINFORCE_LEVEL,
        &text::TITLE_REINFORCE_OPTION_SKILL,
        &text::TITLE_REINFORCE_SUPPORT_SKILL,
        &text::TITLE_REINFORCE_POTENTIAL_SKILL,
        &text::TITLE_CRELL,
        &text::TITLE_REINFORCE_SKILL,
        &text::TITLE_REINFORCE_STATUS,
        &text::TITLE_REINFORCE_PROFICIENCY,
        &text::TITLE_REINFORCE_PIRATES_SKILL,
        &text::TITLE_REINFORCE_LEVEL_LIMIT_BREAK,
    };
    if (topic.category != CONTENT) {
        return *kTitles.at(topic.category);
    }
    const bool isCharacter = topic.contentType == Model::CONTENT_TYPE_CHARACTER ||
                             topic.contentType == Model::CONTENT_TYPE_SUPER_EVOLUTION_MATERIAL;
    return isCharacter ? text::TITLE_EVOLUTION : text::TITLE_LIMIT_BREAK;
}

void addHead(InfoColumn& column, const Topic& topic) {
    if (topic.category == COINS) {
        column.addPicture(rzlayout::tobble_errand::TOBBLE_ERRAND_BONUS_ICON_CRELL.getFilename(), 2);
        column.addText(text::CRELL_TITLE);
    } else if (topic.category != CONTENT) {
        // The category's number is formatted into the banner's file name, so each such category
        // needs a picture of its own.
        column.addPicture(formatText(BANNER_FILE.getFilename(), topic.category));
    } else if (&titleOf(topic) == &text::TITLE_EVOLUTION) {
        // titleOf returns a reference to one shared text, so comparing addresses is enough to know
        // evolution from limit break. The icon is added even when no character is found for the
        // id; just the name is left out.
        const int id = static_cast<int>(topic.contentId);
        column.addPicture(UtilityForCharacter::getCharacterIconFilename(id), 2);
        if (const auto character = CharacterDataFactory::createCharacterDataFromMasterData(id)) {
            column.addText(character->name);
        }
    } else {
        // Every content type that isn't LIMIT_BREAK and didn't count as evolution is looked up as
        // an extension.
        const char* const type = topic.contentType == Model::CONTENT_TYPE_LIMIT_BREAK
                                     ? MstLimitBreakItemModel::ITEM_TYPE_LIMITBREAK
                                     : MstLimitBreakItemModel::ITEM_TYPE_LIMITBREAK_EXTENSION;
        const auto item = MstLimitBreakItemModel::getItemModel(type, topic.contentId);
        column.addPicture(item.thumbnailImageFileName, 2);
        column.addText(item.name);
    }
}

}  // namespace

// Maps a REINFORCE_KIND by its position to a category, passing over 5 and 8: the fifth kind, at
// index 4, becomes category 6. A change in the enum's order must be made here too.
Topic getTopic(REINFORCE_KIND kind) {
    constexpr std::array kCategories = {1, 2, 3, 4, 6, 7, 9, 10};
    return {kCategories.at(kind)};
}

void show(RZNormalScene& screen, const Topic& topic, std::function<void()> closed) {
    // Without a guide the popup still opens, with its head and the text that nothing was found.
    const auto guide = topic.category == CONTENT
                           ? MstMaterialGuideModel::createModel(topic.contentType, topic.contentId)
                           : MstMaterialGuideModel::createModel(topic.category);
    const auto places = std::make_shared<std::vector<Place>>();
    InfoColumn column(kWidth, FontCodes::FONT_ALIGNMENT_CENTER);
    addHead(column, topic);
    if (guide) {
        *places = Place::createGuideDatas(guide->obtainLocationsJson, guide->obtainQuestsJson);
        if (!guide->description->empty()) {
            column.addNode(RZTextArea::createTextAreaAutoResizeHeight(
                guide->description.value(), kWidth, {.pattern = FontCodes::FONT_PATTERN_12}));
        }
    }
    // Done before the plates are built, since each tap keeps its place's index into this vector.
    std::erase_if(*places, [](const Place& place) {
        return place.questGuideData &&
               place.questGuideData->challengeState == CHALLENGE_STATE_UNKNOWN;
    });
    std::vector<ScrolledTaps::Area> taps;
    // Kept in the taps beyond this call, so screen, held by reference, must outlive the popup.
    const auto choose = [&screen, places, closed](size_t index) {
        SoundManager::playTapSE();
        // The place is judged again after closing, because an event may have ended while the popup
        // was up. When the player leaves, closed isn't called; it belongs to the notice and the
        // close button.
        screen.popups().close([&screen, places, closed, index] {
            const Place& place = (*places)[index];
            isOpen(place) ? leave(screen, place)
                          : screen.popups().showNotice(text::ERROR_POPUP_TEXT, closed);
        });
    };
    bool hasQuests = false;
    bool hasOthers = false;
    for (size_t i = 0; i < places->size(); ++i) {
        const Place& place = (*places)[i];
        // Picks the flag of the place's group; exchange returns its old value, so the heading is
        // added at the first place alone. This gives one heading above each group because
        // createGuideDatas puts the quests first.
        bool& isBegun = place.questGuideData ? hasQuests : hasOthers;
        if (!std::exchange(isBegun, true)) {
            column.addHeading(place.questGuideData ? text::GET_QUEST : text::GET_AREA);
        }
        Node* button = nullptr;
        column.addNode(createPlate(place, button), 3);
        if (button) {
            taps.push_back({button, [choose, i] { choose(i); }});
        }
    }
    if (places->empty()) {
        column.addGap(20);
        column.addText(text::GUIDE_NOTO_FOUND);
        column.addGap(20);
    }
    column.addBlackGround();
    screen.popups().show(
        {.title = titleOf(topic),
         .rows = {8, PopupRow::scrolled(column.build(), LIST_VIEW_AREA.getRect().height, taps)},
         .buttons = {{text::CLOSE, closed}}});
}

}  // namespace MaterialGuidePopup
