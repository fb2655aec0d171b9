/*
 * Shows the entrance of the exchange, with doors to the item store, the jewel store and the trade
 * of characters. initAppearance() stacks the parts by the values of Depth, so their place in front
 * or behind doesn't hang on the order of the calls. It ends with greet(), which may play a talk
 * over the finished screen. createExchangePoints() stands outside the class because
 * CharacterTradeScene shows the same plate.
 */
#include "scenes/shop/ExchangeEntranceScene.h"

#include "data/shop/ItemExchangeManager.h"
#include "data/user/Login.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/character/MstExtraditionRateScheduleModel.h"
#include "db/models/user/UserConditionModel.h"
#include "engine/Director.h"
#include "engine/Sprite.h"
#include "scenes/shop/AdvertisedPrize.h"
#include "scenes/shop/CharacterTradeScene.h"
#include "scenes/shop/ExchangeStoreScene.h"
#include "scenes/shop/Talk.h"
#include "sound/SoundManager.h"
#include "text/itemexchange.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/itemexchange.h"
#include "ui/popup/HelpTopics.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItem.h"

using namespace rzlayout::itemexchange;
using Condition = UserConditionModel;
namespace text = rzresource::itemexchange;

namespace {

// Higher values lie in front. addPeople() also uses the depths just below and above DEPTH_PERSON,
// so 2 and 4 are taken as well.
enum Depth {
    DEPTH_PERSON = 3,
    DEPTH_DOOR_FRAME = 6,
    DEPTH_POINTS = 7,
    DEPTH_POSTER = 8,
    DEPTH_DOORS = 10,
    DEPTH_SIGNS = 11,
    DEPTH_BONUS = 12,
};

}  // namespace

// The points are read once, when the plate is made, so a changed amount needs a new plate. The
// caller has to add the node to its screen.
engine::Node* createExchangePoints() {
    constexpr int64_t kMost = 999'999'999;
    engine::Node* const plate = UtilityForLayout::createSpriteFromRZLayout(FOOTER_HAVE_POINT_BASE);
    const int64_t points = UserDataManager::getInstance().createUserData().getExchangePoint();
    // Only amounts above the limit get the semicolon: 999,999,999 is shown as it is, while
    // 1,000,000,000 becomes 999999999 with the mark behind it.
    plate->addChild(RZLabelAtlas::createWithLayout(
        points > kMost ? std::to_string(kMost) + ";" : std::to_string(points),
        RZLabelAtlas::FONT_TYPE_GACHA_TIME_NOMAL_B, FOOTER_HAVE_POINT_LABEL));
    return plate;
}

void ExchangeEntranceScene::initAppearance() {
    engine::Sprite* const port = setBackground(ENTRANCE_BACKGROUND.getFilename());
    port->setAnchorPoint({0, 0});
    port->setPosition({0, 61});
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_CHARACTER);
    getCommonMenu()->setDayChangeChecked(true);
    setSceneTitleWithBackButton(text::SCENE_TITLE, false, UtilityForScene::title::EXCHANGE);
    setInformationBarText(text::SCENE_INFORMATION_BAR);
    SoundManager::fadeOutAndPlayBGM("bgm_06_sallon.ogg");
    getBaseLayer()->addChild(createExchangePoints(), DEPTH_POINTS);
    addDoors();
    addPeople();
    addTradeBonus();
    // Without an advertised prize both the poster and its sound are left out.
    if (engine::Node* poster = createAdvertisedPrize()) {
        poster->setPosition(ENTRANCE_FEATURED_ITEM.getCenterPoint());
        getBaseLayer()->addChild(poster, DEPTH_POSTER);
        UIAnimation::dropIn(poster);
        SoundManager::playSE("se_sys_koukanjo.ogg");
    }
    getBaseLayer()->addChild(UtilityForLayout::createCCMenuFromRZLayout(
        HELP_BUTTON,
        [this] {
            if (!isBusy()) {
                SoundManager::playTapSE();
                showHelp();
            }
        },
        kNoTag, TouchPriority::LIST));
    startFade();
    m_isBackKeyEnabled = true;
    // Comes last, so that the talk lies over a complete screen.
    greet();
}

// ---- the doors ----------------------------------------------------------------------------------

void ExchangeEntranceScene::addDoors() {
    getBaseLayer()->addChild(
        UtilityForLayout::createSpriteFromRZLayout(ENTRANCE_MOVE_BUTTON_BACKGROUND),
        DEPTH_DOOR_FRAME);
    // The size of the store button serves as the tap area of all three doors.
    const engine::Size size = ENTRANCE_TO_STORE_BUTTON.getRect().size();
    // Each door brings a function instead of a scene, so the next scene is created only when the
    // door is tapped.
    addDoor("tradeport_item_button.ssd", "tradeport_item_txt.ssd", {160, 158}, size,
            [] { return new ExchangeStoreScene(StoreLook::ITEMS); });
    addDoor("tradeport_jewelry_button.ssd", "tradeport_jewelry_txt.ssd", {60, 145}, size,
            [] { return new ExchangeStoreScene(StoreLook::JEWELS); });
    addDoor(ENTRANCE_TO_CHARACTER_SELL_BUTTON_SSD.getFilename(),
            ENTRANCE_TO_CHARACTER_SELL_BUTTON_TEXT.getFilename(), {256, 145}, size,
            [] { return new CharacterTradeScene; });
}

