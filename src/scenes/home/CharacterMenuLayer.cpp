/*
 * Builds the footer's menu for characters and ships: buttons that lead to other screens, badges
 * with counts, and plates that tell until when a rate is better. The plate of the skill campaign
 * takes the place of the reinforcement rate's plate and gives it back when the campaign ends, so
 * init has to add the rate first. Each time the menu is about to open outside the tutorial, the
 * server is asked about the collection, and its answer sets the mark on that button.
 */
#include "scenes/home/CharacterMenuLayer.h"

#include <algorithm>

#include "data/character/CollectionBook.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/Login.h"
#include "data/user/UserDataManager.h"
#include "db/models/RZAppConfig.h"
#include "db/models/master/character/MstCompositionRateScheduleModel.h"
#include "db/models/master/character/MstExtraditionRateScheduleModel.h"
#include "db/models/user/UserCharacterNewModel.h"
#include "db/models/user/UserShipNewModel.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/json/ServerObject.h"
#include "net/http/ServerCall.h"
#include "text/common.h"
#include "ui/animation/UIAnimation.h"
#include "ui/frame/FooterMenu.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/attention_badge.h"
#include "ui/layout/character_menu.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZSceneBase.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"

using engine::Node;
using engine::Sprite;
using namespace rzlayout::character_menu;

// The layouts of one plate: the picture, the end time and the word after it. They are references,
// so whatever is passed in has to outlive the call that builds the plate.
struct CharacterMenuLayer::Decoration {
    const rzlayout::Layout& picture;
    const rzlayout::Layout& time;
    const rzlayout::Layout& until;
};

FooterOverlay* CharacterMenuLayer::create(FooterMenu& footer) {
    return engine::make<CharacterMenuLayer>(footer);
}

bool CharacterMenuLayer::init(FooterMenu& footer) {
    if (!FooterPanel::init(FOOTER_OVERLAY_CHARACTER, footer)) {
        return false;
    }
    addChild(UtilityForLayout::createSpriteFromRZLayout(BACKGROUND));
    const RZAppConfig& config = RZAppConfig::getInstance();
    const std::pair<const rzlayout::Layout&, WayOut> ways[] = {
        {DECK, WayOut::CrewEdit},
        {REINFORCE, WayOut::Reinforcement},
        {EVOLUTION, WayOut::Evolution},
        {SELL, WayOut::CharacterSale},
        {BOX, WayOut::CharacterBox},
        {LIMIT_BREAKING, WayOut::LimitBreak},
        {SHIP_FOR_LIMIT_BREAKING, WayOut::Dockyard},
        {COLLECTION, WayOut::Collection},
    };
    for (const auto& [layout, way] : ways) {
        addWay(layout, way);
    }
    // This button is there in any case; the config only decides whether it can be pressed. The
    // item exchange below is left out altogether when its config is off.
    addWay(EFFECT_PENCIL, WayOut::EffectPencil)->setEnabled(config.enableEffectPencil);
    if (!TutorialProgress::isInTutorial()) {
        addReinforceRate();
        if (config.enablePrizeExchange) {
            addWay(ITEM_EXCHANGE, WayOut::ItemExchange);
            addExchangeRate();
        }
    }
    if (UserDataManager::getInstance().isValidSkillLevelUpFixed()) {
        addSkillCampaign();
    }
    addCloseButton(CLOSE);
    addBadge(UserCharacterNewModel::getCount(), rzlayout::attention_badge::POP_CHARLIST);
    addBadge(UserShipNewModel::getCount(),
             rzlayout::attention_badge::POP_SHIPLIST_FOR_LIMIT_BREAKING);
    return true;
}

// ---- what is better for a time ------------------------------------------------------------------

Node* CharacterMenuLayer::addDecoration(const Decoration& decoration, const std::string& picture,
                                        int64_t endAt) {
    Sprite* plate =
        UtilityForLayout::createSpriteFromFilenameWithWithRZLayout(picture, decoration.picture);
    RZLabelAtlas* time = UtilityForLayout::createNumberFromRZLayout(
        UtilityForDateTime::secondToTimeStr(endAt, rzresource::common::SHORT_DATE_FORMAT),
        RZLabelAtlas::FONT_TYPE_WMPC_TIME, decoration.time);
    Sprite* until = UtilityForLayout::safeCreateForCCSprite(decoration.until.getFilename());
    // The time and the word after it stand in the middle, and never reach beyond the button.
    constexpr float kGap = 2;
    constexpr float kMargin = 8;
    const float room = decoration.picture.getRect().width - 2 * kMargin;
    const float whole = time->getContentSize().width + kGap + until->getContentSize().width;
    // Shrinks the text when it is too wide but never enlarges it. On a picture 100 wide the room
    // is 84; a time of 80 and a word of 18 make 100 with the gap, so the scale is 0.84.
    const float scale = std::min(1.0f, room / whole);
    // Half of what the scaled text leaves free goes to the left. In the example above, on a plate
    // 100 wide, that is (100 - 84) / 2 = 8, just the margin.
    engine::Point place{(plate->getContentSize().width - whole * scale) / 2,
                        decoration.time.getPoint().y};
    for (Node* const part : {static_cast<Node*>(time), static_cast<Node*>(until)}) {
        // With the anchor in the lower left corner, place.x is the left edge of each part. The
        // time of 80 moves it on by (80 + 2) * 0.84, so the gap shrinks along with the text.
        part->setAnchorPoint({0, 0});
        part->setScale(scale);
        part->setPosition(place);
        place.x += (part->getContentSize().width + kGap) * scale;
    }
    // As children of the plate, the time and the word are hidden and shown together with it.
    plate->addChild(time);
    plate->addChild(until);
    addChild(plate, 2);
    return plate;
}

