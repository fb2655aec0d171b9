/*
 * Lets the player pull down a cannon and plays the shot and the cut-ins that follow. Touches
 * change m_pull, which is also the frame of the cannon's film, while update springs it back, shows
 * hints and starts the shot. The flags lead from pulled to released to shot; a pull that is too
 * weak returns to waiting instead. After the shot each cut-in starts the next, and the function
 * given to create is called when none is left.
 */
#include "scenes/gacha/GashaPull.h"

#include <algorithm>
#include <array>

#include "engine/Actions.h"
#include "engine/Touch.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForFile.h"

namespace {

// A pull of at least this much fires when the player lets go; the two limits below say how far it
// can go at all. All are counted in frames of the cannon's film.
constexpr float kEnough = 91;
constexpr float kFarthest = 100;
constexpr float kFarthestOfTen = 120;
constexpr float kBack = 3;  // each frame
// Counted in updates since the first pull, so that a very quick flick doesn't cut the pull short.
constexpr int kShortest = 12;
constexpr const char* kLightningHint = "gacha_effect_controller_navi_change_threnn.ssd";

// Takes the pointer by reference and clears it, so that later checks of the member see that the
// player is gone.
void remove(RZSSPlayer*& player) {
    if (player) {
        player->removeFromParent();
        player = nullptr;
    }
}

// What comes after a missing file is left out, too.
std::vector<std::string> keepExisting(const std::vector<std::string>& files) {
    // The list is cut at the first missing file: of a, b and c with b missing only a stays. What
    // stays keeps its position, on which the omens' behaviour depends.
    return {files.begin(), std::ranges::find_if_not(files, UtilityForFile::isExistFile)};
}

}  // namespace

GashaPull* GashaPull::create(GashaSplendour splendour, const Drawn::Omens& omens,
                             std::function<void()> ended) {
    return engine::make<GashaPull>(splendour, omens, std::move(ended));
}

bool GashaPull::init(GashaSplendour splendour, const Drawn::Omens& omens,
                     std::function<void()> ended) {
    if (!Layer::init()) {
        return false;
    }
    // Must be set before the first call of add, which chooses the textures by it.
    m_splendour = splendour;
    m_omens = omens;
    m_ended = std::move(ended);
    const bool isOfTen = splendour == GashaSplendour::TenRare;
    m_ground = add(isOfTen ? "gacha_effect_bg_10rare_anim.ssd" : "gacha_effect_bg_anim.ssd", 0, -20,
                   {"bg"});
    m_target = add(isOfTen ? "gacha_effect_target_10rare_anim.ssd" : "gacha_effect_target_anim.ssd",
                   0, 0, {"island", "bg"});
    m_idle = add(isOfTen ? "gacha_effect_controller_idl_10rare_anim.ssd"
                         : "gacha_effect_controller_idl_anim.ssd",
                 0, 0, {"chara"});
    m_hint = add("gacha_effect_controller_navi_anim.ssd", 0, 0);
    addOmens(keepExisting(omens.sea), true);
    addOmens(keepExisting(omens.sky), false);
    setTouchEnabled(true);
    setTouchMode(engine::TouchMode::OneByOne);
    scheduleUpdate();
    return true;
}

// "parts" are those that have a picture of their own for each splendour.
RZSSPlayer* GashaPull::add(const std::string& file, int loop, int zOrder,
                           const std::vector<const char*>& parts) {
    // Indexed by the splendour, so the order must follow that enum. With TenRare the part "bg"
    // turns "gacha_effect_bg.png" into "gacha_effect_bg_10rare.png"; Plain changes nothing.
    static constexpr std::array endings{"", "_rare", "_10rare"};
    RZSSTextureChangeData changes;
    if (m_splendour != GashaSplendour::Plain) {
        for (const std::string part : parts) {
            changes.emplace_back(
                "gacha_effect_" + part + ".png",
                "gacha_effect_" + part + endings[static_cast<size_t>(m_splendour)] + ".png");
        }
    }
    RZSSPlayer* player = RZSSPlayer::create(file, loop, changes);
    // Null is handed on to the caller when the film is missing, so members set from this have to
    // be checked before use.
    if (player) {
        addChild(player, zOrder);
    }
    return player;
}

