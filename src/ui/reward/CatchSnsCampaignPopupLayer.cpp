/*
 * Runs a campaign popup in two rounds on one layer. At first a creature appears, with two lines
 * and the buttons to share or cancel; later showReward() clears this away and plays a second
 * animation for what was won, with the usual OK button. m_hasReward tells the rounds apart and
 * decides about the buttons and the back key. m_lines holds the texts of the current round and has
 * to be set before the descriptions are made.
 */
#include "ui/reward/CatchSnsCampaignPopupLayer.h"

#include <utility>

#include "db/models/Rows.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/sns_campaign.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

using engine::Node;
using engine::Point;
using namespace QuestResult;
using namespace rzresource::sns_campaign;

namespace {

// The lines are drawn over the creature, and the buttons over both.
enum CampaignZOrder { Z_CREATURE = 2, Z_LINES = 3, Z_BUTTONS = 50 };

std::string itemName(int64_t id) {
    return findRows<MstLimitBreakItemModel>(MstLimitBreakItemModel::UniqueId == id)
        .first(&MstLimitBreakItemModel::name, "");
}

struct Lot {
    std::string line;
    std::string image;
};

// Chooses the text and the picture of a reward by its kind. A kind without a case of its own is
// told as coins.
Lot lotOf(const Reward& reward) {
    const int64_t count = reward.quantity;
    switch (reward.kind) {
    case REWARD_STAMINA_MEAT:
        // With an id the line names the item and its count; id 0 means plain stamina, whose line
        // has neither.
        return {reward.id ? formatText(GET_LINE_2_STAMINA_ITEM.get(), itemName(reward.id), count)
                          : GET_LINE_2_STAMINA_RECOVER.get(),
                "worldmap_velmosk_slot01.png"};
    case REWARD_JEWEL:
        return {formatText(GET_LINE_2_MAGICK_STONE.get(), count), "worldmap_velmosk_slot02.png"};
    case REWARD_SHIP_PARTS:
        return {formatText(GET_LINE_2_SHIP_ITEM.get(), count), "worldmap_velmosk_slot03.png"};
    case REWARD_CHARACTER: {
        // The character may be missing from the master data; the line then has an empty name,
        // while the icon still goes by the id.
        const auto character = MstCharacterModel::createModel(static_cast<int>(reward.id));
        return {formatText(GET_LINE_2_CHARACTER.get(),
                           character ? character->name.value() : std::string()),
                UtilityForCharacter::getCharacterIconFilename(static_cast<int>(reward.id))};
    }
    default: return {formatText(GET_LINE_2_COIN.get(), count), "worldmap_velmosk_slot05.png"};
    }
}

}  // namespace

CatchSnsCampaignPopupLayer* CatchSnsCampaignPopupLayer::create(std::function<void()> share,
                                                               std::function<void()> cancel) {
    return engine::make<CatchSnsCampaignPopupLayer>(std::move(share), std::move(cancel));
}

// The callbacks and lines are stored before the base's init(), so that they are in place for
// whatever it shows. Both callbacks must be given, as they are called without a check.
bool CatchSnsCampaignPopupLayer::init(std::function<void()> share, std::function<void()> cancel) {
    m_share = std::move(share);
    m_cancel = std::move(cancel);
    m_lines[0] = CATCH_LINE_1;
    m_lines[1] = CATCH_LINE_2;
    return RZAchievementPopupLayer::init();
}

// ---- the creature -------------------------------------------------------------------------------

void CatchSnsCampaignPopupLayer::showRewardPlate() {
    RZSSPlayer* creature = RZSSPlayer::create("worldmap_discovery_velmosk_02_anim.ssd", 0);
    if (!creature) {
        // No animation means no "txt" callback, so the lines are shown right away.
        showGetDescription();
        return;
    }
    // The animation repeats, but the catch is told once.
    creature->setCallbackWithTag("txt", [this](Node*) {
        // The exchange returns the old value: false at the first pass, which shows the lines, and
        // true at each repeat, which does nothing.
        if (!std::exchange(m_isTold, true)) {
            showGetDescription();
        }
    });
    creature->setPosition(UtilityForKorvel::getGameWindowCenter());
    addChild(creature, Z_CREATURE);
}

