/*
 * Checks what the popup for a reward says and how such popups follow each other on a screen. The
 * first tests need no screen: they turn rewards into lines of text and replies into rewards. The
 * others run a scene that listens to its own RewardPopupHelper, so the helper's popups are added
 * to it, the back key is passed on to the helper, and the end of the queue and the wish for a
 * character's details are noted as events.
 */
#include <gtest/gtest.h>

#include "db/master/MstAssaultRumbleEventAllianceRankRateReward.h"
#include "db/master/MstShip.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/Sprite.h"
#include "phone/Screen.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/SampleResources.h"
#include "tests/kit/Screens.h"
#include "tests/kit/Stage.h"
#include "tests/kit/Tidiness.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/reward/CatchSnsCampaignPopupLayer.h"
#include "ui/reward/EventResultLayers.h"
#include "ui/reward/EventRewards.h"
#include "ui/reward/RewardPopupHelper.h"
#include "ui/scene/RZScene.h"
#include "ui/util/UtilityForLayout.h"

namespace {

using namespace QuestResult;
using Lines = std::vector<std::string>;

// Rows for character 1 and 2, item 7 and ship 3. The tests use the ids 99 and 4 for rewards that
// have no row.
struct Masters {
    Masters() {
        addRows<MstCharacterModel>("serverId, name, groupId, rarity",
                                   "(1, 'Ann', 1, 3), (2, 'Candy', 100100, 1)");
        addRows<MstLimitBreakItemModel>("uniqueId, itemType, name, thumbnailImageFileName",
                                        "(7, 'Item::LimitBreak', 'stone', 'item_t_stone.png')");
        addRows<masterdb9::MstShip>("serverId, name, subName", "(3, 'Gull', 'the Fast')");
    }
    // Built before the constructor's body runs, so the rows have databases to go into. They stay
    // for as long as this object lives.
    MasterDatabases databases;
};

TEST(RewardPopupContent, NamesWhatThePlayerGets) {
    const Masters masters;
    // Ann joins the crew with a star for each step of her rarity, 3 giving ★★★, while Candy is
    // counted like an item. Without a row, an item loses only its name, a ship keeps the last line
    // alone, and a character has no lines at all. Ship parts without an id have a name of their
    // own.
    const struct {
        Reward reward;
        Lines lines;
    } kCases[] = {
        {{REWARD_MONEY, 300}, {"300クレロン", "を手に入れた！"}},
        {{REWARD_JEWEL, 5}, {"5個の", "vaziを手に入れた!"}},
        {{REWARD_SHIP_PARTS, 2}, {"2個の", "コーラを手に入れた！"}},
        {{REWARD_SHIP_PARTS, 2, 7}, {"2個のstone", "を手に入れた！"}},
        {{REWARD_LIMIT_BREAK, 2, 7}, {"2個のstone", "を手に入れた！"}},
        {{REWARD_LIMIT_BREAK, 2, 99}, {"2個の", "を手に入れた！"}},
        {{REWARD_CHARACTER, 1, 1}, {"Ann(★★★)が", "仲間になった!"}},
        {{REWARD_CHARACTERS, 2, 1}, {"Ann(★★★)が", "2体仲間になった！"}},
        {{REWARD_CHARACTERS, 2, 2}, {"Candy", "を2個手に入れた！"}},
        {{REWARD_CHARACTER, 1, 99}, {}},
        {{REWARD_SHIP, 1, 3}, {"Gull", "the Fast", "を手に入れた!"}},
        {{REWARD_SHIP, 1, 4}, {"を手に入れた!"}},
        {{REWARD_SCENARIO, 1}, {}},
    };
    for (const auto& given : kCases) {
        EXPECT_EQ(RewardPopupContent::of(given.reward).lines, given.lines)
            << given.reward.kind << " " << given.reward.id;
    }
}

TEST(RewardPopupContent, ReadsGiftsOfReplies) {
    // The first id is the largest uint64_t, which would be spoilt by reading it as a signed number
    // or a double.
    const Json characters(R"([{'id':18446744073709551615,'character_id':1,'new_character':true},
                              {'id':5,'character_id':1}])");
    // For a list of characters the quantity is the number of entries, here 2. The character, the
    // player's own id for it and the mark for a new one come from the first entry.
    const Reward several(Bonus{characters, characters, REWARD_CHARACTERS});
    EXPECT_EQ(several.quantity, 2);
    EXPECT_EQ(several.id, 1);
    EXPECT_EQ(several.userCharacterId, UINT64_MAX);
    EXPECT_TRUE(several.isNew);
    // A single object, by contrast, tells its own quantity, and its content_id becomes the id.
    const Json item(R"({'content_id':7,'quantity':3})");
    EXPECT_EQ(Reward(Bonus{item, item, REWARD_LIMIT_BREAK}).id, 7);
    EXPECT_EQ(Reward(Bonus{item, item, REWARD_LIMIT_BREAK}).quantity, 3);
}

