/*
 * Builds the large panel that describes one map entry. createMapPlate chooses the way: halls,
 * champions and fights have builders of their own, a library is a bare picture, and the rest pass
 * through addQuest or addFolder before the extras of their island. A Plate gathers the parts and
 * turns screen points into its own, while a Places table tells the shared helpers where things
 * stand. Helpers recognise the special island by comparing the table's address with kEvent, so a
 * Places must be passed on by reference. What is shown later works on copies, as the entry may be
 * gone by then.
 */
#include "scenes/map/MapPlate.h"

#include <algorithm>

#include "data/quest/QuestDataManager.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/quest/MstQuestConditionModel.h"
#include "db/models/master/quest/MstQuestModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/AppInformationModel.h"
#include "db/models/user/UserModel.h"
#include "engine/Sprite.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UtilityForDateTime.h"
#include "framework/platform/AppBridge.h"
#include "net/session/Session.h"
#include "scenes/map/EventOpenSelectInfoPopup.h"
#include "scenes/map/FightReward.h"
#include "scenes/map/MapIcon.h"
#include "sound/SoundManager.h"
#include "text/RZLanguage.h"
#include "text/areamap.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/area_map.h"
#include "ui/layout/colosseum.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZNodeAnimator.h"

namespace map = rzlayout::area_map;
namespace hall = rzlayout::colosseum;
namespace text = rzresource::areamap;
using engine::Node;
using engine::Point;
using rzlayout::Layout;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

constexpr engine::Color3 kStaminaColor{150, 255, 110};
constexpr engine::Color3 kRoundColor{250, 255, 60};
constexpr engine::Color3 kWarningColor{255, 0, 0};

// The plate's buttons get touches before the strip below it.
constexpr int kButtonPriority = -110;

using Condition = MstQuestConditionModel;

// Where the parts of a plate stand.
struct Places {
    // Only references are kept, so the layouts have to live as long as the tables that name them.
    const Layout& title;
    const Layout& stamina;
    const Layout& rounds;
    const Layout& time;
    const Layout& bonus;
    const Layout& linkedBonus;
    const Layout& jewel;
    const Layout& clearLimit;
    const Layout& information;
    const Layout& conditionBase;
    const Layout& conditionText;
};
// The tables are filled by position. As all fields have the same type, two swapped lines would
// still compile and just put parts in the wrong place.
const Places kUsual{map::QUESTINFO_TITLE_TEXT,     map::QUESTINFO_STAMINA_TEXT,
                    map::QUESTINFO_ROUND_TEXT,     map::QUESTINFO_BONUS_TIME_TEXT,
                    map::QUESTINFO_BONUS_POS,      map::QUESTINFO_URL_POS,
                    map::QUESTINFO_JEWEL,          map::CLEARLIMIT_BASE,
                    map::QUEST_INFO_BUTTON,        map::CONDITION_BASE,
                    map::QUEST_INFO_CONDITION_TEXT};
// On the special island, where events have more to say.
const Places kEvent{map::EVENT_QUESTINFO_TITLE_TEXT,
                    map::EVENT_QUESTINFO_STAMINA_TEXT,
                    map::EVENT_QUESTINFO_ROUND_TEXT,
                    map::EVENT_QUESTINFO_BONUS_TIME_TEXT,
                    map::EVENT_QUESTINFO_BONUS_POS,
                    map::EVENT_QUESTINFO_URL_POS,
                    map::TTL_JEWEL,
                    map::EVENT_CLEARLIMIT_BASE,
                    map::TTL_BTN_DETAIL,
                    map::EVENT_CONDITION_BASE,
                    map::EVENT_QUEST_INFO_CONDITION_TEXT};
