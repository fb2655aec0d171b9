/*
 * Builds the small picture for one map entry: a base sprite chosen by the entry's kind, with marks
 * laid over it by offsets from its middle. createMapIcon is the way in; quests and fights return
 * early with what QuestIcon makes, while the other kinds leave the switch and get their marks in
 * addMarks. A mark that depends on time is tied to a condition by showWhile, which has LiveText
 * switch its visibility, so the icon need not be built again when an event ends.
 */
#include "scenes/map/MapIcon.h"

#include <algorithm>

#include "db/models/master/world/MstAreaModel.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "scenes/map/QuestIcon.h"
#include "scenes/map/SelectionStrip.h"
#include "ui/label/LiveText.h"
#include "ui/layout/area_map.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::area_map;
using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

Node* addToMiddle(Sprite* icon, Node* part, const Point& offset) {
    return UtilityForKorvel::addChildAt(
        icon, part, UtilityForKorvel::getNodeCenter(icon->getContentSize()) + offset);
}

Node* addMark(Sprite* icon, const rzlayout::Layout& mark, const Point& offset) {
    return addToMiddle(icon, safeCreateForCCSprite(mark.getFilename()), offset);
}

// Marks old events that the player has opened again, until the last one closes.
void addOpenMark(Sprite* icon, const MapEntry& entry) {
    // The lambda keeps copies of the flag and the quests, since it is asked again after this call,
    // when the entry may be gone. The flag alone is enough for a yes; without it one released
    // quest still in its event is.
    const auto isOpen = [isOpened = entry.isOpenedByPlayer, quests = entry.quests] {
        return isOpened || std::ranges::any_of(quests, [](const QuestInfo& quest) {
                   return quest.eventOpenReleased && quest.isInEvent();
               });
    };
    // Asked once at the start: a mark that does not apply now is not made, so it can vanish later
    // but not appear.
    if (isOpen()) {
        showWhile(addMark(icon, QUESTICON_OPEN, {0, 24}), isOpen);
    }
}

void addMarks(Sprite* icon, const MapEntry& entry) {
    // Both marks share one place; with both flags set the new mark wins.
    if (entry.isNew || entry.isClear) {
        addMark(icon, entry.isNew ? QUESTICON_NEW_MARK : QUESTICON_CLEAR_MARK, {0, -25});
    }
    const bool isGroup = entry.kind == MapEntry::Kind::Group;
    if (isGroup || std::ranges::any_of(entry.quests, &QuestInfo::beginnersQuest)) {
        addMark(icon, QUESTICON_BEGINNERS, {-18, isGroup ? 17.0f : 20.0f});
    }
    // Of a hall that the player has opened, only the way in is marked, not its champions.
    if (entry.kind != MapEntry::Kind::Champion) {
        addOpenMark(icon, entry);
    }
}

Sprite* createBox(int colorId) {
    return safeCreateForCCSprite(formatText("areamap_info_box_%03d.png", colorId));
}

// A box with the icon of its last quest.
Sprite* createFolderIcon(const MapEntry& entry) {
    Sprite* icon = safeCreateForCCSprite("eventgroup_event_base.png");
    Node* inside = createBox(entry.iconColorId);
    inside->setScale(0.8f);
    inside->setRotation(-13);
    addToMiddle(icon, inside, {0, 5});
    // Added after the box, so that the cover is drawn over it.
    addToMiddle(icon, safeCreateForCCSprite("eventgroup_event_cover.png"), {});
    return icon;
}

Node* createFightIcon(const MapEntry& entry) {
    Sprite* icon =
        QuestIcon::createColosseumQuestIcon(entry.quests[0], entry.floor, entry.isLastFloor);
    // The rock goes on last and so lies over the finished icon.
    if (entry.isLocked) {
        addToMiddle(icon, safeCreateForCCSprite("colosseum_info_box_rock.png"), {2, 1});
    }
    return icon;
}

