#include "tests/kit/SampleResources.h"

#include <gtest/gtest.h>

#include "framework/archive/GlobalNtyPool.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/ResultCode.h"
#include "sample/resources/Containers.h"

using lussetBase::util::GlobalNtyPool;

SampleResources::SampleResources() {
    loadKeys(readFile("sample/assets/settings.json"));
    const lussetBase::Data::LT159::LussetKey key(KorvelCommon::m_res_enc_key);
    EXPECT_EQ(GlobalNtyPool::initalize(&key), LT_SUCCESS);
    for (const char* name : {"assets/RES.DAT", "server/master.nty", "server/ui.nty"}) {
        EXPECT_EQ(GlobalNtyPool::attach(std::string(KORVEL_RESOURCES) + "/" + name, nullptr,
                                        lussetBase::util::GNP::ATTACH_NOW),
                  LT_SUCCESS)
            << name;
    }
}

SampleResources::~SampleResources() {
    GlobalNtyPool::terminate();
}
