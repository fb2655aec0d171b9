/*
 * Draws a ship's names, a row of level marks and a button, all in m_content, which show() discards
 * and rebuilds. show() also keeps the level and the normal maximum, because playLevelUp() needs
 * them later to find the marks to light. playLevelUp() hides the button and plays its lights over
 * the old marks without changing m_level, so show() has to follow with the raised ship.
 */
#include "ui/ship/ShipNameBoard.h"

#include "engine/Sprite.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/dockyard.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/TapAction.h"

using namespace rzlayout::dockyard;
using engine::Point;

namespace {

constexpr float kLevelDistance = 15;

}  // namespace

ShipNameBoard* ShipNameBoard::create(Button button) {
    return engine::make<ShipNameBoard>(std::move(button));
}

bool ShipNameBoard::init(Button button) {
    if (!Node::init()) {
        return false;
    }
    m_button = std::move(button);
    addChild(UtilityForLayout::createSpriteFromRZLayout(CONVERT_BACKGROUND));
    return true;
}

void ShipNameBoard::show(const ShipData& ship) {
    m_level = ship.level;
    m_normalMaxLevel = ship.normalMaxLevel;
    if (m_content) {
        m_content->removeFromParent();
    }
    m_content = engine::Node::create();
    addChild(m_content, 1);
    addNames(ship);
    addLevels(ship);
    m_buttonMenu = UtilityForLayout::createCCMenuFromRZLayout(
        m_button.getPicture(ship), m_button.pressed, -1, TouchPriority::LIST);
    m_content->addChild(m_buttonMenu);
}

void ShipNameBoard::addNames(const ShipData& ship) {
    std::vector<RZSlideText*> texts;
    const auto add = [this, &texts](const std::string& name, const rzlayout::Layout& place) {
        texts.push_back(RZSlideText::create(name, place));
        m_content->addChild(texts.back());
    };
    add(ship.name, ship.subName.empty() ? SHIP_NAME_1L : SHIP_NAME_2L);
    if (!ship.subName.empty()) {
        add(ship.subName, SHIP_SUB_NAME_2L);
    }
    // All the names are synchronised together, before the first of them is started.
    RZSlideText::syncSequenceFrame(texts);
    for (RZSlideText* const text : texts) {
        text->startInnerScheduler();
    }
}

void ShipNameBoard::addLevels(const ShipData& ship) {
    // With a maximum of 5, a normal maximum of 4 and level 3, five bases are drawn, the last one
    // red, and the first three get an icon too. The base is added before its icon so that it lies
    // underneath.
    for (int level = 0; level < ship.maxLevel; ++level) {
        const bool isRed = level >= ship.normalMaxLevel;
        const auto add = [this, level](const rzlayout::Layout& picture) {
            engine::Sprite* sign = UtilityForLayout::createSpriteFromRZLayout(picture);
            sign->setPosition(getLevelPlace(level));
            m_content->addChild(sign);
        };
        add(isRed ? CONVERT_ICON_BASE_RED : CONVERT_ICON_BASE);
        if (level < ship.level) {
            add(isRed ? CONVERT_ICON_RED : CONVERT_ICON);
        }
    }
}

// Counts from 0: level 2 stands 30 points to the right of the first mark.
Point ShipNameBoard::getLevelPlace(int level) const {
    return CONVERT_ICON.getCenterPoint() + Point{kLevelDistance * static_cast<float>(level), 0};
}

// ---- a raise ------------------------------------------------------------------------------------

void ShipNameBoard::playLevelUp(int levels, std::function<void()> then) {
    constexpr float kBefore = 0.5f;
    constexpr float kBetween = 0.1f;
    // The menu exists only after a show(), which therefore has to come first.
    m_buttonMenu->setVisible(false);
    for (int i = 0; i < levels; ++i) {
        // m_level is also the index of the first unlit mark: at level 3, a raise by two lights
        // marks 3 and 4, after 0.5 and 0.6 seconds.
        const int level = m_level + i;
        const char* const file = level < m_normalMaxLevel
                                     ? "dockyard_ship_reinforce_upgrade_anim.ssd"
                                     : "dockyard_ship_reinforce_upgrade_2_anim.ssd";
        // Only the last light carries the callback. With levels at 0 the loop doesn't run, and
        // then isn't called.
        const auto play = [this, file, level,
                           then = i + 1 == levels ? then : std::function<void()>()] {
            RZSSPlayer* light = RZSSPlayer::create(file, 1);
            if (light) {
                light->setPosition(getLevelPlace(level));
                m_content->addChild(light);
            }
            playToEnd(light, [then](engine::Node*) {
                if (then) {
                    then();
                }
            });
        };
        after(this, kBefore + kBetween * static_cast<float>(i), play);
    }
}
