/*
 * Covers the packed text in which banner layers are stored, the paged download of notices with the
 * containers they point to, and the login bonus. The notice tests script the server's answers by
 * path, sync through the shared AppInformationDataManager and then check the database models and
 * the requests that went out. Requests and phone records are emptied when taken, so a check covers
 * only the steps since the last one.
 */
#include <gmock/gmock.h>

#include <filesystem>

#include "data/news/AppInformationDataManager.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/models/Rows.h"
#include "db/models/user/AppInformationModel.h"
#include "db/models/user/CampaignInformationModel.h"
#include "db/models/user/ComposedBanner.h"
#include "framework/core/Base64.h"
#include "framework/core/KorvelCommon.h"
#include "resources/ContainerStore.h"
#include "sample/resources/Containers.h"
#include "tests/kit/Json.h"
#include "tests/kit/NewPlayer.h"

namespace {

using namespace std::string_literals;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

TEST(ComposedBanner, KeepsItsPicturesInTheStoredForm) {
    const std::string packed = packBanner(
        Json("[{'image_file':'ground.png'},"
             "{'x':200,'y':-3,'character_id':7,'scale':0.5,'image_file':'c.png','cut_x':2}]"));
    // The suffix s makes a std::string that keeps its zero bytes, where a plain literal would end
    // at the first of them. The break before c.png is needed too, because c is a hex digit and
    // would be read as part of the escape before it.
    EXPECT_EQ(decodeBase64(packed),
              "\x92"
              "\x99\xff\xff\xff\xca\x3f\x80\x00\x00\xaaground.png\xff\xff\xff\xff"
              "\x99\xcc\xc8\xfd\x07\xca\x3f\x00\x00\x00\xa5"
              "c.png\x02\xff\xff\xff"s);
    const auto layers = unpackBanner(packed);
    ASSERT_THAT(layers, SizeIs(2));
    EXPECT_EQ(layers[1].x, 200);
    EXPECT_EQ(layers[1].scale, 0.5f);
    EXPECT_EQ(layers[1].fileName, "c.png");
    // A text cut short gives an empty list instead of half a layer.
    EXPECT_THAT(unpackBanner(packed.substr(0, 20)), IsEmpty());
    EXPECT_EQ(packBanner(Json("[]")), "");
}

struct NoticesTest : NewPlayer {
    NoticesTest() { TutorialProgress::set(TutorialProgress::kAllDone); }

    int synchronise() {
        return run([](const AsyncCallback& done) {
            AppInformationDataManager::getInstance().syncAppInformations(RZHttpAgent::getInstance(),
                                                                         done);
        });
    }
    // The event id is ten times the notice id, so notice 2 belongs to event 20.
    static std::string notice(int id, const std::string& uri = "") {
        return R"({"id":)" + std::to_string(id) + R"(,"category":0,"event_id":)" +
               std::to_string(id * 10) + R"(,"resource_uri":")" + uri + "\"}";
    }

    AppInformationDataManager& news = AppInformationDataManager::getInstance();
};

TEST_F(NoticesTest, ComeInPagesWithTheirPictures) {
    const std::string file = testing::TempDir() + "notice.nty";
    Container container(file);
    container.add("notice.png", "picture");
    ASSERT_TRUE(container.commit());
    // The answer holds the bytes, so the file can go before the sync.
    server.answer("/res/notice.nty", {200, readWhole(file)});
    std::filesystem::remove(file);

    const std::string popups =
        R"("popups":[{"id":2,"image":"c.png","uri":""}],"page_total":2,"app_informations":[)";
    // The page_total of 2 makes the sync ask for a second page, and the container is fetched only
    // after both.
    server.answer("/app_informations.json?page=1",
                  {200, "{" + popups + notice(1, server.address() + "/res/notice.nty") + "]}"});
    // Without the member the campaigns stay.
    server.answer("/app_informations.json?page=2",
                  {200, R"({"app_informations":[)" + notice(2) + "]}"});
    EXPECT_EQ(synchronise(), ASYNC_RESULT_SUCCESS);
    EXPECT_THAT(server.takePaths(),
                ElementsAre("GET /app_informations.json?page=1",
                            "GET /app_informations.json?page=2", "GET /res/notice.nty"));
    EXPECT_THAT(AppInformationModel::getAppInformations(), SizeIs(2));
    EXPECT_EQ(AppInformationModel::findAppInfoIdByEventId(20), 2);
    EXPECT_EQ(AppInformationModel::findAppInfoIdByEventId(-1), 0);
    EXPECT_TRUE(CampaignInformationModel::isCampaignExist(2));
    EXPECT_TRUE(news.appInformationPending);
    EXPECT_FALSE(
        ContainerStore::isEmpty(ContainerStore::folder(KorvelCommon::m_appinfo_cache_dir)));

    // What is there isn't fetched again, and a list that breaks off leaves the old one.
    EXPECT_EQ(synchronise(), ASYNC_RESULT_SUCCESS);
    EXPECT_THAT(server.takePaths(), SizeIs(2));
    // Page 1 still brings its one notice; a size of 2 shows that it hasn't replaced the stored
    // list by itself.
    server.answer("/app_informations.json?page=2", {400, "{}"});
    synchronise();
    EXPECT_THAT(AppInformationModel::getAppInformations(), SizeIs(2));
}

TEST_F(NoticesTest, TellOfTheLoginBonusOnce) {
    UserDataManager::getInstance().saveUserJSON(
        Json("{'id':1,'max_fellowship_point':100,'tutee':false}"));
    // This answer has totals but no increase, and leaves no bonus behind.
    news.saveLoginBonus(Json("{'total_login':2,'current_money_point':70}"));
    EXPECT_FALSE(news.loginBonus);
    // Drops what was recorded so far, so that the entry found below comes from the second save.
    phone.takeRecord();
    news.saveLoginBonus(
        Json("{'total_login':2,'increase_money':50,'current_money_point':70,"
             "'increase_jewel':1,'current_fellowship_point':9}"));
    ASSERT_TRUE(news.loginBonus);
    EXPECT_EQ(news.loginBonus->increaseMoney, 50);
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    // The coins become the total in the answer, 70, and the increase of 50 isn't added on top.
    EXPECT_EQ(user.getCoin(), 70);
    EXPECT_EQ(user.getFriendPoint(), 0);
    // He has come back, so nobody has to call him.
    EXPECT_THAT(phone.takeRecord(), testing::Contains(testing::HasSubstr("2days-comeback")));
    news.saveQuestSupportInfo(Json("{'support_fellow_count':3}"));
    EXPECT_FALSE(news.questSupportInfo);
    // Logging out drops the bonus that was still waiting.
    Login::logout();
    EXPECT_FALSE(news.loginBonus);
}

}  // namespace
