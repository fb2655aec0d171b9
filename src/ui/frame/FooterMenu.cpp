/*
 * Builds the footer bar, answers touches on it and on the crew above it, and moves it away and
 * back. What is still pressed when the finger lifts reaches act, which opens or closes a menu
 * through m_overlays or passes a new screen to replaceScene. A member of the crew is opened by a
 * timer instead, while the finger rests. canAct gathers the flags that motions, screen changes and
 * setEnabled leave, and no touch begins or acts while it is false. The lit button is kept apart
 * from the screen's section, to which the light returns once the menus have closed.
 */
#include "ui/frame/FooterMenu.h"

#include "data/deck/DeckManager.h"
#include "data/gacha/OfferedGasha.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "framework/core/KorvelCommon.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterVisit.h"
#include "ui/frame/FooterDeckLayer.h"
#include "ui/frame/FooterWindPin.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/footer.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZTapController.h"

using engine::Point;
using engine::Ref;
using rzlayout::Layout;
namespace footer = rzlayout::footer;

namespace {

// Seconds from init until the bar takes touches and begins to update its marks.
constexpr float kRest = 0.5f;
constexpr Point kBelow{0, -80};
constexpr engine::Color3 kWhite{255, 255, 255};
constexpr engine::Color3 kGrey{128, 128, 128};

// The layout both places the picture and bounds the touch. The gacha's light is not read from
// here, since light() picks its file by what the marks report.
struct Button {
    FOOTER_MENU_KEY key;
    const Layout& layout;
    const char* light;
};
const Button kButtons[] = {
    {FOOTER_MENU_ADVENTURE, footer::ADVENTURE, "common_footer_button_adventure_loop.ssd"},
    {FOOTER_MENU_CHARACTER, footer::CHARA, "common_footer_button_character_loop.ssd"},
    {FOOTER_MENU_GASHA, footer::GASHA, "common_footer_button_gasha_loop.ssd"},
    {FOOTER_MENU_HOME, footer::HOME, "common_footer_button_home_loop.ssd"},
    {FOOTER_MENU_ARENA, footer::ZUROVEZ_ERARO, "common_footer_button_piretesarena_loop.ssd"},
};

// Tests the layouts and not the sprites, so a button that swells under the finger keeps its
// bounds. Where two rectangles overlap, the earlier entry of kButtons wins.
FOOTER_MENU_KEY keyAt(const Point& point) {
    for (const Button& button : kButtons) {
        if (button.layout.getRect().contains(point)) {
            return button.key;
        }
    }
    return FOOTER_MENU_NONE;
}

// What an offer plays over the light of the gacha's button.
const char* lightOf(GashaOffer offer) {
    switch (offer) {
    case GashaOffer::FreeDraw: return "free_rare_search_footer_button_select_anim.ssd";
    case GashaOffer::Discount: return "onetime_rare_search_footer_button_select.ssd";
    case GashaOffer::Tutee: return "rookie_search_footer_button_select_anim.ssd";
    case GashaOffer::Comeback: return "returnee_10_search_footer_button_select.ssd";
    case GashaOffer::None: break;
    }
    // Without an offer light() adds nothing over the button's basic animation.
    return nullptr;
}

}  // namespace

FooterMenu* FooterMenu::create(RZSceneBase& scene, HEADER_TYPE headerType) {
    return engine::make<FooterMenu>(scene, headerType);
}

bool FooterMenu::init(RZSceneBase& scene, HEADER_TYPE headerType) {
    if (!Layer::init()) {
        return false;
    }
    m_scene = &scene;
    // The marks are built on the sprites in m_buttons, so the buttons have to exist first.
    addButtons();
    m_marks.build(m_buttons, headerType);
    LiveRoom::getInstance().addListener(this);
    addChild(UtilityForLayout::createSpriteFromRZLayout(footer::ELEMENT), DEPTH_ORNAMENT);
    addChild(UtilityForLayout::createSpriteFromRZLayout(footer::BAR), DEPTH_BAR);
    // On a screen of the home section, opening the character menu lights that button, and closing
    // it brings the light back to home.
    m_overlays.setCloseCallback([this] { light(m_section); });

    setTouchMode(engine::TouchMode::OneByOne);
    setTouchPriority(TouchPriority::FOOTER);
    scheduleOnce(&FooterMenu::enableTouches, kRest);
    return true;
}

