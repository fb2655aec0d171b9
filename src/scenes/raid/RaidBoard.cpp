/*
 * Builds the raid's main screen as one node: pictures, counts, the time left, and buttons that run
 * the functions in RaidBoardTaps. createRaidBoard calls the helpers once, so coins, membership and
 * standing stay as they were at that moment. What changes while the screen is open goes through
 * LiveText: a function works out a string, and where that isn't simply a label's text, a second
 * function turns it into what is visible. Those functions outlive the call that sets them up, so
 * they hold copies of values and plain pointers to nodes, not references to the state.
 */
#include "scenes/raid/RaidBoard.h"

#include <algorithm>
#include <cstdlib>

#include "data/character/EventCharacterBoosts.h"
#include "data/raid/VinclaBattleEventDataManager.h"
#include "data/user/Login.h"
#include "db/models/master/raid/MstVinclaBattleEventAllianceRankRewardModel.h"
#include "db/models/master/raid/MstVinclaBattleEventRankRewardModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "scenes/raid/RaidMemory.h"
#include "text/vinclabattle_areaselect.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/alliance_header.h"
#include "ui/layout/vinclabattle_areaselect.h"
#include "ui/util/AllianceRankEmblemHelper.h"
#include "ui/util/TimeText.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForVinclaBattle.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzlayout::vinclabattle_areaselect;
namespace text = rzresource::vinclabattle_areaselect;
using engine::Node;
using engine::Point;
using rzlayout::Layout;
using UtilityForLayout::createSpriteFromRZLayout;

namespace {

// An empty picture means the layout's own file; a caller passes one when that file name is a
// pattern to be filled in first. The button's menu sits at the board's origin, so the layout's
// coordinates hold for the item without conversion. The item is returned for callers who hang
// something on it or disable it.
RZMenuItemSprite* addButton(Node* board, const Layout& layout, std::function<void()> tap,
                            const std::string& picture = {}) {
    auto* item = RZMenuItemSprite::create(
        UtilityForLayout::safeCreateForCCSprite(picture.empty() ? layout.getFilename() : picture));
    item->enableTapAnimation();
    item->setPosition(layout.getCenterPoint());
    item->setCallback(std::move(tap));
    RZMenu* menu = RZMenu::createWithItem(item);
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::LIST);
    board->addChild(menu, 3);
    return item;
}

// Caps the number for display only; the state keeps the real amount. The label is anchored at its
// left edge, so longer numbers grow to the right, away from the icon.
void addCount(Node* board, const Layout& icon, const Layout& label,
              const rzresource::StringResource& format, int count) {
    board->addChild(createSpriteFromRZLayout(icon), 2);
    RZLabelTTF* number = RZLabelTTF::createNormalFont(
        formatText(format.get(), std::min(count, RaidState::MOST_SHOWN)), label.getFontPattern());
    number->setAnchorPoint({0, 0.5f});
    number->setPosition(label.getCenterPoint());
    board->addChild(number, 2);
}

void addTime(Node* board, const RaidState& state) {
    // Serves twice, for the label's first text and for each later update, so both follow the same
    // rule. It copies the event because the state is only a reference, which may be gone by the
    // time the text is worked out again. The clock is read once per run, so the check and the
    // remaining time agree.
    const auto ask = [event = state.event] {
        const int64_t now = Clock::wallSeconds();
        return isOpen(now, event)
                   ? formatText(text::TIME_LIMIT.get(),
                                UtilityForDateTime::limitTimeStr(now, event.startAt->timeStamp(),
                                                                 event.endAt->timeStamp()))
                   : std::string(text::TIME_UP);
    };
    RZLabelTTF* label = RZLabelTTF::createNormalFont(ask(), TIME_LIMIT.getFontPattern());
    label->setAnchorPoint({0, 0.5f});
    label->setPosition({6, TIME_LIMIT.getCenterPoint().y});
    board->addChild(label, 2);
    LiveText::keep(label, ask);
}

// ---- the ranking's button tells where the player and his alliance stand ----

struct Face {
    const rzresource::StringResource& title;
    std::string text;
    std::string emblem = {};
};

