/*
 * Shows login stamp cards one after the other and calls a function after the last. showNext clears
 * the layer and hands the next card to showCard, which builds the sheet of squares and schedules
 * stamp; when the stamp's animation has run, touch is enabled. A tap then reaches goOn, which
 * slides in the following sheet if the card has one, or else fades out and returns to showNext.
 * The member pointers belong to the card on show, so they have to be renewed with it.
 */
#include "ui/popup/LoginStampLayer.h"

#include "engine/Actions.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UtilityForDateTime.h"
#include "sound/SoundManager.h"
#include "text/login_stamp.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/login_stamp.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/RewardContent.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForScene.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;
using namespace rzresource::login_stamp;
namespace layout = rzlayout::login_stamp;

namespace {

// Orders the layer's children from back to front. DEPTH_STAMP is used inside m_sheets, so it
// counts against the sheets alone: the stamp still lies behind the papers and texts of the layer.
enum Depth {
    DEPTH_SHEETS = 1,
    DEPTH_PAPERS,
    DEPTH_TALK = 4,
    DEPTH_GUIDE,
    DEPTH_TEXT,
    DEPTH_STAMP,
    DEPTH_GLITTER,
};

RewardContent contentOf(const MstLoginStampBonusModel& bonus) {
    // The three plus values are added into one: 10, 20 and 5 make 35.
    return {.type = bonus.contentType,
            .id = bonus.contentId,
            .quantity = bonus.quantity,
            .plusValue = bonus.plusStamina + bonus.plusAttack + bonus.plusHealing};
}

// The square's own picture wins; without one, the first bonus gives its icon. A square with
// neither returns an empty name.
std::string pictureOf(const LoginStampCard::Square& square) {
    if (!square.square.thumbnailImageFile.value().empty() || square.bonuses.empty()) {
        return square.square.thumbnailImageFile;
    }
    return contentOf(square.bonuses.front()).getIconFilename();
}

std::string nameOf(const LoginStampCard::Square& square) {
    if (!square.square.bonusName.value().empty() || square.bonuses.empty()) {
        return square.square.bonusName;
    }
    return contentOf(square.bonuses.front()).getName();
}

// Looks through the whole list of bonuses, unlike the picture and the name, which go by the first
// alone.
bool hasTicket(const LoginStampCard::Square& square) {
    return std::ranges::any_of(square.bonuses, [](const MstLoginStampBonusModel& bonus) {
        return bonus.getContentType() == REWARD_CONTENT_GACHA_TICKET;
    });
}

RZLabelTTF* createLabel(const std::string& text, const Point& position) {
    RZLabelTTF* label = RZLabelTTF::createNormalFont(text, FontCodes::FONT_PATTERN_10);
    label->setPosition(position);
    return label;
}

}  // namespace

LoginStampLayer* LoginStampLayer::create(std::vector<LoginStampCard> cards,
                                         std::function<void()> done, int priority) {
    return engine::make<LoginStampLayer>(std::move(cards), std::move(done), priority);
}

bool LoginStampLayer::init(std::vector<LoginStampCard> cards, std::function<void()> done,
                           int priority) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_cards = std::move(cards);
    m_done = std::move(done);
    setTouchPriority(priority);
    setKeyEnabled(true);
    showNext();
    return true;
}

void LoginStampLayer::showNext() {
    // Stops a stamp that is still scheduled and removes the old nodes before a new card is built.
    // The pointers to them are then cleared, because later steps take null to mean that this card
    // lacks the part.
    unscheduleAll();
    removeAllChildren();
    m_nextSheet = m_today = m_mailAlert = nullptr;
    m_talk = nullptr;
    m_bonusName = nullptr;
    m_todayPicture.clear();
    m_isTouchable = false;
    if (m_next < m_cards.size()) {
        showCard(m_cards[m_next++]);
        return;
    }
    // Takes the function into a local first, since removing the layer may destroy it; after the
    // removal no member may be touched.
    const auto done = std::exchange(m_done, {});
    removeFromParent();
    if (done) {
        done();
    }
}

// ---- a card -------------------------------------------------------------------------------------