// ---- on a screen --------------------------------------------------------------------------------

class RewardScene : public RZScene<RewardScene>, public RewardPopupHelperListener {
public:
    void initScene() override { rewards.setListener(this); }
    // All popups go to the same height above the scene's other children. The priority that the
    // helper passes is not used.
    void addPopup(engine::Node* popup, std::optional<int>) override { addChild(popup, 10); }
    void keyBackClickedForScene() override { rewards.backKeyPressed(); }
    void showPopupEnd() override { events.emplace_back("end"); }
    void showCharacterDetail(uint64_t id, std::function<void()> closed) override {
        events.push_back("detail " + std::to_string(id));
        // Kept and not called, so that the test decides when the detail view closes and can see
        // what happens until then.
        closeDetail = std::move(closed);
    }
    RZCommonMenu* getRZCommonMenu() override { return nullptr; }

    RewardPopupHelper rewards;
    Lines events;
    std::function<void()> closeDetail;
};

struct RewardPopups : testing::Test {
    RewardPopups() {
        scene = new RewardScene;
        runScreen(scene);
        stage.frames();
    }
    // Counts 60 frames to the second, so 3 seconds are 180 frames. After each frame the helper is
    // asked whether its popup has ended, which RewardScene doesn't do by itself. Without that call
    // the next popup would not come.
    void wait(float seconds) {
        for (int i = 0; i < seconds * 60; ++i) {
            stage.frames();
            scene->rewards.checkPopupExecuteEnd();
        }
    }
    // Waits in steps of a second, 20 at most, and returns at once if the text is already there.
    // The last look tells a text that came from a wait that ran out.
    bool comes(const std::string& text) {
        constexpr int kMostSeconds = 20;
        for (int i = 0; i < kMostSeconds && !isShown(text); ++i) {
            wait(1);
        }
        return isShown(text);
    }
    void look(const std::string& name) {
        EXPECT_TRUE(stage.picture()->saveToPng(picturePath(name)));
        EXPECT_EQ(untidyTexts(scene), Lines()) << name;
        // However quickly the frames were drawn.
        engine::GLView::instance().cancelTouches();
    }

    // The resources, the rows and the stage are all there before the constructor's body makes the
    // scene and runs it.
    SampleResources resources;
    Masters masters;
    Stage stage;
    RewardScene* scene;
};

TEST_F(RewardPopups, FollowEachOtherAndWaitForANewCharacter) {
    // The pictures of character 1 are loaded beforehand and held until the test ends, so that her
    // popup doesn't depend on when they arrive.
    HeldResources figures;
    figures.add(RESOURCE_CHARACTERS, 1);
    EXPECT_TRUE(figures.loadNow());
    Reward ann(REWARD_CHARACTER, 1, 1);
    ann.userCharacterId = 77;
    ann.isNew = true;
    // The second argument sets the order and not the order of the calls: the jewels with 1 come
    // first, then Ann with 2, then the ship with 3.
    scene->rewards.addReward({REWARD_SHIP, 1, 3}, 3);
    scene->rewards.addReward({REWARD_JEWEL, 5}, 1);
    scene->rewards.addReward(ann, 2);
    scene->rewards.showNextPopup();
    wait(3);
    look("reward-jewels");
    EXPECT_TRUE(comes("5個の"));
    stage.tap(162, 115);
    wait(3);
    EXPECT_TRUE(comes("Ann(★★★)が"));
    look("reward-character");
    engine::Director::instance().keyBackClicked();
    wait(1);
    // Closing the popup of a new character asks for her details by userCharacterId, 77, and not by
    // the id 1 of her row. The ship must wait as long as these are open.
    EXPECT_EQ(scene->events, Lines{"detail 77"});
    EXPECT_FALSE(isShown("Gull"));
    // Plays the closing of the detail view, which lets the queue go on.
    scene->closeDetail();
    wait(3);
    EXPECT_TRUE(comes("Gull"));
    look("reward-ship");
    stage.tap(162, 115);
    wait(1);
    EXPECT_EQ(scene->events, (Lines{"detail 77", "end"}));
}