// Both bonus places are the same here, so a link does not move the icon. The clear limit is read
// by addFolder alone, which fights do not reach.
const Places kFight{hall::QUESTINFO_TITLE_TEXT,
                    hall::QUESTINFO_STAMINA_TEXT,
                    hall::QUESTINFO_ROUND_TEXT,
                    hall::QUESTINFO_BONUS_TIME_TEXT,
                    hall::QUESTINFO_BONUS_POS,
                    hall::QUESTINFO_BONUS_POS,
                    hall::QUESTINFO_JEWEL,
                    map::CLEARLIMIT_BASE,
                    map::QUEST_INFO_BUTTON_FOR_COLOSSEUM,
                    hall::CONDITION_BASE,
                    hall::QUEST_INFO_CONDITION_TEXT};

// LiveText asks this anew, so the time left gives way to the finish text by itself. The event test
// has to come first, or an event that is over would still get a time. A quest with neither event
// nor bonus gives an empty text.
std::string questTimeText(const QuestInfo& quest) {
    if (quest.isEventQuest() && !quest.isInEvent()) {
        return text::EVENT_FINISH;
    }
    return quest.isEventQuest() || quest.hasBonus() ? leftTimeText(quest.getFinishTime()) : "";
}

// Its parts stand where the tables have them on the screen.
class Plate {
public:
    // The picture's middle on the screen.
    Plate(const std::string& background, const Point& middle)
        : m_node(Node::create()), m_origin(map::TITLE_BOARD.getPoint()) {
        // The size is the same whatever the background, so the anchor in the middle means the same
        // point for all kinds of plate.
        m_node->setContentSize(map::QUESTINFO_TITLE_BG.getRect().size());
        m_node->setAnchorPoint({0.5f, 0.5f});
        // The background is the first child, so that the later parts are drawn over it.
        add(safeCreateForCCSprite(background), middle);
    }

    Node* node() const { return m_node; }

    template <class Part>
    Part* add(Part* part, const Point& place) {
        // With the origin at (10, 400), a place of (60, 450) on the screen becomes (50, 50) on the
        // plate. The part must not be null.
        part->setPosition(place - m_origin);
        m_node->addChild(part);
        return part;
    }
    RZLabelTTF* addText(const std::string& line, const Layout& layout, const engine::Color3& color,
                        const Point& anchor = {}) {
        RZLabelTTF* label = RZLabelTTF::createNormalFont(line, layout.getFontPattern());
        label->setColor(color);
        label->setAnchorPoint(anchor);
        const engine::Size size = layout.getRect().size();
        // The anchor serves twice: for the label and for the point of the box it is pinned to.
        // With {1, 0.5} and a box of 100 x 20 at (200, 50), the middle of the label's right edge
        // lies at (300, 60).
        return add(label, layout.getPoint() + Point{size.width * anchor.x, size.height * anchor.y});
    }
    void addLiveText(LiveText::Ask ask, const Layout& layout, const engine::Color3& color,
                     const Point& anchor = {}) {
        // The label starts empty and is filled by LiveText. Its anchor stays, so a text bound to
        // the right grows to the left when it changes.
        LiveText::keep(addText("", layout, color, anchor), std::move(ask));
    }
    void addSliding(const std::string& line, const Layout& layout) {
        // The slide is given the origin along with its layout and finds its own place, so it is
        // added directly; going through add would set its position a second time.
        RZSlideText* slide = RZSlideText::create(line, layout, m_origin);
        slide->startInnerScheduler();
        m_node->addChild(slide);
    }
    void addSprite(const Layout& layout) {
        m_node->addChild(UtilityForLayout::createSpriteFromRZLayout(layout, m_origin));
    }
    RZMenuItemSprite* addButton(Node* picture, const Point& place) {
        auto* item = RZMenuItemSprite::create(picture);
        item->setPosition(place - m_origin);
        item->enableTapAnimation();
        RZMenu* menu = RZMenu::createWithItem(item);
        // The menu lies on the plate's corner, so that the item's place in the menu is also its
        // place on the plate.
        menu->setPosition({0, 0});
        menu->setTouchPriority(kButtonPriority);
        m_node->addChild(menu);
        return item;
    }
    RZMenuItemSprite* addButton(const Layout& layout) {
        return addButton(safeCreateForCCSprite(layout.getFilename()), layout.getRect().center());
    }
    RZSSPlayer* addAnimation(const std::string& file, const Point& place) {
        RZSSPlayer* player = RZSSPlayer::create(file, 0);
        // Without a player nothing is added and null is passed on, which callers that use the
        // result must expect: addBonus stops there, and showUntil takes it as no mark.
        return player ? add(player, place) : nullptr;
    }

private:
    // Plate is only a builder and does not free the node, so node() may be returned after the
    // Plate itself is gone.
    Node* m_node;
    const Point m_origin;
};

