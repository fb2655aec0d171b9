/*
 * Plays the show of one draw as a chain of stages, each started by the end of the one before: the
 * pull, the falling walls and posters, the wait for pictures, the characters, the end. Loading
 * begins with the pull and runs beside it, and loaded() and waitForPictures() meet through two
 * flags. The stages put their nodes on m_stage and empty it for their successor, while what must
 * outlast a stage hangs on the show itself. All stages read the same m_drawn, in which gifts
 * follow the characters that were asked for.
 */
#include "scenes/gacha/GashaShow.h"

#include <algorithm>
#include <array>
#include <set>

#include "data/tutorial/TutorialProgress.h"
#include "engine/ColorLayer.h"
#include "engine/actions/IntervalActions.h"
#include "resources/ContentResources.h"
#include "resources/ResourceController.h"
#include "scenes/gacha/GashaDrops.h"
#include "scenes/gacha/GashaPosters.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/RZSSUserDataManager.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/NewCharacterLayer.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/BackKeyNotAvailableToastDisplay.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"

namespace {

// The order of the tests matters: a Rare draw of many is TenRare, a single one Rare. A single
// SuperJewel or Festival draw is Plain, and a Ticket stays Rare however many it brings.
GashaSplendour splendourOf(GashaType type, const Drawn& drawn) {
    const bool isForJewels =
        type == GashaType::Rare || type == GashaType::SuperJewel || type == GashaType::Festival;
    if (isForJewels && drawn.isMany()) {
        return GashaSplendour::TenRare;
    }
    return type == GashaType::Rare || type == GashaType::Ticket ? GashaSplendour::Rare
                                                                : GashaSplendour::Plain;
}

// Boxes open with a sound, but for those whose film has its own.
void letSound(RZSSPlayer& poster, const CharacterDataLite& character) {
    static constexpr std::array kSilent{17, 18, 22};  // data types
    if (character.isNormalCharacter() ||
        std::ranges::count(kSilent, character.getCharacterDataType()) > 0) {
        return;
    }
    constexpr std::string_view kSound = "se_movie_treasurebox_open";
    // The name parsed from a mark serves as the tag at which the film calls back, so the sound
    // starts at the mark and not when the poster appears.
    for (const std::string& mark : poster.getAllUserDataHeadingString("se")) {
        // A mark that names this sound plays it by itself.
        if (mark.find(kSound) == std::string::npos) {
            poster.setCallbackWithTag(RZSSPlayerCommand::parse(mark).name, [=](engine::Node*) {
                SoundManager::playSE(std::string(kSound) + ".ogg");
            });
        }
    }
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
    // Just the address is kept, so the caller's holder has to outlive the show.
    m_resources = &options.resources;
    m_showDetail = options.showDetail;
    m_finished = options.finished;
    m_splendour = splendourOf(m_type, *m_drawn);
    setTouchPriority(TouchPriority::ABOVE_ALL);
    addChild(engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}), -30);
    m_stage = Node::create();
    addChild(m_stage);
    // Without characters at(0) would read past the end, so no stage is begun. The end is left to
    // the scheduler, because finish() removes the show and calls the owner, who is still inside
    // create() here.
    if (m_drawn->characters.empty()) {
        scheduleOnce(&GashaShow::finishLater, 0);
        return true;
    }
    // Started before the pull is built, so that the download uses the time the player spends on
    // it. It needs m_drawn and m_resources, which are set above.
    load();
    GashaPull* pull = GashaPull::create(m_splendour, m_drawn->omens, [this] { fall(); });
    pull->setTouchPriority(TouchPriority::ABOVE_ALL - 1);
    m_stage->addChild(pull);
    return true;
}

// The back key doesn't cut the show short: the press is answered with a toast and marked as done.
void GashaShow::keyBackClicked() {
    BackKeyNotAvailableToastDisplay::getInstance()->show();
    BackKeyExecuteStatus::instance()->setIsDone(true);
}

