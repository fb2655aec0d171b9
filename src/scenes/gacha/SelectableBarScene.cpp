/*
 * Runs the screen on which the player turns through the gachas on offer. initAppearance asks the
 * server first; open then builds the layers and gives GashaStrip the handlers by which its taps
 * and page turns come back here. The gacha that the strip shows decides the pictures, the promises
 * and the last seen id. The ways into a gacha, its rates, the shops and the festival screens test
 * m_isLeaving and isBusy, so that a second tap can't start another change.
 */
#include "scenes/gacha/SelectableBarScene.h"

#include <algorithm>

#include "data/gacha/UserGashaCoinManager.h"
#include "data/user/Login.h"
#include "data/user/UserDataManager.h"
#include "engine/Sprite.h"
#include "engine/actions/InstantActions.h"
#include "scenes/gacha/BarNotices.h"
#include "scenes/gacha/GashaInformation.h"
#include "scenes/gacha/GashaPictures.h"
#include "scenes/gacha/GashaRateMenuScene.h"
#include "scenes/gacha/GashaScene.h"
#include "scenes/gacha/GashaStepList.h"
#include "scenes/gacha/GashaStrip.h"
#include "scenes/gacha/RecommendedCharacters.h"
#include "scenes/ranking/RankingScene.h"
#include "scenes/ranking/Rankings.h"
#include "scenes/shop/CoinExchangeLayer.h"
#include "sound/SoundManager.h"
#include "text/great_feast.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/bar.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

namespace place = rzlayout::bar;

namespace {

// Entries without a number count on from the one before, so STEPS is 8 and PROMISES 9: the step
// list lies over the strip but under the promises, from which it is opened and closed. DOOR, at
// 13, lies above all the others.
enum Depth { GROUND, TOP, BORDER = 5, BUTTONS, STRIP, STEPS, PROMISES, ENTRANCE, DOOR = 13 };

}  // namespace

// playMusic may have started a looped sound, which has to be stopped by its handle when the scene
// goes.
SelectableBarScene::~SelectableBarScene() {
    SoundManager::stopSE(m_crackling);
}

void SelectableBarScene::initAppearance() {
    getBaseLayer()->addChild(UtilityForLayout::createSpriteFromRZLayout(place::GASHA_BG), GROUND);
    setCommonMenu(m_look.header);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_GASHA);
    startFade();
    askServer(this, m_look.sync, [this](ASYNC_RESULT result) {
        // The gachas are read only after the answer, at the server's time. An empty list sends
        // only the festival home; another look opens even with none, so later code has to test
        // getShown for null. A failed request goes home in either case.
        m_gashas = m_look.getGashas(Login::getServerTime());
        const bool isNothingThere = m_gashas.empty() && &m_look == &BarLook::festival();
        if (result != ASYNC_RESULT_SUCCESS || isNothingThere) {
            goHome();
        } else {
            open();
        }
    });
}

// The order matters: m_top and m_promises exist before the strip, whose page turns draw into them,
// and the strip exists before showPictures, playOpening and opened, which all use it.
void SelectableBarScene::open() {
    engine::Layer* const base = getBaseLayer();
    base->addChild(UtilityForLayout::createSpriteFromRZLayout(place::SELECTABLE_GASHA_BORDER_BG),
                   BORDER);
    m_top = engine::make<GashaPictures>();
    m_promises = engine::make<GashaPictures>();
    base->addChild(m_top, TOP);
    base->addChild(m_promises, PROMISES);
    addButtons();

    GashaStrip::Options options{
        .gashas = m_gashas,
        .first = GashaOffers::getLastSeen(),
        .actions = {
            .draw = [this](const OfferedGasha& gasha) { openGasha(gasha); },
            .showRecommended = [this](const OfferedGasha& gasha) { showRecommended(gasha); },
            .exchangeCoins = [this] { exchangeCoins(); }},
        .turned = [this] { pageTurned(); }};
    if (m_look.hasDetails) {
        options.actions.showInformation = [this](const OfferedGasha& gasha) {
            showInformation(gasha);
        };
    }
    if (m_look.hasShop) {
        options.showRates = [this] { showRates(); };
    }
    m_strip = GashaStrip::create(options);
    base->addChild(m_strip, STRIP);
    // An opening fills the pictures itself, the promises only when its entrance calls for them.
    if (!m_isOpening) {
        showPictures();
    }
    playMusic();
    getCommonMenu()->setDayChangeChecked(true);
    m_isBackKeyEnabled = true;
    m_isOpening ? playOpening() : opened();
}