// ---- what several kinds have ----

void addState(Plate& plate, const MapEntry& entry, const Layout& newMark, const Layout& clearMark) {
    if (entry.isNew || entry.isClear) {
        // With both flags set the clear mark wins, as it does for the background in
        // createMapPlate.
        const Layout& mark = entry.isClear ? clearMark : newMark;
        plate.addAnimation(mark.getFilename(), mark.getPoint());
    }
}

// Only the game's own server may learn the session.
void openLink(const std::string& link) {
    // This looks at the link before the names are filled in. The slash belongs to the test: it
    // makes sure the host's name ends there, so "[HTTP_APP_HOST].other/" counts as foreign and
    // gets an empty session.
    const bool isOwnServer = link.starts_with("[HTTP_APP_HOST]/");
    execUrlScheme(formatNamedValues(link, {{"USER_CODE", UserModel::getCode()},
                                           {"HTTP_APP_HOST", KorvelCommon::m_host_app},
                                           {"SESSION_ID", isOwnServer ? Session::instance().id()
                                                                      : std::string()}})
                      .c_str());
}

// Some bonuses lead to a page about them.
void addBonus(Plate& plate, const QuestInfo& quest, const Places& places, bool canLead = true) {
    // When the bonus may not lead anywhere, its link is dropped here, and the icon then takes the
    // place of one without a link and gets no button.
    const std::string link = canLead ? quest.bonusLinkUrl : std::string();
    const bool isLinked = !link.empty();
    RZSSPlayer* icon = plate.addAnimation(
        quest.bonusIconFileName, (isLinked ? places.linkedBonus : places.bonus).getPoint());
    if (!icon) {
        return;
    }
    // The quest is copied into the lambda, which hides the icon once the bonus is over.
    showWhile(icon, [quest] { return quest.hasBonus(); });
    if (isLinked) {
        // An empty node serves as the button's picture, so the area to tap has a fixed size,
        // whatever the animation's is.
        Node* area = Node::create();
        area->setContentSize(map::QUESTINFO_URL_TAP_SIZE.getRect().size());
        plate.addButton(area, places.linkedBonus.getPoint())->setCallback([icon, link] {
            constexpr float kSwollen = 1.2f;
            // The button itself has nothing to see, so the icon swells in its stead.
            UIAnimation::buttonPushActionWithScale(icon, kSwollen);
            SoundManager::playTapSE();
            openLink(link);
        });
    }
}

