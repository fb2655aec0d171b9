/*
 * Imports messages and campaigns and asks the models what to show the player at a given moment.
 * Importing a message id again updates its row but keeps the time it first arrived and its sender.
 * Campaigns hang on notices: one is stored only if its notice exists, and the list of notices in
 * turn depends on which campaigns have run out.
 */
#include <gtest/gtest.h>

#include "db/models/AccountCache.h"
#include "db/models/user/AppInformationModel.h"
#include "db/models/user/CampaignInformationModel.h"
#include "db/models/user/MessageModel.h"
#include "framework/core/LTDateTime.h"
#include "litesql/DataSource.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterTest.h"

namespace {

using litesql::select;

class InboxTest : public MasterTest {
protected:
    static void receive(const std::string& json) {
        MessageModel::updateOrInsertFromJson(Json(json));
    }
    static MessageModel message(uint64_t id) {
        return select<MessageModel>(MessageModel::MessageId == id).one();
    }
};

TEST_F(InboxTest, importsAMessageAgainOverItsRow) {
    receive(
        "{'id':18446744073709551615,'type':3,'received_at':null,'gift_id':4,"
        "'user':{'user_id':7,'user_character':{'level':9}}}");
    // Moves the clock by 50 seconds, given in microseconds. The insert time stays that of the
    // first import, while a message without an expiry takes the time of its latest import, hence
    // kNow + 50.
    Clock::advance(50'000'000);
    // A null user leaves the sender and the leader as they were. A missing received_at makes the
    // message count as read, unlike the null one above.
    receive("{'id':18446744073709551615,'type':3,'title':'Again','user':null}");
    EXPECT_EQ(MessageModel::getCount(), 1);
    const MessageModel stored = message(~0ull);
    EXPECT_EQ(stored.messageTitle, "Again");
    EXPECT_TRUE(stored.isRead);
    EXPECT_EQ(stored.insertTimestamp->timeStamp(), kNow);
    EXPECT_EQ(stored.giftExpireAt->timeStamp(), kNow + 50);
    EXPECT_EQ(stored.senderFriendId, 7);
    ASSERT_TRUE(stored.getLeaderCharacter());
    EXPECT_EQ(stored.getLeaderCharacter()->level, 9);
}

TEST_F(InboxTest, knowsAGiftUnderAnotherMessage) {
    receive("{'id':1,'gift_id':4}");
    EXPECT_TRUE(MessageModel::isDuplicated(Json("{'id':1}")));
    // The same gift can come under two message ids. A gift id of 0 or null stands for no gift and
    // matches nothing.
    EXPECT_TRUE(MessageModel::isDuplicated(Json("{'id':2,'gift_id':4}")));
    EXPECT_FALSE(MessageModel::isDuplicated(Json("{'id':2,'gift_id':0}")));
    EXPECT_FALSE(MessageModel::isDuplicated(Json("{'id':2,'gift_id':null}")));
}

TEST_F(InboxTest, tellsNewAndImportantMessages) {
    receive("{'id':9,'type':4,'received_at':null}");
    receive("{'id':8,'type':3,'received_at':null}");
    receive("{'id':7,'type':100,'received_at':null}");
    EXPECT_TRUE(MessageModel::isNewMessageAmongAll());
    EXPECT_TRUE(MessageModel::isNewFriendMessageAmongAll());
    EXPECT_EQ(MessageModel::getImportantMessage().at(0).messageId, 8u);
    // The messages arrived at this very second, so the bound is inclusive: what arrived at the
    // shown time is no longer new.
    MessageModel::updateMessageListShownTime(kNow);
    EXPECT_FALSE(MessageModel::isNewMessageAmongAll());
    EXPECT_FALSE(message(9).isNewMessage());
    EXPECT_TRUE(message(7).isOldFriendRequestMessage());
    MessageModel::setReadState(8, true);
    MessageModel::setReadState(9, true);
    // Message 7 hasn't been read, but its type 100 isn't among the important ones.
    EXPECT_FALSE(MessageModel::isImportantMessageExist());
}

TEST_F(InboxTest, passesOverAnyNumberOfNews) {
    constexpr int kMany = 200;
    for (int id = 1; id <= kMany; ++id) {
        MessageModel::passOverNews(id);
    }
    // Of the 200 ids passed over, the last still silences its message. 201 is one beyond and does
    // show up.
    receive("{'id':200,'type':4,'received_at':null}");
    EXPECT_FALSE(MessageModel::isImportantMessageExist());
    receive("{'id':201,'type':4,'received_at':null}");
    EXPECT_EQ(MessageModel::getImportantMessage().size(), 1u);
    AccountCache::emptyAll();
}

TEST_F(InboxTest, tellsHowLongAMessageWaits) {
    receive("{'id':1}");
    using Unit = MessageModel::Age::Unit;
    // A full bound still belongs to the smaller unit: 3600 seconds are 60 minutes, and 3601 are 1
    // hour, rounded down. A present that lies before the message gives 0 minutes, not a negative
    // age.
    const struct {
        int64_t seconds;
        Unit unit;
        int64_t count;
    } cases[] = {{-5, Unit::Minutes, 0},
                 {3600, Unit::Minutes, 60},
                 {3601, Unit::Hours, 1},
                 {86400, Unit::Hours, 24},
                 {86401, Unit::Days, 1}};
    for (const auto& expected : cases) {
        const auto age = message(1).getReceiveTime(kNow + expected.seconds);
        EXPECT_EQ(age.unit, expected.unit) << expected.seconds;
        EXPECT_EQ(age.count, expected.count) << expected.seconds;
    }
}

TEST_F(InboxTest, looksIntoGiftGroups) {
    receive(
        "{'id':1,'type':4,'received_at':null,'gift_type':'item_group','character_count':2,"
        "'group_types':'[\\'money\\',\\'limited_gacha_medal\\',5]'}");
    receive("{'id':2,'type':1,'received_at':null,'gift_type':'gacha_ticket'}");
    // The group comes as JSON text inside the object. Its entry 5 is no name and becomes
    // GIFT_TYPE_NONE instead of being left out.
    EXPECT_EQ(message(1).getGiftTypes(), (std::vector{MessageModel::GIFT_TYPE_MONEY,
                                                      MessageModel::GIFT_TYPE_LIMITED_GACHA_MEDAL,
                                                      MessageModel::GIFT_TYPE_NONE}));
    EXPECT_EQ(message(1).getGiftCharacterCount(), 2);
    EXPECT_TRUE(message(1).isExpirationMessage());
    EXPECT_FALSE(MessageModel::isExpirationMessage(uint64_t{1}));
    EXPECT_TRUE(message(1).canBulkReceiveGiftMessage());
    EXPECT_FALSE(message(2).canBulkReceiveGiftMessage());
    EXPECT_EQ(MessageModel::giftType2Name(MessageModel::GIFT_TYPE_SUPER_JEWEL), "item_super_jewel");
    // The expiry comes first, then the present. The very second of expiry still counts, one second
    // past it doesn't, and a full day ahead is too early.
    EXPECT_TRUE(MessageModel::isNearingExpiration(kNow, kNow));
    EXPECT_FALSE(MessageModel::isNearingExpiration(kNow - 1, kNow));
    EXPECT_FALSE(MessageModel::isNearingExpiration(kNow + 86400, kNow));
}

TEST_F(InboxTest, repairsRowsFromBeforeAColumn) {
    korveldb::KorvelDatabase::current->execute("INSERT INTO Message_ (messageId_) VALUES (3)");
    EXPECT_EQ(message(3).allianceName, "");
    EXPECT_EQ(message(3).senderFriendCode, "");
}

class CampaignTest : public MasterTest {
protected:
    CampaignTest() {
        for (const int id : {1, 2, 3}) {
            AppInformationModel notice;
            notice.inforamtionId = id;
            notice.update();
        }
    }

