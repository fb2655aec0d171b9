/*
 * Shows a character the player has got, with animations, a picture or movie, a sign, speech and
 * voice, and then calls finished. init settles the picture first, because its size decides the
 * files, and then the movie, because its presence decides how the picture is added. Animations
 * report moments by tags, whose callbacks bring in the speech, the voice and the pencil drawing.
 * update follows the movie while there is one and otherwise waits for the leading animation to
 * end. hurry does at once what skipped tags would have done.
 */
#include "ui/character/NewCharacterLayer.h"

#include <random>

#include "db/models/master/character/MstCharacterSpeechModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/ShownIllust.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/gasha_confirm.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/BackKeyNotAvailableToastDisplay.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForGashaCoin.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZManaSprite.h"

using engine::Node;
using engine::Sprite;

namespace {

constexpr int kTouchPriority = std::numeric_limits<int>::min();
constexpr int kNumberFont = RZLabelAtlas::FONT_TYPE_NUMBER_20;
// Where animations leave room for the picture.
constexpr const char* kPicturePart = "dummy_chara_c1_1";

// Higher values are drawn in front. The pencil drawing lies between the two halves, so one half is
// behind the character and the other before it.
enum Depth { DEPTH_WHOLE = 1, DEPTH_UNDER, DEPTH_DRAWING, DEPTH_TOP, DEPTH_STILL, DEPTH_FRONT };

}  // namespace

NewCharacterLayer* NewCharacterLayer::create(const NewCharacterShow& show,
                                             std::function<void()> finished) {
    return engine::make<NewCharacterLayer>(show, std::move(finished));
}

bool NewCharacterLayer::init(const NewCharacterShow& show, std::function<void()> finished) {
    if (!Layer::init()) {
        return false;
    }
    m_character = show.character;
    m_appearance = show.appearance;
    m_finished = std::move(finished);
    if (show.before) {
        m_before = UtilityForCharacter::getCharacterEntireFilename(show.before->characterId);
    }
    m_pictures.add(RESOURCE_CHARACTERS, m_character.characterId);
    m_pictures.loadNow();
    // Also sets m_isLarge, which the choice of files on the next line reads. Only a plain new
    // character offers room for a large picture; evolutions don't.
    m_picture = findPicture(show.mode == NewCharacterShow::Mode::NewCharacter);
    m_files = NewCharacterAnimations::choose(show, m_isLarge);
    // Has to run before addPicture, which checks m_movie to decide whether to replace the
    // placeholder and whether a still picture is needed.
    addMovie();
    addPicture();
    if (show.before && m_whole) {
        RZSSPlayer* effect = addPlayer("super_evolution_getcharacter_se.ssd", DEPTH_FRONT);
        if (effect) {
            // The main animation waits until the effect reaches its tag. If the effect is missing,
            // nothing is stopped and the main animation plays straight away.
            m_whole->stop();
            effect->setCallbackWithTag("show_superevo", [this](Node*) { m_whole->play(); });
        }
    }
    m_sign = m_files.sign.empty() ? nullptr : addPlayer(m_files.sign, DEPTH_FRONT);
    addSpeech();
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchPriority(kTouchPriority);
    setTouchEnabled(true);
    setKeyEnabled(true);
    scheduleUpdate();
    return true;
}

// Null when the animation is missing.
RZSSPlayer* NewCharacterLayer::addPlayer(const std::string& file, int zOrder,
                                         const RZSSTextureChangeData& changes) {
    RZSSPlayer* player = RZSSPlayer::create(file, 1, changes);
    if (player) {
        addChild(player, zOrder);
    }
    return player;
}

// ---- the picture --------------------------------------------------------------------------------

std::string NewCharacterLayer::findPicture(bool hasRoom) {
    const int id = m_character.characterId;
    // A chosen illustration is shown large even when hasRoom is false; the room matters only for
    // the ordinary picture.
    if (const int64_t illust = getShownIllust(m_character); illust > 0) {
        m_isLarge = true;
        return UtilityForCharacter::getImmersiveDekaCharacterFileNameFromImmersiveId(id, illust);
    }
    const std::string large = UtilityForCharacter::getDekaCharacterEntireFilename(id);
    m_isLarge = hasRoom && UtilityForFile::isExistFile(large);
    return m_isLarge ? large : UtilityForCharacter::getCharacterEntireFilename(id);
}

