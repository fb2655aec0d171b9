/*
 * Turns the ids of rewards into contents for popups, and counts the tickets among rewards. The ids
 * are looked up in the master data, the rows become contents for icons or rows of a list, and
 * these go into functions that build the nodes later, when a popup asks for its picture. Such a
 * function therefore holds copies of what it shows. Challenges and party wins give at most one
 * popup each, while a win against a computer opponent can give several, in the order in which they
 * are returned.
 */
#include "scenes/arena/ArenaRewards.h"

#include <set>
#include <utility>

#include "data/island/MiningIslandDataManager.h"
#include "db/master/MstPiratesCpuReward.h"
#include "db/models/Rows.h"
#include "db/models/master/arena/MstZurovezEraroChallengeRewardModel.h"
#include "db/models/master/arena/MstZurovezEraroGpWinBonusModel.h"
#include "db/models/user/UserConditionModel.h"
#include "engine/Sprite.h"
#include "framework/core/Log.h"
#include "framework/core/TextFormat.h"
#include "text/zurovez_eraro_battle_result.h"
#include "text/zurovez_eraro_top.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/zurovez_eraro_battle_result.h"
#include "ui/layout/zurovez_eraro_gp_top.h"
#include "ui/layout/zurovez_eraro_result.h"
#include "ui/layout/zurovez_eraro_top.h"
#include "ui/reward/RewardList.h"
#include "ui/reward/RewardPopupHelper.h"
#include "ui/reward/RewardTables.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;

namespace layout = rzlayout::zurovez_eraro_top;
namespace text = rzresource::zurovez_eraro_battle_result;

