/*
 * Builds a row of icons, one for each character with an effect that is not used up, and remembers
 * them in m_seen. The next call compares with that memory and adds a light to the newcomers.
 */
#include "scenes/trail/TrailHelpers.h"

#include "data/trail/TrailRun.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/elements/Parts.h"

engine::Node* TrailHelpers::createIcons() {
    // A set, so a character with several effects gets one icon, and the order follows the ids.
    std::set<int> characters;
    for (const TrailEffect& effect : TrailRun::getInstance().getEffects()) {
        if (!effect.isUsedUp) {
            characters.insert(effect.characterEventId);
        }
    }
    if (characters.empty()) {
        // Remembers an empty set rather than nothing, so whoever comes next counts as new.
        m_seen.emplace();
        return nullptr;
    }
    engine::Node* const icons = engine::Node::create();
    icons->setPosition({56, 24});
    addPicture(*icons, "trail_base_event_effect.png", {}, 0)->setAnchorPoint({0, 1});
    engine::Point corner{10, 1};
    for (const int character : characters) {
        engine::Sprite* const icon = addPicture(
            *icons, formatText("trail_icon_event_effect_%02d.png", character), corner, 1);
        icon->setAnchorPoint({0, 0});
        // Before the first call m_seen has no value and nobody is lit; after {2}, the characters
        // {2, 5} light only 5.
        const bool isNew = m_seen && !m_seen->contains(character);
        if (RZSSPlayer* const light =
                isNew ? RZSSPlayer::create("trail_event_effect_icon_add.ssd", 1) : nullptr) {
            light->setPosition(corner + engine::Rect({}, icon->getContentSize()).center());
            icons->addChild(light, 2);
        }
        corner.x += 30;
    }
    m_seen = std::move(characters);
    return icons;
}
