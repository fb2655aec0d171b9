/*
 * Leads the player into the home screen and out of it again. initAppearance() clears what earlier
 * screens left, builds the MyPageLayer and loads the characters' pictures; then showCharacters(),
 * greet() and, outside the tutorial, either arrive() or leadToWorldMap() follow through callbacks.
 * Until greet() sets m_isBackKeyEnabled the scene counts as busy, and the buttons and the footer
 * wait even longer, for arrive(). Afterwards the layer reports its buttons to pressed(), which
 * opens a popup or leaves for another scene.
 */
#include "scenes/home/MyPageScene.h"

#include <set>

#include "data/boardgame/BoardRecord.h"
#include "data/character/CharacterDataLite.h"
#include "data/character/HomeCharacters.h"
#include "data/deck/DeckManager.h"
#include "data/social/UserAllianceDataManager.h"
#include "data/trail/TrailRun.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/home/MstHomeAreaScheduleSubBgModel.h"
#include "db/models/user/AppInformationModel.h"
#include "db/models/user/ComposedBanner.h"
#include "framework/core/Clock.h"
#include "scenes/greetings/Greetings.h"
#include "scenes/home/AdventureMenuLayer.h"
#include "scenes/home/AllianceIntroductionPopupLayer.h"
#include "scenes/home/CurrentEvents.h"
#include "scenes/home/DeckEditCharacterSelectScene.h"
#include "scenes/home/MyPageChangeCharacterPopup.h"
#include "scenes/home/MyPageDeckLayer.h"
#include "sound/SoundFiles.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/mypage.h"
#include "text/tutorial.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/errand/ErrandDetailWindow.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/tutorial.h"
#include "ui/news/NoticeLinks.h"
#include "ui/news/NoticesLayer.h"
#include "ui/popup/ContentOpeningLayer.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/LastPlace.h"
#include "ui/stamina/StaminaOffer.h"
#include "ui/tutorial/Lesson.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

constexpr const char* kMusic = "bgm_home.awb";
constexpr auto kAlliance = MstUnlockLevelModel::UNLOCK_CATEGORY_ALLIANCE;

}  // namespace

void MyPageScene::initAppearance() {
    // A failure may have led here from a lesson, whose lent crew must not be shown here.
    DeckManager::getInstance().clearTrialDeck();
    // The board, the trail run and the last place are forgotten as well, so that none of them is
    // still set when the player goes on from here.
    BoardRecord::getInstance().leaveBoard();
    TrailRun::getInstance().forget();
    LastPlace::set({});
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_HOME);
    // Stays off until arrive(), so nobody can walk away during the greeting.
    getCommonMenu()->getFooter().setTouchable(false);

    // A new player comes to the usual home, not to that of a season.
    const auto season = TutorialProgress::isInTutorial()
                            ? std::nullopt
                            : MstHomeAreaScheduleSubBgModel::getModel(Clock::wallSeconds());
    const std::string music = season ? season->bgmFileName.value() : "";
    // A season whose music file is missing keeps its background but gets the usual music.
    SoundManager::playBGM(SoundFiles::exists(music) ? music : kMusic);
    // Zero stands for no season; the layer then takes its first background.
    m_home = MyPageLayer::create(season ? static_cast<int64_t>(season->bgId.value()) : 0,
                                 [this](HomeButton button) { pressed(button); });
    getBaseLayer()->addChild(m_home);

    // A set, as a character may be in a banner and among the figures too and needs loading only
    // once.
    std::set<int64_t> ids = getBannerCharacters();
    // The blank character is always loaded, so the list is never empty.
    ids.insert(CharacterDataLite::BLANK_CHARACTER_ID);
    for (const DeckCharacter& figure : getHomeFigures()) {
        // A place among the figures may be empty.
        if (figure) {
            ids.insert(figure->characterId);
        }
    }
    // The rest of the start hangs on this callback: the scene remains busy until the pictures are
    // there.
    loadResources(this, m_resources, RESOURCE_CHARACTERS, {ids.begin(), ids.end()},
                  {this, &MyPageScene::showCharacters});
}

void MyPageScene::showCharacters() {
    // The figures must stand before the fade starts, and the greeting comes after both.
    m_home->showDeck();
    startFade();
    greet();
}

