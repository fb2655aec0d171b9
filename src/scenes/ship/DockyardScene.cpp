/*
 * Runs the screen on which a ship is chosen, raised in level or modified. On arrival it asks the
 * server whether a modification is free, and goOn then takes up what was left open: a raise first,
 * then a modification, then a lesson or the help. A raise passes through clearScreen, the server's
 * answer, play, showRaised and endRaise to fillScreen; a failed request or a ship that is gone
 * goes straight to fillScreen. The flows for modifications and lessons share the same list of
 * ships and report back through callbacks.
 */
#include "scenes/ship/DockyardScene.h"

#include <algorithm>

#include "data/deck/DeckManager.h"
#include "db/models/user/ShownFlags.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "scenes/ship/ShipLessons.h"
#include "scenes/ship/ShipModHelp.h"
#include "scenes/ship/ShipPartsStock.h"
#include "scenes/ship/ShipRaiseFilm.h"
#include "scenes/ship/ShipRaisePopup.h"
#include "sound/SoundManager.h"
#include "text/dockyard.h"
#include "ui/animation/After.h"
#include "ui/animation/UIAnimation.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/dockyard.h"
#include "ui/popup/HelpPopups.h"
#include "ui/popup/HelpTopics.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/Shield.h"
#include "ui/ship/ShipInformationBoard.h"
#include "ui/ship/ShipSelectLayer.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using namespace rzlayout::dockyard;
namespace text = rzresource::dockyard;

namespace {

constexpr float kQuietMusic = 0.468f;
// Above the background at 1 and below the ships at 4, so the boards that showRaised brings back
// lie in front of the film.
constexpr int kFilmDepth = 3;

// A possible modification comes before the highest level, in the same order as in buttonPressed,
// so the picture fits what a press does.
const rzlayout::Layout& getButton(const ShipData& ship) {
    return ship.canMod()       ? CONVERT_BUTTON_MOD
           : ship.isLevelMax() ? CONVERT_BUTTON_MAX
                               : CONVERT_BUTTON_ON;
}

// The place is noted before the slide begins and restored once the part is hidden, so slideBack
// finds it at home. The part is held by reference and must outlive the slide.
void slideAway(engine::Node& part, UIAnimation::kHorizontalLocation to) {
    UIAnimation::slidOut(&part, to, engine::Call::create([&part, home = part.getPosition()] {
        part.setVisible(false);
        part.setPosition(home);
    }));
}

void slideBack(engine::Node& part, UIAnimation::kHorizontalLocation from) {
    // A part already in sight is left alone. After a raise, fillScreen therefore does not slide in
    // the boards a second time that showRaised has brought back.
    if (!part.isVisible()) {
        part.setVisible(true);
        UIAnimation::slidIn(&part, from);
    }
}

}  // namespace

DockyardScene::DockyardScene(bool isForLessons) : m_isForLessons(isForLessons) {}
DockyardScene::~DockyardScene() = default;

