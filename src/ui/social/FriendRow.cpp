/*
 * Builds the rows for lists of friends, helpers and rankings, and tells whether a touch hits a
 * row's icon or its profile sign. The factories start with a bare row on a background, add the
 * pieces that their list needs, and call startTexts() once the texts are in. addCard() holds what
 * friend and helper rows share, while the ranking row puts its pieces together from other layouts.
 * m_icon and m_profile are filled in on the way and stay null where a row has none, so callers
 * have to expect that.
 */
#include "ui/social/FriendRow.h"

#include "data/character/CharacterDataDetail.h"
#include "db/models/user/FriendNewModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/RZLanguage.h"
#include "text/friend_list.h"
#include "text/friend_search.h"
#include "text/select_helper.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/alliance_header.h"
#include "ui/layout/friend_list.h"
#include "ui/layout/friend_ranking.h"
#include "ui/util/AllianceRankEmblemHelper.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::friend_list;
using engine::Point;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

bool hasProfile(const FriendData& player) {
    // The player's own entries get no profile sign, nor do those without a user code.
    return !player.userCode.empty() && player.kind != FriendData::Kind::Own;
}

}  // namespace

const engine::Size& FriendRow::size() {
    // Read from the layout once and then kept, so callers such as FriendListLayer::addList() may
    // hold the reference.
    static const engine::Size size = FRIEND_LIST_BOX_FOR_ALLIANCE.getRect().size();
    return size;
}

const engine::Size& FriendRow::sizeWithStones() {
    static const engine::Size size =
        FRIEND_LIST_BOX_FOR_ALLIANCE_WITH_GREAT_FEAST_STONE.getRect().size();
    return size;
}

FriendRow* FriendRow::create(const rzlayout::Layout& background) {
    // Without the margin that FriendListLayer also sets at the top of its list, row and list would
    // no longer agree.
    return engine::make<FriendRow>(background, TOP_MARGIN);
}

// ---- pieces -------------------------------------------------------------------------------------

void FriendRow::addLevel(int level, const rzlayout::Layout& layout) {
    addText(formatText(rzresource::friend_search::LEVEL_FORMAT.get(), level), layout);
}

// His icon, title, name, bounty and alliance.
void FriendRow::addCard(const FriendData& player) {
    m_icon = addIcon(player, FRIEND_LIST_ICON_FOR_ALLIANCE);
    // Only a friend with a leader can be marked as new. The model is asked last, after the cheaper
    // tests, and the icon first, as there may be none.
    if (m_icon && player.leader && player.isFriend() &&
        FriendNewModel::isNewFriend(player.userId)) {
        m_icon->setMark(IconMark::New);
    }
    addTitle(player, FRIEND_LIST_ACHIEVEMENT_FOR_ALLIANCE, TEXT_SYOGOU_FOR_ALLIANCE);
    add(FRIEND_LIST_NAME_LABEL_FOR_ALLIANCE);
    addSliding(player.nickname, TEXT_FRIEND_NAME_FOR_ALLIANCE, true);
    addBounty(player.bounty, FRIEND_LIST_BOUNTY_FRAME, FRIEND_LIST_BOUNTY);
    add(FRIEND_LIST_ALLIANCE_NAME_BG);
    const bool hasAlliance = !player.allianceName.empty();
    addSliding(
        hasAlliance ? player.allianceName : std::string(rzresource::friend_list::ALLIANCE_NOT_JOIN),
        TEXT_ALLIANCE_NAME, hasAlliance);
    // Rank 0 has an emblem, too; only a negative id means none. An emblem whose picture can't be
    // created is left out, and the row stands without it.
    if (hasAlliance && player.allianceRankId >= 0) {
        Sprite* emblem = Sprite::create(AllianceRankEmblemHelper::getAllianceRankEmblemName(
            player.allianceRankId, rzlayout::alliance_header::EMBLEM.getFilename()));
        if (emblem) {
            emblem->setScale(0.7f);
            emblem->setPosition(FRIEND_LIST_ALLIANCE_ICON.getCenterPoint(getContentSize()));
            m_background->addChild(emblem);
        }
    }
    if (player.isFavorite) {
        add(FRIEND_LIST_STAR);
    }
    if (hasProfile(player)) {
        // Stays null for a row without the sign. isOnProfile() then says no, and the list treats a
        // tap there like one on the rest of the row.
        m_profile = add(FRIEND_LIST_PROFILE);
    }
}

// ---- rows ---------------------------------------------------------------------------------------

FriendRow* FriendRow::createForFriend(const FriendData& player) {
    FriendRow* row = create(FRIEND_LIST_BOX_FOR_ALLIANCE);
    row->addCard(player);
    row->addLevel(player.level, TEXT_MESSAGE_OR_LEVEL_FOR_ALLIANCE);
    row->addText(
        formatText(rzresource::friend_search::LAST_PLAY_FORMAT.get(), player.getLastPlay().c_str()),
        TEXT_FRINED_LIST_TIME_FOR_ALLIANCE);
    row->startTexts();
    return row;
}

