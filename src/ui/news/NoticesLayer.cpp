/*
 * Shows notices in up to two stacked windows, a list and the text of one notice, once the
 * characters on the banners have been loaded. Both factories go through cover() and load(), and
 * show() follows when the resources are there: it opens m_single if that is set, else it builds
 * the list. A chosen notice comes to open(), and close() goes one step back, which depends on
 * which of m_list and m_details are set.
 */
#include "ui/news/NoticesLayer.h"

#include <algorithm>

#include "data/boardgame/MapGameEventDataManager.h"
#include "data/news/AppInformationDataManager.h"
#include "db/models/Rows.h"
#include "db/models/user/ComposedBanner.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/message_list.h"
#include "text/worldmap.h"
#include "ui/animation/UIAnimation.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/layout/world_map_pop.h"
#include "ui/news/NoticeLinks.h"
#include "ui/news/RZApplicationInformationWindow.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

namespace layout = rzlayout::world_map_pop;
using Window = RZApplicationInformationWindow;

namespace {

// The layer's upper buttons lie over the header.
constexpr int kPriority = TouchPriority::ABOVE_ALL;
constexpr int kMargin = 8;

}  // namespace

NoticesLayer* NoticesLayer::create(RZSceneBase& screen, std::function<void()> closed) {
    return engine::make<NoticesLayer>(screen, std::move(closed));
}

NoticesLayer* NoticesLayer::createForNotice(RZSceneBase& screen, int noticeId) {
    // Made without arguments, so the init() that loads the whole list doesn't run; cover() has to
    // be called here instead.
    auto* layer = engine::make<NoticesLayer>();
    layer->cover(screen);
    // Has to be set before load(), because show() asks for it. An id without a row gives a default
    // notice, so a window opens all the same.
    layer->m_single = findRows<AppInformationModel>(AppInformationModel::InforamtionId == noticeId)
                          .first()
                          .value_or(AppInformationModel());
    layer->load({*layer->m_single});
    return layer;
}

void NoticesLayer::cover(RZSceneBase& screen) {
    m_screen = &screen;
    setTouchPriority(kPriority);
    addBlackLayer();
}

bool NoticesLayer::init(RZSceneBase& screen, std::function<void()> closed) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_closed = std::move(closed);
    cover(screen);
    load(AppInformationModel::getAppInformations());
    AppInformationDataManager::getInstance().appInformationPending = false;
    return true;
}

// Banners may show characters whom nobody has fetched yet.
void NoticesLayer::load(const std::vector<AppInformationModel>& notices) {
    // A character on several banners is asked for once, as the set drops duplicates.
    const std::set<int64_t> ids = getBannerCharacters(notices);
    loadResources(this, m_characters, RESOURCE_CHARACTERS, {ids.begin(), ids.end()},
                  {this, &NoticesLayer::show});
}

void NoticesLayer::show() {
    if (m_single) {
        // m_list stays null on this way, which later makes close() remove the whole layer.
        open(*m_single);
        return;
    }
    // Priority numbers go down with each window on top: the list has one less than the layer, the
    // text two less.
    m_list = Window::create(*m_screen, Window::LIST_SIZE, kPriority - 1);
    m_list->addHeight(kMargin);
    m_list->addYesButton({this, &NoticesLayer::close});
    m_list->addHeight(kMargin / 2);
    m_list->addScrollInformation(AppInformationModel::getAppInformations(),
                                 [this](const AppInformationModel& notice) { open(notice); });
    addShortcuts();
    addChild(m_list, 1);
    UIAnimation::showPopup(m_list);
}

