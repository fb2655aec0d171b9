/*
 * Plays films through the talk, board, transition, result and newcomer code and checks where their
 * origins land in world coordinates. A table gives each way of playing a name, a callable and the
 * expected place. The loop shows a fresh screen, notes the film players already in the running
 * scene, plays the row and then measures just the players that came with it. A row fails if one of
 * them lies elsewhere, even when others are right.
 */
#include <set>

#include "scenes/boardgame/BoardFilms.h"
#include "scenes/map/MapTransition.h"
#include "tests/kit/Screens.h"
#include "tests/ui/frame/FrameTest.h"
#include "ui/animation/TapTalk.h"
#include "ui/character/NewCharacterLayer.h"
#include "ui/reward/ResultFilm.h"
#include "ui/widgets/RZMenuItemSprite.h"

namespace {

class FilmPlacesTest : public FrameTest {};

// Films are drawn for places on the screen: whoever plays one says where its origin belongs.
TEST_F(FilmPlacesTest, FilmsLieWhereWhoeverPlaysThemSays) {
    // Rows that name no place expect the default point, except for the plain result: it expects
    // this middle without being told of it.
    const engine::Point middle{160, 240};
    const auto none = [] {};
    const auto talk = [&](RZNormalScene& screen, const engine::Point& place) {
        screen.popups().add(
            TapTalk::create("mapgame_tutorial_0002_anim.ssd", none, {.place = place}));
    };
    // The content is taken by value, so that a row gives just the place and the file and button
    // are filled in here on a copy.
    const auto tellResult = [&](RZNormalScene& screen, ResultFilm::Content content) {
        content.file = "trail_new_map_start.ssd";
        content.button = RZMenuItemSprite::createWithFileName("zurovez_eraro_season_btn_close.png");
        screen.addLayerAboveAllFront(ResultFilm::create(content, none));
    };
    const struct {
        const char* name;
        std::function<void(RZNormalScene& screen)> play;
        engine::Point place;
    } cases[] = {
        {"a talk", [&](RZNormalScene& screen) { talk(screen, {}); }, {}},
        {"a talk in the middle", [&](RZNormalScene& screen) { talk(screen, middle); }, middle},
        {"a board's start",
         [&](RZNormalScene& screen) {
             BoardFilms::playOver(screen.getBaseLayer(), "mapgame_start_effect_full_anim.ssd",
                                  none);
         },
         {}},
        {"an intruder",
         [&](RZNormalScene& screen) {
             BoardFilms::playOver(screen.getBaseLayer(), "boss_intruder_start_anim.ssd", none,
                                  middle);
         },
         middle},
        {"the way to an island",
         [&](RZNormalScene& screen) { MapTransition::play(screen, MapTransition::WHITE_IN, none); },
         {}},
        {"the way to a raid",
         [&](RZNormalScene& screen) {
             MapTransition::play(screen, "vinclabattle_transition_in_anim.ssd", none, middle);
         },
         middle},
        {"a result", [&](RZNormalScene& screen) { tellResult(screen, {}); }, middle},
        {"a result that stands higher",
         [&](RZNormalScene& screen) {
             tellResult(screen, {.place = {160, 254}});
         },
         {160, 254}},
        {"a newcomer",
         [&](RZNormalScene& screen) {
             CharacterDataDetail character;
             character.characterId = 1;
             screen.addLayerAboveAllFront(
                 NewCharacterLayer::create({.character = character}, none));
         },
         {}},
    };
    for (const auto& test : cases) {
        auto* const screen = show(new Screen);
        const engine::Node& scene = *engine::Director::instance().getRunningScene();
        const std::vector<RZSSPlayer*> before = findAll<RZSSPlayer>(scene);
        test.play(*screen);
        std::vector<RZSSPlayer*> films = findAll<RZSSPlayer>(scene);
        // Players that stood there before are dropped by pointer, or a film of the screen itself
        // would be measured against the row's place.
        std::erase_if(films, [&](auto* film) { return std::ranges::count(before, film) > 0; });
        // The loop below passes on an empty list, so a row that plays nothing is caught here.
        EXPECT_FALSE(films.empty()) << test.name;
        for (const RZSSPlayer* const film : films) {
            // The film's own origin is converted through its parents, so an offset of a layer
            // around it counts too.
            EXPECT_EQ(film->convertToWorldSpace({0, 0}), test.place) << test.name;
        }
    }
}

}  // namespace
