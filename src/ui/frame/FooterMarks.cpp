/*
 * Hangs marks on the footer's buttons for events, offers, mail and new things, and keeps them up
 * to date. build() reads the state of the game and adds the marks group by group; update() and the
 * refresh methods later change those that can begin or end meanwhile. Each mark has one slot in
 * m_marks, with a fixed button and depth from placeOf(), and only set() fills a slot. The two
 * clocks and the campaign's badge are children of the footer itself, outside the slots. build()
 * must come first, since set() looks up the buttons that it stores.
 */
#include "ui/frame/FooterMarks.h"

#include "data/boardgame/BoardExpedition.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/festival/FestivalGacha.h"
#include "data/gacha/LimitedGashaMedalDataManager.h"
#include "data/raid/VinclaBattleEventDataManager.h"
#include "data/social/AllianceChat.h"
#include "data/user/Login.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserUniqueGashaDataManager.h"
#include "db/models/master/arena/MstAssaultRumbleEventModel.h"
#include "db/models/master/arena/MstZurovezEraroGpModel.h"
#include "db/models/user/MessageModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "db/models/user/UserCharacterNewModel.h"
#include "db/models/user/UserShipNewModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/frame/FooterMenu.h"
#include "ui/frame/RunningAdventures.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/attention_badge.h"
#include "ui/layout/footer.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZAttentionBadge.h"

using engine::Node;
using engine::Point;
using rzlayout::Layout;
namespace footer = rzlayout::footer;
namespace attention_badge = rzlayout::attention_badge;

namespace {

constexpr int kBehind = 0;
constexpr int kOver = 170;
constexpr int kFront = 171;

bool isOpen(MstUnlockLevelModel::UNLOCK_CATEGORY category) {
    return TutorialContentLockUtility::isUnlockContentCategory(category);
}

const char* animationOf(GashaOffer offer) {
    switch (offer) {
    case GashaOffer::FreeDraw: return footer::FREE_GASHA.getFilename();
    case GashaOffer::Discount: return "onetime_rare_search_footer_button_loop.ssd";
    case GashaOffer::Tutee: return "rookie_search_footer_button_loop_anim.ssd";
    case GashaOffer::Comeback: return "returnee_10_search_footer_button_loop.ssd";
    case GashaOffer::None: break;
    }
    return "";
}

// A clock with a number that is asked for again and again.
Node* createTime(const Layout& clock, const Layout& number, LiveText::Ask text) {
    Node* const time = Node::create();
    RZLabelAtlas* label = UtilityForLayout::createNumberFromRZLayout(
        "", RZLabelAtlas::FONT_TYPE_HEADER_NUMBER_S, number);
    LiveText::keep(label, std::move(text));
    time->addChild(UtilityForLayout::createSpriteFromRZLayout(clock));
    time->addChild(label);
    return time;
}

// Counted by the server's time; at zero or less the offer is over, and update() takes the clock
// away.
int64_t gashaSecondsLeft() {
    return UserUniqueGashaDataManager::getInstance().getMostRecentEndTimeSeconds() -
           Login::getServerTime();
}

}  // namespace

struct FooterMarks::Place {
    FOOTER_MENU_KEY button;
    int zOrder;
    // Whether the mark pales with the button.
    bool isDimmed = true;
};

// at() throws for a mark that isn't in the table, so a new Mark needs a row here. The table is
// built at the first call and then kept.
const FooterMarks::Place& FooterMarks::placeOf(Mark mark) {
    static const std::map<Mark, Place> places{
        {MARK_MAP_GAME, {FOOTER_MENU_ADVENTURE, kBehind}},
        {MARK_LEAGUE, {FOOTER_MENU_ADVENTURE, kFront}},
        {MARK_AUTO_VOYAGE, {FOOTER_MENU_ADVENTURE, kFront}},
        {MARK_VINCLA, {FOOTER_MENU_ADVENTURE, kBehind}},
        {MARK_VINCLA_CALL, {FOOTER_MENU_ADVENTURE, kFront}},
        {MARK_COOP, {FOOTER_MENU_ADVENTURE, kOver}},
        {MARK_FEAST, {FOOTER_MENU_ADVENTURE, kOver, false}},
        {MARK_SKILL_CAMPAIGN, {FOOTER_MENU_CHARACTER, 165}},
        {MARK_NEW_CHARACTERS, {FOOTER_MENU_CHARACTER, kOver, false}},
        {MARK_FESTIVAL_GASHA, {FOOTER_MENU_GASHA, kBehind}},
        {MARK_GASHA_OFFER, {FOOTER_MENU_GASHA, kFront}},
        {MARK_FRIEND_GASHA, {FOOTER_MENU_GASHA, kOver, false}},
        {MARK_MEDALS, {FOOTER_MENU_GASHA, kOver, false}},
        {MARK_MAIL, {FOOTER_MENU_HOME, kOver, false}},
        {MARK_CHAT, {FOOTER_MENU_HOME, kOver, false}},
        {MARK_ARENA_WIN, {FOOTER_MENU_ARENA, kFront, false}},
        {MARK_GRAND_PARTY, {FOOTER_MENU_ARENA, kOver}},
        {MARK_ASSAULT_RUMBLE, {FOOTER_MENU_ARENA, kOver}},
    };
    return places.at(mark);
}