void GashaPull::addOmens(const std::vector<std::string>& files, bool isSea) {
    constexpr size_t kLate = 2;  // this one waits for the pull
    std::vector<RZSSPlayer*>& players = isSea ? m_sea : m_sky;
    for (size_t i = 0; i < files.size(); ++i) {
        // The second film of the sea and the whole sky lie behind the cannon, the other films of
        // the sea before it.
        const bool isInFront = isSea && i != 1;
        RZSSPlayer* player = add(files[i], 0, isInFront ? 10 : -10);
        if (!player) {
            continue;
        }
        if (i == kLate) {
            player->stop();
            player->setVisible(false);
        }
        // The position in the list decides the sound at the mark. The third film of the sky is
        // heard only the first time its mark passes; wasHeard is shared so that it outlives the
        // single call.
        player->setCallbackWithTag(
            "se_01", [isSea, i, wasHeard = std::make_shared<bool>()](engine::Node*) {
                if (isSea && i == 1) {
                    SoundManager::playSE("se_event_steamtrain.ogg", 0.25f);
                } else if (isSea && i == kLate) {
                    SoundManager::playSE("se_skill_pink.ogg");
                } else if (!isSea && i == kLate && !std::exchange(*wasHeard, true)) {
                    SoundManager::playSE("se_skill_slide.ogg", 0.75f);
                }
            });
        players.push_back(player);
    }
}

// ---- pulling ------------------------------------------------------------------------------------

bool GashaPull::ccTouchBegan(engine::Touch* touch) {
    // Once released, touches are still taken but change nothing any more.
    if (m_isReleased) {
        return true;
    }
    m_isTouched = true;
    // A new touch while the cannon is still springing back simply goes on with the same pull.
    if (m_isPulled) {
        return true;
    }
    m_isPulled = true;
    m_sound = SoundManager::playLoopSE("se_movie_gacha_pull.ogg");
    for (RZSSPlayer* waiting : {m_idle, m_hint}) {
        if (waiting) {
            waiting->setVisible(false);
        }
    }
    const bool isOfTen = m_splendour == GashaSplendour::TenRare;
    // Made at the first pull and kept; wait only hides it, so later pulls use it again.
    if (!m_cannon) {
        m_cannon = add(isOfTen ? "gacha_effect_controller_10rare_anim.ssd"
                               : "gacha_effect_controller_anim.ssd",
                       0, 0, {"chara"});
        m_releaseHint = add("gacha_effect_controller_navi_release_anim.ssd", 0, 11);
        if (isOfTen) {
            m_omen = add("gacha_effect_controller_navi_omen_threnn.ssd", 0, 12);
        }
        for (RZSSPlayer* hidden : {m_releaseHint, m_omen}) {
            if (hidden) {
                hidden->setVisible(false);
            }
        }
    }
    if (m_cannon) {
        m_cannon->setVisible(true);
        // The film doesn't run by itself: setPull chooses its frame until the shot.
        m_cannon->pause();
    }
    constexpr size_t kLate = 2;
    for (const auto* omens : {&m_sea, &m_sky}) {
        // A film that is already visible was started by an earlier pull and isn't started again.
        // The size also guarantees that m_sky[1] exists below.
        if (omens->size() > kLate && !(*omens)[kLate]->isVisible()) {
            (*omens)[kLate]->setVisible(true);
            (*omens)[kLate]->play();
            if (omens == &m_sky) {
                // The film before this one ends with its present round.
                m_sky[1]->clearLoopCount();
                m_sky[1]->setLoop(1);
            }
        }
    }
    return true;
}

void GashaPull::ccTouchMoved(engine::Touch* touch) {
    // The y axis points up, so a finger moving down gives a negative delta; here down is positive.
    const float down = -touch->getDelta().y;
    if (!m_isTouched || m_isReleased || down == 0) {
        return;
    }
    if (down < 0) {
        // Any move upwards takes off the same step, however long it is.
        setPull(m_pull - kBack);
        return;
    }
    constexpr float kHeavy = 50;  // from there on it takes twice as much
    const float farthest = m_splendour == GashaSplendour::TenRare ? kFarthestOfTen : kFarthest;
    const bool wasThere = m_pull >= farthest;
    // The pull before the move decides the weight: from 40 a move of 20 leads to 60, and from 60
    // the same move only to 70.
    setPull(std::min(m_pull + down * (m_pull < kHeavy ? 1.0f : 0.5f), farthest));
    // Shakes only when the end is reached by this move, not on each further move while it is held
    // there.
    if (m_cannon && !wasThere && m_pull >= farthest) {
        UIAnimation::purupuru(m_cannon);
    }
}

