/*
 * Builds the frame of a board event around its areas: the reward picture, the time left, and the
 * buttons to the screens and popups behind them. init() stores the screen and content first,
 * because the add methods read from them whether the event still runs and whether a lesson greys
 * buttons out. The parts hang in four child nodes, so that init() and slideOut() can move whole
 * groups at once. Times that run on are handed to LiveText, while the choice of buttons is made
 * once, while building.
 */
#include "scenes/boardgame/BoardEventMenu.h"

#include "data/boardgame/BoardExpedition.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/quest/QuestBonuses.h"
#include "data/shop/ExchangeStore.h"
#include "db/models/master/shop/MstPrizeExchangeModel.h"
#include "db/models/user/MapGameSettings.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "scenes/boardgame/BoardBoostList.h"
#include "scenes/boardgame/BoardExpeditionMenu.h"
#include "scenes/deck/QuestCrews.h"
#include "scenes/ranking/Rankings.h"
#include "scenes/ranking/RewardPages.h"
#include "sound/SoundManager.h"
#include "text/mapgame_areaselect.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/CharacterVisit.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/mapgame_areaselect.h"
#include "ui/popup/HelpTopics.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/WaysOut.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/CCMask.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Point;
using engine::Sprite;
using rzlayout::Layout;
namespace place = rzlayout::mapgame_areaselect;
using namespace rzresource::mapgame_areaselect;
using namespace UIAnimation;

namespace {

constexpr int kMarks = 1;  // above the buttons
constexpr engine::Color3 kGrey{128, 128, 128};

// Hands the sprite back so that the caller can move, tint or hide it later. The parent holds it as
// a child.
Sprite* add(engine::Node* parent, const Layout& layout, int depth = 0) {
    Sprite* const sprite = UtilityForLayout::createSpriteFromRZLayout(layout);
    parent->addChild(sprite, depth);
    return sprite;
}

// Measures from the wall clock at the moment of the call, so the text moves on only when this is
// called again, as LiveText does through the functions given to it.
std::string timeLeft(int64_t end) {
    return formatText(TIME_LIMIT.get(),
                      UtilityForDateTime::aboutLeftTimeStr(Clock::wallSeconds(), end));
}

}  // namespace

BoardEventMenu* BoardEventMenu::create(RZNormalScene& screen, const Content& content) {
    return engine::make<BoardEventMenu>(screen, content);
}

// The reward goes in before the black background, so after the event it lies under the dimming,
// while the three groups and their buttons are added later and stay bright. The bonus and the
// expedition appear only while the event is active.
bool BoardEventMenu::init(RZNormalScene& screen, const Content& content) {
    m_screen = &screen;
    m_content = content;
    addReward();
    if (!m_content.isActive) {
        constexpr float kDimming = 0.7f;
        addChild(UtilityForScene::createBlackBackground(kDimming));
        add(this, place::ENDED_INFO);
    }
    // The groups must exist before the add methods below run, since these put their sprites and
    // buttons straight into them. The reward's node is made by addReward() itself.
    for (Node** const group : {&m_right, &m_left, &m_top}) {
        addChild(*group = Node::create());
    }
    addTimes();
    addButtons();
    addBoosts();
    addExchange();
    if (m_content.isActive) {
        addBonus();
        addExpedition();
    }
    // The groups move only once they are filled, so everything in them enters together.
    slidIn(m_reward, kLocationRight);
    slidIn(m_right, kLocationRight);
    slidIn(m_left, kLocationLeft);
    dropIn(m_top);
    SoundManager::playSE("se_sys_koukanjo.ogg");
    return true;
}

// Sends each side back where it came from, but the top group, which dropped in, leaves to the
// left.
void BoardEventMenu::slideOut() {
    UIAnimation::slidOut(m_reward, kLocationRight);
    UIAnimation::slidOut(m_right, kLocationRight);
    UIAnimation::slidOut(m_left, kLocationLeft);
    UIAnimation::slidOut(m_top, kLocationLeft);
}

// ---- what is told ----

void BoardEventMenu::addReward() {
    // Without a current event there is no row. The picture is then asked for with character id 0,
    // and the frame is shown all the same.
    const auto row = boardEvent().displayableEvents.current();
    const engine::Size size = place::REWARD_LAYER_BASE.getRect().size();
    // Places a part inside the reward's node, which itself stands at the base's point. The base's
    // size is therefore passed to the layout, to get a centre within the base rather than on the
    // screen.
    const auto put = [this, &size](Node* part, const Layout& layout) {
        part->setPosition(layout.getCenterPoint(size));
        m_reward->addChild(part);
    };
    addChild(m_reward = Node::create());
    m_reward->setPosition(place::REWARD_LAYER_BASE.getPoint());
    put(UtilityForLayout::safeCreateForCCSprite(place::REWARD_FRAME.getFilename()),
        place::REWARD_FRAME);
    constexpr Point kInMask{116, 116};
    constexpr float kScale = 1.5f;
    // The mask may yield nothing, and then the frame stands alone. It is added after the frame and
    // so is drawn over it.
    if (Node* const masked =
            CCMask::createFromCorner(place::REWARD_MAIN_IMAGE.getFilename(),
                                     UtilityForCharacter::getCharacterSpeechFilename(
                                         row ? static_cast<int>(row->rewardCharacterId) : 0),
                                     kInMask, kScale)) {
        put(masked, place::REWARD_MAIN_IMAGE);
    }
}

