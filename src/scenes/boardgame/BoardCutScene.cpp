/*
 * Plays a short encounter between a captain, or ships if there is none, and a boss. One film
 * leads: its marks swap the waiting figures for attacking and damaged ones, and each frame update
 * moves the figures to where the film's parts are. A closing text, a tap or a missing main film
 * leads to finish, which ends the scene once. A pause for a lesson halts all players and holds off
 * the tap until endLesson.
 */
#include "scenes/boardgame/BoardCutScene.h"

#include <algorithm>

#include "data/character/CharacterDataFactory.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/boardgame/BoardFilms.h"
#include "text/mapgame_map_scene.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"

using engine::Point;

namespace {

constexpr Point kCutMiddle = UtilityForKorvel::getGameWindowCenter();

// Enemies look the other way, and some have a figure for that.
std::string enemyFile(const char* motion, int64_t id) {
    // The turned figure is used if its file exists, otherwise the ordinary one for the same id and
    // motion.
    const std::string turned = formatText("motion_r_%04lld_%s.ssd", id, motion);
    return UtilityForFile::isExistFile(turned) ? turned
                                               : formatText("motion_%04lld_%s.ssd", id, motion);
}

}  // namespace

BoardCutScene* BoardCutScene::create(const BoardStep& step, int64_t allyId, int lapLevel,
                                     std::function<void()> done) {
    return engine::make<BoardCutScene>(step, allyId, lapLevel, std::move(done));
}

bool BoardCutScene::init(const BoardStep& step, int64_t allyId, int lapLevel,
                         std::function<void()> done) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_done = std::move(done);
    setTouchPriority(TouchPriority::LIST - 1);
    addBlackLayer();
    m_film = RZSSPlayer::create("mapgame_encounter_result.ssd", 1);
    if (m_film) {
        m_film->setPosition(kCutMiddle);
        addChild(m_film);
    }
    const int64_t enemy = step.boss.characterId;
    // An id of 0 or less means that no captain fights, and the film of the ships plays instead.
    if (allyId > 0) {
        m_ally = addFigure(formatText("motion_%04lld_ready.ssd", allyId), 1, "captain_ready", true);
        m_allyAttack =
            addFigure(formatText("motion_%04lld_attack.ssd", allyId), 1, "attack", false);
    } else {
        m_shipsFilm =
            BoardFilms::play(this, "mapgame_encounter_result_solwyn.ssd", kCutMiddle, [] {});
    }
    // Beside a captain the enemy is seen from the start. Against ships he waits, stopped and
    // hidden, for the mark "open_chara_ssd".
    m_enemy = addFigure(enemyFile("ready", enemy), 0, "ready", allyId > 0);
    m_enemyDamage = addFigure(enemyFile("damage", enemy), 0, "damage", false);
    for (RZSSPlayer* const figure : {m_enemy, m_enemyDamage}) {
        if (figure) {
            // Mirrors the enemy. update changes only the position, so this lasts.
            figure->setScaleX(-1);
        }
    }
    addTexts(step, lapLevel);
    if (m_film) {
        m_film->setCallbackWithTag("open_chara_ssd", [this](Node*) {
            if (m_enemy) {
                m_enemy->setVisible(true);
                m_enemy->play();
            }
        });
        // The swaps go through change and remove, which accept null, so a figure whose file
        // couldn't be loaded is simply left out.
        m_film->setCallbackWithTag("change_ssd_attack",
                                   [this](Node*) { change(m_ally, m_allyAttack); });
        m_film->setCallbackWithTag("change_ssd_damage",
                                   [this](Node*) { change(m_enemy, m_enemyDamage); });
        m_film->setCallbackWithTag("enemy_hide", [this](Node*) { remove(m_enemyDamage); });
        const auto close = [this](Node*) {
            // Without the text's file finish() is called at once, and removes this.
            const engine::Ref<BoardCutScene> kept(this);
            m_closingText = BoardFilms::play(this, "mapgame_encounter_txt.ssd",
                                             kCutMiddle + Point{0, 75}, [this] { finish(); });
        };
        playToMark(m_film.get(), "open_encounter_txt", close);
    }
    scheduleUpdate();
    return true;
}

// Creates a figure and lists it with the name of the film part it follows. One not shown yet is
// also stopped, so that its motion doesn't run out unseen. Returns null, with nothing listed, if
// the player can't be created.
RZSSPlayer* BoardCutScene::addFigure(const std::string& file, int loop, const char* part,
                                     bool isShown) {
    RZSSPlayer* const player = RZSSPlayer::create(file, loop);
    if (player) {
        player->setVisible(isShown);
        if (!isShown) {
            player->stop();
        }
        player->setPosition(kCutMiddle);
        addChild(player, 2);
        m_figures.push_back({player, part});
    }
    return player;
}