Node* createRules(const QuestInfo& quest, const Places& places) {
    const Point origin = places.conditionBase.getPoint();
    Node* board = safeCreateForCCSprite(places.conditionBase.getFilename());
    const bool hasPicture = !quest.conditionImageFileName.empty();
    // The sign is left out only when there is a picture and the language is not Japanese.
    if (!hasPicture || RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_JAPANESE) {
        UtilityForKorvel::addChildAt(board,
                                     safeCreateForCCSprite(map::CONDITION_ICON.getFilename()),
                                     {0, board->getContentSize().height / 2}, {0, 0.5f});
    }
    // A picture takes precedence over the text. With neither, the board shows just the sign.
    if (hasPicture) {
        UtilityForKorvel::addChildAt(
            board, safeCreateForCCSprite(quest.conditionImageFileName),
            {board->getContentSize().width / 2, board->getContentSize().height / 2});
    } else if (!quest.conditionSlideText.empty()) {
        // On the special island it fills its box; elsewhere it begins at the middle of it, beside
        // the sign.
        const engine::Rect box = places.conditionText.getRect();
        RZSlideText* slide = RZSlideText::create(quest.conditionSlideText, places.conditionText);
        // The text is a child of the board, so the board's place on the screen is taken off, just
        // as Plate does with its origin.
        slide->setPosition((&places == &kEvent ? box.origin() : box.center()) - origin);
        slide->startInnerScheduler();
        board->addChild(slide);
    }
    return board;
}

void addKeys(Plate& plate, const QuestInfo& quest) {
    const int keys = Condition::getNumberOfAdventureKey(quest.questId);
    // A negative number means no line at all, while 0 still gets one.
    if (keys >= 0) {
        plate.addText(formatText(text::REQUIRED_KEY_NUM.get(), keys), map::QUESTINFO_KEY_TEXT,
                      kWarningColor);
    }
}

// On the special island a button shows them for as long as it is pressed.
void addConditions(Plate& plate, const QuestInfo& quest, const Places& places) {
    if (!EventOpenSelectInfoPopup::isNeedDisplayQuestConditionAtention(quest)) {
        return;
    }
    addKeys(plate, quest);
    Node* board = plate.add(createRules(quest, places), places.conditionBase.getRect().center());
    if (&places == &kEvent) {
        // The board is built at once and merely shown and hidden by the button. The button's
        // callbacks hold it as a bare pointer, which works because both belong to the same plate.
        board->setVisible(false);
        RZMenuItemSprite* button = plate.addButton(map::TTL_BTN_CONDITION);
        button->setTapGuardEnabled(false);
        button->setBeginTapTarget([board] { board->setVisible(true); });
        button->setEndTapTarget([board] { board->setVisible(false); });
    }
}

void addCost(Plate& plate, const QuestInfo& quest, const Places& places) {
    if (quest.eventId == MstQuestModel::ADVENTURE_KEY_QUEST_ID) {
        plate.add(RZCommonMenu::createAdventureKeyInfoSprite(),
                  map::QUESTINFO_ADVENTURE_KEY.getPoint());
        // On the special island the key stands in for the stamina; elsewhere both are shown.
        if (&places == &kEvent) {
            return;
        }
    }
    // The cost is asked live because it can change while the plate is shown: after a free first
    // time the next play has its price.
    plate.addLiveText([quest] { return nextStaminaText(quest); }, places.stamina, kStaminaColor);
}

void addDetails(Plate& plate, const QuestInfo& quest, const Places& places, const PlateTaps& taps) {
    // Quest and callback are copied, since both come by reference and the tap comes after this
    // function has returned. The tap calls showInformation directly, so the caller has to set it.
    plate.addButton(places.information)->setCallback([quest, show = taps.showInformation] {
        show(quest);
    });
}

// Shared by ordinary quests, those of the special island and fights, with the places as the
// difference. The bonus is left to the caller, since a fight shows its reward instead.
void addQuest(Plate& plate, const QuestInfo& quest, const Places& places, const PlateTaps& taps) {
    plate.addSliding(quest.questTitle, places.title);
    addCost(plate, quest, places);
    plate.addText(formatText(text::ROUND.get(), quest.battleNum), places.rounds, kRoundColor);
    plate.addLiveText([quest] { return questTimeText(quest); }, places.time, kWarningColor);
    if (quest.canReceiveJewel) {
        plate.addSprite(places.jewel);
    }
    addConditions(plate, quest, places);
    addDetails(plate, quest, places, taps);
}

