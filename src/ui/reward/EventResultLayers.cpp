/*
 * Builds the layer that tells how an event ended. createEventResult() picks the form by result.of:
 * the board game and the festival become a notice from GiftsLayer with content of EventRewards,
 * while the arena event and the run game become a ResultFilm. Gifts are looked up in the master
 * tables, either by the ids the server sent or by the rank reached. For a film with an article,
 * the texts and gifts are first gathered in an Article and then built into one list. The callback
 * done is handed on to whichever layer is made.
 */
#include "ui/reward/EventResultLayers.h"

#include <algorithm>

#include "data/event/AllianceRank.h"
#include "data/social/UserAllianceDataManager.h"
#include "db/master/MstAssaultRumbleEventAllianceRankRateReward.h"
#include "db/master/MstAssaultRumbleEventRankReward.h"
#include "db/master/MstGreatFeastRankingReward.h"
#include "db/models/master/arena/MstAssaultRumbleEventModel.h"
#include "db/models/master/boardgame/MstMapGameEventModel.h"
#include "db/models/master/boardgame/MstMapGameLeagueModel.h"
#include "db/models/master/boardgame/MstMapGameLeagueRankRateRewardsModel.h"
#include "db/models/master/boardgame/MstMapGameLeagueRankRewardsModel.h"
#include "db/models/master/event/MstGreatFeastModel.h"
#include "db/models/master/rungame/MstRunGameEventModel.h"
#include "db/models/master/rungame/MstRunGameEventRankRewardModel.h"
#include "db/models/master/rungame/MstRunGameRankModel.h"
#include "framework/core/TextFormat.h"
#include "text/paar_ranking.h"
#include "text/paar_reward.h"
#include "text/rungame_reward.h"
#include "ui/label/RZCompactLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/reward/EventRewards.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/reward/ResultFilm.h"
#include "ui/reward/RewardGift.h"
#include "ui/reward/RewardList.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/AllianceRankEmblemHelper.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using engine::Point;
using Rewards = std::vector<RewardContent>;
using rzresource::StringResource;

