/*
 * Shows the mascot with its marks and balloons and leads the player to the errands when it is
 * tapped. init picks the figure by place and by whether the player is a beginner, then adds the
 * mark for news, the finger, a balloon and the tap area. At home the balloon is an invitation,
 * which addInvitation can build anew after a code was entered; elsewhere it is the mascot's
 * speech. Taps are ignored while the screen is busy, and news is checked again whenever the mascot
 * enters.
 */
#include "ui/errand/ErrandMascot.h"

#include "data/errand/ErrandBook.h"
#include "data/social/Invitations.h"
#include "data/user/UserDataManager.h"
#include "db/models/RZAppConfig.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/errand/ErrandBalloon.h"
#include "ui/errand/FriendErrands.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/footer_deck.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/social/InvitationDialogue.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/TapAction.h"

using engine::Point;
using namespace rzlayout::footer_deck;

namespace {

// How the mascot stands where there is less room.
struct MascotLook {
    const char* figure;
    const char* beginnersFigure;
    float figureScale = 1;
    float markScale = 1;
    Point figureShift;
    Point markShift;
    Point fingerShift;
};

const MascotLook kUsual{"dailymission_worldmap_balloon.ssd",
                        "dailymission_worldmap_rookie_balloon.ssd"};
// The finger shares markScale with the mark. The figure stands 12 higher than its layout point,
// but init moves the whole node down by 52 on the island, so in the end it is 40 lower.
const MascotLook kSmall{"dailymission_worldmap_spisland_balloon.ssd",
                        "dailymission_worldmap_rookie_spisland_balloon.ssd",
                        1.0714f,
                        0.75f,
                        {0, 12},
                        {0, 7},
                        {-17, 16}};

}  // namespace

ErrandMascot* ErrandMascot::create(RZNormalScene& screen, Place place) {
    return RZAppConfig::getInstance().enableTobbleErrand ? engine::make<ErrandMascot>(screen, place)
                                                         : nullptr;
}

bool ErrandMascot::init(RZNormalScene& screen, Place place) {
    constexpr float kFingerAfter = 2;
    m_screen = &screen;
    const bool isBeginner = UserDataManager::getInstance().isBeginner();
    const MascotLook& look = place == Place::Island ? kSmall : kUsual;
    play(isBeginner ? look.beginnersFigure : look.figure,
         TOBBLE_ERRAND_RECT.getPoint() + look.figureShift, look.figureScale);
    // Its visibility is set in onEnter, so it has to exist before the mascot enters a scene.
    m_newMark = play("worldmap_special_pop_new.ssd",
                     TOBBLE_ERRAND_NEW_RECT.getPoint() + look.markShift, look.markScale);
    if (isBeginner) {
        m_finger = play("dailymission_icon_yubi_anim.ssd",
                        TOBBLE_ERRAND_GUIDE_RECT.getPoint() + look.fingerShift, look.markScale);
        // Hidden until pointAtIt runs. That is scheduled in this branch alone, because m_finger
        // stays null for other players.
        m_finger->setVisible(false);
        scheduleOnce(&ErrandMascot::pointAtIt, kFingerAfter);
    }
    if (place != Place::Home) {
        // Above the figure, mark and finger, which are added without an order of their own.
        constexpr int kInFront = 2;
        addChild(ErrandBalloon::create(screen), kInFront);
    } else {
        addInvitation();
    }
    // The figure stands in the middle of its record's corner.
    RZMenu* const area = UtilityForLayout::createBlankRZMenuFromRZLayout(
        TOBBLE_ERRAND_RECT, [this] { pressed(); }, kNoTag, TouchPriority::LIST);
    const engine::Size& size = TOBBLE_ERRAND_RECT.getRect().size();
    // Moving the area by half its size to the left and down brings its middle to the point where
    // the figure stands. An area of 80 by 60 would move by 40 and 30.
    area->setPosition({-size.width / 2, -size.height / 2});
    addChild(area);
    if (place == Place::Island) {
        constexpr float kTitleHeight = 52;
        setPosition({0, -kTitleHeight});
    }
    return Node::init();
}

