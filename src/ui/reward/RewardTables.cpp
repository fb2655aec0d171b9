/*
 * Turns rows of reward tables from the master data into lists of RewardGroup for the arena, raids,
 * the board game and other events. Most methods load their rows and pass them to groupBy with a
 * key and a function that makes a group's heading, often by way of a helper for places, amounts or
 * alliance ranks. Sorting comes before grouping, since groups keep the order of their first rows.
 * The player's standing or count marks groups as own or reached, and some lists are reordered or
 * get a balloon afterwards.
 */
#include "ui/reward/RewardTables.h"

#include <algorithm>

#include "db/master/MstAssaultRumbleEventAllianceRankRateReward.h"
#include "db/master/MstAssaultRumbleEventRankReward.h"
#include "db/master/MstGreatFeastRankingReward.h"
#include "db/models/master/arena/MstZurovezEraroChallengeRewardModel.h"
#include "db/models/master/arena/MstZurovezEraroGpWinBonusModel.h"
#include "db/models/master/arena/MstZurovezEraroStageRankingRewardModel.h"
#include "db/models/master/boardgame/MstMapGameLeagueModel.h"
#include "db/models/master/boardgame/MstMapGameLeagueRankRateRewardsModel.h"
#include "db/models/master/boardgame/MstMapGameLeagueRankRewardsModel.h"
#include "db/models/master/boardgame/MstMapGamePointBonusModel.h"
#include "db/models/master/boardgame/MstMapGamePointModel.h"
#include "db/models/master/raid/MstVinclaBattleEventAllianceMissionRewardModel.h"
#include "db/models/master/raid/MstVinclaBattleEventAllianceRankRateRewardModel.h"
#include "db/models/master/raid/MstVinclaBattleEventAllianceRankRewardModel.h"
#include "db/models/master/raid/MstVinclaBattleEventRankRewardModel.h"
#include "db/models/master/rungame/MstRunGameEventModel.h"
#include "db/models/master/rungame/MstRunGameEventRankRewardModel.h"
#include "db/models/master/rungame/MstRunGameRankConditionModel.h"
#include "db/models/master/rungame/MstRunGameRankModel.h"
#include "db/models/master/trail/MstTrailEventBossRewardModel.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "text/great_feast_ranking_reward.h"
#include "text/mapgame_ranking.h"
#include "text/rungame_reward.h"
#include "text/trail_top.h"
#include "text/vinclabattle_reward.h"
#include "text/zurovez_eraro_reward.h"
#include "ui/reward/RewardGift.h"
#include "ui/util/NumberText.h"

using rzresource::StringResource;
using Groups = RewardTables::Groups;