// How far the player is with all that lies in it.
void addFolder(Plate& plate, const MapEntry& entry, const Places& places) {
    plate.addSliding(entry.title, places.title);
    const size_t cleared = std::ranges::count_if(entry.quests, &QuestInfo::isClear);
    RZLabelTTF* const progress =
        plate.addText(formatText(text::TOTAL_AND_CLEAR_COUNT.get(), cleared, entry.quests.size()),
                      places.rounds, kRoundColor);
    // The time that is left follows on the same line.
    constexpr float kGap = 3;
    // The progress is squeezed in width only, and only if it is too long. With the time at 200 and
    // the rounds at 80 there is room for 117: a text of 130 is scaled to 0.9, one of 100 stays as
    // it is.
    const float room = places.time.getPoint().x - places.rounds.getPoint().x - kGap;
    progress->setScaleX(std::min(1.0f, room / progress->getContentSize().width));
    // Of a group the last quest with a bonus speaks for all, of a folder only the last one.
    const bool isGroup = entry.kind == MapEntry::Kind::Group;
    // The search runs from the end. If the second and the fourth of five quests have a bonus, a
    // group tells of the fourth, while a folder stays with the fifth, bonus or not. A group
    // without any bonus falls back to its last quest too.
    const auto bonus = std::find_if(entry.quests.rbegin(), entry.quests.rend(),
                                    [](const QuestInfo& quest) { return quest.hasBonus(); });
    const QuestInfo& told = isGroup && bonus != entry.quests.rend() ? *bonus : entry.quests.back();
    // Ordinary islands only have room for bonuses that lead somewhere.
    if (told.hasBonus() && (isGroup || &places == &kEvent || !told.bonusLinkUrl.empty())) {
        // The bonus of a group never leads to a page, even if the quest has a link.
        addBonus(plate, told, places, !isGroup);
    }
    // In a group each event has an end of its own.
    const auto tellTime = [told, isGroup] {
        return isGroup && !told.hasBonus() ? std::string() : questTimeText(told);
    };
    plate.addLiveText(tellTime, places.time, kWarningColor);
    if (entry.kind == MapEntry::Kind::Folder && entry.quests.back().eventClearLimit > 0) {
        // Read once: the number stays as it is until the plate is built again.
        const int left = QuestDataManager::getRemainingClearCount(entry.quests.back());
        plate.addSprite(places.clearLimit);
        auto* number =
            RZLabelAtlas::create(std::to_string(left), RZLabelAtlas::FONT_TYPE_NUMBER_20);
        number->setAnchorPoint({1, 0.5f});
        // The right end of the number is pinned at nine tenths of the box: with a width of 100
        // that is 50 + 40 = 90. More digits grow to the left.
        plate.add(number, places.clearLimit.getRect().center() +
                              Point{places.clearLimit.getRect().width * 0.4f, 0});
    }
}

// ---- the special island ----

int findNotice(const MapEntry& entry) {
    const int eventId = entry.quests.back().eventId;
    // The notice of the event itself comes first, then that of the event's group. For a group the
    // first search is skipped by taking 0 as its result. If neither is found, the result is not
    // above 0 and addEvent makes no button.
    const int ofEvent = entry.kind == MapEntry::Kind::Group
                            ? 0
                            : AppInformationModel::findAppInfoIdByEventId(eventId);
    return ofEvent > 0 ? ofEvent
                       : AppInformationModel::findAppInfoIdByEventFolderId(
                             MstEventModel::getEventGroupId(eventId));
}

