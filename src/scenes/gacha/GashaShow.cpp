#include "scenes/gacha/GashaShow.h"

#include <algorithm>
#include <set>

#include "engine/ColorLayer.h"
#include "engine/actions/Combinations.h"
#include "engine/actions/InstantActions.h"
#include "engine/actions/IntervalActions.h"
#include "scenes/gacha/GashaDrops.h"
#include "scenes/gacha/GashaPosters.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/NewCharacterLayer.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/TouchPriority.h"

namespace {

constexpr size_t kMany = 10;

GashaSplendour splendourOf(GashaType type, const Drawn& drawn) {
    const bool isForJewels =
        type == GashaType::Rare || type == GashaType::SuperJewel || type == GashaType::Festival;
    if (isForJewels && drawn.isMany()) {
        return GashaSplendour::TenRare;
    }
    return type == GashaType::Rare || type == GashaType::Ticket ? GashaSplendour::Rare
                                                                : GashaSplendour::Plain;
}

}  // namespace

GashaShow* GashaShow::create(const Options& options) {
    return engine::make<GashaShow>(options);
}

bool GashaShow::init(const Options& options) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_drawn = options.drawn;
    m_type = options.type;
    m_pointPrice = options.pointPrice;
    m_resources = &options.resources;
    m_showDetail = options.showDetail;
    m_finished = options.finished;
    m_splendour = splendourOf(m_type, *m_drawn);
    setTouchPriority(TouchPriority::ABOVE_ALL);
    addChild(engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}), -30);
    m_stage = Node::create();
    addChild(m_stage);
    if (m_drawn->characters.empty()) {
        scheduleOnce(&GashaShow::finishLater, 0);
        return true;
    }
    load();
    GashaPull* pull = GashaPull::create(m_splendour, m_drawn->omens, [this] { fall(); });
    pull->setTouchPriority(TouchPriority::ABOVE_ALL - 1);
    m_stage->addChild(pull);
    return true;
}

void GashaShow::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
}

size_t GashaShow::countAsked() const {
    return isOfTen() ? std::min(m_drawn->characters.size(), kMany) : m_drawn->characters.size();
}

// ---- pictures of the characters, behind the show ------------------------------------------------

void GashaShow::load() {
    std::set<int64_t> ids;
    for (const Drawn::One& one : m_drawn->characters) {
        ids.insert(one.character->getActualCharacterId());
    }
    m_download = ResourceUpdateLayer::create(RESOURCE_CHARACTERS, {ids.begin(), ids.end()},
                                             [this, ids] {
                                                 m_download = nullptr;
                                                 for (const int64_t id : ids) {
                                                     m_resources->add(RESOURCE_CHARACTERS, id);
                                                 }
                                                 m_resources->load({this, &GashaShow::loaded});
                                             },
                                             {.isHidden = true, .isMultiThread = true});
    addChild(m_download, 100);
}

void GashaShow::loaded() {
    m_isLoaded = true;
    if (std::exchange(m_isWaiting, false)) {
        present();
    }
}

void GashaShow::waitForPictures() {
    if (m_isLoaded) {
        present();
        return;
    }
    m_isWaiting = true;
    if (m_download) {
        m_download->showDownloadLayer();
    }
}

// ---- what falls ---------------------------------------------------------------------------------

void GashaShow::fall() {
    m_stage->removeAllChildren();
    if (isOfTen()) {
        breakWall(0);
        return;
    }
    if (RZSSPlayer* wall = GashaPosters::createCrash(m_splendour == GashaSplendour::Rare)) {
        m_stage->addChild(wall);
    }
    if (m_drawn->isList()) {
        constexpr float kWallTime = 3;
        m_stage->runAction(
            engine::Sequence::create({engine::Delay::create(kWallTime),
                                      engine::Call::create([this] { waitForPictures(); })}));
    } else {
        dropPosters(0, false);
    }
}

// Each of the ten comes through a wall of his own.
void GashaShow::breakWall(size_t index) {
    m_stage->removeAllChildren();
    if (index >= countAsked()) {
        waitForPictures();
        return;
    }
    const Drawn::One& one = at(index);
    RZSSPlayer* wall = GashaPosters::createWall(one, index, index + 1 == countAsked());
    if (wall) {
        m_stage->addChild(wall);
    }
    if (RZSSPlayer* poster = GashaPosters::createOfTen(one)) {
        m_stage->addChild(poster);
    }
    playToEnd(wall, [this, index](engine::Node*) {
        // Not while the player is still being drawn.
        m_stage->runAction(engine::Sequence::create(
            {engine::Delay::create(0),
             engine::Call::create([this, index] { breakWall(index + 1); })}));
    });
}