// The balloon to the errands with the friend who has brought the player, or to naming him.
void ErrandMascot::addInvitation() {
    // The old balloon goes first, as this also runs again after the dialogue. The pointer is
    // cleared because the return below can leave the mascot without a balloon.
    if (m_invitation) {
        m_invitation->removeFromParent();
        m_invitation = nullptr;
    }
    // Friend errands win over entering a code; with neither there is no balloon.
    const bool hasErrands = FriendErrands::areThere();
    if (!hasErrands && !Invitations::getInstance().mayEnterCode()) {
        return;
    }
    RZSSPlayer* const balloon = UtilityForLayout::safeCreateForSSPlayer(
        hasErrands ? "friendmission_worldmap_mission_balloon.ssd"
                   : "friendmission_worldmap_invitation_balloon.ssd");
    // What a tap does is fixed together with the picture, so a change of state needs a new call of
    // addInvitation.
    const auto tap = [this, hasErrands, balloon] {
        if (m_screen->isBusy()) {
            return;
        }
        SoundManager::playTapSE();
        UIAnimation::buttonPushAction(balloon);
        if (hasErrands) {
            FriendErrands::show(*m_screen);
        } else {
            // The callback builds the balloon anew before it shows the friend errands. It must not
            // touch the captured balloon, which addInvitation has removed by then.
            InvitationDialogue::open(*m_screen, [this] {
                addInvitation();
                FriendErrands::show(*m_screen);
            });
        }
    };
    m_invitation = Node::create();
    balloon->setPosition(INVITATION_BUTTON_RECT.getCenterPoint());
    m_invitation->addChild(balloon);
    UIAnimation::popIn(balloon, 0.5f, 1);
    if (!hasErrands) {
        addTimeToEnter();
        if (Invitations::getInstance().isInvited()) {
            engine::Sprite* mark =
                UtilityForLayout::safeCreateForCCSprite("common_attention_exclamation.png");
            mark->setPosition(INVITATION_BUTTON_RECT.getCenterPoint() + Point{20, 26});
            m_invitation->addChild(mark);
            // LiveText passes strings, so the yes or no travels as "on" or as empty text, and the
            // mark hides once the player no longer counts as invited.
            LiveText::keep(
                mark,
                [] { return std::string(Invitations::getInstance().isInvited() ? "on" : ""); },
                [mark](const std::string& state) { mark->setVisible(!state.empty()); });
        }
    }
    m_invitation->addChild(UtilityForLayout::createBlankRZMenuFromRZLayout(
        INVITATION_BUTTON_RECT, tap, kNoTag, TouchPriority::LIST));
    addChild(m_invitation);
}

// Needs m_invitation to be set, as the time's parts become its children and it is hidden as a
// whole when the time is up.
void ErrandMascot::addTimeToEnter() {
    constexpr int64_t kHour = 3600;
    constexpr int64_t kDay = 24 * kHour;
    const auto describe = []() -> std::string {
        const int64_t left = Invitations::getInstance().getSecondsToEnter();
        if (left <= 0) {
            return {};
        }
        // Whole days, rounded down, from one day on, else hours and minutes: 90000 seconds give
        // "1", 86399 give "23:59" and 59 give "0:00".
        return left >= kDay ? std::to_string(left / kDay)
                            : formatText("%d:%02d", static_cast<int>(left / kHour),
                                         static_cast<int>(left % kHour / 60));
    };
    m_invitation->addChild(
        UtilityForLayout::createSpriteFromRZLayout(INVITATION_REMAIN_TIME_SPRITE));
    engine::Sprite* const days =
        UtilityForLayout::createSpriteFromRZLayout(INVITATION_REMAIN_TIME_DAY);
    m_invitation->addChild(days);
    RZLabelAtlas* const label = RZLabelAtlas::createWithLayout(
        describe(), RZLabelAtlas::FONT_TYPE_HEADER_NUMBER_S, INVITATION_REMAIN_TIME_LABEL);
    m_invitation->addChild(label);
    LiveText::keep(m_invitation, describe, [this, label, days](const std::string& time) {
        constexpr float kRoomForSign = 6;
        // The colon tells the two forms of describe apart, so a new form of the time has to keep
        // that difference. Empty text counts as days too, but then the whole invitation is hidden
        // below.
        const bool isInDays = time.find(':') == std::string::npos;
        days->setVisible(isInDays);
        if (label) {
            // Starts from the layout's own rectangle at each update, so the shift that makes room
            // for the day sign does not add up.
            engine::Rect place = INVITATION_REMAIN_TIME_LABEL.getRect();
            place.x -= isInDays ? kRoomForSign : 0;
            label->setString(time);
            label->setAlignment(place, INVITATION_REMAIN_TIME_LABEL.getAlignment());
        }
        m_invitation->setVisible(!time.empty());
    });
}

// Pops a player in as a child of the mascot. The scale goes to popIn and is not set here, so a
// scale set by a caller would compete with the animation.
RZSSPlayer* ErrandMascot::play(const char* file, const Point& position, float scale) {
    constexpr float kPopIn = 0.5f;
    RZSSPlayer* player = UtilityForLayout::safeCreateForSSPlayer(file);
    player->setPosition(position);
    addChild(player);
    UIAnimation::popIn(player, kPopIn, scale);
    return player;
}

void ErrandMascot::pointAtIt(float) {
    m_finger->setVisible(true);
}

// Refreshes the mark here and not in init, since the same mascot enters again when the player
// comes back from the errands pushed on top.
void ErrandMascot::onEnter() {
    Node::onEnter();
    m_newMark->setVisible(ErrandBook::getInstance().hasNews());
}

void ErrandMascot::pressed() {
    if (m_screen->isBusy() || m_screen->isUnderWay()) {
        return;
    }
    SoundManager::playTapSE();
    // Without a scene the player stays where he is, though the tap has already sounded.
    if (RZSceneBase* errands = ScreenEntries::errands.create(ErrandEntrance::Anywhere, false)) {
        m_screen->pushScene(errands);
    }
}