void addEvent(Plate& plate, const MapEntry& entry, const PlateTaps& taps) {
    const QuestInfo& quest = entry.quests.back();
    // The entry's own text has precedence; the recommendation for the last quest's event fills in
    // when it is empty.
    plate.addSliding(entry.text.empty()
                         ? QuestDataManager::getQuestEventRecommendInfo(quest.eventId)
                         : entry.text,
                     map::EVENT_QUESTINFO_DESCRIPTION);
    // For a group the entry's id is the id of the event group, so its label is looked up by that
    // instead of being taken from a quest.
    const int label = entry.kind == MapEntry::Kind::Group
                          ? MstEventModel::getGroupLabelType(static_cast<int>(entry.id))
                          : quest.eventLabelType;
    // A label of 0 or below has no picture. All the others are centred on the place of the first
    // one, whatever their number.
    if (label > 0) {
        plate.add(safeCreateForCCSprite(formatText("areamap_ttl_label_%d.png", label)),
                  map::TTL_LABEL_0.getRect().center());
    }
    if (const int notice = findNotice(entry); notice > 0) {
        plate.addButton(map::TTL_BTN_NEWS)->setCallback([notice, show = taps.showNotice] {
            show(notice);
        });
    }
}

// ---- the colosseum ----

// A champion's head with his hat, for which usual icons have no room.
Node* createFighter(int characterId) {
    constexpr float kScale = 0.58f;
    constexpr float kFromTop = 24;
    constexpr float kHeight = 84;
    engine::Sprite* const fighter = UtilityForCharacter::getWorldMapCharacterSprite(characterId);
    if (fighter->getTexture()) {
        const engine::Size whole = fighter->getContentSize();
        // The cut starts higher than the usual one in createFigureHead, which keeps the hat, and
        // spans the whole width. Its height stops at the picture's lower edge: of a figure 150
        // high 84 are taken, of one 100 high only 76.
        fighter->setTextureRect(
            {0, kFromTop, whole.width, std::min(kHeight, whole.height - kFromTop)});
        fighter->setScale(kScale);
    }
    return fighter;
}

// Those who fight there: the first one in the middle. More than three take turns, the others from
// left to right.
void addHeads(Plate& plate, const std::vector<int>& characterIds) {
    constexpr float kWidth = 39;
    // One place for each head over two rows, so this list also sets the limit: from the seventh
    // champion on they are left out.
    constexpr float kPlaces[] = {0, -kWidth, kWidth, -kWidth, 0, kWidth};
    constexpr size_t kInRow = 3;
    std::vector<Node*> rows;
    for (size_t i = 0; i < std::min(characterIds.size(), std::size(kPlaces)); ++i) {
        // A new row begins at the first and the fourth head. Four champions make one full row and
        // one with a single head on the left.
        if (i % kInRow == 0) {
            rows.push_back(Node::create());
        }
        UtilityForKorvel::addChildAt(rows.back(), createFighter(characterIds[i]), {kPlaces[i], 0});
    }
    // Without champions no animator is made, so it is not given an empty list.
    if (!rows.empty()) {
        auto* turns = RZNodeAnimators::createWithSprites(rows, {.fade = 0.2f, .hold = 3});
        turns->startAnimation();
        const engine::Size front = hall::COLOSSEUM_INFO_AREA_FRONT.getRect().size();
        plate.add(turns, hall::COLOSSEUM_INFO_AREA_BOSS_CHARACTERS_POSITION.getPoint() +
                             Point{front.width / 2, front.height / 2 - 1});
    }
}

// The champions' bonus may end first, which tells until when a visit is worth most.
int64_t shownEndOf(const MapEntry& entry) {
    // With an end at 2000 and a bonus until 1500 the plate shows 1500, and also when there is no
    // end at all (0 or below). A bonus until 2500 leaves it at 2000. For a hall opened by the
    // player the bonus is not considered.
    const bool endsWithBonus = !entry.isOpenedByPlayer && entry.bonusEnd > 0 &&
                               (entry.endTime <= 0 || entry.bonusEnd < entry.endTime);
    return endsWithBonus ? entry.bonusEnd : entry.endTime;
}