void BoardEventMenu::addTimes() {
    add(m_top, place::TITLE);
    // The label starts with the text for an event that is over and keeps it unless the event is
    // active and its row is known.
    RZLabelTTF* const time =
        RZLabelTTF::createNormalFont(TIME_UP, place::TIME_LIMIT.getFontPattern());
    time->setPosition(place::TIME_LIMIT.getCenterPoint());
    m_top->addChild(time, kMarks);
    const auto row = boardEvent().displayableEvents.current();
    if (m_content.isActive && row) {
        // Captures the end as a plain number, so the function needs neither the row nor this menu
        // when it runs later.
        LiveText::keep(time, [end = row->endAt->timeStamp()] { return timeLeft(end); });
    }
}

// What the event gives more of, or asks less for, just now.
void BoardEventMenu::addBonus() {
    const auto bonus = findBoardGameBonus(boardEvent().getEventId());
    if (!bonus) {
        return;
    }
    Sprite* const icon = UtilityForLayout::safeCreateForCCSprite(bonus->iconFileName);
    icon->setPosition(place::BONUS.getCenterPoint());
    m_top->addChild(icon, kMarks);
    keepUpDown(icon);
    // A finish time below 1 means that the bonus has no end to count down to: the icon stays,
    // without a label.
    if (bonus->finishTime < 1) {
        return;
    }
    RZLabelTTF* const time =
        RZLabelTTF::createWithColor("", RZLabelTTF::FONT_PATTERN_8, RZLabelTTF::FONT_COLOR_YELLOW);
    // The label is a child of the icon, so its position counts from the icon's corner, and it bobs
    // and disappears together with the icon.
    time->setPosition({icon->getContentSize().width / 2, 2});
    icon->addChild(time);
    LiveText::keep(time, [icon, end = bonus->finishTime] {
        // Each refresh compares anew. With a finish time of 1000 the icon is still seen at 999 and
        // is hidden at 1000, taking the label with it.
        icon->setVisible(Clock::wallSeconds() < end);
        return timeLeft(end);
    });
}

// ---- where it leads ----

engine::Node* BoardEventMenu::addButton(const Layout& layout, Side side,
                                        const std::function<void()>& action, bool isGrey) {
    // Every button of this menu is made here, so the tap sound, the tap animation and the grey
    // look are the same for all. A grey button is both disabled and tinted: the first keeps the
    // action from running, the second shows it.
    RZMenuItemSprite* const item = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(layout);
    if (!item) {
        return nullptr;
    }
    item->setEnabled(!isGrey);
    item->enableTapAnimation();
    // The action is captured by value, because the reference passed in may be to a temporary that
    // is gone long before the tap.
    item->setCallback([action] {
        SoundManager::playTapSE();
        action();
    });
    if (isGrey) {
        item->setColor(kGrey);
    }
    // Any side other than the right goes into the left group.
    Node* const button = UtilityForLayout::packageCommonButton(item, TouchPriority::TITLE);
    (side == kLocationRight ? m_right : m_left)->addChild(button);
    return button;
}

// Help stays open even in a lesson, while the ranking and the rewards are grey then. Editing crews
// depends on another condition, a chosen league, and the reward's details are offered only while
// the event is active.
void BoardEventMenu::addButtons() {
    const bool isLesson = m_content.isLesson;
    addButton(place::HELP_BUTTON, kLocationLeft, [this] {
        showHelpPictures(
            *m_screen, {"mapgame_help_02.png", "mapgame_help_01.png", "mapgame_help_08.png"}, 250);
    });
    addButton(
        place::REWARD_RANKING_BUTTON, kLocationRight, [this] { openRanking(); }, isLesson);
    // The league id is read at the tap, not while the menu is built, so the goals fit the league
    // the player has by then.
    const auto openGoals = [this] {
        m_screen->pushScene(new RewardsScene(
            RewardPages::leaguePoints(boardEvent().getMapGameEventUserLeagueId())));
    };
    addButton(place::REWARD_BONUS_BUTTON, kLocationRight, openGoals, isLesson);
    const auto editCrews = [this] {
        m_screen->pushScene(new CrewEditor(QuestCrews::visitOfBoard()));
    };
    addButton(place::DECKEDIT_BUTTON, kLocationRight, editCrews, !boardEvent().isLeagueChosen());
    if (m_content.isActive) {
        addButton(place::REWARD_INFO_BUTTON, kLocationRight, [this] { openReward(); });
    }
}