namespace {

// ---- groups ----

// One group for each key, in the order of their first rows.
template <class Row, class Key, class Make>
Groups groupBy(const std::vector<Row>& rows, const Key& key, const Make& make) {
    Groups groups;
    // Maps a key to the index of its group; an index stays right when the vector grows and moves
    // its elements. Keys 5, 3, 5 give two groups: 5 with two gifts, then 3 with one.
    std::map<std::invoke_result_t<Key, const Row&>, size_t> places;
    for (const Row& row : rows) {
        // The size is read before the push below, so a new key gets the index that its group is
        // about to take. A known key leaves the map as it is.
        const auto [place, isNew] = places.try_emplace(key(row), groups.size());
        if (isNew) {
            // make sees the first row of a key and no other, so what it reads should be the same
            // in all rows of the group.
            groups.push_back(make(row));
        }
        groups[place->second].gifts.push_back(getRewardGift(row));
    }
    return groups;
}

// The sort is stable: rows with equal keys keep the order in which they came, and with it the
// gifts inside a group. It ascends, so callers that want the largest first negate the key.
template <class Row, class Key>
std::vector<Row> sorted(std::vector<Row> rows, const Key& key) {
    std::ranges::stable_sort(rows, {}, key);
    return rows;
}

// Some tables of texts want numbers, others wide digits.
std::string fill(const StringResource& format, int64_t number) {
    // The argument's type has to suit the placeholder in the text, so the text is asked first
    // which kind it holds.
    return hasFormat(format.get(), "d")
               ? formatText(format.get(), number)
               : formatText(format.get(), UtilityForKorvel::integerToZenkakuString(number));
}

std::string fill(const StringResource& format, int64_t first, int64_t last) {
    return hasFormat(format.get(), "dd")
               ? formatText(format.get(), first, last)
               : formatText(format.get(), UtilityForKorvel::integerToZenkakuString(first),
                            UtilityForKorvel::integerToZenkakuString(last));
}

// The texts are held by reference and must outlive the look; those used here are resources from
// rzresource.
struct PlaceLook {
    const StringResource& one;
    const StringResource& several;
    const char* picture = nullptr;  // for a single place among the best
    int pictures = 3;
    bool isForSeveral = false;  // also for several places, by the first of them
    const char* band = "";      // behind the others
};

RewardGroup getPlaces(const PlaceLook& look, int64_t top, int64_t bottom, const Standing& own) {
    RewardGroup group{.band = look.band};
    // By default a picture goes to a single place from 1 to 3: place 2 gets one, places 2 to 3 get
    // none. With isForSeveral and four pictures, places 4 to 10 get the picture for 4, while 5 to
    // 10 get none.
    if (look.picture && (top == bottom || look.isForSeveral) && top >= 1 && top <= look.pictures) {
        group.picture = formatText(look.picture, top);
    }
    // Equal borders are a single place. Otherwise a bottom of 0 means that the range is open
    // downwards, and the text names the top alone.
    if (top == bottom) {
        group.condition = fill(look.one, top);
    } else {
        group.condition =
            bottom == 0
                ? fill(rzresource::vinclabattle_reward::CONDITION_RANK_GREATER_THAN_TEXT, top)
                : fill(look.several, top, bottom);
    }
    group.isOwn = own.isWithin(top, bottom);
    return group;
}

template <class Row, class Top, class Bottom>
Groups groupByPlaces(std::vector<Row> rows, const PlaceLook& look, Top top, Bottom bottom,
                     const Standing& own) {
    // Sorts by the top, then the bottom, and keeps rows with the same pair together. Rows (4, 10),
    // (1, 1), (2, 3) come out as 1, 2 to 3, 4 to 10.
    const auto places = [=](const Row& row) {
        return std::pair<int64_t, int64_t>((row.*top).value(), (row.*bottom).value());
    };
    return groupBy(sorted(std::move(rows), places), places, [&](const Row& row) {
        return getPlaces(look, places(row).first, places(row).second, own);
    });
}

// The balloon stands on the group above the player's own; who is below all sees it on the last.
void addBalloon(Groups& groups, int64_t missingPoints, const Standing& own) {
    const bool isBelow = own.state == Standing::State::OutOfRange;
    const auto place = std::ranges::find_if(groups, &RewardGroup::isOwn);
    // If the first group is the player's own, none stands above it. An empty list ends here too,
    // because its begin() equals its end(). When no group is his, he must be out of range or
    // placed to get a balloon.
    if (place == groups.begin() || (place == groups.end() && !isBelow && !own.isPlaced())) {
        return;
    }
    // If the third group is his own, this is the second. If none is, place is end() and this is
    // the last group.
    std::prev(place)->missingPoints = missingPoints;
}

// One group for each amount that is enough for its gifts.
template <class Row, class Amount>
Groups groupByAmount(std::vector<Row> rows, const StringResource& text, Amount amount,
                     int64_t own) {
    const auto get = [amount](const Row& row) { return int64_t{(row.*amount).value()}; };
    // Negating the amount puts the largest first, while groups are still keyed by the amount
    // itself. Amounts 10, 30, 20 with own at 20 give 30, 20, 10, of which 20 and 10 are reached.
    return groupBy(sorted(std::move(rows), [&](const Row& row) { return -get(row); }), get,
                   [&](const Row& row) {
                       return RewardGroup{.condition = fill(text, get(row)),
                                          .isReached = own >= get(row),
                                          .isGoal = true};
                   });
}

template <class Row, class RankId>
Groups groupByAllianceRank(std::vector<Row> rows, RankId rankId, const EventStanding& standing) {
    const auto get = [rankId](const Row& row) { return int64_t{(row.*rankId).value()}; };
    return groupBy(sorted(std::move(rows), get), get, [&](const Row& row) {
        // Loaded once for a rank, however many gifts it has, because groupBy makes a group at the
        // first row of a key.
        const AllianceRank rank = AllianceRank::load(standing.event, get(row), standing.eventId);
        const std::string condition = rank.getCondition();
        RewardGroup group;
        // A rank without a condition shows its name alone, so that the format doesn't frame an
        // empty text.
        group.condition =
            condition.empty()
                ? rank.getText()
                : formatText(
                      rzresource::vinclabattle_reward::ALLIANCE_RANK_REWARD_HEADER_FORMAT.get(),
                      rank.getText(), condition);
        // The raid gets no picture here; in the arena event it goes to ranks whose first place is
        // 1, 2 or 3.
        if (standing.event == AllianceRank::Event::Arena && rank.firstPlace >= 1 &&
            rank.firstPlace <= 3) {
            group.picture = formatText("assault_rumble_label_ranking_reward_alliance_%02d.png",
                                       rank.firstPlace);
        }
        // Membership is asked as well, so that an equal rank id alone doesn't mark a group for a
        // player without an alliance.
        group.isOwn = standing.isMember && standing.allianceRankId == get(row);
        return group;
    });
}

Groups raidMissions(int64_t eventId, int type, const StringResource& text, int count) {
    using Row = MstVinclaBattleEventAllianceMissionRewardModel;
    const auto needed = [](const Row& row) { return int64_t{row.requiredConditionCount.value()}; };
    // Groups ascend by the count they need; the partition then moves the reached ones behind the
    // open ones and keeps the order within both parts. Needs of 1, 5 and 10 with a count of 5 come
    // out as 10, 1, 5.
    Groups groups =
        groupBy(sorted(Row::getRewards(eventId, type), needed), needed, [&](const Row& row) {
            return RewardGroup{.condition = fill(text, needed(row)),
                               .isReached = count >= needed(row)};
        });
    std::ranges::stable_partition(groups,
                                  [](const RewardGroup& group) { return !group.isReached; });
    return groups;
}

// The looks are static because a reference to one is returned. Any event but Raid gets the arena's
// labels.
const PlaceLook& eventLook(AllianceRank::Event event) {
    using namespace rzresource::vinclabattle_reward;
    static const PlaceLook raid{CONDITION_RANK_TEXT, CONDITION_RANK_WITHIN_TEXT,
                                "vinclabattle_label_ranking_reward_%02d.png"};
    static const PlaceLook arena{CONDITION_RANK_TEXT, CONDITION_RANK_WITHIN_TEXT,
                                 "assault_rumble_label_ranking_reward_%02d.png"};
    return event == AllianceRank::Event::Raid ? raid : arena;
}

}  // namespace

