/*
 * Leads the player through the rankings that the last quest counted in, as one queue of steps.
 * Resources are loaded first, then the places are brought up to date if needed, and only then is
 * the screen built and the queue filled. Each ranking adds its board, its reward popups and the
 * removal of its screen; the bounty achievements and the fade to the next scene come last. The
 * figures of the ranking bonuses are held back from the start and let go as their popups are
 * added.
 */
#include "scenes/questresult/RankingResultScene.h"

#include <algorithm>

#include "data/social/FellowRankDataSynchronizer.h"
#include "engine/Sprite.h"
#include "framework/core/WeakPointer.h"
#include "scenes/questresult/AchievementPopup.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "scenes/questresult/RankingBoard.h"
#include "text/quest_result.h"
#include "text/ranking_result.h"
#include "ui/animation/UIAnimation.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/highscore_ranking_result.h"
#include "ui/layout/questresult.h"
#include "ui/popup/Popup.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/reward/RewardPopupLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForLayout.h"

using namespace QuestResult;
using engine::Node;

namespace {

constexpr engine::Color3 kDimmedRanking{96, 96, 96};

// Those without a score category are never shown.
std::optional<MstFellowRankModel> rankingOf(const FellowRankState& state) {
    // The state after the quest names the ranking. For an id that the master data lack there is
    // nothing, and addRanking() then leaves the state out.
    const auto rankings = MstFellowRankModel::queryById(state.after.fellowRankId);
    return rankings.empty() ? std::nullopt : std::optional(rankings.front());
}

// All other rewards are given without a popup.
bool hasPopup(REWARD_KIND kind) {
    // The range goes by the order of the enum, so a kind declared between these two gets a popup
    // as well.
    return (kind >= REWARD_SHIP && kind <= REWARD_CHARACTER_SET) ||
           kind == REWARD_TREASURE_TICKET || kind == REWARD_SUPER_JEWEL;
}

// Picks from the bonuses of the whole reply those of one ranking, so that its popups follow its
// own board. The id of a bonus is that of a tier, and the tier leads to the ranking.
void addRankingRewards(RewardPopupHelper& popups, int64_t rankingId, HeldBack& unseen) {
    for (const Bonus& bonus : questResult().fellowRankBonuses) {
        const auto tier = MstFellowRankScoreModel::queryById(bonus.id);
        const Reward reward(bonus);
        // The tier is tested first because the next condition reads it. A reward whose image is
        // "-" gets no popup, whatever its kind.
        if (!tier || tier->fellowRankId != rankingId || reward.image == "-" ||
            !hasPopup(reward.kind)) {
            continue;
        }
        // Places 1 and 2 have animations of their own and the rest share the third: a bonusRank of
        // 7 becomes 3, and 0 ends at the same file.
        const int place = std::clamp<int>(tier->bonusRank, 0, 3);
        RewardPopupContent content = RewardPopupContent::of(reward);
        content.titleAnimation = place == 1   ? "ranking_reward_get_1_anim.ssd"
                                 : place == 2 ? "ranking_reward_get_2_anim.ssd"
                                              : "ranking_reward_get_3_anim.ssd";
        content.bannerText = tier->description;
        popups.addReward(reward, 0, content);
        // Let go only when its popup is added; initLogic() has held the same figures.
        unseen.letGo(reward.getFigures());
    }
}

void addBountyAchievements(RewardPopupHelper& popups) {
    for (const BountyAchievement& earned : questResult().bountyAchievements) {
        if (auto popup = AchievementPopup::of(earned.achievement)) {
            popup->titleAnimation = "ranking_achivement_unlock_pop_logo_anim.ssd";
            popup->newAnimation = "ranking_achivement_unlock_pop_new_anim.ssd";
            popups.addCommand(popup->createCommand(0));
        }
    }
}

}  // namespace

bool RankingResultScene::isNeeded() {
    const FinishReply& reply = questResult();
    // With points of a score event and no ranking bonus the scene is left out, even if there are
    // ranking states.
    const bool isScoreEventOnly =
        reply.scoreEvent.availablePoint != 0 && reply.fellowRankBonuses.empty();
    // A ranking that the master data lack isn't shown either, but what else there is to tell is.
    return !isScoreEventOnly && std::ranges::any_of(reply.fellowRankStates, [](const auto& state) {
        const auto rankings = MstFellowRankModel::queryById(state.after.fellowRankId, false);
        return rankings.empty() || rankings.front().scoreCategory != 0;
    });
}

