/*
 * Builds the page of one gacha: its background, the panel of prices, what the player has to pay
 * with, the time left and the buttons. init() stores the gacha and the callbacks first, as the
 * steps after it read them from the members. Prices come from getDrawWays() and become rows on
 * m_panel, while numbers that change while the page is open are kept fresh by LiveText. Taps leave
 * the page through the functions in Actions. The band is no part of init() and appears only once
 * showBand() is called.
 */
#include "scenes/gacha/GashaPage.h"

#include <algorithm>
#include <iterator>

#include "data/festival/FestivalGacha.h"
#include "data/gacha/UserGashaCoinManager.h"
#include "data/user/Login.h"
#include "data/user/UserDataManager.h"
#include "db/models/Period.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/RZLanguage.h"
#include "text/bar.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/bar.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TimeText.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForGashaCoin.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/ListButtons.h"
#include "ui/widgets/RZAttentionBadge.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Point;
using engine::Sprite;
using rzlayout::Layout;
namespace place = rzlayout::bar;
namespace text = rzresource::bar;

namespace {

// Drawing order of the page's children, from back to front. The coins' board lies at 2, between
// ground and panel, and the badge for friend draws goes one above the band.
constexpr int kGround = 0;
constexpr int kPanel = 5;
constexpr int kButtons = 6;
constexpr int kBand = 8;

// Digit pictures that hold small words, too: "10回 ... 個".
constexpr int kWhiteWords = RZLabelAtlas::FONT_TYPE_GASHA_WFITE_NUMBER_ICON;
constexpr int kWhiteNumber = RZLabelAtlas::FONT_TYPE_GASHA_WHITE_NUMBER;
constexpr int kAuroraWords = RZLabelAtlas::FONT_TYPE_GASHA_WFITE_NUMBER_ICON_AURORAJEWEL;

// Makes a new object on each call, so nothing about the player is held by the page.
UserDataObject user() {
    return UserDataManager::getInstance().createUserData();
}

// The layout's picture, for a parent that lies at the layout's own corner.
Sprite* groundOf(const Layout& layout) {
    Sprite* ground = UtilityForLayout::safeCreateForCCSprite(layout.getFilename());
    ground->setAnchorPoint({0, 0});
    return ground;
}

// The item still has no action; addButton() gives it one and puts it on the page.
RZMenuItemSprite* createItem(const Layout& layout) {
    auto* item =
        RZMenuItemSprite::create(UtilityForLayout::safeCreateForCCSprite(layout.getFilename()));
    item->setPosition(layout.getCenterPoint());
    item->enableTapAnimation();
    return item;
}

// Holds references, not copies, so what it names has to outlive it; findDrawButton() fills it with
// the shared text resources.
struct DrawButton {
    const rzresource::Resource& idle;
    const rzresource::Resource& pressed;
};

// The order of the tests decides. Friend gachas come first, then the currency that a paid draw
// takes, and only then the step, so a step gacha for aurora jewels gets the aurora button.
DrawButton findDrawButton(const OfferedGasha& gasha) {
    const GashaStep* const step = gasha.currentStep();
    if (gasha.type == GashaType::Friends) {
        return {text::SELECTABLE_GASHA_BUTTON_FRIEND_WAIT, text::SELECTABLE_GASHA_BUTTON_FRIEND};
    }
    if (gasha.getPaidType() == GashaType::SuperJewel) {
        return {text::SELECTABLE_GASHA_BUTTON_SUPER_JEWEL_WAIT,
                text::SELECTABLE_GASHA_BUTTON_SUPER_JEWEL_CHANCE};
    }
    if (step) {
        return {text::SELECTABLE_GASHA_BUTTON_RARE_CHANCE_WAIT,
                text::SELECTABLE_GASHA_BUTTON_RARE_CHANCE};
    }
    return {text::SELECTABLE_GASHA_BUTTON_RARE_WAIT, text::SELECTABLE_GASHA_BUTTON_RARE};
}

// Null means that the page has no band, either because none applies or because the film could not
// be made. A free schedule is looked at before the number of draws and the steps, and so overrules
// both.
RZSSPlayer* createBand(const OfferedGasha& gasha) {
    // Position is set only on a film that exists; callers get the null passed on.
    const auto atLayout = [](const Layout& layout) {
        RZSSPlayer* band = RZSSPlayer::create(layout.getFilename(), 0);
        if (band) {
            band->setPosition(layout.getCenterPoint());
        }
        return band;
    };
    if (gasha.freeSchedule) {
        // The band for free draws is left out when it is the draw of ten that is free.
        return gasha.freeSchedule->isFree10Gasha()
                   ? nullptr
                   : atLayout(place::SELECTABLE_GASHA_FREE_AVAIRABLE_BAND);
    }
    // The band promises one more, which only draws of many for jewels give.
    if (gasha.gasha.continuousTryCount <= 1 || gasha.type == GashaType::Friends) {
        return nullptr;
    }
    // Some steps only give something besides; then a draw is like any other.
    const GashaStep* const coming = gasha.comingStep();
    // The band with the step's number needs a current step, or a coming one that has a gacha of
    // its own. Otherwise the general band is used, which festivals go without.
    if (!gasha.currentStep() && !(coming && coming->gasha)) {
        return gasha.isFestival() ? nullptr
                                  : atLayout(place::SELECTABLE_GASHA_MULTIPLE_AVAIRABLE_BAND);
    }
    const auto digit = [](int value) {
        // Takes the last digit only, so 12 and 2 both name the picture ending in 02.
        return formatText("stepupgasha_times_twodigit_%02d.png", value % 10);
    };
    const int step = gasha.nextStep;
    // The films contain dummy digits, which are swapped for the real pictures by name. Step 7
    // fills the one digit with 07; step 12 takes the other film and fills it with 01 for the tens
    // and 02 for the units.
    RZSSPlayer* band =
        step < 10
            ? RZSSPlayer::create("stepupgasha_10ren_times_band_onedigit.ssd", 0,
                                 {{"stepupgasha_times_twodigit_00_dummy.png", digit(step)}})
            : RZSSPlayer::create("stepupgasha_10ren_times_band_twodigit.ssd", 0,
                                 {{"stepupgasha_times_twodigit_00_dummy.png", digit(step / 10)},
                                  {"stepupgasha_times_twodigit_01_dummy.png", digit(step)}});
    if (band) {
        band->setPosition(place::SELECTABLE_GASHA_STEPUP_AVAIRABLE_BAND.getCenterPoint());
    }
    return band;
}

}  // namespace