void NoticesLayer::addShortcuts() {
    const auto addButton = [this](const rzlayout::Layout& place, const TapAction& action) {
        RZMenuItemSprite* button = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(place);
        button->setCallback(action);
        m_list->addChild(
            UtilityForLayout::packageCommonButton(button, m_list->getMenuButtonPriority()));
        return button;
    };
    addButton(layout::IMPORTANT_INFORMATION_BUTTON, [this] {
        SoundManager::playTapSE();
        // A notice put together on the spot. It needs no destination, since open() reads just the
        // title, the text and the banner info.
        AppInformationModel all;
        all.title = rzresource::worldmap::IMPORTANT_MESSAGE_LABEL;
        const std::string important = AppInformationModel::getImportantText();
        all.description =
            important.empty() ? rzresource::message_list::NO_MESSAGE_TITLE.get() : important;
        open(all);
    });
    // Takes both a current event and a notice about the board game. Otherwise the plain button is
    // shown, which leads to the same page.
    const bool isBoardGameHeld =
        MapGameEventDataManager::getInstance().displayableEvents.current().has_value() &&
        std::ranges::any_of(AppInformationModel::getAppInformations(), NoticeLinks::isOfBoardGame);
    RZMenuItemSprite* boardGame =
        addButton(isBoardGameHeld ? layout::MAP_GAME_BUTTON_ON : layout::MAP_GAME_BUTTON, [this] {
            SoundManager::playTapSE();
            m_screen->pushScene(ScreenEntries::noticePage.create(NoticePage::BoardGame, false));
        });
    if (engine::Sprite* light =
            isBoardGameHeld
                ? engine::Sprite::create(layout::MAP_GAME_BUTTON_ON_HIGHLIGHT.getFilename())
                : nullptr) {
        light->setAnchorPoint({0, 0});
        boardGame->addChild(light, 1);
        UIAnimation::flashForever(light, 1, 0, 255, true);
    }
    addButton(layout::ZUROVEZERARO_NEWS_BUTTON, [this] {
        SoundManager::playTapSE();
        m_screen->pushScene(ScreenEntries::arenaNews.create({}));
    });
    for (const rzlayout::Layout* ornament : {&layout::IMPORTANT_INFORMATION_BUTTON_DECORATION,
                                             &layout::COLOSSEUM_SCHEDULE_BUTTON_DECORATION,
                                             &layout::REPRINT_EVENT_BUTTON_DECORATION}) {
        m_list->addChild(UtilityForLayout::createSpriteFromRZLayout(*ornament));
    }
    // One button's height is added for all the shortcuts together.
    m_list->addHeight(static_cast<int>(layout::IMPORTANT_INFORMATION_BUTTON.getRect().height));
    m_list->addNewsLabel();
}

void NoticesLayer::open(const AppInformationModel& notice) {
    // One text at a time: further taps are dropped until close() clears m_details.
    if (m_details) {
        return;
    }
    m_details = Window::create(*m_screen, Window::LIST_SIZE, kPriority - 2);
    m_details->addHeight(kMargin);
    m_details->addYesButton({this, &NoticesLayer::close});
    m_details->addHeight(kMargin / 2);
    m_details->addNoticeText(notice.description, notice.autoCreateBannerInfo->empty()
                                                     ? nullptr
                                                     : Window::createBanner(notice));
    m_details->addTitle(notice.title);
    // Comes after the parts above, whose heights have to be added up by then.
    m_details->resizeHeight();
    if (m_list) {
        // Kept as a hidden child, so close() can show it again without building it anew.
        m_list->setVisible(false);
    }
    addChild(m_details, 2);
    UIAnimation::showPopup(m_details);
}

void NoticesLayer::close() {
    SoundManager::playTapSE();
    // With both windows there, the text goes and the list returns. With the list alone, a single
    // notice, or nothing loaded yet, the layer itself goes.
    if (m_details && m_list) {
        m_details->removeFromParent();
        m_details = nullptr;
        m_list->setVisible(true);
        return;
    }
    // Removal may destroy the layer with its members, so the callback is copied first, and nothing
    // of the layer is touched afterwards.
    const auto closed = m_closed;
    removeFromParent();
    if (closed) {
        closed();
    }
}

void NoticesLayer::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    close();
}