void NewCharacterLayer::addPicture() {
    RZSSTextureChangeData changes;
    // Each change pairs a placeholder in the animation with the picture to put there. With a movie
    // the character's placeholder isn't replaced, as the movie is laid over that spot.
    if (!m_movie) {
        changes.emplace_back(
            m_isLarge ? "common_character_dummy_c1_large.png" : "common_character_dummy_c1.png",
            m_picture);
    }
    if (!m_before.empty()) {
        changes.emplace_back("common_character_pre_evolved_dummy.png", m_before);
    }
    if (m_files.hasCutIn) {
        changes.emplace_back("upgrade_cutin_dummy.png", m_appearance.cutInPicture);
    }
    if (m_character.effectPencilStep > 0) {
        m_under = addPlayer(m_files.under, DEPTH_UNDER, changes);
        // The top half is made only if the lower one exists. Without a lower half the whole
        // animation is used below, even for a character the pencil has painted.
        m_top = m_under ? addPlayer(m_files.top, DEPTH_TOP, changes) : nullptr;
    }
    if (m_under) {
        m_under->setCallbackWithTag("effssd_start", [this](Node*) {
            // Asked when the tag is reached, not when the callback is set. While the movie still
            // runs the drawing waits, and endMovie adds it.
            if (!m_movie) {
                addPencilDrawing();
            }
        });
    } else {
        m_whole = addPlayer(m_files.whole, DEPTH_WHOLE, changes);
    }
    // The still picture has two uses: without an animation it is all there is to see and shows at
    // once; with a movie it stays hidden until endMovie puts it in the movie's place. This comes
    // after the players are made, because leading() depends on them.
    if (!leading() || m_movie) {
        m_still = UtilityForLayout::safeCreateForCCSprite(m_picture);
        m_still->setPosition(UtilityForKorvel::getGameWindowCenter());
        m_still->setVisible(!m_movie);
        // As large as the film was.
        m_still->setScale(m_movie ? 1.2f : 1);
        addChild(m_still, DEPTH_STILL);
    }
    if (leading() && m_files.hasCutIn && !m_appearance.cutInVoice.empty()) {
        // The callback holds its own copy of the voice's name and doesn't need the layer.
        leading()->setCallbackWithTag(
            "gasha_cutin_voice",
            [voice = m_appearance.cutInVoice](Node*) { SoundManager::playVOICE(voice); });
    }
}

// Adds the character as the effect pencil has painted it.
void NewCharacterLayer::addPencilDrawing() {
    // The tag, a tap and the end of the movie can each ask for the drawing; the first that
    // succeeds adds it and the others do nothing.
    if (m_pencilDrawing || m_character.effectPencilStep <= 0) {
        return;
    }
    const std::vector<int64_t>& illusts = m_character.immersiveIllustCharacterIds;
    m_pencilDrawing =
        m_character.hasImmersiveIllust && !illusts.empty()
            ? UtilityForCharacter::createEffectedImmersiveCharacterEntireSSPlayer(
                  m_character.characterId, illusts.front(), m_character.effectPencilStep)
            : UtilityForCharacter::createEffectedCharacterEntireSSPlayer(
                  m_character.characterId, m_character.effectPencilStep);
    if (m_pencilDrawing) {
        m_pencilDrawing->setScale(1.2f);
        addChild(m_pencilDrawing, DEPTH_DRAWING);
    }
}

void NewCharacterLayer::placeAt(Node* node, const char* part) {
    LTSSPartState state;
    // A part's state counts from its player, so the player's position is added: a player at (160,
    // 240) with the part at (10, -20) puts the node at (170, 220). Without a node, an animation or
    // the part, nothing moves.
    if (node && leading() && leading()->getPartState(state, part)) {
        node->setPosition(leading()->getPosition() + engine::Point{state.x, state.y});
    }
}

// ---- what it says -------------------------------------------------------------------------------

void NewCharacterLayer::addSpeech() {
    using Speech = MstCharacterSpeechModel;
    const std::vector<int64_t>& illusts = m_character.immersiveIllustCharacterIds;
    const auto lines = m_character.hasImmersiveIllust
                           ? Speech::getImmersiveCharacterSpeech(
                                 Speech::SPEECH_CATEGORY_INTRODUCTION, m_character.characterId,
                                 illusts.empty() ? 0 : illusts.front())
                           : Speech::getCharacterSpeech(Speech::SPEECH_CATEGORY_INTRODUCTION,
                                                        m_character.characterId);
    if (!lines.empty()) {
        // The remainder keeps the index in range: with three lines a draw of 7 picks index 1. The
        // list isn't empty here, so the division is valid.
        const Speech& line = lines[std::random_device()() % lines.size()];
        m_speech = line.text;
        m_voice = line.voiceFileName;
    }
    m_voicePlay = addPlayer(m_files.voicePlay, DEPTH_FRONT);
    if (m_voicePlay) {
        // This player stays invisible; it is there for the moment at which its tag starts the
        // voice.
        m_voicePlay->setVisible(false);
        m_voicePlay->setCallbackWithTag("charavoice", [this](Node*) {
            // A movie holds the voice back; endMovie starts it then.
            if (!m_movie) {
                playVoice();
            }
        });
    }
    m_speechBox =
        m_speech.empty() ? nullptr : addPlayer("common_getcharacter_text_anim.ssd", DEPTH_FRONT);
    if (!m_speechBox) {
        return;
    }
    // The box stands still until the leading animation reaches its tag for it, or until a tap
    // opens it in hurry.
    m_speechBox->stop();
    m_speechBox->setVisible(false);
    m_speechBox->setCallbackWithTag("show_text", [this](Node*) { showSpeech(); });
    if (leading()) {
        leading()->setCallbackWithTag("show_text_box", [this](Node*) {
            m_speechBox->setVisible(true);
            m_speechBox->play();
        });
    }
}