void DockyardScene::initAppearance() {
    setBackground();
    RZMenu* title = UtilityForScene::createTitleAndBackButtonMenu(
        text::SCENE_TITLE, {this, &DockyardScene::backButtonCallback});
    RZMenuItemSprite* help =
        UtilityForLayout::createRZMenuItemSpriteFromRZLayout(DOCK_YARD_HELP_BUTTON);
    help->setCallback([this] {
        if (!isBusy()) {
            SoundManager::playTapSE();
            showHelp();
        }
    });
    title->addChild(help, 1);
    // The title doesn't slide in where a film begins at once.
    setSceneTitle(title, !ShipRaise::exists());
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_CHARACTER);
    getCommonMenu()->setDayChangeChecked(true);
    getBaseLayer()->addChild(UtilityForLayout::createSpriteFromRZLayout(BACKGROUND), 1);

    // The callbacks use m_stock and m_ships, which are made further down, so the flow must not
    // report anything before then. It is made first itself because showModHelp, called for a
    // selected ship, asks it whether the modification is free.
    m_modifications = std::make_unique<ShipModFlow>(
        *this, ShipModFlow::Events{.changed =
                                       [this] {
                                           m_stock->refresh();
                                           m_ships->refresh();
                                       },
                                   .ended = [this] { m_ships->refresh(); }});
    m_ships = ShipSelectLayer::create(
        *this, {.selected = DeckManager::getInstance().getActiveDeck().shipUniqueId,
                .button = {.getPicture = getButton, .pressed = [this] { buttonPressed(); }},
                .changed = [this](const ShipData& ship) { showModHelp(ship); }});
    getBaseLayer()->addChild(m_ships, 4);
    m_stock = ShipPartsStock::create();
    getBaseLayer()->addChild(m_stock, 7);
    // Takes the ships and the stock by reference, so both must exist by now.
    m_lessons =
        std::make_unique<ShipLessons>(*this, *m_ships, *m_stock,
                                      ShipLessons::Events{.askToRaise = [this] { buttonPressed(); },
                                                          .ended = [this] { endLesson(); }});
    startFade(8);
    m_isBackKeyEnabled = true;
    if (ShipRaise::exists() || ShipModification::exists()) {
        // The start of the game leads here as well.
        SoundManager::fadeOutAndPlayBGM("bgm_02_world.ogg");
    } else {
        m_lessons->holdPresentBack();
    }
    askForFreeModification();
}

// ---- the opening --------------------------------------------------------------------------------

void DockyardScene::askForFreeModification() {
    m_isAtNews = false;
    askServer(this, ShipModification::askForFree, [this](ASYNC_RESULT result, bool isFree) {
        // If there is news to read, this method is handed over as the way back and asks the server
        // again afterwards. m_isAtNews tells callbackFromPopScene about it.
        m_isAtNews = readNewsFirst(*this, result, {this, &DockyardScene::askForFreeModification});
        if (m_isAtNews) {
            return;
        }
        m_modifications->setFree(isFree);
        // The bubble depends on whether the modification is free, so it is built again after the
        // answer.
        if (const ShipData* const ship = m_ships->getSelected()) {
            showModHelp(*ship);
        }
        goOn();
    });
}

void DockyardScene::callbackFromPopScene() {
    // As at the first arrival, nothing slides below a film.
    if (!ShipRaise::exists()) {
        openSlideinSceneTitle();
    }
    m_stock->refresh();
    // After the news its own callback asks the server; asking here too would do it twice.
    if (!m_isAtNews) {
        askForFreeModification();
    }
}

void DockyardScene::goOn() {
    // A raise on record was begun earlier and not yet shown to its end. It is taken up before
    // anything else, and showRaised removes the record.
    if (const std::optional<ShipRaise> raise = ShipRaise::load()) {
        m_lessons->resumeRaise();
        clearScreen([this, raise] {
            // The raise is copied into the request, which is sent after this method has returned.
            const auto request = [raise](RZHttpAgent& agent, auto done) {
                ShipRaise::goOn(*raise, agent, std::move(done));
            };
            askServer(this, request, [this](ASYNC_RESULT result, const ShipRaise& answer) {
                result == ASYNC_RESULT_SUCCESS ? play(answer) : fillScreen();
            });
        });
    } else if (const std::optional<ShipModification> open = ShipModification::load()) {
        // The open modification may belong to another ship than the one selected on arrival.
        m_ships->select(open->shipId);
        m_modifications->goOn(*open);
    } else if (!m_lessons->begin()) {
        if (m_isForLessons) {
            endLesson();
        } else if (!ShownFlags::isShowDockyardHelp()) {
            showHelp();
        }
    }
}

