/*
 * Runs a tapping game in which taps earn jewels and certain counts bring up a skill film.
 * ccTouchBegan counts and saves each tap, then queues a highlight in m_waiting when its count is
 * reached. begin moves the counter aside and showNext plays the queue one by one, calling itself
 * after each film until none is left and the counter returns. m_isShowing is true through all of
 * that, so only one such chain runs at a time. waitForJewels separately polls the saved jewel
 * count and reports once it is full.
 */
#include "ui/download/MinigameLayer.h"

#include <random>

#include "db/models/user/InitialDownloadModel.h"
#include "engine/Actions.h"
#include "engine/AtlasLabel.h"
#include "engine/ColorLayer.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/initialize.h"
#include "text/resource_dl.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzresource::resource_dl;

namespace {

// The tap count that sets it off, the film of the skill and the frame around it.
struct Highlight {
    int taps;
    const rzresource::AnimationResource& skill;
    const rzresource::AnimationResource& frame;
};
const Highlight kHighlights[] = {
    {50, LOADING_INITIAL_SKILL_OSKARIN_ANIM, LOADING_INITIAL_SKILL_OSKARIN_FRAME_ANIM},
    {100, LOADING_INITIAL_SKILL_CURVIN_ANIM, LOADING_INITIAL_SKILL_CURVIN_FRAME_ANIM},
    {200, LOADING_INITIAL_SKILL_HOLLUN_ANIM, LOADING_INITIAL_SKILL_HOLLUN_FRAME_ANIM},
    {300, LOADING_INITIAL_SKILL_BRAVOC_ANIM, LOADING_INITIAL_SKILL_BRAVOC_FRAME_ANIM},
    {400, LOADING_INITIAL_SKILL_LEVANTA_ANIM, LOADING_INITIAL_SKILL_LEVANTA_FRAME_ANIM},
    {500, LOADING_INITIAL_SKILL_STERNOK_ANIM, LOADING_INITIAL_SKILL_STERNOK_FRAME_ANIM},
};

constexpr int kTapsForJewel = 10;
constexpr int kCharacters = 19;
constexpr size_t kMostFilms = 10;
constexpr engine::Point kCounterPlace{160, 250};
constexpr engine::Point kCounterAside{160, 70};

// The dimming covers taps and characters but leaves the counter and the highlight bright. The
// highlight's window lies at HIGHLIGHT + 1, so that depth must stay below MESSAGE.
enum Depth { CHARACTER = 1, TAP = 3, COUNTER = 6, DIMMING = 5, HIGHLIGHT = 7, MESSAGE = 9 };

}  // namespace

MinigameLayer* MinigameLayer::create() {
    return engine::make<MinigameLayer>();
}

bool MinigameLayer::init() {
    if (!Layer::init()) {
        return false;
    }
    // Goes on from the saved count, so highlights at or below it don't come again.
    m_taps = InitialDownloadModel::getTapCount();
    m_dimming = engine::ColorLayer::create({0, 0, 0, 153}, UtilityForKorvel::getWinSize());
    m_dimming->setVisible(false);
    addChild(m_dimming, DIMMING);
    m_counter = Node::create();
    m_counter->setPosition(kCounterPlace);
    addChild(m_counter, COUNTER);
    m_counter->addChild(
        UtilityForLayout::safeCreateForSSPlayer(rzresource::initialize::RESOURCE_DL_JEWEL_ANIM));
    m_number = engine::AtlasLabel::create("", rzresource::initialize::RESOURCE_DL_NUMBER_ATLAS, 42,
                                          53, '0');
    m_number->setAnchorPoint({0.5f, 0.5f});
    m_counter->addChild(m_number);
    showCount();
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchEnabled(true);
    return true;
}

void MinigameLayer::showCount() {
    if (m_number) {
        m_number->setString(formatText("%04d", m_taps));
    }
}

bool MinigameLayer::ccTouchBegan(engine::Touch* touch) {
    playTap(convertTouchToNodeSpace(touch));
    // Further taps still play their film but are neither counted nor saved.
    if (m_taps >= MOST_TAPS) {
        return true;
    }
    ++m_taps;
    InitialDownloadModel::updateTapCount(m_taps);
    showCount();
    // Every tenth tap earns a jewel: tap 30 saves 3, tap 35 nothing. The number is worked out from
    // the taps rather than added up, so the two can't drift apart.
    if (m_taps % kTapsForJewel == 0 && m_taps / kTapsForJewel <= MOST_JEWELS) {
        InitialDownloadModel::updateJewelCount(m_taps / kTapsForJewel);
        playJewel();
    }
    // An exact match is enough because the count grows by one at a time and can't skip an entry.
    const auto* const highlight = std::ranges::find(kHighlights, m_taps, &Highlight::taps);
    if (highlight != std::end(kHighlights)) {
        // Stored as an index into kHighlights. While another highlight is on, it just waits for
        // showNext.
        m_waiting.push_back(highlight - std::begin(kHighlights));
        if (!m_isShowing) {
            begin();
        }
    }
    return true;
}

