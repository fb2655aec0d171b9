#include "scenes/trail/TrailHelpers.h"

#include "data/trail/TrailRun.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/elements/Parts.h"

engine::Node* TrailHelpers::createIcons() {
    std::set<int> characters;
    for (const TrailEffect& effect : TrailRun::getInstance().getEffects()) {
        if (!effect.isUsedUp) {
            characters.insert(effect.characterEventId);
        }
    }
    if (characters.empty()) {
        m_seen.emplace();
        return nullptr;
    }
    engine::Node* const icons = engine::Node::create();
    icons->setPosition({86, 24});
    engine::Sprite* const ground = addPicture(*icons, "trail_base_event_effect.png", {}, 0);
    ground->setPositionX(ground->getContentSize().width / 2);
    float x = 20;
    for (const int character : characters) {
        addPicture(*icons, formatText("trail_icon_event_effect_%02d.png", character), {x, 0}, 1);
        const bool isNew = m_seen && !m_seen->contains(character);
        if (RZSSPlayer* const light =
                isNew ? RZSSPlayer::create("trail_event_effect_icon_add.ssd", 1) : nullptr) {
            light->setPosition({x, 0});
            icons->addChild(light, 2);
        }
        x += 30;
    }
    m_seen = std::move(characters);
    return icons;
}
