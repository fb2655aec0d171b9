/*
 * Keeps the display around the fight up to date: counts, clock, lamps, reserves and the effects of
 * the last seconds. Each constructor hangs an empty node on the panel and fills it; each move then
 * reads the fight's state through the view and adjusts what is there. Nothing is written back to
 * the fight. Where a change must be noticed, as with the clock, the lamps and the reserves, the
 * element compares with what it last showed.
 */
#include "scenes/arenafight/FightPanel.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "scenes/arenafight/Digits.h"
#include "scenes/arenafight/Faces.h"
#include "scenes/arenafight/FightView.h"
#include "sound/SoundFiles.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZCompactLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/NodeTree.h"
#include "ui/util/NumberText.h"

namespace arenafight {
namespace {

constexpr int kPanelDepth = 210;
constexpr float kTop = 480;

}  // namespace

// ---- how many are left ----

TeamCounts::TeamCounts(FightView& view) : FightElement(view) {
    constexpr float kAside = 32;
    constexpr engine::Point kPlace{160, 472};
    // One below the other panel elements, so that the clock and the lamps lie over the header
    // picture.
    placeOnPanel(engine::Node::create(), kPanelDepth - 1);
    engine::Sprite* const header = addPicture(*m_node, "pbattle_header_base.png", {}, 0);
    // Placed only after creation, because the position depends on the picture's height.
    header->setPosition({kPlace.x, kTop - header->getContentSize().height / 2});
    for (const Team team : kTeams) {
        // The own count stands at x 128, the other at 192, both 32 from the middle.
        const float x = team == Team::Own ? -kAside : kAside;
        m_labels[team] = addDigits(*m_node, digits::HEADER, 0, kPlace + engine::Point{x, 0}, 2);
    }
}

void TeamCounts::move() {
    for (const Team team : kTeams) {
        if (m_labels[team]) {
            m_labels[team]->setString(std::to_string(m_view.fight().shown[team]));
        }
    }
}

// ---- the clock ----

FightClock::FightClock(FightView& view) : FightElement(view) {
    constexpr engine::Point kPlace{161, 462};
    constexpr engine::Point kHarm{15, 235};
    constexpr engine::Point kNumber{305, 226};
    placeOnPanel(engine::Node::create(), kPanelDepth);
    m_seconds = addDigits(*m_node, digits::HEADER, 0, kPlace, 2);
    // In other modes no score is built, which is why move tests its nodes before using them.
    if (view.fight().mode.game == GameMode::ArenaEvent) {
        m_score = engine::Node::create();
        m_node->addChild(m_score);
        addPicture(*m_score, "pbattle_label_ar_damage_score.png", kHarm, {0, 0.5f}, 0);
        m_harm = RZCompactLabelAtlas::create("", RZCompactLabelAtlas::ASSAULT_RUMBLE_SCORE);
        m_harm->setAnchorPoint({1, 0});
        m_harm->setPosition(kNumber);
        m_score->addChild(m_harm, 2);
    }
}

void FightClock::move() {
    constexpr float kPop = 0.3f;
    const FightState& fight = m_view.fight();
    const int seconds = fight.secondsLeft();
    // The exchange remembers the new second while comparing it with the old, so text and animation
    // are touched once a second and not on every move.
    if (m_seconds && std::exchange(m_shown, seconds) != seconds) {
        m_seconds->setString(std::to_string(seconds));
        // Red and the pop come with the first change of second after the warning, then the pop
        // repeats with each further second.
        if (fight.isWarned) {
            m_seconds->setColor(RZLabelTTF::getColorFromPattern(FontCodes::FONT_COLOR_RED));
            UIAnimation::popIn(m_seconds, kPop);
        }
    }
    if (m_seconds) {
        m_seconds->setVisible(fight.hasLimit);
    }
    if (m_score) {
        // The score makes way while a skill is shown.
        m_score->setVisible(!m_view.isSkillShown());
    }
    if (m_harm) {
        m_harm->setString(UtilityForKorvel::delimit(std::to_string(fight.totalDamage.other), '/'));
    }
}

// ---- super skills ----

SuperLamps::SuperLamps(FightView& view) : FightElement(view) {
    constexpr PerTeam<float> kPlaces{123, 198.5f};
    constexpr float kHigh = kTop - 16;
    constexpr int kLamps = 3;
    placeOnPanel(engine::Node::create(), kPanelDepth);
    for (const Team team : kTeams) {
        const bool isOwn = team == Team::Own;
        engine::Sprite* const base = addPicture(*m_node, "pbatte_superskill_stock_base.png", {}, 0);
        const engine::Point place{kPlaces[team], kHigh - base->getContentSize().height / 2};
        base->setPosition(place);
        for (int i = 0; i < kLamps; ++i) {
            engine::Sprite* const lamp = addPicture(
                *m_node,
                isOwn ? "pbatte_superskill_stock_self.png" : "pbatte_superskill_stock_enemy.png",
                place, 1);
            // With lamps 10 wide the steps are -10.5, 0 and 10.5. The sign is turned for the other
            // team, so lamp 0 is the leftmost on the own side and the rightmost on the other.
            const float step = (lamp->getContentSize().width + 0.5f) * static_cast<float>(i - 1);
            lamp->setPosition(place + engine::Point{isOwn ? step : -step, 0});
            m_lamps[team].push_back(lamp);
        }
    }
}

void SuperLamps::move() {
    for (const Team team : kTeams) {
        for (size_t i = 0; i < m_lamps[team].size(); ++i) {
            engine::Sprite* const lamp = m_lamps[team][i];
            // Lamps are lit from index 0: with 2 left, 0 and 1 shine and 2 is dark.
            const bool isLit = static_cast<int>(i) < m_view.fight().superLeft[team];
            // The lamp's visibility serves as memory of the last move. Only a lamp that was
            // visible and is no longer lit gets the animation, so setVisible has to come after
            // this test.
            RZSSPlayer* const end =
                lamp->isVisible() && !isLit
                    ? addAnimation(*m_node,
                                   team == Team::Own
                                       ? "zurovez_eraro_superskill_stock_CONSUME.ssd"
                                       : "zurovez_eraro_superskill_stock_CONSUME_enemy.ssd",
                                   1, lamp->getPosition(), 2)
                    : nullptr;
            if (end) {
                m_ends.push_back(end);
            }
            lamp->setVisible(isLit);
        }
    }
    // One call for both teams, including the players added just now.
    playOnce(m_ends);
}

// ---- the others' reserves ----

EnemyBench::EnemyBench(FightView& view) : FightElement(view) {
    placeOnPanel(engine::Node::create(), kPanelDepth);
}

void EnemyBench::move() {
    constexpr float kScale = 0.4f;
    constexpr engine::Point kFirst{245, 464};
    constexpr float kStep = 30;
    constexpr engine::Color3 kGrey{128, 128, 128};
    const FightState& fight = m_view.fight();
    // Holds who is in reserve and whether he has fallen, in order. Any difference from the last
    // list, even in order, rebuilds the whole row; otherwise the nodes stay untouched.
    std::vector<std::pair<FighterId, bool>> now;
    for (const FighterId id : fight.reserves.other) {
        now.emplace_back(id, fight[id].hasFallen());
    }
    if (now == m_shown) {
        return;
    }
    m_shown = now;
    m_node->removeAllChildren();
    for (size_t i = 0; i < now.size(); ++i) {
        const auto& [id, hasFallen] = now[i];
        engine::Node* const place = engine::Node::create();
        // Faces stand 30 apart: 245, 275, 305 and so on.
        place->setPosition(kFirst + engine::Point{kStep * static_cast<float>(i), 0});
        place->addChild(createFace("pbattle_thumbnail_chara_small_alpha.png",
                                   fight[id].description->characterId, kScale, 0));
        // Must come after the face has been added, since the colour is passed down to the children
        // present at that moment.
        if (hasFallen) {
            UtilityForKorvel::setColorRecursive(place, kGrey);
        }
        m_node->addChild(place);
    }
}

// ---- the last seconds ----

LastSeconds::LastSeconds(FightView& view) : FightElement(view) {
    constexpr int kGlow = 395;
    constexpr int kTicks = 80;
    constexpr float kQuiet = 0.2f;
    placeOnPanel(engine::Node::create(), kGlow);
    m_glow = addAnimation(*m_node, "zurovez_eraro_battle_effect_pinch.ssd", 0, {}, 0);
    SoundManager::setVolumeAllSE(0);
    // Only if the stage's last music exists is the current one turned down and the countdown
    // started; otherwise the music plays on as it was.
    if (SoundFiles::exists(view.fight().stage().lastMusic)) {
        SoundManager::setVolumeBGM(kQuiet);
        m_ticksToMusic = kTicks;
    }
}

void LastSeconds::move() {
    if (m_glow) {
        m_glow->next();
    }
    // Reaches 0 on the 80th move and starts the music then. The first test keeps it from happening
    // again.
    if (m_ticksToMusic > 0 && --m_ticksToMusic == 0) {
        SoundManager::fadeOutAndPlayBGM(m_view.fight().stage().lastMusic);
    }
}

}  // namespace arenafight