FriendRow* FriendRow::createWithStones(const FriendData& player, const std::string& icon) {
    constexpr Point kBox{0, 64};
    constexpr Point kNumber{64, 8.5f};
    constexpr Point kIcon{3, 1};
    // The friend row comes back finished, with its texts started. What follows is only a box with
    // a number and a picture, which need no startTexts().
    FriendRow* row = createForFriend(player);
    Sprite* box = safeCreateForCCSprite("friend_list_box_outage_stone.png");
    box->setAnchorPoint({0, 0});
    box->setPosition(kBox);
    row->m_background->addChild(box);
    auto* number = RZLabelAtlas::create(std::to_string(player.greatFeastStoneQuantity),
                                        RZLabelAtlas::FONT_TYPE_NUMBER_12);
    // Anchored at its right edge, the number ends at x = 64 in the box and grows to the left,
    // whether it has one digit or four.
    number->setAnchorPoint({1, 0.5f});
    number->setPosition(kNumber);
    box->addChild(number);
    Sprite* stone = safeCreateForCCSprite(icon);
    stone->setAnchorPoint({0, 0});
    stone->setPosition(kIcon);
    box->addChild(stone);
    return row;
}

FriendRow* FriendRow::createForHelper(const FriendData& player, std::optional<Event> event) {
    FriendRow* row = create(FRIEND_LIST_BOX_FOR_ALLIANCE);
    row->addCard(player);
    if (player.isFriend()) {
        row->add(FRIEND_LIST_FRIEND);
        if (player.isFirstTakeAlong) {
            row->add(FRIEND_LIST_FRIEND_POINT_FRIEND);
        }
        // At most one of the two signs appears, and the boost comes first. Without a running event
        // the first test fails, and hasMapGameLeader alone decides.
        if (event && player.isBoostHelper(*event)) {
            row->add(BOOST_BONUS_ICON);
        } else if (player.hasMapGameLeader) {
            row->add(FRIEND_LIST_FRIEND_CHEATS_ICON);
        }
        row->addLevel(player.level, TEXT_LEVEL_AT_SELECT_HELPER);
        row->addText(player.getLimitTime(), TEXT_REMAIN_TIME_AT_SELECT_HELPER);
    } else {
        // Own entries are looked for only among those that don't count as friends. They get the
        // helper sign in addition to what the others here get.
        if (player.kind == FriendData::Kind::Own) {
            row->add(FRIEND_LIST_HELPER_ICON);
        }
        row->addLevel(player.level, TEXT_FRINED_LIST_TIME);
        row->add(FRIEND_LIST_ADVENTURER);
        if (player.isFirstTakeAlong) {
            row->add(FRIEND_LIST_5PT);
        }
    }
    row->startTexts();
    return row;
}

FriendRow* FriendRow::createWithoutHelper() {
    FriendRow* row = create(FRIEND_LIST_BOX_NOT_CHOOSE);
    // A plain picture, not kept in m_icon. getIcon() therefore returns null for this row, and
    // FriendListLayer skips the icon's display style.
    Sprite* icon = safeCreateForCCSprite(rzresource::select_helper::NO_FRIEND_ICON.get());
    icon->setPosition(FRIEND_LIST_ICON.getCenterPoint(row->getContentSize()));
    row->m_background->addChild(icon);
    row->add(FRIEND_LIST_NAME_LABEL_NOT_CHOOSE);
    row->addSliding(rzresource::select_helper::NOT_WITH_FRIEND, TEXT_FRIEND_NAME, false);
    row->startTexts();
    return row;
}

FriendRow* FriendRow::createForRanking(const FriendData& player, int64_t score, bool isOwn) {
    FriendRow* row = create(isOwn ? FRIEND_LIST_BOX_FOR_SELF_FRIEND_RANKING : FRIEND_LIST_BOX);
    // Set by hand, since addCard() isn't used here. For the same reason there is no mark for new
    // friends, and m_profile stays null, so no touch counts as one on the profile.
    row->m_icon = row->addIcon(player, FRIEND_LIST_ICON);
    row->addTitle(player, FRIEND_LIST_ACHIEVEMENT, TEXT_SCROLL_SYOGOU);
    row->add(FRIEND_LIST_NAME_LABEL);
    row->addSliding(player.nickname, TEXT_FRIEND_NAME, true);
    const bool isJapanese = RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_JAPANESE;
    row->addBounty(
        isJapanese ? player.bounty + rzresource::friend_search::MONEY.get() : player.bounty,
        rzlayout::friend_ranking::RANKING_LIST_BOUNTY_FRAME,
        rzlayout::friend_ranking::RANKING_LIST_BOUNTY);
    row->addLevel(player.level, TEXT_FRINED_LIST_TIME);
    row->m_background->addChild(
        UtilityForLayout::createSpriteFromRZLayout(FRIEND_LIST_SCORE_FRAME));
    constexpr Point kTenDigits{80, 0};
    ::addNumber(*row->m_background, std::to_string(score), RZLabelAtlas::FONT_TYPE_NUMBER_16,
                FRIEND_LIST_SCORE_LABEL.getCenterPoint() + kTenDigits, {1, 0});
    row->startTexts();
    return row;
}

// ---- taps ---------------------------------------------------------------------------------------

bool FriendRow::isOnIcon(const Point& place) const {
    return isOn(m_icon, place);
}

// The sign is small for a finger, so touches beside it count, too.
bool FriendRow::isOnProfile(const Point& place) const {
    constexpr float kReach = 16;
    if (!m_profile) {
        return false;
    }
    // The touch is brought into the space of the background, in which the sign has its position.
    // With the sign at (200, 40), a touch at (214, 30) is 14 and 10 away and counts; one at (217,
    // 40) doesn't, as 17 is more than 16.
    const Point away = m_background->convertToNodeSpace(place) - m_profile->getPosition();
    return std::abs(away.x) <= kReach && std::abs(away.y) <= kReach;
}
