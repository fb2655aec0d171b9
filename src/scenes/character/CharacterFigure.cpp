/*
 * Shows one character as a painted figure or a still picture and lays a movie over it on request.
 * Both kinds of movie go through play(), which replaces m_movie; update() then looks at the
 * movie's status each frame, hides the figure once it is playing, and at its end removes the movie
 * and lets the character speak. m_movie doubles as the sign that something is playing. The figure
 * is m_painted if that could be made, otherwise m_still, so code that handles the figure has to
 * deal with either.
 */
#include "scenes/character/CharacterFigure.h"

#include <utility>

#include "data/character/CharacterVoices.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/character/MstImmersiveIllustModel.h"
#include "db/models/user/UserCharacterSelectIllustModel.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/ShownIllust.h"
#include "ui/layout/characterdetail.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZManaSprite.h"

using UserIllusts = UserCharacterSelectIllustModel;

namespace {

constexpr int kMovieDepth = 1;
constexpr int kCopyrightDepth = 2;
const engine::Point kPlace = rzlayout::characterdetail::CHARACTER_ICON_BIG.getCenterPoint();

}  // namespace

CharacterFigure* CharacterFigure::create(const CharacterDataDetail& character) {
    return engine::make<CharacterFigure>(character);
}

int CharacterFigure::getPictureId(const CharacterDataDetail& character) {
    // A versus form is drawn with the picture of its parent character.
    if (character.isVersusForm()) {
        return MstCharacterModel::getParentVersusCharacterId(character.characterId);
    }
    const int id = character.getActualCharacterId();
    // The actual id counts only if a master record exists for it; otherwise the character's own id
    // is used.
    return MstCharacterModel::createModel(id) ? id : character.characterId;
}

bool CharacterFigure::init(const CharacterDataDetail& character) {
    m_character = character;
    m_pictureId = getPictureId(character);
    if (character.hasImmersiveIllust) {
        m_copyrightFile = MstImmersiveIllustModel::getImmersiveCharacterCopyrightFileName(
            m_pictureId, character.immersiveIllustCharacterIds);
    }
    addFigure();
    scheduleUpdate();
    return Node::init();
}

// ---- the figure ---------------------------------------------------------------------------------

void CharacterFigure::addFigure() {
    using namespace UtilityForCharacter;
    const int64_t illust = getShownIllust(m_character);
    // m_pictureId must be set before this. When no painted figure comes back, a still is made
    // instead: the chosen illustration if its id is above 0, else the large or the ordinary
    // picture.
    m_painted = createPaintedFigure(m_pictureId, illust, m_character.effectPencilStep);
    if (!m_painted) {
        m_still = illust > 0 ? createImmersiveDekaCharacterEntireSprite(m_pictureId, illust)
                  : isDekaCharacter(m_pictureId) ? createDekaCharacterEntireSprite(m_pictureId)
                                                 : createCharacterEntireSprite(m_pictureId);
    }
    UtilityForKorvel::addChildAt(this, m_painted ? static_cast<Node*>(m_painted) : m_still, kPlace);
}

void CharacterFigure::showFigure(bool isShown) {
    if (m_painted) {
        m_painted->setSuspend(!isShown);
    } else {
        m_still->setVisible(isShown);
    }
}

CharacterFigure::Place CharacterFigure::getIllustPlace() const {
    const auto& illusts = m_character.immersiveIllustCharacterIds;
    // Keeps the result usable without any illustrations: an index of -1 becomes 0 and an empty
    // list counts as 1, which gives {0, 1}.
    return {std::max(UserIllusts::getSelectIllustIndex(m_character.userCharacterId, illusts), 0),
            std::max(static_cast<int>(illusts.size()), 1)};
}