void LoginStampLayer::showCard(const LoginStampCard& card) {
    constexpr float kStampDelay = 0.4f;
    constexpr float kDarkness = 0.6f;
    // Without it the card would lie among the home screen's buttons.
    addChild(UtilityForScene::createBlackBackground(kDarkness), -1);
    // Holds both sheets and later the stamp, so that one slide moves them together.
    m_sheets = Node::create();
    addChild(m_sheets, DEPTH_SHEETS);
    Node* const sheet = createSheet(card, false);
    sheet->setPosition(layout::BG_SMALL.getPoint());
    m_sheets->addChild(sheet);
    if (!card.nextSquares.empty()) {
        m_nextSheet = createSheet(card, true);
        // Waits one window width to the right, hidden, until goOn slides the holder to the left.
        m_nextSheet->setPosition(layout::BG_SMALL.getPoint() +
                                 Point{UtilityForKorvel::getWinSize().width, 0});
        m_nextSheet->setVisible(false);
        m_sheets->addChild(m_nextSheet);
    }
    Sprite* const title = safeCreateForCCSprite(card.campaign.titleImageFile);
    title->setPosition(layout::TITLE_IMAGE_POS.getPoint());
    addChild(title, DEPTH_PAPERS);
    if (RZSSPlayer* const glitter =
            RZSSPlayer::create(layout::TITLE_KIRAKIRA_ANIM.getFilename(), 0)) {
        glitter->setPosition(UtilityForKorvel::getGameWindowCenter());
        addChild(glitter, DEPTH_GLITTER);
    }
    addTerm(card);

    for (const LoginStampCard::Square& square : card.squares) {
        // Without a square for today, the picture name stays empty and m_bonusName null, which
        // showBonusName allows for.
        if (square.square.day == card.day) {
            m_todayPicture = pictureOf(square);
            m_bonusName = RZSlideText::create(nameOf(square),
                                              {.width = 180,
                                               .height = 30,
                                               .pattern = FontCodes::FONT_PATTERN_13,
                                               .color = FontCodes::FONT_COLOR_ORANGE_NO_SHADOW});
            m_bonusName->setPosition(layout::ITEM_SLIDE_TEXT.getPoint());
            m_bonusName->setVisible(false);
            addChild(m_bonusName, DEPTH_TEXT);
            if (hasTicket(square)) {
                m_mailAlert =
                    UtilityForLayout::createSpriteFromRZLayout(layout::GASHA_TICKET_MAIL_ALERT);
                m_mailAlert->setVisible(false);
                addChild(m_mailAlert, DEPTH_TEXT);
            }
        }
    }

    m_touchPrompt = UtilityForLayout::createSSPlayerFromRZLayout(layout::TOUCH_ANIM);
    m_touchPrompt->setVisible(false);
    addChild(m_touchPrompt, DEPTH_TEXT);
    // An empty sprite of the window's size serves as the button, so a tap anywhere counts; goOn
    // itself decides whether it's time.
    Sprite* const screen = Sprite::create();
    screen->setContentSize(UtilityForKorvel::getWinSize());
    RZMenuItemSprite* anywhere = RZMenuItemSprite::create(screen);
    anywhere->setPosition(UtilityForKorvel::getGameWindowCenter());
    anywhere->setTapGuardEnabled(false);
    anywhere->setCallback({this, &LoginStampLayer::goOn});
    m_menu = UtilityForLayout::packageCommonButton(anywhere, getTouchPriority() - 1);
    addChild(m_menu);
    scheduleOnce(&LoginStampLayer::stamp, kStampDelay);
}

void LoginStampLayer::addTerm(const LoginStampCard& card) {
    const int64_t start = card.campaign.startAt->timeStamp();
    const int64_t end = card.campaign.endAt->timeStamp();
    const int64_t unset = UtilityForDateTime::getUnsetTime();
    // A term with just one end set isn't shown, as the text needs both.
    if (start == unset || end == unset) {
        return;
    }
    const auto text = [](int64_t time) {
        return UtilityForDateTime::secondToTimeStr(time, LOGIN_STAMP_START_AT);
    };
    addChild(UtilityForLayout::createSpriteFromRZLayout(layout::BG_TERM), DEPTH_PAPERS);
    addChild(createLabel(formatText(LOGIN_STAMP_TERM.get(), text(start), text(end)),
                         layout::BG_TERM.getPoint()),
             DEPTH_PAPERS);
}