Node* createColosseumPlate(const MapEntry& entry) {
    const int64_t area = entry.id;
    Plate plate(formatText("colosseum_area_%04d_bg.png", area),
                hall::COLOSSEUM_INFO_AREA_BG.getRect().center());
    plate.add(safeCreateForCCSprite(formatText("colosseum_ttlbg_%04d.png", area)),
              hall::COLOSSEUM_INFO_TITLE_BG.getRect().center());
    // The order matters: the heads are added after the background and before the front picture, so
    // that they are drawn between the two.
    addHeads(plate, entry.championIds);
    plate.add(safeCreateForCCSprite(formatText("colosseum_area_%04d_front.png", area)),
              hall::COLOSSEUM_INFO_AREA_FRONT.getRect().center());
    plate.addLiveText([end = shownEndOf(entry)] { return leftTimeText(end); },
                      hall::COLOSSEUM_INFO_TIME_TEXT, kWarningColor);
    if (!entry.bonusIcon.empty()) {
        // The animation may be missing, which showUntil accepts. A bonus without an end keeps its
        // icon.
        showUntil(
            entry.bonusEnd,
            plate.addAnimation(entry.bonusIcon, hall::QUESTINFO_BONUS_POS_FOR_AREAMAP.getPoint()));
    }
    return plate.node();
}

void addCount(Plate& plate, size_t count, int fontType, const Layout& layout) {
    auto* number = RZLabelAtlas::create(std::to_string(count), fontType);
    // Centred on its box, so the number stays in the middle however many digits it has.
    number->setAnchorPoint({0.5f, 0.5f});
    plate.add(number, layout.getRect().center());
}

Node* createChampionPlate(const MapEntry& entry) {
    Plate plate(formatText("colosseum_ttl_%d_bg.png", entry.firstQuest().areaId),
                hall::BOSS_INFO_CENTER_POS.getPoint());
    plate.addSliding(entry.title, hall::BOSS_TITLE_TEXT);
    plate.addLiveText([end = shownEndOf(entry)] { return leftTimeText(end); }, hall::BOSS_TIME_TEXT,
                      kWarningColor, {1, 0.5f});
    plate.addSprite(hall::BOSS_ROUND_BG);
    // The silver number counts all quests of the champion, the gold one those that are cleared.
    addCount(plate, entry.quests.size(), RZLabelAtlas::FONT_TYPE_COLOSSEUM_SILVER,
             hall::BOSS_ROUND_TEXT);
    addCount(plate, std::ranges::count_if(entry.quests, &QuestInfo::isClear),
             RZLabelAtlas::FONT_TYPE_COLOSSEUM_GOLD, hall::BOSS_ROUND_CLEAR_TEXT);
    addState(plate, entry, hall::QUESTINFO_NEW_MARK, hall::QUESTINFO_CLEAR_MARK);
    // Here the first quest with a bonus is taken, not the last one as for a group. The choice is
    // made once: when that bonus ends its icon is hidden, and no other quest takes over.
    const auto bonus = std::ranges::find_if(entry.quests, &QuestInfo::hasBonus);
    if (bonus != entry.quests.end()) {
        addBonus(plate, *bonus, kFight);
    }
    return plate.node();
}

Node* createFightPlate(const MapEntry& entry, const PlateTaps& taps) {
    const int area = entry.firstQuest().areaId;
    // Both pictures below need the same shift, because add expects points on the screen.
    constexpr Point kCorner{6, 134};
    Plate plate(formatText("colosseum_ttl_%d_bg.png", area), hall::BOSS_INFO_CENTER_POS.getPoint());
    // Added before the front picture, which therefore lies over the head.
    plate.add(createFigureHead(entry.characterId, 0.7f), hall::QUESTINFO_BOSS_SPRITE.getPoint());
    plate.add(safeCreateForCCSprite(formatText("colosseum_quest_%d_front.png", area)),
              hall::COLOSSEUM_QUEST_TITLE_ENEMY_FRONT.getRect().center() + kCorner);
    plate.add(safeCreateForCCSprite(formatText("colosseum_info_taisen_%d.png", area)),
              hall::COLOSSEUM_QUEST_TITLE_ENEMY_LABEL.getRect().center() + kCorner);
    addQuest(plate, entry.quests[0], kFight, taps);
    addState(plate, entry, hall::QUESTINFO_NEW_MARK, hall::QUESTINFO_CLEAR_MARK);
    // The reward gets the same touch priority as the plate's buttons, so that it too comes before
    // the strip. Without a reward the place stays empty.
    if (Node* reward = FightReward::create(entry, kButtonPriority)) {
        plate.add(reward, hall::QUESTINFO_BONUS_SPRITE.getPoint());
    }
    return plate.node();
}

}  // namespace