// ---- the arena ----------------------------------------------------------------------------------

namespace {

// Values of conditionType in the challenge rows, so they have to match the table.
enum ChallengeType { CHALLENGE_ENTRIES = 1, CHALLENGE_WINS = 2 };

}  // namespace

// A type other than these two gives an empty text.
std::string RewardTables::describeChallenge(int type, int64_t count) {
    using namespace rzresource::zurovez_eraro_reward;
    return type == CHALLENGE_ENTRIES ? fill(CONDITION_CHALLENGE_ENTRY, count)
           : type == CHALLENGE_WINS  ? fill(CONDITION_CHALLENGE_WIN, count)
                                     : "";
}

Groups RewardTables::arenaChallenges(int64_t seasonId, int entries, int wins) {
    using Row = MstZurovezEraroChallengeRewardModel;
    // Descending by serverId, so the row with the highest id settles a goal's place. If rows 1 and
    // 3 share a goal and row 2 has another, the groups hold 3, 1 and 2; the reversal below makes
    // the first one 1, 3.
    const auto rows = sorted(Row::getChallengeRewards(static_cast<int>(seasonId)),
                             [](const Row& row) { return -int64_t{row.serverId.value()}; });
    // The count alone wouldn't do as a key: 5 entries and 5 wins are different goals.
    const auto key = [](const Row& row) {
        return std::pair<int64_t, int64_t>(row.conditionType.value(),
                                           row.requiredConditionCount.value());
    };
    Groups groups = groupBy(rows, key, [&](const Row& row) {
        const auto [type, count] = key(row);
        // Any type but entries is measured by the wins.
        return RewardGroup{.condition = describeChallenge(static_cast<int>(type), count),
                           .isReached = (type == CHALLENGE_ENTRIES ? entries : wins) >= count,
                           .isGoal = true};
    });
    // The rows came with the last one first, which turned the gifts of each goal round.
    for (RewardGroup& group : groups) {
        std::ranges::reverse(group.gifts);
    }
    // Has to be stable, or the order by serverId would be lost among the open goals and among the
    // reached ones.
    std::ranges::stable_partition(groups,
                                  [](const RewardGroup& group) { return !group.isReached; });
    return groups;
}