TEST_F(RewardPopups, ListWhatEventsGive) {
    // Seven rewards of a known type and one of an unknown type, which the lists must get along
    // with too.
    std::vector<RewardContent> rewards(7, {.type = "Jewel", .quantity = 3});
    rewards.push_back({.type = "unknown"});
    const std::function<engine::Node*()> mission = [] {
        return UtilityForLayout::safeCreateForCCSprite("mapbattle_popup_score_bg.png");
    };
    const std::pair<const char*, RewardPopupContent> popups[] = {
        {"reward-voyage", EventRewards::voyagePoints(37, 120, {rewards[0]})},
        {"reward-missions", EventRewards::voyageMissions(std::vector(2, mission), rewards)},
        {"reward-treasures", EventRewards::treasures(5000, true, rewards)},
        {"reward-league", EventRewards::league({3, 12, "0.5", 1'000'000, 2'000'000, rewards, {}})},
    };
    for (const auto& [name, content] : popups) {
        // Each notice is added only when the one before it has been closed, so the queue runs
        // empty after each. That is why "end" comes four times.
        scene->rewards.addNotice(content, 0);
        scene->rewards.showNextPopup();
        wait(3);
        look(name);
        engine::Director::instance().keyBackClicked();
        wait(1);
    }
    EXPECT_EQ(scene->events, Lines(4, "end"));
}

TEST_F(RewardPopups, GiveNothingToAnAllianceThatWasNotInTheArenasEvent) {
    // A gift for rank 2 of event 1, which fits the request in both rounds, so a missing layer
    // can't come from a missing row.
    addRows<masterdb10::MstAssaultRumbleEventAllianceRankRateReward>(
        "assaultRumbleEventId, assaultRumbleAllianceRankId, contentType, quantity",
        "(1, 2, 'GiftItem::Jewel', 5)");
    // Only the alliance's place differs. With 3 a layer is made, with 0 the result is a null
    // pointer, and the player's own place is -1 both times.
    for (const auto& [rank, isTold] : {std::pair(3, true), {0, false}}) {
        engine::Node* const layer = createEventResult(*scene,
                                                      {.of = EventResult::Of::ArenaEventGifts,
                                                       .eventId = 1,
                                                       .own = Standing::of(-1),
                                                       .alliance = Standing::of(rank),
                                                       .rankId = 2},
                                                      [] {});
        EXPECT_EQ(layer != nullptr, isTold);
    }
}

TEST_F(RewardPopups, ACampaignsCreatureBringsOne) {
    int shared = 0;
    int cancelled = 0;
    // The callbacks count into locals of the test by reference.
    auto* popup = CatchSnsCampaignPopupLayer::create([&] { ++shared; }, [&] { ++cancelled; });
    scene->addChild(popup);
    popup->showPopup(nullptr);
    wait(3);
    look("reward-campaign");
    stage.tap(208, 115);
    EXPECT_EQ(shared, 1);
    popup->showReward({REWARD_JEWEL, 2});
    wait(1);
    EXPECT_TRUE(comes("「vazi×2」"));
    EXPECT_FALSE(isShown("やめる"));
    // Once the reward is shown, the back key must no longer count as giving up, so cancelled stays
    // 0 and the button for it is gone.
    popup->backKeyPressed();
    EXPECT_EQ(cancelled, 0);
}

}  // namespace
