/*
 * Plays a cut-in over the whole window together with its sounds, its further parts and a backdrop
 * behind the characters. The constructor settles the skip frame first, since the backdrop and the
 * starting frame depend on it. From then on tick drives fading, sound volume and the parts, and a
 * skip jumps ahead and tells the new frame to listeners such as the backdrop. An empty m_parts
 * means that nothing is seen, and tick then leaves everything to the banner.
 */
#include "battle/presentations/CutIn.h"

#include <algorithm>
#include <array>

#include "battle/data/Contains.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/FullColours.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "battle/run/EventManager.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

constexpr float kMusic = SoundManager::STANDARD_VOLUME;
constexpr float kLowMusic = 0.2f;

Banner::Look bannerOf(const CutInLook& look) {
    return {.file = look.file,
            .changes = look.pictures,
            .depth = ScreenDepth::CutIn,
            .tapsToSkip = look.isSkippable ? 2 : 0,
            .tapWindow = look.tapWindow,
            .skipFrom = look.skipFrom,
            .fadeTicks = look.fadeTicks};
}

// Marks that only decorate.
bool isDecoration(const std::string& mark) {
    // Only beginnings are compared, so "se_1" is decoration too, and so is any other mark that
    // starts with "se".
    constexpr std::array<const char*, 4> kDecorations{"bg_effect", "fade_start", "se", "vol_voice"};
    return mark.empty() || std::ranges::any_of(kDecorations, [&mark](const char* decoration) {
               return mark.starts_with(decoration);
           });
}

// The first frame that matters for the battle.
int strikingFrame(const RZSSPlayer& player) {
    const int frames = player.getTotalFrame();
    for (int frame = 0; frame < frames; ++frame) {
        // A frame without marks passes as decoration. If no mark matters, the last frame is taken,
        // or 0 for an empty animation.
        if (!std::ranges::all_of(player.getUserData(frame), isDecoration)) {
            return frame;
        }
    }
    return std::max(0, frames - 1);
}

// Plays behind the characters, and goes on with what it belongs to.
class Backdrop : public Effect, public Hears<AnimationSkip> {
public:
    Backdrop(BattleRun& run, const std::string& file)
        : Effect(run, file, UtilityForKorvel::getGameWindowCenter(), FieldDepth::AttackBackdrop) {
        run.events->addListener<AnimationSkip>(this);
    }

    void hear(const AnimationSkip& event) override {
        // It only ever jumps forward, and no further than its own last frame, as it may be shorter
        // than the cut-in.
        if (player() && player()->getCurrentFrame() < event.frame) {
            player()->specifyFrame(std::min(event.frame, player()->getTotalFrame() - 1));
        }
    }
};

}  // namespace

// The unnamed FullColours is in force while the banner is loaded.
CutIn::CutIn(BattleRun& run, const CutInLook& look)
    : Banner(run, (FullColours(), bannerOf(look))),
      m_goesToEnd(look.skipsToEnd),
      m_hidesWhenSkipped(look.hidesWhenSkipped),
      m_silencesWhenSkipped(look.fadeTicks > 0),
      m_ticksLeft(look.mostTicks),
      m_fadesIn(look.fadesIn) {
    if (!player()) {
        return;
    }
    player()->setNoCache(true);
    player()->setPosition(UtilityForKorvel::getGameWindowCenter());
    m_skipFrame =
        look.skipTo.empty() ? strikingFrame(*player()) : player()->getFrameNoOfTag(look.skipTo);
    if (!look.background.empty() && lastFrameOf("bg_effect") >= 0) {
        auto* const backdrop = run.elements->add<Backdrop>(look.background);
        // These begin at the striking frame without a skip, so no event would bring the backdrop
        // there.
        if (look.isHidden || look.isCut) {
            backdrop->hear(AnimationSkip{m_skipFrame});
        }
    }
    if (look.isHidden) {
        player()->setOpacity(0);
        player()->specifyFrame(std::max(0, m_skipFrame));
        // A skip would make it visible again.
        keepPlaying();
        return;
    }
    if (look.isCut) {
        player()->specifyFrame(std::max(0, m_skipFrame));
    } else if (!look.begin.empty()) {
        // The lead can't go before the start: a mark at frame 3 with a lead of 5 begins at 0.
        player()->specifyFrame(std::max(0, player()->getFrameNoOfTag(look.begin) - look.beginLead));
    }
    player()->setOpacity(look.fadesIn ? 0 : 255);
    const FullColours colours;
    m_parts.emplace(*player(), look);
    setUpSounds(look);
}

CutIn::~CutIn() {
    setVolume(1);
    raiseMusic();
}

