/*
 * Plays the board's one-time tutorials as talks among the screen's popups. Each function first
 * checks its saved flag; when the lesson isn't due, those that take a done callback run it before
 * they return. Otherwise a TapTalk starts, named marks in its animation trigger side actions such
 * as a camera move, and the flag is saved only at the end, so a lesson broken off halfway is due
 * again. The functions return while the talk still runs, which is why state used by several
 * callbacks sits in shared pointers.
 */
#include "scenes/boardgame/BoardLessons.h"

#include <algorithm>
#include <memory>

#include "data/boardgame/BoardMap.h"
#include "data/boardgame/BoardRecord.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/MapGameSettings.h"
#include "engine/Sprite.h"
#include "scenes/boardgame/BoardHelp.h"
#include "scenes/boardgame/BoardLayer.h"
#include "ui/animation/TapTalk.h"
#include "ui/frame/HeaderMenuStamina.h"
#include "ui/layout/map_header.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

using Settings = MapGameSettings;

namespace {

constexpr StoredValue<std::string> kCardLesson{"MAPGAME_TREASURE_CARD_GET_FIRST", {}, Store::Main};
constexpr const char* kHeld = "SHOWED";
constexpr engine::Point kLessonMiddle = UtilityForKorvel::getGameWindowCenter();

// A talk that stops while something else is seen.
struct Talk {
    // Needs play() to have filled the slot; until then the inner pointer is null.
    void pause() const { (*talk)->setPaused(true); }
    BoardLessons::Done resuming() const {
        // Copies the whole Talk, so the shared slot lives as long as the callback does.
        return [self = *this] { (*self.talk)->setPaused(false); };
    }

    // A pointer to a pointer, because the mark callbacks are built before the talk exists. They
    // capture this slot, and play() puts the talk into it afterwards.
    std::shared_ptr<TapTalk*> talk = std::make_shared<TapTalk*>(nullptr);
};

// Stores the new talk in the slot before it goes to the popups. Callers that never pause leave the
// default, a fresh slot that nobody else reads.
void play(RZNormalScene& screen, const char* file, const BoardLessons::Done& done,
          const TapTalk::Extras& extras = {}, const Talk& talk = {}) {
    *talk.talk = TapTalk::create(file, done, extras);
    screen.popups().add(*talk.talk);
}

// The header's stamina, above all that is dark.
engine::Node* showStamina(TapTalk& talk) {
    using namespace rzlayout::map_header;
    constexpr engine::Point kFromBelow{0, -35};
    engine::Sprite* const gauge =
        UtilityForLayout::createSpriteFromRZLayout(STAMINA_BASE_BY_TUTORIAL);
    // Must come before the position below is worked out, since convertToWorldSpace goes through
    // the parents. With the gauge's origin at (20, 400) in the world, the stamina gets (-20, -400)
    // and so lands on the screen's origin.
    talk.addChild(gauge, 1);
    if (HeaderMenuStamina* const stamina = HeaderMenuStamina::create(HEADER_MAP_GAME)) {
        stamina->show(UserDataManager::getInstance().createUserData());
        // It stands where the header has it.
        stamina->setPosition(engine::Point{} - gauge->convertToWorldSpace({0, 0}));
        gauge->addChild(stamina);
    }
    if (RZSSPlayer* const arrow =
            UtilityForLayout::safeCreateForSSPlayer("tutorial_navi_01_anim.ssd.png")) {
        constexpr float kUpwards = -270;
        // The middle of the gauge, then 35 lower: for a gauge of 100 by 40 that is (50, -15), just
        // under its edge.
        arrow->setPosition(engine::Rect({}, gauge->getContentSize()).center() + kFromBelow);
        arrow->setRotation(kUpwards);
        gauge->addChild(arrow);
    }
    return gauge;
}

}  // namespace