void MinigameLayer::waitForJewels(std::function<void()> earned) {
    constexpr float kInterval = 0.1f;
    m_earned = std::move(earned);
    RZPopupWindow* message = RZPopupWindow::createDecorationPopup({290, 0});
    message->addHeight(RZPopupWindow::MARGIN / 2);
    message->addTextArea(rzresource::initialize::DONGAME_DOWNLOAD_WAIT);
    message->addHeight(RZPopupWindow::MARGIN / 2);
    message->resizeHeight();
    message->setPosition({160, 96});
    addChild(message, MESSAGE);
    UIAnimation::showPopup(message);
    m_message = message;
    schedule(&MinigameLayer::checkJewels, kInterval);
}

// Looks at the saved count rather than at taps, so jewels earned before the wait count too.
void MinigameLayer::checkJewels(float) {
    if (InitialDownloadModel::getJewelCount() < MOST_JEWELS) {
        return;
    }
    unschedule(&MinigameLayer::checkJewels);
    m_message->removeFromParent();
    if (const auto earned = std::exchange(m_earned, nullptr)) {
        earned();
    }
}

void MinigameLayer::add(std::deque<engine::Ref<RZSSPlayer>>& shown, const std::string& file,
                        const engine::Point& place, int zOrder) {
    // Films that have ended are off the screen but still held here; they go first so that they
    // don't use up the limit.
    std::erase_if(shown, [](const auto& film) { return !film->getParent(); });
    // With ten still playing, the oldest makes room, which bounds the films however fast the
    // player taps.
    if (shown.size() >= kMostFilms) {
        shown.front()->removeFromParent();
        shown.pop_front();
    }
    RZSSPlayer* film = RZSSPlayer::create(file, 1);
    if (film) {
        film->setPosition(place);
        addChild(film, zOrder);
        shown.emplace_back(film);
        playToEnd(film, [](Node* ended) { ended->removeFromParent(); });
    }
}

void MinigameLayer::playTap(const engine::Point& place) {
    add(m_tapFilms, rzresource::common::LOADING_INITIAL_TAP_ANIM, place, TAP);
    // Characters stay away during a highlight, while the tap's own film always plays.
    if (!m_isShowing) {
        static std::minstd_rand chance{std::random_device()()};
        const int character = std::uniform_int_distribution(1, kCharacters)(chance);
        // The number is padded to two digits first, so 7 goes into the file name as 07.
        add(m_characterFilms,
            formatText(rzresource::common::LOADING_INITIAL_CHARACTER_ANIM.get(),
                       formatText("%02d", character)),
            place, CHARACTER);
    }
}

void MinigameLayer::playJewel() {
    add(m_jewelFilms, rzresource::common::LOADING_INITIAL_GET_JEWEL_ANIM, m_counter->getPosition(),
        COUNTER - 1);
}

void MinigameLayer::moveCounter(const engine::Point& place, float scale, float time,
                                std::function<void()> then) {
    constexpr float kMove = 0.5f;
    // This also drops the `then` of a move still under way, so a new move may start only after the
    // last one has called back.
    m_counter->stopAllActions();
    m_counter->runAction(engine::ScaleTo::create(kMove, scale));
    m_counter->runAction(
        engine::Sequence::create({engine::MoveTo::create(kMove, place), engine::Delay::create(time),
                                  engine::Call::create(std::move(then))}));
}

void MinigameLayer::begin() {
    constexpr float kAsideScale = 0.6f;
    m_isShowing = true;
    // Half a second of moving and half a second of rest pass before the first film.
    moveCounter(kCounterAside, kAsideScale, 0.5f, [this] { showNext(); });
}

void MinigameLayer::showNext() {
    constexpr float kQuiet = 0.234f;
    constexpr engine::Size kWindow{287, 191};
    m_dimming->setVisible(!m_waiting.empty());
    if (m_waiting.empty()) {
        SoundManager::setVolumeBGM(SoundManager::STANDARD_VOLUME);
        // m_isShowing stays true until the counter is back. A highlight reached during that half
        // second is only queued, so the queue is looked at once more here; otherwise it would wait
        // for the next one.
        moveCounter(kCounterPlace, 1, 0, [this] {
            m_isShowing = false;
            if (!m_waiting.empty()) {
                begin();
            }
        });
        return;
    }
    SoundManager::setVolumeBGM(kQuiet);
    const Highlight& highlight = kHighlights[m_waiting.front()];
    m_waiting.pop_front();
    Node* frame = UtilityForLayout::safeCreateForSSPlayer(highlight.frame);
    frame->setPosition({160, 230});
    addChild(frame, HIGHLIGHT);
    Node* stage = Node::create();
    stage->setContentSize(kWindow);
    RZSSPlayer* skill = RZSSPlayer::create(highlight.skill, 1);
    if (skill) {
        skill->setPosition({kWindow.width / 2, kWindow.height / 2});
        stage->addChild(skill);
    }
    LTScrollView* window = UtilityForScroll::createScrollView(kWindow, stage);
    window->setAnchorPoint({0, 0});
    window->setPosition({15, 135});
    window->setTouchEnabled(false);
    addChild(window, HIGHLIGHT + 1);
    // whileAlive ties the callback to this layer, whose members it uses. Both nodes go before
    // showNext puts up the next pair or ends the chain.
    playToEnd(skill, whileAlive(this, [this, frame, window](auto*) {
                  window->removeFromParent();
                  frame->removeFromParent();
                  showNext();
              }));
}