void FooterMenu::addButtons() {
    for (const Button& button : kButtons) {
        engine::Sprite* sprite = UtilityForLayout::createSpriteFromRZLayout(button.layout);
        if (sprite->getContentSize() == engine::Size()) {
            // Without its picture a button still has its place for marks.
            sprite->setAnchorPoint({0.5f, 0.5f});
            sprite->setContentSize(button.layout.getRect().size());
        }
        addChild(sprite, DEPTH_BUTTONS);
        m_buttons[button.key] = sprite;
    }
}

void FooterMenu::enableTouches(float) {
    m_isReady = true;
    // A footer that is hidden at this moment stays deaf. Since m_isReady is set by now, setVisible
    // turns its touches on later.
    setTouchEnabled(isVisible());
    scheduleUpdate();
}

void FooterMenu::update(float) {
    m_marks.update();
}

// ---- the light of one button --------------------------------------------------------------------

void FooterMenu::setSection(FOOTER_MENU_KEY key) {
    m_section = key;
    light(key);
}

void FooterMenu::light(FOOTER_MENU_KEY key) {
    // The same key keeps its animation running instead of starting it anew. The gacha's offer is
    // therefore read only when the light comes to that button.
    if (key == m_lit) {
        return;
    }
    for (Node* old : m_lights) {
        old->removeFromParent();
    }
    m_lights.clear();
    // addLight finds its button by m_lit, so this has to be set before a light is added.
    m_lit = key;
    m_marks.setGashaAnimationsVisible(key != FOOTER_MENU_GASHA);
    if (key == FOOTER_MENU_GASHA) {
        addLight(m_marks.isFestivalGashaHeld() ? "zandor_footer_button_gasha_select_anim.ssd"
                                               : "common_footer_button_gasha_loop.ssd",
                 160);
        if (const char* file = lightOf(m_marks.getGashaOffer())) {
            addLight(file, 171);
        }
        return;
    }
    // FOOTER_MENU_NONE matches no entry, which leaves the whole bar dark.
    for (const Button& button : kButtons) {
        if (button.key == key) {
            addLight(button.light, 160);
        }
    }
}

void FooterMenu::addLight(const std::string& file, int zOrder) {
    if (RZSSPlayer* player = RZSSPlayer::create(file, 0)) {
        engine::Sprite* const button = m_buttons.at(m_lit);
        // This is in the button's own coordinates. A button without a picture got its size in
        // addButtons, so the centre holds for it too.
        player->setPosition(UtilityForKorvel::getNodeCenter(button->getContentSize()));
        button->addChild(player, zOrder);
        m_lights.emplace_back(player);
    }
}

// ---- touches ------------------------------------------------------------------------------------

void FooterMenu::setVisible(bool isVisible) {
    Layer::setVisible(isVisible);
    // A bar shown before enableTouches has run must still wait for it.
    setTouchEnabled(isVisible && m_isReady);
}

engine::Sprite* FooterMenu::getButton(FOOTER_MENU_KEY key) const {
    const auto button = m_buttons.find(key);
    return button == m_buttons.end() ? nullptr : button->second;
}

void FooterMenu::setEnabled(bool isEnabled) {
    for (Node* child : getChildren()) {
        // With the limit at 115 this reaches the ornament (120), the buttons (130) and the bar
        // (140), but leaves the crew (110) and the dimming (106) as they are. Children without a
        // colour are passed over.
        if (auto* tintable = dynamic_cast<engine::Tintable*>(child);
            tintable && child->getZOrder() >= DEPTH_ABOVE_SCREEN) {
            tintable->setColor(isEnabled ? kWhite : kGrey);
        }
    }
    m_marks.setDimmed(!isEnabled);
    m_isTouchable = isEnabled;
}

bool FooterMenu::canAct() const {
    return m_isTouchable && !m_isGone && !m_isMoving && !m_isReplacing && isVisible();
}

// Touches that end or are cancelled, a change of screen and leaving the stage all pass here, so
// the tap controller doesn't stay taken. The timer of openMember runs on, but then finds no held
// member and does nothing.
void FooterMenu::clearTouchBegan() {
    m_pressed = FOOTER_MENU_NONE;
    m_heldMember.reset();
    RZTapController::release(this);
}