// Another lesson may follow.
void DockyardScene::endLesson() {
    // Leaves only if the scene was opened for lessons and none is due. Otherwise a new scene takes
    // its place, and its goOn looks for the next lesson. The cast gives both branches the type
    // void.
    m_isForLessons && !ShipLessons::isDue() ? popScene()
                                            : (void)replaceScene(new DockyardScene(m_isForLessons));
}

void DockyardScene::showHelp() {
    constexpr int kPages = 4;
    constexpr int kHeight = 380;
    showHelpPictures(*this, UtilityForPopup::getPagerHelpItems("dockyard_help_", kPages, 2),
                     kHeight, [] { ShownFlags::updateIsShowDockyardHelp(); });
}

// ---- the selected ship --------------------------------------------------------------------------

void DockyardScene::showModHelp(const ShipData& ship) {
    // The help is built anew for each ship and stays null for one that cannot be modified, which
    // is why other methods test m_modHelp before use.
    if (m_modHelp) {
        m_modHelp->removeFromParent();
        m_modHelp = nullptr;
    }
    if (!ship.canMod()) {
        return;
    }
    m_modHelp = engine::Node::create();
    getBaseLayer()->addChild(m_modHelp, 6);
    const auto add = [this](engine::Node* part, const engine::Point& fromMiddle) {
        if (part) {
            part->setPosition(UtilityForKorvel::getGameWindowCenter() + fromMiddle);
            m_modHelp->addChild(part);
        }
    };
    add(ShipModHelp::createBubble(ship, m_modifications->isFree(), false), {105, -130});
    add(ShipModHelp::createGauge(ship), {72, -170});
}

// Serves both the button and the lessons. A ship at its highest level that cannot be modified gets
// no answer.
void DockyardScene::buttonPressed() {
    const ShipData* const ship = m_ships->getSelected();
    if (isBusy() || !ship) {
        return;
    }
    if (ship->canMod()) {
        m_modifications->showMenu(*ship);
    } else if (!ship->isLevelMax()) {
        SoundManager::playTapSE();
        // The ship is copied into the callback, so the player's answer does not depend on the
        // pointer from getSelected still being good.
        ShipRaisePopup::show(*this, *ship,
                             [this, ship = *ship](int levels) { raise(ship, levels); });
    }
}

// ---- a raise ------------------------------------------------------------------------------------

void DockyardScene::raise(const ShipData& ship, int levels) {
    clearScreen([this, ship, levels] {
        const auto request = [ship, levels](RZHttpAgent& agent, auto done) {
            // Sends the level to be reached as well as the number of levels: 5 levels from 30 ask
            // for 35.
            ShipRaise::start(ship.uniqueId, ship.level + levels, levels, agent, std::move(done));
        };
        askServer(this, request, [this](ASYNC_RESULT result, const ShipRaise& answer) {
            // After a failure the screen must be filled again, or the back key would stay off and
            // the boards hidden.
            result == ASYNC_RESULT_SUCCESS ? play(answer) : fillScreen();
        });
    });
}

void DockyardScene::play(const ShipRaise& raise) {
    m_raise = raise;
    const std::vector<ShipData> ships = ShipData::createAllHold();
    // A negative place turns into a huge number here and so fails the test against the size.
    const auto byPlace = static_cast<size_t>(raise.shipIndex);
    // Records of earlier versions only know its place.
    if (!m_raise.shipId && byPlace < ships.size()) {
        m_raise.shipId = ships[byPlace].uniqueId;
    }
    const auto ship = std::ranges::find(ships, m_raise.shipId, &ShipData::uniqueId);
    // The ship is no longer held. The record is dropped, or goOn would take it up again on each
    // arrival.
    if (ship == ships.end()) {
        ShipRaise::forget();
        fillScreen();
        return;
    }
    m_ships->select(ship->uniqueId);
    // The sign of help comes anew with the selected ship.
    if (m_modHelp) {
        m_modHelp->setVisible(false);
    }
    m_ships->setPictureVisible(false);
    // Until showRaised has played the new levels to their end, taps on the film do nothing.
    m_isShown = false;
    m_film = ShipRaiseFilm::create(ship->shipId, {.reached = [this] { showRaised(); },
                                                  .tapped =
                                                      [this] {
                                                          if (m_isShown) {
                                                              endRaise();
                                                          }
                                                      }});
    getBaseLayer()->addChild(m_film, kFilmDepth);
}

