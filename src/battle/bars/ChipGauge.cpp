#include "battle/bars/ChipGauge.h"

#include "battle/actors/Actor.h"
#include "battle/actors/SkillCharge.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/Parts.h"
#include "engine/Sprite.h"
#include "ui/label/RZLabelAtlas.h"

namespace Quest {
namespace {

constexpr engine::Size kLap{74, 8};
constexpr engine::Point kGauge{27, 6};
constexpr engine::Point kGlow{78, 30};
constexpr int kNumbers = 13;
// A lap that lies below the next one.
constexpr uint8_t kPassed = 127;

}  // namespace

ChipGauge::ChipGauge(engine::Node& chip, const Actor& actor) : m_chip(chip) {
    const size_t laps = SkillCharge(actor.skill).stages().size();
    constexpr const char* kFiles[]{"quest_gauge_skill_1.png", "quest_gauge_skill_2.png",
                                   "quest_gauge_skill.png"};
    for (size_t lap = std::size(kFiles) - laps; lap < std::size(kFiles); ++lap) {
        engine::Sprite* bar = add(chip, kFiles[lap], kGauge, 13);
        bar->setAnchorPoint({0, 0});
        m_laps.push_back(bar);
    }
    m_full = add(chip, "quest_skill_max.png", {48, 10}, 14);
    m_turnsFrame = add(chip, "quest_frame_count.png", {83, 2}, 17);
    m_turnsFrame->setAnchorPoint({1, 0});
    m_turns = addNumber(chip, kNumbers, {83, 2}, 17);
    if (m_turns) {
        m_turns->setAnchorPoint({0, 0});
        m_parts.push_back(m_turns);
    }
}

engine::Sprite* ChipGauge::add(engine::Node& chip, const std::string& file,
                               const engine::Point& place, int depth) {
    engine::Sprite* sprite = addPicture(chip, file, place, depth);
    m_parts.push_back(sprite);
    return sprite;
}

void ChipGauge::update(const Actor& actor) {
    const SkillCharge charge(actor.skill);
    int start = 0;
    for (size_t lap = 0; lap < m_laps.size() && lap < charge.stages().size(); ++lap) {
        const int end = charge.stages()[lap];
        const int length = std::max(1, end - start);
        const int done = std::clamp(charge.turns() - start, 0, length);
        m_laps[lap]->setTextureRect(
            {0, 0, kLap.width * static_cast<float>(done) / static_cast<float>(length),
             kLap.height});
        m_laps[lap]->setOpacity(charge.turns() > end ? kPassed : 255);
        start = end;
    }
    const int turns = charge.turnsToNextStage();
    if (turns != m_shownTurns) {
        m_shownTurns = turns;
        m_turnsFrame->setVisible(turns > 0);
        if (m_turns) {
            m_turns->setString(std::to_string(turns));
            m_turns->setVisible(turns > 0);
        }
    }
    m_full->setVisible(charge.isReady() && charge.isFull());
    if (charge.stage() != m_shownStage) {
        if (m_shownStage >= 0 && charge.stage() > m_shownStage) {
            playBattleSE("se_quest_genki_max.ogg");
        }
        m_shownStage = charge.stage();
    }
    glow(charge.isReady() && actor.abnormalState.skillBindTurns <= 0);
}

void ChipGauge::glow(bool isReady) {
    if (isReady != m_isGlowing) {
        m_isGlowing = isReady;
        removePart(m_back);
        removePart(m_front);
        if (isReady) {
            m_back = addAnimation(m_chip, "special_attack_bg.ssd", 0, kGlow, 9);
            m_front = addAnimation(m_chip, "special_attack_gage_loop.ssd", 0, kGlow, 27);
        }
    }
    for (RZSSPlayer* player : {m_back, m_front}) {
        if (player) {
            player->next();
        }
    }
}

}  // namespace Quest
