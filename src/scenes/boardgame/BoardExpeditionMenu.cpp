#include "scenes/boardgame/BoardExpeditionMenu.h"

#include "data/boardgame/BoardExpedition.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/start/Login.h"
#include "data/user/StaminaRecovery.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/MapGameSettings.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/boardgame/BoardExpeditionResult.h"
#include "scenes/boardgame/BoardExpeditionStart.h"
#include "scenes/boardgame/BoardStamina.h"
#include "text/common.h"
#include "text/mapgame_areaselect.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzresource::mapgame_areaselect;

namespace {

using Next = std::function<void()>;

constexpr int kPriority = ScreenPopups::BUTTON_PRIORITY;
constexpr float kMostHeight = 250;

void addTitle(RZPopupWindow* popup) {
    popup->addItem(UtilityForLayout::safeCreateForCCSprite("mapbattle_info_title_07.png"));
    popup->addHeight(RZPopupWindow::MARGIN / 2);
    popup->resizeHeight();
}

int currentStamina() {
    return UserDataManager::getInstance().createUserData().getCurrentMapStamina();
}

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

class Expedition {
public:
    Expedition(RZNormalScene& screen, const FastDelegate0& renew)
        : m_screen(&screen), m_renew(renew) {}

    void showRules() const;
    void askToCallBack() const;
    void finish() const;

private:
    Next with(void (Expedition::*next)() const) const {
        return m_screen->popups().closing([self = *this, next] { (self.*next)(); });
    }
    void ask(const std::string& title, const std::string& text,
             void (Expedition::*next)() const) const;
    void prepare() const;
    void warn() const;
    void start() const;
    void offerRecovery() const;
    void recover() const;
    // Whatever has happened there, the screen learns it.
    void end(ASYNC_RESULT result) const;

    RZNormalScene* m_screen;
    FastDelegate0 m_renew;
};

void Expedition::ask(const std::string& title, const std::string& text,
                     void (Expedition::*next)() const) const {
    const Next no = m_screen->popups().closing();
    m_screen->popups().show(
        UtilityForPopup::createColorLabelOnlyConfirmPopup(title, {text}, with(next), no, kPriority),
        no);
}

void Expedition::showRules() const {
    const Next back = m_screen->popups().closing();
    RZPopupWindow* const popup = RZPopupWindow::createMessagePopup(kPriority);
    popup->addTwoButton(AUTO_VOYAGE_ENTER_BTN_IN, with(&Expedition::prepare),
                        rzresource::common::CANCEL_STR, back);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addButton(AUTO_VOYAGE_ENTER_BTN_RECOVER, with(&Expedition::offerRecovery));
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addScrollText(AUTO_VOYAGE_BEFORE_DIALOG, kMostHeight);
    addTitle(popup);
    m_screen->popups().show(popup, back);
}

void Expedition::prepare() const {
    if (currentStamina() < 1) {
        m_screen->popups().showNotice(MAP_STAMINA_ZERO);
        return;
    }
    // What he sends out grows while he thinks about it.
    const auto ask = [stamina = UserDataManager::getInstance().createUserData().getMapStamina(),
                      secondsPerPoint = BoardExpedition::getSeconds(1)] {
        return timeText(stamina.current() * secondsPerPoint);
    };
    const Next no = m_screen->popups().closing();
    RZPopupWindow* const popup = RZPopupWindow::createMessagePopup(kPriority);
    popup->addYesNoButton(with(&Expedition::warn), no);
    popup->addHeight(RZPopupWindow::MARGIN);
    RZLabelTTF* const time = RZLabelTTF::createWithColor(ask(), FontCodes::FONT_PATTERN_12,
                                                         FontCodes::FONT_COLOR_ORANGE);
    LiveText::keep(time, ask);
    popup->addItem(time);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTitle(START_AUTO_VOYAGE_CONFIRM_SPEND_TIME_TITLE);
    popup->resizeHeight();
    m_screen->popups().show(popup, no);
}

// What isn't finished with the event is lost.
void Expedition::warn() const {
    const auto event = MapGameEventDataManager::getInstance().displayableEvents.current();
    const int64_t end = Login::getServerTime() + BoardExpedition::getSeconds(currentStamina());
    if (event && end >= event->endAt->timeStamp()) {
        ask("", WARNING_AUTO_VOYAGE_TIME_LIMIT, &Expedition::start);
    } else {
        start();
    }
}

void Expedition::start() const {
    m_screen->popups().add(
        BoardExpeditionStart::create([self = *this](ASYNC_RESULT result) { self.end(result); }));
}

void Expedition::askToCallBack() const {
    const auto& expedition = BoardExpedition::getInstance();
    const Next no = m_screen->popups().closing();
    RZPopupWindow* const popup = RZPopupWindow::createMessagePopup(kPriority);
    popup->addTwoButton(AUTO_VOYAGE_BTN_SUSPEND, with(&Expedition::finish),
                        rzresource::common::CANCEL_STR, no);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addScrollText(std::string(AUTO_VOYAGE_DOING_DIALOG) + "\n\n" +
                             formatText(AUTO_VOYAGE_DOING_DIALOG_PT.get(),
                                        expedition.getPointsSoFar(), expedition.getPointsInAll()),
                         kMostHeight);
    addTitle(popup);
    m_screen->popups().show(popup, no);
}

void Expedition::finish() const {
    askServer(
        m_screen,
        [](RZHttpAgent& agent, AsyncCallback done) {
            BoardExpedition::getInstance().finish(agent, std::move(done));
        },
        [self = *this](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS && BoardExpedition::getInstance().hasResult()) {
                BoardExpeditionResult::open(*self.m_screen, self.m_renew);
            } else {
                self.end(result);
            }
        });
}

void Expedition::end(ASYNC_RESULT result) const {
    if (result == ASYNC_RESULT_SUCCESS) {
        m_renew();
    } else if (!readNewsFirst(*m_screen, result, m_renew)) {
        // Only the player's data tell whether ships are away.
        askServer(m_screen, UserDataManager::renewUserData,
                  [renew = m_renew](ASYNC_RESULT) { renew(); });
    }
}

void Expedition::offerRecovery() const {
    const auto user = UserDataManager::getInstance().createUserData();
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
    if (state.isDone()) {
        expedition.finish();
    } else if (state.isUnderWay()) {
        expedition.askToCallBack();
    } else {
        expedition.showRules();
    }
}