// The order of the checks matters: a player without points is told so even while the results are
// being counted. Only one with at least 1 point, outside the counting, gets to the ranking.
void BoardEventMenu::openRanking() {
    if (boardEvent().getCurrentTreasurePoint() < 1) {
        m_screen->popups().showNotice(boardEvent().isEventActive() ? NO_POINT : NO_POINT_END);
    } else if (boardEvent().isBeingCounted()) {
        m_screen->popups().showNotice(AGGREGATE_TITLE.get() + std::string("\n") + AGGREGATE.get());
    } else {
        m_screen->pushScene(new RankingScene(Rankings::ownBoardGame()));
    }
}

void BoardEventMenu::openReward() {
    // The row is looked up again at the tap. If no event is current by then, nothing opens.
    if (const auto row = boardEvent().displayableEvents.current()) {
        CharacterVisit visit = CharacterVisit::highest().ofKind(row->rewardCharacterId);
        visit.header = HEADER_MAP_GAME;
        visit.open(*m_screen);
    }
}

void BoardEventMenu::addBoosts() {
    // The mark needs both an unseen change in the list and an active event. Otherwise the pointer
    // is null, which the callback below has to check.
    Sprite* const news = MapGameSettings::isBoostListUpdate() && m_content.isActive
                             ? add(m_left, place::LIST_BUTTON_ATTENSION, kMarks)
                             : nullptr;
    const auto open = [this, news] {
        if (news) {
            news->setVisible(false);
        }
        // Clearing the stored flag keeps the mark away the next time the menu is built. Hiding the
        // sprite only takes care of the menu that is on the screen now.
        MapGameSettings::setBoostListUpdateFlag(false);
        BoardBoostList::show(*m_screen);
    };
    addButton(place::LIST_BUTTON, kLocationLeft, open, !m_content.isActive);
}

void BoardEventMenu::addExchange() {
    // With no exchanges for the board there is neither a button nor a mark.
    if (!MstPrizeExchangeModel::hasMapGameExchanges()) {
        return;
    }
    Sprite* const news =
        ExchangeStore::TREASURE.hasNews() ? add(m_left, place::ITEM_EXCHANGE_NEW, kMarks) : nullptr;
    // The mark is a sprite of its own, beside the button, so the grey of a disabled button does
    // not reach it and has to be set here too.
    if (news && m_content.isLesson) {
        news->setColor(kGrey);
    }
    const auto open = [this, news] {
        if (news) {
            news->setVisible(false);
        }
        m_screen->pushScene(WaysOut::create(WayOut::TreasureStore, *m_screen));
    };
    addButton(place::ITEM_EXCHANGE, kLocationLeft, open, m_content.isLesson);
}

// Picks one of three buttons by the state of the expedition: done, under way, or not begun. All
// three open the same menu, which looks at the state again by itself.
void BoardEventMenu::addExpedition() {
    if (!BoardExpedition::isOffered()) {
        return;
    }
    const auto& expedition = BoardExpedition::getInstance();
    const auto open = [this] { BoardExpeditionMenu::open(*m_screen, m_content.renew); };
    if (expedition.isDone()) {
        // A film that can't be created is left out, and the button still works. Depth -1 puts the
        // first film behind the button and kMarks puts the second in front of it.
        const auto shine = [this](const std::string& film, int depth) {
            if (RZSSPlayer* const effect = RZSSPlayer::create(film, 0)) {
                effect->setPosition(place::AUTO_BUTTON_DONE.getCenterPoint());
                m_left->addChild(effect, depth);
            }
        };
        shine(AUTO_VOYAGE_DONE_BTN_BACK_EFFECT, -1);
        shine(AUTO_VOYAGE_DONE_BTN_FRONT_EFFECT, kMarks);
        addButton(place::AUTO_BUTTON_DONE, kLocationLeft, open);
    } else if (expedition.isUnderWay()) {
        addButton(place::AUTO_BUTTON_DOING, kLocationLeft, open);
        for (const Layout* const part :
             {&place::AUTO_REST_TIME_BALLOON, &place::AUTO_REST_TIME_LABEL}) {
            add(m_left, *part, kMarks)->setPosition(part->getPoint());
        }
        const std::string now = expedition.getTimeLeft();
        RZLabelAtlas* const left = RZLabelAtlas::createWithLayout(
            now, RZLabelAtlas::FONT_TYPE_NUMBER_16, place::AUTO_REST_TIME, {255, 255, 0});
        // One above the balloon and its caption, which stand at kMarks, so that the digits are not
        // covered.
        m_left->addChild(left, kMarks + 1);
        // Asks the expedition anew on each refresh, since the text computed above only serves as
        // the first one.
        LiveText::keep(left, [] { return BoardExpedition::getInstance().getTimeLeft(); });
    } else {
        // A league must be chosen before ships can be sent out, so the button is grey until then.
        addButton(place::AUTO_BUTTON_NORMAL, kLocationLeft, open, !boardEvent().isLeagueChosen());
    }
}