GashaPage* GashaPage::create(const OfferedGasha& gasha, const Actions& actions) {
    return engine::make<GashaPage>(gasha, actions);
}

bool GashaPage::init(const OfferedGasha& gasha, const Actions& actions) {
    if (!Node::init()) {
        return false;
    }
    // Copies, as the buttons' functions read these members long after init() has returned.
    m_gasha = gasha;
    m_actions = actions;
    setContentSize(place::SELECTABLE_GASHA_SCROLL_BG.getRect().size());
    addChild(groundOf(place::SELECTABLE_GASHA_SCROLL_BG), kGround);
    addPrices();
    // Friend gachas show the player's points in place of a period.
    if (gasha.type == GashaType::Friends) {
        addFriendPoints();
    } else {
        addPeriod();
    }
    // A festival shows its stones even if its gacha has a coin type too, so the two boards never
    // appear together.
    if (gasha.isFestival()) {
        addStones();
    } else if (gasha.currentGasha().coinType > 0) {
        addCoins();
    }
    // Needs both something to recommend and a function to show it; a button without an action
    // would be of no use.
    if (!gasha.recommended.empty() && actions.showRecommended) {
        RZMenuItemSprite* const item = createItem(place::SELECTABLE_GASHA_SCROLL_BTN_RECOMMENDED);
        if (!actions.showInformation) {
            // The button is lower where it takes the place of that for information, too.
            constexpr float kLower = 19;
            item->setPositionY(item->getPosition().y - kLower);
        }
        // Goes through the page, so the function gets the page's own copy of the gacha and not the
        // argument of init().
        addButton(item, [this] { m_actions.showRecommended(m_gasha); });
    }
    if (actions.showInformation) {
        addButton(createItem(place::SELECTABLE_GASHA_SCROLL_BTN_EVENT_INFO),
                  [this] { m_actions.showInformation(m_gasha); });
    }
    addDrawButton();
    return true;
}

