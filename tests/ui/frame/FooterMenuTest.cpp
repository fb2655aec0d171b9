/*
 * Checks the footer: the menus that slide out of its buttons, its way to the home screen, the crew
 * shown in it, and the new start of the game when the game day changes. The fixture registers
 * plain menus and a plain home scene before it shows a screen. Tests then tap at fixed places or
 * move the clock, and ask the open menus or a scene's current() what has come of it.
 */
#include "ui/frame/FooterMenu.h"

#include <gmock/gmock.h>

#include "data/deck/DeckManager.h"
#include "data/user/Login.h"
#include "db/master/MstCharacter.h"
#include "db/models/user/UserCharacterModel.h"
#include "engine/ColorLayer.h"
#include "framework/core/LTDateTime.h"
#include "tests/ui/frame/FrameTest.h"
#include "ui/character/CharacterVisit.h"
#include "ui/frame/FooterDeckLayer.h"
#include "ui/scene/BootEntry.h"
#include "ui/scene/ScreenEntries.h"

namespace {

FooterOverlay* createMenu(FOOTER_OVERLAY kind, FooterMenu& footer) {
    engine::ColorLayer* const picture = engine::ColorLayer::create({90, 60, 30, 255});
    picture->setContentSize({280, 300});
    // Starts at a height of 90, clear of the buttons at 25, which have to stay within reach while
    // a menu is open.
    picture->setPosition({20, 90});
    auto* const menu = engine::make<FooterOverlay>(kind, footer);
    menu->addChild(picture);
    return menu;
}

class Home : public RZScene<Home> {
public:
    // The entry hands over where it was called from, so the constructor has to take it though
    // nothing here uses it.
    explicit Home(ScreenEntries::CREATE_FROM) {}
};
class DayChange : public RZScene<DayChange> {};

struct FooterMenuTest : FrameTest {
    FooterMenuTest() {
        for (const FOOTER_OVERLAY kind : {FOOTER_OVERLAY_ADVENTURE, FOOTER_OVERLAY_CHARACTER}) {
            FooterOverlay::setMaker(
                kind, [kind](FooterMenu& footer) { return createMenu(kind, footer); });
        }
        ScreenEntries::home.leadTo<Home>();
        screen = show(new Screen());
        footer().setSection(FOOTER_MENU_HOME);
    }

    FooterMenu& footer() { return screen->getCommonMenu()->getFooter(); }
    FooterOverlays& menus() { return footer().getOverlays(); }

