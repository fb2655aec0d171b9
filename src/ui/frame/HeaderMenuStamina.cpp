/*
 * Draws one kind of stamina with its maximum, the time to the next heal and either gauges or a row
 * of orbs. The type picks a Pool, which holds the places and the way to read the stamina from the
 * player, and the other methods work from that instead of asking for the type again. show takes
 * over new data and calls update, which also runs each frame, as stamina can heal while the header
 * stands. The number is redrawn when it changes, while the gauges glide towards it.
 */
#include "ui/frame/HeaderMenuStamina.h"

#include <algorithm>

#include "data/user/UserDataManager.h"
#include "engine/Actions.h"
#include "engine/ProgressTimer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/animation/UIAnimation.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/header.h"
#include "ui/layout/map_header.h"
#include "ui/layout/vincla_header.h"
#include "ui/util/UtilityForLayout.h"

using engine::Color3;
using engine::ProgressTimer;
using engine::Rect;
using rzlayout::Layout;
namespace header = rzlayout::header;
namespace map_header = rzlayout::map_header;
namespace vincla_header = rzlayout::vincla_header;

// The three gauge pointers are set together or null together: with gauge set, addGauges reads them
// all, and without it orbs are drawn.
struct HeaderMenuStamina::Pool {
    Stamina (UserDataObject::*stamina)() const;
    const Layout& number;
    const Layout& timeCaption;
    const Layout& time;
    // Null where there is none.
    const Layout* healButton;
    const Layout* gauge;
    const Layout* overGaugeBase;
    const Layout* overGauge;
    // The most that the player can have; 0 for twice the maximum.
    int limit;
};

namespace {

constexpr int kFont = RZLabelAtlas::FONT_TYPE_HEADER_NUMBER_S;
constexpr Color3 kYellow{255, 255, 0};
// More orbs than that leave the screen.
constexpr int kMaxOrbs = 7;

ProgressTimer* addGauge(engine::Node* parent, const Layout& layout) {
    ProgressTimer* gauge = UtilityForLayout::createProgressTimerFromRZLayout(layout);
    parent->addChild(gauge);
    return gauge;
}

}  // namespace

// The pools are static because m_pool keeps a pointer to the one chosen.
const HeaderMenuStamina::Pool& HeaderMenuStamina::poolOf(HEADER_TYPE type) {
    static const Pool normal{&UserDataObject::getStamina,     header::STAMINA_NUM,
                             header::STAMINA_TIME_REMAINING,  header::STAMINA_TIME,
                             &header::STAMINA_HEAL_BUTTON,    &header::STAMINA_GAGE,
                             &header::STAMINA_OVER_GAGE_BASE, &header::STAMINA_OVER_GAGE,
                             UserDataObject::STAMINA_LIMIT};
    static const Pool mapGame{&UserDataObject::getMapStamina,
                              map_header::STAMINA_NUM,
                              map_header::STAMINA_TIME_REMAINING,
                              map_header::STAMINA_TIME,
                              nullptr,
                              &map_header::STAMINA_GAGE,
                              &map_header::STAMINA_OVER_GAGE_BASE,
                              &map_header::STAMINA_OVER_GAGE,
                              0};
    static const Pool vincla{&UserDataObject::getVinclaStamina,
                             vincla_header::STAMINA_NUM,
                             vincla_header::STAMINA_TIME_REMAINING,
                             vincla_header::STAMINA_TIME,
                             &vincla_header::STAMINA_HEAL_BUTTON,
                             nullptr,
                             nullptr,
                             nullptr,
                             0};
    return type == HEADER_MAP_GAME ? mapGame : type == HEADER_VINCLA ? vincla : normal;
}

HeaderMenuStamina* HeaderMenuStamina::create(HEADER_TYPE type) {
    return engine::make<HeaderMenuStamina>(type);
}