void DockyardScene::showRaised() {
    // The result is about to be seen, so the record has done its work. Had the game ended before
    // this point, goOn would have found it and resumed the raise.
    ShipRaise::forget();
    // The list below is still that of before.
    ShipData before = ShipData::createHold(m_raise.shipId).value_or(*m_ships->getSelected());
    // Goes back to the level before the raise, from 35 to 30 after 5 levels, so that playLevelUp
    // has something to count up from. It never falls below 1.
    before.level = std::max(1, before.level - m_raise.levels);
    ShipNameBoard& names = m_ships->getNameBoard();
    names.show(before);
    m_ships->getInformationBoard().showResult(m_raise.description);
    slideBack(m_ships->getInformationBoard(), UIAnimation::kLocationLeft);
    slideBack(names, UIAnimation::kLocationLeft);
    names.playLevelUp(m_raise.levels, [this] { m_isShown = true; });
}

void DockyardScene::endRaise() {
    SoundManager::playTapSE();
    // Cleared before the film goes, so that a further tap cannot end the raise twice.
    m_isShown = false;
    m_film->removeFromParent();
    m_film = nullptr;
    fillScreen();
}

// Empties the screen for a film and calls then after 0.6 seconds. The back key stays off and the
// music low until fillScreen, so whatever then starts has to lead there in the end, on failure
// too.
void DockyardScene::clearScreen(std::function<void()> then) {
    // Header and footer only come back once they have gone.
    constexpr float kSeconds = 0.6f;
    m_isBackKeyEnabled = false;
    SoundManager::setVolumeBGM(kQuietMusic);
    closeSceneTitle();
    getCommonMenu()->getFooter().menuDown();
    getCommonMenu()->getHeader().headerUp();
    slideAway(*m_stock, UIAnimation::kLocationRight);
    slideAway(m_ships->getSelector(), UIAnimation::kLocationLeft);
    slideAway(m_ships->getInformationBoard(), UIAnimation::kLocationLeft);
    slideAway(m_ships->getNameBoard(), UIAnimation::kLocationLeft);
    // There may be no boosts to slide away.
    if (engine::Node* const boosts = m_ships->getBoosts()) {
        slideAway(*boosts, UIAnimation::kLocationRight);
    }
    if (m_modHelp) {
        m_modHelp->setVisible(false);
    }
    after(this, kSeconds, shieldUntil(*this, std::move(then)));
}

void DockyardScene::fillScreen() {
    // Stock and ships are refreshed before they slide in, so they come back with the new figures.
    m_stock->refresh();
    m_ships->refresh();
    m_ships->setPictureVisible(true);
    SoundManager::setVolumeBGM(SoundManager::STANDARD_VOLUME);
    openSceneTitle();
    getCommonMenu()->getFooter().menuUp();
    getCommonMenu()->getHeader().headerDown();
    slideBack(*m_stock, UIAnimation::kLocationRight);
    slideBack(m_ships->getInformationBoard(), UIAnimation::kLocationLeft);
    slideBack(m_ships->getNameBoard(), UIAnimation::kLocationLeft);
    m_isBackKeyEnabled = true;
    // Told after a failed raise as well, since each way out of a raise passes through here.
    m_lessons->raiseEnded();
}

void DockyardScene::backButtonPressed() {
    if (!isBusy()) {
        SoundManager::playTapSE();
        // The back key opens the character menu of the footer instead of leaving the scene.
        getCommonMenu()->getFooter().getOverlays().open(FOOTER_OVERLAY_CHARACTER);
    }
}
