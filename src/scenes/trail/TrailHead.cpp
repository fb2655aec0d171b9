/*
 * Shows a speaker along a film and calls back once he has been seen. init() hangs the picture,
 * name and words on named parts of the film and hides them; update() moves each to its part,
 * reveals it when the part gets its place or the film is over, and finishes when nothing is hidden
 * any more. letSpeak() can fill the words and voice of the Content before create().
 */
#include "scenes/trail/TrailHead.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "db/models/master/character/MstCharacterSpeechModel.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/trail_map.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/scroll/RZVerticalSlideText.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/widgets/CCMask.h"

namespace {

constexpr engine::Point kFilm{160, 390};
constexpr int kLeastFrames = 30;

}  // namespace

engine::Node* TrailHead::createPicture(int characterId) {
    return CCMask::createFromMiddle("trail_event_mask_r2.png",
                                    UtilityForCharacter::getCharacterSpeechFilename(characterId));
}

void TrailHead::letSpeak(Content& content, int characterId) {
    const auto lines = MstCharacterSpeechModel::getCharacterSpeech(
        MstCharacterSpeechModel::SPEECH_CATEGORY_INTRODUCTION, characterId);
    if (!lines.empty()) {
        // Seeded once per run of the program. Without lines for the character the content stays as
        // it was.
        static std::minstd_rand chance{std::random_device()()};
        const auto& line = lines[chance() % lines.size()];
        content.words = line.text;
        content.voice = line.voiceFileName;
    }
}

TrailHead* TrailHead::create(const Content& content, std::function<void()> done) {
    return engine::make<TrailHead>(content, std::move(done));
}

bool TrailHead::init(const Content& content, std::function<void()> done) {
    if (!Node::init()) {
        return false;
    }
    m_done = std::move(done);
    m_voice = content.voice;
    m_film = RZSSPlayer::create(content.film, 1);
    if (m_film) {
        m_film->setPosition(kFilm);
        addChild(m_film, 10);
    }
    add("chara_r2", content.picture, 0);
    if (!content.name.empty()) {
        add("name_pos", RZSlideText::create(content.name, {.width = 115, .height = 13}), 30);
    }
    if (!content.words.empty()) {
        add("serif_pos",
            RZVerticalSlideText::create(content.words,
                                        rzlayout::trail_map::SELECT_HEADER_CHARACTER_MESSAGE_TEXT),
            20);
    }
    scheduleUpdate();
    return true;
}

void TrailHead::add(const char* part, engine::Node* node, int depth) {
    // A null node, such as a missing picture, is no guest and so does not keep update() from
    // finishing.
    if (node) {
        node->setVisible(false);
        node->setPosition(kFilm);
        addChild(node, depth);
        m_guests.push_back({part, node});
    }
}

// Parts lie at the left edge until their guest is to appear.
void TrailHead::update(float) {
    // Without a film this is true at once, so the guests appear in the first frame at kFilm.
    const bool isOver = !m_film || m_film->isEndOfAnimation();
    for (const auto& [part, node] : m_guests) {
        LTSSPlayer::PartState state;
        // An x near 0 means not yet: at 0 the guest stays hidden, at -60 he stands at 160 - 60 =
        // 100.
        const bool isPlaced =
            m_film && m_film->getPartState(state, part) && std::abs(state.x) > 0.1f;
        if (isPlaced) {
            node->setAnchorPoint({0.5f, 0.5f});
            node->setPosition(kFilm + engine::Point{state.x, state.y});
        }
        if ((isPlaced || isOver) && !node->isVisible()) {
            node->setVisible(true);
            if (auto* const name = dynamic_cast<RZSlideText*>(node)) {
                name->startInnerScheduler();
            } else if (auto* const words = dynamic_cast<RZVerticalSlideText*>(node)) {
                words->startInnerScheduler();
                // The voice belongs to the words; content without words stays silent.
                if (!m_voice.empty()) {
                    SoundManager::playVOICE(m_voice);
                }
            }
        }
    }
    const bool isAllSeen =
        std::ranges::all_of(m_guests, [](const Guest& guest) { return guest.node->isVisible(); });
    // Ends in frame 31 at the earliest, however short the film.
    if (++m_frames > kLeastFrames && isAllSeen) {
        unscheduleUpdate();
        // Taken out of the member first, so the function that runs does not lie in this node,
        // which the callback may remove.
        const auto done = std::exchange(m_done, {});
        done();
    }
}
