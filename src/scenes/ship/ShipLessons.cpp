/*
 * Builds the dockyard's lessons as lists of steps and runs them over the screen through
 * Lesson::show. begin() takes one of three ways: the talk about a new ship, the full lesson in
 * raising, or only the praise when the taught ship is already above level 1. The raising lesson
 * hands control to the dockyard after confirmRaise() and gets it back through raiseEnded(). How
 * far the player has come is kept in two flags of TutorialModel, which also decide which ship is
 * taught, how many parts are shown as a present and how long the talk is.
 */
#include "scenes/ship/ShipLessons.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "data/deck/DeckManager.h"
#include "data/ship/ShipDataManager.h"
#include "data/user/UserCurrencies.h"
#include "db/models/user/TutorialModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/ServerCall.h"
#include "scenes/ship/ShipPartsStock.h"
#include "scenes/ship/ShipRaisePopup.h"
#include "text/common.h"
#include "text/tutorial_dockyard.h"
#include "ui/layout/dockyard.h"
#include "ui/layout/tutorial.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/ship/ShipInformationBoard.h"
#include "ui/ship/ShipSelectLayer.h"
#include "ui/tutorial/FailedStep.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/LessonTargets.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzresource::tutorial_dockyard;

namespace {

// Parts that a lesson gives. The player has them already; the number rises before his eyes.
constexpr int kPresent = 2;
constexpr int kLaterPresent = 3;

// True once the new ship has been handed out by changeShips(). From then on the raising lesson
// teaches with that ship, shows the larger present and leaves out the introduction.
bool isLater() {
    return TutorialModel::getRow().isShipRecommendEnd;
}

int getPresent() {
    return isLater() ? kLaterPresent : kPresent;
}

// Takes a pointer to one of the row's flags. The row is read afresh, so a flag noted earlier in
// the same visit isn't overwritten with an old value.
template <class Field>
void note(Field field) {
    TutorialModel row = TutorialModel::getRow();
    row.*field = true;
    row.update();
}

// Looks at the cost of a single level. Both kinds of parts must suffice, and an exact match does:
// a cost of 5 with 5 in stock can be paid.
bool canRaise(const ShipData& ship) {
    const ShipData::Parts parts = ship.getPartsForLevels(1);
    return parts.normal <= UserCurrencies::getNormalShipPartsNum() &&
           parts.super <= UserCurrencies::getSuperShipPartsNum();
}

// The ship counts as new while it is neither the first in the hold nor the one the active deck
// sails. An id of 0 means there is none, and the test for an empty hold must stand before front().
bool hasNewShip() {
    const uint64_t brightsail = ShipDataManager::getBrightsailUniqueId();
    const std::vector<ShipData> ships = ShipData::createAllHold();
    return brightsail && !isLater() && !ships.empty() && ships.front().uniqueId != brightsail &&
           DeckManager::getInstance().getActiveDeck().shipUniqueId != brightsail;
}

// The ship by which the player learns to raise ships.
std::optional<ShipData> findTaughtShip() {
    // Before the new ship's lesson this is the first ship in the hold, afterwards the Brightsail
    // one. An empty hold and a missing ship both end at end(), and so give nullopt.
    const std::vector<ShipData> ships = ShipData::createAllHold();
    const auto ship = isLater() ? std::ranges::find(ships, ShipDataManager::getBrightsailUniqueId(),
                                                    &ShipData::uniqueId)
                                : ships.begin();
    return ship == ships.end() ? std::nullopt : std::optional(*ship);
}

}  // namespace

// Takes the step by value and hands it back, so that it can be wrapped around a step inside a
// list. What is lifted is given as a function, and the board is looked up only when that is
// called.
LessonStep ShipLessons::overInformation(LessonStep step) const {
    step.arrow = LessonArrow(SHIP_INFORMATION_BORAD_ARROW);
    step.arrow->place.reset();
    step.lifted = {[ships = &m_ships] { return &ships->getInformationBoard(); }};
    return step;
}

LessonStep ShipLessons::overStock(LessonStep step) const {
    step.arrow = LessonArrow(ARROW_COLA);
    step.arrow->place = rzlayout::dockyard::PARTS_STOCK_NUMBER_BACKBROUND.getCenterPoint();
    step.lifted = {[stock = &m_stock] { return stock; }};
    return step;
}

bool ShipLessons::isDue() {
    // A new ship is reason enough, even if the raising lesson was finished long ago. A ship above
    // level 1 needs no parts, since only the praise is left for it.
    if (hasNewShip()) {
        return true;
    }
    const auto ship = findTaughtShip();
    // Without the parts he couldn't do what he is told.
    return !TutorialModel::getRow().isShipTutorialEnd && ship &&
           (ship->level > 1 || canRaise(*ship));
}

