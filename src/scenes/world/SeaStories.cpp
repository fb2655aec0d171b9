/*
 * Plays stories one after another: play takes the first off the list and calls itself with the
 * rest when that one ends. The shade comes with the first story and starts to fade before "then"
 * runs. The callback holds this object, which must live until the last story is over.
 */
#include "scenes/world/SeaStories.h"

#include <utility>

#include "engine/Actions.h"
#include "engine/ColorLayer.h"
#include "scenes/story/AdvLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/ScreenGeometry.h"

void SeaStories::play(std::vector<MstScenarioModel> stories, std::function<void()> then) {
    setDark(!stories.empty());
    if (stories.empty()) {
        then();
        return;
    }
    const MstScenarioModel story = stories.front();
    stories.erase(stories.begin());
    AdvLayer::playOver(
        m_screen, story.scenarioId, story.scenarioName, story.isTransparentBackground,
        [this, stories = std::move(stories), then = std::move(then)] { play(stories, then); });
}

void SeaStories::setDark(bool isDark) {
    constexpr float kTime = 0.5F;
    constexpr uint8_t kDarkness = 102;
    if (isDark && !m_shade) {
        m_shade = engine::ColorLayer::create({0, 0, 0, 0}, UtilityForKorvel::getWinSize());
        m_shade->runAction(engine::FadeTo::create(kTime, kDarkness));
        // The crew over the footer grows dark, too.
        m_screen.getCommonMenu()->getFooter().addChild(m_shade, FooterMenu::DEPTH_ABOVE_SCREEN);
    } else if (engine::Node* const shade = isDark ? nullptr : std::exchange(m_shade, nullptr)) {
        // m_shade is already empty here, so stories that start during the fade get a new shade
        // while the old one removes itself.
        shade->runAction(engine::Sequence::create(
            {engine::FadeTo::create(kTime, 0),
             engine::Call::create([shade] { shade->removeFromParent(); })}));
    }
}
