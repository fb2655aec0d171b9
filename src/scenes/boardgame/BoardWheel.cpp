#include "scenes/boardgame/BoardWheel.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/boardgame/BoardFilms.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

namespace {

constexpr engine::Point kPlace{279, 41};
constexpr engine::Size kFace{80, 80};

}  // namespace

BoardWheel* BoardWheel::create(std::function<void()> pressed) {
    return engine::make<BoardWheel>(std::move(pressed));
}

bool BoardWheel::init(std::function<void()> pressed) {
    engine::Sprite* const face = engine::Sprite::create();
    face->setContentSize(kFace);
    m_wheel = RZSSPlayer::create("mapgame_windpin_roulette_anim.ssd", 0);
    if (m_wheel) {
        m_wheel->stop();
        m_wheel->setPosition({kFace.width / 2, kFace.height / 2});
        face->addChild(m_wheel);
    }
    RZMenuItemSprite* const item = RZMenuItemSprite::create(face);
    item->enableTapAnimation();
    item->setCallback([this, pressed = std::move(pressed)] {
        if (m_isFree) {
            pressed();
        }
    });
    item->setPosition(kPlace);
    addChild(UtilityForLayout::packageCommonButton(item, TouchPriority::TITLE));
    m_shine = RZSSPlayer::create("mapgame_windpin_tapenable_anim.ssd", 0);
    if (m_shine) {
        addChild(m_shine, 1);
    }
    setFree(false);
    return true;
}

void BoardWheel::setFree(bool isFree) {
    m_isFree = isFree;
    if (m_shine) {
        m_shine->setVisible(isFree);
    }
}

void BoardWheel::roll(int number, std::function<void()> done) {
    const auto frameOf = [this](const std::string& mark) {
        return m_wheel ? m_wheel->getFrameNoOfTag(mark) : -1;
    };
    const int stop = frameOf(formatText("roulette_stop_%d", number));
    const std::string end = formatText("roulette_stop_end_%d", number);
    if (stop < 0 || frameOf(end) < 0 || frameOf("roulette_jump") < 0) {
        done();
        return;
    }
    m_wheel->setCallbackWithTag("roulette_jump",
                                [this, stop](Node*) { m_wheel->setFrameNo(stop); });
    m_wheel->setCallbackWithTag(
        end, [this, number, done = std::move(done)](Node*) { stopAt(number, done); });
    m_wheel->play();
}

// The wheel rests with the number in sight, and starts from there the next time.
void BoardWheel::stopAt(int number, const std::function<void()>& done) {
    const std::function<void()> next = done;
    m_wheel->pause();
    const int start = m_wheel->getFrameNoOfTag(formatText("roulette_start_%d", number));
    if (start >= 0) {
        m_wheel->setFrameNo(start);
    }
    next();
}

void BoardWheel::rollByCard(int number, std::function<void()> done) {
    BoardFilms::play(this, "mapgame_cardaction_steeringwheel.ssd", kPlace, std::move(done),
                     {{"mapgame_cardaction_steeringwheel_num_dummy.png",
                       formatText("mapgame_cardaction_steeringwheel_num_%d.png", number)}});
}

void BoardWheel::failCard(std::function<void()> done) {
    BoardFilms::play(this, "mapgame_cardaction_steeringwheel_failed_l.ssd", kPlace,
                     std::move(done));
}
