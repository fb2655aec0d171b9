/*
 * Leads the player through a fixed list of greetings, one at a time, from a layer among the
 * screen's popups. update takes the next entry that fits the place and is due, but only while
 * nothing holds the queue. Popups, pushed scenes and leaving the screen each take a hold, and
 * giving it back lets the queue go on. After the last entry the layer removes itself and calls
 * what was passed to start.
 */
#include "scenes/greetings/Greetings.h"

#include "framework/core/WeakPointer.h"
#include "scenes/greetings/EventGreetings.h"
#include "scenes/greetings/NewsGreetings.h"
#include "scenes/greetings/PlayerGreetings.h"
#include "scenes/greetings/QuestGreetings.h"
#include "scenes/greetings/ShopGreetings.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/popup/Popup.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/RZNormalScene.h"

namespace {

// Places are bits, so one entry can name several and update tests them with a single mask.
constexpr unsigned ANYWHERE = GREET_HOME | GREET_MAP | GREET_AFTER_TUTORIAL;
constexpr unsigned ARRIVAL = GREET_HOME | GREET_MAP;

// isDue is asked only when the entry's turn comes, so it sees what earlier greetings have changed.
// A greet that takes no hold is followed by the next entry at once.
struct Greeting {
    unsigned places;
    bool (*isDue)();  // null: always
    void (*greet)(Greetings& queue);
};

// In the order in which the player sees them.
const Greeting kGreetings[] = {
    {GREET_HOME | GREET_AFTER_TUTORIAL, hasLoginStamps, showLoginStamps},
    // ---- the last quest ----
    {ANYWHERE, hasAreaGifts, showAreaGifts},
    {ANYWHERE, hasChallengeGifts, showChallengeGifts},
    {ANYWHERE, hasOpenedChallenges, tellOfChallenges},
    {ANYWHERE, hasDiscoveredArea, tellOfNextArea},
    {ANYWHERE, hasPhoneAchievement, unlockPhoneAchievements},
    {ANYWHERE, hasClearedArea, playAreaVoice},
    {ANYWHERE, hasToldOfQuest, forgetQuest},
    {ANYWHERE, hasCaughtCreature, offerCreaturesGift},
    // ---- news ----
    {ARRIVAL, hasImportantNews, showImportantNews},
    {ARRIVAL, hasCampaigns, showCampaigns},
    {ARRIVAL, hasNotices, showNotices},
    {ARRIVAL, isComebackGachaNew, tellOfComebackGacha},
    {ARRIVAL, isBoardGameNew, tellOfBoardGame},
    {ARRIVAL, hasNewsOfFriend, tellOfFriend},
    {ARRIVAL, hasLoginBonus, showLoginBonus},
    {ARRIVAL, hasImportantMessage, tellOfImportantMessage},
    {ARRIVAL, isInboxFull, tellOfFullInbox},
    {ARRIVAL, hasOtherMail, forgetMail},
    {ARRIVAL, hasRecommendedGoods, recommendGoods},
    // ---- events ----
    {ARRIVAL, isRaidNew, tellOfRaid},
    {ARRIVAL, isArenaNew, tellOfArena},
    {ARRIVAL, isGrandPartyNew, tellOfGrandParty},
    {ARRIVAL, isArenaEventNew, tellOfArenaEvent},
    // ---- what the player has ----
    {GREET_MAP, nullptr, leadToFullBox},
    {ANYWHERE, hasDownloadJewels, showDownloadJewels},
    {GREET_HOME, isMailExpiring, tellOfExpiringMail},
    {GREET_HOME, hasFestivalStocks, tellOfFestivalStocks},
    // ---- those who live on the screen ----
    {GREET_MAP, hasCrewStrip, showNewsBird},
    {ARRIVAL, hasCompletedErrands, tellOfCompletedErrands},
    {ANYWHERE, areErrandsOn, showMascot},
    {GREET_HOME, isTrailUnknown, leadToTrail},
    {GREET_HOME, mayOpenErrands, openErrands},
    {ARRIVAL, areErrandsUnknown, openErrands},
    {GREET_AFTER_TUTORIAL, nullptr, showFirstHelp},
};

}  // namespace