// ---- one mark -----------------------------------------------------------------------------------

Node* FooterMarks::buttonOf(Mark mark) const {
    return m_buttons.at(placeOf(mark).button);
}

// The old node leaves the button before the new one enters, so one mark never has two nodes there.
void FooterMarks::set(Mark mark, Node* node) {
    if (m_marks[mark]) {
        m_marks[mark]->removeFromParent();
    }
    m_marks[mark] = node;
    buttonOf(mark)->addChild(node, placeOf(mark).zOrder);
}

// When no player can be made, null goes on to set() and the slot ends up empty. Callers that touch
// the mark afterwards therefore test it first.
void FooterMarks::setAnimation(Mark mark, const std::string& file, int loops) {
    RZSSPlayer* player = RZSSPlayer::create(file, loops);
    if (player) {
        player->setPosition(UtilityForKorvel::getNodeCenter(buttonOf(mark)->getContentSize()));
    }
    set(mark, player);
}

void FooterMarks::setPicture(Mark mark, const Layout& layout) {
    engine::Sprite* picture = engine::Sprite::create(layout.getFilename());
    if (picture) {
        picture->setPosition(pointOn(mark, layout));
    }
    set(mark, picture);
}

void FooterMarks::setBadge(Mark mark, int count, const Layout& layout) {
    RZAttentionBadge* badge = RZAttentionBadge::create(count);
    if (badge) {
        badge->setPosition(pointOn(mark, layout));
    }
    set(mark, badge);
}

Point FooterMarks::pointOn(Mark mark, const Layout& layout) const {
    // The layout counts from the footer but a mark's position from its button, so the button's
    // corner is taken off: a centre of (150, 40) on a button at (128, 10) becomes (22, 30).
    return layout.getCenterPoint() - buttonOf(mark)->getBoundingBox().origin();
}

void FooterMarks::setVisible(Mark mark, bool isVisible) {
    if (m_marks[mark]) {
        m_marks[mark]->setVisible(isVisible);
    }
}

// 64 of 255 is about a quarter. Marks whose place has isDimmed off keep their opacity, and so do
// the clocks and the campaign's badge, which have no slot.
void FooterMarks::setDimmed(bool isDimmed) {
    for (int mark = 0; mark < MARK_COUNT; ++mark) {
        if (m_marks[mark] && placeOf(Mark(mark)).isDimmed) {
            UtilityForKorvel::setOpacity(m_marks[mark], isDimmed ? 64 : 255);
        }
    }
}

void FooterMarks::setGashaAnimationsVisible(bool isVisible) {
    setVisible(MARK_FESTIVAL_GASHA, isVisible);
    setVisible(MARK_GASHA_OFFER, isVisible);
}

void FooterMarks::setMapGameAnimationsVisible(bool isVisible) {
    setVisible(MARK_MAP_GAME, isVisible);
    setVisible(MARK_LEAGUE, isVisible);
}

void FooterMarks::setVinclaAttentionMarkVisible(bool isVisible) {
    setVisible(MARK_VINCLA_CALL, isVisible);
}

// ---- all marks ----------------------------------------------------------------------------------

