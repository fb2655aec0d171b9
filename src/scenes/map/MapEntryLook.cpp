#include "scenes/map/MapEntryLook.h"

#include <algorithm>

#include "data/quest/QuestDataManager.h"
#include "db/models/master/colosseum/MstColosseumQuestBonusModel.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/quest/MstQuestConditionModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UtilityForDateTime.h"
#include "text/areamap.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/area_map.h"
#include "ui/layout/colosseum.h"
#include "ui/quest/EventOpenSelectInfoPopup.h"
#include "ui/quest/QuestIcon.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/RewardContent.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZNodeAnimator.h"

using namespace rzlayout::area_map;
using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;
namespace text = rzresource::areamap;

namespace {

constexpr engine::Color3 kStaminaColor{150, 255, 110};
constexpr engine::Color3 kRoundColor{250, 255, 60};
constexpr engine::Color3 kWarningColor{255, 0, 0};

// Before the strip below it.
constexpr int kButtonPriority = -110;

using Condition = MstQuestConditionModel;

// ---- icons ----

Node* addToMiddle(Sprite* icon, Node* part, const Point& offset) {
    return UtilityForKorvel::addChildAt(
        icon, part, UtilityForKorvel::getNodeCenter(icon->getContentSize()) + offset);
}

void addMark(Sprite* icon, const rzlayout::Layout& mark, const Point& offset) {
    addToMiddle(icon, safeCreateForCCSprite(mark.getFilename()), offset);
}

void addMarks(Sprite* icon, const MapEntry& entry) {
    if (entry.isNew || entry.isClear) {
        addMark(icon, entry.isNew ? QUESTICON_NEW_MARK : QUESTICON_CLEAR_MARK, {0, -25});
    }
    if (std::ranges::any_of(entry.quests, &QuestInfo::beginnersQuest)) {
        addMark(icon, QUESTICON_BEGINNERS, {-18, 20});
    }
    if (std::ranges::any_of(entry.quests, &QuestInfo::eventOpenReleased)) {
        addMark(icon, QUESTICON_OPEN, {0, 24});
    }
}

// A box with the icon of its last quest.
Sprite* createFolderIcon(const MapEntry& entry) {
    Sprite* icon = safeCreateForCCSprite("eventgroup_event_base.png");
    Node* inside =
        safeCreateForCCSprite(formatText("areamap_info_box_%03d.png", entry.iconColorId));
    inside->setScale(0.8f);
    inside->setRotation(-13);
    addToMiddle(icon, inside, {0, 5});
    addToMiddle(icon, safeCreateForCCSprite("eventgroup_event_cover.png"), {});
    return icon;
}

Node* createFightIcon(const MapEntry& entry) {
    Sprite* icon =
        QuestIcon::createColosseumQuestIcon(entry.quests[0], entry.floor, entry.isLastFloor);
    if (entry.isLocked) {
        addToMiddle(icon, safeCreateForCCSprite("colosseum_info_box_rock.png"), {2, 1});
    }
    return icon;
}

// The head of a character's figure; empty without the picture.
Sprite* createHead(int characterId, float scale) {
    constexpr float kHeadFromTop = 34.5f;
    Sprite* head = UtilityForCharacter::getWorldMapCharacterSprite(characterId);
    if (head->getTexture()) {
        const engine::Size size = head->getContentSize();
        head->setTextureRect({0, std::min(kHeadFromTop, size.height / 4), size.width,
                              std::min(size.width, size.height * 0.75f)});
        head->setScale(scale);
    }
    return head;
}

Sprite* createChampionIcon(const MapEntry& entry) {
    Sprite* icon = safeCreateForCCSprite("colosseum_info_box_001_bace.png");
    addToMiddle(icon, createHead(entry.characterId, 0.7f), {0, -4});
    return icon;
}

// ---- plates ----

std::string leftTimeText(int64_t end) {
    return end <= 0
               ? std::string()
               : formatText(text::TIME_LEFT.get(), UtilityForDateTime::aboutLeftTimeStr(
                                                       UtilityForDateTime::getCurrentSecond(), end)
                                                       .c_str());
}

std::string leftTimeText(const QuestInfo& quest) {
    return quest.isEventQuest() && !quest.isInEvent() ? std::string(text::EVENT_FINISH)
                                                      : leftTimeText(quest.getFinishTime());
}

class Plate {
public:
    explicit Plate(const MapEntry& entry)
        : m_sprite(safeCreateForCCSprite((entry.isClear ? QUESTINFO_TITLE_CLEAR
                                          : entry.isNew ? QUESTINFO_TITLE_NEW
                                                        : QUESTINFO_TITLE_BG)
                                             .getFilename())) {
        m_sprite->setContentSize(QUESTINFO_TITLE_BG.getRect().size());
        addSliding(entry.title, QUESTINFO_TITLE_TEXT);
        if (entry.isClear || entry.isNew) {
            const auto& mark = entry.isClear ? QUESTINFO_CLEAR_MARK : QUESTINFO_NEW_MARK;
            addAnimation(mark.getFilename(), mark);
        }
    }