size_t GashaShow::countAsked() const {
    // With 11 characters and a count of 10 this gives 10, and the eleventh is a gift; with 7 and a
    // count of 10 it gives 7. A negative count is raised to 0 first, as it would turn into a huge
    // size_t. Outside a draw of ten the whole list counts as asked for.
    const size_t count = m_drawn->characters.size();
    return isOfTen() ? std::min(count, static_cast<size_t>(std::max(m_drawn->count, 0))) : count;
}

// ---- pictures of the characters, behind the show ------------------------------------------------

void GashaShow::load() {
    // A set, since a draw can bring the same character twice and one download is enough.
    std::set<int64_t> ids;
    for (const Drawn::One& one : m_drawn->characters) {
        ids.insert(one.character->getActualCharacterId());
    }
    std::vector<int64_t> contents(ids.begin(), ids.end());
    // A new player's device has no faces and voices yet; his crew is made of these characters.
    const bool isNewPlayer = TutorialProgress::isInTutorial();
    // The additions go into contents alone. The ids stay as they are, so downloaded() below adds
    // just the drawn characters to m_resources.
    if (isNewPlayer) {
        ContentResources::addFacesAndVoices(contents);
    }
    const auto downloaded = [this, ids, isNewPlayer] {
        // Cleared first, because waitForPictures() takes a set pointer as a download still
        // running.
        m_download = nullptr;
        if (isNewPlayer) {
            ResourceController::getInstance().holdFacesAndVoices();
        }
        for (const int64_t id : ids) {
            m_resources->add(RESOURCE_CHARACTERS, id);
        }
        m_resources->load({this, &GashaShow::loaded});
    };
    m_download = ResourceUpdateLayer::create(
        isNewPlayer ? RESOURCE_CHARACTERS_WITH_VOICE : RESOURCE_CHARACTERS, contents, downloaded,
        {.isHidden = true, .isMultiThread = true});
    addChild(m_download, 100);
}

void GashaShow::loaded() {
    // Whichever comes last, the pictures or the end of the falling, calls present(). Resetting
    // m_isWaiting in the same step keeps a later call from presenting again.
    m_isLoaded = true;
    if (std::exchange(m_isWaiting, false)) {
        present();
    }
}

void GashaShow::waitForPictures() {
    // The download has been hidden so far; it is brought into view when the show has caught up
    // with it. Once it is over and the pictures are merely being loaded, m_download is null and
    // the stage just waits.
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
    // Takes the pull off, then chooses one of three ways: a wall for each of ten, a wall alone for
    // a list, or a wall with posters falling at the same time. A wall that can't be created is
    // left out and holds nothing up.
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
        // A timer and not the film's end moves a list on, so this works without a wall too.
        after(m_stage, kWallTime, [this] { waitForPictures(); });
    } else {
        dropPosters(0, false);
    }
}

// Each of the ten comes through a wall of his own.
void GashaShow::breakWall(size_t index) {
    if (index == 0) {
        m_stage->removeAllChildren();  // from then on posters stay behind the next wall
    }
    // Reached after the last wall, and at once if nothing was asked for.
    if (index >= countAsked()) {
        waitForPictures();
        return;
    }
    // With 10 asked for out of 11 characters, index 9 is the last; the gift at index 10 gets its
    // poster later from dropPosters().
    const bool isLast = index + 1 == countAsked();
    const Drawn::One& one = at(index);
    RZSSPlayer* wall = GashaPosters::createWall(one, index, isLast);
    if (wall) {
        m_stage->addChild(wall);
    }
    if (RZSSPlayer* poster = GashaPosters::createOfTen(one)) {
        m_stage->addChild(poster);
    }
    const auto goOn = [this, index](float seconds) {
        after(m_stage, seconds, [this, index] { breakWall(index + 1); });
    };
    // The last wall gets a fixed three seconds. Without a wall the other branch runs, where a
    // missing film counts as ended, so the chain doesn't break.
    if (isLast && wall) {
        constexpr float kLastWall = 3;
        goOn(kLastWall);
    } else {
        // With a frame's pause: at its end the wall's film is still being drawn.
        playToEnd(wall, [goOn](engine::Node*) { goOn(0); });
    }
}