CharacterFigure::Place CharacterFigure::showNextIllust() {
    // The choice has to move on before addFigure(), which asks again for the illustration to show.
    const auto next = UserIllusts::autoSelectNextCharacterIllust(
        m_character.userCharacterId, m_character.immersiveIllustCharacterIds);
    constexpr float kSeconds = 0.1f;
    // Both members are emptied before addFigure() runs. The old node fades out on its own and
    // removes itself, while a still that gives way to a painted figure leaves no stale pointer in
    // m_still.
    for (Node* old : {static_cast<Node*>(std::exchange(m_painted, nullptr)),
                      static_cast<Node*>(std::exchange(m_still, nullptr))}) {
        if (old) {
            UIAnimation::fadeOutAll(old, engine::Call::create([old] { old->removeFromParent(); }),
                                    kSeconds);
        }
    }
    addFigure();
    UIAnimation::fadeInAll(m_painted ? static_cast<Node*>(m_painted) : m_still, nullptr, kSeconds);
    return {next.index, next.count};
}

std::string CharacterFigure::getIllustMovieFile() const {
    return UtilityForCharacter::getImmersiveIllustFileName(getShownIllust(m_character));
}

// ---- the movie ----------------------------------------------------------------------------------

void CharacterFigure::playMotion() {
    if (m_character.hasMotionIllust) {
        play(UtilityForCharacter::getMotionIllustFileName(m_pictureId), false);
    }
}

void CharacterFigure::playImmersive() {
    if (!m_character.hasImmersiveIllust) {
        return;
    }
    play(getIllustMovieFile(), true);
    // A second call while the line is still up adds no second one.
    if (m_movie && !m_copyrightFile.empty() && !m_copyright) {
        m_copyright = UtilityForLayout::safeCreateForCCSprite(m_copyrightFile);
        m_copyright->setAnchorPoint({1, 0});
        m_copyright->setPosition({315, 5});
        addChild(m_copyright, kCopyrightDepth);
    }
}

// With keepsFigure the figure stays until update() finds the movie playing, so there is no empty
// gap before its first picture. Without it the figure goes as soon as the movie is added. If the
// file doesn't exist, an earlier movie simply runs on.
void CharacterFigure::play(const std::string& file, bool keepsFigure) {
    if (!UtilityForFile::isExistFile(file)) {
        return;
    }
    if (m_movie) {
        std::exchange(m_movie, nullptr)->removeFromParent();
    }
    m_movie = RZManaSprite::create(file);
    if (m_movie) {
        m_movie->setAnchorPoint({0.5f, 0.5f});
        m_movie->setPosition(kPlace);
        m_movie->setScale(0.5f);
        addChild(m_movie, kMovieDepth);
        showFigure(keepsFigure);
    }
}

void CharacterFigure::update(float) {
    if (!m_movie) {
        return;
    }
    if (m_movie->getStatus() == RZManaSprite::Status::Playing) {
        showFigure(false);
    } else if (m_movie->getStatus() == RZManaSprite::Status::Ended) {
        endMovie();
        playVoice();
    }
}

void CharacterFigure::endMovie() {
    if (!m_movie) {
        return;
    }
    std::exchange(m_movie, nullptr)->removeFromParent();
    if (Node* copyright = std::exchange(m_copyright, nullptr)) {
        copyright->runAction(engine::Sequence::create(
            {engine::FadeOut::create(0.3f),
             engine::Call::create([copyright] { copyright->removeFromParent(); })}));
    }
    showFigure(true);
}

void CharacterFigure::setSeen(bool isSeen) {
    setVisible(isSeen);
    pauseMovie(!isSeen);
    // While there is a movie, the figure beneath it is left to update() and endMovie(); waking it
    // here would bring it back under the movie.
    if (m_painted && !m_movie) {
        m_painted->setSuspend(!isSeen);
    }
}

void CharacterFigure::pauseMovie(bool isPaused) {
    if (m_movie) {
        m_movie->pause(isPaused);
    }
}

void CharacterFigure::playVoice() const {
    const std::string voice = CharacterVoices(m_character).getInformationVoice();
    if (!voice.empty()) {
        SoundManager::playVOICE(voice);
    }
}
