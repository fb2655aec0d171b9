#pragma once

#include <string>
#include <vector>

#include "engine/Node.h"

// Banners one at a time: the next one pushes the last one out to the left.
class ShopBanner : public engine::Node {
public:
    static constexpr float WIDTH = 294;

    // Null when none of the pictures can be loaded.
    static ShopBanner* create(const std::vector<std::string>& files);
    bool init(const std::vector<std::string>& files);
    using Node::init;

    // Nothing moves with a single one.
    void startAnimation();
    void stopAnimation();
    size_t getCurrent() const { return m_current; }

private:
    void moveBanner(float);

    std::vector<engine::Node*> m_banners;  // children
    size_t m_current = 0;
};