// Makes up to two faces, the alliance's first and the player's own second, and lays them over each
// other on a badge at the button's lower edge. The alliance needs membership and a part taken in
// the event; the player needs a ranked event and a place. With neither, the button stays without a
// badge.
void addFaces(RZMenuItemSprite* button, const EventStanding& standing) {
    std::vector<Face> faces;
    if (standing.isMember && standing.alliance.state != Standing::State::NotTakenPart) {
        const AllianceRank rank = AllianceRank::load(AllianceRank::Event::Raid,
                                                     standing.allianceRankId, standing.eventId);
        // A place is told only for a rank that goes by places and has both its bounds set; for the
        // other ranks the alliance's rate is shown instead.
        const bool isTop = rank.goesByPlaces() && rank.firstPlace != 0 && rank.lastPlace != 0;
        faces.push_back(
            {text::RANKINFO_ALLIANCE,
             isTop ? formatText(text::RANKINFO_FORMAT_ALLIANCE_RANKING.get(),
                                static_cast<int>(standing.alliance.place))
                   : formatText(text::RANKINFO_FORMAT_ALLIANCE.get(), standing.alliance.rate),
             AllianceRankEmblemHelper::getAllianceRankEmblemName(
                 standing.allianceRankId, rzlayout::alliance_header::EMBLEM.getFilename())});
    }
    if (isRaidRanked(static_cast<int>(standing.eventId)) && standing.own.isPlaced()) {
        faces.push_back({text::RANKINFO_SINGLE,
                         formatText(text::RANKINFO_FORMAT_SINGLE.get(),
                                    static_cast<int>(standing.own.place), standing.own.rate)});
    }
    if (faces.empty()) {
        return;
    }
    engine::Sprite* badge =
        UtilityForLayout::safeCreateForCCSprite("vinclabattle_base_ranking_current.png");
    badge->setPosition({button->getContentSize().width / 2, 2});
    button->addChild(badge);
    const float middle = badge->getContentSize().width / 2;
    // Taken once for all faces. They count their turns from the same moment, which is what keeps
    // exactly one of them visible.
    const int64_t start = Clock::wallSeconds();
    for (size_t i = 0; i < faces.size(); ++i) {
        Node* face = Node::create();
        const auto add = [&](const std::string& line, const Point& place, float anchor,
                             float width) {
            RZLabelTTF* label = RZLabelTTF::createNormalFont(line, FontCodes::FONT_PATTERN_8);
            label->scaleToFitWidth(width);
            label->setAnchorPoint({anchor, 0.5f});
            label->setPosition(place);
            face->addChild(label);
        };
        add(faces[i].title, {middle, 16}, 0.5f, 2 * middle - 10);
        // Null both for a face without an emblem and for a picture that can't be loaded; the text
        // is then centred over the full width.
        engine::Sprite* const emblem =
            faces[i].emblem.empty() ? nullptr : engine::Sprite::create(faces[i].emblem);
        if (emblem) {
            constexpr float kScale = 0.7f;
            // The emblem ends and the text begins at this one point, left of the middle, so the
            // two stand side by side whatever the emblem's width.
            const Point beside{middle - 9, 6};
            emblem->setScale(kScale);
            emblem->setAnchorPoint({1, 0.5f});
            emblem->setPosition(beside);
            face->addChild(emblem);
            add(faces[i].text, beside, 0, middle);
        } else {
            add(faces[i].text, {middle, 6}, 0.5f, 2 * middle - 10);
        }
        badge->addChild(face);
        // The faces take turns.
        constexpr int64_t kSeconds = 4;
        LiveText::keep(
            face,
            [i, count = faces.size(), start] {
                // With two faces and 9 seconds gone, 9 / 4 is 2 and 2 % 2 is 0, so the first
                // shows; from second 12 it is the second's turn. A single face gets 0 each time
                // and stays on.
                const auto turn =
                    static_cast<size_t>((Clock::wallSeconds() - start) / kSeconds) % count;
                return std::string(turn == i ? "on" : "off");
            },
            [face](const std::string& state) { face->setVisible(state == "on"); });
    }
}

// ---- the button of the calls ----

