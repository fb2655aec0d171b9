/*
 * Lays a character's description, names and buttons over a figure that it borrows. init builds all
 * of this invisible and with its menus switched off, and update, which runs each frame, calls show
 * as soon as no awaited movie is playing. Whether the figure is playing also decides what a tap
 * means: it ends the movie, or else asks the owner through Actions to close the page. leave is the
 * way out: it restores the music, fades the page and removes it.
 */
#include "scenes/character/StoryPage.h"

#include "data/character/CharacterVoices.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "scenes/character/CharacterFigure.h"
#include "sound/SoundManager.h"
#include "ui/animation/After.h"
#include "ui/animation/UIAnimation.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/characterdetail.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Point;
using namespace rzlayout::characterdetail;

namespace {

// The page claims all touches that reach it, so its scroll view and menus use kPriority - 1 to be
// asked before it.
constexpr int kPriority = TouchPriority::POPUP;
// Quiet enough to leave room for the voice. leave sets the standard volume again, so a page
// removed without it would leave the music low.
constexpr float kQuietMusic = 0.234f;

}  // namespace

StoryPage* StoryPage::create(const ShownCharacter& character, CharacterFigure& figure,
                             const Actions& actions) {
    return engine::make<StoryPage>(character, figure, actions);
}

bool StoryPage::init(const ShownCharacter& character, CharacterFigure& figure,
                     const Actions& actions) {
    if (!Layer::init()) {
        return false;
    }
    // Not owned. The figure has to outlive the page, because update and the taps read it.
    m_figure = &figure;
    m_speaker = character.record;
    m_actions = actions;
    // Comes after the only early return, so a failed init doesn't leave the music turned down.
    SoundManager::setVolumeBGM(kQuietMusic);
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchPriority(kPriority);
    setTouchEnabled(true);

    addText(character.record->description);
    addNames(*character.record);
    if (!CharacterVoices(*m_speaker).getInformationVoice().empty()) {
        addVoiceButton();
    }
    // Taken from the whole, while the text, the names and the voice come from the record on show.
    m_waitsForMovie = character.whole->hasImmersiveIllust;
    if (m_waitsForMovie) {
        addIllustButtons();
    }
    // Has to follow the adding of parts, as a part added later would be visible before the fade
    // begins.
    UtilityForKorvel::setAllOpacity(this, 0);
    for (Layer* menu : m_menus) {
        menu->setTouchEnabled(false);
    }
    // speak stops other voices only when it may speak itself. If a movie is already playing it
    // does nothing, so an earlier voice has to be stopped here.
    SoundManager::stopAllVoice();
    speak();
    // Only update calls show, so without this the page would stay invisible and its menus off.
    scheduleUpdate();
    constexpr float kFreshFor = 0.5f;
    // Until then ccTouchEnded ignores taps, even those that would end a movie.
    after(this, kFreshFor, [this] { m_isFresh = false; });
    return true;
}

// ---- its parts ----------------------------------------------------------------------------------

void StoryPage::addText(const std::string& text) {
    engine::Sprite* board = UtilityForLayout::createSpriteFromRZLayout(STORY_BOARD);
    addChild(board);
    const engine::Rect window = STORY_TEXT_SCROLL.getRect();
    auto* view = UtilityForScroll::createScrollView(
        window.size(), RZTextArea::createTextAreaAutoResizeHeight(
                           text, window.width, {.pattern = STORY_TEXT.getFontPattern()}));
    view->setTouchPriority(kPriority - 1);
    UtilityForKorvel::addChildAt(this, view, window.origin(), {0, 0});
    UtilityForList::addVerticalScrollBar(this, view, -1, {.rightInset = 15});
    // m_menus collects the children that take touches of their own, so that init, show and leave
    // can switch them together. The parent keeps them alive, not this list.
    m_menus.push_back(view);
}

void StoryPage::addNames(const CharacterDataDetail& character) {
    std::vector<RZSlideText*> texts;
    const auto add = [&](const std::string& text, const rzlayout::Layout& layout) {
        texts.push_back(RZSlideText::create(text, layout));
        texts.back()->setLabelCenter();
        addChild(texts.back());
    };
    if (character.subName.empty()) {
        add(character.name, CHARA_NAME_ONE_LINE_IN_STORY);
    } else {
        add(character.name, CHARA_NAME_IN_STORY);
        add(character.subName, CHARA_SUB_NAME_IN_STORY);
    }
    // Needs both lines to exist, as it ties their sliding together; hence they are collected
    // first.
    RZSlideText::syncSequenceFrameForMultipleCall(texts);
}