void BoardLessons::teachBoard(RZNormalScene& screen, BoardLayer& board, const BoardMap& map,
                              const Done& done) {
    constexpr float kLook = 0.5f;
    // A set flag means that the lesson is still to come, the reverse of kHeld for the cards.
    if (!Settings::isTutorialFlag(Settings::TUTORIAL_FLAG_MAP)) {
        done();
        return;
    }
    const Talk talk;
    const auto gauge = std::make_shared<engine::Node*>(nullptr);
    // Places on the screen that the explanations leave free.
    constexpr engine::Point kBoss{225, 295};
    constexpr engine::Point kStart{80, 70};
    // Makes the action for a mark: the talk halts, the board moves for kLook seconds, and its end
    // lets the talk go on. The board is held by reference and has to outlive the talk.
    const auto lookAt = [talk, &board](int64_t spot, const engine::Point& place) {
        return [talk, &board, spot, place] {
            talk.pause();
            board.lookAt(spot, place, kLook, talk.resuming());
        };
    };
    const auto showHelp = [talk, &screen] {
        talk.pause();
        BoardHelp::show(screen, talk.resuming());
    };
    // On a map without a last boss this is end(), and the boss mark below shows the start instead.
    const auto boss = std::ranges::find(map.spots, SpotKind::LastBoss, &BoardSpot::kind);
    const auto end = [done] {
        Settings::setTutorialFlag(Settings::TUTORIAL_FLAG_MAP, false);
        done();
    };
    play(screen, "mapgame_tutorial_0002_anim.ssd", end,
         {.marks = {{"ship_move_boss",
                     lookAt(boss == map.spots.end() ? map.startId : boss->id, kBoss)},
                    {"ship_move_start", lookAt(map.startId, kStart)},
                    {"print_help", showHelp},
                    {"print_sail_stamina", [talk, gauge] { *gauge = showStamina(**talk.talk); }},
                    {"hide_sail_stamina",
                     [gauge] {
                         // The exchange empties the slot, so a second hide mark finds null and
                         // does nothing.
                         if (engine::Node* const shown = std::exchange(*gauge, nullptr)) {
                             shown->removeFromParent();
                         }
                     }}}},
         talk);
}

// With the first card; who has two already knows them.
void BoardLessons::teachCards(RZNormalScene& screen, const Done& done) {
    const size_t cards = BoardRecord::getInstance().play().hand.size();
    // An empty hand leaves the flag alone, so the lesson is asked for again at a later turn.
    if (cards == 0 || kCardLesson() == kHeld) {
        done();
        return;
    }
    if (cards > 1) {
        // Saved without being shown, so that a hand that shrinks back to one card doesn't bring
        // the lesson up.
        kCardLesson.set(kHeld);
        done();
        return;
    }
    const Talk second;
    const auto arrow = std::make_shared<RZSSPlayer*>(nullptr);
    const auto showArrow = [second, arrow] {
        *arrow = RZSSPlayer::create("mapgame_tutorial_cardaction_02_arrow.ssd", 0);
        if (*arrow) {
            (*arrow)->setPosition(kLessonMiddle);
            (*second.talk)->addChild(*arrow, 1);
        }
    };
    const auto hideArrow = [arrow] {
        if (RZSSPlayer* const shown = std::exchange(*arrow, nullptr)) {
            shown->removeFromParent();
        }
    };
    // A chain of two talks and a help page: the end of the first starts the second, the end of
    // that opens the card help, and only closing the help saves the flag and calls done.
    // Everything is captured by value except the screen, which must outlive the chain.
    play(screen, "mapgame_tutorial_cardaction_01.ssd",
         [=, &screen] {
             play(
                 screen, "mapgame_tutorial_cardaction_02.ssd",
                 [&screen, done] {
                     BoardHelp::showCards(screen, [done] {
                         kCardLesson.set(kHeld);
                         done();
                     });
                 },
                 {.place = kLessonMiddle,
                  .marks = {{"arrow_in", showArrow}, {"arrow_out", hideArrow}}},
                 second);
         },
         {.place = kLessonMiddle});
}

void BoardLessons::teachFights(RZNormalScene& screen, const Done& done) {
    if (!Settings::isTutorialFlag(Settings::TUTORIAL_FLAG_ENCOUNTER)) {
        done();
        return;
    }
    play(screen, "mapgame_tutorial_encounter.ssd",
         [done] {
             Settings::setTutorialFlag(Settings::TUTORIAL_FLAG_ENCOUNTER, false);
             done();
         },
         {.place = kLessonMiddle});
}

// Has no done callback: the caller goes on at once while the talk lies over its screen. The flag
// falls only when the help about battles has been closed.
void BoardLessons::teachLastBoss(RZNormalScene& screen) {
    if (Settings::isTutorialFlag(Settings::TUTORIAL_FLAG_BOSS)) {
        play(screen, "mapgame_tutorial_boss.ssd",
             [&screen] {
                 BoardHelp::showBattles(screen, [] {
                     Settings::setTutorialFlag(Settings::TUTORIAL_FLAG_BOSS, false);
                 });
             },
             {.place = kLessonMiddle});
    }
}