    Node* node() const { return m_sprite; }

    RZLabelTTF* addText(const std::string& line, const rzlayout::Layout& layout,
                        const engine::Color3& color) {
        RZLabelTTF* label = RZLabelTTF::createNormalFont(line, layout.getFontPattern());
        label->setColor(color);
        label->setAnchorPoint({0, 0});
        label->setPosition(layout.getPointChangeOrigin(origin()));
        m_sprite->addChild(label);
        return label;
    }
    void addSliding(const std::string& line, const rzlayout::Layout& layout) {
        RZSlideText* slide = RZSlideText::create(line, layout, origin());
        slide->startInnerScheduler();
        m_sprite->addChild(slide);
    }
    void addSprite(const rzlayout::Layout& layout) {
        m_sprite->addChild(UtilityForLayout::createSpriteFromRZLayout(layout, origin()));
    }
    void addButton(const rzlayout::Layout& layout, const TapAction& action) {
        auto* item = RZMenuItemSprite::create(safeCreateForCCSprite(layout.getFilename()));
        item->setPosition(layout.getRelativeCoordinateCenterPoint(origin()));
        item->enableTapAnimation();
        item->setCallback(action);
        RZMenu* menu = RZMenu::createWithItem(item);
        menu->setPosition({0, 0});
        menu->setTouchPriority(kButtonPriority);
        m_sprite->addChild(menu);
    }
    // In the middle of the layout's place.
    void add(Node* node, const rzlayout::Layout& layout) {
        node->setPosition(layout.getRelativeCoordinateCenterPoint(origin()));
        m_sprite->addChild(node);
    }
    void addAnimation(const std::string& file, const rzlayout::Layout& layout) {
        if (RZSSPlayer* player = RZSSPlayer::create(file, 0)) {
            player->setPosition(layout.getPointChangeOrigin(origin()));
            m_sprite->addChild(player);
        }
    }
    // A bonus and how long it or the event goes on.
    void addTimes(const QuestInfo& quest) {
        if (quest.hasBonus()) {
            addAnimation(quest.bonusIconFileName, QUESTINFO_BONUS_POS);
        }
        if (quest.hasBonus() || quest.isEventQuest()) {
            LiveText::keep(addText(leftTimeText(quest), QUESTINFO_BONUS_TIME_TEXT, kWarningColor),
                           [quest] { return leftTimeText(quest); });
        }
    }

private:
    static Point origin() { return TITLE_BOARD.getPoint(); }

    Sprite* m_sprite;
};

void addConditions(Plate& plate, const QuestInfo& quest) {
    const int keys = Condition::getNumberOfAdventureKey(quest.questId);
    if (keys >= 0) {
        plate.addText(formatText(text::REQUIRED_KEY_NUM.get(), keys), QUESTINFO_KEY_TEXT,
                      kWarningColor);
    }
    plate.addSprite(CONDITION_BASE);
    plate.addSprite(CONDITION_ICON);
    if (!quest.conditionSlideText.empty()) {
        plate.addSliding(quest.conditionSlideText, QUEST_INFO_CONDITION_TEXT);
    }
}

void addQuest(Plate& plate, const QuestInfo& quest) {
    LiveText::keep(plate.addText(nextStaminaText(quest), QUESTINFO_STAMINA_TEXT, kStaminaColor),
                   [quest] { return nextStaminaText(quest); });
    plate.addText(formatText(text::ROUND.get(), quest.battleNum), QUESTINFO_ROUND_TEXT,
                  kRoundColor);
    if (quest.canReceiveJewel) {
        plate.addSprite(QUESTINFO_JEWEL);
    }
    if (EventOpenSelectInfoPopup::isNeedDisplayQuestConditionAtention(quest)) {
        addConditions(plate, quest);
    }
    if (quest.eventCategory == MstEventModel::CATEGORY_SPECIAL) {
        plate.addSprite(QUESTINFO_SPECIAL);
    }
}

// What the first win brings.
void addReward(Plate& plate, int questId) {
    const auto bonus = MstColosseumQuestBonusModel::getQuestBonusInfoFromQuestId(questId);
    if (!bonus) {
        return;
    }
    const RewardContent reward{
        .type = bonus->contentType, .id = bonus->contentId, .quantity = bonus->quantity};
    plate.addText(reward.getName(), QUESTINFO_KEY_TEXT, kRoundColor);
}

// The price and for how long that is.
void addOffer(Plate& plate, const JewelOffer& offer) {
    plate.addText(RewardContent{.type = "Jewel", .quantity = offer.price}.getName(),
                  QUESTINFO_STAMINA_TEXT, kStaminaColor);
    plate.addText(formatText("%d%s", offer.seconds / 60, text::JEWEL_EVENT_AVAILABLE_MINUTES.get()),
                  QUESTINFO_ROUND_TEXT, kRoundColor);
    LiveText::keep(
        plate.addText(leftTimeText(offer.finishTime), QUESTINFO_BONUS_TIME_TEXT, kWarningColor),
        [end = offer.finishTime] { return leftTimeText(end); });
}

// Those who fight in a colosseum: the first one in the middle. More than three take turns.
void addHeads(Plate& plate, const std::vector<int>& characterIds) {
    constexpr float kScale = 0.58f;
    constexpr float kWidth = 39;
    constexpr float kPlaces[] = {0, -kWidth, kWidth};
    constexpr size_t kMost = 2 * std::size(kPlaces);
    std::vector<Node*> rows;
    for (size_t i = 0; i < std::min(characterIds.size(), kMost); ++i) {
        if (i % std::size(kPlaces) == 0) {
            rows.push_back(Node::create());
        }
        UtilityForKorvel::addChildAt(rows.back(), createHead(characterIds[i], kScale),
                                     {kPlaces[i % std::size(kPlaces)], 0});
    }
    if (!rows.empty()) {
        plate.add(rows.size() == 1 ? rows[0] : RZNodeAnimators::createWithSprites(rows),
                  rzlayout::colosseum::COLOSSEUM_INFO_AREA_FRONT);
    }
}

void addFolder(Plate& plate, const MapEntry& entry) {
    const size_t cleared = std::ranges::count_if(entry.quests, &QuestInfo::isClear);
    plate.addText(formatText(text::TOTAL_AND_CLEAR_COUNT.get(), cleared, entry.quests.size()),
                  QUESTINFO_STAMINA_TEXT, kRoundColor);
    const int limit = entry.quests.back().eventClearLimit;
    if (limit > 0) {
        plate.addText(
            formatText("%d/%d", QuestDataManager::getRemainingClearCount(entry.quests.back()),
                       limit),
            QUESTINFO_ROUND_TEXT, kWarningColor);
    }
}

}  // namespace

