/*
 * Plays the film for a character's new pencil step and then leads on to the next scene.
 * initAppearance fetches the character and loads his pictures, and play runs once they are there.
 * Marks in the front film drive the rest: the change of looks, the voice, the balloon and
 * m_canGoOn, which lets the player move on. goOn then shows the gifts, and leave restores the
 * music and chooses the scene.
 */
#include "scenes/growth/EffectPencilResultScene.h"

#include "data/character/CharacterDataFactory.h"
#include "db/models/master/character/MstCharacterSpeechModel.h"
#include "db/models/master/character/MstEffectPencilRecipeModel.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "scenes/growth/EffectPencilScene.h"
#include "scenes/growth/GrowthPickScenes.h"
#include "scenes/growth/GrowthWays.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/ShownIllust.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/layout/reinforce_result.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;

void EffectPencilResultScene::initAppearance() {
    // The music stays quiet until leave sets it back, so the ways out of this scene should go
    // through there.
    SoundManager::setVolumeBGM(GrowthWays::QUIET_MUSIC);
    getBaseLayer()->addChild(
        UtilityForLayout::createSpriteFromRZLayout(rzlayout::reinforce_result::BACKGROUND));
    m_character = CharacterDataFactory::createHoldCharacter(m_id);
    // Without the character nothing can be played; leave copes with the null and goes to the
    // selection.
    if (!m_character) {
        leave();
        return;
    }
    m_illust = getShownIllust(*m_character);
    loadResources(this, m_pictures, RESOURCE_CHARACTERS, {m_character->characterId},
                  {this, &EffectPencilResultScene::play});
}

RZSSPlayer* EffectPencilResultScene::createLook(int step) const {
    return createPaintedFigure(m_character->characterId, m_illust, step);
}

// The depths in m_films are 0 for the back film, 1 for the looks, 2 for the front film, 3 for the
// balloon and 4 for its text.
void EffectPencilResultScene::play() {
    m_films = Node::create();
    getBaseLayer()->addChild(m_films);
    const int step = m_character->effectPencilStep;
    // From step 2 on there is a former look to replace, and the large film is used.
    const std::string size = step > 1 ? "L" : "S";
    // Passes a null film through without adding it, so the callers can test the result.
    const auto add = [this](RZSSPlayer* film, int depth) {
        if (film) {
            m_films->addChild(film, depth);
        }
        return film;
    };
    add(RZSSPlayer::create("eff_pen_assignment_" + size + "_back.ssd", 1), 0);
    const std::string picture = getFigureFile(m_character->characterId, m_illust);
    // The film's dummy picture is exchanged for the one of this character.
    RZSSPlayer* front = add(RZSSPlayer::create("eff_pen_assignment_" + size + "_front.ssd", 1,
                                               {{"common_character_dummy_c1.png", picture}}),
                            2);
    RZSSPlayer* after = add(createLook(step), 1);
    // Without a painted figure for this step, the plain picture stands in the middle of the
    // window.
    if (!after) {
        UtilityForKorvel::addChildAt(
            m_films, UtilityForCharacter::createCharacterEntireSprite(m_character->characterId),
            UtilityForKorvel::getGameWindowCenter());
    }
    if (front) {
        // The position is read once, so a look doesn't follow the part when it moves later.
        const auto place = [front](Node* look, const char* part) {
            LTSSPartState state;
            if (look && front->getPartState(state, part)) {
                look->setPosition({state.x, state.y});
            }
        };
        place(after, "after_character_Null");
        if (after) {
            // The new look is held still until the front film brings it in.
            after->setSuspend(true);
            front->setCallbackWithTag("after_character_in",
                                      [after](Node*) { after->setSuspend(false); });
        }
        // At step 3 the look of step 2 is shown first and removed at its mark; step 1 has no
        // former look.
        if (RZSSPlayer* before = step > 1 ? add(createLook(step - 1), 1) : nullptr) {
            place(before, "before_character_Null");
            front->setCallbackWithTag("before_character_out",
                                      [before](Node*) { before->removeFromParent(); });
        }
        front->setCallbackWithTag("tap_enable", [this](Node*) { m_canGoOn = true; });
    }
    addSpeech(front);
    startFade(3);
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchEnabled(true);
    m_isBackKeyEnabled = true;
    // The end of the film opens the way too, so a film without the tap_enable mark doesn't hold
    // the player.
    playToEnd(front, [this](Node*) { m_canGoOn = true; });
}