void GashaPull::ccTouchEnded(engine::Touch*) {
    m_isTouched = false;
    // Letting go at 91 fires, while at 90 the cannon springs back in update. Once set, the flag
    // stays.
    m_isReleased = m_isReleased || m_pull >= kEnough;
}

void GashaPull::setPull(float pull) {
    // Going back ends the shaking that began at the farthest point.
    if (m_cannon && pull < m_pull) {
        m_cannon->stopAllActions();
    }
    m_pull = std::max(pull, 0.0f);
    if (m_cannon) {
        // The frame is held within the film: a pull of 95.5 shows frame 95, or 89 if the film has
        // only 90 frames.
        m_cannon->specifyFrame(
            std::min(static_cast<int>(m_pull), std::max(m_cannon->getTotalFrame() - 1, 0)));
    }
}

// Goes back to waiting for the player's pull.
void GashaPull::wait() {
    // Stops update until the next touch. The frames counted so far are kept, so a later pull
    // doesn't wait for the shortest time anew.
    m_isPulled = false;
    SoundManager::stopSE(m_sound);
    for (RZSSPlayer* waiting : {m_idle, m_hint}) {
        if (waiting) {
            waiting->setVisible(true);
        }
    }
    if (m_cannon) {
        m_cannon->setVisible(false);
    }
}

void GashaPull::update(float) {
    if (!m_isPulled || m_isShot) {
        return;
    }
    ++m_framesSinceStart;
    if (m_isReleased) {
        // Released at the fifth update, the shot still waits for the twelfth.
        if (m_framesSinceStart >= kShortest) {
            shoot();
        }
        return;
    }
    if (!m_isTouched) {
        if (m_pull <= 0) {
            wait();
            return;
        }
        // Without a finger the cannon goes back by 3 in each update: from 90 it is at 0 after 30
        // of them, and the next one calls wait.
        setPull(m_pull - kBack);
    }
    const bool isEnough = m_pull >= kEnough;
    if (m_releaseHint) {
        m_releaseHint->setVisible(isEnough);
    }
    if (!m_omen || m_isOmenBroken) {
        return;
    }
    constexpr int kOmenTime = 60;
    // The frames at which the omen's film can break.
    constexpr int kFirst = 12;
    constexpr int kLast = 17;
    // Crossing the limit either way starts the omen's film and its count over, so the player has
    // to hold on without a break.
    if (isEnough != m_omen->isVisible()) {
        m_omen->setVisible(isEnough);
        m_omen->head();
        m_omenFrames = 0;
    }
    const int frame = m_omen->getCurrentFrame();
    // The count goes up before the frame is looked at, so it runs on at any frame. If the time is
    // over while the film is at frame 30, the omen breaks only when it comes to frames 12 to 17.
    if (isEnough && ++m_omenFrames > kOmenTime && frame >= kFirst && frame <= kLast) {
        breakOmen();
    }
}

// Who holds on for long enough learns that somebody special comes.
void GashaPull::breakOmen() {
    m_isOmenBroken = true;
    remove(m_omen);
    // Only the last of the files counts. If there is none, the omen vanishes and the screen jolts,
    // but hint and cannon stay as they are.
    const std::string change = m_omens.buttons.empty() ? "" : m_omens.buttons.back();
    const bool isSpecial = !change.empty();
    if (isSpecial) {
        add(change, 1, 13);
    }
    const bool isLightning = change == kLightningHint;
    if (m_releaseHint && isSpecial) {
        remove(m_releaseHint);
        m_releaseHint = add(isLightning ? "gacha_effect_controller_navi_release_threnn.ssd"
                                        : "gacha_effect_controller_navi_release_special_anim.ssd",
                            0, 11);
    }
    if (isLightning) {
        // The new cannon is created before the old one goes, so the old one stays in use if the
        // film is missing.
        if (RZSSPlayer* cannon = add("gacha_effect_controller_threnn.ssd", 0, 0, {"chara"})) {
            remove(m_cannon);
            m_cannon = cannon;
            m_cannon->pause();
            // Brings the new film to the frame of the present pull. The shaking ended with the old
            // cannon and is started again if the pull is at its end.
            setPull(m_pull);
            if (m_pull >= kFarthestOfTen) {
                UIAnimation::purupuru(m_cannon);
            }
        }
    }
    // The screen jolts once.
    const auto move = [place = getPosition()](float x) {
        constexpr float kSeconds = 0.02f;
        return engine::MoveTo::create(kSeconds, place + engine::Point{x, 0});
    };
    // Each move is measured from the place before the jolt, so the offsets don't add up and the
    // last one brings the layer back exactly, after a tenth of a second.
    runAction(engine::Sequence::create({move(30), move(-20), move(15), move(-10), move(0)}));
}