Node* LoginStampLayer::createSheet(const LoginStampCard& card, bool isNext) {
    struct Grid {
        float scale;
        float columnGap;
        float rowGap;
    };
    const auto& squares = isNext ? card.nextSquares : card.squares;
    const bool isLarge = squares.size() > 8;
    const Grid grid = isLarge ? Grid{0.9f, 4, 10} : Grid{1, 10, 15};
    // More than 8 squares go five to a row, fewer in at most two rows: 7 squares give (7 + 1) / 2
    // = 4 columns.
    const size_t columns = isLarge ? 5 : (squares.size() + 1) / 2;
    constexpr float kRaised = 62;  // leaves room for what the mascot says
    Sprite* const sheet = safeCreateForCCSprite(isLarge ? layout::BG_LARGE.getFilename()
                                                        : layout::BG_SMALL.getFilename());
    const Point middle = UtilityForKorvel::getNodeCenter(sheet->getContentSize());
    // Rounds up, so 7 squares in 4 columns make 2 rows. An empty card has 0 columns, which mustn't
    // be divided by.
    const size_t rows = columns == 0 ? 0 : (squares.size() + columns - 1) / columns;
    engine::Size size;
    for (size_t i = 0; i < squares.size(); ++i) {
        Node* const square =
            createSquare(squares[i], static_cast<int>(i) + 1, isNext ? 0 : card.day);
        // The first square sets the cell size for the whole grid, so the squares' pictures should
        // be of one size.
        if (i == 0) {
            size = square->getContentSize() * grid.scale;
        }
        // The last row of a small card may be shorter; it stands in the middle.
        const size_t inRow =
            isLarge ? columns : std::min(columns, squares.size() - i / columns * columns);
        // Counts from the middle of the row: four squares stand at -1.5, -0.5, 0.5 and 1.5, and
        // the three of a shorter row below them at -1, 0 and 1.
        const float column = static_cast<float>(i % columns) - static_cast<float>(inRow - 1) / 2;
        // With two rows the first gets 0 and the second -1. Squares 50 high on a small card then
        // stand at 44.5 and -20.5 from the sheet's middle.
        const float row = static_cast<float>(rows) / 2 - static_cast<float>(i / columns) - 1;
        square->setPosition(middle + Point{column * (size.width + grid.columnGap),
                                           kRaised - size.height / 2 + grid.rowGap / 2 +
                                               row * (size.height + grid.rowGap)});
        square->setScale(grid.scale);
        sheet->addChild(square);
    }
    if (card.campaign.totalStep > 1) {
        const Point place{50, sheet->getContentSize().height - 20};
        Sprite* const ribbon = safeCreateForCCSprite(layout::STEP_RIBBON.getFilename());
        ribbon->setPosition(place);
        sheet->addChild(ribbon, 3);
        sheet->addChild(
            createLabel(formatText(LOGIN_STAMP_STEPS.get(), isNext ? card.nextStep() : card.step,
                                   card.campaign.totalStep.value()),
                        place),
            3);
    }
    return sheet;
}

// The label shows number, the position on the card, while the stamps go by the square's own day.
// For the following sheet today is 0, so squares with days from 1 up get no stamp there and leave
// m_today alone.
Node* LoginStampLayer::createSquare(const LoginStampCard::Square& square, int number, int today) {
    Node* const node = Node::create();
    if (square.square.specialBonus) {
        node->addChild(RZSSPlayer::create(layout::BONUS_ICON_GRITTER.getFilename(), 0));
    }
    Sprite* const picture = safeCreateForCCSprite(pictureOf(square));
    node->addChild(picture);
    // createSheet reads this size for its grid, and the bare node would not take it from its
    // children.
    node->setContentSize(picture->getContentSize());
    Sprite* const plate = safeCreateForCCSprite(layout::BG_DAY.getFilename());
    plate->setPosition({0, -24});
    plate->addChild(createLabel(formatText(LOGIN_STAMP_DAY.get(), number),
                                {plate->getContentSize().width / 2, 9}));
    node->addChild(plate);
    // The count belongs to the bonus whose icon is shown; a square with its own picture shows 1,
    // as does one without bonuses.
    const int quantity = square.square.thumbnailImageFile.value().empty() && !square.bonuses.empty()
                             ? square.bonuses.front().quantity.value()
                             : 1;
    node->addChild(createLabel(formatText(LOGIN_STAMP_QUANTITY.get(), quantity), {0, -15}));
    if (square.square.day == today) {
        m_today = node;
    } else if (square.square.day < today) {
        node->addChild(safeCreateForCCSprite(layout::STAMP_IMG.getFilename()));
    }
    return node;
}