// A door is made of two animations and a separate tap area at the same place. If an animation
// can't be created it is skipped, and the door still works.
void ExchangeEntranceScene::addDoor(const char* door, const char* sign, const engine::Point& place,
                                    const engine::Size& size,
                                    const std::function<RZSceneBase*()>& next) {
    const auto add = [&](const char* file, int depth) {
        RZSSPlayer* player = RZSSPlayer::create(file, 0);
        if (player) {
            player->setPosition(place);
            getBaseLayer()->addChild(player, depth);
        }
        return player;
    };
    RZSSPlayer* const picture = add(door, DEPTH_DOORS);
    add(sign, DEPTH_SIGNS);
    // The function is captured by value, because the button outlives the argument.
    RZMenuItem* area = RZMenuItem::create([this, next] {
        if (!isBusy()) {
            SoundManager::playTapSE();
            replaceScene(next());
        }
    });
    area->setContentSize(size);
    area->setPosition(place);
    // The area has no picture of its own, so the push is shown on the door's animation, if there
    // is one.
    if (picture) {
        area->setBeganTapTarget([picture] { UIAnimation::buttonPushAction(picture); });
    }
    getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(area, TouchPriority::LIST),
                             DEPTH_DOORS);
}

// Puts one layer of bubbles behind the figure and one in front of it. A part whose animation is
// missing is left out.
void ExchangeEntranceScene::addPeople() {
    const auto add = [this](const rzlayout::Layout& part, const engine::Point& place, int depth) {
        if (RZSSPlayer* player = RZSSPlayer::create(part.getFilename(), 0)) {
            player->setPosition(place);
            getBaseLayer()->addChild(player, depth);
        }
    };
    const engine::Point middle = UtilityForKorvel::getGameWindowCenter();
    add(ENTRANCE_BACKGROUND_BUBBLE_BACK, middle, DEPTH_PERSON - 1);
    add(ENTRANCE_NAVI_CHARACTER, ENTRANCE_NAVI_CHARACTER.getPoint(), DEPTH_PERSON);
    add(ENTRANCE_BACKGROUND_BUBBLE_FRONT, middle, DEPTH_PERSON + 1);
}

void ExchangeEntranceScene::addTradeBonus() {
    const auto bonus = MstExtraditionRateScheduleModel::getCurrentSchedule(Login::getServerTime());
    engine::Sprite* mark =
        bonus ? UtilityForLayout::safeCreateForCCSprite(bonus->buttonDecorationFileName) : nullptr;
    // Past this check bonus is set too, since the mark is only made from one.
    if (!mark) {
        return;
    }
    mark->setPosition(ENTRANCE_BONUS_SCHEDULE_SPRITE.getPoint());
    getBaseLayer()->addChild(mark, DEPTH_BONUS);
    // The text serves as a state here: it is empty while the bonus runs and "over" afterwards, and
    // the mark is visible only while it is empty. With an end at 1000 the mark still shows at 1000
    // and is gone at 1001, without rebuilding the screen.
    LiveText::keep(
        mark,
        [end = bonus->endAt->timeStamp()] { return Login::getServerTime() > end ? "over" : ""; },
        [mark](const std::string& state) { mark->setVisible(state.empty()); });
}

// ---- words --------------------------------------------------------------------------------------

void ExchangeEntranceScene::greet() {
    // Chooses between three cases: the welcome on a first visit, the talk about a new prize if the
    // featured one has changed since it was last recorded, and silence otherwise.
    const int64_t newest = ItemExchangeManager::getInstance().getLastStartedFeaturedItemTime();
    const bool isFirst = !Condition::isShowedItemExchangeHelp();
    if (!isFirst && !Condition::wasChangedFeaturedItem(newest)) {
        return;
    }
    // Both facts are stored before the talk starts, so leaving in the middle doesn't bring it
    // back. The prize is recorded on a first visit too, or the next visit would announce it as
    // new.
    Condition::updateShowedItemExchangeHelp(true);
    Condition::updateLastShowedFeaturedItem(newest);
    const rzlayout::Layout& talk = isFirst ? ENTRANCE_WELCOME_SSD : ENTRANCE_NEW_ITEM_SSD;
    // The help follows the talk only for a newcomer, and others can open it with the button.
    talkOver(*this, talk.getFilename(), [this, isFirst] {
        if (isFirst) {
            showHelp();
        }
    });
}

void ExchangeEntranceScene::showHelp() {
    constexpr int kHeight = 240;
    showHelpPictures(*this, {HELP_SPRITE.getFilename()}, kHeight);
}

void ExchangeEntranceScene::backButtonPressed() {
    SoundManager::playTapSE();
    // With another scene below, this one was laid over it and simply makes way.
    if (engine::Director::instance().getSceneCount() > 1) {
        popScene();
        return;
    }
    // As the only scene it has nothing to return to, so the key works on the footer's overlays: it
    // closes an open one, or else opens the one for characters.
    FooterOverlays& overlays = getCommonMenu()->getFooter().getOverlays();
    if (!overlays.close()) {
        overlays.open(FOOTER_OVERLAY_CHARACTER);
    }
}
