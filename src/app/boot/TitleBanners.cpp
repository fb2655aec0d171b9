/*
 * Shows downloaded banner pictures one at a time and slides on to the next every three seconds.
 * init() asks for the files and receive() turns them into hidden children; whichever of receive()
 * and show() comes second starts the show through showFirst(). m_current is the index both of the
 * picture in view and of the link that open() follows.
 */
#include "app/boot/TitleBanners.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "framework/platform/AppBridge.h"
#include "resources/ResourceController.h"
#include "ui/animation/UIAnimation.h"

namespace {

constexpr engine::Point kPosition{0, 26};
constexpr float kShowTime = 3;
constexpr float kSlideTime = 0.4f;
constexpr float kEvenly = 1;

}  // namespace

TitleBanners* TitleBanners::create() {
    return engine::make<TitleBanners>();
}

bool TitleBanners::init() {
    setPosition(kPosition);
    setVisible(false);
    ResourceController::getInstance().startBannerResources({this, &TitleBanners::receive});
    return true;
}

TitleBanners::~TitleBanners() {
    // The request made in init() holds a callback bound to this node, so it has to be cancelled
    // before the node is gone.
    ResourceController& resources = ResourceController::getInstance();
    resources.cancelBannerCallback();
    resources.clearBannerResouces();
}

void TitleBanners::receive(TopBanners::DownloadBannerResourceCallbackMessage* message) {
    for (const TopBanners::BannerInfo& info : message->banners) {
        engine::Sprite* picture = engine::Sprite::create(info.fileName);
        // A file that yields no sprite is left out, so m_banners can be shorter than the message's
        // list, or empty.
        if (!picture) {
            continue;
        }
        picture->setVisible(false);
        picture->setAnchorPoint({0, 0});
        addChild(picture);
        const engine::Size& size = picture->getContentSize();
        // Grows to the widest and the tallest picture: 300x50 and 280x60 give 300x60.
        setContentSize({std::max(getContentSize().width, size.width),
                        std::max(getContentSize().height, size.height)});
        m_banners.push_back({picture, info.action});
    }
    if (isVisible()) {
        showFirst(false);
    }
}

void TitleBanners::show(bool isAnimated) {
    if (!isVisible()) {
        setVisible(true);
        showFirst(isAnimated);
    }
}

void TitleBanners::showFirst(bool isAnimated) {
    if (m_banners.empty()) {
        return;
    }
    m_banners[0].picture->setVisible(true);
    if (isAnimated) {
        UIAnimation::riseUp(m_banners[0].picture);
    }
    // A lone banner stays where it is, as showNext() would slide the same picture out and in at
    // once.
    if (m_banners.size() > 1) {
        schedule(&TitleBanners::showNext, kShowTime);
    }
}

void TitleBanners::showNext(float) {
    UIAnimation::slidOut(m_banners[m_current].picture, UIAnimation::kLocationLeft, nullptr,
                         kSlideTime, kEvenly);
    // Wraps around: with three banners, 2 is followed by 0. The list can't be empty here, as
    // showFirst() schedules this for two or more.
    m_current = (m_current + 1) % m_banners.size();
    engine::Node* const picture = m_banners[m_current].picture;
    picture->setVisible(true);
    picture->setPosition({});
    UIAnimation::slidIn(picture, UIAnimation::kLocationRight, nullptr, kSlideTime, kEvenly);
}

void TitleBanners::stop() {
    unschedule(&TitleBanners::showNext);
}

void TitleBanners::open() const {
    if (!m_banners.empty() && !m_banners[m_current].link.empty()) {
        execUrlScheme(m_banners[m_current].link.c_str());
    }
}
