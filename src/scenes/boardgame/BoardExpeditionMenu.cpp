/*
 * Leads the player through an expedition's popups and requests: the rules, the stamina to spend, a
 * warning and the start, or calling the ships back and taking what they brought. open() picks the
 * entry by the expedition's state. Each step hands the next one to a popup or a request as a
 * callback, and the paths that change something end in the caller's "renew", so that the screen
 * shows the new state.
 */
#include "scenes/boardgame/BoardExpeditionMenu.h"

#include "data/boardgame/BoardExpedition.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/user/Login.h"
#include "data/user/StaminaRecovery.h"
#include "data/user/UserDataManager.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/boardgame/BoardExpeditionResult.h"
#include "scenes/boardgame/BoardExpeditionStart.h"
#include "scenes/boardgame/BoardStamina.h"
#include "text/common.h"
#include "text/mapgame_areaselect.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzresource::mapgame_areaselect;

namespace {

using Next = std::function<void()>;

constexpr float kMostHeight = 250;

engine::Node* createTitle() {
    return UtilityForLayout::safeCreateForCCSprite("mapbattle_info_title_07.png");
}

int currentStamina() {
    return UserDataManager::getInstance().createUserData().getCurrentMapStamina();
}

// Cuts off the seconds and names only the units that are needed: 5400 seconds are 90 minutes and
// give 1 hour 30 minutes, 7200 give 2 hours alone, and 1500 give 25 minutes. Less than a minute
// reads as 0 minutes.
std::string timeText(int64_t seconds) {
    const auto minutes = static_cast<int>(seconds / 60);
    const int hours = minutes / 60;
    if (hours == 0) {
        return formatText(START_AUTO_VOYAGE_CONFIRM_SPEND_TIME_TEXT_MINUTE.get(), minutes);
    }
    return minutes % 60 == 0
               ? formatText(START_AUTO_VOYAGE_CONFIRM_SPEND_TIME_TEXT_HOUR.get(), hours)
               : formatText(START_AUTO_VOYAGE_CONFIRM_SPEND_TIME_TEXT_HOUR_MINUTE.get(), hours,
                            minutes % 60);
}

// A small value without state of its own, just the screen and "renew". Callbacks hold copies of
// it, so they don't depend on the object in open(), which is gone before the player answers. The
// screen is held by a bare pointer and has to outlive them.
class Expedition {
public:
    Expedition(RZNormalScene& screen, const FastDelegate0& renew)
        : m_screen(&screen), m_renew(renew) {}

    void showRules() const;
    void askToCallBack() const;
    void finish() const;

private:
    // Wraps a step as a popup's callback, with a copy of this object inside instead of "this".
    Next with(void (Expedition::*next)() const) const {
        return [self = *this, next] { (self.*next)(); };
    }
    void prepare() const;
    void warn() const;
    void start() const;
    void offerRecovery() const;
    void recover() const;
    // Makes the screen anew after a request, also when its reply was lost.
    void end(ASYNC_RESULT result) const;

