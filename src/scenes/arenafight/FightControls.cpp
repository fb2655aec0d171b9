#include "scenes/arenafight/FightControls.h"

#include <algorithm>
#include <utility>

#include "arenafight/rules/Skills.h"
#include "db/models/user/UserConfigModel.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "scenes/arenafight/CharacterChip.h"
#include "scenes/arenafight/FightFilm.h"
#include "scenes/arenafight/FightPanel.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/KindLook.h"
#include "sound/SoundManager.h"
#include "ui/elements/Parts.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

namespace arenafight {
namespace {

constexpr const char* kFast = "user_config_high_speed";

// Two texts in a window without buttons.
engine::Node* createSkillWindow(const std::string& title, const std::string& text) {
    constexpr engine::Point kPlace{160, 270};
    RZPopupWindow* const window = RZPopupWindow::createMessagePopup();
    window->addHeight(RZPopupWindow::MARGIN);
    window->addTextArea(text);
    window->addHeight(RZPopupWindow::MARGIN);
    window->addTitle(title);
    window->resizeHeight();
    window->setPosition(kPlace);
    return window;
}

}  // namespace

FightControls* FightControls::create(FightView& view, Listener listener) {
    return engine::make<FightControls>(view, std::move(listener));
}

bool FightControls::init(FightView& view, Listener listener) {
    constexpr engine::Point kPause{296, 460};
    constexpr engine::Point kPauseAside{24, 462};
    constexpr engine::Point kSpeed{288, 45};
    constexpr engine::Point kSkip{288, 64.5f};
    constexpr float kLower = 34.5f;
    if (!Layer::init()) {
        return false;
    }
    m_view = &view;
    m_listener = std::move(listener);
    m_isFast = UserConfigModel::loadSetting(kFast, false);
    const bool canSkip = view.fight().mode.game != GameMode::Ordinary;
    // The other captain has that corner in a grand party.
    addButton("pbattle_btn_menu.png", view.fight().isGrandParty() ? kPauseAside : kPause,
              m_listener.pause);
    if (canSkip) {
        addButton("pbattle_btn_skip.png", kSkip, m_listener.skip);
    }
    addSpeed(canSkip ? kSkip - engine::Point{0, kLower} : kSpeed);
    addEnemies();
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchPriority(TouchPriority::LIST + 1);
    setTouchEnabled(true);
    return true;
}

RZMenuItemSprite* FightControls::addButton(const std::string& picture, const engine::Point& place,
                                           std::function<void()> tap) {
    RZMenuItemSprite* const item = RZMenuItemSprite::createWithFileName(picture);
    if (!item) {
        return nullptr;
    }
    item->setPosition(place);
    item->setEndTapTarget(std::move(tap));
    RZMenu* const menu = RZMenu::createWithItem(item);
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::LIST);
    addChild(menu, 2);
    return item;
}

void FightControls::addSpeed(const engine::Point& place) {
    m_fast = addButton("pbattle_btn_speed_double_on.png", place, [this] { changeSpeed(); });
    m_slow = addButton("pbattle_btn_speed_double_off.png", place, [this] { changeSpeed(); });
    showSpeed();
}

void FightControls::changeSpeed() {
    SoundManager::playTapSE();
    m_isFast = !m_isFast;
    UserConfigModel::writeSetting(kFast, m_isFast);
    showSpeed();
    m_listener.setFast(m_isFast);
}

void FightControls::showSpeed() {
    for (const auto& [item, isShown] : {std::pair(m_fast, m_isFast), {m_slow, !m_isFast}}) {
        if (item) {
            item->setVisible(isShown);
        }
    }
}

// As long as the finger rests there.
void FightControls::addEnemies() {
    constexpr engine::Point kPlace{30, 45};
    if (RZMenuItemSprite* const item = addButton("pbattle_btn_enemy_info.png", kPlace,
                                                 [this] { m_view->showEnemies(false); })) {
        item->setBeginTapTarget([this] { m_view->showEnemies(true); });
    }
}

// ---- chips and captain ----

bool FightControls::ccTouchBegan(engine::Touch* touch) {
    m_began = touch->getLocation();
    for (FightFilm* const film : m_view->all<FightFilm>()) {
        if (film->tap()) {
            return true;
        }
    }
    for (const CaptainGauge* const gauge : m_view->all<CaptainGauge>()) {
        if (gauge->team() == Team::Own && gauge->contains(m_began)) {
            showSkill(CAPTAINS[Team::Own]);
            m_isAtCaptain = true;
            return true;
        }
    }
    for (const CharacterChip* const chip : m_view->all<CharacterChip>()) {
        if (chip->team() == Team::Own && chip->isOnField() && chip->contains(m_began) &&
            chip->id() != NOBODY && m_view->fight()[chip->id()].stands()) {
            showSkill(chip->id());
            return true;
        }
    }
    return false;
}

void FightControls::ccTouchMoved(engine::Touch* touch) {
    constexpr float kSwipe = 50;
    if (m_isAtCaptain && touch->getLocation().y - m_began.y >= kSwipe) {
        letGo();
        m_listener.sendCaptain();
    }
}

void FightControls::showSkill(FighterId id) {
    constexpr engine::Point kMark{14, 14};
    const FightState& fight = m_view->fight();
    const Fighter& fighter = fight[id];
    const std::shared_ptr<const Skill> skill =
        fighter.description ? skillToUse(fight, fighter) : nullptr;
    letGo();
    if (!skill) {
        return;
    }
    const SkillWords words = skillWords(fight, fighter, *skill);
    m_skill = createSkillWindow(words.name, words.text);
    addChild(m_skill, 3);
    if (skill == fighter.description->superSkill) {
        addPicture(*m_skill, "character_detail_pbattle_superskill_btn.png",
                   engine::Point{0, m_skill->getContentSize().height} + kMark, 1);
    }
}

void FightControls::letGo() {
    m_isAtCaptain = false;
    if (m_skill) {
        std::exchange(m_skill, nullptr)->removeFromParent();
    }
}

}  // namespace arenafight
