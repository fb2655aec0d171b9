#include "battle/presentations/SpeechCutIn.h"

#include <algorithm>
#include <cmath>

#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "sound/SoundManager.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

constexpr size_t kMostLines = 3;
constexpr float kLineHeight = 20;
constexpr auto kPattern = FontCodes::FONT_PATTERN_13;
// A line of that many characters fills the room.
constexpr float kFullLine = 10;

std::vector<std::string> linesOf(const std::string& text) {
    std::vector<std::string> lines(1);
    for (const char c : text) {
        if (c == '\n') {
            lines.emplace_back();
        } else {
            lines.back() += c;
        }
    }
    return lines;
}

}  // namespace

SpeechCutIn::SpeechCutIn(BattleRun& run, int characterId, const std::string& text)
    : Effect(run, "quest_effect_famous_scene_new.ssd", UtilityForKorvel::getGameWindowCenter(),
             ScreenDepth::VictoryLine),
      m_background(RZSSPlayer::create("quest_effect_famous_scene_bg.ssd", 1)) {
    hold(Wait::Message);
    if (!player()) {
        return;
    }
    auto* node = engine::Node::create();
    if (m_background) {
        m_background->stop();
        m_background->setPosition(UtilityForKorvel::getGameWindowCenter());
        node->addChild(m_background, 0);
    }
    const engine::Ref<RZSSPlayer> scene = player();
    scene->removeFromParent(false);
    node->addChild(scene, 20);
    m_picture = engine::Sprite::create(formatText("character_%04d_r2.png", characterId));
    if (m_picture) {
        m_picture->setVisible(false);
        node->addChild(m_picture, 10);
    }
    for (const std::string& line : linesOf(text)) {
        m_widest = std::max(m_widest, UtilityForKorvel::getUTF8StrLenSingleByte(line));
        if (m_lines.size() < kMostLines) {
            auto* label = RZLabelTTF::createWithColor(line, kPattern, FontCodes::FONT_COLOR_BLACK);
            label->setAnchorPoint({0, 0.5f});
            node->addChild(label, 30);
            m_lines.push_back(label);
        }
    }
    place(node, ScreenDepth::VictoryLine);
    follow();
}

void SpeechCutIn::tick() {
    if (m_run.waits->any({Wait::Fade})) {
        return;
    }
    Effect::tick();
    if (m_background) {
        m_background->next();
    }
    follow();
}

void SpeechCutIn::follow() {
    if (!player()) {
        return;
    }
    const engine::Point origin = player()->getPosition();
    LTSSPartState part;
    if (m_picture && player()->getPartState(part, "chara_null")) {
        m_picture->setVisible(true);
        m_picture->setPosition(origin + engine::Point{part.x + 16, part.y - 25});
    }
    if (player()->getPartState(part, "pos")) {
        const float size = RZLabelTTF::getFontSizeWithPattern(kPattern);
        const float x = part.x + 17 + std::trunc((kFullLine - m_widest) * size / 2);
        float y = part.y + kLineHeight / 2 * static_cast<float>(m_lines.size() - 1);
        for (RZLabelTTF* line : m_lines) {
            line->setPosition(origin + engine::Point{x, y});
            y -= kLineHeight;
        }
    }
}

void speak(BattleRun& run, int characterId, const std::string& text, const std::string& voice) {
    if (text.empty()) {
        return;
    }
    run.elements->add<SpeechCutIn>(characterId, text);
    run.elements->node().runAction(
        engine::Sequence::create({engine::Delay::create(1), engine::Call::create([voice] {
                                      if (!voice.empty()) {
                                          SoundManager::playVOICE(voice);
                                      }
                                  })}));
}

}  // namespace Quest