namespace {

using Challenge = MstZurovezEraroChallengeRewardModel;
using Win = masterdb10::MstPiratesCpuReward;

constexpr float kWidth = 240;
// Set relative to the popup's own priority, so that the two keep their distance if that one
// changes.
constexpr int kListPriority = RewardPopupHelper::TOUCH_PRIORITY - 2;

// What the master data lack is left out.
template <class Row>
std::vector<Row> findRewards(const std::vector<int64_t>& ids) {
    // Keeps the order of the ids, and an id given twice gives its row twice. With ids 3, 9, 3 and
    // no row for 9, the result is row 3 two times and one warning in the log.
    std::vector<Row> rows;
    for (const int64_t id : ids) {
        if (const auto row = findRows<Row>(Row::ServerId == id).first()) {
            rows.push_back(*row);
        } else {
            logMessage(LogLevel::Warning, "ArenaRewards", "no reward %lld",
                       static_cast<long long>(id));
        }
    }
    return rows;
}

// Works for each kind of row that has these four columns. There is one content for each row in the
// same order, and win relies on this when it reads both by one index.
template <class Row>
std::vector<RewardContent> contentsOf(const std::vector<Row>& rows) {
    std::vector<RewardContent> contents;
    for (const Row& row : rows) {
        contents.push_back({.type = row.contentType,
                            .id = row.contentId,
                            .quantity = static_cast<int>(row.quantity),
                            .image = row.rewardImageFileName});
    }
    return contents;
}

// Fills in what the popups have in common; callers then change the frame, the button and other
// parts. list runs after the caller has returned, so it must own what it uses and not refer to
// local variables.
RewardPopupContent listPopup(const std::string& title, std::function<Node*()> list) {
    return {.titleAnimation = title, .banner = "", .plate = "", .picture = std::move(list)};
}

std::string beaten(const std::string& opponent) {
    return formatText(text::COMP_DEFEAT_CPU.get(), opponent);
}

void addWords(Node* news, const std::string& words, FontCodes::FONT_PATTERN pattern, float y,
              float width = kWidth) {
    RZTextArea* const area = RZTextArea::createTextAreaAutoResizeHeight(
        words, width, {.pattern = pattern, .alignment = RZTextArea::FONT_ALIGNMENT_CENTER});
    // With the anchor in the middle, a text of several lines grows evenly up and down from y
    // instead of running into the picture on one side.
    area->setAnchorPoint({0.5f, 0.5f});
    area->setPosition({0, y});
    news->addChild(area);
}

// A picture with a line above it and words below.
Node* createNews(const std::string& picture, const std::string& opponent,
                 const std::string& words) {
    constexpr float kDistance = 110;
    // The parts are placed around the origin of the node, with the picture at 0 and the texts 110
    // away on either side. addFacility counts on this origin.
    Node* const news = engine::make<Node>();
    news->addChild(UtilityForLayout::safeCreateForCCSprite(picture));
    addWords(news, beaten(opponent), FontCodes::FONT_PATTERN_12, kDistance);
    addWords(news, words, FontCodes::FONT_PATTERN_14, -kDistance);
    return news;
}

// In the box of the news.
void addFacility(Node* news, const std::string& picture, const std::string& description) {
    // Both heights lie within the 110 that createNews leaves on either side, and the text is
    // narrower than its lines, 220 against 240.
    constexpr float kPicture = 30;
    constexpr float kWords = -54;
    constexpr float kRoom = 220;
    RZSSPlayer* const player = UtilityForLayout::safeCreateForSSPlayer(picture);
    player->setPosition({0, kPicture});
    news->addChild(player);
    addWords(news, description, FontCodes::FONT_PATTERN_10, kWords, kRoom);
}

// A picture, and beside it what it is.
Node* createRow(const RewardContent& reward, const std::string& description) {
    constexpr engine::Size kRow{kWidth, 46};
    constexpr float kIcon = 50;
    constexpr float kSide = 38;
    constexpr engine::Point kWords{95, 13};
    Node* const row = engine::make<Node>();
    row->setContentSize(kRow);
    engine::Sprite* const icon = UtilityForLayout::safeCreateForCCSprite(reward.getIconFilename());
    // Brings icons to one width: one that is 76 wide is scaled by 38 / 76 = 0.5. A width of 0
    // would make the division fail, so such an icon keeps its scale.
    if (const float width = icon->getContentSize().width; width > 0) {
        icon->setScale(kSide / width);
    }
    icon->setPosition({kIcon, kRow.height / 2});
    row->addChild(icon);
    RZSlideText* const words = RZSlideText::create(
        description, {.width = 130, .height = 20, .pattern = FontCodes::FONT_PATTERN_12});
    words->setPosition(kWords);
    words->startInnerScheduler();
    row->addChild(words);
    return row;
}

}  // namespace

std::vector<RewardPopupContent> ArenaRewards::challenges(const std::vector<int64_t>& rewardIds) {
    const auto rewards = findRewards<Challenge>(rewardIds);
    // Without a row that could be found there is no popup, rather than an empty one.
    if (rewards.empty()) {
        return {};
    }
    return {listPopup("pa_challenge_pop_title_finish_accept_anim.ssd", [rewards] {
        RewardList list(kWidth);
        // The list is filled from its foot upwards: first the icons, then the words that stand
        // above them, and the conditions last.
        list.addIcons(contentsOf(rewards));
        list.addText(rzresource::zurovez_eraro_top::CHALLENGE_REWARD_RECIEVE_POPUP_FOLLOWING,
                     layout::CHALLENGE_REWARD_RECIEVE_POPUP_FOLLOWING);
        list.addPicture("common_line_rope_l.png");
        // Several rewards may be for one challenge.
        std::set<std::string> conditions;
        // Backwards, so that the conditions read downwards in the order of the rewards. insert
        // tells whether a condition is new, so for conditions A, B, A the second A is added, then
        // B, and the first A is passed over: the player reads B, A.
        for (auto reward = rewards.rbegin(); reward != rewards.rend(); ++reward) {
            const std::string condition = RewardTables::describeChallenge(
                reward->conditionType, reward->requiredConditionCount);
            if (!condition.empty() && conditions.insert(condition).second) {
                list.addText(
                    formatText(
                        rzresource::zurovez_eraro_top::CHALLENGE_REWARD_RECIEVE_POPUP_CONDITION
                            .get(),
                        condition),
                    layout::CHALLENGE_REWARD_RECIEVE_POPUP_CONDITION);
            }
        }
        return list.build(kListPriority);
    })};
}