// An end of 0 or below stands for no end and gives an empty text instead of a time that has run
// out.
std::string leftTimeText(int64_t end) {
    return end <= 0
               ? std::string()
               : formatText(text::TIME_LEFT.get(), UtilityForDateTime::aboutLeftTimeStr(
                                                       UtilityForDateTime::getCurrentSecond(), end)
                                                       .c_str());
}

std::string nextStaminaText(const QuestInfo& quest) {
    const int stamina = QuestDataManager::getStaminaOfNextPlay(quest);
    // Free the first time is only worth telling if the quest costs something otherwise. Next 0 and
    // usually 10 gives that text; if it is 0 both times, the plain stamina text shows 0.
    return stamina == 0 && quest.getStamina() != 0
               ? std::string(text::QUEST_TITLE_FIRST_CLEAR_STAMINA)
               : formatText(text::STAMINA.get(), stamina);
}

Node* createMapPlate(const MapEntry& entry, const PlateTaps& taps) {
    using Kind = MapEntry::Kind;
    if (entry.kind == Kind::Colosseum) {
        return createColosseumPlate(entry);
    }
    if (entry.kind == Kind::Champion) {
        return createChampionPlate(entry);
    }
    // Tested after halls and champions, so these keep their own plates whatever their floor is.
    if (entry.floor > 0) {
        return createFightPlate(entry, taps);
    }
    const Point middle = map::QUESTINFO_CENTER_POS.getPoint();
    // Returns before the first quest is asked for, so nothing of a library's quests is read here.
    if (entry.kind == Kind::Library) {
        return Plate(map::QUESTINFO_TITLE_EVENT_OPEN_BG.getFilename(), middle).node();
    }
    // The area of the first quest decides for the whole entry. Background and places both follow
    // from it and have to match, as the tables are made for one picture each.
    const bool isOnIsland = MstAreaModel::isSpecialArea(entry.firstQuest().areaId);
    Plate plate(isOnIsland ? map::TTL_BASE.getFilename()
                           : (entry.isClear ? map::QUESTINFO_TITLE_CLEAR
                              : entry.isNew ? map::QUESTINFO_TITLE_NEW
                                            : map::QUESTINFO_TITLE_BG)
                                 .getFilename(),
                middle);
    const Places& places = isOnIsland ? kEvent : kUsual;
    if (entry.kind == Kind::Quest) {
        const QuestInfo& quest = entry.quests[0];
        addQuest(plate, quest, places, taps);
        // Decided when the plate is built: a bonus that begins later gets no icon until the next
        // one is made.
        if (quest.hasBonus()) {
            addBonus(plate, quest, places);
        }
    } else if (!entry.quests.empty()) {
        addFolder(plate, entry, places);
    }
    // The special island has no new or clear marks on its plates; it shows description, label and
    // news in their stead.
    if (isOnIsland) {
        addEvent(plate, entry, taps);
    } else {
        addState(plate, entry, map::QUESTINFO_NEW_MARK, map::QUESTINFO_CLEAR_MARK);
        if (entry.firstQuest().eventCategory == MstEventModel::CATEGORY_SPECIAL) {
            plate.addSprite(map::QUESTINFO_SPECIAL);
        }
    }
    return plate.node();
}