Sprite* createChampionIcon(const MapEntry& entry) {
    Sprite* icon = safeCreateForCCSprite("colosseum_info_box_001_bace.png");
    // The head is added between the back and the front picture. The front one is named by the
    // area: 3 gives "colosseum_info_box_3_002.png".
    addToMiddle(icon, createFigureHead(entry.characterId, 0.7f), {0, -4});
    addToMiddle(icon,
                safeCreateForCCSprite(
                    formatText("colosseum_info_box_%d_002.png", entry.firstQuest().areaId)),
                {});
    return icon;
}

}  // namespace

Sprite* createFigureHead(int characterId, float scale) {
    constexpr float kHeadFromTop = 34.5f;
    Sprite* head = UtilityForCharacter::getWorldMapCharacterSprite(characterId);
    // Without a texture there is nothing to cut, and the empty sprite is returned so that callers
    // can still add it.
    if (head->getTexture()) {
        const engine::Size size = head->getContentSize();
        // The cut starts at most a quarter down and is at most three quarters high, so it stays
        // inside the picture. A figure of 100 x 200 is cut from 34.5 with height 100; one of 80 x
        // 100 from 25 with height 75, which ends exactly at its edge.
        head->setTextureRect({0, std::min(kHeadFromTop, size.height / 4), size.width,
                              std::min(size.width, size.height * 0.75f)});
        head->setScale(scale);
    }
    return head;
}

void showWhile(Node* mark, std::function<bool()> isSeen) {
    // Never an empty text: LiveText would not tell of it at the start.
    LiveText::keep(
        mark, [isSeen = std::move(isSeen)] { return std::string(isSeen() ? "on" : "off"); },
        [mark](const std::string& state) { mark->setVisible(state == "on"); });
}

void showUntil(int64_t end, Node* mark) {
    // A missing mark is accepted because Plate::addAnimation may give none. At the second "end"
    // itself the mark is already hidden.
    if (mark && end > 0) {
        showWhile(mark, [end] { return Clock::wallSeconds() < end; });
    }
}

Node* createMapIcon(const MapEntry& entry) {
    Sprite* icon = nullptr;
    switch (entry.kind) {
    case MapEntry::Kind::Quest:
        if (entry.floor > 0) {
            return createFightIcon(entry);
        }
        icon = QuestIcon::createMapQuestIcon(entry.quests[0]);
        // The folder is marked already.
        if (!entry.isInFolder) {
            addOpenMark(icon, entry);
        }
        return icon;
    case MapEntry::Kind::Folder: icon = createFolderIcon(entry); break;
    case MapEntry::Kind::Group:
        icon =
            safeCreateForCCSprite(formatText("eventfolder_info_box_%03d.png", entry.iconColorId));
        break;
    case MapEntry::Kind::Colosseum:
        icon = safeCreateForCCSprite(MstAreaModel::getColosseumChipFileName(entry.id));
        if (!entry.bonusMiniIcon.empty()) {
            Node* sign = addToMiddle(icon, safeCreateForCCSprite(entry.bonusMiniIcon), {-18, -18});
            sign->setTag(SelectionStrip::TAG_OUTSIDE_FRAME);
            showUntil(entry.bonusEnd, sign);
        }
        break;
    case MapEntry::Kind::Library:
        icon = safeCreateForCCSprite(MstAreaModel::getEventOpenChipFileName());
        break;
    case MapEntry::Kind::Champion: icon = createChampionIcon(entry); break;
    case MapEntry::Kind::Offer:
        icon = entry.quests.size() > 1 ? createFolderIcon(entry) : createBox(entry.iconColorId);
        // Place and anchor are both zero, so the key's corner lies on the icon's corner.
        UtilityForKorvel::addChildAt(icon, safeCreateForCCSprite("event_stone_openquest_key.png"),
                                     {}, {});
        break;
    }
    addMarks(icon, entry);
    return icon;
}