bool HeaderMenuStamina::init(HEADER_TYPE type) {
    // Types after HEADER_VINCLA in the enum get no stamina, so init refuses them before a pool is
    // chosen.
    if (type > HEADER_VINCLA || !Layer::init()) {
        return false;
    }
    m_pool = &poolOf(type);
    if (m_pool->gauge) {
        addGauges();
    } else {
        m_orbLayer = Node::create();
        addChild(m_orbLayer);
    }
    if (m_pool->healButton) {
        m_healButton = UtilityForLayout::createSpriteFromRZLayout(*m_pool->healButton);
        m_healButton->setVisible(false);
        addChild(m_healButton);
    }
    using UtilityForLayout::createNumberFromRZLayout;
    m_currentLabel = createNumberFromRZLayout("0", kFont, m_pool->number);
    // Takes the place of m_currentLabel when the stamina is at its limit; showNumber lets one of
    // the two be seen.
    m_limitLabel = createNumberFromRZLayout("0", RZLabelAtlas::FONT_TYPE_NUMBER_16, m_pool->number);
    m_limitLabel->setColor(kYellow);
    m_maximumLabel = createNumberFromRZLayout("/0", kFont, m_pool->number);
    m_timeCaption = UtilityForLayout::createSpriteFromRZLayout(m_pool->timeCaption);
    m_timeLabel = createNumberFromRZLayout("0:00", kFont, m_pool->time);
    for (Node* part : std::initializer_list<Node*>{m_currentLabel, m_limitLabel, m_maximumLabel,
                                                   m_timeCaption, m_timeLabel}) {
        addChild(part);
    }
    show(UserDataManager::getInstance().createUserData());
    scheduleUpdate();
    return true;
}

void HeaderMenuStamina::addGauges() {
    using namespace engine;
    m_gauge = addGauge(this, *m_pool->gauge);
    m_overGaugeBase = addGauge(this, *m_pool->overGaugeBase);
    m_overGauge = addGauge(this, *m_pool->overGauge);
    // Starts unseen, then fades in for a second and out for a second without end, over a base that
    // stays as it is.
    m_overGauge->setOpacity(0);
    m_overGauge->runAction(
        RepeatForever::create(Sequence::create({EaseInOut::create(FadeTo::create(1, 255), 2),
                                                EaseInOut::create(FadeTo::create(1, 0), 2)})));
}

void HeaderMenuStamina::addOrbs() {
    m_orbLayer->removeAllChildren();
    // The list is cleared with the layer, or it would keep pointers to orbs that were removed.
    m_orbs.clear();
    const auto add = [this](const Layout& layout, int place) {
        Node* orb = UtilityForLayout::createSpriteFromRZLayout(layout);
        orb->setPositionX(orb->getPositionX() + static_cast<float>(place) * layout.getRect().width);
        m_orbLayer->addChild(orb);
        return orb;
    };
    const int count = std::min(m_stamina.maximum, kMaxOrbs);
    for (int i = 0; i < count; ++i) {
        // The base isn't kept in m_orbs, so an empty place stays in view when its orb is hidden.
        add(vincla_header::STAMINA_ORB_BASE, i);
        m_orbs.push_back(add(vincla_header::STAMINA_ORB, i));
    }
    // What the player has beyond the maximum lies over the full ones.
    for (int i = 0; i < count; ++i) {
        m_orbs.push_back(add(vincla_header::STAMINA_ORB_OVER, i));
    }
}

void HeaderMenuStamina::show(const UserDataObject& user) {
    const int maximum = m_stamina.maximum;
    m_stamina = (user.*m_pool->stamina)();
    if (m_orbLayer && m_stamina.maximum != maximum) {
        addOrbs();
    }
    // Makes update see a change and write the number again even if the current stamina is the
    // same; a new maximum or new orbs need that.
    m_current = -1;
    update(0);
}

void HeaderMenuStamina::update(float) {
    if (const int current = m_stamina.current(); current != m_current) {
        m_current = current;
        showNumber(current);
    }
    if (m_gauge) {
        showGauges(m_current);
    }
    showTime(m_stamina.isMax() ? 0 : m_stamina.secondsToNextHeal());
}