void CharacterMenuLayer::addReinforceRate() {
    // Without a current schedule no plate is made and m_reinforceRate stays null, which the
    // campaign code has to allow for.
    if (const auto schedule =
            MstCompositionRateScheduleModel::getCurrentSchedule(Clock::wallSeconds())) {
        m_reinforceRate = addDecoration(
            {REINFORCE_RATE_CHANGE, REINFORCE_RATE_CHANGE_TIME, REINFORCE_RATE_CHANGE_MADE},
            schedule->buttonDecorationFileName, schedule->endAt->timeStamp());
    }
}

void CharacterMenuLayer::addExchangeRate() {
    // The schedule is chosen by the server's time here, while the reinforcement rate goes by
    // Clock. The plate isn't kept in a member, since nothing changes it later.
    if (const auto schedule =
            MstExtraditionRateScheduleModel::getCurrentSchedule(Login::getServerTime())) {
        addDecoration({ITEM_EXCHANGE_RATE_CHANGE, ITEM_EXCHANGE_RATE_CHANGE_TIME,
                       ITEM_EXCHANGE_RATE_CHANGE_MADE},
                      schedule->buttonDecorationFileName, schedule->endAt->timeStamp());
    }
}

void CharacterMenuLayer::addSkillCampaign() {
    constexpr float kFadeTime = 0.5f;
    constexpr engine::Point kTimePlace{45, 18};
    Sprite* plate = UtilityForLayout::safeCreateForCCSprite("common_wmpc_btn_skil100_limit.png");
    plate->setPosition(REINFORCE.getCenterPoint() + engine::Point{0, 5});
    addChild(plate, 2);
    // Only one of the two plates shows at a time. There may be none to hide: in the tutorial the
    // rate isn't added at all.
    if (m_reinforceRate) {
        m_reinforceRate->setVisible(false);
    }
    RZLabelTTF* left =
        RZLabelTTF::createWithColor("", FontCodes::FONT_PATTERN_9, FontCodes::FONT_COLOR_RED);
    left->setPosition(UtilityForKorvel::getNodeCenter(plate->getContentSize()) + kTimePlace);
    plate->addChild(left);
    const auto showRate = [this] {
        if (m_reinforceRate) {
            // The plate was hidden above, so it has to be made visible again before the fade can
            // be seen.
            m_reinforceRate->setVisible(true);
            UIAnimation::fadeInAll(m_reinforceRate, nullptr, kFadeTime);
        }
    };
    // At the end the last time stays, to fade with its plate.
    LiveText::keep(left, [this, plate, showRate, time = std::string()]() mutable {
        // The captured time lives on from call to call, which is why the lambda is mutable. It is
        // refreshed only while the campaign is valid.
        const UserDataManager& user = UserDataManager::getInstance();
        if (user.isValidSkillLevelUpFixed()) {
            time = user.getSkillLevelUpFixedRestTextString();
        } else if (!std::exchange(m_isCampaignOver, true)) {
            // The exchange lets only the first call after the end in here; later refreshes of the
            // text must not start the fade again. The rate's plate follows once this one has
            // faded.
            UIAnimation::fadeOutAll(plate, engine::Call::create(showRate), kFadeTime);
        }
        return time;
    });
}

// ---- the collection -----------------------------------------------------------------------------

void CharacterMenuLayer::willOpen() {
    if (TutorialProgress::isInTutorial()) {
        return;
    }
    const auto read = [this](const JsonTree& reply) {
        // The answer is kept in CollectionRewards as well, outside this layer. A count of 3 shows
        // the mark, a count of 0 hides it.
        CollectionRewards::isAnyOpen = ServerObject(reply).integer("collection_badge_count") > 0;
        setCollectionMark(CollectionRewards::isAnyOpen);
    };
    const auto request = [&](RZHttpAgent& agent, auto done) {
        callServer(agent, {.path = "/crew_menu"}, read, done);
    };
    // Nothing is done with the result, because the mark is all that depends on the answer and read
    // sets it.
    askServer(
        &getFooter().getScene(), request, [](ASYNC_RESULT) {}, Waiting::Clear);
}

void CharacterMenuLayer::setCollectionMark(bool isShown) {
    // The mark is made when it is first needed and from then on only shown or hidden, so opening
    // the menu again doesn't add a second one.
    if (!m_collectionMark && isShown) {
        const engine::Rect button = COLLECTION.getRect();
        m_collectionMark = UtilityForLayout::safeCreateForCCSprite(
            rzlayout::attention_badge::COMMON_ATTENTION_EXCLAMATION.getFilename());
        // The mark's position lies 12 inside the button's far corner: a button at x 100 that is 60
        // wide gets it at x 148.
        m_collectionMark->setPosition(
            {button.x + button.width - 12, button.y + button.height - 12});
        addChild(m_collectionMark, 2);
    }
    if (m_collectionMark) {
        m_collectionMark->setVisible(isShown);
    }
}
