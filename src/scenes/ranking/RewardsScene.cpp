/*
 * Builds a rewards screen from the RewardsPage given to it. Title, ground and the other
 * surroundings are put up once; the tabs, lines and list hang under one node, which is thrown away
 * and built anew when another tab opens in place. The page stays constant, so of the class's own
 * members just the index of the open tab and that node change.
 */
#include "scenes/ranking/RewardsScene.h"

#include "scenes/map/MapTransition.h"
#include "scenes/ranking/ScreenPieces.h"
#include "sound/SoundManager.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/TapAction.h"

using namespace ScreenPieces;

void RewardsScene::initAppearance() {
    startFade();
    if (!m_page.music.empty()) {
        SoundManager::playBGM(m_page.music);
    }
    setBackground();
    addGround(*this, m_page.background, m_page.darkness);
    setCommonMenu(m_page.header);
    getCommonMenu()->getFooter().setSection(m_page.section);
    getCommonMenu()->setDayChangeChecked(true);
    getCommonMenu()->getHeader().setVisible(!m_page.hidesHeader);
    if (!m_page.information.empty()) {
        setInformationBarText(m_page.information);
    }
    engine::Node* const title = UtilityForScene::createTitleAndBackButtonMenu(
        m_page.title, [this] { backButtonCallback(); }, titleOf(m_page));
    constexpr float kRise = 34;
    title->setPositionY(m_page.hidesHeader ? kRise : 0);
    setSceneTitle(title, true);
    for (const Ranking::Picture& ground : m_page.grounds) {
        addPicture(getBaseLayer(), ground);
    }
    if (m_page.createRanking) {
        addTitleButton(*this, m_page.rankingButton, [this] {
            // Popping brings back the scene below; createRanking is then only the fallback for
            // when there is none.
            if (m_page.isAboveRanking) {
                goBack(*this, m_page.createRanking);
            } else if (RZSceneBase* ranking = m_page.createRanking()) {
                replaceScene(ranking);
            }
        });
    }
    if (m_page.league) {
        // m_tab is read at the tap, so chooseOther gets the tab shown then. A page with a league
        // must set chooseOther.
        addLeague(*this, *m_page.league, [this] { m_page.chooseOther(*this, m_tab); });
    }
    show();
    addHelp(*this, m_page.help);
    m_isBackKeyEnabled = true;
    if (m_page.entrance) {
        MapTransition::play(*this, m_page.entrance, {}, UtilityForKorvel::getGameWindowCenter());
    }
}

// Needs m_tab to be below the number of tabs, as the index isn't checked; so a page has at least
// one tab and a fitting firstTab.
void RewardsScene::show() {
    if (m_content) {
        m_content->removeFromParent();
    }
    m_content = engine::Node::create();
    getBaseLayer()->addChild(m_content, 1);
    const RewardsPage::Tab& shown = m_page.tabs[m_tab];
    if (!shown.ground.empty()) {
        addPicture(m_content, {shown.ground, m_page.tabsPlace});
    }
    for (size_t tab = 0; tab < m_page.tabs.size(); ++tab) {
        const RewardsPage::Tab& each = m_page.tabs[tab];
        // A closed tab is a bare picture that takes no tap. An open one without a chosen file
        // draws nothing, so a list can stand without tab buttons.
        if (!each.isOpen) {
            addPicture(m_content, {each.other, each.chosen.place});
        } else if (!each.chosen.file.empty()) {
            addTab(*this, m_content, {each.chosen, each.other, m_page.cursor, m_page.cursorPlace},
                   tab == m_tab, [this, tab] { choose(tab); });
        }
    }
    for (const auto& [text, place, anchor] : shown.lines) {
        RZSlideText* line = RZSlideText::create(
            text, {.width = 280, .height = 16, .pattern = FontCodes::FONT_PATTERN_10});
        line->startInnerScheduler();
        line->setAnchorPoint({anchor, 0.5f});
        line->setPosition(place);
        // Above the buttons, since some lines stand on tabs.
        m_content->addChild(line, BUTTON_DEPTH + 1);
    }
    // Groups are made for the shown tab alone, and afresh each time it opens.
    m_content->addChild(
        RewardGroupList::create(m_page.look, shown.createGroups(), m_page.area, popups()));
}

void RewardsScene::choose(size_t tab) {
    if (m_page.createForTab) {
        replaceScene(m_page.createForTab(tab));
        return;
    }
    m_tab = tab;
    show();
}

void RewardsScene::backButtonPressed() {
    if (isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    const auto back = [this] { goBack(*this, m_page.createBack); };
    // The exit animation is handed the way back; without one, or when play returns false, it is
    // taken here at once.
    if (!m_page.exit ||
        !MapTransition::play(*this, m_page.exit, back, UtilityForKorvel::getGameWindowCenter())) {
        back();
    }
}