void HeaderMenuStamina::showNumber(int current) {
    // Written first, because its width decides where the current number ends. With a rectangle
    // from 100 to 160 and a maximum 20 wide, both labels for the current number end at 140.
    m_maximumLabel->setString("/" + std::to_string(m_stamina.maximum));
    const engine::Size beside = m_maximumLabel->getContentSize();
    const Rect rect = m_pool->number.getRect();
    // A pool limit of 0 means twice the maximum: with a maximum of 5, a stamina of 10 shows the
    // limit label, 6 to 9 are yellow and 5 or less is white. The check for above 0 keeps 0 of 0
    // from counting as the limit.
    const int limit = m_pool->limit ? m_pool->limit : 2 * m_stamina.maximum;
    const bool isLimit = limit > 0 && current == limit;
    m_currentLabel->setVisible(!isLimit);
    m_limitLabel->setVisible(isLimit);
    if (isLimit) {
        m_limitLabel->setAlignment({}, {});
        m_limitLabel->setString(std::to_string(current));
        m_limitLabel->setAnchorPoint({1, 0.2f});
        m_limitLabel->setPosition({rect.maxX() - beside.width, rect.maxY() - beside.height});
    } else {
        m_currentLabel->setColor(current > m_stamina.maximum ? kYellow
                                                             : RZLabelAtlas::FONT_COLOR_WHITE);
        m_currentLabel->setString(std::to_string(current));
        m_currentLabel->setAlignment({rect.x - beside.width, rect.y, rect.width, rect.height},
                                     RZLabelAtlas::FONT_ALIGNMENT_RIGHT);
    }
    for (size_t i = 0; i < m_orbs.size(); ++i) {
        // m_orbs holds the full orbs first and then those beyond: with 5 places and 7 stamina, the
        // 5 full ones and the first 2 beyond are seen. cmp_less compares size_t with int by value,
        // so a negative number hides them all.
        m_orbs[i]->setVisible(std::cmp_less(i, current));
    }
}

void HeaderMenuStamina::showGauges(int current) {
    constexpr float kStep = 4;
    const float target =
        m_stamina.maximum > 0
            ? std::min(static_cast<float>(current) * 100 / static_cast<float>(m_stamina.maximum),
                       200.0f)
            : 0;
    // The first call jumps to the target; later ones move at most 4 at a time, so going from 50 to
    // 75 takes seven calls.
    m_percentage =
        m_isGliding ? std::clamp(target, m_percentage - kStep, m_percentage + kStep) : target;
    m_isGliding = true;
    // What is beyond the maximum of the normal stamina can be many times that.
    const float over = m_percentage <= 100 ? 0 : m_pool->limit ? 100 : m_percentage - 100;
    // At 150 percent the main gauge is full and the other two stand at 50, or at 100 for a pool
    // with a fixed limit.
    m_gauge->setPercentage(std::min(m_percentage, 100.0f));
    m_overGaugeBase->setPercentage(over);
    m_overGauge->setPercentage(over);
}

void HeaderMenuStamina::showTime(int seconds) {
    // update asks every frame, but the text is made again only when the second changes.
    if (seconds == m_seconds) {
        return;
    }
    m_seconds = seconds;
    m_timeCaption->setVisible(seconds > 0);
    m_timeLabel->setVisible(seconds > 0);
    // Minutes aren't split into hours: 125 seconds give 02:05 and 3661 give 61:01.
    m_timeLabel->setString(formatText("%02d:%02d", seconds / 60, seconds % 60));
}

void HeaderMenuStamina::setHealButtonVisible(bool isVisible) {
    if (m_healButton) {
        m_healButton->setVisible(isVisible);
    }
}

bool HeaderMenuStamina::isHealButtonVisible() const {
    return m_healButton && m_healButton->isVisible();
}

void HeaderMenuStamina::setHealButtonAction() {
    if (m_healButton) {
        // Just the push animation; HeaderMenu decides what the tap does and calls this once its
        // action has taken it.
        UIAnimation::buttonPushAction(m_healButton);
    }
}