bool FooterMenu::ccTouchBegan(engine::Touch* touch) {
    const FOOTER_MENU_KEY key = keyAt(touch->getLocation());
    // False leaves the touch to others. Another holder of the tap controller keeps the bar from
    // reacting to a second finger.
    if (!canAct() || !RZTapController::isFree()) {
        return false;
    }
    if (key == FOOTER_MENU_NONE) {
        return beganOnDeck(touch->getLocation());
    }
    RZTapController::take(this);
    m_pressed = key;
    engine::Sprite* const button = m_buttons.at(key);
    UIAnimation::buttonPushActionWithScale(button, 1.2f);
    if (key == FOOTER_MENU_GASHA && m_marks.isFestivalGashaHeld()) {
        if (RZSSPlayer* tap = RZSSPlayer::create("zandor_footer_button_gasha_tap_anim.ssd", 1)) {
            tap->setPosition(UtilityForKorvel::getNodeCenter(button->getContentSize()));
            tap->setCallbackForEndOfAnimation([](Node* ended) { ended->removeFromParent(); });
            button->addChild(tap, -1);
        }
    }
    return true;
}

void FooterMenu::ccTouchMoved(engine::Touch* touch) {
    // Sliding off a button gives it up for good. From home to the arena the key differs and
    // becomes NONE, and back on home it differs from NONE and stays so.
    if (keyAt(touch->getLocation()) != m_pressed) {
        m_pressed = FOOTER_MENU_NONE;
    }
    // A held member implies a deck, since beganOnDeck finds one only there.
    if (m_heldMember && m_deck->findMember(touch->getLocation()) != m_heldMember) {
        m_heldMember.reset();
    }
}

void FooterMenu::ccTouchEnded(engine::Touch*) {
    // The key is copied because clearTouchBegan wipes it. The conditions are asked again below, as
    // a motion or a change of screen may have begun while the finger was down.
    const FOOTER_MENU_KEY key = m_pressed;
    clearTouchBegan();
    const FooterOverlay* const open = m_overlays.getOpen();
    if (key != FOOTER_MENU_NONE && canAct() && !RZCommonMenu::isLockTime() &&
        !m_overlays.isMoving() && !(open && open->isOperating())) {
        act(key);
    }
}

// ---- the crew -----------------------------------------------------------------------------------

void FooterMenu::showCharacterThumbnailLayer() {
    if (m_deck) {
        m_deck->removeFromParent();
    }
    m_deck = FooterDeckLayer::create();
    // The pin belongs to the deck, so a new deck needs the pointer set anew.
    m_windPin = &m_deck->getWindPin();
    addChild(m_deck, DEPTH_DECK);
}

engine::Node* FooterMenu::showVoyageFooter() {
    Node* const frame = Node::create();
    engine::Sprite* const ground =
        UtilityForLayout::safeCreateForCCSprite("grandvoyage_footer.png");
    ground->setPosition(
        {UtilityForKorvel::getGameWindowCenter().x, ground->getContentSize().height / 2});
    frame->addChild(ground);
    frame->addChild(m_windPin = FooterWindPin::create());
    addChild(frame, DEPTH_DECK);
    return frame;
}

bool FooterMenu::beganOnDeck(const Point& point) {
    // A menu that is open or waiting to open covers the crew, so no member can be held then.
    m_heldMember =
        m_deck && !m_overlays.isOpen() ? m_deck->findMember(point) : std::optional<int>();
    if (m_heldMember) {
        // The timer of an earlier, shorter touch may still be running. Left alone, it would open
        // the new member before the finger had rested long enough.
        unschedule(&FooterMenu::openMember);
        scheduleOnce(&FooterMenu::openMember, KorvelCommon::m_long_touch_time);
    }
    return m_heldMember.has_value();
}

void FooterMenu::openMember(float) {
    // The held value is a place in the crew, and 0 stands for no member there. It has to be read
    // before clearTouchBegan empties it, after which lifting the finger does nothing more.
    const uint64_t member = m_heldMember ? FooterDeckLayer::memberAt(*m_heldMember) : 0;
    clearTouchBegan();
    if (member != 0 && !m_overlays.isOpen()) {
        SoundManager::playTapSE();
        CharacterVisit::picker().of(member).open(*m_scene);
    }
}