void MyPageScene::greet() {
    // Ends the busy time that began with the scene, in the tutorial too.
    m_isBackKeyEnabled = true;
    // In the tutorial arrive() is never reached from here, so the home buttons and the footer stay
    // off.
    if (TutorialProgress::isInTutorial()) {
        return;
    }
    // Not an alternative to the next check but a step towards it: a player who has just finished
    // becomes kWorldMap here and is led on in the same call. If the world map isn't there yet, the
    // usual greeting comes and the state waits for a later visit.
    if (TutorialProgress::get() == TutorialProgress::kFinished) {
        TutorialProgress::set(TutorialProgress::kWorldMap);
    }
    if (TutorialProgress::get() == TutorialProgress::kWorldMap &&
        ScreenEntries::worldMap.isThere()) {
        Greetings::start(*this, GREET_AFTER_TUTORIAL, [this] { leadToWorldMap(); });
    } else {
        Greetings::start(*this, GREET_HOME, [this] { arrive(); });
    }
}

// A new player is shown where the story goes on.
void MyPageScene::leadToWorldMap() {
    using namespace rzresource::tutorial;
    FooterMenu& footer = getCommonMenu()->getFooter();
    LessonWords words(TUTORIAL_TO_WORLDMAP);
    words.style.pattern = FontCodes::FONT_PATTERN_15;
    words.style.alignment = FontCodes::FONT_ALIGNMENT_CENTER;
    // The lesson's first step opens the menu itself, as the footer takes no touches yet. It
    // reports done only when the overlay is open, because the second step looks for a button
    // inside it.
    const auto openMenu = [&footer](const std::function<void(bool)>& done) {
        footer.getOverlays().open(FOOTER_OVERLAY_ADVENTURE, [done] { done(true); });
    };
    // Looked up when it is asked for, since the menu doesn't exist while the lesson is being put
    // together. Null as long as the menu isn't open.
    const auto findStory = [&footer]() -> engine::Node* {
        const auto* const menu =
            dynamic_cast<AdventureMenuLayer*>(footer.getOverlays().get(FOOTER_OVERLAY_ADVENTURE));
        return menu ? menu->getStoryButton() : nullptr;
    };
    Lesson::show(*this, {{.words = {words},
                          .arrow = rzlayout::tutorial::GOTO_REINFORCE_ARROW,
                          .button = [&footer] { return footer.getButton(FOOTER_MENU_ADVENTURE); },
                          .act = openMenu},
                         {.arrow = rzlayout::tutorial::GOTO_REINFORCE_ARROW, .button = findStory}});
}

void MyPageScene::arrive() {
    // The greeting is over, so everything that was held back is released together. Then exactly
    // one of three things follows, each of which can lead on to openAlliance().
    m_home->setMenuEnabled(true);
    getCommonMenu()->getFooter().setTouchable(true);
    getCommonMenu()->getHeader().setEnableStaminaHealButton(true);
    getCommonMenu()->getHeader().setStaminaHealTouchEnabled(true);
    getCommonMenu()->setDayChangeChecked(true);
    // Comes before the check for bonuses. They aren't lost by that, as closing the edit popup
    // calls showHomeBonuses().
    if (m_from == ScreenEntries::CREATE_FROM_CHARACTER_CHANGE) {
        showEditPopup();
    } else if (!getHomeBonuses().empty()) {
        // A greeting has led away before the popup could come.
        showHomeBonuses();
    } else {
        openAlliance();
    }
}

// A change of the figures may have brought something.
void MyPageScene::showHomeBonuses() {
    // The alliance waits until the gifts have been seen, so that the two don't cover each other.
    GiftsLayer::show(*this, takeHomeBonuses(), [this] { openAlliance(); });
}

void MyPageScene::openAlliance() {
    // The lock is looked up through a callback and may be null, as it is once the alliance is
    // open. "open" takes the lock away and shows the button behind it.
    ContentOpeningLayer::show(this, {{.category = kAlliance,
                                      .findLock = [this] { return m_home->getAllianceLock(); },
                                      .open = [this] { m_home->openAlliance(); },
                                      .speech = {rzresource::mypage::ALLIANCE_UNLOCK_SPEECH}}});
}

// ---- the buttons --------------------------------------------------------------------------------