void EffectPencilResultScene::addSpeech(RZSSPlayer* front) {
    constexpr auto kCategory = MstCharacterSpeechModel::SPEECH_CATEGORY_INTRODUCTION;
    const int id = m_character->characterId;
    const auto speeches =
        m_illust > 0 ? MstCharacterSpeechModel::getImmersiveCharacterSpeech(kCategory, id, m_illust)
                     : MstCharacterSpeechModel::getCharacterSpeech(kCategory, id);
    // This also keeps the remainder below from dividing by zero.
    if (speeches.empty()) {
        return;
    }
    // The clock picks the line: at second 1003 with four lines, 1003 % 4 = 3 takes the last.
    const auto& speech = speeches[Clock::wallSeconds() % speeches.size()];
    // Without the film or the mark the action runs at once, so the speech isn't lost. The callback
    // copies the action, since the reference doesn't outlast the call.
    const auto atMark = [front](const char* mark, const std::function<void()>& action) {
        if (front && front->getFrameNoOfTag(mark) >= 0) {
            front->setCallbackWithTag(mark, [action](Node*) { action(); });
        } else {
            action();
        }
    };
    if (const std::string voice = speech.voiceFileName; !voice.empty()) {
        atMark("charavoice", [voice] { SoundManager::playVOICE(voice); });
    }
    RZSSPlayer* const balloon = RZSSPlayer::create("common_getcharacter_text_anim.ssd", 1);
    if (!balloon) {
        return;
    }
    balloon->stop();
    balloon->setVisible(false);
    m_films->addChild(balloon, 3);
    // This must be set before atMark below, which may start the balloon at once. The words are
    // copied because speeches is gone by the time the mark is reached.
    balloon->setCallbackWithTag("show_text", [this, balloon, words = speech.text.value()](Node*) {
        constexpr float kWidth = 320;
        LTSSPartState place;
        balloon->getPartState(place, "null");
        RZTextArea* const text = RZTextArea::createTextAreaAutoResizeHeight(
            words, kWidth,
            {.color = FontCodes::FONT_COLOR_BLACK, .alignment = FontCodes::FONT_ALIGNMENT_CENTER});
        // The balloon sits at the origin of m_films, so the place of its part holds for the text
        // there as well.
        text->setPosition({place.x, place.y});
        m_films->addChild(text, 4);
    });
    atMark("show_text_box", [balloon] {
        balloon->setVisible(true);
        balloon->play();
    });
}

void EffectPencilResultScene::backButtonPressed() {
    goOn();
}

void EffectPencilResultScene::goOn() {
    // The flag is cleared as it is read; a press before play's callbacks have set it does nothing.
    if (std::exchange(m_canGoOn, false)) {
        SoundManager::stopAllVoice();
        GiftsLayer::show(*this, m_gifts, [this] { leave(); });
    }
}

void EffectPencilResultScene::leave() {
    SoundManager::setVolumeBGM(GrowthWays::USUAL_MUSIC);
    // The maximum is the one in force now. At step 2 of 3 the same character comes up again; at 3
    // of 3, or without a character, the player returns to the selection.
    const bool hasMore = m_character && m_character->effectPencilStep <
                                            MstEffectPencilRecipeModel::getEffectPencilStepMax(
                                                m_character->characterId, Clock::wallSeconds());
    topScene(hasMore ? static_cast<RZSceneBase*>(new EffectPencilScene(m_id))
                     : new EffectPencilSelectScene());
}
