#include "battle/bars/ShieldSign.h"

#include <algorithm>

namespace Quest {
namespace {

constexpr int kFadeStep = 8;
constexpr engine::Point kGauge{14, 0};

}  // namespace

ShieldSign::ShieldSign(engine::Node& parent, const engine::Point& place, const Look& look)
    : m_look(look), m_node(engine::Node::create()), m_player(RZSSPlayer::create(true)) {
    m_node->setPosition(place);
    m_node->addChild(m_player);
    if (look.hasGauge) {
        const std::string picture = look.picture.substr(0, look.picture.rfind('.'));
        m_gauge.emplace(createGaugeBar(picture + ".png"), createGaugeBar(picture + "_off.png"));
        m_gauge->addTo(*m_node);
    }
    parent.addChild(m_node, 50);
    enter(Stage::Rising);
}

ShieldSign::~ShieldSign() {
    m_node->removeFromParent();
}

void ShieldSign::enter(Stage stage) {
    m_stage = stage;
    const char* const part = stage == Stage::Rising     ? ".ssd"
                             : stage == Stage::Standing ? "_wait.ssd"
                             : stage == Stage::Broken   ? "_break.ssd"
                             : stage == Stage::Restored ? "_restore.ssd"
                                                        : nullptr;
    if (part) {
        RZSSTextureChangeData changes;
        if (!m_look.picture.empty()) {
            changes.emplace_back(m_look.placeholder, m_look.picture);
        }
        m_player->setAnimation(m_look.animation + part, stage == Stage::Standing ? 0 : 1, changes);
        m_player->stop();
    }
}

bool ShieldSign::tick(bool exists, int64_t strength, int64_t whole) {
    if (!exists && m_stage != Stage::Fading) {
        enter(Stage::Fading);
    } else if (exists && m_stage == Stage::Fading) {
        m_opacity = 255;
        m_player->setOpacity(255);
        enter(Stage::Rising);
    }
    if (m_gauge) {
        m_gauge->moveTo(static_cast<float>(std::max<int64_t>(0, strength)) /
                        static_cast<float>(std::max<int64_t>(1, whole)));
        m_gauge->tick();
    }
    const bool hasPlayed = m_player->isEndOfAnimation();
    switch (m_stage) {
    case Stage::Rising:
    case Stage::Restored:
        if (hasPlayed) {
            enter(Stage::Standing);
        }
        break;
    case Stage::Standing:
        if (strength <= 0) {
            enter(Stage::Broken);
        }
        break;
    case Stage::Broken:
        // Its ruins stay until it stands again.
        if (strength > 0) {
            enter(Stage::Restored);
        }
        break;
    case Stage::Fading:
        m_opacity = std::max(0, m_opacity - kFadeStep);
        m_player->setOpacity(static_cast<uint8_t>(m_opacity));
        return m_opacity > 0;
    }
    if (!hasPlayed) {
        m_player->next();
    }
    return true;
}

}  // namespace Quest