    static int64_t at(int day, int hour, int minute = 0) {
        return lussetBase::util::LTDateTime(2024, 5, day, hour, minute, 0).timeStamp();
    }
    static std::vector<int> due(int64_t now) {
        std::vector<int> ids;
        for (const auto& campaign : CampaignInformationModel::getActiveCampaigns(now)) {
            ids.push_back(campaign.appInformationId);
        }
        return ids;
    }
};

TEST_F(CampaignTest, showsACampaignOnceADayForSixDays) {
    // There is no notice 8, so no campaign is made for it.
    const Json popups("[{'id':1},{'id':2},{'id':8}]");
    CampaignInformationModel::syncCampaignInformaiton(popups, at(10, 9));
    EXPECT_EQ(due(at(10, 9)), (std::vector{1, 2}));

    auto shown = select<CampaignInformationModel>().one();
    shown.lastPopupAt = at(10, 10);
    shown.update();
    CampaignInformationModel::disableCampaign(2);
    // Another sync must not wipe the popup time of 1 or enable 2 again, and a null list must not
    // remove anything.
    CampaignInformationModel::syncCampaignInformaiton(popups, at(10, 11));
    CampaignInformationModel::syncCampaignInformaiton(nullptr, at(10, 11));
    // The day turns at 04:00. Shown at 10:00 on the 10th, campaign 1 is due again at 04:00 on the
    // 11th, and from there its six days run until 04:00 on the 17th.
    EXPECT_EQ(due(at(11, 3, 59)), std::vector<int>());
    EXPECT_EQ(due(at(11, 4)), std::vector{1});
    EXPECT_EQ(due(at(17, 3, 59)), std::vector{1});
    EXPECT_EQ(due(at(17, 4)), std::vector<int>());
}

TEST_F(CampaignTest, putsNoticesOfExpiredCampaignsLast) {
    Clock::hold(at(20, 12) * 1'000'000);
    // Synced on the 13th, the campaign ended at 04:00 on the 20th, eight hours before the held
    // time. Its notice 2 goes behind 1 and 3, which have no campaign.
    CampaignInformationModel::syncCampaignInformaiton(Json("[{'id':2}]"), at(13, 12));
    std::vector<int> ids;
    for (const auto& notice : AppInformationModel::getAppInformations()) {
        ids.push_back(notice.inforamtionId);
    }
    EXPECT_EQ(ids, (std::vector{1, 3, 2}));
}

}  // namespace