Groups RewardTables::arenaPlaces(int64_t seasonId, const std::string& stageType,
                                 const Standing& own, int64_t missingPoints) {
    using namespace rzresource::zurovez_eraro_reward;
    using Row = MstZurovezEraroStageRankingRewardModel;
    // The look names no picture, so first places get a text like the rest.
    Groups groups = groupByPlaces(
        Row::getStageRankingRewards(static_cast<int>(seasonId), stageType),
        {CONDITION_RANK_TEXT, CONDITION_RANK_WITHIN_TEXT}, &Row::minRanking, &Row::maxRanking, own);
    // Narrower than the test in addBalloon: being out of range isn't enough for a balloon in this
    // list.
    if (own.isPlaced()) {
        addBalloon(groups, missingPoints, own);
    }
    // While the stage runs the list opens where the player stands, or at its end.
    if (own.state != Standing::State::None && !groups.empty()) {
        // back() needs at least one group, which is why an empty list is ruled out first.
        const auto place = std::ranges::find_if(groups, &RewardGroup::isOwn);
        (place == groups.end() ? groups.back() : *place).isStart = true;
    }
    return groups;
}

Groups RewardTables::grandParty(int64_t partyId, int wins) {
    using Row = MstZurovezEraroGpWinBonusModel;
    // The number of wins is the amount, so the bonus for the most wins comes first.
    return groupByAmount(Row::getGpWinBonuses(static_cast<int>(partyId)),
                         rzresource::zurovez_eraro_reward::GP_GONDITION_WIN_COUNT, &Row::winCount,
                         wins);
}

// ---- raids and the alliances' arena event -------------------------------------------------------

Groups RewardTables::allianceRanks(const EventStanding& standing) {
    // The two events keep their rows in tables of different types. The helper takes the column as
    // a member pointer, so both go through the same grouping.
    if (standing.event == AllianceRank::Event::Raid) {
        using Row = MstVinclaBattleEventAllianceRankRateRewardModel;
        return groupByAllianceRank(Row::getRewards(static_cast<int>(standing.eventId)),
                                   &Row::vinclaAllianceRankId, standing);
    }
    using Row = masterdb10::MstAssaultRumbleEventAllianceRankRateReward;
    return groupByAllianceRank(findRows<Row>(Row::AssaultRumbleEventId == standing.eventId).all(),
                               &Row::assaultRumbleAllianceRankId, standing);
}

Groups RewardTables::players(const EventStanding& standing) {
    const PlaceLook& look = eventLook(standing.event);
    if (standing.event == AllianceRank::Event::Raid) {
        using Row = MstVinclaBattleEventRankRewardModel;
        return groupByPlaces(Row::getRewards(static_cast<int>(standing.eventId)), look,
                             &Row::rankTop, &Row::rankBottom, standing.own);
    }
    using Row = masterdb10::MstAssaultRumbleEventRankReward;
    return groupByPlaces(findRows<Row>(Row::AssaultRumbleEventId == standing.eventId).all(), look,
                         &Row::rankTop, &Row::rankBottom, standing.own);
}

Groups RewardTables::raidAlliances(const EventStanding& standing) {
    using Row = MstVinclaBattleEventAllianceRankRewardModel;
    // Groups are marked by the alliance's standing here, where players() goes by the player's own.
    // The labels are the same as for the raid's players.
    return groupByPlaces(Row::getRewards(static_cast<int>(standing.eventId)),
                         eventLook(AllianceRank::Event::Raid), &Row::rankTop, &Row::rankBottom,
                         standing.alliance);
}

Groups RewardTables::raidBattles(int64_t eventId, int count) {
    // The type picks the rows and has to go with the text: 1 with the clear format here, 2 with
    // the rescue format in raidRescues.
    return raidMissions(eventId, 1, rzresource::vinclabattle_reward::MISSION_TITLE_FORMAT_CLEAR,
                        count);
}

Groups RewardTables::raidRescues(int64_t eventId, int count) {
    return raidMissions(eventId, 2, rzresource::vinclabattle_reward::MISSION_TITLE_FORMAT_RESCUE,
                        count);
}

// ---- the board game -----------------------------------------------------------------------------

namespace {

constexpr const char* kLeagueBand = "mapbattle_ranking_box_long_bg.png";

}  // namespace