// Puts the tap sound in front of the action, so callers pass only what the button does.
void GashaPage::addButton(RZMenuItemSprite* item, std::function<void()> action) {
    item->setCallback([action = std::move(action)](engine::MenuItem*) {
        SoundManager::playTapSE();
        action();
    });
    addMenu(item);
}

// Each item gets a menu of its own, so buttons can be added in any order with no shared menu to
// look after.
void GashaPage::addMenu(RZMenuItemSprite* item) {
    addChild(packageListButtons({item}, TouchPriority::LIST - 1), kButtons);
}

// ---- prices -------------------------------------------------------------------------------------

void GashaPage::addPrices() {
    std::vector<DrawWay> ways = getDrawWays(m_gasha, user());
    const bool isForTen = m_gasha.freeSchedule && m_gasha.freeSchedule->isFree10Gasha();
    // A festival's layout goes before that of a free draw of ten.
    const Layout& layout = m_gasha.isFestival()
                               ? place::SELECTABLE_GASHA_SCROLL_CONSUME_POINT_OUTAGE
                           : isForTen ? place::SELECTABLE_GASHA_SCROLL_CONSUME_FREE_10_POINT
                                      : place::SELECTABLE_GASHA_SCROLL_CONSUME_POINT;
    m_panel = Node::create();
    m_panel->setPosition(layout.getPoint());
    Sprite* ground = groundOf(layout);
    // The festival branch below moves the picture back to the panel's corner.
    ground->setPosition({-15, 2});
    m_panel->addChild(ground);
    addChild(m_panel, kPanel);

    // While the single draw is free, the draw of many still costs something. Its price is worked
    // out on a copy that has the paid type and no free schedule, and only ways of many are taken
    // over, so the paid single draw doesn't show up beside the free one. A free single and a paid
    // ten thus give two rows.
    if (m_gasha.type == GashaType::Free && !isForTen) {
        // Only the single draw is free.
        OfferedGasha paid = m_gasha;
        paid.type = m_gasha.getPaidType();
        paid.freeSchedule.reset();
        std::ranges::copy_if(getDrawWays(paid, user()), std::back_inserter(ways), &DrawWay::isMany);
    }
    // A festival shows one price alone and skips the rows below. If it has no way to draw, the
    // loop below has nothing to do either.
    if (m_gasha.isFestival() && !ways.empty()) {
        ground->setPosition({0, 0});
        addStonePrice(ways.front());
        return;
    }
    const float upper = place::SELECTABLE_GASHA_CONSUME_JEWEL_DESCRIPTION_POS.getPoint().y;
    const float lower = place::SELECTABLE_GASHA_CONSUME_MULTIPLE_JEWEL_DESCRIPTION_POS.getPoint().y;
    const bool isAurora = m_gasha.type == GashaType::SuperJewel;
    // The panel has two heights for rows, so further ways are left out.
    for (size_t i = 0; i < ways.size() && i < 2; ++i) {
        // Above the price in aurora jewels stands how many draws are left.
        const bool isUpper =
            ways.size() > 1 ? i == 0 : !isAurora && (!ways[i].isMany() || isForTen);
        addPriceRow(ways[i], isUpper ? upper : lower);
    }
    const auto left = getDrawsLeft(m_gasha, user());
    if (isAurora && left) {
        std::string words = text::GASHA_TOP_REMAIN_COUNT;
        constexpr std::string_view kGap = "    ";
        // The text marks the number's place with four spaces in a row. With 3 draws left, the
        // first such gap becomes "3"; a text without one is shown as it is.
        if (const size_t gap = words.find(kGap); gap != std::string::npos) {
            words.replace(gap, kGap.size(), std::to_string(*left));
        }
        m_panel->addChild(
            RZTextArea::createTextArea(words, place::SELECTABLE_GASHA_SEARCH_COUNT_LABEL_POS));
    }
}

