/*
 * Builds the quest signs by laying pictures and numbers on one base sprite, which goes back to the
 * caller. Each of the three public functions chooses its base and the parts that tell what kind of
 * quest it is. All of them then share addState for the mark, the jewel and the stamina. Parts are
 * placed through add, so their offsets count from the middle of the base.
 */
#include "scenes/map/QuestIcon.h"

#include "data/quest/QuestDataManager.h"
#include "data/quest/QuestInfo.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/RZLanguage.h"
#include "text/areamap.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/area_map.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;
namespace places = rzlayout::area_map;

namespace {

// From the icon's middle.
void add(Sprite* icon, Node* part, const Point& offset) {
    UtilityForKorvel::addChildAt(icon, part,
                                 UtilityForKorvel::getNodeCenter(icon->getContentSize()) + offset);
}

RZLabelTTF* createNumber(int number, const rzlayout::Layout& look) {
    return RZLabelTTF::createNormalFont(std::to_string(number), look.getFontPattern());
}

void addState(Sprite* icon, const QuestInfo& quest) {
    // Both marks share one place, so a quest that is cleared and still flagged as new shows the
    // clear mark alone.
    if (quest.isClear() || quest.isNew) {
        const auto& mark =
            quest.isClear() ? places::QUESTICON_CLEAR_MARK : places::QUESTICON_NEW_MARK;
        add(icon, safeCreateForCCSprite(mark.getFilename()), {0, -25});
    }
    if (quest.canReceiveJewel) {
        add(icon, safeCreateForCCSprite(places::QUESTICON_JEWEL.getFilename()), {20, -20});
    }
    add(icon, createNumber(quest.getStamina(), places::QUESTICON_STAMINA_TEXT), {12, -12});
}

Sprite* createBox(const QuestInfo& quest) {
    // The number is padded with zeros: an iconColorId of 7 gives "areamap_info_box_007.png".
    return safeCreateForCCSprite(formatText("areamap_info_box_%03d.png", quest.iconColorId));
}

void addDifficulty(Sprite* icon, const QuestInfo& quest) {
    if (quest.difficulty <= 0) {
        return;
    }
    add(icon,
        safeCreateForCCSprite(formatText("areamap_info_box_level_%d.png",
                                         QuestDataManager::getDifficultyIndex(quest.difficulty))),
        {0, 0});
    RZLabelTTF* level = createNumber(quest.difficulty, places::QUESTICON_STAMINA_TEXT);
    const int color = QuestDataManager::getDifficultyColorCode(quest.difficulty);
    // The lowest byte of the code is the first colour component: 0x332211 becomes {0x11, 0x22,
    // 0x33}. A negative code leaves the label in the colour of its font.
    if (color >= 0) {
        level->setColor(engine::Color3{static_cast<uint8_t>(color),
                                       static_cast<uint8_t>(color >> 8),
                                       static_cast<uint8_t>(color >> 16)});
    }
    const bool isFrench = RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_FRENCH;
    add(icon, level, {isFrench ? 7.0f : 15.0f, 5});
}

}  // namespace

Sprite* QuestIcon::createEventQuestIcon(const QuestInfo& quest) {
    Sprite* icon = createBox(quest);
    addDifficulty(icon, quest);
    addState(icon, quest);
    return icon;
}

Sprite* QuestIcon::createMapQuestIcon(const QuestInfo& quest) {
    constexpr int kStory = 1;
    Sprite* icon = createBox(quest);
    // A story episode that is also a challenge counts as a story. Neither of the two shows its
    // difficulty, as their own parts take the middle of the sign.
    if (quest.episodeDisplayType == kStory) {
        add(icon, createNumber(quest.episodeNumber, places::QUESTICON_EP_NUMBER_TEXT), {-5, 8});
        add(icon,
            RZLabelTTF::createNormalFont(rzresource::areamap::STORY,
                                         places::QUESTICON_EP_UNIT_TEXT.getFontPattern()),
            {12, 6});
    } else if (quest.isChallenge()) {
        add(icon, safeCreateForCCSprite(places::QUESTICON_CHALLENGE.getFilename()), {0, 4});
    } else {
        addDifficulty(icon, quest);
    }
    addState(icon, quest);
    if (quest.beginnersQuest) {
        add(icon, safeCreateForCCSprite(places::QUESTICON_BEGINNERS.getFilename()), {-18, 20});
    }
    return icon;
}

Sprite* QuestIcon::createColosseumQuestIcon(const QuestInfo& quest, int number, bool isLast) {
    Sprite* icon = safeCreateForCCSprite("colosseum_info_box_001_bace.png");
    // The last fight has a picture of its own and no number. For area 12 the files are
    // "colosseum_info_box_12_001.png" and "colosseum_info_box_12_final.png".
    add(icon,
        safeCreateForCCSprite(
            formatText(isLast ? "colosseum_info_box_%d_final.png" : "colosseum_info_box_%d_001.png",
                       quest.areaId)),
        {0, 0});
    if (!isLast) {
        add(icon, createNumber(number, places::QUESTICON_EP_NUMBER_TEXT), {-11, 7});
    }
    addState(icon, quest);
    return icon;
}