Groups RewardTables::leaguePlaces(int leagueId, const LeagueFigures& own) {
    using namespace rzresource::mapgame_ranking;
    using Row = MstMapGameLeagueRankRewardsModel;
    // The band is set for all groups, also for those that get a picture because they start at
    // places 1 to 4.
    Groups groups = groupByPlaces(Row::getLeagueRankRewards(leagueId),
                                  {.one = RANKING_REWARD_RANK_FORMAT,
                                   .several = RANKING_REWARD_RANK_TO_RANK_FORMAT,
                                   .picture = "mapbattle_ranking_box_long_%02d.png",
                                   .pictures = 4,
                                   .isForSeveral = true,
                                   .band = kLeagueBand},
                                  &Row::rankTop, &Row::rankBottom, own.own);
    // Asked for in any state, unlike in arenaPlaces, so a player who is out of range gets the
    // balloon on the last group.
    addBalloon(groups, own.missingForPlace, own.own);
    return groups;
}

Groups RewardTables::leagueRates(int leagueId, const LeagueFigures& own) {
    using Row = MstMapGameLeagueRankRateRewardsModel;
    // Rates are text in the rows and in the standing. As text, 10 would sort before 9, so both
    // sides go through the same conversion before they are compared.
    const int rate = MstMapGameLeagueModel::convertRateStringToInteger(own.own.rate);
    const auto key = [](const Row& row) {
        return std::pair<int, int>(
            MstMapGameLeagueModel::convertRateStringToInteger(row.rankRateTop),
            MstMapGameLeagueModel::convertRateStringToInteger(row.rankRateBottom));
    };
    auto rows = Row::getLeagueRankRewards(leagueId);
    // Drops rows with a border that converts to a negative number; they would otherwise sort to
    // the front. Since the tops left are 0 or more, a negative rate of the player's falls into no
    // group.
    std::erase_if(rows, [&key](const Row& row) {
        const auto [top, bottom] = key(row);
        return top < 0 || bottom < 0;
    });
    Groups groups = groupBy(sorted(std::move(rows), key), key, [&](const Row& row) {
        const auto [top, bottom] = key(row);
        // The digits show the borders as the rows spell them; the converted numbers serve the
        // comparison, in which both borders belong to the range.
        return RewardGroup{.digits = row.rankRateTop.value() + ":" + row.rankRateBottom.value(),
                           .isOwn = rate >= top && rate <= bottom};
    });
    for (size_t i = 0; i < groups.size(); ++i) {
        // The best have colours of their own.
        constexpr size_t kFirst = 6;
        constexpr size_t kLast = 10;
        // The number rises with the index and stops at 10: the first five groups get 06 to 10, and
        // later ones stay at 10. It depends on the order from the sort above, not on the rates
        // themselves.
        groups[i].band = formatText("mapbattle_ranking_box_long_%02d.png",
                                    static_cast<int>(std::min(kFirst + i, kLast)));
    }
    addBalloon(groups, own.missingForRate, own.own);
    return groups;
}

Groups RewardTables::leaguePoints(int leagueId, const LeagueFigures& own) {
    using Bonus = MstMapGamePointBonusModel;
    // The ids are gathered first, so that one query fetches the gifts of all goals.
    std::vector<int> ids;
    const auto goals = MstMapGamePointModel::getTotalPoints(leagueId);
    for (const auto& goal : goals) {
        ids.push_back(goal.serverId);
    }
    std::map<int, std::vector<RewardGroup::Gift>> gifts;
    // Within a goal the gifts with the highest Pickup come first, because push_back keeps the
    // order of the query.
    for (const Bonus& bonus : findRows<Bonus>(Bonus::MapGameTotalPointId.in(ids))
                                  .orderByDescending(Bonus::Pickup)
                                  .all()) {
        gifts[bonus.mapGameTotalPointId].push_back(getRewardGift(bonus));
    }
    Groups groups;
    for (const auto& goal : goals) {
        // Groups follow the order of the goals. A goal without bonuses gets an empty list of
        // gifts, which operator[] makes on the spot. The gifts are moved out of the map, so they
        // can't be read from it again. Points below 0 turn isGoal off for the whole list.
        groups.push_back(
            {.condition =
                 std::string("<col=5>") +
                 rzresource::mapgame_ranking::INDIVIDUAL_REWARD_TREASUREPOINT_DESCRIPTION.get(),
             .band = kLeagueBand,
             .sign = "treasurepoint_icon_s.png",
             .value =
                 fill(rzresource::mapgame_ranking::RANKING_TREASUREPOINT_FORMAT, goal.targetPoint),
             .gifts = std::move(gifts[goal.serverId]),
             .isReached = own.points >= goal.targetPoint,
             .isGoal = own.points >= 0});
    }
    return groups;
}