void SelectableBarScene::playMusic() {
    if (m_look.music) {
        SoundManager::playBGM(m_look.music);
        return;
    }
    // Without music of the look's own, the first gacha for which isZandor holds leads, or else the
    // front one: if the second of three is such a gacha, its music is played. With an empty list
    // the music is left as it is.
    const auto festive = std::ranges::find_if(
        m_gashas, [](const OfferedGasha& gasha) { return gasha.gasha.isZandor(); });
    const OfferedGasha* const leader = festive != m_gashas.end() ? &*festive
                                       : m_gashas.empty()        ? nullptr
                                                                 : &m_gashas.front();
    if (!leader) {
        return;
    }
    if (const std::string music = leader->gasha.bgmFileName; !music.empty()) {
        m_isOpening ? SoundManager::fadeOutAndPlayBGM(music) : SoundManager::playBGM(music);
    } else {
        m_crackling = SoundManager::playLoopSE("se_zandor_d_loop.ogg");
        SoundManager::fadeOutAndPlayBGM("bgm_06_sallon.ogg");
    }
}

void SelectableBarScene::addButton(const rzlayout::Layout& layout, std::function<void()> action,
                                   float shift, const char* film) {
    RZMenuItemSprite* item = nullptr;
    // The film is used only if one is named and can be created; otherwise the layout's own picture
    // serves. It is centred on a blank item made from the layout, which takes the tap.
    if (RZSSPlayer* const player = film ? RZSSPlayer::create(film, 0) : nullptr) {
        item = UtilityForLayout::createBlankRZMenuItemFromRZLayout(layout);
        const engine::Size size = item->getContentSize();
        UtilityForKorvel::addChildAt(item, player, {size.width / 2, size.height / 2});
    } else {
        item = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(layout);
    }
    item->setPositionX(item->getPosition().x + shift);
    item->enableTapAnimation();
    item->setCallback([this, action = std::move(action)] {
        if (!m_isLeaving && !isBusy()) {
            SoundManager::playTapSE();
            action();
        }
    });
    getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(item, TouchPriority::LIST - 1),
                             BUTTONS);
}

void SelectableBarScene::addButtons() {
    getBaseLayer()->addChild(
        UtilityForLayout::createSpriteFromRZLayout(place::SELECTABLE_GASHA_LOWER_CHAIN), BUTTONS);
    // The shift is 0 where a shop or help button takes the third place. With neither, Japanese has
    // the rules and the box, each moved by 42, and other languages have the box alone, moved by
    // 63.
    const bool hasRules = RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_JAPANESE;
    // Without the third button the others stand in the middle.
    const float shift = m_look.hasShop || m_look.hasHelp ? 0 : hasRules ? 42 : 63;
    if (hasRules) {
        addButton(
            place::SELECTABLE_GASHA_BTN_RULE,
            [this] { pushScene(ScreenEntries::document.create(Document::CommercialTransactions)); },
            shift);
    }
    if (m_look.hasHelp) {
        // This is a copy, so the shop button's shared layout keeps its own picture.
        rzlayout::Layout help = place::SELECTABLE_GASHA_BTN_SHOP;
        const engine::Rect area = help.getRect();
        help.setLayout(RZLanguage::LANGUAGE_JAPANESE, static_cast<int>(area.origin().x),
                       static_cast<int>(area.origin().y), static_cast<int>(area.size().width),
                       static_cast<int>(area.size().height), "gasha_outage_btn_help.png",
                       help.getFontPattern(), help.getAlignment(), help.getVerticalAlignment(),
                       help.getFontColor());
        constexpr float kShift = -46;  // only two buttons stand there
        addButton(
            help,
            [this] {
                constexpr int kFestivalHelp = 7;
                auto* help = UtilityForHelp::MultipleHelpPopupLayer::create(
                    kFestivalHelp, rzresource::great_feast::HELP_POPUP_TITLE, TouchPriority::POPUP,
                    {}, {.size = {320, 400}});
                if (help) {
                    popups().add(help);
                }
            },
            kShift);
        return;
    }
    addButton(
        place::SELECTABLE_GASHA_BTN_BOX,
        [this] {
            // The function handed on captures the look and not this, since it may run after
            // replaceScene has done away with this scene. The look must therefore outlive the
            // scene.
            const BarLook& look = m_look;
            replaceScene(ScreenEntries::largerBox.create([&look] { return look.createBar(); }));
        },
        shift);
    if (m_look.hasShop) {
        addButton(
            place::SELECTABLE_GASHA_BTN_SHOP,
            [this] {
                pushScene(ScreenEntries::jewelShop.create(
                    {this, &SelectableBarScene::callbackFromPopScene}));
            },
            0, "gasha_top_btn_jem_effect.ssd");
    }
}

