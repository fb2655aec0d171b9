/*
 * Builds the popup that asks whether to enter an area. show() stacks difficulty, clear gifts,
 * characters and story in one scrolled column and gathers the tap areas of the character icons
 * alongside, then hands both to the popup with the caller's two callbacks. findRewards() later
 * finds the gifts on such a panel by a tag that show() set.
 */
#include "scenes/world/AreaPanel.h"

#include "data/character/CharacterDataFactory.h"
#include "data/quest/AreaProgress.h"
#include "data/quest/QuestDataManager.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/world/AreaInfo.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/RZLanguage.h"
#include "text/areamap.h"
#include "text/common.h"
#include "text/worldmap.h"
#include "ui/character/CharacterVisit.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/layout/world_map_pop.h"
#include "ui/popup/Popup.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/RewardContent.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForShip.h"

using engine::Node;
using UtilityForLayout::safeCreateForCCSprite;
namespace text = rzresource::worldmap;
namespace layout = rzlayout::world_map_pop;

namespace {

constexpr float kWidth = 250;
// Links show() with findRewards(). The first node found with it is taken, so nothing else on the
// panel may carry the same tag.
constexpr int kGiftTag = 9301;

std::string tellDifficulty(const AreaInfo& area) {
    const int least = area.difficultMin;
    const int most = area.difficultMax;
    std::string words;
    // A bound of 0 or less counts as not given. 3 and 7 make a range; 3 and 0, 0 and 3, or 3 and 3
    // make the single 3. No bounds at all, or a reversed pair such as 7 and 3, leave the words
    // empty.
    if (least > 0 && least < most) {
        words = formatText(text::AREA_DIFFICULT_RANGE.get(), least, most);
    } else if (least > 0 ? most <= 0 || most == least : most > 0) {
        words = formatText(text::AREA_DIFFICULT_SINGLE.get(), least > 0 ? least : most);
    }
    // Added to whatever is there, so the challenge may also stand alone when no normal difficulty
    // was told.
    if (area.challengeDifficult > 0 && QuestDataManager::isOpenChallengeQuest(area.areaId)) {
        words += formatText(text::AREA_CHALLENGE_DIFFICULT.get(), area.challengeDifficult);
    }
    return words;
}

Node* createIcon(const AreaClearBonus& gift) {
    const int id = gift.contentId;
    RZCharacterIconSprite* icon = nullptr;
    switch (gift.contentType) {
    case AreaClearBonus::JEWEL:
        icon = RZCharacterIconSprite::create(RewardContent{.type = "Jewel"}.getIconFilename());
        break;
    case AreaClearBonus::CHARACTER:
        icon = UtilityForCharacter::createNormalCharacterIconSprite(id);
        break;
    case AreaClearBonus::SHIP:
        // Returns at once because a ship's picture is a plain sprite, which cannot take the
        // multiplied number added below. So a ship shows no quantity.
        return safeCreateForCCSprite(
            UtilityForShip::getShipFilename(id, UtilityForShip::PICTURE_ICON));
    case AreaClearBonus::OTHER: break;
    }
    // Null for a gift of another kind, or if no icon could be made; show() leaves such gifts out.
    if (icon) {
        icon->addMultipliedNumber(gift.quantity);
    }
    return icon;
}

}  // namespace

