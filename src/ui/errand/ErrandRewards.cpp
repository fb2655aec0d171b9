/*
 * Turns the gifts that errands have brought into popups. add splits them: gifts of premium errands
 * get a popup each through of, the rest share one list from createList. Both take a gift's id as
 * the id of its errand and look that up in the master data, where the errand's group decides the
 * title. completed stands apart and describes the popup for a whole grade that is done.
 */
#include "ui/errand/ErrandRewards.h"

#include <algorithm>
#include <span>

#include "data/social/Invitations.h"
#include "db/models/master/home/MstErrandGroupModel.h"
#include "db/models/master/home/MstErrandModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/json/ServerObject.h"
#include "text/TaggedName.h"
#include "text/tobble_errand.h"
#include "ui/reward/EventRewards.h"
#include "ui/reward/RewardList.h"
#include "ui/reward/RewardPopupHelper.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

using namespace QuestResult;
using Group = MstErrandGroupModel;

namespace {

constexpr float kListWidth = 240;

struct Look {
    const char* groupType;
    const char* title;
    const char* frame;
};

// The last one is for all others.
constexpr Look kLooks[] = {
    {Group::TYPE_ROOKIE_NORMAL, "reward_logo_dailymission_beginner_anim.ssd", ""},
    {Group::TYPE_ROOKIE_STEADY, "reward_logo_dailymission_beginner_anim.ssd", ""},
    {Group::TYPE_MIDDLE, "reward_logo_dailymission_middle_anim.ssd", ""},
    {Group::TYPE_MASTER, "reward_logo_dailymission_master_anim.ssd", ""},
    {Group::TYPE_CHALLENGE, "reward_logo_dailymission_challenge.ssd", ""},
    {Group::TYPE_FRIEND, "reward_logo_friendmission.ssd", ""},
    {Group::TYPE_PREMIUM, "reward_logo_dailymission_premium.ssd",
     "tobbleman_reward_get_window_premium.png"},
    {"", "reward_logo_dailymission_anim.ssd", ""},
};

// Compares the text of the group type, not pointers, as one side is a std::string. An unknown type
// gets the last entry, so new entries have to go before it.
const Look& lookOf(const std::string& groupType) {
    const Look* const look = std::ranges::find(kLooks, groupType, &Look::groupType);
    return look == std::end(kLooks) ? std::end(kLooks)[-1] : *look;
}

std::string titleOf(const MstErrandModel& errand) {
    // The tags are taken off the inviter's name before it goes into the title, so they do not end
    // up in the title's words.
    return errand.getTitleWithReplace(withoutTags(Invitations::getInstance().getInviterName()));
}

engine::Node* createTitle(const std::string& words) {
    engine::Sprite* const band =
        UtilityForLayout::safeCreateForCCSprite("tobbleman_title_markey.png");
    RZSlideText* const text = RZSlideText::create(words, {.width = 230, .height = 30});
    text->setAnchorPoint({0.5f, 0.5f});
    text->setPosition(UtilityForKorvel::getNodeCenter(band->getContentSize()));
    text->startInnerScheduler();
    band->addChild(text);
    return band;
}

// Makes one popup for many gifts by gathering them in rows, one for each errand. Gifts with the
// ids 7, 9 and 7 give two rows, the first with two rewards, and the banner then counts 2 errands,
// not 3 gifts.
RewardPopupContent createList(const std::vector<Bonus>& gifts) {
    struct Row {
        int64_t group = 0;
        int64_t errand = 0;
        std::string title;
        std::vector<RewardContent> rewards;
    };
    std::vector<Row> rows;
    for (const Bonus& gift : gifts) {
        auto row = std::ranges::find(rows, gift.id, &Row::errand);
        if (row == rows.end()) {
            const auto errand = MstErrandModel::getErrand(gift.id);
            // An errand missing from the master data still gets its row, with group 0 and no
            // title, so its gifts are shown all the same.
            rows.push_back({errand ? errand->errandGroupId.value() : 0, gift.id,
                            errand ? titleOf(*errand) : std::string()});
            // push_back may have moved the rows, so the iterator is taken anew before it is used.
            row = std::prev(rows.end());
        }
        row->rewards.push_back(EventRewards::contentOf(gift));
    }
    // By group first, then by errand within the group, whatever order the gifts came in.
    std::ranges::sort(rows, {}, [](const Row& row) { return std::pair(row.group, row.errand); });
    // The rows are copied into the closure because the popup keeps it as its picture and calls it
    // after this function has returned.
    const auto createList = [rows] {
        RewardList list(
            kListWidth,
            {.height = 200, .icon = 45, .column = 46, .row = 50, .count = RewardCount::Digits});
        // Goes from the last row to the first and adds the icons before their title. Both orders
        // are reversed together; turning one alone would part the titles from their gifts.
        for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
            list.addIcons(row->rewards);
            list.add(createTitle(row->title));
        }
        return list.build(RewardPopupHelper::TOUCH_PRIORITY - 2);
    };
    return {.titleAnimation = std::end(kLooks)[-1].title,
            .frame = "tobbleman_reward_get_window.png",
            .frameScale = 0.84f,
            .heights = {.frame = 253, .plate = 251, .button = 376},
            .banner = "",
            .bannerText = formatText(
                rzresource::tobble_errand::TOBBLE_ERRAND_BONUS_BULKPOP_COMPLETED_NUM.get(),
                static_cast<int>(rows.size())),
            .plate = "",
            .picture = createList};
}

}  // namespace