void GashaShow::dropPosters(size_t first, bool areGifts) {
    constexpr float kInterval = 0.3f;
    // Serves two stages: all posters of a draw that isn't of ten, with first at 0, and the gifts
    // after ten, with first at countAsked(). Usual posters follow each other, at 0.3 s, 0.6 s, 0.9
    // s and so on; gifts fall together and without this sound.
    const size_t count = m_drawn->characters.size();
    if (!areGifts) {
        SoundManager::playSE(count > 1 ? "se_movie_gacha_bira_long.ogg"
                                       : "se_movie_gacha_bira_solo.ogg");
    }
    const auto ended = [this, first, areGifts] {
        m_stage->removeAllChildren();
        areGifts ? presentOne(first) : waitForPictures();
    };
    for (size_t i = first; i < count; ++i) {
        using Fall = GashaPosters::Fall;
        const bool isLast = i + 1 == count;
        // Of five posters the first falls Near, the next three at random and the fifth as Last. A
        // single one is both first and last and falls Near, which is why count is tested.
        const Fall how = areGifts || (isLast && count > 1) ? Fall::Last
                         : i == 0                          ? Fall::Near
                                                           : Fall(std::rand() % 3);
        // The first poster falls in the middle, the others at random steps of 30: with ten
        // characters from -130 to 140, with five from -130 to -10.
        const float x =
            i == first ? 0 : static_cast<float>(std::rand() % static_cast<int>(count) * 30 - 130);
        const float delay = areGifts ? 0 : static_cast<float>(i + 1) * kInterval;
        after(m_stage, delay, [=, this] {
            RZSSPlayer* poster = GashaPosters::create(at(i), how);
            if (poster) {
                poster->setPosition({x, 0});
                m_stage->addChild(poster);
                letSound(*poster, *at(i).character);
            }
            // The last poster alone carries the show on. It may be null here, which both ways take
            // as a film that has ended.
            if (isLast) {
                // ended() empties the stage and with it this poster, so it has to wait until the
                // poster's own callback is over.
                const auto later = [this, ended](engine::Node*) { after(m_stage, 0, ended); };
                areGifts ? playCutIn(poster, i, later) : playToEnd(poster, later);
            }
        });
    }
}

// The last of the gifts may come with a film between his poster and his picture.
void GashaShow::playCutIn(RZSSPlayer* poster, size_t index, const LTSSPlayer::Callback& ended) {
    constexpr const char* kMark = "lastcutin_start";
    // The film is made only if the poster has the mark that starts it. Without the mark it would
    // stay suspended, its end would never come and the show would stand still.
    const bool isSpecial = at(index).appearance.animation == GashaPosters::SPECIAL_APPEARANCE;
    RZSSPlayer* const film = isSpecial && poster && poster->getFrameNoOfTag(kMark) >= 0
                                 ? RZSSPlayer::create("gasha_effect_lastcutin_cutin.ssd", 1)
                                 : nullptr;
    if (!film) {
        playToEnd(poster, ended);
        return;
    }
    film->setPosition(UtilityForKorvel::getGameWindowCenter());
    film->setSuspend(true);
    m_stage->addChild(film, 1);
    // The film waits suspended on the stage until the poster reaches the mark. From then on the
    // end of the film, not that of the poster, leads on.
    poster->setCallbackWithTag(kMark, [film](engine::Node*) { film->setSuspend(false); });
    film->setCallbackForEndOfAnimation(ended);
}

// ---- the characters -----------------------------------------------------------------------------