// In the digit pictures other characters stand for "times" and "pieces".
void GashaPage::addStonePrice(const DrawWay& way) {
    constexpr Point kStone{22, 16};
    constexpr float kPriceHeight = 12;
    constexpr int kMostInGold = 99;
    const auto language = RZLanguage::getCurrentLanguage();
    const bool isEastern =
        language == RZLanguage::LANGUAGE_JAPANESE || language == RZLanguage::LANGUAGE_KOREAN;
    // The anchor is horizontal: 0 lets the words start at the point, 1 lets them end there.
    const auto add = [this](const std::string& words, int font, const Point& at, float anchor) {
        auto* const label = RZLabelAtlas::create(words, font);
        UtilityForKorvel::addChildAt(m_panel, label, at, {anchor, 0});
    };
    UtilityForKorvel::addChildAt(
        m_panel,
        UtilityForLayout::safeCreateForCCSprite(FestivalGacha::getStoneIcon(m_gasha.stoneType)),
        kStone);
    add(isEastern ? "10+1-" : "10+1", kWhiteWords,
        place::SELECTABLE_GASHA_CONSUME_JEWEL_DESCRIPTION_POS.getPoint(), 0);
    const Point end{place::SELECTABLE_GASHA_CONSUME_JEWEL_COUNT_POS.getPoint().x, kPriceHeight};
    // A price of 99 still has the first look; from 100 on the plain white digits are used.
    add(std::to_string(way.price),
        way.price > kMostInGold ? kWhiteNumber : RZLabelAtlas::FONT_TYPE_GASHA_GRA_NUMBER, end, 1);
    if (isEastern) {
        add(".", kWhiteWords, end, 0);
    }
}

// The words start at the left point and the price ends at the right one, so longer prices grow
// towards the words. Friend points are the exception: they take their places from layouts of their
// own and ignore y.
void GashaPage::addPriceRow(const DrawWay& way, float y) {
    const Point left{place::SELECTABLE_GASHA_CONSUME_JEWEL_DESCRIPTION_POS.getPoint().x, y};
    Point right{place::SELECTABLE_GASHA_CONSUME_JEWEL_COUNT_POS.getPoint().x, y};
    const std::string price = std::to_string(way.price);
    if (way.currency == DrawWay::Currency::FriendPoints) {
        // One draw and several have separate places, so both rows can stand on the panel at once.
        const bool isFirst = way.count == 1;
        const Layout& count = isFirst ? place::SELECTABLE_GASHA_CONSUME_FRIEND_COUNT
                                      : place::SELECTABLE_GASHA_CONSUME_MULTIPLE_FRIEND_COUNT;
        const Layout& points = isFirst ? place::SELECTABLE_GASHA_CONSUME_FRIEND_POINT
                                       : place::SELECTABLE_GASHA_CONSUME_MULTIPLE_FRIEND_POINT;
        m_panel->addChild(RZTextArea::createTextArea(
            formatText(text::SELECTABLE_GASHA_CONSUME_FRIEND_COUNT.get(), way.count), count));
        m_panel->addChild(
            RZTextArea::createTextArea(formatText(text::SELECTABLE_GASHA_CONSUME_FRIEND_POINT.get(),
                                                  static_cast<int>(way.price)),
                                       points));
        return;
    }
    // In the digit pictures other characters stand for "times", the currency and "pieces".
    const auto language = RZLanguage::getCurrentLanguage();
    const bool isEastern =
        language == RZLanguage::LANGUAGE_JAPANESE || language == RZLanguage::LANGUAGE_KOREAN;
    const bool isAurora = way.currency == DrawWay::Currency::SuperJewels;
    const std::string sign = isAurora ? "=" : ";<";
    // Only the words and signs are put together here, while the price is a label of its own. Many
    // draws for jewels give "10+1-*;<***." in Japanese and Korean and "10+1,*;<" elsewhere; for
    // aurora jewels "=" takes the place of ";<".
    const std::string words = way.isMany()
                                  ? (isEastern ? "10+1-*" + sign + "***." : "10+1,*" + sign)
                                  : (isEastern ? "***1-*" + sign + "***." : "*1-.,*" + sign);
    UtilityForKorvel::addChildAt(
        m_panel, RZLabelAtlas::create(words, isAurora ? kAuroraWords : kWhiteWords), left, {0, 0});
    if (isAurora) {
        // This sign takes one digit's width, that of jewels two.
        constexpr float kDigitWidth = 7;
        right.x -= kDigitWidth;
    }
    auto* number = RZLabelAtlas::create(
        price, isAurora ? RZLabelAtlas::FONT_TYPE_GASHA_GRA_NUMBER_ICON_AURORAJEWEL
                        : RZLabelAtlas::FONT_TYPE_GASHA_GRA_NUMBER);
    UtilityForKorvel::addChildAt(m_panel, number, right, {1, 0});
}