// ---- the shot -----------------------------------------------------------------------------------

void GashaPull::shoot() {
    // From here on update does nothing, so the shot can't be fired twice.
    m_isShot = true;
    SoundManager::stopSE(m_sound);
    for (RZSSPlayer** gone : {&m_hint, &m_releaseHint, &m_omen, &m_target, &m_idle}) {
        remove(*gone);
    }
    for (auto* omens : {&m_sea, &m_sky}) {
        for (RZSSPlayer* player : *omens) {
            player->removeFromParent();
        }
        // The players have left the scene, so no pointers to them may stay in the lists.
        omens->clear();
    }
    if (m_cannon) {
        constexpr int kLetGo = 101;
        m_cannon->stopAllActions();
        m_cannon->setLoop(1);
        // The film goes on from the frame where the cannon is let go, whatever the pull was. A
        // film of 80 frames starts at its last one, 79.
        m_cannon->specifyFrame(std::min(kLetGo, std::max(m_cannon->getTotalFrame() - 1, 0)));
        m_cannon->play();
    }
    const bool isOfTen = m_splendour == GashaSplendour::TenRare;
    const std::string door = m_omens.doors.empty() ? "" : m_omens.doors.back();
    // Only a draw of ten can have a door of its own, the last in the list, and only if its file
    // exists; otherwise the usual shot is played.
    const std::string file = !isOfTen ? "gacha_effect_shot_anim.ssd"
                             : !door.empty() && UtilityForFile::isExistFile(door)
                                 ? door
                                 : "gacha_effect_shot_10rare_anim.ssd";
    RZSSPlayer* shot = add(file, 1, 0, {"island", "town", "bg"});
    add(isOfTen ? "gacha_effect_transition_10rare_anim.ssd" : "gacha_effect_transition_anim.ssd", 1,
        0, {"island", "town", "chara"});
    if (shot) {
        shot->setCallbackWithTag("gacha_voice", [](engine::Node*) {
            static constexpr std::array voices{"korvel_voice_r10.ogg", "korvel_voice_r11.ogg",
                                               "korvel_voice_r15.ogg"};
            SoundManager::playVOICE(voices[static_cast<size_t>(std::rand()) % voices.size()]);
        });
    }
    m_omens.cutIns = keepExisting(m_omens.cutIns);
    playToEnd(shot, [this](engine::Node*) { playCutIn(0); });
}

void GashaPull::playCutIn(size_t index) {
    if (index >= m_omens.cutIns.size()) {
        // The caller takes this away.
        const auto ended = m_ended;
        // Calls a local copy, because the member may be destroyed together with this object while
        // the function is still running.
        ended();
        return;
    }
    RZSSPlayer* cutIn = add(m_omens.cutIns[index], 1, 10);
    if (cutIn) {
        cutIn->setPosition(UtilityForKorvel::getGameWindowCenter());
    }
    // Shared by both callbacks below: the mark and the end of the film can both come, but only the
    // first may start the next cut-in.
    const auto wasEnded = std::make_shared<bool>();
    const auto goOn = [this, index, wasEnded](engine::Node* player) {
        if (!std::exchange(*wasEnded, true)) {
            if (player) {
                player->setVisible(false);
            }
            playCutIn(index + 1);
        }
    };
    constexpr size_t kAll = 3;
    // Only this film, and only among three cut-ins, goes on at its mark already; the others play
    // to their end.
    if (cutIn && m_omens.cutIns.size() == kAll &&
        m_omens.cutIns[index] == "gasha_effect_cutin_03_short.ssd") {
        cutIn->setCallbackWithTag("stepup_end", goOn);
    }
    playToEnd(cutIn, goOn);
}