void FooterMarks::build(const FooterButtons& buttons, HEADER_TYPE headerType) {
    // The order matters. The buttons come first because each mark is hung on one, and the offer
    // and the festival flag come before addGashas(), which reads them. addAdventureEvent() must
    // run before addAdventureNews(), which looks at the marks that it has set.
    m_buttons = buttons;
    const int64_t now = Login::getServerTime();
    const auto gashas = UserUniqueGashaDataManager::getInstance().getAvailableRareGashaModels(now);
    m_gashaOffer = findGashaOffer(gashas, now);
    m_isFestivalGashaHeld = hasFestivalGasha(gashas);
    m_isVoyageRunning = BoardExpedition::getInstance().isUnderWay();

    addAdventureEvent(headerType);
    addAdventureNews(headerType);
    addCharacters();
    addGashas();
    addMessages();
    if (UserDataManager::getInstance().createUserData().getPiratesDefenseBattleWinAttention()) {
        setPicture(MARK_ARENA_WIN, footer::ADVENTURE_ZUROVEZ_ERARO_ATTENTION);
    }
    refreshArenaEvent();
}

void FooterMarks::update() {
    const bool isVoyageRunning = BoardExpedition::getInstance().isUnderWay();
    // The new state is stored at once, so one change is handled a single time. The league's mark
    // goes, and the voyage's sign comes only where the map game has its own mark.
    if (isVoyageRunning != m_isVoyageRunning) {
        m_isVoyageRunning = isVoyageRunning;
        set(MARK_LEAGUE, nullptr);
        if (m_marks[MARK_MAP_GAME]) {
            setPicture(MARK_AUTO_VOYAGE, footer::AUTO_VOYAGE_DONE_MARK);
        }
    }
    // Only the clock goes; the offer's animation and getGashaOffer() stay as build() left them.
    if (m_gashaTime && gashaSecondsLeft() <= 0) {
        m_gashaTime->removeFromParent();
        m_gashaTime = nullptr;
    }
    // The clock also serves as the sign that the campaign was running when the footer was built.
    // Its badge may be caught halfway through a fade, so it is stopped and set to full opacity;
    // from then on it is a plain count.
    if (m_campaignTime && !UserDataManager::getInstance().isValidSkillLevelUpFixed()) {
        set(MARK_SKILL_CAMPAIGN, nullptr);
        m_campaignTime->removeFromParent();
        m_campaignTime = nullptr;
        if (m_campaignBadge) {
            m_campaignBadge->stopAllActions();
            UtilityForKorvel::setOpacity(m_campaignBadge, 255);
        }
    }
}

// ---- adventures ---------------------------------------------------------------------------------

void FooterMarks::addAdventureEvent(HEADER_TYPE headerType) {
    // On the screens of an event only the other ones are news.
    const bool isPlain = headerType == HEADER_NORMAL || headerType == HEADER_GASHA_MEDAL;
    // One event at most gets a mark, in the order coop, board game, raid. With all three running,
    // a normal screen shows coop, while the map game's own screen passes over the first two and
    // shows the raid. On screens of other kinds only the board game can come.
    if (isPlain && RunningAdventures::hasCoop()) {
        setAnimation(MARK_COOP, "common_fight_together_footer_button_loop.ssd");
    } else if (headerType != HEADER_MAP_GAME && RunningAdventures::hasBoardGame()) {
        setAnimation(MARK_MAP_GAME, footer::ADVENTURE_MAPGAME_EVENT.getFilename());
    } else if ((isPlain || headerType == HEADER_MAP_GAME) && RunningAdventures::hasRaid()) {
        setAnimation(MARK_VINCLA, footer::ADVENTURE_VINCLA_EVENT.getFilename());
    }
}

void FooterMarks::addAdventureNews(HEADER_TYPE headerType) {
    // The news is tried in order: the feast, a finished voyage, the league, the raid's call. The
    // first that applies ends the search.
    if (isOpen(MstUnlockLevelModel::UNLOCK_CATEGORY_COOP) && FestivalGacha::isOpen()) {
        setAnimation(MARK_FEAST, "outage_open_footer_button_loop.ssd");
        return;
    }
    const bool isBoardGameOn = headerType != HEADER_MAP_GAME && RunningAdventures::hasBoardGame();
    // This ends the search even when coop holds the button and no sign is set.
    if (isBoardGameOn && BoardExpedition::getInstance().isDone()) {
        if (m_marks[MARK_MAP_GAME]) {
            setPicture(MARK_AUTO_VOYAGE, footer::AUTO_VOYAGE_DONE_MARK);
        }
        return;
    }
    if (isBoardGameOn && addLeague()) {
        return;
    }
    // Relies on the mark from addAdventureEvent(): where coop or the board game has won, the
    // raid's call stays away.
    if (m_marks[MARK_VINCLA] &&
        VinclaBattleEventDataManager::getInstance().hasSentRequestAttentionAllEvent()) {
        setPicture(MARK_VINCLA_CALL, footer::VINCLA_ATTENTION_MARK);
    }
}