void CutIn::setUpSounds(const CutInLook& look) {
    if (!look.sound.empty()) {
        playBattleSE(look.sound);
    }
    if (!look.voice.empty() && look.voiceMark.empty()) {
        SoundManager::playVOICE(look.voice);
    } else if (!look.voice.empty()) {
        onEachMark(look.voiceMark, [voice = look.voice] { SoundManager::playVOICE(voice); });
    }
    if (!look.lowersMusicUntil.empty()) {
        SoundManager::setVolumeBGM(kLowMusic);
        m_isMusicLow = true;
        onMark(look.lowersMusicUntil, [this] { raiseMusic(); });
    }
    // With docking points at frames 10, 20 and 30 and two arrivals, m_arrivals becomes {30, 20}.
    for (int frame = player()->getTotalFrame() - 1; frame >= 0; --frame) {
        // Counted from the end: if fewer characters arrive, the first places stay empty.
        if (static_cast<int>(m_arrivals.size()) < look.arrivals &&
            std::ranges::any_of(player()->getUserData(frame), [](const std::string& mark) {
                return mark.starts_with("docking_point");
            })) {
            m_arrivals.push_back(frame);
        }
    }
}

void CutIn::raiseMusic() {
    // The flag is cleared as it is read, so the mark, the parts and the destructor can all call
    // this and the volume is set once.
    if (std::exchange(m_isMusicLow, false)) {
        SoundManager::setVolumeBGM(kMusic);
    }
}

int CutIn::frameAhead() const {
    const int now = player()->getCurrentFrame();
    // With a skip frame of 60 and 100 frames in total, frame 20 leads to 60. Frame 60 leads to 99
    // if the cut-in goes to its end, and otherwise stays where it is.
    return m_skipFrame > now ? m_skipFrame : m_goesToEnd ? player()->getTotalFrame() - 1 : now;
}

void CutIn::setVolume(float volume) {
    // Full volume is set only after this cut-in has lowered it, so other settings aren't
    // overwritten.
    if (m_isMuted || volume < 1) {
        m_isMuted = volume < 1;
        SoundManager::setVolumeAllSE(volume);
        SoundManager::setVolumeAllVOICE(volume);
    }
}

void CutIn::tick() {
    constexpr int kFadePerTick = 16;
    if (player() && m_fadesIn) {
        // From 0 this takes 16 ticks, the last one capped at 255 so that the cast to a byte
        // doesn't wrap.
        const int opacity = std::min(255, player()->getOpacity() + kFadePerTick);
        player()->setOpacity(static_cast<uint8_t>(opacity));
        m_fadesIn = opacity < 255;
    }
    if (isFading()) {
        // The goal is fixed when the fade begins. Asked afresh at skip frame 60, frameAhead could
        // already name the end, and the fade would miss its goal.
        m_fadesTo = m_fadesTo.value_or(frameAhead());
        // Layers may go on behind its last frame.
        const bool goesOn =
            m_goesToEnd && *m_fadesTo != m_skipFrame && m_parts && !m_parts->isOver();
        if (player()->getCurrentFrame() >= *m_fadesTo && !goesOn) {
            // The animation got there by itself, before it had faded away.
            player()->setOpacity(255);
            setVolume(1);
            playOnFrom(*std::exchange(m_fadesTo, std::nullopt));
        } else {
            // Sounds fade along with the picture: an opacity of 51 gives a volume of 0.2.
            setVolume(static_cast<float>(player()->getOpacity()) / 255);
        }
    }
    if (!m_parts) {
        Banner::tick();
    } else if (m_parts->isOver()) {
        player()->tail();
        Effect::tick();
    } else {
        // When the first animation has run out but parts still go on, the banner's tick is left
        // out, and a fade in progress turns into a skip at once.
        if (!player()->isEndOfAnimation()) {
            Banner::tick();
        } else if (isFading()) {
            skip();
        }
        m_parts->tick();
        if (m_parts->hasReachedMusic()) {
            raiseMusic();
        }
        // Only the exact frame counts, so arrivals that a skip jumps over make no sound.
        if (contains(m_arrivals, player()->getCurrentFrame())) {
            SoundManager::playSE("se_quest_coop_cutin.ogg");
        }
    }
    // A value of 0 from the start means no limit, and the first test keeps it from counting below
    // that.
    if (m_ticksLeft > 0 && --m_ticksLeft == 0) {
        end();
    }
}

// From the frame that matters some can be skipped once more, to their end.
void CutIn::playOnFrom(int frame) {
    if (m_goesToEnd && frame == m_skipFrame) {
        awaitTaps();
    } else {
        keepPlaying();
    }
}

void CutIn::skip() {
    m_wasSkipped = true;
    m_fadesTo.reset();
    // This must be asked before specifyFrame, as the answer depends on the present frame.
    const int frame = frameAhead();
    // Sounds are stopped before the volume goes back up, or what had faded would be loud again.
    if (m_silencesWhenSkipped) {
        SoundManager::stopAllSeVoice();
    }
    setVolume(1);
    player()->setOpacity(255);
    player()->specifyFrame(frame);
    playOnFrom(frame);
    // The parts jump to their end only when the skip leads past the striking frame; on the way to
    // it they go on playing.
    if (m_goesToEnd && frame != m_skipFrame && m_parts) {
        m_parts->skipToEnd();
    }
    player()->setVisible(!m_hidesWhenSkipped);
    m_run.events->tell(AnimationSkip{frame});
}

}  // namespace Quest