// False for an id without an errand, so add puts such a gift in the list.
bool ErrandRewards::isPremium(const Bonus& gift) {
    const auto errand = MstErrandModel::getErrand(gift.id);
    return errand && Group::getGroupType(errand->errandGroupId) == Group::TYPE_PREMIUM;
}

RewardPopupContent ErrandRewards::of(const Bonus& gift) {
    // Starts from the plain look and replaces title, frame and banner when the errand is known.
    // The other fields stay as the reward itself sets them.
    RewardPopupContent content = RewardPopupContent::of(Reward(gift));
    if (const auto errand = MstErrandModel::getErrand(gift.id)) {
        const Look& look = lookOf(Group::getGroupType(errand->errandGroupId));
        content.titleAnimation = look.title;
        content.frame = look.frame;
        content.bannerText = titleOf(*errand);
    }
    return content;
}

void ErrandRewards::add(RewardPopupHelper& popups, std::vector<Bonus> gifts, int priority) {
    // The gifts come by value because they are reordered here. Premium ones move to the front, and
    // the range returned holds the others; both keep their order. Premium, plain, premium becomes
    // two premium gifts and a list of one.
    const auto listed = std::ranges::stable_partition(gifts, isPremium);
    // No popup with an empty list when all gifts are premium or there are none.
    if (!listed.empty()) {
        popups.addRewards({listed.begin(), listed.end()}, priority,
                          createList({listed.begin(), listed.end()}));
    }
    // From the start up to where the listed ones begin, which is the premium part.
    for (const Bonus& gift : std::span(gifts.begin(), listed.begin())) {
        popups.addReward(Reward(gift), priority, of(gift));
    }
}

std::optional<RewardPopupContent> ErrandRewards::completed(ERRAND_GRADE grade) {
    using namespace rzresource::tobble_errand;
    using rzresource::StringResource;
    // The texts are references to the string resources, so they are read when completed builds the
    // content and not when the table is made.
    struct Completion {
        ERRAND_GRADE grade;
        const char* groupType;
        const char* plate;
        const StringResource& condition;
        const StringResource& first;
        const StringResource& second;
    };
    static const Completion kCompletions[] = {
        {ERRAND_GRADE_ROOKIE, Group::TYPE_ROOKIE_NORMAL,
         "tobbleman_reward_pop_areaclear_label_rookie.png", TOBBLE_ERRAND_COMPLETE_ROOKIE_CONDITION,
         TOBBLE_ERRAND_COMPLETE_ROOKIE_DESCRIPTION, TOBBLE_ERRAND_COMPLETE_ROOKIE_DESCRIPTION_SUB},
        {ERRAND_GRADE_MIDDLE, Group::TYPE_MIDDLE, "tobbleman_reward_pop_areaclear_label_middle.png",
         TOBBLE_ERRAND_COMPLETE_MIDDLE_CONDITION, TOBBLE_ERRAND_COMPLETE_MIDDLE_DESCRIPTION,
         TOBBLE_ERRAND_COMPLETE_MIDDLE_DESCRIPTION_SUB},
        {ERRAND_GRADE_MASTER, Group::TYPE_MASTER, "tobbleman_reward_pop_areaclear_master.png",
         TOBBLE_ERRAND_COMPLETE_MASTER_CONDITION, TOBBLE_ERRAND_COMPLETE_MASTER_DESCRIPTION,
         TOBBLE_ERRAND_COMPLETE_MASTER_DESCRIPTION_SUB},
        {ERRAND_GRADE_CHALLENGE, Group::TYPE_CHALLENGE,
         "tobbleman_reward_pop_areaclear_challenge.png", TOBBLE_ERRAND_COMPLETE_CHALLENGE_CONDITION,
         TOBBLE_ERRAND_COMPLETE_CHALLENGE_DESCRIPTION,
         TOBBLE_ERRAND_COMPLETE_CHALLENGE_DESCRIPTION_SUB},
    };
    const Completion* const found = std::ranges::find(kCompletions, grade, &Completion::grade);
    if (found == std::end(kCompletions)) {
        return std::nullopt;
    }
    // The title comes from the same table as for single gifts, by the group type of the grade. The
    // frame is not set here and keeps its default.
    return RewardPopupContent{.titleAnimation = lookOf(found->groupType).title,
                              .bannerText = found->condition,
                              .plate = found->plate,
                              .lines = {found->first, found->second}};
}
