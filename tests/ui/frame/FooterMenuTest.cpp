#include "ui/frame/FooterMenu.h"

#include <gmock/gmock.h>

#include "engine/ColorLayer.h"
#include "framework/core/LTDateTime.h"
#include "tests/ui/frame/FrameTest.h"
#include "ui/scene/BootEntry.h"
#include "ui/scene/ScreenEntries.h"

namespace {

FooterOverlay* createMenu(FOOTER_OVERLAY kind, FooterMenu& footer) {
    engine::ColorLayer* const picture = engine::ColorLayer::create({90, 60, 30, 255});
    picture->setContentSize({280, 300});
    picture->setPosition({20, 90});
    auto* const menu = engine::make<FooterOverlay>(kind, footer);
    menu->addChild(picture);
    return menu;
}

class Home : public RZScene<Home> {
public:
    explicit Home(ScreenEntries::CREATE_FROM) {}
};
class DayChange : public RZScene<DayChange> {};

struct FooterMenuTest : FrameTest {
    FooterMenuTest() {
        for (const FOOTER_OVERLAY kind : {FOOTER_OVERLAY_ADVENTURE, FOOTER_OVERLAY_CHARACTER}) {
            FooterOverlay::setMaker(kind, [kind](FooterMenu& footer) {
                return createMenu(kind, footer);
            });
        }
        ScreenEntries::home.leadTo<Home>();
        screen = show(new Screen());
        footer().setSection(FOOTER_MENU_HOME);
    }

    FooterMenu& footer() { return screen->getCommonMenu()->getFooter(); }
    FooterOverlays& menus() { return footer().getOverlays(); }
    void press(float x) {
        phone.tap(x, 25);
        phone.run(0.5);
    }

    Screen* screen;
    static constexpr float kAdventure = 35;
    static constexpr float kCharacter = 98;
    static constexpr float kHome = 162;
};

TEST_F(FooterMenuTest, OpensOneMenuAtATime) {
    press(kAdventure);
    EXPECT_TRUE(menus().isOpen(FOOTER_OVERLAY_ADVENTURE));
    look("footer-menu");
    press(kCharacter);
    EXPECT_TRUE(menus().isOpen(FOOTER_OVERLAY_CHARACTER));
    phone.tap(kCharacter, 25);
    phone.run(0.05);
    // Nothing is heard while a menu slides.
    phone.tap(kAdventure, 25);
    phone.run(0.5);
    EXPECT_FALSE(menus().isOpen());
    press(kAdventure);
    phone.backKey();
    phone.run(0.5);
    EXPECT_FALSE(menus().isOpen());
    bool hasOpened = false;
    menus().open(FOOTER_OVERLAY_CHARACTER, [&] { hasOpened = true; });
    phone.run(0.5);
    EXPECT_TRUE(hasOpened);
}

TEST_F(FooterMenuTest, IsReadyAgainAfterAFingerThatSlidAway) {
    phone.touchBegan(0, kAdventure, 25);
    phone.touchMoved(0, kAdventure, 200);
    phone.touchEnded(0, kAdventure, 200);
    phone.run(0.1);
    EXPECT_FALSE(menus().isOpen());
    press(kAdventure);
    EXPECT_TRUE(menus().isOpen());
}

TEST_F(FooterMenuTest, LeavesForAnotherScreenOnlyWhenItIsEnabled) {
    footer().setEnabled(false);
    look("footer-disabled");
    press(kHome);
    EXPECT_FALSE(Home::current());
    footer().setEnabled(true);
    press(kHome);
    EXPECT_TRUE(Home::current());
}

TEST_F(FooterMenuTest, TheGameBeginsAnewWithTheGameDay) {
    BootEntry::setMaker([](BootEntry::LAUNCH_TYPE type) -> RZSceneBase* {
        EXPECT_EQ(type, BootEntry::LAUNCH_DAY_CHANGED);
        return new DayChange();
    });
    const lussetBase::util::LTDateTime now;
    const lussetBase::util::LTDateTime four(now.year(), now.month(), now.day() + 1, 4, 0, 0);
    Clock::advance((four.timeStamp() - 1) * 1'000'000 - Clock::wallMicroseconds());
    screen->getCommonMenu()->setDayChangeChecked(true);
    phone.run(0.9);
    EXPECT_FALSE(DayChange::current());
    phone.run(0.3);
    EXPECT_TRUE(DayChange::current());
}

}  // namespace
