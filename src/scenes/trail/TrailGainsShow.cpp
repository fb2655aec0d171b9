/*
 * Plays what a grid has brought as a chain of callbacks. play() lets balls fly to the crew's
 * icons, and once they have landed it refreshes the hunger, starts the friendship films at the
 * crew and goes through the effects one by one; the gifts come last and receive m_done. The
 * friendship films hold nothing up. The callbacks use this object and the screen, gains and places
 * it refers to, so these must live until the chain is over.
 */
#include "scenes/trail/TrailGainsShow.h"

#include <algorithm>

#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/trail/TrailCards.h"
#include "scenes/trail/TrailMapLayer.h"
#include "ui/animation/After.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/Curves.h"
#include "ui/util/UtilityForCharacter.h"

namespace {

// Does something in each frame, counted from 1.
class Moving final : public engine::Node {
public:
    using Move = std::function<void(Moving& self, int frame)>;

    bool init(Move move) {
        m_move = std::move(move);
        scheduleUpdate();
        return Node::init();
    }
    using Node::init;
    void update(float) override { m_move(*this, ++m_frame); }

private:
    Move m_move;
    int m_frame = 0;
};

}  // namespace

// Balls fly to the icons; the walk waits for the last.
void TrailGainsShow::play() {
    constexpr engine::Point kGoal{38, 22};
    constexpr int kFrames = 24;
    // Balls move by frames but are removed by time: 24 / 60 = 0.4 seconds.
    constexpr float kSeconds = kFrames / 60.f;
    constexpr int kAboveAll = 900;
    const std::vector<int>& flying = m_gains.flying;
    for (const int index : flying) {
        const engine::Point from =
            m_places.cards ? m_places.cards->getCardPlace(index) : engine::Point{160, 240};
        // In a bow to the left, and upwards first.
        const auto fly = [from, way = kGoal - from](Moving& self, int frame) {
            // Capped at 1, so a ball that outlasts frame 24 rests at the goal. From {160, 240} the
            // way is {-122, -218}, and the curves run from 0 to these values.
            const float t = std::min(static_cast<float>(frame) / kFrames, 1.f);
            self.setPosition(from + engine::Point{bezier(t, 0, -15, -45, way.x),
                                                  bezier(t, 0, 50, way.y / 8, way.y)});
        };
        engine::Node* const ball = engine::make<Moving>(fly);
        ball->setPosition(from);
        if (RZSSPlayer* const film = RZSSPlayer::create("trail_event_effect_item_ball.ssd", 0)) {
            ball->addChild(film);
        }
        m_places.content.addChild(ball, kAboveAll);
        ball->runAction(engine::Sequence::create(
            {engine::Delay::create(kSeconds),
             engine::Call::createWithNode([](engine::Node* node) { node->removeFromParent(); })}));
    }
    const auto landed = engine::Call::create([this] {
        m_places.field.updateHunger(TrailRun::getInstance());
        tellFriendship();
        tellEffects(m_gains.effects);
    });
    // Without balls the delay is 0, but the rest still runs through the same action.
    m_places.content.runAction(
        engine::Sequence::create({engine::Delay::create(flying.empty() ? 0 : kSeconds), landed}));
}

void TrailGainsShow::playAtCrew(const char* file, const char* label,
                                const RZSSTextureChangeData& changes) {
    RZSSPlayer* const film = RZSSPlayer::create(file, 1, changes);
    if (!film) {
        return;
    }
    engine::Node* const effect = engine::Node::create();
    effect->addChild(film);
    // An empty label, as for a new level, makes no number.
    if (RZLabelAtlas* const number =
            *label ? addNumber(*effect, RZLabelAtlas::FONT_TYPE_NUMBER_22_YELLOW, {0, 60}, 1)
                   : nullptr) {
        number->setString(label);
        // Lets the number copy the place and opacity of two parts of the film. The node that calls
        // this is a child of effect, like the film and the number, so it goes away together with
        // them.
        const auto follow = [film, number](Moving&, int) {
            LTSSPlayer::PartState part;
            if (film->getPartState(part, "font_pos")) {
                number->setAnchorPoint({0, 0.5f});
                number->setPosition(film->getPosition() + engine::Point{part.x, part.y});
            }
            if (film->getPartState(part, "font_alpha") && part.sprite) {
                number->setOpacity(part.sprite->getOpacity());
            }
        };
        effect->addChild(engine::make<Moving>(follow));
    }
    m_places.field.addEffect(effect, m_places.grid);
    playToEnd(film, [effect](engine::Node*) { effect->removeFromParent(); });
}

void TrailGainsShow::tellFriendship() {
    if (!m_gains.isLevelUp) {
        if (m_gains.friendship >= 1) {
            playAtCrew("trail_event_effect_friendship_expup.ssd",
                       formatText("+%d", m_gains.friendship).c_str());
        }
        return;
    }
    playAtCrew("trail_event_effect_friendship_lvup.ssd", "");
    constexpr float kStep = 0.25f;
    float delay = kStep;
    for (size_t i = 0; i < m_gains.boosts.size(); ++i) {
        // Only boosts above 0 take a turn, a quarter of a second apart: {0, 3, 2} shows +3 after
        // 0.25 and +2 after 0.5 seconds, with the icons for 2 and 3.
        if (const int more = m_gains.boosts[i]; more > 0) {
            after(&m_places.content, delay, [this, i, more] {
                playAtCrew("trail_event_effect_attribute_bonusup.ssd",
                           formatText("+%d/", more).c_str(),
                           {{"quest_attribute_icon_dummy.png",
                             UtilityForCharacter::getQuestAttributeIconFilename(
                                 static_cast<int>(i) + 1)}});
            });
            delay += kStep;
        }
    }
}

// Announces the first effect and passes the rest to itself when that is done, so the list shrinks
// by one per call and the empty list ends in the gifts.
void TrailGainsShow::tellEffects(std::vector<TrailEffect> effects) {
    if (effects.empty()) {
        GiftsLayer::show(
            m_screen, m_gains.gifts, [done = m_done] { done(); }, GiftsLayer::Form::List);
        return;
    }
    const TrailEffect effect = effects.front();
    effects.erase(effects.begin());
    engine::Node& parent =
        m_places.cards ? static_cast<engine::Node&>(*m_places.cards) : m_places.content;
    TrailCards::announce(parent, effect, 0,
                         [this, effects = std::move(effects)] { tellEffects(effects); });
}