bool FooterMarks::addLeague() {
    const auto& event = MapGameEventDataManager::getInstance();
    const MstMapGameLeagueModel* league = event.getMapGameEventUserLeague();
    const int rank = event.getMapGameEventUserLeagueRank();
    const std::string& rate = event.getMapGameEventUserLeagueRankRateStr();
    if (!league || rank <= 0) {
        return false;
    }
    // Promotion is asked first and wins over relegation. A rank between the two has no animation,
    // so the slot stays empty and the method returns false, which lets the caller try the raid.
    // The file name is a pattern that takes the league's number.
    const Layout* animation = league->isPromotionRank(rank, rate) ? &footer::ADVENTURE_LEAGUE_UP
                              : league->isRelegationRank(rank, rate)
                                  ? &footer::ADVENTURE_LEAGUE_DOWN
                                  : nullptr;
    if (animation) {
        setAnimation(MARK_LEAGUE,
                     formatText(animation->getFilename(), league->leagueNumber.value()));
    }
    return m_marks[MARK_LEAGUE];
}

// ---- characters ---------------------------------------------------------------------------------

void FooterMarks::addCharacters() {
    // Characters and ships share one number: 3 and 2 give 5. During the campaign the count goes to
    // a badge on the footer instead, where it blinks in turn with the clock.
    const int newCount = UserCharacterNewModel::getCount() + UserShipNewModel::getCount();
    if (UserDataManager::getInstance().isValidSkillLevelUpFixed()) {
        addSkillCampaign(newCount);
    } else {
        setBadge(MARK_NEW_CHARACTERS, newCount, attention_badge::FOOTER_CHARA);
    }
}

void FooterMarks::addSkillCampaign(int newCount) {
    // The count and the time that is left take turns in the same place.
    constexpr float kFadeTime = 1;
    constexpr float kInterval = 0.2f;
    setAnimation(MARK_SKILL_CAMPAIGN, "chara_reinforce_campeign.ssd");
    m_campaignTime = createTime(
        footer::SKILL_LEVEL_UP_FIXED_END_TIME_SPRITE, footer::SKILL_LEVEL_UP_FIXED_END_TIME_LABEL,
        [] { return UserDataManager::getInstance().getSkillLevelUpFixedRestTimeString(); });
    // As a child of the footer the clock can use the layout's points directly; pointOn() is only
    // for marks on a button. The same holds for the badge below.
    m_footer.addChild(m_campaignTime, 166);
    // The parts of the clock start invisible, and the badge gets the opposite last argument with
    // the same two times. Different times would let the two drift out of turn.
    for (Node* part : m_campaignTime->getChildren()) {
        UtilityForKorvel::setOpacity(part, 0);
        UIAnimation::flashForever(part, kFadeTime, kInterval, 255, true);
    }
    if (RZAttentionBadge* badge = RZAttentionBadge::create(newCount)) {
        badge->setPosition(attention_badge::FOOTER_CHARA.getCenterPoint());
        UIAnimation::flashForever(badge, kFadeTime, kInterval, 255, false);
        m_footer.addChild(badge, kOver);
        m_campaignBadge = badge;
    }
}

// ---- gachas -------------------------------------------------------------------------------------

void FooterMarks::addGashas() {
    if (m_isFestivalGashaHeld) {
        setAnimation(MARK_FESTIVAL_GASHA, footer::ZANDOR_GASHA.getFilename());
    }
    if (m_gashaOffer != GashaOffer::None) {
        setAnimation(MARK_GASHA_OFFER, animationOf(m_gashaOffer));
    } else {
        setBadge(MARK_FRIEND_GASHA,
                 UserDataManager::getInstance().createUserData().getCanFriendGashaNum(),
                 attention_badge::FOOTER_BAR);
    }
    // Asked only on the home screen. The balloon gets one loop instead of the default, and is
    // moved away from the button's centre, where setAnimation() has put it.
    if (ScreenEntries::home.isAt(m_footer.getScene()) &&
        LimitedGashaMedalDataManager::getInstance().hasNearingExpirationLimitedGashaMedal()) {
        constexpr Point kBalloon{27, 52};
        setAnimation(MARK_MEDALS, "gasha_limited_medal_footer_balloon.ssd", 1);
        if (m_marks[MARK_MEDALS]) {
            m_marks[MARK_MEDALS]->setPosition(kBalloon);
        }
    }
    addGashaTime();
}

