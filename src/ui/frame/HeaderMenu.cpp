/*
 * Runs the bar at the top of a screen: it builds the parts that fit the header's type, keeps their
 * figures up to date and answers touches. Each frame, update compares a revision and, when it has
 * moved, takes the player's data less what is held back and passes it through show to the parts.
 * setUserData stops that until updateUserData is called. A touch sets m_pressed when it begins,
 * and its end decides by that whether a button's action runs; the experience window lasts as long
 * as the touch.
 */
#include "ui/frame/HeaderMenu.h"

#include <cmath>

#include "data/gacha/LimitedGashaMedalDataManager.h"
#include "data/user/UserDataManager.h"
#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/frame/HeaderAlliance.h"
#include "ui/frame/HeaderFigures.h"
#include "ui/frame/HeaderLeague.h"
#include "ui/frame/HeaderMenuStamina.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/alliance_header.h"
#include "ui/layout/header.h"
#include "ui/layout/map_header.h"
#include "ui/layout/vincla_header.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZGradientWindow.h"

using engine::Point;
using rzlayout::Layout;
namespace header = rzlayout::header;

namespace {

constexpr int64_t kSafeTapMs = 1000;
constexpr engine::Size kExperienceSize{180, 100};

const Layout& backgroundOf(HEADER_TYPE type) {
    switch (type) {
    case HEADER_MAP_GAME: return rzlayout::map_header::BACKGROUND;
    case HEADER_VINCLA: return rzlayout::vincla_header::BACKGROUND;
    case HEADER_ALLIANCE: return rzlayout::alliance_header::BACKGROUND;
    case HEADER_GASHA_MEDAL: return header::BACKGROUND_LIMITED_GASHA_MEDAL;
    case HEADER_NORMAL: break;
    }
    return header::BACKGROUND;
}

// Joins two counters, so that one comparison notices a change in the player's row or in what is
// held back.
int revision() {
    return UserModel::getRevision() + HeldBack::getRevision();
}

}  // namespace

HeaderMenu* HeaderMenu::create(HEADER_TYPE type) {
    return engine::make<HeaderMenu>(type);
}

bool HeaderMenu::init(HEADER_TYPE type) {
    if (!Layer::init()) {
        return false;
    }
    m_type = type;
    addChild(UtilityForLayout::createSpriteFromRZLayout(backgroundOf(type)));
    if (type == HEADER_ALLIANCE) {
        addChild(m_alliance = HeaderAlliance::create());
    } else {
        addChild(m_figures = HeaderFigures::create(type));
    }
    if (type == HEADER_MAP_GAME) {
        addChild(m_league = HeaderLeague::create());
    }
    if (type == HEADER_GASHA_MEDAL) {
        addMedalButton();
    }
    addChild(m_stamina = HeaderMenuStamina::create(type));
    // Comes after the parts are made, since show passes data just to those that exist. The
    // alliance gets nothing here and waits for setAllianceData.
    updateUserData();
    scheduleUpdate();

    setTouchMode(engine::TouchMode::OneByOne);
    setTouchPriority(TouchPriority::HEADER);
    setTouchEnabled(true);
    return true;
}

// ---- what it shows ------------------------------------------------------------------------------

void HeaderMenu::update(float) {
    if (!m_isCountedUp && m_revision != revision()) {
        updateUserData();
    }
}

void HeaderMenu::updateUserData() {
    m_isCountedUp = false;
    m_revision = revision();
    show(UserDataManager::getInstance().createUserData().without(HeldBack::all()));
}

void HeaderMenu::setUserData(const UserDataObject& user) {
    m_isCountedUp = true;
    show(user);
}

void HeaderMenu::show(const UserDataObject& user) {
    m_user = user;
    if (m_figures) {
        m_figures->show(user);
    }
    if (m_league) {
        m_league->show();
    }
    if (m_stamina) {
        m_stamina->show(user);
    }
}

void HeaderMenu::showReward(HeldBack& held, const HeldBack::Figures& figures) {
    held.letGo(figures);
    // While the screen counts by itself, update no longer refreshes, so the reward is added here
    // to the figures last shown. Otherwise that is left to update, whose revision takes in
    // HeldBack.
    if (m_isCountedUp) {
        show(m_user.with(figures));
    }
    if (figures.jewels != 0) {
        playMagicStoneAnimation();
    }
}

