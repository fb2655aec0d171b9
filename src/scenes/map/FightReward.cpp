/*
 * Builds the reward badge of a fight and the board that appears while it is pressed. The bonus is
 * looked up by the first quest of the fight, and without one there is no badge at all. The badge
 * itself takes no touches: an item without a picture lies over it, adds the board when a tap
 * begins and removes it when the tap ends. Both callbacks find the board by the tag kDetails, so
 * no pointer to it is kept.
 */
#include "scenes/map/FightReward.h"

#include "data/character/CharacterType.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/colosseum/MstColosseumQuestBonusModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/map/MapEntry.h"
#include "text/colosseum.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/layout/colosseum.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using namespace rzlayout::colosseum;
using engine::Node;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
using Bonus = MstColosseumQuestBonusModel;
namespace text = rzresource::colosseum;

namespace {

constexpr int kDetails = 1;  // their tag

struct Words {
    Node* icon = nullptr;
    std::string name;
    std::string amount;  // a format
};

// Books and sweets are characters too, and counted in their own way.
const rzresource::StringResource& amountOf(int groupId) {
    // The type decides the wording of the amount. The support materials form a range with both
    // ends included, and cotton candy is counted with them though it is tested separately; what is
    // neither sweet nor book gets the wording for characters.
    const CHARACTER_DATA_TYPE type = getCharacterDataType(groupId);
    const bool isSweet =
        type == CHARACTER_DATA_COTTON_CANDY || (type >= CHARACTER_DATA_FIRST_SUPPORT_MATERIAL &&
                                                type <= CHARACTER_DATA_LAST_SUPPORT_MATERIAL);
    const bool isBook =
        type == CHARACTER_DATA_NORMAL_SKILL_BOOK || type == CHARACTER_DATA_SECRET_BOOK;
    return isSweet  ? text::BONUS_INFO_COTTON_CANDY
           : isBook ? text::BONUS_INFO_BOOKS
                    : text::BONUS_INFO_CHARACTER;
}

// Gathers what the board shows, with the amount still a format that createDetails fills with the
// quantity. An unknown kind or a character without master data gives empty Words, and the board
// then appears without icon and amount.
Words describe(const Bonus& bonus) {
    const auto item = [](const char* file, const std::string& name, const std::string& amount) {
        return Words{safeCreateForCCSprite(file), name, amount};
    };
    switch (bonus.getKind()) {
    case Bonus::KIND_CHARACTER:
        if (const auto character = MstCharacterModel::createModel(bonus.contentId)) {
            return {UtilityForCharacter::createNormalCharacterIconSprite(bonus.contentId),
                    character->name, amountOf(character->groupId)};
        }
        return {};
    case Bonus::KIND_MONEY:
        return item("common_crell_item_t.png", text::BONUS_NAME_CRELL, text::BONUS_INFO_CRELL);
    case Bonus::KIND_JEWEL:
        return item("common_jewele_t.png", text::BONUS_NAME_JEWEL,
                    text::BONUS_INFO_JEWEL_OR_SHIP_ITEM);
    case Bonus::KIND_SHIP_ENHANCE:
        return item("common_ship_item_t.png", text::BONUS_NAME_SHIP_ITEM,
                    text::BONUS_INFO_JEWEL_OR_SHIP_ITEM);
    default: return {};
    }
}

void addText(Node* board, const std::string& line, const rzlayout::Layout& layout) {
    RZSlideText* slide = RZSlideText::create(line, layout);
    slide->startInnerScheduler();
    board->addChild(slide);
}

Node* createDetails(const Bonus& bonus) {
    const Words words = describe(bonus);
    Node* board = safeCreateForCCSprite(QUESTINFO_BONUS_DETAIL_BASE.getFilename());
    addText(board, words.name, QUESTINFO_BONUS_NAME_POSITION);
    if (!words.amount.empty()) {
        addText(board, formatText(words.amount, bonus.quantity.value()),
                QUESTINFO_BONUS_INFO_POSITION);
    }
    if (words.icon) {
        words.icon->setScale(0.85f);
        addChildAt(board, words.icon, QUESTINFO_BONUS_ICON_POSITION.getPoint(), {});
    }
    return board;
}

// The last fight has a badge of its own, the others say which one it is.
RZSSPlayer* createBadge(const MapEntry& fight) {
    // Two questions choose among four looks: whether the fight is cleared and whether it is the
    // last floor.
    const rzlayout::Layout& look =
        fight.isClear
            ? fight.isLastFloor ? QUESTINFO_BONUS_SPRITE_CLEAR_FINAL : QUESTINFO_BONUS_SPRITE_CLEAR
        : fight.isLastFloor ? QUESTINFO_BONUS_SPRITE_FINAL
                            : QUESTINFO_BONUS_SPRITE;
    RZSSTextureChangeData number;
    // Only the looks with a number need their picture swapped: floor 3 gives
    // colosseum_btn_reward03_01.png. For the last floor the list of changes stays empty.
    if (!fight.isLastFloor) {
        number.emplace_back("coloseum_reward_pop_round_dummy.png",
                            formatText("colosseum_btn_reward%02d_01.png", fight.floor));
    }
    return RZSSPlayer::create(look.getFilename(), 0, number);
}

}  // namespace

Node* FightReward::create(const MapEntry& fight, int buttonPriority) {
    const auto bonus = Bonus::getQuestBonusInfoFromQuestId(fight.firstQuest().questId);
    if (!bonus) {
        return nullptr;
    }
    Node* reward = Node::create();
    if (Node* badge = createBadge(fight)) {
        reward->addChild(badge);
    }
    // An empty node that only gives the item its size. The size comes from the plain badge,
    // whichever of the four looks is shown.
    Node* area = Node::create();
    area->setContentSize(QUESTINFO_BONUS_SPRITE.getRect().size());
    auto* item = RZMenuItemSprite::create(area);
    item->setTapGuardEnabled(false);
    // The bonus is copied into the callback, since the local one ends with create. The reward is
    // held as a plain pointer, which works because the item hangs below it in the same tree.
    item->setBeginTapTarget([reward, bonus = *bonus] {
        // Both layouts are given in the same coordinates, while the board becomes a child of the
        // badge's node, so the difference is needed: a board centred at (200, 300) and a badge at
        // (260, 240) give (-60, 60).
        const engine::Point away =
            QUESTINFO_BONUS_DETAIL_BASE.getRect().center() - QUESTINFO_BONUS_SPRITE.getPoint();
        // A board left from an earlier tap goes first, so that two never lie on top of each other.
        reward->removeChildByTag(kDetails);
        addChildAt(reward, createDetails(bonus), away, {0.5f, 0.5f}, kDetails);
    });
    item->setEndTapTarget([reward] { reward->removeChildByTag(kDetails); });
    RZMenu* menu = RZMenu::createWithItem(item);
    menu->setPosition({0, 0});
    menu->setTouchPriority(buttonPriority);
    reward->addChild(menu);
    return reward;
}