void addCalls(Node* board, const RaidState& state, const RaidBoardTaps& taps) {
    auto* item = UtilityForLayout::createBlankRZMenuItemFromRZLayout(RESCUELIST_BUTTON);
    RZMenu* menu = RZMenu::createWithItem(item);
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::LIST);
    board->addChild(menu, 4);

    const Point place = RESCUELIST_BUTTON.getPoint();
    item->setPosition(place);
    const auto addFace = [board, place](const Layout& layout) {
        RZSSPlayer* face = RZSSPlayer::create(layout.getFilename(), 0);
        if (face) {
            face->setPosition(place);
            board->addChild(face, 3);
        }
        return face;
    };
    RZSSPlayer* const calm = addFace(RESCUELIST_NORMAL_ANIM);
    RZSSPlayer* const excited = addFace(RESCUELIST_ATTENTION_ANIM);
    RZSSPlayer* const balloon = addFace(RESCUELIST_TIMER_FUKIDASHI);
    item->setCallback([calm, excited, tap = taps.calls] {
        // The blank item has nothing to show when it is pushed, so the push is played on whichever
        // face is visible at that moment.
        for (RZSSPlayer* const face : {calm, excited}) {
            if (face && face->isVisible()) {
                UIAnimation::buttonPushAction(face);
            }
        }
        tap();
    });
    engine::Sprite* clock =
        UtilityForLayout::safeCreateForCCSprite(RESCUE_LIST_BUTTON_BLOCKING_TIME_BG.getFilename());
    clock->setPosition(place + RESCUE_LIST_BUTTON_BLOCKING_TIME_BG.getPoint());
    board->addChild(clock, 5);
    auto* time = RZLabelAtlas::create("", RZLabelAtlas::FONT_TYPE_GACHA_TIME_NOMAL_B);
    time->setAnchorPoint({0.5f, 0.5f});
    time->setPosition(engine::Rect({}, clock->getContentSize()).center());
    clock->addChild(time);
    LiveText::keep(time, [end = state.helpsFrom] {
        return UtilityForVinclaBattle::makeRemainingRescueTimeStr(end);
    });
    const int eventId = state.getEventId();
    // Sorts the button into one of three states. The waiting time is checked first: with 60
    // seconds left until helpsFrom it is blocked even if calls are waiting. After that, calls not
    // yet seen or calls kept in RaidMemory make it wanted, and otherwise it is calm.
    LiveText::keep(
        menu,
        [eventId, from = state.helpsFrom]() -> std::string {
            if (from > Clock::wallSeconds()) {
                return "blocked";
            }
            const bool isWanted =
                VinclaBattleEventDataManager::getInstance().hasUnseenCalls(eventId) ||
                !RaidMemory::getInstance().getCalls().empty();
            return isWanted ? "wanted" : "calm";
        },
        [=](const std::string& now) {
            clock->setVisible(now == "blocked");
            if (balloon) {
                balloon->setVisible(now == "blocked");
            }
            if (calm) {
                // Also steps in for the excited face when that one couldn't be created, so a
                // wanted button still has a picture. While blocked, the calm face stays visible
                // under the clock.
                calm->setVisible(now != "wanted" || !excited);
            }
            if (excited) {
                excited->setVisible(now == "wanted");
            }
        });
}

// Whoever has set his device's clock wrong misses what goes by time.
void addClockNotice(Node* board) {
    constexpr int64_t kTolerated = 300;
    // The direction of the gap doesn't matter: 299 and -299 are let pass, 300 and -300 bring the
    // notice.
    if (std::abs(Login::getLoginTimeGap()) < kTolerated) {
        return;
    }
    const engine::Rect rect = TIME_ATTENTION_TEXT.getRect();
    RZPopupWindow* window = RZPopupWindow::createSmallPopup({rect.width + 10, 240});
    window->addHeight(8);
    window->addSlideText(text::TIME_ATTENTION, static_cast<int>(rect.width),
                         FontCodes::FONT_COLOR_NORMAL, FontCodes::FONT_PATTERN_11);
    window->resizeHeight();
    window->setPosition(TIME_ATTENTION_TEXT.getPoint());
    board->addChild(window, 3);
}

