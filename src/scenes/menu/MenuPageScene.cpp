/*
 * Frames a menu page and leads it back by the road it was opened on.
 */
#include "scenes/menu/MenuPageScene.h"

#include "scenes/menu/MiscMenuScene.h"
#include "scenes/menu/TitleMenuScene.h"
#include "sound/SoundManager.h"
#include "ui/frame/RZCommonMenu.h"

void MenuPageScene::addFrame() {
    if (m_road == MenuRoad::Title) {
        setDimBackground();
        // On this road no common menu is set up, so a page opened from the title can't count on
        // the footer that addFrame gives in the game.
        return;
    }
    setBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_HOME);
    getCommonMenu()->setDayChangeChecked(true);
}

void MenuPageScene::openMenu() {
    if (m_road == MenuRoad::Title) {
        replaceScene(new TitleMenuScene);
    } else {
        replaceScene(new MiscMenuScene);
    }
}

void MenuPageScene::backButtonPressed() {
    SoundManager::playTapSE();
    openMenu();
}