namespace {

template <class Row>
Rewards readGifts(const std::vector<Row>& rows) {
    Rewards gifts;
    for (const Row& row : rows) {
        gifts.push_back(getRewardGift(row).content);
    }
    return gifts;
}

// The gifts that the server named, in its order.
template <class Row>
Rewards findGifts(const std::vector<int64_t>& ids) {
    if (ids.empty()) {
        return {};
    }
    std::vector<Row> rows = findRows<Row>(Row::ServerId.in(ids)).all();
    // The query promises no order, so each row is sorted by the position of its id in ids. With
    // ids 30, 10, 20 the rows 10, 20, 30 get the keys 1, 2, 0 and come out as 30, 10, 20.
    std::ranges::sort(rows, {}, [&ids](const Row& row) {
        return std::ranges::find(ids, static_cast<int64_t>(row.serverId.value())) - ids.begin();
    });
    return readGifts(rows);
}

// ---- popups of several events ----

RewardPopupContent tellLeague(const EventResult& result) {
    // The event id names a league here, and the league names the event that has the dates. If
    // either row is missing, both times stay 0 and the popup leaves the period out; the gifts
    // don't depend on these rows.
    const auto* league = masterRow<MstMapGameLeagueModel>(result.eventId);
    const auto* event = league ? masterRow<MstMapGameEventModel>(league->mapGameEventId) : nullptr;
    return EventRewards::league(
        {.league = result.league,
         .rank = static_cast<int>(result.own.place),
         .rate = result.own.rate,
         .startAt = event ? event->startAt->timeStamp() : 0,
         .finishAt = event ? event->endAt->timeStamp() : 0,
         .forRank = findGifts<MstMapGameLeagueRankRewardsModel>(result.rewardIds),
         .forRate = findGifts<MstMapGameLeagueRankRateRewardsModel>(result.rateRewardIds)});
}

// Here the event id names the festival itself. An unknown one gives season 0 and times 0, for
// which EventRewards::festival() shows neither logo nor period.
RewardPopupContent tellFestival(const EventResult& result) {
    const auto* event = masterRow<MstGreatFeastModel>(result.eventId);
    return EventRewards::festival(
        {.season = event ? static_cast<int>(event->seasonCode) : 0,
         .rank = result.own.place,
         .startAt = event ? event->startAt->timeStamp() : 0,
         .finishAt = event ? event->endAt->timeStamp() : 0,
         .rewards = findGifts<masterdb8::MstGreatFeastRankingReward>(result.rewardIds)});
}

// ---- films with an article ----

constexpr float kWidth = 268;
constexpr int kListPriority = TouchPriority::POPUP - 1;

// Texts and gifts from the top; the list is built from below.
class Article {
public:
    // Each part is kept as a function with its own copy of the text and makes its node only in
    // build(). Empty text adds no part, so callers may pass on a text that may be missing. The
    // line is 260 wide, 8 less than the list.
    void say(const std::string& text, FontCodes::FONT_COLOR color = FontCodes::FONT_COLOR_NORMAL) {
        if (!text.empty()) {
            m_parts.push_back([text, color](RewardList& list) {
                RZSlideText* line =
                    RZSlideText::create(text, {.width = static_cast<int>(kWidth) - 8,
                                               .height = 16,
                                               .pattern = FontCodes::FONT_PATTERN_12,
                                               .color = color});
                line->startInnerScheduler();
                list.add(line, 4);
            });
        }
    }
    // Only the pointer to the plate's file name is kept, so the name must live until build(); the
    // callers pass literals.
    void showPlace(const char* plate, const std::string& text) {
        m_parts.push_back([plate, text](RewardList& list) {
            engine::Sprite* sprite = UtilityForLayout::safeCreateForCCSprite(plate);
            RZLabelTTF* label = RZLabelTTF::createNormalFont(text, RZLabelTTF::FONT_PATTERN_16);
            const engine::Size size = sprite->getContentSize();
            label->setPosition({size.width / 2, size.height / 2});
            sprite->addChild(label);
            list.add(sprite);
        });
    }
    // The gifts are copied, so the caller's list may go before build(). An empty list still makes
    // a part.
    void give(const Rewards& gifts) {
        m_parts.push_back([gifts](RewardList& list) { list.addIcons(gifts); });
    }
    Node* build() const {
        RewardList list(kWidth, {.height = 254, .icon = 43, .column = 45, .row = 53, .opacity = 0});
        // RewardList takes its lowest line first, so the parts run backwards: title, plate, icons
        // are added as icons, plate, title and are read in the order they were given.
        for (auto part = m_parts.rbegin(); part != m_parts.rend(); ++part) {
            (*part)(list);
        }
        Node* article = list.build(kListPriority);
        article->setPosition({160, 228});
        return article;
    }

private:
    std::vector<std::function<void(RewardList&)>> m_parts;
};

// Nothing for an event that isn't known.
std::string tellPeriod(const StringResource& format, const StringResource& dateFormat,
                       int64_t start, int64_t end) {
    // One unknown date is enough to drop the whole line; it is never shown with only one end.
    if (start <= 0 || end <= 0) {
        return "";
    }
    return formatText(format.get(), UtilityForDateTime::dateStr(start, dateFormat),
                      UtilityForDateTime::dateStr(end, dateFormat));
}

RZMenuItemSprite* createButton(const char* file, const Point& place) {
    RZMenuItemSprite* button = RZMenuItemSprite::createWithFileName(file);
    button->enableTapAnimation();
    button->setPosition(place);
    return button;
}

// Tells the place in a run game with the gifts of the rank. The dates are looked up by event and
// stage, the gifts by event and rankId. No case returns early, so the film comes even if the rank
// has no gifts.
Node* createRunGame(const EventResult& result, std::function<void()> done) {
    using namespace rzresource::rungame_reward;
    const int64_t start = MstRunGameEventModel::getStartDate(result.eventId, result.stage);
    const int64_t end = MstRunGameEventModel::getEndDate(result.eventId, result.stage);
    Article article;
    article.say(tellPeriod(REWARD_POPUP_TIME, REWARD_POPUP_DATE_FORMAT, start, end));
    article.say(REWARD_POPUP_TEXT_4.get());
    article.say(REWARD_POPUP_TEXT_3.get());
    article.say(MstRunGameRankModel::getRankName(result.rankId));
    article.showPlace("rungame_popup_score_bg.png",
                      result.own.isPlaced()
                          ? formatText(REWARD_POPUP_RANK_2.get(), result.own.place)
                          : REWARD_POPUP_RANK_OUT_RANGE.get());
    if (!result.own.rate.empty()) {
        article.say(formatText(REWARD_POPUP_RANK_1.get(), result.own.rate));
    }
    article.say(REWARD_POPUP_TEXT_2.get());
    article.say(REWARD_POPUP_TEXT_1.get());
    article.give(
        readGifts(MstRunGameEventRankRewardModel::getRankRewards(result.eventId, result.rankId)));
    return ResultFilm::create(
        {.file = "rungame_season_reward.ssd",
         .extras = {{"button_on", article.build()}},
         .button = createButton("rungame_receive_reward_btn_close.png", {160, 75})},
        std::move(done));
}

// ---- the alliances' arena event: first the places, then what they give ----

Rewards findPlayersGifts(const EventResult& result) {
    using Row = masterdb10::MstAssaultRumbleEventRankReward;
    // All rows of the event are loaded first, and those whose span from rankTop to rankBottom
    // doesn't hold the player's standing are then thrown out. Several rows may remain, and each
    // adds its gift.
    auto rows = findRows<Row>(Row::AssaultRumbleEventId == result.eventId).all();
    std::erase_if(rows, [&](const Row& row) {
        return !result.own.isWithin(row.rankTop.value(), row.rankBottom.value());
    });
    return readGifts(rows);
}

Rewards findAllianceGifts(const EventResult& result) {
    using Row = masterdb10::MstAssaultRumbleEventAllianceRankRateReward;
    // rankId alone could still match rows, so an alliance that didn't take part is turned away
    // before the query.
    if (result.alliance.state == Standing::State::NotTakenPart) {
        return {};
    }
    return readGifts(findRows<Row>(Row::AssaultRumbleEventId == result.eventId &&
                                   Row::AssaultRumbleAllianceRankId == result.rankId)
                         .all());
}

// Who has left his alliance since has no part in its rank.
std::string tellAllianceRank(const EventResult& result) {
    return UserAllianceDataManager::getInstance().getAllianceId() == 0
               ? rzresource::paar_ranking::RANKING_NOT_PARTICIPATED.get()
               : formatText(
                     rzresource::paar_reward::RANKING_RESULT_ALLIANCE_RANK.get(),
                     AllianceRank::load(AllianceRank::Event::Arena, result.rankId).getText());
}

// The player's own place has a plate; an alliance has the name of its rank.
void addHalf(Article& article, const StringResource& title, const std::string& rankName,
             const Standing& standing) {
    using namespace rzresource::paar_reward;
    // Leaves out the title too, so the article has no heading without lines below it.
    if (standing.state == Standing::State::NotTakenPart) {
        return;
    }
    article.say(title.get(), FontCodes::FONT_COLOR_YELLOW);
    const std::string place = standing.isPlaced()
                                  ? formatText(RANKING_RESULT_RANKING_RANK.get(), standing.place)
                                  : RANKING_RESULT_OUTOFRANKING.get();
    // The presence of a rank name chooses the look: without one the place goes on the plate, with
    // one both are plain lines, the rank above the place.
    if (rankName.empty()) {
        article.showPlace("assault_rumble_season_class_bg.png", place);
    } else {
        article.say(rankName);
        article.say(place);
    }
    if (!standing.rate.empty()) {
        article.say(formatText(RANKING_RESULT_RATE.get(), standing.rate));
    }
}

Node* createArenaArticle(const EventResult& result, std::function<void()> done) {
    using namespace rzresource::paar_reward;
    const Rewards own = findPlayersGifts(result);
    const Rewards alliance = findAllianceGifts(result);
    // One side with gifts is enough for the article. With none on either side done is dropped
    // uncalled, and null tells the caller to go on by himself.
    if (own.empty() && alliance.empty()) {
        return nullptr;
    }
    const auto* event = masterRow<MstAssaultRumbleEventModel>(result.eventId);
    Article article;
    if (event) {
        article.say(tellPeriod(RANKING_RESULT_FORMAT, RANKING_RESULT_DATE_FORMAT, event->startAt,
                               event->endAt));
        article.say(RANKING_RESULT_SCHEDULE_AFTER.get());
    }
    addHalf(article, RANKING_RESULT_USER_RANKING, "", result.own);
    addHalf(article, RANKING_RESULT_ALLIANCE_RANKING, tellAllianceRank(result), result.alliance);
    article.say(RANKING_RESULT_ARTICLE_1.get());
    article.say(RANKING_RESULT_ARTICLE_2.get());
    if (!own.empty()) {
        article.say(RANKING_RESULT_ARTICLE_USER.get());
        article.give(own);
    }
    if (!alliance.empty()) {
        article.say(RANKING_RESULT_ARTICLE_ALLIANCE.get());
        article.give(alliance);
    }
    return ResultFilm::create(
        {.file = "assault_rumble_season_reward.ssd",
         .extras = {{"button_on", article.build()}},
         .button = createButton("assault_rumble_season_btn_close.png", {160, 75})},
        std::move(done));
}

// What stands on a half of the film: a place with its rate; for an alliance its rank before it, and
// the emblem above.
struct ResultPlaceLook {
    RZCompactLabelAtlas::DefinedOptionKey digits;
    const char* unit;
    // The y of the line with the place, from which the others are measured: the rate is 18 below
    // and the emblem's foot 7 above. At -13 that gives -31 and -6.
    float height;
    std::string rankName = {};
    // Not in a tree yet; createPlace() adds it, but only for a standing with a place.
    Node* emblem = nullptr;
};

// Draws one half as a node whose parts are centred on x 0. There are three outcomes: a dash for
// who didn't take part, a picture for who is outside the ranking, else the line with the place,
// its rate and perhaps an emblem.
Node* createPlace(const Standing& standing, const ResultPlaceLook& look) {
    using namespace rzresource::paar_reward;
    constexpr float kGap = 4;
    constexpr float kRateBelow = 18;
    Node* const node = Node::create();
    const auto add = [node](Node* child, float y) {
        child->setPosition({0, y});
        node->addChild(child);
    };
    const auto createText = [](const std::string& text, RZLabelTTF::FONT_PATTERN pattern) {
        return RZLabelTTF::createNormalFont(text, pattern);
    };
    // Tested before isPlaced(), as otherwise this case couldn't be told from being outside the
    // ranking.
    if (standing.state == Standing::State::NotTakenPart) {
        add(createText("-", RZLabelTTF::FONT_PATTERN_21), 0);
        return node;
    }
    if (!standing.isPlaced()) {
        add(UtilityForLayout::safeCreateForCCSprite("assault_rumble_season_txt_outside.png"), 0);
        return node;
    }
    Node* const line = Node::create();
    if (!look.rankName.empty()) {
        // alignChildren() sets the children in a row in the order they are added, so rank name,
        // number and unit must be added like that.
        line->addChild(createText(look.rankName, RZLabelTTF::FONT_PATTERN_12));
    }
    Node* const number = RZCompactLabelAtlas::create(std::to_string(standing.place), look.digits);
    line->addChild(number);
    line->addChild(UtilityForLayout::safeCreateForCCSprite(look.unit));
    UtilityForLayout::alignChildren(line, {1, 0}, {0, 0.5f}, kGap);
    // add() puts the anchor at x 0, so the line is centred whatever its width.
    line->setAnchorPoint({0.5f, 0.5f});
    add(line, look.height);
    add(createText(formatText(RANKING_RESULT_RATE.get(), standing.rate),
                   RZLabelTTF::FONT_PATTERN_12),
        look.height - kRateBelow);
    if (look.emblem) {
        // Anchored at its lower edge, so a taller emblem grows upwards and doesn't cover the
        // place.
        look.emblem->setAnchorPoint({0.5f, 0});
        add(look.emblem, look.height + 7);
    }
    return node;
}

Node* createArenaPlaces(const EventResult& result, std::function<void()> done) {
    ResultPlaceLook alliance{.digits = RZCompactLabelAtlas::ASSAULT_RUMBLE_SINGLE_SCORE,
                             .unit = "assault_rumble_season_txt_class_alliance.png",
                             .height = -13};
    // The emblem is made only for a placed alliance, since createPlace() returns before adding it
    // in the other cases and the node would be left without a parent.
    if (result.alliance.isPlaced()) {
        alliance.emblem = UtilityForLayout::safeCreateForCCSprite(
            AllianceRankEmblemHelper::getAllianceRankEmblemName(
                result.rankId, "assault_rumble_alliance_rank_%02d_%02d.png",
                AllianceRank::Event::Arena));
        alliance.rankName = tellAllianceRank(result);
    }
    return ResultFilm::create(
        {.file = "assault_rumble_season_result.ssd",
         .guests = {{.part = "dummy_self",
                     .node = createPlace(result.own,
                                         {.digits = RZCompactLabelAtlas::ASSAULT_RUMBLE_SCORE,
                                          .unit = "assault_rumble_season_txt_class_self.png",
                                          .height = -3}),
                     .mark = "count_on"},
                    {.part = "dummy_alliance",
                     .node = createPlace(result.alliance, alliance),
                     .mark = "count_on"}},
         .button = createButton("assault_rumble_season_btn_close.png", {160, 113})},
        std::move(done));
}

}  // namespace

Node* createEventResult(RZSceneBase& screen, const EventResult& result,
                        std::function<void()> done) {
    // Exactly one case takes done. There is no default, so a kind without a case ends at the null
    // below, and done isn't called.
    switch (result.of) {
    case EventResult::Of::BoardGame:
        return GiftsLayer::createNotice(screen, tellLeague(result), std::move(done));
    case EventResult::Of::Festival:
        return GiftsLayer::createNotice(screen, tellFestival(result), std::move(done));
    case EventResult::Of::ArenaEvent: return createArenaPlaces(result, std::move(done));
    case EventResult::Of::ArenaEventGifts: return createArenaArticle(result, std::move(done));
    case EventResult::Of::RunGame: return createRunGame(result, std::move(done));
    }
    return nullptr;
}