void MyPageScene::pressed(HomeButton button) {
    // The layer's buttons are never disabled again after arrive(), so from then on this check is
    // what holds taps back.
    if (isBusy()) {
        return;
    }
    switch (button) {
    case HomeButton::MiningIsland: leave(WayOut::MiningIsland); break;
    // What was collected comes back through the callback given to m_harvest, which refreshes the
    // island button.
    case HomeButton::Harvest: m_harvest.collect(IslandCollector::Aim::All, 0); break;
    case HomeButton::Friends:
        getCommonMenu()->getFooter().getOverlays().open(FOOTER_OVERLAY_FRIENDS);
        break;
    case HomeButton::Mail: leave(WayOut::Messages); break;
    case HomeButton::Notices: popups().add(NoticesLayer::create(*this)); break;
    case HomeButton::Shop:
        // The shop is laid over this scene and doesn't replace it, so the home still exists and
        // its mark can be updated through the callback.
        pushScene(ScreenEntries::jewelShop.create({m_home, &MyPageLayer::updateShopAttention}));
        break;
    case HomeButton::Edit: showEditPopup(); break;
    case HomeButton::Alliance: enterAlliance(); break;
    case HomeButton::BountyRanking: leave(WayOut::BountyRanking); break;
    case HomeButton::Menu: leave(WayOut::Menu); break;
    case HomeButton::Events: showEvents(); break;
    case HomeButton::BeginnerGacha: leave(WayOut::BeginnerGacha); break;
    }
}

// Asks the server whether the player belongs to an alliance by now.
void MyPageScene::enterAlliance() {
    // Membership can change without the player doing anything here, for example when a request is
    // accepted, so the stored id is renewed before it is used.
    const auto request = [](RZHttpAgent& agent, auto done) {
        UserAllianceDataManager::getInstance().syncAllianceId(agent, done);
    };
    askServer(this, request, [this](ASYNC_RESULT result) {
        // After a failure the stored id may be out of date, so the player stays at home and isn't
        // offered a new alliance by mistake.
        if (result != ASYNC_RESULT_SUCCESS) {
            return;
        }
        // Zero means no alliance. Then the popup offers two ways: forming one leads to the
        // alliance, searching leads to the list.
        if (UserAllianceDataManager::getInstance().getAllianceId() != 0) {
            leave(WayOut::Alliance);
            return;
        }
        popups().add(AllianceIntroductionPopupLayer::create(
            {.formed = [this] { leave(WayOut::Alliance); },
             .search = [this] { leave(WayOut::AllianceList); }},
            TouchPriority::POPUP));
    });
}

bool MyPageScene::beforeRecoveryCallback() {
    // This tap comes from outside the home layer and doesn't pass through pressed(), so it needs
    // its own check. False tells the caller that nothing was opened.
    if (isBusy()) {
        return false;
    }
    SoundManager::playTapSE();
    StaminaOffer::show(*this, *getCommonMenu(), 0, {});
    return true;
}

void MyPageScene::leave(WayOut way) {
    WaysOut::leave(*this, way);
}

// ---- popups -------------------------------------------------------------------------------------

void MyPageScene::showEditPopup() {
    // The popup and popups().show() get the same callback, so either way of closing goes on to the
    // bonuses that a change of figures may have brought.
    const auto close = popups().closing([this] { showHomeBonuses(); });
    const auto choose = [this](int place) {
        replaceScene(new DeckEditCharacterSelectScene(place));
    };
    popups().show(MyPageChangeCharacterPopup::create(choose, close, ScreenPopups::BUTTON_PRIORITY),
                  close);
}

void MyPageScene::showEvents() {
    // Opening the list counts as having seen today's events, whatever the player chooses in it.
    m_home->removeCurrentEventListBadge();
    const auto close = popups().closing();
    const auto choose = [this](const CurrentEvent& event) {
        SoundManager::playTapSE();
        // Calls WaysOut directly because an event has a goal besides its way, and leave() passes
        // on only a way.
        WaysOut::leave(*this, event.way, event.goal);
    };
    const auto explain = [this](const CurrentEvent& event) {
        SoundManager::playTapSE();
        const auto notice = AppInformationModel::find(event.noticeId);
        // A notice with details opens as a popup over the list, one without them is followed to
        // where it points. If the notice can't be found, only the sound is heard.
        if (notice && NoticeLinks::hasDetails(*notice)) {
            popups().add(NoticesLayer::createForNotice(*this, event.noticeId));
        } else if (notice) {
            NoticeLinks::follow(*this, *notice);
        }
    };
    const auto challenge = [this](const Errand& errand) {
        ErrandDetailWindow::show(*this, errand);
    };
    // The list is told which errand the balloon spoke of last, so that the two can agree.
    popups().show(
        createCurrentEventListPopup(getCurrentEvents(Clock::wallSeconds()), m_home->getErrandNote(),
                                    {.chosen = choose,
                                     .explained = explain,
                                     .challenged = challenge,
                                     .close = close,
                                     .priority = ScreenPopups::BUTTON_PRIORITY}),
        close);
}

void MyPageScene::keyBackClickedForScene() {
    // Before greet() has run, the back key does nothing.
    if (!isBusy()) {
        popups().askToEndGame();
    }
}
