/*
 * Picks the five figures for the home screen and shows them small in a strip and one of them
 * large. A touch or a swipe leads to change(), which sets m_current, prepares the new large figure
 * unseen, starts the rudder and the change animation, and leaves the rest to finishChange(), which
 * shows the figure and plays its voice. m_current is -1 if there are no figures; otherwise it
 * names a place with one, and showLarge() and playVoice() rely on that. Places are numbered from
 * the middle outwards, so neighbour() goes by kScreenOrder.
 */
#include "scenes/home/MyPageDeckLayer.h"

#include <algorithm>

#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterVoices.h"
#include "data/character/HomeCharacters.h"
#include "data/deck/DeckManager.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/ShownIllust.h"
#include "ui/layout/mypage.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/CCMask.h"

using engine::Point;
using engine::Rect;
using engine::Sprite;
using namespace rzlayout::mypage;

namespace {

// Later ones lie in front: the rudder turns before the figure, and the strip covers both.
enum DeckZOrder { Z_FIGURE, Z_RUDDER, Z_STRIP };

// The captain stands in the middle; this is how the places follow each other on the screen.
constexpr std::array kScreenOrder{3, 1, 0, 2, 4};

const rzlayout::Layout& layoutOf(int place) {
    static const rzlayout::Layout* const layouts[] = {&HOME_CHARA_3, &HOME_CHARA_2, &HOME_CHARA_4,
                                                      &HOME_CHARA_1, &HOME_CHARA_5};
    return *layouts[place];
}

}  // namespace

HomeFigures getHomeFigures() {
    const HomePlaces places = getHomePlaces();
    // Those that he has given away count no more.
    const bool isChosen = std::ranges::any_of(places, [](uint64_t id) {
        return id != 0 && CharacterDataFactory::createHoldCharacter(id);
    });
    const Deck& crew = DeckManager::getInstance().getActiveDeck();
    HomeFigures figures;
    for (int i = 0; i < std::ssize(figures); ++i) {
        const DeckCharacter& member = crew.getCharacterData(i);
        // One held character among the places is enough to use them all; the crew fills no gaps
        // then. With the ids {7, 0, 0, 0, 0} and 7 still held, four places stay empty. If none is
        // held, all five come from the crew.
        const uint64_t id = isChosen ? places[i] : member ? member->userCharacterId : 0;
        // The whole character: of one with two forms a crew holds only one.
        figures[i] = id ? DeckCharacter(CharacterDataFactory::createHoldCharacter(id)) : nullptr;
    }
    return figures;
}

MyPageDeckLayer* MyPageDeckLayer::create(const HomeFigures& figures) {
    return engine::make<MyPageDeckLayer>(figures);
}

bool MyPageDeckLayer::init(const HomeFigures& figures) {
    if (!Layer::init()) {
        return false;
    }
    m_figures = figures;
    const auto addPlayer = [this](const rzlayout::Layout& layout, int zOrder) {
        RZSSPlayer* player = RZSSPlayer::create(layout.getFilename(), 0);
        if (player) {
            player->setPosition(layout.getCenterPoint());
            player->stop();
            addChild(player, zOrder);
        }
        return player;
    };
    m_rudder = addPlayer(HOME_RUDDER, Z_RUDDER);
    m_change = addPlayer(HOME_CHANGE_ANIME, Z_FIGURE);
    if (m_change) {
        m_change->setVisible(false);
    }
    addStrip();
    // Place 0, the middle, comes first in the search, so it is shown if it has a figure. The
    // figure appears at once and without a voice, which playVoice() adds.
    const auto first = std::ranges::find_if(m_figures, [](const auto& figure) { return !!figure; });
    if (first != m_figures.end()) {
        m_current = static_cast<int>(first - m_figures.begin());
        showLarge(true);
    }
    return true;
}

// ---- the strip ----------------------------------------------------------------------------------

void MyPageDeckLayer::addStrip() {
    Sprite* strip = UtilityForLayout::safeCreateForCCSprite(HOME_FOTTER_BG.getFilename());
    const engine::Size& size = strip->getContentSize();
    strip->setPosition({size.width / 2, size.height / 2});
    // The layouts count from a screen 320 wide; a strip of 360 sticks out 20 on each side, so its
    // figures move by 20.
    const float shift = std::max(size.width - 320, 0.0f) / 2;
    Sprite* mask = Sprite::create(HOME_FOTTER_MASK.getFilename());
    for (int place = 0; place < std::ssize(m_figures); ++place) {
        Sprite* figure = UtilityForCharacter::getWorldMapCharacterSprite(
            m_figures[place] ? m_figures[place]->characterId
                             : CharacterDataLite::BLANK_CHARACTER_ID);
        // Heights count from the strip's upper edge.
        const Point middle = layoutOf(place).getCenterPoint();
        figure->setPosition({middle.x + shift, size.height - middle.y});
        strip->addChild(figure, 2);
        const Rect box = layoutOf(place).getRect();
        // The lower part lies under the footer.
        m_touchAreas[place] =
            Rect(box.x, std::max(box.y, 0.0f), box.width, box.height + std::min(box.y, 0.0f) - 5);
    }
    if (CCMask* masked = mask ? CCMask::create(mask, strip) : nullptr) {
        masked->setPosition(HOME_FOTTER_BG.getCenterPoint());
        addChild(masked, Z_STRIP);
    }
    addChild(UtilityForLayout::createSpriteFromRZLayout(HOME_FOTTER_FRAME), Z_STRIP);
}