void HeaderMenu::setAllianceData(const AllianceData& alliance) {
    if (m_alliance) {
        m_alliance->show(alliance);
    }
}

void HeaderMenu::playMagicStoneAnimation() {
    const bool isNormal = m_type == HEADER_NORMAL || m_type == HEADER_VINCLA;
    playAnimation(isNormal ? "header_jewel_up.ssd" : "mapgame_header_jewel_up.ssd");
}

void HeaderMenu::playStaminaLimitUpAnimation() {
    playAnimation("header_stamina_limit_up.ssd");
}

void HeaderMenu::playAnimation(const char* file) {
    if (RZSSPlayer* player = RZSSPlayer::create(file, 1)) {
        player->setPosition(UtilityForKorvel::getGameWindowCenter());
        // The player is a child that takes itself away when it ends, so no pointer to it is kept.
        // A failed create just means no animation.
        player->setCallbackForEndOfAnimation([](Node* ended) { ended->removeFromParent(); });
        addChild(player);
    }
}

// ---- touches ------------------------------------------------------------------------------------

void HeaderMenu::setEnableStaminaHealButton(bool isEnabled) {
    m_isHealTouchable = isEnabled;
    if (m_stamina) {
        m_stamina->setHealButtonVisible(isEnabled);
    }
}

bool HeaderMenu::isOnHealButton(const Point& point) const {
    return m_isHealTouchable && header::STAMINA_HEAL_BUTTON_AREA.getRect().contains(point);
}

bool HeaderMenu::ccTouchBegan(engine::Touch* touch) {
    const Point point = touch->getLocation();
    // One press at a time: a second touch is refused until letGo has cleared m_pressed.
    if (!m_isTouchable || !isVisible() || m_pressed != Pressed::Nothing) {
        return false;
    }
    if (m_type == HEADER_GASHA_MEDAL) {
        return beganOnMedals(point);
    }
    // The button is tested before the bar, so where their areas overlap the button wins and no
    // window opens.
    if (isOnHealButton(point)) {
        m_pressed = Pressed::HealButton;
    } else if (header::BACKGROUND.getRect().contains(point)) {
        m_pressed = Pressed::Bar;
        showExperience(point.x);
    }
    return m_pressed != Pressed::Nothing;
}

void HeaderMenu::ccTouchMoved(engine::Touch* touch) {
    if (m_isTouchable && m_experience) {
        placeExperience(touch->getLocation().x);
    }
}

void HeaderMenu::ccTouchEnded(engine::Touch* touch) {
    const Point point = touch->getLocation();
    // Copied first, because letGo clears it. letGo comes before the check below so that the window
    // closes even if touches were disabled while the finger was down.
    const Pressed pressed = m_pressed;
    letGo();
    if (!m_isTouchable) {
        return;
    }
    // The finger has to leave the screen on the button it began on. The heal button is animated
    // only if its action is set and returns true.
    if (pressed == Pressed::HealButton && isOnHealButton(point) && m_healStamina &&
        m_healStamina()) {
        m_stamina->setHealButtonAction();
    } else if (pressed == Pressed::MedalButton &&
               header::LIMITED_GASHA_MEDAL_BUTTON_AREA.getRect().contains(point) && m_openMedals) {
        SoundManager::playTapSE();
        m_openMedals();
    }
}

void HeaderMenu::letGo() {
    m_pressed = Pressed::Nothing;
    if (m_experience) {
        m_experience->removeFromParent();
        m_experience = nullptr;
    }
}

void HeaderMenu::slide(bool isComing, std::function<void()> then) {
    // A call during a slide, or for a state the bar already has, does nothing, and its callback
    // isn't run.
    if (m_isSliding || isVisible() == isComing) {
        return;
    }
    m_isSliding = true;
    // A hidden bar has to be made visible to be seen sliding in; after a slide out the callback
    // hides it.
    setVisible(true);
    UIAnimation::slideFromAbove(
        this, engine::Call::create([this, isComing, then = std::move(then)] {
            // Cleared before the callback runs, so that it can start the next slide.
            m_isSliding = false;
            setVisible(isComing);
            if (then) {
                then();
            }
        }),
        isComing ? UIAnimation::kLocationBottom : UIAnimation::kLocationTop);
}

