/*
 * Puts made-up resources where downloaded ones would lie, makes their list the current one and
 * loads the common ones. The variant for a fresh device loads the keys first, because the delivery
 * starts the pool with the resource key.
 */
#include "tests/kit/SampleResources.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "framework/archive/GlobalNtyPool.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/ResultCode.h"
#include "resources/ContainerStore.h"
#include "resources/ResList.h"
#include "resources/ResourceController.h"
#include "sample/resources/Containers.h"

namespace fs = std::filesystem;
using lussetBase::util::GlobalNtyPool;

namespace {

// Made absolute at the start, so that a later change of the working directory doesn't matter.
const fs::path kMade = fs::absolute(KORVEL_RESOURCES);

void deliver(const fs::path& file, const fs::path& place) {
    fs::create_directories(place.parent_path());
    fs::copy_file(file, place, fs::copy_options::overwrite_existing);
}

}  // namespace

DeliveredResources::DeliveredResources() {
    // An earlier test may have ended the pool.
    const lussetBase::Data::LT159::LussetKey key(KorvelCommon::m_res_enc_key);
    EXPECT_EQ(GlobalNtyPool::initalize(&key), LT_SUCCESS);
    deliver(kMade / "assets/RES.DAT", ContainerStore::folder("/RES.DAT"));
    ResList::current = ResList::parse(readFile(kMade / "server/resources.json"));
    for (const ResEntry& entry : ResList::current->entries()) {
        deliver(kMade / "server" / entry.name, entry.localPath());
    }
    ResourceController::addCommonResources(m_common);
    m_common.add(RESOURCE_DATABASE);
    EXPECT_TRUE(m_common.loadNow());
}

DeliveredResources::~DeliveredResources() {
    // An empty list instead of none, so that the pointer can still be followed.
    ResList::current = std::make_shared<ResList>();
}

SampleResources::SampleResources() {
    loadKeys(readFile("sample/assets/settings.json"));
    m_delivered.emplace();
}

SampleResources::~SampleResources() {
    // Must go before the pool ends; left to the destruction of members, it would come after.
    m_delivered.reset();
    GlobalNtyPool::terminate();
}