void AreaPanel::show(RZNormalScene& screen, int areaId, const std::function<void()>& enter,
                     const std::function<void()>& cancelled) {
    const std::optional<AreaInfo> area = AreaInfo::createAreaInfo(areaId);
    // For an unknown area no popup appears, and neither enter nor cancelled is called.
    if (!area) {
        return;
    }
    // A new player goes to his first island.
    const bool isFirst = TutorialProgress::get() == TutorialProgress::kWorldMap;
    InfoColumn column(kWidth);
    // The heading is added together with its words, so an empty text leaves no lone heading.
    const auto addWords = [&](const rzlayout::Layout& title, const std::string& words) {
        if (!words.empty()) {
            column.addPicture(title.getFilename());
            column.addNode(RZTextArea::createTextAreaAutoResizeHeight(
                words, kWidth - 20, {.alignment = FontCodes::FONT_ALIGNMENT_CENTER}));
        }
    };
    addWords(layout::AREA_INFO_TITLE_DIFFICULT, tellDifficulty(*area));
    std::vector<ScrolledTaps::Area> taps;
    // The id is copied, but the screen is held by reference and has to outlive the popup. The
    // character is made at the tap; if there is none for the id, just the sound is played.
    const auto leadToDetails = [&screen, &taps](Node* icon, int id) {
        taps.push_back({icon, [&screen, id] {
                            SoundManager::playTapSE();
                            if (const auto character =
                                    CharacterDataFactory::createCharacterDataFromMasterData(id)) {
                                CharacterVisit::recommended().of(*character).open(screen);
                            }
                        }});
    };
    std::vector<Node*> gifts;
    for (const AreaClearBonus& bonus : getAreaClearBonuses(areaId)) {
        if (Node* const icon = createIcon(bonus)) {
            gifts.push_back(icon);
            if (bonus.contentType == AreaClearBonus::CHARACTER) {
                leadToDetails(icon, bonus.contentId);
            }
        }
    }
    if (!gifts.empty()) {
        // One tag on the first icon is enough, as findRewards() wants the place where the row
        // begins.
        gifts.front()->setTag(kGiftTag);
        column.addPicture(layout::AREA_INFO_TITLE_CLEAR_BONUS.getFilename());
        column.addIcons(gifts);
    }
    std::vector<Node*> characters;
    for (const int64_t id : area->recommendCharacterIds) {
        Node* const icon =
            UtilityForCharacter::createNormalCharacterIconSprite(static_cast<int>(id));
        if (icon) {
            characters.push_back(icon);
            leadToDetails(icon, static_cast<int>(id));
        }
    }
    if (!characters.empty()) {
        column.addPicture(layout::AREA_INFO_TITLE_DROP_CHARACTER.getFilename());
        column.addIcons(characters);
    }
    addWords(layout::AREA_INFO_TITLE_STORY, area->description);

    // Has to come after both loops that fill the list. The icons stay visible in the tutorial but
    // lead nowhere.
    if (TutorialProgress::isInTutorial()) {
        taps.clear();
    }
    constexpr float kHeight = 300;
    using namespace rzresource::areamap;
    const bool isKorean = RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_KOREAN;
    // On a new player's first visit the condition of the second button is false, which leaves him
    // the one that enters. The taps are moved into the popup, so the list is not to be used after
    // this.
    screen.popups().show(
        {.title = area->name,
         .isTitleOnBand = true,
         .rows = {8, PopupRow::scrolled(column.build(), kHeight, std::move(taps)),
                  text::CONFIRM_ENTRY_AREA},
         .width = 300,
         .buttons = {
             {.label = isKorean ? EXTRA_QUEST_POPUP_CHARENGE : rzresource::common::OK_STR,
              .then = enter,
              .tag = OK},
             {.label = isKorean ? EXTRA_QUEST_POPUP_NOT_CHARENGE : text::AREA_INFORMATION_CLOSE,
              .then = cancelled,
              .when = [isFirst] { return !isFirst; },
              .isBack = true}}});
}

// Searches depth first, testing a child's tag before going below it; the panel's own tag is not
// looked at. The result is the icon's upper left corner in world coordinates, or nothing if the
// area has no gifts to show.
std::optional<engine::Point> AreaPanel::findRewards(const Node& panel) {
    for (const auto& part : panel.getChildren()) {
        if (part->getTag() == kGiftTag) {
            return part->convertToWorldSpace({0, part->getContentSize().height});
        }
        if (const auto below = findRewards(*part)) {
            return below;
        }
    }
    return std::nullopt;
}