void SelectableBarScene::playOpening() {
    RZSSPlayer* door = RZSSPlayer::create("gasha_top_door_anim.ssd", 1);
    RZTouchStopLayer* shield = RZTouchStopLayer::createTouchStopLayer(TouchPriority::FOOTER);
    getBaseLayer()->addChild(shield, DOOR);
    if (door) {
        getBaseLayer()->addChild(door, DOOR);
    }
    // opened waits for two ends, the door film and the entrance's named call, in whichever order
    // they come: missing goes from 2 to 1 to 0, and the last one calls it. The count is shared
    // because each callback holds its own copy of come. With no gacha shown, the branch below
    // counts the second end at once.
    const auto come = [this, missing = std::make_shared<int>(2)] {
        if (--*missing == 0) {
            opened();
        }
    };
    if (const OfferedGasha* const gasha = m_strip->getShown()) {
        m_top->turnTo(GashaPictures::createTop(*gasha, true));
        const auto promise = [this] {
            // If there are promises already, the player has turned the page by now.
            if (m_promises->isEmpty()) {
                showPromises(true);
            }
        };
        getBaseLayer()->addChild(
            GashaPictures::createEntrance(
                *gasha,
                {.sparks = [this] { m_top->lightSparks(); }, .appears = promise, .named = come}),
            ENTRANCE);
    } else {
        come();
    }
    // The shield goes when the door is done, which can be before the entrance has finished. From
    // then on a page can be turned, and that is the case promise tests for.
    playToEnd(door, [shield, come](engine::Node* player) {
        shield->removeFromParent();
        if (player) {
            player->setVisible(false);
        }
        come();
    });
}

void SelectableBarScene::opened() {
    m_strip->showBands();
    if (m_look.hasNotices) {
        BarNotices::show(*this);
    }
}

// ---- pages --------------------------------------------------------------------------------------

void SelectableBarScene::showPictures() {
    if (const OfferedGasha* const gasha = m_strip->getShown()) {
        m_top->turnTo(GashaPictures::createTop(*gasha, false));
        showPromises(false);
    }
}

void SelectableBarScene::showPromises(bool isOpening) {
    if (const OfferedGasha* const gasha = m_strip->getShown()) {
        m_promises->turnTo(GashaPictures::createPromises(*gasha,
                                                         {.showSteps = [this] { toggleSteps(); },
                                                          .showStocks = [this] { showStocks(); },
                                                          .showRanking = [this] { showRanking(); }},
                                                         isOpening));
        // The pictures just made don't know of an open step list, so they are told again. This
        // matters when a pushed scene is closed and the pictures are redrawn with the list still
        // open.
        if (m_steps) {
            m_promises->showSteps(true);
        }
    }
}

void SelectableBarScene::pageTurned() {
    // A turn removes the list at once, without the animation of closeSteps, as it belongs to the
    // gacha just left. m_steps is cleared before showPictures, or showPromises would still report
    // the list as open.
    if (m_steps) {
        std::exchange(m_steps, nullptr)->removeFromParent();
        m_strip->setRatesHidden(false);
    }
    showPictures();
    if (const OfferedGasha* const gasha = m_strip->getShown()) {
        GashaOffers::setLastSeen(gasha->id());
    }
}

void SelectableBarScene::toggleSteps() {
    const OfferedGasha* const gasha = m_strip->getShown();
    if (m_steps || !gasha) {
        closeSteps();
        return;
    }
    m_steps = GashaStepList::create(*gasha);
    getBaseLayer()->addChild(m_steps, STEPS);
    m_promises->showSteps(true);
    m_strip->setRatesHidden(true);
}