void GashaShow::present() {
    m_stage->removeAllChildren();
    if (isOfTen() && !m_drawn->isList()) {
        // Begins fully transparent and fades in. It is a child of the show and not of the stage,
        // so it stays while the stage is emptied; presented() fades it out before the gifts.
        m_ground = engine::ColorLayer::create(engine::Color4{255, 0, 0, 0});
        m_ground->runAction(engine::FadeIn::create(UIAnimation::DEFAULT_DURATION));
        addChild(m_ground, -1);
    }
    // Ten, or one normal character, are presented as large pictures. Lists and other draws of many
    // go to GashaDrops, and what remains, such as a single thing, goes straight to its details.
    const bool isLargeAlone =
        isOfTen() || (m_drawn->characters.size() == 1 && at(0).character->isNormalCharacter());
    if (isLargeAlone && !m_drawn->isList()) {
        presentOne(0);
    } else if (m_drawn->isList() || m_drawn->isMany()) {
        // Lets GashaDrops have a character shown large and then in detail. The picture is off
        // before the details open, and "then" gives control back to GashaDrops.
        const auto presentNew = [this](size_t index, const std::function<void()>& then) {
            putPictureOn(index, [this, index, then] {
                takePictureOff();
                m_showDetail(*at(index).character, then);
            });
        };
        m_stage->addChild(GashaDrops::create({.drawn = m_drawn,
                                              .pointPrice = m_pointPrice,
                                              .presentNew = presentNew,
                                              .finished = [this] { finish(); }}));
    } else {
        // Whoever gets a thing reads what it is for.
        m_showDetail(*at(0).character, [this] { finish(); });
    }
}

// One link of a chain: closing the picture leads to presented(), which goes to the next index or
// ends. The index must lie within the list, as at() doesn't check it.
void GashaShow::presentOne(size_t index) {
    putPictureOn(index, [this, index] { presented(index); });
}

void GashaShow::putPictureOn(size_t index, std::function<void()> closed) {
    const Drawn::One& one = at(index);
    const bool isOfMany = isOfTen() && index < countAsked();
    m_picture = NewCharacterLayer::create(
        {.character = *one.character, .appearance = one.appearance, .isOfMany = isOfMany},
        std::move(closed));
    m_picture->setTouchPriority(TouchPriority::ABOVE_ALL - 2);
    if (isOfMany) {
        // A character who is new or has a sign keeps his full animation; the others of the ten can
        // be skipped.
        if (one.appearance.sign.empty() && !one.isNew) {
            m_picture->enableSkipGetCharacterAnimation();
        }
        m_picture->addNumberOfGotCharacter(static_cast<int>(index) + 1,
                                           static_cast<int>(countAsked()));
    }
    // After the counter, above which the coins stand if there is one.
    if (m_drawn->coinsForEach > 0) {
        m_picture->addGetGashaCoin(m_drawn->coinType, m_drawn->coinsForEach);
    }
    m_stage->addChild(m_picture, 1);
}

// Stops his voice as well, which mustn't run on into that of the next character.
void GashaShow::takePictureOff() {
    // May be called only while a picture is on.
    m_picture->stopVoice();
    std::exchange(m_picture, nullptr)->removeFromParent();
}

void GashaShow::presented(size_t index) {
    takePictureOff();
    // The next step is kept as a function because it may have to wait until the player closes the
    // details.
    const auto goOn = [this, next = index + 1] {
        if (next >= m_drawn->characters.size()) {
            finish();
        } else if (isOfTen() && next == countAsked()) {
            // With 10 asked for and 11 characters, next is 10 after the tenth picture: the ground
            // fades, and a second later the gift's poster falls, which leads to presentOne(10).
            // After that next is 11 and the show ends. Later gifts don't come by here again, as
            // next has passed the mark.
            if (m_ground) {
                std::exchange(m_ground, nullptr)
                    ->runAction(engine::FadeOut::create(UIAnimation::DEFAULT_DURATION));
            }
            constexpr float kPause = 1;
            after(m_stage, kPause, [this, next] { dropPosters(next, true); });
        } else {
            presentOne(next);
        }
    };
    // A single one is looked at in any case, and so is the last. What the festival gives only waits
    // in a stock.
    const bool isLast = index + 1 == m_drawn->characters.size();
    if (m_type != GashaType::Festival && (at(index).isNew || isLast || !m_drawn->isMany())) {
        m_showDetail(*at(index).character, goOn);
    } else {
        goOn();
    }
}

void GashaShow::finish() {
    // The callback is taken out first, so a second call does nothing. It is held in a local
    // because removal may destroy the show, after which no member may be touched.
    const auto finished = std::exchange(m_finished, nullptr);
    if (finished) {
        removeFromParent();
        finished();
    }
}