void Greetings::start(RZNormalScene& screen, GreetingPlace place, std::function<void()> done) {
    screen.popups().add(engine::make<Greetings>(screen, place, std::move(done)));
}

bool Greetings::init(RZNormalScene& screen, GreetingPlace place, std::function<void()> done) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_screen = &screen;
    m_place = place;
    m_done = std::move(done);
    setTouchPriority(TouchPriority::POPUP);
    scheduleUpdate();
    return true;
}

std::function<void()> Greetings::hold() {
    // Holds are counted, since several may overlap. Each must be given back through the returned
    // function, or the queue stands still.
    ++m_holds;
    // Buttons may be tapped twice.
    const auto isHeld = std::make_shared<bool>(true);
    // Copies of the function share the flag. With two holds, calling one function twice leaves one
    // hold, not zero.
    return whileAlive(this, [this, isHeld] {
        if (std::exchange(*isHeld, false)) {
            --m_holds;
        }
    });
}

std::function<void()> Greetings::closing(std::function<void()> then) {
    // All buttons of a popup share one hold. Three buttons raise the count from 0 to 1, not to 3,
    // and the first answer gives it back.
    if (!m_answer) {
        m_answer = hold();
    }
    return m_screen->popups().closing(whileAlive(this, [this, then = std::move(then)] {
        // The hold is given back before the action runs. If the action takes a new one, for
        // instance by pushing a scene, update has not yet run in between and the queue stays
        // closed.
        if (const auto answer = std::exchange(m_answer, {})) {
            answer();
        }
        if (then) {
            then();
        }
    }));
}

void Greetings::show(const Popup& popup) {
    const Popup::Closing close = [this](std::function<void()> then) {
        return closing(std::move(then));
    };
    m_screen->popups().show(popup.create(ScreenPopups::BUTTON_PRIORITY, close),
                            popup.getBack(close));
}

bool Greetings::leave(WayOut way) {
    // Kept for good when leaving succeeds, so neither further greetings nor the final callback
    // follow on this screen. If it fails, the queue goes on.
    const auto stay = hold();
    const bool isLeaving = WaysOut::leave(*m_screen, way);
    if (!isLeaving) {
        stay();
    }
    return isLeaving;
}

void Greetings::sendTo(RZSceneBase* next) {
    // Without a scene, or if it is not pushed, no hold is taken and the next greeting follows.
    // Otherwise onEnter gives it back when the player returns.
    if (next && m_screen->pushScene(next)) {
        m_return = hold();
    }
}

void Greetings::onEnter() {
    RZTouchStopLayer::onEnter();
    if (const auto comeBack = std::exchange(m_return, {})) {
        comeBack();
    }
}

void Greetings::update(float) {
    // Keeps the layer alive to the end of this method, because m_done is still read after
    // removeFromParent.
    const engine::Ref<Greetings> kept = this;
    while (m_holds == 0 && m_next < std::size(kGreetings)) {
        // The index moves on before the greeting runs, so no entry is greeted twice.
        const Greeting& greeting = kGreetings[m_next++];
        if ((greeting.places & m_place) && (!greeting.isDue || greeting.isDue())) {
            greeting.greet(*this);
        }
    }
    // A greeting may have taken the layer off the running screen without a hold, and then the end
    // has to wait.
    if (m_holds == 0 && isRunning()) {
        removeFromParent();
        if (const auto done = std::exchange(m_done, {})) {
            done();
        }
    }
}

void Greetings::keyBackClicked() {
    // Marks the key as handled without any other action, so the back key cannot skip the
    // greetings.
    BackKeyExecuteStatus::instance()->setIsDone(true);
}
