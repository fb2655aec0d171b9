/*
 * Plays a film in layers, together with its guests, a striker and a portrait. move waits for the
 * film's turn and its delay, calls begin once, and from then on advances everything by a frame per
 * tick. Marks in the main animation decide when guests are seen and where it jumps. release drops
 * the guests and what plays behind, after which isHeldFor is false and later films may begin; the
 * film itself can play on until it is over.
 */
#include "scenes/arenafight/FightFilm.h"

#include <algorithm>
#include <utility>

#include "engine/Actions.h"
#include "scenes/arenafight/FightView.h"
#include "sound/SoundManager.h"
#include "ui/elements/Parts.h"
#include "ui/util/UtilityForFile.h"

namespace arenafight {
namespace {

constexpr int kFilmDepth = 400;
// Between these the film stays as long as its portrait plays.
constexpr const char* kPortraitBegins = "cutin_ssd_on";
constexpr const char* kPortraitEnds = "cutin_ssd_off";
constexpr const char* kStrikerComes = "cutin_chara_on";

void unfold(engine::Node& node, bool isOpen) {
    constexpr float kTime = 0.2f;
    constexpr float kFolded = 0.5f;
    if (isOpen) {
        node.setVisible(true);
        node.setScaleY(kFolded);
        node.runAction(engine::ScaleTo::create(kTime, 1));
    } else {
        // Hidden only after the shrinking, which couldn't be seen otherwise.
        node.runAction(
            engine::Sequence::create({engine::ScaleTo::create(kTime, 1, kFolded),
                                      engine::Call::create([&node] { node.setVisible(false); })}));
    }
}

void step(RZSSPlayer* player) {
    if (player && !player->isEndOfAnimation()) {
        player->next();
    }
}

}  // namespace

FightFilm::FightFilm(FightView& view, Look look) : FightElement(view), m_look(std::move(look)) {
    // Ended at once, it never begins and holds up no other film.
    if (!UtilityForFile::isExistFile(m_look.file)) {
        end();
    }
}

// Whether the films before it are over.
bool FightFilm::isItsTurn() const {
    if (!m_look.isHeldFor) {
        return true;
    }
    // Only films listed before this one count, so the order in the view is the order of play.
    for (const FightFilm* const film : m_view.all<FightFilm>()) {
        if (film == this) {
            break;
        }
        // A film that comes beside the last passes one that has begun, but still waits behind one
        // that hasn't.
        if (film->isHeldFor() && !(m_look.isBesideLast && film->m_hasBegun)) {
            return false;
        }
    }
    return true;
}

void FightFilm::begin() {
    m_hasBegun = true;
    // Made only now, so a film that waits has nothing on the panel.
    placeOnPanel(engine::Node::create(), kFilmDepth);
    m_node->setPosition(m_look.place);
    const auto add = [this](const std::string& file, int depth) {
        return file.empty() ? nullptr : addAnimation(*m_node, file, 1, {}, depth, m_look.changes);
    };
    m_back = add(m_look.back, 0);
    m_player = add(m_look.file, 1);
    m_front = add(m_look.front, 3);
    if (m_portrait = add(m_look.portrait, 1); m_portrait) {
        m_portrait->setVisible(false);
    }
    if (m_look.striker) {
        m_striker = m_look.striker();
        if (m_striker) {
            // moveStriker advances him frame by frame and plays the film's hit sound in place of
            // his own sounds.
            m_striker->stop();
            m_striker->setEnablePlaySE(false);
            addGuest({.node = m_striker,
                      .part = "charaSD_null",
                      .mark = kStrikerComes,
                      .lastMark = STRIKER_GOES,
                      .depth = 1});
        }
    }
    for (const Guest& guest : m_look.guests ? m_look.guests() : std::vector<Guest>()) {
        if (guest.node) {
            addGuest(guest);
        }
    }
    if (m_player) {
        watchMarks();
    }
    // Puts everybody in place before the first frame is seen.
    moveGuests();
}

void FightFilm::addGuest(const Guest& guest) {
    m_node->addChild(guest.node, guest.depth);
    guest.node->setVisible(!guest.unfolds);
    // Reads the marks from m_player, which must therefore exist before guests are added.
    m_guests.push_back({guest, frameOf(guest.mark), frameOf(guest.lastMark)});
}

void FightFilm::watchMarks() {
    for (RZSSPlayer* const player : {m_back, m_player}) {
        if (player) {
            player->setCallbackWithTag("screen_shake", [this](engine::Node*) { m_view.shake(); });
        }
    }
    if (m_back) {
        // Lands one frame before the mark, so that the next step arrives at it: with "loop_start"
        // at 40 it goes to 39.
        m_back->setCallbackWithTag("loop_end",
                                   [this](engine::Node*) { jumpTo(m_back, "loop_start", -1); });
    }
    for (const Round& round : m_look.rounds) {
        // The callback keeps a reference into m_look.rounds, so that list must not change while
        // the film lives.
        m_player->setCallbackWithTag(round.to, [this, &round](engine::Node*) {
            if (round.goesOn(*this)) {
                jumpTo(m_player, round.from, -1);
            }
        });
    }
    if (!m_look.restMark.empty()) {
        m_player->setCallbackWithTag(m_look.restMark,
                                     [this](engine::Node*) { m_resting = m_look.rest; });
    }
    // With no portrait, the stretch kept for it is skipped: if it lies between frames 50 and 80,
    // the film goes from 50 to 81.
    if (m_look.portrait.empty()) {
        m_player->setCallbackWithTag(kPortraitBegins,
                                     [this](engine::Node*) { jumpTo(m_player, kPortraitEnds, 1); });
        return;
    }
    m_player->setCallbackWithTag(kPortraitBegins, [this](engine::Node*) {
        m_portrait ? m_portrait->setVisible(true) : jumpTo(m_player, kPortraitEnds, 1);
    });
    // Goes round while the portrait lasts. Landing one frame after the opening mark, it doesn't
    // meet that mark again.
    m_player->setCallbackWithTag(kPortraitEnds, [this](engine::Node*) {
        if (m_portrait) {
            jumpTo(m_player, kPortraitBegins, 1);
        }
    });
    // The first frame has been told before anybody listened.
    if (m_portrait && frameOf(kPortraitBegins) <= 0) {
        // A film without the mark gives -1 and comes here as well, so its portrait is seen from
        // the start.
        m_portrait->setVisible(true);
    }
}

void FightFilm::jumpTo(RZSSPlayer* player, const std::string& mark, int away) {
    // A mark that isn't there leaves the player where it is; the lower bound keeps a mark at frame
    // 0 from leading to -1.
    if (const int frame = player ? player->getFrameNoOfTag(mark) : -1; frame >= 0) {
        player->setFrameNo(std::max(0, frame + away));
    }
}

int FightFilm::frameOf(const std::string& mark) const {
    if (!m_player || mark.empty()) {
        return -1;
    }
    // A missing mark is remembered as -1, so it is looked up only once, too.
    const auto [found, isNew] = m_marks.try_emplace(mark);
    if (isNew) {
        found->second = m_player->getFrameNoOfTag(mark);
    }
    return found->second;
}

bool FightFilm::hasPassed(const std::string& mark) const {
    const int frame = frameOf(mark);
    // Without a player the frame is -1, so the first test also guards the pointer. A missing mark
    // never counts as passed.
    return frame >= 0 && m_player->getCurrentFrame() >= frame;
}

void FightFilm::endPortrait() {
    removePart(m_portrait);
    // Goes past the closing mark, whose callback would otherwise be met on the way.
    jumpTo(m_player, kPortraitEnds, 1);
}

bool FightFilm::tap() {
    constexpr int kTicks = 10;
    if (!m_portrait || !m_portrait->isVisible()) {
        return false;
    }
    // The first tap opens a span of 10 ticks, which move counts down; a second tap within it ends
    // the portrait.
    if (m_ticksForSecondTap > 0) {
        endPortrait();
    } else {
        m_ticksForSecondTap = kTicks;
    }
    return true;
}

// ---- who is in it ----

void FightFilm::moveGuests() {
    const int now = m_player ? m_player->getCurrentFrame() : 0;
    // What plays behind is seen only while the striker is in. Without his opening mark that is
    // from the start, and without the closing one until release.
    if (m_back && m_look.striker) {
        const int last = frameOf(STRIKER_GOES);
        m_back->setVisible(now >= frameOf(kStrikerComes) && (last < 0 || now < last));
    }
    for (Follower& follower : m_guests) {
        const Guest& guest = follower.guest;
        LTSSPartState part;
        // A part at exactly (0, 0) counts as having no place yet, so the guest isn't moved there.
        const bool hasPlace = !guest.part.empty() && m_player &&
                              m_player->getPartState(part, guest.part) &&
                              (part.x != 0 || part.y != 0);
        if (hasPlace) {
            guest.node->setPosition({part.x, part.y});
        }
        if (hasPlace && guest.scales && part.sprite) {
            guest.node->setScaleX(part.sprite->getScaleX());
            guest.node->setScaleY(part.sprite->getScaleY());
        }
        // A film without the mark doesn't keep anybody waiting.
        follower.isShown |=
            follower.first >= 0 ? now >= follower.first : guest.part.empty() || hasPlace;
        // isShown stays true once set, even if the film jumps back or the part vanishes. With
        // marks at 20 and 50 the guest is seen from frame 20 to 49.
        const bool isNow = follower.isShown && (follower.last < 0 || now < follower.last);
        if (!guest.unfolds) {
            guest.node->setVisible(isNow);
        } else if (std::exchange(follower.isOpen, isNow) != isNow) {
            // Reached only when the state changes; otherwise each tick would start the unfolding
            // anew.
            unfold(*guest.node, isNow);
        }
    }
}

void FightFilm::moveStriker() {
    // He stands at his first frame until moveGuests shows him, so his blows begin with his entry.
    if (!m_striker || !m_striker->isVisible() || m_striker->isEndOfAnimation()) {
        return;
    }
    for (const std::string& mark : m_striker->getUserData()) {
        if (mark.starts_with("se") && !m_look.hitSound.empty()) {
            SoundManager::playOverlapSE(m_look.hitSound);
        }
    }
    m_striker->next();
}

bool FightFilm::isStrikerDone() const {
    // Nobody to wait for counts as done, and a "finish" mark lets him be done before his last
    // frame.
    return !m_striker || m_striker->isEndOfAnimation() ||
           (m_striker->getFrameNoOfTag("finish") >= 0 &&
            m_striker->getCurrentFrame() >= m_striker->getFrameNoOfTag("finish"));
}

void FightFilm::release() {
    m_isReleased = true;
    removePart(m_back);
    // He is one of the guests, so the loop below removes his node. Without the pointer
    // isStrikerDone answers true from now on.
    m_striker = nullptr;
    for (const Follower& follower : m_guests) {
        follower.guest.node->removeFromParent();
    }
    m_guests.clear();
}

void FightFilm::move() {
    if (hasEnded() || (!m_hasBegun && !isItsTurn())) {
        return;
    }
    // Counted only once it is the film's turn, so the delay follows the end of the films before
    // it.
    if (m_look.delay > 0) {
        --m_look.delay;
        return;
    }
    if (!m_hasBegun) {
        begin();
    }
    m_ticksForSecondTap = std::max(0, m_ticksForSecondTap - 1);
    if (m_portrait && m_portrait->isEndOfAnimation()) {
        endPortrait();
    }
    // Without a rule for the opening, release waits for the last frame, and the film ends in the
    // same tick.
    if (!m_isReleased && (m_look.isOpeningOver ? m_look.isOpeningOver(*this) : isOver())) {
        release();
    }
    // A film with such a rule stays after its last frame until the rule has released it.
    if (isOver() && m_isReleased) {
        end();
        return;
    }
    // A rest holds all layers, the portrait, the striker and the guests, but the checks above
    // still run, so taps and endings count.
    if (m_resting > 0) {
        --m_resting;
        return;
    }
    for (RZSSPlayer* const player : {m_player, m_front, m_back}) {
        step(player);
    }
    if (m_portrait && m_portrait->isVisible()) {
        m_portrait->next();
    }
    moveStriker();
    // Follows the steps, so that guests take their places from the new frame.
    moveGuests();
}

}  // namespace arenafight
