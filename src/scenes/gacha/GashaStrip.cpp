/*
 * Lays out the gacha pages in a pager and, around it, the marks, arrows, rates button and news
 * sign that depend on the page in view. A turn by swipe or arrow comes back through
 * pageIndexChanged(), which refreshes these parts and then tells the owner. Pages are stored in
 * the order of the pager's items, so the pager's index finds the gacha shown. The news sign alone
 * is refreshed each frame, by update(float), for as long as it exists.
 */
#include "scenes/gacha/GashaStrip.h"

#include <algorithm>

#include "data/gacha/UserGashaCoinManager.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/bar.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/bar.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using lussetApp::ui::WNPager;
namespace place = rzlayout::bar;

GashaStrip* GashaStrip::create(const Options& options) {
    return engine::make<GashaStrip>(options);
}

bool GashaStrip::init(const Options& options) {
    if (!Layer::init()) {
        return false;
    }
    m_turned = options.turned;
    m_showRates = options.showRates;
    const engine::Rect area = place::SELECTABLE_GASHA_SCROLL_BG.getRect();
    // With one or two gachas the pager is created without its loop; the arrows still go round, as
    // turn() does its own wrapping.
    constexpr size_t kFewestForLoop = 3;
    m_pager = WNPager::create(area.size(), options.gashas.size() >= kFewestForLoop);
    m_pager->setPosition(area.origin());
    m_pager->setNextIndexLengthPer(1 / 3.0f, 1);
    m_pager->setTouchPriority(TouchPriority::LIST);
    // Stays at the first page if the wanted id isn't among the gachas.
    unsigned first = 0;
    for (const OfferedGasha& gasha : options.gashas) {
        if (gasha.id() == options.first) {
            // The page isn't in the list yet, so the present size is the index that it will get.
            first = static_cast<unsigned>(m_pages.size());
        }
        m_pages.push_back(GashaPage::create(gasha, options.actions));
        m_pager->addItem(m_pages.back());
    }
    addChild(m_pager);
    if (!m_pages.empty()) {
        m_pager->setIndex(first, false);
    }
    // Registered after the first index is set, so that this doesn't reach the owner as a turn.
    m_pager->registerEventListener(this);
    if (m_pages.size() > 1) {
        addMarks();
        addArrow(place::SELECTABLE_GASHA_LEFT_ARROW_TAP_AREA, -1);
        addArrow(place::SELECTABLE_GASHA_RIGHT_ARROW_TAP_AREA, 1);
    }
    if (m_showRates) {
        addRates();
    }
    if (options.actions.exchangeCoins &&
        UserGashaCoinManager::getInstance().isExchangeListUpdate()) {
        addNews();
    }
    // No event has come for the first page, so its marks and the rates button are set by hand.
    update();
    return true;
}

void GashaStrip::addMarks() {
    constexpr float kUsualStep = 30;
    const engine::Rect area = place::SELECTABLE_GASHA_NAVIGATION_AREA.getRect();
    const auto count = static_cast<float>(m_pages.size());
    // The marks stand 30 apart, or closer if they wouldn't fit: in an area 200 wide, 5 marks keep
    // 30 and 10 marks get 20.
    const float step = std::min(kUsualStep, std::floor(area.size().width / count));
    for (size_t i = 0; i < m_pages.size(); ++i) {
        const auto add = [&](const char* file) {
            engine::Sprite* mark = UtilityForLayout::safeCreateForCCSprite(file);
            // Centres the row of marks: three of them at a step of 30 stand at -30, 0 and 30 from
            // the middle. Both pictures of a mark share one place, and update() shows one of them.
            mark->setPosition({area.origin().x + area.size().width / 2 +
                                   (static_cast<float>(i) - (count - 1) / 2) * step,
                               area.origin().y + area.size().height / 2});
            addChild(mark);
            return mark;
        };
        m_marks.push_back({add("common_mark_swipe_s_on.png"), add("common_mark_swipe_s_off.png")});
    }
}

