/*
 * Puts together one quest's row from pictures and lines at fixed places. The parts of the quest
 * come first; for a quest that isn't open, addLock then darkens all of them and lays the lock on
 * top, so that step has to stay last. The button is only a picture here: the caller gets it beside
 * the row and adds the tap itself.
 */
#include "scenes/world/VoyageQuestRow.h"

#include "data/character/CharacterDataFactory.h"
#include "data/voyage/VoyageArea.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/worldmap.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/world_map_voyage.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/CCMask.h"

using engine::Node;
using engine::Point;
using engine::Size;
using engine::Sprite;
using UtilityForKorvel::addChildAt;
using namespace rzlayout::world_map_voyage;
namespace text = rzresource::worldmap;

namespace {

void addLine(Node& parent, const std::string& words, const rzlayout::Layout& look,
             const Point& place, const Point& anchor) {
    RZSlideText* const line = RZSlideText::create(words, look);
    line->startInnerScheduler();
    addChildAt(&parent, line, place, anchor);
}

// In a window at the row's left; small where his picture hasn't come.
void addBoss(Node& row, int characterId) {
    constexpr Point kInMask{-80, 21};
    // Tries the masked figure first, then the icon. If both are null the place stays empty, and
    // the attribute below is still tried.
    if (Node* const figure = CCMask::createFromCorner(
            "grandvoyage_mask_character_quest.png",
            UtilityForCharacter::getCharacterLiteSkillFilename(characterId), kInMask, 1, {0, 0})) {
        addChildAt(&row, figure, {0, 0}, {0, 0});
    } else if (Node* const icon =
                   UtilityForCharacter::createNormalCharacterIconSprite(characterId)) {
        addChildAt(&row, icon, {60, 21}, {0.5F, 0});
    }
    // Either the data or the icon made from it may be null. The frame is drawn only with an icon,
    // so no empty frame is left.
    const auto data = CharacterDataFactory::createLiteCharacterDataFromMasterData(characterId);
    Sprite* const attribute =
        data ? UtilityForCharacter::createCharacterAttributeIcon(data->attribute) : nullptr;
    if (attribute) {
        Sprite* const frame =
            addPicture(row, "grandvoyage_frame_boss_attribute.png", {12, 56}, {0.5F, 0});
        const Size size = frame->getContentSize();
        addChildAt(frame, attribute, {size.width / 2, size.height / 2});
    }
}

void addPoints(Node& row, const VoyageQuest& quest) {
    Sprite* const box = addPicture(row, "grandvoyage_box_wheel_quest.png", {40, 6}, {0.5F, 0});
    const Size size = box->getContentSize();
    // The points are set against the number of levels, as 2 of 3 for a quest with three levels.
    // The size is cast because the format takes int.
    addNumber(*box,
              formatText(text::QUEST_CLEAR_STATUS.get(), quest.getPoints(),
                         static_cast<int>(quest.levels.size())),
              RZLabelAtlas::FONT_TYPE_NUMBER_16, {size.width - 3, size.height / 2}, {1, 0.5F});
    // The stamp's right edge meets that of the box, and half of its height stands above the box.
    if (quest.isComplete()) {
        addPicture(*box, "worldmap_sub_complete.png", {size.width, size.height}, {1, 0.5F});
    }
}

Sprite* addButton(Node& row, int stamina) {
    Sprite* const button =
        addPicture(row, "grandvoyage_btn_challenge_quest.png", {208, 5}, {0.5F, 0});
    // Anchored at its right end, so a cost with more digits grows to the left.
    addNumber(*button, std::to_string(stamina), RZLabelAtlas::FONT_TYPE_NUMBER_14_2,
              {button->getContentSize().width - 20, 11.5F}, {1, 0.5F});
    return button;
}

void addLock(Node& row, const std::string& questBefore) {
    constexpr float kDark = 0.5F;
    const Size size = row.getContentSize();
    // Reaches only what the row holds at this moment. The lock and its line are added afterwards
    // and keep their full brightness.
    UtilityForKorvel::multiplicationColorRecursive(&row, kDark);
    addPicture(row, "lock_unlock_icon.png", {size.width / 2, size.height / 2 + 12});
    addLine(row, formatText(text::VOYAGE_QUEST_LIST_LOCK_DESCRIPTION.get(), questBefore.c_str()),
            QUEST_LIST_ITEM_LOCK, {size.width / 2, size.height / 2 - 24}, {0.5F, 0});
}

}  // namespace

VoyageQuestRow VoyageQuestRow::create(const VoyageQuest& quest, const std::string& questBefore) {
    constexpr Size kSize{260, 81};
    Node* const row = Node::create();
    row->setContentSize(kSize);
    row->setAnchorPoint({0.5F, 0.5F});
    addPicture(*row, "grandvoyage_base_list_common.png", {kSize.width / 2, kSize.height / 2});
    // Without a boss id nothing is drawn at the left, neither figure nor attribute.
    if (quest.bossCharacterId > 0) {
        addBoss(*row, static_cast<int>(quest.bossCharacterId));
    }
    addLine(*row, text::VOYAGE_QUEST_LIST_MISSION_COUNT.get() + std::to_string(quest.battles),
            QUEST_LIST_ITEM_MISSION_COUNT, {254, 62}, {1, 0});
    addLine(*row, quest.name, QUEST_LIST_ITEM_QUEST_NAME, {26, 62}, {0, 0});
    // The badge needs both conditions: a locked quest hasn't been tried either, but isn't marked
    // as new.
    if (quest.isOpen && quest.tryCount == 0) {
        addPicture(*row, "grandvoyage_badge_new.png", {12, kSize.height - 3});
    }
    addPoints(*row, quest);
    Node* const button = addButton(*row, quest.stamina);
    Sprite* const plate =
        addPicture(*row, "grandvoyage_base_difficulty_s.png", {204, 38}, {0.5F, 0});
    const Size plateSize = plate->getContentSize();
    // A child of the plate, placed by the plate's size and ending 4 from its right edge.
    addLine(*plate, formatText(text::AREA_DIFFICULT_RANGE_OR_MORE.get(), quest.difficulty),
            QUEST_LIST_ITEM_DIFFICULTY, {plateSize.width - 4, plateSize.height / 2 + 1}, {1, 0.5F});
    if (!quest.isOpen) {
        addLock(*row, questBefore);
    }
    // A locked row still shows its darkened button picture; the null tells showQuests to make no
    // tap area for it.
    return {row, quest.isOpen ? button : nullptr};
}