void RankingResultScene::initLogic() {
    for (const Bonus& bonus : questResult().fellowRankBonuses) {
        m_unseen.hold(Reward(bonus).getFigures());
    }
    loadResources(this, m_resources, RESOURCE_CHARACTERS,
                  GiftsLayer::findCharacters(questResult().fellowRankBonuses),
                  {this, &RankingResultScene::updateRankings});
}

// Without an answer the places are those that are known.
void RankingResultScene::updateRankings() {
    if (!FellowRankDataSynchronizer::isNeedSync()) {
        build();
        return;
    }
    askServer(this, FellowRankDataSynchronizer::syncUserFellowRanks,
              [this](ASYNC_RESULT) { build(); });
}

void RankingResultScene::build() {
    using namespace rzlayout::questresult;
    setTouchEnabled(true);
    addHeader();
    engine::Sprite* background = UtilityForLayout::createSpriteFromRZLayout(BACKGROUND);
    background->setColor(kDimmedRanking);
    getBaseLayer()->addChild(background);
    setSceneTitle(rzresource::quest_result::CLEAR_REWARDS);
    addNames();
    for (const FellowRankState& state : questResult().fellowRankStates) {
        addRanking(state);
    }
    m_steps.add(showPopups(addBountyAchievements));
    // m_next() is called within the callback of the fade, so the next scene isn't made before
    // that.
    m_steps.add({.begin = [this] { endFade([this] { replaceScene(m_next()); }); }});
    startFade();
    scheduleUpdate();
    m_isBackKeyEnabled = true;
}

void RankingResultScene::addRanking(const FellowRankState& state) {
    const auto ranking = rankingOf(state);
    if (!ranking) {
        return;
    }
    if (state.isExpired) {
        m_steps.add(tellExpired(ranking->title));
        return;
    }
    // The board asks for the player's place, which others may change meanwhile.
    const std::string bounty =
        questResult().levels.empty() ? "" : questResult().levels.back().getTotalBounty();
    // The step takes a copy, since it runs after this method has returned. The bounty is that of
    // the last level entry, or an empty text without levels.
    const auto content = RankingBoard::Content{state, *ranking, bounty};
    // Shared by the step that shows the screen and the one that removes it; the reference keeps
    // the node alive while it has no parent.
    const auto screen = std::make_shared<engine::Ref<Node>>(Node::create());
    const auto begin = [=, this] {
        using namespace rzlayout::highscore_ranking_result;
        getBaseLayer()->addChild(*screen);
        Node* title = Node::create();
        title->addChild(UtilityForLayout::createSpriteFromRZLayout(
            RankingBoard::titlePlaceOf(content.ranking)));
        RZSlideText* name = RZSlideText::createFromRZLayout(content.ranking.title, RANKING_TITLE);
        name->setLabelCenter();
        name->startInnerScheduler();
        title->addChild(name);
        (*screen)->addChild(title);
        UIAnimation::slidIn(title);
        RankingBoard* board = RankingBoard::create(content);
        (*screen)->addChild(board);
        // The steps of the board are known only now, yet they have to come before the reward
        // popups that are already queued below.
        m_steps.insertNext(board->createSteps());
    };
    m_steps.add({.begin = begin});
    m_steps.add(showPopups([this, id = ranking->serverId.value()](RewardPopupHelper& popups) {
        addRankingRewards(popups, id, m_unseen);
    }));
    m_steps.add({.begin = [screen] { (*screen)->removeFromParent(); }});
}

StepQueue::Step RankingResultScene::tellExpired(const std::string& ranking) {
    using namespace rzresource::ranking_result;
    // The button of the popup and the test of the step share this flag, so the queue waits until
    // OK is pressed. It is shared because both outlive this call.
    const auto isOver = std::make_shared<bool>(false);
    const auto begin = [=, this] {
        popups().show({.title = RANKING_EXIPIRED_TITLE,
                       .rows = {PopupRow::boxed(ranking + "\n\n" + RANKING_EXIPIRED.get())},
                       .buttons = {Popup::ok([isOver] { *isOver = true; })}});
    };
    return {begin, [isOver](bool) { return *isOver; }};
}
