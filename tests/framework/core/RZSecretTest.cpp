/*
 * Loads the sample settings into the static key fields and checks that a text with keys left out
 * or cut off in the middle is refused.
 */
#include "framework/core/RZSecret.h"

#include <gtest/gtest.h>

#include "framework/core/KorvelCommon.h"
#include "framework/core/SafeFile.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/ExpectedErrors.h"

namespace {

TEST(RZSecretTest, takesSettingsOnlyWithAllKeys) {
    const ExpectedErrors errors("RZSecret");
    const std::string settings = readFile("sample/assets/settings.json");
    ASSERT_TRUE(RZSecret::load(settings));
    KorvelCommon::takeDeploymentSettings();
    EXPECT_EQ(KorvelCommon::m_app_secret_data_key.size(), 24u);
    EXPECT_EQ(KorvelCommon::m_host_app, "http://127.0.0.1:8080");
    EXPECT_FALSE(RZSecret::load("{\"m_res_enc_key\":\"short\"}"));
    EXPECT_FALSE(RZSecret::load(settings.substr(0, 100)));
    // A refused load leaves the earlier key standing: 8 bytes, not the 5 of "short".
    EXPECT_EQ(RZSecret::m_res_enc_key.size(), 8u);
}

}  // namespace