    Screen* screen;
    static constexpr engine::Point kAdventure{35, 25};
    static constexpr engine::Point kCharacter{98, 25};
    static constexpr engine::Point kHome{162, 25};
};

TEST_F(FooterMenuTest, OpensOneMenuAtATime) {
    tap(kAdventure);
    EXPECT_TRUE(menus().isOpen(FOOTER_OVERLAY_ADVENTURE));
    look("footer-menu");
    // Another button changes the menu, while the same button, as in the next tap, closes it.
    tap(kCharacter);
    EXPECT_TRUE(menus().isOpen(FOOTER_OVERLAY_CHARACTER));
    tap(kCharacter, 0.05);
    // Nothing is heard while a menu slides.
    tap(kAdventure, 0.5);
    EXPECT_FALSE(menus().isOpen());
    tap(kAdventure);
    goBack(0.5);
    EXPECT_FALSE(menus().isOpen());
    bool hasOpened = false;
    // The callback comes once the menu is open, within the half second that follows.
    menus().open(FOOTER_OVERLAY_CHARACTER, [&] { hasOpened = true; });
    phone.run(0.5);
    EXPECT_TRUE(hasOpened);
}

TEST_F(FooterMenuTest, ADoubledTapOpensAMenuOnly) {
    // The second tap comes 0.23 seconds after the first and must not close the menu again; a tap
    // after a longer pause does.
    tap(kCharacter, 0.23);
    tap(kCharacter, 0.5);
    EXPECT_TRUE(menus().isOpen());
    tap(kCharacter);
    EXPECT_FALSE(menus().isOpen());
}

TEST_F(FooterMenuTest, KeepsAMenuOpenThatTellsOfSomething) {
    tap(kAdventure);
    engine::Node* const notice = RZTouchStopLayer::createTouchStopLayer(TouchPriority::POPUP);
    menus().getOpen()->addChild(notice);
    // A refused close() answers false and leaves the menu open, so the same call succeeds once the
    // notice is gone.
    EXPECT_FALSE(menus().close());
    notice->removeFromParent();
    EXPECT_TRUE(menus().close());
}

TEST_F(FooterMenuTest, IsReadyAgainAfterAFingerThatSlidAway) {
    // The finger is lifted 175 above the button, which is no tap. The button must not stay
    // pressed, or the next tap would be lost.
    drag(kAdventure, kAdventure + engine::Point{0, 175});
    phone.run(0.1);
    EXPECT_FALSE(menus().isOpen());
    tap(kAdventure);
    EXPECT_TRUE(menus().isOpen());
}

TEST_F(FooterMenuTest, LeavesForAnotherScreenOnlyWhenItIsEnabled) {
    footer().setEnabled(false);
    look("footer-disabled");
    tap(kHome);
    EXPECT_FALSE(Home::current());
    footer().setEnabled(true);
    tap(kHome);
    EXPECT_TRUE(Home::current());
}

class Details : public RZScene<Details> {
public:
    // Keeps the id, not the visit, to compare it with the member at the captain's place.
    explicit Details(const CharacterVisit& visit) : character(visit.character->userCharacterId) {}
    const uint64_t character;
};

TEST_F(FooterMenuTest, AFingerThatRestsOnAMemberOpensHisDetails) {
    addRows<masterdb::MstCharacter>("serverId, name, maxLevel", "(1, 'Ann', 9), (2, 'Ben', 9)");
    for (const char* character : {"{'id':11,'character_id':1}", "{'id':12,'character_id':2}"}) {
        UserCharacterModel::updateOrInsertFromJson(Json(character));
    }
    // Loaded after both characters are stored, so that the crew can be made up of them.
    DeckManager::getInstance().loadDecks();
    HeldResources figures;
    figures.add(RESOURCE_CHARACTERS, 1);
    figures.add(RESOURCE_CHARACTERS, 2);
    // Loaded before the crew is shown and held to the end of the test, so the picture doesn't
    // depend on loading.
    EXPECT_TRUE(figures.loadNow());
    ScreenEntries::characterDetail.leadTo<Details>();
    footer().showCharacterThumbnailLayer();
    phone.run(0.2);
    look("footer-crew");
    const uint64_t captain = FooterDeckLayer::memberAt(0);
    ASSERT_NE(captain, 0u);
    constexpr float kCaptain = 150;
    constexpr float kNobody = 290;
    // A finger goes down at x, moves to toX and stays there for the given seconds. The row that
    // opens the details has to be the last: the scene stays current afterwards, and a later row
    // that expects none would fail.
    const struct {
        const char* name;
        float x;
        float toX;
        double seconds;
        bool isOpened;
    } cases[] = {
        {"a tap", kCaptain, kCaptain, 0.1, false},
        {"a finger that slides away", kCaptain, kNobody, 0.5, false},
        {"nobody there", kNobody, kNobody, 0.5, false},
        {"a rest", kCaptain, kCaptain, 0.5, true},
    };
    for (const auto& row : cases) {
        phone.touchBegan(0, row.x, 90);
        // Adds to the time on the member: 0.15 seconds in all are a tap, 0.55 a rest.
        phone.run(0.05);
        phone.touchMoved(0, row.toX, 90);
        phone.run(row.seconds);
        phone.touchEnded(0, row.toX, 90);
        phone.run(0.5);
        EXPECT_EQ(Details::current() != nullptr, row.isOpened) << row.name;
    }
    EXPECT_EQ(Details::current()->character, captain);
}

TEST_F(FooterMenuTest, TheGameBeginsAnewWithTheGameDay) {
    BootEntry::setMaker([](BootEntry::LAUNCH_TYPE type) -> RZSceneBase* {
        EXPECT_EQ(type, BootEntry::LAUNCH_DAY_CHANGED);
        return new DayChange();
    });
    const lussetBase::util::LTDateTime now;
    const lussetBase::util::LTDateTime four(now.year(), now.month(), now.day() + 1, 4, 0, 0);
    // Moves the clock to one second before four on the next day. After 0.9 seconds it is still the
    // old game day, after 1.2 the new one.
    Clock::advance((four.timeStamp() - 1) * 1'000'000 - Clock::wallMicroseconds());
    screen->getCommonMenu()->setDayChangeChecked(true);
    phone.run(0.9);
    EXPECT_FALSE(DayChange::current());
    phone.run(0.3);
    EXPECT_TRUE(DayChange::current());
}

// Whoever has just logged in for the new day isn't sent back to do so again.
TEST_F(FooterMenuTest, TheDayOfTheLoginCounts) {
    BootEntry::setMaker([](BootEntry::LAUNCH_TYPE) -> RZSceneBase* { return new DayChange(); });
    // Taken once before the loop, so both rounds count from the same day although the clock is
    // moved in between.
    const lussetBase::util::LTDateTime now;
    for (const int days : {2, 1}) {  // at last he has set the clock back
        const lussetBase::util::LTDateTime four(now.year(), now.month(), now.day() + days, 4, 0, 0);
        // Ten minutes past four: the game day has changed just before the login, which therefore
        // belongs to the new one.
        Clock::hold((four.timeStamp() + 600) * 1'000'000);
        Login::logout();
        EXPECT_EQ(runToEnd([this](const AsyncCallback& done) {
                      Login::login(agent, withoutAnswer(done));
                  }),
                  ASYNC_RESULT_SUCCESS);
        // A new screen each round, whose menu has to compare with the latest login and not with
        // that of the round before.
        show(new Screen())->getCommonMenu()->setDayChangeChecked(true);
        phone.run(0.3);
        EXPECT_FALSE(DayChange::current()) << days;
    }
}

TEST_F(FooterMenuTest, ANewDayBetweenTheLoginAndTheFirstMenuCounts) {
    BootEntry::setMaker([](BootEntry::LAUNCH_TYPE) -> RZSceneBase* { return new DayChange(); });
    Login::logout();
    EXPECT_EQ(
        runToEnd([this](const AsyncCallback& done) { Login::login(agent, withoutAnswer(done)); }),
        ASYNC_RESULT_SUCCESS);
    // A whole day holds one change at four whatever the hour at which the test runs. Its
    // 86,400,000,000 microseconds are too many for 32 bits, hence the cast.
    constexpr int64_t kDay = int64_t{24} * 60 * 60 * 1'000'000;
    Clock::advance(kDay);
    // No menu has seen the old day, as this one is made after the clock has moved. The change can
    // only be noticed by the time of the login.
    show(new Screen())->getCommonMenu()->setDayChangeChecked(true);
    EXPECT_TRUE(phone.runUntil([] { return DayChange::current(); }, 5));
}

}  // namespace
