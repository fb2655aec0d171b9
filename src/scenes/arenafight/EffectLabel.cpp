/*
 * Shows what one effect of the running skill does, as a row of icon and words carried by an
 * animated band. The constructor builds both and leaves the words hidden if there is a band, since
 * their place comes from a part of it. move() then runs in each tick: it steps the band, holds it
 * at its middle mark, sends it out in time, and copies place and opacity to the words. After 41
 * ticks the element ends, whatever the band is doing.
 */
#include "scenes/arenafight/EffectLabel.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/KindLook.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/NodeTree.h"

namespace arenafight {
namespace {

constexpr const char* kPlace = "status_text_noicon_Null";

// The icon, the words and what is cancelled, in one row about its middle.
engine::Node* createWords(const FightState& fight, const FightEvent& choice) {
    constexpr size_t kFew = 5;
    constexpr float kGap = 4;
    constexpr float kSmall = 0.5f;
    constexpr float kUsual = 0.8f;
    const Fighter& user = fight[choice.by];
    // The choice's value is an index into the effects of the running skill, so a run must be there
    // when the label is made.
    const Effect& effect = fight.run->skill->effects[static_cast<size_t>(choice.value)];
    engine::Node* const words = engine::Node::create();
    float width = 0;
    // Lays parts side by side from x = 0. An icon 30 wide and a label 60 wide get their middles at
    // 15 and 64, and width ends at 98.
    const auto add = [words, &width](engine::Node* part, float scale) {
        const float own = part->getContentSize().width * scale;
        part->setScale(scale);
        part->setPosition({width + own / 2, 0});
        width += own + kGap;
    };
    if (const std::string icon = kindLook(fight, user, effect).icon; !icon.empty()) {
        add(addPicture(*words, icon, {}, 0), 1);
    }
    RZLabelTTF* const label = RZLabelTTF::createNormalFont(
        kindLabel(fight, user, effect, choice.detail), FontCodes::FONT_PATTERN_16);
    words->addChild(label);
    add(label, 1);
    const std::vector<std::string> cancelled = cancelledPictures(effect);
    for (const std::string& picture : cancelled) {
        add(addPicture(*words, picture, {}, 0), cancelled.size() > kFew ? kSmall : kUsual);
    }
    // Takes off the last gap and moves the row back by half: (98 - 4) / 2 = 47 puts those middles
    // at -32 and 17, so the row reaches from -47 to 47.
    for (engine::Node* const part : words->getChildren()) {
        part->setPosition(part->getPosition() - engine::Point{(width - kGap) / 2, 0});
    }
    return words;
}

}  // namespace

EffectLabel::EffectLabel(FightView& view, const FightEvent& choice) : FightElement(view) {
    constexpr int kDepth = 410;
    constexpr engine::Point kMiddle{160, 240};
    placeOnPanel(engine::Node::create(), kDepth);
    m_node->setPosition(kMiddle);
    m_band = addAnimation(*m_node,
                          view.fight()[choice.by].team == Team::Own
                              ? "zurovez_eraro_battle_cutin_status.ssd"
                              : "zurovez_eraro_battle_cutin_status_enemy.ssd",
                          1, {}, 0);
    m_words = createWords(view.fight(), choice);
    m_node->addChild(m_words, 1);
    if (m_band) {
        m_words->setVisible(false);
        m_band->setCallbackWithTag("status_stop", [this](engine::Node*) { m_isHeld = true; });
    }
}

// The band stands still in its middle, and goes in time.
void EffectLabel::move() {
    constexpr int kOut = 10;
    if (++m_ticks >= TICKS) {
        end();
        return;
    }
    if (!m_band) {
        return;
    }
    // From tick 31 on the band is let go, which leaves ten ticks for the way out. Clearing the
    // flag first lets the band step on in this same tick.
    if (m_isHeld && m_ticks >= TICKS - kOut) {
        m_isHeld = false;
        m_band->setFrameNo(std::max(0, m_band->getFrameNoOfTag("status_out")));
    }
    if (!m_isHeld) {
        m_band->next();
    }
    LTSSPartState place;
    // A part at exactly 0, 0 counts as not there, and the words are hidden for that tick.
    const bool hasPlace = m_band->getPartState(place, kPlace) && (place.x != 0 || place.y != 0);
    m_words->setVisible(hasPlace);
    m_words->setPosition({place.x, place.y});
    if (hasPlace && place.sprite) {
        UtilityForKorvel::setOpacityRecursive(m_words, place.sprite->getOpacity());
    }
}

}  // namespace arenafight
