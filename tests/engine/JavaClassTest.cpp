#include "engine/JavaClass.h"

#include <gtest/gtest.h>

#include <thread>

#include "framework/core/AndroidContext.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/TestPhone.h"

namespace {

const engine::JavaClass g_device("jp/co/wenara/phone/Device");

TEST(JavaClassTest, carriesTextsThroughUnharmed) {
    testPhone();
    const std::string text = std::string("海賊 😀 𠮷") + '\0' + "z";
    std::thread([&] { EXPECT_TRUE(g_device.call("set", "name", text)); }).join();
    EXPECT_EQ(g_device.call<std::string>("get", "name", ""), text);
}

TEST(JavaClassTest, answersNothingForWhatIsMissing) {
    const ExpectedErrors errors("JavaClass");
    // The next line of the record is a null text then.
    testPhone().takeRecord();
    // At file scope it would be missed by whichever test starts the phone.
    static const engine::JavaClass missing("jp/co/wenara/phone/Missing");
    engine::JniHelper::load(LT_android_get_VM());
    EXPECT_FALSE(missing.call("set", "name", "value"));
    EXPECT_FALSE(g_device.call("set", 1));
    EXPECT_EQ(g_device.call<bool>("unheardOf"), std::nullopt);
    EXPECT_EQ(g_device.call<std::string>("takeLine"), std::nullopt);
}

}  // namespace
