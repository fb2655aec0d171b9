#include "app/opening/LocalStores.h"

#include "data/user/UserDataManager.h"
#include "db/models/user/UserModel.h"
#include "tests/kit/Json.h"
#include "tests/kit/NewPlayer.h"

namespace {

// The phone has lost the account's key, and the first start after that was killed.
TEST_F(NewPlayer, startsWithoutWhatALostAccountHasLeft) {
    UserDataManager::getInstance().saveUserJSON(Json("{'id':5,'nickname':'Gone'}"));
    EXPECT_EQ(UserModel::getSelf().userId, 5);
    devicedb::DeviceDatabase::current.reset();
    korveldb::KorvelDatabase::current.reset();
    EXPECT_EQ(LocalStores::open(), LocalStores::State::Ready);
    EXPECT_EQ(UserModel::getSelf().userId, 0);
}

}  // namespace