// ---- what the player has ------------------------------------------------------------------------

void GashaPage::addFriendPoints() {
    const Layout& layout = place::SELECTABLE_GASHA_SCROLL_CONSUME_FRIEND_POINT_BASE;
    Node* panel = Node::create();
    panel->setPosition(layout.getPoint());
    Sprite* ground = groundOf(place::SELECTABLE_GASHA_SCROLL_FRIEND_POINT_BG);
    // Raised by half its height, as groundOf() anchors the picture at its lower left corner.
    ground->setPosition({0, ground->getContentSize().height / 2});
    panel->addChild(ground);
    const auto addLine = [panel](const std::string& line, FontCodes::FONT_PATTERN pattern,
                                 const Layout& where) {
        RZLabelTTF* label = RZLabelTTF::createNormalFont(line, pattern);
        label->setAdjust(where.getRect(), FontCodes::FONT_ALIGNMENT_RIGHT);
        panel->addChild(label);
    };
    addLine(text::SELECTABLE_GASHA_CURRENT_FRIEND_POINT_DESCRIPTION, FontCodes::FONT_PATTERN_8,
            place::SELECTABLE_GASHA_SCROLL_CONSUME_FRIEND_POINT_DESCRIPTION);
    addLine(formatText(text::SELECTABLE_GASHA_CURRENT_FRIEND_POINT.get(), user().getFriendPoint()),
            FontCodes::FONT_PATTERN_13, place::SELECTABLE_GASHA_SCROLL_CONSUME_FRIEND_POINT_NUMBER);
    addChild(panel, kGround);

    const int draws = user().countFriendDraws(m_gasha.gasha.requiredPoint);
    // No badge is made for 0 draws, and a badge that could not be created is skipped as well.
    if (RZAttentionBadge* badge = draws > 0 ? RZAttentionBadge::create(draws) : nullptr) {
        badge->setPosition(place::SELECTABLE_GASHA_FRIEND_BADGE.getCenterPoint());
        addChild(badge, kBand + 1);
    }
}

void GashaPage::addCoins() {
    // Copied into a local, so that the label's function holds the number itself and not the page.
    const int type = m_gasha.currentGasha().coinType;
    Sprite* board = UtilityForLayout::createSpriteFromRZLayout(
        place::SELECTABLE_GASHA_SCROLL_CURRENT_COIN_BASE);
    if (Sprite* icon = UtilityForGashaCoin::createGashaCoinIcon(type)) {
        icon->setPosition(place::SELECTABLE_GASHA_SCROLL_COIN_IMAGE_POSITION.getPoint());
        board->addChild(icon);
    }
    // The "0" only fills the label until LiveText supplies the real quantity.
    auto* label = RZLabelAtlas::createWithLayout("0", kWhiteNumber,
                                                 place::SELECTABLE_GASHA_SCROLL_COIN_LABEL);
    // The exchange may take coins while the bar is open.
    LiveText::keep(label, [type] {
        return std::to_string(UserGashaCoinManager::getInstance().getGashaCoinQuantity(type));
    });
    board->addChild(label);
    addChild(board, 2);
    // Without an exchange function the board still shows the coins, only without the button.
    if (m_actions.exchangeCoins) {
        addButton(createItem(place::SELECTABLE_GASHA_SCROLL_BTN_COIN_EXCHANGE),
                  m_actions.exchangeCoins);
    }
}

