/*
 * Shows a speaker's picture and up to three lines of text over an effect animation, and plays the
 * voice a little later. The constructor chooses the files, then creates the parts and labels as
 * soon as the animation has a player; without one, m_parts stays empty and only the ticks and the
 * voice go on. Each tick moves the animation first, then the parts, then the labels, which follow
 * the animation's "pos" part.
 */
#include "battle/presentations/SpeechCutIn.h"

#include <algorithm>
#include <cmath>
#include <sstream>

#include "battle/effects/FullColours.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "sound/SoundManager.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

constexpr size_t kMostLines = 3;
constexpr auto kSpeechPattern = FontCodes::FONT_PATTERN_13;

// With isDrawn set, "bg.ssd" becomes "quest_effect_famous_scene_eff_pen_bg.ssd"; otherwise the
// "eff_pen_" is left out.
std::string fileOf(const Speech& speech, const char* ending) {
    return std::string("quest_effect_famous_scene_") + (speech.isDrawn ? "eff_pen_" : "") + ending;
}

CutInLook lookOf(const Speech& speech) {
    return {.layers = {{.file = fileOf(speech, "bg.ssd"), .depth = -20}},
            .masked = {{.file = formatText("character_%04d_r2.png", speech.characterId),
                        .path = {.parts = {"chara_null"}, .offset = {16, -25}, .copiesPart = true},
                        .mask = "famous_scene_mask_new.png",
                        .place = {59, 49}}}};
}

}  // namespace

// The unnamed FullColours is in force while the animation is loaded.
SpeechCutIn::SpeechCutIn(BattleRun& run, const Speech& speech)
    : Effect(run, (FullColours(), fileOf(speech, "new.ssd")),
             UtilityForKorvel::getGameWindowCenter(), ScreenDepth::VictoryLine),
      m_voice(speech.voice) {
    hold(Wait::Message);
    run.events->addListener<BannerSkip>(this);
    if (player()) {
        const FullColours colours;
        m_parts.emplace(*player(), lookOf(speech));
        write(speech.text);
        placeLines();
    }
}

void SpeechCutIn::write(const std::string& text) {
    constexpr int kDepth = 30;
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
        // The widest line gives all lines their common left edge, so the block is centred as a
        // whole and not line by line.
        m_widest = std::max(m_widest, UtilityForKorvel::getUTF8StrLenSingleByte(line));
        if (m_lines.size() < kMostLines) {
            auto* label =
                RZLabelTTF::createWithColor(line, kSpeechPattern, FontCodes::FONT_COLOR_BLACK);
            label->setAnchorPoint({0, 0.5f});
            player()->addChild(label, kDepth);
            m_lines.push_back(label);
        }
    }
}

void SpeechCutIn::tick() {
    // During a fade neither the animation nor the count goes on, so the voice's delay doesn't run
    // out behind it.
    if (m_run.waits->any({Wait::Fade})) {
        return;
    }
    // The voice comes a little later.
    if (++m_ticks == BattleRun::TICKS_PER_SECOND && !m_voice.empty()) {
        SoundManager::playVOICE(m_voice);
    }
    Effect::tick();
    if (m_parts) {
        m_parts->tick();
        placeLines();
    }
}

void SpeechCutIn::placeLines() {
    // A line of that many characters fills the room. Its place is the middle of that.
    constexpr float kFullLine = 10;
    constexpr float kRoom = 170;
    constexpr float kLineHeight = 20;
    LTSSPartState part;
    if (player()->getPartState(part, "pos")) {
        const auto size = static_cast<float>(RZLabelTTF::getFontSizeWithPattern(kSpeechPattern));
        // The labels are anchored at their left, so this is a left edge. A widest line of 6 at a
        // font size of 16 starts trunc(4 * 16 / 2) = 32 right of the room's edge; one wider than
        // 10 starts left of it.
        const float x = part.x + 17 - kRoom / 2 + std::trunc((kFullLine - m_widest) * size / 2);
        // Three lines lie at 20, 0 and -20 from the part's height, a single one exactly on it.
        float y = part.y + kLineHeight / 2 * static_cast<float>(m_lines.size() - 1);
        for (RZLabelTTF* line : m_lines) {
            line->setPosition({x, y});
            y -= kLineHeight;
        }
    }
}

void SpeechCutIn::hear(const BannerSkip& event) {
    if (m_parts) {
        m_parts->skip(event.frames);
    }
}

void speak(BattleRun& run, const Speech& speech) {
    if (!speech.text.empty()) {
        run.elements->add<SpeechCutIn>(speech);
    }
}

}  // namespace Quest