// A boost that names no characters doesn't count, so the button isn't offered for a list with
// nobody in it.
bool hasBoosts() {
    const auto boosts = EventCharacterBoosts::getRaidBoosts();
    return std::ranges::any_of(boosts, [](const EventCharacterBoosts::Boost& boost) {
        return !boost.characterIds.empty();
    });
}

}  // namespace

// A row in either table is enough, so an event with rewards for alliances alone counts as ranked
// too. Besides the look of the ranking's button, this decides whether addFaces tells the player's
// own place.
bool isRaidRanked(int eventId) {
    return MstVinclaBattleEventRankRewardModel::isExist(eventId) ||
           MstVinclaBattleEventAllianceRankRewardModel::isExist(eventId);
}

// The board is returned without a parent, for the caller to add. The functions in taps are copied
// into the buttons, so the struct needn't outlive this call.
Node* createRaidBoard(const RaidState& state, const EventStanding& standing,
                      const RaidBoardTaps& taps) {
    Node* board = Node::create();
    for (const Layout* picture : {&TITLE, &INFO_BG}) {
        board->addChild(createSpriteFromRZLayout(*picture), 1);
    }
    addCount(board, BOSS_TICKET_ICON_V2, BOSS_TICKET, text::BOSS_TICKET, state.coins);
    addCount(board, VINCLA_TICKET_ICON_V2, VINCLA_TICKET, text::VINCLA_TICKET, state.tickets);
    if (hasSuperBoss(state)) {
        addCount(board, SUPER_BOSS_TICKET_ICON, SUPER_BOSS_TICKET, text::SUPER_BOSS_TICKET,
                 state.superCoins);
    }
    addTime(board, state);

    addButton(board, HELP_BUTTON, taps.help);
    if (hasBoosts()) {
        addButton(board, BOOSTLIST_BUTTON, taps.boosts);
    }
    addCalls(board, state, taps);
    addButton(board, BOXGASHA_BUTTON, taps.boxes);
    // Members get the ranking even in an event without rewards, as their alliance's standing can
    // still be told. Otherwise the button looks like one for rewards and has no faces, but it runs
    // the same function.
    const bool hasRanking = isRaidRanked(state.getEventId()) || standing.isMember;
    auto* const ranking =
        addButton(board, hasRanking ? RANKING_BUTTON : RANKING_REWARD_BUTTON, taps.ranking);
    if (hasRanking) {
        addFaces(ranking, standing);
    }
    // Getting the same id back means that there is no other event to change to, and the button is
    // left out.
    const int64_t other =
        VinclaBattleEventDataManager::getInstance().getNextEventId(state.getEventId());
    if (other != state.getEventId()) {
        addButton(board, CHANGEEVENT_BUTTON, taps.otherEvent,
                  formatText(CHANGEEVENT_BUTTON.getFilename(), static_cast<int>(other)));
    }
    if (standing.isMember) {
        addButton(board, MISSON_BUTTON, taps.missions);
        addButton(board, MEMBERLIST_BUTTON, taps.members);
    } else {
        // Without an alliance the missions' place leads to the alliances instead. While that
        // content is still locked the button is there but disabled; once it is unlocked, a balloon
        // points it out. The member list is then only a picture and takes no taps.
        auto* const locked = addButton(board, MISSON_LOCK_BUTTON, taps.alliances);
        if (!TutorialContentLockUtility::isUnlockContentCategory(
                MstUnlockLevelModel::UNLOCK_CATEGORY_ALLIANCE)) {
            locked->setEnabled(false);
        } else if (RZSSPlayer* balloon =
                       RZSSPlayer::create(BALLOON_ALLIANCE_UNLOCK.getFilename(), 0)) {
            balloon->setPosition(
                {locked->getContentSize().width / 2, locked->getContentSize().height / 2 + 2});
            locked->addChild(balloon);
        }
        board->addChild(createSpriteFromRZLayout(MEMBERLIST_LOCK_BUTTON), 3);
    }
    addButton(board, DECK_EDIT_BUTTON, taps.crews);
    addClockNotice(board);
    return board;
}
