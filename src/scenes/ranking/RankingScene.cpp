/*
 * Puts a ranking on a screen of its own, with frame, lists and help built by initAppearance() from
 * m_ranking. RankingLists does the asking and reports its results back, and anything but a success
 * leaves the screen. Buttons in the frame lead to the rewards, to another ranking and back.
 */
#include "scenes/ranking/RankingScene.h"

#include "scenes/ranking/RankingLists.h"
#include "scenes/ranking/ScreenPieces.h"
#include "sound/SoundManager.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/common.h"
#include "ui/util/UtilityForLayout.h"

using namespace ScreenPieces;

namespace {

enum Depth { DEPTH_LISTS = 1, DEPTH_FRAME = 2 };

}  // namespace

void RankingScene::initAppearance() {
    startFade();
    addFrame();
    m_lists = RankingLists::create(*this, m_ranking, [this](ASYNC_RESULT result) {
        if (result != ASYNC_RESULT_SUCCESS) {
            // A ranking's own giveUp goes before the usual way back.
            m_ranking.giveUp ? m_ranking.giveUp(*this) : goBack(*this, m_ranking.createBack);
        }
    });
    getBaseLayer()->addChild(m_lists, DEPTH_LISTS);
    // Has to follow addChild(), since open() may ask the server at once and needs the lists on the
    // screen.
    m_lists->open();
    addHelp(*this, m_ranking.help);
    m_isBackKeyEnabled = true;
}

void RankingScene::addFrame() {
    setBackground();
    addGround(*this, m_ranking.background, m_ranking.darkness);
    setCommonMenu(m_ranking.header);
    getCommonMenu()->getFooter().setSection(m_ranking.section);
    getCommonMenu()->setDayChangeChecked(true);
    setSceneTitleWithBackButton(m_ranking.title, true, titleOf(m_ranking));
    for (const Ranking::Picture& ground : m_ranking.grounds) {
        addPicture(getBaseLayer(), ground);
    }
    if (!m_ranking.information.empty()) {
        setInformationBarText(m_ranking.information);
    }
    if (m_ranking.createRewards) {
        addTitleButton(*this, m_ranking.rewardsButton, [this] { openRewards(); });
    }
    if (m_ranking.chooseOther) {
        const auto choose = [this] { m_ranking.chooseOther(*this); };
        // With a league its bar carries the choice, and no title button is added for it.
        if (m_ranking.league) {
            addLeague(*this, *m_ranking.league, choose);
        } else {
            addTitleButton(*this, m_ranking.otherButton, choose);
        }
    }
    if (m_ranking.getClock) {
        getBaseLayer()->addChild(
            UtilityForLayout::createSpriteFromRZLayout(rzlayout::common::INFORMATION_FRAME),
            DEPTH_FRAME);
        RZLabelTTF* clock = RZLabelTTF::createNormalFont("", RZLabelTTF::FONT_PATTERN_12);
        clock->setPosition({160, 66});
        // The label begins empty and gets its text from getClock.
        LiveText::keep(clock, m_ranking.getClock);
        getBaseLayer()->addChild(clock, DEPTH_FRAME);
    }
}

void RankingScene::openRewards() {
    // The number of the shown tab picks the rewards. On null the screen stays as it is. A pushed
    // screen keeps this ranking beneath it, a replacing one doesn't.
    if (RZSceneBase* next = m_ranking.createRewards(m_lists->getTabNumber())) {
        m_ranking.isBelowRewards ? pushScene(next) : replaceScene(next);
    }
}

void RankingScene::backButtonPressed() {
    SoundManager::playTapSE();
    m_ranking.goBack ? m_ranking.goBack(*this) : goBack(*this, m_ranking.createBack);
}