std::vector<RewardPopupContent> ArenaRewards::partyWins(const std::vector<int64_t>& bonusIds) {
    const auto bonuses = findRewards<MstZurovezEraroGpWinBonusModel>(bonusIds);
    // As with challenges, no known bonus means no popup, and several bonuses share one.
    if (bonuses.empty()) {
        return {};
    }
    RewardPopupContent popup = listPopup("", [bonuses] {
        using namespace rzlayout::zurovez_eraro_gp_top;
        constexpr float kGap = 8;
        RewardList list(222, {.height = 285, .opacity = 144});
        list.addIcons(contentsOf(bonuses));
        // The second line of the congratulations goes in before the first, since the list grows
        // upwards.
        list.addText(rzresource::zurovez_eraro_top::GP_REWARD_RECIEVE_POPUP_CONGRATS2,
                     REWARD_RECIEVE_CONGRATS2);
        list.addText(rzresource::zurovez_eraro_top::GP_REWARD_RECIEVE_POPUP_CONGRATS1,
                     REWARD_RECIEVE_CONGRATS1, kGap);
        return list.build(kListPriority);
    });
    popup.frame = "grand_party_reward_season_window.png";
    // The popup gets a pointer, so this has to be an object that outlives it, as the layouts at
    // namespace scope do.
    popup.button = &rzlayout::zurovez_eraro_result::REWARD_CLOSE_BUTTON;
    return {popup};
}

// Other gifts add 0: tickets of 3 and 2 with something else between them give 5. The sum is kept
// in 64 bits and narrowed once at the end.
int ArenaRewards::countTickets(const std::vector<QuestResult::Bonus>& gifts) {
    int64_t tickets = 0;
    for (const QuestResult::Bonus& gift : gifts) {
        tickets += gift.kind == QuestResult::REWARD_ARENA_TICKET ? Reward(gift).quantity : 0;
    }
    return static_cast<int>(tickets);
}

// Goes by the end of the content type, so whatever stands before that ending also counts. Ids
// without a row add nothing, and an id given twice counts twice.
int ArenaRewards::countTickets(const std::vector<int64_t>& rewardIds) {
    int tickets = 0;
    for (const Challenge& reward : findRewards<Challenge>(rewardIds)) {
        tickets += reward.contentType.value().ends_with("PiratesTicket")
                       ? static_cast<int>(reward.quantity)
                       : 0;
    }
    return tickets;
}

// The first reward alone decides. A win that opens the rival matches gives 0 even if that reward
// is a facility, and win then lists it like other rewards.
int64_t ArenaRewards::findFacility(const ComputerWin& win) {
    const auto rewards = findRewards<Win>(win.rewardIds);
    return !win.opensRivalMatches && !rewards.empty() &&
                   rewards.front().contentType.value() == "Facility"
               ? static_cast<int64_t>(rewards.front().contentId)
               : 0;
}