void GashaPage::addStones() {
    constexpr Point kBoard{225, 30};
    Sprite* board = UtilityForLayout::safeCreateForCCSprite("gasha_outage_stone_top_board.png");
    board->setPosition(kBoard);
    Sprite* stone =
        UtilityForLayout::safeCreateForCCSprite(FestivalGacha::getStoneIcon(m_gasha.stoneType));
    stone->setPosition(place::SELECTABLE_GASHA_SCROLL_COIN_IMAGE_POSITION.getPoint());
    board->addChild(stone);
    // The number comes from the gacha's own data and stays as it was when the page was built.
    auto* label = RZLabelAtlas::create(std::to_string(m_gasha.stones), kWhiteNumber);
    // Right-aligned 10 short of the board's edge: on a board 120 wide the number ends at 110.
    UtilityForKorvel::addChildAt(board, label, {board->getContentSize().width - 10, 13}, {1, 0.5f});
    addChild(board, kBand);
}

// Shows one of three things: a countdown to the player's personal end, the gacha's period, or
// nothing if it has no end worth naming.
void GashaPage::addPeriod() {
    const int64_t start = m_gasha.gasha.startAt->timeStamp();
    const int64_t end = m_gasha.gasha.endAt->timeStamp();
    const bool isForBeginners = m_gasha.type == GashaType::Beginner;
    const int64_t personalEnd = m_gasha.personalEnd;
    // A personal end goes before the general period, which is then not shown at all.
    if (personalEnd > 0) {
        const Layout& layout = place::SELECTABLE_GASHA_REST_SPECIAL_GASHA_TIME_AREA;
        Node* panel = Node::create();
        panel->setPosition(layout.getPoint());
        if (RZSSPlayer* light = RZSSPlayer::create("selectable_endtime_effect_anim.ssd", 0)) {
            light->setPosition(UtilityForKorvel::getNodeCenter(layout.getRect().size()));
            panel->addChild(light);
        }
        panel->addChild(UtilityForLayout::createSpriteFromRZLayout(
            place::SELECTABLE_GASHA_REST_SPECIAL_GASHA_TIME_TEXT_LEFT));
        auto* label = RZLabelAtlas::createWithLayout(
            "", RZLabelAtlas::FONT_TYPE_GACHA_TIME_NOMAL,
            place::SELECTABLE_GASHA_REST_SPECIAL_GASHA_TIME_TEXT_MIDDLE);
        LiveText::keep(label, [personalEnd] {
            // Stops at 0 once the end has passed, so no negative time appears. With 93784 seconds
            // left the label reads 26:03:04; hours are capped at 999.
            const int64_t left = std::max<int64_t>(personalEnd - Login::getServerTime(), 0);
            return formatText("%d:%02d:%02d", static_cast<int>(std::min<int64_t>(left / 3600, 999)),
                              static_cast<int>(left % 3600 / 60), static_cast<int>(left % 60));
        });
        panel->addChild(label);
        addChild(panel, kButtons);
        return;
    }
    // About a hundred years in seconds, 3153600000. That is more than 32 bits with a sign can
    // hold, hence the LL.
    constexpr int64_t kEndless = 100LL * 365 * 86400;
    // An end of 0 or one too far off counts as no end, and the panel is left out. Beginner gachas
    // are exempt, as their label runs to the change of day and doesn't use the end.
    if (!isForBeginners && (end <= 0 || end - Login::getServerTime() > kEndless)) {
        return;
    }
    const Layout& layout = isForBeginners
                               ? place::SELECTABLE_GASHA_SCROLL_BEGINNER_FREE_GASHA_PERIOD
                               : place::SELECTABLE_GASHA_SCROLL_PERIOD;
    Node* panel = Node::create();
    panel->setPosition(layout.getPoint());
    panel->addChild(groundOf(layout));
    panel->addChild(RZLabelTTF::createWithLayout(
        text::SELECTABLE_GASHA_TIME_LIMIT_DESCRIPTION,
        isForBeginners ? place::SELECTABLE_BEGINNER_FREE_GASHA_TIME_LIMIT_DESCRIPTION
                       : place::SELECTABLE_GASHA_TIME_LIMIT_DESCRIPTION));
    RZLabelTTF* label = RZLabelTTF::createWithLayout(
        " ", isForBeginners ? place::SELECTABLE_BEGINNER_FREE_GASHA_TIME_LIMIT
                            : place::SELECTABLE_GASHA_TIME_LIMIT);
    // Everything needed is copied in, the festival flag included, so the function doesn't reach
    // back into the page.
    LiveText::keep(label, [=, isFeast = m_gasha.isFestival()] {
        const int64_t now = Login::getServerTime();
        // The festival counts its last day in hours from the first second on.
        constexpr int64_t kDay = 86400;
        // Holds only for the one second in which exactly 86400 remain; with 86399 left
        // countdownStr() takes over.
        return isForBeginners                 ? UtilityForDateTime::getTimeLabelNextDayChange(now)
               : isFeast && end - now == kDay ? std::string("24:00")
                                              : UtilityForDateTime::countdownStr(now, start, end);
    });
    panel->addChild(label);
    addChild(panel, kPanel);
}