void BoardCutScene::addTexts(const BoardStep& step, int lapLevel) {
    using namespace rzresource::mapgame_map_scene;
    if (lapLevel >= 1) {
        RZLabelAtlas* const lap =
            RZLabelAtlas::create(std::to_string(lapLevel), RZLabelAtlas::FONT_TYPE_MAPGAME_B_18);
        lap->setAnchorPoint({1, 0.5f});
        lap->setPosition(kCutMiddle + Point{-35, 110});
        addChild(lap, 1);
    }
    const auto enemy = CharacterDataFactory::createLiteCharacterDataFromMasterData(
        static_cast<int>(step.boss.characterId));
    // The factor appears only above 1: 300 points with 1.5 read "300 x 1.50" before the label, the
    // factor in a colour of its own.
    const std::string factor =
        step.factor > 1 ? formatText("<col=5> x %.2f <col=1>", step.factor) : "";
    addLine(std::to_string(step.points) + factor +
                BATTLE_SKIP_ANIMATION_POPUP_TRESURE_POINT_LABEL.get(),
            {-100, -51.5f}, {0, 0.5f});
    addLine(enemy ? enemy->name : "", {0, -80}, {0.5f, 0.5f});
    engine::Sprite* const tap = UtilityForLayout::safeCreateForCCSprite("boss_encount_txt_tap.png");
    tap->setPosition(kCutMiddle - Point{0, 140});
    addChild(tap, 1);
}

void BoardCutScene::addLine(const std::string& text, const Point& fromMiddle, const Point& anchor) {
    RZSlideText* const line = RZSlideText::create(
        text, {.width = 240, .height = 20, .pattern = FontCodes::FONT_PATTERN_12});
    line->setAnchorPoint(anchor);
    line->setPosition(kCutMiddle + fromMiddle);
    line->startInnerScheduler();
    addChild(line, 1);
}

// Takes the pointer by reference to clear it, so a second call does nothing. The entry in
// m_figures goes too; otherwise update and setPaused would go on using a player that may be gone.
void BoardCutScene::remove(RZSSPlayer*& figure) {
    if (figure) {
        std::erase_if(m_figures, [&](const Figure& each) { return each.player == figure; });
        figure->removeFromParent();
        figure = nullptr;
    }
}

void BoardCutScene::change(RZSSPlayer*& first, RZSSPlayer* second) {
    remove(first);
    if (second) {
        second->setVisible(true);
        // The second figure has been waiting stopped since init, so it is rewound to begin its
        // motion from the first frame.
        second->head();
        second->play();
    }
}

void BoardCutScene::setPaused(bool isPaused) {
    m_isPaused = isPaused;
    for (const Figure& figure : m_figures) {
        // Hidden figures are passed over: resuming would otherwise start one whose turn hasn't
        // come.
        if (figure.player->isVisible()) {
            isPaused ? figure.player->pause() : figure.player->play();
        }
    }
    for (RZSSPlayer* const film : {m_film.get(), m_shipsFilm.get(), m_closingText.get()}) {
        if (film) {
            isPaused ? film->pause() : film->play();
        }
    }
}

void BoardCutScene::endLesson() {
    // Cleared before going on, or the next update would pause the scene again.
    m_isLessonDue = false;
    setPaused(false);
}

void BoardCutScene::update(float) {
    constexpr int kFiguresAreSeen = 10;
    // The lesson waits until the film has reached frame 10. Without a film there is nothing to
    // wait for, and the pause comes with the first update.
    if (m_isLessonDue && !m_isPaused && (!m_film || m_film->getCurrentFrame() >= kFiguresAreSeen)) {
        setPaused(true);
    }
    // With no main film there are no marks to bring the end, so the scene finishes at the first
    // update that isn't paused.
    if (!m_film) {
        if (!m_isPaused) {
            finish();
        }
        return;
    }
    for (const Figure& figure : m_figures) {
        LTSSPartState state;
        if (m_film->getPartState(state, figure.part)) {
            // Part positions are relative to the film: a film at (160, 240) with a part at (30,
            // -20) puts the figure at (190, 220). If the film has no state for the part, the
            // figure keeps its last place.
            figure.player->setPosition(m_film->getPosition() + Point{state.x, state.y});
        }
    }
}

void BoardCutScene::ccTouchEnded(engine::Touch*) {
    if (!m_isPaused) {
        finish();
    }
}

void BoardCutScene::finish() {
    // A tap and the end of the closing text can both arrive here. The exchange empties m_done, so
    // only the first gets through, and the local copy stays valid while it runs.
    if (const auto done = std::exchange(m_done, nullptr)) {
        // Held because leaving the parent may release the last reference while this method is
        // still running.
        const engine::Ref<BoardCutScene> kept(this);
        removeFromParent();
        done();
    }
}