// The order is the list of rewards, the rival matches, the island, the facility. The list and the
// facility exclude each other through facilityId, and so do the rival matches and the facility. A
// win that opens the island with a facility thus gives two popups, and one with plain rewards and
// rival matches gives two others.
std::vector<RewardPopupContent> ArenaRewards::win(const ComputerWin& win,
                                                  const std::function<void()>& explainFacility) {
    std::vector<RewardPopupContent> popups;
    const auto rewards = findRewards<Win>(win.rewardIds);
    const int64_t facilityId = findFacility(win);
    if (!rewards.empty() && facilityId == 0) {
        popups.push_back(listPopup("pa_single_match_title_reward_anim.ssd", [rewards,
                                                                             name = win.opponent] {
            RewardList list(kWidth);
            const std::vector<RewardContent> contents = contentsOf(rewards);
            // Counts from size down to 1 and uses i - 1, because an unsigned index could not go
            // below 0 to end the loop. Three rewards are added as 2, 1, 0 and read downwards as 0,
            // 1, 2.
            for (size_t i = rewards.size(); i > 0; --i) {
                list.add(createRow(contents[i - 1], rewards[i - 1].description), 0);
            }
            list.addText(rzresource::zurovez_eraro_top::CHALLENGE_REWARD_RECIEVE_POPUP_FOLLOWING,
                         layout::CHALLENGE_REWARD_RECIEVE_POPUP_FOLLOWING);
            list.addText(beaten(name), layout::CHALLENGE_REWARD_RECIEVE_POPUP_CONDITION);
            return list.build(kListPriority);
        }));
        popups.back().frame =
            rzlayout::zurovez_eraro_battle_result::CPU_REWARD_POPUP_SMALL_BG.getFilename();
    }
    // This function may use references, as it is called only within win. The inner one runs later
    // and so takes copies of the picture, the words and the opponent's name. It leaves the new
    // popup at the back of popups, where the lines after each call adjust it.
    const auto addNews = [&](const char* title, const rzlayout::Layout& frame,
                             const std::string& picture, const std::string& words) {
        popups.push_back(listPopup(title, [picture, words, name = win.opponent] {
            return createNews(picture, name, words);
        }));
        popups.back().frame = frame.getFilename();
        popups.back().titleRaise = 18;
    };
    using namespace rzlayout::zurovez_eraro_battle_result;
    if (win.opensRivalMatches) {
        addNews("pa_single_match_title_rival_anim.ssd", CPU_REWARD_POPUP_BIG_BG,
                "ZurovezEraro_single_match_box2_rival.png", text::RIVAL_MATCH_ANNOUNCE);
        popups.back().button = &CPU_REWARD_FESTIVAL_BTN;
    }
    // The island is announced only together with a facility, so the flag alone brings no popup.
    if (win.opensIsland && facilityId != 0) {
        addNews("pa_tutorial_title_saishu.ssd", MINING_ISLAND_UNLOCK_POPUP_BG,
                "ui_zurovez_eraro_tutorial_img_saishu.png", text::UNLOCK_MINING_ISLAND);
        // Replaces the 18 that addNews has set.
        popups.back().titleRaise = 30;
        popups.back().buttonRaise = -30;
    }
    // Null for no facility and also for an id that the manager has no data for; then the news of
    // the facility is left out.
    const FacilityData* const facility =
        facilityId ? MiningIslandDataManager::getInstance().getFacilityData(facilityId) : nullptr;
    if (facility) {
        // Written when the popups are made, not when they are shown, so calling win has an effect
        // beyond its result.
        UserConditionModel::setFacilityIdNewMark(facilityId, true);
        addNews("pa_single_match_title_reward_anim.ssd", CPU_REWARD_POPUP_BIG_BG,
                "ZurovezEraro_single_match_box1.png",
                formatText(text::FACILITY_ANNOUNCE.get(), facility->name));
        // Wraps the function that addNews made. The old one is copied into the new one before the
        // assignment replaces it, so news() builds the box and the facility is added inside it.
        // The picture's name and the description are copied too, so that no pointer to the
        // facility is kept.
        popups.back().picture = [news = popups.back().picture, picture = facility->getPicture(1),
                                 description = facility->description] {
            Node* const all = news();
            addFacility(all, picture, description);
            return all;
        };
        popups.back().button = &CPU_REWARD_FACILITY_BTN;
        // The explanation belongs to the last popup, after the news of the island, and is left out
        // for later facilities.
        if (win.opensIsland) {
            popups.back().shown = explainFacility;
        }
    }
    return popups;
}