void FooterMarks::addGashaTime() {
    const bool isOwnOffer =
        m_gashaOffer == GashaOffer::Tutee || m_gashaOffer == GashaOffer::Comeback;
    // The other offers have no clock, and one that has already run out gets none either.
    if (!isOwnOffer || gashaSecondsLeft() <= 0) {
        return;
    }
    m_gashaTime = createTime(footer::USER_UNIQUE_GASHA_END_TIME_SPRITE,
                             footer::USER_UNIQUE_GASHA_END_TIME_LABEL, [] {
                                 // Hours aren't cut at a day: 7500 seconds are 125 minutes and
                                 // show as 2:05, while 90000 seconds show as 25:00. The last
                                 // minute reads 0:00 until update() removes the clock.
                                 const int64_t minutes = gashaSecondsLeft() / 60;
                                 return formatText("%d:%02d", minutes / 60, minutes % 60);
                             });
    m_footer.addChild(m_gashaTime, FooterMenu::DEPTH_MARKS);
}

// ---- messages and the arena ---------------------------------------------------------------------

void FooterMarks::addMessages() {
    constexpr float kPulse = 1.3f;
    // Mail and friend requests share one slot, and mail goes first. On the messages screen unread
    // mail is passed over, so a waiting request can show there instead.
    if (!ScreenEntries::messages.isAt(m_footer.getScene()) &&
        MessageModel::getUnreadMailCount() > 0) {
        setPicture(MARK_MAIL, attention_badge::POP_ATTENSION_MAIL);
    } else if (MessageModel::getUnapprovedFriendRequestCount() > 0) {
        setPicture(MARK_MAIL, attention_badge::POP_ATTENSION_FRIEND);
    }
    if (m_marks[MARK_MAIL]) {
        UIAnimation::keepAttention(m_marks[MARK_MAIL], kPulse);
    }
    // Made even when nothing is unread; refreshChat() below only hides or shows it, so it has to
    // be called after this.
    setPicture(MARK_CHAT, attention_badge::ALLIANCE_CHAT_ATTENTION);
    if (m_marks[MARK_CHAT]) {
        m_marks[MARK_CHAT]->setPosition({8, buttonOf(MARK_CHAT)->getContentSize().height - 8});
    }
    refreshChat();
}

void FooterMarks::refreshChat() {
    const bool hasNews = AllianceChat::getInstance().hasUnread();
    setVisible(MARK_CHAT, hasNews);
    // The push plays at each call while something is unread, not only when it arrives.
    if (hasNews && m_marks[MARK_CHAT]) {
        UIAnimation::buttonPushAction(m_marks[MARK_CHAT]);
    }
}

void FooterMarks::refreshArenaEvent() {
    const int64_t now = Login::getServerTime();
    // The party goes before the rumble, so at most one of these two is on the arena's button.
    const bool hasParty = isOpen(MstUnlockLevelModel::UNLOCK_CATEGORY_ZUROVEZ_ERARO_GP) &&
                          MstZurovezEraroGpModel::findCurrentId(now) != 0;
    const bool hasRumble = !hasParty &&
                           isOpen(MstUnlockLevelModel::UNLOCK_CATEGORY_ASSAULT_RUMBLE) &&
                           MstAssaultRumbleEventModel::findCurrentId(now) != 0;
    // A mark that is already there is left alone, so that repeated calls don't start its animation
    // anew.
    const auto show = [this](Mark mark, bool isShown, const char* file) {
        if (!isShown) {
            set(mark, nullptr);
        } else if (!m_marks[mark]) {
            setAnimation(mark, file);
        }
    };
    show(MARK_GRAND_PARTY, hasParty, "common_grandparty_footer_button_loop.ssd");
    show(MARK_ASSAULT_RUMBLE, hasRumble, "common_assault_rumble_footer_button_loop.ssd");
}
