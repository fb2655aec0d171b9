/*
 * Shows the loadable pictures side by side at one width and, once started, moves on to the next
 * every five seconds.
 */
#include "scenes/shop/ShopBanner.h"

#include "engine/Sprite.h"
#include "ui/animation/UIAnimation.h"

ShopBanner* ShopBanner::create(const std::vector<std::string>& files) {
    return engine::make<ShopBanner>(files);
}

bool ShopBanner::init(const std::vector<std::string>& files) {
    for (const std::string& file : files) {
        engine::Sprite* banner = engine::Sprite::create(file);
        // The width is the divisor below, so a picture without one is skipped like one that failed
        // to load.
        if (!banner || banner->getContentSize().width <= 0) {
            continue;
        }
        banner->setAnchorPoint({0, 0});
        banner->setScale(WIDTH / banner->getContentSize().width);
        banner->setPosition({m_banners.empty() ? 0 : WIDTH, 0});
        addChild(banner);
        m_banners.push_back(banner);
    }
    if (m_banners.empty()) {
        return false;
    }
    // The first banner's scaled size counts for the whole node.
    setContentSize(m_banners.front()->getBoundingBox().size());
    return Node::init();
}

void ShopBanner::startAnimation() {
    constexpr float kInterval = 5;
    if (m_banners.size() > 1) {
        schedule(&ShopBanner::moveBanner, kInterval);
    }
}

void ShopBanner::stopAnimation() {
    unschedule(&ShopBanner::moveBanner);
}

void ShopBanner::moveBanner(float) {
    constexpr float kDuration = 0.5f;
    // After the last comes the first: of three, 2 is followed by 0. The list is never empty here,
    // as init fails then.
    const size_t next = (m_current + 1) % m_banners.size();
    m_banners[m_current]->setPosition({-WIDTH, 0});
    m_banners[next]->setPosition({0, 0});
    for (const size_t moving : {m_current, next}) {
        UIAnimation::slideHorizontally(m_banners[moving], WIDTH, kDuration, 1);
    }
    m_current = next;
}