void CatchSnsCampaignPopupLayer::showOkButton() {
    // Once the reward is there, nothing is left to choose and the base's own button is enough.
    if (m_hasReward) {
        RZAchievementPopupLayer::showOkButton();
        return;
    }
    using namespace rzlayout::world_map_pop;
    const auto createButton = [this](const std::string& text,
                                     RZCommonButton::BUTTON_COLOR_TYPE color,
                                     const rzlayout::Layout& layout, const TapAction& action) {
        RZCommonButton* button = RZCommonButton::createMediumButton(
            text, color, RZCommonButton::FONT_COLOR_NORMAL, &layout);
        button->setCallback(action);
        // The layout's position is taken as one on the whole screen and turned into one within
        // this layer.
        button->setPosition(convertToNodeSpace(button->getPosition()));
        return button;
    };
    // Sharing leaves the popup open, so that showReward() can go on in it; cancelling ends it.
    RZMenu* menu = RZMenu::create(
        {createButton(TWEET_BUTTON_LABEL, RZCommonButton::BUTTON_ORANGE, TWEET_BUTTON,
                      [this] {
                          SoundManager::playTapSE();
                          m_share();
                      }),
         createButton(TWEET_BUTTON_CANCEL, RZCommonButton::BUTTON_BROWN, CANCEL_BUTTON,
                      {this, &CatchSnsCampaignPopupLayer::cancelled})});
    // The menu lies at the layer's origin, so the positions converted for the layer also hold
    // inside the menu.
    menu->setPosition({0, 0});
    menu->setTouchPriority(getTouchPriority() - 1);
    addChild(menu, Z_BUTTONS);
}

void CatchSnsCampaignPopupLayer::cancelled() {
    // The caller hears of the cancelling first, as the delegate that follows may take the popup
    // away.
    m_cancel();
    callOkButtonDelegate();
}

void CatchSnsCampaignPopupLayer::backKeyPressed() {
    // Before the reward the back key counts as cancelling; afterwards the base handles it.
    m_hasReward ? RZAchievementPopupLayer::backKeyPressed() : cancelled();
}

// ---- the reward ---------------------------------------------------------------------------------

void CatchSnsCampaignPopupLayer::showReward(const Reward& reward) {
    const Lot lot = lotOf(reward);
    // Set before playLot(), whose end calls showOkButton(); with the flag still false that would
    // bring the share buttons back.
    m_hasReward = true;
    removeAllItemInPopup();
    // The order turns round here: what was won stands in the first line and the general text in
    // the second.
    m_lines[0] = lot.line;
    m_lines[1] = GET_LINE_1;
    playLot(lot.image);
}

void CatchSnsCampaignPopupLayer::playLot(const std::string& image) {
    playTitle("worldmap_discovery_velmosk_04_anim.ssd");
    const auto finish = [this](Node*) {
        showGetDescription();
        showOkButton();
    };
    // The drawn reward's picture takes the place of the animation's own slot image.
    RZSSPlayer* lot = RZSSPlayer::create("worldmap_velmosk_slot_anime_1.ssd", 1,
                                         {{"worldmap_velmosk_slot.png", image}});
    if (!lot) {
        // Without the animation its end is played by hand, or the popup would be left without
        // lines and button.
        finish(nullptr);
        return;
    }
    // Unlike the creature's callback this one has no guard, so the tag must come up once; each
    // further call would add the lines and the button again.
    lot->setCallbackWithTag("txt", finish);
    lot->setPosition(UtilityForKorvel::getGameWindowCenter());
    addChild(lot, Z_CREATURE);
}

// ---- its two lines ------------------------------------------------------------------------------

Node* CatchSnsCampaignPopupLayer::addLine(const std::string& text, float y) {
    RZSlideText* line = RZSlideText::create(
        text, {.width = 260, .height = 60, .pattern = FontCodes::FONT_PATTERN_16_B});
    line->setAnchorPoint({0.5f, 0.5f});
    // The y is counted from the top of the screen, so the line at 310 stands above the one at 330.
    // It is turned to the engine's direction first and then to this layer's space.
    line->setPosition(convertToNodeSpace(UtilityForKorvel::convertToGL({160, y})));
    line->startInnerScheduler();
    addChild(line, Z_LINES);
    return line;
}

Node* CatchSnsCampaignPopupLayer::getDescription() {
    return addLine(m_lines[0], 310);
}

Node* CatchSnsCampaignPopupLayer::getSubDescription() {
    return addLine(m_lines[1], 330);
}

Node* CatchSnsCampaignPopupLayer::getComplementDescription() {
    // Gives an empty line in place of null, so that the caller still gets a node.
    return addLine("", 330);
}
