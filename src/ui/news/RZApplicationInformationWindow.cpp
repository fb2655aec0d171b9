/*
 * Fills a popup with either a scrolling list of notices or the text of one. createNotice() builds
 * a list entry from a banner, a caption and a button, whose taps go to tapped(); that hands the
 * notice to the m_chosen callback or follows it to its screen. For a text, m_text keeps the area,
 * and the scroll view reports touches to this window, which looks up the piece that was hit.
 * Heights are summed along the way, as positions count upwards from the bottom.
 */
#include "ui/news/RZApplicationInformationWindow.h"

#include "db/models/user/ComposedBanner.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "framework/core/KorvelCommon.h"
#include "sound/SoundManager.h"
#include "ui/animation/After.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/world_map_pop.h"
#include "ui/news/NoticeLinks.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/richtext/RZTextParser.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/ListButtons.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using engine::Size;
using engine::Sprite;
namespace layout = rzlayout::world_map_pop;

namespace {

constexpr float kWidth = 272;
constexpr float kFingerTremble = 10;

// A picture without an entry in the notice's own is one of the game's.
Sprite* createLayer(const AutoCreateBannerInfo& layer) {
    Sprite* picture = layer.fileName.empty() ? nullptr : Sprite::create(layer.fileName);
    // A layer with characterId -1 shows its whole picture, the others a cut from theirs.
    if (picture && layer.characterId != -1) {
        // The cut's values are halved in whole numbers before the conversion, so 101 becomes 50.
        const auto half = [](int pixels) { return static_cast<float>(pixels / 2); };
        picture->setTextureRect(
            {half(layer.cutX), half(layer.cutY), half(layer.cutWidth), half(layer.cutHeight)});
    }
    return picture;
}

}  // namespace

RZApplicationInformationWindow* RZApplicationInformationWindow::create(RZSceneBase& screen,
                                                                       const Size& size,
                                                                       int buttonPriority) {
    return engine::make<RZApplicationInformationWindow>(screen, size, buttonPriority);
}

bool RZApplicationInformationWindow::init(RZSceneBase& screen, const Size& size,
                                          int buttonPriority) {
    if (!RZPopupWindow::init(kBottomColor, kTopColor, {0, 1}, size)) {
        return false;
    }
    m_screen = &screen;
    setFrameLineSize(4, 4);
    setDecoration();
    // Has to be set before notices are added, since createNotice() reads it for its buttons.
    setMenuButtonPriority(buttonPriority);
    setPosition(layout::APP_INFORMATION_WINDOW.getPoint());
    m_pictures.attachCacheDirectry(KorvelCommon::m_appinfo_cache_dir);
    m_pictures.activateResources();
    return true;
}

// ---- a list of notices --------------------------------------------------------------------------

void RZApplicationInformationWindow::addScrollInformation(
    const std::vector<AppInformationModel>& notices, Chosen chosen) {
    constexpr float kViewHeight = 362;
    constexpr float kTop = 5;
    constexpr float kSpace = 10;
    m_chosen = std::move(chosen);
    std::vector<Node*> entries;
    float height = kTop;
    // The first pass makes the entries and sums their heights. A notice whose banner can't be made
    // is left out, and the first entry that is shown gets no line above it.
    for (const AppInformationModel& notice : notices) {
        if (Node* entry = createNotice(notice, !entries.empty())) {
            entries.push_back(entry);
            height += entry->getContentSize().height + kSpace;
        }
    }
    Node* list = Node::create();
    list->setContentSize({kWidth, height});
    // The second pass goes from the top down. Entries 100 and 80 high give 5 + 110 + 90 = 205;
    // their tops lie at 200 and 90, and 10 remain below the last.
    float y = height - kTop;
    for (Node* entry : entries) {
        entry->setAnchorPoint({0, 1});
        entry->setPosition({0, y});
        list->addChild(entry);
        y -= entry->getContentSize().height + kSpace;
    }
    LTScrollView* view = buildScrollView(list, kViewHeight);
    // A view lower than the full height is moved up to the top edge: one of 205 rises by 157, a
    // full one by 0.
    view->setPositionY(view->getPositionY() + kViewHeight - view->getContentSize().height);
    addChild(view);
    UtilityForList::addVerticalScrollBar(this, view);
    // The full height counts for a short list too, so what is added next keeps its place.
    addHeight(static_cast<int>(kViewHeight));
}