    RZNormalScene* m_screen;
    FastDelegate0 m_renew;
};

void Expedition::showRules() const {
    m_screen->popups().show(
        {.rows = {8,
                  lines(
                      {createTitle(), PopupRow::scrolled(AUTO_VOYAGE_BEFORE_DIALOG, kMostHeight)}),
                  PopupRow::buttons(
                      {{AUTO_VOYAGE_ENTER_BTN_RECOVER, with(&Expedition::offerRecovery)}})},
         .buttons = {{.label = AUTO_VOYAGE_ENTER_BTN_IN,
                      .then = with(&Expedition::prepare),
                      .color = RZCommonButton::BUTTON_ORANGE},
                     {.label = rzresource::common::CANCEL_STR, .isBack = true}}});
}

void Expedition::prepare() const {
    // Without a single point there would be no time to travel, so the player gets a notice and the
    // chain ends here.
    if (currentStamina() < 1) {
        m_screen->popups().showNotice(MAP_STAMINA_ZERO);
        return;
    }
    // The stamina that he sends out, and with it the time, grows while he thinks about it.
    const auto ask = [stamina = UserDataManager::getInstance().createUserData().getMapStamina(),
                      secondsPerPoint = BoardExpedition::getSeconds(1)] {
        // Runs again for each refresh of the live row. With 5 points at, say, 600 seconds each, it
        // shows 50 minutes, and 60 once a sixth point has come back.
        return timeText(stamina.current() * secondsPerPoint);
    };
    m_screen->popups().show({.title = START_AUTO_VOYAGE_CONFIRM_SPEND_TIME_TITLE,
                             .rows = {PopupRow::live(ask, FontCodes::FONT_COLOR_ORANGE)},
                             .buttons = {Popup::yes(with(&Expedition::warn)), Popup::no()}});
}

// Warns him when the event ends before the ships are back: their points are lost then.
void Expedition::warn() const {
    const auto event = MapGameEventDataManager::getInstance().displayableEvents.current();
    // Reckons with the server's time and the stamina at this moment, not with what the popup
    // before showed. A return at the very second of the event's end already counts as too late.
    const int64_t end = Login::getServerTime() + BoardExpedition::getSeconds(currentStamina());
    if (event && end >= event->endAt->timeStamp()) {
        m_screen->popups().show({.rows = {WARNING_AUTO_VOYAGE_TIME_LIMIT},
                                 .buttons = {Popup::yes(with(&Expedition::start)), Popup::no()}});
    } else {
        // Also taken when no event is current, since there is no end to compare with.
        start();
    }
}

// The request belongs to the popup added here, and its result comes back to end().
void Expedition::start() const {
    m_screen->popups().add(
        BoardExpeditionStart::create([self = *this](ASYNC_RESULT result) { self.end(result); }));
}

void Expedition::askToCallBack() const {
    const auto& expedition = BoardExpedition::getInstance();
    const std::string text =
        AUTO_VOYAGE_DOING_DIALOG.get() +
        ("\n\n" + formatText(AUTO_VOYAGE_DOING_DIALOG_PT.get(), expedition.getPointsSoFar(),
                             expedition.getPointsInAll()));
    m_screen->popups().show(
        {.rows = {8, lines({createTitle(), PopupRow::scrolled(text, kMostHeight)})},
         .buttons = {{AUTO_VOYAGE_BTN_SUSPEND, with(&Expedition::finish)},
                     {.label = rzresource::common::CANCEL_STR, .isBack = true}}});
}

// Serves both for calling the ships back early and for collecting from a voyage that is done.
void Expedition::finish() const {
    askServer(
        m_screen,
        [](RZHttpAgent& agent, AsyncCallback done) {
            BoardExpedition::getInstance().finish(agent, std::move(done));
        },
        [self = *this](ASYNC_RESULT result) {
            // The result screen takes over "renew" and calls it when it is closed. A success that
            // brings no result has nothing to show and renews the screen at once through end().
            if (result == ASYNC_RESULT_SUCCESS && BoardExpedition::getInstance().hasResult()) {
                BoardExpeditionResult::open(*self.m_screen, self.m_renew);
            } else {
                self.end(result);
            }
        });
}

void Expedition::end(ASYNC_RESULT result) const {
    if (result == ASYNC_RESULT_SUCCESS) {
        // After a failure the news gets the first chance and is given "renew" for later. Only if
        // it does not take over are the user data fetched again, and then the screen is renewed
        // whether or not that request succeeds.
        m_renew();
    } else if (!readNewsFirst(*m_screen, result, m_renew)) {
        // Only the player's data tell whether ships are away.
        askServer(m_screen, UserDataManager::renewUserData,
                  [renew = m_renew](ASYNC_RESULT) { renew(); });
    }
}

void Expedition::offerRecovery() const {
    const auto user = UserDataManager::getInstance().createUserData();
    // Refuses only above the maximum. At 10 of 10 points the recovery is still offered, at 11 of
    // 10 it is not.
    if (user.getCurrentMapStamina() > user.getMaxMapStamina()) {
        m_screen->popups().showNotice(ALREADY_MAP_STAMINA_RECOVERED);
    } else {
        offerBoardStamina(*m_screen, MAP_STAMINA_RECOVER_CONFIRM,
                          [self = *this] { self.recover(); });
    }
}

void Expedition::recover() const {
    askServer(
        m_screen,
        [](RZHttpAgent& agent, AsyncCallback done) {
            StaminaRecovery::mapgameStaminaRecoveryWhenUseMagicStoneForExpedition(
                agent, BoardExpedition::getExpeditionId(), std::move(done));
        },
        [self = *this](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                // The screen is renewed after the notice rather than right away, so that the
                // player gets to read it.
                self.m_screen->popups().showNotice(MAP_STAMINA_RECOVER_DONE, self.m_renew);
            } else {
                self.end(result);
            }
        });
}

}  // namespace

void BoardExpeditionMenu::open(RZNormalScene& screen, const FastDelegate0& renew) {
    const auto& state = BoardExpedition::getInstance();
    const Expedition expedition(screen, renew);
    // Done is tested before under way, so a finished voyage goes straight to the request for its
    // result, without a question.
    if (state.isDone()) {
        expedition.finish();
    } else if (state.isUnderWay()) {
        expedition.askToCallBack();
    } else {
        expedition.showRules();
    }
}