void GashaShow::dropPosters(size_t first, bool areGifts) {
    constexpr float kInterval = 0.3f;
    const size_t count = m_drawn->characters.size();
    SoundManager::playSE(count > 1 ? "se_movie_gacha_bira_long.ogg"
                                   : "se_movie_gacha_bira_solo.ogg");
    const auto ended = [this, first, areGifts] {
        m_stage->removeAllChildren();
        areGifts ? presentOne(first) : waitForPictures();
    };
    for (size_t i = first; i < count; ++i) {
        using Fall = GashaPosters::Fall;
        const bool isLast = i + 1 == count;
        const Fall how = areGifts || (isLast && count > 1) ? Fall::Last
                         : i == 0                          ? Fall::Near
                                                           : Fall(std::rand() % 3);
        const float x =
            i == first ? 0 : static_cast<float>(std::rand() % static_cast<int>(count) * 30 - 130);
        const float delay = areGifts ? 0 : static_cast<float>(i + 1) * kInterval;
        m_stage->runAction(engine::Sequence::create(
            {engine::Delay::create(delay), engine::Call::create([=, this] {
                 RZSSPlayer* poster = GashaPosters::create(at(i), how);
                 if (poster) {
                     poster->setPosition({x, 0});
                     m_stage->addChild(poster);
                 }
                 if (isLast) {
                     playToEnd(poster, [this, ended](engine::Node*) {
                         m_stage->runAction(engine::Sequence::create(
                             {engine::Delay::create(0), engine::Call::create(ended)}));
                     });
                 }
             })}));
    }
}

// ---- the characters -----------------------------------------------------------------------------

void GashaShow::present() {
    m_stage->removeAllChildren();
    const bool isLargeAlone =
        isOfTen() || (m_drawn->characters.size() == 1 && at(0).character->isNormalCharacter());
    if (isLargeAlone && !m_drawn->isList()) {
        presentOne(0);
    } else if (m_drawn->isList() || m_drawn->isMany()) {
        m_stage->addChild(GashaDrops::create(
            {.drawn = m_drawn,
             .pointPrice = m_pointPrice,
             .presentNew =
                 [this](size_t index, std::function<void()> then) {
                     auto* layer = NewCharacterLayer::create(
                         {.character = *at(index).character, .appearance = at(index).appearance},
                         [this, index, then] {
                             removeChildByTag(0);
                             m_showDetail(*at(index).character, then);
                         });
                     layer->setTouchPriority(TouchPriority::ABOVE_ALL - 2);
                     addChild(layer, 1);
                     layer->setTag(0);
                 },
             .finished = [this] { finish(); }}));
    } else {
        // Whoever gets a thing reads what it is for.
        m_showDetail(*at(0).character, [this] { finish(); });
    }
}

void GashaShow::presentOne(size_t index) {
    const Drawn::One& one = at(index);
    auto* layer = NewCharacterLayer::create({.character = *one.character,
                                             .appearance = one.appearance,
                                             .isOfMany = isOfTen() && index < countAsked()},
                                            [this, index] { presented(index); });
    layer->setTouchPriority(TouchPriority::ABOVE_ALL - 2);
    if (isOfTen() && index < countAsked()) {
        if (one.appearance.sign.empty() && !one.isNew) {
            layer->enableSkipGetCharacterAnimation();
        }
        layer->addNumberOfGotCharacter(static_cast<int>(index) + 1, static_cast<int>(countAsked()));
    }
    if (m_drawn->coinsForEach > 0) {
        layer->addGetGashaCoin(m_drawn->coinType, m_drawn->coinsForEach);
    }
    m_stage->addChild(layer);
}

void GashaShow::presented(size_t index) {
    m_stage->removeAllChildren();
    const auto goOn = [this, next = index + 1] {
        if (next >= m_drawn->characters.size()) {
            finish();
        } else if (isOfTen() && next == countAsked()) {
            dropPosters(next, true);
        } else {
            presentOne(next);
        }
    };
    // Only a single one is looked at in any case.
    if (at(index).isNew || !m_drawn->isMany()) {
        m_showDetail(*at(index).character, goOn);
    } else {
        goOn();
    }
}

void GashaShow::finish() {
    const auto finished = std::exchange(m_finished, nullptr);
    if (finished) {
        removeFromParent();
        finished();
    }
}