void SelectableBarScene::closeSteps() {
    if (!m_steps) {
        return;
    }
    // m_steps is cleared before the animation starts, so a tap meanwhile opens a new list instead
    // of closing this one twice. The callback keeps its own pointer for the removal.
    engine::Node* const steps = std::exchange(m_steps, nullptr);
    UIAnimation::closePopup(steps, engine::Call::create([steps] { steps->removeFromParent(); }));
    m_promises->showSteps(false);
    m_strip->setRatesHidden(false);
}

void SelectableBarScene::showRecommended(const OfferedGasha& gasha) {
    std::vector<int64_t> ids;
    for (const RecommendedCharacter& character : gasha.recommended) {
        ids.push_back(character.characterId);
    }
    // The gacha is captured by value, as the reference passed in may be gone by the time the
    // resources are loaded.
    openWith(ids, [this, gasha] { popups().add(RecommendedCharacters::create(*this, gasha)); });
}

void SelectableBarScene::showInformation(const OfferedGasha& gasha) {
    openWith(GashaInformation::getCharacters(gasha),
             [this, gasha] { GashaInformation::show(*this, gasha); });
}

void SelectableBarScene::openWith(const std::vector<int64_t>& characterIds,
                                  std::function<void()> open) {
    // m_waiting doubles as the mark of a running load: a second request is dropped, not queued. It
    // is set before loadResources, so charactersLoaded finds it however soon it is called, and
    // emptied there before the popup opens.
    if (m_isLeaving || m_waiting || isBusy()) {
        return;
    }
    m_waiting = std::move(open);
    loadResources(this, m_characters, RESOURCE_CHARACTERS, characterIds,
                  {this, &SelectableBarScene::charactersLoaded});
}

void SelectableBarScene::charactersLoaded() {
    if (const auto open = std::exchange(m_waiting, {})) {
        open();
    }
}

// ---- ways on ------------------------------------------------------------------------------------

bool SelectableBarScene::isStillOpen() {
    // Only the festival is checked again, at the server's present time; m_gashas keeps the old
    // list. As a failed check also tells the player, callers make it last, after the tests that
    // drop a tap silently.
    if (&m_look != &BarLook::festival() || !m_look.getGashas(Login::getServerTime()).empty()) {
        return true;
    }
    BarLook::tellFestivalEnd(*this);
    return false;
}

void SelectableBarScene::openGasha(const OfferedGasha& gasha) {
    if (m_isLeaving || isBusy() || !isStillOpen()) {
        return;
    }
    m_isLeaving = true;
    // The strip starts from this id when the bar is opened again. m_isLeaving is set before the
    // change and taken back if replaceScene refuses, or the screen would go on ignoring taps.
    GashaOffers::setLastSeen(gasha.id());
    if (!replaceScene(new GashaScene(gasha))) {
        m_isLeaving = false;
    }
}

void SelectableBarScene::showRates() {
    const OfferedGasha* const gasha = m_strip->getShown();
    if (gasha && !m_isLeaving && !isBusy()) {
        m_isLeaving = replaceScene(new GashaRateMenuScene(gasha->id()));
    }
}

void SelectableBarScene::exchangeCoins() {
    if (!m_isLeaving && !isBusy()) {
        UserGashaCoinManager::getInstance().updateLastExchangeListOpenTime();
        m_strip->hideNews();
        CoinExchangeLayer::open(*this, [&look = m_look] { return look.createBar(); }, {});
    }
}

void SelectableBarScene::showStocks() {
    if (!m_isLeaving && !isBusy() && isStillOpen()) {
        pushScene(ScreenEntries::festivalStocks.create(StockUse::View));
    }
}

void SelectableBarScene::showRanking() {
    if (!m_isLeaving && !isBusy() && isStillOpen()) {
        pushScene(new RankingScene(Rankings::festival()));
    }
}

void SelectableBarScene::callbackFromPopScene() {
    // After the return from the shop the buttons must answer again, and the pictures are redrawn
    // for the gacha that the strip still shows.
    m_isLeaving = false;
    showPictures();
}

void SelectableBarScene::backButtonPressed() {
    // The first press only closes an open step list; the next one leaves the screen.
    if (m_steps) {
        closeSteps();
    } else if (!m_isLeaving) {
        SoundManager::playTapSE();
        m_look.goBack(*this);
    }
}