void FooterMenu::onExit() {
    clearTouchBegan();
    Layer::onExit();
}

void FooterMenu::act(FOOTER_MENU_KEY key) {
    SoundManager::playTapSE();
    // The next screen is created only when the player isn't on it already, as the arguments are
    // used in that branch alone.
    const auto goTo = [this](const auto& entry, auto... arguments) {
        // On the screen itself only the menus over it close.
        entry.isAt(*m_scene) ? void(m_overlays.close()) : replaceScene(entry.create(arguments...));
    };
    switch (key) {
    case FOOTER_MENU_ADVENTURE: toggle(key, FOOTER_OVERLAY_ADVENTURE); break;
    case FOOTER_MENU_CHARACTER: toggle(key, FOOTER_OVERLAY_CHARACTER); break;
    case FOOTER_MENU_ARENA: toggle(key, FOOTER_OVERLAY_ARENA); break;
    case FOOTER_MENU_GASHA:
        // A tap on the gacha while its bar is shown must not reset what was seen last.
        if (!ScreenEntries::gashaBar.isAt(*m_scene)) {
            GashaOffers::setLastSeen(0);  // from here the bar opens on its first one
        }
        goTo(ScreenEntries::gashaBar);
        break;
    case FOOTER_MENU_HOME:
        // Lit before goTo, so the button answers at once even while an open menu still slides out.
        light(key);
        goTo(ScreenEntries::home, ScreenEntries::CREATE_FROM_SCREEN);
        break;
    case FOOTER_MENU_NONE: break;
    }
}

void FooterMenu::toggle(FOOTER_MENU_KEY key, FOOTER_OVERLAY overlay) {
    // Closing needs no call of light, because the close callback does it. When another menu is
    // open, open() queues the new one and that callback is not called between the two, so the new
    // button stays lit.
    if (m_overlays.isOpen(overlay)) {
        m_overlays.close();
    } else {
        light(key);
        m_overlays.open(overlay);
    }
}

void FooterMenu::replaceScene(RZSceneBase* next) {
    if (!next || m_isReplacing) {
        // Nobody else holds the new screen, so it ends here.
        Ref<RZSceneBase>::adopt(next);
        return;
    }
    clearTouchBegan();
    // Set before the delegate runs, so a second change asked for from within it is dropped.
    m_isReplacing = true;
    DeckManager::getInstance().clearTrialDeck();
    if (m_replace) {
        m_replace(next);
        // The delegate now has the next screen, and the footer can take another change if that one
        // doesn't come about.
        m_isReplacing = false;
    } else {
        // Stays set once the change is under way. A null from topScene frees the footer to try
        // again.
        m_isReplacing = m_scene->topScene(next) != nullptr;
    }
}

// ---- the whole bar ------------------------------------------------------------------------------

bool FooterMenu::beginMove(bool isComing) {
    // A bar that is there can only go and one that is gone can only come. After menuDown m_isGone
    // is true, so a second menuDown compares true with false and is refused.
    if (!m_isTouchable || m_isMoving || m_isGone != isComing) {
        return false;
    }
    m_isGone = !isComing;
    m_isMoving = true;
    return true;
}

engine::IntervalAction* FooterMenu::endMove(std::function<void()> then) {
    return engine::Call::create([this, then = std::move(then)] {
        // Cleared before the callback, so that "then" can start the next motion itself.
        m_isMoving = false;
        if (then) {
            then();
        }
    });
}

void FooterMenu::menuFadeOut() {
    if (beginMove(false)) {
        UIAnimation::fadeOutAll(this, endMove());
    }
}

void FooterMenu::menuFadeIn() {
    if (beginMove(true)) {
        UIAnimation::fadeInAll(this, endMove());
    }
}

void FooterMenu::menuDown(std::function<void()> then) {
    // When the motion is refused, "then" is dropped without being called.
    if (beginMove(false)) {
        UIAnimation::shrink(this, kBelow, endMove(std::move(then)));
    }
}

void FooterMenu::menuUp(std::function<void()> then) {
    if (beginMove(true)) {
        setPosition({});
        UIAnimation::grow(this, kBelow, endMove(std::move(then)));
    }
}
