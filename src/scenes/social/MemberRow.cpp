/*
 * Builds a list row for one alliance member out of a background picture and pieces at fixed
 * places. Each public factory makes a row of its own size, adds the pieces and calls startTexts
 * last, once the row holds all its sliding texts. Members and applicants share addCard, which
 * moves its columns for the lower applicant row, while the two event rows place their pieces
 * directly. Places are counted from the lower left corner. No method here refreshes a row, so a
 * changed member needs a new one.
 */
#include "scenes/social/MemberRow.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/alliance_list.h"
#include "text/user_profile.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZCompactLabelAtlas.h"
#include "ui/layout/alliance_list.h"
#include "ui/layout/friend_list.h"
#include "ui/layout/message_list.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/MapGameBadge.h"

namespace text = rzresource::alliance_list;
using namespace rzlayout::alliance_list;
using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

constexpr Point kMemberLeft{0, 0.5f};
constexpr Point kMemberRight{1, 0.5f};

}  // namespace

// The adders below read m_background and the content size, so both have to be there as soon as
// this returns.
MemberRow* MemberRow::create(const engine::Size& size, const char* background) {
    return engine::make<MemberRow>(size, std::string(background));
}

// ---- pieces -------------------------------------------------------------------------------------

// By its lower left corner.
Node* MemberRow::addPlate(const char* file, const Point& place) {
    Sprite* plate = safeCreateForCCSprite(file);
    plate->setAnchorPoint({0, 0});
    plate->setPosition(place);
    m_background->addChild(plate);
    return plate;
}

// The text gets its look from the layout, but "place" replaces whatever position it had before.
void MemberRow::addWords(const std::string& words, const rzlayout::Layout& look, const Point& place,
                         bool isPlain) {
    addSliding(words, look, isPlain)->setPosition(place);
}

// Anchored at the middle of the right edge, so that values of different length end at the same x:
// the levels 7 and 120 both stop at 280 in an event row and grow to the left.
void MemberRow::addValue(const std::string& value, const Point& place, bool isSmall) {
    ::addText(*m_background, value, place, kMemberRight,
              isSmall ? FontCodes::FONT_PATTERN_9 : FontCodes::FONT_PATTERN_10);
}

void MemberRow::addFace(const AllianceMember& member, const Point& place) {
    // addIcon may give nothing; the row then simply has no face.
    if (RZCharacterIconSprite* icon = addIcon(member.player, rzlayout::message_list::ITEM_ICON)) {
        icon->setPosition(place);
        icon->selfUpdate();
    }
}

// Only the places 1 to 3 have a medal; 0 and anything from 4 on add nothing. The format must take
// one integer: "vinclabattle_label_ranking_%02d.png" with place 2 loads
// "vinclabattle_label_ranking_02.png".
void MemberRow::addMedal(const std::string& format, int place, float x) {
    constexpr int kMedals = 3;
    if (place >= 1 && place <= kMedals) {
        Sprite* medal = safeCreateForCCSprite(formatText(format, place));
        medal->setAnchorPoint(kMemberLeft);
        // The anchor is halfway up the medal, so in a row 70 high its middle lies at 65 and a
        // medal higher than 10 sticks out over the top.
        medal->setPosition({x, getContentSize().height - 5});
        // Order 1 keeps the medal above the plates, even those that are added after it.
        m_background->addChild(medal, 1);
    }
}

// ---- in the alliance ----------------------------------------------------------------------------

