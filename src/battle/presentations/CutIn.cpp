#include "battle/presentations/CutIn.h"

#include <algorithm>
#include <array>

#include "battle/effects/BattleSound.h"
#include "battle/effects/FullColours.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleEvents.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/EventManager.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

constexpr int kTapWindow = 10;
constexpr int kFadeTicks = 10;

Banner::Look bannerOf(const CutIn::Look& look) {
    return {.file = look.file,
            .changes = look.pictures,
            .depth = ScreenDepth::CutIn,
            .tapsToSkip = look.isSkippable ? 2 : 0,
            .tapWindow = kTapWindow,
            .fadeTicks = kFadeTicks};
}

// Marks that only decorate.
bool isDecoration(const std::string& mark) {
    constexpr std::array<const char*, 4> kDecorations{"bg_effect", "fade_start", "se", "vol_voice"};
    return mark.empty() || std::ranges::any_of(kDecorations, [&mark](const char* decoration) {
               return mark.starts_with(decoration);
           });
}

}  // namespace

// The colours hold while the banner loads.
CutIn::CutIn(BattleRun& run, const Look& look)
    : Banner(run, (FullColours(), bannerOf(look))), m_ticksLeft(look.mostTicks) {
    if (!player()) {
        return;
    }
    player()->setNoCache(true);
    player()->setPosition(UtilityForKorvel::getGameWindowCenter());
    m_strikingFrame = strikingFrame();
    if (!look.background.empty() && player()->getFrameNoOfTag("bg_effect") >= 0) {
        run.elements->add<Effect>(look.background, UtilityForKorvel::getGameWindowCenter(),
                                  FieldDepth::AttackBackdrop);
    }
    if (look.isHidden) {
        player()->setOpacity(0);
        player()->specifyFrame(m_strikingFrame);
        return;
    }
    playBattleSE("se_quest_skill_max.ogg");
    write(look);
    if (look.isCut) {
        player()->specifyFrame(m_strikingFrame);
    }
}

int CutIn::strikingFrame() const {
    const int frames = player()->getTotalFrame();
    for (int frame = 0; frame < frames; ++frame) {
        if (!std::ranges::all_of(player()->getUserData(frame), isDecoration)) {
            return frame;
        }
    }
    return std::max(0, frames - 1);
}

void CutIn::write(const Look& look) {
    if (look.text.empty()) {
        return;
    }
    m_text = engine::Node::create();
    m_text->setRotation(-6);
    m_text->setVisible(false);
    const size_t lineEnd = look.text.find('\n');
    const bool hasTwoLines = lineEnd != std::string::npos;
    const struct {
        std::string text;
        FontCodes::FONT_PATTERN pattern;
        float y;
    } lines[] = {
        {look.text.substr(0, lineEnd), FontCodes::FONT_PATTERN_16_B, hasTwoLines ? 12.0f : 0.0f},
        {hasTwoLines ? look.text.substr(lineEnd + 1) : "", FontCodes::FONT_PATTERN_16_B, -12},
        {look.subText, FontCodes::FONT_PATTERN_10, hasTwoLines ? 30.0f : 16.0f},
    };
    for (const auto& line : lines) {
        if (!line.text.empty()) {
            auto* const label =
                RZLabelTTF::createWithColor(line.text, line.pattern, FontCodes::FONT_COLOR_NORMAL);
            label->setPosition({0, line.y});
            m_text->addChild(label);
        }
    }
    player()->addChild(m_text);
}

void CutIn::followText() {
    LTSSPartState part;
    const bool isShown =
        m_text && player()->getPartState(part, "null") && (part.x != 0 || part.y != 0);
    if (m_text) {
        m_text->setVisible(isShown);
        m_text->setPosition({part.x, part.y});
    }
}

void CutIn::tick() {
    if (player() && isSkipped()) {
        if (player()->getCurrentFrame() >= m_strikingFrame) {
            // It was too late.
            player()->setOpacity(255);
            SoundManager::setVolumeAllSE(1);
            SoundManager::setVolumeAllVOICE(1);
            keepPlaying();
        } else {
            const float share = static_cast<float>(player()->getOpacity()) / 255;
            SoundManager::setVolumeAllSE(share);
            SoundManager::setVolumeAllVOICE(share);
        }
    }
    Banner::tick();
    if (player()) {
        followText();
    }
    if (m_ticksLeft > 0 && --m_ticksLeft == 0) {
        end();
    }
}

void CutIn::skip() {
    SoundManager::stopAllSeVoice();
    player()->setOpacity(255);
    player()->specifyFrame(m_strikingFrame);
    keepPlaying();
    m_run.events->tell(AnimationSkip{m_strikingFrame});
}

}  // namespace Quest