void NewCharacterLayer::showSpeech() {
    constexpr float kWidth = 320;
    LTSSPartState place;
    // Needs a speech box, which both callers have made sure of. If the box has no place for the
    // text yet, m_speech is kept and a later call can still show it.
    if (m_speech.empty() || !m_speechBox->getPartState(place, "null")) {
        return;
    }
    RZTextArea* text = RZTextArea::createTextAreaAutoResizeHeight(
        std::exchange(m_speech, {}), kWidth,
        {.color = FontCodes::FONT_COLOR_BLACK, .alignment = FontCodes::FONT_ALIGNMENT_CENTER});
    text->setPosition(m_speechBox->getPosition() + engine::Point{place.x, place.y});
    addChild(text, DEPTH_FRONT);
}

void NewCharacterLayer::playVoice() {
    // An id of -1 means that no voice has been started, so the tag, a tap and the end of the movie
    // together play it once.
    if (m_voiceId == -1 && !m_voice.empty()) {
        m_voiceId = SoundManager::playVOICE(m_voice);
    }
}

void NewCharacterLayer::stopVoice() {
    SoundManager::stopVOICE(m_voiceId);
}

// ---- the movie ----------------------------------------------------------------------------------

void NewCharacterLayer::addMovie() {
    // Any failure here leaves m_movie null, and the show goes on with the picture instead.
    if (!m_character.hasMotionIllust || !m_movieFiles.addMotionIllust(m_character.characterId) ||
        !m_movieFiles.loadNow()) {
        return;
    }
    m_movie =
        RZManaSprite::create(UtilityForCharacter::getMotionIllustFileName(m_character.characterId));
    if (m_movie) {
        m_movie->setScale(0.6f);
        m_movie->setLoop(false);
        // The movie is made ready but held on pause and hidden; followMovie lets it run.
        m_movie->pause(true);
        m_movie->setVisible(false);
        addChild(m_movie, DEPTH_FRONT);
    }
}

// The movie begins once the animation has room for it.
void NewCharacterLayer::followMovie() {
    LTSSPartState place;
    if (!m_movie->isVisible() && leading() && leading()->getPartState(place, kPicturePart)) {
        m_movie->setVisible(true);
        m_movie->pause(false);
    }
    // Repeated on every frame, so the movie moves along with the part of the animation.
    placeAt(m_movie, kPicturePart);
    // If the animation is over, or there is none, and the movie never got its place, it would
    // never start and so never end. Without this test the layer would wait for it forever.
    const bool isStuck = !m_movie->isVisible() && (!leading() || leading()->isEndOfAnimation());
    if (isStuck || m_movie->getStatus() == RZManaSprite::Status::Ended) {
        // m_movie is null after this call, so nothing below it may use the movie.
        endMovie();
    }
}

void NewCharacterLayer::endMovie() {
    if (m_under) {
        // What replaces the movie is put up before the movie goes: the painted drawing if there
        // are halves, otherwise the still picture at the movie's last place.
        addPencilDrawing();
    } else if (m_still) {
        placeAt(m_still, kPicturePart);
        m_still->setVisible(true);
    }
    m_movie->stop();
    m_movie->removeFromParent();
    m_movie = nullptr;
    // The files are given up only after the player that reads them has been stopped and removed.
    m_movieFiles.clear();
    playVoice();
}

// ---- to its end ---------------------------------------------------------------------------------

void NewCharacterLayer::update(float dt) {
    placeAt(m_pencilDrawing, "ssd_position");
    if (m_movie) {
        // The end is looked for only without a movie, so an animation that finishes earlier
        // doesn't cut the movie off.
        followMovie();
    } else if (countDown(dt)) {
        // Stopping the updates first keeps finished from being called again on a later frame. It
        // is called without a test, so it must hold a function.
        unscheduleUpdate();
        // The call may end this layer.
        const auto finished = std::move(m_finished);
        finished();
    }
}