std::string nextStaminaText(const QuestInfo& quest) {
    const int stamina = QuestDataManager::getStaminaOfNextPlay(quest);
    return stamina == 0 && quest.getStamina() != 0
               ? std::string(text::QUEST_TITLE_FIRST_CLEAR_STAMINA)
               : formatText(text::STAMINA.get(), stamina);
}

Node* createMapIcon(const MapEntry& entry) {
    Sprite* icon = nullptr;
    switch (entry.kind) {
    case MapEntry::Kind::Quest:
        return entry.floor > 0 ? createFightIcon(entry)
                               : QuestIcon::createMapQuestIcon(entry.quests[0]);
    case MapEntry::Kind::Folder: icon = createFolderIcon(entry); break;
    case MapEntry::Kind::Group:
        icon =
            safeCreateForCCSprite(formatText("eventfolder_info_box_%03d.png", entry.iconColorId));
        break;
    case MapEntry::Kind::Colosseum:
        icon = safeCreateForCCSprite(MstAreaModel::getColosseumChipFileName(entry.id));
        break;
    case MapEntry::Kind::Library:
        icon = safeCreateForCCSprite(MstAreaModel::getEventOpenChipFileName());
        break;
    case MapEntry::Kind::Champion: icon = createChampionIcon(entry); break;
    case MapEntry::Kind::Offer:
        icon = createFolderIcon(entry);
        if (!entry.isOpened()) {
            addToMiddle(icon, safeCreateForCCSprite("event_stone_openquest_key.png"), {14, 14});
        }
        break;
    }
    addMarks(icon, entry);
    return icon;
}

Node* createMapPlate(const MapEntry& entry, std::function<void(const QuestInfo&)> showInformation) {
    Plate plate(entry);
    if (entry.kind == MapEntry::Kind::Offer) {
        addOffer(plate, entry.offer);
        return plate.node();
    }
    if (entry.kind == MapEntry::Kind::Quest) {
        addQuest(plate, entry.quests[0]);
        plate.addButton(QUEST_INFO_BUTTON,
                        [quest = entry.quests[0], showInformation] { showInformation(quest); });
    } else if (!entry.quests.empty()) {
        addFolder(plate, entry);
    }
    if (entry.floor > 0) {
        addReward(plate, entry.quests[0].questId);
    }
    if (entry.kind == MapEntry::Kind::Colosseum) {
        addHeads(plate, entry.championIds);
    } else if (entry.characterId > 0) {
        plate.add(createHead(entry.characterId, 0.7f), rzlayout::colosseum::QUESTINFO_BOSS_SPRITE);
    }
    if (entry.quests.empty()) {
        return plate.node();
    }
    // Of several quests the last one with a bonus speaks for all.
    const auto bonus = std::find_if(entry.quests.rbegin(), entry.quests.rend(),
                                    [](const QuestInfo& quest) { return quest.hasBonus(); });
    plate.addTimes(bonus == entry.quests.rend() ? entry.quests.back() : *bonus);
    return plate.node();
}