// ---- others -------------------------------------------------------------------------------------

Groups RewardTables::festival(int64_t festivalId) {
    using namespace rzresource::great_feast_ranking_reward;
    using Row = masterdb8::MstGreatFeastRankingReward;
    // A default standing goes in, as this list isn't told the player's. The number of pictures
    // stays at 3, so places 3 to 5 get the picture for 3, and places 4 to 5 get none.
    return groupByPlaces(findRows<Row>(Row::GreatFeastId == festivalId).all(),
                         {.one = RANK_FORMAT,
                          .several = RANK_TEXT,
                          .picture = "common_ranking_label_reward_%02d.png",
                          .isForSeveral = true},
                         &Row::rankingTop, &Row::rankingBottom, {});
}

Groups RewardTables::trail(int64_t eventId, int defeatLevel) {
    using Row = MstTrailEventBossRewardModel;
    // The level is the amount here: a defeatLevel of 20 also reaches the groups for 10 and 15.
    return groupByAmount(Row::getDefeatRewards(static_cast<int>(eventId)),
                         rzresource::trail_top::DEFEAT_REWARD_LIST_CONDITION_DEFEAT_LEVEL,
                         &Row::level, defeatLevel);
}

namespace {

// The best have no upper border, the last no lower one.
std::string describeRunRank(const std::string& name, const MstRunGameRankConditionModel* rates,
                            bool isFirst, bool isLast) {
    using namespace rzresource::rungame_reward;
    // A rank without a row of rates still gets a heading, its bare name.
    if (!rates) {
        return name;
    }
    const std::string& top = rates->rankRateTop.value();
    const std::string& bottom = rates->rankRateBottom.value();
    // isFirst is asked before isLast, so a lone rank, which is both, shows its lower border. With
    // borders 5 and 10 a middle rank shows both, the first one 10 and the last one 5.
    return isFirst  ? formatText(REWARD_ITEM_TOP_RANK_TEXT.get(), name, bottom)
           : isLast ? formatText(REWARD_ITEM_BOTTOM_TEXT.get(), name, top)
                    : formatText(REWARD_ITEM_RANK_TEXT.get(), name, top, bottom);
}

}  // namespace

Groups RewardTables::runGame(int64_t eventId, int64_t rankId,
                             const std::map<int64_t, int64_t>& borders) {
    using namespace rzresource::rungame_reward;
    using Row = MstRunGameEventRankRewardModel;
    using Rates = MstRunGameRankConditionModel;
    const auto get = [](const Row& row) { return int64_t{row.runGameRankId.value()}; };
    // Ascending by rank id, so front() and back() hold the first and the last rank for the checks
    // below. These compare ids and not rows, since a rank may have several rows.
    const std::vector<Row> rows = sorted(Row::getRewards(eventId), get);
    const std::vector<Rates> rates =
        Rates::getRankCondition(MstRunGameEventModel::getRankConditionGroup(eventId));
    // The function runs for existing rows, so front() and back() aren't called on an empty vector.
    return groupBy(rows, get, [&](const Row& row) {
        const int64_t id = get(row);
        const bool isFirst = id == get(rows.front());
        const bool isLast = id == get(rows.back());
        // The rank's own row of rates, not the player's rank; that one is compared through rankId
        // below.
        const auto own = std::ranges::find(
            rates, id, [](const Rates& each) { return int64_t{each.runGameRankId.value()}; });
        const auto border = borders.find(id);
        // The last rank shows no border, whatever the map holds. For another one, a border of 1200
        // gives RANK_NOW, a blank and the text with 1200; a missing border or one below 1 gives
        // NONE_POINT.
        const std::string points =
            isLast || border == borders.end() || border->second < 1
                ? NONE_POINT.get()
                : RANK_NOW.get() + std::string(" ") +
                      formatText(REWARD_BORDER_POINT.get(), std::to_string(border->second));
        return RewardGroup{
            .condition = describeRunRank(MstRunGameRankModel::getRankName(id),
                                         own == rates.end() ? nullptr : &*own, isFirst, isLast),
            .value = points,
            .isOwn = id == rankId};
    });
}