bool MyPageDeckLayer::checkTouchBegan(const Point& point) {
    for (int place = 0; place < std::ssize(m_figures); ++place) {
        if (m_touchAreas[place].contains(point)) {
            // An empty place or the one already shown ends the search too, but returns false, as
            // nothing changes.
            const bool isOther = m_figures[place] && place != m_current;
            if (isOther) {
                change(place, true);
            }
            return isOther;
        }
    }
    return false;
}

int MyPageDeckLayer::neighbour(int step) const {
    const int count = static_cast<int>(kScreenOrder.size());
    const auto current = std::ranges::find(kScreenOrder, m_current);
    // Without a current place the search ends past the last entry, at 5, and the remainder makes
    // that 0.
    int index = static_cast<int>(current - kScreenOrder.begin()) % count;
    for (int i = 0; i < count; ++i) {
        // Adding the count keeps the index from going below 0: from 0 with step -1 it becomes 4.
        // Empty places are passed over; after five steps it is back at the start, so a lone figure
        // is its own neighbour and change() then does nothing.
        index = (index + step + count) % count;
        if (m_figures[kScreenOrder[index]]) {
            break;
        }
    }
    return kScreenOrder[index];
}

// ---- the large one ------------------------------------------------------------------------------

MyPageDeckLayer::Picture MyPageDeckLayer::pictureOf(int place) const {
    // The place must have a figure. An immersive illustration goes before the character's own
    // large picture; the plain picture comes last and leaves isLarge false.
    const CharacterDataDetail& character = *m_figures[place];
    using namespace UtilityForCharacter;
    if (const int64_t illust = getShownIllust(character); illust > 0) {
        return {getImmersiveDekaCharacterFileNameFromImmersiveId(character.characterId, illust),
                true};
    }
    if (isDekaCharacter(character.characterId)) {
        return {getDekaCharacterEntireFilename(character.characterId), true};
    }
    return {getCharacterEntireFilename(character.characterId)};
}

void MyPageDeckLayer::showLarge(bool isPlaying) {
    if (m_large) {
        removeChild(m_large);
    }
    const CharacterDataDetail& character = *m_figures[m_current];
    RZSSPlayer* painted = createPaintedFigure(character.characterId, getShownIllust(character),
                                              character.effectPencilStep);
    m_large = painted ? static_cast<Node*>(painted)
                      : UtilityForLayout::safeCreateForCCSprite(pictureOf(m_current).fileName);
    m_large->setPosition(HOME_CENTER_CHARA.getCenterPoint());
    m_large->setVisible(isPlaying);
    addChild(m_large, Z_FIGURE);
}

void MyPageDeckLayer::change(int place, bool isClockwise) {
    if (place == m_current || !m_figures[place]) {
        return;
    }
    // Taken before m_current moves on, as the animation needs the old picture beside the new one.
    const Picture from = pictureOf(m_current);
    const Picture to = pictureOf(place);
    m_current = place;
    SoundManager::stopAllVoice();
    showLarge(false);

    const char* const files[2][2] = {
        {HOME_CHANGE_ANIME.getFilename(), HOME_CHANGE_ANIME_STOL.getFilename()},
        {HOME_CHANGE_ANIME_LTOS.getFilename(), HOME_CHANGE_ANIME_LTOL.getFilename()}};
    const std::string begin = isClockwise ? "rudder_clockwise" : "rudder_counterclockwise";
    const auto turn = [&](RZSSPlayer* player, const LTSSPlayer::Callback& end) {
        // A missing mark gives a negative frame number, so the film then starts at frame 0.
        player->specifyFrame(std::max(player->getFrameNoOfTag(begin), 0));
        player->setCallbackWithTag(begin + "_end", end);
        player->play();
    };
    if (m_rudder) {
        turn(m_rudder, [this](Node*) { m_rudder->stop(); });
    }
    // The order counts: setAnimation() loads the film that fits the two sizes, and only then can
    // its end mark be looked up. Without that mark the callback would never come and the new
    // figure would stay hidden, so finishChange() is called at once instead.
    const bool isAnimated =
        m_change &&
        m_change->setAnimation(
            files[from.isLarge][to.isLarge], 0,
            {{from.isLarge ? "mypage_chara_change_dummy_3.png" : "mypage_chara_change_dummy_1.png",
              from.fileName},
             {to.isLarge ? "mypage_chara_change_dummy_4.png" : "mypage_chara_change_dummy_2.png",
              to.fileName}}) &&
        m_change->getFrameNoOfTag(begin + "_end") >= 0;
    if (isAnimated) {
        m_change->setVisible(true);
        turn(m_change, [this](Node*) { finishChange(); });
    } else {
        finishChange();
    }
}

void MyPageDeckLayer::finishChange() {
    if (m_change) {
        m_change->stop();
        m_change->setVisible(false);
    }
    // A change begun during another has replaced m_large, so what appears here is the latest
    // figure.
    m_large->setVisible(true);
    playVoice();
}

void MyPageDeckLayer::playVoice() {
    SoundManager::stopAllVoice();
    if (m_current >= 0) {
        const std::string voice = CharacterVoices(*m_figures[m_current]).getInformationVoice();
        if (!voice.empty()) {
            SoundManager::playVOICE(voice);
        }
    }
}

void MyPageDeckLayer::onExit() {
    SoundManager::stopAllVoice();
    Layer::onExit();
}