// ---- the medals ---------------------------------------------------------------------------------

void HeaderMenu::addMedalButton() {
    const Layout& place = header::LIMITED_GASHA_MEDAL_BUTTON;
    // Chosen once, when the header is made: medals close to expiring get an animated sign in place
    // of the still picture.
    if (LimitedGashaMedalDataManager::getInstance().hasNearingExpirationLimitedGashaMedal()) {
        m_medalButton =
            UtilityForLayout::safeCreateForSSPlayer("common_attention_exclamation_triangle.ssd");
        m_medalButton->setPosition(place.getCenterPoint());
    } else {
        m_medalButton = UtilityForLayout::createSpriteFromRZLayout(place);
    }
    addChild(m_medalButton);
}

bool HeaderMenu::beganOnMedals(const Point& point) {
    const int64_t now = Clock::monotonicMilliseconds();
    // A touch counts when at least 1000 ms have passed since the last one that counted, even if
    // that one missed the button. With touches at 0, 600 and 1100 ms, the second is refused and,
    // as it isn't noted, the third goes through.
    if (m_lastTouchMs && now - *m_lastTouchMs < kSafeTapMs) {
        return false;
    }
    m_lastTouchMs = now;
    if (!header::LIMITED_GASHA_MEDAL_BUTTON_AREA.getRect().contains(point)) {
        return false;
    }
    m_pressed = Pressed::MedalButton;
    UIAnimation::buttonPushAction(m_medalButton);
    return true;
}

// ---- the experience -----------------------------------------------------------------------------

void HeaderMenu::showExperience(float touchX) {
    if (m_type == HEADER_ALLIANCE) {
        return;
    }
    using namespace rzresource::common;
    constexpr float kMargin = 10;
    constexpr float kSpace = 4;
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    const int64_t next = user.getNextExperience();
    const std::string lines[] = {
        formatText(HEADER_DISP_MONEY.get(), user.getCoin()),
        formatText(FOR_RANK_UP.get(), next == 0 ? 0 : next - user.getCurrentExperience()),
        formatText(CURRENT_EXP.get(), user.getCurrentExperience()),
        formatText(RANK.get(), user.getRank()),
    };
    m_experience = RZGradientWindow::createSmallDecorationWindow(kExperienceSize);
    // Lines are stacked from the margin on: four of height 14 take y from 10 to 82, and dropping
    // the last space and adding the margin gives a window 88 high, in place of the 100 it was made
    // with.
    float y = kMargin;
    for (const std::string& line : lines) {
        RZLabelTTF* label = RZLabelTTF::createNormalFont(line, RZLabelTTF::FONT_PATTERN_10, false);
        const float height = label->getContentSize().height;
        label->setPosition({kExperienceSize.width / 2, y + height / 2});
        m_experience->addChild(label);
        y += height + kSpace;
    }
    m_experience->setContentSize({kExperienceSize.width, y - kSpace + kMargin});
    m_experience->setPositionY(header::BACKGROUND.getRect().maxY() -
                               m_experience->getContentSize().height / 2);
    addChild(m_experience, 1);
    placeExperience(touchX);
}

void HeaderMenu::placeExperience(float touchX) {
    constexpr float kFinger = 60;
    const float half = m_experience->getContentSize().width / 2;
    // On a screen 320 wide with a window of 180, a finger at 50 puts the centre at 200, so the
    // window begins 60 to its right. At 200 the screen's edge holds the centre to 230, where the
    // window would cover the finger, so it goes to the other side, to 50. The last line keeps it
    // from leaving the left edge: a finger at 145 gives -5, which becomes 90.
    float x = std::min(touchX + kFinger + half, UtilityForKorvel::getWinSize().width - half);
    if (touchX + half > x) {
        x = touchX - half - kFinger;
    }
    m_experience->setPositionX(std::trunc(std::max(x, half)));
}