// ---- the stamp ----------------------------------------------------------------------------------

void LoginStampLayer::stamp(float) {
    // Adds a player if its animation could be created, and hands it back either way so that the
    // caller can test it.
    const auto show = [](Node* over, RZSSPlayer* player, const Point& place, int depth) {
        if (player) {
            player->setPosition(place);
            over->addChild(player, depth);
        }
        return player;
    };
    const Point center = UtilityForKorvel::getGameWindowCenter();
    // Its place is today's square in world coordinates, or the middle when there is none. That
    // fits as long as the layer and m_sheets stand unmoved at the origin.
    RZSSPlayer* const stamp = RZSSPlayer::create(layout::STAMP_ANIM.getFilename(), 1);
    // The stamp leaves with the card.
    show(m_sheets, stamp, m_today ? m_today->convertToWorldSpace({}) : center, DEPTH_STAMP);
    show(this, RZSSPlayer::create(layout::TOBBLE_IMG_ANIM.getFilename(), 0), center, DEPTH_GUIDE);
    m_talk = show(this,
                  RZSSPlayer::create(layout::TOBBLE_TALK_ANIM.getFilename(), 1,
                                     {{"loginbonus_dummy_icon.png", m_todayPicture}}),
                  center, DEPTH_TALK);
    // The talk's animation tells by its tags when to show the name and when to hold still; goOn
    // can let it play on. Without the animation the name is shown at once, or it would stay
    // hidden.
    if (m_talk) {
        m_talk->setCallbackWithTag("loginbonus_item_name", this, &LoginStampLayer::showBonusName);
        m_talk->setCallbackWithTag("pause",
                                   [](Node* player) { static_cast<RZSSPlayer*>(player)->pause(); });
    } else {
        showBonusName();
    }
    playToEnd(stamp, [this](Node*) { enableTouch(); });
}

void LoginStampLayer::showBonusName() {
    if (m_bonusName) {
        m_bonusName->setVisible(true);
        m_bonusName->startInnerScheduler();
    }
    if (m_mailAlert) {
        m_mailAlert->setVisible(true);
    }
}

void LoginStampLayer::enableTouch() {
    // Runs at the end of the stamp and again after a following sheet has come in, so both states
    // wait for a tap of their own.
    m_isTouchable = true;
    m_touchPrompt->setVisible(true);
}

void LoginStampLayer::goOn() {
    if (!m_isTouchable) {
        return;
    }
    SoundManager::playTapSE();
    m_isTouchable = false;
    if (m_nextSheet) {
        // The card is full: the next one comes in.
        for (engine::Node* const told : {static_cast<engine::Node*>(m_bonusName), m_mailAlert}) {
            if (told) {
                told->setVisible(false);
            }
        }
        m_nextSheet->setVisible(true);
        // Cleared before the slide, so the next tap takes the other branch and leaves the card.
        m_nextSheet = nullptr;
        if (m_talk) {
            m_talk->play();
        }
        UIAnimation::slidOut(m_sheets, UIAnimation::kLocationLeft,
                             engine::Call::create(this, &LoginStampLayer::enableTouch));
    } else {
        UIAnimation::fadeOutAll(this, engine::Call::create(this, &LoginStampLayer::showNext));
    }
}

void LoginStampLayer::keyBackClicked() {
    // Set in either case, so the key counts as handled even while goOn still ignores taps.
    BackKeyExecuteStatus::instance()->setIsDone(true);
    goOn();
}