void GashaStrip::addArrow(const rzlayout::Layout& area, int direction) {
    const engine::Rect board = place::SELECTABLE_GASHA_SCROLL_BG.getRect();
    const engine::Size size = area.getRect().size();
    // The arrow is placed on the board's left or right edge; the layout gives just its height and
    // the size to tap.
    const float edge = direction < 0 ? board.origin().x : board.origin().x + board.size().width;
    // The node has its size without the film, so the button can still be tapped if the film can't
    // be created.
    Node* picture = Node::create();
    picture->setContentSize(size);
    if (RZSSPlayer* arrow = RZSSPlayer::create(rzresource::bar::SELECTABLE_GASHA_ARROW, 0)) {
        arrow->setReverse(direction > 0);
        arrow->setPosition(UtilityForKorvel::getNodeCenter(size));
        picture->addChild(arrow);
    }
    auto* item = RZMenuItemSprite::create(picture);
    item->setTapGuardEnabled(false);
    item->setPosition({edge, area.getPoint().y});
    item->setCallback([this, item, direction] {
        // Taps during a turn are dropped, so that each turn starts from a page at rest.
        if (m_pager->getListView()->getScrollView()->isMoving()) {
            return;
        }
        SoundManager::playTapSE();
        constexpr float kPushed = 1.3f;
        UIAnimation::buttonPushActionWithScale(item, kPushed);
        turn(direction);
    });
    addChild(UtilityForLayout::packageCommonButton(item, TouchPriority::LIST - 2), 9);
}

void GashaStrip::addRates() {
    RZMenuItemSprite* item = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(
        place::SELECTABLE_GASHA_BUTTON_GASHA_RATE);
    item->enableTapAnimation();
    item->setCallback([this] {
        SoundManager::playTapSE();
        m_showRates();
    });
    // The packed button is kept and not the item, so that update() shows or hides it as a whole.
    m_rates = UtilityForLayout::packageCommonButton(item, TouchPriority::LIST - 2);
    addChild(m_rates, 11);
}

// Adds the sign for news in the exchange, for pages that lead there.
void GashaStrip::addNews() {
    m_news = RZSSPlayer::create("gasha_top_btn_new_icon_effect.ssd", 0);
    // The per-frame update starts only with a sign in place, because update(float) uses m_news
    // without a check.
    if (m_news) {
        m_news->setPosition(place::SELECTABLE_GASHA_COIN_EXCHANGE_NEW_ICON.getCenterPoint());
        addChild(m_news, 10);
        scheduleUpdate();
    }
}

// Shows that sign while the page stands still.
void GashaStrip::update(float) {
    const OfferedGasha* const gasha = getShown();
    m_news->setVisible(gasha && gasha->currentGasha().coinType > 0 &&
                       !m_pager->getListView()->getScrollView()->isOperating());
}

void GashaStrip::turn(int direction) {
    const int count = static_cast<int>(m_pages.size());
    // With four pages, going left from 0 gives (0 - 1 + 4) % 4 = 3, and going right from 3 gives 8
    // % 4 = 0. Adding count keeps the remainder from being negative. There must be at least one
    // page; the arrows exist only with two or more.
    const int next = (static_cast<int>(m_pager->getIndex()) + direction + count) % count;
    m_pager->setIndex(static_cast<unsigned>(next), true);
}

void GashaStrip::update() {
    // Not the per-frame overload: this one runs when the page or m_areRatesHidden has changed.
    // With a single page there are no marks and the loop does nothing.
    const size_t shown = m_pager->getIndex();
    for (size_t i = 0; i < m_marks.size(); ++i) {
        m_marks[i].on->setVisible(i == shown);
        m_marks[i].off->setVisible(i != shown);
    }
    if (m_rates) {
        const OfferedGasha* const gasha = getShown();
        m_rates->setVisible(!m_areRatesHidden && gasha && gasha->type != GashaType::Friends);
    }
}

void GashaStrip::pageIndexChanged(WNPager*, unsigned, unsigned) {
    // The strip is up to date before the owner hears of the turn, so he can ask getShown() at
    // once.
    update();
    m_turned();
}

const OfferedGasha* GashaStrip::getShown() const {
    // The result points to the gacha kept by the page, so it must not be used once the strip is
    // gone. Without pages no index is below the size, and it is null.
    const size_t shown = m_pager->getIndex();
    return shown < m_pages.size() ? &m_pages[shown]->getGasha() : nullptr;
}

void GashaStrip::setRatesHidden(bool areHidden) {
    // Remembered and not just applied, or the next turn of the page would bring the button back.
    m_areRatesHidden = areHidden;
    update();
}

void GashaStrip::showBands() {
    for (GashaPage* const page : m_pages) {
        page->showBand();
    }
}

void GashaStrip::hideNews() {
    if (m_news) {
        // The per-frame update has to stop before m_news becomes null. A second call finds no sign
        // and does nothing.
        unscheduleUpdate();
        std::exchange(m_news, nullptr)->removeFromParent();
    }
}
