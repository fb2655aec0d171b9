/*
 * Shows one speaking figure, as a small face balloon or a full speaker animation, with its text in
 * front. init() picks the player, sets the words and either lets the figure come in or puts it
 * straight into its final pose. After that say() swaps the text and glides the same figure to its
 * next place, and leave() plays the closing part, if there is one, and takes the node off its
 * parent.
 */
#include "ui/tutorial/LessonBalloon.h"

#include <algorithm>
#include <array>

#include "engine/Actions.h"
#include "framework/core/KorvelCommon.h"
#include "ui/animation/RZSSPlayer.h"

using engine::Point;
using engine::Size;
using Record = rzresource::TutorialPopupResource;

namespace {

constexpr float kMoveSeconds = 0.2f;
constexpr float kComeSeconds = 0.5f;
// The frame in which the lady has come in and begins to speak.
constexpr int kSelvaneSpeaks = 27;
constexpr Size kWords{170, 80};
constexpr Point kPlace{90, 70};
constexpr Point kBesideLady{KorvelCommon::m_tutorial_teodra_pos_x, 70};

// Where words stand in a speaker's balloon.
struct Speaker {
    const char* file;
    Point words = kPlace;
    Size size = kWords;
};

// By Record::CHARACTER_TYPE.
const std::array kSpeakers{
    Speaker{"tutorial_baloon_dovrel_normal_anim.ssd"},
    Speaker{"tutorial_baloon_dovrel_success_anim.ssd"},
    Speaker{"tutorial_baloon_dovrel_failed_anim.ssd"},
    Speaker{"tutorial_baloon_teodra_normal_anim.ssd", kBesideLady},
    Speaker{"tutorial_baloon_none_normal_anim.ssd", {64, 70}, {220, 80}},
    Speaker{"tutorial_ship_description_taviro_anim.ssd", kBesideLady},
    Speaker{"ui_zurovez_eraro_tutorial_quenna_normal.ssd"},
    Speaker{"ui_zurovez_eraro_tutorial_quenna_smile.ssd"},
    Speaker{"ui_zurovez_eraro_tutorial_quenna_angry.ssd"},
    Speaker{"ui_zurovez_eraro_tutorial_dugong.ssd"},
    Speaker{"vinclabattle_exchange_navi_anim.ssd"},
    Speaker{"ui_trail_tutorial_ambrost_normal.ssd", {100, 70}, {144, 80}},
    Speaker{"fight_together_tutorial_brennar_normal.ssd", {100, 70}},
    Speaker{"fight_together_tutorial_pellam_normal.ssd", {105, 70}},
    Speaker{"tutorial_baloon_ferla_normal_anim.ssd", kBesideLady},
    Speaker{"tutorial_baloon_ferla_success_anim.ssd", kBesideLady},
    Speaker{"tutorial_baloon_ferla_failed_anim.ssd", kBesideLady},
};

// The character type is the index itself, so the table must keep the order of that enum; at()
// throws for a type beyond its end.
const Speaker& speakerOf(const LessonWords& words) {
    return kSpeakers.at(words.balloon.characterType);
}

// A balloon that moves down ends 150 below the place in its record, so a y of 400 becomes 250.
Point placeOf(const LessonWords& words) {
    constexpr float kLower = 150;
    const float below = words.balloon.popup == Record::POPUP_MOVES_DOWN ? kLower : 0;
    return {static_cast<float>(words.balloon.x), static_cast<float>(words.balloon.y) - below};
}

}  // namespace

LessonBalloon* LessonBalloon::create(const LessonWords& words, bool takesPlace) {
    return engine::make<LessonBalloon>(words, takesPlace);
}