bool ShipLessons::begin() {
    if (!isDue()) {
        return false;
    }
    if (hasNewShip()) {
        changeShips();
        return true;
    }
    // There is a value here: isDue() was true without a new ship, which it can only be with a
    // taught ship. It is selected before the talk because raiseEnded() judges the selected ship.
    const ShipData ship = *findTaughtShip();
    m_ships.select(ship.uniqueId);
    ship.level > 1 ? praise() : explainShips();
    return true;
}

void ShipLessons::holdPresentBack() {
    // Holds back only for the way through explainParts(), which lets the parts go again. Praise
    // never speaks of the stock, and explainNewShip() holds back its own present once the server
    // has answered.
    const auto ship = isDue() && !hasNewShip() ? findTaughtShip() : std::nullopt;
    if (ship && ship->level == 1) {
        m_stock.holdBack(getPresent());
    }
}

// ---- raising ------------------------------------------------------------------------------------

void ShipLessons::explainShips() {
    std::vector<LessonStep> steps;
    if (!isLater()) {
        steps = {{.words = {DOCKYARD_START}},
                 {.words = {DOCKYARD_GET}},
                 {.words = {DOCKYARD_CHANGE},
                  .arrow = ARROW_DOCKYARD_CHANGE,
                  .picture = &rzlayout::tutorial::SHIP_CHANGE_IMAGE},
                 overInformation({.words = {DOCKYARD_EFFECT}}),
                 {.words = {DOCKYARD_REINFORCE}}};
    }
    explainParts(std::move(steps));
}

// Continues the steps it is given, which are none in the later lesson.
void ShipLessons::explainParts(std::vector<LessonStep> steps) {
    const auto give = [this](const std::function<void(bool)>& done) {
        m_stock.holdBack(0);
        done(true);
    };
    steps.push_back(overStock({.words = {DOCKYARD_COLA}}));
    if (!isLater()) {
        steps.push_back({.words = {DOCKYARD_GET_COLA}, .picture = &rzlayout::tutorial::COLA_IMAGE});
    }
    // Must come before the next step is added, as back() is the step that gives the parts: the one
    // about getting them in the first lesson, the one about the stock in the later one. The number
    // has then risen when the next step speaks of it.
    steps.back().act = give;
    steps.push_back(overStock({.words = {DOCKYARD_ADD_COLA}}));
    tryRaise(std::move(steps));
}

void ShipLessons::tryRaise(std::vector<LessonStep> steps) {
    // Marks the coming raise as the lesson's own, without which raiseEnded() would do nothing.
    m_isRaising = true;
    steps.push_back(
        {.words = {DOCKYARD_REINFORCE_TRY},
         .arrow = ARROW_REINFORCE_BUTTON,
         .button = LessonTargets::buttonAt(m_screen, rzlayout::dockyard::CONVERT_BUTTON_ON),
         .act = LessonStep::goOn});
    steps.back().arrow->place.reset();
    // The popup must be asked for first, because confirmRaise() looks for its button. No further
    // step follows from here; the lesson goes on when the dockyard calls raiseEnded().
    Lesson::show(m_screen, std::move(steps), [this] {
        m_events.askToRaise();
        confirmRaise();
    });
}

void ShipLessons::confirmRaise() {
    // Searches anew at each call, and gives null as long as no popup is on the screen.
    const auto findYes = [this]() -> engine::Node* {
        auto* const popup = LessonTargets::findBelow<RZPopupWindow>(m_screen);
        return popup ? popup->getButtonByTag(ShipRaisePopup::YES) : nullptr;
    };
    Lesson::show(m_screen,
                 {{.words = {DOCKYARD_REINFORCE_START},
                   .arrow = LessonArrow::atButton(rzlayout::tutorial::GOTO_REINFORCE_ARROW),
                   .button = findYes}});
}

void ShipLessons::resumeRaise() {
    // The broken-off raise counts as the lesson's own if the lesson was never finished, so that
    // praise() still follows it.
    m_isRaising = !TutorialModel::getRow().isShipTutorialEnd;
}

void ShipLessons::raiseEnded() {
    // Clears the mark in the same step, so that the player's later raises pass without a word.
    // Success is read from the ship's level and not from an answer: still at level 1, the player
    // is offered the last step again, and tryRaise() sets the mark anew.
    if (!std::exchange(m_isRaising, false)) {
        return;
    }
    const ShipData* const ship = m_ships.getSelected();
    if (ship && ship->level > 1) {
        praise();
    } else {
        offerStepAgain(m_screen, ASYNC_RESULT_FAILURE, [this] { tryRaise({}); });
    }
}

