#include "scenes/character/CharacterDetailScene.h"

#include <gmock/gmock.h>

#include "data/character/CharacterBox.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterDataManager.h"
#include "db/models/user/ShownFlags.h"
#include "phone/Screen.h"
#include "sample/server/Player.h"
#include "tests/kit/Tidiness.h"
#include "tests/ui/frame/FrameTest.h"
#include "ui/scene/ScreenEntries.h"

namespace {

using testing::Contains;
using testing::Not;

struct CharacterDetailSceneTest : FrameTest {
    static constexpr int kPair = 21;
    static constexpr int kVersus = 24;
    static constexpr engine::Point kBeside{200, 330};  // the figure
    static constexpr engine::Point kForm{95, 181};
    static constexpr engine::Point kTurn{40, 410};
    static constexpr engine::Point kBack{28, 452};

    CharacterDetailSceneTest() {
        addSampleRows();
        ScreenEntries::characterDetail.leadTo<CharacterDetailScene>();
        for (const auto& shown : {ShownFlags::updateShowedMultipleCharacterHelpFlag,
                                  ShownFlags::updateShowedExceedAttributeHelpFlag,
                                  ShownFlags::updateShowedVersusSkillHelpFlag,
                                  ShownFlags::updateShowedZurovezEraroStatusHelpFlag}) {
            shown(true);
        }
        screen = show(new Screen);
    }
    // As the server has him.
    uint64_t own(int characterId) {
        const sample::Json values = {
            {"level", 70},
            {"exp", 500},
            {"min_exp", 100},
            {"max_exp", 900},
            {"stamina", 2100},
            {"attack", 1150},
            {"healing", 240},
            {"plus_stamina", 30},
            {"plus_attack", 20},
            {"skill_level", 5},
            {"potential_skill_1_level", 3},
            {"potential_skill_2_level", 2},
            {"support_skill_level", 2},
        };
        const int64_t id = server.player()->addCharacter(characterId, values);
        CharacterDataManager::addNewHoldCharacter(Json(server.player()->character(id).dump()));
        return id;
    }
    void open(const CharacterVisit& visit) {
        ASSERT_TRUE(visit.open(*screen));
        ASSERT_TRUE(phone.runUntil([] { return isShown("キャラ詳細"); }, 20));
        phone.run(1.2);
    }
    void tap(const engine::Point& place, double seconds = 0.6) {
        phone.tap(place.x, place.y);
        phone.run(seconds);
    }
    void hold(const engine::Point& place) {
        phone.touchBegan(1, place.x, place.y);
        phone.run(0.5);
        phone.touchEnded(1, place.x, place.y);
        phone.run(0.6);
    }
    static bool isAtDetail() { return CharacterDetailScene::current(); }

    Screen* screen;
};

TEST_F(CharacterDetailSceneTest, showsEachMemberOfAPair) {
    open(CharacterVisit::box().of(own(kPair)));
    look("detail-pair");
    EXPECT_TRUE(isShown("ツバキとレン"));
    tap(kForm);
    EXPECT_TRUE(isShown("ツバキ"));
    look("detail-pair-first");
    tap(kForm);
    EXPECT_TRUE(isShown("レン"));
    tap(kForm);
    EXPECT_TRUE(isShown("ツバキとレン"));
    tap(kTurn);
    look("detail-pair-arena");
    EXPECT_TRUE(isShown("アタッカー"));
    tap(kTurn);
    EXPECT_TRUE(isShown("双刃・大しけ"));
}

}  // namespace