RZMenuItemSprite* StoryPage::addButton(const std::string& file, const Point& place,
                                       std::function<void()> tapped) {
    auto* button = RZMenuItemSprite::create(UtilityForLayout::safeCreateForCCSprite(file));
    const engine::Size& size = button->getContentSize();
    // Callers give the lower left corner, but an item is placed by its centre: one of 40 by 20 at
    // {5, 4} goes to {25, 14}.
    button->setPosition(place + Point{size.width / 2, size.height / 2});
    button->setTapGuardTime(0.5f);
    button->enableTapAnimation();
    // The buttons do nothing during a movie, in which somebody may speak.
    button->setCallback([this, tapped = std::move(tapped)] {
        if (!m_figure->isPlaying()) {
            tapped();
        }
    });
    RZMenu* menu = RZMenu::createWithItem(button);
    // With the menu at the origin, the item's position counts from the corner of the page.
    menu->setPosition({0, 0});
    menu->setTouchPriority(kPriority - 1);
    addChild(menu);
    m_menus.push_back(menu);
    return button;
}

// Called only if there is a voice to play. Otherwise m_voiceButton stays null, which update tests
// for.
void StoryPage::addVoiceButton() {
    m_voiceButton =
        addButton(VOICE_BUTTON.getFilename(), VOICE_BUTTON.getPoint(), [this] { speak(); });
}

void StoryPage::addIllustButtons() {
    const auto [index, count] = m_figure->getIllustPlace();
    // With a single illustration the button is still there, but it has the inactive picture, and a
    // tap on it makes no sound.
    const bool hasMore = count > 1;
    auto* button = addButton(hasMore ? "characterdetail_btn_change_character_active.png"
                                     : "characterdetail_btn_change_character_deactive.png",
                             {5, 4}, [this, hasMore] {
                                 if (!hasMore) {
                                     return;
                                 }
                                 SoundManager::playTapSE();
                                 const auto [next, all] = m_figure->showNextIllust();
                                 // The label is created after this callback. Reading the member at
                                 // the time of the tap, instead of capturing its value here, is
                                 // what lets the callback find it.
                                 if (m_illustNumber) {
                                     m_illustNumber->setString(formatText("%d/%d", next + 1, all));
                                 }
                                 speak();
                             });
    // The index counts from 0 and the label from 1, so the first of three reads "1/3".
    m_illustNumber = RZLabelAtlas::create(formatText("%d/%d", index + 1, count),
                                          RZLabelAtlas::FONT_TYPE_NUMBER_20);
    UtilityForKorvel::addChildAt(button, m_illustNumber, {23, 4.5f}, {0, 0});
    addButton("characterdetail_btn_change_horizon.png", {170, 4}, [this] {
        SoundManager::playTapSE();
        m_actions.showMovie();
    });
}

// ---- what it does -------------------------------------------------------------------------------

void StoryPage::speak() {
    constexpr int64_t kRestMs = 500;
    const int64_t now = Clock::monotonicMilliseconds();
    // A refused call doesn't move m_lastSpoken, so quick taps can't put the voice off for good:
    // after speaking at 0 ms, a tap at 400 is dropped and one at 600 speaks. The monotonic clock
    // keeps this right when the time of the device is changed.
    if (!m_figure->isPlaying() && now - m_lastSpoken > kRestMs) {
        m_lastSpoken = now;
        SoundManager::stopAllVoice();
        playVoice();
    }
}

void StoryPage::playVoice() const {
    const std::string voice = CharacterVoices(*m_speaker).getInformationVoice();
    if (!voice.empty()) {
        SoundManager::playVOICE(voice);
    }
}

void StoryPage::update(float) {
    if (m_voiceButton) {
        constexpr engine::Color3 kResting{50, 50, 50};
        UtilityForKorvel::setColorRecursive(
            m_voiceButton, m_figure->isPlaying() ? kResting : engine::Color3{255, 255, 255});
    }
    // The first test lets show run only once. A page that doesn't wait for a movie appears with
    // the first update.
    if (!m_isShown && !(m_waitsForMovie && m_figure->isPlaying())) {
        show();
    }
}

void StoryPage::show() {
    // Set before the fade ends, or the next update would start it again. m_isMoving has been true
    // since construction and turns false only after the 0.4 seconds, so a tap can't close the page
    // while it fades in.
    m_isShown = true;
    UIAnimation::fadeInAll(this, engine::Call::create([this] { m_isMoving = false; }), 0.4f);
    for (Layer* menu : m_menus) {
        menu->setTouchEnabled(true);
    }
}

void StoryPage::ccTouchEnded(engine::Touch*) {
    if (m_isFresh) {
        return;
    }
    if (m_figure->isPlaying()) {
        m_figure->endMovie();
        // Calls playVoice directly, because speak would stay silent within 500 ms of the last
        // voice.
        playVoice();
    } else if (!m_isMoving) {
        // Keeps a second tap from asking the owner to close the page again.
        m_isMoving = true;
        m_actions.close();
    }
}

void StoryPage::leave() {
    m_isMoving = true;
    // Touches go off for the page and its menus, so nothing can be tapped while it fades out.
    setTouchEnabled(false);
    for (Layer* menu : m_menus) {
        menu->setTouchEnabled(false);
    }
    SoundManager::setVolumeBGM(SoundManager::STANDARD_VOLUME);
    // Before show the parts are still transparent, so there is nothing to fade and the page goes
    // at once.
    if (!m_isShown) {
        removeFromParent();
        return;
    }
    UIAnimation::fadeOutAll(this, engine::Call::create([this] { removeFromParent(); }), 0.3f);
}