bool LessonBalloon::init(const LessonWords& words, bool takesPlace) {
    m_face = words.face;
    m_side = words.side;
    m_speaker = words.balloon.characterType;
    m_secondsToCome = kComeSeconds;
    const char* mark = "show_message";
    if (m_face != 0) {
        FaceBalloon* balloon = FaceBalloon::create(m_face, m_side);
        m_player = &balloon->getPlayer();
        mark = "serif_in";
        addChild(balloon);
    } else {
        // The speaker comes in once, and stays.
        m_player = RZSSPlayer::create(speakerOf(words).file, 1);
        // The calls below use m_player without a check, so another player steps in when the file
        // gives none.
        if (!m_player) {
            m_player = RZSSPlayer::create(true);
        }
        addChild(m_player);
    }
    setWords(words);
    if (takesPlace && m_face == 0) {
        m_secondsToCome = kMoveSeconds;
        // Skips the entrance by jumping to the frame where the figure already stands, normally the
        // last: 39 of 40. The max keeps an animation without frames at 0.
        m_player->specifyFrame(m_speaker == Record::SELVANE_NORMAL
                                   ? kSelvaneSpeaks
                                   : std::max(m_player->getTotalFrame() - 1, 0));
        setPosition(placeOf(words));
        return Node::init();
    }
    // Words come with the mark, if there is one.
    if (m_player->getFrameNoOfTag(mark) != -1) {
        // Only the callback brings hidden words back, so they are hidden only if the animation has
        // the mark. It reads m_words when it fires, and so shows the text that a say() has set
        // meanwhile.
        m_words->setVisible(false);
        m_player->setCallbackWithTag(mark, [this](Node*) { m_words->setVisible(true); });
    }
    // A full figure starts at the record's own place, so with POPUP_MOVES_DOWN it glides 150 down.
    // A face or NO_CHARACTER starts where the move ends.
    const bool slidesIn = m_face == 0 && m_speaker != Record::NO_CHARACTER;
    setPosition(
        slidesIn ? Point{static_cast<float>(words.balloon.x), static_cast<float>(words.balloon.y)}
                 : placeOf(words));
    runAction(engine::MoveTo::create(kMoveSeconds, placeOf(words)));
    return Node::init();
}

// The speaker type counts only without a face. Text and place are not compared, since say() can
// change them.
bool LessonBalloon::isOf(const LessonWords& words) const {
    return m_face == words.face && m_side == words.side &&
           (m_face != 0 || m_speaker == words.balloon.characterType);
}

void LessonBalloon::say(const LessonWords& words) {
    m_secondsToCome = kMoveSeconds;
    setWords(words);
    if (m_face == 0 && m_speaker == Record::SELVANE_NORMAL) {
        m_player->specifyFrame(kSelvaneSpeaks);
    }
    // A move still running would go on pulling towards its old place.
    stopAllActions();
    runAction(engine::MoveTo::create(kMoveSeconds, placeOf(words)));
}

void LessonBalloon::setWords(const LessonWords& words) {
    constexpr int kInFront = 2;
    if (m_words) {
        m_words->removeFromParent();
    }
    if (m_face != 0) {
        constexpr float kWidth = 160;
        // With the default width the text spans -30 to 130 on the left side and -130 to 30 on the
        // right.
        const float left = m_side == FaceBalloon::Side::Left ? -30 : -130;
        const float width = words.size.width > 0 ? words.size.width : kWidth;
        m_words = RZTextArea::createTextAreaAutoResizeHeight(words.text, width, words.style);
        m_words->setAnchorPoint({0, 0.5f});
        m_words->setPosition({left, 0});
    } else {
        // Rows would touch each other without.
        constexpr float kLineSpace = 4;
        RZTextArea::Style style = words.style;
        style.lineSpace = std::max(style.lineSpace, kLineSpace);
        const Speaker& speaker = speakerOf(words);
        m_words = RZTextArea::createTextArea(
            words.text, words.size.width > 0 ? words.size : speaker.size, style);
        // A zero offset counts as not given, and the speaker's own place is used.
        m_words->setPosition(words.textOffset == Point() ? speaker.words : words.textOffset);
    }
    addChild(m_words, kInFront);
}

// The balloon may already be off its parent when this returns, so the caller should not go on
// using it.
void LessonBalloon::leave() {
    const int end = m_player->getFrameNoOfTag("serif_out");
    if (end == -1) {
        removeFromParent();
        return;
    }
    m_words->setVisible(false);
    m_player->setCallbackForEndOfAnimation([this](Node*) { removeFromParent(); });
    m_player->specifyFrame(end);
}