void MemberRow::addCard(const AllianceMember& member, bool isApplicant) {
    const FriendData& player = member.player;
    const engine::Size size = getContentSize();
    // An applicant's row has no line for a message. Its face, texts and title stand 8 further left
    // than a member's, so these numbers have to be changed together.
    const float left = isApplicant ? 60 : 68;
    addFace(member, {isApplicant ? 28.0f : 36.0f, size.height / 2 + (isApplicant ? 0 : 2)});

    // A member's name sits at 40 because the plate for his message takes the place below it, at
    // 22.
    const Point name{left, isApplicant ? 22.0f : 40.0f};
    addPlate(isApplicant ? "friend_list_name_label.png"
                         : "friend_list_box_pirates_alliance_member_inner_01.png",
             name);
    // Lies exactly on the name plate and is remembered, so that isOnProfile can tell a touch here
    // from one on the rest of the row.
    m_profile = addPlate(rzlayout::friend_list::FRIEND_LIST_PROFILE.getFilename(), name);
    addWords(player.nickname, MEMBER_NAME, name + Point{18, 4}, true);
    if (!isApplicant) {
        addPlate("friend_list_box_pirates_alliance_member_inner_01.png", {left, 22});
        // An empty message is replaced by the game's placeholder. Only what the member wrote
        // himself is passed as plain, as nicknames are; the game's own words are not.
        const bool isSilent = member.profile.empty();
        addWords(isSilent ? std::string(rzresource::user_profile::PROFILE_MESSAGE_PLACE_HOLDER)
                          : member.profile,
                 MEMBER_PROFILE, {left + 8, 26}, !isSilent);
    }
    // In a member's row of height 75 the title lies at 59.5 and the badge beside it at 65. The
    // title keeps its x when there is no badge.
    const Point title{isApplicant ? 78.0f : 86.0f, size.height - 10 - 5.5f};
    if (Node* badge = createMapGameBadge(player.mapGameLeague, player.mapGameRank, 0.68f)) {
        badge->setPosition({title.x - 10, size.height - 10});
        m_background->addChild(badge);
    }
    addWords(player.title, MEMBER_TITLE, title);

    const Point level{isApplicant ? 208.0f : 220.0f, isApplicant ? 31.0f : 41.0f};
    if (isApplicant) {
        addPlate("friend_list_pirates_alliance_inner_02.png", {206, 24});
    }
    ::addText(*m_background, text::ALLIANCE_MEMBER_LEVEL_TITLE, level, kMemberLeft);
    addValue(std::to_string(player.level), {286, level.y});
    ::addText(*m_background,
              std::string(text::ALLIANCE_MEMBER_LAST_PLAY_TITLE) + player.getLastPlay(), {left, 14},
              kMemberLeft);

    const char* const frame =
        isApplicant ? "friend_list_bounty.png" : "friend_list_pirates_alliance_bounty.png";
    // The width is known only once the picture is loaded, so the plate is added at the origin
    // first and moved afterwards. With a width of 100 in a row of 294 it goes to x 190, and it
    // hangs 4 below the lower edge.
    Node* bounty = addPlate(frame, {});
    const engine::Size plate = bounty->getContentSize();
    bounty->setPosition({size.width - plate.width - 4, -4});
    // The plate may differ in height between the two kinds of row, so the amount follows its
    // middle instead of a fixed y.
    addValue(player.bounty, {size.width - 12, plate.height / 2 - 5});

    // Other roles get no badge.
    if (member.role == AllianceRole::Captain || member.role == AllianceRole::SubCaptain) {
        Sprite* badge =
            safeCreateForCCSprite(member.role == AllianceRole::Captain
                                      ? "friend_list_pirates_alliance_label_captain.png"
                                      : "friend_list_pirates_alliance_label_captain_sub.png");
        badge->setAnchorPoint(kMemberLeft);
        // The middle of the badge lies on the upper edge of the row and its left end 2 outside, so
        // a list that clips its rows closely would cut it.
        badge->setPosition({-2, size.height});
        m_background->addChild(badge, 1);
    }
    startTexts();
}

MemberRow* MemberRow::createMember(const AllianceMember& member) {
    MemberRow* row = create(MEMBER_SIZE, "friend_list_box_pirates_alliance_member_wide.png");
    row->addCard(member, false);
    return row;
}

MemberRow* MemberRow::createApplicant(const AllianceMember& applicant) {
    MemberRow* row = create(APPLICANT_SIZE, "friend_list_box.png");
    row->addCard(applicant, true);
    return row;
}

// ---- in the events ------------------------------------------------------------------------------