void ShipLessons::praise() {
    std::vector<LessonStep> steps{{.words = {DOCKYARD_REINFORCE_END}},
                                  {.words = {DOCKYARD_REINFORCE_EXPLANATION}}};
    if (!isLater()) {
        steps.push_back({.words = {DOCKYARD_TUTOIRAL_END}});
    }
    // The flag is noted only when the talk is over. If it is broken off, isDue() stays true
    // because of the ship's level, and the next visit begins with the praise.
    Lesson::show(m_screen, std::move(steps), [this] {
        note(&TutorialModel::isShipTutorialEnd);
        m_events.ended();
    });
}

// ---- a new ship ---------------------------------------------------------------------------------

// The server gives parts with it once. Until all crews sail the ship, the next visit begins anew.
void ShipLessons::changeShips() {
    constexpr int kFirst = 1;
    constexpr int kSecond = 2;
    // Two calls in a row: the lesson's start, then the change of ship in the decks. Success is
    // reported only after the second, while a failure of the first skips it.
    const auto request = [](RZHttpAgent& agent, AsyncCallback done) {
        const int lesson = TutorialModel::getRow().isShipTutorialEnd ? kSecond : kFirst;
        callServer(
            agent,
            {.path = "/ships/start_tutorial.json",
             .body = rizud::alt_json::jsonObject({{"tutorial_id", lesson}})},
            [](const JsonTree& reply) {
                const ServerObject root(reply);
                // A reply without the number leaves the stock as it is.
                if (root.has("item_quantity")) {
                    UserCurrencies::saveNormalShipParts(
                        static_cast<int>(root.integer("item_quantity")));
                }
            },
            [done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
                if (result == ASYNC_RESULT_SUCCESS) {
                    DeckManager::getInstance().saveDecks_ForceShipChange(same, done);
                } else {
                    done(same, result);
                }
            });
    };
    askServer(&m_screen, request, [this](ASYNC_RESULT result) {
        // On failure the flag stays unset and the player leaves for the world map, so the lesson
        // isn't marked as given.
        if (result != ASYNC_RESULT_SUCCESS) {
            m_screen.topScene(ScreenEntries::worldMap.create());
            return;
        }
        // Before the talk, which may be broken off: a second time would take the ships away that
        // the player has given his crews since.
        note(&TutorialModel::isShipRecommendEnd);
        explainNewShip();
    });
}

void ShipLessons::explainNewShip() {
    constexpr float kWait = 1.5f;
    constexpr float kLastWait = 2.5f;
    // Decides between two talks. Who knows raising gets 8 steps and his parts at the end; who
    // doesn't gets 9, and the parts remain held back until explainParts() lets them go.
    const bool isRaiseKnown = TutorialModel::getRow().isShipTutorialEnd;
    m_ships.select(ShipDataManager::getBrightsailUniqueId());
    m_stock.holdBack(kLaterPresent);
    std::vector<LessonStep> steps{{.words = {BRIGHTSAIL_CHANGE}},
                                  overInformation({.words = {BRIGHTSAIL_CHANGE_NARRATOR}})};
    if (!isRaiseKnown) {
        steps.push_back({.words = {BRIGHTSAIL_CHANGE_OTHER},
                         .picture = &rzlayout::tutorial::SHIP_CHANGE_IMAGE});
    }
    steps.push_back(overInformation({.words = {BRIGHTSAIL_SHIP_EFFECT}}));
    for (const rzresource::StringResource* const film :
         {&BRIGHTSAIL_RECOMMEND_01, &BRIGHTSAIL_RECOMMEND_02, &BRIGHTSAIL_RECOMMEND_03,
          &BRIGHTSAIL_RECOMMEND_04}) {
        steps.push_back({.film = LessonFilm{.file = film->get()}, .wait = kWait});
    }
    // Lengthens the wait of the fourth film only, so it must stand before the closing step is
    // added.
    steps.back().wait = kLastWait;
    if (isRaiseKnown) {
        // Others hear of the parts in the next lesson.
        steps.back().act = [this](const std::function<void(bool)>& done) {
            m_stock.holdBack(0);
            done(true);
        };
    }
    steps.push_back(isRaiseKnown ? overStock({.words = {BRIGHTSAIL_ADD_COLA}})
                                 : LessonStep{.words = {BRIGHTSAIL_MOVE_TUTORIAL}});
    Lesson::show(m_screen, std::move(steps), m_events.ended);
}