Node* RZApplicationInformationWindow::createNotice(const AppInformationModel& notice,
                                                   bool hasLine) {
    constexpr float kMargin = 4;
    Node* banner = notice.autoCreateBannerInfo->empty() ? Sprite::create(notice.bannerName)
                                                        : createBanner(notice);
    RZMenuItemSprite* const picture = banner ? RZMenuItemSprite::create(banner) : nullptr;
    if (!picture) {
        return nullptr;
    }
    // Captured by value, because a tap can come after the caller's vector is gone.
    const auto tap = [this, notice] { tapped(notice); };
    Node* const entry = Node::create();
    const Size& captionSize = layout::DESCRIPTION_AREA.getRect().size();
    float height = picture->getContentSize().height + captionSize.height;
    float margin = kMargin;
    // The line replaces the margin. With a banner of 90, a caption of 40 and a line of 6, its
    // bottom is at 130 and the entry is 136 high; without a line it is 134.
    if (Sprite* line = hasLine ? Sprite::create("common_wmpc_line.png") : nullptr) {
        margin = line->getContentSize().height;
        line->setAnchorPoint({0.5f, 0});
        line->setPosition({kWidth / 2, height});
        entry->addChild(line);
    }
    height += margin;
    entry->setContentSize({kWidth, height});

    picture->setAnchorPoint({0.5f, 1});
    picture->setPosition({kWidth / 2, height - margin});
    picture->setCallback(tap);
    // bannerTappable closes just the banner to taps; the button below still follows the notice.
    picture->setEnabled(notice.bannerTappable && NoticeLinks::isLink(notice));
    entry->addChild(packageListButtons({picture}, getMenuButtonPriority()));
    if (RZMenuItemSprite* details =
            NoticeLinks::isLink(notice)
                ? RZMenuItemSprite::createWithFileName("common_wide_button_details.png")
                : nullptr) {
        details->setPosition(layout::DESCRIPTION_BUTTON.getCenterPoint());
        details->enableTapAnimation();
        details->setCallback(tap);
        entry->addChild(packageListButtons({details}, getMenuButtonPriority()));
    }
    entry->addChild(
        RZTextArea::createTextArea(notice.caption, layout::DESCRIPTION_AREA, {},
                                   RZTextParser::getCurrentLanguageAutoLineBreakType()));
    return entry;
}

Node* RZApplicationInformationWindow::createBanner(const AppInformationModel& notice) {
    const std::vector<AutoCreateBannerInfo> layers = unpackBanner(notice.autoCreateBannerInfo);
    // Layer 0 carries the others, and its own offset, scale and cut aren't used. Without its
    // picture there is no banner at all, while another missing layer is merely skipped.
    Sprite* const ground = layers.empty() ? nullptr : Sprite::create(layers[0].fileName);
    for (size_t i = 1; ground && i < layers.size(); ++i) {
        if (Sprite* picture = createLayer(layers[i])) {
            picture->setAnchorPoint({0, 0});
            picture->setPosition(
                {static_cast<float>(layers[i].x), static_cast<float>(layers[i].y)});
            picture->setScale(layers[i].scale);
            ground->addChild(picture);
        }
    }
    return ground;
}

void RZApplicationInformationWindow::tapped(const AppInformationModel& notice) {
    SoundManager::playTapSE();
    // The text is shown by whoever gave the callback, not by this window. Without one, such a tap
    // makes just the sound.
    if (!NoticeLinks::hasDetails(notice)) {
        NoticeLinks::follow(*m_screen, notice);
    } else if (m_chosen) {
        m_chosen(notice);
    }
}

// ---- one text -----------------------------------------------------------------------------------

void RZApplicationInformationWindow::addNoticeText(const std::string& text, Node* picture,
                                                   float maxHeight) {
    constexpr float kMargin = 8;
    engine::ColorLayer* const box = engine::ColorLayer::create({25, 12, 0, 255});
    m_text = RZTextArea::createTextAreaAutoResizeHeight(
        text, kWidth - 2 * kMargin,
        {.breakType = RZTextParser::getCurrentLanguageAutoLineBreakType()});
    float height = m_text->getContentSize().height + 2 * kMargin;
    m_text->setPosition({kWidth / 2, height / 2});
    box->addChild(m_text);
    // The picture stands on top of the text: a text of 200 makes 216 with its margins, a picture
    // of 90 starts there, and the box ends up 216 + 90 + 8 = 314 high.
    if (picture) {
        picture->setAnchorPoint({0.5f, 0});
        picture->setPosition({kWidth / 2, height});
        box->addChild(picture);
        height += picture->getContentSize().height + kMargin;
    }
    box->setContentSize({kWidth, height});
    LTScrollView* view = buildScrollView(box, maxHeight);
    view->registerEventHandler(this);
    addChild(view);
    UtilityForList::addVerticalScrollBar(this, view);
    // The view's height counts here, not the box's, since the box may be longer and scroll.
    addHeight(static_cast<int>(view->getContentSize().height));
}

void RZApplicationInformationWindow::scrollViewTouchBegan(engine::Touch* touch) {
    m_touchStart = touch->getLocation();
}

void RZApplicationInformationWindow::scrollViewTouchEnded(engine::Touch* touch) {
    // The player sees which piece he has hit before the screen changes.
    constexpr float kDelay = 0.7f;
    const engine::Point end = touch->getLocation();
    // In a window that shows a list m_text is null, and no link is found.
    const TextAreaImageObject* link = m_text ? m_text->findImageObject(end) : nullptr;
    using Link = TextAreaImageObject;
    // A longer way means that the finger was scrolling: from (100, 200) to (106, 208) is exactly
    // 10 and still a tap. m_isLeaving drops further taps while a link waits for its delay.
    if (!link || link->kind == Link::SERIAL || m_isLeaving ||
        end.distance(m_touchStart) > kFingerTremble) {
        return;
    }
    SoundManager::playTapSE();
    // These kinds are followed at once, without the push animation and the delay.
    if (link->kind == Link::SCENE || link->kind == Link::GASHA_RATE ||
        link->kind == Link::CHARACTER) {
        NoticeLinks::follow(*m_screen, *link, m_gashaId);
        return;
    }
    UIAnimation::buttonPushAction(link->node);
    m_isLeaving = true;
    // The piece is copied, because the text area that the pointer leads into may be gone when the
    // delay ends.
    after(this, kDelay, [this, target = *link] {
        // Cleared before following, as some links don't replace this screen; after an opened
        // address the text has to take taps again.
        m_isLeaving = false;
        NoticeLinks::follow(*m_screen, target, m_gashaId);
    });
}