bool NewCharacterLayer::countDown(float dt) {
    // With a leading animation its end alone decides; the seconds count only when there is none.
    if (leading()) {
        return leading()->isEndOfAnimation();
    }
    m_secondsLeft -= dt;
    return m_secondsLeft <= 0;
}

void NewCharacterLayer::hurry() {
    // Matters only without a leading animation: the next countDown then goes to zero or below and
    // ends the show.
    m_secondsLeft = 0;
    const auto isSkipped = [](const RZSSPlayer* player) {
        return player && player->isSkipOfAnimation();
    };
    // These questions must come before touchEnded is passed on, so that the answers describe the
    // players as they were before the tap.
    const bool wasSilent = isSkipped(m_speechBox);
    const bool wasUnheard = isSkipped(m_voicePlay);
    const bool wasUnsigned = isSkipped(m_sign);
    const bool wasWaiting = isSkipped(m_under);
    for (RZSSPlayer* player : {m_whole, m_top, m_under, m_sign, m_speechBox, m_voicePlay}) {
        if (player) {
            player->touchEnded();
        }
    }
    // From here on, the work of skipped tags is done by hand. It can't happen twice, as m_speech,
    // m_pencilDrawing and m_voiceId each record what is done.
    if (wasSilent && !m_speech.empty()) {
        m_speechBox->setVisible(true);
        m_speechBox->play();
        showSpeech();
    }
    // With a movie the drawing is left to endMovie, and so is the voice below.
    if (wasWaiting && !m_movie) {
        addPencilDrawing();
    }
    if (wasUnheard && !m_movie) {
        playVoice();
    }
    // A tap that hurries nothing on leaves the movie alone.
    if (m_movie && m_movie->isVisible() && (wasSilent || wasUnheard || wasUnsigned)) {
        endMovie();
    }
}

void NewCharacterLayer::keyBackClicked() {
    // The layer may stay below what follows it, and then leaves the key to that.
    if (!isKeyEnabled()) {
        return;
    }
    BackKeyNotAvailableToastDisplay::getInstance()->show();
    BackKeyExecuteStatus::instance()->setIsDone(true);
}

// ---- what draws add -----------------------------------------------------------------------------

void NewCharacterLayer::enableSkipGetCharacterAnimation() {
    constexpr int kLastFrames = 20;
    constexpr int kSignFrame = 122;
    for (RZSSPlayer* player : {m_whole, m_top, m_under, m_speechBox, m_voicePlay}) {
        if (player) {
            // Leaves the last 20 frames to play after a skip: an animation of 150 frames goes on
            // from 130. The sign has a fixed frame instead.
            player->setSkipFrame(player->getTotalFrame() - kLastFrames);
        }
    }
    if (m_sign) {
        m_sign->setSkipFrame(kSignFrame);
    }
}

void NewCharacterLayer::addNumberOfGotCharacter(int number, int total) {
    Sprite* plate = Sprite::create("gasha_result_counter.png");
    RZLabelAtlas* label = RZLabelAtlas::create(formatText("%d/%d", number, total), kNumberFont);
    if (plate && label) {
        UtilityForKorvel::addChildAt(plate, label,
                                     UtilityForKorvel::getNodeCenter(plate->getContentSize()));
        plate->setAnchorPoint({0, 0});
        addChild(plate, DEPTH_FRONT);
        // addGetGashaCoin reads this to place its board, so when both are wanted the counter has
        // to be added first.
        m_hasCounter = true;
    }
}

void NewCharacterLayer::addGetGashaCoin(int type, int count) {
    using namespace rzlayout::gasha_confirm;
    // A count of zero or less gives no board, and the function then returns without adding
    // anything.
    Sprite* board = count > 0 ? Sprite::create("gasha_coin_lottery_board.png") : nullptr;
    RZLabelAtlas* label = RZLabelAtlas::create(formatText("*%d", count), kNumberFont);
    if (!board || !label) {
        return;
    }
    // A missing coin icon isn't fatal; the board then shows the number alone.
    if (Sprite* coin = UtilityForGashaCoin::createGashaCoinIcon(type)) {
        UtilityForKorvel::addChildAt(board, coin, {10, 9});
    }
    const engine::Rect text = COIN_TEXT_NEW.getRect();
    // Anchored at its left edge, so a longer number grows to the right and away from the coin.
    UtilityForKorvel::addChildAt(board, label, {text.x, text.y + text.height / 2}, {0, 0.5f});
    board->setAnchorPoint({0, 0});
    // Above the counter.
    board->setPosition((m_hasCounter ? COIN_BASE_MULTI : COIN_BASE_SINGLE).getPoint());
    addChild(board, DEPTH_FRONT);
}