MemberRow* MemberRow::createInRaid(const AllianceMember& member) {
    // The player's own row has a different background, which is all that sets it apart from the
    // others.
    MemberRow* row = create(EVENT_SIZE, member.isSelf() ? "vinclabattle_list_base_user_self.png"
                                                        : "vinclabattle_list_base_user.png");
    row->addFace(member, {32, EVENT_SIZE.height / 2 + 2});
    // Starts 10 outside the left edge, whereas the arena event's medal starts right at the edge.
    row->addMedal("vinclabattle_label_ranking_%02d.png", member.place, -10);
    row->addWords(member.player.nickname, VINCLA_MEMBER_NAME, {65, 51}, true);
    row->addWords(text::ALLIANCE_MEMBER_LEVEL_TITLE, VINCLA_MEMBER_LEVEL_TITLE, {209, 50});
    row->addValue(std::to_string(member.player.level), {280, 55});
    row->addWords(text::VINCLA_ALLIANCE_MEMBER_BOUNTY_TITLE, VINCLA_MEMBER_BOUNTY_TITLE, {165, 9});
    // The bounty is text already and is shown as it comes, unlike the level, which is a number.
    row->addValue(member.player.bounty, {278, 12}, true);
    row->addWords(text::VINCLA_ALLIANCE_MEMBER_VINCLA_BATTLE_POINT_TITLE,
                  VINCLA_MEMBER_VINCLA_BATTLE_POINT_TITLE, {65, 30.5f});
    // The format comes from the text resource, so its placeholder has to fit the type of
    // raidPoints. The same holds for the battles and rescues below.
    row->addValue(
        formatText(text::VINCLA_ALLIANCE_MEMBER_VINCLA_BATTLE_POINT_NUM.get(), member.raidPoints),
        {175, 34}, true);
    row->addWords(text::VINCLA_ALLIANCE_MEMBER_BATTLE_COUNT_TITLE, VINCLA_MEMBER_BATTLE_COUNT_TITLE,
                  {185, 29});
    row->addValue(formatText(text::VINCLA_ALLIANCE_MEMBER_BATTLE_COUNT_NUM.get(), member.battles),
                  {280, 34});
    row->addWords(text::VINCLA_ALLIANCE_MEMBER_RESCUE_COUNT_TITLE, VINCLA_MEMBER_RESCUE_COUNT_TITLE,
                  {66, 12});
    row->addValue(formatText(text::VINCLA_ALLIANCE_MEMBER_RESCUE_COUNT_NUM.get(), member.rescues),
                  {151, 17});
    row->startTexts();
    return row;
}

MemberRow* MemberRow::createInArenaEvent(const AllianceMember& member) {
    MemberRow* row = create(EVENT_SIZE, member.isSelf() ? "assault_rumble_list_base_self.png"
                                                        : "assault_rumble_list_base_user.png");
    row->addFace(member, {32, EVENT_SIZE.height / 2 + 2});
    row->addMedal("assault_rumble_label_ranking_%02d.png", member.place, 0);
    row->addWords(member.player.nickname, VINCLA_MEMBER_NAME, {65, 51}, true);
    row->addWords(text::ALLIANCE_MEMBER_LEVEL_TITLE, VINCLA_MEMBER_LEVEL_TITLE, {209, 50});
    row->addValue(std::to_string(member.player.level), {280, 55});
    row->addWords(text::VINCLA_ALLIANCE_MEMBER_BOUNTY_TITLE, VINCLA_MEMBER_BOUNTY_TITLE, {165, 9});
    row->addValue(member.player.bounty, {278, 12}, true);
    constexpr Point kScore{280, 34};
    // A negative score stands for no result and shows a text instead. 0 is a real score and is
    // drawn in digits.
    if (member.score < 0) {
        row->addValue(text::AR_ALLIANCE_MEMBER_DATA_NONE, kScore, true);
    } else {
        RZCompactLabelAtlas::add(row->m_background, member.score,
                                 RZCompactLabelAtlas::ASSAULT_RUMBLE_SINGLE_SCORE, kScore);
    }
    row->startTexts();
    return row;
}