// ---- the draw button ----------------------------------------------------------------------------

void GashaPage::addDrawButton() {
    const Layout& layout = place::SELECTABLE_GASHA_BUTTON_RARE;
    RZMenuItemSprite* item = UtilityForLayout::createBlankRZMenuItemFromRZLayout(layout);
    item->setBeginTapTarget([this](engine::MenuItem*) {
        SoundManager::playTapSE();
        press();
    });
    item->setCallback([this] { m_actions.draw(m_gasha); });
    addMenu(item);
    const std::string file = m_gasha.isFestival() ? "gasha_button_gasha_outage_wait.ssd"
                                                  : findDrawButton(m_gasha).idle.get();
    m_idle = RZSSPlayer::create(file, 0);
    // Without the film the button is invisible but still works.
    if (m_idle) {
        m_idle->setPosition(layout.getCenterPoint());
        addChild(m_idle, kButtons);
    }
}

// Swaps the resting film for the pressed one until that has run out. m_pressed doubles as the sign
// that it is running, so further taps in the meantime don't start a second one.
void GashaPage::press() {
    if (m_pressed) {
        return;
    }
    m_pressed = RZSSPlayer::create(m_gasha.isFestival() ? "gasha_button_gasha_outage.ssd"
                                                        : findDrawButton(m_gasha).pressed.get(),
                                   1);
    // The swap needs both films. If either is missing, m_pressed goes back to null, so that the
    // next tap isn't taken for one during a running film.
    if (!m_pressed || !m_idle) {
        m_pressed = nullptr;
        return;
    }
    m_idle->setVisible(false);
    m_pressed->setPosition(m_idle->getPosition());
    addChild(m_pressed, kButtons);
    // Brings the resting film back before the pressed one goes, so the button doesn't vanish
    // between them. The pointer is cleared last, as it is needed for the removal, and that lets
    // press() work again.
    m_pressed->setCallbackForEndOfAnimation([this](engine::Node*) {
        m_idle->setVisible(true);
        m_pressed->removeFromParent();
        m_pressed = nullptr;
    });
}

// Can be called repeatedly: a band that exists is kept. Where createBand() gave none, each call
// asks again.
void GashaPage::showBand() {
    if (!m_band) {
        m_band = createBand(m_gasha);
        if (m_band) {
            addChild(m_band, kBand);
        }
    }
}
